"""People who move. A drawing shows somebody from people/figures/, with his feet at 0,0, by

  <use href="../../../people/figures/selvane.svg" transform="translate(700,690) scale(.8)" data-does="0 stands, .8 runs, 3 points far_finger gasps"/>

After each second stands a pose of people/poses.txt, joints that are turned otherwise (`head:20`), which of his hands and faces he
shows (`data-shows`, else the first), and from where he is seen: `left`, `front` or `behind`, else he looks to the right. The last
pose is how he is drawn. The foot that carries him stays where it is, so who runs comes from behind. What lies in <use> moves with the
joint that its `data-in` names; a filter falls on his outline (outline.py)."""
import re
from copy import deepcopy
from functools import cache
from itertools import chain, cycle, pairwise
from math import acos, atan2, cos, degrees, hypot, pi, radians
from pathlib import Path
from typing import NamedTuple
from xml.etree import ElementTree

import cairo

import near
from outline import Outline, Run

svg = "http://www.w3.org/2000/svg"
ElementTree.register_namespace("", svg)
ElementTree.register_namespace("xlink", "http://www.w3.org/1999/xlink")
upright = {"body", "waist", "chest", "head"}  # what else he has hangs from its joint
hips = .7  # of a bend at his waist; the rest is his chest's
thick = 34  # so far from the ground is a joint that lies on it
heel, toe = -24, 76  # before the ankle
fist = 45  # below the wrist
head_size = .86  # heads come from talks, where they are larger
both_ways = {"head": (("ahead", "looks_back"), -1), "near_foot": (("along", "near_aside"), .84), "far_foot": (("along", "far_aside"), .84)}
grips = "rests", "finger", "grips", "fist", "spread", "pocket"  # what hands do
crossings = {"folds": ("far", "near"), "behind_back": ("near", "far")}  # the first forearm lies where the other arm does
sides = {"right": "", "left": "", "front": "_front", "behind": "_behind"}  # from where he is seen, and which drawing shows that
between = {frozenset(("right", "left")): "front", frozenset(("front", "behind")): "right"}
turning = .15  # seconds for each drawing while he turns round; nobody sees a limb move in so short a time
poses_file = Path(__file__).resolve().parent.parent / "assets/people/poses.txt"


@cache
def poses():
    """By their names: seconds and the angles of the joints. Where there are seconds it is done again and again, by the other
    side, too, unless there is a ~ before them."""
    found, alternate = {}, set()
    for line in poses_file.read_text().splitlines():
        name, same, seconds, angles = re.fullmatch(r"([\w.]*)\s*(~?)([\d.]*)\s*([^#]*)(?:#.*)?", line).groups()
        if name:
            alternate.discard(name) if same or not seconds else alternate.add(name)
            turned = {joint: float(angle) for joint, angle in re.findall(r"(\w+) +(-?[\d.]+)", angles)}
            found.setdefault(name, []).append((float(seconds or 0), turned))
    for name in alternate:
        found[name] += [(seconds, {other_side(joint): -angle if joint == "twist" else angle for joint, angle in angles.items()})
                        for seconds, angles in found[name]]
    return found


@cache
def shown_in():
    """What his hands and feet do in each pose."""
    found = {}
    for name, *words in (line.split() for line in re.sub("#.*", "", poses_file.read_text()).splitlines() if line.strip()):
        found.setdefault(name, set()).update(word for word in words if is_hand(word) or word.endswith("_aside") or word in crossings)
    return found


def is_hand(word):
    return re.sub("^(near|far)_", "", word) in grips


def by_themselves(words):
    """What a pose shows. A drawing that says what one of his hands does speaks for both."""
    shown = set().union(*(shown_in().get(word, ()) for word in words))
    return {word for word in shown if not is_hand(word)} if any(map(is_hand, words)) else shown


def is_at_ease(words):
    """Whether he can do it in his own way: nobody gasps with a hand on his hip, and a drawing may tell what his hands do."""
    return not any(word in ("both", "gasps") or is_hand(word) or re.fullmatch("(near|far)_(arm|forearm|hand)", word)
               for word in (word.partition(":")[0] for word in words))


def has_hands_free(use):
    return not any(len(held) and re.search("hand|arm", held.get("data-in", "")) for held in use)


def other_side(word):
    return re.sub("^(near|far)(?=_)", lambda side: {"near": "far", "far": "near"}[side[0]], word)


def matrix_of(transform):
    space = cairo.Matrix()
    for name, numbers in re.findall(r"(\w+)\s*\(([^)]*)\)", transform or ""):
        by = [float(number) for number in numbers.replace(",", " ").split()]
        if name == "rotate":
            x, y = by[1:] or (0, 0)
            own = cairo.Matrix(x0=-x, y0=-y) * cairo.Matrix.init_rotate(radians(by[0])) * cairo.Matrix(x0=x, y0=y)
        elif name == "translate":
            own = cairo.Matrix(x0=by[0], y0=by[1] if by[1:] else 0)
        else:
            own = cairo.Matrix(*by) if name == "matrix" else cairo.Matrix(xx=by[0], yy=by[-1])
        space = own * space
    return space


class Joint:
    """A group that turns about its 0,0."""

    def __init__(self, node, name, carrier):
        self.node, self.name, self.carrier = node, name, carrier
        self.at = matrix_of(node.get("transform"))
        self.size = head_size if name == "head" else 1
        follows = re.findall(r"(\w+) (\S+)", node.attrib.pop("data-follows", f"{name} 1"))  # a skirt its leg, a coat's tail both
        self.models = {model: float(part) for model, part in follows}

    def turn(self, pose):
        """Against what carries it. Legs don't lean with the body, and what follows another joint can be turned further."""
        further = pose.get(self.name, 0) if self.name not in self.models else 0
        return sum(part * (pose.get(model, 0) + pose.get("body", 0) * model.endswith("_leg")) * (1 if model in upright else -1)
                   for model, part in self.models.items()) - further

    def place(self, pose):
        """Before its carrier is turned. A limb that comes towards us or goes away looks shorter. Hips stay level when he leans."""
        lean = cairo.Matrix.init_rotate(-radians(pose.get("body", 0) * self.name.endswith("_leg")))
        x, y = lean.transform_point(self.at.x0, self.at.y0)
        return cairo.Matrix(x0=x + pose.get(f"{self.name}_ahead", 0), y0=y + pose.get(f"{self.name}_shift", 0))

    def turned(self, pose):
        return self.turn(pose) + (self.carrier.turned(pose) if self.carrier else 0)

    def space(self, pose):
        own = cairo.Matrix(xx=self.size, yy=self.size) * cairo.Matrix.init_rotate(radians(self.turn(pose))) * self.place(pose)
        return own * self.carrier.space(pose) if self.carrier else own


@cache
def parsed(file):
    return ElementTree.parse(near.drawn_once(file) if near.is_modelled(file.read_text()) else file).getroot()


def whole(file):
    """A figure's drawing with the parts of others that it uses, and what gives them their colours."""
    root = deepcopy(parsed(file))
    bring_in(root, file.parent, root.find(f"{{{svg}}}defs"), {node.get("id") for node in root.iter()})
    return root


def bring_in(node, folder, defs, known):
    for use in list(node.iter(f"{{{svg}}}use")):
        other, _, name = use.get("href").partition("#")
        if not other:
            continue
        file = (folder / other).resolve()
        part = deepcopy(next((one for one in parsed(file).iter() if one.get("id") == name), None))
        if part is None:
            raise ValueError(f"there is no {name} in {other}")
        use.tag = f"{{{svg}}}g"
        del use.attrib["href"], part.attrib["id"]
        use.append(part)
        bring_in(part, file.parent, defs, known)
        for one in parsed(file).find(f"{{{svg}}}defs"):
            if one.get("id") not in known:
                known.add(one.get("id"))
                defs.append(deepcopy(one))
                bring_in(defs[-1], file.parent, defs, known)


def shown_by(node):
    return node.get("data-shows", "").split()


class Key(NamedTuple):
    when: float
    pose: dict
    words: list
    side: str
    holds_arms: bool = False  # as the drawing says, not only the pose


class View:
    """How he looks from one side, by a drawing of its own."""

    def __init__(self, file, key, side, is_brief, width=1, crossing=None):
        text = ElementTree.tostring(whole(file), "unicode")
        text = re.sub(r'( id="|url\(#|href="#| class="|(?<=[ }>])\.(?=[a-z]+ {))', rf"\g<1>{key}", text)
        self.node, self.joints, self.side, self.is_brief = ElementTree.fromstring(text), [], side, is_brief
        self.width = -width if side == "left" else width
        if crossing:
            named, (one, other) = {node.get("id"): node for node in self.node.iter()}, crossings[crossing]
            self.cross(*(named[key + limb] for limb in (f"{one}_arm", f"{one}_forearm", f"{other}_arm")))
        self.find_joints(self.node, None, key)
        self.feet = [joint for joint in self.joints if joint.name.endswith("_foot")]
        self.limbs = {joint.name: joint for joint in self.joints}

    def cross(self, arm, forearm, other):
        """Draws a forearm just before the other arm. His upper arm stays where it is."""
        arm.remove(forearm)
        apart = ElementTree.Element(arm.tag, arm.attrib)
        apart.append(forearm)
        carrier = next(one for one in self.node.iter() if other in one)
        carrier.insert(list(carrier).index(other), apart)

    def find_joints(self, node, carrier, key):
        for child in node:
            joint = carrier
            if child.get("id") and re.fullmatch(r"translate\([^)]*\)", child.get("transform", "")):
                joint = Joint(child, child.get("id").removeprefix(key), carrier)
                self.joints.append(joint)
                self.name_hands(joint)
            self.find_joints(child, joint, key)
            if joint and joint.node is child and joint.name in both_ways and (joint.name == "head" or self.side not in ("front", "behind")):
                words, wide = both_ways[joint.name]
                ahead, aside = (ElementTree.Element(f"{{{svg}}}g", {"data-shows": word}) for word in words)
                ahead.extend(child)
                aside.extend(deepcopy(list(child)))
                aside.set("transform", f"scale({wide},1)")
                child[:] = [ahead, aside]

    @staticmethod
    def name_hands(joint):
        """What both hands can do is drawn once (limbs.svg)."""
        side, _, limb = joint.name.partition("_")
        for one in joint.node.iter() if limb == "hand" else ():
            if shown_by(one):
                one.set("data-shows", " ".join(dict.fromkeys(chain(*((word, f"{side}_{word}") for word in shown_by(one))))))

    def words(self):
        return {*self.limbs, *chain(*map(shown_by, self.node.iter()))}

    def names(self, word, side):
        """What is near in one view can be far in this one: who looks to the left shows his other arm."""
        return other_side(word) if (side == "left") != (self.side == "left") else word

    def pose(self, key):
        pose = {self.names(joint, key.side): angle for joint, angle in key.pose.items()}
        if self.side in ("front", "behind"):
            return self.flat(pose, key.holds_arms)
        return self.bent(self.with_both(pose) if "both" in pose else pose)

    def with_both(self, pose):
        """The far hand goes to what the near one holds, so far below that one."""
        return pose | self.reaching("far", pose, self.limbs["near_hand"].space(pose).transform_point(0, fist + pose["both"]), fist)

    def reaching(self, side, pose, point, below):
        """How his arm is turned when what is so far below its wrist comes to a point."""
        arm, forearm, hand = (self.limbs[f"{side}_{limb}"] for limb in ("arm", "forearm", "hand"))
        body, at = arm.carrier.space(pose), arm.place(pose)
        body.invert()
        x, y = body.transform_point(*point)
        x, y, upper, lower = x - at.x0, y - at.y0, forearm.at.y0, hand.at.y0 + below
        far = max(abs(upper - lower) + 1, min(upper + lower - 1, hypot(x, y)))
        shoulder = acos((upper * upper + far * far - lower * lower) / (2 * upper * far))
        elbow = pi - acos((upper * upper + lower * lower - far * far) / (2 * upper * lower))
        bends = -1 if pose.get(f"{side}_forearm", 0) < 0 else 1
        return {f"{side}_arm": degrees(atan2(x, y) - bends * shoulder), f"{side}_forearm": degrees(bends * elbow)}

    def bent(self, stiff):
        """`waist` bends his back, `twist` brings his far shoulder forward. His shoulders stay about where they are, his hands and what
        they hold wholly: he bends less when they would be out of reach."""
        for part in (1, .6, .3, 0) if "waist" in self.limbs else (0,):
            bend, twist = (part * stiff.get(joint, 0) for joint in ("waist", "twist"))
            body = stiff.get("body", 0) - hips * bend
            pose = stiff | {"body": body, "waist": bend, "chest": body + bend, "head": stiff.get("head", 0) - (1 - hips) * bend,
                            "near_arm_ahead": -twist, "far_arm_ahead": twist}
            if not (bend or twist) or all([self.hold(f"{side}_hand", pose, stiff | {"waist": 0}) for side in ("near", "far")]):
                return pose

    def hold(self, name, pose, before):
        """Leaves a hand where it was, and says whether his arm is long enough."""
        hand, wrist = self.limbs[name], self.limbs[name].space(before)
        pose |= self.reaching(name.removesuffix("_hand"), pose, (wrist.x0, wrist.y0), 0)
        pose[name] = pose.get(name, 0) + hand.turned(pose) - hand.turned(before)
        now = hand.space(pose)
        return hypot(now.x0 - wrist.x0, now.y0 - wrist.y0) < 3

    def flat(self, pose, holds_arms):
        """What goes forwards or backwards goes aside a little, and looks shorter. Who is free to hangs his arms unevenly, and sways."""
        body, head = pose.get("body", 0), pose.get("head", 0)
        tilt = 0 if holds_arms else pose.get("twist", 0) * .25
        flat = {"body": tilt, "head": head * .3 - tilt * 1.6, "head_shift": 300 * (1 - cos(radians(body))) + abs(head) * .4}
        for side in ("near", "far"):
            arm, forearm, leg, shin = (pose.get(f"{side}_{limb}", 0) for limb in ("arm", "forearm", "leg", "shin"))
            outwards = 1 if self.limbs[f"{side}_arm"].at.x0 > 0 else -1
            lifted = abs(arm) * min(1, max(.25, (abs(arm) - 20) / 80))
            thigh, calf = (self.limbs[f"{side}_{limb}"].at.y0 for limb in ("shin", "foot"))
            up = thigh * (1 - cos(radians(leg))) + calf * (1 - cos(radians(leg + shin)))
            if lifted < 10 and not holds_arms:
                lifted, forearm = lifted + 3, max(0, forearm - (4 if side == "near" else 16))
            flat |= {f"{side}_arm": outwards * lifted, f"{side}_forearm": outwards * forearm * min(1, max(-1, (lifted - 50) / 20)),
                     f"{side}_leg": outwards * abs(leg) * .1, f"{side}_foot": -outwards * abs(leg) * .1, f"{side}_shin_shift": -min(up, thigh)}
        return flat

    def places(self, key):
        """Where his feet are, by their names in the first view, and how far he must come down to the ground."""
        pose = self.pose(key)
        places = {joint: joint.space(pose) * cairo.Matrix(xx=self.width) for joint in self.joints}
        soles = [places[foot].transform_point(x, -foot.space({}).y0)[1] for foot in self.feet for x in (heel, toe)]
        down = -max(*soles, *(place.y0 + thick for joint, place in places.items() if joint not in self.feet))
        return {self.names(foot.name, "right"): places[foot] for foot in self.feet}, down


class Figure:
    def __init__(self, use, file, key, space, light):
        self.space, self.keys, self.turns = space, [], []  # all, and which of them are said
        said = self.with_turns([self.understood(*words.split()) for words in use.get("data-does").split(",")])
        crossing = self.find_own(file.stem, said) if has_hands_free(use) else None
        self.views = {side: self.view(side, file, f"{key}{side}_", said, crossing) for side in dict.fromkeys(side for *_, side in said)}
        self.read(said)
        self.ways = self.find_ways()
        self.node = ElementTree.Element(f"{{{svg}}}g")
        for side, view in self.views.items():
            for held in deepcopy(list(use)):
                self.give(view, view.names(held.attrib.pop("data-in"), said[0][-1]), held)
            self.move(side, view)
            runs = list(self.finish(view.node, view.joints))
            if light is not None:
                poses_here = [view.pose(one) for one in self.keys if one.side == side] or [view.pose(self.keys[0])]
                view.node.insert(0, Outline(f"{key}{side}_", view, runs, poses_here).lighten(light))
            self.node.append(view.node)

    @staticmethod
    def understood(when, *words):
        """When, what he does and shows, and from where he is seen."""
        return float(when), [word for word in words if word not in sides], next((word for word in words if word in sides), "right")

    @staticmethod
    def with_turns(said):
        """Who looks to the other side turns round before that."""
        found = said[:1]
        for (before, _, old), (when, words, new) in pairwise(said):
            if middle := between.get(frozenset((old, new))):
                seconds = min(turning, (when - before) / 3)
                shown = [word for word in words if word not in poses() and ":" not in word]
                found.append((when - 2 * seconds, ["turns", *(other_side(word) if new == "left" else word for word in shown)], middle))
                found.append((when - seconds, ["turns", *shown], new))
            found.append((when, words, new))
        return found

    @staticmethod
    def find_own(who, said):
        """Adds how he himself stands or walks. His arms are crossed before or behind him all the time, or never: returns which."""
        ways = [next((way for word in words if (way := f"{who}{sides[side]}.{word}") in poses() and is_at_ease(words)), "")
                for _, words, side in said]
        crossed = [shown_in().get(way, set()) & {*crossings} for way, (_, words, _) in zip(ways, said) if words[0] != "turns"]
        always = set.intersection(*crossed)
        for way, (_, words, _) in zip(ways, said):
            if way and shown_in()[way] & {*crossings} <= always:
                words.append(way)
        return next(iter(always), None)

    @staticmethod
    def view(side, file, key, said, crossing=None):
        """His drawing for this side. One that is seen briefly is a single picture."""
        longest = max(until - when for (when, _, now), (until, *_) in zip(said, said[1:] + [(9999,)]) if now == side)
        is_brief, drawing = longest < .2, file.with_stem(file.stem + sides[side])
        if drawing.exists():
            return View(drawing, key, side, is_brief, crossing=crossing if side in ("right", "left") else None)
        if is_brief:  # while he turns round his other drawing does, if it is narrow
            return View(file, key, next(later for (*_, now), (*_, later) in pairwise(said) if now == side), is_brief, .5)
        raise ValueError(f"there is no {drawing.name}")

    def give(self, view, name, held):
        """Something to hold; or, when it is empty, a life of its own, or another face now and then."""
        node = view.limbs[name].node
        if len(held):
            node.insert(0, held)
        elif view.is_brief or not {*shown_by(held)} <= view.words():
            return  # from behind he has no face
        elif face := held.attrib.pop("data-shows", None):
            held.extend(deepcopy([child for child in node if "data-blink" not in child.attrib]))
            held.set("visibility", "hidden")
            faces = next(group for group in held.iter() if any(face in shown_by(child) for child in group))
            others = {word for child in faces for word in shown_by(child)}
            self.choose(held, [(0, [face, *(word for word in self.keys[-1].words if word not in others)])])
            node.append(held)
        else:
            (view.node if name == "body" else node).attrib.update(held.attrib)  # he sways on his feet

    def read(self, said):
        """When, how he stands, and what else is shown. A movement goes on until the next pose."""
        known = {*poses(), "both"}.union(*(view.words() for view in self.views.values()))
        for (when, words, side), (until, *_) in zip(said, said[1:] + said[-1:]):
            unknown = [word for word in words if word.partition(":")[0] not in known]
            rows = next((poses()[word] for word in words if word in poses()), None)
            if unknown or not rows:
                raise ValueError(f"nobody can do this: {' '.join(unknown or words)}")
            own = {joint: angle for word in words if "." in word for _, way in poses().get(word, ()) for joint, angle in way.items()}
            own |= {joint: float(angle) for joint, colon, angle in (word.partition(":") for word in words) if colon}
            self.turns.append(len(self.keys))
            for seconds, pose in cycle(rows):
                self.keys.append(Key(when, pose | own, words, side, any(word.endswith(("arm", "grips")) for word in (*own, *words))))
                when += seconds
                if not seconds or when > until - seconds / 2:
                    break

    def find_ways(self):
        """How far he is from his place at each key, in the view that ends there and in the one that begins: on the ground, and the
        foot that carries him stays."""
        across, down, feet = {}, {}, None

        def stand(side, number):
            nonlocal feet
            before, (feet, down[side, number]) = feet, self.views[side].places(self.keys[number])
            carries = max(feet, key=lambda foot: feet[foot].y0 + (before or feet)[foot].y0)
            way = (before or feet)[carries].x0 - feet[carries].x0
            across[side, number] = way + (list(across.values()) or [0])[-1]

        for number, key in enumerate(self.keys):
            for side in dict.fromkeys((self.keys[max(0, number - 1)].side, key.side)):
                stand(side, number)
        for first, last in pairwise(self.turns):  # who runs does so evenly
            side, begins, lasts = self.keys[first].side, self.keys[first].when, self.keys[last].when - self.keys[first].when
            for number in range(first + 1, last):
                part = (self.keys[number].when - begins) / lasts
                across[side, number] = across[side, first] + (across[side, last] - across[side, first]) * part
        return {place: (x - list(across.values())[-1], down[place]) for place, x in across.items()}

    def move(self, side, view):
        """Draws him as he stands at the end, and says how each joint comes to that."""
        own = []
        for (one, number), way in self.ways.items():
            key = self.keys[number]
            if one == side and key.side != side and view.is_brief:  # until then he stays as he was
                own.append((own[-1][0]._replace(when=key.when), own[-1][1]))
            elif one == side:
                own.append((key, way))
        last, (x, y) = own[-1]
        last_pose, here = view.pose(last), cairo.Matrix(xx=view.width, x0=x, y0=y) * self.space
        mirrored = -1 if here.xx * here.yy < here.xy * here.yx else 1
        for joint in view.joints:
            carrier = joint.carrier.space(last_pose) * here if joint.carrier else here
            middle, at, keys = (joint.space(last_pose) * here).transform_point(0, 0), joint.place(last_pose), []
            for key, way in own:
                pose = view.pose(key)
                place = joint.place(pose)
                shift = carrier.transform_distance(place.x0 - at.x0, place.y0 - at.y0)
                if not joint.carrier:
                    shift = map(sum, zip(shift, self.space.transform_distance(way[0] - x, way[1] - y)))
                keys.append((key.when, *shift, mirrored * radians(joint.turn(pose) - joint.turn(last_pose))))
            if keys[1:] and not (view.is_brief and joint.carrier):
                self.act(joint.node, keys)
            self.turn_about(joint.node, *middle)
            joint.node.set("transform", f"translate({at.x0:g},{at.y0:g}) rotate({joint.turn(last_pose):g})" + f" scale({joint.size})" * (joint.size != 1))
        self.choose(view.node, [(key.when, key.words) for key, _ in own if key.side == side])
        view.node.tag = f"{{{svg}}}g"
        view.node.attrib = {name: value for name, value in view.node.items() if name.startswith(("stroke", "data-"))}
        self.turn_about(view.node, *self.space.transform_point(x, 0))
        view.node.set("transform", f"translate({x:g},{y:g}) scale({view.width:g},1)")
        self.appear(view.node, [(key.when, key.side == side) for key in self.keys])

    def finish(self, node, joints, joint=None):
        """What moves alone has its own light, and what is drawn after a limb lies before it."""
        own = next((one for one in joints if one.node is node), None)
        shapes, still, is_after_limb = [], None, False
        for shape in node:
            if shape.tag.endswith(("}defs", "}style")):
                shapes.append(shape)
                continue
            if any(name.startswith("data-") for one in shape.iter() for name in one.attrib):
                yield from self.finish(shape, joints, own or joint)
                still, is_after_limb = None, True
                shapes.append(shape)
                continue
            if still is None:
                still = ElementTree.Element(f"{{{svg}}}g", {"data-acts": "0"} if is_after_limb else {})
                yield Run(own or joint, still, bool(own))
                shapes.append(still)
            still.append(shape)
        node[:] = shapes

    @staticmethod
    def turn_about(node, x, y):
        if any(name.startswith("data-") for name in node.attrib):
            node.set("data-around", f"{x:.1f},{y:.1f}")

    @staticmethod
    def act(node, keys):
        node.set("data-acts", " ".join(",".join(f"{round(number, 4):g}" for number in key) for key in keys))

    def appear(self, node, seen):
        """Only when it is seen. It comes just before what it takes the place of goes: nothing shines through."""
        changes = [(when - .02 * now, now) for (_, before), (when, now) in pairwise(seen) if now != before]
        if changes:
            self.act(node, [(seen[0][0], 0, 0, 0, 1, seen[0][1]), *((when + late, 0, 0, 0, 1, then) for when, now in changes
                                                                    for late, then in ((0, not now), (.02, now)))])
            if not seen[-1][1]:
                node.set("visibility", "hidden")

    def choose(self, node, said):
        """Of its hands and faces one is shown."""
        choice = [child for child in node if shown_by(child)]
        shown = [next((one for some in ({*words}, by_themselves(words)) for one in choice if {*shown_by(one)} & some), choice[0])
                 for _, words in said] if choice else []
        for one in choice:
            del one.attrib["data-shows"]
            if one not in shown:
                node.remove(one)
            else:
                self.appear(one, [(when, now is one) for (when, _), now in zip(said, shown)])
        for child in node:
            self.choose(child, said)


def with_people(text, folder):
    """A drawing in which they stand as groups that live."""
    root = ElementTree.fromstring(text)

    def look_through(node, space):
        for number, child in enumerate(node):
            here = matrix_of(child.get("transform")) * space
            if "data-does" not in child.attrib:
                look_through(child, here)
                continue
            file = child.get("href")
            node[number] = Figure(child, folder / file, f"{Path(file).stem}_{next(numbers)}_", here, lights.get(child.get("filter"))).node
            node[number].set("transform", child.get("transform", ""))

    numbers = iter(range(99))
    lights = {f"url(#{one.get('id')})": one for one in root.iter(f"{{{svg}}}filter")}
    look_through(root, cairo.Matrix())
    return ElementTree.tostring(root, "unicode")
