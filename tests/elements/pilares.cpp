// Pillars with a covering in walls: the outline stays closed around them.
#include "caras_muro.h"
#include "geometry/curves.h"
#include "pilar.h"
#include "recubrimiento.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

void muro(Document &d, const Shape &a, const Shape &b) {
    const Id una = d.add(a), otra = d.add(b);
    EnlazaCarasMuro(d, una, otra);
}

// A room of 5 × 4 with a wall across it, and a curved one beside.
void planta(Document &d) {
    muro(d, Line{{0, 0}, {1.75, 0}}, Line{{0.25, 0.25}, {1.75, 0.25}});
    muro(d, Line{{1.75, 0}, {5, 0}}, Line{{2, 0.25}, {4.75, 0.25}});
    muro(d, Line{{5, 0}, {5, 4}}, Line{{4.75, 0.25}, {4.75, 3.75}});
    muro(d, Line{{5, 4}, {2, 4}}, Line{{4.75, 3.75}, {2, 3.75}});
    muro(d, Line{{2, 4}, {0, 4}}, Line{{1.75, 3.75}, {0.25, 3.75}});
    muro(d, Line{{0, 4}, {0, 0}}, Line{{0.25, 3.75}, {0.25, 0.25}});
    // Stands between x 1.75 and 2 and ends on the inner faces, which break off there, so that
    // every end of the room's lines meets another.
    muro(d, Line{{2, 0.25}, {2, 3.75}}, Line{{1.75, 0.25}, {1.75, 3.75}});
    // Its four ends meet nothing, so the plan has loose ends before a pillar is put in.
    muro(d, Arc{{10, 0}, 3, 0, pi}, Arc{{10, 0}, 3.25, 0, pi});
}

int sueltos(const Document &d) { // ends that meet no other line
    int solos = 0;
    for (const Id id : d.all())
        if (const auto cara = CaraDe(d[id].shape))
            for (const Point extremo : {cara->start, cara->end})
                solos += std::ranges::none_of(d.all(), [&](Id otra) {
                    // The kind is asked first, which keeps curves::nearest from being called on an
                    // Insert. Touching another line anywhere along it counts, not just at its
                    // ends.
                    return otra != id && d[otra].kind() != Kind::Insert &&
                           curves::nearest(d[otra].shape, extremo)->distance < 0.001;
                });
    return solos;
}

} // namespace

TEST(Pilares, CierranLosMurosQueCortan) {
    const Point sitios[] = {{3.5, 0.125}, {3.5, 0.3},  {3.5, 0.2},    {0.1, 0.1},     {0.5, 0.125}, {2.1, 0.125},
                            {1.9, 0.2},   {1.875, 2},  {4.8, 3.8},    {4.75, 2},      {10, 3.125},  {10, 3.3},
                            {7.9, 2.4},   {3.5, 0.05}, {1.875, 0.05}, {1.875, 0.125}, {2.31, 0.41}};
    for (const Point sitio : sitios)
        for (const double giro : {0.0, 0.3, pi / 4, pi / 2})
            for (const Pilar &pilar : {Pilar{0.3, 0.3}, Pilar{0.6, 0.2}}) {
                // 17 places, 4 turns and 2 sizes make 136 cases through the same lines; the trace
                // tells which one failed.
                SCOPED_TRACE(testing::Message() << sitio.x << " " << sitio.y << " " << giro << " " << pilar.largo);
                Document d;
                planta(d);
                // Taken before the pillar, as a count to come back to: the test asks for no new
                // loose ends, not for none.
                const int abiertos = sueltos(d);
                const Id id = d.add(Insert{.block = DefinePilar(d, pilar), .position = sitio, .rotation = giro});
                RodeaPilar(d, id, pilar, 0.05);
                EXPECT_EQ(sueltos(d), abiertos);
            }
}

TEST(Pilares, DentroDeUnMuroGruesoNoSeRecubren) {
    Document d;
    muro(d, Arc{{0, 0}, 3, 0, pi}, Arc{{0, 0}, 3.6, 0, pi});
    const auto lineas = [&](Point sitio) {
        return PlaneaPilar(d, {0.3, 0.3}, 0.05, Transform::move(sitio)).recubrimiento.size();
    };
    // With its covering the pillar reaches from 3.1 to 3.5, inside the wall from 3 to 3.6, so no
    // line is drawn. At 2.5 it ends at 2.7, short of the wall, and has all four sides.
    EXPECT_EQ(lineas({0, 3.3}), 0u);
    EXPECT_EQ(lineas({0, 2.5}), 4u);
}

TEST(Pilares, Nombres) {
    // Metres are written as whole millimetres. A round pillar has zero for its second size, and
    // LeePilar knows it by that, written with three digits or one.
    EXPECT_EQ(NombrePilar({0.3, 0.4}), "VARKO_PI_300_400");
    EXPECT_EQ(NombrePilar({0.35, 0.35, true}), "VARKO_PI_350_000");
    for (const char *redondo : {"VARKO_PI_350_000", "VARKO_PI_350_0"})
        EXPECT_TRUE(LeePilar(redondo)->redondo);
    EXPECT_FALSE(LeePilar("VARKO_PU_350_000"));
}

TEST(Pilares, ADistanciaDeParamentos) {
    const LineaElegida suelo{{{0, 0}, {5, 0}}, {3, 0}, {}}, pared{{{0, -2}, {0, 5}}, {0, 3}, {}},
        techo{{{0, 4}, {5, 4}}, {1, 4}, {}};
    // A negative distance goes to the other side of the line. suelo and techo are parallel and do
    // not cross: with 0 for both, the middle between them comes out; with 0 for suelo alone, its
    // end nearer to the point given with it, 2 away from (3, 0) against 3; with 0.1 for both,
    // nothing.
    const struct {
        const LineaElegida &una;
        double d1;
        const LineaElegida &otra;
        double d2;
        std::optional<Point> donde;
    } casos[] = {{suelo, 0.1, pared, 0.2, Point{0.2, 0.1}}, {suelo, -0.1, pared, 0.2, Point{0.2, -0.1}},
                 {suelo, 0, pared, 0.08, Point{0.08, 0}},   {suelo, 0, pared, 0, Point{0, 0}},
                 {suelo, 0, techo, 0, Point{2.5, 2}},       {suelo, 0.1, techo, 0.1, {}},
                 {suelo, 0, techo, 0.1, Point{5, 0}}};
    for (const auto &[una, d1, otra, d2, donde] : casos) {
        const auto hallado = ADistancia(una, d1, otra, d2);
        ASSERT_EQ(hallado.has_value(), donde.has_value());
        // In the case without a point both are empty here, and neither may be dereferenced.
        if (!donde) continue;
        EXPECT_LT(distance(*hallado, *donde), 1e-6) << hallado->x << " " << hallado->y;
    }
}
