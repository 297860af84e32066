"""Light on people who are made of limbs. A drawing's filter makes the edges of an outline bright or dark: it looks where that ends
when it is moved aside. Alone, a limb would shine at its round end, too, where the body goes on. So what lies beyond its joints
stands in there: it belongs to the outline that is moved, but isn't drawn."""
from copy import deepcopy
from functools import cached_property
from xml.etree import ElementTree

svg = "http://www.w3.org/2000/svg"
crossing = "arm", "leg", "shin"  # lie over what they hang from, and have edges there
apart = "hand", "foot", "head"  # come out of a sleeve, a boot or a collar, which have edges
beside = 60  # so far from the joint of what crosses the other one stands in


def made(name, *children, **said):
    node = ElementTree.Element(f"{{{svg}}}{name}", {key.replace("_", "-"): value for key, value in said.items()})
    node.extend(children)
    return node


def matrix(space):
    return f"matrix({space.xx:.4f},{space.yx:.4f},{space.xy:.4f},{space.yy:.4f},{space.x0:.1f},{space.y0:.1f})"


def plain(shape, known):
    """What gives it its outline. The library fails where what stands in is half transparent."""
    if {"opacity", "clip-path", "mask", "filter"} & {*shape.keys()}:
        return []
    kept = {key: "#000" if value.startswith("url(") else value for key, value in shape.items() if key != "id"}
    children = list(shape)
    if used := known.get(kept.pop("href", "#")[1:]):
        children, kept["transform"] = [used], f"{kept.get('transform', '')} translate({kept.pop('x', 0)},{kept.pop('y', 0)})"
    one = ElementTree.Element(f"{{{svg}}}g" if used else shape.tag, kept)
    one.extend(part for child in children for part in plain(child, known))
    return [one]


class Run:
    """What a joint draws at one go."""

    def __init__(self, joint, node, is_always_seen):
        self.joint, self.node, self.is_always_seen = joint, node, is_always_seen

    @cached_property
    def shapes(self):
        return list(self.node)


class Outline:
    """Of a view: its runs in the order in which they are drawn, and the poses that he takes there."""

    def __init__(self, key, view, runs, poses):
        self.key, self.runs, self.poses = key, runs, poses
        self.drawn = {run.joint for run in runs}
        self.known = {one.get("id"): one for one in view.node.iter() if one.get("id")}
        self.width = view.width
        self.needs = made("defs", made("clipPath", made("circle", r=f"{beside}"), id=f"{key}joint"))

    def carrier(self, joint):
        """The next one that is seen."""
        joint = joint.carrier
        while joint and joint not in self.drawn:
            joint = joint.carrier
        return joint

    def ways(self, joint, other):
        """Where the other one lies for this joint when it is turned farthest, to either side."""
        turns = [other.turned(pose) - joint.turned(pose) for pose in self.poses]
        for turn in {min(turns), max(turns)}:
            pose = self.poses[turns.index(turn)]
            own = joint.space(pose)
            own.invert()
            yield matrix(other.space(pose) * own)

    def shapes(self, run):
        """They are laid down once."""
        name = f"{self.key}run{self.runs.index(run)}"
        if name not in self.known:
            self.known[name] = made("g", *(part for shape in run.shapes for part in plain(shape, self.known)), id=name)
            self.needs.append(self.known[name])
        return made("use", href=f"#{name}")

    def beyond(self, run):
        """What is drawn before it, and goes on as it does."""
        joint = run.joint
        for before in self.runs[:self.runs.index(run)]:
            other = before.joint
            if not before.is_always_seen:
                continue
            if other is joint:
                yield self.shapes(before)
            elif is_cloth(joint) and is_cloth(other):
                yield from (made("g", self.shapes(before), transform=way) for way in self.ways(joint, other))
            elif other is self.carrier(joint) and not joint.name.endswith(apart):
                yield made("g", *(made("g", self.shapes(before), transform=way) for way in self.ways(joint, other)), **self.near(joint))
            elif joint is self.carrier(other) and not other.name.endswith(apart):
                yield from (made("g", made("g", self.shapes(before), **self.near(other)), transform=way) for way in self.ways(joint, other))

    def near(self, joint):
        return {"clip-path": f"url(#{self.key}joint)"} if joint.name.endswith(crossing) else {}

    def lighten(self, light):
        """Lets a filter fall on all of them, from the same side however they are turned. Returns what that needs."""
        for number, run in enumerate(self.runs):
            turn, name = run.joint.turned(self.poses[-1]) if run.joint else 0, light.get("id")
            as_drawn = {"transform": f"scale({self.width:g},1) rotate({turn:g})"}
            if beyond := list(self.beyond(run)) if run.joint and sees_edges(light) else []:
                name = f"{self.key}light{number}"
                self.needs.extend([made("g", made("g", *beyond, **as_drawn), id=f"{name}_beyond", visibility="visible"), with_beyond(light, name)])
            run.node[:] = [made("g", *run.shapes, **as_drawn)]
            run.node.attrib.update(transform=f"rotate({-turn:g}) scale({1 / self.width:g},1)", filter=f"url(#{name})")
        return self.needs


def is_cloth(joint):
    """Skirts and tails, of which he has two that are one."""
    return joint.name.startswith(("near_", "far_")) and not joint.name.endswith(crossing + apart)


def sees_edges(light):
    return any(is_moved_outline(one) for one in light)


def is_moved_outline(one):
    return one.tag.endswith("}feOffset") and one.get("in") == "SourceAlpha"


def with_beyond(light, name):
    light = deepcopy(light)
    light.set("id", name)
    for one in filter(is_moved_outline, light):
        one.set("in", "outline")
    light[0].attrib.setdefault("in", "SourceGraphic")
    light[:0] = [made("feImage", href=f"#{name}_beyond", result="beyond"),
                 made("feMerge", made("feMergeNode", **{"in": "beyond"}), made("feMergeNode", **{"in": "SourceAlpha"}), result="outline")]
    return light
