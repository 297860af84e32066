"""People as flipbooks. What figures.py is told by `data-does` is drawn from a model, picture by picture: about ten a second while
somebody moves, one while he stands still. A picture that comes again is kept once. Heads are those of people/figures."""
import re
import subprocess
import tempfile
from contextlib import suppress
from functools import cache, lru_cache, reduce
from io import BytesIO
from itertools import cycle, pairwise
from math import atan2, cos, degrees, radians
from pathlib import Path
from typing import NamedTuple
from xml.etree import ElementTree

import cairo
from PIL import Image, ImageChops, ImageFilter

import embedded
import figures
import filters
from figures import matrix_of, other_side, poses, svg

game = Path(__file__).resolve().parent.parent
program, people = game / "build/people", game / "assets/people/models"
beat, slow_beat = .1, .15  # seconds for a picture
turning = .3  # seconds for a turn
fine, finest = 1.3, 1.4  # pixels for a unit of the drawing, and of his own
softer = .5  # what is seen only for a moment is drawn smaller: that is blur enough. After half a second more it is sharp
weight, most = 25_000, 330_000  # bytes of a picture with a pixel for a unit, and of all in a shot; else there are fewer:
# each is seen so much longer, and comes only after so many degrees
paces = (1, 2.6), (1.1, 3), (1.2, 3.5), (1.35, 4), (1.5, 4.5), (1.7, 5), (2, 6), (2.4, 7)
sides = {"right": 50, "front": 86, "left": 130, "behind": -90}  # how far he is turned to us
on_the_way = {"right": 27, "left": 153}  # who walks shows more of his side
above = 3  # degrees from which we look down
faces = {"calm", "smiles", "laughs", "worries", "gasps", "angry", "scowls", "shut", "shuts", "speaks", "tired"}  # one at a time
switched = {"folds", "behind_back"}


class Key(NamedTuple):
    when: float
    pose: dict
    words: tuple
    hands: tuple
    walks: bool  # then, or on the way to the next key


class Shown(NamedTuple):
    """A picture, and while it is seen how far he is from his place."""
    number: int
    when: float
    until: float | None
    across: float


def understood(who, said, has_hands_free):
    """His pose at each key. What is near when he looks to the left is his other arm."""
    keys, walked, before = [], 0, None
    for (when, words, side), (until, *_) in zip(said, said[1:] + said[-1:]):
        pose_word = next(word for word in words if word in poses())
        walked, before = walked if pose_word == before else 0, pose_word  # who goes on walking takes the next step
        own = f"{who}.{pose_word}" if has_hands_free and f"{who}.{pose_word}" in poses() and figures.is_at_ease(words) else None
        shown = {*words} | figures.by_themselves([*words, own] if own else words)
        said_joints = {joint: float(angle) for joint, colon, angle in (word.partition(":") for word in words) if colon}
        rows, moves = poses()[pose_word], poses()[pose_word][0][0] > 0
        view = (on_the_way if moves else sides).get(side, sides[side])
        hands = [hand_of(shown, "near"), hand_of(shown, "far")]
        extra = {word: 1 for word in shown & switched} | {f"{one}_pocket": 1 for one, hand in zip(("near", "far"), hands) if hand == "pocket"}
        if side in ("front", "behind"):
            extra["aside"] = 62
        for seconds, angles in cycle(rows[walked % len(rows):] + rows[:walked % len(rows)]):
            pose = angles | (poses()[own][0][1] if own else {}) | said_joints | extra
            if side == "left":
                pose = {other_side(joint): -angle if joint == "twist" else angle for joint, angle in pose.items()}
            keys.append(Key(when, pose | {"view": view}, tuple(words), tuple(hands if side != "left" else hands[::-1]), moves))
            when += seconds
            walked += 1
            if not seconds or when > until - seconds / 2:
                break
    return with_turns(keys)


def hand_of(shown, side):
    other = "far_" if side == "near" else "near_"
    own = (word for word in sorted(shown, key=len, reverse=True) if figures.is_hand(word) and not word.startswith(other))
    return next(own, "rests").removeprefix(f"{side}_")


def with_turns(keys):
    """He turns round just before he needs to, the shorter way."""
    found = keys[:1]
    for before, key in pairwise(keys):
        old = found[-1].pose["view"]
        new = key.pose["view"]
        new += 360 * round((old - new) / 360)
        key = key._replace(pose=key.pose | {"view": new})
        begins = key.when - turning
        if abs(new - old) > 30 and begins > found[-1].when + .05:
            part = (begins - before.when) / (key.when - before.when)
            middle = {joint: mixed(before.pose, key.pose, joint, part) for joint in {*before.pose, *key.pose}}
            found.append(before._replace(when=begins, pose=middle | {"view": old}))
        found.append(key)
    return found


def mixed(one, other, joint, part):
    return one.get(joint, 0) + (other.get(joint, 0) - one.get(joint, 0)) * part


def moments(keys, slower=1):
    """When there is a new picture, and how he stands then. Joints go through the keys without a stop, except where they turn back."""
    def slope(joint, number):
        if not 0 < number < len(keys) - 1:
            return 0
        speeds = [(b.pose.get(joint, 0) - a.pose.get(joint, 0)) / (b.when - a.when) for a, b in pairwise(keys[number - 1:number + 2])]
        return 2 * speeds[0] * speeds[1] / sum(speeds) if speeds[0] * speeds[1] > 0 else 0

    for number, (key, after) in enumerate(pairwise(keys)):
        joints, lasts = {*key.pose, *after.pose}, after.when - key.when
        still = all(abs(key.pose.get(joint, 0) - after.pose.get(joint, 0)) < 1.5 for joint in joints)
        steps = 1 if still else max(1, round(lasts / slower / (beat if lasts < .4 else slow_beat)))
        for step in range(steps):
            t = step / steps
            pose = {}
            for joint in joints:
                a, b, rest = key.pose.get(joint, 0), after.pose.get(joint, 0), 1 - t
                swing = slope(joint, number) * rest - slope(joint, number + 1) * t
                pose[joint] = a + (b - a) * t * t * (3 - 2 * t) + lasts * t * rest * swing
            yield key._replace(when=key.when + lasts * t, pose=pose, walks=key.walks or after.walks)
    yield keys[-1]


@cache
def head(who, words, side):
    """His head alone, as large as it is ever needed; the joint of his neck is in the middle."""
    from render import kept  # which needs this file, too
    file = figures.poses_file.parent / f"figures/{who}.svg"
    side = side if file.with_stem(f"{who}_{side}").exists() else ""
    made_of = [one.stat().st_mtime for one in (*sorted(file.parent.glob("*.svg")), figures.poses_file)]
    return Image.open(BytesIO(kept(f"head of {who} {words} {side}", made_of, lambda: draw_head(file, words, side))))


def draw_head(file, words, side):
    import render
    text = (f'<svg xmlns="{svg}" viewBox="-400 -1400 800 1500" width="800" height="1500"><use href="{file}" '
            f'data-does="0 stands near_arm:0 head:0 body:0 {" ".join(words)} {side}"/></svg>')
    root = ElementTree.fromstring(figures.with_people(text, Path("/")))
    parents = {child: parent for parent in root.iter() for child in parent}
    own = next(node for node in root.iter(f"{{{svg}}}g") if (node.get("id") or "").endswith("_head"))
    place, carriers, node = cairo.Matrix(), {own}, own
    while node is not None:
        place, node = place * matrix_of(node.get("transform")), parents.get(node)
        carriers.add(node)
    colours = {f"{{{svg}}}{tag}" for tag in ("defs", "style", "clipPath", "filter")}
    for carrier in carriers - {own, None}:
        carrier[:] = [child for child in carrier if child in carriers or child.tag in colours]
    for node in root.iter():
        node.attrib = {name: value for name, value in node.items() if not name.startswith("data-")}
    image = render.image_of(render.surface(ElementTree.tostring(root, "unicode"), finest)).convert("RGBA")
    x, y = round((place.x0 + 400) * finest), round((place.y0 + 1400) * finest)
    left, top, right, bottom = image.getbbox()
    room = max(x - left, y - top, right - x, bottom - y)
    out = BytesIO()
    image.crop((x - room, y - room, x + room, y + room)).save(out, "png")
    return out.getvalue()


@lru_cache(64)
def head_of_size(size, *whose):
    face = head(*whose)
    wide = 2 * round(face.width * size / finest / 2)
    return face.convert("RGBa").resize((wide, wide), Image.BOX if size < finest / 2 else Image.BICUBIC, reducing_gap=2).convert("RGBA")


def side_of(view, who):
    """Which drawing of his head shows him best."""
    view = (view + 180) % 360 - 180
    if -165 < view < -15:
        return "behind"
    return "front" if 66 < view < 114 and is_drawn(who, "front") else "left" if abs(view) > 90 else "right"


@cache
def is_drawn(who, side):
    return (figures.poses_file.parent / f"figures/{who}_{side}.svg").exists()


class Drawn:
    """A picture of his body, and where things are in it."""
    names = "ground", "neck", "near_hand", "near_palm", "far_hand", "far_palm", "near_forearm", "far_forearm", "body", "waist"
    ends = {"near_hand": "near_palm", "far_hand": "far_palm", "near_forearm": "near_hand", "far_forearm": "far_hand",
            "body": "waist", "waist": "neck"}

    def __init__(self, who, moment, size, line, layers):
        self.who, self.moment, self.scale = who, moment, size
        file, wide, high, *places = line.split()
        self.size = int(wide), int(high)
        self.body, *over = self.pixels(file)
        self.before_face = over[0] if over else None
        self.layers = {hand: self.pixels(layer)[0] for hand, layer in layers}  # what covers a thing that this hand holds
        pairs = list(zip(*(iter(map(float, places)),) * 2))
        self.at = dict(zip(self.names, pairs))
        self.feet = pairs[-6:-3], pairs[-3:]  # how far ahead his ankles, heels and toes are, and how high

    def pixels(self, file):
        raw = Path(file).read_bytes()
        data, length = raw[raw.index(b"ENDHDR\n") + 7:], self.size[0] * self.size[1] * 4
        return [Image.frombytes("RGBA", self.size, data[first:first + length]) for first in range(0, len(data), length)]

    def side(self):
        return side_of(self.moment.pose["view"], self.who)

    def turned(self, limb):
        """How far a limb is turned, as a drawing of it must be."""
        pose = self.moment.pose
        if limb == "head":
            return (pose.get("body", 0) + pose.get("head", 0)) * cos(radians(pose["view"]))
        (x, y), (to_x, to_y) = self.at[limb], self.at[self.ends[limb]]
        return degrees(atan2(x - to_x, to_y - y)) + (180 if limb in ("body", "waist") else 0)

    def place(self, limb):
        """From the ground below his hips."""
        (x, y), (from_x, from_y) = self.at["neck" if limb == "head" else limb], self.at["ground"]
        return (x - from_x) / self.scale, (y - from_y) / self.scale

    def with_head(self, words):
        """And where the ground is in that picture."""
        side = self.side()
        if side == "behind" and not is_drawn(self.who, "behind"):
            return self.body, self.at["ground"]
        face = head_of_size(round(self.scale, 3), self.who, () if side == "behind" else words, side if side in ("front", "behind") else "")
        if side in ("right", "left"):  # who turns towards us without a drawing for that looks narrower, until he looks to the other side
            beyond = abs(cos(radians(self.moment.pose["view"]))) / cos(radians(sides["front"] - 20))
            wide = round(face.width * min(1, .8 + .2 * beyond) / 2) * 2
            narrow = Image.new("RGBA", face.size)
            narrow.paste(face.resize((wide, face.height)), ((face.width - wide) // 2, 0))
            face = narrow if wide < face.width else face
        room = face.width // 2
        turned = (face.transpose(Image.FLIP_LEFT_RIGHT) if side == "left" else face).rotate(-self.turned("head"), Image.BICUBIC)
        box = turned.getbbox()
        left, top = (round(self.at["neck"][i] - room + box[i]) for i in (0, 1))
        more = max(0, -left), max(0, -top)
        right, bottom = left + box[2] - box[0], top + box[3] - box[1]
        whole = Image.new("RGBA", (max(self.size[0], right) + more[0], max(self.size[1], bottom) + more[1]))
        whole.alpha_composite(self.body, more)
        whole.alpha_composite(turned.crop(box), (left + more[0], top + more[1]))
        if self.before_face:
            whole.alpha_composite(self.before_face, more)
        return whole, tuple(self.at["ground"][i] + more[i] for i in (0, 1))


class Rig(figures.Figure):
    """His drawing with its joints: where that is at each key that is said."""

    def __init__(self, who, said, has_hands_free):
        file, self.keys, self.turns = figures.poses_file.parent / f"figures/{who}.svg", [], []
        said = self.with_turns([(when, list(words), side) for when, words, side in said])
        crossing = self.find_own(who, said) if has_hands_free else None
        self.views = {side: self.view(side, file, f"{side}_", said, crossing) for side in dict.fromkeys(side for *_, side in said)}
        self.read(said)
        self.marks = {round(self.keys[number].when, 3): way for (_, number), (way, _) in self.find_ways().items() if number in self.turns}


class Flipbook:
    def __init__(self, use, space, is_carried=False, bottom=None, light=None):
        self.who, self.space, self.use, self.is_carried = Path(use.get("href")).stem, space, use, is_carried
        self.light, self.below, self.pictures, self.things = light, None, {}, []
        # What of him lies below the drawing is left out
        self.ends = (bottom - space.y0) / space.yy if bottom and space.yy > 0 and not space.xy and not is_carried else 9999
        self.size = min(finest, abs(space.xx * space.yy - space.xy * space.yx) ** .5 * fine)
        self.said = [figures.Figure.understood(*words.split()) for words in use.get("data-does").split(",")]
        is_left = self.said[0][-1] == "left"  # then his near hand is the other one
        self.held = [(other_side(one.get("data-in")) if is_left else one.get("data-in"), one) for one in use if len(one)]
        self.keys = understood(self.who, self.said, figures.has_hands_free(use))

    def plan(self, slower, alike):
        """Nearly the same pose with the same face is the same picture. Returns how large all are together, if he moves."""
        self.moments, self.alike = list(moments(self.keys, slower)), alike
        self.numbers, self.firsts = [], []
        for moment in self.moments:
            number = next((number for number, first in enumerate(self.firsts) if self.are_alike(first, moment)), len(self.firsts))
            if number == len(self.firsts):
                self.firsts.append(moment)
            self.numbers.append(number)
        longest = [0] * len(self.firsts)
        for number, (moment, after) in zip(self.numbers, pairwise([*self.moments, None])):
            longest[number] = max(longest[number], after.when - moment.when if after else 1)
        self.sizes = [self.size * min(1, max(softer, round(softer + seconds - slow_beat * slower, 1))) for seconds in longest]
        return sum(self.sizes) if self.sizes[1:] else 0

    def are_alike(self, one, other):
        return (one.hands == other.hands and self.words(one) == self.words(other)
                and all(abs(one.pose.get(joint, 0) - other.pose.get(joint, 0)) < self.alike for joint in {*one.pose, *other.pose}))

    @staticmethod
    def words(moment):
        """What is said of his face, his hat and his clothes."""
        return tuple(word for word in moment.words if word not in poses() and word not in switched and word != "both"
                     and not (":" in word or figures.is_hand(word) or word.endswith("_aside")))

    def draw(self):
        """All his pictures at once."""
        with tempfile.TemporaryDirectory() as folder:
            hands = sorted({limb for limb, _ in self.held if limb.endswith("_hand")})
            layers = [[(hand, f"{folder}/{number}_{hand}") for hand in hands] for number in range(len(self.firsts))]
            orders = [f"person {people / self.who}.txt"]
            for number, moment in enumerate(self.firsts):
                view = moment.pose["view"]
                joints = " ".join(f"{joint} {round(angle)}" for joint, angle in moment.pose.items() if joint != "view")
                grips = " ".join("fist" if hand == "pocket" else hand for hand in moment.hands)
                orders += [f"size {self.sizes[number]:.3f} view {view:.0f} {above} hands {grips}",
                           f"wears {' '.join(self.words(moment))} end pose {joints} end",
                           f"head {side_of(view, self.who) == 'behind' and not is_drawn(self.who, 'behind'):d}",
                           *(f"holds {hand} {file}" for hand, file in layers[number]), f"draw {folder}/{number}"]
            done = subprocess.run([program], input="\n".join(orders), capture_output=True, text=True)
            if done.returncode:
                raise RuntimeError(f"{program.relative_to(game)} can't draw {self.who}: {done.stderr.strip() or done.returncode}")
            self.drawn = [Drawn(self.who, *one) for one in zip(self.firsts, self.sizes, done.stdout.splitlines(), layers)]

    def ways(self):
        """How far he is from his place at each moment: the heel or the toes that carry him stay. Who runs does so evenly."""
        across = [0]
        for (old, new), moment in zip(pairwise(self.numbers), self.moments):
            places = [pair for feet in zip(self.drawn[old].feet, self.drawn[new].feet) for pair in zip(*feet)]
            if moment.walks:  # the foot that goes back carries him
                ahead = 1 if cos(radians(moment.pose["view"])) > 0 else -1
                back = [before[0] - after[0] for before, after in places if before[1] + after[1] < 30]
                step = max([0, *back], key=lambda one: ahead * one)
            else:
                before, after = min(places[0], places[3], key=lambda ankle: ankle[0][1] + ankle[1][1])
                step = before[0] - after[0]
            across.append(across[-1] + step)
        runs = [any(0 < poses().get(word, [(0,)])[0][0] < .2 for word in moment.words) for moment in self.moments]
        first = 0
        for number, is_running in enumerate([*runs, False]):
            if not is_running:
                last = min(number, len(across) - 1)
                for one in range(first + 1, last):
                    across[one] = across[first] + (across[last] - across[first]) * self.part(first, one, last)
                first = number
        return self.with_marks([way - across[-1] for way in across])

    def part(self, *numbers):
        first, now, last = (self.moments[number].when for number in numbers)
        return (now - first) / (last - first)

    def with_marks(self, across):
        """Films know where he begins to walk and where he stops: his steps become a little longer or shorter for that."""
        if not any(moment.walks for moment in self.moments):
            return across
        marks, found = Rig(self.who, self.said, figures.has_hands_free(self.use)).marks, across[:]
        stops = [number for number, moment in enumerate(self.moments) if number in (0, len(across) - 1)
                 or round(moment.when, 3) in marks and not (moment.walks and self.moments[number - 1].walks)]
        for first, last in reversed(list(pairwise(stops))):
            way, longer = across[last] - across[first], 1
            if self.moments[first].walks and abs(way) > 60:
                longer = min(1.25, max(.8, (found[last] - marks[round(self.moments[first].when, 3)]) / way))
            for number in range(first, last):
                found[number] = found[last] - (across[last] - across[number]) * longer
        return found

    def shown(self):
        """When each picture is seen. Who stands still has one for all that time."""
        found = []
        for moment, number, across in zip(self.moments, self.numbers, self.ways()):
            if found and found[-1].number == number and abs(found[-1].across - across) < .6:
                continue
            if found:
                found[-1] = found[-1]._replace(until=moment.when)
            found.append(Shown(number, moment.when, None, across))
        return found

    def picture(self, number, words=None):
        """With his head, in the light of the drawing, and where the ground below his hips is in it."""
        picture, ground = self.drawn[number].with_head(words or self.words(self.firsts[number]))
        picture = picture.crop((0, 0, picture.width, max(1, min(picture.height, int(ground[1] + self.ends * self.sizes[number])))))
        return picture if self.light is None else self.lit(picture, self.sizes[number]), ground

    def as_group(self):
        """What stands in the drawing instead of him."""
        self.draw()
        self.node, seen = ElementTree.Element(f"{{{svg}}}g", self.breath()), self.shown()
        self.node.set("transform", self.use.get("transform", ""))
        for limb, held in self.held:
            if limb != "head" and not limb.endswith("_hand"):
                self.carry(limb, held, seen)  # behind him
        for number in range(len(self.drawn)):
            own = [one for one in seen if one.number == number]
            group = self.group(own, seen[0].when)
            self.pictures[number] = self.picture(number)
            seen_of_him = self.below.changed_to(*self.pictures[number]) if self.below else self.pictures[number]
            group.append(self.image(*seen_of_him, self.sizes[number], own[-1].across))
            self.blink(group, number, own)
        for limb, held in self.held:
            if limb == "head":
                self.carry(limb, held, seen)
                self.cover([one.before_face for one in self.drawn], seen)
        for limb, held in self.held:
            if limb.endswith("_hand"):
                self.carry(limb, held, seen)
                self.cover([one.layers[limb] for one in self.drawn], seen)
        return self.node

    def breath(self):
        """His body breathes: as the drawing says, or a little by itself, unless something that lives carries him."""
        own = {} if self.is_carried else {"data-swell": ".005,3.6"}
        said = next((one.attrib for one in self.use if not len(one) and one.get("data-in") == "body"), own)
        x, y = self.space.transform_point(0, 0)
        return {name: value for name, value in said.items() if name != "data-in"} | ({"data-around": f"{x:.1f},{y:.1f}"} if said else {})

    def group(self, own, begins):
        """It is seen while its picture is, wherever he is then."""
        group, keys = ElementTree.SubElement(self.node, f"{{{svg}}}g"), []
        for one in own:
            x, y = self.space.transform_distance(one.across - own[-1].across, 0)
            place = f"{x:.1f},{y:.1f},0,1"
            # Two keys for the same moment: it comes in the very step in which the one before it goes
            keys += [f"{one.when:g},{place},0"] * (one.when > begins) + [f"{one.when:g},{place},1"]
            keys += [f"{one.until:g},{place},1", f"{one.until:g},{place},0"] if one.until is not None else []
        if keys[1:]:
            group.set("data-acts", " ".join(keys))
        if own[-1].until is not None:
            group.set("visibility", "hidden")
        return group

    @staticmethod
    def image(picture, ground, size, across):
        x, y, wide, high = across - ground[0] / size, -ground[1] / size, picture.width / size, picture.height / size
        box = {name: f"{number:.2f}" for name, number in zip(("x", "y", "width", "height"), (x, y, wide, high))}
        return ElementTree.Element(f"{{{svg}}}image", box | {"href": embedded.embed(picture)})

    def lit(self, picture, size):
        """What a filter gives him, in the lengths of his own drawing."""
        import render
        with suppress(filters.Unknown):
            return filters.filtered(picture, self.light, size)
        wide, high = picture.size
        picture = f'<image filter="url(#{self.light.get("id")})" width="{wide / size}" height="{high / size}" href="{embedded.embed(picture)}"/>'
        text = (f'<svg xmlns="{svg}" width="{wide}" height="{high}" viewBox="0 0 {wide / size} {high / size}">'
                f'<defs>{ElementTree.tostring(self.light, "unicode")}</defs>{picture}</svg>')
        return render.image_of(render.surface(text, 1)).convert("RGBA")

    def blink(self, group, number, own):
        """Now and then he shows another face, in a picture that is seen for long."""
        if self.drawn[number].side() == "behind" or all(one.until is not None and one.until - one.when < 1 for one in own):
            return
        for one in self.use:
            if not len(one) and (face := one.get("data-shows")):
                others = (word for word in self.words(self.firsts[number]) if face not in faces or word not in faces)
                other = ElementTree.SubElement(group, f"{{{svg}}}g", {"data-blink": one.get("data-blink"), "visibility": "hidden"})
                changed = Below(*self.pictures[number]).changed_to(*self.picture(number, (face, *others)))
                other.append(self.image(*changed, self.sizes[number], own[-1].across))

    def carry(self, limb, held, seen):
        """What lies in a limb goes with it, and can act by itself."""
        places = []
        for one in seen:
            x, y = self.drawn[one.number].place(limb)
            angle = self.drawn[one.number].turned(limb)
            angle += 360 * round((places[-1][2] - angle) / 360) if places else 0  # the shorter way
            places.append((x + one.across, y, angle))
        last_x, last_y, last_angle = places[-1]
        mirrored, keys = -1 if self.space.xx * self.space.yy < self.space.xy * self.space.yx else 1, []
        for one, (x, y, angle) in zip(seen, places):
            dx, dy = self.space.transform_distance(x - last_x, y - last_y)
            place = f"{dx:.1f},{dy:.1f},{mirrored * radians(angle - last_angle):.4f}"
            keys += [f"{one.when:g},{place}"] + ([f"{one.until:g},{place}"] if one.until is not None else [])
        group = ElementTree.SubElement(self.node, f"{{{svg}}}g")
        if keys[1:]:
            group.set("data-acts", " ".join(keys))
            group.set("data-around", ",".join(f"{number:.1f}" for number in self.space.transform_point(last_x, last_y)))
        size = figures.head_size if limb == "head" else 1
        wide = -size if self.drawn[seen[-1].number].side() == "left" else size
        transform = f"translate({last_x:.1f},{last_y:.1f}) rotate({last_angle:.1f}) scale({wide},{size})"
        has_own_light = any(name.startswith("data-") for one in held.iter() if one is not held for name in one.attrib)
        light = {"filter": self.use.get("filter")} if self.use.get("filter") and not has_own_light else {}
        ElementTree.SubElement(group, f"{{{svg}}}g", {"transform": transform} | light).extend(list(held))
        self.things.append(group)

    def cover(self, layers, seen):
        """What of him is nearer to us than a thing lies over it: the fingers that hold it, a hand at his temple."""
        for number, (drawn, layer) in enumerate(zip(self.drawn, layers)):
            if box := layer and layer.getbbox():
                own = [one for one in seen if one.number == number]
                whole, ground = self.pictures[number]  # the light falls on all of him, not on the edges of this part
                right, down = (round(ground[i] - drawn.at["ground"][i]) for i in (0, 1))
                part = whole.crop((box[0] + right, box[1] + down, box[2] + right, box[3] + down))
                part.putalpha(ImageChops.darker(part.getchannel("A"), layer.getchannel("A").crop(box)))
                ground = ground[0] - right - box[0], ground[1] - down - box[1]
                self.group(own, seen[0].when).append(self.image(part, ground, drawn.scale, own[-1].across))


class Below:
    """What one sees of him when nothing else lies over that."""

    def __init__(self, picture, ground):
        self.picture, self.ground, self.things = picture, ground, None

    @classmethod
    def of(cls, book, defs):
        """None if he moves, or if it isn't known where the things lie that he holds."""
        texts = [ElementTree.tostring(one, "unicode") for one in book.things]
        if len(book.pictures) > 1 or any(re.search(r'href="[^#"]', text) for text in texts):
            return None
        below = cls(*book.pictures[0])
        if texts:
            import render
            (wide, high), (x, y), size = below.picture.size, below.ground, book.sizes[0]
            head = f'<svg xmlns="{svg}" width="{wide}" height="{high}" viewBox="{-x / size} {-y / size} {wide / size} {high / size}">'
            below.things = render.image_of(render.surface("".join([head, defs, *texts, "</svg>"]), 1)).getchannel("a")
        return below

    def changed_to(self, picture, ground):
        """What must be laid over it to see another picture of him; also where he has held something."""
        shift = tuple(round(there - here) for there, here in zip(ground, self.ground))
        before, things = Image.new("RGBA", picture.size), Image.new("L", picture.size)
        before.paste(self.picture, shift)
        if self.things:
            things.paste(self.things, shift)
        bands = ImageChops.difference(before.convert("RGBa"), picture.convert("RGBa")).split()
        change = reduce(ImageChops.lighter, [*bands, things]).point(lambda value: 255 * (value > 9)).filter(ImageFilter.MaxFilter(5))
        box = change.getbbox() or (0, 0, 1, 1)
        picture = picture.copy()
        picture.putalpha(ImageChops.multiply(picture.getchannel("A"), change))
        return picture.crop(box), (ground[0] - box[0], ground[1] - box[1])


def with_flipbooks(text):
    """A drawing in which those who have a model are flipbooks."""
    root = ElementTree.fromstring(text)
    _, top, _, high = map(float, root.get("viewBox").replace(",", " ").split())

    def look_through(node, space, carrier, beside=None, gesture=None):
        """What lies beside a gesture is seen below it."""
        for number, child in enumerate(node):
            own = matrix_of(child.get("transform")) * space
            if "data-does" not in child.attrib:
                moves = {name for name in child.attrib if name.startswith("data-")}
                is_gesture = "data-frames" in moves and moves <= {"data-frames", "data-blink"}
                now = (carrier, child) if is_gesture else (None, None) if moves else (beside, gesture)
                look_through(child, own, child if moves else carrier, *now)
            elif (people / f"{Path(child.get('href')).stem}.txt").exists():
                place = child.get("href"), child.get("filter"), *(round(side, 3) for side in own)
                book = Flipbook(child, own, carrier is not None, top + high + 12, lights.get(child.get("filter")))
                books.append((book, node, number, gesture, (beside, *place), (carrier, *place)))

    lights = {f"url(#{one.get('id')})": one for one in root.iter(f"{{{svg}}}filter")}
    defs = "".join(ElementTree.tostring(one, "unicode") for one in root if one.tag.endswith(("}defs", "}style")))
    books, seen = [], {}
    look_through(root, cairo.Matrix(), None)
    next((pace for pace in paces if sum([book.plan(*pace) for book, *_ in books]) * weight < most), None)
    for book, node, number, gesture, place_below, place in books:
        book.below = seen.get(place_below)
        if book.below:  # it ends by itself where he doesn't move
            gesture.attrib.pop("clip-path", None)
        node[number] = book.as_group()
        if place[0] is not None and place_below[0] is None and place not in seen:
            seen[place] = Below.of(book, defs)
    return ElementTree.tostring(root, "unicode")
