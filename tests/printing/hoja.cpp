/*
 * Checks how a print is laid out on its sheet, from the typed scale to the items drawn in a
 * layout. Planea takes the settings, the printed area and the extents of the title block and
 * returns a plan with scale text, frame, title block and paper settings; printing::sheetOf then
 * tells where a point falls on the paper. For a layout, AplicaPlano draws the plan into the
 * document and GuardaAjustes stores the settings beside it. Both are handed the same record of
 * placed items, and the next plan needs it to replace what the last one drew.
 */
#include "ajustes_impresion.h"
#include "render/printing.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// A4 upright with margins of 10 mm at 1/100 in metres.
AjustesImpresion enPlano() {
    AjustesImpresion a{.marco = true};
    for (double PrintSettings::*margin :
         {&PrintSettings::left, &PrintSettings::top, &PrintSettings::right, &PrintSettings::bottom})
        a.papel.*margin = 10;
    a.cajetin.visible = true;
    // Width and height of the title block are then scaled independently of each other.
    a.cajetin.proporcional = false;
    return a;
}
// At 1/100 the area takes 150 × 200 mm. The title block has its origin in the lower right corner,
// which the expected positions below depend on.
const Box area({0, 0}, {15, 20}), bloque({-36, 0}, {0, 10});

TEST(Hoja, ScaleTexts) {
    struct {
        // The scale in force completes a bare number: "50" after "1=20" becomes 1=50, but " 75 "
        // after "1/100" becomes 1/75.
        const char *typed, *before, *shown;
        // Millimetres of paper for so many drawing units. With "/" or ":" both sides are the same
        // unit, so 1 metre on paper counts 1000 and 2/5 gives 2000 to 5; with "=" the left number
        // is taken as it stands.
        double paper, drawing;
    } const cases[] = {{"1/100", "", "1/100.00", 1000, 100},
                       {" 75 ", "1/100", "1/75.00", 1000, 75},
                       {"1:50", "1/100", "1/50.00", 1000, 50},
                       {"1=250", "1/100", "1=250.00", 1, 250},
                       {"50", "1=20", "1=50.00", 1, 50},
                       {"2/5", "", "2/5.00", 2000, 5}};
    for (const auto &c : cases) {
        const auto scale = LeeEscala(c.typed, c.before, 1);
        ASSERT_TRUE(scale) << c.typed;
        EXPECT_EQ(scale->texto(), c.shown);
        EXPECT_EQ(scale->papel, c.paper);
        EXPECT_EQ(scale->dibujo, c.drawing);
    }
    // The last argument is the metres in one drawing unit: 0.01 makes the paper side 1000 × 0.01 =
    // 10.
    EXPECT_DOUBLE_EQ(LeeEscala("1/50", {}, 0.01)->papel, 10) << "drawn in centimetres";
    // A zero on either side is refused, and a bad text doesn't fall back to the scale in force.
    for (const char *none : {"abc", "1/0", "0/100", "", "/"})
        EXPECT_FALSE(LeeEscala(none, "1/100", 1)) << none;
}

TEST(Hoja, FrameAndTitleBlock) {
    AjustesImpresion a = enPlano();
    Plano plano = Planea(a, area, bloque, 1);
    EXPECT_EQ(plano.escala, "1/100.00");
    // The frame is in drawing units: 210 − 2 × 10 = 190 mm are 19 m at 1/100, and 297 − 20 = 277
    // mm are 27.7 m.
    EXPECT_NEAR(plano.marco.width(), 19, 1e-9);
    EXPECT_NEAR(plano.marco.height(), 27.7, 1e-9);
    ASSERT_TRUE(plano.cajetin);
    // 36 × 0.5 = 18 m and 10 × 0.75 = 7.5 m, which is 180 × 75 mm on paper.
    EXPECT_NEAR(plano.cajetin->xScale, 0.5, 1e-9);
    EXPECT_NEAR(plano.cajetin->yScale, 0.75, 1e-9);

    // Now the height follows the width, so both scales are 0.5 and the block is 5 m high.
    a.cajetin.proporcional = true;
    plano = Planea(a, area, bloque, 1);
    EXPECT_NEAR(plano.cajetin->yScale, 0.5, 1e-9);
    EXPECT_NEAR(plano.cajetin->position.x, plano.marco.max.x, 1e-9);
    EXPECT_NEAR(plano.cajetin->position.y, plano.marco.min.y, 1e-9);
    a.cajetin.posicion = 1;
    plano = Planea(a, area, bloque, 1);
    // In the upper left corner the origin, being the block's lower right, lies a full width of 18
    // to the right of the frame's edge and a height of 5 below its top.
    EXPECT_NEAR(plano.cajetin->position.x - 18, plano.marco.min.x, 1e-9);
    EXPECT_NEAR(plano.cajetin->position.y + 5, plano.marco.max.y, 1e-9);

    a.papel.left = 10.6; // the print stays at whole millimetres, the frame does not
    a.posicion = 1;
    plano = Planea(a, area, bloque, 1);
    // The print starts at 10 mm and the frame at 10.6; the 0.6 mm between them are 0.06 m at
    // 1/100.
    EXPECT_NEAR(plano.marco.min.x, 0.06, 1e-9);
    EXPECT_FALSE(Planea(a, area, {}, 1).cajetin) << "a block without extents";
    // A margin wider than the sheet's 210 mm leaves no room, which must give an empty frame and
    // not one turned inside out.
    a.papel.left = 250;
    EXPECT_TRUE(Planea(a, area, bloque, 1).marco.empty());
}

TEST(Hoja, NinePlacesBetweenWholeMillimetres) { // 40 × 77 mm are free
    AjustesImpresion a = enPlano();
    a.papel.left = 10.6;
    // Gives the paper position of the area's upper left corner in millimetres, with y counted down
    // from the top edge.
    const auto corner = [&](const Box &printed) {
        return printing::sheetOf(Planea(a, printed, {}, 1).papel, {}).toPaper({0, 20});
    };
    for (const bool frame : {true, false}) { // what is cut off differs, the place does not
        a.marco = frame;
        // Places run row by row from the upper left. Place 6 is the third column of the second
        // row: 10 + 20 × 2 = 50 and 10 + 38.5 = 48.5.
        for (a.posicion = 1; a.posicion <= 9; ++a.posicion) {
            EXPECT_NEAR(corner(area).x, 10 + 20 * ((a.posicion - 1) % 3), 1e-9);
            EXPECT_NEAR(corner(area).y, 10 + 38.5 * ((a.posicion - 1) / 3), 1e-9);
        }
        a.posicion = 9;
        // 30 m take 300 mm, so the free width is negative; even a place on the right then starts
        // at the left margin.
        EXPECT_NEAR(corner(Box({0, 0}, {30, 20})).x, 10, 1e-9) << "wider than the paper";
        const QRectF printed = printing::sheetOf(Planea(a, area, {}, 1).papel, {}).printed;
        // With a frame the whole sheet width is printed, since the frame reaches beyond the area;
        // without one the print is cut to the area's 150 mm.
        EXPECT_NEAR(printed.width(), frame ? 210 : 150, 1e-9);
    }
}

TEST(Hoja, FitsTheAreaAndTellsTheScale) {
    AjustesImpresion a = enPlano();
    a.ajustar = true;
    // 38 m on 190 free millimetres make exactly 1/200. The area lies away from the origin so that
    // a forgotten offset would show.
    const Plano plano = Planea(a, Box({100, 100}, {138, 101}), {}, 1);
    EXPECT_EQ(plano.escala, "1/200.00");
    // The plan already holds the fitted scale, so sheetOf mustn't fit a second time.
    EXPECT_FALSE(plano.papel.fit);
    const printing::Sheet sheet = printing::sheetOf(plano.papel, {});
    EXPECT_NEAR(sheet.toPaper({100, 100}).x, 10, 1e-9);
    EXPECT_NEAR(sheet.toPaper({138, 100}).x, 200, 1e-9);
    a.papel.right = 30;
    a.papel.bottom = 40;
    // Unequal margins show that both sides are subtracted: 210 − 10 − 30 = 170 mm for 34 m. The
    // other extent is tiny in both cases, so that one direction alone decides.
    EXPECT_EQ(Planea(a, Box({0, 0}, {34, 1}), {}, 1).escala, "1/200.00") << "wide: 170 mm are free";
    EXPECT_EQ(Planea(a, Box({0, 0}, {1, 49.4}), {}, 1).escala, "1/200.00") << "high: 247 mm";
}

// In a paper layout the items lead to frame and title block; the texts in it go along.
TEST(Marco, StaysInALayoutWithItsTexts) {
    Document document;
    Layout page{.name = "Planta"};
    const LayoutId id = document.add(page);
    const SpaceId space = document.layouts()[id].space;
    BlockId title = document.defineBlock("CAJETIN", {}, {Entity{.shape = Rectangle{{-36, 0}, 36, 10}}});

    AjustesImpresion a = enPlano();
    a.modelo = false;
    a.cajetin.bloque = "CAJETIN";
    // Filled by the first application and handed on to the later ones, which find the old frame
    // and title block through it.
    Puestos placed;
    const auto apply = [&] {
        Plano plano = Planea(a, {}, bloque, 1);
        // Planea knows the title block by its extents alone, so the definition has to be set
        // before the plan is applied.
        plano.cajetin->block = title;
        AplicaPlano(document, id, plano, placed);
        GuardaAjustes(document, id, a, placed);
        return *document[placed.cajetin].as<Insert>();
    };
    const Insert before = apply();
    // Layout coordinates are paper millimetres: 210 − 10 from the left and 10 from the bottom,
    // scaled by 180 / 36 = 5 and 75 / 10 = 7.5.
    EXPECT_EQ(before.position, (Point{200, 10}));
    EXPECT_EQ(before.xScale, 5);
    EXPECT_EQ(before.yScale, 7.5);
    // Exactly the middle of the title block, which spans 20 to 200 and 10 to 85.
    Entity field{.shape = Text{"Fecha", {110, 47.5}, 3}};
    field.editProperties([](Properties &p) { p.add("VARKO_ENCAJETIN", 1); });
    const Id text = document.add(field, space);

    EXPECT_EQ(LeePuestos(document, id).marco, placed.marco);
    // From here on record and settings are those read back from the document, as after opening a
    // file again.
    placed = LeePuestos(document, id);
    a = LeeAjustes(document, id, {});
    EXPECT_EQ(a.cajetin.bloque, "CAJETIN");
    EXPECT_TRUE(a.marco && a.cajetin.visible && !a.cajetin.proporcional);
    a.cajetin.ancho = 90;
    a.cajetin.posicion = 7;
    apply();
    EXPECT_EQ(document.entities(space).size(), 3u);
    const Text moved = *document[text].as<Text>();
    // At 90 mm wide in the lower left corner the block spans 10 to 100, so its middle is 55. The
    // height hasn't changed, hence the text keeps y and height, while its width factor halves with
    // the block.
    EXPECT_NEAR(moved.position.x, 55, 1e-9);
    EXPECT_NEAR(moved.position.y, 47.5, 1e-9);
    EXPECT_NEAR(moved.height, 3, 1e-9);
    EXPECT_NEAR(moved.widthFactor, 0.5, 1e-6);
    title = document.defineBlock("OTRO", {}, {Entity{.shape = Rectangle{{-36, 0}, 36, 10}}});
    a.cajetin.posicion = 9;
    apply();
    EXPECT_EQ(document[text].as<Text>()->position, moved.position) << "another title block leaves it there";

    a.marco = false;
    AplicaPlano(document, id, Planea(a, {}, bloque, 1), placed);
    GuardaAjustes(document, id, a, placed);
    // Only the text remains: without the frame the title block goes too, although it is still set
    // visible.
    EXPECT_EQ(document.entities(space).size(), 1u);
    EXPECT_FALSE(document.layouts()[id].properties.has(u"VARKO_MARGEN"));
    EXPECT_FALSE(document.layouts()[id].properties.has(u"VARKO_CAJETIN"));
}

} // namespace
