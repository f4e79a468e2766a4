// Closed figures, blocks and layers.
#include "figuras.h"
#include "ajustes.h"
#include "bloques.h"
#include "caras_muro.h"
#include "files/files.h"
#include "geometry/curves.h"
#include "segnales.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

using namespace engine;

TEST(Figuras, HolesInHatches) {
    Document d;
    const auto square = [](double x, double side) {
        return std::vector<Vertex>{{{x, 0}}, {{x + side, 0}}, {{x + side, side}}, {{x, side}}};
    };
    const Id near = d.add(Hatch{{{square(0, 4)}}}), far = d.add(Hatch{{{square(20, 4)}}});
    const LayerId locked = d.add(Layer{.name = "L", .locked = true});
    const Id kept = d.add(Entity{.layer = locked, .shape = Hatch{{{square(0, 4)}}}});
    const Id spared = d.add(Hatch{{{square(0, 4)}}});
    EXPECT_EQ(AbreHuecosTramas(d, std::array{Loop{square(1, 1)}, Loop{square(22, 0.5)}}, spared),
              (std::vector{near, far}));
    EXPECT_NEAR(curves::area(curves::visible(d[near].as<Hatch>()->loops, 0.01)), 15, 1e-6);
    EXPECT_EQ(d[far].as<Hatch>()->loops.size(), 2u);
    EXPECT_EQ(d[spared].as<Hatch>()->loops.size(), 1u);
    EXPECT_EQ(d[kept].as<Hatch>()->loops.size(), 1u);

    // One of which nothing is left goes. What the user cuts comes out without its outline.
    const Id whole = d.add(Hatch{{{square(50, 4)}}}), part = d.add(Hatch{{{square(52, 4)}}});
    RecortaTramas(d, std::array{Loop{square(50, 4)}});
    EXPECT_FALSE(d.find(whole));
    EXPECT_NEAR(SuperficieTrama(d[part].as<Hatch>()->loops), 8, 1e-6);
    EXPECT_FALSE(d[part].as<Hatch>()->fill->outline);
}

TEST(Figuras, OutlinesEncloseTheirFigure) {
    const std::pair<Shape, double> cases[] = {{Circle{{1, 2}, 3}, 9 * pi},
                                              {Arc{{0, 0}, 2, 0, pi}, 2 * pi},
                                              {Arc{{0, 0}, 2, pi / 2, 2 * pi}, 3 * pi + 2},
                                              {Rectangle{{1, 1}, -4, 3, 0.5}, 12},
                                              {Ellipse{{0, 0}, 3, 1, 0.3}, 3 * pi}};
    for (const auto &[shape, area] : cases) {
        const std::optional<Polyline> outline = ContornoDeFigura(shape);
        ASSERT_TRUE(outline && outline->closed);
        EXPECT_NEAR(curves::area(*outline), area, area * 1e-9);
    }
    EXPECT_FALSE(ContornoDeFigura(Line{{0, 0}, {1, 1}}));
}

TEST(Figuras, ZonesAreToldByTheirColour) {
    Entity zone{.color = static_cast<Color>(ajustes.ColorZonaBorrado),
                .shape = Circle{{0, 0}, 1, RellenoZonaBorrado()}};
    EXPECT_TRUE(EsRellenoZonaBorrado(zone));
    zone.as<Circle>()->fill.edit([](Fill &fill) { fill.color = 3; });
    EXPECT_FALSE(EsRellenoZonaBorrado(zone));
    zone.as<Circle>()->fill.edit([](Fill &fill) { fill.color = colorByLayer; });
    EXPECT_TRUE(EsRellenoZonaBorrado(zone));
    zone = {.color = static_cast<Color>(ajustes.ColorZonaBorrado), .shape = Circle{{0, 0}, 1}};
    EXPECT_FALSE(EsRellenoZonaBorrado(zone)) << "not filled";
}

TEST(Bloques, InsertsGoFromEverySpace) {
    Document d;
    const BlockId chair = d.defineBlock("Silla", {}, {}),
                  table = d.defineBlock("Mesa", {}, {Entity{.shape = Insert{chair, {}}}});
    d.add(Insert{chair, {}});
    const Id stays = d.add(Insert{table, {}});
    BorraInsercionesBloque(d, chair);
    EXPECT_EQ(d.ids(d.model()), std::vector{stays});
    EXPECT_FALSE(d.used(chair));
}

// A file may hold a block of its own name; the block made of the file must not hold itself.
TEST(Bloques, FromAFile) {
    QTemporaryDir folder;
    Document file, d;
    file.add(Insert{.block = file.defineBlock("Mesa", {}, {{.shape = Line{{0, 0}, {1, 0}}}})});
    ASSERT_TRUE(files::save(file, folder.filePath("mesa.vdml")));
    const BlockId mesa = CargaBloque(d, folder.filePath("mesa.vdml"));
    ASSERT_TRUE(mesa);
    EXPECT_EQ(d.blocks()[mesa].name, "mesa");
    EXPECT_EQ(d.blocks().count(), 2);
    EXPECT_EQ(CargaBloque(d, folder.filePath("mesa.vdml")), mesa);
    EXPECT_EQ(d.extents(d.blocks()[mesa].space).width(), 1);
    EXPECT_FALSE(CargaBloque(d, folder.filePath("silla.vdml")));
}

TEST(Bloques, NamesOfTheProgram) {
    for (const char *own : {"Mesa", "VARKO_CU_PUERTA", "varko_pu_1", ""})
        EXPECT_TRUE(EsBloqueUsuario(own)) << own;
    for (const char *program : {"VARKO_PU_12", "VDDIM_DEFAULT", "VARKO_ZONAB"})
        EXPECT_FALSE(EsBloqueUsuario(program)) << program;
}

TEST(Bloques, ScaleOfAViewport) {
    Document d;
    d.change(d.activeLayout(), [](Layout &l) { l.print.paperMm = 1000, l.print.drawingUnits = 1; });
    ajustes.UnidadesDibujo = 1; // shown in centimetres, drawn in metres
    EXPECT_EQ(TextoEscalaVentana(d, {.centre = {}, .width = 1, .height = 0.5, .viewCentre = {}, .scale = 0.02}),
              "1/50.00");
    ajustes = {};
}

TEST(Segnales, BlocksOfOlderDrawingsBecomePoints) {
    Document d;
    const BlockId block = d.defineBlock("SENAL", {}, {Entity{.shape = Line{{0, 0}, {1, 0}}}});
    const auto mark = [](Entity e) {
        e.editProperties([](Properties &p) { p.add(etiqueta::Segnal, 0); });
        return e;
    };
    d.add(mark({.shape = Insert{block, {3, 4}}}));
    d.add(Insert{block, {1, 1}});
    ActualizaSegnales(d);
    const auto marks = d.all({.tags = {etiqueta::Segnal}});
    ASSERT_EQ(marks.size(), 1u);
    EXPECT_EQ(d[marks[0]].as<PointMark>()->position, (Point{3, 4}));
    EXPECT_EQ(d.all({.kinds = {Kind::Insert}}).size(), 1u);
}
