// Plane geometry with the tolerances that drawings depend on.
#include "geometria_plana.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

testing::AssertionResult en(const std::optional<Point> &got, Point wanted, double within = 1e-9) {
    if (got && distance(*got, wanted) <= within) return testing::AssertionSuccess();
    auto failure = testing::AssertionFailure();
    return got ? failure << got->x << ", " << got->y : failure << "none";
}

const Shape cara = Line{{0, 0}, {10, 0}};

} // namespace

TEST(GeometriaPlana, CortesYPies) {
    EXPECT_TRUE(en(CorteDosRectas({0, 0}, {1, 1}, {4, 0}, {3, 1}), {2, 2}));
    EXPECT_FALSE(CorteDosRectas({0, 0}, {0.002, 0}, {0, 0.001}, {0.002, 0.004})); // too short to tell
    EXPECT_TRUE(en(PiePerpendicular({0, 0}, {4, 4}, {4, 0}), {2, 2}));
    EXPECT_TRUE(en(PiePerpendicular({1, 1}, {1, 1}, {4, 5}), {1, 5}));
    EXPECT_EQ(LadoDeRecta({0, 0}, {1, 0}, {5, 1}), 1);
    EXPECT_EQ(LadoDeRecta({0, 0}, {1, 0}, {5, 0.000009}), 0);
    EXPECT_TRUE(en(PuntoADistancia({3, 3}, {3, 3}, 5), {3, 3}));
    const auto [left, right] = PuntosPerpendiculares({0, 0}, {10, 0.00001}, 1);
    EXPECT_EQ(left.x, 0);
    EXPECT_TRUE(en(left, {0, 1}));
    EXPECT_TRUE(en(right, {0, -1}));
    for (const auto &[x, within] : {std::pair{-0.00009, true}, {10.00009, true}, {10.0002, false}})
        EXPECT_EQ(PuntoEnSegmento({0, 0}, {10, 1}, {x, 77}), within) << x;
}

TEST(GeometriaPlana, CorteCirculos) {
    const auto cut = [](double r, double s, double far) { return CorteCirculos({{0, 0}, r}, {{far, 0}, s}); };
    EXPECT_EQ(cut(1, 1, 2).size(), 1u);
    EXPECT_EQ(cut(1, 1, 1.996).size(), 1u);
    EXPECT_EQ(cut(1, 1, 3).size(), 0u);
    EXPECT_EQ(cut(3, 1, 1).size(), 0u);
    const auto two = cut(5, 4, 3); // the chord passes through the second centre
    ASSERT_EQ(two.size(), 2u);
    EXPECT_TRUE(en(two[0], {3, 4}, 1e-8));
    EXPECT_TRUE(en(two[1], {3, -4}, 1e-8));
}

TEST(GeometriaPlana, PuntoInteriorFigura) {
    Polyline square, rhombus;
    for (const Point p : {Point{0, 0}, {10, 0}, {10, 10}, {0, 10}, {0, 0}})
        square.vertices.push_back({p});
    for (const Point p : {Point{0, 0}, {5, 5}, {10, 0}, {5, -5}})
        rhombus.vertices.push_back({p});
    const auto at = [&](double x, double y) { return PuntoInteriorFigura(square, {x, y}); };
    EXPECT_EQ(at(5, 5), Posicion::Dentro);
    for (const Point p : {Point{0, 5}, {10, 3}, {5, 0}, {5, 10}})
        EXPECT_EQ(at(p.x, p.y), Posicion::Borde);
    EXPECT_EQ(at(11, 5), Posicion::Fuera);
    EXPECT_EQ(PuntoInteriorFigura(rhombus, {5, 0}), Posicion::Dentro); // level with two corners
    const Shape circle = Circle{{0, 0}, 2};
    EXPECT_EQ(PuntoInteriorFigura(circle, {2, 0}), Posicion::Borde);
    EXPECT_EQ(PuntoInteriorFigura(circle, {1.9999, 0}), Posicion::Dentro);
    EXPECT_EQ(PuntoInteriorFigura(circle, {2.0001, 0}), Posicion::Fuera);
    EXPECT_EQ(PuntoInteriorFigura(cara, {5, 0}), Posicion::Fuera);
}
