// Curves broken, trimmed, extended, joined, offset, rounded off and stretched.
#include "shapes.h"

#include <random>

using namespace engine;

namespace {

// These shapes serve the tests below: a line of length 10, a circle of radius 1 and a square with
// a perimeter of 8.
const Shape line = Line{{0, 0}, {10, 0}};
const Shape circle = Circle{{0, 0}, 1};
const Shape square = path({{0, 0}, {2, 0}, {2, 2}, {0, 2}}, true);
// A bulge of 1 is a half circle, and a positive one turns counter-clockwise, so the way from (-1,
// 0) to (1, 0) leads through (0, -1).
const Shape bow = path({{-1, 0, 1}, {1, 0}}); // the lower half of the circle, from left to right
const Shape arch = Arc{{0, 0}, 1, 0, pi};

// A missing shape gives an empty list, so {} in the tables below means that there is no such part.
std::vector<Point> ends(const std::optional<Shape> &s) {
    return s ? std::vector{curves::start(*s), curves::end(*s)} : std::vector<Point>();
}

TEST(Breaking, Cases) {
    struct Case {
        const char *name;
        Shape curve;
        Point first, second;
        std::vector<Point> kept, rest;
        // Both parts together. Ends alone would not tell a short arc from the long one between the
        // same points.
        double length;
    };
    for (const Case &c : {
             // The points need not lie on the curve: (6, 1) and (4, -1) stand for 6 and 4 on the
             // line, and their order does not matter there. On a closed curve it does: the piece
             // from the first point to the second, in the direction of the curve, is taken out.
             // From (1, 0) to (0, 1) the circle loses a quarter and keeps 1.5 pi; the other way
             // round only that quarter is left. Two equal points split an open curve without loss
             // and merely open a closed one.
             Case{"middle", line, {6, 1}, {4, -1}, {{0, 0}, {4, 0}}, {{6, 0}, {10, 0}}, 8},
             Case{"only split", line, {4, 0}, {4, 0}, {{0, 0}, {4, 0}}, {{4, 0}, {10, 0}}, 10},
             Case{"split at an end", line, {10, 0}, {10, 0}, {{0, 0}, {10, 0}}, {}, 10},
             Case{"from the start", line, {-1, 0}, {4, 0}, {{4, 0}, {10, 0}}, {}, 6},
             Case{"to the end", line, {4, 0}, {12, 0}, {{0, 0}, {4, 0}}, {}, 4},
             Case{"all", line, {-1, 0}, {12, 0}, {}, {}, 0},
             Case{"circle, counter-clockwise", circle, {1, 0}, {0, 1}, {{0, 1}, {1, 0}}, {}, 1.5 * pi},
             Case{"circle the other way", circle, {0, 1}, {1, 0}, {{1, 0}, {0, 1}}, {}, 0.5 * pi},
             Case{"circle, the same point but for rounding", circle, {1, 1e-12}, {1, 0}, {{1, 0}, {1, 0}}, {}, 2 * pi},
             Case{"arc", arch, {0, 1}, {0, 1}, {{1, 0}, {0, 1}}, {{0, 1}, {-1, 0}}, pi},
             Case{"bulge", bow, {0, -1}, {0, -1}, {{-1, 0}, {0, -1}}, {{0, -1}, {1, 0}}, pi},
             Case{"closed polyline", square, {1, 0}, {2, 1}, {{2, 1}, {1, 0}}, {}, 6},
             Case{"closed polyline over its start", square, {0, 1}, {1, 0}, {{1, 0}, {0, 1}}, {}, 6},
             Case{"closed polyline opened at a corner", square, {2, 2}, {2, 2}, {{2, 2}, {2, 2}}, {}, 8},
             Case{"rectangle", Rectangle{{0, 0}, 2, 2}, {1, 0}, {2, 1}, {{2, 1}, {1, 0}}, {}, 6},
         }) {
        SCOPED_TRACE(c.name);
        const auto broken = curves::breakAt(c.curve, c.first, c.second);
        EXPECT_TRUE(same(ends(broken.kept), c.kept, 1e-12));
        EXPECT_TRUE(same(ends(broken.rest), c.rest, 1e-12));
        // A missing part counts as 0, so breaking away everything gives a length of 0.
        EXPECT_NEAR((broken.kept ? curves::length(*broken.kept) : 0) + (broken.rest ? curves::length(*broken.rest) : 0),
                    c.length, 1e-9);
    }
}

TEST(Breaking, KeepsAnglesWidthsAndTheSmoothPath) {
    // The arc from 6 to 8 passes a full turn at about 6.28. The kept part must run from 6 to 7, as
    // an end brought back into the first turn would be about 0.72.
    const auto arc = std::get<Arc>(*curves::breakAt(Arc{{0, 0}, 1, 6, 8}, polar({}, 7, 1), polar({}, 7, 1)).kept);
    EXPECT_EQ(arc.start, 6);
    EXPECT_NEAR(arc.end, 7, 1e-12);
    Polyline wide = path({{0, 0}, {4, 0}});
    wide.vertices[0].endWidth = 2;
    // The width grows from 0 to 2 over a length of 4, so the rest, which begins at 3, starts with
    // 3/4 of 2 = 1.5.
    EXPECT_FLOAT_EQ(std::get<Polyline>(*curves::breakAt(wide, {1, 0}, {3, 0}).rest).vertices[0].startWidth, 1.5);
    // Open, the smooth path falls into two parts; closed, only one remains.
    for (const bool closed : {false, true}) {
        const Shape smooth = path({{0, 0}, {3, 0}, {4, 2}, {1, 5}, {-3, 2}}, closed, true);
        const auto parts = curves::breakAt(smooth, {4, 1}, {2, 4});
        EXPECT_EQ(parts.rest.has_value(), !closed);
        // A part must not be smoothed anew from the vertices it has left, since that would bend it
        // away from the old path. Therefore points all along it are measured, not just its ends.
        for (const auto &part : {parts.kept, parts.rest})
            for (const Point &p : part ? curves::sample(*part, 1e-3) : std::vector<Point>())
                EXPECT_LT(curves::nearest(smooth, p)->distance, 1e-3);
    }
}

TEST(Trimming, Cases) {
    // at3 crosses the line, at7 only begins on it, and atEnd meets it exactly where it stops.
    const Shape at3 = Line{{3, -1}, {3, 1}}, at7 = Line{{7, 0}, {7, 1}}, atEnd = Line{{10, -1}, {10, 1}};
    struct Case {
        const char *name;
        Shape curve;
        std::vector<Shape> edges;
        Point picked;
        std::vector<Point> kept, rest;
    };
    for (const Case &c : {
             // What goes is the piece around the picked point, up to the next crossing on either
             // side. The edges come in the order 7, 3, so the crossings have to be sorted: a pick
             // at 5 removes 3 to 7. A crossing at the end of the line cuts nothing off, and a
             // circle needs two crossings before a piece can be taken out. Empty lists in both
             // places mean that nothing was trimmed.
             Case{"start", line, {at7, at3}, {1, 0}, {{3, 0}, {10, 0}}, {}},
             Case{"middle", line, {at7, at3}, {5, 0.1}, {{0, 0}, {3, 0}}, {{7, 0}, {10, 0}}},
             Case{"end", line, {at7, at3}, {9, 0}, {{0, 0}, {7, 0}}, {}},
             Case{"only touched at its end", line, {atEnd}, {9, 0}, {}, {}},
             Case{"circle", circle, {Line{{0, -2}, {0, 2}}}, {1, 0}, {{0, 1}, {0, -1}}, {}},
             Case{"circle over its start",
                  circle,
                  {Line{{0.5, -2}, {0.5, 2}}},
                  {1, 0.1},
                  {{0.5, std::sqrt(0.75)}, {0.5, -std::sqrt(0.75)}},
                  {}},
             Case{"circle, one crossing", circle, {Line{{0, 0}, {0, 2}}}, {1, 0}, {}, {}},
             Case{"closed polyline", square, {Line{{1, -1}, {1, 3}}}, {2, 1}, {{1, 2}, {1, 0}}, {}},
             Case{"polyline that crosses itself",
                  path({{0, 0}, {4, 0}, {4, 2}, {2, 2}, {2, -2}}),
                  {Line{{2, -1}, {3, -1}}},
                  {2, -1.5},
                  {{0, 0}, {2, -1}},
                  {}},
         }) {
        SCOPED_TRACE(c.name);
        // A curve that cannot be trimmed gives no value; it is turned into two missing parts here
        // so that the table can describe it.
        const auto broken = curves::trim(c.curve, c.edges, c.picked).value_or(curves::Broken{});
        EXPECT_TRUE(same(ends(broken.kept), c.kept, 1e-12));
        EXPECT_TRUE(same(ends(broken.rest), c.rest, 1e-12));
    }
}

TEST(Extending, Cases) {
    const Shape wall = Line{{-5, -20}, {-5, 20}}, far = Line{{15, -1}, {15, 1}}, farther = Line{{20, -1}, {20, 1}};
    struct Case {
        const char *name;
        Shape curve;
        std::vector<Shape> edges;
        Point picked;
        std::vector<Point> ends;
    };
    for (const Case &c : {
             // The picked point chooses the end that moves, and the first edge met beyond that end
             // stops it: 15 and not 20, although the farther edge is listed first. An edge also
             // counts along its continuation: the one from (15, 5) to (15, 9) does not reach the
             // line, yet it ends it at 15. A parallel edge gives nothing, and neither does a
             // closed curve, which has no end to move.
             Case{"end, the nearest edge", line, {farther, far, wall}, {9, 0}, {{0, 0}, {15, 0}}},
             Case{"start", line, {farther, far, wall}, {1, 0}, {{-5, 0}, {10, 0}}},
             Case{"nothing there", line, {Line{{0, 1}, {5, 1}}}, {1, 0}, {}},
             Case{"to where the edge would go on", line, {Line{{15, 5}, {15, 9}}}, {9, 0}, {{0, 0}, {15, 0}}},
             Case{"arc end", arch, {Line{{0, 0}, {0, -3}}}, {-1, 0.1}, {{1, 0}, {0, -1}}},
             Case{"arc start", arch, {Line{{0, 0}, {0, -3}}}, {1, 0.1}, {{0, -1}, {-1, 0}}},
             Case{"polyline with a bulge", bow, {Line{{0, 0}, {0, 3}}}, {1, -0.1}, {{-1, 0}, {0, 1}}},
             Case{"start of a bulge", bow, {Line{{0, 0}, {0, 3}}}, {-1, -0.1}, {{0, 1}, {1, 0}}},
             Case{"polyline", path({{0, 0}, {1, 0}, {1, 1}}), {Line{{-5, 7}, {5, 7}}, wall}, {1, 1}, {{0, 0}, {1, 7}}},
             Case{"closed", square, {wall}, {0, 0}, {}},
         }) {
        SCOPED_TRACE(c.name);
        EXPECT_TRUE(same(ends(curves::extend(c.curve, c.edges, c.picked)), c.ends, 1e-12));
    }
    // The ends do not show which way an arc has grown. Half a circle plus the quarter to the edge
    // makes 1.5 pi, both for the end of an arc and for the start of a bulge.
    EXPECT_NEAR(curves::length(*curves::extend(arch, std::vector<Shape>{Line{{0, 0}, {0, -3}}}, {-1, 0})), 1.5 * pi,
                1e-12);
    EXPECT_NEAR(curves::length(*curves::extend(bow, std::vector<Shape>{Line{{0, 0}, {0, 3}}}, {-1, 0})), 1.5 * pi,
                1e-12);
}

TEST(Joining, AnyOrderAndDirection) {
    // A slot out of two lines and two half circles, and one edge of it missing.
    const std::vector<Shape> slot = {Line{{0, 0}, {4, 0}}, Line{{0, 2}, {4, 2}}, Arc{{4, 1}, 1, -pi / 2, pi / 2},
                                     Arc{{0, 1}, 1, pi / 2, 1.5 * pi}};
    // Both lines run from left to right, so one of them has to be turned round to make a ring.
    // Each piece gives one vertex, the arcs as bulges. The area is 4 by 2 plus two half circles of
    // radius 1, so 8 + pi.
    const auto ring = curves::join(slot);
    ASSERT_TRUE(ring);
    EXPECT_TRUE(ring->closed);
    EXPECT_EQ(ring->vertices.size(), 4u);
    EXPECT_NEAR(curves::area(*ring), 8 + pi, 1e-9);
    // Without the left arc the chain stays open between (0, 0) and (0, 2).
    const auto open = curves::join(std::span(slot).subspan(0, 3));
    ASSERT_TRUE(open);
    EXPECT_FALSE(open->closed);
    EXPECT_TRUE(same({open->vertices.front().at, open->vertices.back().at}, {{0, 0}, {0, 2}}, 1e-12));
    // The two lines touch nowhere, so there is no single curve to return.
    EXPECT_FALSE(curves::join(std::vector<Shape>{slot[0], slot[1]}));
    // A gap of 0.0009 is closed and one of 0.0011 is not: this pins the tolerance to about a
    // thousandth.
    EXPECT_TRUE(curves::join(std::vector<Shape>{Line{{0, 0}, {1, 0}}, Line{{1.0009, 0}, {2, 0}}}));
    EXPECT_FALSE(curves::join(std::vector<Shape>{Line{{0, 0}, {1, 0}}, Line{{1.0011, 0}, {2, 0}}}));
    // A single closed curve may be joined too and becomes a closed polyline, while an empty list
    // gives nothing.
    EXPECT_NEAR(curves::area(*curves::join(std::vector{circle})), pi, 1e-9);
    EXPECT_FALSE(curves::join({}));
}

TEST(Offset, Cases) {
    // The arms of this shape are 1 wide, so there is room inwards for less than 0.5. Its perimeter
    // is 16.
    const Shape ell = path({{0, 0}, {4, 0}, {4, 1}, {1, 1}, {1, 4}, {0, 4}}, true);
    const Shape slot = path({{0, 0}, {4, 0, 1}, {4, 2}, {0, 2, 1}}, true);
    struct Case {
        const char *name;
        Shape curve;
        double by;
        Point towards;
        std::vector<Point> vertices; // ends for what has none
        double length;
    };
    for (const Case &c : {
             // The side comes from the point, not from the sign of the distance, and the point may
             // lie beyond the ends, as (-5, -1) does. Corners stay sharp, so the perimeter of the
             // angular shape changes by 8 times the distance: 16 - 2 = 14 inwards by 0.25, and 16
             // + 8 = 24 outwards by 1. The rectangle with a width of -2 grows to 4 by 4 and keeps
             // its direction, so its start moves to (1, -1). If a side would shrink to 0 or less
             // there is no result.
             Case{"line, left", line, 2, {5, 1}, {{0, 2}, {10, 2}}, 10},
             Case{"line, right", line, 2, {-5, -1}, {{0, -2}, {10, -2}}, 10},
             Case{"arc outwards", arch, 1, {0, 5}, {{2, 0}, {-2, 0}}, 2 * pi},
             Case{"circle inwards", circle, 0.25, {0, 0}, {{0.75, 0}, {0.75, 0}}, 1.5 * pi},
             Case{"circle, no room", circle, 1, {0, 0}, {}, 0},
             Case{"rectangle outwards", Rectangle{{0, 0}, -2, 2}, 1, {3, 3}, {{1, -1}, {1, -1}}, 16},
             Case{"rectangle, no room", Rectangle{{0, 0}, 4, 2}, 1, {1, 1}, {}, 0},
             Case{"corner inwards", path({{0, 0}, {4, 0}, {4, 4}}), 1, {3, 1}, {{0, 1}, {3, 1}, {3, 4}}, 6},
             Case{"corner outwards, seen from the corner",
                  path({{0, 0}, {4, 0}, {4, 4}}),
                  1,
                  {5, -0.1},
                  {{0, -1}, {5, -1}, {5, 4}},
                  10},
             Case{"vertex in line", path({{0, 0}, {2, 0}, {4, 0}}), 1, {3, 1}, {{0, 1}, {2, 1}, {4, 1}}, 4},
             Case{"closed, inwards",
                  ell,
                  0.25,
                  {0.5, 0.5},
                  {{0.25, 0.25}, {3.75, 0.25}, {3.75, 0.75}, {0.75, 0.75}, {0.75, 3.75}, {0.25, 3.75}},
                  14},
             Case{"closed, outwards", ell, 1, {2, 2}, {{-1, -1}, {5, -1}, {5, 2}, {2, 2}, {2, 5}, {-1, 5}}, 24},
             Case{"closed, no room", ell, 0.6, {0.5, 0.5}, {}, 0},
             Case{"slot inwards", slot, 0.5, {1, 1}, {{0, 0.5}, {4, 0.5}, {4, 1.5}, {0, 1.5}}, 8 + pi},
         }) {
        SCOPED_TRACE(c.name);
        const auto parallel = curves::offset(c.curve, c.by, c.towards);
        ASSERT_EQ(parallel.has_value(), !c.vertices.empty());
        if (!parallel) continue;
        // The kind of shape stays: a rectangle gives a rectangle and an arc gives an arc, not a
        // polyline of the same form.
        EXPECT_EQ(parallel->index(), c.curve.index());
        EXPECT_EQ(curves::isClosed(*parallel), curves::isClosed(c.curve));
        // Polylines are compared vertex by vertex, which also shows that no extra ones were put
        // in. For the other kinds the two ends have to do.
        std::vector<Point> vertices = ends(parallel);
        if (const auto *polyline = std::get_if<Polyline>(&*parallel)) {
            vertices.clear();
            for (const Vertex &v : polyline->vertices)
                vertices.push_back(v.at);
        }
        EXPECT_TRUE(same(vertices, c.vertices, 1e-9));
        EXPECT_NEAR(curves::length(*parallel), c.length, 1e-9);
    }
    // A distance of 0 gives the curve itself, whereas negative and NaN distances are refused.
    EXPECT_EQ(curves::offset(ell, 0, {5, 5}), ell);
    EXPECT_FALSE(curves::offset(ell, -1, {5, 5}));
    EXPECT_FALSE(curves::offset(ell, std::nan(""), {5, 5}));
}

TEST(Offset, LeftoversGo) {
    // Two rooms joined by a narrow passage: inwards the wider one remains, without the passage.
    const Shape rooms = path(
        {{0, 0}, {4, 0}, {4, 1.8}, {6, 1.8}, {6, 0}, {9, 0}, {9, 4}, {6, 4}, {6, 2.2}, {4, 2.2}, {4, 4}, {0, 4}}, true);
    // The left room of 4 by 4 shrinks to 3 by 3 = 9, the right one of 3 by 4 to 2 by 3 = 6. The
    // passage is 0.4 high, less than twice the distance, so the two come apart and only one can be
    // returned.
    const auto room = curves::offset(rooms, 0.5, {1, 1});
    ASSERT_TRUE(room);
    EXPECT_TRUE(curves::isClosed(*room));
    EXPECT_NEAR(curves::area(*room), 9, 0.1); // a little more reaches into the passage
    EXPECT_TRUE(curves::inside(*room, {2, 2}));
    EXPECT_FALSE(curves::inside(*room, {7, 2}));
    // A notch narrower than the distance closes.
    const Shape notched = path({{0, 0}, {4, 0}, {4, 3}, {2.2, 3}, {2.2, 2}, {1.8, 2}, {1.8, 3}, {0, 3}}, true);
    // The notch is 0.4 wide and vanishes, so what is left is the block of 4 by 3 grown by 1 on
    // each side: 6 by 5 = 30.
    const auto closed = curves::offset(notched, 1, {5, 5});
    ASSERT_TRUE(closed);
    EXPECT_NEAR(curves::area(*closed), 30, 1e-9);
    // A fillet smaller than the distance becomes a corner.
    const Shape rounded = path({{0, 0}, {3.5, 0, std::tan(pi / 8)}, {4, 0.5}, {4, 4}});
    // The bulge tan(pi / 8) is a quarter turn, here of radius 0.5. Inwards by 1 its radius would
    // be negative, so the neighbours are brought to their crossing at (3, 1), which leaves 3 + 3 =
    // 6.
    const auto corner = curves::offset(rounded, 1, {1, 1});
    ASSERT_TRUE(corner);
    EXPECT_TRUE(same(ends(corner), {{0, 1}, {3, 4}}, 1e-9));
    EXPECT_NEAR(curves::length(*corner), 6, 1e-9);
    // Steps lower than the distance: nothing comes nearer to the ends of the stair.
    const Shape stair = path({{0, 0}, {0, 1}, {2, 1}, {2, 2}, {4, 2}, {4, 3}});
    // The steps are 1 high and the distance is 1.5, so parts of single parallels drop out on both
    // sides of the stair.
    for (const Point &side : {Point{9, 0}, Point{0, 9}}) {
        const auto below = curves::offset(stair, 1.5, side);
        ASSERT_TRUE(below);
        for (const Point &end : {curves::start(*below), curves::end(*below)})
            EXPECT_NEAR(curves::nearest(stair, end)->distance, 1.5, 1e-9);
    }
}

TEST(Offset, SmoothCurvesStaySmoothWhereTheyBendGently) {
    const Shape wave = path({{0, 0}, {3, 1}, {6, 0}, {9, 1}, {12, 0}}, false, true);
    // By 0.2 the wave still has room to bend and the result is smooth. By 4 it does not, and the
    // result is a plain polyline. The margin grows with the distance: 0.004 and 0.08.
    for (const double by : {0.2, 4.0}) {
        const auto parallel = curves::offset(wave, by, {6, 50});
        ASSERT_TRUE(parallel);
        EXPECT_EQ(std::get<Polyline>(*parallel).smooth, by < 1);
        EXPECT_GT(curves::length(*parallel), 10);
        for (const Point &p : curves::sample(*parallel, 0.01))
            EXPECT_NEAR(curves::nearest(wave, p)->distance, by, by / 50);
    }
}

// Whatever a polyline looks like, its parallel keeps the distance and is one sound curve.
TEST(Offset, RandomPolylinesKeepTheDistance) {
    std::mt19937 random(3);
    const auto number = [&](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    int made = 0;
    for (int round = 0; round < 2000; ++round) {
        Polyline star; // round a centre, so that it does not cross itself
        star.closed = true;
        // From 3 to 10 corners.
        const int corners = 3 + int(random() % 8);
        // Every second star lies a million units away, where rounding is much coarser.
        const Point centre{round % 2 ? 1e6 : 0, 0};
        // The angles only grow and the radius stays between 3 and 10. About one side in three is
        // bent a little, either way.
        for (int i = 0; i < corners; ++i)
            star.vertices.push_back(
                {polar(centre, 2 * pi * i / corners, number(3, 10)), random() % 3 ? 0 : number(-0.2, 0.2)});
        const bool outwards = random() % 2;
        const double by = number(0.05, 2);
        // The stars reach about 10 from their centre, so a point 50 away is surely outside.
        const auto parallel = curves::offset(star, by, outwards ? Point{centre.x + 50, 1} : centre);
        // There may be no room inwards, which is a valid answer. The count at the end makes sure
        // that this does not become the usual one.
        if (!parallel) continue;
        ++made;
        SCOPED_TRACE(::testing::Message() << "round " << round << " by " << by << (outwards ? " out" : " in"));
        EXPECT_TRUE(curves::isClosed(*parallel));
        // Looks only for points that come too near. Farther ones are in order, as a sharp corner
        // outwards lies beyond the distance: by times the root of 2 at a right angle.
        double least = by;
        for (const Point &p : curves::sample(*parallel, 0.01))
            least = std::min(least, curves::nearest(star, p)->distance);
        EXPECT_NEAR(least, by, 1e-6);
        // The area tells whether the parallel lies on the side that was asked for.
        EXPECT_EQ(curves::area(*parallel) > curves::area(star), outwards);
    }
    EXPECT_GT(made, 1500);
}

TEST(Fillet, Cases) {
    const Shape across = Line{{0, 0}, {6, 0}}, up = Line{{0, 0}, {0, 6}};
    // The corner is at (0, 0) and the arc has its centre at (1, 1), so it touches the lines at (1,
    // 0) and (0, 1). Both lines are cut back to there, and the arc runs counter-clockwise from the
    // second to the first.
    const auto round = curves::fillet(across, {3, 0}, up, {0, 3}, 1);
    ASSERT_TRUE(round && round->arc);
    EXPECT_TRUE(same(ends(round->first), {{1, 0}, {6, 0}}, 1e-12));
    EXPECT_TRUE(same(ends(round->second), {{0, 1}, {0, 6}}, 1e-12));
    EXPECT_TRUE(same(ends(*round->arc), {{0, 1}, {1, 0}}, 1e-12));
    // Lines that cross: what was picked stays. Lines that don't meet go on to their corner.
    const auto corner = curves::fillet(Line{{-2, 1}, {8, 1}}, {-1, 1}, Line{{3, 2}, {3, 9}}, {3, 3}, 0);
    ASSERT_TRUE(corner);
    EXPECT_FALSE(corner->arc);
    EXPECT_TRUE(same(ends(corner->first), {{-2, 1}, {3, 1}}, 1e-12));
    EXPECT_TRUE(same(ends(corner->second), {{3, 1}, {3, 9}}, 1e-12));
    // A line into an arc.
    const auto bent = curves::fillet(Line{{-9, 0}, {0, 0}}, {-5, 0}, Arc{{0, 0}, 3, 0, pi}, {0, 3}, 0.5);
    ASSERT_TRUE(bent && bent->arc);
    // Which end of each piece was moved does not matter here: one of them has to lie on the new
    // arc.
    for (const Shape &s : {bent->first, bent->second})
        EXPECT_NEAR(std::min(curves::nearest(*bent->arc, curves::start(s))->distance,
                             curves::nearest(*bent->arc, curves::end(s))->distance),
                    0, 1e-9);
    // Clicked next to the corner, or a little beyond it.
    for (const Point beside : {Point{0.5, 0}, {0, 0}, {-0.01, 0}})
        for (const double radius : {0.0, 1.0}) {
            // With a radius of 1 the picks lie on the piece that gets cut away or even beyond the
            // line. The part up to (6, 0) must remain all the same.
            const auto near = curves::fillet(across, beside, up, {0, 0.2}, radius);
            ASSERT_TRUE(near) << beside.x;
            EXPECT_TRUE(same(ends(near->first), {{radius, 0}, {6, 0}}, 1e-12)) << beside.x;
        }
    const Shape upright = Line{{3, 0}, {3, 6}};
    // Line and arc cross at (3, 4). The new arc lies to the left of the line and within the larger
    // one, so its centre has x = 3 - 1 = 2 and is 5 - 1 = 4 from the origin, which gives y as the
    // root of 16 - 4 = 12.
    const auto tip = curves::fillet(upright, {3, 3.8}, Arc{{0, 0}, 5, 0, pi / 2}, {2.84, 4.115}, 1);
    ASSERT_TRUE(tip && tip->arc);
    EXPECT_TRUE(same({tip->arc->centre}, {{2, std::sqrt(12)}}, 1e-9));
    // Too far apart to be joined without a great turn of the arc.
    EXPECT_FALSE(curves::fillet(Line{{-3, -1.2}, {0, -1.2}}, {-2, -1.2}, Arc{{0, 0}, 1, -pi / 2, 0}, {0.7, -0.7}, 2));
    // Parallel lines have no corner even for a radius of 0, and a full circle is not taken as a
    // side.
    EXPECT_FALSE(curves::fillet(across, {3, 0}, Line{{0, 2}, {6, 2}}, {3, 2}, 0));
    EXPECT_FALSE(curves::fillet(across, {3, 0}, circle, {1, 0}, 1));
}

TEST(Fillet, RoundsACornerOfAPolyline) {
    // The corner between the left and the lower side is (0, 0), where the rectangle begins and
    // ends.
    const Shape field = Rectangle{{0, 0}, 4, 4};
    for (const bool other : {false, true}) { // in either order, also where it closes
        const Point left{0, 2}, below{2, 0};
        const auto round = curves::rounded(field, other ? below : left, other ? left : below, 1);
        ASSERT_TRUE(round);
        // A radius of 1 takes away a square of 1 and gives back a quarter disc, pi / 4. The arc
        // then passes the old corner at a distance of the root of 2 minus 1.
        EXPECT_NEAR(curves::area(*round), 16 - 1 + pi / 4, 1e-9);
        EXPECT_NEAR(curves::nearest(*round, {0, 0})->distance, std::sqrt(2) - 1, 1e-9);
    }
    const Shape bend = path({{0, 0}, {4, 0}, {4, 4}, {9, 4}});
    const auto wide = curves::rounded(bend, {1, 0}, {4, 1}, 2);
    ASSERT_TRUE(wide);
    // The three sides measure 4 + 4 + 5 = 13. The radius of 2 takes 2 from each side of the corner
    // and adds a quarter circle of length pi.
    EXPECT_NEAR(curves::length(*wide), 13 - 4 + pi, 1e-9);
    // The sides next to the corner are only 4 long, too short for a radius of 5. The next pair of
    // points lies on the first and the last side, which do not meet.
    EXPECT_FALSE(curves::rounded(bend, {1, 0}, {4, 1}, 5)); // no room
    EXPECT_FALSE(curves::rounded(bend, {1, 0}, {8, 4}, 1)); // no corner between them
}

TEST(Stretching, Cases) {
    // Points from x = 3 to 7 and y = -1 to 3 move, the others stay. That is why a line with one
    // end inside grows from 4 to 5, while one that ends at 2 is left alone.
    const Box window({3, -1}, {7, 3});
    const Point by{1, 0};
    const auto moved = [&](const Shape &s) { return curves::stretched(s, window, by); };
    EXPECT_EQ(moved(Line{{0, 0}, {4, 0}}), Shape(Line{{0, 0}, {5, 0}}));
    EXPECT_EQ(moved(Line{{0, 0}, {2, 0}}), Shape(Line{{0, 0}, {2, 0}}));
    EXPECT_EQ(moved(Rectangle{{0, 0}, 4, 2}), Shape(Rectangle{{0, 0}, 5, 2}));
    // Only the right side moves up, so the figure has slanting sides and can no longer be a
    // rectangle.
    EXPECT_TRUE(std::holds_alternative<Polyline>(curves::stretched(Rectangle{{0, 0}, 4, 2}, window, {0, 1})));
    EXPECT_EQ(moved(Circle{{5, 1}, 1}), Shape(Circle{{6, 1}, 1}));
    EXPECT_EQ(moved(PointMark{{4, 0}}), Shape(PointMark{{5, 0}}));
    EXPECT_EQ(moved(PointMark{{0, 0}}), Shape(PointMark{{0, 0}}));
    // The line of a chain is given by a point of its first dimension.
    const Dimension chained{.kind = Dimension::Linear, .first = {4, 0}, .second = {6, 0}, .line = {0, 2}};
    // The point (0, 2) lies outside the window, yet it moves along to (0, 1), because both
    // measured points are inside.
    EXPECT_EQ(std::get<Dimension>(curves::stretched(chained, window, {0, -1})).line, (Point{0, 1}));
    // The arc starts at (4, 0), inside the window, and ends at (0, 0), outside. Only its start
    // moves, which needs a new centre and radius.
    const Shape arc = moved(Arc{{2, 0}, 2, 0, pi});
    EXPECT_TRUE(same({curves::start(arc), curves::end(arc)}, {{5, 0}, {0, 0}}, 1e-12));
}

// Nothing is compared: the results are dropped, and the test passes if every call returns, without
// a crash or an endless loop. 1e300 is among the values because it is finite itself but overflows
// as soon as it is squared.
TEST(Editing, WhatIsNotFiniteChangesNothing) {
    const double infinite = std::numeric_limits<double>::infinity();
    for (const double bad : {std::nan(""), infinite, 1e300})
        for (const Shape &curve : std::vector<Shape>{
                 Line{{0, 0}, {bad, 1}}, Arc{{0, 0}, bad, 0, 1}, Ellipse{{0, 0}, 1, bad},
                 path({{0, 0}, {bad, 1}, {2, 2}, {3, 0}}, true), path({{0, 0}, {bad, 1}}, true, true), PointMark{}}) {
            // The bad number comes in by every way: within the curve, within an edge, and as the
            // picked point, the distance, the radius or the shift for a sound curve.
            curves::breakAt(curve, {0, 0}, {1, 1});
            curves::trim(curve, std::vector{circle, curve}, {0, 0});
            curves::trim(square, std::vector{curve}, {bad, 0});
            curves::extend(curve, std::vector{circle}, {0, 0});
            curves::extend(line, std::vector{curve}, {bad, 0});
            curves::offset(curve, 1, {0, 0});
            curves::offset(square, bad, {0, 0});
            curves::join(std::vector{curve, line});
            curves::fillet(curve, {0, 0}, line, {0, 0}, 1);
            curves::fillet(arch, {0, 0}, line, {0, 0}, bad);
            curves::stretched(curve, Box({0, 0}, {1, 1}), {bad, 0});
        }
}

} // namespace
