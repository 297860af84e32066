"""People who move. A drawing shows somebody from people/figures/, with his feet at 0,0, by

  <use href="../../../people/figures/selvane.svg" transform="translate(700,690) scale(.8)" data-does="0 stands, .8 runs, 3 points far_finger gasps"/>

After each second stands a pose of people/poses.txt, joints that are turned otherwise (`head:20`), and which of his hands and faces
he shows (`data-shows`, else the first). The last pose is how he is drawn. The foot that carries him stays where it is, so who runs
comes from behind. What lies in <use> moves with the joint that its `data-in` names; a filter falls on each limb."""
import re
from functools import cache
from itertools import cycle, pairwise
from math import radians
from pathlib import Path
from xml.etree import ElementTree

import cairo

svg = "http://www.w3.org/2000/svg"
ElementTree.register_namespace("", svg)
ElementTree.register_namespace("xlink", "http://www.w3.org/1999/xlink")
upright = {"body", "head"}  # what else he has hangs from its joint
thick = 34  # so far from the ground is a joint that lies on it
heel, toe = -24, 76  # before the ankle
poses_file = Path(__file__).resolve().parent.parent / "assets/people/poses.txt"


@cache
def poses():
    """By their names: seconds and the angles of the joints. Where there are seconds it is done again and again, by the other
    side, too."""
    found = {}
    for line in poses_file.read_text().splitlines():
        name, seconds, angles = re.fullmatch(r"(\w*)\s*([\d.]*)\s*([^#]*)(?:#.*)?", line).groups()
        if name:
            words = angles.split()
            found.setdefault(name, []).append((float(seconds or 0), dict(zip(words[::2], map(float, words[1::2])))))
    for rows in found.values():
        if rows[0][0]:
            rows += [(seconds, {other_side(joint): angle for joint, angle in angles.items()}) for seconds, angles in rows]
    return found


def other_side(joint):
    side, _, limb = joint.partition("_")
    return f"{ {'near': 'far', 'far': 'near'}[side]}_{limb}" if limb else joint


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
        self.model, _, self.part = node.attrib.pop("data-follows", f"{name} 1").partition(" ")  # a skirt follows the leg

    def turn(self, pose):
        """Against what carries it. Legs don't lean with the body."""
        angle = pose.get(self.model, 0) + pose.get("body", 0) * self.model.endswith("_leg")
        return float(self.part) * angle * (1 if self.model in upright else -1)

    def space(self, pose):
        own = cairo.Matrix.init_rotate(radians(self.turn(pose))) * self.at
        return own * self.carrier.space(pose) if self.carrier else own


def whole(file):
    """A figure's drawing with the parts of others that it uses, and what gives them their colours."""
    root = ElementTree.parse(file).getroot()
    defs, known = root.find(f"{{{svg}}}defs"), {node.get("id") for node in root.iter()}
    for use in list(root.iter(f"{{{svg}}}use")):
        other, _, name = use.get("href").partition("#")
        if other:
            drawing = ElementTree.parse(file.parent / other).getroot()
            part = next(node for node in drawing.iter() if node.get("id") == name)
            use.tag = f"{{{svg}}}g"
            del use.attrib["href"], part.attrib["id"]
            use.append(part)
            for node in drawing.find(f"{{{svg}}}defs"):
                if node.get("id") not in known:
                    known.add(node.get("id"))
                    defs.append(node)
    return root


class Figure:
    def __init__(self, use, file, key, space):
        text = ElementTree.tostring(whole(file), "unicode")
        text = re.sub(r'( id="|url\(#|href="#| class="|(?<=[ }>])\.(?=[a-z]+ {))', rf"\g<1>{key}", text)
        self.node, self.space, self.joints = ElementTree.fromstring(text), space, []
        self.find_joints(self.node, None, key)
        self.feet = [joint for joint in self.joints if joint.name.endswith("_foot")]
        limbs = {joint.name: joint.node for joint in self.joints}
        for held in list(use):
            limbs[held.attrib.pop("data-in")].insert(0, held)
        self.words = {*poses(), *limbs, *" ".join(node.get("data-shows", "") for node in self.node.iter()).split()}
        self.keys, self.turns = [], []  # all, and which of them are said
        self.read(use.get("data-does"))
        self.choose(self.node)
        self.move()
        self.finish(self.node, use.get("filter"))

    def find_joints(self, node, carrier, key):
        for child in node:
            joint = carrier
            if child.get("id") and re.fullmatch(r"translate\([^)]*\)", child.get("transform", "")):
                joint = Joint(child, child.get("id").removeprefix(key), carrier)
                self.joints.append(joint)
            self.find_joints(child, joint, key)

    def read(self, does):
        """When, how he stands, and what else is shown. A movement goes on until the next pose."""
        said = [(float(when), words) for when, *words in map(str.split, does.split(","))]
        for (when, words), (until, _) in zip(said, said[1:] + said[-1:]):
            unknown = [word for word in words if word.partition(":")[0] not in self.words]
            rows = next((poses()[word] for word in words if word in poses()), None)
            if unknown or not rows:
                raise ValueError(f"nobody can do this: {' '.join(unknown or words)}")
            own = {joint: float(angle) for joint, colon, angle in (word.partition(":") for word in words) if colon}
            self.turns.append(len(self.keys))
            for seconds, pose in cycle(rows):
                self.keys.append((when, pose | own, words))
                when += seconds
                if not seconds or when > until - seconds / 2:
                    break

    def ways(self):
        """How far he is from his place at each key: on the ground, and the foot that carries him stays."""
        across, down, before = [0], [], None
        for _, pose, _ in self.keys:
            places = {joint: joint.space(pose) for joint in self.joints}
            soles = [places[foot].transform_point(x, -foot.space({}).y0)[1] for foot in self.feet for x in (heel, toe)]
            down.append(-max(*soles, *(place.y0 + thick for joint, place in places.items() if joint not in self.feet)))
            if before:
                carries = max(self.feet, key=lambda foot: places[foot].y0 + before[foot].y0)
                across.append(across[-1] + before[carries].x0 - places[carries].x0)
            before = places
        for first, last in pairwise(self.turns):  # who runs does so evenly
            begins, lasts = self.keys[first][0], self.keys[last][0] - self.keys[first][0]
            for key in range(first + 1, last):
                across[key] = across[first] + (across[last] - across[first]) * (self.keys[key][0] - begins) / lasts
        return [(x - across[-1], y) for x, y in zip(across, down)]

    def move(self):
        ways, (_, last, _) = self.ways(), self.keys[-1]
        here = cairo.Matrix(y0=ways[-1][1]) * self.space
        mirrored = -1 if here.xx * here.yy < here.xy * here.yx else 1
        for joint in self.joints:
            x, y = (joint.space(last) * here).transform_point(0, 0)
            turns = [mirrored * radians(joint.turn(pose) - joint.turn(last)) for _, pose, _ in self.keys]
            shifts = [self.space.transform_distance(x, y - ways[-1][1]) if not joint.carrier else (0, 0) for x, y in ways]
            if ways[1:]:
                self.act(joint.node, [(when, *shift, turn) for (when, *_), shift, turn in zip(self.keys, shifts, turns)])
                joint.node.set("data-around", f"{x:.1f},{y:.1f}")
            joint.node.set("transform", f"translate({joint.at.x0:g},{joint.at.y0 + (0 if joint.carrier else ways[-1][1]):g}) rotate({joint.turn(last):g})")

    def finish(self, node, light):
        """What moves alone has its own light, and what is drawn after a limb lies before it."""
        shapes, still, is_after_limb = [], None, False
        for shape in node:
            if shape.tag.endswith("}defs") or any(name.startswith("data-") for one in shape.iter() for name in one.attrib):
                self.finish(shape, light)
                still, is_after_limb = None, is_after_limb or not shape.tag.endswith("}defs")
                shapes.append(shape)
                continue
            if still is None:
                still = ElementTree.Element(f"{{{svg}}}g", {"data-acts": "0"} if is_after_limb else {})
                if light:
                    still.set("filter", light)
                shapes.append(still)
            still.append(shape)
        node[:] = shapes

    @staticmethod
    def act(node, keys):
        node.set("data-acts", " ".join(",".join(f"{round(number, 4):g}" for number in key) for key in keys))

    def choose(self, node):
        """Of its hands and faces one is shown."""
        choice = [child for child in node if child.get("data-shows")]
        shown = [next((one for one in choice if {*one.get("data-shows").split()} & {*words}), choice[0]) for *_, words in self.keys] if choice else []
        for one in choice:
            del one.attrib["data-shows"]
            if one not in shown:
                node.remove(one)
            elif {*shown} != {one}:
                keys = [(when + late, 0, 0, 0, 1, then is one) for (when, *_), before, now in zip(self.keys, shown[:1] + shown, shown)
                        for late, then in ((-.02, before), (0, now)) if when + late >= 0]
                self.act(one, keys)
                if one is not shown[-1]:
                    one.set("visibility", "hidden")
        for child in node:
            self.choose(child)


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
            figure = Figure(child, folder / file, f"{Path(file).stem}_{next(numbers)}_", here)
            node[number] = ElementTree.Element(f"{{{svg}}}g", {key: value for key, value in figure.node.items() if key.startswith("stroke")})
            node[number].set("transform", child.get("transform", ""))
            node[number].extend(figure.node)

    numbers = iter(range(99))
    look_through(root, cairo.Matrix())
    return ElementTree.tostring(root, "unicode")
