"""Pictures that a drawing shows, which are laid there without the SVG library: that takes a tenth of the time. Of those
that are made for a drawing its text has only the names, which are the same each time: what the library draws itself is
packed for it."""
import re
from base64 import b64decode, b64encode
from hashlib import blake2b
from io import BytesIO
from urllib.parse import unquote, urlsplit

import cairo
from PIL import Image

pictures, start, packed_start = {}, "data:embedded,", "data:image/png;base64,"


def embed(picture):
    """Returns its address."""
    place = start + blake2b(repr(picture.size).encode() + picture.tobytes(), digest_size=12).hexdigest()
    pictures[place] = picture.convert("RGBa")
    return place


def strong(picture):
    """Each colour is as strong as it is seen."""
    return picture if picture.mode == "RGBa" else picture.convert("RGBA").convert("RGBa")


def forget():
    """When the drawing is done."""
    pictures.clear()


def with_pictures(text):
    def packed(place):
        out = BytesIO()
        pictures[place[0]].convert("RGBA").save(out, "png", compress_level=0)
        return f"data:image/png;base64,{b64encode(out.getvalue()).decode()}"

    return re.sub(rf"{start}\w+", packed, text)


def picture_at(place):
    """What lies in the text itself or in a file is unpacked only when it is needed."""
    if place.startswith(packed_start):
        return Image.open(BytesIO(b64decode(place[len(packed_start):])))
    if place.startswith("file:") and place.endswith(".png"):
        return Image.open(unquote(urlsplit(place).path))
    return pictures.get(place)


def flat(image, space):
    """What an element shows; none for what is no picture, or is fitted into its place."""
    sides = [image.get(side, own) for side, own in {"x": 0, "y": 0, "width": None, "height": None}.items()]
    picture = picture_at(image.get("href", "")) if image.tag.endswith("}image") and None not in sides else None
    if not picture:
        return None
    x, y, wide, high = map(float, sides)
    is_fitted = abs(wide / high * picture.height - picture.width) > 1.5 or "preserveAspectRatio" in image.keys()
    own = cairo.Matrix(xx=wide / picture.width, yy=high / picture.height, x0=x, y0=y)
    return None if is_fitted else Flat(picture, own * space, image.get("href") in pictures)


class Flat:
    """Such a picture, where its pixels lie in the drawing, and whether it was made for it: then there is nothing beside
    it."""

    def __init__(self, picture, place, is_made):
        self.picture, self.place, self.is_made = picture, place, is_made

    def is_upright(self):
        return self.place.xy == self.place.yx == 0

    def upright(self):
        """As it is seen, and its corner and the size of its pixels in units."""
        (wide, high), place, picture = self.picture.size, self.place, self.picture
        for size, way in ((place.xx, Image.FLIP_LEFT_RIGHT), (place.yy, Image.FLIP_TOP_BOTTOM)):
            picture = picture.transpose(way) if size < 0 else picture
        corner = place.x0 + min(0, place.xx) * wide, place.y0 + min(0, place.yy) * high
        return strong(picture), corner, (abs(place.xx), abs(place.yy))

    def corners(self):
        """Of what is seen of it, in its own pixels."""
        left, top, right, bottom = strong(self.picture).getbbox() or (0, 0, 0, 0)
        return [(x, y) for x in (left, right) for y in (top, bottom)]

    def lay(self, pixels, view):
        """`view` leads from units to these pixels."""
        data = bytearray(strong(self.picture).tobytes("raw", "BGRa"))
        own = cairo.ImageSurface.create_for_data(data, cairo.Format.ARGB32, *self.picture.size)
        context = cairo.Context(pixels)
        context.set_matrix(self.place * view)
        context.set_source_surface(own)
        context.paint()
