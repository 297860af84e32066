"""People as flipbooks. What a drawing says of somebody by `data-does` (poses.py) is drawn from his model, picture by
picture: about 14 a second while he moves, one while he stands still. A picture that comes again is kept once. He has
the head of his talks, which is drawn by itself (people/figures). What lies in <use> moves with the joint that its
`data-in` names."""
import re
import tempfile
from contextlib import suppress
from functools import cache, lru_cache, reduce
from itertools import pairwise, repeat
from math import atan2, cos, degrees, radians
from pathlib import Path
from typing import NamedTuple
from xml.etree import ElementTree

import cairo
from PIL import Image, ImageChops, ImageFilter

from . import embedded, filters, near, poses
from .files import kept
from .masks import full
from .model import ask, models, picture_in
from .render import image_of, png, surface
from .svg import head_of, matrix_of, svg

fine, finest = 1.5, 2.2  # pixels for a unit of the drawing, and of his own
# Bytes of a picture with a pixel for a unit, and of all in a shot; else there are fewer: each is seen so much longer,
# and comes only after so many degrees
weight, most = 25_000, 1_500_000
paces = (1, 2.6), (1.1, 3), (1.2, 3.5), (1.35, 4), (1.5, 4.5), (1.7, 5), (2, 6), (2.4, 7)
above = 3  # degrees from which we look down
head_size = .86  # heads come from talks, where they are larger
stride = .8  # of the way that his heel and toes go below him: a foot rolls
# One at a time
faces = {"calm", "smiles", "laughs", "worries", "gasps", "angry", "scowls", "shut", "shuts", "speaks", "tired"}


class Shown(NamedTuple):
    """A picture, and while it is seen how far he is from his place."""
    number: int
    when: float
    until: float | None
    across: float


@lru_cache(24)  # as many as a film shows: each takes 5 MB
def head(name, looks):
    """His head alone, as large as it is ever needed; the joint of his neck is in the middle."""
    file = poses.heads / f"{name}.svg"
    root = ElementTree.fromstring(near.text_of(file))
    bring_in_parts(root, file.parent)
    for node in [*root.iter()]:
        choice = [child for child in node if child.get("data-shows")]
        shown = [child for child in choice if {*looks} & {*child.get("data-shows").split()}] or choice
        for other in choice:
            if other is not shown[0]:
                node.remove(other)
    text = ElementTree.tostring(root, "unicode")
    picture = kept(f"head of {name} {looks}", text, ".png", lambda: png(text, finest * head_size))
    picture = Image.open(picture).convert("RGBA")
    return picture.transpose(Image.FLIP_LEFT_RIGHT) if "looks_back" in looks else picture


def bring_in_parts(root, folder):
    """Those of his talks, with what gives them their colours: the library looks for that here only."""
    known = {node.get("id") for node in root.iter()}
    for use in [*root.iter(f"{{{svg}}}use")]:
        other, _, name = use.get("href").partition("#")
        if other:
            source = ElementTree.parse(folder / other).getroot()
            use.tag = f"{{{svg}}}g"
            use.append(source.find(f".//*[@id='{name}']"))
            needs = ElementTree.SubElement(root, f"{{{svg}}}defs")
            needs.extend(one for one in source.findall(f"{{{svg}}}defs/*") if one.get("id") not in known)
            known |= {node.get("id") for node in needs}


@lru_cache(32)
def head_of_size(size, name, looks):
    face = head(name, looks)
    wide = 2 * round(face.width * size / finest / 2)
    way = Image.BOX if size < finest / 2 else Image.BICUBIC
    return face.convert("RGBa").resize((wide, wide), way, reducing_gap=2).convert("RGBA")


def turned_about_neck(face, angle):
    """Only where he is then, for most of its square is empty; and the corner of that, from the joint."""
    room, turn = face.width // 2, cairo.Matrix.init_rotate(radians(angle))
    left, top, right, bottom = face.getbbox()
    places = [turn.transform_point(x - room, y - room) for x in (left, right) for y in (top, bottom)]
    first = [max(-room, round(min(side) - 2)) for side in zip(*places)]
    last = [min(room, round(max(side) + 2)) for side in zip(*places)]
    turn.invert()
    x, y = turn.transform_point(*first)
    size, space = (last[0] - first[0], last[1] - first[1]), (turn.xx, turn.xy, x + room, turn.yx, turn.yy, y + room)
    return face.transform(size, Image.AFFINE, space, Image.BICUBIC), first


def side_of(view, who):
    """Which drawing of his head shows him best."""
    view = (view + 180) % 360 - 180
    if -165 < view < -15:
        return "behind"
    return "front" if 66 < view < 114 and is_drawn(who, "front") else "left" if abs(view) > 90 else "right"


@cache
def is_drawn(who, side):
    return (poses.heads / f"{who}_{side}.svg").exists()


class Drawn:
    """A picture of his body, and where things are in it."""
    names = ("ground", "neck", "near_hand", "near_palm", "far_hand", "far_palm", "near_forearm", "far_forearm", "body",
             "waist")
    ends = {"near_hand": "near_palm", "far_hand": "far_palm", "near_forearm": "near_hand", "far_forearm": "far_hand",
            "body": "waist", "waist": "neck"}

    def __init__(self, who, moment, size, line, layers):
        self.who, self.moment, self.scale = who, moment, size
        file, wide, high, *places = line.split()
        self.size, self.file = (int(wide), int(high)), file
        self.layers = dict(layers)  # what covers a thing that this hand holds
        pairs = list(zip(*(iter(map(float, places)),) * 2))
        self.at = dict(zip(self.names, pairs))
        self.feet = pairs[-6:-3], pairs[-3:]  # how far ahead his ankles, heels and toes are, and how high

    def layer(self, file=None, number=0):
        """His body, or what of that is before his face or before a thing. None: nothing is."""
        return picture_in(file or self.file, self.size, number)

    def before_face(self):
        return self.layer(number=1)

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

    def with_head(self, looks):
        """And where the ground is in that picture."""
        side = self.side()
        if side == "behind" and not is_drawn(self.who, "behind"):
            return self.layer(), self.at["ground"]
        is_aside = side in ("right", "left")
        face = head_of_size(round(self.scale, 3), self.who if is_aside else f"{self.who}_{side}", looks)
        if is_aside:  # who turns towards us without a drawing for that looks narrower, until he looks to the other side
            beyond = abs(cos(radians(self.moment.pose["view"]))) / cos(radians(poses.sides["front"] - 20))
            wide = round(face.width * min(1, .8 + .2 * beyond) / 2) * 2
            narrow = Image.new("RGBA", face.size)
            narrow.paste(face.resize((wide, face.height)), ((face.width - wide) // 2, 0))
            face = narrow if wide < face.width else face
        face = face.transpose(Image.FLIP_LEFT_RIGHT) if side == "left" else face
        turned, corner = turned_about_neck(face, self.turned("head"))
        box = turned.getbbox()
        left, top = (round(self.at["neck"][i] + corner[i] + box[i]) for i in (0, 1))
        more = max(0, -left), max(0, -top)
        right, bottom = left + box[2] - box[0], top + box[3] - box[1]
        whole = Image.new("RGBA", (max(self.size[0], right) + more[0], max(self.size[1], bottom) + more[1]))
        whole.alpha_composite(self.layer(), more)
        whole.alpha_composite(turned.crop(box), (left + more[0], top + more[1]))
        if before_face := self.before_face():
            whole.alpha_composite(before_face, more)
        return whole, tuple(self.at["ground"][i] + more[i] for i in (0, 1))


def eyes_of(change, size):
    """Who blinks keeps his mouth, and so his mood: between the two nothing changes."""
    rows = change.getchannel("A").resize((1, change.height), Image.BOX).tobytes()
    apart = rows.find(bytes(round(14 * size)))
    return change.crop((0, 0, change.width, apart)) if apart > 0 else change


class Flipbook:
    def __init__(self, use, space, is_carried=False, bottom=None, light=None, sharper=1):
        self.who, self.space, self.use, self.is_carried = Path(use.get("href")).stem, space, use, is_carried
        self.light, self.below, self.pictures, self.things = light, None, {}, []
        # What of him lies below the drawing is left out
        is_upright = space.yy > 0 and not space.xy
        self.ends = (bottom - space.y0) / space.yy if bottom and is_upright and not is_carried else 9999
        self.size = min(finest, abs(space.xx * space.yy - space.xy * space.yx) ** .5 * fine * sharper)
        has_hands_free = not any(len(held) and re.search("hand|arm", held.get("data-in", "")) for held in use)
        self.keys = poses.understood(self.who, use.get("data-does"), has_hands_free)
        is_left = self.keys[0].pose["view"] > 90  # then his near hand is the other one
        side = poses.other_side if is_left else str
        self.held = [(side(one.get("data-in")), one) for one in use if len(one)]

    def plan(self, slower, alike):
        """Nearly the same pose with the same face is the same picture. Returns how large all are together, if he
        moves."""
        self.moments, self.alike = list(poses.moments(self.keys, slower)), alike
        self.numbers, self.firsts = [], []
        for moment in self.moments:
            known = (number for number, first in enumerate(self.firsts) if self.are_alike(first, moment))
            number = next(known, len(self.firsts))
            if number == len(self.firsts):
                self.firsts.append(moment)
            self.numbers.append(number)
        return len(self.firsts) * self.size if self.firsts[1:] else 0

    def are_alike(self, one, other):
        away = (abs(one.pose.get(joint, 0) - other.pose.get(joint, 0)) for joint in {*one.pose, *other.pose})
        return one.hands == other.hands and one.looks == other.looks and all(angle < self.alike for angle in away)

    def draw(self, folder):
        """All his pictures at once."""
        hands = sorted({limb for limb, _ in self.held if limb.endswith("_hand")})
        layers = [[(hand, f"{folder}/{number}_{hand}") for hand in hands] for number in range(len(self.firsts))]
        orders = [f"person {models / self.who}.txt"]
        for number, moment in enumerate(self.firsts):
            view = moment.pose["view"]
            joints = " ".join(f"{joint} {round(angle)}" for joint, angle in moment.pose.items() if joint != "view")
            grips = " ".join(poses.postures.get(hand, hand) for hand in moment.hands)
            orders += [f"size {self.size:.3f} view {view:.0f} {above} hands {grips}",
                       f"wears {' '.join(moment.looks)} end pose {joints} end",
                       f"head {side_of(view, self.who) == 'behind' and not is_drawn(self.who, 'behind'):d}",
                       *(f"holds {hand} {file}" for hand, file in layers[number]), f"draw {folder}/{number}"]
        told = ask(*orders).splitlines()
        self.drawn = [Drawn(self.who, *one) for one in zip(self.firsts, repeat(self.size), told, layers)]

    def ways(self):
        """How far he is from his place at each moment: the heel or the toes that carry him stay. Who runs does so
        evenly."""
        across = [0]
        for (old, new), moment in zip(pairwise(self.numbers), self.moments):
            places = [pair for feet in zip(self.drawn[old].feet, self.drawn[new].feet) for pair in zip(*feet)]
            if moment.walks:  # the foot that goes back carries him
                ahead = 1 if cos(radians(moment.pose["view"])) > 0 else -1
                back = [before[0] - after[0] for before, after in places if before[1] + after[1] < 30]
                step = stride * max([0, *back], key=lambda one: ahead * one)
            else:
                before, after = min(places[0], places[3], key=lambda ankle: ankle[0][1] + ankle[1][1])
                step = before[0] - after[0]
            across.append(across[-1] + step)
        first = 0
        for number, is_running in enumerate([*(moment.runs for moment in self.moments), False]):
            if not is_running:
                last = min(number, len(across) - 1)
                for one in range(first + 1, last):
                    across[one] = across[first] + (across[last] - across[first]) * self.part(first, one, last)
                first = number
        return [way - across[-1] for way in across]

    def part(self, *numbers):
        first, now, last = (self.moments[number].when for number in numbers)
        return (now - first) / (last - first)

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

    def picture(self, number, looks=None):
        """With his head, in the light of the drawing, and where the ground below his hips is in it."""
        picture, ground = self.drawn[number].with_head(looks or self.firsts[number].looks)
        ends = int(ground[1] + self.ends * self.size)
        picture = picture.crop((0, 0, picture.width, max(1, min(picture.height, ends))))
        return picture if self.light is None else self.lit(picture, self.size), ground

    def as_group(self):
        """What stands in the drawing instead of him."""
        with tempfile.TemporaryDirectory() as folder:
            self.draw(folder)
            return self.put_together()

    def put_together(self):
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
            group.append(self.image(*seen_of_him, self.size, own[-1].across))
            self.blink(group, number, own)
        for limb, held in self.held:
            if limb == "head":
                self.carry(limb, held, seen)
                self.cover((one.before_face() for one in self.drawn), seen)
        for limb, held in self.held:
            if limb.endswith("_hand"):
                self.carry(limb, held, seen)
                self.cover((one.layer(one.layers[limb]) for one in self.drawn), seen)
        return self.node

    def breath(self):
        """His body breathes: as the drawing says, or a little by itself, unless something that lives carries him."""
        own = {} if self.is_carried else {"data-swell": ".005,3.6"}
        said = next((one.attrib for one in self.use if not len(one) and one.get("data-in") == "body"), own)
        x, y = self.space.transform_point(0, 0)
        around = {"data-around": f"{x:.1f},{y:.1f}"} if said else {}
        return {name: value for name, value in said.items() if name != "data-in"} | around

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
        with suppress(filters.Unknown):
            return filters.filtered(picture, self.light, size)
        wide, high = (side / size for side in picture.size)
        light, name = ElementTree.tostring(self.light, "unicode"), self.light.get("id")
        shown = f'<image filter="url(#{name})" width="{wide}" height="{high}" href="{embedded.embed(picture)}"/>'
        text = f"{head_of((0, 0, wide, high), picture.size)}<defs>{light}</defs>{shown}</svg>"
        return image_of(surface(text, 1)).convert("RGBA")

    def blink(self, group, number, own):
        """Now and then he shows another face, in a picture that is seen for long."""
        is_brief = all(one.until is not None and one.until - one.when < 1 for one in own)
        if is_brief or self.drawn[number].side() == "behind":
            return
        for one in self.use:
            if not len(one) and (face := one.get("data-shows")):
                others = (word for word in self.firsts[number].looks if face not in faces or word not in faces)
                blinks = {"data-blink": one.get("data-blink"), "visibility": "hidden"}
                other = ElementTree.SubElement(group, f"{{{svg}}}g", blinks)
                changed, ground = Below(*self.pictures[number]).changed_to(*self.picture(number, (face, *others)))
                changed = eyes_of(changed, self.size) if face == "shut" else changed
                other.append(self.image(changed, ground, self.size, own[-1].across))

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
        size = head_size if limb == "head" else 1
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
            (wide, high), (x, y), size = below.picture.size, below.ground, book.size
            head = head_of((-x / size, -y / size, wide / size, high / size), (wide, high))
            below.things = image_of(surface("".join([head, defs, *texts, "</svg>"]), 1)).getchannel("a")
        return below

    def changed_to(self, picture, ground):
        """What must be laid over it to see another picture of him; also where he has held something."""
        shift = tuple(round(there - here) for there, here in zip(ground, self.ground))
        before, things = Image.new("RGBA", picture.size), Image.new("L", picture.size)
        before.paste(self.picture, shift)
        if self.things:
            things.paste(self.things, shift)
        bands = ImageChops.difference(before.convert("RGBa"), picture.convert("RGBa")).split()
        change = full(reduce(ImageChops.lighter, [*bands, things]), 10).filter(ImageFilter.MaxFilter(5))
        box = change.getbbox() or (0, 0, 1, 1)
        picture = picture.copy()
        picture.putalpha(ImageChops.multiply(picture.getchannel("A"), change))
        return picture.crop(box), (ground[0] - box[0], ground[1] - box[1])


def with_flipbooks(text):
    """A drawing with all who do something in it."""
    root = ElementTree.fromstring(text)
    _, top, wide, high = map(float, root.get("viewBox").replace(",", " ").split())
    sharper = max(1, float(root.get("width", wide)) / wide)  # what is looked at from near is larger than its place

    def look_through(node, space, carrier, beside=None, gesture=None):
        """What lies beside a gesture is seen below it."""
        for number, child in enumerate(node):
            own = matrix_of(child.get("transform")) * space
            if "data-does" not in child.attrib:
                moves = {name for name in child.attrib if name.startswith("data-")}
                is_gesture = "data-frames" in moves and moves <= {"data-frames", "data-blink"}
                now = (carrier, child) if is_gesture else (None, None) if moves else (beside, gesture)
                look_through(child, own, child if moves else carrier, *now)
            else:
                place = child.get("href"), child.get("filter"), *(round(side, 3) for side in own)
                light = lights.get(child.get("filter"))
                book = Flipbook(child, own, carrier is not None, top + high + 12, light, sharper)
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
        book.pictures = None  # they are large
    return ElementTree.tostring(root, "unicode")
