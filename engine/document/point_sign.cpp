/*
 * Supplies the shape and the size of point marks separately: shapes are lists of lines about the
 * origin, and the size is the factor to draw them at. The shapes for all 128 modes are made at the
 * first call and kept, so callers get a reference that stays valid and costs only a lookup.
 */
#include "document/point_sign.h"

namespace engine {
namespace {

// 0 to 4: dot, nothing, cross, diagonal cross, tick; with 32 a circle, with 64 a square about it.
std::vector<std::vector<Point>> linesOf(int mode) {
    std::vector<std::vector<Point>> lines;
    switch (mode & 7) {
    case 0:
        lines = {{{0, 0}}};
        break;
    case 2:
        lines = {{{-1, 0}, {1, 0}}, {{0, -1}, {0, 1}}};
        break;
    case 3:
        lines = {{{-1, -1}, {1, 1}}, {{-1, 1}, {1, -1}}};
        break;
    case 4:
        lines = {{{0, 0}, {0, 0.5}}};
        break;
    default:
        break;
    }
    if (mode & 32) {
        // The loop runs to 48 inclusive, so the 49th point closes the circle.
        constexpr int steps = 48;
        std::vector<Point> &circle = lines.emplace_back();
        for (int i = 0; i <= steps; ++i)
            circle.push_back(polar({}, 2 * pi * i / steps, 0.5));
    }
    if (mode & 64) lines.push_back({{-0.5, -0.5}, {0.5, -0.5}, {0.5, 0.5}, {-0.5, 0.5}, {-0.5, -0.5}});
    return lines;
}

} // namespace

const std::vector<std::vector<Point>> &pointSign(const Settings &settings, const PointMark &mark) {
    static const auto all = [] {
        std::array<std::vector<std::vector<Point>>, 128> signs;
        for (int i = 0; i < 128; ++i)
            signs[std::size_t(i)] = linesOf(i);
        return signs;
    }();
    constexpr int nothing = 1, cross = 3; // below them a mere dot
    // A mode of 33, nothing within a circle, is above 1 and so counts as seen; only plain 0 and 1
    // are replaced by the cross.
    const bool seen = mark.fixedSize == 0 || settings.pointMode > nothing;
    return all[std::size_t((seen ? settings.pointMode : cross) & 127)];
}

double signSize(const Settings &settings, const PointMark &mark, double unitsPerMm) {
    constexpr double pixel = 25.4 / 96;
    // A fixedSize of 200 gives 1 mm, and a pointSize of -8 gives 8 pixels or about 2.12 mm.
    return mark.fixedSize != 0      ? std::abs(mark.fixedSize) / 200. * unitsPerMm
           : settings.pointSize > 0 ? settings.pointSize
           : settings.pointSize < 0 ? -settings.pointSize * pixel * unitsPerMm
                                    : 1.25 * unitsPerMm;
}

} // namespace engine
