#!/usr/bin/python3
"""Strews a hidden-object scene as its layout.txt tells it, and lights it.

  scenes.py assets/levels/level1/ho_howeapon out.png            as it is found
  scenes.py assets/levels/level1/ho_howeapon out.png --freed    what must be freed is free, loose pieces are in place
  scenes.py assets/levels/level1/ho_howeapon out.png --back     without what can be pressed or taken
  scenes.py assets/levels/level1/ho_howeapon --write            puts the places of these into the scene file
  scenes.py assets/levels/level1/ho_hoghost out.png --page 2    what follows "page 2" in its layout.txt"""
import argparse
from pathlib import Path

from drawing.files import BrokenDrawing
from drawing.layout import CAN_BE_PRESSED, COMES_LATER, GOES_LATER, Layout
from drawing.render import draw


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("folder", type=Path)
    parser.add_argument("picture", nargs="?", type=Path)
    parser.add_argument("--page")
    for option in ("--freed", "--back", "--write"):
        parser.add_argument(option, action="store_true")
    options = parser.parse_args()
    if not options.write and (not options.picture or options.picture.suffix != ".png"):
        parser.error("where to? It wants the name of a picture, such as out.png")
    try:
        layout = Layout(options.folder.resolve())
        if options.write:
            return layout.write_places()
        if options.page not in layout.pages:
            parser.error(f"pages of this scene: {', '.join(filter(None, layout.pages)) or 'none'}")
        hidden = CAN_BE_PRESSED if options.back else GOES_LATER if options.freed else COMES_LATER
        draw(layout.whole(options.page, hidden), options.picture)
    except (BrokenDrawing, OSError) as fault:
        parser.error(str(fault))


if __name__ == "__main__":
    main()
