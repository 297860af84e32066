"""Takes a drawing to pieces, each an element that the SVG library draws at one go."""
import cmath
import re
from contextlib import suppress
from functools import cached_property
from math import ceil
from xml.etree import ElementTree

import cairo
from PIL import Image

from . import embedded, filters
from .boxes import Box, around, outermost
from .files import BrokenDrawing
from .movements import moving, read
from .render import Parsed, image_of, size_of, surface, zoom
from .svg import matrix_of, number_list, svg

elsewhere = {"defs", "symbol", "marker", "pattern", "mask", "clipPath"}  # drawn only where something uses it
even_blends = {"normal", "multiply", "screen"}  # what comes through them is the same part of each colour
rough = 0.25  # pixels for a unit, to find where something lies


def picture_of(text):
    """A filter takes as long as what it is drawn on is large: so in a large picture each thing that has one gets a
    place of its own."""
    wide, high = size_of(text)
    one = InPieces(text) if "filter=" in text and wide * high > 300_000 else None
    return one.picture() if one and one.pieces[1:] else surface(text)


class Part:
    """A group that lives, or one of its frames."""

    def __init__(self, node, said, carrier, frame, frames, is_seen):
        self.node, self.said, self.carrier, self.frame, self.frames = node, said, carrier, frame, frames
        self.is_seen = is_seen  # where nothing moves
        self.carriers = carrier.chain if carrier else []
        self.chain = [*self.carriers, self]
        self.moves = any(moving & {*part.said} for part in self.chain)
        self.picture, self.box, self.step = None, Box(0, 0, 0, 0), [1, 1]  # and how large its pixels are
        self.veil = None  # what lies before it where it moves
        self.pieces, self.is_inside = [], False  # in which it lies: of its own, or one that holds others, too
        self.slots = []  # lie at its place, a white and a black one; inside a piece it is one that can have a colour
        self.below = None  # what is drawn before it and its carriers, and where
        self.over = []  # what lies before it
        self.is_even = False  # whether that takes the same part of each colour everywhere


class Piece:
    """An element that is drawn at one go. A drawing is a row of them: so only those are drawn with a part that change
    how it looks."""

    def __init__(self, name, node, patterns, known, owner=None):
        self.name, self.owner = name, owner
        drawn = list(with_used(node, known))
        has_others = None in drawn
        drawn = [one for one in drawn if one is not None]
        styles = " ".join(one.get("style", "") for one in drawn)
        self.is_filtered = has_others or "filter" in styles or any(one.get("filter") for one in drawn)
        blends = {*re.findall(r"blend-mode: *([\w-]+)", styles)}
        self.is_blended = has_others or bool(blends)
        self.is_odd = has_others or not blends <= even_blends
        looks = {value for one in drawn for value in one.attrib.values()}
        has_pattern = any(one.tag.endswith("}pattern") and f"url(#{name})" in looks for name, one in known.items())
        has_image = any(one.tag.endswith("}image") for one in drawn)
        self.is_slow = not self.is_filtered and (has_pattern or has_image)
        self.least = max((size for name, size in patterns.items() if has_others or f"url(#{name})" in looks), default=0)
        self.is_costly = self.is_filtered or not all(map(is_plain, node.iter()))  # by the size of what it is drawn on
        self.sketch = self.box = None  # how strong it is at each place, and the box around that
        self.holds_parts = False
        self.drawn = None
        self.flat = None  # it is but one picture, which is known

    def is_steady(self):
        """Whether it looks the same over everything, so that filters, patterns and pictures are drawn only once."""
        most = 500_000 * self.is_filtered + 3_000_000 * self.is_slow
        return not (self.is_blended or self.holds_parts) and 0 < self.box.pixels() < most

    def wrap(self, node):
        group = ElementTree.Element("g", id=self.name)
        group.append(node)
        return group


class InPieces:
    """A text whose elements can be drawn alone, together with the groups in them that live."""

    def __init__(self, text):
        root, self.parts, self.pieces = ElementTree.fromstring(text), [], []
        width, height = size_of(text)
        x, y, wide, high = number_list(root.get("viewBox", f"0 0 {width} {height}"))
        self.whole = Box(0, 0, round(width * zoom), round(height * zoom))
        self.scale = min(self.whole[2] / wide, self.whole[3] / high)
        left, top = ((side / self.scale - own) / 2 for side, own in zip(self.whole[2:], (wide, high)))
        self.corner = x - left, y - top  # it lies in the middle
        self.light_from = ceil(reach_of_filters(text) * self.scale)
        patterns = [one for one in root.iter(f"{{{svg}}}pattern") if not all(map(is_plain, one.iter()))]
        self.patterns = {one.get("id"): largest_side(one) for one in patterns}
        self.known = {one.get("id"): one for one in root.iter() if one.get("id")}
        first = next((one for one in root if one.tag.split("}")[-1] not in {*elsewhere, "style"}), None)
        if first is not None and "isolation" in first.get("style", ""):
            # From nothing; so it can be drawn child by child
            first.set("style", re.sub("isolation: *isolate;?", "", first.get("style")))
        self.flats, self.spaces = {}, {}
        self.clips = []  # these cut off what lives in a group; and in which part that lies
        self.find_flats(root, cairo.Matrix())
        self.find_parts(root, None, True)
        # The library draws each element by its name, and a style moves the drawing: so it is read only once.
        root.attrib.update(x=f"{left}", y=f"{top}", width=f"{wide}", height=f"{high}", overflow="visible")
        place = ElementTree.Element("g", id="living-place")
        place.append(root)
        self.take_to_pieces(place, None, None)
        self.placed = None
        text = f'<svg xmlns="{svg}">{ElementTree.tostring(place, "unicode")}</svg>'
        self.parsed, unlit = Parsed(text), text
        for light in root.iter(f"{{{svg}}}filter"):
            if keeps_outline(light):
                unlit = unlit.replace(f' filter="url(#{light.get("id")})"', "")
        self.unlit = Parsed(unlit) if unlit != text else self.parsed  # tells sooner where something lies

    def find_flats(self, node, space):
        for child in node:
            here = self.spaces[child] = matrix_of(child.get("transform")) * space
            if flat := embedded.flat(child, here):
                self.flats[child] = flat
            elif not child.tag.endswith("}svg"):
                self.find_flats(child, here)

    def flat_of(self, node):
        """The only picture in it, as one sees it there."""
        chain = [node]
        while len(chain[-1]) == 1:
            chain.append(chain[-1][0])
        lamps = [one for one in chain if one.get("filter")]
        is_used = any({"class", "id", "clip-path"} & {*one.keys()} for one in chain)
        if is_used or lamps[1:] or not all(is_plain(one, {"filter"}) for one in chain):
            return None
        flat = self.flats.get(chain[-1])
        if flat and lamps:
            flat = self.in_light_of(lamps[0], flat)
        if flat:
            del chain[-1].attrib["href"]  # the library needn't know it
        return flat

    def in_light_of(self, lamp, flat):
        """None if only the library can tell how the filter of an element changes a picture."""
        light, space = self.known.get(lamp.get("filter")[5:-1]), self.spaces[lamp]
        is_upright = not (space.xy or space.yx) and space.xx > 0 and abs(space.xx - space.yy) <= 1e-6
        if light is None or not is_upright or not keeps_outline(light):
            return None
        view = flat.place * self.view(self.scale, self.whole)
        box = around([complex(*view.transform_point(*corner)) for corner in flat.corners()])
        if min(box.size()) <= 0:
            return None
        pixels, place = cairo.ImageSurface(cairo.Format.ARGB32, *box.size()), self.view(self.scale, box)
        flat.lay(pixels, place)
        place.invert()
        with suppress(filters.Unknown):
            picture = filters.filtered(image_of(pixels).convert("RGBA"), light, self.scale * space.xx)
            return embedded.Flat(picture, place, False)

    def find_parts(self, node, carrier, is_seen):
        def seen(node, before):
            return {"visible": True, "hidden": False}.get(node.get("visibility"), before)

        for child in node:
            said, kind = read(child), child.tag.split("}")[-1]
            if kind in elsewhere and any(map(read, child.iter())):
                raise BrokenDrawing(f"what lives can't stand in <{kind}>")
            frames = list(child) if "frames" in said else [child]
            for number, frame in enumerate(frames):
                is_frame_seen = seen(frame, seen(child, is_seen))
                if said:
                    self.parts.append(Part(frame, said, carrier, number, len(frames), is_frame_seen))
                    frame.set("visibility", "visible")
                self.find_parts(frame, self.parts[-1] if said else carrier, is_frame_seen)

    def take_to_pieces(self, node, owner, holder, cuts=()):
        """Where parts live in a group it is drawn child by child, unless it fades or blends as one."""
        children = []
        for child in node:
            children.append(child)
            if child.tag.split("}")[-1] in elsewhere:
                continue
            part = next((part for part in self.parts if part.node is child), None)
            others = {one.node for one in self.parts if one is not part}
            holds, first, piece = any(one in others for one in child.iter()), len(self.pieces), holder
            is_open = not holder and is_plain(child) and not child.get("class") and (holds or has_lights(child))
            if not holder and not is_open:
                piece = Piece(f"living-{first}", child, self.patterns, self.known, part or owner)
                self.pieces.append(piece)
                if self.flats and not (holds or cuts):
                    piece.flat = self.flat_of(child)
                children[-1] = piece.wrap(child)
            if holds or is_open:
                self.take_to_pieces(child, part or owner, piece, cuts + self.cuts_by(child, part or owner))
            if part:
                part.cuts = cuts
                number = self.parts.index(part)
                part.is_inside, part.pieces = bool(holder), [holder] if holder else self.pieces[first:]
                if holder:
                    holder.holds_parts = True
                    child.set("class", f"{child.get('class', '')} living-part living-part-{number}")
                for colour in [""] if holder else ["#fff", "#000"]:
                    slot = {"id": f"living-slot-{number}{colour[1:]}", "d": "M-9999,-9999 H9999 V9999 H-9999 Z"}
                    slot |= {"style": filled(colour)} if colour else {"class": "living-slot"}
                    children.append(ElementTree.Element("path", slot))
                    part.slots.append(Piece(slot["id"], children[-1], {}, {}))
        node[:] = children

    def cuts_by(self, node, owner):
        """What cuts off all that is in it can be taken away by its number."""
        clip = node.get("clip-path") or re.search("clip-path: *([^;]+)|$", node.get("style", ""))[1]
        if not clip:
            return ()
        self.clips.append((clip, owner))
        node.set("class", f"{node.get('class', '')} living-clip-{len(self.clips) - 1}")
        return (len(self.clips) - 1,)

    def looks(self, shown, style):
        """Inside its pieces one sees only these parts."""
        numbers = [self.parts.index(part) for part in shown if part.is_inside]
        return "".join([".living-part,.living-slot{visibility:hidden}",
                        *(f".living-clip-{i}{{clip-path:{clip}!important}}" for i, (clip, _) in enumerate(self.clips)),
                        *(f".living-part-{i}{{visibility:visible}}" for i in numbers), style])

    def place(self, box, looks, spare):
        """Moves the drawing so that it begins with this box, or before it by not more than some spare pixels: moving it
        takes as long as drawing these. Returns the box that is to be drawn."""
        if self.placed and self.placed[1] == looks:
            wider = Box(*self.placed[0][:2], *box[2:])
            if wider[0] <= box[0] and wider[1] <= box[1] and wider.pixels() - box.pixels() <= spare:
                return wider
        self.placed = box, looks
        self.parsed.restyle(moved_to(box, self.scale) + looks)
        return box

    def sketch(self, pieces, shown, style=""):
        """How strong they are at each place, small."""
        pixels = cairo.ImageSurface(cairo.Format.ARGB32, *self.area.size())
        for piece in pieces:
            if piece.flat:
                piece.flat.lay(pixels, self.view(rough, self.area))
                continue
            self.unlit.restyle(moved_to(self.area, rough) + self.looks(shown, style))
            self.unlit.draw(pixels, piece.name, Box(0, 0, *self.area.size()).at_least(piece.least * rough))
        return Image.frombytes("L", self.area.size(), bytes(pixels.get_data())[3::4])

    def view(self, scale, box):
        """From units to the pixels of a box."""
        return cairo.Matrix(scale, 0, 0, scale, -self.corner[0] * scale - box[0], -self.corner[1] * scale - box[1])

    def draw(self, pixels, box, pieces, shown, style="", filled=None):
        """One of the pieces can be filled by a colour, also beside its box."""
        is_uncut = "clip-path" in style  # then it is larger than it is known
        for piece in pieces:
            if piece.flat:
                piece.flat.lay(pixels, self.view(self.scale, box))
                continue
            if (piece.is_filtered or piece.is_slow) and piece.is_steady() and not is_uncut:
                self.lay_down(piece, pixels, box)
                continue
            area = box
            if piece.is_costly and piece is not filled and not is_uncut:
                area = piece.box.within(box)
            if min(area.size()) <= 0:
                continue
            if piece.is_filtered:  # light and shadow come from beside it, too
                area = area.grown(self.light_from, self.light_from)
            self.draw_piece(piece, pixels, box, area, self.looks(shown, style), 100_000 if piece.is_costly else 1e9)

    def draw_piece(self, piece, pixels, box, area, looks, spare=100_000):
        """An area of it on the pixels of a box."""
        area = self.place(area, looks, spare).moved(-box[0], -box[1])
        self.parsed.draw(pixels, piece.name, area.at_least(piece.least * self.scale))

    def lay_down(self, piece, pixels, box):
        if not piece.drawn:
            piece.drawn = cairo.ImageSurface(cairo.Format.ARGB32, *piece.box.size())
            area = piece.box.grown(self.light_from, self.light_from)
            self.draw_piece(piece, piece.drawn, piece.box, area, self.looks([], ""))
        context = cairo.Context(pixels)
        context.set_source_surface(piece.drawn, piece.box[0] - box[0], piece.box[1] - box[1])
        context.paint()

    def paint(self, box, pieces, shown, below=None, style=""):
        """A place as these pieces make it, over what lies below."""
        pixels = cut(below, Box(0, 0, *box.size())) if below else cairo.ImageSurface(cairo.Format.ARGB32, *box.size())
        self.draw(pixels, box, pieces, shown, style)
        return image_of(pixels)

    def alone(self, part):
        """Its pieces, and a style that hides what else is in them, or shows what is cut off where it is drawn."""
        pieces = [piece for piece in part.pieces if part.is_inside or piece.owner is part]
        return pieces, "#living-place{visibility:hidden}" if part.is_inside else uncut(part.cuts) if part.moves else ""

    def come_from(self, part):
        """The picture and what lies beside it, from where the part may come: in the size of a sketch."""
        said = [(name, by) for one in part.chain for name, by in one.said.items()]
        ways = [by[:2] for name, by in said if name in ("wander", "drift")]
        ways += [(by[0], 0) for name, by in said if name == "depth"]
        ways += [[max(abs(key[side]) for key in keys) for side in (1, 2)] for name, keys in said if name == "acts"]
        beside = [1 + ceil(sum(abs(way) for way in side) * rough) for side in (zip(*ways) if ways else ((), ()))]
        corners = self.whole_sketch().corners()
        for one in part.chain:  # what is turned and grows about a point is drawn elsewhere
            if {"acts", "around"} <= {*one.said}:
                middle = self.from_corner(one.said["around"]) * rough
                seen = [key for key in one.said["acts"] if key[5] > 0]
                poses = {cmath.rect(max(size, .5), turn) for _, _, _, turn, size, *_ in seen}
                corners = outermost([middle + (corner - middle) / pose for corner in corners for pose in {1, *poses}])
        return around(corners).grown(*beside)

    def from_corner(self, point):
        return complex(*(a - b for a, b in zip(point, self.corner)))

    def whole_sketch(self):
        return Box(*(ceil(side * rough / self.scale) for side in self.whole))

    def large(self, box):
        return Box(*(round(side * self.scale / rough) for side in box.grown(1, 1).moved(*self.area[:2])))

    def lay_out(self):
        """Finds where everything lies, as far as anybody asks."""
        areas = [self.come_from(part) for part in self.parts]
        self.area = self.whole_sketch()
        for area in areas:
            self.area = Box(*map(min, self.area[:2], area[:2]), *map(max, self.area[2:], area[2:]))
        live = [piece for part in self.parts for piece in part.pieces]
        self.first = min(map(self.pieces.index, live), default=len(self.pieces))
        are_all_needed = any(part.is_inside for part in self.parts)
        for number, piece in enumerate(self.pieces):
            if not (are_all_needed or number >= self.first or piece.is_costly or piece.is_slow):
                continue  # it is simply drawn, once
            piece.sketch = self.sketch([piece], self.parts)
            piece.box = self.large(Box(*piece.sketch.getbbox() or (0, 0, 0, 0)))
        for part, area in zip(self.parts, areas):
            pieces, style = self.alone(part)
            here = area.moved(-self.area[0], -self.area[1])
            is_one = len(pieces) == 1 and not style  # which is known already
            if found := (pieces[0].sketch if is_one else self.sketch(pieces, [part], style)).crop(here).getbbox():
                part.box = self.large(Box(*found).moved(*here[:2]))

    @cached_property
    def ground(self):
        """What is drawn before anything that lives."""
        self.lay_out()
        ground = cairo.ImageSurface(cairo.Format.ARGB32, *self.whole.size())
        self.draw(ground, self.whole, self.pieces[:self.first], [])
        return ground

    def picture(self):
        """The whole, as it stands where nothing moves."""
        pixels, seen = cut(self.ground, self.whole), [part for part in self.parts if part.is_seen]
        pieces = [piece for piece in self.pieces[self.first:] if not piece.owner or piece.owner in seen]
        self.draw(pixels, self.whole, pieces, seen)
        return pixels


def filled(colour):
    return f"visibility:visible;fill:{colour};fill-opacity:1;stroke:none"


def uncut(clips):
    return "".join(f".living-clip-{number}{{clip-path:none!important}}" for number in clips)


def moved_to(box, scale):
    return f"#living-place{{visibility:visible;transform:matrix({scale},0,0,{scale},{-box[0]},{-box[1]})}}"


def keeps_outline(light):
    """Whether what it falls on is as strong afterwards, at each place."""
    for one in reversed(light):
        name = one.tag.split("}")[-1]
        if name == "feComposite":
            return one.get("operator") == "in" and one.get("in2") == "SourceAlpha"
        if name != "feColorMatrix" or not filters.keeps_strength(one):
            return False
    return True


def with_used(node, known):
    """What is drawn with it; none for what another drawing has."""
    for one in node.iter():
        yield one
        if one.tag.endswith("}use"):
            used = known.get(one.get("href", "").removeprefix("#"))
            yield from [None] if used is None else with_used(used, known)


def is_plain(node, but=()):
    """Whether it can be drawn child by child."""
    style = re.search("(^|[; ])opacity|filter|mask|blend|isolation", node.get("style", ""))
    return not style and not {"opacity", "filter", "mask"} - {*but} & {*node.keys()}


def has_lights(node):
    """Whether filters fall on single things in it: each takes as long as its piece is large."""
    return any(one is not node and one.get("filter") for one in node.iter())


def largest_side(pattern):
    """The library cuts off what it puts together for a pattern where the whole picture is smaller."""
    return 1.5 * max(float(pattern.get(side, "0").rstrip("%")) for side in ("width", "height"))


def reach_of_filters(text):
    """So far light and shadow come from: in units, and not from farther than one sees."""
    blurred = number_list(" ".join(re.findall('stdDeviation="([^"]*)"', text)))
    moved = [float(number) for number in re.findall(r'\sd[xy]="-?([\d.]+)"', text)]
    return min(100, 10 + 2 * max(blurred, default=0) + max(moved, default=0)) if "filter" in text else 0


def cut(pixels, box):
    piece = cairo.ImageSurface(cairo.Format.ARGB32, *box.size())
    context = cairo.Context(piece)
    context.set_source_surface(pixels, -box[0], -box[1])
    context.paint()
    return piece
