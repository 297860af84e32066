"""What people do. A drawing shows somebody with his feet at 0,0, by

  <use href="../../../people/figures/selvane.svg" transform="translate(700,690) scale(.8)"
       data-does="0 stands, .8 runs, 3 points far_finger gasps"/>

After each second stands a pose of people/poses.txt, joints that are turned otherwise (`head:20`), what his hands do,
his face and his clothes, and from where he is seen: `left`, `front` or `behind`, else he looks to the right. The last
pose is how he is drawn."""
import re
from functools import cache
from itertools import cycle, pairwise
from typing import NamedTuple

from .files import people
from .model import models

poses_file, heads = people / "poses.txt", people / "figures"
grips = "rests", "finger", "grips", "fist", "spread", "pocket"  # what hands do
postures = {"finger": "points", "pocket": "fist"}  # as fingers.cpp calls it, if otherwise
crossings = {"folds", "behind_back"}  # what both arms do
sides = {"right": 50, "front": 86, "left": 130, "behind": -90}  # how far he is turned to us
on_the_way = {"right": 27, "left": 153}  # who walks shows more of his side
turning = .3  # seconds for a turn
beat = 1 / 12  # seconds for a picture, as in drawn films


class Pose(NamedTuple):
    rows: list  # seconds, and how far each joint is turned
    hands: set  # and how his arms cross

    def goes_on(self):
        """Again and again, until the next pose."""
        return self.rows[0][0] > 0

    def runs(self):
        return 0 < self.rows[0][0] < .2


class Key(NamedTuple):
    when: float
    pose: dict
    looks: tuple  # his face, his hat and his clothes
    hands: tuple
    walks: bool  # then, or on the way to the next key
    runs: bool


@cache
def poses():
    """By their names. What is done again and again is done by the other side, too, unless a ~ stands before its
    seconds."""
    found, one_sided = {}, set()
    for line in poses_file.read_text().splitlines():
        name, same, seconds, said = re.fullmatch(r"([\w.]*)\s*(~?)([\d.]*)\s*([^#]*)(?:#.*)?", line).groups()
        if name:
            pose = found.setdefault(name, Pose([], set()))
            turned = {joint: float(angle) for joint, angle in re.findall(r"(\w+) +(-?[\d.]+)", said)}
            pose.rows.append((float(seconds or 0), turned))
            pose.hands.update(re.findall(r"\b[a-z]\w*\b(?! +-?[\d.])", said))
            one_sided |= {name} if same else set()
    for name, pose in found.items():
        if pose.goes_on() and name not in one_sided:
            pose.rows.extend([(seconds, seen_from_left(angles)) for seconds, angles in pose.rows])
    return found


@cache
def joints():
    return {joint for pose in poses().values() for _, angles in pose.rows for joint in angles}


@cache
def looks(who):
    """His faces and hats, and what he can wear."""
    drawn = "".join(head.read_text() for head in heads.glob(f"{who}*.svg"))
    worn = re.findall(r"(?:when|unless)_(\w+)", (models / f"{who}.txt").read_text())
    return {"looks_back", *worn, *" ".join(re.findall('data-shows="([^"]*)"', drawn)).split()}


def other_side(word):
    return re.sub("^(near|far)(?=_)", lambda side: {"near": "far", "far": "near"}[side[0]], word)


def seen_from_left(angles):
    """What is near when he looks to the left is his other arm."""
    return {other_side(joint): -angle if joint == "twist" else angle for joint, angle in angles.items()}


def is_hand(word):
    return re.sub("^(near|far)_", "", word) in grips


def is_at_ease(words):
    """Whether he can do it in his own way: nobody gasps with a hand on his hip, and a drawing may tell what his hands
    do."""
    return not any(word in ("both", "gasps") or is_hand(word) or re.fullmatch("(near|far)_(arm|forearm|hand)", word)
               for word in (word.partition(":")[0] for word in words))


def hand_of(shown, side):
    other = "far_" if side == "near" else "near_"
    own = (word for word in sorted(shown, key=len, reverse=True) if is_hand(word) and not word.startswith(other))
    return next(own, "rests").removeprefix(f"{side}_")


def read(who, does):
    """When, his pose, the words and joints that go with it, and from where he is seen."""
    for when, *words in map(str.split, does.split(",")):
        said = {joint: float(angle) for joint, colon, angle in (word.partition(":") for word in words) if colon}
        words = [word for word in words if ":" not in word]
        side, pose = (next((word for word in words if word in some), None) for some in (sides, poses()))
        known = sides.keys() | poses().keys() | looks(who) | crossings
        unknown = [word for word in words if not (word in known or is_hand(word))] + [*said.keys() - joints()]
        if unknown or not pose:
            raise ValueError(f"nobody can do this: {' '.join(unknown or words)}")
        yield float(when), pose, words, said, side or "right"


def understood(who, does, has_hands_free):
    """How he stands at each key."""
    said, keys, walked, before = list(read(who, does)), [], 0, None
    for (when, name, words, turned, side), (until, *_) in zip(said, said[1:] + said[-1:]):
        walked, before = walked if name == before else 0, name  # who goes on walking takes the next step
        pose, own = poses()[name], has_hands_free and is_at_ease([*words, *turned]) and poses().get(f"{who}.{name}")
        shown = pose.hands | (own.hands if own else set())
        # A drawing that says what one of his hands does speaks for both
        shown = {*words} | ({word for word in shown if not is_hand(word)} if any(map(is_hand, words)) else shown)
        hands = hand_of(shown, "near"), hand_of(shown, "far")
        more = {word: 1 for word in shown & crossings}
        more |= {f"{one}_pocket": 1 for one, hand in zip(("near", "far"), hands) if hand == "pocket"}
        more |= {"aside": 62} if side in ("front", "behind") else {}
        view = (on_the_way if pose.goes_on() else sides).get(side, sides[side])
        look = tuple(word for word in words if word in looks(who))
        hands = hands[::-1] if side == "left" else hands
        for seconds, angles in cycle(pose.rows[walked % len(pose.rows):] + pose.rows[:walked % len(pose.rows)]):
            angles = angles | (own.rows[0][1] if own else {}) | turned | more
            angles = seen_from_left(angles) if side == "left" else angles
            keys.append(Key(when, angles | {"view": view}, look, hands, pose.goes_on(), pose.runs()))
            when += seconds
            walked += 1
            if not seconds or when > until - seconds / 2:
                break
    return with_turns(keys)


def with_turns(keys):
    """He turns round just before he needs to, the shorter way."""
    found = keys[:1]
    for before, key in pairwise(keys):
        old = found[-1].pose["view"]
        new = key.pose["view"]
        new += 360 * round((old - new) / 360)
        key = key._replace(pose=key.pose | {"view": new})
        begins = key.when - turning
        if abs(new - old) > 30 and begins > found[-1].when + .05:
            part = (begins - before.when) / (key.when - before.when)
            middle = {joint: mixed(before.pose, key.pose, joint, part) for joint in {*before.pose, *key.pose}}
            found.append(before._replace(when=begins, pose=middle | {"view": old}))
        found.append(key)
    return found


def mixed(one, other, joint, part):
    return one.get(joint, 0) + (other.get(joint, 0) - one.get(joint, 0)) * part


def moments(keys, slower=1):
    """When there is a new picture, and how he stands then. Joints go through the keys without a stop, except where they
    turn back."""
    def slope(joint, number):
        if not 0 < number < len(keys) - 1:
            return 0
        speeds = [(after.pose.get(joint, 0) - before.pose.get(joint, 0)) / (after.when - before.when)
                  for before, after in pairwise(keys[number - 1:number + 2])]
        return 2 * speeds[0] * speeds[1] / sum(speeds) if speeds[0] * speeds[1] > 0 else 0

    for number, (key, after) in enumerate(pairwise(keys)):
        joints, lasts = {*key.pose, *after.pose}, after.when - key.when
        still = all(abs(key.pose.get(joint, 0) - after.pose.get(joint, 0)) < 1.5 for joint in joints)
        turns = abs(key.pose["view"] - after.pose["view"]) > 45
        least = 3 if turns and lasts > .8 * turning else 1  # or he would turn round in one jump
        steps = 1 if still else max(least, round(lasts / slower / beat))
        for step in range(steps):
            t = step / steps
            pose = {}
            for joint in joints:
                a, b, rest = key.pose.get(joint, 0), after.pose.get(joint, 0), 1 - t
                swing = slope(joint, number) * rest - slope(joint, number + 1) * t
                pose[joint] = a + (b - a) * t * t * (3 - 2 * t) + lasts * t * rest * swing
            yield key._replace(when=key.when + lasts * t, pose=pose, walks=key.walks or after.walks)
    yield keys[-1]
