#!/usr/bin/env python3
"""chance_reforms.py [FIRST [LAST]]: makes reforms of the plans of chance_plans.py: some of their partitions are torn down,
others built, each state has its areas, floors and dimensions on layers and a sheet of its own, and both are changed. After
each change it reckons as chance_plans.py does, for the plan as each sheet shows it. Environment: as there."""
import copy
import re
import tempfile

import chance_plans
from chance import seeds
from chance_plans import FILL, House, erase, session, tell

LAYERS = ["Derribo", "Nuevo", "Actual", "Reformado"]  # the walls of each state, which share those of layer 0; what tells of it
OLD, NEW = {"Derribo", "Actual"}, {"Nuevo", "Reformado"}


def clicks(layers, column):
    return [f"@click Capas[{1 if layer == '0' else layer},{column}]" for layer in sorted(layers)]


class Reform:
    def __init__(self, chance):
        self.was = House(chance)
        self.hidden, self.locked = set(), set()
        self.open = False

    def layers(self, current, hidden=(), locked=()):
        """what is hidden and locked from now on"""
        hidden, locked = set(hidden), set(locked)
        free = clicks(self.hidden - hidden, "Visible") + clicks(self.locked - locked, "Bloqueada")
        shut = clicks(hidden - self.hidden, "Visible") + clicks(locked - self.locked, "Bloqueada")
        self.hidden, self.locked = hidden, locked
        return [line for part in (free, shut) for line in
                ([*(["@press AccCapa", *part, "@press Aceptar"] if part else []), f"@set Combocapas {current}"])]


def on(walls, told, lines):
    """what is drawn goes to its layer"""
    layers, done = {"MURO": walls, "CARPINTERIA": walls, "SUPERFICIE": told, "TRAMA": told, "ACOLINEAL": told}, []
    for line, following in zip(lines, [*lines[1:], ""]):
        if line in layers:
            done.append(f"@set Combocapas {walls if following == FILL[1] else layers[line]}")
        done.append(line)
    return done


def seen(dump, without):
    """lines keep their numbers"""
    return ["" if (m := re.search(r" layer=(\S+)", line)) and m[1] in without else line for line in dump]


def picked(house, name, dump):
    """the pieces of a partition, then its door"""
    return [line for line in erase(house, name, seen(dump, NEW)) if line.startswith("@click")]


def tear(reform, name, dump, paste=True):
    """without pasting, its joints stay open where it is hidden"""
    pieces = picked(reform.was, name, dump)
    reform.open |= not paste
    if not paste:
        return [*reform.layers("0", {*NEW, "Actual"}), *pieces, "@set Combocapas Derribo", "@key Escape"]
    return [*reform.layers("0", {*NEW, "Actual"}), *pieces, "@set Combocapas Derribo", "@key Ctrl+X", "@key Escape",
            *reform.layers("Derribo", {*NEW, "Actual"}, {"0"}), "@press Pegar en el sitio", "@key Escape"]


def sheets(reform, chance):
    """each begins with what is hidden in the model; a third one may show all the work"""
    lines, model = [], (reform.hidden, reform.locked)
    some = [("Actual", NEW), ("Reformado", OLD), ("Obra", {"Actual", "Reformado"})][:chance.choice([2, 3])]
    for name, hidden in chance.sample(some, len(some)):
        lines += ["@press Nueva1", f"@set Edit1 {name}", "@press Aceptar", "@press Nventana1", "10;10", "200;150",
                  *reform.layers(name if name in LAYERS else "0", hidden, reform.locked), "@set TabPresentaciones Modelo"]
        reform.hidden, reform.locked = model
    return lines


def draw(reform, chance):
    lines = chance_plans.draw(reform.was, chance, bare=True)
    lines += ["@press AccCapa"]
    for row, layer in enumerate(LAYERS, 2):
        lines += ["@press BNueva", f"@set Capas[{row},Nombre] {layer}"]
    lines += ["@press Aceptar", *on("0", "Actual", tell(reform.was))]
    with tempfile.TemporaryDirectory(prefix="reform") as folder:
        (dump,), *_ = chance_plans.play(folder, [*lines, *chance_plans.LOOK])
    reform.now = copy.deepcopy(reform.was)
    reform.now.chains = []
    reform.new = set()
    for name in chance.sample(sorted(reform.was.parts), chance.choice([1, 2])):
        lines += tear(reform, name, dump)
        del reform.now.parts[name]
    lines += reform.layers("Nuevo", OLD, {"0"})
    for _ in range(chance.choice([1, 2, 3])):
        side, at = chance.choice("LR"), round(chance.uniform(1.4, reform.was.height - 1.5), 2)
        name = f"{side}{at}"
        if reform.now.free(name, at):
            reform.now.parts[name] = at
            reform.new.add(name)
            lines += on("Nuevo", "Reformado", reform.now.wall(name))
    return lines + on("Nuevo", "Reformado", tell(reform.now)) + sheets(reform, chance)


def change(reform, chance, dump):
    kind = chance.choice(["new", "new", "seen", "both", "tear", "keep"])
    was, now = reform.was, reform.now
    torn, new, both = [*was.parts.keys() - now.parts.keys()], [*now.parts.keys() - was.parts.keys()], [*was.parts.keys() & now.parts.keys()]
    if kind == "seen" and new:  # with all that the sheets hide, but not onto it
        before = dict(now.parts)
        lines = chance_plans.change(now, chance, seen(dump, OLD), ["move", "stretch"], sorted(new))
        if any(name[0] == other[0] and min(at, before[name]) - 0.2 < was.parts[other] < max(at, before[name]) + 0.2
               for name, at in now.parts.items() if at != before[name] for other in torn):
            return None
        return lines and reform.layers("Nuevo") + lines + reform.layers("Nuevo", OLD, {"0"})
    if kind == "new" and new:
        lines = chance_plans.change(now, chance, seen(dump, OLD), ["anew", "anew first", "far", "thicker", "move", "stretch", "join", "part"], sorted(new))
        return lines and reform.layers("Nuevo", OLD, {"0"}) + on("Nuevo", "Reformado", lines)
    if kind == "both" and both:
        lines = chance_plans.change(was, chance, seen(dump, NEW), ["middle", "longer", "move", "stretch"], sorted(both))
        now.width, now.middle = was.width, was.middle
        for name in both:
            if now.parts[name] != was.parts[name] and not now.free(name, was.parts[name]):
                return None
            now.parts[name] = was.parts[name]
        return lines and reform.layers("0") + lines + reform.layers("Nuevo", OLD, {"0"})
    if kind == "tear" and len(both) > 1:
        name = chance.choice(sorted(both))
        rest = chance_plans.join(now, name, seen(dump, OLD))
        return rest and tear(reform, name, dump, chance.random() < 0.5) + reform.layers("Nuevo", OLD, {"0"}) + on("Nuevo", "Reformado", rest)
    if kind == "keep" and torn:
        name = chance.choice(sorted(torn))
        at = was.parts[name]
        if not now.free(name, at):
            return None
        here = seen(dump, OLD)
        text = next((area for room in now.rooms() if room[0] == now.across(name)[0] and room[2] < at < room[3]
                     for area in chance_plans.told(now, here, room)), None)
        if not text:
            return None
        x, y, _ = text
        now.parts[name] = at
        for house in (was, now):
            house.filled.setdefault(name, 1)
        parted = [room for room in now.rooms() if room[0] == now.across(name)[0] and at in (room[3], round(room[2] - now.wide(name), 9))]
        if reform.open and any(abs(sum(room[2:]) / 2 - was.parts[other]) < 0.2 for room in parted for other in torn):
            return None  # where the fill of that one is still seen
        pieces = picked(was, name, dump)
        lines = [*reform.layers("Nuevo", OLD, {"0"}), "BORRA", now.click(x - 0.2, y + 0.08), "@key Return", "@key Escape",
                 *reform.layers("0", {*NEW, "Actual"}), *pieces, "@set Combocapas 0", "@key Ctrl+X", "@key Escape", "@set Combocapas 0",
                 "@press Pegar en el sitio", "@key Escape"]
        lines += reform.layers("Nuevo", OLD, {"0"})
        return lines + on("Nuevo", "Reformado", [line for room in parted for line in now.area(room)])
    return None


def wrong(reform, dump):
    return {f"{state}: {one}" for state, house, other in (("before", reform.was, NEW), ("after", reform.now, OLD))
            for one in chance_plans.wrong(house, seen(dump, other), rest=True)
            if not (reform.open and re.match("open end|walls", one))}


if __name__ == "__main__":
    for number in seeds():
        with tempfile.TemporaryDirectory(prefix="reform") as home:
            print(session(number, home, Reform, draw, change, wrong, 30), flush=True)
