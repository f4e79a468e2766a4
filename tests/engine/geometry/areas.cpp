// Hatch loops: own areas joined, cut-outs taken away.
#include "shapes.h"

#include <random>

using namespace engine;

namespace {

// Whether the outline is closed is not passed on: a loop always counts as closed.
Loop loop(const Polyline &outline, bool cutOut = false) {
    return {outline.vertices, cutOut, outline.smooth};
}
Loop block(double x, double y, double width, double height, bool cutOut = false) {
    return loop(path({{x, y}, {x + width, y}, {x + width, y + height}, {x, y + height}}), cutOut);
}

TEST(Areas, Cases) {
    // The area is what remains after the cut-outs. The rings count outlines and holes alike, so a
    // block with a hole in it has two.
    struct Case {
        const char *name;
        std::vector<Loop> loops;
        double area;
        std::size_t rings;
    };
    for (const Case &c : {
             // Shared area counts once: two blocks of 16 that overlap by 4 give 28. The
             // overlapping holes cover 2 + 2 - 1 = 3 and leave 13. The hole that splits takes a
             // strip 1 wide and 4 high, leaving 12 in two rings. The outline that crosses itself
             // consists of two triangles of 4 that run in opposite directions, and both must
             // count.
             Case{"one", {block(0, 0, 4, 4)}, 16, 1},
             Case{"two that overlap", {block(0, 0, 4, 4), block(2, 2, 4, 4)}, 28, 1},
             Case{"side by side", {block(0, 0, 4, 4), block(4, 0, 4, 4)}, 32, 1},
             Case{"apart", {block(0, 0, 4, 4), block(5, 0, 4, 4)}, 32, 2},
             Case{"one in the other", {block(0, 0, 4, 4), block(1, 1, 1, 1)}, 16, 1},
             Case{"hole", {block(0, 0, 4, 4), block(1, 1, 1, 1, true)}, 15, 2},
             Case{"holes that overlap", {block(0, 0, 4, 4), block(1, 1, 2, 1, true), block(2, 1, 1, 2, true)}, 13, 2},
             Case{"hole that sticks out", {block(0, 0, 4, 4), block(3, 3, 900, 900, true)}, 15, 1},
             Case{"hole outside", {block(0, 0, 4, 4), block(6, 0, 1, 1, true)}, 16, 1},
             Case{"hole larger than all", {block(0, 0, 4, 4), block(-1, -1, 1e7, 1e7, true)}, 0, 0},
             Case{"hole that splits", {block(0, 0, 4, 4), block(1, -1, 1, 9, true)}, 12, 2},
             Case{"hole alone", {block(0, 0, 4, 4, true)}, 0, 0},
             Case{"crossing itself", {loop(path({{0, 0}, {4, 4}, {4, 0}, {0, 4}}))}, 8, 2},
             Case{"walls that lean across each other",
                  {loop(path({{9.5, 4.74}, {14.05, 9.88}, {14.05, 9.78}, {9.5, 4.64}})),
                   loop(path({{14.05, 10.35}, {14.05, 12.49}, {14.15, 7.35}, {14.15, 10.45}})),
                   loop(path({{14.05, 5.39}, {14.15, 5.39}, {14.05, 0}})),
                   loop(path({{14.05, 10.35}, {14.15, 10.35}, {14.15, 10.45}})),
                   loop(path({{18.5, 5.21}, {18.75, 5.21}, {18.5, 5.31}}))},
                  0.8732471,
                  4},
             Case{"no area", {loop(path({{0, 0}, {4, 4}, {0, 0}})), loop(path({{1, 1}})), Loop{}}, 0, 0},
         })
        for (const Point &far : {Point{0, 0}, Point{1e6, -1e6}}) {
            // Each case runs a second time a million units away, where neighbouring doubles lie
            // about 1e-10 apart. Area and rings must stay the same there.
            SCOPED_TRACE(::testing::Message() << c.name << " at " << far.x);
            std::vector<Loop> loops = c.loops;
            for (Loop &l : loops)
                for (Vertex &v : l.vertices)
                    v.at = v.at + far;
            const auto rings = curves::visible(loops, 1e-3);
            EXPECT_NEAR(curves::area(rings), c.area, 1e-6);
            EXPECT_EQ(rings.size(), c.rings);
        }
}

TEST(Areas, CornersComeBackExactlyAndRoundOnesAreRound) {
    const auto rings = curves::visible(
        std::vector{loop(path({{0.1, 0.2}, {1.0 / 3, 0.2}, {0.7, 0.9}})), block(0.5, 0.5, 9, 9, true)}, 1e-3);
    ASSERT_EQ(rings.size(), 1u);
    // A third has no exact double, so comparing for equality shows that corners are handed back
    // untouched and not rounded to a grid. A count of 1 also rules out a corner repeated where the
    // ring closes.
    EXPECT_EQ(std::count(rings[0].begin(), rings[0].end(), Point(1.0 / 3, 0.2)), 1);
    // Two vertices with a bulge of 1 are two half circles, together a disc of radius 1 and area
    // pi.
    const auto disc = curves::visible(std::vector{loop(path({{-1, 0, 1}, {1, 0, 1}}))}, 1e-5);
    EXPECT_NEAR(curves::area(disc), pi, 1e-4);
}

// Random triangles, joined and cut: the area must be what counting points gives.
TEST(Areas, RandomLoopsAgreeWithCountedPoints) {
    // The fixed seed makes a failing round come back on the next run.
    std::mt19937 random(5);
    std::uniform_real_distribution<double> number(0, 10);
    for (int round = 0; round < 200; ++round) {
        std::vector<Loop> loops;
        // Of the eight triangles, those with i = 2 and i = 5 are cut out.
        for (int i = 0; i < 8; ++i)
            loops.push_back(loop(path({{number(random), number(random)},
                                       {number(random), number(random)},
                                       {number(random), number(random)}}),
                                 i % 3 == 2));
        int hits = 0;
        for (int x = 0; x < 60; ++x)
            for (int y = 0; y < 60; ++y) {
                // The points are the centres of 60 by 60 cells over the square from 0 to 10. A
                // cell is 1/6 wide, so each hit stands for an area of 1/36.
                const Point p{(x + 0.5) / 6, (y + 0.5) / 6};
                // Tells whether p lies in at least one loop of the given kind. A point counts if
                // it is in an own area and in no cut-out, whatever the order of the loops.
                const auto in = [&](bool cutOut) {
                    return std::any_of(loops.begin(), loops.end(), [&](const Loop &l) {
                        Polyline ring;
                        ring.vertices = l.vertices;
                        ring.closed = true;
                        return l.cutOut == cutOut && curves::inside(ring, p);
                    });
                };
                hits += in(false) && !in(true);
            }
        // Cells on the edges are counted whole or not at all, hence the wide margin of 1.5.
        EXPECT_NEAR(curves::area(curves::visible(loops, 1e-3)), hits / 36.0, 1.5) << "round " << round;
    }
}

TEST(Areas, WhatIsNotFiniteIsLeftOut) {
    // 1e300 is finite, but its square is not. The margin of 16 accepts areas from 0 to 32, so how
    // the huge loops count is left open, while a result that is NaN or infinite fails.
    for (const double bad : {std::nan(""), std::numeric_limits<double>::infinity(), 1e300})
        EXPECT_NEAR(curves::area(curves::visible(
                        std::vector{block(0, 0, 4, 4), block(bad, 0, 1, 1), block(0, 0, bad, 1, true)}, 1e-3)),
                    16, 16);
}

} // namespace
