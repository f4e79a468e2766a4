#include "bloques.h"

#include "document/dimension_parts.h"
#include "render/hatching.h"
#include "unidad_dibujo.h"

#include <gtest/gtest.h>

using namespace engine;

// Others call patterns as ours are called, and draw them at another size.
TEST(Bloques, AHatchLooksTheSameInAnotherDrawing) {
    const auto pattern = [](double step) { return HatchPattern{.name = "ANSI31", .rows = {{.step = {0, step}}}}; };
    Document from, to;
    from.add(pattern(3.175));
    to.add(pattern(0.125));
    Hatch hatch;
    hatch.fill.edit([](Fill &fill) { fill.kind = Fill::Pattern, fill.name = "ANSI31"; });
    const Id drawn = from.add(hatch);
    PreparaLlegada(from, to);
    for (int i = 0; i < 2; ++i) {
        const Id there = to.insertFrom(from, std::vector{drawn}).at(0);
        EXPECT_EQ(to.patterns().find(to[there].as<Hatch>()->fill->name)->rows[0].step.y, 3.175);
    }
    EXPECT_EQ(to.patterns().count(), 2);
}

// Styles of one name in two drawings: what is said of a length stays, in the unit of those that are there.
TEST(Bloques, ADimensionSaysTheSameInAnotherDrawing) {
    struct Case {
        int unit, to;
        double factor; // of its own, as of a detail drawn twice as large
        int decimals;
        const char *says;
    };
    for (const auto &[unit, target, factor, decimals, says] :
         {Case{0, 0, 1, 2, "4.25"}, Case{0, 0, 0.5, 3, "2.125"}, Case{0, 2, 1, 2, "4250"}, Case{2, 0, 1, 0, "4.250"}}) {
        Document from, to;
        for (const auto &[document, own, size] : {std::tuple(&from, unit, factor), std::tuple(&to, target, 1.0)}) {
            PonUnidad(*document, own, true);
            PonUnidadCotas(*document, own);
            document->change(document->dimensionStyles().at(0).id, [&](DimensionStyle &s) {
                s.scaleFactor = size;
                s.linearPrecision = std::int16_t(document == &from ? decimals : 0);
            });
        }
        const Id drawn = from.add(Dimension{.second = {4.25 / FactoresUnidad[unit], 0}});
        Document copy = from.exportEntities(std::vector{drawn}, from.settings());
        PreparaLlegada(copy, to);
        const Id there = to.insertFrom(copy, copy.ids(copy.model())).at(0);
        EXPECT_EQ(measuredText(to, *to[there].as<Dimension>()), says) << unit << " to " << target;
    }
}
