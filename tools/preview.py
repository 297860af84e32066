#!/usr/bin/python3
"""Shows a place as its scene file and its drawings make it, without the game: the quickest way to see what one draws.

  preview.py assets/levels/level1/rm_agency zz_desktop out.png      as it stands at the start
  preview.py ... --show anm_desktop_use_decorativehandle,spr_desktop_note --hide spr_desktop_photo    later in the story
  preview.py ... --areas                                            with the outlines of what has no picture"""
import argparse
import math
import re
from html import escape, unescape
from itertools import count
from pathlib import Path
from xml.etree import ElementTree

import light
from drawings import drawing_of, field_origin, number_list, root_of, shapes_of, view_box
from pictures import jobs
from render import BrokenDrawing, assets, image, png, draw as draw_picture


def fit(node, drawing, place):
    """Where the object stands: as the scene file says, else as its drawing does."""
    x, y, width, height = view_box(drawing)
    left, top = field_origin(place)
    if "at" not in node.attrib and (x or y):
        node.set("at", f"{x + width / 2 + left:g},{y + height / 2 + top:g}")
    if "size" not in node.attrib:
        node.set("size", f"{width:g},{height:g}")


def embed(drawing, key, x, y, width, height):
    head, shapes = shapes_of(drawing, key)
    head = re.sub(r'\s(width|height)="[^"]*"', "", head)
    return f'{head} x="{x:g}" y="{y:g}" width="{width:g}" height="{height:g}"><g style="isolation:isolate">{shapes}</g></svg>'


def shown(name, drawing, x, y, width, height):
    """As the game shows it: strewn and lit where it is."""
    if name not in lit:
        return embed(drawing, f"d{next(numbers)}", x, y, width, height)
    edge = light.margin(width, height) if lit[name].picture.name.endswith(".lit.png") else 0
    return image(png(lit[name].svg()), x - edge, y - edge, width + 2 * edge, height + 2 * edge)


def write(node, out):  # roughly as the game breaks lines
    words = strings.get(node.get("text"), node.get("text", "")).replace("{0}", "1").replace("{1}", "13")
    size, room = float(node.get("fontsize", 24)), float(node.get("maxwidth", 0)) or 1e9
    plain = colour = "rgb(" + ",".join(f"{255 * float(part):g}" for part in node.get("font", "1,1,1").split(",")) + ")"
    lines, length = [""], 0
    for part in re.findall(r"<[^>]*>|\s+|[^<\s]+", words):
        if part.startswith("<"):
            own = re.findall(r"""[rgb]=["']([\d.]+)""", part)
            colour = plain if part[1] == "/" else f"rgb({','.join(str(255 * float(one)) for one in own)})" if own else "#c9a35a"
        elif length and (length + len(part)) * size * .47 > room:
            lines.append("")
            length = 0
        if not part.startswith("<"):
            length += len(part)
            lines[-1] += f'<tspan fill="{colour}">{escape(part)}</tspan>'
    anchor = ("start", "middle", "end")[int(node.get("align", 1))]
    for number, line in enumerate(lines):
        y = (number + .8 - len(lines) * int(node.get("valign", 1)) / 2) * size * 1.2
        out.append(f'<text y="{y:g}" font-family="Caladea" font-size="{size:g}" text-anchor="{anchor}" xml:space="preserve">{line}</text>')


def draw(node, folder, place, options, out):
    for child in sorted(node, key=lambda one: float(one.get("z", 0))):
        name, drawing = child.get("name"), drawing_of(folder, child)
        if drawing:
            fit(child, drawing, place)
        hidden = child.get("alp") == "0" or child.get("visible") == "off" or child.get("look") == "sheet"
        if name in options.hide or (hidden and name not in options.show):
            continue
        (x, y), (width, height) = number_list(child.get("at", "0,0")), number_list(child.get("size", "0,0"))
        angle = -math.degrees(float(child.get("ang", 0)))  # the game turns counter-clockwise
        scale = child.get("scale", "1,1")
        opacity = f' opacity="{child.get("alp")}"' if float(child.get("alp", 1)) else ""
        opacity += ' style="mix-blend-mode:screen"' if child.get("blendmode") == "2" else ""
        out.append(f'<g transform="translate({x:g},{y:g}) rotate({angle:g}) scale({scale})"{opacity}>')
        if "crop" in child.attrib:
            left, top, wide, high = number_list(child.get("crop"))
            out.append(f'<svg x="{left:g}" y="{top:g}" width="{wide:g}" height="{high:g}" viewBox="{left:g} {top:g} {wide:g} {high:g}">')
        behind = [one for one in child if float(one.get("z", 0)) < 0]
        draw(behind, folder, place, options, out)
        if child.tag == "text":
            write(child, out)
        if child.tag == "grid" and width:
            out.append(f'<rect x="{-width / 2}" y="{-height / 2}" width="{width}" height="{height}" rx="12" fill="#1f2f38" stroke="#c9a35a" stroke-width="3"/>')
        elif child.get("look") == "shade" and width:
            out.append(f'<rect x="{-width / 2}" y="{-height / 2}" width="{width}" height="{height}"/>')
        elif drawing and width:
            right, down = number_list(child.get("drawoff", "0,0"))
            out.append(shown(name, drawing, right - width / 2, down - height / 2, width, height))
        elif options.areas and (width or child.get("area")):
            x, y, width, height = number_list(child.get("area", f"{-width / 2} {-height / 2} {width} {height}"))
            out.append(f'<rect x="{x}" y="{y}" width="{width}" height="{height}" fill="none" stroke="#ffdf9a" stroke-dasharray="8 6"/>'
                       f'<text x="{x + width / 2}" y="{y + height - 6}" text-anchor="middle" font-size="13" fill="#ffdf9a">{name}</text>')
        draw([one for one in child if one not in behind], folder, place, options, out)
        out.append("</svg></g>" if "crop" in child.attrib else "</g>")


parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
parser.add_argument("folder", type=Path)
parser.add_argument("place")
parser.add_argument("picture")
parser.add_argument("--show", default="", type=lambda names: names.split(","))
parser.add_argument("--hide", default="", type=lambda names: names.split(","))
parser.add_argument("--strings", type=Path, nargs="*", default=[assets / "strings.xml", *sorted((assets / "levels").rglob("texts.xml"))], help="the files with the texts")
parser.add_argument("--scene", type=Path, help="another scene file for the same folder")
parser.add_argument("--areas", action="store_true")
options = parser.parse_args()
folder = options.folder.resolve()
if not options.picture.endswith(".png"):
    parser.error(f"{options.picture} is no name of a picture, such as out.png")
scene_file = options.scene or folder / f"{folder.name}.xml"
for file in (folder, scene_file, *options.strings):
    if not file.exists():
        parser.error(f"there is no {file}")
numbers = count()
try:
    strings = {text.get("id"): unescape("".join([text.text or "", *(ElementTree.tostring(word, "unicode") for word in text)]))
               for file in options.strings for text in root_of(file)}
    lit = {job.picture.name.split(".")[0]: job for job in jobs(folder) if job.picture.suffixes[0] != ".png"}
    place = root_of(scene_file).find(f"*[@name='{options.place}']")
    if place is None:
        parser.error(f"there is no {options.place} in {scene_file}")
    for name in filter(None, options.show + options.hide):
        if place.find(f".//*[@name='{name}']") is None:
            parser.error(f"there is no {name} in {options.place}")
    wide, high = (1366, 768) if field_origin(options.place)[1] == 0 else (740, 500)
    left, top = field_origin(options.place)
    svg = [f'<svg xmlns="http://www.w3.org/2000/svg" width="{wide}" height="{high}" viewBox="{left} {top} {wide} {high}"><path d="M{left},{top} h{wide} v{high} h-{wide} Z"/>',
           *(shown(options.place, back, left, top, wide, high) for back in [folder / f"{options.place}.svg"] if back.exists())]
    draw(place, folder, options.place, options, svg)
    draw_picture("\n".join(svg + ["</svg>"]), Path(options.picture))
except (BrokenDrawing, OSError, ValueError) as fault:
    parser.error(str(fault))
