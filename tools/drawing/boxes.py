"""Upright boxes in a picture, and what points reach."""
import cmath
from math import ceil, floor

directions = [cmath.rect(1, number * cmath.pi / 8) for number in range(16)]


class Box(tuple):
    """Left, top, right and bottom in pixels."""

    def __new__(cls, *sides):
        return super().__new__(cls, sides)

    def size(self):
        return self[2] - self[0], self[3] - self[1]

    def pixels(self):
        return (self[2] - self[0]) * (self[3] - self[1])

    def corners(self):
        return [complex(x, y) for x in self[::2] for y in self[1::2]]

    def grown(self, x, y):
        return Box(self[0] - x, self[1] - y, self[2] + x, self[3] + y)

    def moved(self, x, y):
        return Box(self[0] + x, self[1] + y, self[2] + x, self[3] + y)

    def at_least(self, side):
        return Box(*self[:2], max(self[2], self[0] + ceil(side)), max(self[3], self[1] + ceil(side)))

    def within(self, other):
        return Box(*map(max, self[:2], other[:2]), *map(min, self[2:], other[2:]))


def around(points):
    across, down = [point.real for point in points], [point.imag for point in points]
    return Box(floor(min(across)), floor(min(down)), ceil(max(across)), ceil(max(down)))


def outermost(points):
    """Enough of them to tell how far they reach, also when they are turned."""
    found, places = set(), [(point.real, point.imag) for point in points]
    for way in directions:
        across, down = way.real, way.imag
        far = [x * across - y * down for x, y in places]
        found.add(points[far.index(max(far))])
    return found
