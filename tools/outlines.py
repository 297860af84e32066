#!/usr/bin/python3
"""Writes into a search's scene file where its things lie, as `scenes.py --write` does, and the outlines within which
they are pressed: a few corners round what is seen of each.

  outlines.py assets/levels/level1/ho_howeapon"""
import argparse
import math
import re
from pathlib import Path

import cairo
from PIL import ImageChops, ImageFilter

from drawing.files import BrokenDrawing
from drawing.layout import Layout, touch
from drawing.render import image_of, zoom

exactness = 2.5  # units by which a corner may be left out
notch = 15  # what is narrower than twice that belongs to it: nobody means what lies between two arms of a starfish
speck = 60  # square units: smaller pieces are nothing to press


def seen(pixels):
    """White where something was drawn; a pixel for each unit."""
    alpha = image_of(pixels).getchannel("a")
    return alpha.resize([round(side / zoom) for side in alpha.size]).point(lambda value: 255 * (value > 100))


def widened(mask, by):
    return mask.filter(ImageFilter.MaxFilter(2 * (round(by) + notch) + 1)).filter(ImageFilter.MinFilter(2 * notch + 1))


def loops(mask):
    """Along the edges of its pixels, with the white ones on the right."""
    width, height = mask.size
    white, ways = mask.load(), {}

    def is_white(x, y):
        return 0 <= x < width and 0 <= y < height and white[x, y]

    for y in range(height):
        for x in range(width):
            if white[x, y]:
                for beside, begin, end in (((x, y - 1), (x, y), (x + 1, y)), ((x + 1, y), (x + 1, y), (x + 1, y + 1)),
                                           ((x, y + 1), (x + 1, y + 1), (x, y + 1)), ((x - 1, y), (x, y + 1), (x, y))):
                    if not is_white(*beside):
                        ways.setdefault(begin, []).append(end)
    while ways:
        at = start = next(iter(ways))
        loop = []
        while at in ways:
            loop.append(at)
            after = ways[at].pop()
            if not ways[at]:
                del ways[at]
            at = after
            if at == start:
                break
        yield loop


def area(loop):
    """Of a hole it is below 0."""
    return sum(a[0] * b[1] - b[0] * a[1] for a, b in zip(loop, [*loop[1:], loop[0]])) / 2


def simple(line):
    """Without the corners that hardly count."""
    (ax, ay), (bx, by) = line[0], line[-1]
    long = math.hypot(bx - ax, by - ay)

    def aside(point):
        x, y = point[0] - ax, point[1] - ay
        return abs(x * (by - ay) - y * (bx - ax)) / long if long else math.hypot(x, y)

    far = max(range(len(line)), key=lambda i: aside(line[i]))
    if len(line) < 3 or aside(line[far]) < exactness:
        return [line[0], line[-1]]
    return simple(line[:far + 1])[:-1] + simple(line[far:])


def corners(mask):
    """Of all its pieces at one go: the way from one to the next is gone twice, and so counts nothing."""
    pieces = [simple([*loop, loop[0]]) for loop in loops(mask) if area(loop) > speck]
    return [point for piece in pieces for point in piece] + [piece[0] for piece in pieces[-2::-1]]


def is_sought(thing):
    return re.match(r"spr_\w+(?<!_used)$", thing.name)


def shape(layout, thing):
    """In the thing's own units: what is seen of it, and a little more where nothing else is sought."""
    page = next(things for things in layout.pages.values() if thing in things)
    room = max(5, (34 - min(thing.width, thing.height)) / 2)  # a thin one is hard to hit
    edge = round(room) + notch + 3
    width, height = (2 * math.ceil(side / 2 + edge) for side in (thing.width, thing.height))
    box = (thing.width - width) / 2, (thing.height - height) / 2, width, height
    upright = cairo.Matrix()
    upright.translate(thing.width / 2, thing.height)
    upright.rotate(math.radians(-thing.angle))
    upright.translate(-thing.x, -thing.y)

    def drawn(things):
        return seen(layout.alone(things, box, upright))

    near = [other for other in page if touch(other.reach(), thing.reach())]

    def uncovered(one):
        """A press takes what is seen: who lies below a chest's front gives it no room there."""
        covers = [other for other in near if not other.can_be_pressed() and other.order > one.order]
        return ImageChops.subtract(drawn([one]), drawn(covers)) if covers else drawn([one])

    own = uncovered(thing)
    wide = widened(own, room)
    for other in near:
        if other is not thing and is_sought(other):
            wide = ImageChops.subtract(wide, uncovered(other))
    wide = ImageChops.lighter(own, wide)
    return " ".join(f"{x - width // 2},{y - height // 2}" for x, y in corners(wide))


def write_shapes(layout):
    file = layout.folder / f"{layout.scene}.xml"
    text = file.read_text()
    for things in layout.pages.values():
        for thing in filter(is_sought, things):
            if f'name="{thing.name}" at="0,0"' not in text:  # such a one lies in another
                place = rf'(name="{thing.name}"(?: at="[^"]*")?(?: size="[^"]*")?(?: ang="[^"]*")?)( shape="[^"]*")?'
                text = re.sub(place, rf'\1 shape="{shape(layout, thing)}"', text)
    file.write_text(text)


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("folder", type=Path)
    try:
        layout = Layout(parser.parse_args().folder.resolve())
        layout.write_places()
        write_shapes(layout)
    except (BrokenDrawing, OSError) as fault:
        parser.error(str(fault))


if __name__ == "__main__":
    main()
