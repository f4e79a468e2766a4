#include "repeticion.h"

#include <gtest/gtest.h>

using engine::Point;

namespace {

// Where the copies of a point end up.
std::vector<Point> copies(const Desplazamiento &step, QChar mode, int count, Point of) {
    std::vector<Point> all;
    for (const engine::Transform &transform : Repeticiones(step, mode, count))
        all.push_back(transform(of));
    return all;
}

void expectNear(const std::vector<Point> &found, const std::vector<Point> &wanted) {
    ASSERT_EQ(found.size(), wanted.size());
    for (std::size_t i = 0; i < found.size(); ++i)
        EXPECT_LT(engine::distance(found[i], wanted[i]), 1e-9) << i;
}

} // namespace

TEST(Repeticiones, stepAfterStepOrWithinOne) {
    const Desplazamiento step{.ids = {}, .base = {1, 1}, .destino = {3, 1}};
    expectNear(copies(step, '*', 3, {0, 0}), {{2, 0}, {4, 0}, {6, 0}});
    expectNear(copies(step, '/', 4, {0, 0}), {{0.5, 0}, {1, 0}, {1.5, 0}, {2, 0}});
    EXPECT_TRUE(copies(step, '*', 0, {0, 0}).empty());
    EXPECT_TRUE(copies(step, '/', -2, {0, 0}).empty());
}

TEST(Repeticiones, turns) {
    const Desplazamiento quarter{.ids = {}, .base = {0, 0}, .destino = {}, .giro = true, .angulo = engine::pi / 2};
    expectNear(copies(quarter, '*', 3, {1, 0}), {{0, 1}, {-1, 0}, {0, -1}});
    // Divided the other way round: the three quarters that are left.
    expectNear(copies(quarter, '/', -3, {1, 0}), {{0, -1}, {-1, 0}, {0, 1}});
}
