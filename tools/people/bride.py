#!/usr/bin/python3
"""Draws the bride of Kestrelmoor from a model: a head, her veil over it, a wreath, and light. `tools/people/bride.py DRAWING...`

As with hands.py, a drawing begins with a comment that says all of it; the rest is written by this program:

  <!-- Bride: head 34,12,-5 body 14 box -290,150,560,600 size 1.5 light moon -->

  head        how far it is turned to the right, bowed, and leaned to its left
  body        how far she is turned
  blows 1     how strongly the draught takes her veil along, to the left
  box         what is seen of her, in millimetres: left, top, width, height. 0,0 is between her eyes, the ground at -1480
  size        units a millimetre
  light       moon: from the left; window: from behind her; stone: she is marble, and the moon is on the right
  candle      210,-60,150: where one burns before her, and how far it shines
  only candle what that adds, to be laid over the same drawing without it
  mist .6     from this part of her height on she dissolves

It needs the packages python3-numpy, python3-scipy and python3-skimage."""
import re
import sys
from math import cos, radians, sin
from pathlib import Path

import numpy as np
from scipy.interpolate import PchipInterpolator
from scipy.ndimage import gaussian_filter, maximum_filter
from skimage.measure import approximate_polygon, find_contours

#                     height, half as wide, half as deep, its middle, how deep its folds are
veil = np.array([(-1500, 330, 250, -40, 44), (-1300, 290, 216, -36, 36), (-1050, 246, 180, -30, 28), (-820, 204, 150, -20, 20), (-640, 172, 128, -14, 14),
                 (-500, 182, 130, -14, 14), (-330, 190, 126, -18, 14), (-260, 176, 115, -20, 12), (-200, 138, 96, -30, 9), (-140, 104, 74, -44, 6.5), (-80, 90, 62, -56, 4.4),
                 (-20, 86, 62, -56, 2.6), (40, 84, 84, -30, 1.3), (80, 70, 78, -20, .6), (140, 40, 50, -20, 0)], float)
heights = np.linspace(veil[0, 0], veil[-1, 0], 900)
shape = PchipInterpolator(veil[:, 0], veil[:, 1:])(heights).T
dice = np.random.default_rng(4)
folds = [(number, dice.uniform(0, 6.28), deep, dice.uniform(-1, 1), dice.uniform(0, 6.28)) for number, deep in ((4, .8), (7, 1), (10, .9), (13, .9), (17, .6), (22, .5), (29, .3))]
pleats = (-46, .05, .0012, 2.2), (-30, .1, .0016, 1.4), (-12, .06, .0009, 1.7), (9, -.05, -.001, 1.2), (26, -.1, -.0014, 2), (44, -.06, -.0012, 1.6)  # over her face
roses = [(radians(-32 + i * 21), (15, 20, 16.5, 18.5)[i % 4], (0, 4, -4, 2)[i % 4]) for i in range(13)]

# Where the light comes from, how strong it is there, before her and on her edges; then its colours from the dark on
lights = {
    "moon": ((-.62, .5, .62), 1.6, (.72, .14, .3), "#081e27 #123a45 #25606a #4b8f93 #86bfb9 #c2e9de #f4fffa"),
    "right": ((.62, .5, .6), 1.6, (.72, .14, .3), "#081e27 #123a45 #25606a #4b8f93 #86bfb9 #c2e9de #f4fffa"),
    "window": ((-.9, .35, .12), 1.2, (.5, .3, .78), "#081e27 #123a45 #25606a #4b8f93 #86bfb9 #c2e9de #f4fffa"),
    "stone": ((.78, .42, .34), 1.35, (.78, .1, .26), "#0b131f #1c2a3a #3a4d60 #6a7f90 #a0b2bd #d3dee2 #ffffff"),
}
flame = "#c8744a #e8945a #ffba70 #ffd894 #fff3cf"


def unit(vector):
    return np.asarray(vector, float) / np.linalg.norm(vector)


def joined(a, b, k):
    """The nearer of two forms, which flow into each other."""
    h = np.maximum(k - np.abs(a - b), 0) / k
    return np.minimum(a, b) - h * h * k / 4


def without(a, b, k):
    return -joined(-a, b, k)


def ball(points, middle, sides):
    q = (points - np.array(middle, np.float32)) / np.array(sides, np.float32)
    far = np.sqrt((q * q).sum(1))
    return far * (far - 1) / (np.sqrt(((q / np.array(sides, np.float32)) ** 2).sum(1)) + 1e-9)


def cone(points, start, end, first, last):
    start, way = np.array(start, np.float32), np.array(end, np.float32) - np.array(start, np.float32)
    t = np.clip((points - start) @ way / (way @ way), 0, 1)
    return np.sqrt((((points - start) - t[:, None] * way) ** 2).sum(1)) - first - t * (last - first)


def turned(aside, down=0, over=0):
    a, b, c = radians(aside), radians(down), radians(over)
    return (np.array([[cos(c), -sin(c), 0], [sin(c), cos(c), 0], [0, 0, 1]]) @ np.array([[1, 0, 0], [0, cos(b), -sin(b)], [0, sin(b), cos(b)]])
            @ np.array([[cos(a), 0, sin(a)], [0, 1, 0], [-sin(a), 0, cos(a)]])).astype(np.float32)


def head(p):
    d = joined(ball(p, (0, 24, -16), (72, 84, 90)), ball(p, (0, -34, 14), (57, 80, 64)), 30)
    d = joined(d, ball(p, (0, -95, 44), (19, 17, 20)), 30)  # her chin
    for side in (-1, 1):  # cheekbones and brows
        d = joined(d, ball(p, (side * 37, -28, 42), (20, 17, 22)), 34)
        d = joined(d, cone(p, (side * 8, 19, 74), (side * 40, 23, 54), 7, 6), 18)
    for side in (-1, 1):  # shut eyes in their sockets, with lashes
        d = without(d, ball(p, (side * 29, 0, 84), (19, 13, 17)), 14)
        d = joined(d, ball(p, (side * 29, -1, 58), (15, 12.5, 15)), 5)
        d = joined(d, cone(p, (side * 16, -8, 70), (side * 42, -7, 62), 1.8, 1.6), 3)
    d = joined(joined(d, cone(p, (0, 14, 73), (0, -32, 90), 4.8, 5.6), 10), ball(p, (0, -33, 91), (7.5, 6.5, 8)), 6)  # her nose
    for side in (-1, 1):
        d = joined(d, ball(p, (side * 8.5, -35, 82), (5, 5, 7)), 5)
    d = joined(d, ball(p, (0, -62, 62), (22, 15, 18)), 14)  # her mouth
    for side in (-1, 1):
        d = joined(d, cone(p, (side * 3, -57.5, 80), (side * 17, -61.5, 71), 3.6, 1.6), 5)
    return without(joined(d, ball(p, (0, -67.5, 76), (12, 4.6, 6)), 6), cone(p, (-17, -62.5, 80), (17, -62.5, 80), 1.2, 1.2), 3)


def wreath(p):
    found = np.full(len(p), 1e3, np.float32)
    for i, (angle, size, up) in enumerate(roses):
        away = p - np.array([84 * cos(angle), 60 + 8 * sin(angle) + up, 92 * sin(angle) - 10], np.float32)
        far = np.sqrt((away * away).sum(1))
        near, d = far < 44, far - 32
        out = unit((cos(angle) + .12 * sin(i * 9), .22, sin(angle)))
        aside = unit(np.cross((0, 1, 0), out))
        x, y, z = away[near] @ aside, away[near] @ np.cross(out, aside), away[near] @ out
        round_, turn = np.hypot(x, y), np.arctan2(y, x)
        petals = 2.2 * np.sin(round_ * .62 - turn + .5 * np.sin(3 * turn + i) + i) + .9 * np.cos(5 * turn + i)
        d[near] = (np.sqrt(round_ ** 2 + (z * 1.2) ** 2) - size * 1.06 + petals * np.clip(round_ / 6, 0, 1)) * .7
        found = np.minimum(found, d)
    return found


class Bride:
    def __init__(self, looks, stands, blows):
        self.looks, self.stands, self.blows = turned(*looks), turned(stands), blows

    def cloth(self, p):
        """Her veil, which hangs, and under it her folded hands."""
        p = p @ self.stands
        x, y, z = p.T
        wide, deep, middle, fold = (np.interp(y, heights, side) for side in shape)
        x = x + self.blows * (.000085 * np.clip(40 - y, 0, None) ** 2 + 26 * np.sin(np.clip(-y - 200, 0, None) / 420))
        around, waves = np.arctan2((z - middle) / deep, x / wide), 0
        for number, begins, size, lean, other in folds:
            wave = np.sin(number * around + begins + .6 * lean * np.sin(y / 90 + other) + lean * y / 160)
            waves = waves + size * (wave + .35 * wave ** 3) * (.65 + .35 * np.sin(2 * around + y / 130 + other))
        d = (np.hypot(x / wide, (z - middle) / deep) - 1) * np.minimum(wide, deep) - .42 * fold * waves
        for side in (-1, 1):
            d = joined(d, cone(p, (side * 122, -410, 20), (side * 12, -548, 128), 38, 24), 74)
        return joined(np.maximum(d, y - 70), ball(p, (0, 26, -20), (80, 84, 98)), 26)

    def distance(self, points):
        p = points @ self.looks
        x, y, z = p.T
        around, over = np.arctan2(z + 18, x), 0
        gathered = (1.5 * np.sin(15 * around + 1) + 1.1 * np.sin(23 * around)) * np.clip((y - 52) / 16, 0, 1)
        for begins, lean, bow, high in pleats:
            off = x - begins - lean * (y - 40) - bow * (y - 40) ** 2
            over = over + .26 * high * (np.exp(-(off / 3.6) ** 2) - .5 * np.exp(-((off - 7) / 5) ** 2)) * np.clip((62 - y) / 70, 0, 1)
        face = head(p) - 1 - over - gathered * np.clip((118 - y) / 60, 0, 1)
        return np.minimum(joined(face, (self.cloth(points) - .9 * gathered * np.clip((124 - y) / 60, 0, 1)) * .7, 18), wreath(p))


class Seen:
    def __init__(self, bride, box):
        self.left, self.top, self.wide, self.high = box
        self.fine = 1.5 if self.high < 900 else .9  # pixels a millimetre
        coarse = maximum_filter(self.look(bride, self.fine / 4, 4)[0], 3)
        rows, columns = int(self.high * self.fine), int(self.wide * self.fine)
        where = coarse[np.minimum(np.arange(rows) // 4, len(coarse) - 1)][:, np.minimum(np.arange(columns) // 4, coarse.shape[1] - 1)]
        self.mask, self.depth = self.look(bride, self.fine, .15, where)
        self.x, self.y = np.meshgrid(self.left + np.arange(columns) / self.fine, self.top - np.arange(rows) / self.fine)
        points = np.stack([self.x.ravel(), self.y.ravel(), self.depth.ravel()], 1).astype(np.float32)
        flowers = np.zeros(self.mask.size, bool)
        flowers[self.mask.ravel()] = wreath(points[self.mask.ravel()] @ bride.looks) < 2
        near = np.where(flowers.reshape(self.mask.shape), self.soft(.7), self.soft(1.1))
        down, across = np.gradient(near * self.fine)
        self.normal = np.stack([-across, down, np.ones_like(near)], 2)
        self.normal /= np.linalg.norm(self.normal, axis=2)[..., None]
        self.free = np.clip(1 - (self.soft(14) - near) / 22, .3, 1.1)  # less light in hollows

    def look(self, bride, fine, touch, where=None):
        x, y = np.meshgrid(self.left + np.arange(int(self.wide * fine)) / fine, self.top - np.arange(int(self.high * fine)) / fine)
        eye = np.stack([x.ravel(), y.ravel(), np.full(x.size, 620)], 1).astype(np.float32)
        hit, going = np.zeros(len(eye), bool), np.arange(len(eye)) if where is None else np.flatnonzero(where)
        for _ in range(120):
            d = bride.distance(eye[going])
            hit[going[d < touch]] = True
            eye[going, 2] -= np.where(d < touch, 0, np.maximum(d, .1) * .9)
            going = going[(d >= touch) & (eye[going, 2] > -620)]
            if not len(going):
                break
        return hit.reshape(x.shape), np.where(hit, eye[:, 2], -260).reshape(x.shape)

    def soft(self, wide, values=None):
        """Smoothed, and going on beyond her outline."""
        values, inside = self.depth if values is None else values, self.mask.astype(float)
        smooth = [gaussian_filter(values * inside, reach) / (gaussian_filter(inside, reach) + 1e-6) for reach in (wide, wide + 2)]
        return np.where(self.mask, *smooth)

    def lit(self, way):
        return np.clip(self.normal @ unit(way), 0, 1) * self.free

    def tone(self, way, power, parts):
        facing = np.clip(self.normal[..., 2], 0, 1)
        sides = self.lit(way) ** power + (self.lit((.9, .3, .1)) ** power if way[2] < .2 else 0)
        tone = parts[0] * sides + parts[1] * (facing * self.free) ** 2 + parts[2] * (1 - facing) ** 2.5
        return np.clip(tone / np.percentile(tone[self.mask], 99.5), 0, 1)

    def path(self, values, level, size, exact, least=40):
        words, values = [], np.pad(values, 2, constant_values=values.min())
        for line in find_contours(values, level):
            y, x = (line - 2).T / self.fine
            corners = np.stack([x + self.left, y - self.top], 1) * size
            if abs(np.dot(corners[:, 0], np.roll(corners[:, 1], 1)) - np.dot(corners[:, 1], np.roll(corners[:, 0], 1))) < 2 * least:
                continue
            corners = approximate_polygon(corners, exact)[:-1]
            if len(corners) < 4:
                continue
            middles = np.round((corners + np.roll(corners, -1, 0)) / 2).astype(int)
            at, curves = middles[-1], []
            words.append(f"M{at[0]},{at[1]}q")
            for corner, middle in zip(np.round(corners).astype(int), middles):
                curves.append("{},{} {},{}".format(*(corner - at), *(middle - at)))
                at = middle
            words.append(" ".join(curves) + "Z")
        return "".join(words)

    def shades(self, tone, size, levels, colours, more=""):
        tone = self.soft(.75, gaussian_filter(np.where(self.mask, tone, self.soft(3, tone)), .6))
        found = ((self.path(tone, level, size, .55, 16 + 16 * size), level) for level in levels)
        return "".join(f'\n    <path d="{path}" fill="{mixed(colours.split(), (level - .05) / .9)}"{more}/>' for path, level in found if path)


def mixed(colours, part):
    place = min(max(part, 0), .9999) * (len(colours) - 1)
    pair = [np.array([int(colour[i:i + 2], 16) for i in (1, 3, 5)]) for colour in colours[int(place):int(place) + 2]]
    return "#" + "".join(f"{round(value):02x}" for value in pair[0] + (pair[1] - pair[0]) * (place % 1))


def drawn(comment):
    words = comment.split()
    said = dict(zip(words[::2], words[1::2]))
    numbers = {name: [float(number) for number in value.split(",")] for name, value in said.items() if name not in ("light", "only")}
    box, (size,) = numbers["box"], numbers.get("size", [1])
    seen = Seen(Bride(numbers["head"], numbers.get("body", [0])[0], numbers.get("blows", [1])[0]), box)
    if said["light"] == "stone":  # she stands on something
        seen.mask &= seen.y > -1478
    outline = seen.path(gaussian_filter(seen.mask.astype(float), 1), .5, size, .6, 200)
    *light, colours = lights[said["light"]]
    shown = [] if "only" in said else [seen.shades(seen.tone(*light), size, np.linspace(.1, .95, 16 if size > 1 else 12), colours)]
    if "candle" in numbers:
        x, y, reach = numbers["candle"]
        glow = seen.lit((x / 260, max(y / 260, -.6), .6)) ** 1.9 * np.exp(-((seen.x - x) ** 2 + (seen.y - y) ** 2) / 2 / reach ** 2)
        shown.append("\n    <!-- By candlelight -->" + seen.shades(glow / np.percentile(glow[seen.mask], 99.7), size, np.linspace(.05, .9, 12), flame, ' fill-opacity=".22"'))
    x, y, wide, high = (round(side * size) for side in (box[0], -box[1], *box[2:]))
    back = "" if "only" in said else f'\n  <path d="{outline}" fill="{colours[:7]}"/>'
    body = f'<defs><clipPath id="veil"><path d="{outline}"/></clipPath></defs>\n  <g id="bride">{back}\n  <g clip-path="url(#veil)">{"".join(shown)}\n  </g></g>'
    if "mist" in numbers:
        begins = numbers["mist"][0]
        body = (f'<linearGradient id="ends" x2="0" y2="1"><stop offset="{begins:g}" stop-color="#fff"/><stop offset=".98"/></linearGradient>'
                f'<mask id="mist"><path d="M{x},{y} h{wide} v{high} h-{wide} Z" fill="url(#ends)"/></mask>\n  <g mask="url(#mist)">{body}</g>')
    return body, (x, y, wide, high)


def main():
    for drawing in map(Path, sys.argv[1:] or sys.exit(__doc__)):
        comment = re.search(r"<!-- Bride: (.*?) -->", drawing.read_text())[1]
        body, (x, y, wide, high) = drawn(comment)
        drawing.write_text(f"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="{x} {y} {wide} {high}" width="{wide}" height="{high}">
  <!-- Bride: {comment} -->
  <!-- Each path is what is lighter than the one before it -->
  {body}
</svg>
""")


if __name__ == "__main__":
    main()
