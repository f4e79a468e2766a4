// What other programs draw, in the smallest files that have it.
#include "document/dimension_parts.h"
#include "document/entity_count.h"
#include "files/files.h"
#include "geometry/curves.h"

#include <QBuffer>
#include <QDataStream>
#include <gtest/gtest.h>

namespace engine::files {
namespace {

// Wraps the pieces in the smallest DXF that has both sections. Both arguments must be whole pairs
// of code and value, each ending in a line break, because the next piece starts with its own code
// 0. There is no header, so neither a version nor a unit is stated.
Loaded read(const QByteArray &entities, const QByteArray &blocks = {}) {
    return dxf::read("0\nSECTION\n2\nBLOCKS\n" + blocks + "0\nENDSEC\n0\nSECTION\n2\nENTITIES\n" + entities +
                     "0\nENDSEC\n0\nEOF\n");
}

// Carries a document through the writer and back through the reader, so a test can see what
// survives both. What the writer reports as lost isn't looked at here.
Loaded again(const Document &document) {
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    EXPECT_TRUE(dxf::write(document, file));
    return dxf::read(file.data());
}

// Gives a copy of the first shape in the model, which stays valid when the loaded document is
// gone. An empty model or another kind of shape fails the test but returns S{}, since ASSERT_TRUE
// can't be used in a function that returns a value.
template <class S>
S first(const Loaded &loaded) {
    const auto &all = loaded.document->entities(loaded.document->model());
    const S *shape = all.empty() ? nullptr : all.front()->as<S>();
    EXPECT_TRUE(shape);
    return shape ? *shape : S{};
}

TEST(Foreign, ADimensionsBlockLeavesOthersAlone) {
    Document document;
    // DXF keeps the picture of a dimension in a block with a name like *D1. Here that name already
    // belongs to a block with a circle, which an insert uses, while a real dimension stands beside
    // it.
    const BlockId block = document.defineBlock("*D1", {}, {Entity{.shape = Circle{{}, 1}}});
    document.add(Insert{block, {}});
    document.add(Dimension{.first = {0, 0}, .second = {4, 0}, .line = {2, 1}});
    // Two rounds, because a picture block wrongly kept by the first reading would only collide or
    // pile up in the second writing.
    const Loaded once = again(document), twice = again(*once.document);
    const Document &d = *twice.document;
    ASSERT_TRUE(d.blocks().find(u"*D1"));
    EXPECT_EQ(d.entities(d.blocks().find(u"*D1")->space).size(), 1u);
    EXPECT_EQ(d.blocks().count(), document.blocks().count());
}

TEST(Foreign, ConstructionLinesCrossAllAndCountForNothing) {
    Loaded loaded = read(
        "0\nLINE\n8\n0\n10\n0\n20\n0\n11\n8\n21\n6\n0\nXLINE\n5\nA1\n8\n0\n100\nAcDbXline\n10\n1\n20\n1\n"
        "30\n0\n11\n0\n21\n1\n31\n0\n0\nRAY\n5\nA2\n8\n0\n100\nAcDbRay\n10\n2\n20\n2\n30\n0\n11\n1\n21\n0\n31\n0\n");
    Document &d = *loaded.document;
    EXPECT_EQ(d.extents(d.model()), Box({0, 0}, {8, 6}));
    // Group 5 holds the handle in hexadecimal, and it becomes the id.
    const Id line{0xA1}, ray{0xA2};
    // The XLINE passes through (1, 1) with direction (0, 1), so it is met at x = 1 however far
    // down. The RAY starts at (2, 2) towards +x: it is met at x = 1e6, but not at x = -50, behind
    // its start.
    EXPECT_EQ(d.at({1, -1e6}, 0.1), std::vector{line});
    EXPECT_EQ(d.at({1e6, 2}, 0.1), std::vector{ray});
    EXPECT_TRUE(d.at({-50, 2}, 0.1).empty());
    // Moved by 4, the line stands at x = 5, and it must be found there after a round through the
    // file, under its old id.
    d.change(line, [](Entity &e) { e = transformed(e, Transform::move({4, 0})); });
    EXPECT_EQ(again(d).document->at({5, 1e5}, 0.1), std::vector{line}) << "moved, it is written where it is";
}

TEST(Foreign, WhatWasMovedIsWrittenWhereItIs) {
    Loaded loaded = read("0\nLEADER\n5\nA1\n8\n0\n100\nAcDbEntity\n100\nAcDbLeader\n71\n0\n72\n0\n76\n2\n10\n0\n20\n0\n"
                         "30\n0\n10\n4\n20\n0\n"
                         "30\n0\n211\n1\n221\n0\n231\n0\n");
    Document &d = *loaded.document;
    // The points (0, 0) and (4, 0) move to (10, 0) and (14, 0), and the quarter turn about the
    // origin brings them to (0, 10) and (0, 14). The order matters: turned first, they would end
    // elsewhere.
    for (const Transform &by : {Transform::move({10, 0}), Transform::rotate({}, pi / 2)})
        d.change(Id{0xA1}, [&](Entity &e) { e = transformed(e, by); });
    const Foreign leader = first<Foreign>(again(d));
    ASSERT_EQ(leader.lines.at(0).size(), 2u);
    EXPECT_LT(distance(leader.lines[0][0], {0, 10}), 1e-9);
    EXPECT_LT(distance(leader.lines[0][1], {0, 14}), 1e-9);
    EXPECT_EQ(d.entities(d.model()).size(), 1u);
}

TEST(Foreign, AMovedSolidIsLeftOutAndThatIsSaid) {
    Loaded loaded = read("0\n3DSOLID\n5\nA1\n8\n0\n100\nAcDbEntity\n100\nAcDbModelerGeometry\n70\n1\n1\nolni\n");
    // Tells whether the geometry of the solid is in the written file, and how many losses the
    // writer reported. Untouched, the solid goes back with no message; moved by 1, it is absent
    // and one message stands for it.
    const auto kindsWritten = [&] {
        QBuffer file;
        file.open(QIODevice::WriteOnly);
        std::vector<Loaded::Message> lost;
        EXPECT_TRUE(dxf::write(*loaded.document, file, {}, &lost));
        return std::pair(file.data().contains("AcDbModelerGeometry"), lost.size());
    };
    EXPECT_EQ(kindsWritten(), std::pair(true, std::size_t(0)));
    loaded.document->change(Id{0xA1}, [](Entity &e) { e = transformed(e, Transform::move({1, 0})); });
    EXPECT_EQ(kindsWritten(), std::pair(false, std::size_t(1)));
}

// Another program may have changed the unit that we noted beside the stated one.
TEST(Foreign, TheStatedUnitCounts) {
    Document centimetres;
    centimetres.changeSettings([](Settings &s) { s.realUnits = 2; });
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    ASSERT_TRUE(dxf::write(centimetres, file));
    QByteArray data = file.data();
    EXPECT_EQ(dxf::read(data).document->settings().realUnits, 2);
    // Looks for the variable, then for its group code 70, then for the 5 that stands for
    // centimetres. Each step starts where the last one ended, so an earlier 5 or 70 in the file
    // isn't hit.
    const qsizetype stated = data.indexOf('5', data.indexOf("70", data.indexOf("$INSUNITS")));
    // The stated unit wins where it is 4 or 1, millimetres or inches. With 9 or 0 the result stays
    // 2, the unit with which the document was saved.
    for (const auto &[code, unit] : {std::pair{'4', 3}, {'1', 5}, {'9', 2}, {'0', 2}}) {
        data[stated] = code;
        EXPECT_EQ(dxf::read(data).document->settings().realUnits, unit) << code;
    }
}

// Programs leave a picture of what only they know.
TEST(Foreign, ObjectsOfOtherProgramsAreShownByTheirPicture) {
    QByteArray picture;
    QDataStream to(&picture, QIODevice::WriteOnly);
    // QDataStream writes big-endian unless told otherwise.
    to.setByteOrder(QDataStream::LittleEndian);
    // The sizes must agree with what follows: three numbers of 4 bytes and six doubles of 8 make
    // the 60 of the record, and the two numbers before it bring the whole to 68, which group 160
    // repeats.
    to << quint32(68) << quint32(1) << quint32(60) << quint32(6) << quint32(2); // a line of two points
    for (const double x : {1., 2., 0., 5., 2., 0.})
        to << x;
    const QByteArray hex = picture.toHex().toUpper();
    // The picture is split after 40 hex digits, which are its first 20 bytes, so the reader has to
    // join the 310 groups. The 310 after group 161 is other data and must not be added to the
    // picture.
    const auto object = [&](const QByteArray &content) {
        return "0\nACAD_PROXY_"
               "ENTITY\n5\n2B\n100\nAcDbEntity\n8\nMUROS\n100\nAcDbProxyEntity\n90\n498\n91\n521\n70\n0\n160\n68\n310"
               "\n" +
               content.first(40) + "\n310\n" + content.sliced(40) + "\n161\n8\n310\nFF\n";
    };
    const Loaded loaded = read(object(hex));
    ASSERT_EQ(loaded.messages.size(), 1u);
    EXPECT_EQ(loaded.messages[0].problem, Loaded::Problem::Redrawn) << "it stays a polyline";
    const Polyline wall = first<Polyline>(loaded);
    ASSERT_EQ(wall.vertices.size(), 2u);
    EXPECT_EQ(wall.vertices[1].at, (Point{5, 2}));
    EXPECT_EQ(loaded.document->layers()[loaded.document->find(Id{0x2B})->layer].name, "MUROS");
    // 100 hex digits are 50 bytes of the 68 announced. The second point starts at byte 44, so the
    // cut goes through it.
    EXPECT_EQ(read(object(hex.first(100))).messages.size(), 1u) << "cut off, it shows nothing, and says so";
}

// These go back as polylines and as an area of one colour.
TEST(Foreign, WhatBecomesSimplerIsSaid) {
    // Of degree 1 with the knots 0 0 1 1, this curve is the straight line from (0, 0) to (3, 4),
    // so an exact result has just two vertices.
    const QByteArray curve =
        "100\nAcDbSpline\n70\n8\n71\n1\n40\n0\n40\n0\n40\n1\n40\n1\n10\n0\n20\n0\n30\n0\n10\n3\n20\n4\n30\n0\n";
    // In the POLYLINE the vertex with flag 16 is a control point of the frame, and (1, 9) must not
    // appear; those with flag 8 lie on the curve. The HATCH has a gradient from colour 5 to colour
    // 2, of which the first is kept.
    const Loaded drawing =
        read("0\nSPLINE\n8\n0\n" + curve + "0\nHELIX\n8\n0\n" + curve +
             "100\nAcDbHelix\n90\n29\n10\n0\n20\n0\n30\n0\n11\n1\n21\n0\n31\n0\n40\n1\n41\n3\n42\n1\n"
             "0\nPOLYLINE\n8\n0\n70\n4\n0\nVERTEX\n8\n0\n70\n16\n10\n1\n20\n9\n0\nVERTEX\n8\n0\n70\n8\n10\n0\n20\n0\n0"
             "\nVERTEX\n8\n0\n70\n8\n10\n3\n20\n4\n0\nSEQEND\n"
             "0\nHATCH\n8\n0\n10\n0\n20\n0\n30\n0\n2\nSOLID\n70\n1\n71\n0\n91\n1\n92\n2\n72\n0\n73\n1\n93\n3\n10\n0\n20"
             "\n0\n10\n1\n"
             "20\n0\n10\n1\n20\n1\n97\n0\n75\n0\n76\n1\n98\n0\n450\n1\n451\n0\n453\n2\n463\n0\n63\n5\n421\n255\n463\n1"
             "\n63\n2\n");
    QStringList simpler;
    for (const Loaded::Message &message : drawing.messages)
        if (message.problem == Loaded::Problem::Redrawn) simpler += message.detail;
    // One message for each entity, in the order of the file.
    EXPECT_EQ(simpler, QStringList({"SPLINE", "HELIX", "POLYLINE", "GRADIENT"}));
    const std::vector<EntityPtr> &all = drawing.document->entities(drawing.document->model());
    ASSERT_EQ(all.size(), 4u);
    for (int i = 0; i < 3; ++i) {
        const std::vector<Vertex> &line = all[std::size_t(i)]->as<Polyline>()->vertices;
        EXPECT_EQ(line.size(), 2u);
        EXPECT_EQ(line.back().at, (Point{3, 4}));
    }
    EXPECT_EQ(all[3]->as<Hatch>()->fill->color, 5);
}

TEST(Foreign, TextsAndColoursAreAsTheirFileSays) {
    // 33554559 is 0x0200007F, an alpha of 127 out of 255. The line comes first in the file but
    // must be last in the model, above the area that would otherwise cover it.
    const Loaded shining =
        read("0\nLINE\n5\nA1\n8\n0\n10\n0\n20\n0\n11\n2\n21\n2\n0\nSOLID\n5\nA2\n8\n0\n440\n33554559\n10\n0\n20\n0\n"
             "11\n2\n21\n0\n12\n0\n22\n2\n13\n2\n23\n2\n");
    EXPECT_TRUE(shining.document->entities(shining.document->model()).back()->as<Line>()) << "seen through the area";
    QBuffer file;
    file.open(QIODevice::WriteOnly);
    ASSERT_TRUE(dxf::write(*shining.document, file));
    // AcDbTrace is the subclass that DXF uses for SOLID, so the area returns as the entity it was.
    EXPECT_TRUE(file.data().contains("AcDbTrace") && !file.data().contains("AcDbHatch")) << "it goes back as it was";

    // Alignment 5 fits the text between its two points, here from x = 0 to x = 30, whatever width
    // the letters have by themselves. The document that follows serves to measure it.
    const Text fitted =
        first<Text>(read("0\nTEXT\n8\n0\n10\n0\n20\n0\n30\n0\n40\n2\n1\nPlanta\n72\n5\n11\n30\n21\n0\n31\n0\n"));
    Document d;
    const EntityPtr text = d.find(d.add(fitted));
    EXPECT_NEAR(d.box(*text).max.x, 30, 1e-3);

    // Flag 2 of group 71 mirrors the text, so from x = 9 it extends towards smaller x; half a unit
    // is left as tolerance.
    const Loaded mirrored = read("0\nTEXT\n8\n0\n10\n9\n20\n0\n30\n0\n40\n2\n1\nPlanta\n71\n2\n");
    EXPECT_LT(mirrored.document->extents(mirrored.document->model()).max.x, 9.5) << "it runs to the left";

    const auto lines = [](const char *content) {
        return read("0\nMTEXT\n8\n0\n62\n3\n10\n0\n20\n0\n30\n0\n40\n0.5\n1\n" + QByteArray(content) + "\n");
    };
    // The codes hold for the whole text, so they move to the entity: colour 1 replaces the 3 of
    // group 62, and the height becomes 0.5 * 2 = 1.
    const Loaded red = lines("{\\C1;\\H2x;rojo}");
    const Entity whole = *red.document->entities(red.document->model()).at(0);
    EXPECT_EQ(whole.color, 1);
    EXPECT_EQ(whole.as<MultilineText>()->text.height, 1);
    EXPECT_FALSE(whole.as<MultilineText>()->looks) << "it can be given another colour";
    // The first number of each look is an index into the text without codes: "rojas" starts at 4,
    // "y grandes" at 10, " y " at 19 and "las" at 22. Heights are factors of the text's own, so
    // 0.75 / 0.5 = 1.5. The closing brace ends all that was set within it, so the look at 19 is
    // bare and the 2x after it gives 2, not 3.
    EXPECT_EQ(*first<MultilineText>(
                   lines("Las {\\fArial|b1;\\C1;rojas \\H0.75;\\Ly grandes} y \\H2x;\\W0.7;las dem\\U+00E1s"))
                   .looks,
              (std::vector<LetterLook>{{4, 1, 0, 1, TextStyle::Bold, "Arial"},
                                       {10, 1.5, 0, 1, TextStyle::Bold | TextStyle::Underline, "Arial"},
                                       {19},
                                       {22, 2, 0.7f}}));

    // Stacked text becomes one line. The fraction gets a space after the 3, or it would read 31/2;
    // a raised 2 becomes the character for a square, and a lowered one stays a plain digit.
    EXPECT_EQ(first<MultilineText>(lines("3\\S1/2;\" 8 m\\S2^ ; 5\\S+0.1^ -0.2; H\\S^ 2;O")).text.string,
              u"3 1/2\" 8 m\u00b2 5+0.1/-0.2 H2O");
    EXPECT_EQ(first<MultilineText>(lines("{\\C1sin \\H0.5xcubrir}: 12")).text.string, u"sin cubrir: 12")
        << "codes without their semicolon";

    // The normal points to -z, so the text is seen from behind, and its direction is -x. Turned to
    // the front it has no rotation, but it still takes up the same place, which makes left
    // alignment right.
    const Text fromBehind =
        first<MultilineText>(read("0\nMTEXT\n8\n0\n10\n9\n20\n5\n40\n1\n71\n1\n1\nAseo\n210\n0\n220\n"
                                  "0\n230\n-1\n11\n-1\n21\n0\n31\n0\n"))
            .text;
    EXPECT_EQ(fromBehind.horizontal, HAlign::Right) << "it stands on the left of its point, and can be read";
    // A full turn is as good as none, and remainder brings both to 0.
    EXPECT_NEAR(std::remainder(fromBehind.rotation, 2 * pi), 0, 1e-9);

    // Turned by 90 degrees, with a background to hide what is below. That becomes an entity of its
    // own, which must come before the text or it would cover the letters.
    const Loaded hiding =
        read("0\nMTEXT\n8\n0\n10\n0\n20\n0\n30\n0\n40\n1\n71\n7\n1\nAseo\n50\n90\n90\n3\n45\n1.2\n63\n256\n");
    const std::vector<EntityPtr> &below = hiding.document->entities(hiding.document->model());
    ASSERT_EQ(below.size(), 2u);
    EXPECT_TRUE(below[0]->as<Polyline>()->fill->mask && below[1]->as<MultilineText>());
    const Box hidden = hiding.document->box(*below[0]), letters = hiding.document->box(*below[1]);
    // With a height of 1 and a border factor of 1.2 the margin is 0.2 on each side, 0.4 together,
    // within the 0.5 allowed.
    EXPECT_TRUE(hidden.contains(letters) && hidden.height() > hidden.width() && hidden.width() < letters.width() + 0.5);

    // Group 72 is 1 for a leader that is a spline; only three points are in the file.
    const Foreign leader = first<Foreign>(
        read("0\nLEADER\n8\n0\n71\n0\n72\n1\n10\n0\n20\n0\n30\n0\n10\n4\n20\n4\n30\n0\n10\n8\n20\n0\n30\n0\n"));
    EXPECT_GT(leader.lines.at(0).size(), 8u) << "a curve";
}

TEST(Foreign, ColumnsOfATextStandBesideOneAnother) {
    // The groups after 101 belong to the embedded object and reuse codes: the 71 there is not the
    // alignment. Columns are 5 wide with a gap of 1, so they start at x = 2, 8 and 14. Two lines
    // fit into the height of 1.4, so c flows into the second column, and \N sends d to the third.
    const Loaded loaded =
        read("0\nMTEXT\n8\n0\n10\n2\n20\n9\n40\n0.5\n71\n1\n1\n{\\C1;a\\Pb\\Pc}\\Nd\n101\nEmbedded Object\n"
             "41\n1.4\n42\n17\n43\n1.4\n71\n2\n72\n0\n44\n5\n45\n1\n73\n1\n");
    std::vector<std::tuple<QString, Point, int>> columns;
    for (const EntityPtr &entity : loaded.document->entities(loaded.document->model()))
        columns.emplace_back(entity->as<MultilineText>()->text.string, entity->as<MultilineText>()->text.position,
                             entity->color);
    // The colour set within the braces has to last across the break into the second column, but
    // not reach d.
    EXPECT_EQ(columns, (std::vector<std::tuple<QString, Point, int>>{
                           {"a\nb", {2, 9}, 1}, {"c", {8, 9}, 1}, {"d", {14, 9}, colorByLayer}}));
    EXPECT_EQ(loaded.messages.size(), 1u) << "they are one no more, and that is said";
}

TEST(Foreign, HatchesLeaveIslandsAndTextsFree) {
    // The bits of group 92. Each value has bit 2, for a polyline, which is how path writes them; 8
    // marks the box of a text and 16 an outermost island.
    enum { Outline = 7, Island = 22, AroundText = 10 };
    const auto path = [](int flags, double left, double bottom, double right, double top) {
        QByteArray groups = "92\n" + QByteArray::number(flags) + "\n72\n0\n73\n1\n93\n4\n";
        // x needs 17 digits: with the default of 6, the 7.200000000000001 below would be written
        // as 7.2, and the island would no longer pass the outline by a rounding error.
        for (const Point corner : Box({left, bottom}, {right, top}).corners())
            groups += "10\n" + QByteArray::number(corner.x, 'g', 17) + "\n20\n" + QByteArray::number(corner.y) + '\n';
        return groups + "97\n0\n";
    };
    const auto area = [&](const QByteArray &paths) {
        const Loaded loaded = read("0\nHATCH\n8\n0\n2\nSOLID\n70\n1\n71\n0\n91\n3\n" + path(Outline, 0, 0, 7.2, 5) +
                                   paths + "75\n0\n76\n1\n98\n0\n");
        double sum = 0;
        for (const EntityPtr &entity : loaded.document->entities(loaded.document->model()))
            sum += curves::area(curves::visible(entity->as<Hatch>()->loops, 1e-3));
        return sum;
    };
    // The outline has 7.2 * 5 = 36. The island takes 3.1 * 3 = 9.3 from it.
    EXPECT_NEAR(area(path(Island, 4.1, 1, 7.200000000000001, 4)), 26.7, 1e-5) << "it touches the outline";
    // The island takes 4 * 3 = 12. The text box lies within it and must change nothing; counted as
    // a change from empty to filled, it would give 2 back. Alone, in the next check, it takes 2
    // from the 36.
    EXPECT_NEAR(area(path(Island, 1, 1, 5, 4) + path(AroundText, 2, 2, 4, 3)), 24, 1e-5) << "the name of a room";
    EXPECT_NEAR(area(path(AroundText, 2, 2, 4, 3)), 34, 1e-5);
}

TEST(Foreign, WhatHoldsNothingThatCanBeDrawnIsNamed) {
    // Group 340 points to the handle FF, which no object in the file has.
    const Loaded loaded = read("0\nIMAGE\n8\n0\n10\n0\n20\n0\n11\n1\n21\n0\n13\n9\n23\n9\n340\nFF\n");
    ASSERT_EQ(loaded.messages.size(), 1u);
    EXPECT_EQ(loaded.messages[0].detail, "IMAGE") << "nothing says which picture it is";
}

// Over a viewport at 1/50 a dimension may be tied to the model, or its style has a factor for sheets alone.
TEST(Foreign, DimensionsOnSheetsMeasureTheModel) {
    // The points are always 80 apart; what varies is the factor of the style (144), the stored
    // measurement (42) and whether the dimension is on a sheet (67).
    const auto said = [](const char *factor, const char *measured, const char *paper) {
        const QByteArray drawing =
            QByteArray("0\nSECTION\n2\nTABLES\n0\nTABLE\n2\nDIMSTYLE\n0\nDIMSTYLE\n105\nB1\n2\nA\n271\n2\n144\n") +
            factor + "\n0\nENDTAB\n0\nENDSEC\n0\nSECTION\n2\nENTITIES\n0\nDIMENSION\n5\nA1\n8\n0\n67\n" + paper +
            "\n3\nA\n70\n1\n10\n0\n20\n9\n13\n0\n23\n0\n14\n80\n24\n0\n42\n" + measured + "\n0\nENDSEC\n0\nEOF\n";
        const Loaded loaded = dxf::read(drawing);
        return measuredText(*loaded.document, *(*loaded.document)[Id{0xA1}].as<Dimension>());
    };
    EXPECT_EQ(said("1", "80", "1"), "80.00");
    // The stored 4 differs from the distance of 80 and is taken as it is, for a dimension tied to
    // the model.
    EXPECT_EQ(said("1", "4", "1"), "4.00");
    // A negative factor counts on sheets alone: 80 * 0.05 = 4 there, and 80 in the model, as the
    // next line checks.
    EXPECT_EQ(said("-0.05", "80", "1"), "4.00");
    EXPECT_EQ(said("-0.05", "80", "0"), "80.00");
    // The stored 4 already includes the factor; applied again, it would give 0.20.
    EXPECT_EQ(said("0.05", "4", "1"), "4.00");
}

// Libraries write a name that their file does not explain.
TEST(Foreign, TheStyleInUseIsOneThatHasSizes) {
    const Loaded loaded =
        dxf::read("0\nSECTION\n2\nHEADER\n9\n$INSUNITS\n70\n4\n9\n$DIMSTYLE\n2\nISO-25\n0\nENDSEC\n0\nEOF\n");
    const Document &d = *loaded.document;
    // The header names ISO-25, but there is no table of styles, so the current one must be a style
    // that the document really has.
    const DimensionStyle &style = d.dimensionStyles()[d.current().dimensionStyle];
    EXPECT_EQ(style.name, "VDDIM_DEFAULT");
    EXPECT_DOUBLE_EQ(style.textHeight, 150) << "a plan in millimetres";
}

TEST(Foreign, DimensionsSayWhatTheirFileSays) {
    // The style asks for two decimals without trailing zeros, with character 44, a comma, before
    // them, and puts "cm" after the number: 6.50 becomes "6,5 cm". The second dimension overrides
    // the suffix and takes character 46, a point.
    const QByteArray style = "0\nSECTION\n2\nTABLES\n0\nTABLE\n2\nDIMSTYLE\n0\nDIMSTYLE\n105\nB1\n2\nCM\n3\n<> "
                             "cm\n78\n8\n271\n2\n278\n44\n"
                             "0\nENDTAB\n0\nENDSEC\n",
                     dimension =
                         "0\nDIMENSION\n8\n0\n70\n32\n3\nCM\n10\n0\n20\n1\n13\n0\n23\n0\n14\n6.5\n24\n0\n50\n0\n",
                     own = "1001\nACAD\n1000\nDSTYLE\n1002\n{\n1070\n3\n1000\n\n1070\n278\n1070\n46\n1002\n}\n";
    Loaded loaded =
        dxf::read(style + "0\nSECTION\n2\nENTITIES\n" + dimension + dimension + own + "0\nENDSEC\n0\nEOF\n");
    // The first round checks the reader, the second what the writer made of both dimensions.
    for (int round = 0; round < 2; ++round, loaded = again(*loaded.document)) {
        const Document &d = *loaded.document;
        QStringList texts;
        for (const EntityPtr &entity : d.entities(d.model()))
            texts += measuredText(d, *entity->as<Dimension>());
        EXPECT_EQ(texts, QStringList({"6,5 cm", "6.5"}));
    }
}

// A style may say all its sizes for paper, and how much larger they are drawn.
TEST(Foreign, OwnSizesOfDimensionsStayInAScaledStyle) {
    Loaded loaded = dxf::read(
        "0\nSECTION\n2\nHEADER\n9\n$ACADVER\n1\nAC1015\n0\nENDSEC\n0\nSECTION\n2\nTABLES\n0\nTABLE\n2\nDIMSTYLE\n0\n"
        "DIMSTYLE\n105\nB1\n100\nAcDbDimStyleTableRecord\n2\nCIEN\n40\n100\n140\n2.5\n47\n0."
        "3\n0\nENDTAB\n0\nENDSEC\n0\n"
        "SECTION\n2\nENTITIES\n0\nDIMENSION\n5\nA1\n8\n0\n3\nCIEN\n70\n32\n14\n5000\n24\n0\n1001\nACAD\n1000\nDSTYLE\n1"
        "002\n{"
        "\n1070\n140\n1040\n5\n1002\n}\n0\nENDSEC\n0\nEOF\n");
    // The style gives 2.5 * 100 = 250, and the dimension's own height 5 * 100 = 500. Both must
    // stay the same when written and read again, without being scaled twice.
    for (int round = 0; round < 3; ++round, loaded = again(*loaded.document)) {
        const Document &d = *loaded.document;
        const Dimension &dimension = *d[Id{0xA1}].as<Dimension>();
        EXPECT_EQ(dimension.own->textHeight, 500);
        EXPECT_EQ(d.dimensionStyles()[dimension.style].textHeight, round < 2 ? 250 : 300);
        // Changed after the checks of this round, so the last one expects 300. The dimension's own
        // 500 must not follow its style.
        if (round == 1) // then it is our style, with what we don't know of it
            loaded.document->change(dimension.style, [](DimensionStyle &s) { s.textHeight = 300; });
        QBuffer file;
        file.open(QIODevice::WriteOnly);
        ASSERT_TRUE(dxf::write(d, file));
        // simplified() turns line breaks and padding into single spaces, so a code and its value
        // can be found together.
        EXPECT_TRUE(file.data().simplified().contains(" 47 0.3 ")) << "tolerances stay";
    }
}

// Damaged files have styles without a name, and two blocks of one name.
TEST(Foreign, ANameThatCantBeCostsNothingElse) {
    // The three entities with an empty style name come before the line, so all four are only there
    // if reading goes on after each.
    const QByteArray
        styles = "0\nTEXT\n8\n0\n10\n0\n20\n0\n40\n1\n1\nAseo\n7\n\n0\nMTEXT\n8\n0\n10\n0\n20\n0\n40\n1\n1\n"
                 "Aseo\n7\n\n0\nDIMENSION\n8\n0\n70\n32\n3\n\n14\n6.5\n24\n0\n1001\nACAD\n1000\nDSTYLE\n1002\n{\n"
                 "1070\n278\n1070\n44\n1002\n}\n",
        line = "0\nLINE\n8\n0\n10\n0\n20\n0\n11\n1\n21\n0\n";
    // Both blocks say that their real name is A/B, and only one can have it. The other keeps the
    // name under which it stands in the file, A_B_2.
    const auto block = [](const QByteArray &name) {
        return "0\nBLOCK\n2\n" + name + "\n1001\nVARKO\n1000\nVARKO:NAME\n1000\nA/B\n0\nENDBLK\n";
    };
    const Loaded loaded = read(styles + line, block("A_B") + block("A_B_2"));
    ASSERT_TRUE(loaded);
    EXPECT_TRUE(loaded.messages.empty());
    EXPECT_EQ(loaded.document->entities(loaded.document->model()).size(), 4u);
    EXPECT_TRUE(loaded.document->blocks().find(u"A/B") && loaded.document->blocks().find(u"A_B_2"));
}

// A block may still have the path from which it once came.
TEST(Foreign, OnlyReferencesShowAnotherFile) {
    // Bit 4 of group 70 marks a reference to another file; the path in group 1 is there in both
    // cases. The result is a copy, since the document is gone when this returns.
    const auto fileOf = [](const QByteArray &flags) {
        const Loaded loaded =
            read({}, "0\nBLOCK\n2\nMESA\n70\n" + flags + "\n10\n0\n20\n0\n1\nC:\\mesa.dwg\n0\nENDBLK\n");
        return again(*loaded.document).document->blocks().find(u"MESA")->file;
    };
    EXPECT_EQ(fileOf("0"), QString());
    EXPECT_EQ(fileOf("4"), "C:\\mesa.dwg");
}

TEST(Foreign, BlocksWithinBlocksAreCounted) {
    QByteArray blocks;
    for (int i = 0; i < 40; ++i) {
        // Left open after code 20, so that the two inserts of each block can end it with 0 and
        // with 1.
        const QByteArray inner = "0\nINSERT\n8\n0\n2\nB" + QByteArray::number(i + 1) + "\n10\n0\n20\n";
        blocks +=
            "0\nBLOCK\n2\nB" + QByteArray::number(i) + "\n10\n0\n20\n0\n" + inner + "0\n" + inner + "1\n0\nENDBLK\n";
    }
    blocks += "0\nBLOCK\n2\nB40\n10\n0\n20\n0\n0\nLINE\n8\n0\n10\n0\n20\n0\n11\n1\n21\n0\n0\nENDBLK\n";
    // Each of 40 blocks holds the next one twice, which makes 2^40 copies of one line, about 1.1 *
    // 10^12. Neither counting nor searching can visit them one by one.
    const Loaded loaded = read("0\nINSERT\n8\n0\n2\nB0\n10\n0\n20\n0\n", blocks);
    const Document &d = *loaded.document;
    EXPECT_GT(entityCount(d, d.model()), mostInBlocks);
    // The copies lie at whole heights from 0 to 40, so this point is in the midst of them but 0.5
    // away from the nearest.
    EXPECT_TRUE(d.at({0.5, 20.5}, 0.1).empty()) << "and none of them is looked for for ever";
}

} // namespace
} // namespace engine::files
