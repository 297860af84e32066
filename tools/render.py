"""Turns SVG into PNG with the system's library. It is called in this process, since most drawings are small:
starting a program for each would take longer than drawing it."""
import fcntl
import io
import re
from base64 import b64encode
from functools import cache
from hashlib import sha256
from pathlib import Path
from urllib.parse import unquote, urlsplit
from zlib import Z_RLE

import cairo
import gi
from PIL import Image

import embedded
import near
from arms import shows_arms, with_arms
from models import with_flipbooks

gi.require_version("Rsvg", "2.0")
from gi.repository import GLib, Rsvg

assets = Path(__file__).resolve().parent.parent / "assets"
zoom = 1.5  # pixels for a unit
tools = max(file.stat().st_mtime for file in Path(__file__).parent.glob("[!.]*.py"))
shared = assets.parent / "build/shared"


class BrokenDrawing(Exception):
    """Or another file that a picture is made from."""


def text_of(file):
    try:
        text = file.read_text()
    except UnicodeDecodeError as fault:
        raise BrokenDrawing(f"{file.relative_to(assets.parent)} isn't UTF-8: {fault}")
    text = near.drawn_once(file).read_text() if near.is_modelled(text) else text
    text = with_flipbooks(text) if "data-does" in text else text
    return with_arms(text, file) if shows_arms(text) else text


def size_of(svg):
    head = (re.search(r"<svg[^>]*>", svg) or [""])[0]
    own = [re.search(rf'\s{side}="([\d.]+)(px)?"', head) for side in ("width", "height")]
    if all(own):
        return [float(side[1]) for side in own]
    box = re.search(r'viewBox="([^"]+)"', head)
    if not box:
        raise BrokenDrawing("neither a size nor a viewBox")
    return [float(number) for number in box[1].replace(",", " ").split()[2:]]


def unbounded(svg):
    """A filter's own region is measured without the width of lines, and cuts them, glows and shadows off."""
    region = ' filterUnits="userSpaceOnUse" x="-9999" y="-9999" width="19999" height="19999"'
    return re.sub(r"<filter\b([^>]*)", lambda head: "<filter" + re.sub(r'\s(filterUnits|x|y|width|height)="[^"]*"', "", head[1]) + region, svg)


def shows_others(drawing):
    return drawing.suffix == ".svg" and re.search(r'<(image|use)[^>]* href="[^#"]+\.svg', drawing.read_text(errors="replace")) is not None


@cache
def used(drawing, part):
    """Where a drawing finds another one, or a part of it. One that itself uses others is a picture already: the library looks no deeper."""
    if not part and shows_others(drawing):
        return f"data:image/png;base64,{b64encode(drawn_once(drawing)).decode()}"
    if drawing.suffix == ".svg" and near.is_modelled(drawing.read_text(errors="replace")):
        return near.drawn_once(drawing).as_uri()
    return drawing.as_uri()  # the folder of the game can have any name


def drawn_once(drawing, text=None, draw=None):
    """As PNG. Also for who knows its text already, and how it is drawn."""
    from living import picture_of  # which needs this file, too
    text = text or with_others(drawing)
    sources = [Path(unquote(urlsplit(other).path)) for other in re.findall(r'href="(file:[^#"]+)', text)]
    return kept(drawing, (text, [source.exists() and source.stat().st_mtime for source in sources]), lambda: png_of(draw() if draw else picture_of(text)))


def kept(name, made_of, draw):
    """Many drawings show the same room or the same head, and each process draws some of them: what one has drawn the others take."""
    place = sha256(str(name).encode()).hexdigest()[:16]
    picture = shared / f"{place}.{sha256(repr((tools, made_of)).encode()).hexdigest()[:16]}.png"
    shared.mkdir(parents=True, exist_ok=True)
    with open(shared / f"{place}.lock", "a") as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)
        if not picture.exists():
            save(draw(), picture)
            for old in {*shared.glob(f"{place}.*.png")} - {picture}:
                old.unlink()
        return picture.read_bytes()


def with_others(drawing):
    """The text of a drawing with what it uses, which can lie in any folder of the assets."""
    text = re.sub(r'href="(?!data:)([^#"]+)(?=(#?))', lambda other: f'href="{used((drawing.parent / other[1]).resolve(), other[2])}', text_of(drawing))
    return near.with_pictures(text)


class Parsed:
    """A text that is read once and drawn often: the whole, or one of its elements."""

    def __init__(self, text):
        self.handle, self.style = Rsvg.Handle.new_with_flags(Rsvg.HandleFlags.FLAG_UNLIMITED), ""
        self.handle.set_base_uri((assets.parent / "a drawing").as_uri())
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
    """The pixels of a text or a file."""
    text = with_others(svg) if isinstance(svg, Path) else svg
    pixels = cairo.ImageSurface(cairo.Format.ARGB32, *(max(1, round(side * zoom)) for side in size_of(text)))
    Parsed(text).draw(pixels)
    return pixels


def image_of(pixels):
    """Each colour is as strong as it is seen."""
    size = pixels.get_width(), pixels.get_height()
    return Image.frombuffer("RGBa", size, bytes(pixels.get_data()), "raw", "BGRa", pixels.get_stride(), 1)


def png_of(pixels):
    """Packed less tightly: that takes a quarter of the time."""
    pixels.flush()
    out, image = io.BytesIO(), image_of(pixels).convert("RGBA")
    is_opaque = image.getchannel("A").getextrema()[0] == 255
    (image.convert("RGB") if is_opaque else image).save(out, "png", compress_level=1, compress_type=Z_RLE)
    return out.getvalue()


def webp(image, quality, is_exact=False):
    """At 90 nobody sees a difference, not even in dark corners. More thorough methods take three times as long for a thirtieth."""
    out = io.BytesIO()
    image.convert("RGBA").save(out, "webp", lossless=is_exact, quality=quality, method=1 if is_exact else 2)
    return out.getvalue()


def png(svg, zoom=zoom):
    return png_of(surface(svg, zoom))


def image(png, x, y, width, height):
    """A picture as a part of another drawing."""
    return (f'<image x="{x:g}" y="{y:g}" width="{width:g}" height="{height:g}" '
            f'href="data:image/png;base64,{b64encode(png).decode()}"/>')


def save(data, picture):
    """The picture appears whole or not at all. What was broken off is written over the next time."""
    fresh = picture.with_name(f"{picture.name}.new")
    picture.parent.mkdir(parents=True, exist_ok=True)
    fresh.write_bytes(data)
    fresh.replace(picture)


def draw(svg, picture):
    save(png(svg), picture)
