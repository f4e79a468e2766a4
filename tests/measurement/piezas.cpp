// Openings of a drawing as the measurement takes them.
#include "piezas.h"
#include "ajustes.h"

#include <gmock/gmock.h>

using namespace medicion;

namespace {

// Each case defines a block, inserts it and measures the insert with LeeAbertura, so the width
// comes from the block's name or figures and the height from ajustes. Because the expected heights
// are read from the same settings, other defaults do not break the test.
TEST(Piezas, OpeningsAreAsWideAsDrawnAndAsHighAsTheirKind) {
    Base base;
    engine::Document drawing;
    const auto size = [&](const char *name, std::vector<engine::Entity> figures = {}, double scale = 1) {
        const engine::BlockId block = drawing.defineBlock(name, {}, std::move(figures));
        const engine::Id id = drawing.add(engine::Insert{.block = block, .position = {}, .xScale = scale});
        const Pieza piece = LeeAbertura(drawing, drawing[id], {base, drawing});
        return std::pair(Redondeados(piece.ancho), piece.alto);
    };
    // The door is 0.725 of leaf plus a frame of 0.03 on both sides, 0.785, which Redondeados turns
    // into 0.79.
    EXPECT_EQ(size("VARKO_PU_12_70_30_725_90"), std::pair(0.79, ajustes.AlturaPuertas.enMetros()));
    EXPECT_EQ(size("VARKO_VE_11_1200_2_50_20_250"), std::pair(1.2, ajustes.AlturaVentanas.enMetros()));
    EXPECT_EQ(size("VARKO_VE_31_2000_2_50_20_250"), std::pair(2.0, ajustes.AlturaPuertas.enMetros())); // to the floor
    engine::Entity own{.shape = engine::Line{{0, 0}, {1, 0}}};
    own.editProperties([](engine::Properties &p) { p.add("AHUECO", 0.7); });
    // The figure's own AHUECO counts before scaling: 0.7 at an x scale of 2 gives 1.4.
    EXPECT_EQ(size("Corredera", {own}, 2), std::pair(1.4, ajustes.AlturaPuertas.enMetros()));
    EXPECT_EQ(size("Reja").first, 0);
}

} // namespace
