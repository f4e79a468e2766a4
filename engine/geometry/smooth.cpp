// The smooth curve through vertices: a cubic spline that bends without a jump (its second derivative is continuous),
// with the distance between vertices as their step, so that it stays round however unevenly they are spaced. Open ones
// end straight (no bend at the ends), closed ones run through their first vertex like through any other. The same from
// either end, and turned, moved or scaled with its vertices.
#include "geometry/segment.h"

namespace engine::curves {

std::vector<Segment> smoothSegments(std::span<const Vertex> vertices, bool closed) {
    std::vector<Point> points;
    for (const Vertex &v : vertices)
        if (Segment::line(v.at, v.at).sane() &&
            (points.empty() || points.back().x != v.at.x || points.back().y != v.at.y))
            points.push_back(v.at);
    if (closed && points.size() > 1 && points.front().x == points.back().x && points.front().y == points.back().y)
        points.pop_back();

    std::vector<Segment> result;
    const int count = int(points.size()), spans = closed ? count : count - 1;
    if (count < 3) {
        for (int i = 0; i < spans; ++i)
            result.push_back(Segment::line(points[i], points[(i + 1) % count]));
        return result;
    }

    // The influence of a vertex is at most half as large at the next one. A closed curve is worked out as an open one
    // that goes on round for 45 more vertices at both ends, where none of it is left.
    const int lead = closed ? 45 : 0, total = count + 2 * lead;
    const auto point = [&](int i) { return points[(i - lead + 45 * count) % count]; };
    std::vector<double> step(total - 1), diagonal(total);
    std::vector<Point> slope(total), rise(total - 1);
    for (int i = 0; i + 1 < total; ++i) {
        const Point chord = point(i + 1) - point(i);
        step[i] = length(chord);
        rise[i] = chord * (3 / (step[i] * step[i]));
    }
    diagonal[0] = 2 / step[0];
    slope[0] = rise[0];
    for (int i = 1; i < total; ++i) { // row i: slope[i−1] / step[i−1] + diagonal[i] slope[i] + slope[i+1] / step[i]
        const bool last = i + 1 == total;
        const double factor = 1 / (step[i - 1] * diagonal[i - 1]);
        diagonal[i] = 2 / step[i - 1] + (last ? 0 : 2 / step[i]) - factor / step[i - 1];
        slope[i] = (last ? rise[i - 1] : rise[i - 1] + rise[i]) - slope[i - 1] * factor;
    }
    slope[total - 1] = slope[total - 1] * (1 / diagonal[total - 1]);
    for (int i = total - 2; i >= 0; --i)
        slope[i] = (slope[i] - slope[i + 1] * (1 / step[i])) * (1 / diagonal[i]);

    for (int i = lead; i < lead + spans; ++i) {
        Segment s = Segment::line(point(i), point(i + 1));
        s.kind = Segment::Cubic;
        const Point chord = s.b - s.a, out = slope[i] * step[i], in = slope[i + 1] * step[i];
        s.u = out;
        s.v = chord * 3 - out * 2 - in;
        s.w = out + in - chord * 2;
        result.push_back(s);
    }
    return result;
}

} // namespace engine::curves
