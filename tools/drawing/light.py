"""Light on things. One drawn flat gets an edge towards the lamp, shade on the other side and a shadow, all from its
own outline: that turns many drawings into one place. What lies loose in a room is lit by itself, what is strewn in a
search with regard to what it stands on and to what lies before it."""
import math
import random
import re
from functools import cached_property

import cairo
from PIL import Image, ImageChops, ImageFilter, ImageStat

from .assembly import shapes_of
from .render import zoom
from .scene_files import field_origin
from .svg import number_list, view_box, without


def margin(width, height):
    """So far the picture of a lit thing reaches beyond it on each side, for its shadow. The game knows it, too."""
    return max(width, height) / 4


# From bottom to top: the shadow behind the thing, its colours by the lamp's distance, shade inside the far
# edge, light on the near one.
FILTER = """<filter id="lit" color-interpolation-filters="sRGB">
<feGaussianBlur in="SourceAlpha" stdDeviation="{blur:.2f}" result="blurred"/>
<feOffset dx="{cast_x:.2f}" dy="{cast_y:.2f}" result="behind"/>
<feFlood flood-opacity=".5"/><feComposite in2="behind" operator="in" result="shadow"/>
<feColorMatrix in="SourceGraphic" result="thing"
  values="{red:.3f} 0 0 0 0  0 {green:.3f} 0 0 0  0 0 {blue:.3f} 0 0  0 0 0 1 0"/>
<feOffset in="blurred" dx="{shade_x:.2f}" dy="{shade_y:.2f}" result="near"/>
<feFlood flood-color="#0b1118" flood-opacity=".25"/><feComposite in2="near" operator="out" result="shade"/>
<feOffset in="SourceAlpha" dx="{edge_x:.2f}" dy="{edge_y:.2f}" result="away"/>
<feComposite in="SourceAlpha" in2="away" operator="out"/><feGaussianBlur stdDeviation=".8" result="edge"/>
<feFlood flood-color="#ffdf9a" flood-opacity="{warmth:.2f}"/><feComposite in2="edge" operator="in" result="light"/>
<feMerge><feMergeNode in="thing"/><feMergeNode in="shade"/><feMergeNode in="light"/></feMerge>
<feComposite in2="SourceAlpha" operator="in" result="lit"/>
<feMerge><feMergeNode in="shadow"/><feMergeNode in="lit"/></feMerge></filter>"""


def light(size, way):
    """The filter for a thing of that size; `way` leads to it from the lamp."""
    far = math.hypot(*way) + 1
    dx, dy, near = way[0] / far, way[1] / far, math.exp(-((far / 480) ** 2))
    return FILTER.format(
        blur=1 + size * 0.04, cast_x=dx * size * 0.1, cast_y=(0.045 + max(dy, 0) * 0.06) * size,
        red=0.895 + 0.158 * near, green=0.92 + 0.105 * near, blue=0.972 - 0.014 * near,
        shade_x=-dx * size * 0.1, shade_y=-dy * size * 0.1, edge_x=dx * 2.2, edge_y=dy * 2.2, warmth=0.25 + 0.55 * near)


def moved(shapes, scale, x, y):
    """What lives in them counts in the units of the whole drawing: here it gets another size and place."""
    def fit(said):
        a, b, *seconds = number_list(said[2])
        right, down = (x, y) if said[1] == "around" else (0, 0)
        numbers = a * scale + right, b * scale + down, *seconds
        return f'data-{said[1]}="{",".join(f"{number:g}" for number in numbers)}"'

    return re.sub('data-(around|wander|drift)="([^"]*)"', fit, shapes)


def lit_thing(drawing, node, place):
    """A thing that lies loose in a place, lit by the place's lamp."""
    (x, y), (width, height) = number_list(node.get("at", "0,0")), number_list(node.get("size"))
    origin = field_origin(place.get("name"))
    lamp = [a + b for a, b in zip(number_list(place.get("lamp", "200,0")), origin)]
    angle = float(node.get("ang", 0))  # the thing is turned afterwards, so the lamp turns the other way here
    way = x - lamp[0], y - lamp[1]
    way = (way[0] * math.cos(angle) - way[1] * math.sin(angle), way[0] * math.sin(angle) + way[1] * math.cos(angle))

    head, shapes = shapes_of(drawing, "thing")
    head = without("width|height|xmlns|style", head)  # its own plain shadow goes
    box = view_box(head)
    scale = min(width / box[2], height / box[3])
    edge = margin(width, height)
    shapes = moved(shapes, scale, width / 2 - scale * (box[0] + box[2] / 2), height / 2 - scale * (box[1] + box[3] / 2))
    return (f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{-edge} {-edge} {width + 2 * edge} {height + 2 * edge}">'
            + light(math.sqrt(width * height), way)
            + f'<g filter="url(#lit)"><g transform="translate({width / 2},{height / 2}) scale({scale}) '
              f'translate({-box[0] - box[2] / 2},{-box[1] - box[3] / 2})">'
            + head.replace("<svg", "<g") + f">{shapes}</g></g></g></svg>")


coarse = zoom / 2  # pixels for a unit of what is soft
INK, DARK, WARM = (0.11, 0.07, 0.055), (0.03, 0.045, 0.07), (1, 0.84, 0.64)
FAINTER = [round(value * 0.84) for value in range(256)]


def between(least, number, most):
    return max(least, min(number, most))


def brushwork(size=512):
    """The streaks of a brush, darker and lighter than the colour beneath: without them all things are of one smooth
    matter."""
    dice, tile = random.Random(7), cairo.ImageSurface(cairo.Format.ARGB32, size, size)
    context = cairo.Context(tile)
    context.set_line_cap(cairo.LineCap.ROUND)
    for _ in range(900):
        x, y, long, bent = dice.random() * size, dice.random() * size, dice.uniform(3, 26), dice.uniform(-2, 2)
        context.set_source_rgba(*((0.1, 0.06, 0.05, 0.09) if dice.random() < 0.6 else (1, 0.95, 0.85, 0.05)))
        context.set_line_width(dice.uniform(0.8, 2.2))
        for left, top in ((a, b) for a in (0, size) for b in (0, size)):  # it goes on at the other end
            context.move_to(x - left, y - top)
            context.rel_curve_to(long / 3, bent, long * 2 / 3, bent, long, 0)
        context.stroke()
    pattern = cairo.SurfacePattern(tile)
    pattern.set_extend(cairo.Extend.REPEAT)
    pattern.set_matrix(cairo.Matrix(zoom, 0, 0, zoom, 0, 0))
    return pattern


BRUSHWORK = brushwork()


def fade(pixels, edge):
    """Towards the picture's end, so that nobody sees where it is."""
    context = cairo.Context(pixels)
    context.set_operator(cairo.Operator.DEST_IN)
    for end in (pixels.get_width(), 0), (0, pixels.get_height()):
        across = cairo.LinearGradient(0, 0, *end)
        for place, strength in ((0, 0), (edge / max(end), 1), (1 - edge / max(end), 1), (1, 0)):
            across.add_color_stop_rgba(place, 0, 0, 0, strength)
        context.set_source(across)
        context.paint()


class Soft:
    """How strong something is at each place of a scene, in a box of it."""

    def __init__(self, box, pixels=None):
        self.box = box
        self.pixels = pixels or cairo.ImageSurface(cairo.Format.A8, *(math.ceil(side * coarse) for side in box[2:]))

    def context(self):
        context = cairo.Context(self.pixels)
        context.scale(coarse, coarse)
        context.translate(-self.box[0], -self.box[1])
        return context

    def image(self):
        """With the bytes that fill up its rows."""
        self.pixels.flush()
        size = self.pixels.get_stride(), self.pixels.get_height()
        return Image.frombytes("L", size, bytes(self.pixels.get_data()))

    def like(self, image):
        """With what became of its image."""
        size = self.pixels.get_width(), self.pixels.get_height(), self.pixels.get_stride()
        return Soft(self.box, cairo.ImageSurface.create_for_data(bytearray(image.tobytes()), cairo.Format.A8, *size))

    def blurred(self, radius):
        return self.like(self.image().filter(ImageFilter.GaussianBlur(radius * coarse)))

    def slope(self, right, down, steep):
        """Where it rises in this direction, as if its strength were a height."""
        right, down, image = round(right * coarse), round(down * coarse), self.image()
        ahead, back = ImageChops.offset(image, -right, -down), ImageChops.offset(image, right, down)
        return self.like(ImageChops.subtract(ahead, back, 1 / steep))

    @cached_property
    def bounds(self):
        left, top, right, bottom = (side / coarse for side in self.image().getbbox() or (0, 0, 1, 1))
        return self.box[0] + left, self.box[1] + top, self.box[0] + right, self.box[1] + bottom

    def paint(self, context, strength=1, colour=DARK, by=(0, 0), operator=None):
        """On what is measured in units of the scene."""
        context.save()
        if operator is not None:
            context.set_operator(operator)
        context.translate(self.box[0] + by[0], self.box[1] + by[1])
        context.scale(1 / coarse, 1 / coarse)
        context.set_source_rgba(*colour, strength)
        context.mask_surface(self.pixels)
        context.restore()

    def show(self, context, pattern, strength=1):
        """What the pattern paints there is seen as far as this is there."""
        context.set_source(pattern)
        shown = self
        if strength < 1:
            shown = Soft(self.box)
            self.paint(shown.context(), strength)
        context.save()
        context.translate(*self.box[:2])
        context.scale(1 / coarse, 1 / coarse)
        context.mask_surface(shown.pixels)
        context.restore()


def surface_of(picture):
    return cairo.ImageSurface.create_for_data(bytearray(picture.tobytes()), cairo.Format.ARGB32, *picture.size)


class Lit:
    """A strewn thing in the light of its place. `pixels` show it alone; `frame` leads from the scene to the picture
    that begins at `corner`: what can be pressed has an upright one of its own."""

    def __init__(self, thing, place, pixels, depth, shelter, frame=None, corner=None):
        self.box = box = thing.reach()
        self.pixels, self.depth, self.shelter = pixels, depth, shelter
        self.frame, self.corner = frame or cairo.Matrix(), corner or box[:2]
        self.size, self.has_shadow = math.sqrt(thing.width * thing.height), thing.has_shadow()
        self.margin = margin(thing.width, thing.height)
        self.is_flat = "printed" in thing.how
        self.lamp, self.glow, self.boards = place["lamp"], place.get("glow", WARM), place.get("boards", ())
        self.horizon, = place.get("horizon", [None])  # a place seen from above has none: there everything lies
        self.stands = not thing.how and self.horizon is not None
        self.grain = math.radians(thing.angle + 90 * (thing.height > thing.width))  # streaks run along it
        middle = box[0] + box[2] / 2, box[1] + box[3] / 2
        way = middle[0] - self.lamp[0], middle[1] - self.lamp[1]
        self.far = math.hypot(*way) + 1
        self.away = way[0] / self.far, way[1] / self.far

    def on(self, pixels):
        """To paint there by the units of the scene."""
        context = cairo.Context(pixels)
        context.scale(zoom, zoom)
        context.translate(-self.corner[0], -self.corner[1])
        context.transform(self.frame)
        return context

    @cached_property
    def outline(self):
        outline = Soft(self.box)
        context, back = outline.context(), cairo.Matrix(*self.frame)
        back.invert()
        context.transform(back)
        context.translate(*self.corner)
        context.scale(1 / zoom, 1 / zoom)
        context.set_source_surface(self.pixels)
        context.paint()
        return outline

    @cached_property
    def falls(self):
        """Which way its shadows fall: away from the lamp, and a little down, for the room has light from above, too."""
        x, y = self.away[0], self.away[1] + 0.3
        return x / math.hypot(x, y), y / math.hypot(x, y)

    @cached_property
    def shadow(self):
        """On what is close behind it. It begins where the thing touches that, dark and firm, and grows wide and faint:
        the longer, the thicker the thing and the flatter the light. On the lamp's side there is none."""
        left, top, right, foot = self.outline.bounds
        thick = min(right - left, foot - top, 1.6 * self.area / max(right - left, foot - top))  # a cord's is short
        high, flat_light = 0.25 if self.stands else 0.2 + 0.08 * self.depth, between(0.7, 0.5 + self.far / 600, 1.5)
        far = min((4 + thick * high) * flat_light, 2 + 0.8 * self.margin)
        all_of_it = self.outline.image()
        for part in 0.14, 0.28, 0.58:  # each time as far again as it reaches already
            right, down = (round(way * far * part * coarse) for way in self.falls)
            beyond = ImageChops.offset(all_of_it, right, down)
            beyond = beyond.filter(ImageFilter.GaussianBlur(far * part * 0.3 * coarse))
            all_of_it = ImageChops.lighter(all_of_it, beyond.point(FAINTER))
        return self.outline.like(all_of_it)

    @cached_property
    def on_things(self):
        """The more lies before a thing, the darker that is."""
        shadow = Soft(self.box)
        if self.has_shadow:
            self.shadow.paint(shadow.context(), 0.85)
            fade(shadow.pixels, 6 * coarse)
        return shadow

    @cached_property
    def on_ground(self):
        """What hangs or lies throws it on what is behind it; what stands on its shelf or the floor, and on a wall only
        close by."""
        shadow = Soft(self.box)
        if not self.has_shadow:
            return shadow
        context = shadow.context()
        if not self.stands:
            self.shadow.paint(context, 0.8)
            fade(shadow.pixels, 6 * coarse)
            return shadow
        left, top, right, foot = self.outline.bounds
        high, below = foot - top, foot - self.horizon
        if wall := between(0, 1 - below / 260, 1):
            self.shadow.paint(context, 0.8 * wall)

        # It lies the flatter, the nearer its ground is to the horizon, and comes forward from a lamp in the picture.
        flat, aside = between(0.05, below / 900, 0.34), self.away[0] * 0.55
        lying, forward = Soft(self.box), flat if self.lamp[1] > 0 else -flat
        across = lying.context()
        across.transform(cairo.Matrix(1, 0, -aside, -forward, aside * foot, foot + forward * foot))
        fading = cairo.LinearGradient(0, foot, 0, foot - high)
        for end, strength in ((0, 1), (0.4, 0.65), (1, 0)):
            fading.add_color_stop_rgba(end, 0, 0, 0, strength)
        self.outline.show(across, fading)
        lying.blurred(1 + self.size * 0.022).paint(context, 0.9)

        contact = Soft(self.box)
        line = contact.context()
        line.rectangle(left, foot - 3 - high * 0.1, right - left, high)
        line.clip()
        self.outline.paint(line)
        contact.blurred(1 + self.size * 0.008).paint(context, 0.95, by=(self.away[0] * 2, 1.5 + self.size * 0.01))
        fade(shadow.pixels, 10 * coarse)
        return shadow

    def image(self):
        """In the order of its bytes: blue first."""
        self.pixels.flush()
        size = self.pixels.get_width(), self.pixels.get_height()
        return Image.frombytes("RGBA", size, bytes(self.pixels.get_data()))

    def coloured(self, red, green, blue):
        """The same in that light."""
        table = [min(255, int(value * gain + 0.5)) for gain in (blue, green, red, 1) for value in range(256)]
        lit = self.image().point(table)
        strength = lit.getchannel("A")  # no colour can be stronger than its pixel
        return surface_of(ImageChops.darker(lit, Image.merge("RGBA", [strength] * 4)))

    def pattern(self, context, pixels):
        """Of its own size, wherever the context's units begin."""
        pattern = cairo.SurfacePattern(pixels)
        pattern.set_matrix(context.get_matrix())
        return pattern

    @cached_property
    def area(self):
        return sum(self.outline.image().histogram()[128:]) / coarse ** 2

    @cached_property
    def is_round(self):
        """From 0 to 1, by how much of its box it fills."""
        left, top, right, foot = self.outline.bounds
        wide, high = right - left, foot - top
        filled = self.area / (wide * high)
        return between(0, 1 - abs(filled - 0.76) / 0.12, 1) * between(0, 2.4 - max(wide, high) / min(wide, high), 1)

    def under(self, x, top):
        """The board above it and how dark it is there, if there is one. What is higher stands before it."""
        boards = sorted(y for left, right, y in self.boards if left < x < right and y < top + 24)
        return [(y, between(0, 1 + (top - y) / 24, 1) * (0.95 if self.lamp[1] < y else 0.4)) for y in boards[-1:]]

    def shine(self):
        """Gives it the colours of its distance, and a bright and a dark side. What is printed has none."""
        if self.is_flat:
            return self
        near, closer = math.exp(-((self.far / 480) ** 2)), self.depth - 0.5
        bands = zip(self.glow, (0.8, 0.86, 0.97), (0.36, 0.3, 0.18))
        self.pixels = self.coloured(*(far + near * (glow - 0.64) + closer * change for glow, far, change in bands))
        context = self.on(self.pixels)
        context.set_operator(cairo.Operator.ATOP)
        dark = self.pattern(context, self.coloured(0.26, 0.3, 0.42))
        bright = self.pattern(context, self.coloured(*(0.4 + 1.2 * glow for glow in self.glow)))

        beyond = max(0, -self.lamp[1])  # a lamp above the picture is as far from everything
        light = math.exp(-(((self.far - beyond) / 420) ** 2)) * (1 - 0.75 * self.shelter) * (0.6 if beyond else 1)
        shade = between(0, self.far / self.size - 0.4, 1)  # the lamp itself has none
        left, top, right, foot = self.outline.bounds
        middle, reach = ((left + right) / 2, (top + foot) / 2), self.size * 0.6
        across = [side + way * reach * end for end in (-1, 1) for side, way in zip(middle, self.away)]
        from_below = 0.66 if self.stands else 0.2 if self.horizon is None else 0.4
        for pattern, line, *ends in (
                (bright, across, (0.1, 0.85 * light), (0.75, 0)),
                (dark, across, (0.45, 0), (1, shade * (0.2 + 0.5 * light))),
                (dark, (0, foot + 4, 0, foot - 8 - 0.5 * (foot - top)), (0, shade * from_below), (1, 0)),
                *((dark, (0, y, 0, y + 115), (0, strength), (1, 0)) for y, strength in self.under(middle[0], top))):
            fall = cairo.LinearGradient(*line)
            for end, strength in ends:
                fall.add_color_stop_rgba(end, 0, 0, 0, strength)
            context.set_source(pattern)
            context.mask(fall)

        context.save()
        context.rotate(self.grain)
        context.set_source(BRUSHWORK)
        context.paint()
        context.restore()

        # It bulges: what turns to the lamp is bright, what turns away is dark. A wire has no such sides
        bulge, reach = self.outline.blurred(1 + self.size * 0.11), self.size * 0.1
        thick = between(0, (ImageStat.Stat(bulge.image(), self.outline.image()).mean[0] / 255 - 0.35) / 0.4, 1)
        in_light, in_shade = light * thick * (0.5 + 0.5 * self.is_round), shade * (0.4 + 0.6 * thick)
        for pattern, end, strength in (dark, -1, in_shade), (bright, 1, in_light):
            bulge.slope(*(end * way * reach for way in self.away), 2).show(context, pattern, strength)
        firm = Soft(self.box)  # only glass lets more light through
        for _ in range(2):
            self.outline.paint(firm.context(), operator=cairo.Operator.ADD)
        firm.paint(context, operator=cairo.Operator.DEST_IN)
        self.edge(light)
        return self

    def edge(self, light):
        """The ink round it is heavier where it turns away from the lamp, and runs into its shadow there. Where it turns
        to the lamp there is a line of light instead: a dark one all round would part it from its place. Glass stays
        clear."""
        lit, falls = self.image(), self.frame.transform_distance(*self.falls)
        strength = lit.getchannel("A")

        def moved(units):
            return ImageChops.offset(strength, *(round(way * units * zoom) for way in falls))

        faint = [round(value * (0.25 + 0.55 * light)) for value in range(256)]
        bright = ImageChops.subtract(strength, moved(1.5)).point(faint)
        lit.paste(tuple(round(255 * part * (0.45 + 0.4 * light)) for part in self.glow[::-1]) + (255,), mask=bright)
        line = ImageChops.subtract(moved(1.1), strength)
        ink = Image.merge("RGBA", [line.point(lambda value, part=part: value * part) for part in (*INK[::-1], 1)])
        self.pixels = surface_of(ImageChops.add(lit, ink))


def lay(context, pixels, x=0, y=0, operator=cairo.Operator.OVER):
    """On a picture with the same frame, from this pixel on."""
    context.save()
    context.identity_matrix()
    context.set_operator(operator)
    context.set_source_surface(pixels, x, y)
    context.paint()
    context.restore()
