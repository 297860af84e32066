"""What lives in a drawing: groups that say how they move. Beside the whole picture the game gets a file with what is
left without them, a picture of each, and a text that says where they lie and what they do."""
import cmath
import io
import re
from functools import cached_property
from math import ceil, floor
from xml.etree import ElementTree
from zlib import crc32

from PIL import Image, ImageChops, ImageFilter, ImageStat

from render import BrokenDrawing, size_of, surface, text_of, with_others, zoom

svg = "http://www.w3.org/2000/svg"
ElementTree.register_namespace("", svg)
ElementTree.register_namespace("xlink", "http://www.w3.org/1999/xlink")

# How many numbers each has: first lengths, angles or parts, then seconds. What blinks comes first: the rest begins anew
# with it.
words = {"blink": 2, "frames": 1, "flicker": 2, "sway": 2, "swell": 2, "wander": 3, "drift": 3, "around": 2}
moving = {"sway", "swell", "wander", "drift"}  # the others stay in their place
elsewhere = {"defs", "symbol", "marker", "pattern", "mask", "clipPath"}  # drawn only where something uses it
rough = 0.25  # pixels for a unit, to find where something lies


def lives(drawing):
    return re.search(r"\sdata-\w", text_of(drawing)) is not None


def parts_of(picture):
    return picture.with_suffix(".living")


def read(node):
    """What a group says of its movements."""
    said = {name[5:]: value for name, value in node.items() if name.startswith("data-")}
    for name, value in said.items():
        if name not in words:
            raise BrokenDrawing(f"nothing lives by data-{name}")
        try:
            said[name] = numbers = [float(number) for number in value.split(",")]
        except ValueError:
            numbers = []
        makes_sense = len(numbers) == words[name] and all(abs(number) < 1e5 for number in numbers)
        if not makes_sense or name != "around" and (numbers[-1] <= 0 or name == "blink" and numbers[0] <= numbers[1]):
            raise BrokenDrawing(f'data-{name}="{value}" makes no sense')
    return said


class Box(tuple):
    """Left, top, right and bottom in pixels."""

    def __new__(cls, *sides):
        return super().__new__(cls, sides)

    def size(self):
        return self[2] - self[0], self[3] - self[1]

    def corners(self):
        return [complex(x, y) for x in self[::2] for y in self[1::2]]

    def grown(self, x, y):
        return Box(self[0] - x, self[1] - y, self[2] + x, self[3] + y)

    def moved(self, x, y):
        return Box(self[0] + x, self[1] + y, self[2] + x, self[3] + y)

    def within(self, other):
        return Box(*map(max, self[:2], other[:2]), *map(min, self[2:], other[2:]))


class Part:
    """A group that lives, or one of its frames."""

    def __init__(self, node, said, carrier, frame, frames):
        self.node, self.said, self.carrier, self.frame, self.frames = node, said, carrier, frame, frames
        self.carriers = [*carrier.carriers, carrier] if carrier else []
        self.moves = any(moving & {*part.said} for part in [*self.carriers, self])
        self.picture = self.cover = None  # the second one shows what lies before it
        self.box = self.cover_box = Box(0, 0, 0, 0)


class Living:
    def __init__(self, drawing):
        text = with_others(drawing)
        self.root, self.name, self.parts = ElementTree.fromstring(text), drawing.stem, []
        width, height = size_of(text)
        x, y, wide, _ = map(float, re.split("[ ,]+", self.root.get("viewBox", f"0 0 {width} {height}").strip()))
        self.corner, self.scale = (x, y), width * zoom / wide
        self.whole = Box(0, 0, round(width * zoom), round(height * zoom))
        for side in ("width", "height"):
            self.root.attrib.pop(side, None)
        self.find_parts(self.root, None)

    @cached_property
    def still(self):
        return self.pixels(self.whole)

    def find_parts(self, node, carrier):
        for child in node:
            said, kind = read(child), child.tag.split("}")[-1]
            if kind in elsewhere and any(map(read, child.iter())):
                raise BrokenDrawing(f"what lives can't stand in <{kind}>")
            frames = list(child) if "frames" in said else [child]
            for number, frame in enumerate(frames):
                if said:
                    self.parts.append(Part(frame, said, carrier, number, len(frames)))
                    frame.set("visibility", "hidden")
                self.find_parts(frame, self.parts[-1] if said else carrier)

    def pixels(self, box, shown=(), alone=False, scale=None):
        """A piece of the drawing with only these of its parts. Each colour is as strong as it is seen."""
        scale = scale or self.scale
        changed = [(part.node, "visibility", "visible") for part in shown] + [(self.root, "visibility", "hidden")] * alone
        if alone:  # other pictures take long, even where they are hidden
            others = set(self.root.iter(f"{{{svg}}}image")).difference(*(part.node.iter() for part in shown))
            changed += [(image, "display", "none") for image in others]
        before = [node.get(name) for node, name, _ in changed]
        for node, name, value in changed:
            node.set(name, value)
        corner = [ours + side / scale for ours, side in zip(self.corner, box)]
        self.root.set("viewBox", " ".join(f"{number:.6f}" for number in [*corner, *(side / scale for side in box.size())]))
        drawn = surface(ElementTree.tostring(self.root, "unicode"), scale)
        for (node, name, _), value in zip(changed, before):
            node.set(name, value) if value else node.attrib.pop(name)
        size = drawn.get_width(), drawn.get_height()
        return Image.frombuffer("RGBa", size, bytes(drawn.get_data()), "raw", "BGRa", drawn.get_stride(), 1)

    def find(self, part):
        """Where it lies. It may come from beside the picture."""
        ways = [one.said[name][:2] for one in [*part.carriers, part] for name in ("wander", "drift") if name in one.said]
        beside = [1 + ceil(sum(abs(way) for way in side) * rough) for side in (zip(*ways) if ways else ((), ()))]
        area = Box(*(ceil(side * rough / self.scale) for side in self.whole)).grown(*beside)
        found = self.pixels(area, [part], alone=True, scale=rough).getchannel("a").getbbox()
        return found and Box(*(round(side * self.scale / rough) for side in Box(*found).moved(*area[:2]).grown(1, 1)))

    def around(self, part):
        """The point about which it turns and grows."""
        if "around" in part.said:
            return complex(*(a - b for a, b in zip(part.said["around"], self.corner))) * self.scale
        first = next(one for one in self.parts if one.said is part.said)
        return sum(first.box.corners()) / 4

    def reach(self, part):
        """Where it comes to, at most."""
        corners = part.box.corners()
        for one in [part, *reversed(part.carriers)]:
            middle = self.around(one)
            for name in moving & {*one.said}:
                by = one.said[name]
                if name == "sway":
                    ways = [cmath.rect(1, by[0] * way / 4) for way in range(-4, 5)]
                else:
                    ways = [1, 1 + by[0] if name == "swell" else 1]
                shift = complex(*by[:2]) * self.scale if name in ("wander", "drift") else 0
                corners = [middle + (corner - middle) * way + far for corner in corners for way in ways for far in {0, shift}]
        across, down = [corner.real for corner in corners], [corner.imag for corner in corners]
        return Box(floor(min(across)), floor(min(down)), ceil(max(across)), ceil(max(down))).grown(2, 2)

    def take_out(self, part):
        """Finds its picture: what lies over the rest of the drawing, with all the light that falls on it there."""
        part.box = self.find(part) or part.box
        if not any(part.box):
            return  # a pause between frames, or a group that only carries others
        alone = self.pixels(part.box, [part], alone=True)
        is_in_still = not part.carriers and part.box.within(self.whole) == part.box
        before = self.still.crop(part.box) if is_in_still else self.pixels(part.box, part.carriers)
        after = self.pixels(part.box, [*part.carriers, part])
        strength = alone.getchannel("a")
        part.picture = ImageChops.subtract(after, ImageChops.multiply(before, every(ImageChops.invert(strength))))
        if part.moves:
            self.uncover(part, alone)
        else:
            part.picture = where(strongest(ImageChops.difference(before, after)), part.picture)
        seen = part.picture.getbbox() or (0, 0, 1, 1)
        part.picture, part.box = part.picture.crop(seen), Box(*seen).moved(*part.box[:2])

    def uncover(self, part, alone):
        """What lies before it stays there when it moves. So its picture becomes whole, and another one tells what covers it."""
        area = self.reach(part).within(self.whole)
        if min(area.size()) <= 0:
            return
        white, black = (self.behind(part, area, colour) for colour in ("#fff", "#000"))
        light = ImageChops.subtract(white, black)  # so much of it comes through
        brightest = light.filter(ImageFilter.MaxFilter(5))  # also where half a pixel is covered
        seen = full(ImageChops.subtract(strongest(light), strongest(brightest).point(lambda value: value // 2)))
        if not seen.getbbox():
            return
        usual, veil = (Image.new("RGBa", alone.size, tuple(map(round, ImageStat.Stat(one, seen).mean))) for one in (light, black))

        def here(image):
            piece = Image.new(image.mode, alone.size)
            piece.paste(image, (area[0] - part.box[0], area[1] - part.box[1]))
            return piece

        light = Image.composite(here(brightest), usual, full(strongest(here(brightest))))
        strength = alone.getchannel("a")
        lit = ImageChops.add(ImageChops.multiply(alone, light), ImageChops.multiply(every(strength), veil))
        lit = Image.merge("RGBa", [*lit.split()[:3], strength])
        part.picture = Image.composite(part.picture, lit, here(seen.filter(ImageFilter.MinFilter(5))))
        cover = ImageChops.invert(seen)
        if kept := cover.getbbox():
            part.cover, part.cover_box = every(cover.crop(kept)), Box(*kept).moved(*area[:2])

    def behind(self, part, box, colour):
        """The piece as if all was of one colour where the part lies."""
        parent = next(parent for parent in self.root.iter() if part.node in parent)
        place = list(parent).index(part.node)
        parent[place] = ElementTree.Element("path", d="M-9999,-9999 H9999 V9999 H-9999 Z", visibility="visible", style=f"fill:{colour};stroke:none")
        try:
            return self.pixels(box, part.carriers)
        finally:
            parent[place] = part.node

    def line(self, part, sizes):
        """Where it lies, what moves it, its point, how far it is ahead of others, and how it moves: all in pixels."""
        first = next(number for number, one in enumerate(self.parts) if one.said is part.said)
        middle, ahead = self.around(part), crc32(f"{self.name} {first}".encode()) % 1000 / 1000
        line = [*part.box[:2], *part.box.size(), sizes[0], *part.cover_box[:2], *part.cover_box.size(), sizes[1],
                self.parts.index(part.carrier) if part.carrier else -1, middle.real, middle.imag, ahead]
        for name in [name for name in words if name in part.said and name != "around"]:
            numbers = [part.frame, part.frames] * (name == "frames") + part.said[name]
            if name in ("wander", "drift"):
                numbers[:2] = [way * self.scale for way in numbers[:2]]
            line += [name, *(numbers + [0])[:3]]
        return " ".join(word if isinstance(word, str) else f"{word:g}" for word in line)


def strongest(image):
    bands = image.split()
    return ImageChops.lighter(ImageChops.lighter(*bands[:2]), ImageChops.lighter(*bands[2:]))


def full(strength):
    return strength.point(lambda value: 255 * (value > 0))


def where(strength, image):
    return Image.composite(image, Image.new(image.mode, image.size), full(strength))


def every(strength):
    return Image.merge("RGBa", [strength] * 4)


def packed(image, is_exact):
    out = io.BytesIO()
    if image:
        image.convert("RGBA").save(out, "webp", lossless=is_exact, quality=90)
    return out.getvalue()


def take_apart(drawing):
    """The text, which begins with the size of the first picture, an empty line, and all pictures."""
    living = Living(drawing)
    pictures = [packed(living.still, False)]
    lines = [str(len(pictures[0]))]
    for part in living.parts:
        living.take_out(part)
        is_small = part.picture and part.picture.width * part.picture.height < 50_000  # there one sees each pixel
        pictures += [packed(part.picture, is_small), packed(part.cover, True)]
        lines.append(living.line(part, [len(picture) for picture in pictures[-2:]]))
    return "\n".join(lines).encode() + b"\n\n" + b"".join(pictures)
