"""What lives in a drawing: groups that say how they move. Beside the whole picture the game gets a file with what is
left without them, a picture of each, and a text that says where they lie and what they do."""
import cmath
import re
from contextlib import suppress
from functools import cached_property
from math import ceil, floor
from pathlib import Path
from xml.etree import ElementTree
from zlib import crc32

import cairo
from PIL import Image, ImageChops, ImageStat

import embedded
import filters
from render import BrokenDrawing, Parsed, image_of, size_of, surface, webp, with_others, zoom
from svg import matrix_of, svg


# How many numbers each has: first lengths, angles or parts, then seconds. What blinks comes first: the rest begins anew
# with it.
words = {"blink": 2, "frames": 1, "flicker": 2, "sway": 2, "swell": 2, "wander": 3, "drift": 3, "acts": 0, "depth": 1, "around": 2}
moving = {"sway", "swell", "wander", "drift", "acts", "depth"}  # the others stay in their place
at_rest = [0, 0, 0, 0, 1, 1, 1, 1]  # a key of what acts: when, how far from its place, how far turned, how large, how strong, how wide and high
elsewhere = {"defs", "symbol", "marker", "pattern", "mask", "clipPath"}  # drawn only where something uses it
directions = [cmath.rect(1, number * cmath.pi / 8) for number in range(16)]
even_blends = {"normal", "multiply", "screen"}  # what comes through them is the same part of each colour
brief = 1.3  # so large are the pixels of a person who is seen so only for a moment
heaviest = 700_000  # bytes of a whole shot: what would be more is packed more tightly
rough = 0.25  # pixels for a unit, to find where something lies


def lives(drawing):
    return re.search(r"\sdata-\w", drawing.read_text(errors="replace")) is not None


def picture_of(drawing):
    """A filter takes as long as what it is drawn on is large: so in a large picture each thing that has one gets a place of its own."""
    text = with_others(drawing) if isinstance(drawing, Path) else drawing
    wide, high = size_of(text)
    one = Living(text, "") if "filter=" in text and wide * high > 300_000 else None
    return one.picture() if one and one.pieces[1:] else surface(text)


def parts_of(picture):
    return picture.with_suffix(".living")


def read_keys(value):
    keys = [[float(number) for number in key.split(",")] for key in value.split()]
    keys = [key + at_rest[len(key):] for key in keys]
    makes_sense = keys and all(len(key) == len(at_rest) for key in keys) and keys == sorted(keys, key=lambda key: key[0])
    # Where nothing moves, and afterwards, it is as it is drawn.
    if not makes_sense or keys[-1][1:] != at_rest[1:] and keys[-1][5] != 0:
        raise ValueError
    return keys


def read(node):
    """What a group says of its movements."""
    said = {name[5:]: value for name, value in node.items() if name.startswith("data-")}
    for name, value in said.items():
        if name not in words:
            raise BrokenDrawing(f"nothing lives by data-{name}")
        if name == "acts":
            try:
                said[name] = read_keys(value)
            except ValueError:
                raise BrokenDrawing(f'data-acts="{value}" makes no sense') from None
            continue
        try:
            said[name] = numbers = [float(number) for number in value.split(",")]
        except ValueError:
            numbers = []
        makes_sense = len(numbers) == words[name] and all(abs(number) < 1e5 for number in numbers)
        if not makes_sense or name not in ("around", "depth") and (numbers[-1] <= 0 or name == "blink" and numbers[0] <= numbers[1]):
            raise BrokenDrawing(f'data-{name}="{value}" makes no sense')
    return said


class Box(tuple):
    """Left, top, right and bottom in pixels."""

    def __new__(cls, *sides):
        return super().__new__(cls, sides)

    def size(self):
        return self[2] - self[0], self[3] - self[1]

    def pixels(self):
        return (self[2] - self[0]) * (self[3] - self[1])

    def corners(self):
        return [complex(x, y) for x in self[::2] for y in self[1::2]]

    def grown(self, x, y):
        return Box(self[0] - x, self[1] - y, self[2] + x, self[3] + y)

    def moved(self, x, y):
        return Box(self[0] + x, self[1] + y, self[2] + x, self[3] + y)

    def at_least(self, side):
        return Box(*self[:2], max(self[2], self[0] + ceil(side)), max(self[3], self[1] + ceil(side)))

    def within(self, other):
        return Box(*map(max, self[:2], other[:2]), *map(min, self[2:], other[2:]))


class Part:
    """A group that lives, or one of its frames."""

    def __init__(self, node, said, carrier, frame, frames, is_seen):
        self.node, self.said, self.carrier, self.frame, self.frames = node, said, carrier, frame, frames
        self.is_seen = is_seen  # where nothing moves
        self.carriers = [*carrier.carriers, carrier] if carrier else []
        self.moves = any(moving & {*part.said} for part in [*self.carriers, self])
        self.picture, self.box, self.step = None, Box(0, 0, 0, 0), [1, 1]  # and how large its pixels are
        self.veil = None  # what lies before it where it moves
        self.pieces, self.is_inside = [], False  # in which it lies: of its own, or one that holds others, too
        self.slots = []  # lie at its place, a white and a black one; inside a piece it is one that can have a colour
        self.below = None  # what is drawn before it and its carriers, and where
        self.over, self.is_even = [], False  # what lies before it, and whether that takes the same part of each colour everywhere


class Piece:
    """An element that is drawn at one go. A drawing is a row of them: so only those are drawn with a part that change
    how it looks."""

    def __init__(self, name, node, patterns, known, owner=None):
        self.name, self.owner = name, owner
        drawn = list(with_used(node, known))
        has_others = None in drawn
        self.is_filtered = has_others or any(one.get("filter") or "filter" in one.get("style", "") for one in drawn)
        blends = {blend for one in drawn if one is not None for blend in re.findall(r"blend-mode: *([\w-]+)", one.get("style", ""))}
        self.is_blended = has_others or bool(blends)
        self.is_odd = has_others or not blends <= even_blends
        looks = {value for one in drawn if one is not None for value in one.attrib.values()}
        has_pattern = any(one.tag.endswith("}pattern") and f"url(#{name})" in looks for name, one in known.items())
        self.is_slow = not self.is_filtered and (has_pattern or any(one.tag.endswith("}image") for one in drawn if one is not None))
        self.least = max((size for name, size in patterns.items() if has_others or f"url(#{name})" in looks), default=0)
        self.is_costly = self.is_filtered or not all(map(is_plain, node.iter()))  # by the size of what it is drawn on
        self.sketch = self.box = None  # how strong it is at each place, and the box around that
        self.holds_parts = False
        self.drawn = None
        self.flat = None  # it is but one picture, which is known

    def is_steady(self):
        """Whether it looks the same over everything, so that what takes long is drawn once: filters, patterns and pictures."""
        most = 500_000 * self.is_filtered + 3_000_000 * self.is_slow
        return not (self.is_blended or self.holds_parts) and 0 < self.box.pixels() < most

    def wrap(self, node):
        group = ElementTree.Element("g", id=self.name)
        group.append(node)
        return group


class Veil:
    """What lies before some parts, wherever they move."""

    def __init__(self):
        self.area, self.pixels, self.is_there = Box(0, 0, 0, 0), 0, None
        self.usual = None  # how much light comes through it, and its colour
        self.cover = self.carried = None  # where it hides them: what stands there, and what moves with their carrier


class Cover:
    """Where something is hidden: on the whole, or on the carrier that it moves with."""

    def __init__(self, hidden, area, carrier):
        box = hidden.getbbox()
        self.picture, self.box, self.carrier = every(hidden.crop(box)), Box(*box).moved(*area[:2]), carrier


class Living:
    """A text or a file that can be taken apart. Nothing moves in the places that rest, which are boxes in units."""

    def __init__(self, drawing, name, resting=()):
        text = with_others(drawing) if isinstance(drawing, Path) else drawing
        root, self.name, self.resting, self.parts, self.pieces = ElementTree.fromstring(text), name, resting, [], []
        width, height = size_of(text)
        x, y, wide, high = map(float, re.split("[ ,]+", root.get("viewBox", f"0 0 {width} {height}").strip()))
        self.whole = Box(0, 0, round(width * zoom), round(height * zoom))
        self.scale = min(self.whole[2] / wide, self.whole[3] / high)
        beside = [(side / self.scale - own) / 2 for side, own in zip(self.whole[2:], (wide, high))]  # it lies in the middle
        self.corner = x - beside[0], y - beside[1]
        self.light_from = ceil(reach_of_filters(text) * self.scale)
        patterns = [one for one in root.iter(f"{{{svg}}}pattern") if not all(map(is_plain, one.iter()))]
        self.patterns = {one.get("id"): largest_side(one) for one in patterns}
        self.known = {one.get("id"): one for one in root.iter() if one.get("id")}
        first = next((one for one in root if one.tag.split("}")[-1] not in {*elsewhere, "style"}), None)
        if first is not None and "isolation" in first.get("style", ""):  # from nothing; so it can be drawn child by child
            first.set("style", re.sub("isolation: *isolate;?", "", first.get("style")))
        self.flats, self.spaces, self.clips = {}, {}, []  # these cut off what lives in a group; and in which part that lies
        self.find_flats(root, cairo.Matrix())
        self.find_parts(root, None, True)
        # The library draws each element by its name, and a style moves the drawing: so it is read only once.
        root.attrib.update(x=f"{beside[0]}", y=f"{beside[1]}", width=f"{wide}", height=f"{high}", overflow="visible")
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
        if lamps[1:] or any({"class", "id", "clip-path"} & {*one.keys()} or not is_plain(one, {"filter"}) for one in chain):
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
        if light is None or not keeps_outline(light) or space.xy or space.yx or space.xx <= 0 or abs(space.xx - space.yy) > 1e-6:
            return None
        view = flat.place * self.view(self.scale, self.whole)
        box = around([complex(*view.transform_point(*corner)) for corner in flat.corners()])
        if min(box.size()) <= 0:
            return None
        pixels, place = cairo.ImageSurface(cairo.Format.ARGB32, *box.size()), self.view(self.scale, box)
        flat.lay(pixels, place)
        place.invert()
        with suppress(filters.Unknown):
            return embedded.Flat(filters.filtered(image_of(pixels).convert("RGBA"), light, self.scale * space.xx), place, False)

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
        return "".join([".living-part,.living-slot{visibility:hidden}",
                        *(f".living-clip-{number}{{clip-path:{clip}!important}}" for number, (clip, _) in enumerate(self.clips)),
                        *(f".living-part-{self.parts.index(part)}{{visibility:visible}}" for part in shown if part.is_inside), style])

    def place(self, box, looks, spare):
        """Moves the drawing so that it begins with this box, or before it by not more than some spare pixels: moving it takes as long as
        drawing these. Returns the box that is to be drawn."""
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
            area = self.place(area, self.looks(shown, style), 100_000 if piece.is_costly else 1e9)
            self.parsed.draw(pixels, piece.name, area.moved(-box[0], -box[1]).at_least(piece.least * self.scale))

    def lay_down(self, piece, pixels, box):
        if not piece.drawn:
            piece.drawn = cairo.ImageSurface(cairo.Format.ARGB32, *piece.box.size())
            area = self.place(piece.box.grown(self.light_from, self.light_from), self.looks([], ""), 100_000)
            self.parsed.draw(piece.drawn, piece.name, area.moved(-piece.box[0], -piece.box[1]).at_least(piece.least * self.scale))
        context = cairo.Context(pixels)
        context.set_source_surface(piece.drawn, piece.box[0] - box[0], piece.box[1] - box[1])
        context.paint()

    def paint(self, box, pieces, shown, below=None, style="", filled=None):
        """A place as these pieces make it, over what lies below."""
        pixels = cut(below, Box(0, 0, *box.size())) if below else cairo.ImageSurface(cairo.Format.ARGB32, *box.size())
        self.draw(pixels, box, pieces, shown, style, filled)
        return image_of(pixels)

    def alone(self, part):
        """Its pieces, and a style that hides what else is in them, or shows what is cut off where it is drawn."""
        pieces = [piece for piece in part.pieces if part.is_inside or piece.owner is part]
        return pieces, "#living-place{visibility:hidden}" if part.is_inside else uncut(part.cuts) if part.moves else ""

    def come_from(self, part):
        """The picture and what lies beside it, from where the part may come: in the size of a sketch."""
        ways = [one.said[name][:2] for one in [*part.carriers, part] for name in ("wander", "drift") if name in one.said]
        ways += [(one.said["depth"][0], 0) for one in [*part.carriers, part] if "depth" in one.said]
        ways += [[max(abs(key[side]) for key in one.said["acts"]) for side in (1, 2)] for one in [*part.carriers, part] if "acts" in one.said]
        beside = [1 + ceil(sum(abs(way) for way in side) * rough) for side in (zip(*ways) if ways else ((), ()))]
        corners = self.whole_sketch().corners()
        for one in [*part.carriers, part]:  # what is turned and grows about a point is drawn elsewhere
            if {"acts", "around"} <= {*one.said}:
                middle = complex(*(a - b for a, b in zip(one.said["around"], self.corner))) * rough
                poses = {cmath.rect(max(size, .5), turn) for _, _, _, turn, size, alp, *_ in one.said["acts"] if alp > 0}
                corners = outermost([middle + (corner - middle) / pose for corner in corners for pose in {1, *poses}])
        return around(corners).grown(*beside)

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
        self.first = next((number for number, piece in enumerate(self.pieces) if any(piece in part.pieces for part in self.parts)), len(self.pieces))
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
        self.draw(pixels, self.whole, [piece for piece in self.pieces[self.first:] if not piece.owner or piece.owner in seen], seen)
        return pixels

    def draw_still(self):
        """What doesn't live."""
        still = cut(self.ground, self.whole)
        self.find_veils()
        for piece in self.pieces[self.first:]:
            for part in self.parts:
                here = part.box.within(self.whole)
                is_needed = not (part.is_even and (part.veil or not part.over))
                if is_needed and (part.carriers or [part])[0].pieces[0] is piece and min(here.size()) > 0:
                    part.below = cut(still, here), here
            if not piece.owner:
                self.draw(still, self.whole, [piece], [])
        self.still = image_of(still)

    def seen(self, box, pieces, shown):
        """Those that are seen there."""
        place = Box(*(floor(side * rough / self.scale) for side in box)).moved(-self.area[0], -self.area[1]).grown(2, 2)
        return [piece for piece in pieces if (not piece.owner or piece.owner in shown) and piece.sketch.crop(place).getbbox()]

    def with_parts(self, part, shown):
        """The place of a part, with these parts only."""
        below, here = part.below
        first = self.pieces.index((part.carriers or [part])[0].pieces[0])
        return self.paint(here, self.seen(here, self.pieces[first:], shown), shown, below)

    def around(self, part):
        """The point about which it turns and grows."""
        if "around" in part.said:
            return complex(*(a - b for a, b in zip(part.said["around"], self.corner))) * self.scale
        first = next(one for one in self.parts if one.said is part.said)
        drawn = [one.box for one in [first, *self.parts] if any(one.box) and (one is first or first in one.carriers)]
        return sum(drawn[0].corners()) / 4 if drawn else 0  # a group may only carry others

    def reach(self, part, carrier=None):
        """Where it comes to, at most: on the whole, or on a carrier."""
        corners = part.box.corners()
        for one in [part, *reversed(part.carriers[part.carriers.index(carrier) + 1 if carrier else 0:])]:
            middle = self.around(one)
            if "acts" in one.said:
                poses = [(complex(x, y) * self.scale, cmath.rect(size, turn), *sides) for _, x, y, turn, size, _, *sides in one.said["acts"]]
                corners = outermost([middle + complex((corner - middle).real * wide, (corner - middle).imag * high) * pose + shift
                                     for corner in corners for shift, pose, wide, high in poses])
            for name in (moving - {"acts"}) & {*one.said}:
                by = one.said[name]
                if name == "sway":
                    ways = [cmath.rect(1, by[0] * way / 4) for way in range(-4, 5)]
                else:
                    ways = [1, 1 + by[0] if name == "swell" else 1]
                shift = complex(*by[:2]) * self.scale if name in ("wander", "drift") else by[0] * self.scale if name == "depth" else 0
                shifts = {0, shift, -shift * (name == "depth")}
                corners = outermost([middle + (corner - middle) * way + far for corner in corners for way in ways for far in shifts])
        return around(corners).grown(2, 2)

    def find_veils(self):
        """Parts that are near to each other and have the same things before them share these."""
        known = {}
        for part in filter(lambda part: any(part.box), self.parts):
            area = self.reach(part).within(self.whole) if part.moves else Box(0, 0, 0, 0)
            if min(area.size()) <= 0:
                continue
            next_one = next((piece.name for piece in self.pieces_after(part) if not piece.owner or piece.owner in part.carriers), "")
            is_blended = any(piece.is_blended for piece in part.pieces)
            own = known.setdefault(id(part) if part.is_inside else (next_one, is_blended, part.cuts, *map(id, part.carriers)), [])
            for veil in own:
                if (wider := around(veil.area.corners() + area.corners())).pixels() <= 1.2 * (veil.pixels + area.pixels()):
                    break
            else:
                own.append(veil := Veil())
                wider = area
            part.veil, veil.area, veil.pixels = veil, wider, veil.pixels + area.pixels()
        for part in filter(lambda part: any(part.box), self.parts):
            part.over = self.seen(part.veil.area if part.veil else part.box, self.pieces_after(part), part.carriers)
            is_odd = any(piece.is_blended for piece in part.pieces) or any(piece.is_odd for piece in part.over)
            part.is_even = not (part.is_inside or part.cuts or is_odd)

    def take_out(self, part):
        """Finds its picture: what lies over the rest of the drawing, with all the light that falls on it there."""
        if not any(part.box):
            return  # a pause between frames, or a group that only carries others
        pieces, style = self.alone(part)
        if part.is_even and part.veil and len(pieces) == 1 and pieces[0].flat and pieces[0].flat.is_made and pieces[0].flat.is_upright():
            part.picture, corner, units = pieces[0].flat.upright()
            part.step = [size * self.scale for size in units]
            left, top = ((place - side) * self.scale for place, side in zip(corner, self.corner))
            part.box = Box(left, top, *(side + size * step for side, size, step in zip((left, top), part.picture.size, part.step)))
            return self.uncover(part, part.picture) if part.over else None
        part.picture = alone = self.paint(part.box, pieces, [part], style=style)
        if part.below:
            here = part.below[1]
            inside = here.moved(-part.box[0], -part.box[1])
            before = self.with_parts(part, part.carriers) if part.carriers else self.still.crop(here)
            after = self.with_parts(part, [*part.carriers, part])
            through = every(ImageChops.invert(alone.getchannel("a").crop(inside)))
            lit = ImageChops.subtract(after, ImageChops.multiply(before, through))
            if not part.moves:
                lit = where(strongest(ImageChops.difference(before, after)), lit)
            part.picture = alone.copy()
            part.picture.paste(lit, inside)
        if part.veil and (part.over or not part.is_even):
            self.uncover(part, alone)
        seen = part.picture.getbbox() or (0, 0, 1, 1)
        part.picture, part.box = part.picture.crop(seen), Box(*seen).moved(*part.box[:2])
        larger = min((abs(flat.place.xx) * self.scale for node, flat in self.flats.items() if flat.is_made and node in part.node), default=1)
        if larger > brief:  # it was drawn like that
            wide, high = size = [ceil(side / larger) for side in part.picture.size]
            part.step = [side / pixels for side, pixels in zip(part.picture.size, size)]
            part.picture = part.picture.resize((wide, high), Image.BILINEAR)

    def pieces_after(self, part):
        return self.pieces[0 if part.is_inside else self.pieces.index(part.pieces[-1]) + 1:]

    def uncover(self, part, alone):
        """What lies before it stays there when it moves. So its picture becomes whole, and another one tells what covers it."""
        veil = part.veil
        if veil.is_there is None:
            self.lay_out_veil(part)
        if not veil.is_there or veil.is_plain and min(part.box.within(veil.area).size()) <= 0:
            return
        # What is drawn beside the whole comes into the light of its edge.
        beyond = [max(0, ceil((there - side) * way)) * (edge == side) for there, side, edge, way in
                  zip(part.box, self.whole, veil.area, (-1, -1, 1, 1))]
        (x, y), (wide, high) = (a - b + more for a, b, more in zip(part.box[:2], veil.area, beyond)), part.step

        def here(image, beside):
            image = prolonged(image, *beyond) if any(beyond) else image
            if part.step != [1, 1]:
                return image.transform(alone.size, Image.AFFINE, (wide, 0, x, 0, high, y), Image.BILINEAR, fillcolor=beside)
            piece = Image.new(image.mode, alone.size, beside)
            piece.paste(image, (-x, -y))
            return piece

        def lit(light, black):
            light = every(light) if light.mode == "L" else light
            both = ImageChops.add(ImageChops.multiply(alone, light), ImageChops.multiply(every(strength), black))
            return Image.merge("RGBa", [*both.split()[:3], strength])

        strength, bright = alone.getchannel("a"), (255,) * len(veil.light.getbands())
        if part.is_even or any(beyond):
            picture = lit(here(veil.light, bright), here(veil.black, (0, 0, 0, 0)))
            if part.below:  # within the whole it is known better
                inside = part.below[1].moved(-part.box[0], -part.box[1])
                picture.paste(part.picture.crop(inside), inside)
            part.picture = picture
        hidden = veil.usual and here(veil.hidden, 255 * (not veil.is_plain))
        if hidden and hidden.getbbox():
            light, black = veil.usual
            whole = lit(here(veil.brightest, bright if veil.is_plain else light), Image.new("RGBa", alone.size, black))
            part.picture = Image.composite(whole, part.picture, hidden)

    def lay_out_veil(self, part):
        """Finds how much light comes through it, and where that is least."""
        veil, over = part.veil, part.over
        bare, veil.is_plain = veil.area.pixels(), not (part.is_inside or part.cuts or any(piece.is_blended for piece in part.pieces + over))
        if veil.is_plain:  # beside them nothing lies before it
            corners = [corner for piece in over for corner in piece.box.grown(3, 3).corners()]
            veil.area = around(corners).within(veil.area)
        veil.is_there = min(veil.area.size()) > 0
        if not veil.is_there:
            return
        veil.light, veil.black = self.before(part, veil.area, over, veil.is_plain)
        veil.is_there = min(one.getextrema()[0] for one in veil.light.split()[:3]) <= 253
        bare -= veil.area.pixels()
        light = strongest(veil.light)
        seen, brightest = seen_through(light)
        count = seen.histogram()[255]
        if not count + bare:
            return
        veil.usual = [tuple(round((total + bare * colour) / (count + bare)) for total in ImageStat.Stat(one, seen).sum)
                      for one, colour in ((veil.light, 255), (veil.black, 0))]
        # What covers half a pixel leaves its colour there, which would be seen as a thread as soon as the part moves.
        bare_light = full(ImageChops.subtract(light, brightest.point(lambda value: value * 9 // 10)))
        through = spread(Image.composite(veil.light, Image.new(veil.light.mode, light.size), bare_light))
        veil.brightest = Image.composite(through, Image.new(through.mode, light.size, veil.usual[0]), full(strongest(through)))
        veil.hidden = spread(ImageChops.invert(seen))
        movers = [] if part.is_inside else [carrier for carrier in part.carriers if carrier.moves]
        carried = [piece for piece in over if piece.owner in movers]
        cuts = [cut for cut in part.cuts if self.clips[cut][1] in movers]
        if carried or cuts:
            carrier = max([piece.owner for piece in carried] + [self.clips[cut][1] for cut in cuts], key=part.carriers.index)
            corners = [corner for one in self.parts if one.veil is veil for corner in self.reach(one, carrier).corners()]
            area = around(corners).within(self.large(Box(0, 0, *self.area.size())))
            veil.carried = self.cover(part, area, carried, [cut for cut in part.cuts if cut not in cuts], carrier)
            veil.cover = self.cover(part, veil.area, [piece for piece in over if piece not in carried], cuts)
        elif seen.getextrema()[0] == 0:
            veil.cover = Cover(ImageChops.invert(seen), veil.area, None)

    def cover(self, part, area, pieces, without, carrier=None):
        """Where these pieces hide the part, and all that cuts it off but some."""
        if min(area.size()) > 0:
            seen, _ = seen_through(strongest(self.before(part, area, pieces, part.veil.is_plain, uncut(without))[0]))
            return Cover(ImageChops.invert(seen), area, carrier) if seen.getextrema()[0] == 0 else None

    def before(self, part, box, pieces, is_plain, style=""):
        """How much light comes through what lies before the part, in one band if that is the same for all colours; and the colour of that."""
        if is_plain:
            black = self.paint(box, pieces, part.carriers)
            return ImageChops.invert(black.getchannel("a")), black
        grounds = [cairo.ImageSurface(cairo.Format.ARGB32, *box.size()) for _ in range(2)]
        if part.is_inside:
            for ground, colour in zip(grounds, ("#fff", "#000")):
                self.draw(ground, box, pieces, part.carriers, f"#{part.slots[0].name}{{{filled(colour)}}}", part.pieces[0])
        else:
            for ground, slot in zip(grounds, part.slots):
                self.draw(ground, box, [slot], part.carriers, style)
            for piece in pieces:  # on both, before the drawing is moved for the next
                for ground in grounds:
                    self.draw(ground, box, [piece], part.carriers)
        white, black = map(image_of, grounds)
        return ImageChops.subtract(white, black), black

    def check_rest(self, part):
        """What moves behind a thing that stands there gives it away."""
        reach = self.reach(part) if self.resting else None
        for name, *box in self.resting:
            place = Box(*((side - corner) * self.scale for side, corner in zip(box, self.corner * 2)))
            if any(part.box) and min(place.within(reach).size()) > 0:
                raise BrokenDrawing(f"what lives in it comes to the place of {name}: {part.said}")

    def take_apart(self):
        """A text, an empty line, and all pictures. The text begins with the size of the still one and how many covers there are: each
        has a line, and then each part, which can have two."""
        self.draw_still()
        covers, pictures, lines = [], [], []
        for part in self.parts:
            self.take_out(part)
            self.check_rest(part)
            own = [cover for cover in (part.veil.cover, part.veil.carried) if cover] if part.veil else []
            own = [cover for cover in own if min(self.reach(part, cover.carrier).within(cover.box).size()) > 0]
            covers += [cover for cover in own if cover not in covers]
            is_brief = part.step[0] > brief or part.frames > 8
            is_small = part.picture and not is_brief and part.picture.width * part.picture.height < 16_000  # there one sees each pixel
            pictures.append((part.picture, is_small, 72 if is_brief else 85))
            lines.append(self.line(part, "{}", [*map(covers.index, own), -1, -1][:2]))
        still, hidden = webp(self.still, 87), [webp(cover.picture, 90, is_exact=True) for cover in covers]
        for coarser in 0, 5, 12, 20:
            parts = [webp(picture, quality - coarser, is_small) if picture else b"" for picture, is_small, quality in pictures]
            if sum(map(len, [*lines, still, *hidden, *parts])) < heaviest:
                break
        lines = [line.format(len(part)) for line, part in zip(lines, parts)]
        heads = [f"{len(still)} {len(covers)}"]
        for cover, data in zip(covers, hidden):
            carrier = self.parts.index(cover.carrier) if cover.carrier else -1
            heads.append(" ".join(map(str, [*cover.box[:2], *cover.box.size(), len(data), carrier])))
        return "\n".join(heads + lines).encode() + b"\n\n" + b"".join([still, *hidden, *parts])

    def line(self, part, size, covers):
        """Where it lies, what hides it, what moves it, its point, how far it is ahead of others, and how it moves: all in pixels."""
        first = next(number for number, one in enumerate(self.parts) if one.said is part.said)
        middle, ahead = self.around(part), crc32(f"{self.name} {first}".encode()) % 1000 / 1000
        box = part.box if any(part.box) or not len(part.node) else Box(0, 0, 1, 1)  # nothing is seen of it, but it isn't the camera
        line = [*box[:2], *box.size(), size, *covers, self.parts.index(part.carrier) if part.carrier else -1, middle.real, middle.imag, ahead]
        for name in [name for name in words if name in part.said and name != "around"]:
            numbers = [part.frame, part.frames] * (name == "frames") + part.said[name]
            if name == "acts":
                numbers = [number for when, x, y, *rest in numbers for number in (when, x * self.scale, y * self.scale, *rest)]
            if name in ("wander", "drift", "depth"):
                numbers[:2] = [way * self.scale for way in numbers[:2]]
            line += [len(numbers), name, *numbers]
        return " ".join(word if isinstance(word, str) else f"{word:g}" for word in line)


def filled(colour):
    return f"visibility:visible;fill:{colour};fill-opacity:1;stroke:none"


def uncut(clips):
    return "".join(f".living-clip-{number}{{clip-path:none!important}}" for number in clips)


def moved_to(box, scale):
    return f"#living-place{{visibility:visible;transform:matrix({scale},0,0,{scale},{-box[0]},{-box[1]})}}"


def around(points):
    across, down = [point.real for point in points], [point.imag for point in points]
    return Box(floor(min(across)), floor(min(down)), ceil(max(across)), ceil(max(down)))


def outermost(points):
    """Enough of them to tell how far they reach, also when they are turned."""
    found, places = set(), [(point.real, point.imag) for point in points]
    for way in directions:
        across, down = way.real, way.imag
        far = [x * across - y * down for x, y in places]
        found.add(points[far.index(max(far))])
    return found


def keeps_outline(light):
    """Whether what it falls on is as strong afterwards, at each place."""
    for one in reversed(light):
        name = one.tag.split("}")[-1]
        if name == "feComposite":
            return one.get("operator") == "in" and one.get("in2") == "SourceAlpha"
        if name != "feColorMatrix" or one.get("type", "matrix") != "matrix" or one.get("values", "").split()[-5:] != ["0", "0", "0", "1", "0"]:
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
    blurred = [float(number) for numbers in re.findall('stdDeviation="([^"]*)"', text) for number in re.split("[ ,]+", numbers.strip())]
    moved = [float(number) for number in re.findall(r'\sd[xy]="-?([\d.]+)"', text)]
    return min(100, 10 + 2 * max(blurred, default=0) + max(moved, default=0)) if "filter" in text else 0


def cut(pixels, box):
    piece = cairo.ImageSurface(cairo.Format.ARGB32, *box.size())
    context = cairo.Context(piece)
    context.set_source_surface(pixels, -box[0], -box[1])
    context.paint()
    return piece


def strongest(image):
    if image.mode == "L":
        return image
    bands = image.split()
    return ImageChops.lighter(ImageChops.lighter(*bands[:2]), ImageChops.lighter(*bands[2:]))


def spread(image, far=2):
    """Each pixel is as strong as the strongest within so many pixels. A filter of the library takes six times as long."""
    wide, high = image.size
    for x, y in ((1, 0), (0, 1)):
        image = image.crop((-far * x, -far * y, wide + far * x, high + far * y))
        for step in {2: (1, 2, 1), 4: (1, 2, 4, 1), 6: (1, 2, 4, 5)}[far]:
            image = ImageChops.lighter(image, image.crop((x * step, y * step, image.width + x * step, image.height + y * step)))
        image = image.crop((0, 0, wide, high))
    return image


def prolonged(image, left, top, right, bottom):
    """By so many pixels on each side, as its edges are."""
    wide, high = image.size
    larger = Image.new(image.mode, (left + wide + right, top + high + bottom))
    for at, size, column in ((0, left, 0), (left + wide, right, wide - 1)):
        if size:
            larger.paste(image.crop((column, 0, column + 1, high)).resize((size, high), Image.NEAREST), (at, top))
    larger.paste(image, (left, top))
    for at, size, row in ((0, top, top), (top + high, bottom, top + high - 1)):
        if size:
            larger.paste(larger.crop((0, row, larger.width, row + 1)).resize((larger.width, size), Image.NEAREST), (0, at))
    return larger


def seen_through(light):
    """Where one sees what moves behind, and the most light near each pixel."""
    near = spread(light)  # also where half a pixel is covered
    far = spread(near)
    # What hides all, or is small, may end softly; a glow is soft throughout, and what is behind its middle is seen.
    is_opaque, is_steep = light.point(lambda value: 255 * (value < 3)), ImageChops.subtract(far, light).point(lambda value: 255 * (value > 64))
    brightest = Image.composite(far, near, ImageChops.lighter(spread(is_opaque, 4), is_steep))
    seen = full(ImageChops.subtract(light, brightest.point(lambda value: value // 2)))
    # The edge of what is large and one sees through isn't darker than the rest of it.
    inner = ImageChops.invert(spread(ImageChops.invert(far), 6))
    as_clear = full(ImageChops.subtract(light.point(lambda value: value * 5 // 4), inner))
    return ImageChops.lighter(seen, ImageChops.darker(as_clear, inner.point(lambda value: 255 * (value > 2)))), brightest


def full(strength):
    return strength.point(lambda value: 255 * (value > 0))


def where(strength, image):
    return Image.composite(image, Image.new(image.mode, image.size), full(strength))


def every(strength):
    return Image.merge("RGBa", [strength] * 4)
