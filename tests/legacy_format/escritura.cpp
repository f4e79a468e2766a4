/*
 * Builds small drawings, turns them into the bytes of the VKD format and, in most tests, reads
 * those bytes back into a second Document to compare with the first. written() gives the bytes and
 * again() adds the way back, so a failure there can lie in the writer or in the reader. Other
 * tests stop halfway, at the raw bytes, at one text record or at the list of what was lost. Each
 * test makes its own Document, so their order doesn't matter. Numbers are mostly compared with a
 * tolerance, and the expected values state what the format changes as well as what it keeps.
 */
#include "escritura_vkd.h"

#include "caras_muro.h"
#include "document/dimension_parts.h"
#include "geometry/curves.h"
#include "lectura_vkd.h"
#include "texto_escrito.h"

#include <gmock/gmock.h>

using namespace engine;

namespace {

// The conversion first makes the records of the older format, and only then are these laid out as
// bytes. A test that wants the records or the losses calls Convierte itself.
QByteArray written(const Document &document, bool architecture = true) {
    return vkd::EscribeArchivo(vkd::Convierte(document, architecture).archivo);
}
// The inner call takes a Document and the outer one, another overload, takes bytes. The result
// belongs to the caller, who must keep it while using references to its entities.
std::unique_ptr<Document> again(const Document &document, bool architecture = true) {
    return vkd::Convierte(written(document, architecture)).document;
}

// As it is told in the older format's own tables: code, start, way, pen, layer, heights.
TEST(EscrituraVkd, Bytes) {
    Document d;
    d.add(Entity{.color = 5, .shape = Line{{1, 2}, {4, 6}}});
    // Numbers are floats with the low byte first: 0000803F is 1 and 00008040 is 4. The end is kept
    // as a way from the start, so (1, 2) to (4, 6) gives 1, 2 and then 3, 4. The 28 bytes in hex
    // and 16 zeros make 44, the 11 words of four bytes that the count tells.
    const QByteArray bytes = written(d), line = QByteArray::fromHex("0000803F 0000803F 00000040 00004040 00008040"
                                                                    "00750000 0000803F") +
                                                QByteArray(16, '\0');
    EXPECT_TRUE(bytes.startsWith("VRK4" + QByteArray(60, ' ')));
    const QByteArray count = QByteArray::fromHex("0B000000"), end(8, '\0'); // 11 words; no blocks, and the last word
    EXPECT_TRUE(bytes.endsWith(count + line + end)) << bytes.right(70).toHex().toStdString();
}

// Shapes the format has no record for come back as others, so what is compared is how many
// entities there are and their whole length or area, not the shapes themselves.
TEST(EscrituraVkd, ShapesComeBack) {
    // Without an outline the lined square must come back as one hatch; with one, its sides would
    // be counted too.
    const Fill solid{.kind = Fill::Solid}, lines{.kind = Fill::Lines, .angle = 0.5, .scale = 0.25, .outline = false};
    const std::vector<Vertex> square{{{0, 0}}, {{4, 0}}, {{4, 4}}, {{0, 4}}};
    // The arc from 6 to 1 passes through zero, so it spans 2π - 5 and not 5. The filled circle is
    // measured by area: 36 triangles of ½·2²·sin(π/18) each. The square with a hole has 16 - 1 =
    // 15, and the crossed hatch comes back as two hatches of 16 each, 32 in all.
    const struct {
        Shape shape;
        int count;
        double size; // length, or area of hatches
    } cases[] = {
        {Line{{-1, 2}, {3, 5}}, 1, 5},
        {Arc{{1, 1}, 2, 6, 7}, 1, 2},
        {Arc{{1, 1}, 2, 6, 1}, 1, 2 * (2 * pi - 5)},
        {Circle{{1, 1}, 2}, 1, 4 * pi},
        {Circle{{1, 1}, 2, solid}, 1, 36 * 2 * std::sin(pi / 18)}, // an outline of 36 corners
        {Polyline{{{{0, 0}}, {{3, 0}}, {{3, 4}}}}, 2, 7},
        {Rectangle{{0, 0}, 3, 2, 1}, 4, 10},
        {Polyline{square, true, false, lines}, 1, 16},
        {Hatch{{{square}, {{{{1, 1}}, {{2, 1}}, {{2, 2}}, {{1, 2}}}, true}}, solid}, 1, 15}, // with a hole
        {Hatch{{{square}}, Fill{.kind = Fill::Crossed, .scale = 0.3}}, 2, 32},
        {Ellipse{{0, 0}, 2, 1, 0.3}, 1, 9.6884},
    };
    for (const auto &[shape, count, size] : cases) {
        Document d;
        d.add(shape);
        const auto back = again(d);
        // An assertion and not an expectation, because the next lines dereference the pointer.
        ASSERT_TRUE(back);
        double found = 0;
        // Loops are first resolved to what is really filled, so that a hole is taken off instead
        // of added.
        for (const EntityPtr &e : back->entities(back->model()))
            if (const Hatch *hatch = e->as<Hatch>())
                found += curves::area(curves::visible(hatch->loops, 1e-4));
            else
                found += curves::length(e->shape);
        EXPECT_EQ(back->entities(back->model()).size(), std::size_t(count)) << shape.index();
        EXPECT_NEAR(found, size, 1e-3) << shape.index();
        // The tolerance is wider here since curves may return as corners: with radius 2 and 36
        // sides, the middle of a side lies 2·(1 - cos 5°), about 0.008, inside the circle.
        EXPECT_NEAR(back->extents(back->model()).min.x, d.extents(d.model()).min.x, 2e-2) << shape.index();
    }
}

// New texts have the sizes of the older program's letters. Read back they are lower and wider.
TEST(EscrituraVkd, Texts) {
    Document d;
    const Id text = d.add(Text{.string = "%%c20", .position = {2, 3}, .height = 0.2});
    // The record is looked at before it becomes bytes, as reading back changes height and width
    // again and would hide these values.
    const vkd::Texto record = vkd::EscribeTexto(d, *d[text].as<Text>(), vkd::ClaseTexto::Dibujo);
    // The literal is in two pieces because a hex escape takes all the hex digits that follow; in
    // one piece, the 20 would become part of the escape.
    EXPECT_EQ(record.texto, "\xED"
                            "20");
    EXPECT_FLOAT_EQ(record.y, 3.016f);
    EXPECT_FLOAT_EQ(record.alto, 0.2f);
    // The field holds the bits of a float, so they are reinterpreted, not converted. The width is
    // 0.6 of the height: 0.6 × 0.2 = 0.12.
    EXPECT_FLOAT_EQ(std::bit_cast<float>(record.ancho), 0.12f);
    Text right = *d[text].as<Text>();
    right.horizontal = HAlign::Right;
    const vkd::Texto ends = vkd::EscribeTexto(d, right, vkd::ClaseTexto::Dibujo);
    // Only the alignment differs from the first text, so the left end plus the length must fall on
    // the point where the first one starts.
    EXPECT_FLOAT_EQ(ends.x + ends.largo, record.x) << "a text is kept by its left end";
    d.add(Text{.string = "Jardín", .height = 0.2, .rotation = 0.7, .vertical = VAlign::Middle});
    const auto back = again(d);
    const auto &all = back->entities(back->model());
    ASSERT_EQ(all.size(), 2u);
    const Text &first = *all[0]->as<Text>();
    EXPECT_EQ(first.string, "Ø20");
    EXPECT_EQ(all[1]->as<Text>()->string, "Jardín");
    // 0.134 is 0.67 of the 0.2 that was written. The base line also ends up 0.008 below the
    // original 3, though the record had it 0.016 above.
    EXPECT_NEAR(first.height, 0.134, 1e-6);
    EXPECT_NEAR(first.widthFactor, 1.5, 1e-5);
    EXPECT_NEAR(first.position.y, 2.992, 1e-6);
}

TEST(EscrituraVkd, Dimensions) {
    Document d;
    // The linear one measures only along x, from 0 to 4. The other measures the straight distance
    // from (4, 1) to (0, 4), which is √(16 + 9) = 5.
    d.add(Dimension{.kind = Dimension::Linear, .first = {0, 0}, .second = {4, 1}, .line = {2, 3}});
    d.add(Dimension{.first = {4, 1}, .second = {0, 4}, .line = {5, 5}});
    // Dimensions hold no text entity, so they are taken apart and the place of the first text
    // among the parts is used.
    const auto textOf = [](const Document &of, std::size_t i) {
        for (const Entity &part : dimensionParts(of, *of.entities(of.model())[i]))
            if (part.as<Text>()) return part.as<Text>()->position;
        return Point{};
    };
    const auto once = again(d);
    const auto &all = once->entities(once->model());
    ASSERT_EQ(all.size(), 2u);
    for (std::size_t i = 0; i < 2; ++i) {
        EXPECT_NEAR(measurement(*all[i]->as<Dimension>()), i ? 5 : 4, 1e-6);
        EXPECT_NEAR(distance(textOf(d, i), textOf(*once, i)), 0, 0.1);
    }
}

TEST(EscrituraVkd, LineTypesOfTheDrawingBecomeDashes) {
    Document d;
    // A line type defined in the drawing is coded as its id added to linetypeOwn, which keeps it
    // apart from the built-in codes.
    const LinetypeCode own = linetypeOwn + LinetypeCode(d.add(Linetype{.name = "EJE"}).value);
    // Each pair is what goes in and what comes back. The drawing's own type turns into the dashes
    // of code 1, and continuous can't be told from by layer afterwards.
    const std::pair<LinetypeCode, LinetypeCode> cases[] = {
        {own, 1}, {2, 2}, {4, 4}, {linetypeContinuous, linetypeByLayer}, {linetypeByLayer, linetypeByLayer}};
    for (const auto &[type, expected] : cases)
        d.add(Entity{.linetype = type, .shape = Line{{0, 0}, {1, 0}}});
    const auto back = again(d);
    const auto &all = back->entities(back->model());
    for (std::size_t i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(all.at(i)->linetype, cases[i].second) << i;
}

// The faces of two walls lie A B A B; one face has lost its other one.
TEST(EscrituraVkd, EachWallOnce) {
    Document d;
    std::vector<Id> faces;
    for (const double y : {0., 5., 0.25, 5.25, 9.})
        faces.push_back(d.add(Line{{0, y}, {4, y}}));
    EnlazaCarasMuro(d, faces[0], faces[2]);
    EnlazaCarasMuro(d, faces[1], faces[3]);
    // The mark names an id that no entity here has, so this face must be written as a plain line
    // instead of being dropped while its partner is sought.
    d.change(faces[4], [](Entity &e) { e.editProperties([](Properties &p) { p.add(etiqueta::Muro, Id{999}); }); });
    const auto back = again(d);
    const auto &all = back->entities(back->model());
    // Two walls of two faces and the single line make five; a wall written once for each of its
    // faces would give more.
    ASSERT_EQ(all.size(), 5u);
    // The order changes: the lone line was added last and comes back first, so the walls start at
    // places 1 and 3.
    EXPECT_EQ(all[0]->as<Line>()->start.y, 9);
    EXPECT_NEAR(GruesoMuro(*back, *all[1]), 0.25, 1e-6);
    EXPECT_NEAR(GruesoMuro(*back, *all[3]), 0.25, 1e-6);
    // With architecture off, the faces are written without being joined as walls.
    EXPECT_FALSE(EsCaraMuro(*again(d, false)->entities(back->model())[0]));
}

TEST(EscrituraVkd, Openings) {
    // The second name is the one expected after reading. It differs where the record doesn't keep
    // a number of the name, as with 725, which returns as 735 in the first row but stays in the
    // second.
    const struct {
        QString name, back;
    } cases[] = {
        {"VARKO_PU_11_70_30_725_90", "VARKO_PU_11_70_25_735_90_0_90"},
        {"VARKO_PU_21_70_25_725_90_600_90", "VARKO_PU_21_70_25_725_90_600_90"},
        {"VARKO_VE_32_1200_2_50_30_250", "VARKO_VE_32_1200_2_50_20_200"},
        {"VARKO_AR_21_400_2_60_20", "VARKO_AR_21_400_2_50_45"},
        {"VARKO_PI_300_400", "VARKO_PI_300_400"},
    };
    for (const auto &[name, expected] : cases) {
        Document d;
        // Only the first jamb has colour 5, yet the check below wants it on both. They are 0.2
        // long, from y = 1 to y = 0.8.
        const Id jambs[] = {d.add(Entity{.color = 5, .shape = Line{{3, 1}, {3, 0.8}}}), d.add(Line{{4, 1}, {4, 0.8}})};
        EnlazaMochetas(d, jambs[0], jambs[1]);
        d.add(Insert{.block = d.defineBlock(name, {}, {Entity{.shape = Line{{0, 0}, {1, 0}}}}), .position = {3, 1}});
        const auto back = again(d);
        QString found;
        int closing = 0;
        for (const EntityPtr &e : back->entities(back->model()))
            if (const Insert *insert = e->as<Insert>()) {
                found = back->blocks()[insert->block].name;
                EXPECT_NEAR(insert->position.x, 3, 1e-6);
                // The remainder makes a whole turn count as no rotation.
                EXPECT_NEAR(std::remainder(insert->rotation, 2 * pi), 0, 1e-6);
            } else if (EsMocheta(*e)) {
                ++closing;
                EXPECT_NEAR(e->as<Line>()->end.y, 0.8, 1e-6) << name.toStdString();
                EXPECT_EQ(e->color, 5);
            }
        // If no insert came back, the name is still empty and this fails.
        EXPECT_EQ(found, expected);
        EXPECT_EQ(closing, expected.startsWith("VARKO_PI_") ? 0 : 2) << name.toStdString();
    }
}

TEST(EscrituraVkd, BlocksKeepApartAndAreFlat) {
    Document d;
    // The base point is the circle's centre, so a chair inserted at (2, 0) has its circle there. A
    // base point lost on the way would shift it by 1.
    const BlockId chair = d.defineBlock("obj01", {1, 0}, {Entity{.shape = Circle{{1, 0}, 0.5}}});
    const BlockId room = d.defineBlock(
        "Comedor de diario", {},
        {Entity{.shape = Insert{.block = chair, .position = {2, 0}}}, Entity{.shape = Rectangle{{0, 0}, 1, 1}},
         Entity{.shape =
                    Hatch{{{{{{0, 0}}, {{1, 0}}, {{1, 1}}}}}, Fill{.kind = Fill::Lines, .angle = 1, .scale = 0.5}}}});
    d.add(Insert{.block = room, .position = {7, 7}, .xScale = 2, .yScale = 2});
    d.add(Insert{.block = chair, .position = {1, 1}});
    const auto back = again(d);
    const auto &all = back->entities(back->model());
    ASSERT_EQ(all.size(), 2u);
    const Box was = d.extents(d.model()), is = back->extents(back->model());
    EXPECT_NEAR(is.min.x, was.min.x, 1e-5);
    EXPECT_NEAR(is.max.x, was.max.x, 1e-5);
    const auto &parts = back->entities(back->blocks()[all[0]->as<Insert>()->block].space);
    // The circle of the nested chair, four sides of the rectangle and the hatch make six: no
    // insert is left inside a block.
    ASSERT_EQ(parts.size(), 6u);
    // The hatch keeps the scale it has inside the block, as the factor 2 belongs to the insert.
    EXPECT_NEAR(parts.back()->as<Hatch>()->fill->scale, 0.5, 1e-6);
    EXPECT_EQ(back->entities(back->blocks()[all[1]->as<Insert>()->block].space).size(), 1u);
}

TEST(EscrituraVkd, MoreBlocksThanTheFormatHoldsBecomeTheirLines) {
    Document d;
    BlockId block;
    for (int i = 0; i < 1000; ++i)
        block = d.defineBlock(QString("B%1").arg(i), {}, {Entity{.shape = Line{{0, 0}, {1, 0}}}});
    // This block holds the last one of the loop, so taking an insert apart must go down two
    // levels: (0, 0) moves by (1, 0) and then by (1, 2) to (2, 2).
    const BlockId outer = d.defineBlock("C", {}, {Entity{.shape = Insert{.block = block, .position = {1, 0}}}});
    d.add(Insert{.block = outer, .position = {1, 2}});
    const auto back = again(d);
    EXPECT_EQ(back->blocks().count(), 0);
    ASSERT_EQ(back->entities(back->model()).size(), 1u);
    EXPECT_EQ(*back->entities(back->model())[0]->as<Line>(), (Line{{2, 2}, {3, 2}}));
}

TEST(EscrituraVkd, TellsWhatItLeavesOut) {
    Document d;
    d.add(Hatch{{{{{{0, 0}}, {{4, 0}}, {{4, 4}}}}}, Fill{.kind = Fill::Pattern, .name = "BRICK"}});
    // A 32-bit float has 24 significant bits, so between 2²² and 2²³, where 4474000 lies, its
    // steps are 0.5. That is the 0.500 in the message. The mark itself is also lost, which gives
    // "Puntos".
    d.add(PointMark{{440000, 4474000}});             // the coordinates of a map
    d.add(Text{.string = "%%c" + QString(99, 'A')}); // these are 100 letters
    d.add(Text{.string = QString(101, 'A')});
    DimensionDetails own;
    own.text = "varía";
    d.add(Dimension{.second = {4, 0}, .own = own});
    d.change(d.add(Polyline{.vertices = {{{0, 0}}, {{4, 0}}}}),
             [](Entity &mark) { mark.extras.add(etiqueta::Recinto, 1); }); // that the measurement left
    // 21 letters, one more than the format takes.
    d.add(Layer{.name = "Instalaciones de agua"});
    for (const char *name : {"Sofá de 3 plazas", "VARKO_VC_12_1500_2_50_20_250_1556_C"})
        d.add(Insert{.block = d.defineBlock(name, {}, {Entity{.shape = Line{{0, 0}, {1, 0}}}})});
    const auto lost = vkd::Convierte(d, true).perdidos;
    QStringList names;
    for (const auto &[problem, name, count] : lost)
        names += name;
    // The order counts too: the rounding comes first and the rest are alphabetical. How often each
    // was lost is not compared.
    EXPECT_EQ(names, (QStringList{"Tan lejos del origen, el formato VKD redondea los puntos a 0.500", "Carpintería",
                                  "Marcas de mediciones", "Nombres de bloque de más de 8 letras",
                                  "Nombres de capa de más de 20 letras", "Puntos", "Textos de más de 100 letras",
                                  "Textos propios de cotas", "Tramas"}));
}

} // namespace
