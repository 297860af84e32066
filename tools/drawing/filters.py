"""What a drawing's filter does to a picture that is known already: ten times as quickly as the SVG library, for the few
steps by which a lamp falls on somebody's outline. Others are left to the library."""
from functools import reduce

from PIL import Image, ImageChops, ImageColor, ImageFilter

own_strength = ["0", "0", "0", "1", "0"]


class Unknown(Exception):
    pass


def filtered(picture, light, size):
    """`size`: how many pixels a unit has. A picture in one band is black; colours are as strong as they are seen."""
    if light.get("color-interpolation-filters") != "sRGB":
        raise Unknown
    known = {"SourceGraphic": picture.convert("RGBa"), "SourceAlpha": picture.getchannel("A")}
    last = known["SourceGraphic"]
    for step in light:
        kind, name = step.tag.split("}")[-1], step.get("in")
        if name and name not in known or kind not in steps:
            raise Unknown
        last = steps[kind](known[name] if name else last, step, size, known)
        known[step.get("result")] = last
    return coloured(last).convert("RGBA")


def coloured(picture):
    return picture if picture.mode == "RGBa" else Image.merge("RGBa", [Image.new("L", picture.size)] * 3 + [picture])


def strength(picture):
    return picture if picture.mode == "L" else picture.getchannel("a")


def offset(picture, step, size, known):
    x, y = (float(step.get(way, 0)) * size for way in ("dx", "dy"))
    return picture.transform(picture.size, Image.AFFINE, (1, 0, -x, 0, 1, -y), Image.BILINEAR)


def blur(picture, step, size, known):
    across, *down = (float(one) * size for one in step.get("stdDeviation").replace(",", " ").split())
    if not down or down[0] == across:
        return picture.filter(ImageFilter.GaussianBlur(across))
    # The library here blurs both ways alike: so the picture is made narrower for it
    wide, high = picture.size
    narrow = picture.resize((max(1, round(wide * down[0] / across)), high), Image.BILINEAR)
    return narrow.filter(ImageFilter.GaussianBlur(down[0])).resize((wide, high), Image.BILINEAR)


def flood(picture, step, size, known):
    part = float(step.get("flood-opacity", 1))
    colour = *ImageColor.getrgb(step.get("flood-color", "#000000"))[:3], 255
    return Image.new("RGBa", picture.size, tuple(round(one * part) for one in colour))


def composite(picture, step, size, known):
    other = strength(known[step.get("in2")])
    if step.get("operator") not in ("in", "out"):
        raise Unknown
    through = other if step.get("operator") == "in" else ImageChops.invert(other)
    return ImageChops.multiply(coloured(picture), Image.merge("RGBa", [through] * 4))


def over(below, picture):
    through = ImageChops.invert(strength(picture))
    return ImageChops.add(picture, ImageChops.multiply(below, Image.merge("RGBa", [through] * 4)))


def merge(picture, step, size, known):
    if any(one.get("in") not in known for one in step):
        raise Unknown
    return reduce(over, [coloured(known[one.get("in")]) for one in step])


def keeps_strength(matrix):
    return matrix.get("type", "matrix") == "matrix" and matrix.get("values", "").split()[-5:] == own_strength


def colours(picture, step, size, known):
    values = step.get("values", "").split()
    if len(values) != 20 or not keeps_strength(step) or any(float(values[i]) for i in (3, 8, 13)):
        raise Unknown
    rows = [float(values[5 * row + i]) * (255 if i == 4 else 1) for row in range(3) for i in (0, 1, 2, 4)]
    plain = coloured(picture).convert("RGBA")
    changed = plain.convert("RGB").convert("RGB", rows)
    return Image.merge("RGBA", [*changed.split(), plain.getchannel("A")]).convert("RGBa")


steps = {"feOffset": offset, "feGaussianBlur": blur, "feFlood": flood, "feComposite": composite, "feMerge": merge,
         "feColorMatrix": colours}
