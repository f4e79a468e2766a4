// Points, boxes and plane transforms: the values that all geometry is made of.
// Every stored point has x, y and z; geometry works in x and y and carries z along.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numbers>

namespace engine {

inline constexpr double pi = std::numbers::pi;

struct Point {
    double x = 0, y = 0, z = 0;

    friend constexpr Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Point operator*(Point a, double f) { return {a.x * f, a.y * f, a.z * f}; }
    friend constexpr bool operator==(const Point &, const Point &) = default;
};

constexpr double dot(Point a, Point b) {
    return a.x * b.x + a.y * b.y;
}
constexpr double cross(Point a, Point b) {
    return a.x * b.y - a.y * b.x;
}
inline double length(Point v) {
    return std::hypot(v.x, v.y);
}
inline double distance(Point a, Point b) {
    return length(b - a);
}
constexpr Point midpoint(Point a, Point b) {
    return {(a.x + b.x) / 2, (a.y + b.y) / 2, (a.z + b.z) / 2};
}

// The angle brought into 0 up to (not including) 2π.
inline double normalAngle(double angle) {
    angle = std::fmod(angle, 2 * pi);
    if (angle < 0) angle += 2 * pi;
    return angle >= 2 * pi ? 0 : angle;
}
// Direction from a to b, 0 up to 2π; 0 for equal points.
inline double angle(Point a, Point b) {
    return a.x == b.x && a.y == b.y ? 0 : normalAngle(std::atan2(b.y - a.y, b.x - a.x));
}
inline Point polar(Point from, double direction, double far) {
    return {from.x + far * std::cos(direction), from.y + far * std::sin(direction), from.z};
}

struct Box {
    Point min{std::numeric_limits<double>::infinity(), std::numeric_limits<double>::infinity(), 0};
    Point max{-std::numeric_limits<double>::infinity(), -std::numeric_limits<double>::infinity(), 0};

    Box() = default;
    Box(Point a, Point b)
        : min{std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)}, max{std::max(a.x, b.x), std::max(a.y, b.y),
                                                                               std::max(a.z, b.z)} {}

    friend constexpr bool operator==(const Box &, const Box &) = default;
    bool empty() const { return min.x > max.x || min.y > max.y; }
    double width() const { return empty() ? 0 : max.x - min.x; }
    double height() const { return empty() ? 0 : max.y - min.y; }
    Point centre() const { return midpoint(min, max); }
    void add(Point p) { add(Box(p, p)); }
    void add(const Box &b) {
        if (b.empty()) return;
        const bool first = empty();
        min = {std::min(min.x, b.min.x), std::min(min.y, b.min.y), first ? b.min.z : std::min(min.z, b.min.z)};
        max = {std::max(max.x, b.max.x), std::max(max.y, b.max.y), first ? b.max.z : std::max(max.z, b.max.z)};
    }
    Box grown(double by) const {
        return empty() ? *this : Box({min.x - by, min.y - by, min.z}, {max.x + by, max.y + by, max.z});
    }
    std::array<Point, 4> corners() const { return {min, {max.x, min.y}, max, {min.x, max.y}}; } // the lower left first
    bool contains(Point p) const { return p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y; }
    bool contains(const Box &b) const { return !b.empty() && contains(b.min) && contains(b.max); }
    bool meets(const Box &b) const {
        return min.x <= b.max.x && b.min.x <= max.x && min.y <= b.max.y && b.min.y <= max.y;
    }
};

// x' = a·x + c·y + dx,  y' = b·x + d·y + dy; z is moved by dz.
struct Transform {
    double a = 1, b = 0, c = 0, d = 1, dx = 0, dy = 0, dz = 0;

    static Transform move(Point by) { return {1, 0, 0, 1, by.x, by.y, by.z}; }
    static Transform rotate(Point centre, double angle) {
        const double cosine = std::cos(angle), sine = std::sin(angle);
        return about(centre, {cosine, sine, -sine, cosine});
    }
    static Transform scale(Point centre, double x, double y) { return about(centre, {x, 0, 0, y}); }
    static Transform mirror(Point p, Point q) {
        const double twice = 2 * engine::angle(p, q);
        return about(p, {std::cos(twice), std::sin(twice), std::sin(twice), -std::cos(twice)});
    }

    Point operator()(Point p) const { return {a * p.x + c * p.y + dx, b * p.x + d * p.y + dy, p.z + dz}; }
    // The box around what was turned.
    Box operator()(const Box &box) const {
        Box result;
        if (!box.empty())
            for (const Point corner : box.corners())
                result.add((*this)(corner));
        return result;
    }
    // A direction or distance: not moved.
    Point direction(Point v) const { return {a * v.x + c * v.y, b * v.x + d * v.y, v.z}; }
    double determinant() const { return a * d - b * c; }
    bool mirrors() const { return determinant() < 0; }
    // Circles stay circles.
    bool uniform() const {
        const double size = std::abs(a) + std::abs(b) + std::abs(c) + std::abs(d);
        return std::abs(a * c + b * d) <= 1e-9 * size * size &&
               std::abs(std::hypot(a, b) - std::hypot(c, d)) <= 1e-9 * size;
    }
    double scaling() const { return std::sqrt(std::abs(determinant())); }
    Transform inverse() const {
        const double det = determinant();
        Transform t{d / det, -b / det, -c / det, a / det, 0, 0, -dz};
        t.dx = -(t.a * dx + t.c * dy);
        t.dy = -(t.b * dx + t.d * dy);
        return t;
    }
    // First the right one, then the left one.
    friend Transform operator*(const Transform &l, const Transform &r) {
        return {l.a * r.a + l.c * r.b,
                l.b * r.a + l.d * r.b,
                l.a * r.c + l.c * r.d,
                l.b * r.c + l.d * r.d,
                l.a * r.dx + l.c * r.dy + l.dx,
                l.b * r.dx + l.d * r.dy + l.dy,
                l.dz + r.dz};
    }

private:
    static Transform about(Point centre, Transform t) {
        const Point moved = t(centre);
        t.dx = centre.x - moved.x;
        t.dy = centre.y - moved.y;
        return t;
    }
};

} // namespace engine
