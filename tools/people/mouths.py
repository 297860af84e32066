#!/usr/bin/python3
"""Draws the mouths with which somebody speaks: `tools/people/mouths.py [POSE...]`, else all of assets/people.

`POSE_speaks.svg` begins with a comment that says all of it; the rest is written by this program. For a new pose write
that alone:

  <!-- Speaks: far 162,320 near 209,316 bow 3 lips 6,9 inks #a93c3c,#c9554e,#631e20 over locks -->

  far, near   the corners of the shut mouth, as the pose draws it
  bow         how far its middle lies below them: a smile; above them (-3): sorrow. It stays so while he speaks
  lips        how thick the upper and the lower one are; inks: their colours, and that of the line between them
  over        parts of the pose, by their ids, that lie before the lower half of the face: hair, a beard
  under       parts that lie on the face and below the mouth
  open        how far it opens, if not as its width asks
  jaw         how far the chin sinks, if not 4: 0 where something without an id lies before it
  gap         a tooth is missing
  side        seen from the side: the far corner is where the lips meet before the teeth

It has three mouths side by side: half open, open and round. Each brings the face around it, so that nothing of the shut
one looks out. Where they lie goes into `int_dialog_character.xml`, if the pose has a line there."""
import re
import sys
from math import atan2, degrees, hypot
from pathlib import Path
from xml.etree import ElementTree

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))
from drawing.files import assets, people
from drawing.svg import matrix_of, svg, without

window = assets / "interface/int_dialog_character.xml"
words = "far near bow lips inks over under open jaw gap side".split()
kinds = {"Half open": (.5, 0), "Open": (1, 0), "Round": (.72, .3)}  # how far it opens, and how far its corners come in
middle = .4  # of the way from the far corner: that half of a turned face is the shorter one
chin = 46  # below the mouth
inside, teeth, tongue, gleam = "#451313", "#fffaf0", "#d8685c", "#ffd0c0"
ends = 'stroke-linejoin="round" stroke-linecap="round"'
style = (".edge { stroke: #2b1a14; stroke-width: 2 } .line { fill: none; stroke-width: 2.5 } "
         ".fine { fill: none; stroke-width: 1.5 }")


def number(value):
    return f"{value:.1f}".removesuffix(".0")


def understood(comment):
    said = {"jaw": 4.0, "over": [], "under": []}
    for word in comment.split():
        if word in words:
            key = word
            said.setdefault(key, True)
        else:
            values = [float(part) if re.fullmatch(r"-?[\d.]+", part) else part for part in word.split(",")]
            said[key] = values[0] if key in ("bow", "open", "jaw") else values
    return said


class Mouth:
    """One of the three. Its points count along the mouth from the far corner, and down."""

    def __init__(self, said, opening, narrowed):
        self.said, self.far, near = said, said["far"], said["near"]
        self.wide = hypot(near[0] - self.far[0], near[1] - self.far[1])
        self.along = (near[0] - self.far[0]) / self.wide, (near[1] - self.far[1]) / self.wide
        self.is_round = narrowed > 0
        self.upper, self.lower = (thick * (1.15 if self.is_round else 1) for thick in said["lips"])
        self.drop = said.get("open", 7 + .22 * self.wide) * opening
        self.mid = self.wide * middle
        self.left, self.right = self.mid * narrowed, self.wide - (self.wide - self.mid) * narrowed * 1.1
        bow = said["bow"] * (1 - narrowed)
        self.corner = bow * .1 * self.is_round
        self.top = bow * .8 - self.drop * (.34 if self.is_round else .16)
        self.bottom = self.top + self.drop

    def at(self, x, y):
        sign = 1 if self.along[0] > 0 else -1
        down = -self.along[1] * sign, self.along[0] * sign
        return ",".join(number(self.far[i] + x * self.along[i] + y * down[i]) for i in (0, 1))

    def path(self, start, *points):
        """Through every third of these: the others tell how it bends."""
        curves = zip(*(iter(self.at(*point) for point in points),) * 3)
        return f"M{self.at(*start)}" + "".join("C" + " ".join(curve) for curve in curves)

    def arch(self, y, full, wider=0):
        """From the far corner to the near one, through the middle at that height. `full`: how steep it is there."""
        left, right, mid, corner = self.left - wider, self.right + wider, self.mid, self.corner
        away, up, flat = .45 - .4 * full, corner + (y - corner) * (.35 + .5 * full), .25 + .35 * full
        return [(left, corner), (left + (mid - left) * away, up), (mid - (mid - left) * flat, y), (mid, y),
                (mid + (right - mid) * flat, y), (right - (right - mid) * away, up), (right, corner)]

    def cupid(self):
        """The upper lip's edge, with its dip."""
        half, peak = (self.right - self.left) * .13, self.top - self.upper
        left, right, mid = self.left - 1.5, self.right + 1.5, self.mid
        up, dip = (self.corner + peak) / 2 - 1, peak + self.upper * .28
        return [(left, self.corner), (left + (mid - half - left) * .4, up), (mid - half * 1.8, peak),
                (mid - half, peak), (mid - half * .5, peak), (mid - half * .4, dip),
                (mid, dip), (mid + half * .4, dip), (mid + half * .5, peak),
                (mid + half, peak), (mid + half * 2.4, peak), (right - (right - mid) * .35, up), (right, self.corner)]

    def between(self, above, below):
        return self.path(*above, *below[-2::-1]) + "Z"

    def shapes(self):
        """The lips, what is open between them, and the teeth in it."""
        bite = max(3.5, min(self.drop * .42, 8)) * (.75 if self.is_round else 1)
        full = 1 if self.is_round else .62
        return (self.between(self.cupid(), self.arch(self.top + 2, .35, 1.5)),
                self.between(self.arch(self.top + 1, .3, 1.5), self.arch(self.bottom + self.lower, full, 1.5)),
                self.between(self.arch(self.top, .85 if self.is_round else .35), self.arch(self.bottom, full)),
                self.between(self.arch(self.top, .35, -2), self.arch(self.top + bite, .35, -2)))

    def drawn(self, key):
        upper, lower, opening, bite = self.shapes()
        upper_ink, lower_ink, line = self.said["inks"]
        x, y = self.at(self.mid + (self.right - self.mid) * .12, self.bottom).split(",")
        turned = number(degrees(atan2(self.along[1], self.along[0])) % 180)
        wide, high = number((self.right - self.left) * .28), number(self.drop * .36)
        low, step = self.bottom + self.lower * .62, self.wide * .08
        shine = self.path((self.mid - step, low), (self.mid, low + 1), (self.mid + step, low + .8),
                          (self.mid + 2 * step, low - .6))
        gap = self.at(self.mid - 2, self.top - 2), self.at(self.mid - 2, self.top + 9)
        return "\n    ".join(filter(None, [
            f'<path d="{lower}" fill="{lower_ink}"/><path d="{upper}" fill="{upper_ink}"/>',
            f'<clipPath id="{key}"><path d="{opening}"/></clipPath><path d="{opening}" fill="{inside}"/>',
            f'<g clip-path="url(#{key})">',
            self.drop > 9 and f'  <ellipse cx="{x}" cy="{y}" rx="{wide}" ry="{high}" '
                              f'transform="rotate({turned} {x} {y})" fill="{tongue}"/>',
            f'  <path d="{bite}" fill="{teeth}"/>',
            "gap" in self.said and f'  <path d="M{gap[0]} L{gap[1]}" stroke="{inside}" stroke-width="3.8"/>',
            "</g>",
            f'<path d="{opening}" fill="none" stroke="{line}" stroke-width="1.6"/>'
            f'<path d="{shine}" fill="none" stroke="{gleam}" stroke-width="2" stroke-opacity=".6"/>']))


class MouthFromTheSide(Mouth):
    """It has one corner. Before the teeth the lips bulge out of the face."""

    def __init__(self, said, opening, narrowed):
        super().__init__(said, opening, 0)
        self.right, self.mid, self.left = self.wide * (1 - narrowed * .6), 2, -4 - 8 * narrowed
        self.drop *= .85
        self.top, self.bottom = -self.drop * .3, self.drop * .7

    def shapes(self):
        front, right, top, bottom = self.left, self.right, self.top, self.bottom
        inner_top = [(right, 0), (right * .7, top * .3), (right * .4, top), (0, top)]
        inner_bottom = [(right, 0), (right * .8, bottom * .6), (right * .4, bottom), (0, bottom)]
        opening = self.path(*inner_top, (front, top), (front, bottom), (0, bottom), *inner_bottom[2::-1])
        above, below = top - self.upper, bottom + self.lower
        upper = self.path((right + 1.5, 0), (right * .8, top - 2), (right * .5, above), (2, above),
                          (front - 3, above + 1), (front - 3, top + 2), (0, top + 1.5),
                          (right * .4, top + 1.5), (right * .7, top * .3 + 1), (right, 0))
        lower = self.path((right + 1.5, 0), (right * .95, below * .7), (right * .6, below), (5, below),
                          (front - 3, below), (front - 4, bottom - 1), (0, bottom - 1.5),
                          (right * .4, bottom - 1.5), (right * .8, bottom * .6 - 1), (right, 0))
        bite = self.path((right - 3, 0), (right * .6, top), (right * .4, top), (-1, top),
                         (-2, top + 2), (-2, top + 4), (0, top + self.drop * .42),
                         (right * .4, top + self.drop * .4), (right * .6, top + self.drop * .3), (right - 3, 0))
        return tuple(f"{path}Z" for path in (upper, lower, opening, bite))


class Pose:
    def __init__(self, name):
        self.text = (people / f"{name}.svg").read_text()
        self.name, self.root = name, ElementTree.fromstring(self.text)
        self.box = [float(side) for side in self.root.get("viewBox").split()]
        # How the face lies in it: all that turns the groups around it.
        parents, turned = {child: parent for parent in self.root.iter() for child in parent}, []
        face = next(node for node in self.root.iter()
                    if node.get("id") == "bare_face" or node.get("href", "").endswith("#bare_face"))
        while face in parents:
            face = parents[face]
            turned.insert(0, face.get("transform", ""))
        self.turned = " ".join(filter(None, turned))
        self.outline = re.search(r'<clipPath id="face"><path d="([^"]+)"', self.text)[1]
        self.edges = [float(x) for x in re.findall(r"(-?[\d.]+),", self.outline)]
        self.deepest = max(float(y) for y in re.findall(r",(-?[\d.]+)", self.outline))

    def source_of(self, part):
        """The drawing that has it: this one, or the one it uses."""
        other = re.search(rf'href="([^"#]+)#{part}"', self.text)
        return f"{self.name}.svg" if f'id="{part}"' in self.text else other[1]

    def use(self, parts):
        return "".join(f'<use href="{self.source_of(part)}#{part}"/>' for part in parts)

    def definitions(self, parts):
        """What these parts name, as gradients, and what that names in turn."""
        known = {node.get("id"): without("xmlns", ElementTree.tostring(node, "unicode").strip())
                 for node in self.root.find(f"{{{svg}}}defs")}
        waiting, found = ["url(#rim)"], set()
        for part in parts:
            source = ElementTree.parse(people / self.source_of(part)).getroot()
            waiting.append(ElementTree.tostring(source.find(f".//*[@id='{part}']"), "unicode"))
        while waiting:
            names = {name for name in re.findall(r"url\(#(\w+)\)", waiting.pop())} & known.keys() - found
            found |= names
            waiting += [known[name] for name in names]
        return "".join(f"    {text}\n" for name, text in known.items() if name in found)


def mouths(name, comment):
    """The drawing, and where one mouth lies in the pose."""
    said, pose = understood(comment), Pose(name)
    under, over = ["bare_face", *said["under"]], said["over"]
    (far_x, far_y), (near_x, near_y) = said["far"], said["near"]
    line, half, jaw = (far_y + near_y) / 2, abs(near_x - far_x) / 2, said["jaw"]
    patch = f'<ellipse cx="{number((far_x + near_x) / 2)}" cy="{number(line + 5)}" rx="{number(half + 16)}" ry="25"/>'
    longest = f"translate(0,{number(-line * jaw / chin)}) scale(1,{1 + jaw / chin:.3f})"
    left, right, low = min(pose.edges) - 5, max(pose.edges) + 5, pose.deepest + jaw + 5
    if jaw:
        outline = f'<path d="{pose.outline}" transform="{longest}" stroke="#fff" stroke-width="5"/>'
        patch += f'<g clip-path="url(#jaw)">{outline}</g>'
    else:
        left, right, low = (far_x + near_x) / 2 - half - 18, (far_x + near_x) / 2 + half + 18, line + 32
    # The light on the edges reaches 15 units far, and would begin anew where the picture is cut off.
    corners = [matrix_of(pose.turned).transform_point(x, y) for x in (left, right) for y in (line - 22, low)]
    x, y = (int(min(corner[i] for corner in corners)) // 2 * 2 - 16 for i in (0, 1))
    wide, high = (int(max(corner[i] for corner in corners) - start) // 2 * 2 + 16 for i, start in enumerate((x, y)))
    drawn, size = [], f'width="{wide}" height="{high}" viewBox="{x} {y} {wide} {high}"'
    face = f'<g mask="url(#patch)"><g filter="url(#rim)"><g transform="{pose.turned}">'
    for i, (kind, (opening, narrowed)) in enumerate(kinds.items()):
        mouth = (MouthFromTheSide if "side" in said else Mouth)(said, opening, narrowed)
        longer = 1 + jaw * opening / chin
        sinks = f"translate(0,{number(line * (1 - longer))}) scale(1,{longer:.3f})"
        sunk = f'<g clip-path="url(#jaw)"><g transform="{sinks}">{pose.use(under)}</g></g>' if jaw else ""
        drawn.append(f"""  <!-- {kind} -->
  <svg x="{i * wide}" {size}>{face}
    {pose.use(under)}{sunk}
    {mouth.drawn(f"open{i}")}
    {pose.use(over)}
  </g></g></g></svg>
""")
    mask = ('<mask id="patch" maskUnits="userSpaceOnUse" x="-99" y="0" width="900" height="900">'
            f'<g transform="{pose.turned}" fill="#fff" filter="url(#soft)">{patch}</g></mask>')
    return f"""<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {3 * wide} {high}" {ends}>
  <!-- Speaks: {comment} -->
  <!-- tools/people/mouths.py writes all but that line -->
  <style>{style}</style>
  <defs>
{pose.definitions(under + over)}    <clipPath id="jaw"><path d="M-99,{number(line)} H900 V900 H-99 Z"/></clipPath>
    <filter id="soft"><feGaussianBlur stdDeviation="2.5"/></filter>{mask}
  </defs>
{''.join(drawn)}</svg>
""", (x - pose.box[0], y - pose.box[1], wide, high)


def place(scene, pose, box):
    """In the window everybody stands on 0,0, and of the three mouths one is seen, or none."""
    def told(person):
        size, off, name = person["size"].split(","), person["off"].split(","), person["name"]
        x, y = (box[i] + box[i + 2] / 2 - float(size[i]) / 2 + float(off[i]) for i in (0, 1))
        wide, high = box[2:]
        return (f'{person["head"]}<plain name="obj_{name}_mouth" at="{number(x)},{number(y)}" '
                f'crop="{-wide // 2},{-high // 2},{wide},{high}"><sprite name="spr_{name}_mouth" at="{2 * wide},0" '
                f'size="{3 * wide},{high}" res="assets/people/{pose}_speaks"/></plain></sprite>')

    head = (r'(?P<head><sprite name="spr_(?P<name>\w+)" size="(?P<size>[^"]+)" drawoff="(?P<off>[^"]+)" '
            rf'res="assets/people/{pose}"[^>]*>)')
    return re.sub(rf'{head}.*?res="assets/people/\w+"/>(?:</plain>)?</sprite>', told, scene)


def main():
    scene = window.read_text()
    for name in sys.argv[1:] or sorted(drawing.stem.removesuffix("_speaks") for drawing in people.glob("*_speaks.svg")):
        drawing = people / f"{name}_speaks.svg"
        text, box = mouths(name, re.search(r"<!-- Speaks: (.*?) -->", drawing.read_text())[1])
        drawing.write_text(text)
        scene = place(scene, name, box)
    window.write_text(scene)


if __name__ == "__main__":
    main()
