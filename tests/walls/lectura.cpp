// What is read from the walls of a drawing.
#include "geometry/curves.h"
#include "lectura/cortes.h"
#include "lectura/recinto.h"
#include "muros.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::DoubleNear;

// A room of 4 by 3 with a partition that ends free in it and one outside, from either side of its walls.
TEST(Lectura, ContornoDeRecinto) {
    Document documento;
    for (const Line &trazo : {Line{{0, 0}, {4, 0}}, {{4, 0}, {4, 3}}, {{4, 3}, {0, 3}}, {{0, 3}, {0, 0}}})
        EjecutaAccionEnMuro(documento, {trazo, 0.25, Lado::Derecha});
    const auto superficie = [&](Point p) {
        const std::vector<Id> ids = documento.at(p, 0.01);
        const auto contorno = ids.empty() ? std::nullopt : ContornoRecinto(documento, ids.front(), 0.01);
        return contorno && contorno->closed ? curves::area(*contorno) : -1;
    };
    EXPECT_THAT(superficie({1, 0}), DoubleNear(12, 1e-9));
    EXPECT_THAT(superficie({1, -0.25}), DoubleNear(4.5 * 3.5, 1e-9));
    EjecutaAccionEnMuro(documento, {Line{{2, 0}, {2, 1}}, 0.1});
    EjecutaAccionEnMuro(documento, {Line{{4.25, 1}, {6, 1}}, 0.1});
    EXPECT_THAT(superficie({1, 0}), DoubleNear(11.9, 1e-9));
    EXPECT_THAT(superficie({4, 2}), DoubleNear(11.9, 1e-9));
    documento.add(Line{{10, 0}, {12, 0}}); // plain lines, a closed figure and an open one
    documento.add(Line{{12, 0}, {12, 1}});
    EXPECT_EQ(superficie({11, 0}), -1);
    documento.add(Line{{10, 0}, {12, 1}});
    EXPECT_THAT(superficie({11, 0}), DoubleNear(1, 1e-9));

    std::vector<double> alturas;
    for (const Point p : CortesConMuros(documento, {{1, 4}, {1, -1}}, false))
        alturas.push_back(p.y);
    EXPECT_THAT(alturas, testing::Pointwise(testing::DoubleNear(1e-9), {3.25, 3., 0., -0.25}));
}
