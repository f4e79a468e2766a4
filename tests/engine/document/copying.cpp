// Copies, their links, and what comes along from other documents.
#include "../describe.h"
#include "../sample_document.h"
#include "document/dimension_parts.h"
#include "document/number_look.h"

#include <QRegularExpression>

using namespace engine;

namespace {

Id linkOf(const Document &d, Id id) {
    const Property *property = d[id].properties().find(u"MURO");
    return property ? property->handle() : Id{};
}
void link(Document &d, Id from, Id to) {
    d.change(from, [&](Entity &e) { e.editProperties([&](Properties &p) { p.set({"MURO", Property::Handle, to}); }); });
}

struct Wall { // two faces that name each other
    Id left, right;
    explicit Wall(Document &d) : left(d.add(Line{{0, 0}, {4, 0}})), right(d.add(Line{{0, 1}, {4, 1}})) {
        // Each face needs the other's id, so both must have been added before they are linked.
        link(d, left, right);
        link(d, right, left);
    }
};

TEST(Copying, linksLeadToTheCopiesOrGo) {
    Document d;
    const Wall wall(d);
    d.change(wall.left, [](Entity &e) {
        e.editProperties([](Properties &p) {
            // Two kinds of point: Position stays where it is when its entity is copied elsewhere,
            // MovingPosition goes along.
            p.add("NOTA", Point{1, 1}, Property::Position);
            p.add("EJE", Point{1, 1}, Property::MovingPosition);
        });
    });
    // The copies come in the order asked for, right before left, so both[1] is the copy of the
    // left face with the two points. Moved by 5, NOTA stays at y 1 and EJE goes from 1 to 6.
    const std::vector<Id> both = d.copy(std::vector{wall.right, wall.left}, Transform::move({0, 5}));
    ASSERT_EQ(both.size(), 2u);
    EXPECT_EQ(linkOf(d, both[0]), both[1]);
    EXPECT_EQ(linkOf(d, both[1]), both[0]);
    EXPECT_EQ(std::get<Point>(d[both[1]].properties().find(u"nota")->value).y, 1);
    EXPECT_EQ(std::get<Point>(d[both[1]].properties().find(u"eje")->value).y, 6);
    // The partner is not copied, so the link goes instead of leading to the original's partner.
    // This copy is a step of its own, the second of the two that are undone below.
    EXPECT_FALSE(d[d.copy(std::vector{wall.left}).at(0)].properties().has(u"MURO"));
    EXPECT_EQ(linkOf(d, wall.left), wall.right);
    d.undo();
    d.undo();
    EXPECT_EQ(d.ids(d.model()).size(), 2u);
}

TEST(Copying, betweenDocumentsBringsWhatIsNeeded) {
    Document from, to;
    for (int i = 0; i < 3; ++i) // so that equal names have other numbers
        to.add(Layer{.name = QString("otra %1").arg(i)}), to.add(Linetype{.name = QString("tipo %1").arg(i)});
    // The same name as Muros in the other document but for its capitals: it takes the wall in and
    // keeps its own colour 5.
    const LayerId there = to.add(Layer{.name = "MUROS", .color = 5});
    const auto dashes = from.add(Linetype{.name = "Trazos"});
    const LinetypeCode code = linetypeOwn + static_cast<int>(dashes.value);
    const LayerId walls = from.add(Layer{.name = "Muros"}), wood = from.add(Layer{.name = "Madera", .linetype = code});
    // The door needs the knob inside it, and the knob's circle needs the layer Madera with its
    // line type. Neither the knob nor that layer is named by the copied entities themselves, so
    // they must be found by going down through the blocks.
    const BlockId knob = from.add(Block{.name = "Pomo"}), door = from.add(Block{.name = "Puerta", .base = {1, 1}});
    from.add(Entity{.layer = wood, .shape = Circle{{0, 0}, 1}}, from.blocks()[knob].space);
    from.add(Insert{knob, {}}, from.blocks()[door].space);
    const Wall wall(from);
    from.change(wall.left, [&](Entity &e) { e.layer = walls, e.linetype = code; });

    const std::vector<Id> added = to.insertFrom(
        from, std::vector{wall.left, wall.right, from.add(Insert{door, {2, 2}})}, Transform::move({10, 0}));
    EXPECT_EQ(linkOf(to, added[0]), added[1]);
    EXPECT_EQ(to[added[0]].layer, there);
    EXPECT_EQ(to.layers()[there].color, 5);
    // The code is made anew from the number in this document, where three other line types came
    // first.
    EXPECT_EQ(to[added[0]].linetype, linetypeOwn + static_cast<int>(to.linetypes().id(u"Trazos").value));
    const Insert insert = *to[added[2]].as<Insert>();
    EXPECT_EQ(insert.position.x, 12);
    EXPECT_EQ(to.blocks()[insert.block].base, (Point{1, 1}));
    const Layer *copied = to.layers().find(u"Madera");
    ASSERT_TRUE(copied);
    EXPECT_EQ(to.linetypes()[RecordId<Linetype>{std::uint32_t(copied->linetype - linetypeOwn)}].name, "Trazos");
    // One undo takes back the entities together with the block that came with them.
    EXPECT_TRUE(to.undo());
    EXPECT_FALSE(to.blocks().find(u"Puerta"));
    EXPECT_EQ(to.entities(to.model()).size(), 0u);
}

TEST(Copying, everyReferenceLeadsToTheSameRecordInAnotherDocument) {
    const sample::Drawing from;
    Document to;
    to.setSettings(from.document.settings());
    for (int i = 0; i < 9; ++i) { // so that no record has the number that it had
        const QString other = QString("otro %1").arg(i);
        to.add(Layer{.name = other}), to.add(Linetype{.name = other}), to.add(TextStyle{.name = other});
        to.add(DimensionStyle{.name = other, .arrowBlock = {}}), to.add(Image{.name = other});
        to.add(Block{.name = other});
    }
    const auto look = [](const Document &document, Id id) {
        sample::FieldsUsed used;
        // Ids are new in the copies and would differ. The remaining text names records, so equal
        // texts mean that the references lead to records of the same name.
        static const QRegularExpression ids("#[0-9A-F]+|[0-9]+ bytes");
        return sample::Describer(document, used).text(document[id]).remove(ids).toStdString();
    };
    const std::vector<Id> all = from.document.ids(from.document.model()), copies = to.insertFrom(from.document, all);
    ASSERT_EQ(copies.size(), all.size());
    for (std::size_t i = 0; i < all.size(); ++i)
        EXPECT_EQ(look(from.document, all[i]), look(to, copies[i]));
}

// A detail in millimetres, measured in metres, among metres measured in centimetres.
TEST(Copying, dimensionsTellTheSameLengthInADrawingWithOtherUnits) {
    Document from, to;
    from.changeSettings([](Settings &s) { s.realUnits = 3, s.displayUnits = 1; });
    to.changeSettings([](Settings &s) { s.realUnits = 1, s.displayUnits = 2; });
    from.change(from.current().dimensionStyle, [](DimensionStyle &style) { style.scaleFactor = 0.001; });
    const DimensionStyleId detail = from.add(DimensionStyle{.name = "Detalle", .scaleFactor = 0.002});
    // 1500 × 0.001 is 1.5 m, or 3 m with the detail's 0.002. With 100 the target's style already
    // tells metres as centimetres, with 1 it does not; the copies have to read 150.00 and 300.00
    // either way.
    for (const double factor : {1., 100.}) {
        to.change(to.current().dimensionStyle, [&](DimensionStyle &style) { style.scaleFactor = factor; });
        for (const DimensionStyleId style : {from.current().dimensionStyle, detail}) {
            const Id drawn = from.add(Dimension{.style = style, .first = {0, 0}, .second = {1500, 0}});
            const Id pasted = to.insertFrom(from, std::array{drawn}, Transform::scale({}, 0.001, 0.001)).front();
            EXPECT_EQ(measuredText(to, *to[pasted].as<Dimension>()), style == detail ? "300.00" : "150.00");
        }
    }
}

TEST(Copying, dimensionsInFeetAndInchesTellMetresAmongMetres) {
    Document from, to;
    from.changeSettings([](Settings &s) { s.realUnits = 1, s.displayUnits = 6; });
    to.changeSettings([](Settings &s) { s.realUnits = 1, s.displayUnits = 1; });
    // From metres to inches: 3.048 / 0.0254 = 120 inches, which are 10 feet.
    DimensionStyle feet{.name = "Pies", .linearUnit = DimensionStyle::Architectural, .scaleFactor = 1 / 0.0254};
    NumberLook{.around = "L=<> ft"}.storeIn(feet.properties);
    const Id drawn = from.add(Dimension{.style = from.add(feet), .second = {3.048, 0}});
    EXPECT_EQ(measuredText(from, *from[drawn].as<Dimension>()), "L=10' 0\" ft");
    const Id pasted = to.insertFrom(from, std::array{drawn}).front();
    // 3.048 at two decimals. What stands before the number is kept, and the ft after it goes, as
    // it would be wrong beside metres.
    EXPECT_EQ(measuredText(to, *to[pasted].as<Dimension>()), "L=3.05");
}

TEST(Blocks, areRedefinedInPlaceAndRefuseThemselves) {
    Document d;
    const BlockId door = d.defineBlock("Puerta", {}, {{.shape = Line{{0, 0}, {1, 0}}}});
    const Id insert = d.add(Insert{door, {5, 5}});
    // Capitals do not matter in the name, and the block keeps its id, so the insert made before
    // shows the new line of 9.
    EXPECT_EQ(d.defineBlock("PUERTA", {0, 1}, {{.shape = Line{{0, 0}, {9, 0}}}}), door);
    EXPECT_EQ(d.box(d[insert]).width(), 9);
    // The insert of the door in itself comes after a circle that could be taken; neither that
    // circle nor the new base may be left behind by the refusal.
    EXPECT_THROW(d.defineBlock("Puerta", {}, {{.shape = Circle{{}, 1}}, {.shape = Insert{door, {}}}}), Refused);
    EXPECT_EQ(d.entities(d.blocks()[door].space).size(), 1u); // as it was
    EXPECT_EQ(d.blocks()[door].base, (Point{0, 1}));
}

TEST(Blocks, goToADrawingAndBack) {
    Document d;
    Properties notes;
    notes.add("ECERCO", 0.07);
    const BlockId inner = d.defineBlock("Pomo", {}, {{.shape = Circle{{}, 1}}});
    const BlockId door =
        d.defineBlock("Puerta", {3, 0}, {{.shape = Line{{3, 0}, {4, 0}}}, {.shape = Insert{inner, {3, 0}}}}, notes);
    // The block's base becomes the origin: the line from (3, 0) starts at (0, 0). The door's
    // entities are the drawing itself, so there is no block Puerta in it, but the knob's block
    // comes along, and the import as pomo below runs into it.
    const Document drawing = d.exportBlock(door);
    ASSERT_EQ(drawing.entities(drawing.model()).size(), 2u);
    EXPECT_EQ(drawing.entities(drawing.model())[0]->as<Line>()->start, (Point{0, 0}));
    EXPECT_FALSE(drawing.blocks().find(u"Puerta"));
    EXPECT_FALSE(drawing.canUndo());

    Document other;
    const BlockId back = other.importAsBlock(drawing, "Hoja");
    EXPECT_EQ(other.blocks()[back].properties, notes);
    EXPECT_EQ(other.entities(other.blocks()[back].space).size(), 2u);
    EXPECT_THROW(other.importAsBlock(drawing, "pomo"), Refused); // it holds a block of that name
    EXPECT_EQ(other.blocks().count(), 2);
    const BlockId copy = d.copyBlock(door, "Puerta 2");
    EXPECT_EQ(d.blocks()[copy].base, (Point{3, 0}));
    EXPECT_EQ(d.entities(d.blocks()[copy].space).size(), 2u);
}

TEST(Layouts, areCopiedWhole) {
    Document d;
    const LayoutId plan = d.add(Layout{.name = "Planta", .background = 0xFFFFFF});
    // What is added from here on goes to the sheet's space, not to the model.
    d.activate(plan);
    const Wall wall(d);
    const Id viewport = d.add(Viewport{{2, 2}, 4, 4});
    // The viewport's outline and the layout's own property name the wall in other ways than the
    // MURO link; in the copied layout both must lead to the new line, ids[0].
    d.change(viewport, [&](Entity &e) { e.as<Viewport>()->outline = wall.left; });
    d.change(plan, [&](Layout &layout) { layout.properties.add("FRAME", wall.left); });
    const LayoutId copy = d.copyLayout(plan, "Planta 2");
    const std::vector<Id> ids = d.ids(d.layouts()[copy].space);
    ASSERT_EQ(ids.size(), 3u);
    EXPECT_EQ(linkOf(d, ids[0]), ids[1]);
    EXPECT_EQ(d[ids[2]].as<Viewport>()->outline, ids[0]);
    EXPECT_EQ(d.layouts()[copy].properties.find(u"FRAME")->handle(), ids[0]);
    EXPECT_EQ(d.layouts()[copy].background, 0xFFFFFFu);
    EXPECT_THROW(d.copyLayout(plan, "planta 2"), Refused);
    // The refused copy has left no step, so one undo takes the good one away. The 2 are Planta and
    // the layout that a new document has.
    d.undo();
    EXPECT_EQ(d.layouts().count(), 2);
}

// A file's reader defines blocks whose entities name what comes later.
TEST(Handles, ofBlocksAndTheirLinksAreKeptWhileLoading) {
    Document d;
    const WithoutUndo loading(d);
    Entity line{.id = {0x40}, .shape = Line{{0, 0}, {1, 0}}};
    // Nothing has the id 0x99 yet. A copy drops a link whose target stays behind, but a definition
    // keeps it for an entity still to come.
    line.editProperties([](Properties &p) { p.add("MURO", Id{0x99}); });
    const BlockId block = d.defineBlock("Muro", {}, {{.id = {0x41}, .shape = Circle{{}, 1}}, line});
    // In the order given, not sorted by id.
    EXPECT_EQ(d.ids(d.blocks()[block].space), (std::vector<Id>{{0x41}, {0x40}}));
    EXPECT_EQ(linkOf(d, {0x40}), (Id{0x99}));
}

} // namespace
