"""Houses of any shape, drawn by chance: with steps, recesses, wings and slanted sides, walls of several thicknesses given by
either face, turned or not. Their walls are strips here, so that what must be drawn is reckoned without the program: the
border of all strips together, without their doors."""
import copy
import math
import random
import re

NEAR = 1e-4
OUTERS, INNERS = [0.2, 0.25, 0.3], [0.07, 0.1, 0.15]
KINDS = ["move", "move", "stretch", "cut", "other", "over", "erase", "several", "add", "part", "door"]


def along(p, a, b):
    return ((p[0] - a[0]) * (b[0] - a[0]) + (p[1] - a[1]) * (b[1] - a[1])) / math.dist(a, b)


def ahead(p, u, far):
    return p[0] + u[0] * far, p[1] + u[1] * far


def towards(a, b):
    far = math.dist(a, b)
    return (b[0] - a[0]) / far, (b[1] - a[1]) / far


def meet(p, u, q, v):
    return ahead(p, u, ((q[0] - p[0]) * v[1] - (q[1] - p[1]) * v[0]) / (u[0] * v[1] - u[1] * v[0]))


def sides(ring):
    return [(a, b) for a, b in zip(ring, ring[1:] + ring[:1]) if math.dist(a, b) > NEAR]


def inside(p, quad):
    return all((b[0] - a[0]) * (p[1] - a[1]) > (b[1] - a[1]) * (p[0] - a[0]) for a, b in sides(quad))


def beside(p, a, b):
    """from a point to a segment"""
    return math.dist(p, ahead(a, towards(a, b), min(max(along(p, a, b), 0), math.dist(a, b))))


def border(solids, gaps=()):
    """the segments between solid and free, solid to their left"""
    edges = [side for quad in (*solids, *gaps) for side in sides(quad)]
    found = {}
    for a, b in edges:
        u, far = towards(a, b), math.dist(a, b)
        cuts = {0, far}
        for c, d in edges:
            v = towards(c, d)
            if abs(u[0] * v[1] - u[1] * v[0]) < 1e-9:
                cuts |= {along(c, a, b), along(d, a, b)}
            elif beside(p := meet(a, u, c, v), c, d) < NEAR:
                cuts.add(along(p, a, b))
        cuts = sorted(cut for cut in cuts if -NEAR < cut < far + NEAR)
        for s, t in zip(cuts, cuts[1:]):
            middle = ahead(a, u, (s + t) / 2)
            left, right = (any(inside(p, quad) for quad in solids) and not any(inside(p, quad) for quad in gaps)
                           for p in (ahead(middle, (-u[1], u[0]), NEAR), ahead(middle, (u[1], -u[0]), NEAR)))
            if t - s > NEAR and left != right:
                found[round(middle[0], 3), round(middle[1], 3)] = tuple(ahead(a, u, k) for k in ((s, t) if left else (t, s)))
    return list(found.values())


def rooms(segments):
    """rings of a border that run with the clock, and how large they are"""
    rest, found = list(segments), []
    while rest:
        ring = [rest.pop()]
        while math.dist(ring[-1][1], ring[0][0]) > 2 * NEAR:
            u = towards(*ring[-1])
            following = [one for one in rest if math.dist(one[0], ring[-1][1]) < 2 * NEAR]
            if not following:
                return []
            ring.append(min(following, key=lambda one: math.atan2(u[0] * towards(*one)[1] - u[1] * towards(*one)[0],
                                                                  u[0] * towards(*one)[0] + u[1] * towards(*one)[1])))
            rest.remove(ring[-1])
        size = sum(b[0] * a[1] - a[0] * b[1] for a, b in ring) / 2
        if size > 0:
            found.append((size, [a for a, _ in ring]))
    return found


def differ(truth, lines):
    """what is drawn that should not be, and what lacks"""
    found = set()
    truth, lines = ([(a, b) for a, b in some if math.dist(a, b) > NEAR] for some in (truth, lines))
    for what, some, others in (("stray", lines, truth), ("lacks", truth, lines)):
        for a, b in some:
            if math.dist(a, b) > 0.003 and any(all(beside(ahead(a, towards(a, b), math.dist(a, b) * part), *other) > 0.0015
                                                   for other in others) for part in (0.02, 0.3, 0.5, 0.7, 0.98)):
                found.add(f"{what} {a[0]:.2f},{a[1]:.2f} to {b[0]:.2f},{b[1]:.2f}")
    lengths = [sum(math.dist(a, b) for a, b in some) for some in (truth, lines)]
    if not found and abs(lengths[0] - lengths[1]) > 0.02:
        found.add(f"lines of {lengths[1]:.3f} in all, not {lengths[0]:.3f}")
    return found


class Wall:
    """from its face through p to the left. It ends at the side of other walls (-1, 1), or makes a corner with them (0)"""
    def __init__(self, p, u, wide, ends=()):
        self.p, self.u, self.wide, self.ends = p, u, wide, ends
        self.gaps, self.under = [], None  # from, to: along it; what comes back when it goes

    n = property(lambda self: (-self.u[1], self.u[0]))

    def face(self, part):
        return ahead(self.p, self.n, part * self.wide)

    def shift(self, by):
        self.p = self.p[0] + by[0], self.p[1] + by[1]
        if self.under:
            self.under.shift(by)


class Plan:
    def __init__(self, chance):
        self.unit, self.turn = chance.choice([1, 100, 1000]), math.radians(chance.choice([0, 0, 0, 17, 30]))
        w, h = round(chance.uniform(8, 13), 2), round(chance.uniform(8, 12), 2)
        a, b, s = (round(chance.uniform(*ends), 2) for ends in ((2.5, w - 4), (2.5, h - 4), (0.4, 1)))
        ring = chance.choice([
            [(0, 0), (w, 0), (w, h), (0, h)],
            [(0, 0), (w, 0), (w, h), (a, h), (a, b), (0, b)],
            [(0, 0), (w, 0), (w, h), (w - 3, h), (w - 3, b), (3, b), (3, h), (0, h)],
            [(0, 0), (a, 0), (a, s), (w, s), (w, h), (0, h)],
            [(0, 0), (a, 0), (a, s), (a + 2, s), (a + 2, 0), (w, 0), (w, h), (0, h)],
            [(0, 0), (w, 0), (w + s, h), (0, h)],
            [(0, 0), (w, 0), (w, h - 3), (w - 2, h), (0, h)]])
        alike, self.ring = chance.random() < 0.5 and chance.choice(OUTERS), len(ring)
        self.walls = {k: Wall(a, towards(a, b), alike or chance.choice(OUTERS), [((k - 1) % self.ring, 0), ((k + 1) % self.ring, 0)])
                      for k, (a, b) in enumerate(sides(ring))}
        for _ in range(chance.randrange(2, 7)):
            self.add(chance)

    def quad(self, name):
        wall = self.walls[name]
        (a, b), (c, d) = ([meet(wall.face(k), wall.u, self.walls[other].face((side + 1) // 2 if side else k), self.walls[other].u)
                           for k in (0, 1)] for other, side in wall.ends)
        return [a, c, d, b]

    def gaps(self):
        return [[ahead(wall.face(k), wall.u, at) for k, at in ((0, s), (0, t), (1, t), (1, s))]
                for wall in self.walls.values() for s, t in wall.gaps]

    def truth(self, gaps=True):
        return border([self.quad(name) for name in self.walls], self.gaps() if gaps else ())

    def on(self, name):
        """those that end at it"""
        return [other for other, wall in self.walls.items() if name in (end for end, _ in wall.ends)]

    def hit(self, p, u, but=None):
        """how far one sees from there, and which side of which wall"""
        found = [(math.inf, None, 0)]
        for name in self.walls.keys() - {but}:
            for k, (a, b) in enumerate(zip(quad := self.quad(name), quad[1:] + quad[:1])):
                v = b[0] - a[0], b[1] - a[1]
                cross = u[0] * v[1] - u[1] * v[0]
                if abs(cross) > 1e-9 and 0 <= ((a[0] - p[0]) * u[1] - (a[1] - p[1]) * u[0]) / cross <= 1:
                    found.append((((a[0] - p[0]) * v[1] - (a[1] - p[1]) * v[0]) / cross, name, {0: -1, 2: 1}.get(k, 0)))
        return min(one for one in found if one[0] > 1e-6)

    def ends(self, wall, name=None):
        """where it ends with its whole width, on both sides of where it is"""
        found = []
        for way in (-1, 1):
            hits = [self.hit(ahead(wall.p, wall.n, k), (wall.u[0] * way, wall.u[1] * way), name)
                    for k in (0.0005, wall.wide / 2, wall.wide - 0.0005)]
            if len({hit[1:] for hit in hits}) > 1 or not hits[0][2] or min(hits)[0] < 0.4:
                return None
            u = self.walls[hits[0][1]].u
            if abs(u[0] * wall.u[0] + u[1] * wall.u[1]) > 0.8:
                return None
            found.append(hits[0][1:])
        return found

    def add(self, chance):
        there = rooms(self.truth(False))
        for _ in range(40):
            ring = chance.choice(sorted(there)[-3:])[1]
            u = towards(*chance.choice(sides(ring)))
            turn = chance.choice([0, 90] * 5 + [30, 45])
            u = tuple(round(x, 12) for x in (u[0] * math.cos(math.radians(turn)) - u[1] * math.sin(math.radians(turn)),
                                             u[0] * math.sin(math.radians(turn)) + u[1] * math.cos(math.radians(turn))))
            p = tuple(round(chance.uniform(min(ends), max(ends)), 2) for ends in zip(*ring))
            wall = Wall(p, u, chance.choice(INNERS))
            new = copy.deepcopy(self)
            if any(inside(p, self.quad(name)) for name in self.walls) or not (ends := self.ends(wall)):
                continue
            wall.ends = ends
            new.walls[name := max(self.walls) + 1] = wall
            if new.sound() and len(rooms(new.truth(False))) == len(there) + 1:
                self.walls = new.walls
                return name
        return None

    def sound(self):
        """every wall ends where it did, there is room between them, and openings are free"""
        quads = {name: self.quad(name) for name in self.walls}
        for name, wall in self.walls.items():
            a, b, c, d = quads[name]
            if min(along(b, a, ahead(a, wall.u, 1)), along(c, d, ahead(d, wall.u, 1))) < 0.4:
                return False
            middle = tuple(sum(xs) / 4 for xs in zip(a, b, c, d))
            if name >= self.ring and self.ends(Wall(ahead(middle, wall.n, -wall.wide / 2), wall.u, wall.wide), name) != wall.ends:
                return False
            others = [quad for other, quad in quads.items() if other != name]
            beside_it = [quad for other, quad in quads.items() if other not in (name, *self.on(name))]
            if name >= self.ring and any(inside(ahead(ahead(wall.face(k), wall.u, along(a, wall.p, ahead(wall.p, wall.u, 1))), wall.u,
                                                      math.dist(a, b) * part / 20), quad)
                                         for k in (-0.1, 0.5, 1.1) for part in range(1, 20) for quad in beside_it):
                return False
            for at in (s + (t - s) * part / 10 for s, t in wall.gaps for part in range(-1, 12)):
                if not inside(ahead(wall.face(0.5), wall.u, at), quads[name]) or any(
                        inside(ahead(wall.face(k), wall.u, at), quad) for k in (-0.1, 1.1) for quad in others):
                    return False
        for size, ring in rooms(self.truth(False)):
            for a, b in sides(ring):
                u = towards(a, b)
                for at in (0.002, math.dist(a, b) / 2, math.dist(a, b) - 0.002):
                    if size < 1.2 or self.hit(ahead(ahead(a, u, at), (u[1], -u[0]), 0.001), (u[1], -u[0]))[0] < 0.6:
                        return False
        return True
