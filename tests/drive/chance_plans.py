#!/usr/bin/env python3
"""chance_plans.py [FIRST [LAST]]: draws finished plans by chance, with doors, dimensions, areas and hatches, changes
them as users do, several times in one sitting: partitions are moved in every manner, rooms joined and parted, the house
gets longer. After each change it reckons by itself, from where the partitions are, whether
- every room has its area, which is true, and its floor, and the walls are filled;
- every dimension still measures what it was put to;
- no wall ends in the air, no gap is empty, and undo gives back the drawing.
Names the first change that does not hold, and keeps the script that shows it. Environment: DRIVE; STEPS=5."""
import copy
import os
import pathlib
import random
import re
import tempfile

from chance import same, seeds
from chance_walls import faults, openings, pick, play

STEPS = int(os.environ.get("STEPS", 5))
OUTER, INNER = 0.25, 0.1
PILLAR, PORCH = 0.3, 1.5  # its side, and how far it reaches beyond the house
LOOK = ["@dump", "@dump layers", "@enabled Edit1"]
SAID = ["@history 30", "@enabled Edit1"]
KINDS = ["anew", "anew first", "far", "thicker", "move", "stretch", "middle", "longer", "join", "part"]
FILL = ["TRAMA", "@set ComboTipoTrama Color sólido", "@set Particiones 1", "@press Aceptar"]


class House:
    """A wall runs through its middle, and partitions from that to both sides. Each has a name, for the dimensions."""
    def __init__(self, chance):
        self.unit = chance.choice([1, 100, 1000])
        self.width, self.height = round(chance.uniform(7.4, 10), 2), round(chance.uniform(8, 11), 2)
        self.middle = round(self.width / 2 + chance.uniform(-0.2, 0.2), 2)
        self.parts = {f"{side}{k}": round(self.height * k / 4 + chance.uniform(-0.3, 0.3), 2)
                      for side in "LR" for k in range(1, chance.choice([3, 4]))}
        self.thicker, self.over = {}, set()  # than the others; drawn over a thinner one, which comes back when it goes
        self.filled = {}  # on their own, so often; once more when one with a hatch was erased in that room long before
        self.chains = []
        self.gone = []  # partitions whose dimensions stay
        self.alike = chance.random() < 0.5  # the floors; else each room has the other one of two
        right = self.width - 1.6
        self.jambs = {"a": 1, "a+": 2, "b": right, "b+": right + 1}  # of a window in the front of either side
        self.pillar = chance.choice([None, (3, 0.8)])  # where no partition comes

    def wide(self, name):
        return self.thicker.get(name, INNER)

    def across(self, name):
        return (OUTER, self.middle) if name[0] == "L" else (self.middle + INNER, self.width - OUTER)

    def column(self, side):
        return sorted((at, name) for name, at in self.parts.items() if name[0] == side)

    def rooms(self):
        for side in "LR":
            low = OUTER
            for at, name in [*self.column(side), (self.height - OUTER, "")]:
                yield *self.across(side), low, at
                low = at + self.wide(name)

    def size(self, room):
        x, y = self.pillar or (0, 0)
        return (room[1] - room[0]) * (room[3] - room[2]) - (room[0] < x < room[1] and room[2] < y < room[3]) * PILLAR ** 2

    def free(self, name, at):
        others = [other for other, its in self.column(name[0]) if its != name]
        low, high = sorted([at, self.parts.get(name, at)])
        passes = any(side == name[0] and low - 0.2 < old < high + 0.2 for side, old in self.gone)  # and parts its chain
        return 1.3 < at < self.height - 1.4 and all(abs(at - other) > 1 for other in others) and not passes

    def places(self):
        """along the sides of the house: where each face is now"""
        faces = {"0": 0, "height": self.height, "width": self.width, "M": self.middle, "M+": self.middle + INNER}
        return faces | self.jambs | {name + far: at + bool(far) * self.wide(name) for name, at in self.parts.items() for far in ("", "+")}

    def point(self, x, y):
        return f"{x * self.unit:.4f};{y * self.unit:.4f}".replace(".", ",")

    def click(self, x, y):
        return f"@click {x * self.unit:.4f} {y * self.unit:.4f}"

    def thick(self, wide):
        return f"@set ComboParticiones Grueso {wide * 100:g}"

    def wall(self, name):
        (low, high), at = self.across(name), self.parts[name]
        return [self.thick(self.wide(name)), "MURO", self.point(low, at), self.point(high, at), "@key Escape"]

    def area(self, room):
        x, y = room[0] + 0.5, (room[2] + room[3]) / 2
        return ["SUPERFICIE", "@set Recinto 1", "@press Aceptar", self.click(x, y), self.click(x, y), "@key Escape"]

    def stretch(self, low, high, by):
        return ["ESTIRA", self.point(*low), self.point(*high), self.point(0, 0), self.point(*by), "@key Escape"]


def draw(house, chance, bare=False):
    width, height = house.width, house.height
    corners = [(0, 0), (width, 0), (width, height), (0, height), (0, 0)]
    lines = {1: [], 100: ["@press Uni1"], 1000: ["@press Uni2"]}[house.unit]
    lines += [house.thick(OUTER), "MURO", *(house.point(*corner) for corner in corners), "@key Escape",
              house.thick(INNER), "MURO", house.point(house.middle + INNER, OUTER),
              house.point(house.middle + INNER, height - OUTER), "@key Escape",
              "@press AccZoomExtension"]
    for name in house.parts:
        lines += house.wall(name)
    doors = [house.click(house.across(name)[0] + 2.2, at) for name, at in house.parts.items() if chance.random() < 0.5]
    lines += ["CARPINTERIA", "@set PageControl1 Puertas", "@press Aceptar", *doors, "@key Escape 2"]
    windows = [house.click(house.jambs[far], 0) for far in ("a+", "b+")]
    lines += ["CARPINTERIA", "@set PageControl1 Ventanas", "@press Aceptar", *windows, "@key Escape 2"]
    if house.pillar:
        lines += ["PILAR", "@press Aceptar", house.point(*house.pillar), "@key Escape"]
    return lines if bare else lines + tell(house)


def upright(house, side):
    """dimensions along that side"""
    x, beside = {"L": (0, -1), "R": (house.width, house.width + 1)}[side]
    faces, lines = house.places(), []
    ends = ["0", *(name + far for _, name in house.column(side) for far in ("", "+")), "height"]
    for pair in zip(ends, ends[1:]):
        low, high = (faces[end] for end in pair)
        points = (x, low), (x, high), (beside, (low + high) / 2)
        lines += ["ACOLINEAL", *(house.point(*point) for point in points), "@key Escape"]
        house.chains.append(pair)
    return lines


def tell(house, sides="LR"):
    """of the plan as it is: areas, floors, filled walls, dimensions"""
    width, height, lines = house.width, house.height, []
    for number, room in enumerate(house.rooms()):
        lines += house.area(room)
        kind = "doble" if house.alike or number % 2 else "simple"
        lines += ["TRAMA", f"@set ComboTipoTrama Rayado {kind}", "@set Recinto 1", "@press Aceptar",
                  house.click(room[0] + 0.5, (room[2] + room[3]) / 2 - 0.3), "@key Escape"]
    lines += [*FILL, "T", "@key Return", "@key Escape"]
    porch = [house.point(*corner) for corner in ((0, height), (width, height), (width, height + PORCH), (0, height + PORCH))]
    lines += ["SUPERFICIE", "@set Puntos 1", "@press Aceptar", *porch, "@key Return", house.click(1, height + 0.8), "@key Escape",
              "TRAMA", "@set ComboTipoTrama Rayado simple", "@set Puntos 1", "@press Aceptar", *porch, "@key Return", "@key Escape"]
    for side in sides:
        lines += upright(house, side)
    faces = house.places()
    windows = ["0", "a", "a+", "M", "M+", "b", "b+", "width"]
    for pair in (("0", "M"), ("M", "M+"), ("M+", "width"), *zip(windows, windows[1:])):
        points = (faces[pair[0]], 0), (faces[pair[1]], 0), (width / 2, -1 if "M" in pair[0] + pair[1] else -0.6)
        lines += ["ACOLINEAL", *(house.point(*point) for point in points), "@key Escape"]
        house.chains.append(pair)
    return lines


def areas(house, dump):
    for line in dump:
        if m := re.match(r'text (\S+) (\S+) .*"([\d.,]+) m²"', line):
            yield float(m[1]) / house.unit + 0.4, float(m[2]) / house.unit, float(m[3].replace(",", "."))


def told(house, dump, room):
    return (text for text in areas(house, dump) if room[0] < text[0] < room[1] and room[2] < text[1] < room[3])


def floor(house, dump, room):
    """the pattern that fills it alone; none where two rooms are as large"""
    size = house.size(room)
    kinds = {line.split("fill=")[1] for line in dump if re.match(r"hatch .*fill=(9|10)", line)
             and abs(float(line.split()[1]) / house.unit ** 2 - size) < 0.001}
    return kinds.pop() if len(kinds) == 1 else None


def erase(house, name, dump):
    """with its door"""
    (low, high), at = house.across(name), house.parts[name]
    doors = [pick(one, house.unit) for one in openings(dump)
             if abs(one[1] / house.unit - at - house.wide(name) / 2) < house.wide(name) and low < one[0] / house.unit < high]
    return ["BORRA", house.click(high - 0.3, at), *([house.click(low + 0.3, at)] if doors else []),
            *(house.click(x / house.unit, y / house.unit) for x, y in doors), "@key Return", "@key Escape"]


def join(house, name, dump):
    """what is left to do once the partition is gone: one of both areas goes, and a floor, when they differ"""
    (low, _), at = house.across(name), house.parts[name]
    one = next(room for room in house.rooms() if room[0] == low and room[3] == at)
    other = next(room for room in house.rooms() if room[0] == low and room[2] == at + house.wide(name))
    floors = [floor(house, dump, room) for room in (one, other)]
    text = next(told(house, dump, one), None)
    if None in floors or not text or len(house.parts) < 3:
        return None
    del house.parts[name]
    house.gone.append((name[0], at))
    x, y, _ = text
    lines = ["BORRA", house.click(x - 0.2, y + 0.08), "@key Return", "@key Escape"]
    if floors[0] == floors[1]:  # then one of them fills the room already
        return lines
    return [*lines, "BORRA", house.click(one[0] + 0.3, one[2] + 0.2), "@key Return", "@key Escape"]


def change(house, chance, dump, kinds=KINDS, parts=None):
    """what the user does; the house is then as it must be. Nothing: there is no room for that"""
    kind = chance.choice(kinds)
    by = round(chance.uniform(0.2, 0.5), 2)
    name = chance.choice(parts or list(house.parts))
    (low, high), at = house.across(name), house.parts[name]
    if kind == "longer":
        house.width += by
        return house.stretch((house.width - by - OUTER - 0.1, -2), (house.width + 2, house.height + 2), (by, 0))
    if name in house.over and kind in ("anew", "anew first", "far", "thicker", "join"):
        return None
    by *= chance.choice([-1, 1])
    if kind.startswith("anew"):
        by = round(by * 3, 2)
    if kind == "middle":
        house.middle += by
        if min(house.middle, house.width - house.middle) < 3.5:
            return None
        was = house.middle - by
        return house.stretch((was - 0.05, OUTER - 0.02), (was + 0.15, house.height - OUTER + 0.02), (by, 0))
    if kind == "part":
        at = round(chance.uniform(1.4, house.height - 1.5), 2)
        name = f"{name[0]}{at}"
        if not house.free(name, at) or any(at - 0.3 < y < at + 0.2 for _, y, _ in areas(house, dump)):
            return None
        house.parts[name] = at
        house.filled[name] = 1
        new = next((room for room in house.rooms() if not list(told(house, dump, room))), None)
        if not new:
            return None
        return house.wall(name) + house.area(new) + [*FILL, house.click(high - 0.3, at), "@key Return", "@key Escape"]
    if kind == "join":
        lines = erase(house, name, dump)
        rest = join(house, name, dump)
        return rest and lines + rest
    if kind == "far":
        by *= 3
    if not house.free(name, at + by):
        return None
    lines = erase(house, name, dump)
    if kind == "far":  # what tells about the old one stays
        if any(low < x < high and min(at, at + by) - 0.3 < y < max(at, at + by) + 0.3 for x, y, _ in areas(house, dump)):
            return None
        del house.parts[name]
        often = house.filled.pop(name, 0) + 1  # those hatches may have gone there with it
        name = f"{name[0]}{at + by}"
        house.parts[name] = at + by
        house.filled[name] = often
        new = house.wall(name)
        fill = [*FILL, house.click(high - 0.3, at + by), "@key Return", "@key Escape"]
        return new + lines + fill if len(lines) == 4 and chance.random() < 0.5 else lines + new + fill
    if kind == "thicker":
        if len(lines) > 4:  # its door would be gone
            return None
        was = house.wide(name)
        house.thicker[name] = chance.choice([0.07, 0.15, 0.2])
        if house.wide(name) <= was or chance.random() < 0.5:
            return lines + house.wall(name)
        house.over.add(name)
        return house.wall(name)
    house.parts[name] = at + by
    if kind == "move":
        return ["DESPLAZA", house.click(high - 0.3, at), "@key Return", house.point(0, 0), house.point(0, by), "@key Escape"]
    if kind == "stretch":
        return house.stretch((low - 0.02, at - 0.05), (high + 0.02, at + house.wide(name) + 0.05), (0, by))
    beside = kind == "anew first" and len(lines) == 4  # its door would lie under the new one
    return house.wall(name) + lines if beside else lines + house.wall(name)


def loose(dump, rest=False):
    """a corner may be a face without length"""
    return faults(["" if re.match(r"line (\S+ \S+) \1 ", line) else line for line in dump], rest)


def untrue(house, dump):
    """what areas and dimensions say"""
    found, measured = set(), []
    for room in house.rooms():
        size = house.size(room)
        texts = [area for _, _, area in told(house, dump, room)]
        if len(texts) != 1 or abs(texts[0] - size) > 0.011:
            found.add(f"a room of {size:.2f} says {texts}")
    if not any(abs(area - PORCH * house.width) < 0.011 for _, y, area in areas(house, dump) if y > house.height):
        found.add(f"the porch is not {PORCH * house.width:.2f}")
    for line in dump:
        if line.startswith("dimension "):
            values = [float(value) / house.unit for value in re.findall(r" (-?[\d.]+)", line)[:4]]
            upright = abs(values[0] - values[2]) < abs(values[1] - values[3])
            measured.append(sorted(values[1::2] if upright else values[::2]))
    faces = house.places()
    for pair in house.chains:
        if all(end in faces for end in pair):  # else its partition is gone
            ends = sorted(faces[end] for end in pair)
            if not any(abs(ends[0] - low) + abs(ends[1] - high) < 0.002 for low, high in measured):
                found.add(f"nothing measures {pair[0]} to {pair[1]}, {ends[0]:.2f} to {ends[1]:.2f}")
    return found


def amounts(house, dump):
    """its floors; the least and the most that may be filled of its walls"""
    floors, gaps = sum(map(house.size, house.rooms())) + PORCH * house.width, 0
    for line in dump:
        if "VARKO_VE" in line:
            gaps += OUTER
        elif "VARKO_PU" in line:
            x, y = (float(value) / house.unit for value in line.split()[1:3])
            side = "L" if x < house.middle else "R"
            gaps += min((abs(at - y), house.wide(name)) for at, name in house.column(side))[1] * 0.785
    solid = house.width * (house.height + PORCH) - floors - gaps - bool(house.pillar) * PILLAR ** 2
    return floors, solid, solid + sum((often + 1) * house.wide(name) * (house.across(name)[1] - house.across(name)[0])
                                      for name, often in house.filled.items() if name in house.parts)


def filled(unit, dump, floors, least, most):
    """whether the hatches of the whole drawing are as large as they must be"""
    found, there, walls = set(), 0, 0
    for line in dump:
        if line.startswith("hatch "):
            size = float(line.split()[1]) / unit ** 2
            there, walls = (there + size, walls) if re.search("fill=(9|10)", line) else (there, walls + size)
    if abs(there - floors) > 0.01:
        found.add(f"floors {there:.3f}, not {floors:.3f}")
    if not least - 0.01 < walls < most + 0.01:
        found.add(f"walls {walls:.3f}, not {least:.3f} to {most:.3f}")
    return found


def wrong(house, dump, rest=False):
    return loose(dump, rest) | untrue(house, dump) | filled(house.unit, dump, *amounts(house, dump))


def doubts(said, dimensions, lines):
    """the last word on areas, on hatches, and on dimensions where all of them still have their walls; an undo takes back
    what was said after it"""
    if any("Ctrl+Z" in line for line in lines):
        return set()
    last = {line.split()[0]: line for line in said if re.match("(Superficies|Tramas|Cotas) ", line)}
    return {line for line in last.values() if " no " in line and (dimensions or not line.startswith("Cotas"))}


def whole(house, lines):
    """whether every dimension has its walls, and nothing was taken back: the history keeps what was said then"""
    if not isinstance(house, House) or any("Ctrl+Z" in line for line in lines):
        return False
    return {end for pair in house.chains for end in pair} <= {*house.places()}


def session(seed, folder, House=House, draw=draw, change=change, wrong=wrong, undos=8):
    chance = random.Random(seed)
    house = House(chance)
    lines = draw(house, chance)
    (dump,), *_ = play(folder, [*lines, *LOOK])
    found, done = wrong(house, dump), []
    for _ in range(STEPS):
        if found:
            break
        new = copy.deepcopy(house)
        done = change(new, chance, dump)
        if not done:
            continue
        (said, after, *undone), code, err = play(folder, [*lines, *done, *SAID, *LOOK, *(["@key Ctrl+Z", *LOOK] * undos)])
        back = next((count for count, was in enumerate(undone, 1) if not same(dump, was)), 0)
        found = {err[-300:]} if code else wrong(new, after) | (set() if back else {"undo"}) | doubts(said, whole(new, lines), lines)
        lines += done
        if not found and chance.random() < 0.2:
            lines.append(f"@key Ctrl+Z {back}")
        else:
            house, dump = new, after
    if not found:
        return f"{seed} holds"
    script = pathlib.Path(tempfile.gettempdir()) / f"plan_{seed}.txt"
    script.write_text("\n".join(lines) + "\n")
    return f"{seed} FAULT {'; '.join(sorted(found))}\n  in {script}, after\n  " + "\n  ".join(done)


if __name__ == "__main__":
    for number in seeds():
        with tempfile.TemporaryDirectory(prefix="plan") as home:
            print(session(number, home), flush=True)
