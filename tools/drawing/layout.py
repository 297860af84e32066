"""A hidden-object scene as its layout.txt tells it, strewn and lit.

The game shows the scene without what can be pressed as one picture, and each of these as a picture of its own. On a
page a thing is a scrap, cut out of paper and pasted in: it has a paper edge, and the light lies over the whole page.
A page whose drawing has a filter "scrap" says itself what becomes of its things."""
import math
import os
import re
from concurrent.futures import ThreadPoolExecutor
from functools import cached_property
from pathlib import Path

import cairo

from .assembly import shapes_of
from .files import BrokenDrawing, assets, game, read
from .light import Lit, between, fade, lay, margin
from .render import image, png, png_of, surface, zoom
from .svg import head_of, view_box

CAN_BE_PRESSED = "(spr|obj|anm)_"
COMES_LATER = r"anm_|\w+_used"
GOES_LATER = r"obj_\w+_(use|clk)|spr_\w+_obj_\d+_\d+$"  # what holds things captive, and loose pieces
NARROW = 0.84  # what hangs on a wall that runs away from us, of its width
PAPER = 1.6  # the edge round a scrap, in units of the scene
SCRAP = f"""<filter id="scrap" color-interpolation-filters="sRGB">
<feMorphology in="SourceAlpha" operator="dilate" radius="{PAPER}" result="wide"/>
<feFlood flood-color="#f3ead6"/><feComposite in2="wide" operator="in" result="edge"/>
<feOffset in="wide" dx="2" dy="3"/><feGaussianBlur stdDeviation="2" result="behind"/>
<feFlood flood-color="#1b0f09" flood-opacity=".6"/><feComposite in2="behind" operator="in" result="shadow"/>
<feMerge><feMergeNode in="shadow"/><feMergeNode in="edge"/><feMergeNode in="SourceGraphic"/></feMerge></filter>"""
CUT = f"""<filter id="cut"><feMorphology operator="dilate" radius="{PAPER}"/>
<feColorMatrix values="0 0 0 0 0  0 0 0 0 0  0 0 0 0 0  0 0 0 1 0"/></filter>"""
WHITE = '<filter id="white"><feColorMatrix values="0 0 0 0 1  0 0 0 0 1  0 0 0 0 1  0 0 0 1 0"/></filter>'
SCENE = 0, 0, 1366, 768
ANYWHERE = 'maskUnits="userSpaceOnUse" x="-2000" y="-2000" width="5000" height="5000"'
ALL_OF_IT = 'd="M-2000,-2000 h5000 v5000 h-5000 Z"'
INK, EDGE = "#2b1a14", 1.3  # the line round each part of a thing, in units of the scene


def with_edges(drawing, key):
    """The shapes of a thing. They get the ink of what shows them, but for those that are only light or shade on it."""
    def without_ink(tag):
        return tag[0] if "stroke=" in tag[0] else f'{tag[1]} stroke="none"{tag[2]}'

    faint = r"(<(?:g|path|circle|ellipse|rect)\b(?=[^>]* (?:fill-)?opacity=)[^>]*?)(/?>)"
    return re.sub(faint, without_ink, shapes_of(drawing, key)[1])


def drawn(box, *parts):
    return "\n".join([head_of(box, more=' stroke-linecap="round" stroke-linejoin="round"'), *parts, "</svg>"])


def side_by_side(make, things):
    with ThreadPoolExecutor(os.cpu_count()) as workers:
        return list(workers.map(make, things))


def touch(one, other):
    return all(one[side] < other[side] + other[side + 2] and other[side] < one[side] + one[side + 2] for side in (0, 1))


class Thing:
    """One line of a layout: x, y is where it stands, the middle of its lower edge."""

    def __init__(self, folder, words):
        self.name, *numbers = words
        self.x, self.y, self.scale, self.angle, order = map(float, numbers[:5])
        if not math.isfinite(self.x + self.y + self.scale + self.angle):
            raise ValueError
        self.order, self.how, self.slope = int(order), numbers[5:], None
        other = re.sub("_2$", "_1", self.name)  # of a pair that looks the same there is one drawing
        files = folder / f"{self.name}.svg", folder / f"{other}.svg", assets / f"things/{self.name}.svg"
        self.drawing = next(filter(Path.exists, files))

    @cached_property
    def own_size(self):
        return view_box(read(self.drawing))[2:]

    @property
    def width(self):
        return self.own_size[0] * abs(self.scale)

    @property
    def height(self):
        return self.own_size[1] * abs(self.scale)

    def can_be_pressed(self):
        return re.match(CAN_BE_PRESSED, self.name)

    def has_shadow(self):
        return not {"free", "printed"} & {*self.how}

    def middle(self):
        turn = math.radians(self.angle)
        return self.x + math.sin(turn) * self.height / 2, self.y - math.cos(turn) * self.height / 2

    def upright(self):
        """The middle and the size of the upright box round it."""
        turn = math.radians(self.angle)
        wide = abs(math.cos(turn)) * self.width + abs(math.sin(turn)) * self.height
        high = abs(math.sin(turn)) * self.width + abs(math.cos(turn)) * self.height
        return *self.middle(), wide, high

    def reach(self):
        """The upright box round what it and its light cover, in whole pixels of the scene's picture."""
        x, y, wide, high = self.upright()
        edge = margin(self.width, self.height) + 4
        left, top = (2 * math.floor((a - b / 2 - edge) / 2) for a, b in ((x, wide), (y, high)))
        return left, top, 2 * math.ceil(wide / 2 + edge + 1), 2 * math.ceil(high / 2 + edge + 1)

    def hang_on(self, walls):
        """On a wall that runs away from us a thing is narrower, and its upper and lower edges run with the wall."""
        for left, right, x, y in walls:
            if self.how and left < self.x < right:
                self.slope = (y - self.middle()[1]) / (x - self.x)

    def placed(self):
        wall = "" if self.slope is None else f" matrix({NARROW} {NARROW * self.slope:.3f} 0 1 0 0)"
        return (f'<use href="#{self.name}" stroke="{INK}" stroke-width="{EDGE / abs(self.scale):.2f}" '
                f'transform="translate({self.x} {self.y}){wall} rotate({self.angle}) '
                f'scale({self.scale} {abs(self.scale)}) translate({-self.own_size[0] / 2} {-self.own_size[1]})"/>')


class Layout:
    def __init__(self, folder):
        self.folder, self.scene = folder, folder.name
        self.settings, self.pages, page = {}, {}, None
        file, walls, counts = folder / "layout.txt", [], {"lamp": 2, "horizon": 1, "glow": 3}
        for number, line in enumerate(read(file).splitlines(), 1):
            words = line.split("#")[0].split()
            try:
                if words and words[0] in counts:
                    self.settings[words[0]] = [float(words[1 + i]) for i in range(counts[words[0]])]
                elif words and words[0] == "board":
                    left, right, y = map(float, words[1:])
                    self.settings.setdefault("boards", []).append((left, right, y))
                elif words and words[0] == "wall":
                    left, right, x, y = map(float, words[1:])
                    walls.append((left, right, x, y))
                elif words and words[0] == "page":
                    page = words[1]
                elif words:
                    self.pages.setdefault(page, []).append(Thing(folder, words))
            except (ValueError, IndexError, StopIteration):
                raise BrokenDrawing(f"{file.relative_to(game)}:{number}: {line.strip()} makes no sense")
        if None in self.pages and "lamp" not in self.settings:
            raise BrokenDrawing(f"{file.relative_to(game)}: where is its lamp?")
        for thing in self.pages.get(None, ()):
            thing.hang_on(walls)

    def shapes(self, name):
        return shapes_of(self.folder / f"{name}.svg", name)[1]

    @staticmethod
    def definitions(things):
        named = {thing.name: thing for thing in things}
        return "".join(f'<g id="{name}">{with_edges(thing.drawing, name)}</g>' for name, thing in named.items())

    def filtered(self, thing, name, filter):
        """A filter works on the whole of a picture: in a small one of its own a thing costs a tenth of the time."""
        box = thing.reach()
        picture = png(drawn(box, "<defs>", self.definitions([thing]), filter, "</defs>",
                            f'<g filter="url(#{name})">{thing.placed()}</g>'))
        return image(picture, *box)

    def alone(self, things, box, frame=None):
        """The pixels of a part of the scene with nothing but these things."""
        turned = f' transform="matrix({",".join(map(str, frame))})"' if frame else ""
        placed = (thing.placed() for thing in things)
        return surface(drawn(box, "<defs>", self.definitions(things), f"</defs><g{turned}>", *placed, "</g>"))

    @cached_property
    def still(self):
        """What nobody takes away."""
        return [thing for thing in self.pages[None] if not thing.can_be_pressed()]

    def depth(self, thing):
        """From 0, far, to 1, near: by what lies before and behind it, and by how low it stands."""
        behind = sum(other.order < thing.order for other in self.still) / len(self.still)
        if "horizon" not in self.settings:
            return behind
        return 0.6 * behind + 0.4 * between(0, (thing.y - self.settings["horizon"][0]) / 360, 1)

    def shelter(self, thing):
        """How much of the lamp's light others take from it."""
        x, y = thing.middle()
        way = [a - b for a, b in zip(self.settings["lamp"], (x, y))]
        far, size, taken = math.hypot(*way) + 1, math.sqrt(thing.width * thing.height), 0
        for other in self.still:
            if other is thing or other.order < thing.order or not other.has_shadow():
                continue
            aside, own = [a - b for a, b in zip(other.middle(), (x, y))], math.sqrt(other.width * other.height)
            along = (aside[0] * way[0] + aside[1] * way[1]) / far
            across = abs(aside[0] * way[1] - aside[1] * way[0]) / far
            if 0 < along < min(far, (size + own) * 0.8):
                taken += between(0, 1.2 - across / (own * 0.5 + 1), 1) * 0.7
        return min(taken, 1)

    def lit(self, thing, frame=None, box=None):
        pixels = self.alone([thing], box or thing.reach(), frame)
        return Lit(thing, self.settings, pixels, self.depth(thing), self.shelter(thing), frame, box and box[:2])

    def whole(self, page=None, hidden=COMES_LATER):
        things = [thing for thing in self.pages[page] if not re.match(hidden, thing.name)]
        things.sort(key=lambda one: one.order)
        if page:
            return self.whole_page(page, things, with_light="spr" not in hidden)

        def shine(thing):
            one = self.lit(thing).shine()
            return one.pixels, one.corner, one.on_ground, one.on_things

        size = [round(side * zoom) for side in SCENE[2:]]
        ground, strewn = (cairo.ImageSurface(cairo.Format.ARGB32, *size) for _ in range(2))
        below, context = (cairo.Context(pixels) for pixels in (ground, strewn))
        for one in (below, context):
            one.scale(zoom, zoom)
        for pixels, corner, on_ground, on_things in map(shine, things):
            on_ground.paint(below)
            on_things.paint(context, operator=cairo.Operator.ATOP)
            lay(context, pixels, *(round(side * zoom) for side in corner))
        lay(below, strewn)
        return drawn(SCENE, self.shapes(self.scene), image(png_of(ground), 0, 0, *(side / zoom for side in size)),
                     self.shapes(f"spr_{self.scene[3:]}_light"))

    def whole_page(self, page, things, with_light):
        sheet = f"spr_{self.scene[3:]}_page{page}"
        under, over = [sheet], []
        if with_light:
            films = [film.stem for film in self.folder.glob(f"vid_*{page}.svg")]
            under = [f"spr_{self.scene[3:]}_backho", *films, sheet]
            over = [f"anm_{self.scene[3:]}_over_static"]
        own = re.search(r'<filter id="scrap".*?</filter>', (self.folder / f"{sheet}.svg").read_text(), re.S)
        scrap = own[0] if own else SCRAP

        def shown(thing):
            return thing.placed() if thing.can_be_pressed() else self.filtered(thing, "scrap", scrap)

        return drawn(SCENE, "<defs>", self.definitions(filter(Thing.can_be_pressed, things)), "</defs>",
                     *map(self.shapes, under), *side_by_side(shown, things), *map(self.shapes, over))

    def grounds(self, page):
        """The drawings behind and over the things, if they are one picture with them: in these something can live."""
        names = [f"spr_{self.scene[3:]}_page{page}"] if page else [self.scene, f"spr_{self.scene[3:]}_light"]
        return [self.folder / f"{name}.svg" for name in names]

    def sought(self, page):
        """The names and boxes of what can be pressed."""
        def box(x, y, wide, high):
            return x - wide / 2, y - high / 2, x + wide / 2, y + high / 2

        return [(thing.name, *box(*thing.upright())) for thing in self.pages[page] if thing.can_be_pressed()]

    def single(self, thing):
        """What can be pressed, alone and upright, without what the things in front of it hide."""
        page = next(things for things in self.pages.values() if thing in things)
        near = [other for other in page if not other.can_be_pressed() and touch(other.reach(), thing.reach())]
        covers = sorted((other for other in near if other.order > thing.order), key=lambda one: one.order)
        if self.settings:
            return self.single_lit(thing, [other for other in near if other not in covers], covers)
        width, height = thing.width, thing.height
        edge = margin(width, height)
        upright = f"translate({width / 2} {height}) rotate({-thing.angle}) translate({-thing.x} {-thing.y})"
        placed = "".join(cover.placed() for cover in covers)
        return drawn((-edge, -edge, width + 2 * edge, height + 2 * edge),
                     "<defs>", self.definitions([thing, *covers]), CUT,
                     f'<mask id="seen" {ANYWHERE}><path {ALL_OF_IT} fill="#fff"/>',
                     f'<g filter="url(#cut)" transform="{upright}">{placed}</g></mask></defs>',
                     f'<g mask="url(#seen)"><g transform="{upright}">{thing.placed()}</g></g>')

    def single_lit(self, thing, behind, covers):
        """With its shadow on all that lies behind it, and in the shadow of what lies before it."""
        edge = margin(thing.width, thing.height)
        pixels = [max(1, round((side + 2 * edge) * zoom)) for side in (thing.width, thing.height)]
        width, height = (side / zoom for side in pixels)
        box = (thing.width - width) / 2, (thing.height - height) / 2, width, height
        frame = cairo.Matrix()
        frame.translate(thing.width / 2, thing.height)
        frame.rotate(math.radians(-thing.angle))
        frame.translate(-thing.x, -thing.y)

        one = self.lit(thing, frame, box).shine()
        for cover in covers:
            self.lit(cover, frame, box).on_things.paint(one.on(one.pixels), operator=cairo.Operator.ATOP)
        shadow, on_things = (cairo.ImageSurface(cairo.Format.ARGB32, *pixels) for _ in range(2))
        one.on_ground.paint(one.on(shadow))
        if behind:
            there = self.alone(behind, box, frame)
            one.on_things.paint(one.on(on_things))
            lay(one.on(on_things), there, operator=cairo.Operator.DEST_IN)
            lay(one.on(shadow), there, operator=cairo.Operator.DEST_OUT)
            lay(one.on(shadow), on_things, operator=cairo.Operator.ADD)
        fade(shadow, 0.6 * edge * zoom)
        if covers:
            before = self.alone(covers, box, frame)
            for picture in (shadow, one.pixels):
                lay(one.on(picture), before, operator=cairo.Operator.DEST_OUT)
        lay(one.on(shadow), one.pixels)
        itself, upright = '<use href="#itself"/>', f"matrix({','.join(map(str, frame))})"
        # What shines on the whole scene shines on it, too. It becomes half transparent only afterwards: else one would
        # see the light itself there.
        return drawn(box, f'<defs>{WHITE}<g id="itself">{image(png_of(shadow), *box)}</g>',
                     f'<mask id="own" {ANYWHERE}><g filter="url(#white)">{itself}</g></mask></defs>',
                     f'<g mask="url(#own)"><path {ALL_OF_IT} fill="#080b12"/>{itself * 4}',
                     f'<g transform="{upright}">{self.shapes(f"spr_{self.scene[3:]}_light")}</g></g>')

    def write_places(self):
        file = self.folder / f"{self.scene}.xml"
        text = file.read_text()
        for page, things in self.pages.items():
            for thing in things:
                size = f'size="{thing.width:.0f},{thing.height:.0f}"'
                if f'name="{thing.name}"' not in text or thing.name.endswith("_used"):
                    continue  # used pieces lie in the thing they complete
                for inside in (thing.name, f"{thing.name}_add"):  # at 0,0 it lies in another, and is as large
                    text = re.sub(rf'(name="{inside}" at="0,0") size="[^"]*"', rf"\1 {size}", text)
                if f'name="{thing.name}" at="0,0"' in text:
                    continue
                x, y = thing.middle()
                if page:  # the page's middle is where its children begin to count
                    x, y = x - 512, y - 384
                turn = f' ang="{math.radians(-thing.angle):.2f}"' if thing.angle else ""
                before = rf'(name="{thing.name}")( at="[^"]*")?( size="[^"]*")?( ang="[^"]*")?'
                text = re.sub(before, rf'\1 at="{x - 171:.0f},{y:.0f}" {size}{turn}', text)
        file.write_text(text)
