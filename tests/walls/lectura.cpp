// What is read from the walls of a drawing.
#include "geometry/curves.h"
#include "lectura/cortes.h"
#include "lectura/recinto.h"
#include "muros.h"

#include <array>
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
        const auto contorno = ids.empty() ? std::nullopt : RecintoDe(documento, ids.front(), p);
        return contorno ? curves::area(contorno->borde) : -1;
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
    const std::array rincon{Point{20, 0.994}, Point{20, 0}, Point{20.03, 0}, Point{20.03, -1},
                            Point{22, -1},    Point{22, 1}, Point{19, 1}}; // almost closed, with a short side
    for (std::size_t i = 1; i < rincon.size(); ++i)
        documento.add(Line{rincon[i - 1], rincon[i]});
    EXPECT_THAT(superficie({21, -1}), DoubleNear(3.97, 1e-9));

    std::vector<double> alturas;
    for (const Point p : CortesConMuros(documento, {{1, 4}, {1, -1}}, false))
        alturas.push_back(p.y);
    EXPECT_THAT(alturas, testing::Pointwise(testing::DoubleNear(1e-9), {3.25, 3., 0., -0.25}));
}

// In a plan of another office: plain lines, and a door that is a leaf and its swing, loose or as a block.
TEST(Lectura, RecintosEntreLineas) {
    Document documento;
    const auto dibuja = [&](std::vector<Line> lineas) {
        for (const Line &linea : lineas)
            documento.add(linea);
    };
    const auto recinto = [&](Point p) {
        const auto hallado = RecintoEn(documento, p, Lindes::Todo);
        return hallado ? std::pair(std::round(1e4 * curves::area(hallado->borde)) / 1e4, hallado->ejes)
                       : std::pair(0., 0);
    };
    documento.add(Rectangle{{-0.25, -0.25}, 8.6, 4.5});
    documento.add(Rectangle{{0, 0}, 8.1, 4});
    dibuja({{{4, 0}, {4, 1}},
            {{4, 1}, {4.1, 1}},
            {{4.1, 1}, {4.1, 0}},
            {{4, 4}, {4, 1.8}},
            {{4, 1.8}, {4.1, 1.8}},
            {{4.1, 1.8}, {4.1, 4}}});
    const std::vector<std::vector<Entity>> puertas{
        {{.shape = Rectangle{{4.1, 1}, 0.8, 0.04}}, {.shape = Arc{{4.1, 1}, 0.8, 0, pi / 2}}},
        {{.shape = Rectangle{{4.1, 1}, 0.8, 0.04}},
         {.shape = Line{{4.1, 1}, {4.1, 1.8}}}, // with its threshold
         {.shape = Arc{{4.1, 1}, 0.8, 0, pi / 2}}},
        {{.shape = Line{{4.1, 1}, {4.9, 1}}}, {.shape = Arc{{4.1, 1}, 0.8, 0, pi / 2}}},
        {{.shape = Line{{4.05, 1.05}, {4.75, 1.05}}}, {.shape = Arc{{4.05, 1.05}, 0.7, 0, pi / 2}}}, // in a frame
        {{.shape = Arc{{4, 1}, 0.4, pi / 2, pi}}, {.shape = Arc{{4, 1.8}, 0.4, pi, 3 * pi / 2}}}};   // of two leaves
    for (std::size_t i = 0; i < 2 * puertas.size(); ++i) {
        const std::vector<Entity> &puerta = puertas[i / 2];
        std::vector<Id> suyas;
        if (i % 2)
            suyas = {documento.add(Insert{.block = documento.defineBlock(QString("HOJA%1").arg(i), {}, puerta)})};
        else
            for (const Entity &parte : puerta)
                suyas.push_back(documento.add(parte));
        EXPECT_EQ(recinto({1, 1}), std::pair(16., 0)) << i;
        EXPECT_EQ(recinto({4.3, 1.2}), std::pair(16., 0)) << i;
        if (i + 1 < 2 * puertas.size())
            for (const Id id : suyas)
                documento.remove(id);
    }
    dibuja({{{2, -1}, {2, 5}}}); // axes
    documento.add(Polyline{{{{-1, 3}}, {{9, 3}}}});
    EXPECT_EQ(recinto({1, 1}), std::pair(16., 2));
    dibuja({{{6, 0}, {6, 4}}}); // no axis: it ends at the walls
    EXPECT_EQ(recinto({5, 2}), std::pair(7.6, 1));

    for (const double x : {20., 20.25, 24., 24.25}) // walls whose faces were drawn too long
        dibuja({{{x, -1}, {x, 5.25}}, {{19, x - 20}, {25.25, x - 20}}});
    EXPECT_EQ(recinto({21, 1}), std::pair(3.75 * 3.75, 0));
}

// What lies on a side again, and ends soon, does not turn the way back.
TEST(Lectura, LineaCortaSobreOtra) {
    Document documento;
    for (const Line &linea : {Line{{0, 0}, {2, 0}},
                              {{1.95, 2e-5}, {2, 3e-5}},
                              {{2, 0}, {4, 0}},
                              {{4, -3}, {4, 3}},
                              {{4, 3}, {0, 3}},
                              {{0, 3}, {0, -3}},
                              {{0, -3}, {4, -3}},
                              {{2, 0}, {2, -3}}})
        documento.add(linea);
    const auto recinto = RecintoEn(documento, {1, 1}, Lindes::Todo);
    ASSERT_TRUE(recinto);
    EXPECT_THAT(curves::area(recinto->borde), DoubleNear(12, 1e-3));
}

// A pillar that is four plain lines, crossed by two others, closes the room between two partitions.
TEST(Lectura, PilarDeLineasSueltas) {
    Document documento;
    for (const Line &trazo : {Line{{0, 0}, {8, 0}}, {{8, 0}, {8, 4}}, {{8, 4}, {0, 4}}, {{0, 4}, {0, 0}}})
        EjecutaAccionEnMuro(documento, {trazo, 0.25, Lado::Derecha});
    for (const Line &trazo : {Line{{0, 2}, {3.85, 2}}, {{4.15, 2}, {8, 2}}})
        EjecutaAccionEnMuro(documento, {trazo, 0.1});
    EXPECT_NEAR(curves::area(RecintoEn(documento, {1, 1}, Lindes::Muros)->borde), 32 - 0.1 * 7.7, 1e-6);
    const std::array p{Point{3.85, 1.85}, Point{4.15, 1.85}, Point{4.15, 2.15}, Point{3.85, 2.15}};
    for (const auto &[a, b] : {std::pair{0, 1}, {1, 2}, {2, 3}, {3, 0}, {0, 2}, {1, 3}})
        documento.add(Line{p[a], p[b]});
    const double abajo = curves::area(RecintoEn(documento, {1, 1}, Lindes::Muros)->borde);
    const double arriba = curves::area(RecintoEn(documento, {1, 3}, Lindes::Muros)->borde);
    EXPECT_NEAR(abajo + arriba, 32 - 0.1 * 7.7 - 0.09, 1e-6);
}
