"""Light on things. One drawn flat gets an edge towards the lamp, shade on the other side and a shadow behind,
all from its own outline: that turns many drawings into one place."""
import math
import re

from drawings import field_origin, number_list, shapes_of, view_box


def margin(width, height):
    """So far the picture of a lit thing reaches beyond it on each side, for its shadow. The game knows it, too."""
    return max(width, height) / 4


# From bottom to top: the shadow behind the thing, its colours by the lamp's distance, shade inside the far
# edge, light on the near one.
FILTER = """<filter id="lit{n}" color-interpolation-filters="sRGB">
<feGaussianBlur in="SourceAlpha" stdDeviation="{blur:.2f}" result="blurred"/>
<feOffset dx="{cast_x:.2f}" dy="{cast_y:.2f}" result="behind"/><feFlood flood-opacity="{cast}"/><feComposite in2="behind" operator="in" result="shadow"/>
<feColorMatrix in="SourceGraphic" values="{red:.3f} 0 0 0 0  0 {green:.3f} 0 0 0  0 0 {blue:.3f} 0 0  0 0 0 1 0" result="thing"/>
<feOffset in="blurred" dx="{shade_x:.2f}" dy="{shade_y:.2f}" result="near"/><feFlood flood-color="#0b1118" flood-opacity="{shade}"/><feComposite in2="near" operator="out" result="shade"/>
<feOffset in="SourceAlpha" dx="{edge_x:.2f}" dy="{edge_y:.2f}" result="away"/><feComposite in="SourceAlpha" in2="away" operator="out"/><feGaussianBlur stdDeviation=".8" result="edge"/>
<feFlood flood-color="#ffdf9a" flood-opacity="{warmth:.2f}"/><feComposite in2="edge" operator="in" result="light"/>
<feMerge><feMergeNode in="thing"/><feMergeNode in="shade"/><feMergeNode in="light"/></feMerge><feComposite in2="SourceAlpha" operator="in" result="lit"/>
<feMerge><feMergeNode in="shadow"/><feMergeNode in="lit"/></feMerge></filter>"""


def light(n, size, way, cast=0.55, shade=0.6, tint=1):
    """The filter for a thing of that size; `way` leads to it from the lamp."""
    far = math.hypot(*way) + 1
    dx, dy, near = way[0] / far, way[1] / far, math.exp(-((far / 480) ** 2))
    return FILTER.format(
        n=n, blur=1 + size * 0.05, cast=cast, cast_x=dx * size * 0.08, cast_y=(0.03 + max(dy, 0) * 0.05) * size,
        red=1 + tint * (0.45 * near - 0.3), green=1 + tint * (0.3 * near - 0.23), blue=1 - tint * (0.08 + 0.04 * near),
        shade=shade, shade_x=-dx * size * 0.1, shade_y=-dy * size * 0.1, edge_x=dx * 2.2, edge_y=dy * 2.2,
        warmth=0.25 + 0.55 * near)


def moved(shapes, scale, x, y):
    """What lives in them counts in the units of the whole drawing: here it gets another size and place."""
    def fit(said):
        a, b, *seconds = number_list(said[2])
        corner = (x, y) if said[1] == "around" else (0, 0)
        return f'data-{said[1]}="{",".join(f"{number:g}" for number in (a * scale + corner[0], b * scale + corner[1], *seconds))}"'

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
    head = re.sub(r'\s(width|height|xmlns|style)="[^"]*"', "", head)  # its own plain shadow goes
    box = view_box(drawing)
    scale = min(width / box[2], height / box[3])
    edge = margin(width, height)
    shapes = moved(shapes, scale, width / 2 - scale * (box[0] + box[2] / 2), height / 2 - scale * (box[1] + box[3] / 2))
    return (f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="{-edge} {-edge} {width + 2 * edge} {height + 2 * edge}">'
            + light("", math.sqrt(width * height), way, cast=0.5, shade=0.25, tint=0.35)
            + f'<g filter="url(#lit)"><g transform="translate({width / 2},{height / 2}) scale({scale}) '
              f'translate({-box[0] - box[2] / 2},{-box[1] - box[3] / 2})">'
            + head.replace("<svg", "<g") + f">{shapes}</g></g></g></svg>")
