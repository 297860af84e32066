#!/usr/bin/python3
"""What is very near to us: hands, sleeves and the bride are modelled, not drawn. A drawing says in a line what it shows, and has
nothing else but what is its own; the program of people/model/ draws that line when the game is built:

  <svg xmlns="http://www.w3.org/2000/svg" viewBox="-150 -300 400 500" width="400" height="500">
    <!-- Hand: selvane pinches view 20,-30 turn 140 -->
  </svg>

`tools/near.py DRAWING...` tells where things are in it, such as fingertips. A hand is 400 units long; at 0,0 is its wrist.

  selvane     whose: build, skin or glove, cuff and sleeve (`people` in large_hand.cpp)
  pinches     one of `postures` there; `index 40,30,20,5` bends one finger otherwise: its three joints, and how far it is spread
  view        from where it is seen: 0,0 shows its back, 180,0 the palm, 90,0 its edge with the thumb near to us, -90,0 the other;
              the second number lifts the fingers towards us (positive) or away
  turn        how far it is turned in the picture, against the clock; 0 reaches to the right
  left        the left hand instead of the right one
  gap 12      between the fingers and the thumb: what it holds is that thick
  wrist 20,10 how far the hand is bent back, and towards the thumb
  sleeve 300  how long the sleeve is; 0: none, only the wrist
  only thumb  that part alone (or `fingers`), to be laid over what it holds
  size .8     how large the hand is; with it `moved 0,35` moves its wrist from 0,0
  at 50,70    where what it holds lies, in a picture of 1300 x 700 units, half as large if `size` says nothing else. So tools/arms.py
              finds its wrist, and gives it an arm
  lamp 135    where the light comes from: 0 is the right, 90 above
  fine 1.5    pixels for a unit, where it is only seen small

  <!-- Sleeve: selvane near wrist 251,488,14 elbow 374,530,30 thick 24,31,33 -->

  selvane     whose coat (`coats` in sleeve.cpp)
  near        from which of its shoulders it comes; none: the elbow is all that one sees of it
  upper       the half between shoulder and elbow, which lies on the body and stays there; else the forearm, which moves
  wrist       where the sleeve ends: across, down and towards us, in units of the portrait; and so the elbow
  thick       half as thick as it is at the wrist, at the elbow and at the shoulder
  size .35    of the hand that comes out of it. The drawing is shown that large
  cuff #fff   what fills its end

  <!-- Bride: head 34,12,-5 body 14 size 1.5 light moon -->

  head        how far it is turned to the right, bowed, and leaned to its left
  body        how far she is turned
  blows 1     how strongly the draught takes her veil along, to the left
  size        units a millimetre; `moved` tells where the place between her eyes lies, if not at 0,0. The ground is at -1480
  light       moon: from the left; right; window: from behind her; stone: she is marble, and the moon is on the right
  candle      210,-60,150: where one burns before her, and how far it shines
  only candle what that adds, to be laid over the same drawing without it
  mist .6     from this part of the drawing's height on she dissolves"""
import fcntl
import re
import subprocess
import sys
import tempfile
from base64 import b64decode, b64encode
from functools import cache
from hashlib import sha256
from io import BytesIO
from math import atan2, degrees
from os import getpid
from pathlib import Path
from urllib.parse import unquote, urlsplit

from PIL import Image

game = Path(__file__).resolve().parent.parent
program, drawn = game / "build/people", game / "build/near"
fine = {"hand": 2.5, "sleeve": 1.5, "arm": 1.5, "bride": 2}  # pixels for a unit: films show hands at twice their size, talks at a third of it
smooth = 1.5  # so many are kept: edges within a form are jagged at first
arm_box = -1000, -60, 2000, 1800
line = re.compile(r"<!-- (Hand|Sleeve|Bride|Arm): (.*?) -->")


def is_modelled(text):
    return line.search(text) is not None


def with_models(text):
    """A drawing with what its lines say."""
    box = re.search(r'viewBox="([^"]+)"', text)[1].replace(",", " ")
    return line.sub(lambda said: picture(said[1].lower(), box, said[2]), text)


def picture(kind, box, said):
    with tempfile.TemporaryDirectory() as folder:
        own = re.search(r" fine ([\d.]+)", said)
        density = float(own[1]) if own else fine[kind]
        order = f"{kind} {folder}/picture {density} {box} {said}\n"
        told = subprocess.run([program], input=order, capture_output=True, text=True, check=True).stdout
        raw = Path(f"{folder}/picture").read_bytes()
    size, pixels = tuple(map(int, re.findall(rb"(?:WIDTH|HEIGHT) (\d+)", raw[:99]))), raw[raw.index(b"ENDHDR\n") + 7:]
    kept_size = [max(1, round(side * min(1, smooth / density))) for side in size]
    out = BytesIO()
    Image.frombytes("RGBA", size, pixels).resize(kept_size, Image.BILINEAR).save(out, "png", compress_level=1)
    told, _, shape = told.partition(" shape ")
    at = dict(re.findall(r"([a-z]+) ([-\d. ]+)", told))
    place = "x='{}' y='{}' width='{}' height='{}'".format(*at["box"].split())
    shown = f'<image {place} href="data:image/png;base64,{b64encode(out.getvalue()).decode()}"/>'
    if "wrist" not in at:
        return shown
    (x, y), (across, down) = at["wrist"].split(), map(float, at["arm"].split())
    size = float((re.search(r" size ([\d.]+)", said) or (0, .5))[1]) / .47
    wrist = f'<g id="wrist" transform="translate({x},{y}) rotate({degrees(atan2(-across, down)):.0f}) scale({size:.2g})"/>'
    return f"<!-- {told.strip()} -->{wrist}{shown}" + (f'<defs><path id="shape" d="{shape.strip()}"/></defs>' if shape else "")


def drawn_once(drawing):
    return kept(f"{drawing.stem}.{sha256(str(drawing).encode()).hexdigest()[:8]}", drawing.read_text())


def lit(drawing, lamp):
    """A hand by a lamp: at 0 degrees it stands on the right, at 90 above."""
    return kept(f"{drawing.stem}.{lamp}", line.sub(rf"<!-- \1: \2 lamp {lamp} -->", drawing.read_text()))


def arm(bend, length, lamp):
    """Selvane's, from the wrist on; near_arm.h tells about it."""
    box = " ".join(map(str, arm_box))
    return kept(f"arm.{bend}.{length}.{lamp}", f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{box}" width="{arm_box[2]}" '
                f'height="{arm_box[3]}"><!-- Arm: bend {bend} long {length} lamp {lamp} --></svg>')


def kept(name, text):
    """Many drawings show the same hand, and each process draws some of them: what one has drawn the others take."""
    file = drawn / f"{name}.{sha256(f'{text}{program.stat().st_mtime}{Path(__file__).stat().st_mtime}'.encode()).hexdigest()[:16]}.svg"
    if not file.exists():
        drawn.mkdir(parents=True, exist_ok=True)
        with open(drawn / f"{name}.lock", "a") as lock:
            fcntl.flock(lock, fcntl.LOCK_EX)
            if not file.exists():
                fresh = file.with_suffix(".new")
                fresh.write_text(with_models(text))
                for old in drawn.glob(f"{name}.{'[0-9a-f]' * 16}.[sp]*g"):  # with its picture
                    old.unlink()
                fresh.replace(file)
    return file


@cache
def only_picture(file):
    """If such a drawing has nothing else: a file with it, where it lies, and the box and the size of the whole."""
    text = file.read_text()
    shown = re.sub(r"(?s)<!--.*?-->|<defs>.*?</defs>|<g id=.wrist.*?/>|</?svg.*?>", "", text).strip()
    found = re.fullmatch(r"<image x='(\S+)' y='(\S+)' width='(\S+)' height='(\S+)' href=\"data:image/png;base64,([^\"]*)\"/>", shown)
    if not found:
        return None
    picture = file.with_suffix(".png")
    if not picture.exists():
        fresh = picture.with_suffix(f".{getpid()}")
        fresh.write_bytes(b64decode(found[5]))
        fresh.replace(picture)
    box = re.search(r'viewBox="([^"]+)"', text)[1].replace(",", " ").split()
    return picture, *([*map(float, numbers)] for numbers in (found.groups()[:4], box))


def with_pictures(text):
    """The SVG library makes a picture of each drawing that another one shows, with a pixel for a unit: a hand would lose what it is
    drawn with. So its own picture is laid there, which is also quicker."""
    def lay(image):
        found = "preserveAspectRatio" not in image[0] and only_picture(Path(unquote(urlsplit(image[1]).path)))
        if not found:
            return image[0]
        picture, (x, y, wide, high), (left, top, *whole) = found
        own = dict(re.findall(r'\s(x|y|width|height)="([-\d.e]+)"', image[0]))
        sides = [float(own.get(side, size)) for side, size in zip(("width", "height"), whole)]
        size = min(side / all_of_it for side, all_of_it in zip(sides, whole))
        at = [float(own.get(name, 0)) + (side - all_of_it * size) / 2 + (place - first) * size
              for name, side, all_of_it, place, first in zip("xy", sides, whole, (x, y), (left, top))]
        rest = re.sub(r'\s(x|y|width|height)="[^"]*"', "", image[0]).replace(image[1], picture.as_uri())
        return rest.replace("<image", '<image x="{:.3f}" y="{:.3f}" width="{:.3f}" height="{:.3f}"'.format(*at, wide * size, high * size), 1)

    return re.sub(rf'<image\b[^>]*\shref="({re.escape(drawn.as_uri())}/[^"]+\.svg)"[^>]*>', lay, text)


if __name__ == "__main__":
    for one in map(Path, sys.argv[1:] or sys.exit(__doc__)):
        print(one.name, re.search("<!-- (box.*?) -->", drawn_once(one.resolve()).read_text())[1])
