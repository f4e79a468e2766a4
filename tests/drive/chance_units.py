#!/usr/bin/env python3
"""chance_units.py [FIRST [LAST]]: draws a finished plan by chance and changes it, in metres at the origin and once more
in another unit, turned by quarters, or where a surveyor would have it, and looks whether both are the same drawing.
Names the first things that only one of them has, and the shortest script that shows it, for both. What lies a hair's
breadth from something else may well differ. Environment: DRIVE; JOBS=3; PLACE, such as "2 0 0 0 1": the unit as in
UNITS, quarter turns, where the origin goes, and the unit in which lengths are typed."""
import math
import os
import pathlib
import random
import re
import subprocess
import tempfile
from concurrent.futures import ThreadPoolExecutor

from chance import drive, seeds

MEASURE = """PREFERENC
@set CBunidibujo Metros
@press Aceptar
@press MenuItemMediciones
MPARTICIONES
T
@key Return
@press? Aceptar
@press? Sí
@key Escape 3
@value GridTablaParamentos
@press TBItem149
@press Bsumaelem
@press Aceptar
@press? Aceptar
@value StringGrid1
@press Bcierra
@press? No""".split("\n")
UNITS = [1, 100, 1000, 1 / 0.3048]  # of them in a metre
SHOWN = ["Metros", "Centímetros", "Milímetros"]
PLACES = [(1, 0, 0, 0), (1, 0, 0, 0, 1), (2, 0, 0, 0), (2, 0, 0, 0, 2), (3, 0, 0, 0), (0, 1, 0, 0), (0, 2, 0, 0),
          (0, 3, 0, 0), (0, 0, 431250, 4583720), (2, 0, 431250, 4583720)]
KINDS = "line arc circle insert text hatch point polyline dimensionlinear dimensionaligned".split()
NEAR = 0.0015  # metres


class Place:
    """where the plan lies; it writes what the user does there, and reads what has come of it"""
    def __init__(self, unit, turn, x, y, shown=0):
        self.name, self.unit, self.turn, self.shift, self.shown = unit, UNITS[unit], turn, (x, y), shown

    def there(self, x, y):
        for _ in range(self.turn):
            x, y = -y, x
        return (x + self.shift[0]) * self.unit, (y + self.shift[1]) * self.unit

    def back(self, x, y):
        x, y = x / self.unit - self.shift[0], y / self.unit - self.shift[1]
        for _ in range(self.turn):
            x, y = y, -x
        return x, y

    def write(self, plan):
        lines = ["@press AccNinguno", f"@press Uni{self.name}", "PREFERENC", f"@set CBunidibujo {SHOWN[self.shown]}", "@press Aceptar"]
        for step in plan:
            for item in step:
                kind, *values = item if isinstance(item, tuple) else ("", item)
                if kind == "typed":
                    lines.append("{:.6f};{:.6f}".format(*self.there(*values)).replace(".", ","))
                elif kind in ("click", "move"):
                    lines.append("@{} {:.6f} {:.6f}".format(kind, *self.there(*values)))
                elif kind == "length":
                    lines.append(values[1] + f"{values[0] * UNITS[self.shown]:g}".replace(".", ","))
                elif kind == "drawn":  # a length that is typed in the drawing's unit
                    lines.append(values[1] + f"{values[0] * self.unit:g}".replace(".", ","))
                elif kind == "window":  # to the right, which is another one than to the left
                    ends = self.there(*values[:2]), self.there(*values[2:])
                    lines += ["{:.6f};{:.6f}".format(*end).replace(".", ",") for end in sorted(ends)]
                else:
                    lines.append(item)
        return lines + ["@dump", *MEASURE, "@enabled Edit1"]

    def read(self, line):
        """what it is, and its places and lengths in the plan"""
        if " | " in line:  # a row of what was measured
            figures = r"\b\d+(?:\.\d+)?\b"
            return re.sub(figures, "#", line), [float(figure) / 10 for figure in re.findall(figures, line)]
        if self.shown:  # which areas follow
            line = re.sub(r"([\d.]+) .m²", lambda area: f"{float(area[1]) / UNITS[self.shown] ** 2:.2f} m²", line)
        kind, *rest = re.sub(r'".*|[A-Z]+=.*', "", line).split()
        said = re.findall(r'"(VARKO_\w\w|.*?)[_"]', line)  # joinery's sizes are in the unit
        if kind == "dimension":
            kind, *rest = kind + rest[0], *rest[1:]
        if kind not in KINDS:
            return None
        numbers = [float(number) for number in rest if re.fullmatch(r"[-\d.e+]+", number)]
        if kind == "hatch":
            return kind, [numbers[0] / self.unit ** 2]
        if kind == "polyline":
            corners = [self.back(*corner) for corner in zip(numbers[::2], numbers[1::2])]
            return kind, [least(side) for side in zip(*corners) for least in (min, max)]
        one = self.back(*numbers[:2])
        if kind == "line" or kind.startswith("dim"):
            other = self.back(*numbers[2:4])
            slope = one[0] - other[0] if abs(one[0] - other[0]) > abs(one[1] - other[1]) else one[1] - other[1]
            ends = [*one, *other] if slope < 0 else [*other, *one]
            return (kind, ends) if math.dist(one, other) > 2 * NEAR else None
        if kind in ("arc", "circle"):
            return kind, [*one, numbers[2] / self.unit]
        return " ".join([kind, *said]), [] if kind == "text" and self.turn else list(one)


def play(folder, lines):
    """what was printed before each answer to "@enabled Edit1", how it ended, and the errors"""
    file = pathlib.Path(folder) / "step.txt"
    file.write_text("\n".join(lines) + "\n")
    run = subprocess.run([drive, "-k", "--home", folder, file], capture_output=True, timeout=120)
    *dumps, rest = run.stdout.decode().split("\n1\n")
    return [dump.split("\n") for dump in dumps], run.returncode, run.stderr.decode()


def differ(a, b):
    """what only one of two drawings has"""
    left, alone = list(b), []
    for kind, values in a:
        same = [one for one in left if one[0] == kind and all(abs(x - y) < NEAR for x, y in zip(one[1], values))]
        if same:
            left.remove(same[0])
        else:
            alone.append((kind, values))
    return alone, left


HERE = Place(0, 0, 0, 0)


class Plan(random.Random):
    """the user's steps: each is a list of what he types and clicks, with places in metres"""
    def near(self, far=0.8):
        return self.choice([0, round(self.uniform(-far, far), 3)])

    def along(self, wall, part=None):
        part = part or self.uniform(0.2, 0.8)
        return tuple(round(a + part * (b - a), 3) for a, b in zip(*wall))

    def inner(self, a, b, thick):
        """a place on the inner face of an outer wall"""
        x, y = self.along((a, b), self.uniform(0.3, 0.7))
        far = math.dist(a, b)
        return round(x - thick * (b[1] - a[1]) / far, 3), round(y + thick * (b[0] - a[0]) / far, 3)

    def draw(self):
        wide, high = self.uniform(6, 11), self.uniform(6, 10)
        slant = self.choice([0, 0.8])
        corners = [(round(x + self.near(slant), 3), round(y + self.near(slant), 3))
                   for x, y in ((0, 0), (wide, 0), (wide, high), (0, high))]
        self.corners, self.box = corners, (wide, high)
        thick = self.choice([0.2, 0.25, 0.3, 0.45])
        yield [thickness(thick), "MURO", *typed(*corners, corners[0]), "@key Escape"]
        yield ["@press AccZoomExtension"]
        middle = self.inner(*corners[:2], thick), self.inner(*corners[2:], thick)
        self.walls = [middle]
        for ends in self.sample([(corners[3], corners[0]), corners[1:3]], self.choice([1, 2])):
            self.walls.append((self.inner(*ends, thick), self.along(middle)))
        for k, (a, b) in enumerate(self.walls):
            straight = k and self.random() < 0.4  # to where it meets the slanted one at right angles
            if straight:
                b = self.along(middle, (a[1] - middle[0][1]) / (middle[1][1] - middle[0][1]))
                self.walls[k] = a, b
            yield [thickness(0.1), "MURO", *typed(a), ("click", *b) if straight else typed(b)[0], "@key Escape"]
        self.outer = list(zip(corners, corners[1:] + corners[:1]))
        for page in self.sample(["Puertas", "Ventanas", "Armarios"], 2):
            yield ["CARPINTERIA", f"@set PageControl1 {page}", "@press Aceptar",
                   *(("click", *self.along(wall)) for wall in self.sample(self.walls + self.outer, 2)), "@key Escape 2"]
        if self.random() < 0.5:
            place = "click", *self.along(self.choice(self.outer))
            yield ["PILAR", "@set ChRecubrimiento 1", "@press Aceptar", place, "@key Escape 2"]
        if self.random() < 0.3:  # a bay
            a, b = self.along(corners[1:3], 0.3), self.along(corners[1:3], 0.7)
            yield ["MCURVO", *typed(a, (a[0] + 1.5, (a[1] + b[1]) / 2), b), ("click", a[0] + 3, a[1]), "@key Escape"]
        yield from self.sample(list(self.finish()), self.randrange(5))

    def finish(self):
        room = self.room()
        yield ["SUPERFICIE", "@press Aceptar", room, room, "@key Escape 2"]
        yield ["TRAMA", "@set ComboTipoTrama Rayado doble", "@set Recinto 1", "@press Aceptar", room, "@key Escape 2"]
        yield ["TRAMA", "@set ComboTipoTrama Color sólido", "@set Particiones 1", "@press Aceptar",
               "T", "@key Return", "@key Escape 2"]
        (a, b), side = self.choice(self.outer), self.choice([-1, 12])
        yield [self.choice(["ACOALINEADA", "ACOLINEAL"]), *typed(a, b, (side, side)), "@key Escape"]

    def room(self):
        return "click", *self.along((self.along(self.choice(self.outer)), self.along(self.walls[0])), 0.5)

    def change(self, there):
        wide, high = self.box
        lines = [((a, b), (c, d)) for kind, (a, b, c, d) in there if math.hypot(c - a, d - b) > 0.5]
        part, wall, other = self.sample(lines, 3)
        pick, one, two = (("click", *self.along(line)) for line in (part, wall, other))
        by = self.near(0.6), self.near(0.6)
        end = part[1][0] + by[0], part[1][1] + by[1]
        far = ["T", "@key Return"]
        right = "window", round(self.uniform(1, wide - 1), 3), -3, wide + 4, high + 4
        return self.choice([
            ["ESTIRA", right, *typed((0, 0), (round(self.uniform(0.2, 1), 3), 0)), "@key Escape"],
            ["DESPLAZA", pick, "@key Return", *typed((0, 0), by), "@key Escape"],
            ["COPIA", pick, "@key Return", *typed((0, 0), by), "@key Escape 2"],
            ["SIMETRIA", *far, *typed((wide + 1, 0), (wide + 1, 3)), "@key Escape 2"],
            ["BORRA", pick, "@key Return", "@key Escape"],
            [thickness(0.15), "MURO", *typed(*part), "@key Escape"],
            ["GIRA", *far, *typed((0, 0)), str(self.choice([7, 30, 90])), "@key Escape"],
            ["PARTE", one, *typed(self.along(wall, 0.3), self.along(wall, 0.5)), "@key Escape"],
            ["EMPALME", length(self.choice([0, 0.5])), one, two, "@key Escape"],
            ["RECORTA", "@key Return", pick, "@key Return", "@key Escape"],
            ["ALARGA", one, "@key Return", two, "@key Return", "@key Escape"],
            ["ESTIRA1", one, two, "@key Escape"],
            ["PIVOTA", ("click", *self.along(part, 0.8)), *typed(end), "@key Escape"],
            ["MPARALELO", length(1), pick, ("click", pick[1] + 1, pick[2] + 0.5), ("click", pick[1] + 3, pick[2] + 0.5),
             "@key Escape"],
            ["PARALELA", length(0.3), one, ("click", one[1] + 1, one[2] + 0.5), "@key Escape"],
            ["CURVAESQUINA", length(1), one, two, "@key Escape"],
            ["CRUCE", one, "@key Escape"],
            [pick, ("click", *part[1]), *typed(self.choice([self.along(other), end])), "@key Escape 2"],
            ["CAMARA", "@set RBEjemuro 1", "@press Aceptar", pick, "@key Escape 2"],
            ["SPIGUALES", "3", *typed(*part), "@key Escape"],
            ["SDISTANCIA", length(0.7), *typed(*part), "@key Escape"],
            ["STRIANGULA", length(3), typed(part[0])[0], length(4), typed(part[1])[0], "@key Escape"],
            ["SINTERSEC", one, two, "@key Escape"],
            ["CIRTG2R", one, two, length(0.5, "@set Edit1 "), "@press? Aceptar", "@key Escape 2"],
            ["CIRTG3R", pick, one, two, "@key Escape"],
            ["CIRCULO", *typed(end), length(1.2), "@key Escape"],
            ["ZONABORRADO", *typed(*(self.along((end, corner), 0.5) for corner in self.corners)), "@key Escape"],
            ["ACOAUTOMATICA", *typed(self.along(self.outer[3]), self.along(self.outer[1])), "@key Escape"],
            ["DISTRIBUIR", "@set RBrefer 1", "@press Aceptar", "@set Nelemen1 3", ("drawn", 0.8, "@set Distancia1 "),
             "@press Aceptar", *typed(*part), "@key Escape 2"],
            ["ESCALERA", "@press Aceptar", *typed((wide + 2, 0), (wide + 3, 1)), "@key Escape 2"],
            ["ESCALA", *far, *typed((0, 0)), "0,8", "@key Escape"],
            ["ALINEAR", pick, "@key Return", *typed(*part, *wall), "@press? No", "@key Escape 2"],
            [pick, "@key Ctrl+C", "@key Escape", "@key Ctrl+V", ("click", wide + 3, 2), "@key Escape 2"],
            ["MURO", *typed(end), ("move", wide + 5, end[1]), length(2.5), "@key Escape"],
            ["DIVIDE", "3", *typed(*other), "@key Escape"]])


def length(metres, field=""):
    return "length", metres, field


def thickness(metres):
    return length(metres, "@set ComboParticiones ")


def typed(*points):
    return [("typed", *point) for point in points]


def drawing(plan, place):
    with tempfile.TemporaryDirectory(prefix="units") as folder:
        dumps, code, err = play(folder, place.write(plan))
    return [one for line in dumps[-1] if (one := place.read(line))] if dumps else [("ends with", [code])]


def compare(plan, place):
    return differ(drawing(plan, HERE), drawing(plan, place))


def session(seed):
    chance = Plan(seed)
    plan = list(chance.draw())
    for _ in range(3):
        plan.append(chance.change([one for one in drawing(plan, HERE) if one[0] == "line"]))
    at = os.environ.get("PLACE", "").split()
    place = Place(*map(int, at)) if at else Place(*PLACES[seed % len(PLACES)])
    found = compare(plan, place)
    if not any(found):
        return f"{seed} holds"
    for step in reversed(plan[1:]):
        less = [one for one in plan if one is not step]
        if any(now := compare(less, place)):
            plan, found = less, now
    for k, where in enumerate((HERE, place)):
        script = pathlib.Path(tempfile.gettempdir()) / f"units_{seed}{'ab'[k]}.txt"
        script.write_text("\n".join(where.write(plan)) + "\n")
    names = [next((item for item in step if item[0] not in ("@", "length")), "") for step in plan]
    return f"{seed} FAULT at {vars(place)}: {names}\n    here:  {found[0][:4]}\n    there: {found[1][:4]}"


if __name__ == "__main__":
    with ThreadPoolExecutor(int(os.environ.get("JOBS", 3))) as pool:
        for said in pool.map(session, seeds()):
            print(said, flush=True)
