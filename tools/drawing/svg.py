"""What the drawing tools know of SVG itself."""
import re
from math import radians
from xml.etree import ElementTree

import cairo

svg = "http://www.w3.org/2000/svg"
ElementTree.register_namespace("", svg)
ElementTree.register_namespace("xlink", "http://www.w3.org/1999/xlink")


def number_list(text):
    return [float(number) for number in text.replace(",", " ").split()]


def view_box(text):
    return number_list(re.search(r'viewBox="([^"]+)"', text)[1])


def head_of(box, size=None, more=""):
    """Of a drawing that shows this box, in its own size or another one."""
    wide, high = size or box[2:]
    return f'<svg xmlns="{svg}" width="{wide}" height="{high}" viewBox="{" ".join(map(str, box))}"{more}>'


def without(names, head):
    """An element's head without these attributes, such as `width|height`."""
    return re.sub(rf'\s({names})="[^"]*"', "", head)


def matrix_of(transform):
    space = cairo.Matrix()
    for name, numbers in re.findall(r"(\w+)\s*\(([^)]*)\)", transform or ""):
        by = number_list(numbers)
        if name == "rotate":
            x, y = by[1:] or (0, 0)
            own = cairo.Matrix(x0=-x, y0=-y) * cairo.Matrix.init_rotate(radians(by[0])) * cairo.Matrix(x0=x, y0=y)
        elif name == "translate":
            own = cairo.Matrix(x0=by[0], y0=by[1] if by[1:] else 0)
        else:
            own = cairo.Matrix(*by) if name == "matrix" else cairo.Matrix(xx=by[0], yy=by[-1])
        space = own * space
    return space
