#include "bloques.h"

#include "render/hatching.h"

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
