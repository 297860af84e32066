"""Selvane's arm, where a drawing shows one of her hands by

  <image href="../../../people/long_arm.svg" width="1300" height="700"
         transform="translate(190,270) rotate(40) scale(.5) translate(-50,-70)"/>

She stands before the picture: so the arm comes from below, from the side where the hand leads, and grows large
towards us. In a close-up it comes from the side, too, where that is nearer: it hides as little as it can. It is one
piece from the sleeve's end to beyond the picture (people/model/near_arm.h). While the hand works (`data-acts`), it
turns about the wrist. The item that is used (`inv_hammer.svg` in `..._use_hammer.svg`) comes in her hand, if it then
lies where the hand meets it. Hand and arm are lit by the `lamp` of their place. Where a scene file turns the whole
picture, `data-turned="180"` tells how far, and so where below is."""
import re
from functools import cache
from itertools import pairwise
from math import atan2, cos, degrees, pi, radians, sin
from xml.etree import ElementTree

import cairo

from . import near
from .files import people
from .svg import matrix_of, svg, view_box

forearm = 178  # below the wrist, which is 0,0
easy, limber, most = radians(34), radians(75), radians(120)  # so far a wrist bends, then while it works, and an elbow
sideways = radians(34)  # so far from the side she reaches in
outwards = radians(17)  # ... and so far out to what lies at the edge
close_up = 740, 500  # with a frame round it; without one, an arm is seen beyond
reluctant = 160  # units that it may be longer, rather than lead a radian farther to the side
beyond = 130  # the edge it still goes: its end isn't cut along it
like_it = radians(30), 45  # elbows and lamps nearly alike share a picture
lengths = 260, 420, 620, 860, 1150, 1500
at_rest = [0, 0, 0, 1, 1]
swift = 500  # units: so far a hand goes in a second as it comes
near_enough = 120  # and so little an item moves until then


def shows_arms(text):
    return re.search(r"people/\w+_arm\.svg", text) is not None


@cache
def wrist_of(hand):
    """Where the sleeve begins, in the words of the hand's drawing."""
    return re.search(r'id="wrist" transform="([^"]*)"', near.drawn_once(people / hand).read_text())[1]


@cache
def scene_of(drawing):
    return drawing.parent / f"{drawing.parent.name}.xml"


def lamp_of(drawing):
    """Where the lamp of its place stands, in the drawing's own coordinates."""
    scene = scene_of(drawing)
    for place in ElementTree.parse(scene).getroot() if scene.exists() else []:
        if any(drawing.stem in (node.get("name"), node.get("res", "").rpartition("/")[2]) for node in place.iter()):
            return [float(number) for number in place.get("lamp", "200,0").split(",")]
    return 200, 0


class Mover:
    """A group that acts, and carries the arm."""

    def __init__(self, node):
        self.node = node
        self.keys = [[float(number) for number in key.split(",")] for key in node.get("data-acts").split()]
        self.keys = [key + at_rest[len(key) - 1:] for key in self.keys]
        self.around = [float(number) for number in node.get("data-around", "0,0").split(",")]

    def key_at(self, time):
        """The time, how far it is from its place then: across, down, turned and how large; and how much is seen."""
        before = max((key for key in self.keys if key[0] <= time), default=self.keys[0], key=lambda key: key[0])
        after = next((key for key in self.keys if key[0] > time), before)
        part = (time - before[0]) / (after[0] - before[0]) if after[0] > before[0] and time > before[0] else 0
        return [time] + [a + (b - a) * part for a, b in zip(before[1:], after[1:])]

    def begin_with(self, keys):
        self.keys = keys + [key for key in self.keys if key[0] > keys[-1][0]]
        self.node.set("data-acts", " ".join(",".join(f"{number:g}" for number in key) for key in self.keys))

    def space(self, time):
        across, down, angle, size = self.key_at(time)[1:5]
        x, y = self.around
        turned = cairo.Matrix(x0=-x, y0=-y) * cairo.Matrix(xx=size, yy=size) * cairo.Matrix.init_rotate(angle)
        return turned * cairo.Matrix(x0=x + across, y0=y + down)


def near_zero(angle):
    return (angle + pi) % (2 * pi) - pi


def between(least, number, most):
    return max(least, min(number, most))


class Arm:
    """How it leads from the wrist to her. Angles count from straight down, to the right."""

    def __init__(self, carriers, at, box, turned):
        movers = [Mover(node) for node in carriers if node.get("data-acts")]
        self.times = sorted({key[0] for mover in movers for key in mover.keys}) or [0]
        self.size = abs(at.xx * at.yy - at.xy * at.yx) ** .5
        self.wrist = at.transform_point(0, 0)
        left, top, wide, high = box
        leads, spaces = [], []
        for time in self.times:
            now = cairo.Matrix()
            for mover in movers:
                now = now * mover.space(time)
            spaces.append(now)
            leads.append(self.lead(at * now))
        self.places = [(at * space).transform_point(0, 0) for space in spaces]
        middle = sorted(range(len(leads)), key=leads.__getitem__)[len(leads) // 2]
        natural, self.at_work = leads[middle], spaces[middle]
        self.wanted = radians(float(turned)) if turned is not None else between(-sideways, .5 * natural, sideways)
        x, y = self.places[middle]
        if turned is None and (wide, high) == close_up:  # it comes from the nearest edge
            self.wanted = min((radians(angle) for angle in range(-60, 61, 3)),
                              key=lambda way: self.way_out(x, y, way, box) + reluctant * (way - self.wanted) ** 2)
        elif turned is None:  # it ends within the drawing's lower edge, if need be by reaching out
            below = max(1, top + high - y)
            half = min(50 * self.size + .13 * below, wide / 2)
            first, last = atan2(left + half - x, below), atan2(left + wide - half - x, below)
            self.wanted = between(min(outwards, first), self.wanted, max(-outwards, last))
        bends = [near_zero(self.wanted - leads[0])]
        for lead in leads[1:]:  # she may turn it round and round
            bends.append(bends[-1] + near_zero(self.wanted - lead - bends[-1]))
        middle = (min(bends) + max(bends)) / 2
        self.elbow = between(-most, round((middle - between(-easy, middle, easy)) / like_it[0]) * like_it[0], most)
        self.turns = [middle + between(-limber, bend - middle, limber) for bend in bends]  # against the hand
        self.starts = self.lead(at) + self.turns[-1] - self.elbow  # as it is drawn
        far = max(wide, high) / max(.5, cos(self.wanted))
        if turned is None:
            far = max(self.way_out(x, y, self.wanted, box) for x, y in self.places)
        needed = far / self.size - forearm * max(0, cos(self.wanted - self.elbow)) + beyond
        self.length = next((length for length in lengths if length > needed), lengths[-1])

    @staticmethod
    def way_out(x, y, angle, box):
        """How far it is from there to the lower edge or, in a close-up, to that at its side."""
        left, top, wide, high = box
        aside = left + wide - x if angle > 0 else x - left
        down = max(0, top + high - y) / cos(angle)
        return min(down, max(0, aside) / abs(sin(angle))) if (wide, high) == close_up and angle else down

    def comes(self):
        """When it has come into the picture; 0: it is there."""
        moves, came = list(zip(self.times, (complex(*place) for place in self.places))), 0
        for (before, there), (time, here) in pairwise(moves):
            if abs(here - there) > swift * (time - before):
                came = time
            elif came:
                break
        return came

    @staticmethod
    def lead(space):
        return atan2(*space.transform_distance(0, 1))


def lit_from(space, way):
    """Where the lamp stands for a picture that is turned and mirrored like that: 0 is to the right, 90 above."""
    space = cairo.Matrix(space.xx, space.yx, space.xy, space.yy)
    space.invert()
    across, down = space.transform_distance(*way)
    return round(degrees(atan2(-down, across)) / like_it[1]) * like_it[1] % 360


def space_of(path):
    space = cairo.Matrix()
    for node in path[::-1]:
        space = space * matrix_of(node.get("transform"))
    return space


def light_up(image, own, lamp):
    """And tells the way to the lamp. One below her hand lights it from the side."""
    x, y = own.transform_point(50, 70)
    way = lamp[0] - x, min(lamp[1], y - 60) - y
    drawing = people / image.get("href").rpartition("/")[2]
    image.set("href", str(near.lit(drawing, lit_from(own, way))))
    for side, number in zip(("x", "y", "width", "height"), view_box(drawing.read_text())):
        image.set(side, f"{number:g}")  # the whole hand, also what rises above the thing it holds
    return way


def add_arm(image, path, box, lamp):
    """Over the hand, and under what acts with it. The path leads from the whole drawing to what holds the hand."""
    turned = image.attrib.pop("data-turned", None)
    back = space_of(path)
    own = matrix_of(image.get("transform")) * back
    arm = Arm(path[::-1], matrix_of(wrist_of(image.get("href").rpartition("/")[2])) * own, box, turned)
    x, y = arm.wrist
    way = light_up(image, own * arm.at_work, lamp)
    stands = cairo.Matrix(xx=arm.size, yy=arm.size) * cairo.Matrix.init_rotate(-arm.starts) * cairo.Matrix(x0=x, y0=y)
    back.invert()
    picture = near.arm(round(degrees(arm.elbow)), arm.length, lit_from(stands * arm.at_work, way))
    numbers = ",".join(f"{number:.4f}" for number in stands * back)
    box = {name: str(number) for name, number in zip(("x", "y", "width", "height"), near.arm_box)}
    shown = ElementTree.Element(f"{{{svg}}}image", box | {"href": str(picture), "transform": f"matrix({numbers})"})
    # A filter belongs on what moves: so the arm gets a group with the same light.
    actor = max((number for number, node in enumerate(path) if node.get("data-acts")), default=len(path) - 1)
    holder, within = path[actor], path[actor + 1:]
    number = [*holder].index(within[0] if within else image) + 1
    for node in within[::-1]:
        group = ElementTree.Element(node.tag, {name: value for name, value in node.items() if name != "id"})
        group.append(shown)
        shown = group
    if len({round(turn, 2) for turn in arm.turns}) > 1:
        acts = " ".join(f"{time:g},0,0,{arm.turns[-1] - turn:.3f}" for time, turn in zip(arm.times, arm.turns))
        # Before it begins it is as far down as the wrist rises: so what then comes into the picture is drawn, too.
        acts = f"{arm.times[0] - 1:g},0,{max(0, y - min(y for _, y in arm.places)):.0f} {acts}"
        group = ElementTree.Element(f"{{{svg}}}g", {"data-acts": acts, "data-around": f"{x:.1f},{y:.1f}"})
        group.append(shown)
        shown = group
        part_from_below(holder, number)
    holder.insert(number, shown)
    return arm


def bring_item(root, name, arms, carriers):
    """Until the hand that comes first has reached its place it carries the item that is used."""
    arm = min((arm for arm in arms if arm.comes()), default=None, key=Arm.comes)
    used = re.search(r"_use_([a-z]+)", name)
    if not arm or not used:
        return
    meets = arm.comes()
    x, y = arm.places[arm.times.index(meets)]

    def look_through(node, actor):
        for child in [*node]:
            if child.tag.endswith(("}defs", "}clipPath")):
                continue
            if child.tag.endswith("}image") and re.search(rf"\binv_{used[1]}[0-9_]*\.svg", child.get("href", "")):
                bring(actor if actor is not None else alone(node, child))
            else:
                look_through(child, child if child.get("data-acts") else actor)

    def alone(holder, image):
        actor = ElementTree.Element(f"{{{svg}}}g", {"data-acts": "0"})
        holder.insert([*holder].index(image), actor)
        holder.remove(image)
        actor.append(image)
        return actor

    def bring(actor):
        mover = Mover(actor)
        first, then = mover.key_at(0), mover.key_at(meets)
        if min(first[5], then[5]) < 1 or abs(complex(*first[1:3]) - complex(*then[1:3])) > near_enough:
            return
        comes = [[time, then[1] + across - x, then[2] + down - y, *then[3:]]
                 for time, (across, down) in zip(arm.times, arm.places) if time < meets]
        mover.begin_with(comes + [then])
        for node in actor.iter():
            if node is not actor and node in carriers:  # the item carries the hand
                inner = Mover(node)
                inner.begin_with([inner.key_at(meets)])

    look_through(root, None)


def light_thumb(image, path, lamp):
    light_up(image, matrix_of(image.get("transform")) * space_of(path), lamp)


def part_from_below(holder, first):
    """What stands still before the turning arm would have a hole where that was."""
    still = None
    for child in [*holder][first:]:
        if any(name.startswith("data-") for one in child.iter() for name in one.attrib):
            still = None
            continue
        if still is None:
            still = ElementTree.Element(f"{{{svg}}}g", {"data-acts": "0"})
            holder.insert([*holder].index(child), still)
        holder.remove(child)
        still.append(child)


def with_arms(text, drawing):
    """A drawing in which each of her hands has an arm."""
    root = ElementTree.fromstring(text)
    box = [float(number) for number in root.get("viewBox").replace(",", " ").split()]
    found = []

    def look_through(path):
        for child in path[-1]:
            shown = child.get("href", "") if child.tag.endswith("}image") else ""
            if re.search(r"people/(\w+_arm|holding_thumb)\.svg", shown):
                found.append((child, path))
            look_through([*path, child])

    look_through([root])
    lamp = lamp_of(drawing)
    carriers, arms = {node for _, path in found for node in path if node.get("data-acts")}, []
    for image, path in found:
        if shows_arms(image.get("href")):
            arms.append(add_arm(image, path, box, lamp))
        else:
            light_thumb(image, path, lamp)
    bring_item(root, drawing.stem, arms, carriers)
    return ElementTree.tostring(root, "unicode")
