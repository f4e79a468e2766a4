#!/usr/bin/env python3
"""chance_copies.py [FIRST [LAST]]: copies the finished plans of chance_plans.py with all that is in them, beside each other, in
a row over their party walls, mirrored or turned, and changes each copy on its own, all at once, or copies it anew. After each
change it reckons as chance_plans.py does, for each copy. Environment: as there."""
import copy
import tempfile

import chance_plans
from chance import seeds
from chance_plans import OUTER, PORCH, House, session, tell, upright

FAR = 30
ROW = ["anew", "anew first", "far", "thicker", "move", "stretch", "middle", "join", "part"]


class Copy(House):
    """where it lies: x and y of its corner, whether mirrored there, how many quarters it is turned"""
    place = 0, 0, False, 0

    def out(self, x, y):
        left, low, mirrored, turn = self.place
        x, y = -x if mirrored else x, y
        for _ in range(turn):
            x, y = -y, x
        return left + x, low + y

    def back(self, x, y):
        left, low, mirrored, turn = self.place
        x, y = x - left * self.unit, y - low * self.unit
        for _ in range(turn):
            x, y = y, -x
        return -x if mirrored else x, y

    def point(self, x, y):
        return super().point(*self.out(x, y))

    def click(self, x, y):
        return super().click(*self.out(x, y))

    def wall(self, name):
        """drawn towards the side on which it is thick"""
        size, command, *ends, end = super().wall(name)
        return [size, command, *(reversed(ends) if self.place[2] else ends), end]

    def seen(self, dump):
        """as if it lay where it was drawn, without what measures others"""
        _, _, mirrored, turn = self.place
        far = [(self.width + 0.01) * self.unit, (self.height + 0.01) * self.unit]
        lines = []
        for line in dump:
            word, *values = line.split(" ")
            points = {"line": 4, "text": 2, "insert": 2}.get(word, 0)
            if word == "dimension":
                points, values = 6, values[1:]
            for k in range(0, points, 2):
                values[k:k + 2] = (f"{value:.4f}" for value in self.back(*map(float, values[k:k + 2])))
            if word == "insert":
                angle = float(values[4]) - 90 * turn
                values[4] = str(-angle if mirrored else angle)
                values[2] = str(float(values[2]) * (-1 if mirrored else 1))
                if not all(-0.01 * self.unit < float(value) < end for value, end in zip(values, far)):
                    word = "other"
            if word == "dimension":
                if not all(-0.01 * self.unit < float(value) < end for value, end in zip(values, far * 2)):
                    word = "other"
                values = ["aligned", *values]
            lines.append("" if word == "other" else " ".join([word, *values]))
        return lines


class Copies:
    def __init__(self, chance):
        self.houses = [Copy(chance)]
        self.party = chance.random() < 0.6  # the middle wall of each pair is one
        self.unit = self.houses[0].unit

    def set(self):
        """in a row each begins where the one before ends"""
        left = 0
        for house in self.houses if self.party else []:
            _, low, mirrored, turn = house.place
            house.place = left + (house.width if mirrored else 0), low, mirrored, turn
            left += house.width - OUTER

    def stretch(self, low, high, by):
        return House.stretch(self.houses[0], low, high, by)


def draw(copies, chance):
    first = copies.houses[0]
    lines = chance_plans.draw(first, chance, bare=True) + tell(first, "" if copies.party else "LR")
    new = copy.deepcopy(first)
    copies.houses.append(new)
    lines += ["@press AccZoomExtension"]
    if copies.party:
        lines += ["@press SeleccionaTodo"]
        if chance.random() < 0.5:
            new.place = 0, 0, True, 0
            middle = first.width - OUTER / 2
            lines += ["SIMETRIA", House.point(first, middle, 0), House.point(first, middle, 1), "@key Escape"]
        else:
            lines += ["COPIA", House.point(first, 0, 0), House.point(first, first.width - OUTER, 0), "@key Escape"]
        copies.set()
        return [*lines, *upright(first, "L"), *upright(new, "L" if new.place[2] else "R"), "@press AccZoomExtension"]
    copies.houses.pop()
    return lines + anew(copies, chance)


def window(house, room=3):
    """round all of it, from the left to the right"""
    ends = [house.out(x, y) for x in (-room, house.width + room) for y in (-room, house.height + PORCH + room)]
    low, high = ([pick(end[k] * house.unit for end in ends) for k in (0, 1)] for pick in (min, max))
    return "@drag {:.4f},{:.4f} {:.4f},{:.4f}".format(*low, *high)


def anew(copies, chance):
    """the first house once more, mirrored or turned"""
    first = copies.houses[0]
    new = copy.deepcopy(first)
    lines = [window(first)]
    if chance.random() < 0.3:
        new.place = FAR + first.width, 0, True, 0
        middle = (FAR + first.width) / 2
        lines += ["SIMETRIA", House.point(first, middle, 0), House.point(first, middle, 1), "@key Escape", "@press AccZoomExtension"]
    else:
        new.place = FAR, 0, False, 0
        lines += ["COPIA", House.point(first, 0, 0), House.point(first, FAR, 0), "@key Escape", "@press AccZoomExtension"]
        if turn := chance.randrange(4):
            lines += [window(new), "GIRA", House.point(first, FAR, 0), str(90 * turn), "@key Escape", "@press AccZoomExtension"]
            new.place = FAR, 0, False, turn
    copies.houses[1:] = [new]
    return lines


def all_longer(copies, chance):
    """one of a row, with all that stand behind it"""
    house = chance.choice(copies.houses)
    by = round(chance.uniform(0.2, 0.5), 2)
    ends = sorted(house.out(x, 0)[0] for x in (0, house.width))
    cut = ends[0] + OUTER + 0.1 if house.place[2] else ends[1] - OUTER - 0.1
    house.width = round(house.width + by, 2)
    return copies.stretch((cut, -3), (99, house.height + PORCH + 3), (by, 0))


def all_higher(copies, chance):
    low = copies.houses[0].height - OUTER - 0.1
    by = round(chance.uniform(0.2, 0.5), 2)
    for house in copies.houses:
        house.height = round(house.height + by, 2)
    return copies.stretch((-3, low), (99, low + PORCH + 3), (0, by))


def change(copies, chance, dump):
    if chance.random() < 0.2:
        if not copies.party:
            return ["@press AccZoomExtension", window(copies.houses[1]), "@key Delete", *anew(copies, chance)]
        lines = chance.choice([all_longer, all_higher])(copies, chance)
    else:
        house = chance.choice(copies.houses)
        ends = window(house).replace(",", ";").replace(".", ",").split()[1:]
        lines = chance_plans.change(house, chance, house.seen(dump), ROW if copies.party else ROW + ["longer"])
        lines = lines and ["@press AccZoomVentana", *ends, *lines]
    copies.set()
    return lines


def wrong(copies, dump):
    found, floors, least, most = chance_plans.loose(dump), 0, 0, 0
    for number, house in enumerate(copies.houses, 1):
        here = house.seen(dump)
        found |= {f"house {number}: {one}" for one in chance_plans.untrue(house, here)}
        its = chance_plans.amounts(house, here)
        floors, least, most = floors + its[0], least + its[1], most + its[2]
    if copies.party:
        least -= (len(copies.houses) - 1) * OUTER * copies.houses[0].height
    return found | chance_plans.filled(copies.unit, dump, floors, least, most)


if __name__ == "__main__":
    for number in seeds():
        with tempfile.TemporaryDirectory(prefix="copies") as home:
            print(session(number, home, Copies, draw, change, wrong, 12), flush=True)
