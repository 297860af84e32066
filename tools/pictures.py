#!/usr/bin/env python3
"""Draws what has changed: every drawing below assets/ becomes a picture below build/pictures/, half as large
again as on the game field. Things that lie loose in a place are lit by its lamp.

  pictures.py           a line for each drawing that is broken; the game shows that object by its look
  pictures.py --check   tries the drawings only, small; exit code 1 when one is broken"""
import os
import re
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

import drawings
import light
from drawings import assets
from scenes import BACK, Layout

pictures = assets.parent / "build/pictures"
tools = max(file.stat().st_mtime for file in Path(__file__).parent.glob("*.py"))


def age(file):
    return file.stat().st_mtime if file.exists() else 0


def source_age(drawing):
    """Of the drawing and of those that it uses."""
    used = re.findall(r'href="([^#"]+\.svg)', drawing.read_text())
    return max([age(drawing), *(age(drawing.parent / other) for other in used)])


def loose_things(folder):
    """What can be taken shows the drawing of its item."""
    scene = drawings.scene_of(folder)
    for place in [] if scene is None else scene:
        for node in place.iter():
            drawing = drawings.drawing_of(folder, node) if node.get("look") == "card" else None
            if drawing and drawing.name.startswith("inv_") and node.get("size"):
                yield node, drawing, place


def jobs():
    for drawing in sorted(assets.rglob("*.svg")):
        yield pictures / drawing.relative_to(assets).with_suffix(".png"), source_age(drawing), drawing, lambda d=drawing: d
    for scene_file in sorted((assets / "levels").glob("*/*/*.xml")):
        folder = scene_file.parent
        if scene_file.stem != folder.name:
            continue
        for node, drawing, place in loose_things(folder):
            picture = pictures / folder.relative_to(assets) / f"{node.get('name')}.lit.png"
            yield (picture, max(age(scene_file), source_age(drawing), tools), drawing,
                   lambda d=drawing, n=node, p=place: light.lit_thing(d, n, p))


def scenes():
    """A strewn scene becomes one picture without what can be pressed, and one for each thing that can."""
    for file in sorted((assets / "levels").glob("*/*/layout.txt")):
        layout = Layout(file.parent)
        folder = pictures / file.parent.relative_to(assets)
        for page, things in layout.pages.items():
            changed = max(tools, age(file), *(age(thing.drawing) for thing in things), *map(age, file.parent.glob("*.svg")))
            back = f"spr_{layout.scene[3:]}_page{page}" if page else layout.scene
            yield folder / f"{back}.whole.png", changed, file, lambda l=layout, p=page: l.whole(p, BACK)
            for thing in things:
                if thing.can_be_pressed():
                    yield folder / f"{thing.name}.lit.png", changed, thing.drawing, lambda l=layout, t=thing: l.single(t)


def make(job):
    picture, changed, drawing, svg = job
    if age(picture) > changed:
        return
    picture.parent.mkdir(parents=True, exist_ok=True)
    fault = drawings.draw(svg(), picture)
    if fault:
        picture.unlink(missing_ok=True)
        return f"broken drawing {drawing.relative_to(assets.parent)}: {fault}"


def check(drawing):
    result = subprocess.run(["rsvg-convert", "--unlimited", "-z", "0.1", str(drawing)], capture_output=True)
    if result.returncode:
        return f"broken drawing {drawing.relative_to(assets.parent)}: {result.stderr.decode().strip()}"


with ThreadPoolExecutor(os.cpu_count()) as workers:
    if "--check" in sys.argv:
        faults = [fault for fault in workers.map(check, sorted(assets.rglob("*.svg"))) if fault]
    else:
        work = [*scenes(), *jobs()]
        faults = [fault for fault in workers.map(make, work) if fault]
        # The game takes whatever lies here: what is left of a drawing that has gone would show in its place.
        for left_over in set(pictures.rglob("*.png")) - {job[0] for job in work}:
            left_over.unlink()
print("\n".join(faults), end="\n" if faults else "", file=sys.stderr)
sys.exit(1 if faults and "--check" in sys.argv else 0)
