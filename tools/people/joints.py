#!/usr/bin/python3
"""Where the joints of people are in a drawing, and how an arm reaches a point. From the project's root:

  tools/people/joints.py DRAWING.svg [JOINT...]          at each key; else palms, neck, elbows and waist
  tools/people/joints.py DRAWING.svg 1.2:far:640,380     far_arm and far_forearm that bring the palm there at that
                                                        second: write them behind the pose. 2@1.2:far:...  of the
                                                        second person"""
import math
import sys
import tempfile
from itertools import product
from pathlib import Path
from xml.etree import ElementTree

sys.path.insert(0, str(Path(__file__).resolve().parent.parent))

import cairo

from drawing import poses
from drawing.flipbooks import Flipbook
from drawing.svg import matrix_of

small = .1  # pixels for a unit: where things are is told as exactly as in a large picture


class Person(Flipbook):
    def __init__(self, use, space):
        super().__init__(use, space)
        self.plan(1, .01)
        self.draw_small()
        self.across = self.ways()

    def draw_small(self):
        self.held, self.size = [], small
        with tempfile.TemporaryDirectory() as folder:
            self.draw(folder)

    def place(self, drawn, joint, across):
        """Joints are called as the drawing does: near is what is near when he looks to the left, too."""
        if math.cos(math.radians(drawn.moment.pose["view"])) < -.1:
            joint = poses.other_side(joint)
        x, y = (a - b for a, b in zip(drawn.at["neck" if joint == "head" else joint], drawn.at["ground"]))
        return self.space.transform_point(x / drawn.scale + across, y / drawn.scale)

    def reach(self, when, side, target):
        number = min(range(len(self.moments)), key=lambda one: abs(self.moments[one].when - when))
        moment, across, best = self.moments[number], self.across[number], (60, 60)
        is_left = math.cos(math.radians(moment.pose["view"])) < -.1
        arm, forearm = f"{side}_arm", f"{side}_forearm"
        if is_left:
            arm, forearm = map(poses.other_side, (arm, forearm))
        for reach, step in ((120, 20), (20, 5), (5, 1)):
            arms = range(best[0] - reach, best[0] + reach + 1, step)
            forearms = range(max(0, best[1] - reach), min(150, best[1] + reach) + 1, step)
            tried = list(product(arms, forearms))
            self.firsts = [moment._replace(pose=moment.pose | {arm: a, forearm: b}) for a, b in tried]
            self.draw_small()
            missed = [math.dist(self.place(drawn, f"{side}_palm", across), target) for drawn in self.drawn]
            best = tried[missed.index(min(missed))]
        return f"{moment.when:g} {side}_arm:{best[0]} {side}_forearm:{best[1]}   misses by {min(missed):.0f}"


def people(drawing):
    found = []

    def look_through(node, space):
        for child in node:
            here = matrix_of(child.get("transform")) * space
            if "data-does" in child.attrib:
                found.append(Person(child, here))
            else:
                look_through(child, here)

    look_through(ElementTree.parse(drawing).getroot(), cairo.Matrix())
    return found


def main():
    if len(sys.argv) < 2:
        sys.exit(__doc__)
    found, wanted = people(Path(sys.argv[1]).resolve()), sys.argv[2:]
    targets = [word for word in wanted if ":" in word]
    for word in targets:
        number, _, said = word.rpartition("@")
        when, side, point = said.split(":")
        print(found[int(number or 1) - 1].reach(float(when), side, tuple(map(float, point.split(",")))))
    for person in [] if targets else found:
        print(person.who)
        said = {round(float(words.split()[0]), 3): words.split()[1] for words in person.use.get("data-does").split(",")}
        for moment, number, across in zip(person.moments, person.numbers, person.across):
            if round(moment.when, 3) in said:
                joints = wanted or ("near_palm", "far_palm", "head", "near_forearm", "far_forearm", "waist")
                places = [(joint, *person.place(person.drawn[number], joint, across)) for joint in joints]
                print(f"{moment.when:6.2f} {said[round(moment.when, 3)]:10}",
                      "  ".join(f"{joint} {x:.0f},{y:.0f}" for joint, x, y in places))


main()
