// What is found at a point and in a window, in which order, and how large things are.
#include "document/document.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <random>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

Rare<Fill> solid() {
    return Fill{.kind = Fill::Solid};
}

TEST(Finding, edgesComeBeforeAreasAndTheTopmostFirst) {
    Document d;
    const Id speck = d.add(Line{{1, 1}, {1, 1}});
    const Id low = d.add(Line{{0, 1}, {4, 1}}), high = d.add(Line{{1, 0}, {1, 4}});
    const Id floor = d.add(Rectangle{{0, 0}, 4, 4, 0, solid()});
    const Id empty = d.add(Circle{{2, 2}, 1.9});
    const Id text = d.add(Text{"Salón", {0.9, 0.9}, 0.5});
    EXPECT_THAT(d.at({1, 1}, 0.01), ElementsAre(text, high, low, floor, speck));
    d.bringToFront(low);
    d.sendToBack(text);
    EXPECT_THAT(d.at({1, 1}, 0.01), ElementsAre(low, high, text, floor, speck));
    EXPECT_THAT(d.at({2, 0.1}, 0.01), ElementsAre(empty, floor));
    EXPECT_THAT(d.at({1e6, 1e6}, 1), IsEmpty());
    EXPECT_THAT(d.at({1, 1}, 0.01, {.kinds = {Kind::Line}, .except = {low}}), ElementsAre(high, speck));
}

TEST(Finding, leavesOutWhatIsFrozenHiddenOrLocked) {
    Document d;
    const LayerId frozen = d.add(Layer{.name = "F", .frozen = true}),
                  locked = d.add(Layer{.name = "L", .locked = true});
    const Shape line = Line{{0, 0}, {4, 0}};
    d.add(Entity{.layer = frozen, .shape = line});
    const Id onLocked = d.add(Entity{.layer = locked, .shape = line}), free = d.add(line);
    EXPECT_THAT(d.at({1, 0}, 0.1), ElementsAre(free, onLocked));
    EXPECT_THAT(d.at({1, 0}, 0.1, {.locked = false}), ElementsAre(free));
    d.hide(free);
    EXPECT_THAT(d.in(Box({-1, -1}, {5, 1}), Reach::Inside), ElementsAre(onLocked));
    d.hide(free, false);
    EXPECT_THAT(d.all(), ElementsAre(onLocked, free));
}

TEST(Finding, manyComeInDrawOrder) {
    Document d;
    const WithoutUndo quiet(d);
    std::vector<Id> circles;
    for (int i = 0; i < 150'000; ++i)
        if (i % 3)
            circles.push_back(d.add(Circle{{double(i), 0}, 1}));
        else
            d.add(Line{{double(i), 0}, {double(i), 1}});
    EXPECT_EQ(d.all({.kinds = {Kind::Circle}}), circles);
}

TEST(Finding, windowsTakeWhatLiesInsideOrWhatTheyCross) {
    Document d;
    const Id inside = d.add(Line{{1, 1}, {2, 2}}), across = d.add(Line{{-5, 1}, {9, 1}}),
             round = d.add(Circle{{3, 3}, 2});
    d.add(Circle{{2, 2}, 50});     // about the window, touching nothing
    d.add(Line{{-1, 7}, {6, 14}}); // its box meets the window, the line does not
    const Box window({0, 0}, {4, 7});
    EXPECT_THAT(d.in(window, Reach::Inside), ElementsAre(inside));
    EXPECT_THAT(d.in(window, Reach::Crossing), ElementsAre(inside, across, round));
}

TEST(Finding, pointsAreHitOnTheirSign) {
    Document d;
    const Id line = d.add(Line{{0, 0.4}, {9, 0.4}}), dot = d.add(PointMark{{1, 0}});
    d.changeSettings([](Settings &s) {
        s.pointMode = 0;
        s.pointSize = 1;
    });
    EXPECT_THAT(d.at({1.2, 0.4}, 0.1), ElementsAre(line));
    EXPECT_THAT(d.at({1, 0}, 0.1), ElementsAre(dot));
    const Id mark = d.add(PointMark{{20, 0}, -280});
    EXPECT_THAT(d.at({20.5, 0.5}, 0.1, {}, 1), ElementsAre(mark)) << "a cross, also among mere dots";
    d.changeSettings([](Settings &s) {
        s.pointMode = 34;  // a cross in a circle
        s.pointSize = -96; // an inch at any zoom
    });
    EXPECT_THAT(d.at({1, 12.7}, 0.1, {}, 1), ElementsAre(dot));
    EXPECT_THAT(d.at({1, 1.27}, 0.01, {}, 0.1), ElementsAre(dot));
    EXPECT_THAT(d.at({5, 5}, 0.1, {}, 1), IsEmpty());
}

// A cut-out takes away even what lies outside its area.
TEST(Finding, hatchesAreHitWhereTheyShow) {
    Document d;
    const auto square = [](double from, double to, bool cut) {
        return Loop{{{{from, from}}, {{to, from}}, {{to, to}}, {{from, to}}}, cut};
    };
    const Id hatch =
        d.add(Hatch{{square(0, 10, false), square(8, 12, true)}, Fill{.kind = Fill::Solid, .outline = false}});
    EXPECT_THAT(d.at({5, 5}, 0.1), ElementsAre(hatch));
    EXPECT_THAT(d.at({9, 9}, 0.1), IsEmpty());
    EXPECT_THAT(d.at({11, 11}, 0.1), IsEmpty());
}

TEST(Finding, insertsAreHitWhereTheirPartsAre) {
    Document d;
    const BlockId leaf = d.add(Block{.name = "Hoja", .base = {1, 0}});
    const Id line = d.add(Line{{1, 0}, {3, 0}}, d.blocks()[leaf].space);
    const BlockId door = d.add(Block{.name = "Puerta"});
    d.add(Insert{leaf, {0, 0}, 1, 1, pi / 2}, d.blocks()[door].space);
    const Id insert = d.add(Insert{door, {10, 10}, -1, 2, pi / 2}); // the leaf runs 4 to the left
    EXPECT_THAT(d.at({7, 10}, 0.01), ElementsAre(insert));
    EXPECT_THAT(d.at({10, 12}, 0.01), IsEmpty());
    EXPECT_NEAR(d.box(d[insert]).min.x, 6, 1e-9);
    EXPECT_NEAR(d.extents(d.model()).width(), 4, 1e-9);
    d.change(line, [](Entity &e) { e.as<Line>()->end.x = 11; }); // shows at once, through both blocks
    EXPECT_THAT(d.at({-9, 10}, 0.01), ElementsAre(insert));
    d.change(leaf, [](Block &block) { block.base = {0, 0}; });
    EXPECT_THAT(d.at({-11.9, 10}, 0.01), ElementsAre(insert));
    EXPECT_THAT(d.at({9, 10}, 0.01), IsEmpty());
}

TEST(Finding, dimensionsReachAsFarAsTheirArrows) {
    Document d;
    const BlockId arrow = d.add(Block{.name = "Flecha"});
    const Id line = d.add(Line{{-1, 0}, {0, 0}}, d.blocks()[arrow].space);
    d.change(d.current().dimensionStyle, [](DimensionStyle &s) { (s.arrowBlock = "Flecha", s.arrowSize = 1); });
    d.add(Dimension{.first = {0, 0}, .second = {9, 0}, .line = {0, 1}});
    const double before = d.extents(d.model()).max.y;
    d.change(line, [](Entity &e) { e.as<Line>()->start.y = 5; });
    EXPECT_NEAR(d.extents(d.model()).max.y, 6, 1e-9) << before;
}

TEST(Finding, fixedSizesNeedAScale) {
    Document d;
    const Id text = d.add(Text{"AB", {0, 0}, 1, 0, 1, -500}); // 5 mm
    EXPECT_THAT(d.at({0.5, 0.5}, 0.01), IsEmpty());
    EXPECT_THAT(d.at({0, 0}, 0.01), ElementsAre(text));
    EXPECT_THAT(d.at({0.5, 0.5}, 0.01, {}, 0.2), ElementsAre(text)); // capitals one unit high
    EXPECT_EQ(d.extents(d.model()).width(), 0);
    EXPECT_GT(d.extents(d.model(), 0.2).width(), 1);
}

TEST(Finding, extentsOfATurnedDrawingLeaveOutWhatIsHidden) {
    Document d;
    d.add(Line{{0, 0}, {3, 4}});
    const LayerId off = d.add(Layer{.name = "OFF", .off = true});
    d.add(Entity{.layer = off, .shape = Line{{0, 0}, {90, 90}}});
    const Box box = d.extents(d.model(), 0, -std::atan2(4, 3));
    EXPECT_NEAR(box.width(), 5, 1e-9);
    EXPECT_NEAR(box.height(), 0, 1e-9);
}

// The index follows single changes and great ones.
TEST(Finding, followsEveryChange) {
    Document d;
    std::vector<Id> ids;
    for (int i = 0; i < 3000; ++i)
        ids.push_back(d.add(Line{{i * 1., 0}, {i * 1., 1}}));
    const auto count = [&] { return d.in(Box({-0.5, -1}, {2999.5, 2}), Reach::Crossing).size(); };
    EXPECT_EQ(count(), 3000u);
    d.remove(ids[5]);
    d.change(ids[7], [](Entity &e) { e.shape = Line{{0, 50}, {1, 50}}; });
    EXPECT_EQ(count(), 2998u);
    EXPECT_THAT(d.at({0.5, 50}, 0.1), ElementsAre(ids[7]));
    {
        Undo step(d);
        for (const Id id : d.ids(d.model()))
            if (id.value % 2) d.remove(id);
        EXPECT_EQ(count(), 1498u);
    }
    EXPECT_EQ(count(), 2998u);
    d.undo();
    d.undo();
    EXPECT_EQ(count(), 3000u);
}

// More than one thread looks at once, in groups that follow the order as it changes.
TEST(Finding, amongManyAsEachByItself) {
    std::mt19937 random(1);
    const auto upTo = [&](int most) { return int(random() % unsigned(most)); };
    Document d;
    for (int i = 0; i < 9000; ++i) {
        const Point at{i % 100 + 5e6, i / 100 + 4e5}; // as land registers have it
        if (i % 50)
            d.add(Line{at, at + Point{0.5, 0.1 * upTo(9)}});
        else
            d.add(Text{.string = "A", .position = at, .fixedHeight = -250});
    }
    for (int step = 0; step < 30; ++step) {
        Undo change(d);
        const std::vector<Id> ids = d.ids(d.model());
        for (int n = upTo(4) * 100; n >= 0; --n) {
            const Id id = ids[std::size_t(upTo(int(ids.size())))];
            if (step % 4 == 0) d.remove(id);
            if (step % 4 == 1) d.change(id, [&](Entity &e) { e = transformed(e, Transform::move({5, 2})); });
            if (step % 4 == 2) d.bringToFront(id);
        }
        change.commit();
        if (step % 4 == 3) d.undo();

        const Point corner{5e6 + upTo(90), 4e5 + upTo(80)};
        const Box window(corner, corner + Point{double(upTo(60)), 7.3});
        for (const double unitsPerMm : {0., 0.2}) {
            std::vector<Id> inside;
            Box all;
            for (const EntityPtr &entity : d.entities(d.model())) {
                const Box box = d.box(*entity, unitsPerMm);
                if (window.contains(box)) inside.push_back(entity->id);
                all.add(box);
            }
            ASSERT_EQ(d.in(window, Reach::Inside, {}, unitsPerMm), inside);
            ASSERT_EQ(d.extents(d.model(), unitsPerMm), all);
        }
    }
}

TEST(Finding, whatChangesAllOverADrawingIsFoundWhereItIs) {
    Document d;
    const WithoutUndo quiet(d);
    std::vector<Id> ids;
    for (int i = 0; i < 20'000; ++i)
        ids.push_back(d.add(Circle{{10. * (i % 100), 10. * (i / 100)}, 1}));
    const auto at = [&](int i, double y) { return d.at({10. * (i % 100) + 1, 10. * (i / 100) + y}, 0.01); };
    for (int n = 0; n < 4'500; ++n) {
        const int i = n * 7919 % 20'000;
        d.change(ids[i], [](Entity &e) { e = transformed(e, Transform::move({0, 4})); });
        ASSERT_EQ(at(i, 4), std::vector{ids[i]});
    }
    for (int n = 0; n < 20'000; ++n) {
        const int i = n * 7919 % 20'000;
        ASSERT_EQ(at(i, 4).size(), n < 4'500);
        ASSERT_EQ(at(i, 0).size(), n >= 4'500);
    }
}

} // namespace
