"""Which pictures are made from the drawings, and from what else: what is newer than its picture is drawn again."""
import re
from functools import cache
from pathlib import Path
from typing import Callable, NamedTuple

from PIL import Image

from . import arms, embedded, light, near, poses
from .assembly import drawn_once, whole_text
from .files import BrokenDrawing, assets, game, save, tools
from .layout import CAN_BE_PRESSED, Layout
from .living import Living
from .model import models, program
from .movements import lives
from .pieces import picture_of
from .render import image_of, webp
from .scene_files import drawing_of, scene_of

pictures = game / "build/pictures"
drawn = "[!.]*.svg"  # an editor hides its own files among them
shown_by_others = set()  # as pictures: these are kept for them. Who draws but some of all needn't know


class Job(NamedTuple):
    picture: Path
    changed: float  # when the last of its sources was
    drawing: Path
    text: Callable
    lives: bool = False
    resting: Callable = list  # the places where nothing may move

    @property
    def parts(self):
        """What lives in it."""
        return self.picture.with_suffix(".living")

    def draw(self, with_parts=True):
        """First the picture: nobody has to wait for what lives in it."""
        try:
            text = self.text()
            if not self.lives:
                self.parts.unlink(missing_ok=True)
                return self.save_picture(text, lambda: picture_of(text))
            one = Living(text, self.drawing.stem, self.resting())
            if not self.has_picture():
                self.save_picture(text, one.picture)
            if with_parts:
                save(one.take_apart(), self.parts)
        except Exception as fault:  # whatever a text that makes no sense may lead to
            raise BrokenDrawing(f"broken drawing {self.drawing.relative_to(game)}: {fault}")
        finally:
            embedded.forget()

    def save_picture(self, text, draw):
        is_shown = self.drawing in shown_by_others and self.picture.stem == self.drawing.stem
        image = Image.open(drawn_once(self.drawing, text, draw)) if is_shown else image_of(draw())
        can_be_enlarged = image.width * image.height < 150_000  # a small glow fills the screen: one would see blocks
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
        people = [other.stem for other in others if other.parent == poses.heads]
        others += [poses.poses_file, program, *(models / f"{who}.txt" for who in people)]
    if near.is_modelled(text):
        others += [program, *near.models_of(text)]
    if arms.shows_arms(text):
        others += [program, models / "selvane.txt", arms.scene_of(drawing)]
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
    scene = scene_of(folder)
    for place in [] if scene is None else scene:
        for node in place.iter():
            drawing = drawing_of(folder, node) if node.get("look") == "card" else None
            if drawing and drawing.name.startswith("inv_") and node.get("size"):
                yield node, drawing, place


def jobs(folder):
    """All pictures that are made from a folder of assets."""
    made = pictures / folder.relative_to(assets)
    for drawing in sorted(folder.glob(drawn)):
        yield Job(made / f"{drawing.stem}.webp", max(tools, source_age(drawing)), drawing,
                  lambda d=drawing: whole_text(d), lives(drawing))
    if folder.parent.parent == assets / "levels":
        for node, drawing, place in loose_things(folder):
            changed = max(tools, age(folder / f"{folder.name}.xml"), source_age(drawing))
            yield Job(made / f"{node.get('name')}.lit.webp", changed, drawing,
                      lambda d=drawing, n=node, p=place: light.lit_thing(d, n, p), lives(drawing))
    if (folder / "layout.txt").exists():
        yield from strewn(Layout(folder), made)


def strewn(layout, made):
    """A strewn scene becomes one picture without what can be pressed, and one for each thing that can."""
    file = layout.folder / "layout.txt"
    for page, things in layout.pages.items():
        sources = file, *(thing.drawing for thing in things), *layout.folder.glob("*.svg")
        changed = max(tools, *map(age, sources))
        back = f"spr_{layout.scene[3:]}_page{page}" if page else layout.scene
        yield Job(made / f"{back}.whole.webp", changed, file, lambda p=page: layout.whole(p, CAN_BE_PRESSED),
                  any(map(lives, layout.grounds(page))), lambda p=page: layout.sought(p))
        for thing in things:
            if thing.can_be_pressed():
                yield Job(made / f"{thing.name}.lit.webp", changed, thing.drawing, lambda t=thing: layout.single(t))


def folders():
    return sorted({drawing.parent for drawing in drawings_of_pictures()})


