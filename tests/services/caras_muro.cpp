// Walls as pairs of faces, and what goes with them when the user selects or orders.
#include "caras_muro.h"
#include "orden_dibujo.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

class Muros : public testing::Test {
protected:
    Id line(Point a, Point b) { return d.add(Line{a, b}); }
    EntityPtr partner(Id id) { return EntidadEnlazada(d, d[id]); }
    void handle(Id id, const QString &tag, Id to) {
        d.change(id, [&](Entity &e) { e.editProperties([&](Properties &p) { p.add(tag, to); }); });
    }
    Document d;
};

} // namespace

TEST_F(Muros, FacesNameEachOther) {
    const Id a = line({0, 0}, {4, 0}), b = line({0, 0.25}, {4, 0.25}), c = line({0, 9}, {4, 9});
    EnlazaCarasMuro(d, a, c);
    EnlazaCarasMuro(d, a, b);
    EXPECT_EQ(partner(a)->id, b);
    EXPECT_EQ(partner(b)->id, a);
    EXPECT_EQ(d[a].properties().items.size(), 1u) << "linked again, not twice";
    EXPECT_DOUBLE_EQ(GruesoMuro(d, d[a]), 0.25);
    EXPECT_DOUBLE_EQ(GruesoMuro(d, d[b]), 0.25);

    const Id outer = d.add(Arc{{0, 0}, 3, 0, pi / 2}), inner = d.add(Arc{{0, 0}, 2.8, 0, pi / 2});
    EnlazaCarasMuro(d, outer, inner);
    EXPECT_TRUE(d[inner].properties().has(etiqueta::MuroCurvo));
    EXPECT_NEAR(GruesoMuro(d, d[outer]), 0.2, 1e-12);
    EXPECT_NEAR(distance(SegundoExtremoCara(d[outer]), {0, 3}), 0, 1e-12);
    EXPECT_EQ(GruesoMuro(d[outer], d[a]), 0);
    EXPECT_EQ(GruesoMuro(d, d[line({0, 0}, {1, 1})]), 0) << "no wall";
}

TEST_F(Muros, ThicknessOfFacesWithoutLength) {
    const Id dot = line({1, 1}, {1, 1}), other = line({4, 5}, {4, 5}), face = line({0, 0}, {5, 0});
    EXPECT_DOUBLE_EQ(GruesoMuro(d[face], d[dot]), 1);
    EXPECT_DOUBLE_EQ(GruesoMuro(d[dot], d[face]), 1);
    EXPECT_DOUBLE_EQ(GruesoMuro(d[dot], d[other]), 5);
    const Id thinner = line({0, 0.6}, {5, 0.5}); // the same from both faces
    EXPECT_DOUBLE_EQ(GruesoMuro(d[face], d[thinner]), GruesoMuro(d[thinner], d[face]));
}

TEST_F(Muros, LinksThatLeadNowhereAreTakenOffOnRequest) {
    const Id a = line({0, 0}, {4, 0}), b = line({0, 1}, {4, 1}), c = line({0, 2}, {4, 2});
    EnlazaCarasMuro(d, a, b);
    EnlazaMochetas(d, a, c);
    d.remove(b);
    EXPECT_EQ(partner(a)->id, c) << "the next link counts";
    d.remove(c);
    EXPECT_FALSE(partner(a));
    EXPECT_TRUE(EsCaraMuro(d[a])) << "asking changes nothing: an undo brings the other face back";
    LimpiaEnlaces(d, std::array{a});
    EXPECT_TRUE(d[a].properties().items.empty());
}

TEST_F(Muros, ASelectionHoldsWholeWalls) {
    const Id a = line({0, 0}, {4, 0}), b = line({0, 1}, {4, 1}), alone = line({9, 9}, {8, 8}),
             gone = line({7, 7}, {6, 6});
    EnlazaCarasMuro(d, a, b);
    d.remove(gone);
    using Ids = std::vector<Id>;
    EXPECT_EQ(AgrupaEnlazados(d, Ids{a}), (Ids{b, a}));
    EXPECT_EQ(AgrupaEnlazados(d, Ids{alone, b, gone, a, b}), (Ids{alone, a, b}));
}

TEST_F(Muros, TextsMoveWithTheirZone) {
    const Id below = line({0, 0}, {4, 0});
    const Id zone = d.add(Insert{.block = d.defineBlock("VARKO_ZONAB", {}, {}), .position = {}});
    const Id text = d.add(Text{.string = "Salón", .position = {}});
    const Id above = line({0, 1}, {4, 1});
    handle(text, etiqueta::ZonaBorrado, zone);
    handle(text, etiqueta::Muro, below);
    EXPECT_EQ(partner(text)->id, zone);

    TraeAlFrenteConEnlace(d, text);
    EXPECT_EQ(d.ids(d.model()), (std::vector{below, above, zone, text}));
    MandaAlFondoObjeto(d, text);
    EXPECT_EQ(d.ids(d.model()), (std::vector{text, below, above})) << "at the back it would hide nothing";
    EXPECT_FALSE(d[text].properties().has(etiqueta::ZonaBorrado));
}
