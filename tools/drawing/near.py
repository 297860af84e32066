"""What is very near to us: hands, sleeves and the bride are modelled, not drawn. A drawing says in a line what it shows
(tools/near.py tells the words), and the program of people/model/ draws that."""
import re
import tempfile
from base64 import b64decode, b64encode
from functools import cache
from io import BytesIO
from math import atan2, degrees
from os import getpid
from pathlib import Path
from urllib.parse import unquote, urlsplit

from PIL import Image

from .files import kept, read, shared
from .model import ask, models, picture_in, program
from .svg import head_of, view_box, without


# Pixels for a unit: films show hands at twice their size, talks at a third of it
fine = {"hand": 2.5, "sleeve": 1.5, "arm": 1.5, "bride": 2}
smooth = 1.5  # so many are kept: edges within a form are jagged at first
arm_box = -1000, -60, 2000, 1800
line = re.compile(r"<!-- (Hand|Sleeve|Bride|Arm): (.*?) -->")


def is_modelled(text):
    return line.search(text) is not None


def who_and_words(kind, said):
    """Who it is, what he wears, and the rest. The bride needn't be named."""
    who, _, words = ("bride", "", said) if kind == "bride" else said.partition(" ")
    return *who.partition("_")[::2], words


def models_of(text):
    """The descriptions of those whom it shows."""
    return [models / f"{who_and_words(said[1].lower(), said[2])[0]}.txt" for said in line.finditer(text)]


def picture(kind, box, said):
    """What a line says, as the program draws it, and where things are in it."""
    who, wears, words = who_and_words(kind, said)
    words, _, density = words.partition(" fine ")
    density, _, more = density.partition(" ")
    density, place = float(density or fine[kind]), " ".join(map(str, box))
    with tempfile.TemporaryDirectory() as folder:
        told = ask(f"person {models / who}.txt", f"wears {wears} end",
                   f"{kind} {folder}/picture {density} {place} {words} {more}")
        pixels = picture_in(f"{folder}/picture")
    size = [max(1, round(side * min(1, smooth / density))) for side in pixels.size]
    return pixels.resize(size, Image.BILINEAR), told


def shown(kind, box, said):
    """The same as a part of the drawing, with the names by which others find things in it."""
    pixels, told = picture(kind, box, said)
    out = BytesIO()
    pixels.save(out, "png", compress_level=1)
    told, _, shape = told.partition(" shape ")
    at = dict(re.findall(r"([a-z]+) ([-\d. ]+)", told))
    place = "x='{}' y='{}' width='{}' height='{}'".format(*at["box"].split())
    image = f'<image {place} href="data:image/png;base64,{b64encode(out.getvalue()).decode()}"/>'
    if "wrist" not in at:
        return image
    (x, y), (across, down) = at["wrist"].split(), map(float, at["arm"].split())
    size = float((re.search(r" size ([\d.]+)", said) or (0, .5))[1]) / .47
    turned = f"translate({x},{y}) rotate({degrees(atan2(-across, down)):.0f}) scale({size:.2g})"
    outline = f'<defs><path id="shape" d="{shape.strip()}"/></defs>' if shape else ""
    return f'<!-- {told.strip()} --><g id="wrist" transform="{turned}"/>{image}{outline}'


def modelled(name, text):
    """A file with a drawing and what its lines say."""
    def make():
        return line.sub(lambda said: shown(said[1].lower(), view_box(text), said[2]), text).encode()

    changed = [file.stat().st_mtime for file in (program, *models_of(text))]
    return kept(name, (text, changed), ".svg", make)


def drawn_once(drawing):
    return modelled(drawing, drawing.read_text())


def text_of(drawing):
    text = read(drawing)
    return drawn_once(drawing).read_text() if is_modelled(text) else text


def lit(drawing, lamp):
    """A hand by a lamp: at 0 degrees it stands on the right, at 90 above."""
    return modelled(f"{drawing} {lamp}", line.sub(rf"<!-- \1: \2 lamp {lamp} -->", drawing.read_text()))


def arm(bend, length, lamp):
    """Selvane's, from the wrist on; near_arm.h tells about it."""
    words = f"bend {bend} long {length} lamp {lamp}"
    return modelled(f"arm {words}", f"{head_of(arm_box)}<!-- Arm: selvane {words} --></svg>")


@cache
def only_picture(file):
    """If such a drawing has nothing else: a file with it, where it lies, and the box of the whole."""
    text = file.read_text()
    rest = re.sub(r"(?s)<!--.*?-->|<defs>.*?</defs>|<g id=.wrist.*?/>|</?svg.*?>", "", text).strip()
    place = "x='(\\S+)' y='(\\S+)' width='(\\S+)' height='(\\S+)'"
    found = re.fullmatch(rf"<image {place} href=\"data:image/png;base64,([^\"]*)\"/>", rest)
    if not found:
        return None
    picture = file.with_suffix(".png")
    if not picture.exists():
        fresh = picture.with_suffix(f".{getpid()}")
        fresh.write_bytes(b64decode(found[5]))
        fresh.replace(picture)
    return picture, [*map(float, found.groups()[:4])], view_box(text)


def with_pictures(text):
    """The SVG library makes a picture of each drawing that another one shows, with a pixel for a unit: a hand would
    lose what it is drawn with. So its own picture is laid there, which is also quicker."""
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
        place = 'x="{:.3f}" y="{:.3f}" width="{:.3f}" height="{:.3f}"'.format(*at, wide * size, high * size)
        rest = without("x|y|width|height", image[0]).replace(image[1], picture.as_uri())
        return rest.replace("<image", f"<image {place}", 1)

    return re.sub(rf'<image\b[^>]*\shref="({re.escape(shared.as_uri())}/[^"]+\.svg)"[^>]*>', lay, text)
