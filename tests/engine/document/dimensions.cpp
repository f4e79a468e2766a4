// What dimensions measure, what they say, and where their parts lie.
#include "document/dimension_parts.h"
#include "document/number_look.h"
#include "document/paper.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

template <class S>
std::vector<S> partsOf(const Document &d, const Dimension &dimension) {
    std::vector<S> found;
    // The dimension is wrapped in an entity that is not added to the document, so a test can
    // change it and ask again.
    for (const Entity &part : dimensionParts(d, Entity{.shape = dimension}))
        if (const S *shape = part.as<S>()) found.push_back(*shape);
    return found;
}

Dimension angularLines(Point line) {
    // The lines go from (0, 0) to (4, 0) and to (3, 3), at 45° and 135° to each other. The point
    // in line decides which is told: (2, 1) lies within the 45°, (0, 2) beyond it.
    Dimension d{.kind = Dimension::AngularLines, .first = {0, 0}, .second = {4, 0}, .line = line};
    d.own.edit([](DimensionDetails &own) { own.vertex = {0, 0}, own.end = {3, 3}; });
    return d;
}

TEST(Dimensions, sayWhatTheyMeasure) {
    using D = DimensionStyle;
    Document d;
    const Dimension aligned{.kind = Dimension::Aligned, .first = {0, 0}, .second = {3, 2}, .line = {0, 5}};
    Dimension linear = aligned, radius = aligned, diameter = aligned, angular = aligned;
    linear.kind = Dimension::Linear, radius.kind = Dimension::Radius, diameter.kind = Dimension::Diameter;
    // Seen from the origin, the points lie at 0° and atan(2 / 3) = 33.69°. With line at (1, 0.1),
    // between them, that angle is told; with (-1, 0) the rest of the turn, 326°.
    angular.kind = Dimension::Angular, angular.second = {2, 0}, angular.first = {3, 2}, angular.line = {1, 0.1};
    Dimension reflex = angular;
    reflex.line = {-1, 0};
    const Dimension wall{.kind = Dimension::Aligned, .first = {0, 0}, .second = {63.5, 0}, .line = {}};
    D toHundredths{.scaleFactor = 0.335};
    NumberLook{.rounding = 0.01}.storeIn(toHundredths.properties);
    // A scaleFactor of 0 counts as 1: the linear one still says 3. 33.69° are 37.4 grads, or 33°
    // and 0.69 × 60 = 41.4 minutes. 63.5 inches are 5' 3.5", and with precision 0 they go up to
    // 64, which is 5' 4".
    const struct {
        Dimension dimension;
        D style;
        const char *text;
    } cases[] = {
        {aligned, {}, "3.61"},
        {linear, {}, "3.00"},
        {linear, {.scaleFactor = 100}, "300.00"},
        {linear, {.linearPrecision = 0, .scaleFactor = 0}, "3"},
        {linear, toHundredths, "1.01"}, // 1.005, which a computer holds as a little less
        {radius, {}, "R3.61"},
        {diameter, {.linearPrecision = 1}, "%%c7.2"},
        {angular, {.angularPrecision = 2}, "33.69%%d"},
        {angular, {.angularUnit = D::DegreesMinutesSeconds, .angularPrecision = 2}, "33%%d41'24''"},
        {angular, {.angularUnit = D::Grads}, "37g"},
        {reflex, {}, "326%%d"},
        {angularLines({2, 1}), {}, "45%%d"},
        {angularLines({0, 2}), {}, "135%%d"},
        {wall, {.linearUnit = D::Architectural, .linearPrecision = 3}, "5' 3-1/2\""},
        {wall, {.linearUnit = D::Engineering, .linearPrecision = 2}, "5' 3.50\""},
        {wall, {.linearUnit = D::Architectural, .linearPrecision = 0}, "5' 4\""},
    };
    for (const auto &[dimension, style, text] : cases) {
        d.change(d.current().dimensionStyle, [&](D &current) {
            // The styles of the cases carry no id or name of their own, so the assignment would
            // wipe those of the record; they are kept aside and put back.
            const auto [id, name] = std::pair(current.id, current.name);
            current = style;
            current.id = id, current.name = name;
        });
        Dimension own = dimension;
        own.style = d.current().dimensionStyle;
        EXPECT_EQ(measuredText(d, own), text);
    }
}

TEST(Dimensions, standBetweenTheirExtensionLines) {
    Document d;
    Dimension wall{.kind = Dimension::Linear, .first = {0, 0}, .second = {4, 1}, .line = {2, 3}};
    wall.own.edit(
        [](DimensionDetails &own) { own.extensionOffset = 0.5, own.extensionBeyond = 0.25, own.textHeight = 0.2; });
    // Extension lines first, then the dimension line: the checks go by this order. The first two
    // start 0.5 from their points, at y 0.5 and 1 + 0.5, and end 0.25 beyond the line at 3.
    const auto lines = partsOf<Line>(d, wall);
    ASSERT_EQ(lines.size(), 3u);
    EXPECT_EQ(lines[0], (Line{{0, 0.5}, {0, 3.25}}));
    EXPECT_EQ(lines[1], (Line{{4, 1.5}, {4, 3.25}}));
    EXPECT_EQ(lines[2], (Line{{0, 3}, {4, 3}}));
    const Text text = partsOf<Text>(d, wall).at(0);
    EXPECT_EQ(text.string, "4.00");
    EXPECT_NEAR(text.position.x, 2, 1e-9);
    EXPECT_NEAR(text.position.y, 3.15, 1e-9); // half its height and the gap above the line

    std::swap(wall.first, wall.second); // the other way round, the text is still read from below
    EXPECT_NEAR(partsOf<Text>(d, wall).at(0).position.y, 3.15, 1e-9);
    // Turned a quarter, it measures in y and stands at x 6. The text lies to its left by the same
    // 0.15, so at 5.85.
    wall.rotation = pi / 2;
    wall.line = {6, 0};
    EXPECT_NEAR(partsOf<Text>(d, wall).at(0).rotation, pi / 2, 1e-9);
    EXPECT_NEAR(partsOf<Text>(d, wall).at(0).position.x, 5.85, 1e-9);
    // Just past a quarter turn, 1.5708, the text keeps its 1.6 instead of being turned round by
    // pi.
    wall.rotation = 1.6; // an old wall that leans
    EXPECT_NEAR(partsOf<Text>(d, wall).at(0).rotation, 1.6, 1e-9);
    wall.rotation = pi / 2;
    wall.own.edit([](DimensionDetails &own) { own.text = "= <>", own.textAt = Point{9, 9}; });
    EXPECT_EQ(partsOf<Text>(d, wall).at(0).string, "= 1.00");
    EXPECT_EQ(partsOf<Text>(d, wall).at(0).position, (Point{9, 9}));
}

TEST(Dimensions, openTheirLineForATextInIt) {
    Document d;
    d.change(d.current().dimensionStyle, [](DimensionStyle &style) { style.textAbove = false; });
    Dimension wall{.kind = Dimension::Aligned,
                   .style = d.current().dimensionStyle,
                   .first = {0, 0},
                   .second = {4, 0},
                   .line = {0, 1}};
    // Two extension lines and the dimension line in two pieces. With 0.2 between the points the
    // line stays whole and the text goes above it.
    EXPECT_EQ(partsOf<Line>(d, wall).size(), 4u);
    EXPECT_EQ(partsOf<Text>(d, wall).at(0).position.y, 1);
    wall.second.x = 0.2; // no room
    EXPECT_EQ(partsOf<Line>(d, wall).size(), 3u);
    EXPECT_GT(partsOf<Text>(d, wall).at(0).position.y, 1);
}

TEST(Dimensions, arrowsPointOutwardsWhereTheyFit) {
    Document d;
    const BlockId arrow = d.add(Block{.name = "VARKO_COTA_F15R"});
    d.change(d.current().dimensionStyle, [](DimensionStyle &style) { style.arrowBlock = "varko_cota_f15r"; });
    Dimension wall{.kind = Dimension::Aligned,
                   .style = d.current().dimensionStyle,
                   .first = {0, 0},
                   .second = {4, 0},
                   .line = {0, 1}};
    auto arrows = partsOf<Insert>(d, wall);
    ASSERT_EQ(arrows.size(), 2u);
    EXPECT_EQ(arrows[0], (Insert{arrow, {0, 1}, 0.15, 0.15, pi}));
    EXPECT_EQ(arrows[1], (Insert{arrow, {4, 1}, 0.15, 0.15, 0}));
    // Two arrows of 0.15 need 0.3 and there is 0.2, so they turn round, the first from pi to 0.
    // The diameter of 2 × 0.1 below is as short.
    wall.second.x = 0.2;
    EXPECT_EQ(partsOf<Insert>(d, wall).at(0).rotation, 0);
    for (const auto &[radius, turned] : {std::pair{1., pi}, {0.1, 0.}}) {
        const Dimension round{.kind = Dimension::Diameter, .style = wall.style, .first = {}, .second = {radius, 0}};
        EXPECT_EQ(partsOf<Insert>(d, round).at(0).rotation, turned) << radius;
    }
    // The dimension's own arrow goes before the style's, and this name gives none.
    wall.own.edit([](DimensionDetails &own) { own.arrowBlock = "VDDIM_NONE"; });
    EXPECT_TRUE(partsOf<Insert>(d, wall).empty());
}

// Drawn on a sheet over a window at 1/50, where the plan's metres are 20 mm long.
TEST(Dimensions, onASheetMeasureWhatItsViewportsShow) {
    Document d;
    d.activate(d.add(Layout{.name = "Hoja"}));
    // Covers the sheet from (0, 0) to (100, 100). inside lies in it, so its 80 mm are told as 80 /
    // 20 = 4 m; beside, at y 110, is out of it and tells the paper's own 80.
    const Id window = d.add(Viewport{.centre = {50, 50}, .width = 100, .height = 100, .scale = 20});
    const auto drawn = [&](Point first, Point second) {
        Dimension dimension{.first = first, .second = second, .line = first};
        setStyle(d, dimension, d.current().dimensionStyle);
        return d.add(dimension);
    };
    const auto said = [&](Id id) { return measuredText(d, *d[id].as<Dimension>()); };
    const Id inside = drawn({10, 10}, {90, 10}), beside = drawn({10, 110}, {90, 110});
    EXPECT_EQ(said(inside), "4.00");
    EXPECT_EQ(said(beside), "80.00");
    const auto scaleTo = [&](double scale) {
        // Makes a single step of what setScale changes, so one undo gives back both the scale and
        // the text.
        Undo step(d);
        setScale(d, window, scale);
        step.commit();
    };
    scaleTo(40);
    EXPECT_EQ(said(inside), "2.00") << "the same stretch of paper is half as long in the model";
    EXPECT_EQ(said(beside), "80.00");
    d.undo();
    EXPECT_EQ(said(inside), "4.00");
    // Three steps, for the next three undos: the scale, then each removal.
    scaleTo(40);
    d.remove(inside);
    d.remove(beside);
    {
        // The unit changes outside the history, while the steps recorded before it come from the
        // old one. What they bring back must still be told in the new: 80 / 40 = 2 m, as 200.
        const WithoutUndo otherUnit(d);
        prepareUnit(d, 1, 100);
        d.change(d.current().dimensionStyle, [](DimensionStyle &style) { style.scaleFactor = 100; });
    }
    d.undo();
    d.undo();
    EXPECT_EQ(said(inside), "200.00") << "in centimetres, also what was erased meanwhile";
    EXPECT_EQ(said(beside), "80.00");
    d.undo();
    EXPECT_EQ(said(inside), "400.00") << "and so is what the earlier scale gives";
    // A recorded step, unlike the zoom that follows. The undo below takes back the move but not
    // the scale of 10, which gives 80 / 10 = 8 m, as 800.
    d.change(inside, [](Entity &e) { e = transformed(e, Transform::move({0, 1})); });
    {
        const WithoutUndo zoomed(d);
        setScale(d, window, 10);
    }
    EXPECT_EQ(said(inside), "800.00");
    d.undo();
    EXPECT_EQ(said(inside), "800.00") << "the window is still zoomed";
    d.remove(inside);
    {
        const WithoutUndo zoomed(d);
        setScale(d, window, 20);
    }
    d.undo();
    EXPECT_EQ(said(inside), "400.00") << "what comes back is measured through it as it is now";
    // Goes back until undo returns false, past the changes that were not recorded. The sheet goes
    // too, and the layout of a new document is left.
    while (d.undo()) {
    }
    EXPECT_EQ(d.layouts().count(), 1);
}

} // namespace
