#!/usr/bin/python3
"""Draws the sleeves of those who talk, from a bent arm in cloth that is lit as hands.py lights their hands: `tools/people/sleeves.py DRAWING...`

A drawing of assets/people/sleeves/ begins with a comment that says all of it; the rest is written by this program:

  <!-- Sleeve: selvane near wrist 251,488,14 elbow 374,530,30 thick 24,31,33 -->

  selvane     whose coat (`coats` below)
  near        from which of its shoulders it comes; none: the elbow is all that one sees of it
  upper       the half between shoulder and elbow, which lies on the body and stays there; else the forearm, which moves
  wrist       where the sleeve ends: across, down and towards us, in units of the portrait; and so the elbow
  thick       half as thick as it is at the wrist, at the elbow and at the shoulder
  size .35    of the hand that comes out of it. The drawing is shown that large
  cuff #fff   what fills its end

It needs the packages python3-numpy, python3-scipy and python3-skimage."""
import re
import sys
from pathlib import Path

import numpy as np
from scipy.ndimage import gaussian_filter, maximum_filter
from skimage.draw import polygon

import hands
from hands import Seen, fine, mixed, scale, smooth, unit

ink = "#2b1a14"
weaves = {
    "tweed": (9, 12, '<path d="M0,0 L4.5,6 L0,12 M4.5,6 L9,0 M4.5,6 L9,12" fill="none" stroke="#a9bccb" stroke-width=".9" stroke-opacity=".28"/>'),
    "twill": (7, 7, '<path d="M-1,8 L8,-1" stroke="#0f1716" stroke-width="1.4" opacity=".3"/>'),
    "wool": (9, 8, '<path d="M0,1 q2.2,7 4.5,0 q2.2,7 4.5,0" fill="none" stroke="#6b3422" stroke-width="1.4" stroke-opacity=".4"/>')}
night, evening = (210, 400, "#0c1020", .5), (220, 420, "#15141f", .66)  # from where to where it grows dark, which colour, and how strong


def mix(one, other, part):
    return mixed((one, other), part)


def coat(light, middle, dark):
    return mix(dark, "#000000", .2), mix(dark, middle, .6), mix(middle, light, .25), mix(middle, light, .85), mix(light, "#ffffff", .25)


# The cloth from deep shade to light, the dusk on it, its weave; and for each shoulder where that is, the outline of the body there, and
# the seam. Of the upper arm one sees what lies between these two; with a fourth word it lies before the body and has an edge of its own.
tan = "#3f2d1b", "#6e5535", "#a08253", "#c4a673", "#e6cd9c"
coats = {
    "selvane": (tan, evening, None, {
        "near": ((380, 440, 0), "M342,452 C362,452 380,464 396,482 L405,476 L409,492 L414,560 L418,640", "M342,452 Q352,474 356,500 Q360,540 350,640"),
        "far": ((112, 466, 0), "M146,440 C92,464 72,500 70,560 L66,640", "M146,440 Q122,478 114,520 Q108,560 110,640")}),
    "selvane_front": (tan, evening, None, {
        "left": ((104, 460, 0), "M164,394 C84,424 48,478 44,560 L40,640", "M150,402 Q122,440 112,490 Q108,540 112,640")}),
    "rivoru": (coat("#5f6b7a", "#2f3945", "#141a21"), night, None, {
        "near": ((50, 440, 0), "M96,387 C26,402 0,470 4,560 L0,700", "M92,404 Q72,450 66,500 Q58,540 60,640"),
        "lying": ((196, 506, 0), "M20,440 L20,620 L400,620", "M20,440 L400,440 L400,620", "free"),
        "forward": ((48, 444, 0), "M96,387 C26,402 0,470 4,560 L0,700", "M92,404 Q120,440 160,480 Q220,520 230,640", "free"),
        "far": ((300, 448, 0), "M250,416 C298,430 322,456 332,498 L342,560 L356,700", "M288,428 Q292,470 290,510 Q288,550 292,640")}),
    "rizidur": (coat("#748a9d", "#425462", "#1b252e"), night, "tweed", {
        "near": ((62, 470, 0), "M120,416 C44,446 4,490 2,600", "M104,426 Q72,464 62,510 L60,640"),
        "far": ((316, 462, 0), "M246,404 C300,416 338,440 350,486 L364,600", "M296,422 Q308,470 312,520 L316,640")}),
    "tobrin": (coat("#955d86", "#593451", "#26162b"), night, None, {
        "near": ((70, 484, 0), "M128,424 C58,452 28,498 22,600", "M112,436 Q86,470 78,510 Q72,560 76,640"),
        "far": ((306, 462, 0), "M240,408 C290,420 326,444 340,492 L354,600", "M284,424 Q296,470 300,520 Q302,560 304,640")}),
    "tobrin_front": (coat("#955d86", "#593451", "#26162b"), night, None, {
        "right": ((342, 478, 0), "M256,404 C340,436 388,490 392,600", "M316,440 Q334,480 338,530 L340,640")}),
    "vira": (coat("#f0b470", "#b97242", "#5f2e22"), night, "wool", {
        "near": ((56, 470, 0), "M112,404 C56,416 10,470 2,560 L4,640", "M98,412 Q64,450 58,510 L56,640"),
        "out": ((330, 456, 0), "M296,412 L500,412 L500,640", "M304,420 Q322,470 326,520 L328,640", "free")}),
    "dorozu": (coat("#4f8a68", "#2c5742", "#11251e"), night, None, {
        "forward": ((56, 452, 0), "M116,388 C36,418 -6,480 2,600", "M108,396 Q150,430 200,480 Q250,530 250,640", "free"),
        "far": ((358, 450, 0), "M292,380 C350,396 384,438 390,500 L394,600", "M336,404 Q342,460 340,510 L334,640")}),
    "kathleen": (coat("#648094", "#374b5d", "#18222e"), night, None, {
        "near": ((86, 466, 0), "M130,414 C70,446 44,492 44,560 L44,640", "M118,424 Q96,460 88,510 L86,640"),
        "far": ((276, 450, 0), "M214,398 C264,408 298,440 306,488 L312,560 L316,640", "M258,414 Q272,460 276,510 L280,640")}),
    "russell": (coat("#7b8c88", "#465552", "#1c2524"), night, "twill", {
        "near": ((48, 470, 0), "M108,400 C32,430 0,484 0,560 L0,640", "M92,410 Q58,450 50,510 L46,640"),
        "far": ((360, 456, 0), "M284,392 C350,412 390,450 398,500 L406,560 L412,640", "M330,410 Q346,460 350,520 L352,640")}),
    "hester": (coat("#a9565c", "#6e3038", "#30141c"), night, None, {
        "far": ((318, 470, 0), "M248,404 C304,420 340,458 348,520 L354,600", "M298,424 Q314,470 316,520 L316,640")}),
    "oscar": (coat("#fbf6ea", "#d3cdc4", "#7f7c80"), (260, 430, "#1a1c2c", .3), None, {
        "near": ((346, 480, 0), "M276,412 C344,432 378,484 384,600", "M318,430 Q336,480 338,540 L340,640"),
        "far": ((104, 490, 0), "M160,426 C88,448 58,500 56,600", "M146,436 Q108,470 98,520 L92,640")}),
}


def curve(text):
    """Points along a path of M, L, C and Q, all absolute."""
    points, at = [], None
    for kind, numbers in re.findall(r"([MLCQ])([^MLCQ]*)", text):
        given = np.array([float(number) for number in re.findall(r"-?[\d.]+", numbers)]).reshape(-1, 2)
        step = {"C": 3, "Q": 2}.get(kind, 1)
        for first in range(0, len(given), step):
            corners = given[first:first + step]
            for part in np.linspace(.1, 1, 10) if step > 1 else [1]:
                line = [at, *corners] if step > 1 else [*corners]
                while len(line) > 1:
                    line = [a + (b - a) * part for a, b in zip(line, line[1:])]
                points.append(line[0])
            at = corners[-1]
    return np.array(points)


class Arm:
    """In cloth: a forearm from wrist to elbow, an upper arm from there to the shoulder, or one of them."""
    frames = {}

    def __init__(self, wrist, elbow, shoulder, thick, shown):
        self.wrist, self.elbow, self.shoulder = (np.asarray(point, np.float32) for point in (wrist, elbow, shoulder))
        self.thick, self.shown = thick, shown
        ends = [(self.wrist, thick[0]), (self.elbow, thick[1])] * ("fore" in shown) + [(self.elbow, thick[1]), (self.shoulder, thick[2])] * ("upper" in shown)
        self.ends = np.array([point + width * way for point, width in ends for way in (*np.eye(3), *-np.eye(3))])
        fore, upper = unit(self.wrist - self.elbow), unit(self.shoulder - self.elbow)
        half = np.arccos(np.clip(fore @ upper, -1, 1)) / 2
        self.inner = unit(fore + upper) if half < 1.5 else np.array([0, 0, 1.])
        self.across = np.cross(unit(np.cross(fore, upper)) if half < 1.5 else np.array([0, 1., 0]), self.inner)
        self.crook = self.elbow + self.inner * thick[1] / max(np.sin(half), .35) * .9
        self.bent = np.clip((2.6 - 2 * half) / 1.2, 0, 1)

    def folds(self, points):
        """They radiate from the crook of the elbow, and run out round the sleeve."""
        away = points - self.crook
        x, y = away @ self.inner.astype(np.float32), away @ self.across.astype(np.float32)
        far, angle, off = np.hypot(x, y), np.arctan2(y, -x), np.zeros(len(points), np.float32)
        for at, deep in ((-1.25, 1), (-.72, .8), (-.2, .65), (.32, .75), (.85, 1), (1.4, .8)):
            beside = (angle - at - .1 * np.sin(5 * at) - .0016 * (far - 30)) * np.maximum(far, 8)
            off += deep * (1.8 * np.exp(-((beside - 7) / 6) ** 2) - 4.4 * np.exp(-(beside / 3.4) ** 2))
        return self.bent * off * np.clip(1.5 - far / (1.55 * self.thick[1]), 0, 1) * np.clip(far / 12, 0, 1)

    def tube(self, points, start, end, first, last, folds):
        long = np.linalg.norm(end - start)
        way, away = (end - start) / long, points - start
        along = away @ way
        part = np.clip(along / long, 0, 1)
        side = unit(np.cross(way, [.3, .2, 1])).astype(np.float32)
        angle = np.arctan2(away @ side, away @ np.cross(way, side).astype(np.float32))
        wide = first + part * (last - first)
        for at, towards, deep in folds:
            facing = np.clip(np.cos(angle - towards), 0, 1) ** .7
            off = along - at * long - 16 * np.sin(angle - towards) - 8 * facing
            wide = wide + deep * facing * (2.2 * np.exp(-((off - 9) / 8) ** 2) - 4.4 * np.exp(-(off / 4) ** 2))
        return np.sqrt(((away - part[:, None] * way * long) ** 2).sum(1)) - wide, along

    def distance(self, points, whole=False):
        points = np.asarray(points, np.float32)
        folds, fore, upper = self.folds(points), None, None
        if whole or "fore" in self.shown:
            fore, along = self.tube(points, self.wrist, self.elbow, *self.thick[:2], ((.16, .9, .8), (.34, 3.2, 1), (.56, 5.4, .9)))
            fore = fore - folds + 2.6 * np.exp(-((along - 13) / 1.7) ** 2) * (along < 22)  # the seam of its hem
            ends = np.stack([fore, -along], 1) + 2.5
            fore = np.minimum(ends.max(1), 0) + np.hypot(*np.maximum(ends, 0).T) - 2.5
        if whole or "upper" in self.shown:
            upper = self.tube(points, self.elbow, self.shoulder, *self.thick[1:], ((.42, 1.2, .8), (.66, 4, .8)))[0] - folds
        found = fore if upper is None else upper if fore is None else smooth(fore, upper, 3)
        return found * .75, np.full(len(points), hands.sleeve, np.int16)


class SeenArm(Seen):
    def __init__(self, arm):
        super().__init__(arm, (0, 0), 0, False, False)

    def light(self):
        """From the upper left, less of it in folds; a warm edge on that side, and a cool one on the other."""
        normal = np.zeros_like(self.points)
        for corner in np.array(((1, -1, -1), (-1, -1, 1), (-1, 1, -1), (1, 1, 1)), np.float32):
            normal += corner * self.hand.distance(self.points + corner * .8)[0][:, None]
        normal /= np.linalg.norm(normal, axis=1)[:, None] + 1e-9
        free = sum(part * np.clip(self.hand.distance(self.points + normal * reach, True)[0] / .75 / reach, 0, 1) for reach, part in ((5, .4), (14, .35), (30, .25)))
        rim = np.clip(1 - normal[:, 2], 0, 1)
        self.gleam = None
        self.cool = self.field(rim ** 2 * np.clip(normal @ unit((1, -.15, 0)), 0, 1), 0)
        self.warm = self.field(rim ** 2 * np.clip(normal @ unit((-1, .5, 0)), 0, 1), 0)
        lit = np.clip(normal @ unit((-.5, .62, .62)), -1, 1) * .5 + .5
        return np.clip(lit * (.35 + .65 * free) + .45 * rim ** 3 * np.clip(normal @ unit((-.7, .7, -.1)), 0, 1), 0, 1)

    def within(self, points):
        """What lies inside these corners."""
        inside = np.zeros_like(self.mask)
        inside[polygon((self.top - points[:, 1]) * fine, (points[:, 0] - self.left) * fine, self.mask.shape)] = True
        return inside

    def of(self, other, values, else_):
        """What another one has at the same places."""
        rows = np.round((other.top - self.top) * fine + np.arange(self.mask.shape[0])).astype(int)
        columns = np.round((self.left - other.left) * fine + np.arange(self.mask.shape[1])).astype(int)
        high, wide = other.mask.shape
        there = ((rows >= 0) & (rows < high))[:, None] & (columns >= 0) & (columns < wide)
        place = np.ix_(np.clip(rows, 0, high - 1), np.clip(columns, 0, wide - 1))
        return np.where(there & other.mask[place], values[place], else_)

    def edge(self, behind, depth, outer=2.4, inner=1.7):
        """Ink where it stands before something else, or ends."""
        everywhere, reach = self.mask | behind, int(np.ceil(outer * fine))
        drawn, depths = np.zeros_like(self.mask), np.pad(depth, reach, mode="edge")
        for down in range(-reach, reach + 1):
            for across in range(-reach, reach + 1):
                away = np.hypot(across, down) / fine
                if 0 < away <= outer:
                    jump = depths[reach + down:reach + down + depth.shape[0], reach + across:reach + across + depth.shape[1]] - depth
                    drawn |= everywhere & (away <= np.minimum(inner, jump / 5)) & (jump > 4 + 1.2 * away) | ~everywhere & (jump > 50)
        return drawn & maximum_filter(self.mask, 2 * int(outer * fine) + 1)

    def outline(self, mask, exact=.3):
        return self.path(gaussian_filter(mask.astype(float), .8), .5, exact)

    def cloth(self, mask, size, ramp, dusk, weave, has_rims):
        """What it is drawn with: definitions, and shapes."""
        outline, levels, x = self.outline(mask), np.linspace(.9, .14, 9), [round(side / size) for side in dusk[:2]]
        shapes = [(path, f'fill="{mixed(ramp, .9 * max(0, (level - .12) / .88) ** 1.2)}"') for level, path in zip(levels, self.shades(self.mask, levels))]
        known = [f'<linearGradient id="dusk" gradientUnits="userSpaceOnUse" x1="{x[0]}" x2="{x[1]}"><stop stop-color="{dusk[2]}" stop-opacity="0"/><stop offset="1" stop-color="{dusk[2]}" stop-opacity="{dusk[3]:g}"/></linearGradient>']
        shapes.append((outline, 'fill="url(#dusk)"'))
        if weave:
            wide, high, line = weaves[weave]
            known.append(f'<pattern id="weave" width="{wide}" height="{high}" patternUnits="userSpaceOnUse" patternTransform="scale({1 / size:.2f})">{line}</pattern>')
            shapes.append((outline, 'fill="url(#weave)"'))
        near = gaussian_filter(self.mask.astype(float), 3)
        for light, colour, strong in ((self.warm, "#ffdf9c", .3), (self.cool, "#9cc0e4", .26)) * has_rims:
            soft = gaussian_filter(light, 1)
            soft = np.where(self.mask, soft, gaussian_filter(soft * self.mask, 3) / (near + 1e-6))
            shapes += [(self.path(np.where(near > .02, soft, 0), level, .5, 12), f'fill="{colour}" opacity="{strong}"') for level in (.25, .5)]
        known.append(f'<clipPath id="cloth"><path d="{outline}"/></clipPath>')
        return known, [f'<path d="{outline}" fill="{mixed(ramp, .9)}"/>'], [f'<path d="{path}" {look}/>' for path, look in shapes if path]


def drawn(comment):
    words = comment.split()
    said = {words[i]: words[i + 1] for i in range(len(words) - 1) if words[i] in ("wrist", "elbow", "thick", "size", "cuff")}
    numbers = {name: np.array([float(number) for number in value.split(",")]) for name, value in said.items() if name != "cuff"}
    size, (ramp, dusk, weave, shoulders) = float(numbers.get("size", [.35])[0]), coats[words[0]]
    millimetre, elbow, is_upper = 2 * size, numbers["elbow"], "upper" in words
    side = next((word for word in words[1:] if word in shoulders), None)
    shoulder, outline, sewn, *free = shoulders[side] if side else ((elbow[0] + 20 * np.sign(elbow[0] - numbers["wrist"][0]), elbow[1] - 90, 0), "", "")
    joints = [np.array(point) / millimetre * [1, -1, 1] for point in (numbers["wrist"], elbow, shoulder)]

    def seen(*shown):
        return SeenArm(Arm(*joints, numbers["thick"] / millimetre, shown))

    kept = np.vstack([curve(outline), curve(sewn)[::-1]]) if side else None
    upper = seen("upper") if side else None
    if side:
        shown = upper.mask & upper.within(kept / millimetre * [1, -1])
    if is_upper:
        if elbow[0] > 250 and words[0] != "oscar":  # on that side the coat lies in the dusk
            dusk = dusk[0] - 20, dusk[1] - 30, dusk[2], min(.84, dusk[3] + (.04 if words[0].startswith("selvane") else .22))
        known, ground, shapes = upper.cloth(shown, size, ramp, dusk, weave, False)
        if free:
            corners = " ".join(f"{round(x / size)},{round(y / size)}" for x, y in kept)
            known.append(f'<clipPath id="kept"><polygon points="{corners}"/></clipPath>')
            over = [f'<path d="{upper.ink(shown, 2.4, 1.7)}" fill="{ink}" clip-path="url(#kept)"/>']
        else:
            line = re.sub(r"-?[\d.]+", lambda number: str(round(float(number[0]) / size)), sewn)
            shapes.append(f'<path d="{line}" fill="none" stroke="{ink}" stroke-width="5"/>')
            over = []
        return upper, known, ground, shapes, over
    whole, fore = seen("fore", "upper"), seen("fore")
    # Where it bends it looks as both halves do together. One looks into its end, which the cuff fills
    fore.tone, fore.warm, fore.cool = (fore.of(whole, *values) for values in ((whole.tone, fore.tone), (whole.warm, fore.warm), (whole.cool, fore.cool)))
    hole = np.zeros(fore.mask.size, bool)
    hole[fore.skin[(fore.points - fore.hand.wrist) @ unit(fore.hand.elbow - fore.hand.wrist) < .7]] = True
    hole = hole.reshape(fore.mask.shape)
    fore.mask = (fore.mask | fore.of(whole, whole.mask, False) & maximum_filter(fore.mask, 7)) & ~hole
    behind, far = np.zeros_like(hole), fore.depth.min()
    if side:
        upper.mask = shown
        behind, far = fore.of(upper, shown, False), fore.of(upper, upper.depth, far)
    depth = np.where(fore.mask, fore.depth, np.where(behind, far, min(fore.depth.min(), np.min(far)) - 200))
    known, ground, shapes = fore.cloth(fore.mask, size, ramp, dusk, weave, True)
    edge = fore.path(gaussian_filter((fore.edge(behind, depth) & ~hole).astype(float), .9), .5, .25, 3)
    filled = fore.outline(maximum_filter(hole, 3)) if hole.any() else ""
    return fore, known, ground, shapes, [f'<path d="{filled}" fill="{said["cuff"]}"/>'] * bool(filled) + [f'<path d="{edge}" fill="{ink}"/>']


def main():
    for drawing in map(Path, sys.argv[1:] or sys.exit(__doc__)):
        comment = re.search(r"<!-- Sleeve: (.*?) -->", drawing.read_text())[1]
        seen, known, ground, shapes, over = drawn(comment)
        x, y, wide, high = (round(value * scale) for value in (seen.left, -seen.top, seen.wide, seen.high))
        lines = [*known, *ground, '<g clip-path="url(#cloth)">', *("  " + shape for shape in shapes), "</g>", *over]
        drawing.write_text(f"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="{x} {y} {wide} {high}" width="{wide}" height="{high}">
  <!-- Sleeve: {comment} -->
""" + "".join(f"  {line}\n" for line in lines) + "</svg>\n")


if __name__ == "__main__":
    main()
