#!/usr/bin/python3
"""Every drawing below assets/ becomes a picture below build/pictures/, half as large again as on the game field.
Things that lie loose in a place are lit by its lamp. Beside a picture lies what lives in it (drawing/living.py).

  pictures.py           leaves an empty file for each picture that is still to be drawn; quick
  pictures.py --draw    started by the game: draws these, first what it names on its standard input, then the
                        rest, nearest first. A line for each drawing that is broken; it shows that object by its look
  pictures.py --asked   the same without the rest: for a shot
  pictures.py --pack    draws what is still to come, and lays what players need into build/packed/pictures
  pictures.py --check   tries the drawings only, small; exit code 1 when one is broken"""
import argparse
import ctypes
import fcntl
import gc
import multiprocessing
import os
import queue
import re
import sys
import threading
from concurrent.futures import ProcessPoolExecutor, ThreadPoolExecutor
from contextlib import contextmanager, suppress
from functools import cache
from itertools import chain
from pathlib import Path
from time import sleep
from zlib import crc32

from drawing import embedded
from drawing.assembly import shows_others, whole_text
from drawing.files import BrokenDrawing, assets, game, save
from drawing.jobs import drawings_of_pictures, folders, jobs, pictures, shown_by_others, strewn, uses
from drawing.layout import Layout
from drawing.living import Living
from drawing.model import program
from drawing.movements import lives
from drawing.render import png

packed_pictures = game / "build/packed/pictures"
beginnings = "rm_menu", "rm_intro", "rm_agency"
large = 1.1e9  # bytes that one process may need: where people act in a film's picture
memory = os.sysconf("SC_PHYS_PAGES") * os.sysconf("SC_PAGE_SIZE")
processors = max(1, min(len(os.sched_getaffinity(0)), int(.7 * memory / large)))
forks = multiprocessing.get_context("fork")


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
    remove_others((file for file in pictures.rglob("*.*") if file.suffix != ".new"), known)  # which another game writes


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
                        here = jobs(assets / picture.parent.relative_to(pictures))
                        places[picture.parent] = {job.picture: job for job in here}
                    job = places[picture.parent].get(picture)  # none: its drawing has gone
                    with alone_at(picture):
                        if job and (not job.has_picture() or with_parts and not job.has_parts()):
                            job.draw_as_it_is(with_parts)
                            if job.lives:  # what moves and what carries it know each other: else they stay
                                gc.collect()
                    pipe.send(None)
                except BrokenDrawing as fault:
                    pipe.send(str(fault))

    def draw(self, job, with_parts=True):
        try:
            self.pipe.send((job.picture, with_parts))
            fault = self.pipe.recv()
        except (EOFError, OSError):
            self.process.join()
            fault = f"{job.drawing.relative_to(game)}: the system has ended who drew it. Is there too little memory?"
        if fault:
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
    files = chain(assets.rglob("*.xml"), (game / "src").rglob("*.cpp"), (game / "src").rglob("*.h"))
    return {word for file in files for word in re.findall(r"[\w-]+", file.read_text(errors="replace"))}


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
            raise BrokenDrawing(f"{job.drawing.relative_to(game)} has changed while it was drawn: pack again")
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
        while hand.process.is_alive() and ((found := self.next_job()) or not self.draws_rest):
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
                self.asked.append(game / line.strip())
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
                    Living(job.text(), drawing.stem, job.resting()).take_apart()
            return
        text = whole_text(drawing)
        png(text, 0.1)
        if lives(drawing):
            Living(text, drawing.stem)
    except Exception as fault:
        return f"broken drawing {drawing.relative_to(game)}: {fault}"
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
    if any(vars(options).values()) and not program.exists():
        sys.exit(f"{program.relative_to(game)}, which draws people, is missing: ./play builds it")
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
