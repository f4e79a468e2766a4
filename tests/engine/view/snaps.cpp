/*
 * Checks where a point lands when someone points at a drawing: on a feature of a shape, on the
 * grid, or on an axis through the base point. Shapes and settings are put in place first, then the
 * view is asked, either directly through snap with a pointer in drawing units or through askPoint
 * while simulated clicks answer it. One unit is 100 pixels, so a pointer that is 0.05 off is 5
 * pixels away and within reach of a snap, while 0.2 is too far.
 */
#include "user.h"
#include "view/tools.h"

namespace engine {
namespace {

using Snaps = WithView;

TEST_F(Snaps, EachKindFindsItsPoint) {
    document.add(Line{{0, 0}, {2, 0}});
    document.add(Line{{1.5, -1}, {1.5, 1}});
    document.add(Circle{{-2, 0}, 1});
    document.add(Arc{{0, 2}, 0.5, 0, pi});
    document.add(Polyline{{{{2, 2}, 0}, {{3, 2}, 1}, {{3, 1}, 0}}});
    document.add(PointMark{{-3.5, 2}});
    // The block's line ends at (1, 0); the quarter turn takes that to (0, 1) and the insert at (0,
    // -2) brings it to (0, -1), where SnapEnd has to find it.
    const BlockId block = document.defineBlock("B", {0, 0}, {Entity{.shape = Line{{0, 0}, {1, 0}}}});
    document.add(Insert{.block = block, .position = {0, -2}, .rotation = pi / 2});

    // Perpendicular and tangent points depend on where the new line comes from; the other kinds
    // are handed the same point and must give the same answer regardless.
    const Point from{1, 2};
    struct Case {
        Snap kind;
        Point pointer, expected;
    };
    for (const auto &[kind, pointer, expected] : {
             // Centres and the perpendicular foot are found from a pointer on the curve, however
             // far off they lie: the foot of (1, 2) is (1, 0), 60 pixels from the pointer. The
             // other pointers are less than 6 pixels from their target.
             Case{SnapEnd, {1.95, 0.03}, {2, 0}},
             {SnapEnd, {0.48, 2.04}, {0.5, 2}},
             {SnapEnd, {3.05, 1.98}, {3, 2}},
             {SnapEnd, {0.04, -0.97}, {0, -1}}, // in the block
             {SnapMiddle, {1.04, 0.02}, {1, 0}},
             {SnapMiddle, {0.05, 2.48}, {0, 2.5}},
             {SnapCentre, {-1, 0.03}, {-2, 0}}, // pointed at on the outline
             {SnapCentre, {-0.5, 2.02}, {0, 2}},
             {SnapQuadrant, {-1.97, 1.02}, {-2, 1}},
             {SnapIntersection, {1.46, 0.04}, {1.5, 0}},
             {SnapInsertion, {0.03, -1.97}, {0, -2}},
             {SnapPoint, {-3.48, 2.03}, {-3.5, 2}},
             {SnapPerpendicular, {1.6, 0.02}, {1, 0}},
             {SnapNearest, {0.7, 0.05}, {0.7, 0}},
         }) {
        const auto found = view->snap(pointer, kind, from);
        ASSERT_TRUE(found) << kind;
        EXPECT_TRUE(near(found->point, expected)) << kind;
        EXPECT_EQ(found->kind, kind);
    }
    // Checked by what makes it a tangent: it lies on the circle, and the radius there is square to
    // the line from the base.
    const auto tangent = view->snap({-1.9, 1}, SnapTangent, from);
    ASSERT_TRUE(tangent);
    EXPECT_NEAR(distance(tangent->point, {-2, 0}), 1, 1e-9);
    EXPECT_NEAR(dot(tangent->point - from, tangent->point - Point{-2, 0}), 0, 1e-9);

    // The end at (2, 0) is 20 pixels away.
    EXPECT_FALSE(view->snap({1.8, 0}, SnapEnd));
    for (const double x : {-3, -1}) // a circle has neither ends nor a middle
        EXPECT_FALSE(view->snap({x, 0.02}, SnapEnd | SnapMiddle)) << x;
    // With several modes the point that is meant beats any place on the line.
    EXPECT_EQ(view->snap({1.95, 0.01}, SnapEnd | SnapMiddle | SnapNearest | SnapIntersection)->kind, SnapEnd);
    // Both the end and the middle are 50 pixels away here, so the place on the line is all that is
    // left.
    EXPECT_EQ(view->snap({0.5, 0.01}, SnapEnd | SnapMiddle | SnapNearest | SnapIntersection)->kind, SnapNearest);
}

TEST_F(Snaps, AnInputTakesSnapThenGridThenOrtho) {
    document.add(Line{{0, 0}, {2, 1}});
    const auto set = [&](std::uint32_t snaps, bool grid, bool ortho, double angle) {
        document.changeSettings([&](Settings &s) {
            s.snaps = snaps;
            s.gridSnap = grid;
            s.gridX = s.gridY = 0.5;
            s.ortho = ortho;
            s.orthoAngle = angle;
        });
    };
    const auto click = [&](Point at, std::optional<Point> from = {}) {
        return during({clicking(at)}, [&] { return view->askPoint({.from = from}); });
    };
    set(SnapEnd, true, false, 0);
    EXPECT_TRUE(near(click({1.97, 1.04}), {2, 1}));
    // No end is near, so both coordinates are rounded to multiples of 0.5.
    EXPECT_TRUE(near(click({-1.2, 0.6}), {-1, 0.5}));
    set(SnapEnd, false, true, 0);
    // The click snaps to (2, 1) before it is brought level with the base, hence x is exactly 2 and
    // not 1.97.
    EXPECT_TRUE(near(click({1.97, 1.04}, Point{-1, 0}), {2, 0})); // level with the end
    during({clicking({1.97, 1.04})}, [&] {
        tools::move(*view, {document.add(Circle{{-1, 0}, 0.1})}, {-1, 0}, QString());
    });
    EXPECT_TRUE(near(document.settings().lastPoint, {2, 1})); // what is carried goes to the end itself
    set(SnapNone, false, true, pi / 4);
    // The click is equally far from both turned axes; the one at pi / 4 is expected, and the foot
    // on it is (1, 1).
    EXPECT_TRUE(near(click({2, 0}, Point{0, 0}), {1, 1}));
    EXPECT_TRUE(near(click({2, 0}), {2, 0})); // a first point is free
    // The point also passes through project, which here replaces its y.
    view->project = [](Point p) { return Point{p.x, 7}; };
    EXPECT_TRUE(near(click({2, 0}), {2, 7}));
}

TEST_F(Snaps, ATypedLengthGoesWhereThePointerIs) {
    document.add(Line{{0, 0}, {2, 0}});
    document.add(Line{{1.05, -1}, {3, -1}});
    const auto typed = [&](bool ortho, Point pointer) {
        document.changeSettings([&](Settings &s) {
            s.snaps = SnapEnd | SnapNearest;
            s.ortho = ortho;
        });
        // The pointer has to move first, since the number carries no direction of its own.
        return during({moving(pointer), giving(1)}, [&] { return view->askPoint({.from = Point{0, 0}}); });
    };
    // Snapped to the base, the pointer would have no direction from it, so the length follows the
    // unsnapped pointer straight up.
    for (const bool ortho : {true, false}) // beside the base, to which it snaps
        EXPECT_TRUE(near(typed(ortho, {0, 0.1}), {0, 1})) << ortho;
    // The pointer itself is more down than across, 1 against 0.97; from the snapped end at 1.05 it
    // would be the other way round.
    EXPECT_TRUE(near(typed(true, {0.97, -1}), {0, -1})) << "not where the snapped end would turn it";
    EXPECT_TRUE(near(typed(false, {1.96, 0.04}), {1, 0})) << "farther away towards the snapped end";
}

// A sheet has little of its own to hold on to: what its windows show can be pointed at too.
TEST_F(Snaps, ASheetTakesThePointsThatItsViewportsShow) {
    document.add(Line{{100, 0}, {108, 0}});
    const LayerId hidden = document.add(Layer{.name = "OTRA"});
    document.add(Entity{.layer = hidden, .shape = Line{{100, 0}, {100, 5}}});
    document.activate(document.add(Layout{.name = "Hoja"}));
    // A model point is taken from the view centre and halved: (100, 0) shows at ((100 - 104) / 2,
    // (0 - 2) / 2) = (-2, -1).
    Viewport window{.centre = {0, 0}, .width = 6, .height = 4, .viewCentre = {104, 2}, .scale = 0.5};
    window.frozen = std::vector{hidden};
    document.add(window);
    // Set again for the sheet, so that 100 pixels make one of its units too.
    view->setCamera({{0, 0}, 6});
    const auto end = view->snap({-1.97, -0.98}, SnapEnd | SnapMiddle);
    ASSERT_TRUE(end);
    EXPECT_TRUE(near(end->point, {-2, -1}));
    // The hidden line's upper end would show at (-2, 1.5), well inside the window, so its frozen
    // layer is the one reason not to find it.
    EXPECT_FALSE(view->snap({-1.97, 1.48}, SnapEnd)) << "of a layer that the window hides";
    EXPECT_TRUE(near(view->snap({-2.98, 1.99}, SnapEnd)->point, {-3, 2})) << "of the window itself";
}

} // namespace
} // namespace engine
