#!/usr/bin/python3
"""Every drawing below assets/ becomes a picture below build/pictures/, half as large again as on the game field.
Things that lie loose in a place are lit by its lamp. Beside a picture lies what lives in it (living.py).

  pictures.py           leaves an empty file for each picture that is still to be drawn; quick
  pictures.py --draw    started by the game: draws these, first what it names on its standard input, then the
                        rest, nearest first. A line for each drawing that is broken; it shows that object by its look
  pictures.py --pack    draws what is still to come, and lays all into build/packed/pictures for players: small, as WebP
  pictures.py --check   tries the drawings only, small; exit code 1 when one is broken"""
import argparse
import multiprocessing
import os
import queue
import re
import sys
import threading
from concurrent.futures import ThreadPoolExecutor
from contextlib import suppress
from functools import cache
from itertools import chain
from pathlib import Path
from typing import Callable, NamedTuple

import drawings
import light
import living
from render import BrokenDrawing, assets, draw, pack, png, save
from scenes import BACK, Layout

pictures = assets.parent / "build/pictures"
packed_pictures = assets.parent / "build/packed/pictures"
drawn = "[!.]*.svg"  # an editor hides its own files among them
processors = len(os.sched_getaffinity(0))
forks = multiprocessing.get_context("fork")
tools = max(file.stat().st_mtime for file in Path(__file__).parent.glob("[!.]*.py"))


class Job(NamedTuple):
    picture: Path
    changed: float  # when the last of its sources was
    drawing: Path
    svg: Callable

    def draw(self):
        try:
            svg = self.svg()
            if svg is self.drawing and living.lives(svg):
                picture, parts = living.take_apart(svg)
                save(parts, living.parts_of(self.picture))
                save(picture, self.picture)
            else:
                living.parts_of(self.picture).unlink(missing_ok=True)
                draw(svg, self.picture)
        except Exception as fault:  # whatever a text that makes no sense may lead to
            raise BrokenDrawing(f"broken drawing {self.drawing.relative_to(assets.parent)}: {fault}")

    def is_done(self):
        return self.picture.exists() and self.picture.stat().st_size > 0 and age(self.picture) > self.changed


def age(file):
    """Since when it lies there as it is: an older drawing that is put back keeps the time of its last change."""
    return file.stat().st_ctime if file.exists() else 0


@cache
def uses(drawing):
    text = drawing.read_text(errors="replace") if drawing.exists() else ""
    return [(drawing.parent / other).resolve() for other in re.findall(r'href="([^#"]+\.svg)', text)]


def source_age(drawing):
    """Of the drawing, of those that it uses, and of what these use."""
    sources = [drawing]
    for source in sources:  # which grow meanwhile
        sources += [other for other in uses(source) if other not in sources]
    return max(map(age, sources))


def loose_things(folder):
    """What can be taken shows the drawing of its item."""
    scene = drawings.scene_of(folder)
    for place in [] if scene is None else scene:
        for node in place.iter():
            drawing = drawings.drawing_of(folder, node) if node.get("look") == "card" else None
            if drawing and drawing.name.startswith("inv_") and node.get("size"):
                yield node, drawing, place


def jobs(folder):
    """All pictures that are made from a folder of assets."""
    made = pictures / folder.relative_to(assets)
    for drawing in sorted(folder.glob(drawn)):
        yield Job(made / f"{drawing.stem}.png", max(tools, source_age(drawing)), drawing, lambda d=drawing: d)
    if folder.parent.parent == assets / "levels":
        for node, drawing, place in loose_things(folder):
            changed = max(tools, age(folder / f"{folder.name}.xml"), source_age(drawing))
            yield Job(made / f"{node.get('name')}.lit.png", changed, drawing,
                      lambda d=drawing, n=node, p=place: light.lit_thing(d, n, p))
    if (folder / "layout.txt").exists():
        yield from strewn(Layout(folder), made)


def strewn(layout, made):
    """A strewn scene becomes one picture without what can be pressed, and one for each thing that can."""
    file = layout.folder / "layout.txt"
    for page, things in layout.pages.items():
        changed = max(tools, age(file), *(age(thing.drawing) for thing in things), *map(age, layout.folder.glob("*.svg")))
        back = f"spr_{layout.scene[3:]}_page{page}" if page else layout.scene
        yield Job(made / f"{back}.whole.png", changed, file, lambda p=page: layout.whole(p, BACK))
        for thing in things:
            if thing.can_be_pressed():
                yield Job(made / f"{thing.name}.lit.png", changed, thing.drawing, lambda t=thing: layout.single(t))


def folders():
    return [assets / folder for folder in sorted({drawing.parent for drawing in assets.rglob("*.svg")})]


def leave_empty():
    """Where a file can't be read all stays as it is: the game starts, and tells it, too."""
    known = set()
    for folder in folders():
        try:
            here = list(jobs(folder))
        except BrokenDrawing as fault:
            print(fault, file=sys.stderr)
            known.update((pictures / folder.relative_to(assets)).glob("*.png"))
            continue
        for job in here:
            known.add(job.picture)
            if not job.is_done():
                job.picture.parent.mkdir(parents=True, exist_ok=True)
                job.picture.write_bytes(b"")
    remove_others(pictures.rglob("*.png"), known)


def remove_others(found, known):
    """The game takes whatever lies there: what is left of a drawing that has gone would show in its place."""
    for left_over in set(found) - known:
        left_over.unlink(missing_ok=True)
        living.parts_of(left_over).unlink(missing_ok=True)


class Hand:
    """A process that draws: in one alone, Python would do only one thing at a time."""

    def __init__(self):
        self.pipe, theirs = forks.Pipe()
        self.process = forks.Process(target=self.work, args=[theirs], daemon=True)
        self.process.start()
        theirs.close()

    def work(self, pipe):
        self.pipe.close()
        places = {}
        with suppress(EOFError):  # who asked has ended
            while picture := pipe.recv():
                try:
                    if picture.parent not in places:
                        places[picture.parent] = {job.picture: job for job in jobs(assets / picture.parent.relative_to(pictures))}
                    places[picture.parent][picture].draw()
                    pipe.send(None)
                except BrokenDrawing as fault:
                    pipe.send(str(fault))

    def draw(self, job):
        self.pipe.send(job.picture)
        if fault := self.pipe.recv():
            raise BrokenDrawing(fault)


def some_hands():
    """They must begin before any thread does."""
    return [Hand() for _ in range(processors)]


def pack_all():
    free = queue.SimpleQueue()
    for hand in some_hands():
        free.put(hand)

    def pack_one(job):
        packed = packed_pictures / job.picture.relative_to(pictures).with_suffix(".webp")
        if not job.is_done():
            hand = free.get()
            try:
                hand.draw(job)
            finally:
                free.put(hand)
        if age(packed) < age(job.picture):
            pack(job.picture, packed)
        parts = living.parts_of(job.picture)
        if not parts.exists():
            return [packed]
        save(parts.read_bytes(), living.parts_of(packed))
        return [packed, living.parts_of(packed)]

    with ThreadPoolExecutor(processors) as workers:
        known = set(chain(*workers.map(pack_one, [job for folder in folders() for job in jobs(folder)])))
    remove_others(filter(Path.is_file, packed_pictures.rglob("*")), known)  # also what a full disk cut short


class Drawer:
    """Draws with all processors what the game asks for, the latest first, and then what is nearest."""

    def __init__(self):
        self.asked, self.here = [], pictures / "levels/menu/rm_menu"
        self.places = {pictures / folder.relative_to(assets): None for folder in folders()}
        self.lock, self.hands = threading.Lock(), some_hands()

    def jobs_at(self, place):
        if self.places.get(place, {}) is None:
            folder = assets / place.relative_to(pictures)
            try:
                self.places[place] = {job.picture: job for job in jobs(folder) if not job.is_done()}
            except BrokenDrawing as fault:
                self.places[place] = {}
                print(fault, file=sys.stderr)
        return self.places.get(place, {})

    def distance(self, place):
        """Other chapters are farthest."""
        return place != self.here, place.parent != self.here.parent

    def next_job(self):
        with self.lock:
            while self.asked:
                picture = self.asked.pop()
                if picture.is_relative_to(pictures / "levels"):
                    self.here = picture.parent
                if job := self.jobs_at(picture.parent).pop(picture, None):
                    return job
            for place in sorted(self.places, key=self.distance):
                if found := self.jobs_at(place):
                    return found.popitem()[1]
                del self.places[place]

    def work(self, hand):
        while job := self.next_job():
            try:
                hand.draw(job)
            except BrokenDrawing as fault:
                job.picture.unlink(missing_ok=True)
                print(fault, file=sys.stderr)

    def listen(self):
        for line in sys.stdin:
            if line.strip():
                self.asked.append(assets.parent / line.strip())
        for hand in self.hands:  # a drawing that has changed must not be overtaken by how it was
            hand.process.kill()
        os._exit(0)  # the game has ended

    def draw(self):
        threading.Thread(target=self.listen, daemon=True).start()
        with ThreadPoolExecutor(processors) as workers:
            for worker in [workers.submit(self.work, hand) for hand in self.hands]:
                worker.result()


def faults():
    """Of all drawings, tried small."""
    def fault(drawing):
        try:
            Layout(drawing.parent) if drawing.suffix == ".txt" else png(drawing, 0.1)
            if living.lives(drawing):
                living.Living(drawing)
        except Exception as fault:
            return f"broken drawing {drawing.relative_to(assets.parent)}: {fault}"

    with ThreadPoolExecutor(processors) as workers:
        return list(filter(None, workers.map(fault, sorted([*assets.rglob(drawn), *assets.rglob("layout.txt")]))))


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    ways = parser.add_mutually_exclusive_group()
    ways.add_argument("--draw", action="store_true")
    ways.add_argument("--pack", action="store_true")
    ways.add_argument("--check", action="store_true")
    options = parser.parse_args()
    if options.check:
        sys.exit("\n".join(faults()) or 0)
    elif options.pack:
        try:
            pack_all()
        except BrokenDrawing as fault:
            sys.exit(str(fault))
    elif options.draw:
        Drawer().draw()
    else:
        leave_empty()


if __name__ == "__main__":
    main()
