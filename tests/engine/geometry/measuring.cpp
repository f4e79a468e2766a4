// One curve: its figures, and that they agree with each other for every kind.
#include "shapes.h"

using namespace engine;

namespace {

// The tests for places, samples and transforms all run over this list, so a row added here must
// hold in each of them. An end angle below the start goes on through 0: from 5 to 1 is a sweep of
// 1 + 2 pi - 5, about 2.28.
std::vector<Shape> everyKind() {
    return {Line{{1, 2}, {4, 6}},
            Arc{{1, 1}, 2, 5, 7.5},
            Arc{{1, 1}, 2, 5, 1}, // through angle 0
            Circle{{3, 1}, 2},
            Ellipse{{1, 2}, 4, 1, 0.5},
            Ellipse{{1, 2}, 1, 5, 0.5, 1, 4},
            Rectangle{{1, 1}, -3, 2, 0.3},
            path({{0, 0}, {3, 0}, {3, 2}}),
            path({{0, 0, 1}, {3, 0, -0.4}, {3, 2, 0}}, true),
            path({{0, 0}, {3, 0}, {4, 2}, {1, 5}}, false, true),
            path({{0, 0}, {3, 0}, {4, 2}, {1, 5}}, true, true)};
}

TEST(Measuring, Figures) {
    struct Case {
        const char *name;
        Shape curve;
        // An open curve's area is the one cut off by the straight line between its ends: for the
        // quarter arc of radius 2 the sector pi minus the triangle 2. It is positive also for
        // curves that run clockwise.
        double length, area;
        Box box;
    };
    for (const Case &c : {
             Case{"line", Line{{1, 2}, {4, 6}}, 5, 0, Box({1, 2}, {4, 6})},
             Case{"quarter past the full turn", Arc{{0, 0}, 2, 1.5 * pi, 2 * pi}, pi, pi - 2, Box({0, -2}, {2, 0})},
             Case{"arc through 0", Arc{{0, 0}, 1, 1.5 * pi, 0.5 * pi}, pi, pi / 2, Box({0, -1}, {1, 1})},
             Case{"circle", Circle{{5, 5}, 2}, 4 * pi, 4 * pi, Box({3, 3}, {7, 7})},
             Case{"ellipse", Ellipse{{0, 0}, 2, 1}, 9.688448220547675, 2 * pi, Box({-2, -1}, {2, 1})},
             Case{"ellipse upright", Ellipse{{0, 0}, 2, 1, pi / 2}, 9.688448220547675, 2 * pi, Box({-1, -2}, {1, 2})},
             Case{"thin ellipse", Ellipse{{0, 0}, 1, 1e-4}, 4.0000001, pi * 1e-4, Box({-1, -1e-4}, {1, 1e-4})},
             Case{"rectangle to the left", Rectangle{{1, 1}, -3, 2}, 10, 6, Box({-2, 1}, {1, 3})},
             Case{"polyline", path({{0, 0}, {3, 0}, {3, 4}}), 7, 6, Box({0, 0}, {3, 4})},
             Case{"closed, first vertex repeated", path({{0, 0}, {3, 0}, {3, 4}, {0, 0}}, true), 12, 6,
                  Box({0, 0}, {3, 4})},
             Case{"bulge clockwise", path({{0, 0, -1}, {2, 0, 0}}), pi, pi / 2, Box({0, 0}, {2, 1})},
             Case{"lens", path({{0, 0, 1}, {2, 0, 1}}, true), 2 * pi, pi, Box({0, -1}, {2, 1})},
             Case{"point-like line", Line{{1, 1}, {1, 1}}, 0, 0, Box({1, 1}, {1, 1})},
             Case{"no curve", PointMark{{1, 1}}, 0, 0, Box()},
         }) {
        SCOPED_TRACE(c.name);
        // The 1 + keeps some tolerance for curves of length 0, where a purely relative one would
        // leave none.
        EXPECT_NEAR(curves::length(c.curve), c.length, 1e-7 * (1 + c.length));
        EXPECT_NEAR(curves::area(c.curve), c.area, 1e-9);
        const Box box = curves::box(c.curve);
        // What is no curve has an empty box. Its corners mean nothing, so they are not compared
        // below.
        EXPECT_EQ(box.empty(), c.box.empty());
        EXPECT_TRUE(c.box.empty() || same({box.min, box.max}, {c.box.min, c.box.max}, 1e-12));
    }
}

TEST(Measuring, PlacesAgreeOnEveryKind) {
    for (const Shape &curve : everyKind()) {
        SCOPED_TRACE(curve.index());
        const double length = curves::length(curve);
        // Grown a little because rounding may put a sampled point just outside.
        const Box box = curves::box(curve).grown(1e-9);
        double walked = 0;
        Point last = curves::start(curve);
        for (const Point &p : curves::sample(curve, 1e-6)) {
            EXPECT_TRUE(box.contains(p));
            walked += distance(last, p);
            last = p;
        }
        // Chords cut corners, so their sum falls slightly short of the true length; hence the
        // wider, relative tolerance.
        EXPECT_NEAR(walked, length, 1e-5 * length);
        EXPECT_LT(distance(last, curves::end(curve)), 1e-12);
        for (int i = 0; i <= 10; ++i) {
            // The quarter keeps clear of both ends, from about 0.023 to 0.932 of the length. At
            // the start of a closed curve nearest could rightly answer 0 or the whole length, and
            // the step ahead further down must not run past the end.
            const double along = length * (i + 0.25) / 11;
            const Point p = curves::pointAt(curve, along);
            const auto near = curves::nearest(curve, p);
            ASSERT_TRUE(near);
            EXPECT_NEAR(near->along, along, 1e-8);
            EXPECT_LT(near->distance, 1e-12);
            const Point ahead = curves::pointAt(curve, along + 1e-5);
            // Comparing cosines makes angles a full turn apart equal. The tolerance lets the
            // directions differ by about 0.014.
            EXPECT_NEAR(std::cos(curves::tangentAt(curve, along) - angle(p, ahead)), 1, 1e-4);
            // Square out from the curve the nearest point is where we came from.
            const Point off = polar(p, curves::tangentAt(curve, along) + pi / 2, 1e-3);
            // This holds only while the step is smaller than the tightest radius on the inner
            // side; for the ellipses here that is 0.2, far above 0.001.
            EXPECT_LT(distance(curves::nearest(curve, off)->point, p), 1e-8);
        }
    }
}

TEST(Measuring, Nearest) {
    // value() throws if there is no nearest point, so a missing result fails the test.
    const auto near = [](const Shape &s, Point p) { return curves::nearest(s, p).value().point; };
    EXPECT_EQ(near(Line{{0, 0}, {4, 0}}, {-1, 2}), Point(0, 0));
    EXPECT_EQ(near(Line{{0, 0}, {4, 0}}, {3, 2}), Point(3, 0));
    // On the full circle the nearest point would lie past pi / 2, off the arc, so the arc's end is
    // the answer.
    EXPECT_TRUE(same({near(Arc{{0, 0}, 1, 0, pi / 2}, {-1, 3})}, {{0, 1}}, 1e-12));
    // From within, the top is 0.8 away and the bottom 1.2.
    EXPECT_TRUE(same({near(Ellipse{{0, 0}, 3, 1}, {0, 0.2})}, {{0, 1}}, 1e-12));
    EXPECT_FALSE(curves::nearest(PointMark{}, {0, 0}));
}

TEST(Measuring, Inside) {
    // The bulge of 1 rounds the right side out to x = 5, the -1 on the closing piece cuts the left
    // side in to x = 1. Points right on the border, such as (5, 1) and (1, 1), count as inside.
    const Shape ring = path({{0, 0, 0}, {4, 0, 1}, {4, 2, 0}, {0, 2, -1}}, true); // a slot with a bite
    for (const auto &[p, in] : std::initializer_list<std::pair<Point, bool>>{{{2, 1}, true},
                                                                             {{4.9, 1}, true},
                                                                             {{0.9, 1}, false},
                                                                             {{1, 1}, true},
                                                                             {{5, 1}, true},
                                                                             {{5.001, 1}, false},
                                                                             {{0, 0}, true},
                                                                             {{-1, 0}, false}})
        EXPECT_EQ(curves::inside(ring, p), in) << p.x << ' ' << p.y;
    // Here the points are 1e-7 to either side of the border. Doubles near a million are about
    // 1.2e-10 apart, so that is still told apart, but a border tolerance of 1e-7 or more would
    // fail.
    EXPECT_TRUE(curves::inside(Circle{{1e6, 1e6}, 0.07}, {1e6 + 0.0699999, 1e6}));
    EXPECT_FALSE(curves::inside(Circle{{1e6, 1e6}, 0.07}, {1e6 + 0.0700001, 1e6}));
}

TEST(Measuring, SampleKeepsCornersAndError) {
    const Shape slot = path({{0, 0, 0}, {4, 0, 1}, {4, 2, 0}}, false);
    const auto points = curves::sample(slot, 0.01);
    EXPECT_EQ(points.front(), Point(0, 0));
    // A straight piece needs just one chord, so the second point must be the corner where the arc
    // begins.
    EXPECT_EQ(points[1], Point(4, 0));
    EXPECT_EQ(points.back(), Point(4, 2));
    for (const Shape &curve : everyKind())
        for (const double error : {0.1, 0.001}) {
            const auto chords = curves::sample(curve, error);
            const auto line = [&] {
                Polyline p;
                for (const Point &q : chords)
                    p.vertices.push_back({q});
                return p;
            }();
            // The finer points lie on the curve itself, and their distance to the coarse chords is
            // the error that sample promised to keep.
            for (const Point &p : curves::sample(curve, error / 50))
                EXPECT_LE(curves::nearest(line, p)->distance, error) << curve.index();
        }
}

TEST(Measuring, Divide) {
    // An open curve in 3 parts gives 4 points, both ends included. A closed one in 4 parts gives
    // 4, as its start and end are the same place.
    EXPECT_TRUE(same(curves::divide(Line{{0, 0}, {3, 0}}, 3), {{0, 0}, {1, 0}, {2, 0}, {3, 0}}, 1e-12));
    EXPECT_TRUE(same(curves::divide(Circle{{0, 0}, 1}, 4), {{1, 0}, {0, 1}, {-1, 0}, {0, -1}}, 1e-12));
    EXPECT_TRUE(curves::divide(Line{{0, 0}, {3, 0}}, 0).empty());
}

TEST(Measuring, SmoothCurveIsRoundAndTheSameFromBothEnds) {
    // The four vertices lie on the unit circle, and between them the curve may leave it by 3
    // hundredths at most.
    const Shape square = path({{1, 0}, {0, 1}, {-1, 0}, {0, -1}}, true, true);
    for (const Point &p : curves::sample(square, 1e-4))
        EXPECT_NEAR(length(p), 1, 0.03);
    const Shape bent = path({{0, 0}, {1, 0}, {4, 1}, {4, 6}, {3, 6}}, false, true);
    // Reversing changes the order of the vertices, and the curve drawn through them must not
    // depend on it.
    for (const Point &p : curves::divide(curves::reversed(bent), 20))
        EXPECT_LT(curves::nearest(bent, p)->distance, 1e-12);
}

TEST(Measuring, Transformed) {
    const Transform moves[] = {
        Transform::move({3, -2}),          Transform::rotate({1, 1}, 2),
        Transform::mirror({0, 1}, {3, 2}), Transform::scale({1, 0}, 3, 3),
        Transform::scale({0, 2}, 2, 0.5),  Transform::rotate({0, 0}, 0.7) * Transform::scale({0, 0}, -1, 3)};
    for (const Transform &by : moves)
        for (const Shape &curve : everyKind()) {
            if (const auto *p = std::get_if<Polyline>(&curve); p && p->smooth && !by.uniform())
                continue; // its vertices move, the curve through them is a new one
            const Shape moved = curves::transformed(curve, by);
            EXPECT_EQ(curves::isClosed(moved), curves::isClosed(curve));
            // Mirroring makes the determinant negative, here -3 for the last transform, while
            // areas stay positive. Scaling by 2 and 0.5 has determinant 1: the shape changes and
            // the area does not.
            EXPECT_NEAR(curves::area(moved), curves::area(curve) * std::abs(by.determinant()), 1e-3);
            for (const Point &p : curves::divide(curve, 7))
                EXPECT_LT(curves::nearest(moved, by(p))->distance, 1e-4) << curve.index();
        }
    // What is only moved keeps its angles to the last digit, also those past the full turn.
    const auto arc = std::get<Arc>(curves::transformed(Arc{{0, 0}, 1, 6, 7.1}, Transform::move({1, 0})));
    // Brought back below the full turn, 7.1 would be about 0.817, so the exact comparison shows
    // that the angles were left alone.
    EXPECT_EQ(arc.start, 6);
    EXPECT_EQ(arc.end, 7.1);
}

TEST(Measuring, MirroredTextCoversTheMirroredPlace) {
    const Text text{"Sala", {2, 1}, 0.2};
    const auto across = std::get<Text>(curves::transformed(text, Transform::mirror({0, 0}, {0, 1})));
    EXPECT_TRUE(same({across.position}, {{-2, 1}}, 1e-12));
    // The text runs to the right from x = 2, so its mirrored place ends at x = -2. It stays
    // readable by being aligned to the right there instead of being turned round.
    EXPECT_EQ(across.horizontal, HAlign::Right);
    EXPECT_NEAR(std::sin(across.rotation), 0, 1e-12);
    // A sine of 0 also fits a text upside down; the positive cosine rules that out.
    EXPECT_GT(std::cos(across.rotation), 0);
    const auto down = std::get<Text>(curves::transformed(text, Transform::mirror({0, 0}, {1, 0})));
    // The letters reach from 1 up to 1.2, mirrored from -1.2 to -1, so the upright text has to
    // stand on -1.2.
    EXPECT_TRUE(same({down.position}, {{2, -1.2}}, 1e-12));
    EXPECT_EQ(down.horizontal, HAlign::Left);
}

TEST(Measuring, ThroughPoints) {
    // Squares of such coordinates are around 1e12, where doubles are about 1e-4 apart. A result
    // good to 1e-9 needs differences between the points to be taken first.
    const auto circle = curves::circleThrough({1e6 + 1, 1e6}, {1e6, 1e6 + 1}, {1e6 - 1, 1e6});
    ASSERT_TRUE(circle);
    EXPECT_TRUE(same({circle->centre}, {{1e6, 1e6}}, 1e-9));
    EXPECT_NEAR(circle->radius, 1, 1e-9);
    EXPECT_FALSE(curves::circleThrough({0, 0}, {1, 1}, {3, 3}));
    // Points in one line, or two that are the same, fix no circle.
    EXPECT_FALSE(curves::circleThrough({0, 0}, {1, 1}, {1, 1}));
    // The middle point picks the side: passing below from left to right is a counter-clockwise
    // half circle and gives 1, passing above gives -1.
    EXPECT_NEAR(curves::bulge({0, 0}, {1, -1}, {2, 0}), 1, 1e-12);
    EXPECT_NEAR(curves::bulge({0, 0}, {1, 1}, {2, 0}), -1, 1e-12);
    EXPECT_EQ(curves::bulge({0, 0}, {1, 0}, {2, 0}), 0);
    const auto arc = curves::arcThrough({2, 0}, {1, 1}, {0, 0}); // counter-clockwise from (2, 0)
    ASSERT_TRUE(arc);
    EXPECT_TRUE(same({curves::start(*arc), curves::end(*arc)}, {{2, 0}, {0, 0}}, 1e-12));
}

} // namespace
