"""The text of a drawing with all that it shows: people, hands with their arms, and other drawings."""
import re
from functools import cache
from pathlib import Path
from urllib.parse import unquote, urlsplit

from . import near
from .arms import shows_arms, with_arms
from .files import BrokenDrawing, game, kept
from .flipbooks import with_flipbooks
from .pieces import picture_of
from .render import png, png_of, size_of
from .svg import without

nearest = 1.34  # so much larger a picture is drawn at most when a film's camera comes near


def text_of(drawing):
    text = seen_from_near(near.text_of(drawing))
    text = with_flipbooks(text) if "data-does" in text else text
    return with_arms(text, drawing) if shows_arms(text) else text


def seen_from_near(text):
    """An acting group without anything in it is a film's camera (assets/README.md)."""
    camera = re.search(r'<g (?=[^>]*data-acts="([^"]*)")[^>]*/>', text)
    sizes = [float(key.split(",")[4]) for key in camera[1].split() if key.count(",") > 3] if camera else []
    if max(sizes, default=1) < 1.1:
        return text
    wide, high = (side * min(nearest, max(sizes)) for side in size_of(text))
    size = f'<svg width="{wide:.0f}" height="{high:.0f}"'
    return re.sub(r"<svg\b([^>]*)", lambda head: size + without("width|height", head[1]), text, count=1)


def shows_others(drawing):
    other = r'<(image|use)[^>]* href="[^#"]+\.svg'
    return drawing.suffix == ".svg" and re.search(other, drawing.read_text(errors="replace")) is not None


@cache
def address_of(drawing, part):
    """Where a drawing finds another one, or a part of it. One that itself uses others is a picture already: the library
    looks no deeper."""
    if not part and shows_others(drawing):
        return drawn_once(drawing).as_uri()
    if drawing.suffix == ".svg" and near.is_modelled(drawing.read_text(errors="replace")):
        return near.drawn_once(drawing).as_uri()
    return drawing.as_uri()  # the folder of the game can have any name


def with_addresses(text, folder):
    """What it uses can lie in any folder of the assets."""
    def found(other):
        return f'href="{address_of((folder / other[1]).resolve(), other[2])}'

    return re.sub(r'href="(?!data:)([^#"]+)(?=(#?))', found, text)


def whole_text(drawing):
    return near.with_pictures(with_addresses(text_of(drawing), drawing.parent))


def drawn_once(drawing, text=None, draw=None):
    """The file with its picture. Also for who knows its text already, and how it is drawn."""
    text = text or whole_text(drawing)
    sources = [Path(unquote(urlsplit(other).path)) for other in re.findall(r'href="(file:[^#"]+)', text)]
    changed = [source.exists() and source.stat().st_mtime for source in sources]
    return kept(drawing, (text, changed), ".png", lambda: png_of(draw() if draw else picture_of(text)))


@cache
def try_alone(drawing):
    """Within another one nobody could tell which is broken."""
    try:
        png(whole_text(drawing), 0.01)
    except Exception as fault:
        raise BrokenDrawing(f"{drawing.relative_to(game)}: {fault}")


def shapes_of(drawing, key):
    """Its head, and what it draws, with ids that can stand beside those of others."""
    try_alone(drawing)
    text = re.sub(r'( id="|url\(#|href="#)', rf"\g<1>{key}_", text_of(drawing))
    text = with_addresses(text, drawing.parent)
    text = re.sub(r"\.edge\b", f".edge{key}", text).replace('class="edge"', f'class="edge{key}"')
    return re.search(r"(<svg[^>]*)>(.*)</svg>", text, re.S).groups()
