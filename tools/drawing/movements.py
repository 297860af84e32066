"""What groups of a drawing say of how they move (assets/README.md)."""
import re

from .files import BrokenDrawing

# How many numbers each has: first lengths, angles or parts, then seconds. What blinks comes first: the rest begins anew
# with it.
words = {"blink": 2, "frames": 1, "flicker": 2, "sway": 2, "swell": 2, "wander": 3, "drift": 3, "acts": 0, "depth": 1,
         "around": 2}
moving = {"sway", "swell", "wander", "drift", "acts", "depth"}  # the others stay in their place
# A key of what acts: when, how far from its place, how far turned, how large, how strong, how wide and high
at_rest = [0, 0, 0, 0, 1, 1, 1, 1]


def lives(drawing):
    return re.search(r"\sdata-\w", drawing.read_text(errors="replace")) is not None


def read_keys(value):
    keys = [[float(number) for number in key.split(",")] for key in value.split()]
    keys = [key + at_rest[len(key):] for key in keys]
    times = [key[0] for key in keys]
    if not keys or times != sorted(times) or any(len(key) != len(at_rest) for key in keys):
        raise ValueError
    # Where nothing moves, and afterwards, it is as it is drawn.
    if keys[-1][1:] != at_rest[1:] and keys[-1][5] != 0:
        raise ValueError
    return keys


def read(node):
    """What a group says of its movements."""
    said = {name[5:]: value for name, value in node.items() if name.startswith("data-")}
    for name, value in said.items():
        if name not in words:
            raise BrokenDrawing(f"nothing lives by data-{name}")
        if name == "acts":
            try:
                said[name] = read_keys(value)
            except ValueError:
                raise BrokenDrawing(f'data-acts="{value}" makes no sense') from None
            continue
        try:
            said[name] = numbers = [float(number) for number in value.split(",")]
        except ValueError:
            numbers = []
        makes_sense = len(numbers) == words[name] and all(abs(number) < 1e5 for number in numbers)
        if makes_sense and name not in ("around", "depth"):
            makes_sense = numbers[-1] > 0 and (name != "blink" or numbers[0] > numbers[1])
        if not makes_sense:
            raise BrokenDrawing(f'data-{name}="{value}" makes no sense')
    return said
