"""What the drawing tools share: where a drawing lies, what it measures, and how it is put into another one."""
import re
from functools import cache
from xml.etree import ElementTree

from render import BrokenDrawing, assets, png, text_of, used


def number_list(text):
    return [float(number) for number in text.replace(",", " ").split()]


def view_box(drawing):
    return number_list(re.search(r'viewBox="([^"]+)"', text_of(drawing))[1])


@cache
def item_drawings():
    return {drawing.stem: drawing for drawing in sorted((assets / "levels").glob("*/*/inv_*.svg"), reverse=True)}


def item_drawing(item):
    """An item is drawn once, in the folder of the place that it comes from."""
    return item_drawings().get(item)


def drawing_of(folder, node):
    """What an object of a scene file shows: `res`, the drawing of its own name, or that of its item."""
    name, title = node.get("name"), node.get("title", "")
    if "res" in node.attrib:
        drawing = assets.parent / (node.get("res") + ".svg")
        return drawing if drawing.exists() else None
    own = folder / f"{name}.svg"
    if own.exists():
        return own
    return item_drawing(title) if title.startswith("inv_") else None


@cache
def try_alone(drawing):
    """Within another one nobody could tell which is broken."""
    try:
        png(drawing, 0.01)
    except Exception as fault:
        raise BrokenDrawing(f"{drawing.relative_to(assets.parent)}: {fault}")


def shapes_of(drawing, key):
    """Its head, and what it draws, with ids that can stand beside those of others."""
    try_alone(drawing)
    text = re.sub(r'( id="|url\(#|href="#)', rf"\g<1>{key}_", text_of(drawing))
    text = re.sub(r'href="([^#"]+)(?=(#?))', lambda other: f'href="{used((drawing.parent / other[1]).resolve(), other[2])}', text)
    text = re.sub(r"\.edge\b", f".edge{key}", text).replace('class="edge"', f'class="edge{key}"')
    return re.search(r"(<svg[^>]*)>(.*)</svg>", text, re.S).groups()


def root_of(file):
    try:
        return ElementTree.parse(file).getroot()
    except ElementTree.ParseError as fault:
        raise BrokenDrawing(f"{file}: {fault}")


def scene_of(folder):
    file = folder / f"{folder.name}.xml"
    return root_of(file) if file.exists() else None


def field_origin(place):
    """Where a drawing's 0,0 lies in the coordinates of the scene file."""
    return (-370, -250) if place.startswith(("zz_", "deploy_")) else (-171, 0)
