"""Selvane's arm, where a drawing shows one of her hands by

  <image href="../../../people/long_arm.svg" width="1300" height="700" transform="translate(190,270) rotate(40) scale(.5) translate(-50,-70)"/>

Each hand tells by its empty group `wrist` where the sleeve begins. The lower half lies over the hand and goes with it. The upper half
hangs from the elbow and leads down to her, who stands below the picture: while the hand works (`data-acts`), the elbow bends.
Where a scene file turns the whole picture, `data-turned="180"` tells how far, and so where below is."""
import re
from functools import cache
from math import atan2, degrees, pi, radians
from pathlib import Path
from xml.etree import ElementTree

import cairo

import near
from figures import matrix_of, svg

people = Path(__file__).resolve().parent.parent / "assets/people"
sleeve = {"sleeve_fore.svg": (-100, -40, 200, 400), "sleeve_upper.svg": (-130, -70, 260, 1200)}  # where each half is drawn
elbow = 0, 260  # below the wrist, which is 0,0
most, easy, limber = radians(125), radians(25), radians(38)  # so far an elbow bends, without effort, and then the wrist, too
at_rest = [0, 0, 0, 1, 1]


def shows_arms(text):
    return re.search(r"people/\w+_arm\.svg", text) is not None


@cache
def wrist_of(hand):
    """Where the sleeve begins, in the words of the hand's drawing."""
    return re.search(r'id="wrist" transform="([^"]*)"', near.drawn_once(people / hand).read_text())[1]


def picture(hand, name):
    """A half of the sleeve, found where the hand is."""
    x, y, width, height = map(str, sleeve[name])
    return ElementTree.Element(f"{{{svg}}}image", {"href": hand.get("href").rpartition("/")[0] + f"/{name}", "x": x, "y": y, "width": width, "height": height})


class Mover:
    """A group that acts, and carries the arm."""

    def __init__(self, node):
        self.keys = [[float(number) for number in key.split(",")] for key in node.get("data-acts").split()]
        self.keys = [key + at_rest[len(key) - 1:] for key in self.keys]
        self.around = [float(number) for number in node.get("data-around", "0,0").split(",")]

    def at(self, time):
        """How far it is from its place then: across, down, turned and how large."""
        before = max((key for key in self.keys if key[0] <= time), default=self.keys[0], key=lambda key: key[0])
        after = next((key for key in self.keys if key[0] > time), before)
        part = (time - before[0]) / (after[0] - before[0]) if after[0] > before[0] and time > before[0] else 0
        return [a + (b - a) * part for a, b in zip(before[1:5], after[1:5])]

    def space(self, time):
        across, down, angle, size = self.at(time)
        x, y = self.around
        return cairo.Matrix(x0=-x, y0=-y) * cairo.Matrix(xx=size, yy=size) * cairo.Matrix.init_rotate(angle) * cairo.Matrix(x0=x + across, y0=y + down)


def direction(space, x=0, y=1):
    across, down = space.transform_distance(x, y)
    return atan2(down, across)


def near_zero(angle):
    return (angle + pi) % (2 * pi) - pi


def bend(carriers, at, box, turned):
    """How the upper half is turned against the lower one at each second, and last as it is drawn; and how high the elbow is."""
    movers = [Mover(node) for node in carriers if node.get("data-acts")]
    times = sorted({key[0] for mover in movers for key in mover.keys}) or [0]
    left, top, wide, high = box
    length = 300 * abs(at.xx * at.yy - at.xy * at.yx) ** .5
    keys = []
    for time in times:
        now = at
        for mover in movers:
            now = now * mover.space(time)
        x, y = now.transform_point(*elbow)
        shoulder = x + (left + wide / 2 - x) * .3, max(top + high, y) + 1.5 * length
        wanted = atan2(shoulder[1] - y, shoulder[0] - x) if turned is None else pi / 2 - radians(float(turned))
        keys.append((time, max(-most, min(most, near_zero(wanted - direction(now)))), y))
    return keys


def flexed(keys):
    """So far the wrist bends, too, where the elbow would have to bend sharply."""
    middle = sorted(angle for _, angle, _ in keys)[len(keys) // 2]
    return max(-limber, min(limber, middle - max(-easy, min(easy, middle))))


def add_sleeve(image, path, box):
    """Beside the hand, and under what acts with it. The path leads from the whole drawing to what holds the hand."""
    turned = image.attrib.pop("data-turned", None)
    wrist, at = wrist_of(image.get("href").rpartition("/")[2]), matrix_of(image.get("transform"))
    for node in path[::-1]:
        at = at * matrix_of(node.get("transform"))
    mirrored = -1 if at.xx * at.yy < at.xy * at.yx else 1
    flex = mirrored * flexed(bend(path[::-1], matrix_of(wrist) * at, box, turned))
    at = cairo.Matrix.init_rotate(flex) * matrix_of(wrist) * at
    keys, joint = bend(path[::-1], at, box, turned), at.transform_point(*elbow)
    place = f'{image.get("transform", "")} {wrist} rotate({degrees(flex):.1f})'
    fore, upper = picture(image, "sleeve_fore.svg"), picture(image, "sleeve_upper.svg")
    fore.set("transform", place)
    upper.set("transform", f"{place} translate({elbow[0]},{elbow[1]}) rotate({mirrored * degrees(keys[-1][1]):.1f})")
    path[-1].insert([*path[-1]].index(image) + 1, fore)
    # A filter belongs on what moves: so the upper half gets a group with the same light.
    actor = max((number for number, node in enumerate(path) if node.get("data-acts")), default=len(path) - 1)
    holder, within = path[actor], path[actor + 1:]
    number = [*holder].index(within[0] if within else image)
    for node in within[::-1]:
        group = ElementTree.Element(node.tag, {name: value for name, value in node.items() if name != "id"})
        group.append(upper)
        upper = group
    if len(keys) > 1:
        acts = " ".join(f"{time:g},0,0,{angle - keys[-1][1]:.3f}" for time, angle, _ in keys)
        # Before it begins it is as far down as the elbow rises: so what then comes into the picture is drawn, too.
        acts = f"{keys[0][0] - 1:g},0,{max(0, joint[1] - min(y for *_, y in keys)):.0f} {acts}"
        group = ElementTree.Element(f"{{{svg}}}g", {"data-acts": acts, "data-around": f"{joint[0]:.1f},{joint[1]:.1f}"})
        group.append(upper)
        upper = group
        part_from_below(holder, number)
    holder.insert(number, upper)


def part_from_below(holder, first):
    """What stands still before the bending half would have a hole where that was."""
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


def with_arms(text):
    """A drawing in which each of her hands has an arm."""
    root = ElementTree.fromstring(text)
    box = [float(number) for number in root.get("viewBox").replace(",", " ").split()]
    found = []

    def look_through(path):
        for child in path[-1]:
            if child.tag.endswith("}image") and shows_arms(child.get("href", "")):
                found.append((child, path))
            look_through([*path, child])

    look_through([root])
    for image, path in found:
        add_sleeve(image, path, box)
    return ElementTree.tostring(root, "unicode")
