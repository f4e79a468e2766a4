// Every kind of curve against everything that changes one: what comes out has the figures that are to be expected.
#include "shapes.h"
#include "view/tools.h"

using namespace engine;

namespace {

// Rows are picked for their awkward turns: the arc from 5 to 7.5 passes the full turn at about
// 6.283, the rectangle has a negative side, and a third number on a vertex bends the piece after
// it.
const struct {
    const char *name;
    Shape curve;
} kinds[] = {{"line", Line{{0, 0}, {4, 3}}},
             {"arc", Arc{{1, 1}, 2, 0.5, 4}},
             {"arc over its start", Arc{{1, 1}, 2, 5, 7.5}},
             {"circle", Circle{{1, 1}, 2}},
             {"ellipse", Ellipse{{1, 1}, 4, 1, 0.3}},
             {"half an ellipse", Ellipse{{1, 1}, 4, 2, 0.3, 0, pi}},
             {"rectangle", Rectangle{{0, 0}, 4, -2, 0.2}},
             {"polyline", path({{0, 0}, {4, 0, 0.5}, {4, 3}, {1, 5}})},
             {"closed polyline", path({{0, 0}, {4, 0, 0.5}, {4, 3}, {0, 3}}, true)},
             {"smooth curve", path({{0, 0}, {3, 1}, {6, 0}, {9, 2}}, false, true)},
             {"closed smooth curve", path({{0, 0}, {4, -1}, {8, 0}, {8, 4}, {0, 4}}, true, true)}};

TEST(Figures, AreKeptByMovesAndGrowWithScales) {
    const struct {
        Transform by;
        // Lengths grow by the factor and areas by its square: at 2.5 the circle of radius 2 goes
        // from 4 pi to 10 pi in length, and from 4 pi to 25 pi in area.
        double factor;
    } changes[] = {{Transform::move({3, -2}), 1},
                   {Transform::rotate({1, 2}, 2), 1},
                   {Transform::mirror({0, 1}, {2, 2}), 1},
                   {Transform::scale({1, 1}, 2.5, 2.5), 2.5}};
    for (const auto &[name, curve] : kinds)
        for (const auto &[by, factor] : changes) {
            SCOPED_TRACE(name);
            const Shape changed = curves::transformed(curve, by);
            EXPECT_NEAR(curves::length(changed), curves::length(curve) * factor, 1e-9);
            EXPECT_NEAR(curves::area(changed), curves::area(curve) * factor * factor, 1e-8);
            // Equal figures could still belong to a curve in the wrong place, so sampled points
            // are moved too and must lie on the result.
            for (const Point &p : curves::sample(curve, 0.1))
                EXPECT_LT(curves::nearest(changed, by(p))->distance, 1e-9);
        }
}

TEST(Figures, ParallelsKeepTheirDistance) {
    for (const auto &[name, curve] : kinds)
        for (const Point side : {Point{1.2, 0.9}, Point{20, -30}})
            for (const double by : {0.1, 0.8}) {
                SCOPED_TRACE(name);
                const auto parallel = curves::offset(curve, by, side);
                ASSERT_TRUE(parallel);
                for (const Point &p : curves::sample(*parallel, 1e-3)) // beyond a corner it is farther away
                    EXPECT_GT(curves::nearest(curve, p)->distance, by * 0.998);
                // The loop above only sets a lower limit, which a parallel too far out would pass.
                // This one place must have the distance itself, for 0.8 within 0.0016.
                const double middle = curves::length(*parallel) * 0.4;
                EXPECT_NEAR(curves::nearest(curve, curves::pointAt(*parallel, middle))->distance, by, by * 2e-3);
            }
}

TEST(Figures, GoAlongWhenBothEndsAreStretched) {
    for (const auto &[name, curve] : kinds) {
        if (curves::isClosed(curve)) continue;
        SCOPED_TRACE(name);
        const Point from = curves::start(curve), to = curves::end(curve), by{2, 1};
        // Growing the box puts both ends clearly within it rather than on its border, so both
        // move: the line's end goes from (4, 3) to (6, 4).
        const Shape stretched = curves::stretched(curve, Box(from, to).grown(0.01), by);
        EXPECT_TRUE(same({curves::start(stretched), curves::end(stretched)}, {from + by, to + by}, 1e-9));
    }
}

TEST(Figures, LoseThePieceThatWasPicked) {
    for (const auto &[name, curve] : kinds) {
        if (!curves::isClosed(curve)) continue;
        SCOPED_TRACE(name);
        const double whole = curves::length(curve);
        const auto at = [&](double part) { return curves::pointAt(curve, whole * part); };
        // Picking at 0.25 takes out the tenth between the breaks, picking at 0.7 the other nine
        // tenths. Picked right on a break at 0.2, the shorter piece goes. Swapping the breaks must
        // change none of this.
        for (const auto &[first, second] : {std::pair{0.2, 0.3}, std::pair{0.3, 0.2}})
            for (const auto &[picked, left] : {std::pair{0.25, 0.9}, std::pair{0.7, 0.1}, std::pair{0.2, 0.9}}) {
                const auto [from, to] = tools::aroundPicked(curve, at(picked), at(first), at(second));
                EXPECT_NEAR(curves::length(*curves::breakAt(curve, from, to).kept), whole * left, 1e-6 * whole);
            }
    }
}

} // namespace
