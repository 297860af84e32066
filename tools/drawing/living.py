"""What lives in a drawing: groups that say how they move. Beside the whole picture the game gets a file with what is
left without them, a picture of each, and a text that says where they lie and what they do."""
import cmath
from itertools import chain
from math import ceil, floor
from zlib import crc32

import cairo
from PIL import Image, ImageChops, ImageStat

from .boxes import Box, around, outermost
from .files import BrokenDrawing
from .masks import every, full, prolonged, seen_through, spread, strongest, where
from .movements import moving, words
from .pieces import InPieces, cut, filled, rough, uncut
from .render import image_of, webp

brief = 1.3  # so large are the pixels of a person who is seen so only for a moment
heaviest = 2_000_000  # bytes of a whole shot: what would be more is packed more tightly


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


class Living(InPieces):
    """Nothing moves in the places that rest, which are boxes in units."""

    def __init__(self, text, name, resting=()):
        super().__init__(text)
        self.name, self.resting = name, resting

    def draw_still(self):
        """What doesn't live."""
        still = cut(self.ground, self.whole)
        self.find_veils()
        for piece in self.pieces[self.first:]:
            for part in self.parts:
                here = part.box.within(self.whole)
                is_needed = not (part.is_even and (part.veil or not part.over))
                if is_needed and part.chain[0].pieces[0] is piece and min(here.size()) > 0:
                    part.below = cut(still, here), here
            if not piece.owner:
                self.draw(still, self.whole, [piece], [])
        self.still = image_of(still)

    def seen(self, box, pieces, shown):
        """Those that are seen there."""
        place = Box(*(floor(side * rough / self.scale) for side in box)).moved(-self.area[0], -self.area[1]).grown(2, 2)
        pieces = [piece for piece in pieces if not piece.owner or piece.owner in shown]
        return [piece for piece in pieces if piece.sketch.crop(place).getbbox()]

    def with_parts(self, part, shown):
        """The place of a part, with these parts only."""
        below, here = part.below
        first = self.pieces.index(part.chain[0].pieces[0])
        return self.paint(here, self.seen(here, self.pieces[first:], shown), shown, below)

    def around(self, part):
        """The point about which it turns and grows."""
        if "around" in part.said:
            return self.from_corner(part.said["around"]) * self.scale
        first = next(one for one in self.parts if one.said is part.said)
        drawn = [one.box for one in [first, *self.parts] if any(one.box) and (one is first or first in one.carriers)]
        return sum(drawn[0].corners()) / 4 if drawn else 0  # a group may only carry others

    def reach(self, part, carrier=None):
        """Where it comes to, at most: on the whole, or on a carrier."""
        corners = part.box.corners()
        for one in reversed(part.chain[part.chain.index(carrier) + 1 if carrier else 0:]):
            middle = self.around(one)
            for name in sorted(moving & {*one.said}):
                corners = outermost(self.moved(corners, middle, name, one.said[name]))
        return around(corners).grown(2, 2)

    def moved(self, corners, middle, name, by):
        """Where a movement about that point brings them."""
        ways, shifts = [1], [0]
        if name == "acts":
            keys = [(complex(x, y) * self.scale, cmath.rect(size, turn), wide, high)
                    for _, x, y, turn, size, _, wide, high in by]
            return [middle + complex((corner - middle).real * wide, (corner - middle).imag * high) * way + shift
                    for corner in corners for shift, way, wide, high in keys]
        if name == "sway":
            ways = [cmath.rect(1, by[0] * part / 4) for part in range(-4, 5)]
        elif name == "swell":
            ways = [1, 1 + by[0]]
        elif name == "depth":
            shifts = [0, by[0] * self.scale, -by[0] * self.scale]
        else:
            shifts = [0, complex(*by[:2]) * self.scale]
        return [middle + (corner - middle) * way + shift for corner in corners for way in ways for shift in shifts]

    def find_veils(self):
        """Parts that are near to each other and have the same things before them share these."""
        known, drawn = {}, [part for part in self.parts if any(part.box)]
        for part in drawn:
            area = self.reach(part).within(self.whole) if part.moves else Box(0, 0, 0, 0)
            if min(area.size()) <= 0:
                continue
            own = known.setdefault(id(part) if part.is_inside else self.place_among_others(part), [])
            for veil in own:
                wider = around(veil.area.corners() + area.corners())
                if wider.pixels() <= 1.2 * (veil.pixels + area.pixels()):
                    break
            else:
                own.append(veil := Veil())
                wider = area
            part.veil, veil.area, veil.pixels = veil, wider, veil.pixels + area.pixels()
        for part in drawn:
            part.over = self.seen(part.veil.area if part.veil else part.box, self.pieces_after(part), part.carriers)
            is_odd = any(piece.is_blended for piece in part.pieces) or any(piece.is_odd for piece in part.over)
            part.is_even = not (part.is_inside or part.cuts or is_odd)

    def place_among_others(self, part):
        """What comes right after it, what it moves with, and how it is laid there."""
        others = [piece.name for piece in self.pieces_after(part) if not piece.owner or piece.owner in part.carriers]
        is_blended = any(piece.is_blended for piece in part.pieces)
        return *others[:1], is_blended, part.cuts, *map(id, part.carriers)

    def take_out(self, part):
        """Finds its picture: what lies over the rest of the drawing, with all the light that falls on it there."""
        if not any(part.box):
            return  # a pause between frames, or a group that only carries others
        pieces, style = self.alone(part)
        flat = pieces[0].flat if len(pieces) == 1 and part.is_even and part.veil else None
        if flat and flat.is_made and flat.is_upright():
            part.picture, corner, units = flat.upright()
            part.step = [size * self.scale for size in units]
            left, top = ((place - side) * self.scale for place, side in zip(corner, self.corner))
            wide, high = (size * step for size, step in zip(part.picture.size, part.step))
            part.box = Box(left, top, left + wide, top + high)
            return self.uncover(part, part.picture) if part.over else None
        part.picture = alone = self.paint(part.box, pieces, [part], style=style)
        if part.below:
            here = part.below[1]
            inside = here.moved(-part.box[0], -part.box[1])
            before = self.with_parts(part, part.carriers) if part.carriers else self.still.crop(here)
            after = self.with_parts(part, part.chain)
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
        made = [flat for node, flat in self.flats.items() if flat.is_made and node in part.node]
        larger = min((abs(flat.place.xx) * self.scale for flat in made), default=1)
        if larger > brief:  # it was drawn like that
            wide, high = size = [ceil(side / larger) for side in part.picture.size]
            part.step = [side / pixels for side, pixels in zip(part.picture.size, size)]
            part.picture = part.picture.resize((wide, high), Image.BILINEAR)

    def pieces_after(self, part):
        return self.pieces[0 if part.is_inside else self.pieces.index(part.pieces[-1]) + 1:]

    def uncover(self, part, alone):
        """What lies before it stays there when it moves. So its picture becomes whole, and another one tells what
        covers it."""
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
            if part.step != [1, 1] or x % 1 or y % 1:
                space = wide, 0, x, 0, high, y
                return image.transform(alone.size, Image.AFFINE, space, Image.BILINEAR, fillcolor=beside)
            piece = Image.new(image.mode, alone.size, beside)
            piece.paste(image, (-int(x), -int(y)))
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
        is_blended = any(piece.is_blended for piece in part.pieces + over)
        bare, veil.is_plain = veil.area.pixels(), not (part.is_inside or part.cuts or is_blended)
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
        through = spread(where(bare_light, veil.light))
        usual = Image.new(through.mode, light.size, veil.usual[0])
        veil.brightest = Image.composite(through, usual, full(strongest(through)))
        veil.hidden = spread(ImageChops.invert(seen))
        movers = [] if part.is_inside else [carrier for carrier in part.carriers if carrier.moves]
        carried = [piece for piece in over if piece.owner in movers]
        cuts = [cut for cut in part.cuts if self.clips[cut][1] in movers]
        if carried or cuts:
            owners = [piece.owner for piece in carried] + [self.clips[cut][1] for cut in cuts]
            carrier = max(owners, key=part.carriers.index)
            reaches = [self.reach(one, carrier).corners() for one in self.parts if one.veil is veil]
            area = around([*chain(*reaches)]).within(self.large(Box(0, 0, *self.area.size())))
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
        """How much light comes through what lies before the part, in one band if that is the same for all colours; and
        the colour of that."""
        if is_plain:
            black = self.paint(box, pieces, part.carriers)
            return ImageChops.invert(black.getchannel("a")), black
        grounds = [cairo.ImageSurface(cairo.Format.ARGB32, *box.size()) for _ in range(2)]
        if part.is_inside:
            for ground, colour in zip(grounds, ("#fff", "#000")):
                style = f"#{part.slots[0].name}{{{filled(colour)}}}"
                self.draw(ground, box, pieces, part.carriers, style, part.pieces[0])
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
        """A text, an empty line, and all pictures. The text begins with the size of the still one and how many covers
        there are: each has a line, and then each part, which can have two."""
        self.draw_still()
        covers, pictures, lines = [], [], []
        for part in self.parts:
            self.take_out(part)
            self.check_rest(part)
            own = [cover for cover in (part.veil.cover, part.veil.carried) if cover] if part.veil else []
            own = [cover for cover in own if min(self.reach(part, cover.carrier).within(cover.box).size()) > 0]
            covers += [cover for cover in own if cover not in covers]
            is_brief = part.step[0] > brief or part.frames > 8
            # In a small one one sees each pixel
            is_small = part.picture and not is_brief and part.picture.width * part.picture.height < 16_000
            pictures.append((part.picture, is_small, 72 if is_brief else 85))
            lines.append(self.line(part, "{}", [*map(covers.index, own), -1, -1][:2]))
        still, hidden = webp(self.still, 87), [webp(cover.picture, 90, is_exact=True) for cover in covers]
        for coarser in 0, 5, 12, 20:
            parts = [webp(picture, quality - coarser, is_small) if picture else b""
                     for picture, is_small, quality in pictures]
            if sum(map(len, [*lines, still, *hidden, *parts])) < heaviest:
                break
        lines = [line.format(len(part)) for line, part in zip(lines, parts)]
        heads = [f"{len(still)} {len(covers)}"]
        for cover, data in zip(covers, hidden):
            carrier = self.parts.index(cover.carrier) if cover.carrier else -1
            heads.append(" ".join(map(str, [*cover.box[:2], *cover.box.size(), len(data), carrier])))
        return "\n".join(heads + lines).encode() + b"\n\n" + b"".join([still, *hidden, *parts])

    def line(self, part, size, covers):
        """Where it lies, what hides it, what moves it, its point, how far it is ahead of others, and how it moves: all
        in pixels."""
        first = next(number for number, one in enumerate(self.parts) if one.said is part.said)
        middle, ahead = self.around(part), crc32(f"{self.name} {first}".encode()) % 1000 / 1000
        is_camera = not len(part.node)  # else nothing is seen of it
        box = part.box if any(part.box) or is_camera else Box(0, 0, 1, 1)
        carrier = self.parts.index(part.carrier) if part.carrier else -1
        line = [*box[:2], *box.size(), size, *covers, carrier, middle.real, middle.imag, ahead]
        for name in [name for name in words if name in part.said and name != "around"]:
            numbers = [part.frame, part.frames] * (name == "frames") + part.said[name]
            if name == "acts":
                keys = [(when, x * self.scale, y * self.scale, *rest) for when, x, y, *rest in numbers]
                numbers = [*chain(*keys)]
            if name in ("wander", "drift", "depth"):
                numbers[:2] = [way * self.scale for way in numbers[:2]]
            line += [len(numbers), name, *numbers]
        return " ".join(word if isinstance(word, str) else f"{word:g}" for word in line)
