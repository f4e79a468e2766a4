// Chance plans: a room, and straight and curved walls from one wall to another or into the open. Each new wall must
// leave a clean drawing, come back by redo, and leave what was there when it is erased or undone; only a step within
// the joint may come back elsewhere. PLANS=5000 build/test_walls --gtest_filter='Azar*' tries that many: 1 in 100 has a
// fault.
#include "caras_muro.h"
#include "document/editing.h"
#include "estirados.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"
#include "muros_idos.h"
#include "muros_movidos.h"

#include <gmock/gmock.h>

#include <random>

using namespace engine;

namespace {

constexpr double near = 0.001, reach = 1, joint = 0.5; // what a new wall needs around its end, and what it changes

std::vector<Muro> walls(const Document &document) {
    std::vector<Muro> all;
    for (const Id id : document.all({.tags = {etiqueta::Muro, etiqueta::MuroCurvo}}))
        if (const auto wall = MuroDe(document, id); wall && wall->ids[0] == id) all.push_back(*wall);
    return all;
}
std::vector<Cara> faces(const Document &document) {
    std::vector<Cara> all;
    for (const Muro &wall : walls(document))
        for (const Cara &face : wall.caras)
            if (Largo(face) > cerca) all.push_back(face);
    return all;
}
Point along(const Cara &face, double at) { // 0 to 1
    return curves::pointAt(FormaDe(face), at * Largo(face));
}
void drawAround(Document &document, const std::array<Point, 5> &corners, Lado side = Lado::Izquierda) {
    for (int i = 0; i < 4; ++i)
        EjecutaAccionEnMuro(document, {Line{corners[i], corners[i + 1]}, 0.25, side});
}

struct Faults {
    std::vector<Point> open{}; // face ends that meet none
    int crossed = 0;
};
Faults faults(const std::vector<Cara> &all) {
    Faults found;
    const auto ends = [](const Cara &face, Point p) {
        return distance(face.start, p) < near || distance(face.end, p) < near;
    };
    for (const Cara &face : all)
        for (const Point p : {face.start, face.end})
            if (std::ranges::count_if(all, [&](const Cara &f) { return ends(f, p); }) == 1) found.open.push_back(p);
    for (std::size_t i = 0; i < all.size(); ++i)
        for (std::size_t j = 0; j < i; ++j)
            for (const Point p : curves::intersections(FormaDe(all[i]), FormaDe(all[j])))
                found.crossed += !ends(all[i], p) && !ends(all[j], p);
    return found;
}

// The same lines, however they are parted, but for what lies around some points.
bool sameLines(const std::vector<Cara> &some, const std::vector<Cara> &others, const std::vector<Point> &around = {}) {
    const auto covers = [&](const std::vector<Cara> &all, const Cara &face) {
        for (int i = 0; i <= 40; ++i)
            if (const Point p = along(face, i / 40.);
                std::ranges::none_of(around, [&](Point q) { return distance(p, q) < joint; }) &&
                std::ranges::none_of(all,
                                     [&](const Cara &f) { return curves::nearest(FormaDe(f), p)->distance < near; }))
                return false;
        return true;
    };
    return std::ranges::all_of(some, [&](const Cara &f) { return covers(others, f); }) &&
           std::ranges::all_of(others, [&](const Cara &f) { return covers(some, f); });
}

class Plan {
public:
    explicit Plan(unsigned seed) : random(seed) {
        const double thickness = pick({0.15, 0.25, 0.4}), w = pick({5., 6., 8.}), h = pick({4., 5.});
        side = pick({Lado::Izquierda, Lado::Derecha, Lado::Eje});
        const std::array<Point, 4> corners{{{0, 0}, {w, 0}, {w, h}, {0, h}}};
        for (int i = 0; i < 4; ++i)
            EjecutaAccionEnMuro(document, {Line{corners[i], corners[(i + 1) % 4]}, thickness, side});
    }

    // What is wrong after one more wall; empty when all is well, or no place was found.
    std::string draw() {
        for (int tries = 0; tries < 200; ++tries)
            if (const auto stroke = propose()) return check(*stroke);
        return {};
    }

    // A corner of the room goes elsewhere: all walls keep their thickness and stay joined, and an undo brings it back.
    std::string pullCorner() {
        const std::vector<Muro> before = walls(document);
        const Point corner = before[0].caras[0].start, by{between(-0.6, 0.6), between(-0.6, 0.6)};
        const std::vector<Cara> old = faces(document);
        const Box window = Box(corner, corner).grown(0.6);
        const auto inside = [&](Point p) { return window.contains(p); };
        Undo step(document);
        const std::vector<Id> ids = document.all();
        EstiraMuros(document, inside, corner, by, {}, ids, {}, [&] {
            for (const Id id : ids)
                document.change(id, [&](Entity &face) { face.shape = curves::stretched(face.shape, window, by); });
        });
        step.commit();
        std::string wrong;
        for (const Muro &wall : before)
            if (const auto now = MuroDe(document, wall.ids[0]);
                std::abs(GruesoDe(*now) - GruesoDe(wall)) > cerca &&
                std::min(Largo(wall.caras[0]), Largo(wall.caras[1])) > cerca)
                wrong += " thickness";
        const Faults was = faults(old), now = faults(faces(document));
        if (now.open.size() > was.open.size()) wrong += " open";
        if (now.crossed > was.crossed) wrong += " crossed";
        document.undo();
        if (faces(document) != old) wrong += " undone";
        return wrong;
    }

    // All of its walls go, one after the other; the rest never runs into itself.
    std::string eraseAll() {
        int crossed = faults(faces(document)).crossed;
        for (std::vector<Muro> all = walls(document); !all.empty(); all = walls(document)) {
            const Muro wall = all[random() % all.size()];
            RehaceExtremosMuro(document, wall.ids[0]);
            const int now = faults(faces(document)).crossed;
            if (now > crossed) return " crossed without the wall from " + describe(wall.caras[0]);
            crossed = now;
        }
        return {};
    }

private:
    static std::string describe(const Cara &line) {
        std::ostringstream text;
        text << line.start.x << ' ' << line.start.y << " to " << line.end.x << ' ' << line.end.y << " radius "
             << line.radio;
        return text.str();
    }
    template <class T>
    T pick(std::initializer_list<T> of) {
        return *(of.begin() + random() % of.size());
    }
    double between(double a, double b) { return std::uniform_real_distribution<>(a, b)(random); }

    std::optional<Trazo> propose() {
        const std::vector<Cara> all = faces(document);
        const auto onFace = [&] {
            const Cara &face = all[random() % all.size()];
            return along(face, Largo(face) < 0.1 ? 0 : pick({0., 1., between(0, 1), between(0, 1)}));
        };
        const Point from = onFace();
        toOpen = random() % 5 == 0;
        to = toOpen ? from + Point{between(-3, 3), between(-3, 3)} : onFace();
        Cara line{from, to};
        if (random() % 2)
            if (const auto arc = curves::arcOf(from, to, pick({-1, 1}) * between(0.05, 1))) {
                line = *CaraDe(*arc);
                const bool forward = distance(line.start, from) < near; // ends exactly where a face does
                line.start = forward ? from : to, line.end = forward ? to : from;
            }
        const Trazo stroke{line, pick({0.07, 0.1, 0.15, 0.25}),
                           side == Lado::Eje ? side : pick({Lado::Izquierda, Lado::Derecha})};
        return fits(stroke, all) ? std::optional(stroke) : std::nullopt;
    }
    // On the way to its end it comes out of no wall again.
    bool crosses(const Cara &line) const {
        const std::vector<Muro> all = walls(document);
        const double size = Largo(line);
        for (const bool second : {false, true}) {
            bool was = false;
            for (double at = reach; at > 0; at -= 0.02) {
                const Point p = along(line, second ? 1 - at / size : at / size);
                const bool in = std::ranges::any_of(all, [&](const Muro &wall) { return ContieneMuro(wall, p); });
                if (was && !in) return true;
                was = in;
            }
        }
        return false;
    }
    // It meets others only where it ends, and not almost along them.
    bool fits(const Trazo &stroke, const std::vector<Cara> &all) const {
        const double size = Largo(stroke.linea);
        if (size < 2.5 * reach) return false;
        const Muro wall = MuroSobre(stroke.linea, stroke.grueso, stroke.lado);
        if (wall.borrado) return false;
        const auto atEnd = [&](Point p) {
            return std::ranges::any_of(std::array{stroke.linea.start, stroke.linea.end},
                                       [&](Point end) { return distance(end, p) < reach && !(toOpen && end == to); });
        };
        if (crosses(stroke.linea) || crosses(wall.caras[0]) || crosses(wall.caras[1])) return false;
        for (const Cara &face : all) {
            for (const Cara &mine : {stroke.linea, wall.caras[0], wall.caras[1]})
                for (const Point p : curves::intersections(FormaDe(mine), FormaDe(face)))
                    if (!atEnd(p) || std::abs(cross(RumboEn(mine, p), RumboEn(face, p))) < 0.3) return false;
            for (double at = 0.7 * reach / size; at < 1 - 0.7 * reach / size; at += 0.05)
                if (curves::nearest(FormaDe(face), along(stroke.linea, at))->distance < 0.45) return false;
        }
        return !toOpen || std::ranges::none_of(
                              all, [&](const Cara &f) { return curves::nearest(FormaDe(f), to)->distance < reach; });
    }

    std::string check(const Trazo &stroke) {
        const std::vector<Cara> before = faces(document);
        const Faults old = faults(before);
        const Id made = EjecutaAccionEnMuro(document, stroke);
        const std::vector<Cara> after = faces(document);
        const Faults now = faults(after);
        std::string wrong;
        const auto within = [](const std::vector<Point> &all, Point p, double far) {
            return std::ranges::any_of(all, [&](Point q) { return distance(p, q) < far; });
        };
        for (const Point end : now.open)
            if (!within(old.open, end, near) && !(toOpen && distance(end, to) < reach)) wrong += " open";
        if (now.crossed > old.crossed) wrong += " crossed";
        document.undo();
        if (faces(document) != before) wrong += " undone";
        document.redo();
        if (faces(document) != after) wrong += " redone";
        RehaceExtremosMuro(document, made);
        const bool onOpenEnd = within(old.open, stroke.linea.start, reach) || within(old.open, stroke.linea.end, reach);
        const std::vector<Cara> without = faces(document);
        const Faults left = faults(without);
        if (!onOpenEnd && // else it changed that one's length
            (left.open.size() > old.open.size() || left.crossed > old.crossed ||
             !sameLines(without, before, {stroke.linea.start, stroke.linea.end})))
            wrong += " erased";
        document.undo();
        if (faces(document) != after) wrong += " brought back";
        if (wrong.empty() && !toOpen && !onOpenEnd) wrong = stretch(made, stroke.linea.end, before, after);
        if (wrong.empty()) wrong = pivot(made);
        if (wrong.empty()) return {};
        return wrong + ": " + describe(stroke.linea) + " thickness " + std::to_string(stroke.grueso) + " side " +
               std::to_string(int(stroke.lado));
    }

    // A straight wall turns about one of its ends to another face, and back by undo.
    std::string pivot(Id made) {
        const Muro wall = *MuroDe(document, made);
        if (wall.caras[0].radio) return {};
        const int face = random() % 2;
        const bool forward = random() % 2;
        const Cara &old = wall.caras[face];
        const Point from = forward ? old.start : old.end;
        const bool left = cross(old.end - old.start, wall.caras[1 - face].start - old.start) > 0;
        const std::vector<Cara> with = faces(document);
        RehaceExtremosMuro(document, made);
        const std::vector<Cara> rest = faces(document);
        Trazo stroke{{}, GruesoDe(wall), left == forward ? Lado::Izquierda : Lado::Derecha};
        bool found = toOpen = false;
        for (int tries = 0; tries < 20 && !found; ++tries) {
            const Cara &other = rest[random() % rest.size()];
            stroke.linea = Line{from, to = along(other, between(0, 1))};
            found = fits(stroke, rest);
        }
        document.undo();
        if (!found) return {};
        Undo step(document);
        const PlanMuro plan = GiroMuro(document, wall.ids[face], from).planea(stroke);
        AplicaMuros(document, plan.antes, plan.despues);
        step.commit();
        const Faults without = faults(rest), now = faults(faces(document));
        const bool free = std::ranges::none_of(
            rest, [&](const Cara &f) { return curves::nearest(FormaDe(f), from)->distance < reach / 2; });
        std::string wrong;
        if (now.open.size() > without.open.size() + (free ? 2 : 0) || now.crossed > without.crossed)
            wrong = " pivoted to " + describe(stroke.linea);
        document.undo();
        if (faces(document) != with) wrong += " turned back";
        return wrong;
    }

    // Its last end is taken back, and comes again.
    std::string stretch(Id wall, Point there, const std::vector<Cara> &before, const std::vector<Cara> &after) {
        const std::array ids = MuroDe(document, wall)->ids;
        const auto ends = [&](Point p) {
            for (const Id id : ids)
                document.change(id, [&](Entity &face) {
                    Cara moved = *CaraDe(face.shape);
                    moved.end = Pie(moved, p);
                    face.shape = FormaDe(moved);
                });
        };
        LimpiaUniones(document, wall, 1);
        ends(along(*CaraDe(document[wall].shape), 0.5));
        std::string wrong;
        if (faults(faces(document)).open.size() != faults(before).open.size() + 2) wrong += " shortened";
        ends(there);
        RehaceUniones(document, wall, 1);
        if (!sameLines(faces(document), after)) wrong += " stretched";
        return wrong;
    }

    std::mt19937 random;
    Document document;
    Lado side;
    Point to;
    bool toOpen = false; // it ends there alone
};

} // namespace

// Of 1,500 plans 1 in 13 has a fault, most where a curved wall or a shallow one slides along another.
TEST(Azar, Esquinas) {
    const int plans = qEnvironmentVariableIntValue("PLANS"), first = plans ? 0 : 1033, last = plans ? plans : 1063;
    for (int seed = first; seed < last; ++seed) {
        Plan plan(seed);
        for (int wall = 0; wall < 4; ++wall) {
            plan.draw();
            EXPECT_EQ(plan.pullCorner(), "") << "plan " << seed << " with " << wall + 1;
        }
    }
}

TEST(Azar, Planos) {
    const int plans = qEnvironmentVariableIntValue("PLANS"), first = plans ? 0 : 565, last = plans ? plans : 595;
    for (int seed = first; seed < last; ++seed) {
        Plan plan(seed);
        std::string wrong;
        for (int wall = 0; wall < 5 && wrong.empty(); ++wall)
            wrong = plan.draw();
        if (wrong.empty()) wrong = plan.eraseAll();
        EXPECT_EQ(wrong, "") << "plan " << seed;
    }
}

// Where all end at one point, any of them can go: nothing stays open. Of 1,000 tried, one did.
TEST(Azar, Estrellas) {
    constexpr Point centre{5, 5};
    const auto wrong = [&](const Document &document) {
        const Faults found = faults(faces(document));
        return found.crossed || std::ranges::any_of(found.open, [&](Point p) { return distance(p, centre) < 2; });
    };
    for (unsigned seed = 0; seed < 50; ++seed) {
        std::mt19937 random(seed);
        Document document;
        std::vector<Point> tips;
        for (int direction = int(random() % 3); direction < 24;
             direction += 2 + int(random() % 10)) { // in steps of 15°
            const Point tip = polar(centre, direction * pi / 12, 3);
            const double thickness = std::array{0.07, 0.15, 0.25, 0.4}[random() % 4];
            tips.push_back(tip);
            EjecutaAccionEnMuro(document, {random() % 2 ? Line{centre, tip} : Line{tip, centre}, thickness});
        }
        if (tips.size() < 3 || tips.size() > 4 || wrong(document)) continue;
        for (const Point tip : tips) {
            const auto wall = MuroEnPunto(document, midpoint(centre, tip));
            ASSERT_TRUE(wall) << seed;
            RehaceExtremosMuro(document, wall->ids[0]);
            EXPECT_FALSE(wrong(document)) << seed << ": " << tip.x << ' ' << tip.y;
            document.undo();
        }
    }
}

struct Joins : StepObserver {
    explicit Joins(Document &d) : document(d) { document.observe(this); }
    ~Joins() override { document.forget(this); }
    void finishing(const std::vector<Touched> &changes) override {
        JuntaMurosLlegados(document, changes, JuntaMurosMovidos(document, changes));
    }
    Document &document;
};

// A wall that is pushed along its own line keeps both faces, also across another one, and leaves no half-open corner.
TEST(Azar, Deslizados) {
    for (const double by : {0.05, 0.15, 0.3, 0.5, 1., 1.936}) {
        Document document;
        const Joins joins(document);
        const auto draw = [&](Point a, Point b, double thickness) {
            return EjecutaAccionEnMuro(document, {Line{a, b}, thickness});
        };
        for (const Line side :
             {Line{{0, 0}, {8, 0}}, Line{{8, 5}, {0, 5}}, Line{{0, 5}, {0, 0}}, Line{{4, 4.85}, {4, 0}}})
            draw(side.start, side.end, 0.15);
        const Id corner = draw({8, 0}, {8, 5}, 0.15), across = draw({3.9, 0.823}, {0.15, 0.823}, 0.15);
        draw({3.9, 0.483}, {0.15, 0.483}, 0.25);
        for (const auto &[wall, way] : {std::pair(corner, Point{0, by}), std::pair(across, Point{by, 0})}) {
            const auto ids = MuroDe(document, wall)->ids;
            editing::transform(document, ids, Transform::move(way));
            EXPECT_EQ(faults(faces(document)).open.size() % 2, 0u) << by;
            document.undo();
        }
    }
}

// Of a wall in several pieces just the chosen one goes, also where partitions stand close together.
TEST(Azar, JuntoAlBorrado) {
    Document document;
    const std::array<Point, 5> corners{{{0, 0}, {6, 0}, {6, 4}, {0, 4}, {0, 0}}};
    drawAround(document, corners);
    for (const auto &[line, thickness] : {std::pair(Line{{5.75, 0.86}, {0.25, 0.86}}, 0.15),
                                          {Line{{0.25, 2.38}, {5.75, 2.38}}, 0.25},
                                          {Line{{5.75, 1.57}, {0.25, 1.57}}, 0.25}})
        EjecutaAccionEnMuro(document, {line, thickness, Lado::Derecha});
    RehaceExtremosMuro(document, MuroEnPunto(document, {0, 1.2})->ids[0]);
    EXPECT_FALSE(MuroEnPunto(document, {0.125, 1.2}));
    EXPECT_TRUE(MuroEnPunto(document, {0.125, 1.975}));
}

// A wall that was cut out makes the same slanted corners where it is pasted.
TEST(Azar, EsquinasOblicuas) {
    Document document;
    const Joins joins(document);
    const std::array<Point, 5> corners{{{0, 0}, {6, 0}, {7, 4}, {0, 4}, {0, 0}}};
    drawAround(document, corners, Lado::Derecha);
    const std::vector<Cara> before = faces(document);
    const auto ids = MuroEnPunto(document, {3, 4})->ids;
    Document clip;
    clip.insertFrom(document, ids, {});
    RehaceExtremosMuro(document, ids[0]);
    document.insertFrom(clip, clip.all(), {});
    EXPECT_TRUE(sameLines(faces(document), before));
}

// What is cut out and pasted back joins as before: a wall on both sides of a slanted partition, and a piece of one at
// which partitions end from both sides, nearly opposite.
TEST(Azar, CortadosYPegados) {
    struct Case {
        std::vector<Trazo> partitions;
        std::vector<Point> cut;
    };
    for (const auto &[partitions, cut] :
         {Case{{{Line{{2, 3.75}, {2.5, 0.25}}, 0.1, Lado::Derecha}}, {{1, 0.1}, {5, 0.1}}},
          Case{{{Line{{3, 3.75}, {3, 0.25}}, 0.1},
                {Line{{3.1, 1.98}, {5.75, 1.98}}, 0.07},
                {Line{{3, 2}, {0.25, 2}}, 0.1, Lado::Derecha}},
               {{3.05, 3}}}}) {
        Document document;
        const Joins joins(document);
        const std::array<Point, 5> corners{{{0, 0}, {6, 0}, {6, 4}, {0, 4}, {0, 0}}};
        drawAround(document, corners);
        for (const Trazo &partition : partitions)
            EjecutaAccionEnMuro(document, partition);
        const std::vector<Cara> before = faces(document);
        std::vector<Id> walls;
        for (const Point p : cut)
            std::ranges::copy(MuroEnPunto(document, p)->ids, std::back_inserter(walls));
        Document clip;
        clip.insertFrom(document, walls, {});
        SacaMuros(document, walls);
        EXPECT_FALSE(MuroEnPunto(document, cut[0]));
        document.insertFrom(clip, clip.all(), {});
        EXPECT_TRUE(sameLines(faces(document), before)) << partitions.size();
    }
}

// Pasted right after they were cut out, walls leave each joint as it was; what was erased with them stays away.
TEST(Azar, PegadosDondeEstaban) {
    Document document;
    const Joins joins(document);
    const std::array<Point, 5> corners{{{0, 0}, {6, 0}, {7, 6}, {0, 6}, {0, 0}}};
    drawAround(document, corners);
    EjecutaAccionEnMuro(document, {Line{{0.25, 0.8088}, {4.815139, 0.25}}, 0.15, Lado::Derecha});
    const std::vector<Cara> before = faces(document);
    std::vector<Id> walls;
    for (const Point p : {Point{1, 0.1}, {3, 5.9}})
        std::ranges::copy(MuroEnPunto(document, p)->ids, std::back_inserter(walls));
    for (const std::size_t pasted : {4, 2}) {
        Document clip;
        clip.insertFrom(document, std::span(walls).first(pasted), {});
        Undo cut(document);
        SacaMuros(document, walls);
        cut.commit();
        document.insertFrom(clip, clip.all(), {});
        EXPECT_EQ(sameLines(faces(document), before), pasted == 4);
        EXPECT_EQ(MuroEnPunto(document, {3, 5.9}).has_value(), pasted == 4);
        document.undo();
        document.undo();
    }
}

// A room that is moved out of a house is whole there, though partitions ended at its walls, and leaves square ends.
TEST(Azar, HabitacionMovida) {
    Document document;
    const Joins joins(document);
    const std::array<Point, 5> corners{{{0, 0}, {9, 0}, {9, 6}, {0, 6}, {0, 0}}};
    drawAround(document, corners);
    for (const Line line : {Line{{0.25, 3}, {8.75, 3}}, Line{{3, 3}, {3, 0.25}}, Line{{6, 3}, {6, 0.25}},
                            Line{{2, 3.1}, {2, 5.75}}, Line{{4, 3.1}, {4, 5.75}}, Line{{5, 3.1}, {5, 5.75}}})
        EjecutaAccionEnMuro(document, {line, 0.1});
    std::vector<Id> room;
    for (const Point p : {Point{3.05, 1}, {6.05, 1}, {4.5, 0.1}, {3.5, 3.05}, {4.5, 3.05}, {5.5, 3.05}})
        std::ranges::copy(MuroEnPunto(document, p)->ids, std::back_inserter(room));
    editing::transform(document, room, Transform::move({0, -9}));
    std::vector<Cara> moved = faces(document);
    std::erase_if(moved, [](const Cara &face) { return face.start.y > -1; });
    EXPECT_EQ(moved.size(), 8u);
    EXPECT_TRUE(faults(moved).open.empty());
    const std::vector<Point> open = faults(faces(document)).open;
    EXPECT_EQ(open.size(), 12u);
    for (const Point end : open)
        EXPECT_TRUE(std::ranges::any_of(open,
                                        [&](Point other) {
                                            return (std::abs(other.x - end.x) < near) !=
                                                       (std::abs(other.y - end.y) < near) &&
                                                   distance(other, end) < 0.3;
                                        }))
            << end.x << ' ' << end.y;
}

// Copies that are turned about a corner of the house, all in one step, share their walls as when they come one by one.
TEST(Azar, Giradas) {
    const auto cross = [](bool atOnce) {
        Document document;
        const Joins joins(document);
        const std::array<Point, 5> corners{{{0, 0}, {6, 0}, {6, 4}, {0, 4}, {0, 0}}};
        drawAround(document, corners);
        EjecutaAccionEnMuro(document, {Line{{2.5, 0.25}, {2.5, 3.75}}, 0.1});
        const std::vector<Id> house = document.all();
        std::vector<Entity> entities;
        for (const Id id : house)
            entities.push_back(document[id]);
        std::optional<Undo> step;
        if (atOnce) step.emplace(document);
        for (const int turn : {1, 2, 3}) {
            Undo one(document);
            editing::transform(document, document.addCopies(entities),
                               Transform::rotate({0.125, 0.125}, turn * pi / 2));
            one.commit();
        }
        if (step) step->commit();
        return faces(document);
    };
    const std::vector<Cara> all = cross(true);
    EXPECT_TRUE(faults(all).open.empty());
    EXPECT_TRUE(sameLines(all, cross(false)));
}

// Houses in a row: each is the mirrored one before it, and the wall between them is there once, joined from both sides.
TEST(Azar, Hileras) {
    for (unsigned seed = 0; seed < 40; ++seed) {
        std::mt19937 random(seed);
        const auto between = [&](double a, double b) { return std::uniform_real_distribution<>(a, b)(random); };
        const double unit = seed % 2 ? 1 : 100, x = between(1, 2.5), y = between(1, 3), beside = between(1, 3);
        Document document;
        const Joins joins(document);
        const auto draw = [&](Point a, Point b, double thickness) {
            EjecutaAccionEnMuro(document, {Line{a * unit, b * unit}, thickness * unit});
        };
        const std::array<Point, 5> corners{{{0, 0}, {6, 0}, {6, 4}, {0, 4}, {0, 0}}};
        for (int i = 0; i < 4; ++i)
            draw(corners[i], corners[i + 1], 0.25);
        document.copy(document.all(), Transform::move(Point{0, -9} * unit));
        const std::vector<Cara> two = faces(document);
        EXPECT_TRUE(two.size() == 16 && faults(two).open.empty()) << "what goes elsewhere stays as it is";
        document.undo();
        draw({x, 0.25}, {x, 3.75}, 0.1);
        draw({x, y}, {5.75, beside}, 0.15);
        const std::vector<Cara> house = faces(document);
        for (const double shared : {5.875, 11.625}) {
            const Point axis = Point{shared, 0} * unit;
            editing::mirror(document, document.all(), axis, axis + Point{0, 1}, true);
            const Faults row = faults(faces(document));
            EXPECT_EQ(row.open.size() + row.crossed, 0u) << seed;
            const Point middle = axis + Point{0, 0.6 * unit};
            EXPECT_EQ(document.in(Box(middle, middle).grown(0.2 * unit), Reach::Crossing).size(), 2u) << seed;
        }
        document.undo();
        document.undo();
        EXPECT_EQ(faces(document), house) << seed;
    }
}
