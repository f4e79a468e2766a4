#include "unidad_dibujo.h"

#include "document/dimension_parts.h"
#include "files/files.h"

#include <QBuffer>
#include <gmock/gmock.h>

using namespace engine;

// A plan with its sheet, from metres to centimetres.
TEST(UnidadDibujo, AllStaysAsLargeInAnotherOne) {
    Document d;
    PonUnidad(d, 0, true);
    const BlockId table = d.defineBlock("Mesa", {1, 0}, {{.shape = Line{{}, {2, 0, 3}}}}),
                  group = d.defineBlock("Comedor", {}, {{.shape = Insert{table, {5, 0}, 2, 2}}}),
                  door = d.defineBlock("VARKO_PU_11_70_30_725_90", {}, {{.shape = Line{{}, {0.725, 0}}}}),
                  title = d.defineBlock("Cajetín", {}, {{.shape = Line{{}, {180, 0}}}});
    const Id inserted = d.add(Insert{group, {1, 1}});
    d.add(Insert{door, {3, 3}});
    const Box before = d.extents(d.model());
    const SpaceId paper = d.layouts()[d.add(Layout{.name = "Lámina"})].space;
    const Id window = d.add(Viewport{.width = 100, .height = 100, .viewCentre = {4, 4}, .scale = 10}, paper),
             frame = d.add(Insert{title}, paper), small = d.add(Insert{table, {}, 10, 10}, paper),
             beside =
                 d.add(Dimension{.style = d.current().dimensionStyle, .first = {90, 0}, .second = {90, 40}}, paper);

    d.change(d.layouts().at(0).id, [](Layout &model) {
        model.properties.set({etiqueta::VentanaImpresa + '3', Property::Real, 12.5});
        model.properties.set({etiqueta::EscalaImpresa, Property::Text, QString("1=0,05")});
    });

    ConvierteUnidad(d, 1);
    EXPECT_EQ(UnidadDe(d), 1);
    const Box after = d.extents(d.model());
    EXPECT_NEAR(after.min.x, 100 * before.min.x, 1e-9);
    EXPECT_NEAR(after.max.x, 100 * before.max.x, 1e-9);
    EXPECT_EQ(d[inserted].as<Insert>()->xScale, 1);
    EXPECT_EQ(d.entities(d.blocks()[table].space).front()->as<Line>()->end, (Point{200, 0, 300}));
    EXPECT_TRUE(d.blocks().find(u"VARKO_PU_11_7000_3000_72500_90"));

    const Properties &print = d.layouts().at(0).properties;
    EXPECT_EQ(print.find(etiqueta::VentanaImpresa + '3')->real(), 1250);
    EXPECT_EQ(print.find(etiqueta::EscalaImpresa)->text(), "1=5");

    EXPECT_NEAR(d[window].as<Viewport>()->scale, 0.1, 1e-12);
    EXPECT_EQ(d[window].as<Viewport>()->viewCentre, (Point{400, 400}));
    EXPECT_EQ(d[frame].as<Insert>()->xScale, 1);
    EXPECT_EQ(d.entities(d.blocks()[title].space).front()->as<Line>()->end, (Point{180, 0}));
    EXPECT_NEAR(d[small].as<Insert>()->xScale, 0.1, 1e-12); // the block has grown for the model
    EXPECT_EQ(measuredText(d, *d[beside].as<Dimension>()), "40.00");
}

// A view that others named shows the same part of the plan.
TEST(UnidadDibujo, ViewsOfOthersGoAlong) {
    const QByteArray view =
        "0\nVIEW\n100\nAcDbViewTableRecord\n2\nCocina\n70\n0\n40\n3000\n10\n4000\n20\n2500\n41\n5000\n"
        "11\n0\n21\n0\n31\n1\n42\n50\n";
    const files::Loaded read = files::dxf::read("0\nSECTION\n2\nHEADER\n9\n$ACADVER\n1\nAC1015\n9\n$INSUNITS\n70\n4\n"
                                                "0\nENDSEC\n0\nSECTION\n2\nTABLES\n0\nTABLE\n2\nVIEW\n70\n1\n" +
                                                view + "0\nENDTAB\n0\nENDSEC\n0\nEOF\n");
    ConvierteUnidad(*read.document, 0);
    QBuffer file;
    file.open(QIODevice::ReadWrite);
    ASSERT_TRUE(files::dxf::write(*read.document, file));
    const QString written = QString::fromLatin1(file.data()).simplified().section("AcDbViewTableRecord", 1);
    EXPECT_THAT(written.toStdString(), testing::HasSubstr("40 3.0 10 4.0 20 2.5 41 5.0"));
}
