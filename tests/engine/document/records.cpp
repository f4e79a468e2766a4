// Tables of records, what uses them, blocks that would hold themselves, selections.
#include "document/document.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(Records, areFoundByNameAndKeepTheirSpelling) {
    Document d;
    const LayerId walls = d.add(Layer{.name = "Muros Ñ"});
    EXPECT_EQ(d.layers().id(u"MUROS ñ"), walls);
    EXPECT_THROW(d.add(Layer{.name = "muros ñ"}), Refused);
    Entity e;
    e.layer = walls;
    e.shape = Line{{0, 0}, {1, 0}};
    const Id id = d.add(e);
    d.change(walls, [](Layer &layer) { layer.name = "Paredes"; });
    EXPECT_EQ(d.layers()[d[id].layer].name, "Paredes");
    EXPECT_FALSE(d.layers().find(u"Muros ñ"));
    EXPECT_THROW(d.change(walls, [](Layer &layer) { layer.name = "0"; }), Refused);
    EXPECT_THROW(d.change(d.layers().at(0).id, [](Layer &layer) { layer.name = "A"; }), Refused);
    d.undo();
    EXPECT_EQ(d.layers()[walls].name, "Muros Ñ");
}

TEST(Records, layoutsMoveBehindTheModel) {
    Document d;
    const LayoutId a = d.add(Layout{.name = "A"}), b = d.add(Layout{.name = "B"}), c = d.add(Layout{.name = "C"});
    const auto names = [&] {
        QString all;
        for (const Layout &layout : d.layouts())
            all += layout.name.left(1);
        return all;
    };
    d.moveRecord(a, 3);
    EXPECT_EQ(names(), "MBCA");
    d.moveRecord(a, 0);
    EXPECT_EQ(names(), "MABC");
    d.undo();
    EXPECT_EQ(names(), "MBCA");
    d.activate(c);
    const Id line = d.add(Line{{0, 0}, {1, 0}});
    EXPECT_TRUE(d.remove(c));
    EXPECT_FALSE(d.find(line));
    EXPECT_EQ(d.space(), d.model());
    d.undo();
    EXPECT_EQ(names(), "MBCA");
    EXPECT_EQ(d.spaceOf(line), d.layouts()[c].space);
    EXPECT_FALSE(d.remove(d.layouts().at(0).id));
    EXPECT_TRUE(d.remove(b));
}

TEST(Records, purgingTakesOnlyWhatNothingUses) {
    Document d;
    const BlockId inner = d.add(Block{.name = "Pomo"}), door = d.add(Block{.name = "Puerta"}),
                  arrow = d.add(Block{.name = "Flecha"});
    const LayerId used = d.add(Layer{.name = "Usada"}), current = d.add(Layer{.name = "Actual"});
    d.add(Layer{.name = "Libre"});
    const auto dashes = d.add(Linetype{.name = "Trazos"});
    d.change(used, [&](Layer &layer) { layer.linetype = linetypeOwn + static_cast<int>(dashes.value); });
    d.changeCurrent([&](Current &c) { c.layer = current; });
    d.add(Entity{.id = {}, .layer = used, .shape = Insert{inner, {}}}, d.blocks()[door].space);
    d.change(d.current().dimensionStyle, [](DimensionStyle &style) { style.arrowBlock = "flecha"; });

    EXPECT_EQ(d.purge<Layer>(), 1);
    EXPECT_EQ(d.purge<Linetype>(), 0);
    EXPECT_TRUE(d.used(inner)); // by a definition
    EXPECT_TRUE(d.used(arrow)); // by a style
    EXPECT_FALSE(d.remove(arrow));
    EXPECT_EQ(d.purge<Block>(), 2); // the door, and then its knob
    EXPECT_EQ(d.purge<Layer>(), 1);
    d.undo();
    d.undo();
    EXPECT_EQ(d.entities(d.blocks()[door].space).size(), 1u);
    d.change(arrow, [](Block &block) { block.name = "Punta"; });
    EXPECT_EQ(d.dimensionStyles().at(0).arrowBlock, "Punta");
}

TEST(Blocks, neverHoldThemselves) {
    Document d;
    const BlockId a = d.add(Block{.name = "A"}), b = d.add(Block{.name = "B"}), c = d.add(Block{.name = "C"});
    const auto space = [&](BlockId block) { return d.blocks()[block].space; };
    d.add(Insert{b, {}}, space(a));
    d.add(Insert{c, {}}, space(b));
    EXPECT_THROW(d.add(Insert{a, {}}, space(a)), Refused);
    EXPECT_THROW(d.add(Insert{a, {}}, space(c)), Refused);
    const Id other = d.add(Insert{d.add(Block{.name = "D"}), {}}, space(c));
    EXPECT_THROW(d.change(other, [&](Entity &e) { e.as<Insert>()->block = b; }), Refused);
    EXPECT_THROW(d.add(Insert{{99}, {}}), Refused);
}

// A file's handles are kept where they are free; what an undo may bring back keeps its own.
TEST(Handles, areKeptWhileLoading) {
    Document d;
    const Entity line{.id = {0x2A}, .shape = Line{{0, 0}, {1, 0}}};
    {
        const WithoutUndo loading(d);
        EXPECT_EQ(d.add(line), (Id{0x2A}));
        EXPECT_NE(d.add(line), (Id{0x2A}));
    }
    EXPECT_EQ(d.add(line), (Id{0x2C}));
    d.remove({0x2A});
    const WithoutUndo quiet(d);
    EXPECT_EQ(d.add(line), (Id{0x2D}));
    EXPECT_THROW(d.add(EntityPtr(line), {}), std::out_of_range); // it would lie where nobody sees it
}

TEST(Documents, areCopiedReplacedAndEmptied) {
    Document d;
    d.add(Layer{.name = "A"});
    const Id line = d.add(Line{{0, 0}, {1, 0}});
    Document copy(d);
    copy.change(line, [](Entity &e) { e.as<Line>()->end.x = 7; });
    EXPECT_EQ(d.extents(d.model()).width(), 1);
    EXPECT_TRUE(copy.undo());
    EXPECT_FALSE(copy.canUndo());
    copy.add(Circle{{0, 0}, 3});
    d.replace(std::move(copy));
    EXPECT_EQ(d.extents(d.model()).width(), 6);
    EXPECT_FALSE(d.canUndo() || d.modified());
    EXPECT_TRUE(copy.extents(copy.model()).empty()); // NOLINT: as new
    EXPECT_TRUE(copy.add(Line{{0, 0}, {1, 0}}));
    Palette palette = defaultPalette();
    palette[9] = 0x123456;
    d.changeSettings([&](Settings &settings) { settings.palette = palette; });
    d.clear();
    EXPECT_EQ(d.layers().count(), 1);
    EXPECT_EQ(d.settings().palette, palette);
}

TEST(Palette, isTheUsualOne) {
    const std::pair<int, std::uint32_t> known[] = {{1, 0xFF0000},   {7, 0xFFFFFF},   {10, 0xFF0000},
                                                   {22, 0xA52900},  {23, 0xA56752},  {90, 0x00FF00},
                                                   {170, 0x0000FF}, {250, 0x333333}, {255, 0xFFFFFF}};
    for (const auto &[index, rgb] : known)
        EXPECT_EQ(defaultPalette()[index], rgb) << index;
}

} // namespace
