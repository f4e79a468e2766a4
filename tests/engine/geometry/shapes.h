// Short ways to write curves in the tests, and to compare points with a message that shows them.
#pragma once

#include "geometry/curves.h"

#include <gtest/gtest.h>
#include <iomanip>

namespace engine {

// Googletest finds this by argument-dependent lookup, so it has to stay in the namespace of Point;
// fifteen digits let differences near 1e-9 show.
inline void PrintTo(const Point &p, std::ostream *out) {
    *out << std::setprecision(15) << '(' << p.x << ", " << p.y << ')';
}

struct At {
    double x, y, bulge = 0;
};
inline Polyline path(std::initializer_list<At> vertices, bool closed = false, bool smooth = false) {
    Polyline line;
    for (const At &v : vertices)
        line.vertices.push_back({{v.x, v.y}, v.bulge});
    line.closed = closed;
    line.smooth = smooth;
    return line;
}

// Compares in order, so the same points from another start differ. Unequal sizes end it before the
// loop, which keeps the index valid for both lists; a distance equal to within still passes.
inline ::testing::AssertionResult same(const std::vector<Point> &got, const std::vector<Point> &wanted, double within) {
    bool equal = got.size() == wanted.size();
    for (std::size_t i = 0; equal && i < got.size(); ++i)
        equal = distance(got[i], wanted[i]) <= within;
    if (equal) return ::testing::AssertionSuccess();
    return ::testing::AssertionFailure() << ::testing::PrintToString(got) << " instead of "
                                         << ::testing::PrintToString(wanted);
}

} // namespace engine
