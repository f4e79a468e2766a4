// Chance plans: a room, and straight and curved walls from one wall to another or into the open. Each new wall must
// leave a clean drawing, come back by redo, and leave what was there when it is erased or undone; only a step within
// the joint may come back elsewhere. PLANS=5000 build/test_walls --gtest_filter='Azar*' tries that many: 1 in 100 has a
// fault.
#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"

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
        SueltaParaGirar(document, made, !forward);
        EjecutaAccionEnMuro(document, stroke);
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
        RehaceUniones(document, wall, 1, there);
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

TEST(Azar, Planos) {
    const int plans = qEnvironmentVariableIntValue("PLANS"), first = plans ? 0 : 560, last = plans ? plans : 590;
    for (int seed = first; seed < last; ++seed) {
        Plan plan(seed);
        std::string wrong;
        for (int wall = 0; wall < 5 && wrong.empty(); ++wall)
            wrong = plan.draw();
        if (wrong.empty()) wrong = plan.eraseAll();
        EXPECT_EQ(wrong, "") << "plan " << seed;
    }
}
