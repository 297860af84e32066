"""Pictures that are made for a drawing and shown by it. Its text has only their names, which are the same each time: what the SVG
library draws itself is packed for it."""
import re
from base64 import b64encode
from hashlib import blake2b
from io import BytesIO

import cairo
from PIL import Image

pictures, start = {}, "data:embedded,"


def embed(picture):
    """Returns its address."""
    place = start + blake2b(repr(picture.size).encode() + picture.tobytes(), digest_size=12).hexdigest()
    pictures[place] = picture
    return place


def forget():
    """When the drawing is done."""
    pictures.clear()


def with_pictures(text):
    def packed(place):
        out = BytesIO()
        pictures[place[0]].save(out, "png", compress_level=0)
        return f"data:image/png;base64,{b64encode(out.getvalue()).decode()}"

    return re.sub(rf"{start}\w+", packed, text)


class Flat:
    """Such a picture, and where its pixels lie in the drawing: it can be laid there without the library."""

    def __init__(self, picture, place):
        self.picture, self.place, self.pixels = picture, place, None

    def is_upright(self):
        return self.place.xy == self.place.yx == 0

    def upright(self):
        """As it is seen, and its corner and the size of its pixels in units."""
        (wide, high), place, picture = self.picture.size, self.place, self.picture
        for size, way in ((place.xx, Image.FLIP_LEFT_RIGHT), (place.yy, Image.FLIP_TOP_BOTTOM)):
            picture = picture.transpose(way) if size < 0 else picture
        corner = place.x0 + min(0, place.xx) * wide, place.y0 + min(0, place.yy) * high
        return picture.convert("RGBa"), corner, (abs(place.xx), abs(place.yy))

    def lay(self, pixels, view):
        """`view` leads from units to these pixels."""
        if not self.pixels:
            data = bytearray(self.picture.convert("RGBa").tobytes("raw", "BGRa"))
            self.pixels = cairo.ImageSurface.create_for_data(data, cairo.Format.ARGB32, *self.picture.size)
        context = cairo.Context(pixels)
        context.set_matrix(self.place * view)
        context.set_source_surface(self.pixels)
        context.paint()
