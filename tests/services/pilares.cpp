// Axes of pillar blocks.
#include "pilares.h"
#include "ajustes.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Pilares, AxesFollowTheSettings) {
    const Ajustes before = ajustes;
    Document d;
    const BlockId round = d.defineBlock("VARKO_PI_400_000", {}, {{.shape = Circle{{}, 0.2}}});
    const BlockId other = d.defineBlock("Mesa", {}, {{.shape = Circle{{}, 0.2}}});
    const auto lines = [&](BlockId block) {
        std::vector<Line> found;
        for (const EntityPtr &entity : d.entities(d.blocks()[block].space))
            if (const auto *line = entity->as<Line>()) found.push_back(*line);
        return found;
    };
    RehacePilares(d);
    EXPECT_EQ(lines(round), (std::vector<Line>{{{-0.35, 0}, {0.35, 0}}, {{0, -0.35}, {0, 0.35}}}));
    EXPECT_TRUE(lines(other).empty());
    ajustes.PonerEjesPilar = 0;
    RehacePilares(d);
    EXPECT_TRUE(lines(round).empty());
    EXPECT_EQ(d.entities(d.blocks()[round].space).size(), 1u);
    ajustes = before;
}
