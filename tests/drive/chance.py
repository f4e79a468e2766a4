#!/usr/bin/env python3
"""chance.py SEED [LINES]: a script of chance commands, clicks and keys, for build/drive -k."""
import pathlib
import random
import re
import sys

sources = pathlib.Path(__file__).resolve().parents[2]
seed, lines = int(sys.argv[1]), int((sys.argv[2:] or [400])[0])
chance = random.Random(seed)
typed = re.findall(r'\{\d+, u"([A-ZÑ0-9]{3,})"', (sources / "services/comandos.cpp").read_text())
actions = re.findall(r"\b(?:Acc|TBItem|TBV)\w+", (sources / "shell/acciones.cpp").read_text())
actions = sorted(set(actions) - {"AccSalir"})
keys = "Escape Return Delete Home F3 F5 F8 Ctrl+Z Ctrl+Z Ctrl+Y Ctrl+C Ctrl+V Ctrl+X Tab Up Down".split()


def point():
    x, y = chance.choice([(0, 0), (5.5, 4), (10, 8), (13, 0), (18, 4), (23, 8), (0.25, 2), (3, -0.55)])
    near = chance.choice([0, 0, 0.5, 4])
    return x + chance.uniform(-near, near), y + chance.uniform(-near, near)


def click():
    x, y = point()
    button = chance.choice(["", "", "", "", " right", " double", " shift", " ctrl", " shift ctrl"])
    return f"@click {x:.3f} {y:.3f}{button}"


def number():
    value = chance.choice(["0", "1", "-1", "0,5", "1e9", "1000", "abc", "", "@2;0", "3<45", "0;0", "5;4", "20;8"])
    return value if not value.startswith("@") else "\\" + value


steps = [(30, click), (10, number), (14, lambda: "@key " + chance.choice(keys)), (10, lambda: chance.choice(typed)),
         (12, lambda: "@press? " + chance.choice(actions)), (12, lambda: "@press? Aceptar"),
         (3, lambda: "@press? Cancelar"), (3, lambda: "@press? No"), (2, lambda: "@press? Sí"), (3, lambda: "@file"),
         (1, lambda: "@wheel {:.1f} {:.1f} {}".format(*point(), chance.choice([-3, 3])))]
for _ in range(lines):
    print(chance.choices([s for _, s in steps], [w for w, _ in steps])[0]())
print("@key Escape 5\n@press? Cancelar\n@file\n@key Escape\n@key Ctrl+Z 400\n@key Ctrl+Y 400")
