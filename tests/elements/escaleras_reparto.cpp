// Stairs and distributions, as figures.
#include "escalera.h"
#include "reparto.h"

#include <gmock/gmock.h>

using namespace engine;

TEST(Escaleras, Peldanos) {
    // 3.4 and 1.7 come out at 0.17 a step. 3 / 0.17 = 17.6 gives 17, so a part of a step is
    // dropped, and 1e9 stops at 999.
    const std::pair<double, int> casos[] = {{3.4, 20}, {1.7, 10}, {3, 17}, {0.1, 0}, {1e9, 999}};
    for (const auto &[alto, peldanos] : casos)
        EXPECT_EQ(PeldanosPara(alto), peldanos) << alto;
}

TEST(Escaleras, Perfil) {
    DatosEscalera datos{.peldanos = 3, .tabica = 0.2, .huella = 0.3};
    std::vector<Point> puntos;
    // The third argument gives the direction alone: after 3 steps the profile stops at (0.4, 0.4),
    // short of (0, 0).
    for (const Line &linea : Escalera(datos, {1, 1}, {0, 0})) // to the lower left
        puntos.push_back(linea.end);
    const std::vector<Point> bajan{{1, 0.8}, {0.7, 0.8}, {0.7, 0.6}, {0.4, 0.6}, {0.4, 0.4}};
    ASSERT_EQ(puntos.size(), bajan.size());
    for (std::size_t i = 0; i < bajan.size(); ++i)
        EXPECT_LT(distance(puntos[i], bajan[i]), 1e-9) << i;

    // Flights: lines drawn, and the height that the highest one reaches.
    const struct {
        // A flight of n steps seen from its side has 2n - 1 lines. With primero 4 the first has 7,
        // the landing 1 and the other six steps 11.
        int peldanos, tramos, angulo, primero;
        std::size_t lineas;
    } casos[] = {{10, 2, 0, 0, 19},               // a landing in place of a tread
                 {10, 2, 180, 4, 7 + 1 + 11},     // back over the first flight
                 {10, 2, 90, 0, 9 + 1 + 15},      // three lines for each step seen from its front
                 {10, 3, 0, 0, 9 + 1 + 6 + 5},    // 5, 2, 3
                 {14, 3, 0, 0, 13 + 1 + 12 + 5}}; // 7, 4, 3
    for (const auto &[peldanos, tramos, angulo, primero, lineas] : casos) {
        datos = {peldanos, 0.2, 0.3, tramos, angulo, primero, 0, 1, 1.5};
        const std::vector<Line> perfil = Escalera(datos, {}, {1, 1});
        EXPECT_EQ(perfil.size(), lineas) << peldanos << " " << tramos << " " << angulo;
        double alto = 0;
        for (const Line &linea : perfil)
            alto = std::max(alto, linea.end.y);
        EXPECT_NEAR(alto, peldanos * 0.2, 1e-9);
    }
    datos = {10, 0.2, 0.3, 2, 180, 12}; // more in the first flight than the stair has: nothing comes back
    // The first flight is not cut to the stair's 10 steps: 12 give 2 × 12 - 1 = 23 lines, and the
    // landing one more.
    EXPECT_EQ(Escalera(datos, {}, {1, 1}).size(), 23 + 1u);
}

TEST(Repartos, EnUnaLinea) {
    // Five over 10 stand 10 / 4 = 2.5 apart, or with -1 at both ends 10 / 5 = 2 apart, from half a
    // step in. Without a count the length decides: 3 apart on 10 there is room for 4, and the 1
    // left over is shared, so they start at 0.5.
    const struct {
        Reparto reparto;
        double largo;
        // In doubles 1.2 / 0.4 is a little under 3, yet the point at 1.2 must not be lost.
        std::vector<double> donde;
    } casos[] = {{{5, 1}, 3, {0, 1, 2, 3, 4}},
                 {{5, 0, 10, -1, -1}, 3, {1, 3, 5, 7, 9}},
                 {{5, 0, 10}, 3, {0, 2.5, 5, 7.5, 10}},
                 {{0, 3}, 10, {0.5, 3.5, 6.5, 9.5}},
                 {{0, 0.4, 1.2}, 5, {0, 0.4, 0.8, 1.2}},
                 {{1, 0, 0, 2}, 5, {2}},
                 {{0, 0.0001}, 10, {}}};
    for (const auto &[reparto, largo, donde] : casos) {
        const std::vector<Point> puntos = Reparte(reparto, {}, std::array{Point{}, Point{largo, 0}});
        ASSERT_EQ(puntos.size(), donde.size());
        for (std::size_t i = 0; i < donde.size(); ++i)
            EXPECT_NEAR(puntos[i].x, donde[i], 1e-9);
    }
    EXPECT_FALSE(Rebasa({3, 4, 10}));
    EXPECT_TRUE(Rebasa({3, 4, 10, 2, 2}));
    EXPECT_TRUE(FaltanDatos({}));
}

TEST(Repartos, EnFilasYColumnas) {
    const std::array esquinas{Point{0, 0}, Point{10, 0}, Point{0, 5}};
    const std::vector<Point> puntos = Reparte({2, 10}, Reparto{2, 5}, esquinas);
    EXPECT_EQ(puntos, (std::vector<Point>{{0, 0}, {10, 0}, {0, 5}, {10, 5}}));
    EXPECT_TRUE(Reparte({2, 10}, Reparto{2, 5}, std::array{Point{0, 0}, Point{10, 0}, Point{20, 0}}).empty());
    // Nearly 100 million points are refused whole, not cut short.
    EXPECT_TRUE(Reparte({9999, 1}, Reparto{9999, 1}, esquinas).empty());
}
