// The editing functions on a document, with figures.
#include "document/editing.h"
#include "document/clipboard.h"

#include <QMimeData>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace engine;
using testing::ElementsAre;

namespace {

testing::AssertionResult near(Point a, Point b) {
    if (distance(a, b) < 1e-9) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "(" << a.x << ", " << a.y << ") is not (" << b.x << ", " << b.y << ")";
}
template <class S>
const S &shape(const Document &d, Id id) {
    return std::get<S>(d[id].shape);
}

// A door of one leaf, its knob by block, and a text.
struct Door {
    Document d;
    BlockId knob, door;
    LayerId wood = d.add(Layer{.name = "Madera"}), doors = d.add(Layer{.name = "Puertas"});
    Door() {
        knob = d.defineBlock("Pomo", {}, {{.color = colorByBlock, .shape = Rectangle{{0, 0}, 1, 2}}});
        door = d.defineBlock("Puerta", {1, 0},
                             {{.layer = wood,
                               .linetype = linetypeByBlock,
                               .weight = weightByBlock,
                               .color = colorByBlock,
                               .shape = Line{{1, 0}, {3, 0}}},
                              {.color = 4, .shape = Arc{{1, 0}, 1, 0, pi / 2}},
                              {.color = colorByBlock, .shape = Insert{knob, {1, 0}, 1, 1, pi / 4}},
                              {.shape = Text{"P1", {1, 1}, 0.5}}});
    }
    std::vector<Id> explode(Insert insert) {
        insert.block = door;
        const Id id = d.add(Entity{.layer = doors, .linetype = 1, .weight = 0.5, .color = 3, .shape = insert});
        const std::vector<Id> parts = editing::explode(d, id);
        EXPECT_FALSE(d.find(id));
        return parts;
    }
};

TEST(Explode, resolvesWhatIsByBlock) {
    Door t;
    const std::vector<Id> parts = t.explode({.position = {10, 10}, .xScale = 0, .yScale = 0}); // 0 counts as 1
    ASSERT_EQ(parts.size(), 4u);
    const Entity &leaf = t.d[parts[0]];
    EXPECT_EQ(leaf.layer, t.wood);
    EXPECT_EQ(leaf.color, 3);
    EXPECT_EQ(leaf.linetype, 1);
    EXPECT_EQ(leaf.weight, 0.5f);
    EXPECT_TRUE(near(leaf.as<Line>()->end, {12, 10}));
    EXPECT_EQ(t.d[parts[1]].color, 4);
    EXPECT_EQ(t.d[parts[1]].layer, t.doors); // from layer "0"
    EXPECT_EQ(t.d[parts[2]].color, 3);
    const std::vector<Id> knob = editing::explode(t.d, parts[2]); // one level at a time
    ASSERT_EQ(knob.size(), 1u);
    EXPECT_EQ(t.d[knob[0]].color, 3);
    EXPECT_NEAR(shape<Rectangle>(t.d, knob[0]).rotation, pi / 4, 1e-9);
    EXPECT_TRUE(t.d.undo());
    EXPECT_TRUE(t.d.undo());
    EXPECT_EQ(t.d.entities(t.d.model()).size(), 1u);
}

TEST(Explode, leavesTheColoursThatWereSeen) {
    Document d;
    const LayerId red = d.add(Layer{.name = "Roja", .color = 1}), green = d.add(Layer{.name = "Verde", .color = 3});
    const BlockId block = d.defineBlock("Mesa", {},
                                        {{.layer = green, .color = colorByBlock, .shape = Line{{}, {1, 0}}},
                                         {.color = colorByBlock, .shape = Line{{}, {0, 1}}}});
    const std::vector<Id> parts = editing::explode(d, d.add(Entity{.layer = red, .shape = Insert{block, {}}}));
    EXPECT_EQ(d[parts[0]].color, 1);
    EXPECT_EQ(d[parts[1]].color, colorByLayer) << "on the layer of the insert";
}

TEST(Explode, ofAMirroredInsertTurnsArcsRound) {
    Door t;
    const std::vector<Id> parts = t.explode({.position = {0, 0}, .xScale = -1, .rotation = pi / 2});
    EXPECT_TRUE(near(shape<Line>(t.d, parts[0]).end, {0, -2}));
    const Arc &arc = shape<Arc>(t.d, parts[1]); // was the first quarter, is the third
    EXPECT_NEAR(arc.start, pi, 1e-9);
    EXPECT_NEAR(arc.end, 3 * pi / 2, 1e-9);
}

TEST(Explode, ofAnUnevenInsertKeepsEveryPointInPlace) {
    Door t;
    const std::vector<Id> parts = t.explode({.position = {0, 0}, .xScale = 2, .yScale = 1});
    ASSERT_EQ(parts.size(), 4u);
    const Ellipse &arc = shape<Ellipse>(t.d, parts[1]);
    EXPECT_NEAR(arc.major, 2, 1e-9);
    EXPECT_NEAR(arc.minor, 1, 1e-9);
    // The turned knob leans over now: no insert can do that, so its own part is there.
    const Polyline &knob = shape<Polyline>(t.d, parts[2]);
    ASSERT_EQ(knob.vertices.size(), 4u);
    const double half = std::sqrt(0.5);
    EXPECT_TRUE(near(knob.vertices[1].at, {2 * half, half}));
    EXPECT_TRUE(near(knob.vertices[3].at, {-4 * half, 2 * half}));
    const Text &text = shape<Text>(t.d, parts[3]);
    EXPECT_NEAR(text.height, 0.5, 1e-9);
    EXPECT_NEAR(text.widthFactor, 2, 1e-6);
}

TEST(Explode, knowsWhatHasParts) {
    const Rare<Fill> solid = Fill{.kind = Fill::Solid};
    const Loop triangle{{{{0, 0}}, {{1, 0}}, {{0, 1}}}};
    const struct {
        Shape shape;
        std::vector<Kind> parts;
    } cases[] = {
        {Line{{0, 0}, {1, 0}}, {}},
        {Circle{{0, 0}, 1}, {}},
        {Circle{{0, 0}, 1, solid}, {Kind::Circle}},
        {Text{"A", {0, 0}, 1}, {}},
        {Rectangle{{0, 0}, 2, -1}, {Kind::Line, Kind::Line, Kind::Line, Kind::Line}},
        {Polyline{{{{0, 0}, 1}, {{1, 0}}, {{1, 1}}}, true}, {Kind::Arc, Kind::Line, Kind::Line}},
        {Hatch{{triangle, triangle}, solid}, {Kind::Polyline, Kind::Polyline}},
        {MultilineText{{"uno\ndos", {0, 0}, 1}}, {Kind::Text, Kind::Text}},
        {Dimension{.first = {0, 0}, .second = {4, 0}, .line = {0, 1}},
         {Kind::Line, Kind::Line, Kind::Text, Kind::Line}},
    };
    for (const auto &[whole, expected] : cases) {
        Document d;
        const Id id = d.add(whole);
        std::vector<Kind> kinds;
        for (const Id part : editing::explode(d, id))
            kinds.push_back(d[part].kind());
        EXPECT_EQ(kinds, expected) << "kind " << whole.index();
        EXPECT_EQ(d.find(id) != nullptr, expected.empty());
    }
}

TEST(Explode, leavesTheLinesOfATextWhereTheyStood) {
    Document d;
    for (const VAlign align : {VAlign::Top, VAlign::Middle, VAlign::Bottom}) {
        MultilineText text{{"uno\ndos\ntres", {5, 5}, 1, pi / 2}};
        text.text.vertical = align;
        const Entity whole{.shape = text};
        Box together;
        for (const Entity &line : editing::parts(d, whole))
            together.add(d.box(line));
        EXPECT_TRUE(near(together.min, d.box(whole).min));
        EXPECT_TRUE(near(together.max, d.box(whole).max));
    }
}

TEST(Editing, cutsAndRoundsCurves) {
    Document d;
    const Id floor = d.add(Line{{0, 0}, {10, 0}}), wall = d.add(Line{{4, -1}, {4, 5}});
    const BlockId post = d.defineBlock("Pilar", {}, {{.shape = Circle{{0, 0}, 1}}});
    const Id pillar = d.add(Insert{post, {8, 0}});
    d.change(floor, [&](Entity &e) {
        e.editProperties([&](Properties &p) { p.add("MURO", wall), p.add("NOTA", QString("suelo")); });
    });
    EXPECT_FALSE(editing::trim(d, floor, {}, {5, 0}));
    ASSERT_TRUE(editing::trim(d, floor, std::vector{wall, pillar}, {5, 0})); // between the wall and the pillar
    EXPECT_TRUE(near(shape<Line>(d, floor).end, {4, 0}));
    EXPECT_TRUE(d[floor].properties().has(u"MURO"));
    const Id rest = d.last(d.model());
    EXPECT_TRUE(near(shape<Line>(d, rest).start, {7, 0}));
    EXPECT_TRUE(d[rest].properties().has(u"NOTA"));
    EXPECT_FALSE(d[rest].properties().has(u"MURO"));
    d.undo();
    EXPECT_TRUE(near(shape<Line>(d, floor).end, {10, 0}));

    const editing::Broken broken = editing::breakAt(d, floor, {6, 0}, {5, 1});
    EXPECT_TRUE(broken.done);
    EXPECT_TRUE(near(shape<Line>(d, floor).end, {5, 0}));
    EXPECT_TRUE(near(shape<Line>(d, broken.rest).start, {6, 0}));
    EXPECT_TRUE(editing::extend(d, floor, std::vector{pillar}, {5, 0}));
    EXPECT_TRUE(near(shape<Line>(d, floor).end, {7, 0}));
    const Id arc = editing::fillet(d, floor, {1, 0}, wall, {4, 4}, 1);
    EXPECT_TRUE(near(shape<Arc>(d, arc).centre, {3, 1}));
    EXPECT_TRUE(near(shape<Line>(d, wall).start, {4, 1}));
    const Id whole = editing::join(d, std::vector{wall, floor, arc});
    EXPECT_EQ(shape<Polyline>(d, whole).vertices.size(), 4u);
    EXPECT_TRUE(d.find(arc));
    EXPECT_FALSE(editing::join(d, std::vector{wall, pillar}));
}

TEST(Clipboard, carriesEntitiesTheirRecordsAndTheirTexts) {
    Document from, to;
    const LayerId layer = from.add(Layer{.name = "Textos", .color = 2});
    const Id text = from.add(Entity{.layer = layer, .shape = Text{"Salón", {3, 4}, 1}}),
             line = from.add(Line{{0, 0}, {1, 1}});
    const auto data = clipboard::pack(from, std::vector{text, line}, {3, 4});
    EXPECT_EQ(data->text(), "Salón");
    const auto pasted = clipboard::unpack(*data);
    ASSERT_TRUE(pasted);
    EXPECT_EQ(pasted->base, (Point{3, 4}));
    const std::vector<Id> ids = to.insertFrom(*pasted->document, pasted->document->ids(pasted->document->model()));
    ASSERT_EQ(ids.size(), 2u);
    EXPECT_EQ(to.layers()[to[ids[0]].layer].color, 2);
    QMimeData damaged;
    damaged.setData(data->formats().front(), data->data(data->formats().front()).left(40));
    EXPECT_FALSE(clipboard::unpack(damaged) && clipboard::unpack(damaged)->document->entities({}).size() > 2);
    EXPECT_FALSE(clipboard::unpack(QMimeData()));
}

} // namespace
