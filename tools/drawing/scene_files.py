"""What scene files say: which drawing an object shows, and where it lies."""
from functools import cache
from xml.etree import ElementTree

from .files import BrokenDrawing, assets, game


@cache
def item_drawings():
    return {drawing.stem: drawing for drawing in sorted((assets / "levels").glob("*/*/inv_*.svg"), reverse=True)}


def drawing_of(folder, node):
    """`res`, the drawing of its own name, or that of its item, which lies in the folder that it comes from."""
    name, title = node.get("name"), node.get("title", "")
    if "res" in node.attrib:
        drawing = game / (node.get("res") + ".svg")
        return drawing if drawing.exists() else None
    own = folder / f"{name}.svg"
    if own.exists():
        return own
    return item_drawings().get(title) if title.startswith("inv_") else None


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
