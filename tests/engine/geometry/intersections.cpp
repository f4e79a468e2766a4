// Where curves meet: each pair of kinds, touching, overlapping, extended, near and far from the origin.
#include "shapes.h"

#include <random>

using namespace engine;
using curves::Extend;

namespace {

const Line horizontal{{0, 0}, {4, 0}};
const Shape unit = Circle{{0, 0}, 1};
const Shape square = Rectangle{{0, 0}, 2, 2};
// Two circles of radius 1 whose centres are 1 apart meet at x = 0.5, at the heights ± sqrt(1 -
// 0.25) = ± root3 / 2.
const double half = std::sqrt(0.5), root3 = std::sqrt(3.0);

struct Case {
    const char *name;
    Shape first, second;
    // Listed in the order in which they come along the first curve, whichever way the second one
    // runs: the line from (6, 0) to (3, 0) still gives (3, 0) before (4, 0). An extended arc
    // counts on from its start, so from angle 4 it reaches (1, 0) at 2 pi before (-1, 0) at 3 pi.
    std::vector<Point> points;
    Extend extend = Extend::None;
};

// Where curves run along each other, the ends of the shared stretch are wanted and no vertex
// within it; a closed curve laid on itself has no such ends and gives nothing. Some results by
// hand: the two ellipses meet where x² / 4 + y² = 1 and x² + y² / 4 = 1, so x² = y² = 0.8. The
// polyline extended at both ends meets y = x + 2 with its first piece at y = 0, giving (-2, 0),
// and with its last at x = 1, giving (1, 3).
const Case cases[] = {
    {"crossing lines", horizontal, Line{{1, -1}, {1, 1}}, {{1, 0}}},
    {"T", horizontal, Line{{1, 0}, {1, 1}}, {{1, 0}}},
    {"corner", horizontal, Line{{4, 0}, {4, 1}}, {{4, 0}}},
    {"apart", horizontal, Line{{1, 0.001}, {1, 1}}, {}},
    {"parallel 0.07 apart", horizontal, Line{{0, 0.07}, {4, 0.07}}, {}},
    {"overlap, against the first", horizontal, Line{{6, 0}, {3, 0}}, {{3, 0}, {4, 0}}},
    {"one within the other", horizontal, Line{{3, 0}, {1, 0}}, {{1, 0}, {3, 0}}},
    {"in line, touching", horizontal, Line{{4, 0}, {6, 0}}, {{4, 0}}},
    {"first extended", horizontal, Line{{6, -1}, {6, 1}}, {{6, 0}}, Extend::First},
    {"first extended, second too short", horizontal, Line{{6, 1}, {6, 2}}, {}, Extend::First},
    {"both extended", horizontal, Line{{6, 1}, {6, 2}}, {{6, 0}}, Extend::Both},
    {"both extended, parallel", horizontal, Line{{0, 1}, {4, 1}}, {}, Extend::Both},
    {"both extended, in line and touching", horizontal, Line{{4, 0}, {6, 0}}, {{4, 0}}, Extend::Both},
    {"both extended, in line and apart", horizontal, Line{{5, 0}, {6, 0}}, {}, Extend::Both},
    {"point-like line on a line", horizontal, Line{{1, 0}, {1, 0}}, {{1, 0}}},
    {"line through a circle", Line{{2, 0}, {-2, 0}}, unit, {{1, 0}, {-1, 0}}},
    {"circle through a line", unit, Line{{-2, 0}, {2, 0}}, {{1, 0}, {-1, 0}}},
    {"tangent", Line{{-2, 1}, {2, 1}}, unit, {{0, 1}}},
    {"tangent at its end", Line{{0, 1}, {2, 1}}, unit, {{0, 1}}},
    {"line and arc", Line{{-2, 0}, {2, 0}}, Arc{{0, 0}, 1, -1, 1}, {{1, 0}}},
    {"line and arc, both extended", Line{{5, 0}, {6, 0}}, Arc{{0, 0}, 1, 1, 2}, {{-1, 0}, {1, 0}}, Extend::Both},
    {"arc extended, from its start", Arc{{0, 0}, 1, 4, 5}, Line{{-2, 0}, {2, 0}}, {{1, 0}, {-1, 0}}, Extend::First},
    {"circles", unit, Circle{{1, 0}, 1}, {{0.5, root3 / 2}, {0.5, -root3 / 2}}},
    {"circles touching", unit, Circle{{3, 0}, 2}, {{1, 0}}},
    {"circles touching inside", Circle{{0, 0}, 3}, Circle{{-1, 0}, 2}, {{-3, 0}}},
    {"the same circle", unit, unit, {}},
    {"arc on its circle", unit, Arc{{0, 0}, 1, 1.5 * pi, 0.5 * pi}, {{0, 1}, {0, -1}}},
    {"arcs overlapping at both ends",
     Arc{{0, 0}, 1, 0, 1.5 * pi},
     Arc{{0, 0}, 1, pi, 2.5 * pi},
     {{1, 0}, {0, 1}, {-1, 0}, {0, -1}}},
    {"line and ellipse", Line{{-5, 0}, {5, 0}}, Ellipse{{0, 0}, 2, 1}, {{-2, 0}, {2, 0}}},
    {"ellipse tangent to a line", Ellipse{{0, 0}, 2, 1, 0.5 * pi}, Line{{-5, 2}, {5, 2}}, {{0, 2}}},
    {"ellipse in a circle", Ellipse{{0, 0}, 2, 1}, Circle{{0, 0}, 2}, {{2, 0}, {-2, 0}}},
    {"two ellipses",
     Ellipse{{0, 0}, 2, 1},
     Ellipse{{0, 0}, 1, 2},
     {{std::sqrt(0.8), std::sqrt(0.8)},
      {-std::sqrt(0.8), std::sqrt(0.8)},
      {-std::sqrt(0.8), -std::sqrt(0.8)},
      {std::sqrt(0.8), -std::sqrt(0.8)}}},
    {"line through a corner", Line{{-1, -1}, {3, 3}}, square, {{0, 0}, {2, 2}}},
    {"line touching a corner", Line{{-1, 1}, {1, -1}}, square, {{0, 0}}},
    {"line along a side", Line{{-1, 0}, {3, 0}}, square, {{0, 0}, {2, 0}}},
    {"the same rectangle", square, square, {}},
    {"overlap past a corner", path({{-1, 0}, {2, 0}, {2, 5}}), square, {{0, 0}, {2, 2}}},
    {"overlap across the start of a closed one",
     square,
     path({{1, -1}, {1, 0}, {0, 0}, {0, 1}, {-1, 1}}),
     {{1, 0}, {0, 1}}},
    {"overlap with a vertex within", horizontal, path({{1, 0}, {2, 0}, {3, 0}}), {{1, 0}, {3, 0}}},
    {"polyline with a bulge", path({{-1, 0, 1}, {1, 0, 0}}), Line{{0, -3}, {0, 3}}, {{0, -1}}},
    {"polyline extended at both ends",
     path({{0, 0}, {1, 0}, {1, 1}}),
     Line{{-5, -3}, {5, 7}},
     {{-2, 0}, {1, 3}},
     Extend::First},
    {"smooth curve", path({{-1, 0}, {0, 1}, {1, 0}}, false, true), Line{{0, -3}, {0, 3}}, {{0, 1}}},
    {"smooth curve touching at its top", path({{-1, 0}, {0, 1}, {1, 0}}, false, true), Line{{-3, 1}, {3, 1}}, {{0, 1}}},
    {"crossing smooth curves",
     path({{-2, 0}, {0, 0}, {2, 0}}, false, true),
     path({{0, -2}, {0, 0}, {0, 2}}, false, true),
     {{0, 0}}},
    {"no curve", horizontal, PointMark{{1, 0}}, {}},
};

TEST(Intersections, Cases) {
    for (const double scale : {1.0, 1000.0, 0.01})
        for (const Point &far : {Point{0, 0}, Point{1e6, -1e6}, Point{-123456.789, 0.321}})
            for (const Case &c : cases) {
                SCOPED_TRACE(::testing::Message() << c.name << " × " << scale << " at " << far.x);
                const Transform by = Transform::move(far) * Transform::scale({0, 0}, scale, scale);
                std::vector<Point> wanted;
                // The wanted points take the same way as the curves, so the table can stay in
                // small numbers near the origin.
                for (const Point &p : c.points)
                    wanted.push_back(by(p));
                const auto got = curves::intersections(curves::transformed(c.first, by),
                                                       curves::transformed(c.second, by), c.extend);
                // Tangent points move along when the last digit of a coordinate does.
                EXPECT_TRUE(same(got, wanted, 2e-4 * scale)) << "tolerance for tangents";
            }
}

TEST(Intersections, EndsComeBackAsTheyAreStored) {
    // Neither 1 / 3 nor 0.1 has an exact double, so a crossing worked out from the two lines could
    // differ from this corner in its last digits. The comparisons below are exact: the stored end
    // itself has to come back, once, also when both lines are extended.
    const Point corner{1e6 + 1.0 / 3, 1e6 + 0.1};
    const Line a{{1e6, 1e6}, corner}, b{corner, {1e6 + 7, 1e6 - 3}};
    EXPECT_EQ(curves::intersections(a, b), std::vector{corner});
    EXPECT_EQ(curves::intersections(b, a, Extend::Both), std::vector{corner});
}

TEST(Intersections, OfFourPoints) {
    // The points stand for whole lines, not for the pieces between them: y = x and x + y = 4 meet
    // at (2, 2), beyond the given points of both. Parallel lines have no result.
    const auto cross = curves::lineIntersection({0, 0}, {1, 1}, {4, 0}, {3, 1});
    ASSERT_TRUE(cross);
    EXPECT_TRUE(same({*cross}, {{2, 2}}, 1e-12));
    EXPECT_FALSE(curves::lineIntersection({0, 0}, {1, 0}, {0, 1}, {1, 1}));
}

Shape randomCurve(std::mt19937 &random) {
    const auto number = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    const auto point = [&] { return Point{number(0, 10), number(0, 10)}; };
    // Six kinds get one chance in eight each; polylines take the remaining two.
    switch (random() % 8) {
    case 0:
        return Line{point(), point()};
    case 1:
        // The end may be smaller than the start, so arcs through angle 0 turn up as well.
        return Arc{point(), number(1, 6), number(0, 6), number(0, 12)};
    case 2:
        return Circle{point(), number(1, 6)};
    case 3:
        return Ellipse{point(), number(0.3, 6), number(0.3, 6), number(0, 6)};
    case 4:
        return Ellipse{point(), number(0.3, 6), number(0.3, 6), number(0, 6), number(0, 6), number(0, 6)};
    case 5:
        return Rectangle{point(), number(-6, 6), number(-6, 6), number(0, 6)};
    default: {
        Polyline line;
        // Smooth and closed are drawn apart from each other, so the four combinations occur.
        line.smooth = random() % 2;
        line.closed = random() % 2;
        for (int i = 0; i < 6; ++i)
            line.vertices.push_back({point(), random() % 2 ? number(-2, 2) : 0});
        return line;
    }
    }
}

// Fine chords of both are crossed by plain arithmetic: every crossing of theirs must have been found, nothing else may
// be.
TEST(Intersections, RandomCurvesAgreeWithTheirChords) {
    // The seed is fixed, so the round named in a failure can be run again. An extra draw from the
    // generator anywhere in the loop or in randomCurve changes the rounds after it.
    std::mt19937 random(7);
    for (int round = 0; round < 2000; ++round) {
        const Shape first = randomCurve(random), second = randomCurve(random);
        const auto points = curves::intersections(first, second);
        SCOPED_TRACE(::testing::Message()
                     << "round " << round << ", kinds " << first.index() << " and " << second.index());
        // Starting below 0 lets a point at the very start of the curve pass. Since each place must
        // lie beyond the last, this checks the order and rules out doubles at once.
        double last = -1;
        for (const Point &p : points) {
            const auto on = curves::nearest(first, p);
            EXPECT_LT(on->distance, 1e-7);
            EXPECT_LT(curves::nearest(second, p)->distance, 1e-7);
            if (!std::holds_alternative<Polyline>(first)) { // others don't pass a place twice
                EXPECT_GT(on->along, last);
                last = on->along;
            }
        }
        const auto a = curves::sample(first, 1e-4), b = curves::sample(second, 1e-4);
        for (std::size_t i = 1; i < a.size(); ++i)
            for (std::size_t k = 1; k < b.size(); ++k) {
                const Point p = a[i - 1], q = a[i], r = b[k - 1], s = b[k];
                // The first two tell on which side of the chord p-q the points r and s lie, the
                // other two on which side of r-s p and q lie. The chords cross if both pairs have
                // opposite signs.
                const double left = cross(q - p, r - p), right = cross(q - p, s - p), up = cross(s - r, p - r),
                             down = cross(s - r, q - r);
                // A product of 0 means an end lies on the other chord or a chord has no length.
                // Skipping it also keeps the divisions below away from 0.
                if (left * right >= 0 || up * down >= 0) continue;
                // The values grow evenly with the distance from r-s: for up = 3 and down = -1 the
                // crossing is 3 / 4 of the way from p to q.
                const Point at = p + (q - p) * (up / (up - down));
                // This is the sine of the angle between the chords, 1 when they are square to each
                // other.
                const double steep = std::abs(cross(q - p, s - r)) / (distance(p, q) * distance(r, s));
                if (steep < 0.05) continue; // chords may cross where nearly parallel curves do not
                // Each chord may be 1e-4 off its curve, and a flat angle stretches that error
                // along the curves. With a margin of 3 the limit is 6e-4 for square crossings and
                // 0.012 at the flattest that are checked.
                EXPECT_TRUE(std::any_of(points.begin(), points.end(),
                                        [&](Point found) { return distance(found, at) < 2e-4 * 3 / steep; }))
                    << "missed " << at.x << ", " << at.y;
            }
    }
}

// On a coarse grid curves touch at corners and run along each other all the time.
TEST(Intersections, AreTheSameSeenFromEitherCurve) {
    std::mt19937 random(11);
    // Only 16 places exist, so even a line whose two ends are the same point comes up often.
    const auto point = [&] { return Point{double(random() % 4), double(random() % 4)}; };
    const auto curve = [&]() -> Shape {
        switch (random() % 5) {
        case 0:
            return Line{point(), point()};
        case 1:
            return Circle{point(), 1.0 + double(random() % 2)};
        case 2:
            return Arc{point(), 1.0 + double(random() % 2), double(random() % 4) * pi / 2,
                       double(random() % 4) * pi / 2};
        case 3:
            return Rectangle{point(), 1.0 + double(random() % 3), 1.0 + double(random() % 3)};
        default: {
            const Point a = point(), side{1.0 + double(random() % 3), 0}, up{0, 1.0 + double(random() % 3)};
            // A right-angled corner, which closing turns into a triangle with a slanting side.
            return Polyline{.vertices = {{a}, {a + side}, {a + side + up}}, .closed = random() % 2 == 0};
        }
        }
    };
    // Results follow the first curve, so swapping the curves may change their order; sorting takes
    // that out. Rounding x to a millionth keeps noise from deciding: 1 and 1.0000000001 count as
    // equal and y settles the order.
    const auto placed = [](std::vector<Point> points) {
        std::ranges::sort(points, [](Point a, Point b) {
            return std::pair(std::round(a.x * 1e6), a.y) < std::pair(std::round(b.x * 1e6), b.y);
        });
        return points;
    };
    for (int round = 0; round < 20000; ++round) {
        const Shape first = curve(), second = curve();
        ASSERT_TRUE(
            same(placed(curves::intersections(first, second)), placed(curves::intersections(second, first)), 1e-4))
            << "round " << round << ", kinds " << first.index() << " and " << second.index();
    }
}

TEST(Intersections, WhatIsNotFiniteMeetsNothing) {
    const double nan = std::nan(""), infinite = std::numeric_limits<double>::infinity();
    // 1e300 is finite, but its square is beyond the range of a double and becomes infinite halfway
    // through a calculation.
    for (const double bad : {nan, infinite, 1e300}) {
        const Shape broken[] = {Line{{0, 0}, {bad, 1}},        Arc{{0, 0}, bad, 0, 1},
                                Arc{{0, 0}, 1, bad, 1},        Ellipse{{bad, 0}, 1, 1},
                                Rectangle{{0, 0}, bad, 1},     path({{0, 0}, {bad, 1}, {2, 2}, {3, 0}}, true, true),
                                path({{0, 0, bad}, {1, 1, 0}})};
        // The results are dropped: the point is that each call comes back, without a crash or an
        // endless loop. The broken curve is passed both as first and as second, since the two may
        // be treated differently.
        for (const Shape &curve : broken) {
            curves::intersections(curve, unit, Extend::Both);
            curves::intersections(square, curve);
            curves::nearest(curve, {1, 1});
            curves::nearest(unit, {bad, 1});
            curves::sample(curve, 1e-3);
            curves::length(curve);
            curves::area(curve);
            curves::inside(curve, {1, 1});
            curves::divide(curve, 3);
        }
        // An allowed error of 0 can't be reached on a circle with any number of chords, so sample
        // needs a limit of its own.
        curves::sample(unit, bad);
        curves::sample(unit, 0);
    }
}

} // namespace
