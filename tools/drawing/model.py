"""Asks the program that models people, hands and sleeves (tools/people/model) for pictures."""
import re
import subprocess
from os import SEEK_CUR

from PIL import Image

from .files import BrokenDrawing, game, people

program, models = game / "build/people", people / "models"


def ask(*orders):
    """What it answers."""
    done = subprocess.run([program], input="\n".join(orders), capture_output=True, text=True)
    if done.returncode:
        raise BrokenDrawing(f"{program.relative_to(game)}: {done.stderr.strip() or done.returncode}")
    return done.stdout


def picture_in(file, size=None, number=0):
    """The whole, or one of several of that size, which stand there below each other. None: there is nothing."""
    with open(file, "rb") as raw:
        head = b"".join(iter(raw.readline, b"ENDHDR\n"))
        wide, high = size or map(int, re.findall(rb"(?:WIDTH|HEIGHT) (\d+)", head))
        raw.seek(number * wide * high * 4, SEEK_CUR)
        pixels = raw.read(wide * high * 4)
    return Image.frombytes("RGBA", (wide, high), pixels) if pixels else None
