#!/usr/bin/env python3
"""chance_walls.py [FIRST [LAST]]: plays two sessions for each seed. The first draws a house by chance (outlines.py), moves,
stretches, parts, tears down and builds its walls, and looks after each step whether
- the walls are drawn exactly as they must be, with nothing else;
- an undo gives back the drawing.
The second places, moves, copies, turns, cuts, pastes and erases doors, windows and pillars in the house of tests/cases/casa,
and looks whether
- every end of a wall still meets something;
- every gap has its opening;
- one undo gives back the drawing, and one redo the step.
Names the first step that does not hold, and the script or the drawing that shows it. Environment: DRIVE; STEPS=25."""
import copy
import math
import os
import pathlib
import random
import re
import subprocess
import tempfile

from chance import drive, house, same, seeds
from outlines import INNERS, KINDS, OUTERS, Plan, ahead, along, beside, differ, sides, towards

STEPS = int(os.environ.get("STEPS", 25))


def play(folder, lines):
    file = pathlib.Path(folder) / "step.txt"
    file.write_text("\n".join(lines) + "\n")
    run = subprocess.run([drive, "-k", "--home", folder, file], capture_output=True, timeout=120)
    dumps, part = [], []
    for line in run.stdout.decode().split("\n")[:-1]:
        if line == "1":  # @enabled Edit1, after each dump
            dumps.append(part)
            part = []
        else:
            part.append(line)
    return dumps, run.returncode, run.stderr.decode()


def openings(dump):
    """place, direction and kind of what stands in walls"""
    found = []
    for line in dump:
        if m := re.match(r'insert (\S+) (\S+) (\S+) (\S+) (\S+) "VARKO_(PU|VE|AR|PI)_', line):
            x, y, sx, sy, turn = map(float, m.groups()[:5])
            found.append((x, y, sx, sy, math.radians(turn), m[6]))
    return found


def pick(opening, unit=1):
    """a point on the door's leaf, the window's frame, or the pillar's outline, where nothing else lies"""
    x, y, sx, sy, turn, kind = opening
    dx, dy = {"PU": (0.03, 0.4), "VE": (0.1, -0.02), "AR": (0.1, 0), "PI": (0, 0.15)}[kind]
    dx, dy = dx * sx * unit, dy * sy * unit
    return x + dx * math.cos(turn) - dy * math.sin(turn), y + dx * math.sin(turn) + dy * math.cos(turn)


def distance(p, a, b):
    """from a point to a segment"""
    along = ((p[0] - a[0]) * (b[0] - a[0]) + (p[1] - a[1]) * (b[1] - a[1])) / (math.dist(a, b) ** 2 or 1)
    along = min(max(along, 0), 1)
    return math.dist(p, (a[0] + along * (b[0] - a[0]), a[1] + along * (b[1] - a[1])))


def faults(dump, rest=False):
    """ends of walls that meet nothing, and gaps that nothing stands in; where walls may rest on others, these stay whole"""
    lines, count = [], {}
    for number, line in enumerate(dump):
        if line.startswith("line "):
            a, b, c, d = map(float, line.split()[1:5])
            lines.append((number + 1, line, (a, b), (c, d)))
            for p in {(round(a, 3), round(b, 3)), (round(c, 3), round(d, 3))}:
                count[p] = count.get(p, 0) + 1
    loose = {f"open end {p}" for number, line, a, b in lines if " MURO=" in line
             for p in ((round(a[0], 3), round(a[1], 3)), (round(b[0], 3), round(b[1], 3))) if count[p] < 2
             and not (rest and any(distance(p, c, d) < 0.002 for other, _, c, d in lines if other != number))}
    stand = [one[:2] for one in openings(dump)]
    jambs = {number: (a, b, int(m[1])) for number, line, a, b in lines if (m := re.search(r" MOCHETA=#(\d+)", line))}
    full = {number for number, (a, b, _) in jambs.items() if any(distance(p, a, b) < 0.002 for p in stand)}
    return loose | {f"empty gap at {a}" for number, (a, b, other) in jambs.items() if not {number, other} & full}


def step(chance, dump):
    there = openings(dump)
    lines = [(line, (a, b), (c, d)) for line in dump if " MURO=" in line or " MOCHETA=" in line
             for a, b, c, d in [map(float, line.split()[1:5])] if line.startswith("line ")]
    # What lies upon a wall without standing in it can't be picked.
    one = chance.choice([one for one in there if all(distance(pick(one), a, b) > 0.06 for _, a, b in lines)] or there)
    click = "@click {:.4f} {:.4f}".format(*pick(one))
    by = chance.choice([(chance.uniform(-2, 2), 0), (0, chance.uniform(-2, 2)), (chance.uniform(-9, 9), chance.uniform(-6, 6))])
    if chance.random() < 0.5:  # along its own wall
        far = chance.uniform(-2, 2)
        by = far * math.cos(one[4]), far * math.sin(one[4])
    to = "{:.3f};{:.3f}".format(*by).replace(".", ",")
    at = "{:.4f};{:.4f}".format(*one[:2]).replace(".", ",")
    a, b, c, d = map(float, chance.choice([line for line in dump if " MURO=" in line]).split()[1:5])
    part = chance.random()
    wall = f"@click {a + part * (c - a):.3f} {b + part * (d - b):.3f}"
    spot = a + part * (c - a), b + part * (d - b)
    if (any(math.dist(spot, other[:2]) < 3 for other in there)
            or any(distance(spot, *ends) < 0.5 for line, *ends in lines if " MOCHETA=" in line)):
        wall = "@key Escape"  # nobody puts a pillar into a door
    return chance.choice([
        ["CARPINTERIA", "@set PageControl1 " + chance.choice(["Puertas", "Ventanas", "Armarios"]), "@press Aceptar", wall],
        ["PILAR", "@set ChRecubrimiento 1", "@press Aceptar", wall],
        ["DESPLAZA", click, "@key Return", "0;0", to],
        ["COPIA", click, "@key Return", "0;0", to, "@key Escape"],
        ["GIRA", click, "@key Return", at, chance.choice(["90", "180", "30"])],
        ["BORRA", click, "@key Return"],
        [click, "@key Ctrl+X"],
        [click, "@key Ctrl+C", "@key Escape", "@key Ctrl+V", "@click {:.3f} {:.3f}".format(one[0] + by[0], one[1] + by[1])],
        [click, "@click {:.4f} {:.4f}".format(*one[:2]), "@click {:.3f} {:.3f}".format(one[0] + by[0], one[1] + by[1])]])


def session(seed, start):
    chance = random.Random(seed)
    with tempfile.TemporaryDirectory(prefix="walls") as folder:
        plan = pathlib.Path(folder) / "plan.vdml"
        plan.write_bytes(start)
        look = ["@dump", "@enabled Edit1"]
        (dump,), *_ = play(folder, ["@start plan.vdml", *look])
        for _ in range(STEPS):
            if len(openings(dump)) < 3:
                break
            done, was = step(chance, dump), plan.read_bytes()
            dumps, code, err = play(folder, ["@start plan.vdml", *look, *done, "@key Escape 3", *look, "@key Ctrl+Z", *look, "@key Ctrl+Y",
                                             *look, "@save plan.vdml", "@press? Aceptar", "@press? Sí"])
            if code or len(dumps) != 4:
                return f"{seed} FAULT ends with {code}: {err[-300:]}\n  " + "\n  ".join(done)
            before, after, undone, redone = dumps
            wrong = faults(after) - faults(before) or same(after, redone) or (before != after and same(before, undone))
            if wrong:
                kept = pathlib.Path(tempfile.gettempdir()) / f"walls_{seed}.vdml"
                kept.write_bytes(was)
                return f"{seed} FAULT {wrong}\n  in {kept}:\n  " + "\n  ".join(done)
            dump = after
        return f"{seed} holds"


class House(Plan):
    """as it is typed, clicked and read"""
    def at(self, p, way=1):
        c, s = math.cos(self.turn), way * math.sin(self.turn)
        return p[0] * c - p[1] * s, p[0] * s + p[1] * c

    def point(self, p):
        return "{:.5f};{:.5f}".format(*(x * self.unit for x in self.at(p))).replace(".", ",")

    def click(self, p):
        return "@click {:.5f} {:.5f}".format(*(x * self.unit for x in self.at(p)))

    def lines(self, dump, tag=""):
        for line in dump:
            if line.startswith("line ") and tag in line:
                a, b, c, d = (float(x) / self.unit for x in line.split()[1:5])
                yield self.at((a, b), -1), self.at((c, d), -1)

    def wall(self, name, chance):
        a, b, c, d = self.quad(name)
        ends = (a, b) if name < self.ring or chance.random() < 0.5 else (c, d)
        return [f"@set ComboParticiones Grueso {self.walls[name].wide * 100:g}", "MURO", *map(self.point, ends), "@key Escape"]

    def begin(self, chance):
        lines = [*{1: [], 100: ["@press Uni1"], 1000: ["@press Uni2"]}[self.unit], "@set CheckHV 0"]
        for name in self.walls:
            lines += self.wall(name, chance) + ["@press AccZoomExtension"] * (name == self.ring - 1)
        return lines

    def pieces(self, name, dump):
        """a point on each piece of that wall; one of its faces is enough"""
        a, b, c, d = self.quad(name)
        there, found, done = list(self.lines(["line 0 0 0 0" if line[:5] != "line " else line for line in dump])), [], set()
        for number, line in enumerate(dump, 1):
            ends, mate = there[number - 1], re.search(r" MURO=#(\d+)", line)
            if mate and number not in done and math.dist(*ends) > 0.05 and any(
                    all(beside(p, *face) < 0.002 for p in ends) for face in ((a, b), (d, c))):
                done.add(int(mate[1]))
                found.append(self.click(ahead(ends[0], towards(*ends), 0.4 * math.dist(*ends))))
        return found

    def erase(self, names, dump):
        """with their doors"""
        there = {tuple(self.at([x / self.unit for x in one[:2]], -1)): pick(one, self.unit) for one in openings(dump)}
        lines = []
        for name in names:
            wall = self.walls[name]
            doors = [ahead(wall.face(0.5), wall.u, sum(gap) / 2) for gap in wall.gaps]
            lines += self.pieces(name, dump) + ["@click {:.4f} {:.4f}".format(*there[min(there, key=lambda p: math.dist(p, door))])
                                                for door in doors]
        return ["BORRA", *lines, "@key Return", "@key Escape"]

    def stretch(self, low, high, by):
        return ["ESTIRA", *map(self.point, (low, high, (0, 0), by)), "@key Escape"]

    def cut(self, axis, at, by):
        """all that lies beyond a line goes on"""
        if at > max(p[axis] for name in self.walls for p in self.quad(name)) - 0.1:
            return None
        for name, wall in self.walls.items():
            far = [p[axis] - at for p in self.quad(name)]
            if min(map(abs, far)) < 0.05:
                return None
            if min(far) > 0:
                wall.shift((by, 0) if axis == 0 else (0, by))
            elif max(far) > 0:
                starts = [wall.p[axis] + wall.u[axis] * end - at for gap in wall.gaps for end in gap]
                if abs(wall.u[1 - axis]) > 1e-6 or any(a * b < 0 or min(abs(a), abs(b)) < 0.05 for a, b in zip(starts[::2], starts[1::2])):
                    return None
                wall.gaps = [tuple(end + by * wall.u[axis] * (wall.p[axis] + wall.u[axis] * end > at) for end in gap)
                             for gap in wall.gaps]
        return self.stretch((at, -99) if axis == 0 else (-99, at), (99, 99), (by, 0) if axis == 0 else (0, by))

    def door(self, name, dump):
        """where it stands, read off the drawing"""
        wall, known = self.walls[name], [end for gap in self.walls[name].gaps for end in gap]
        jambs = [along(a, wall.p, ahead(wall.p, wall.u, 1)) for a, b in self.lines(dump, " MOCHETA=")
                 if all(min(beside(p, *side) for side in sides(self.quad(name))) < 0.002 for p in (a, b))]
        new = sorted({round(at, 4) for at in jambs if all(abs(at - end) > 0.01 for end in known)})
        if len(new) == 2 and 0.5 < new[1] - new[0] < 1.6:
            wall.gaps.append(tuple(new))
            return self.sound()
        return False


def rebuild(house, chance, dump):
    """what the user does, and the house that must come of it. Nothing: there is no room for that"""
    kind, new, name = chance.choice(KINDS), copy.deepcopy(house), chance.choice(sorted(house.walls))
    wall, quad = new.walls[name], house.quad(name)
    by = round(chance.choice([chance.uniform(0.05, 0.6), chance.uniform(0.3, 1.5)]) * chance.choice([-1, 1]), 2)
    d = wall.n[0] * by, wall.n[1] * by
    slanted = any(0.01 < abs(wall.u[0] * other.u[0] + wall.u[1] * other.u[1]) < 0.99 for other in house.walls.values())
    if kind in ("move", "stretch", "other", "over") and slanted:
        return None
    if kind in ("stretch", "cut") and (house.turn or slanted):
        return None
    if kind in ("move", "stretch"):
        wall.shift(d)
        low, high = ([end(p[k] for p in quad) for k in (0, 1)] for end in (min, max))
        done = (["DESPLAZA", *house.pieces(name, dump), "@key Return", house.point((0, 0)), house.point(d), "@key Escape"]
                if kind == "move" else house.stretch([x - 0.03 for x in low], [x + 0.03 for x in high], d))
    elif kind == "cut":
        done = new.cut(axis := chance.choice([0, 1]), chance.uniform(0.5, max(p[axis] for p in quad) + 0.1), by)
    elif kind in ("other", "over"):  # as thick as another one, or drawn over it
        was = copy.deepcopy(wall)
        wall.wide = chance.choice([wide for wide in (OUTERS if name < house.ring else INNERS) if wide != wall.wide])
        if was.under or kind == "over" and wall.wide < was.wide:
            return None
        if kind == "other":
            wall.gaps = []
        else:
            wall.under = was
        done = house.erase([name], dump) * (kind == "other") + new.wall(name, chance)
        if kind == "other" and {side for one in house.on(name) for end, side in house.walls[one].ends if end == name} >= {-1, 1}:
            done += ["CRUCE", house.click(ahead(new.quad(name)[0], wall.u, 0.05)), "@key Escape"]  # two opposite ones have become one meanwhile
    elif kind in ("erase", "several"):
        names = [one for one in house.walls if one >= house.ring and not house.on(one) and not house.walls[one].under]
        if len(names) < (number := 1 + (kind == "several")):
            return None
        names = chance.sample(names, number)
        for one in names:
            del new.walls[one]
        done = house.erase(names, dump)
    elif kind == "add":
        done = new.add(chance)
        done = done and new.wall(done, chance)
    else:
        far = math.dist(quad[0], quad[1])
        s, t = sorted(chance.uniform(0.4, far - 0.4) for _ in range(2)) if far > 1.2 else (0, 0)
        a, b = (ahead(quad[0], wall.u, at) for at in (s, t))
        if kind == "door" and t > 1:
            return ["CARPINTERIA", "@set PageControl1 Puertas", "@press Aceptar", house.click(b), "@key Escape 2"], new, name
        taken = [p for gap in house.gaps() for p in gap] + [p for other in house.on(name) for p in house.quad(other)]
        if t - s < 0.3 or any(beside(p, a, b) < 0.4 for p in taken) or any(min(gap) < s + 2 and max(gap) > t - 2 for gap in wall.gaps):
            return None
        done = ["PARTE", house.click(ahead(a, wall.u, (t - s) / 2)), house.point(a), house.point(b), "@key Escape",  # and drawn again
                f"@set ComboParticiones Grueso {wall.wide * 100:g}", "MURO", house.point(a), house.point(b), "@key Escape"]
    return (done, new, None) if done and new.sound() else None


def changes(seed):
    """of a house drawn by chance: after each, exactly its outline must be there, and one undo or a few take it back"""
    chance = random.Random(seed)
    house = House(chance)
    lines, done, look = house.begin(chance), [], ["@dump", "@enabled Edit1"]
    with tempfile.TemporaryDirectory(prefix="house") as folder:
        (dump,), *_ = play(folder, lines + look)
        wrong = differ(house.truth(), list(house.lines(dump)))
        for _ in range(STEPS):
            if wrong or not (what := rebuild(house, chance, dump)):
                continue
            done, new, door = what
            dumps, code, err = play(folder, [*lines, *done, *look, *["@key Ctrl+Z", *look] * 7])
            if door is not None and not code and not new.door(door, dumps[0]):
                continue  # it had no room
            wrong = {f"ends with {code}: {err[-300:]}"} if code else differ(new.truth(), list(new.lines(dumps[0])))
            if not wrong and all(same(dump, was) for was in dumps[1:]):
                wrong = {"undo"}
            lines += done
            house, dump = new, dumps[0]
    if not wrong:
        return f"{seed} holds, changed"
    script = pathlib.Path(tempfile.gettempdir()) / f"house_{seed}.txt"
    script.write_text("\n".join(lines) + "\n")
    return f"{seed} FAULT {'; '.join(sorted(wrong))}\n  in {script}, after\n  " + "\n  ".join(done)


if __name__ == "__main__":
    with tempfile.TemporaryDirectory(prefix="house") as folder:
        end = pathlib.Path(folder) / "end.txt"
        end.write_text("@save casa.vdml\n")
        subprocess.run([drive, "--home", folder, *house[:2], end], check=True, capture_output=True)
        start = (pathlib.Path(folder) / "casa.vdml").read_bytes()
    for seed in seeds():
        print(changes(seed), flush=True)
        print(session(seed, start), flush=True)
