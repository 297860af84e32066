"""How strong a picture is at each place, and what follows from that."""
from PIL import Image, ImageChops


def strongest(image):
    if image.mode == "L":
        return image
    bands = image.split()
    return ImageChops.lighter(ImageChops.lighter(*bands[:2]), ImageChops.lighter(*bands[2:]))


def spread(image, far=2):
    """Each pixel is as strong as the strongest within so many pixels. The library's filter takes six times as long."""
    wide, high = image.size
    for x, y in ((1, 0), (0, 1)):
        image = image.crop((-far * x, -far * y, wide + far * x, high + far * y))
        for step in {2: (1, 2, 1), 4: (1, 2, 4, 1), 6: (1, 2, 4, 5)}[far]:
            right, down = x * step, y * step
            image = ImageChops.lighter(image, image.crop((right, down, image.width + right, image.height + down)))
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
            edge = larger.crop((0, row, larger.width, row + 1))
            larger.paste(edge.resize((larger.width, size), Image.NEAREST), (0, at))
    return larger


def seen_through(light):
    """Where one sees what moves behind, and the most light near each pixel."""
    near = spread(light)  # also where half a pixel is covered
    far = spread(near)
    # What hides all, or is small, may end softly; a glow is soft throughout, and what is behind its middle is seen.
    is_opaque, is_steep = full(light, 0, 2), full(ImageChops.subtract(far, light), 65)
    brightest = Image.composite(far, near, ImageChops.lighter(spread(is_opaque, 4), is_steep))
    seen = full(ImageChops.subtract(light, brightest.point(lambda value: value // 2)))
    # The edge of what is large and one sees through isn't darker than the rest of it.
    inner = ImageChops.invert(spread(ImageChops.invert(far), 6))
    as_clear = full(ImageChops.subtract(light.point(lambda value: value * 5 // 4), inner))
    return ImageChops.lighter(seen, ImageChops.darker(as_clear, full(inner, 3))), brightest


def full(strength, least=1, most=255):
    """White where it is so strong."""
    return strength.point(lambda value: 255 * (least <= value <= most))


def where(strength, image):
    return Image.composite(image, Image.new(image.mode, image.size), full(strength))


def every(strength):
    return Image.merge("RGBa", [strength] * 4)
