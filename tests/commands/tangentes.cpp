// Lines and circles that touch others.
#include "dibujo/tangentes.h"
#include "geometria_plana.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

bool at(Point got, Point wanted) {
    return distance(got, wanted) < 1e-7;
}

} // namespace

TEST(Tangentes, Bisectriz) {
    const auto corner = BisectrizDosLineas({{0, 0}, {10, 0}}, {{0, 10}, {0, 0}});
    ASSERT_TRUE(corner);
    EXPECT_TRUE(at(corner->first, {0, 0}));
    EXPECT_TRUE(at(corner->second, {5, 5}));
    EXPECT_TRUE(at(BisectrizDosLineas({{2, 0}, {10, 0}}, {{0, 2}, {0, 10}})->first, {1, 1}));
    EXPECT_FALSE(BisectrizDosLineas({{0, 0}, {10, 0}}, {{0, 1}, {10, 1}}));
}

TEST(Tangentes, CirculoTresRectas) {
    const Line base{{0, 0}, {4, 0}}, upright{{0, 0}, {0, 3}}, slope{{4, 0}, {0, 3}}, lid{{0, 2}, {4, 2}},
        through{{-1, -1}, {1, 1}};
    for (const auto &found : {CirculoTresTangentes(base, upright, slope), CirculoTresTangentes(slope, base, upright)}) {
        ASSERT_TRUE(found);
        EXPECT_TRUE(at(found->centre, {1, 1}));
        EXPECT_NEAR(found->radius, 1, 1e-7);
    }
    for (const auto &found : {CirculoTresTangentes(base, lid, upright), CirculoTresTangentes(upright, base, lid),
                              CirculoTresTangentes(lid, upright, base)}) {
        ASSERT_TRUE(found); // two parallel ones in any place
        EXPECT_NEAR(found->radius, 1, 1e-7);
    }
    EXPECT_FALSE(CirculoTresTangentes(base, lid, {{0, 5}, {4, 5}}));
    EXPECT_FALSE(CirculoTresTangentes(base, upright, through));
}

TEST(Tangentes, DosCirculos) {
    const Circle a{{0, 0}, 1}, b{{10, 0}, 1}, large{{10, 0}, 3};
    const auto outer = TangentesDosCirculos(a, b, Tangentes::Exteriores);
    ASSERT_EQ(outer.size(), 2u);
    EXPECT_TRUE(at(outer[0].start, {0, 1}) && at(outer[0].end, {10, 1}));
    EXPECT_TRUE(at(outer[1].start, {0, -1}) && at(outer[1].end, {10, -1}));
    for (const Tangentes which : {Tangentes::Interiores, Tangentes::Exteriores})
        for (const Line &line : TangentesDosCirculos(a, large, which)) {
            EXPECT_NEAR(DistanciaPuntoRecta(line.start, line.end, a.centre), 1, 1e-9);
            EXPECT_NEAR(DistanciaPuntoRecta(line.start, line.end, large.centre), 3, 1e-9);
            EXPECT_EQ(LadoDeRecta(line.start, line.end, a.centre) == LadoDeRecta(line.start, line.end, large.centre),
                      which == Tangentes::Exteriores);
        }
    EXPECT_TRUE(TangentesDosCirculos({{0, 0}, 3}, {{5, 0}, 2}, Tangentes::Exteriores).empty());
}
