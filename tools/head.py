#!/usr/bin/python3
"""Where the points of a turned head lie in a person's drawing: `tools/head.py left|right X,Y [SIZE] [DEGREES]`
X,Y is the middle of the head between the eyes' height and the ears, SIZE 1 a slender head (Selvane: left 232,243),
1.2 a broad one (Rizidur: right 188,262)."""
import sys
from math import cos, radians, sin

# From the middle of the skull: to the near side, down, and forwards.
points = {
    "hairline": (0, -88, 72), "near brow, highest": (42, -33, 78), "far brow, highest": (-42, -33, 78),
    "nasion": (0, 0, 92), "near eye, inner corner": (16, 4, 80), "near eye, outer corner": (54, -1, 62),
    "far eye, inner corner": (-16, 4, 80), "far eye, outer corner": (-54, -1, 62), "far cheekbone": (-66, 30, 52),
    "tip of the nose": (0, 48, 116), "below the nose": (0, 57, 98), "near nostril": (15, 50, 92),
    "middle of the mouth": (0, 78, 97), "near corner of the mouth": (27, 77, 80),
    "far corner of the mouth": (-27, 77, 80), "chin": (0, 113, 88), "near corner of the jaw": (62, 68, 8),
    "ear, top": (76, -6, -8), "ear, lobe": (74, 44, -4), "nape": (20, 60, -80)}


def main():
    if len(sys.argv) < 3 or sys.argv[1] not in ("left", "right"):
        sys.exit(__doc__)
    (x, y), side = map(float, sys.argv[2].split(",")), 1 if sys.argv[1] == "left" else -1
    size, turn = float((sys.argv[3:] or [1])[0]), radians(float((sys.argv[4:] or [35])[0]))
    for name, (near, down, forwards) in points.items():
        print(f"{name:26}{x + side * size * (near * cos(turn) - forwards * sin(turn)):5.0f},{y + size * down:.0f}")


if __name__ == "__main__":
    main()
