/*
 * Checks the reading and writing of VRK4 files that are put together in memory. Small helpers
 * build the records as raw bytes, and fichero wraps them in a header, three layers, a font and a
 * section of blocks. LeeArchivo and EscribeArchivo are tested for turning bytes into elements and
 * back unchanged, Convierte for making a Document from bytes and elements from a Document. Counts
 * and lengths are part of the bytes given, so a test makes a damaged file by letting them disagree
 * with what follows.
 */
#include "archivo_vkd.h"
#include "caras_muro.h"
#include "escritura_vkd.h"
#include "lectura_vkd.h"

#include <gmock/gmock.h>

using namespace engine;

namespace {

// Goes through the writer's own Escritor, so the numbers are laid out just as in a written file;
// the first one of a record is its kind.
QByteArray f(std::initializer_list<float> values) { // as they lie in the file
    vkd::Escritor to;
    for (const float value : values)
        to.numeros(value);
    return to.bytes;
}
QByteArray ceros(int n) {
    return QByteArray(n, '\0');
}
QByteArray hex(const char *bytes) {
    return QByteArray::fromHex(bytes);
}

// The name is padded with spaces to 20 bytes, and the two bytes of state follow. In the drawing
// 0000 comes out as frozen and FFFF as off.
QByteArray capa(const char *name, const char *state) {
    return QByteArray(name).leftJustified(20, ' ') + hex(state) + hex("0000 0700 0000 0000") + ceros(334);
}

// Line type 0, colour code 117 (blue), layer 2.
const QByteArray trazo = hex("00750000 00000040");

// A place and an extent, not two ends: from (1, 2) by (3, 4) the line gets to (4, 6).
const QByteArray linea = hex("0000803F") + f({1, 2, 3, 4}) + trazo + ceros(16);
const QByteArray arco = f({3, 0, 0, -1, 0, -1}) + trazo + ceros(16);
const QByteArray muro = f({7, 0, 0, 5, 0, 0, 0.25f, 5, 0}) + trazo + ceros(16);
const QByteArray muroCurvo = f({13, 0, 0, 2, 0, 1, 0, 0, 3, 0, 1}) + trazo + ceros(16);
const QByteArray curva = f({9, 2}) + trazo + f({0, 0, 1, 3, 2, 4}); // from (1, 2) to (3, 4)
const QByteArray rayado = f({10, 3, 0.5f, 0.2f, 0, 0}) + trazo + f({0, 0, 1, 1, 0, 0, 1});
const QByteArray segnal = f({15, 8, 9});
const QByteArray otroPoligono = f({16, 4, 0, 1, 1}) + trazo + ceros(8) + f({0, 3, 0, -2, 0, 0, 2, 0});
// The sides are steps, first all x and then all y: 3, 0, -3 with 0, 2, 0 leads from (0, 0) over
// (3, 0) and (3, 2) to (0, 2). The one above steps back by 2 and ends at (1, 2), within the same 3
// by 2 box.
const QByteArray poligono = f({16, 4, 0, 1, 1}) + trazo + ceros(8) + f({0, 3, 0, -3, 0, 0, 2, 0});
// Six words at the head, then two for each of the 2 points and four for the one piece between
// them, 14 words or 56 bytes in all.
const QByteArray cota = f({14, 2}) + ceros(48);

// The number of letters stands in the record, since the field itself is filled up with zeros to
// 100 bytes. Longer texts would not be cut and would shift what follows.
QByteArray texto(const QByteArray &letters, float font) {
    return f({11, float(letters.size()), 2, 3, 0, 0.12f, 0.2f, 0, font}) + hex("00000000") + f({0, 1}) +
           letters.leftJustified(100, '\0');
}

QByteArray fichero(const QByteArray &records, const QByteArray &blocks = {}) {
    // Sections are measured in words of 4 bytes, not in bytes: linea has 44 bytes and counts as
    // 11.
    const auto words = [](const QByteArray &part) {
        const std::int32_t n = static_cast<std::int32_t>(part.size() / 4);
        return QByteArray(reinterpret_cast<const char *>(&n), 4);
    };
    return "VRK4" + QByteArray(60, ' ') + hex("0200 0300") + capa("0", "0100") + capa("Muros", "0000") +
           capa("MUROS", "FFFF") + hex("01000000") + QByteArray("Arial").leftJustified(32, ' ') + words(records) +
           records + words(blocks) + blocks + ceros(4);
}

TEST(ArchivoVkd, GivesTheSameBytesAgain) {
    // Ten kinds of record, with their padding and unused fields, which have to survive as well for
    // the bytes to be equal.
    const QByteArray bytes =
        fichero(linea + arco + muro + muroCurvo + curva + rayado + segnal + poligono + cota + texto("A", 2));
    const auto read = vkd::LeeArchivo(bytes);
    ASSERT_TRUE(read);
    EXPECT_FALSE(read->danado);
    EXPECT_EQ(read->elementos.size(), 10u);
    EXPECT_EQ(vkd::EscribeArchivo(*read), bytes);
}

TEST(ArchivoVkd, KeepsWhatADamagedFileStillHolds) {
    const QByteArray bytes = fichero(linea + muro);
    // The last 8 bytes are the length of the empty block section and the closing zeros, so 12 of
    // the 20 are missing from the wall. The line before it is kept.
    const auto cut = vkd::LeeArchivo(bytes.first(bytes.size() - 20)); // in the middle of the wall
    ASSERT_TRUE(cut);
    EXPECT_TRUE(cut->danado);
    EXPECT_EQ(cut->elementos.size(), 1u);
    // One count too large for an integer, one that compares as false with everything, and one that
    // is a fair number but far more than the bytes can hold.
    for (const float count : {1e30f, std::nanf(""), 1e6f}) {
        // The 32 zero bytes are one empty block. It is still found after the bad record, because
        // the length of the section tells where the blocks begin.
        const auto wild = vkd::LeeArchivo(fichero(linea + f({10, count}) + ceros(28), ceros(32)));
        EXPECT_TRUE(wild->danado) << count;
        EXPECT_EQ(wild->bloques.size(), 1u) << count;
    }
    // A different signature, then something too short to have one.
    EXPECT_FALSE(vkd::LeeArchivo("VRK5"));
    EXPECT_FALSE(vkd::LeeArchivo("VR"));
}

TEST(LecturaVkd, Drawing) {
    // Kind 19 yields nothing and no message, each wall yields two curves, and the line at 2e38 is
    // dropped with a message: 12 entities from 12 records.
    const auto read =
        vkd::Convierte(fichero(linea + f({19}) + arco + muro + muroCurvo + segnal + curva + rayado + poligono +
                               poligono + otroPoligono + f({1, 2e38f, 0, 1, 1}) + trazo + ceros(16)));
    ASSERT_TRUE(read);
    const Document &d = *read.document;
    ASSERT_EQ(d.layers().count(), 3);
    // The second name differs from "Muros" in case alone, which is not enough in a drawing, so it
    // gets a mark.
    EXPECT_EQ(d.layers().at(2).name, "MUROS@");
    EXPECT_TRUE(d.layers().at(1).frozen);
    EXPECT_TRUE(d.layers().at(2).off);

    const auto &all = d.entities(d.model());
    ASSERT_EQ(all.size(), 12u);
    EXPECT_EQ(*all[0]->as<Line>(), (Line{{1, 2}, {4, 6}}));
    EXPECT_EQ(all[0]->color, 5);
    EXPECT_EQ(all[0]->layer, d.layers().at(1).id);
    // The record starts at angle pi and goes -1 from there. A drawing's arcs run counterclockwise,
    // so the ends change places: pi - 1 to pi.
    EXPECT_NEAR(all[1]->as<Arc>()->start, pi - 1, 1e-9); // clockwise in the file
    EXPECT_NEAR(all[1]->as<Arc>()->end, pi, 1e-9);
    // The two faces of a wall know each other; the curved one below is asked from its second face.
    EXPECT_EQ(EntidadEnlazada(d, *all[2]), all[3]);
    EXPECT_NEAR(GruesoMuro(d, *all[2]), 0.25, 1e-9);
    EXPECT_EQ(EntidadEnlazada(d, *all[5]), all[4]);
    EXPECT_TRUE(all[6]->properties().has(etiqueta::Segnal));
    // A mark has no pen in its record and so no layer of its own.
    EXPECT_EQ(all[6]->layer, d.layers().at(1).id); // the current one of the file
    EXPECT_EQ(all[7]->as<Polyline>()->vertices, (std::vector<Vertex>{{{1, 2}}, {{3, 4}}}));
    EXPECT_TRUE(all[7]->as<Polyline>()->smooth);
    EXPECT_EQ(all[8]->as<Hatch>()->loops.at(0).vertices.size(), 3u);
    EXPECT_EQ(all[8]->as<Hatch>()->fill->kind, Fill::Lines);
    EXPECT_FLOAT_EQ(all[8]->as<Hatch>()->fill->scale, 0.2f);

    // Two polygons alike, and one of the same size but another shape.
    const Block &outline = d.blocks()[all[9]->as<Insert>()->block];
    EXPECT_EQ(outline.name, "POL430003606");
    EXPECT_EQ(d.entities(outline.space).at(0)->as<Polyline>()->vertices.at(2).at, (Point{3, 2}));
    EXPECT_EQ(all[10]->as<Insert>()->block, outline.id);
    EXPECT_NE(all[11]->as<Insert>()->block, outline.id);
    ASSERT_EQ(read.messages.size(), 1u); // the line from nowhere
}

TEST(LecturaVkd, Texts) {
    // The literal is split because a hex escape goes on as long as hex digits follow and would
    // take in the 2 and the 0. The same byte and font give Ø before a number and í within a word,
    // so the letters around it decide.
    const auto read = vkd::Convierte(fichero(texto("\xED"
                                                   "20",
                                                   2) +
                                             texto("Jard\xEDn", 2) + texto("a\xA4o", 5) + texto("\xA4", -1)));
    ASSERT_TRUE(read);
    const Document &d = *read.document;
    QStringList shown;
    for (const EntityPtr &e : d.entities(d.model()))
        shown += e->as<Text>()->string + ' ' + d.textStyles()[e->as<Text>()->style].name;
    // Texts of the same font share a style: the first two both have number 2.
    EXPECT_EQ(shown, (QStringList{"Ø20 Varko1", "Jardín Varko1", "año Varko2", "¤ Varko3"}));
    const Text &first = *d.entities(d.model())[0]->as<Text>();
    EXPECT_NEAR(first.height, 0.134, 1e-6);
    EXPECT_NEAR(first.widthFactor, 1.5, 1e-6);
    EXPECT_NEAR(first.position.y, 2.976, 1e-6);
}

TEST(LecturaVkd, Door) {
    // Two equal doors, so that the block they share can be checked.
    const QByteArray puerta =
        f({4, 0, 1, 0, 1.785f, 0, -1, 1, 0.735f, 0.25f, 2}) + hex("00750000") + f({0, 0.07f, 8, 2, 0, 2.1f, 2.65f});
    const QByteArray bytes = fichero(puerta + puerta);
    EXPECT_EQ(vkd::EscribeArchivo(*vkd::LeeArchivo(bytes)), bytes);
    const auto read = vkd::Convierte(bytes);
    ASSERT_TRUE(read);
    EXPECT_TRUE(read.messages.empty());
    const Document &d = *read.document;
    const auto &all = d.entities(d.model());
    // Three entities for a door: the two ends of the wall, linked to each other, and the insert of
    // the leaf.
    ASSERT_EQ(all.size(), 6u);
    EXPECT_EQ(*all[0]->as<Line>(), (Line{{1, 0}, {1, -0.25}}));
    EXPECT_EQ(all[0]->color, 7);
    EXPECT_EQ(EntidadEnlazada(d, *all[0]), all[1]);
    EXPECT_EQ(all[2]->as<Insert>()->xScale, -1);
    const Block &block = d.blocks()[all[2]->as<Insert>()->block];
    // The sizes are part of the name, 0.07 as 70, 0.25 as 25 and 0.735 as 735, so doors alike in
    // these find the same block.
    EXPECT_EQ(block.name, "VARKO_PU_11_70_25_735_90_0_90");
    EXPECT_EQ(d.entities(block.space).size(), 4u);
    EXPECT_EQ(all[5]->as<Insert>()->block, block.id);
}

TEST(LecturaVkd, Windows) {
    const auto ventana = [](float kind, float leaves) {
        return f({5, 0, 1, 0, 2.2f, 0, 1, 1.2f, 0.25f, kind, leaves}) + hex("00750000") +
               f({0, 0, 0, 2, 0, 1, 2.1f, 2.65f});
    };
    const QByteArray bytes = fichero(ventana(2, 2) + ventana(0, 2) + ventana(2, 0)); // the last is a mere gap
    EXPECT_EQ(vkd::EscribeArchivo(*vkd::LeeArchivo(bytes)), bytes);
    const auto read = vkd::Convierte(bytes);
    ASSERT_TRUE(read);
    const Document &d = *read.document;
    const auto &all = d.entities(d.model());
    // Three for each of the two windows and two for the gap, which has ends of wall but nothing to
    // insert.
    ASSERT_EQ(all.size(), 8u);
    const Block &sill = d.blocks()[all[2]->as<Insert>()->block], &drip = d.blocks()[all[5]->as<Insert>()->block];
    EXPECT_EQ(sill.name, "VARKO_VE_11_1200_2_50_20_250");
    EXPECT_EQ(drip.name, "VARKO_VE_21_1200_2_50_20_250");
    std::vector<double> across;
    for (const EntityPtr &part : d.entities(sill.space))
        if (const Line *line = part->as<Line>(); line->start.x == line->end.x) across.push_back(line->start.x);
    // Seven uprights in a width of 1.2, symmetrical about the middle at 0.60. The comparison goes
    // pair by pair, so they have to be drawn from left to right.
    EXPECT_THAT(across, testing::Pointwise(testing::DoubleNear(1e-6), {0.02, 0.04, 0.58, 0.60, 0.62, 1.16, 1.18}));
    EXPECT_EQ(d.entities(drip.space).back()->as<Polyline>()->vertices.size(), 4u);
}

TEST(LecturaVkd, Wardrobe) {
    const QByteArray bytes = fichero(f({6, -float(pi), 1.935f, 0, 0, 0, 1, 0.6f, 0.25f, 3, 1}) + hex("00750000") +
                                     ceros(8) + f({0, 2, 0, 0.15f, 2.1f, 2.65f}));
    EXPECT_EQ(vkd::EscribeArchivo(*vkd::LeeArchivo(bytes)), bytes);
    const auto read = vkd::Convierte(bytes);
    ASSERT_TRUE(read);
    const Document &d = *read.document;
    const auto &all = d.entities(d.model());
    ASSERT_EQ(all.size(), 3u);
    EXPECT_NEAR(all[0]->as<Line>()->end.y, -0.25, 1e-6); // into the wall
    const Block &block = d.blocks()[all[2]->as<Insert>()->block];
    EXPECT_EQ(block.name, "VARKO_AR_10_600_3_50_45");
    // As wide as the record says: 1.935 is 3 times 0.6 + 0.045, which the name has as 600, 3 and
    // 45.
    EXPECT_NEAR(d.extents(block.space).width(), 1.935, 1e-6);
}

TEST(LecturaVkd, Dimensions) { // a chain of two
    // Three points at x = 0, 4 and 6, with y = 3 throughout, make two dimensions, of 4 and of 2.
    // What follows comes in pairs, one value for each piece.
    const auto read = vkd::Convierte(fichero(f({14, 3, 0.2f}) + ceros(4) + hex("00757500") + f({2}) +
                                             f({0, 4, 6, 3, 3, 3, 4, 2, 1, 5, 3.1f, 3.1f, 0, 0})));
    ASSERT_TRUE(read);
    const Document &d = *read.document;
    const auto &all = d.entities(d.model());
    ASSERT_EQ(all.size(), 2u);
    const Dimension &first = *all[0]->as<Dimension>(), &second = *all[1]->as<Dimension>();
    EXPECT_NEAR(first.first.y, 2.8, 1e-6);
    EXPECT_NEAR(second.second.x, 6, 1e-6);
    EXPECT_EQ(second.line, (Point{0, 3}));
    // The text stands at x = 1 in the record and is moved by 0.07 for each of its four characters.
    EXPECT_NEAR(first.own->textAt->x, 1 + 4 * 0.07, 1e-6); // "4.00"
    EXPECT_NEAR(first.own->textAt->y, 3.16, 1e-6);
    EXPECT_FLOAT_EQ(*first.own->textHeight, 0.2f);
}

// A block with a line, a circle and a vertical hatch, then one that is cut short.
TEST(LecturaVkd, BlocksAndPillars) {
    // A block is eight lists, one after another, each with its count in front. Here the third has
    // a line, the fourth a circle and the seventh a hatch; a lone 0 is an empty list.
    const QByteArray nada = f({0}), figuras = nada + nada + f({1, 0, 0, 1, 0, 0, 0, 0}) + f({1, 0, 0, 0.5f, 0, 0}) +
                                              nada + nada +
                                              f({1, 3, float(pi / 2), 0.2f, 0, 0, 0, 0, 0, 0, 1, 0, 1, 1}) + nada;
    const auto bloque = [](const QByteArray &name, const QByteArray &body) {
        vkd::Escritor to;
        // The length of the body comes first, so a reader can step over a body that it cannot make
        // sense of.
        to.numeros(static_cast<std::int32_t>(body.size() / 4));
        to.letras(name, 8);
        to.hueco(16);
        return to.bytes + body + ceros(4);
    };
    const auto objeto = [](const QByteArray &name) {
        return f({12}) + name.leftJustified(8, ' ') + f({5, 6, 0, 2, 3}) + trazo + ceros(4);
    };
    const auto pilar = f({8, 0.3f, 0.4f, 1, 1, 0}) + trazo + ceros(8);
    // The first block claims 1e9 figures but holds none. Those after it must still be read, and
    // the eight zeros of the last make it empty.
    const auto read = vkd::Convierte(
        fichero(objeto("mesa") + objeto("MESA") + objeto("nada") + pilar,
                bloque("malo", f({1e9f})) + bloque("mesa", figuras) + bloque("MESA", f({0, 0, 0, 0, 0, 0, 0, 0}))));
    ASSERT_TRUE(read);
    const Document &d = *read.document;
    const auto &all = d.entities(d.model());
    ASSERT_EQ(all.size(), 4u);
    const Insert &mesa = *all[0]->as<Insert>();
    EXPECT_EQ(mesa.xScale, 2);
    EXPECT_EQ(mesa.yScale, 3);
    const auto &parts = d.entities(d.blocks()[mesa.block].space);
    ASSERT_EQ(parts.size(), 3u);
    EXPECT_FLOAT_EQ(parts[2]->as<Hatch>()->fill->scale, 0.2f);
    EXPECT_EQ(parts[0]->color, colorByBlock);
    // Names of blocks are told apart by case.
    EXPECT_NE(all[1]->as<Insert>()->block, mesa.block);
    // An object whose block is missing still gets an insert, of an empty block, along with the
    // message below.
    EXPECT_TRUE(d.entities(d.blocks()[all[2]->as<Insert>()->block].space).empty());
    EXPECT_EQ(d.blocks()[all[3]->as<Insert>()->block].name, "VARKO_PI_300_400");
    ASSERT_EQ(read.messages.size(), 2u);
    EXPECT_EQ(read.messages[0].detail, "Falta el bloque nada");
    EXPECT_EQ(read.messages[1].problem, files::Loaded::Problem::Damaged);
}

// Read into a drawing and written from there.
TEST(ArchivoVkd, EachRecordComesBackAsItWas) {
    // Shared by the openings; a difference between two such records is then in their own numbers.
    const QByteArray pen = hex("00750000"), openings = f({118, 2}), heights = f({2.1f, 2.65f});
    const struct {
        const char *what;
        QByteArray record;
    } cases[] = {
        {"line", linea},
        {"circle", f({2, 3, 4, 0.5f}) + trazo + ceros(8)},
        {"arc", f({3, 1, 1, 3, 1, 2}) + trazo + ceros(16)},
        {"door",
         f({4, 0, 1, 0, 1.785f, 0, -1, 1, 0.735f, 0.25f, 2}) + pen + f({0, 0.07f}) + openings + f({0}) + heights},
        {"two leaves",
         f({4, 0, 1, 0, 2.35f, 0, 1, 0.6f, 0.7f, 0.25f, 3}) + pen + f({2, 0.07f}) + openings + f({0}) + heights},
        {"window",
         f({5, 0, 1, 0, 2.2f, 0, 1, 1.2f, 0.25f, 2, 2}) + pen + f({1, 0.05f}) + openings + f({0, 1}) + heights},
        {"wardrobe", f({6, -float(pi), 1.935f, 0, 0, 0, 1, 0.6f, 0.25f, 3, 1}) + pen + ceros(8) + openings +
                         f({0, 0.15f}) + heights},
        {"turned wardrobe", f({6, -float(pi / 2), 0, 1.09f, 0, 0, 1, 0.5f, 0.1f, 2, 0}) + pen + ceros(8) + openings +
                                f({0, 0.15f}) + heights},
        {"wall", muro},
        {"pillar", f({8, 0.3f, 0.4f, 1, 1, 0}) + trazo + f({0, 3})},
        {"curve", f({9, 3}) + trazo + f({0, 0, 1, 3, 5, 2, 4, 2})},
        {"hatch", rayado},
        {"curved wall", muroCurvo},
        {"mark", segnal},
    };
    for (const auto &[what, record] : cases) {
        const auto read = vkd::Convierte(fichero(record));
        ASSERT_TRUE(read);
        // Asked for with true, doors, windows and walls come back as records of their own kind and
        // not as the lines and blocks they became in the drawing.
        const QByteArray written = vkd::EscribeArchivo(vkd::Convierte(*read.document, true).archivo);
        // Searched for within the file, since the header and layers around it need not be the
        // same. With no blocks, 8 bytes follow the records, so the last line printed shows what
        // was written in its place.
        EXPECT_TRUE(written.contains(record)) << what << '\n'
                                              << record.toHex(' ').toStdString() << '\n'
                                              << written.last(record.size() + 8).toHex(' ').toStdString();
    }
}

TEST(ArchivoVkd, TwoDoorsInOnePlaceStayTwo) {
    const QByteArray door =
        f({4, 0, 1, 0, 1.785f, 0, 1, 1, 0.735f, 0.25f, 2}) + hex("00750000") + f({0, 0.07f, 0, 2, 0, 2.1f, 2.65f});
    const auto read = vkd::Convierte(fichero(door + door));
    ASSERT_TRUE(read);
    // Their lines and inserts coincide exactly, so a writer that looked for the parts of a door by
    // place alone could take the two for one.
    EXPECT_EQ(vkd::Convierte(*read.document, true).archivo.elementos.size(), 2u);
}

} // namespace
