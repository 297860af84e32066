"""Turns a text into pixels with the system's SVG library. It is called in this process, since most drawings are small:
starting a program for each would take longer than drawing it."""
import io
import re
from base64 import b64encode
from zlib import Z_RLE

import cairo
import gi
from PIL import Image

from . import embedded
from .files import BrokenDrawing, game, save
from .svg import number_list, without

gi.require_version("Rsvg", "2.0")
from gi.repository import GLib, Rsvg

zoom = 1.5  # pixels for a unit


def size_of(svg):
    head = (re.search(r"<svg[^>]*>", svg) or [""])[0]
    own = [re.search(rf'\s{side}="([\d.]+)(px)?"', head) for side in ("width", "height")]
    if all(own):
        return [float(side[1]) for side in own]
    box = re.search(r'viewBox="([^"]+)"', head)
    if not box:
        raise BrokenDrawing("neither a size nor a viewBox")
    return number_list(box[1])[2:]


def unbounded(svg):
    """A filter's own region is measured without the width of lines, and cuts them, glows and shadows off."""
    region = ' filterUnits="userSpaceOnUse" x="-9999" y="-9999" width="19999" height="19999"'
    own = "filterUnits|x|y|width|height"
    return re.sub(r"<filter\b[^>]*", lambda head: without(own, head[0]) + region, svg)


class Parsed:
    """A text that is read once and drawn often: the whole, or one of its elements."""

    def __init__(self, text):
        self.handle, self.style = Rsvg.Handle.new_with_flags(Rsvg.HandleFlags.FLAG_UNLIMITED), ""
        self.handle.set_base_uri((game / "a drawing").as_uri())
        try:
            self.handle.write(embedded.with_pictures(unbounded(text)).encode())
            self.handle.close()
        except GLib.Error as fault:
            raise BrokenDrawing(fault.message)

    def restyle(self, style):
        """What an earlier style has set stays, unless this one sets it, too."""
        if self.style != style:
            self.handle.set_stylesheet(style.encode())
            self.style = style

    def draw(self, pixels, element=None, box=None):
        """What is put together before it is drawn ends with the box."""
        left, top, right, bottom = box or (0, 0, pixels.get_width(), pixels.get_height())
        area = Rsvg.Rectangle()
        area.width, area.height = right - left, bottom - top
        context = cairo.Context(pixels)
        context.translate(left, top)
        try:
            self.handle.render_layer(context, element and f"#{element}", area)
        except GLib.Error as fault:
            raise BrokenDrawing(fault.message)


def surface(svg, zoom=zoom):
    pixels = cairo.ImageSurface(cairo.Format.ARGB32, *(max(1, round(side * zoom)) for side in size_of(svg)))
    Parsed(svg).draw(pixels)
    return pixels


def image_of(pixels):
    """Each colour is as strong as it is seen."""
    pixels.flush()
    size = pixels.get_width(), pixels.get_height()
    return Image.frombuffer("RGBa", size, bytes(pixels.get_data()), "raw", "BGRa", pixels.get_stride(), 1)


def png_of(pixels):
    """Packed less tightly: that takes a quarter of the time."""
    out, image = io.BytesIO(), image_of(pixels).convert("RGBA")
    is_opaque = image.getchannel("A").getextrema()[0] == 255
    (image.convert("RGB") if is_opaque else image).save(out, "png", compress_level=1, compress_type=Z_RLE)
    return out.getvalue()


def webp(image, quality, is_exact=False):
    """At 90 nobody sees a difference, not even in dark corners. More thorough methods take three times as long for a
    thirtieth."""
    out = io.BytesIO()
    image.convert("RGBA").save(out, "webp", lossless=is_exact, quality=quality, method=1 if is_exact else 2)
    return out.getvalue()


def png(svg, zoom=zoom):
    return png_of(surface(svg, zoom))


def image(png, x, y, width, height):
    """A picture as a part of another drawing."""
    return (f'<image x="{x:g}" y="{y:g}" width="{width:g}" height="{height:g}" '
            f'href="data:image/png;base64,{b64encode(png).decode()}"/>')


def draw(svg, picture):
    save(png(svg), picture)
