#!/usr/bin/python3
"""Draws a hand from a model with bones and joints, so that all of them are built alike: `tools/people/hands.py DRAWING...`

A drawing of assets/people/hands/ begins with a comment that says all of it; the rest is written by this program. For a new hand
write that alone, into an empty file:

  <!-- Hand: selvane pinches view 20,-30 turn 140 -->

  selvane     whose: build, skin or glove, cuff and sleeve (`people` below)
  pinches     one of `poses` below; `index 40,30,20,5` bends one finger otherwise: its three joints, and how far it is spread
  view        from where it is seen: 0,0 shows its back, 180,0 the palm, 90,0 its edge with the thumb near to us, -90,0 the other;
              the second number lifts the fingers towards us (positive) or away
  turn        how far it is turned in the picture, against the clock; 0 reaches to the right
  left        the left hand instead of the right one
  gap 12      between the fingers and the thumb: what it holds is that thick
  wrist 20,10 how far the hand is bent back, and towards the thumb
  sleeve 300  how long the sleeve is; 0: none, only the wrist
  only thumb  that part alone (or `fingers`), to be laid over what it holds
  size .8     how large the hand is; with it `moved 0,35` moves its wrist from 0,0. `box` is the viewBox, if not as large as it needs
  at 50,70    where what it holds lies, in a picture of 1300 x 700 units (or `box`), half as large if `size` says nothing else. So
              tools/arms.py finds its wrist, and gives it an arm

A hand is 400 units long. At 0,0 is its wrist; where the fingertips are, and what it holds, stands in the drawing's second comment.
It needs the packages python3-numpy, python3-scipy and python3-skimage."""
import re
import sys
from math import atan2, cos, degrees, radians, sin
from pathlib import Path

import numpy as np
from scipy.ndimage import gaussian_filter, maximum_filter
from scipy.optimize import minimize
from skimage.measure import approximate_polygon, find_contours

# The right hand in millimetres: its wrist at 0,0,0, the fingers along x, the thumb towards y, its back towards z.
knuckles = {"index": (88, 29, 2), "middle": (93, 9, 5), "ring": (87, -12, 3), "little": (77, -32, -3)}
bones = {"index": (44, 27, 21), "middle": (49, 31, 22), "ring": (45, 29, 22), "little": (35, 21, 19)}
thick = {"index": (10.6, 9.8, 8.8, 7.5), "middle": (11, 10.1, 9.1, 7.7), "ring": (10.5, 9.6, 8.6, 7.3), "little": (9.6, 8.5, 7.7, 6.7)}
thumb_bones, thumb_thick = (46, 33, 26), (14, 12, 10.8, 8.8)
fingers = [*knuckles, "thumb"]
palm, cuff, sleeve = 0, 60, 70  # parts; a finger's bones are 10, 11, 12 and so on

# Fingers: how far their joints are bent, and how far they are spread. The thumb either leads somewhere by itself (each bone aside in
# the plane of the palm, and below it), or lies on a finger: on which bone, how far along it, and on its pad or its back.
poses = {
    "rests": dict(index=(18, 26, 14, 4), middle=(22, 30, 16, 1), ring=(27, 34, 18, -3), little=(32, 36, 18, -8), thumb=((46, 34), (30, 28), (20, 22))),
    "lies": dict(reaches="middle2", index=(2, 10, 5, 6), middle=(3, 12, 6, 1), ring=(5, 13, 6, -4), little=(7, 15, 7, -11), thumb=((52, 26), (42, 16), (34, 8))),
    "lays": dict(reaches="middle2", index=(4, 10, 5, 2), middle=(4, 11, 5, 0), ring=(6, 12, 5, -2), little=(8, 14, 6, -5), thumb=((50, 28), (34, 20), (20, 12))),
    "spread": dict(index=(-4, 8, 4, 13), middle=(-6, 8, 4, 3), ring=(-4, 10, 5, -7), little=(-2, 12, 6, -20), thumb=((56, 22), (54, 14), (48, 4))),
    "offers": dict(index=(14, 12, 6, 5), middle=(18, 14, 8, 1), ring=(22, 16, 8, -3), little=(26, 20, 10, -8), thumb=((52, 28), (46, 16), (42, 6))),
    "points": dict(index=(2, 6, 3, 2), middle=(70, 94, 50, 0), ring=(76, 98, 52, -1), little=(80, 96, 52, -3), thumb=("middle", 1, .6, "back"), fold=.8),
    "crosses": dict(index=(16, 10, 4, -17), middle=(0, 14, 8, 12), ring=(74, 96, 50, -2), little=(80, 98, 50, -4), thumb=("ring", 1, .5, "back"), fold=.5),
    "fist": dict(index=(82, 108, 68, 1), middle=(85, 108, 66, 0), ring=(87, 106, 64, -1), little=(88, 104, 62, -3), thumb=("middle", 1, .6, "back"), fold=1),
    "grips": dict(index=(70, 86, 44, 2), middle=(74, 88, 46, 0), ring=(77, 88, 46, -2), little=(80, 88, 46, -5), thumb=("middle", 1, .6, "back"), fold=.9),
    "pinches": dict(index=(46, 48, 18, 3), middle=(34, 40, 20, 0), ring=(26, 36, 20, -4), little=(18, 32, 18, -11), thumb=("index", 2, .55, "pad"), fold=.4),
    "holds": dict(index=(36, 22, 12, 3), middle=(38, 24, 12, 1), ring=(41, 26, 14, -2), little=(44, 28, 14, -6), thumb=("index", 1, .6, "pad"), fold=.3),
    "pulls": dict(index=(10, 58, 30, 2), middle=(72, 86, 46, 0), ring=(75, 88, 46, -2), little=(78, 88, 46, -5), thumb=("middle", 1, .6, "back"), fold=.9),  # a trigger
    "covers": dict(index=(24, 34, 20, 8), middle=(26, 36, 20, 2), ring=(28, 38, 20, -5), little=(30, 40, 20, -13), thumb=((48, 46), (34, 46), (24, 44))),
    "cuts": dict(index=(30, 56, 30, 4), middle=(34, 62, 32, 0), ring=(40, 66, 34, -2), little=(52, 70, 36, -6), thumb=((46, 44), (28, 40), (16, 34)), fold=.3),
}

# From deep shade to the edge of light; then the nails (none: a glove), and the ink
fair = ("#7a3f34", "#b9705a", "#e6aa88", "#fad0b0", "#fff0de"), "#fbe3d6", "#3a1c16"
rosy = ("#7e3a34", "#c27062", "#edac92", "#fdd2ba", "#fff2e4"), "#fde6dc", "#3c1a18"
old = ("#74453a", "#b07a66", "#dcae94", "#f2d2ba", "#fff0e0"), "#f6e2d4", "#3a1f18"
weathered = ("#4c271b", "#86503a", "#bd7f5e", "#dca27c", "#ffd8b0"), "#e6bb9c", "#2a140e"
brown = ("#2e1710", "#5c3524", "#8d5a3e", "#b07a58", "#e0ab82"), "#c9967a", "#1c0d09"
leather = ("#1c0d0a", "#3a1d16", "#5c3124", "#8a5138", "#dfa87c"), None, "#1c0c08"
black = ("#0e0c14", "#1f1b2a", "#37324a", "#575070", "#9a93b8"), None, "#07060b"
white = ("#5c6278", "#a0a6ba", "#d6d9e2", "#f3f2f1", "#ffffff"), None, "#23222e"


def cloth(*ramp):
    return ramp, None, "#2b1a14"


linen = cloth("#6c6a7a", "#a8a6b2", "#dcd8d6", "#f7f4ee", "#ffffff")
people = {  # skin, cuff, sleeve, how thick and how long the fingers are
    "selvane": (leather, cloth("#3f2a1b", "#6f4f30", "#a37a4c", "#cda26e", "#f0cf9c"), cloth("#4a3722", "#7c6039", "#b59463", "#d6b986", "#f5e0b4"), 1.06, .98),
    "rubber": (cloth("#642b12", "#a24d1d", "#d47a32", "#f0a24c", "#ffdca0"), cloth("#5a260f", "#904217", "#bd6826", "#dd8b3d", "#ffcb8a"), cloth("#4a3722", "#7c6039", "#b59463", "#d6b986", "#f5e0b4"), 1.22, .96),  # Selvane in rubber gloves
    "gardener": (cloth("#553017", "#8f5c32", "#c0874e", "#e4b076", "#ffe0b0"), cloth("#16382c", "#245845", "#387a62", "#58a084", "#a6d8c0"), cloth("#4a3722", "#7c6039", "#b59463", "#d6b986", "#f5e0b4"), 1.2, .96),  # Selvane in garden gloves
    "rizidur": (rosy, linen, cloth("#1c2b3d", "#35506a", "#55769a", "#7c9cbb", "#bcd3e6"), 1.2, .94),
    "gentleman": (rosy, linen, cloth("#101925", "#1f2d3d", "#33475c", "#4d647d", "#93a9bd"), 1.2, .94),  # Rizidur in his dark suit
    "rivoru": (white, linen, cloth("#10161f", "#232f3e", "#3b4c60", "#5b7088", "#9fb4c8"), .92, 1.1),
    "butler": (white, linen, cloth("#0a0e15", "#161e29", "#25303e", "#3a4858", "#8497ab"), .92, 1.1),  # Rivoru in his black tailcoat
    "tobrin": (fair, linen, cloth("#2a1433", "#4b2556", "#70407c", "#93609c", "#cfa0d2"), .92, 1.08),
    "caretaker": (weathered, cloth("#1e2a52", "#33457c", "#5069a6", "#7890c8", "#b8c8ee"), cloth("#1e2a52", "#33457c", "#5069a6", "#7890c8", "#b8c8ee"), 1.16, .98),
    "dorozu": (rosy, cloth("#7a5418", "#b58430", "#e0b04c", "#f6d27c", "#fff0c0"), cloth("#0e3a26", "#1c5c3c", "#2f8458", "#56a87a", "#a4dcb8"), 1.2, .88),
    "vira": (old, linen, cloth("#5e2c14", "#8f4a22", "#c47438", "#e39a58", "#ffd09a"), .98, .96),
    "landlady": ((("#7a4a3a", "#bd7f66", "#e8b494", "#fad6b8", "#fff2e0"), "#fbe6d6", "#3a1f18"), linen, cloth("#5e2c14", "#8f4a22", "#c47438", "#e39a58", "#ffd09a"), .98, .96),  # Vira where she talks
    "kathleen": (rosy, linen, cloth("#17181f", "#2a2c38", "#434658", "#646880", "#a6aac4"), .94, .94),
    "russell": (brown, linen, cloth("#1c2f2b", "#33504a", "#4f756c", "#759a90", "#b8d6cc"), 1.14, 1),
    "oscar": (rosy, linen, cloth("#17181f", "#2a2c38", "#434658", "#646880", "#a6aac4"), .94, 1),
    "hester": (fair, linen, cloth("#2c1a2e", "#4a2d4c", "#6e4870", "#946c94", "#d0aecc"), .92, 1.02),
    "adela": (rosy, linen, cloth("#4a1820", "#782c38", "#a84a56", "#cc7680", "#f4b4b8"), .92, 1),
    "masked": (black, cloth("#1c1228", "#32213f", "#4e365e", "#6f5484", "#b096c4"), cloth("#1c1228", "#32213f", "#4e365e", "#6f5484", "#b096c4"), 1.02, 1.04),
    "driver": (fair, cloth("#6b4a1c", "#9a7030", "#c99a48", "#e6bd6c", "#fff0c0"), cloth("#12221b", "#1d3a2f", "#2f5a49", "#447660", "#9cc8a8"), 1.16, .92),
    "bride": ((("#123a44", "#3f8288", "#93c9c2", "#d3f1e7", "#ffffff"), "#ffffff", "#123a44"), cloth("#1c4d56", "#4f9296", "#a4d4cb", "#dcf5ec", "#ffffff"), cloth("#123a44", "#3a7c82", "#86bfb9", "#c6e9df", "#f6fffb"), .84, 1.14),  # by moonlight
}
scale = 2  # units a millimetre
fine = 1.8  # pixels a millimetre, while it is modelled


def unit(vector):
    return np.asarray(vector, float) / (np.linalg.norm(vector) + 1e-9)


def smooth(a, b, k):
    """The nearer of two forms, which flow into each other."""
    h = np.maximum(k - np.abs(a - b), 0) / k
    return np.minimum(a, b) - h * h * k / 4


def direction(aside, below):
    a, b = radians(aside), radians(below)
    return np.array([cos(a) * cos(b), sin(a) * cos(b), -sin(b)])


class Hand:
    def __init__(self, pose, plump=1, long=1, gap=2, wrist=(0, 0), arm=0):
        self.frames, self.cones, self.arm = {}, [], arm
        fold, forms = pose.get("fold", 0), []
        for finger, at in knuckles.items():
            drop = fold * {"index": 0, "middle": 1, "ring": 4, "little": 9}[finger]
            at = np.array(at, float) + [-.3 * drop, .3 * drop, -drop]
            *bends, spread = pose[finger]
            along, back = direction(spread, 0), np.array([0, 0, 1.])
            forms.append(([10, at[1] * .42, -1], at - [4, 0, 1], 13.5 * plump, (11.6 if finger == "little" else 12.6) * plump))
            for bone, bend in enumerate(bends):
                turn = radians(bend)
                along, back = cos(turn) * along - sin(turn) * back, cos(turn) * back + sin(turn) * along
                end = at + along * bones[finger][bone] * long
                self.add(f"{finger}{bone}", at, end, thick[finger][bone] * plump, thick[finger][bone + 1] * plump, along, back)
                at = end
        ways, nail = self.thumb(pose["thumb"], plump, long, gap)
        at = np.array([20, 22, -8.])
        for bone, way in enumerate(ways):
            end = at + way * thumb_bones[bone] * (long if bone else 1)
            first, last = (w * plump for w in thumb_thick[bone:bone + 2])
            if bone:
                self.add(f"thumb{bone}", at, end, first, last, way, unit(nail - way * np.dot(nail, way)))
            else:
                forms += [(at, end - way * 4, 15 * plump, 12.4 * plump), ([22, 16, -10], end * .55 + np.array([50, 22, -8]) * .45, 15 * plump, 11 * plump)]
            at = end
        if not isinstance(pose["thumb"][0], str):  # it holds nothing: what it would reach
            tips = [self.frames[name][0] + self.frames[name][1] * self.frames[name][3] for name in ("middle2", pose.get("reaches", "thumb2"))]
            self.held = sum(tips) / 2
        forms.append(([14, -22, -8], [62, -32, -9], 12.5 * plump, 11 * plump))
        self.back = direction(180 - wrist[1], wrist[0])  # where the arm leads
        self.beside = unit(np.cross([0, 0, 1], self.back))
        for y in (-9, 9):
            start = np.array([4, y, 0.])
            forms.append((start, start + self.back * 62, 15 * plump, 15.5 * plump))
        self.count, forms = len(forms), forms + self.cones
        self.start = np.array([form[0] for form in forms], np.float32)
        self.way = np.array([form[1] for form in forms], np.float32) - self.start
        self.long = (self.way ** 2).sum(1)
        self.first = np.array([form[2] for form in forms], np.float32)
        self.more = np.array([form[3] for form in forms], np.float32) - self.first
        self.wide = 27 * max(plump, .95)
        ends = [*self.start, *(self.start + self.way)]
        self.ends = np.array([*ends, *(self.back * arm + side * (self.wide + .1 * arm) for side in (self.beside, -self.beside, np.array([0, 0, 1.]), np.array([0, 0, -1.])))] if arm else ends)

    def add(self, name, start, end, first, last, along, back):
        self.cones.append((start, end, first, last))
        self.frames[name] = start, along, back, np.linalg.norm(end - start), last

    def thumb(self, said, plump, long, gap):
        """Where its three bones lead, and where its nail looks."""
        if not isinstance(said[0], str):
            return [direction(*way) for way in said], unit((0, .75, .65))
        finger, bone, part, side = said
        start, along, back, length, width = self.frames[f"{finger}{bone}"]
        on = start + along * length * part
        away = back if side == "back" else -back
        self.held = on + away * (width + gap / 2)
        if side == "back":  # its fingers close round what it holds
            gap, self.held = 0, (self.frames["middle0"][0] + self.frames["middle1"][0] + self.frames["middle2"][0]) / 3
        wanted = on + away * (width + gap + 9.6 * plump)
        easy = np.array([42, 44, 14, 46, -2, 40.])

        def tip(angles):
            at = np.array([20, 22, -8.])
            ways = [direction(*angles[i:i + 2]) for i in (0, 2, 4)]
            for length, way in zip((thumb_bones[0], thumb_bones[1] * long, thumb_bones[2] * long * .62), ways):
                at = at + way * length
            return at, ways

        def strain(angles):
            at, ways = tip(angles)
            bends = [np.degrees(np.arccos(np.clip(np.dot(a, b), -1, 1))) for a, b in zip(ways, ways[1:])]
            return ((at - wanted) ** 2).sum() + .012 * ((angles - easy) ** 2).sum() + sum(max(0, bend - 62) ** 2 for bend in bends)

        best = min((minimize(strain, easy + shift, method="Powell", options={"maxiter": 4000}) for shift in (0, 12, -12)), key=lambda found: found.fun)
        return tip(best.x)[1], away

    def clothes(self, points):
        """The cuff, and the sleeve with its folds."""
        along = points @ self.back.astype(np.float32)
        beside, above = points @ self.beside.astype(np.float32), points @ np.cross(self.back, self.beside).astype(np.float32)
        around, angle = np.hypot(beside / 1.12, above), np.arctan2(above, beside)

        def ring(start, end, radius, round_=2.5):
            q = np.stack([around - radius, np.maximum(start - along, along - end)], 1) + round_
            return np.minimum(q.max(1), 0) + np.hypot(*np.maximum(q, 0).T) - round_

        # Each fold lies on one side, bends round the arm and runs out
        wide, at, side = self.wide + 6 + .1 * np.clip(along - 40, 0, None), 58, .9
        while at < self.arm + 70:
            facing = np.clip(np.cos(angle - side), 0, 1) ** .7
            off = along - at - 20 * np.sin(angle - side) - 8 * facing
            wide = wide + facing * (2.2 * np.exp(-((off - 9) / 9) ** 2) - 4.2 * np.exp(-(off / 4.5) ** 2))
            at, side = at * 1.14 + 16 + 9 * np.sin(3 * at), side + 2.3
        return ring(16, 48, self.wide + 1.5), ring(38, self.arm + 60, wide, 4) * .7

    def distance(self, points):
        """How far each point is from the skin or the cloth, and which part that is."""
        away = points[:, None, :] - self.start
        t = np.clip((away * self.way).sum(2) / self.long, 0, 1)
        d = np.sqrt(((away - t[..., None] * self.way) ** 2).sum(2)) - self.first - t * self.more
        whole = d[:, 0]
        for i in range(1, self.count):
            whole = smooth(whole, d[:, i], 17)
        found, part, i = whole, np.zeros(len(points), np.int16), self.count
        for number, finger in enumerate(fingers, 1):
            own = [d[:, i + j] for j in range(2 if finger == "thumb" else 3)]
            i += len(own)
            shape = own[0]
            for bone in own[1:]:
                shape = smooth(shape, bone, 4)
            rooted = np.minimum(smooth(whole, own[0], 9 if finger == "thumb" else 7), shape)
            nearer = rooted < found
            found = np.where(nearer, rooted, found)
            part = np.where(nearer & (shape < whole + 1.5), number * 10 + np.argmin(np.stack(own), 0), part)
        if self.arm:
            for number, cloth in zip((cuff, sleeve), self.clothes(points)):
                found, part = np.minimum(found, cloth), np.where(cloth < found, number, part)
        return found, part


class Seen:
    """The hand from one side: x to the right, y up, and z towards us."""

    def __init__(self, hand, view, turn, left, shines):
        self.hand, self.shines = hand, shines
        a, b, c = radians(view[0]), radians(view[1]), radians(turn)
        roll = np.array([[1, 0, 0], [0, cos(a), -sin(a)], [0, sin(a), cos(a)]])
        lift = np.array([[cos(b), 0, -sin(b)], [0, 1, 0], [sin(b), 0, cos(b)]])
        spin = np.array([[cos(c), -sin(c), 0], [sin(c), cos(c), 0], [0, 0, 1]])
        self.space = space = (spin @ lift @ roll @ np.diag([1, -1 if left else 1, 1])).astype(np.float32)
        ends = hand.ends @ space.T
        self.left, self.top = ends[:, 0].min() - 24, ends[:, 1].max() + 24
        self.wide, self.high = ends[:, 0].max() + 24 - self.left, self.top - ends[:, 1].min() + 24
        near, far = ends[:, 2].max() + 34, ends[:, 2].min() - 34
        # First coarsely, to know where to look closely
        near_skin = self.look(fine / 4, near, far, 5)[0]
        rows, columns = (int(side * fine) for side in (self.high, self.wide))
        where = near_skin[np.minimum(np.arange(rows) // 4, near_skin.shape[0] - 1)][:, np.minimum(np.arange(columns) // 4, near_skin.shape[1] - 1)]
        self.mask, depth, eye = self.look(fine, near, far, .12, where)
        self.skin = np.flatnonzero(self.mask)
        self.points = eye[self.skin] @ space
        self.part = self.field(hand.distance(self.points)[1], -1)
        self.depth = np.where(self.mask, depth, far - 200)
        self.tone = self.field(self.light(), 0)

    def look(self, fine, near, far, touch, where=None):
        rows, columns = (int(side * fine) for side in (self.high, self.wide))
        x, y = np.meshgrid(self.left + np.arange(columns) / fine, self.top - np.arange(rows) / fine)
        eye = np.stack([x.ravel(), y.ravel(), np.full(x.size, near)], 1).astype(np.float32)
        hit = np.zeros(len(eye), bool)
        going = np.arange(len(eye)) if where is None else np.flatnonzero(where)
        for _ in range(90):
            d, _ = self.hand.distance(eye[going] @ self.space)
            hit[going[d < touch]] = True
            eye[going, 2] -= np.where(d < touch, 0, np.maximum(d, .05) * .9)
            going = going[(d >= touch) & (eye[going, 2] > far)]
            if not len(going):
                break
        return hit.reshape(x.shape), eye[:, 2].reshape(x.shape), eye

    def field(self, values, empty):
        full = np.full(self.mask.size, empty, np.float32)
        full[self.skin] = values
        return full.reshape(self.mask.shape)

    def light(self):
        """From the upper left, less of it in hollows, and an edge of light."""
        normal = np.zeros_like(self.points)
        for corner in ((1, -1, -1), (-1, -1, 1), (-1, 1, -1), (1, 1, 1)):
            normal += np.array(corner, np.float32) * self.hand.distance(self.points + np.array(corner, np.float32) * .6)[0][:, None]
        normal /= np.linalg.norm(normal, axis=1)[:, None] + 1e-9
        free = sum(part * np.clip(self.hand.distance(self.points + normal * reach)[0] / reach, 0, 1) for reach, part in ((5, .45), (13, .35), (26, .2)))
        seen = normal @ self.space.T
        lit = np.clip(seen @ unit((-.5, .62, .62)), -1, 1) * .5 + .5
        edge = np.clip(1 - seen[:, 2], 0, 1) ** 3 * np.clip(seen @ unit((-.7, .7, -.1)), 0, 1)
        self.gleam = self.field(free * np.clip(seen @ unit((-.5, .62, 1.62)), 0, 1) ** 14, 0)
        return np.clip(lit * (.35 + .65 * free) + .55 * edge, 0, 1)

    def at(self, point):
        x, y, _ = self.space @ np.asarray(point, np.float32)
        return f"{x * scale:.0f},{-y * scale:.0f}"

    def path(self, values, level, exact, least=9):
        """Around all that is above the level, as smooth curves."""
        words, values = [], np.pad(values, 2, constant_values=values.min())
        for line in find_contours(values, level):
            y, x = (line - 2).T / fine
            if abs(np.dot(x, np.roll(y, 1)) - np.dot(y, np.roll(x, 1))) < 2 * least:
                continue
            corners = approximate_polygon(np.stack([x + self.left, y - self.top], 1) * scale, exact * scale)[:-1]
            if len(corners) < 4:
                continue
            middles = np.round((corners + np.roll(corners, -1, 0)) / 2).astype(int)
            at = middles[-1]
            words.append(f"M{at[0]},{at[1]}q")
            curves = []
            for corner, middle in zip(np.round(corners).astype(int), middles):
                curves.append("{},{} {},{}".format(*(corner - at), *(middle - at)))
                at = middle
            words.append(" ".join(curves) + "Z")
        return "".join(words)

    def shades(self, mask, levels):
        """All that is darker than each level. It goes on beyond the part, whose outline cuts it off."""
        inside = mask.astype(float)
        soft = gaussian_filter(self.tone * inside, 1.3) / (gaussian_filter(inside, 1.3) + 1e-6)
        grown = gaussian_filter(soft * inside, 3) / (gaussian_filter(inside, 3) + 1e-6)
        soft, near = np.where(mask, soft, grown), gaussian_filter(inside, 3) > .02
        return [self.path(np.where(near, level - soft, -1), 0, .5, 12) for level in levels]

    def ink(self, shown, outer=2.5, inner=1.9):
        """Where something stands before something else: the farther that is behind, the broader."""
        drawn, reach = np.zeros(self.mask.shape, bool), int(np.ceil(outer * fine))
        depths, parts = np.pad(self.depth, reach, mode="edge"), np.pad(self.part, reach, mode="edge")
        for down in range(-reach, reach + 1):
            for across in range(-reach, reach + 1):
                away = (across * across + down * down) ** .5 / fine
                if not 0 < away <= outer:
                    continue
                there = slice(reach + down, reach + down + self.mask.shape[0]), slice(reach + across, reach + across + self.mask.shape[1])
                jump, same = depths[there] - self.depth, parts[there] // 10 == self.part // 10
                drawn |= self.mask & (away <= np.minimum(inner, jump / 5)) & (jump > np.where(same, 6, 2.2) + 1.2 * away) | ~self.mask & (jump > 50)
        drawn &= maximum_filter(shown, 2 * reach + 1)
        return self.path(gaussian_filter(drawn.astype(float), .9), .5, .25, 3)

    def marks(self, is_glove):
        """Nails, and creases or seams."""
        nails, lines = np.zeros(len(self.points), np.float32), np.zeros(len(self.points), np.float32)
        parts = self.part.ravel()[self.skin]
        for name, (start, along, back, length, width) in self.hand.frames.items():
            finger, bone = name[:-1], int(name[-1]) - (name[:-1] == "thumb")
            own = parts == (fingers.index(finger) + 1) * 10 + bone
            away = self.points - start
            x, y, z = away @ along, away @ np.cross(back, along) / width, away @ back / width
            if name[-1] == "2" and not is_glove:
                nails = np.maximum(nails, np.where(own & (z > 0), 1.5 - np.abs((x - length * .86) / (width * 1.22)) ** 2.6 - np.abs(y / .74) ** 2.6, 0))
            if bone or finger == "thumb":
                for off in (-2.2, 1.8):
                    bow = off * (1 - .5 * y ** 2)
                    lines = np.maximum(lines, np.where(own & (z > .3) & (np.abs(y) < .72), 1.4 - np.abs(x - bow) / np.maximum(.62 - .5 * np.abs(y), .1), 0))
        stitches = np.zeros(len(self.points), np.float32)
        if is_glove:  # three darts on its back, each between two rows of stitches, and a hem
            x, y, z = self.points.T
            back = (parts == palm) & (z > 4) & (x > 26) & (x < 74)
            off = np.min([np.abs(y - middle * (.55 + .45 * x / 80)) for middle in (19, -1, -22)], 0)
            lines = np.maximum(lines, np.where(back, 1.5 - off / .8, 0))
            lines = np.maximum(lines, np.where(parts == palm, 1.5 - np.abs(x - 4) / .8, 0))
            stitches = np.maximum(np.where(back & (x % 5.2 < 3), 1.5 - np.abs(off - 2.4) / .6, 0),
                                  np.where((parts == palm) & (np.arctan2(z, y) * 24 % 5.2 < 3), 1.5 - np.abs(x - 8) / .7, 0))
        return self.path(gaussian_filter(self.field(nails, 0), .7), .5, .25, 5), self.path(gaussian_filter(self.field(lines, 0), .5), .42, .25, 1), self.path(gaussian_filter(self.field(stitches, 0), .4), .42, .15, .3)


def mixed(colours, part):
    place = min(max(part, 0), .9999) * (len(colours) - 1)
    pair = [np.array([int(colour[i:i + 2], 16) for i in (1, 3, 5)]) for colour in colours[int(place):int(place) + 2]]
    return "#" + "".join(f"{round(value):02x}" for value in pair[0] + (pair[1] - pair[0]) * (place % 1))


def drawn(comment, key="", steps=9):
    """What lies within the drawing, where its corners are, and what else is to be known of it."""
    who, pose, *words = comment.split()
    said = dict(zip(words[::2], words[1::2])) if len(words) % 2 == 0 else {}
    left = "left" in words
    if left:
        words.remove("left")
        said = dict(zip(words[::2], words[1::2]))
    numbers = {name: [float(number) for number in value.split(",")] for name, value in said.items() if name != "only"}
    *materials, plump, long = people[who]
    arm = numbers.get("sleeve", [0])[0] / scale
    hand = Hand(poses[pose] | {name: numbers[name] for name in knuckles if name in numbers}, plump, long,
                numbers.get("gap", [4])[0] / scale, numbers.get("wrist", (0, 0)), arm)
    seen = Seen(hand, numbers.get("view", (0, 0)), numbers.get("turn", [0])[0], left, materials[0] in (leather, black))
    levels, shown = np.linspace(.9, .14, steps), []
    seen_parts = {"thumb": (50, 59), "fingers": (10, 49)}.get(said.get("only"), (palm, sleeve))
    only = (seen.part >= seen_parts[0]) & (seen.part <= seen_parts[1])
    for number, ((ramp, nail, ink), parts) in enumerate(zip(materials, ((0, 59), (cuff, cuff), (sleeve, sleeve)))):
        mask = only & (seen.part >= parts[0]) & (seen.part <= parts[1])
        if mask.sum() < 40:
            continue
        outline = seen.path(gaussian_filter(mask.astype(float), .8), .4, .25)
        most = .68 if seen.shines and not number else .9
        shades = "".join(f'\n    <path d="{path}" fill="{mixed(ramp, most * max(0, (level - .12) / .88) ** 1.2)}"/>' for level, path in zip(levels, seen.shades(mask, levels)) if path)
        if seen.shines and not number:
            shades += "".join(f'\n    <path d="{seen.path(gaussian_filter(seen.gleam, 1), level, .4)}" fill="{ramp[-1]}" opacity=".17"/>' for level in (.35, .5, .65, .8))
        if number == 0:
            nails, lines, stitches = seen.marks(nail is None)
            shades += f'\n    <path d="{lines}" fill="{ink}" opacity=".5"/>' if lines else ""
            shades += f'\n    <path d="{stitches}" fill="{ramp[-1]}" opacity=".7"/>' if stitches else ""
            shades += f'\n    <path d="{nails}" fill="{nail}" fill-opacity=".75" stroke="{ink}" stroke-opacity=".5" stroke-width="2"/>' if nails else ""
        shown.append(f'  <clipPath id="{key}part{number}"><path d="{outline}"/></clipPath>\n  <path d="{outline}" fill="{mixed(ramp, most)}"/>\n  <g clip-path="url(#{key}part{number})">{shades}\n  </g>')
    shown.append(f'  <path d="{seen.ink(only)}" fill="{materials[0][2]}"/>')
    if arm:
        shown.insert(0, f'  <defs><path id="shape" d="{seen.path(gaussian_filter(only.astype(float), .8), .5, .5)}"/></defs><!-- for its shadow -->')
    tips = {finger: seen.at(hand.frames[f"{finger}2"][0] + hand.frames[f"{finger}2"][1] * hand.frames[f"{finger}2"][3]) for finger in fingers}
    if "at" in numbers:
        size, (across, up, _) = numbers.get("size", [.5])[0], seen.space @ hand.back
        x, y = (at - size * float(held) for at, held in zip(numbers["at"], seen.at(hand.held).split(",")))
        arm = f'  <g id="wrist" transform="translate({x:.0f},{y:.0f}) rotate({degrees(atan2(-across, -up)):.0f}) scale({size / .47:.2g})"/>\n  <g transform="translate({x:.0f},{y:.0f}) scale({size:g})">\n'
        return arm + "\n".join(shown) + "\n  </g>", [int(side) for side in numbers.get("box", (0, 0, 1300, 700))], "What it holds lies at {:g},{:g}".format(*numbers["at"])
    known = "Fingertips: " + ", ".join(f"{finger} {at}" for finger, at in tips.items())
    known += f". It holds what lies at {seen.at(hand.held)}"
    box = [round(value * scale) for value in (seen.left, -seen.top, seen.wide, seen.high)]
    if "size" in numbers:
        size, known = numbers["size"][0], known + ", before it is scaled"
        x, y = map(int, numbers.get("moved", (0, 0)))
        shown = [f'  <g transform="translate({x},{y}) scale({size:g})">', *shown, "  </g>"]
        box = [round(side * size) + away for side, away in zip(box, (x, y, 0, 0))]
    return "\n".join(shown), [int(side) for side in numbers.get("box", box)], known


def main():
    for drawing in map(Path, sys.argv[1:] or sys.exit(__doc__)):
        comment = re.search(r"<!-- Hand: (.*?) -->", drawing.read_text())[1]
        shown, (x, y, wide, high), known = drawn(comment)
        drawing.write_text(f"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="{x} {y} {wide} {high}" width="{wide}" height="{high}">
  <!-- Hand: {comment} -->
  <!-- tools/people/hands.py writes all but that line. {known} -->
{shown}
</svg>
""")


if __name__ == "__main__":
    main()
