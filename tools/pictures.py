#!/usr/bin/python3
"""Every drawing below assets/ becomes a picture below build/pictures/, half as large again as on the game field.
Things that lie loose in a place are lit by its lamp. Beside a picture lies what lives in it (living.py).

  pictures.py           leaves an empty file for each picture that is still to be drawn; quick
  pictures.py --draw    started by the game: draws these, first what it names on its standard input, then the
                        rest, nearest first. A line for each drawing that is broken; it shows that object by its look
  pictures.py --asked   the same without the rest: for a shot
  pictures.py --pack    draws what is still to come, and lays what players need into build/packed/pictures
  pictures.py --check   tries the drawings only, small; exit code 1 when one is broken"""
import argparse
import ctypes
import fcntl
import multiprocessing
import os
import queue
import re
import sys
import threading
from concurrent.futures import ProcessPoolExecutor, ThreadPoolExecutor
from contextlib import contextmanager, suppress
from functools import cache
from io import BytesIO
from itertools import chain
from pathlib import Path
from time import sleep
from typing import Callable, NamedTuple
from zlib import crc32

from PIL import Image

import arms
import drawings
import embedded
import light
import living
import models
import near
import poses
from render import BrokenDrawing, assets, drawn_once, image_of, png, save, shows_others, tools, webp, with_others
from scenes import BACK, Layout

pictures = assets.parent / "build/pictures"
packed_pictures = assets.parent / "build/packed/pictures"
beginnings = "rm_menu", "rm_intro", "rm_agency"
drawn = "[!.]*.svg"  # an editor hides its own files among them
processors = len(os.sched_getaffinity(0))
forks = multiprocessing.get_context("fork")
shown_by_others = set()  # as pictures: these are kept for them. Who draws but some of all needn't know


class Job(NamedTuple):
    picture: Path
    changed: float  # when the last of its sources was
    drawing: Path
    svg: Callable
    lives: bool = False
    resting: Callable = list  # the places where nothing may move

    @property
    def parts(self):
        return living.parts_of(self.picture)

    def draw(self, with_parts=True):
        """First the picture: nobody has to wait for what lives in it."""
        try:
            svg = self.svg()
            text = with_others(svg) if isinstance(svg, Path) else svg
            if not self.lives:
                self.parts.unlink(missing_ok=True)
                return self.save_picture(svg, text, lambda: living.picture_of(text))
            one = living.Living(text, self.drawing.stem, self.resting())
            if not self.has_picture():
                self.save_picture(svg, text, one.picture)
            if with_parts:
                save(one.take_apart(), self.parts)
        except Exception as fault:  # whatever a text that makes no sense may lead to
            raise BrokenDrawing(f"broken drawing {self.drawing.relative_to(assets.parent)}: {fault}")
        finally:
            embedded.forget()

    def save_picture(self, svg, text, draw):
        image = Image.open(BytesIO(drawn_once(svg, text, draw))) if svg in shown_by_others else image_of(draw())
        can_be_enlarged = image.width * image.height < 150_000  # a small glow can fill the screen: one would see its blocks
        save(webp(image, 98 if can_be_enlarged else 90), self.picture)

    def draw_as_it_is(self, with_parts):
        """Who changes the drawing meanwhile sees the change: what shows the old one is still to be drawn."""
        before = source_age(self.drawing)
        self.draw(with_parts)
        if source_age(self.drawing) != before:
            for file in filter(Path.exists, (self.picture, self.parts)):
                save(b"", file)  # a game may be reading it

    def has_picture(self):
        return is_drawn(self.picture, self.changed)

    def has_parts(self):
        return not self.lives or is_drawn(self.parts, self.changed)


def is_drawn(file, changed):
    return file.exists() and file.stat().st_size > 0 and age(file) > changed


def age(file):
    """Since when it lies there as it is: an older drawing that is put back keeps the time of its last change."""
    return file.stat().st_ctime if file.exists() else 0


@cache
def uses(drawing):
    text = drawing.read_text(errors="replace") if drawing.exists() else ""
    views = drawing.parent.glob(f"{drawing.stem}_*.svg") if drawing.parent == poses.heads else []
    others = [(drawing.parent / other).resolve() for other in re.findall(r'href="([^#"]+\.svg)', text)]
    if "data-does" in text:
        others += [poses.poses_file, models.program, *(poses.models / f"{other.stem}.txt" for other in others if other.parent == poses.heads)]
    others += [near.program] * near.is_modelled(text) + [near.program, arms.scene_of(drawing)] * arms.shows_arms(text)
    return list(dict.fromkeys([*others, *views]))


def source_age(drawing):
    """Of the drawing, of those that it uses, and of what these use."""
    sources = [drawing]
    for source in sources:  # which grow meanwhile
        sources += [other for other in uses(source) if other not in sources]
    return max(map(age, sources))


def drawings_of_pictures():
    """Without those that are only seen in others."""
    return [drawing for drawing in sorted(assets.rglob(drawn)) if drawing.parent.parent != assets / "people"]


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
        yield Job(made / f"{drawing.stem}.webp", max(tools, source_age(drawing)), drawing, lambda d=drawing: d, living.lives(drawing))
    if folder.parent.parent == assets / "levels":
        for node, drawing, place in loose_things(folder):
            changed = max(tools, age(folder / f"{folder.name}.xml"), source_age(drawing))
            yield Job(made / f"{node.get('name')}.lit.webp", changed, drawing,
                      lambda d=drawing, n=node, p=place: light.lit_thing(d, n, p), living.lives(drawing))
    if (folder / "layout.txt").exists():
        yield from strewn(Layout(folder), made)


def strewn(layout, made):
    """A strewn scene becomes one picture without what can be pressed, and one for each thing that can."""
    file = layout.folder / "layout.txt"
    for page, things in layout.pages.items():
        changed = max(tools, age(file), *(age(thing.drawing) for thing in things), *map(age, layout.folder.glob("*.svg")))
        back = f"spr_{layout.scene[3:]}_page{page}" if page else layout.scene
        yield Job(made / f"{back}.whole.webp", changed, file, lambda p=page: layout.whole(p, BACK),
                  any(map(living.lives, layout.grounds(page))), lambda p=page: layout.sought(p))
        for thing in things:
            if thing.can_be_pressed():
                yield Job(made / f"{thing.name}.lit.webp", changed, thing.drawing, lambda t=thing: layout.single(t))


def folders():
    return sorted({drawing.parent for drawing in drawings_of_pictures()})


def leave_empty():
    """Where a file can't be read all stays as it is: the game starts, and tells it, too."""
    known = set()
    for folder in folders():
        try:
            here = list(jobs(folder))
        except BrokenDrawing as fault:
            print(fault, file=sys.stderr)
            known.update((pictures / folder.relative_to(assets)).glob("*"))
            continue
        for job in here:
            known.update([job.picture, job.parts])
            for file, is_there in ((job.picture, job.has_picture()), (job.parts, job.has_parts())):
                if not is_there:
                    file.parent.mkdir(parents=True, exist_ok=True)
                    file.write_bytes(b"")
    remove_others((file for file in pictures.rglob("*.*") if file.suffix != ".new"), known)  # those another game is writing


def remove_others(found, known):
    """The game takes whatever lies there: what is left of a drawing that has gone would show in its place."""
    for left_over in set(found) - known:
        left_over.unlink(missing_ok=True)


@contextmanager
def alone_at(picture):
    """Several games can be open: what one of them has drawn already, the others needn't draw again."""
    with open(pictures.parent / "drawing", "a") as lock:
        fcntl.lockf(lock, fcntl.LOCK_EX, 1, crc32(str(picture).encode()))
        yield


class Hand:
    """A process that draws: in one alone, Python would do only one thing at a time."""

    def __init__(self):
        self.pipe, theirs = forks.Pipe()
        self.process = forks.Process(target=self.work, args=[theirs], daemon=True)
        self.process.start()
        theirs.close()

    def work(self, pipe):
        self.pipe.close()
        keep_memory()
        places = {}
        with suppress(EOFError):  # who asked has ended
            while True:
                picture, with_parts = pipe.recv()
                try:
                    if picture.parent not in places:
                        places[picture.parent] = {job.picture: job for job in jobs(assets / picture.parent.relative_to(pictures))}
                    job = places[picture.parent].get(picture)  # none: its drawing has gone
                    with alone_at(picture):
                        if job and (not job.has_picture() or with_parts and not job.has_parts()):
                            job.draw_as_it_is(with_parts)
                    pipe.send(None)
                except BrokenDrawing as fault:
                    pipe.send(str(fault))

    def draw(self, job, with_parts=True):
        self.pipe.send((job.picture, with_parts))
        if fault := self.pipe.recv():
            raise BrokenDrawing(fault)


def keep_memory():
    """Else the system library gives back each large picture, and the kernel clears the next one's place anew."""
    largest_block, kept_free = -3, -1
    for what, size in ((largest_block, 32 << 20), (kept_free, 1 << 30)):
        ctypes.CDLL(None).mallopt(what, size)


def some_hands():
    """They must begin before any thread does."""
    return [Hand() for _ in range(processors)]


@cache
def words_of_game():
    return {word for folder in (assets, assets.parent / "src") for file in folder.rglob("*.*") if file.suffix in (".xml", ".cpp", ".h")
            for word in re.findall(r"[\w-]+", file.read_text(errors="replace"))}


def is_called(name):
    """By a scene or the code, which can put a name together, such as "film_" or "_hand" with something else."""
    cuts = [number for number, letter in enumerate(name) if letter == "_"]
    called = {name, name.rstrip("0123456789"), *(name[:cut + 1] for cut in cuts), *(name[cut:] for cut in cuts)}
    return not called.isdisjoint(words_of_game())


def pack_all():
    all_jobs = [job for folder in folders() for job in jobs(folder)]
    used = {other for job in all_jobs for other in uses(job.drawing) if other.exists()}
    shown_by_others.update(filter(shows_others, used))
    all_jobs = [job for job in all_jobs if job.drawing not in used or is_called(job.picture.name.split(".")[0])]
    # What takes long comes first: at the end no processor waits for another.
    all_jobs.sort(key=lambda job: (not job.lives, -job.drawing.stat().st_size))
    free = queue.SimpleQueue()
    for hand in some_hands():  # they know by now what each drawing uses
        free.put(hand)

    def pack_one(job):
        if not job.has_picture() or not job.has_parts():
            hand = free.get()
            try:
                hand.draw(job)
            finally:
                free.put(hand)
        if not job.picture.exists() or job.picture.stat().st_size == 0:
            raise BrokenDrawing(f"{job.drawing.relative_to(assets.parent)} has changed while it was drawn: pack again")
        files = [job.picture, job.parts] if job.lives else [job.picture]
        for file in files:
            save(file.read_bytes(), packed_pictures / file.relative_to(pictures))
        return [packed_pictures / file.relative_to(pictures) for file in files]

    with ThreadPoolExecutor(processors) as workers:
        known = set(chain(*workers.map(pack_one, all_jobs)))
    remove_others(filter(Path.is_file, packed_pictures.rglob("*")), known)  # also what a full disk cut short


class Drawer:
    """Draws with all processors what the game asks for, the latest first, and then what is nearest. What lives in a
    picture comes after all pictures that the player waits for."""

    def __init__(self, draws_rest):
        self.draws_rest, self.asked, self.here = draws_rest, [], pictures / "levels/menu/rm_menu"
        self.places = {pictures / folder.relative_to(assets): None for folder in folders()}
        self.lock, self.hands = threading.Lock(), some_hands()

    def jobs_at(self, place):
        """By the files that they are to fill."""
        if self.places.get(place, {}) is None:
            folder = assets / place.relative_to(pictures)
            try:
                here = list(jobs(folder))
                self.places[place] = {job.picture: job for job in here if not job.has_picture()}
                self.places[place].update({job.parts: job for job in here if not job.has_parts()})
            except BrokenDrawing as fault:
                self.places[place] = {}
                print(fault, file=sys.stderr)
        return self.places.get(place, {})

    def distance(self, place):
        """A new game leads from one beginning to the next. Other chapters are farthest."""
        return place != self.here, place.name not in beginnings, place.parent != self.here.parent

    @staticmethod
    def turn(file):
        """A film begins by itself."""
        return file.suffix == ".living", not file.name.startswith("rm_"), not file.name.startswith("film_"), file

    def next_job(self):
        """And whether it ends with the picture."""
        with self.lock:
            while self.asked:
                file = next((file for file in reversed(self.asked) if file.suffix != ".living"), self.asked[-1])
                self.asked.remove(file)
                if file.is_relative_to(pictures / "levels"):
                    self.here = file.parent
                if job := self.jobs_at(file.parent).pop(file, None):
                    return job, file == job.parts
                if not self.draws_rest:
                    self.give_up(file)  # its drawing has gone
            for place in sorted(self.places, key=self.distance) if self.draws_rest else ():
                if found := self.jobs_at(place):
                    file = min(found, key=self.turn)
                    job = found.pop(file)
                    return job, file == job.parts or place != self.here and found.pop(job.parts, None) is not None
                del self.places[place]

    def work(self, hand):
        while (found := self.next_job()) or not self.draws_rest:
            if not found:
                sleep(.01)
                continue
            job, with_parts = found
            try:
                hand.draw(job, with_parts)
            except BrokenDrawing as fault:
                for file in (job.picture, job.parts):
                    self.give_up(file)
                print(fault, file=sys.stderr)

    @staticmethod
    def give_up(file):
        """The game waits for an empty file, but not for one that isn't there."""
        if file.exists() and file.stat().st_size == 0:
            file.unlink()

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


def fault_of(drawing):
    """Tried small; but what lives in a search mustn't come near what is sought there."""
    try:
        if drawing.suffix == ".txt":
            for job in strewn(Layout(drawing.parent), pictures):
                if job.lives:
                    living.Living(job.svg(), drawing.stem, job.resting()).take_apart()
            return
        png(drawing, 0.1)
        if living.lives(drawing):
            living.Living(drawing, drawing.stem)
    except Exception as fault:
        return f"broken drawing {drawing.relative_to(assets.parent)}: {fault}"
    finally:
        embedded.forget()


def faults():
    with ProcessPoolExecutor(processors, forks) as workers:
        return list(filter(None, workers.map(fault_of, [*assets.rglob("layout.txt"), *drawings_of_pictures()])))


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    ways = parser.add_mutually_exclusive_group()
    ways.add_argument("--draw", action="store_true")
    ways.add_argument("--asked", action="store_true")
    ways.add_argument("--pack", action="store_true")
    ways.add_argument("--check", action="store_true")
    options = parser.parse_args()
    if any(vars(options).values()) and not models.program.exists():
        sys.exit(f"{models.program.relative_to(assets.parent)}, which draws people, is missing: ./play builds it")
    if options.check:
        sys.exit("\n".join(faults()) or 0)
    elif options.pack:
        try:
            pack_all()
        except BrokenDrawing as fault:
            sys.exit(str(fault))
    elif options.draw or options.asked:
        Drawer(draws_rest=options.draw).draw()
    else:
        leave_empty()


if __name__ == "__main__":
    main()
