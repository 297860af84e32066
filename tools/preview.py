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

from drawing.assembly import shapes_of
from drawing.files import BrokenDrawing, assets, read
from drawing.jobs import jobs
from drawing.light import margin
from drawing.render import draw, image, png
from drawing.scene_files import drawing_of, field_origin, root_of
from drawing.svg import head_of, number_list, view_box, without


def fit(node, drawing, place):
    """Where the object stands: as the scene file says, else as its drawing does."""
    x, y, width, height = view_box(read(drawing))
    left, top = field_origin(place)
    if "at" not in node.attrib and (x or y):
        node.set("at", f"{x + width / 2 + left:g},{y + height / 2 + top:g}")
    if "size" not in node.attrib:
        node.set("size", f"{width:g},{height:g}")


def rect(x, y, width, height, look):
    return f'<rect x="{x}" y="{y}" width="{width}" height="{height}" {look}/>'


def words_of(text):
    return unescape("".join([text.text or "", *(ElementTree.tostring(word, "unicode") for word in text)]))


def colour_of(red, green, blue):
    return f"rgb({255 * float(red):g},{255 * float(green):g},{255 * float(blue):g})"


class Preview:
    def __init__(self, folder, place, options):
        self.folder, self.place, self.options, self.numbers, self.out = folder, place, options, count(), []
        self.strings = {text.get("id"): words_of(text) for file in options.strings for text in root_of(file)}
        self.lit = {job.picture.name.split(".")[0]: job for job in jobs(folder) if job.picture.suffixes[0] != ".webp"}

    def shown(self, name, drawing, x, y, width, height):
        """As the game shows it: strewn and lit where it is."""
        if name in self.lit:
            job = self.lit[name]
            edge = margin(width, height) if job.picture.name.endswith(".lit.webp") else 0
            return image(png(job.text()), x - edge, y - edge, width + 2 * edge, height + 2 * edge)
        head, shapes = shapes_of(drawing, f"d{next(self.numbers)}")
        place = f'x="{x:g}" y="{y:g}" width="{width:g}" height="{height:g}"'
        return f'{without("width|height", head)} {place}><g style="isolation:isolate">{shapes}</g></svg>'

    def write(self, node):  # roughly as the game breaks lines
        words = self.strings.get(node.get("text"), node.get("text", "")).replace("{0}", "1").replace("{1}", "13")
        size, room = float(node.get("fontsize", 24)), float(node.get("maxwidth", 0)) or 1e9
        plain = colour = colour_of(*node.get("font", "1,1,1").split(","))
        lines, length = [""], 0
        for part in re.findall(r"<[^>]*>|\s+|[^<\s]+", words):
            if part.startswith("<"):
                own = re.findall(r"""[rgb]=["']([\d.]+)""", part)
                colour = plain if part[1] == "/" else colour_of(*own) if own else "#c9a35a"
                continue
            if length and (length + len(part)) * size * .47 > room:
                lines.append("")
                length = 0
            length += len(part)
            lines[-1] += f'<tspan fill="{colour}">{escape(part)}</tspan>'
        anchor = ("start", "middle", "end")[int(node.get("align", 1))]
        look = f'font-family="Caladea" font-size="{size:g}" text-anchor="{anchor}" xml:space="preserve"'
        for number, line in enumerate(lines):
            y = (number + .8 - len(lines) * int(node.get("valign", 1)) / 2) * size * 1.2
            self.out.append(f'<text y="{y:g}" {look}>{line}</text>')

    def draw(self, nodes):
        for node in sorted(nodes, key=lambda one: float(one.get("z", 0))):
            name, drawing = node.get("name"), drawing_of(self.folder, node)
            if drawing:
                fit(node, drawing, self.place)
            hidden = node.get("alp") == "0" or node.get("visible") == "off" or node.get("look") == "sheet"
            if name not in self.options.hide and (not hidden or name in self.options.show):
                self.draw_object(node, name, drawing)

    def draw_object(self, node, name, drawing):
        x, y = number_list(node.get("at", "0,0"))
        angle = -math.degrees(float(node.get("ang", 0)))  # the game turns counter-clockwise
        look = f' opacity="{node.get("alp")}"' if float(node.get("alp", 1)) else ""
        look += ' style="mix-blend-mode:screen"' if node.get("blendmode") == "2" else ""
        scale = node.get("scale", "1,1")
        self.out.append(f'<g transform="translate({x:g},{y:g}) rotate({angle:g}) scale({scale})"{look}>')
        if "crop" in node.attrib:
            box = number_list(node.get("crop"))
            self.out.append(head_of(box, more=f' x="{box[0]:g}" y="{box[1]:g}"'))
        behind = [one for one in node if float(one.get("z", 0)) < 0]
        self.draw(behind)
        if node.tag == "text":
            self.write(node)
        self.out.append(self.itself(node, name, drawing))
        self.draw([one for one in node if one not in behind])
        self.out.append("</svg></g>" if "crop" in node.attrib else "</g>")

    def itself(self, node, name, drawing):
        width, height = number_list(node.get("size", "0,0"))
        x, y = -width / 2, -height / 2
        if node.tag == "grid" and width:
            return rect(x, y, width, height, 'rx="12" fill="#1f2f38" stroke="#c9a35a" stroke-width="3"')
        if node.get("look") == "shade" and width:
            return rect(x, y, width, height, "")
        if drawing and width:
            right, down = number_list(node.get("drawoff", "0,0"))
            return self.shown(name, drawing, right + x, down + y, width, height)
        if not self.options.areas or not (width or node.get("area")):
            return ""
        x, y, width, height = number_list(node.get("area", f"{x} {y} {width} {height}"))
        return (rect(x, y, width, height, 'fill="none" stroke="#ffdf9a" stroke-dasharray="8 6"')
                + f'<text x="{x + width / 2}" y="{y + height - 6}" text-anchor="middle" font-size="13" fill="#ffdf9a">'
                  f'{name}</text>')


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("folder", type=Path)
    parser.add_argument("place")
    parser.add_argument("picture")
    parser.add_argument("--show", default="", type=lambda names: names.split(","))
    parser.add_argument("--hide", default="", type=lambda names: names.split(","))
    texts = [assets / "strings.xml", *sorted((assets / "levels").rglob("texts.xml"))]
    parser.add_argument("--strings", type=Path, nargs="*", default=texts, help="the files with the texts")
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
    try:
        preview = Preview(folder, options.place, options)
        place = root_of(scene_file).find(f"*[@name='{options.place}']")
        if place is None:
            parser.error(f"there is no {options.place} in {scene_file}")
        for name in filter(None, options.show + options.hide):
            if place.find(f".//*[@name='{name}']") is None:
                parser.error(f"there is no {name} in {options.place}")
        left, top = field_origin(options.place)
        box = left, top, *((1366, 768) if top == 0 else (740, 500))
        back = folder / f"{options.place}.svg"
        shown = preview.shown(options.place, back, *box) if back.exists() else ""
        preview.draw(place)
        draw("\n".join([head_of(box), rect(*box, ""), shown, *preview.out, "</svg>"]), Path(options.picture))
    except (BrokenDrawing, OSError, ValueError) as fault:
        parser.error(str(fault))


if __name__ == "__main__":
    main()
