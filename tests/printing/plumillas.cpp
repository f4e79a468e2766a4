/*
 * Checks the pens that turn drawing colours into print colours and widths. Their file has two
 * halves of 1024 bytes, printed colours and then widths in hundredths of a millimetre, with four
 * bytes for each colour number. LeePlumillas fills the pens from such bytes, BytesPlumillas gives
 * them back, and PlumasImpresion joins them with a palette for printing.
 */
#include "plumillas.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

TEST(Plumillas, FilesGiveTheSameBytesAgain) {
    QByteArray bytes(2048, '\0');
    bytes[4 * 3] = 5;                 // green is printed blue
    bytes[1024 + 4 * 3] = 35;         // 0.35 mm wide
    // As the second byte it counts 127 × 256 = 32512 hundredths. The bytes survive the round trip,
    // yet the width asked for is the default of 10.
    bytes[1024 + 4 * 4 + 1] = '\x7F'; // 325 mm can't be
    Plumillas pens;
    // What follows the 2048 bytes is ignored.
    LeePlumillas(pens, bytes + "more");
    EXPECT_EQ(BytesPlumillas(pens), bytes);
    EXPECT_EQ(pens.color(3), 5);
    EXPECT_EQ(pens.grosor(3), 35);
    EXPECT_EQ(pens.color(4), 4);
    EXPECT_EQ(pens.grosor(4), 10);
    // The first half alone resets the colours, a zero meaning the colour itself, and leaves the
    // widths as they were.
    LeePlumillas(pens, QByteArray(1024, '\0')); // a short file
    EXPECT_EQ(pens.color(3), 3);
    EXPECT_EQ(pens.grosor(3), 35);
}

TEST(Plumillas, ColoursOfADrawing) {
    Document document;
    document.add(Layer{.name = "COTAS", .color = 12});
    std::vector<Entity> parts{{.color = 20, .shape = Line{{0, 0}, {1, 0}}}};
    document.defineBlock("MESA", {}, parts);
    Fill fill;
    fill.kind = Fill::Solid;
    fill.color = 30;
    document.add(Circle{{0, 0}, 1, fill});
    // 1 to 7 are there without being used; the rest come from a layer, an entity inside a block
    // and a fill.
    EXPECT_EQ(SalvaColores(document), (std::set<int>{1, 2, 3, 4, 5, 6, 7, 12, 20, 30}));
}

TEST(Plumillas, PrintInTheirColours) {
    Plumillas pens;
    pens.colores[1] = 7;
    const Pens all = PlumasImpresion(pens, defaultPalette());
    EXPECT_EQ(all.color[1], 0u) << "black on paper";
    EXPECT_EQ(all.color[2], defaultPalette()[2]);
    EXPECT_FLOAT_EQ(all.width[2], 0.1f);
    // With a set of chosen colours the others print white, so they vanish on the paper.
    EXPECT_EQ(PlumasImpresion(pens, defaultPalette(), std::set{1}).color[2], 0xFFFFFFu);
}

} // namespace
