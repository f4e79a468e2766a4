#!/usr/bin/env python3
"""chance_walls.py [FIRST [LAST]]: places, moves, copies, turns, cuts, pastes and erases doors, windows and pillars in the
house of tests/cases/casa by chance, one session for each seed, and looks after each step whether
- every end of a wall still meets something;
- every gap has its opening;
- one undo gives back the drawing, and one redo the step.
Names the first step that does not hold, and the drawing from before it. Environment: DRIVE; STEPS=25."""
import math
import os
import pathlib
import random
import re
import subprocess
import tempfile

from chance import drive, house, same, seeds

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


if __name__ == "__main__":
    with tempfile.TemporaryDirectory(prefix="house") as folder:
        end = pathlib.Path(folder) / "end.txt"
        end.write_text("@save casa.vdml\n")
        subprocess.run([drive, "--home", folder, *house[:2], end], check=True, capture_output=True)
        start = (pathlib.Path(folder) / "casa.vdml").read_bytes()
    for seed in seeds():
        print(session(seed, start), flush=True)
