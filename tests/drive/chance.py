#!/usr/bin/env python3
"""chance.py [FIRST [LAST]]: plays sessions of chance commands in the house of tests/cases/casa, one for each seed, and
looks after every few of them whether
- the program still answers and no window or command is stuck;
- undoing what a command did gives back the drawing that was there before, and redoing it the one after;
- the drawing is the same when it is saved, the program killed and the file opened again, and so are the rooms measured;
- each face of a wall knows its other face.
Names what does not hold, with the shortest script found for it; that begins with the house's "casa.vdml". Environment: DRIVE, the driver to use
(build-sanitize/drive finds more); JOBS=4; STEPS=25, commands in a session; KEEP=1 leaves the script as it is."""
import os
import pathlib
import random
import re
import shutil
import subprocess
import sys
import tempfile
from concurrent.futures import ProcessPoolExecutor, as_completed

sources = pathlib.Path(__file__).resolve().parents[2]
drive = os.path.abspath(os.environ.get("DRIVE", sources / "build/drive"))
house = sorted((sources / "tests/cases/casa").glob("[1-6]_*.txt"))
typed = re.findall(r'\{\w+, \d+, u"([A-ZÑ0-9]{2,})"', (sources / "services/comandos.cpp").read_text())
typed.remove("QUITA")
actions = sorted(set(re.findall(r'^    \{"(\w+)", (?:0|comando::)', (sources / "shell/acciones.cpp").read_text(), re.M))
                 - {"AccQuita", "AccCerrar", "TBItem19", "CerrarT", "TBItem150"})  # what closes the drawing

MEASURING = ["MRECINTO", "MRECINTO", "MPARTICIONES", "MOBJETOS", "ASIGNAR", "SUPERFICIE"]

SETTLE = ["@press? Cancelar", "@press? No", "@press? Aceptar", "@key Escape 4", "@file", "@press? Cancelar",
          "@key Escape 4", "@press? Cancelar", "@press? No", "@press? BCancelar",
          "@key Escape 4", "@click 11.5 4", "@key Escape 4"]  # a panel has keys of its own: back to the drawing
PROJECT, ROOMS = "@press MenuItemMediciones", "@value GridTablaRecintos"  # opens it; its rooms
DUMP = ["@dump all", ROOMS, "@enabled Edit1"]  # another line follows, as what is typed next would look like printed
ENDS = ["vdml", "vdml", "vdcl", "dxf", "dwg"]


class Chance(random.Random):
    measures = False  # the project is open beside the drawing
    places = [(0, 0), (5.5, 4), (10, 8), (13, 0), (18, 4), (23, 8), (0.25, 2), (3, -0.55), (6.5, 3.4)]

    def point(self):
        x, y = self.choice(self.places)
        near = self.choice([0, 0, 0, 0.5, 4])
        return x + self.uniform(-near, near), y + self.uniform(-near, near)

    def click(self):
        button = self.choices(["", " right", " double", " shift", " ctrl", " shift ctrl"], [12, 2, 1, 1, 1, 1])[0]
        return "@click {:.3f} {:.3f}".format(*self.point()) + button

    def drag(self):
        return "@drag {:.3f},{:.3f} {:.3f},{:.3f}".format(*self.point(), *self.point())

    def value(self):
        return self.choice(["0", "1", "-1", "2", "0,5", "0.25", "45", "1e9", "1e-9", "1000", "3,2,1", "abc", "", "#3", "ñ\"'",
                            "../x", "%s", "nan", "inf", "99999999999999999999", "-0,0001", "A" * 300])

    def words(self):
        point = "{:.2f};{:.2f}".format(*self.point()).replace(".", ",")
        value = self.choice([point, point, point, "@2;0", "@0,5<45", "@3;2", self.value(),
                             *"P T A C R D F H V S N U 3P 2P".split(), "0,15", "0,5", "1"])
        return "\\" + value if value[:1] in "@=" else value or "@key Return"

    def field(self):
        name = f"#{self.randrange(60)}"
        if self.random() < 0.15:
            name += f"[#{self.randrange(9)},#{self.randrange(6)}]"
        return f"@set {name} " + self.choice([f"#{self.randrange(20)}", "0", "1", self.value()])

    def table(self):
        """rows of the project are typed, dragged, taken away"""
        def cell():
            return f"#{self.randrange(60)}[#{self.randrange(9)},#{self.randrange(6)}]"
        return [f"@set PCMedicion #{self.randrange(3)}"] + [self.choice([
            lambda: f"@set {cell()} {self.value()}", lambda: f"@drag {cell()} {cell()}" + self.choice(["", " ctrl"]),
            lambda: f"@click {cell()}" + self.choice(["", " right", " double"]), lambda: f"@press? #{self.randrange(99)}",
            lambda: "@key " + self.choice("Delete Insert Return Ctrl+C Ctrl+V Ctrl+Z F2 Down".split())])()
            for _ in range(self.randrange(4, 16))]

    def file(self):
        return self.choice(["@file", "@file *", "@file casa.vdml", "@file nueva." + self.choice(ENDS), "@file no/hay.vdi",
                            "@file nuevo.vdi", "@file common/Varko6/Objet2d/Muebles/Mesa baja.vdi", "@file lado.dxf"])

    def input(self):
        """one thing that a user may do while a command runs"""
        return self.choices([
            self.click, self.words, self.field, self.file, self.drag, lambda: f"@press? #{self.randrange(40)}",
            lambda: "@press? Aceptar", lambda: "@press? " + self.choice(["Sí", "No", "Cancelar", "Aplicar", "Abrir"]),
            lambda: "@key " + self.choice("Escape Return Return Delete F3 F5 F8 Ctrl+Z Ctrl+Y Tab Up Space Backspace".split()),
            lambda: "@move {:.2f} {:.2f}".format(*self.point()),
            lambda: "@wheel {:.1f} {:.1f} {}".format(*self.point(), self.choice([-3, 3])),
            lambda: f"@set TabPresentaciones #{self.randrange(2)}"],
            [40, 14, 14, 4, 4, 3, 14, 4, 14, 4, 1, 1])[0]()

    def command(self):
        """a tool and what is given to it; sometimes something is selected before"""
        if self.measures and self.random() < 0.3:  # as it is meant: what is given by chance alone seldom measures
            return ["@key Escape 2", self.choice(MEASURING), self.choice(["T", "@click {:.3f} {:.3f}".format(*self.point())]),
                    "@key Return", "@press? Aceptar", self.choice(["@press? Sí", "@press? No"]), "@key Escape 3"]
        if self.measures and self.random() < 0.2:
            return self.table()
        lines = self.choices([[], [self.drag()], ["@key Escape", self.click()]], [6, 2, 2])[0]
        lines.append(self.choice(typed) if self.random() < 0.5 else "@press? " + self.choice(actions))
        return lines + [self.input() for _ in range(self.randrange(1, 12))]

    def check(self):
        how = self.random()
        page = ["@set PCMedicion #0"] if self.measures else []  # what is not in sight is brought up to date later
        lines = SETTLE + page + ["@key Ctrl+Y 20", "@value Edit2", "@enabled Edit1", "@windows", *DUMP]
        if how < 0.5:  # the drawing from before must come, sooner or later
            does = [line for line in self.command() if not re.search("Ctrl|DESHACER|REHACER|AccDeshacer|AccRehacer|Uni[0-4]|Imprimir|IMPRIMIR|press. #", line)]
            return lines + ["@wait 0", *does, *SETTLE, "@windows", *DUMP, *(["@key Ctrl+Z", *DUMP] * 12), "@wait 1"]
        if how < 0.75:
            end = self.choice(ENDS)
            return lines + ["@set TabPresentaciones Modelo",  # which comes to the front when a drawing is opened
                            f"@save v{self.randrange(10**6)}.{end}", "@press? Aceptar", "@press? Sí", *DUMP, "REOPEN"]
        undone = self.choice([1, 1, 3, 8])
        return lines + [f"@key Ctrl+Z {undone}", *DUMP, f"@key Ctrl+Y {undone}", *DUMP]


def session(seed, dump):
    """commands, each a list of lines; a check stands alone"""
    chance = Chance(seed)
    for line in dump:  # what can be clicked on: ends, middles, places of blocks and texts
        kind, *numbers = line.split(" ")[:5]
        if kind == "line":
            a, b, c, d = map(float, numbers)
            chance.places.extend([(a, b), ((a + c) / 2, (b + d) / 2)])
        elif kind in ("insert", "text", "rect"):
            chance.places.append((float(numbers[0]), float(numbers[1])))
        elif kind in ("arc", "circle"):
            chance.places.append((float(numbers[0]) + float(numbers[2]), float(numbers[1])))
    steps = [[chance.choice(["", "", "", "", "@press Uni1", "@press Uni2", "NUEVO", '@set TabPresentaciones "Planta baja"'])]]
    if chance.random() < 0.3:
        steps.append([PROJECT])
        chance.measures = True
    for i in range(int(os.environ.get("STEPS", 25))):
        steps.append(chance.command())
        if i % 3 == 2:
            steps.append(chance.check())
    return steps + [SETTLE + ["@key Ctrl+Y 400", "@windows", *DUMP, "@key Ctrl+Z 400", "@key Ctrl+Y 400", *DUMP]]


def script(steps, start):
    lines, saved = [f"@start {start}"], None
    for line in sum(steps, []):
        if line.startswith("@save "):
            saved = line[6:]
        lines += [line] if line != "REOPEN" else [f"@restart kill {saved}", *([PROJECT] if [PROJECT] in steps else []), *DUMP]
    return "\n".join(lines) + "\n"


def play(steps, folder, start):
    """what was printed, with the lines themselves between; and how it ended"""
    home = tempfile.mkdtemp(dir=folder)
    shutil.copy(start, home)  # a house of its own: what one session saves changes no other
    file = pathlib.Path(home) / "chance.txt"
    file.write_text(script(steps, f"{home}/casa.vdml"))
    environment = {**os.environ, "BROWSER": "true", "LC_ALL": "es_ES.UTF-8", "UBSAN_OPTIONS": "print_stacktrace=1"}
    try:
        run = subprocess.run([drive, "-v", "-k", "--home", home, file], capture_output=True, timeout=300, env=environment)
        code, out, err = run.returncode, run.stdout.decode(errors="replace"), run.stderr.decode(errors="replace")
    except subprocess.TimeoutExpired as late:
        code, out, err = "late", (late.stdout or b"").decode(errors="replace"), ""
    subprocess.run(["rm", "-rf", home])
    return code, out.strip().split("\n"), err


def answers(out):
    """line of the script, what it printed"""
    found = []
    for line in out:
        if line.startswith("@"):
            found.append((line, []))
        elif found:
            found[-1][1].append(line)
    return found


def same(a, b):
    plain = [[re.sub(r" current| hidden", "", line) for line in lines] for lines in (a, b)]
    if plain[0] == plain[1]:
        return None
    gone = [line for line in plain[0] if line not in plain[1]][:3]
    new = [line for line in plain[1] if line not in plain[0]][:3]
    return f"\n    was: {gone}\n    is:  {new}" if gone or new else "\n    in another order"


def faces(dump):
    """lines are numbered anew in each space"""
    space = []
    for line in dump + ["in "]:
        if line.startswith("in "):
            for i, face in enumerate(space):
                other = re.search(r" MURO=(\S+)", face)
                if other and not (other[1][:1] == "#" and f" MURO=#{i + 1}" in space[int(other[1][1:]) - 1] + " "):
                    return face
            space = []
        else:
            space.append(line)
    return None


def notUndone(said):
    """from the last "@wait 0" on; nothing is known when another drawing or layout came to the front"""
    start = max(i for i, (line, _) in enumerate(said) if line == "@wait 0")
    windows = [lines for line, lines in said[start - 4:] if line == "@windows"]
    dumps = [[re.sub(r' VARKO_\w+=("[^"]*"|\S+)', "", line) if line.startswith("layout ") else line  # how it is printed
              for line in lines] for line, lines in said[start - 4:] if line == "@dump all"]
    fronts = {line for dump in dumps for line in re.findall(r"layout \".*?\".* current", "\n".join(dump))}
    if len({str(w) for w in windows}) > 1 or len({re.search('".*?"', f)[0] for f in fronts}) > 1:
        return None
    return None if any(not same(dumps[0], dump) for dump in dumps[1:]) else same(dumps[0], dumps[-1])


def fault(code, out, err):
    """the first thing that does not hold, and what it was found by"""
    if code == "late":  # a crowded machine; what hangs is ended by the driver
        return None
    said = answers(out)
    before, measured = None, []
    for i, (line, lines) in enumerate(said):
        if line == "@value Edit2" and lines and lines != ["Comando:"]:
            return "stuck command", lines[0]
        if line == "@enabled Edit1" and lines[:1] != ["1"] and i + 1 < len(said):
            return "stuck window", " / ".join(said[i + 1][1])
        if line == "@wait 1" and (wrong := notUndone(said[:i])):
            return "undo", wrong
        if line == "@dump all" and lines:
            if wrong := faces(lines):
                return "face", wrong
            ago = [l for l, _ in said[max(0, i - 9):i] if l != PROJECT]
            rooms = sorted(said[i + 1][1]) if said[i + 1:] and said[i + 1][0] == ROOMS else []
            if before and "@key Ctrl+Y" in ago[-1:] and (wrong := same(before, lines) or same(measured, rooms)):
                return "redo", wrong
            if before and ago and ago[-1].startswith("@restart kill"):
                if measured and said[i - 1][0] == PROJECT and (wrong := same(measured, rooms)):
                    return "reopened", "project" + wrong
                if re.search("vdml|vdcl", ago[-1]) and (wrong := same(before, lines)):
                    return "reopened", ago[-1].split(".")[-1] + wrong
                if re.search("dxf|dwg", ago[-1]) and (wrong := foreign(before, lines)):
                    return "reopened", ago[-1].split(".")[-1] + wrong
            if not (ago and ago[-1] == "@key Ctrl+Z"):
                before, measured = lines, rooms
    if re.search("AddressSanitizer|runtime error|LeakSanitizer", err):
        where = re.search(r"(runtime error.*|ERROR: .*)", err)
        place = re.search(r" in (?!__|std::|operator)(.*/work/\S+)", err)
        return "sanitizer", (where[1] if where else "") + " " + (place[1] if place else "")
    if thrown := re.search(r"throws: (.*)", err):
        return "exception", thrown[1]
    if code:
        return f"ends with {code}", re.sub(r"^\S*chance.txt:\d+", "", err.strip()[-300:])
    return None


def foreign(a, b):
    """other programs' formats keep how many there are of each kind"""
    counts = [{}, {}]
    for count, lines in zip(counts, (a, b)):
        for line in lines:
            kind = line.split(" ")[0]
            if kind in ("line", "arc", "circle", "text", "insert", "hatch", "dimension", "point", "layer"):
                count[kind] = count.get(kind, 0) + 1
    return None if counts[0] == counts[1] else f"\n    was: {counts[0]}\n    is:  {counts[1]}"


def shorter(steps, kind, folder, start):
    """leaves out whole commands, then lines, as long as the same kind of fault comes"""
    def fails(some):
        found = fault(*play(some, folder, start))
        return found and found[0] == kind

    for flat in (False, True):
        if flat:  # a check stays whole
            steps = [part for step in steps for part in ([step] if DUMP[0] in step else [[line] for line in step])]
        size = max(1, len(steps) // 2)
        tries = 0
        while size and tries < 80:
            i = 0
            while i < len(steps) and tries < 80:
                tries += 1
                if fails(steps[:i] + steps[i + size:]):
                    steps = steps[:i] + steps[i + size:]
                else:
                    i += size
            size //= 2
    return steps


def one(job):
    seed, start, dump = job
    with tempfile.TemporaryDirectory(prefix="chance") as folder:
        steps = session(seed, dump)
        found = fault(*play(steps, folder, start))
        if not found:
            return f"{seed} holds"
        if not os.environ.get("KEEP"):
            steps = shorter(steps, found[0], folder, start)
            found = fault(*play(steps, folder, start)) or found
        kept = pathlib.Path(tempfile.gettempdir()) / f"chance_{seed}.txt"
        kept.write_text(script(steps, "casa.vdml"))
        told = "\n".join(sum(steps, [])).replace("\n".join(SETTLE), "(settles)").replace("\n".join(DUMP), "(dump)")
        return f"{seed} FAULT {found[0]}: {found[1]}\n  in {kept}:\n  " + told.replace("\n", "\n  ")


def seeds():
    """FIRST to LAST, as the user of any of these scripts names them"""
    first, last = int((sys.argv[1:] or [1])[0]), int((sys.argv[2:] or sys.argv[1:] or [1])[0])
    return range(first, last + 1)


if __name__ == "__main__":
    with tempfile.TemporaryDirectory(prefix="house") as folder:
        end = pathlib.Path(folder) / "end.txt"
        end.write_text("@save casa.vdml\n@dump\n")
        drawn = subprocess.run([sources / "build/drive", "--home", folder, *house, end], check=True, capture_output=True)
        with ProcessPoolExecutor(int(os.environ.get("JOBS", 4))) as pool:
            jobs = [(seed, f"{folder}/casa.vdml", drawn.stdout.decode().split("\n")) for seed in seeds()]
            for answer in as_completed([pool.submit(one, job) for job in jobs]):
                print(answer.result(), flush=True)
