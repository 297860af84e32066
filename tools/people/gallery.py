#!/usr/bin/python3
"""Somebody in all poses, or in some, in one sheet. From the project's root:

  tools/people/gallery.py selvane OUT.png
  tools/people/gallery.py selvane OUT.png "runs worries" "points far_finger head:20"    these, large"""
import sys
from pathlib import Path

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))

from drawing import poses
from drawing.flipbooks import with_flipbooks
from drawing.render import draw
from drawing.svg import head_of

who, out, *said = sys.argv[1:] if len(sys.argv) > 2 else sys.exit(__doc__)
said, size = said or [name for name in poses.poses() if "." not in name], 0.5 if said else 0.28
across, cells = min(len(said), 9 if size < 0.5 else 4), []
for number, pose in enumerate(said):
    x, y = number % across * 620 + 310, number // across * 1250 + 1180
    cells.append(f'<path d="M{x - 300},{y} h600" stroke="#889" stroke-width="4"/>'
                 f'<text x="{x - 290}" y="{y + 46}" font-size="40">{pose}</text>'
                 f'<use href="{who}.svg" transform="translate({x},{y})" data-does="0 {pose}"/>')
wide, high = across * 620, -(-len(said) // across) * 1250
text = (head_of((0, 0, wide, high), (round(wide * size), round(high * size)))
        + f'<rect width="{wide}" height="{high}" fill="#c8d0d8"/>{"".join(cells)}</svg>')
draw(with_flipbooks(text), Path(out))
