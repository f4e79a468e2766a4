// What is read from the walls of a drawing.
#include "caras_muro.h"
#include "geometry/curves.h"
#include "lectura/cortes.h"
#include "lectura/huecos.h"
#include "lectura/recinto.h"
#include "muros.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::DoubleNear;

// Beside the line at a point, on the side of another one; -1: none closes there.
static double superficie(const Document &documento, Point en, Point hacia) {
    const std::vector<Id> ids = documento.at(en, 0.01);
    const auto contorno = ids.empty() ? std::nullopt : Recintos(documento, 0.01).junto(ids.front(), en, hacia);
    return contorno && contorno->closed ? curves::area(*contorno) : -1;
}

// A room of 4 by 3 with a partition that ends free in it and one outside, from either side of its walls.
TEST(Lectura, ContornoDeRecinto) {
    Document documento;
    for (const Line &trazo : {Line{{0, 0}, {4, 0}}, {{4, 0}, {4, 3}}, {{4, 3}, {0, 3}}, {{0, 3}, {0, 0}}})
        EjecutaAccionEnMuro(documento, {trazo, 0.25, Lado::Derecha});
    EXPECT_THAT(superficie(documento, {1, 0}, {1, 1}), DoubleNear(12, 1e-9));
    EXPECT_THAT(superficie(documento, {1, -0.25}, {1, -1}), DoubleNear(4.5 * 3.5, 1e-9));
    EXPECT_EQ(superficie(documento, {1, 0}, {1, -0.1}), -1); // inside the wall
    EjecutaAccionEnMuro(documento, {Line{{2, 0}, {2, 1}}, 0.1});
    EjecutaAccionEnMuro(documento, {Line{{4.25, 1}, {6, 1}}, 0.1});
    EXPECT_THAT(superficie(documento, {1, 0}, {1, 1}), DoubleNear(11.9, 1e-9));
    EXPECT_THAT(superficie(documento, {4, 2}, {2, 2}), DoubleNear(11.9, 1e-9));
    documento.add(Line{{10, 0}, {12, 0}}); // plain lines, open and closed
    documento.add(Line{{12, 0}, {12, 1}});
    EXPECT_EQ(superficie(documento, {11, 0}, {11, 1}), -1);
    documento.add(Line{{10, 0}, {12, 1}});
    documento.add(Line{{12, 1}, {11.5, 0.5}}); // leads nowhere
    EXPECT_THAT(superficie(documento, {11, 0}, {11, 0.1}), DoubleNear(1, 1e-9));

    std::vector<double> alturas;
    for (const Point p : CortesConMuros(documento, {{1, 4}, {1, -1}}, false))
        alturas.push_back(p.y);
    EXPECT_THAT(alturas, testing::Pointwise(testing::DoubleNear(1e-9), {3.25, 3., 0., -0.25}));
}

// Walls that only touch others part a room, whatever the side that they touch, and from either of its lines; what
// stands free in it doesn't.
TEST(Lectura, MurosQueTocan) {
    for (const double giro : {0., 0.3, 2.}) {
        Document documento;
        const Transform gira = Transform::rotate({}, giro);
        const auto muro = [&](Line una, Line otra) {
            EnlazaCarasMuro(documento, documento.add(curves::transformed(una, gira)),
                            documento.add(curves::transformed(otra, gira)));
        };
        const auto mide = [&](Point en, Point hacia) { return superficie(documento, gira(en), gira(hacia)); };
        muro({{0, 0}, {10.5, 0}}, {{-0.25, -0.25}, {10.75, -0.25}});
        muro({{10.5, 0}, {10.5, 2.5}}, {{10.75, -0.25}, {10.75, 2.75}});
        muro({{10.5, 2.5}, {0, 2.5}}, {{10.75, 2.75}, {-0.25, 2.75}});
        muro({{0, 2.5}, {0, 0}}, {{-0.25, 2.75}, {-0.25, -0.25}});
        muro({{1, 1}, {2, 1}}, {{1, 1.1}, {2, 1.1}}); // free
        EXPECT_THAT(mide({2, 0}, {2, 1}), DoubleNear(26.25, 1e-6));
        muro({{5.2, 0}, {5.2, 2.5}}, {{5.3, 0}, {5.3, 2.5}});
        for (const Point en : {Point{2, 0}, {2, 2.5}, {0, 1}, {5.2, 1}})
            EXPECT_THAT(mide(en, {3, 1.5}), DoubleNear(13, 1e-6));
        for (const Point en : {Point{9, 0}, {9, 2.5}, {10.5, 1}, {5.3, 1}})
            EXPECT_THAT(mide(en, {7, 1.5}), DoubleNear(13, 1e-6));
        muro({{8, 0}, {8, 1}}, {{8.1, 0}, {8.1, 1}}); // ends in the room
        for (const Point en : {Point{7, 0}, {9, 0}, {8, 0.5}})
            EXPECT_THAT(mide(en, {en.x < 8.05 ? 7. : 9., 0.7}), DoubleNear(12.9, 1e-6));
    }
}

// On the outline of a room of 4 by 3: a gap with a door, one without, and one that a wall has closed. The door of
// another wall has its jamb in the same corner.
TEST(Lectura, HuecosDeRecinto) {
    Document documento;
    const BlockId puerta = documento.defineBlock("VARKO_PU_X", {}, {}), mesa = documento.defineBlock("Mesa", {}, {});
    const auto hueco = [&](Line una, Line otra) {
        const Id id = documento.add(una);
        EnlazaMochetas(documento, id, documento.add(otra));
        return id;
    };
    hueco({{0, 0}, {0, -0.2}}, {{1, 0}, {1, -0.2}});
    const Id suya = documento.add(Insert{puerta, {0, 0}});
    hueco({{0, 0}, {-0.2, 0}}, {{0, -1}, {-0.2, -1}});
    documento.add(Insert{.block = puerta, .position = {0, 0}, .rotation = -pi / 2});
    const Id vacio = hueco({{4, 1}, {4.2, 1}}, {{4, 2}, {4.2, 2}});
    hueco({{3, 3}, {3, 3.2}}, {{2, 3}, {2, 3.2}});
    EnlazaCarasMuro(documento, documento.add(Line{{3, 3}, {2, 3}}), documento.add(Line{{3, 3.2}, {2, 3.2}}));
    documento.add(Insert{mesa, {2, 2}});
    documento.add(Insert{mesa, {9, 2}});
    const Polyline contorno = curves::ring(std::array<Point, 4>{{{0, 0}, {4, 0}, {4, 3}, {0, 3}}});
    const Huecos huecos = HuecosDeRecinto(documento, contorno);
    EXPECT_THAT(huecos.aberturas, testing::UnorderedElementsAre(suya, vacio));
    EXPECT_EQ(huecos.objetos.size(), 1u);
}
