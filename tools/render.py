"""Turns SVG into PNG with the system's library. It is called in this process, since most drawings are small:
starting a program for each would take longer than drawing it."""
import ctypes
import os
import re
from base64 import b64encode
from ctypes import POINTER, byref, c_char_p, c_double, c_float, c_int, c_size_t, c_uint32, c_void_p
from functools import cache
from pathlib import Path

assets = Path(__file__).resolve().parent.parent / "assets"
zoom = 1.5  # pixels for a unit


class Box(ctypes.Structure):
    _fields_ = [(side, c_double) for side in ("x", "y", "width", "height")]


class Fault(ctypes.Structure):
    _fields_ = [("domain", c_uint32), ("code", c_int), ("message", c_char_p)]


class BrokenDrawing(Exception):
    """Or another file that a picture is made from."""


def text_of(file):
    try:
        return file.read_text()
    except UnicodeDecodeError as fault:
        raise BrokenDrawing(f"{file.relative_to(assets.parent)} isn't UTF-8: {fault}")


def library(name, **functions):
    """With what each function answers and takes."""
    loaded = ctypes.CDLL(name)
    for function, (answer, *taken) in functions.items():
        getattr(loaded, function).restype, getattr(loaded, function).argtypes = answer, taken
    return loaded


fault_out = POINTER(POINTER(Fault))
Write = ctypes.CFUNCTYPE(c_int, c_void_p, c_void_p, c_uint32)
rsvg = library("librsvg-2.so.2", rsvg_handle_new_with_flags=(c_void_p, c_int), rsvg_handle_set_base_uri=(None, c_void_p, c_char_p),
               rsvg_handle_write=(c_int, c_void_p, c_char_p, c_size_t, fault_out), rsvg_handle_close=(c_int, c_void_p, fault_out),
               rsvg_handle_render_document=(c_int, c_void_p, c_void_p, POINTER(Box), fault_out))
cairo = library("libcairo.so.2", cairo_image_surface_create=(c_void_p, c_int, c_int, c_int), cairo_create=(c_void_p, c_void_p),
                cairo_surface_write_to_png_stream=(c_int, c_void_p, Write, c_void_p), cairo_destroy=(None, c_void_p),
                cairo_surface_destroy=(None, c_void_p))
pixbuf = library("libgdk_pixbuf-2.0.so.0", gdk_pixbuf_new_from_file=(c_void_p, c_char_p, fault_out), gdk_pixbuf_get_pixels=(c_void_p, c_void_p),
                 **{f"gdk_pixbuf_get_{number}": (c_int, c_void_p) for number in ("width", "height", "rowstride", "has_alpha")})
encoders = ("WebPEncodeRGB", "WebPEncodeRGBA")
webp = library("libwebp.so.7", WebPFree=(None, c_void_p),
               **{name: (c_size_t, c_void_p, c_int, c_int, c_int, c_float, POINTER(c_void_p)) for name in encoders})
gobject = library("libgobject-2.0.so.0", g_object_unref=(None, c_void_p))
unlimited, argb = 1, 0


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


@cache
def used(drawing, part):
    """Where a drawing finds another one, or a part of it. One that itself uses others is a picture already: the library looks no deeper."""
    if not part and drawing.suffix == ".svg" and re.search(r'<image[^>]* href="[^#"]+\.svg', text_of(drawing)):
        return f"data:image/png;base64,{b64encode(png(drawing)).decode()}"
    return drawing.as_uri()  # the folder of the game can have any name


def png(svg, zoom=zoom):
    """The picture of a text or a file."""
    if isinstance(svg, Path):  # what it uses can lie in any folder of the assets
        svg = re.sub(r'href="([^#"]+)(?=(#?))', lambda other: f'href="{used((svg.parent / other[1]).resolve(), other[2])}', text_of(svg))
    text = unbounded(svg)
    width, height = (max(1, round(side * zoom)) for side in size_of(text))
    fault, data, parts = POINTER(Fault)(), text.encode(), []
    handle = rsvg.rsvg_handle_new_with_flags(unlimited)
    surface = cairo.cairo_image_surface_create(argb, width, height)
    context = cairo.cairo_create(surface)
    try:
        rsvg.rsvg_handle_set_base_uri(handle, (assets / "a drawing").as_uri().encode())
        if not (rsvg.rsvg_handle_write(handle, data, len(data), byref(fault)) and rsvg.rsvg_handle_close(handle, byref(fault))
                and rsvg.rsvg_handle_render_document(handle, context, Box(0, 0, width, height), byref(fault))):
            raise BrokenDrawing(fault.contents.message.decode())
        cairo.cairo_surface_write_to_png_stream(
            surface, Write(lambda _, part, length: parts.append(ctypes.string_at(part, length)) or 0), None)
        return b"".join(parts)
    finally:
        cairo.cairo_destroy(context)
        cairo.cairo_surface_destroy(surface)
        gobject.g_object_unref(handle)


def image(png, x, y, width, height):
    """A picture as a part of another drawing."""
    return (f'<image x="{x:g}" y="{y:g}" width="{width:g}" height="{height:g}" '
            f'href="data:image/png;base64,{b64encode(png).decode()}"/>')


def save(data, picture):
    """The picture appears whole or not at all."""
    fresh = picture.with_suffix(f".{os.getpid()}")
    picture.parent.mkdir(parents=True, exist_ok=True)
    fresh.write_bytes(data)
    fresh.replace(picture)


def draw(svg, picture):
    save(png(svg), picture)


def pack(picture, packed):
    """A finished picture as WebP. At this quality nobody sees a difference, not even in dark corners."""
    quality, data = 90, c_void_p()
    image = pixbuf.gdk_pixbuf_new_from_file(str(picture).encode(), None)
    try:
        width, height, row, has_alpha = (getattr(pixbuf, f"gdk_pixbuf_get_{number}")(image) for number in ("width", "height", "rowstride", "has_alpha"))
        encode = getattr(webp, encoders[has_alpha])
        length = encode(pixbuf.gdk_pixbuf_get_pixels(image), width, height, row, quality, byref(data))
        save(ctypes.string_at(data, length), packed)
    finally:
        webp.WebPFree(data)
        gobject.g_object_unref(image)
