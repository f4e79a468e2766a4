/*
 * Gathers an old-style polyline, one leading object and then one object for each vertex, into a
 * single shape. The constructor takes flags, mesh size, height and default widths from the leading
 * object, and add() relies on them to interpret the vertices, which must come in file order.
 * finish() comes last, because it moves the gathered data out. Meshes and face sets end as a
 * Foreign with plain lines, the rest as a Polyline.
 */
#include "files/dxf/polyline_parts.h"

#include "files/dxf/foreign.h"

namespace engine::files::dxf {

PolylineParts::PolylineParts(const Object &polyline, const Reading &reading) {
    const Groups g = polyline;
    flags = g.integer(70);
    rows = g.integer(71);
    columns = g.integer(72);
    elevation = g.real(30);
    startWidth = float(g.real(40));
    endWidth = float(g.real(41));
    if (flags & (Mesh | Faces)) kept = foreign(polyline, reading);
}

void PolylineParts::add(const Object &vertex, const Reading &reading) {
    const Groups g = vertex;
    const int own = g.integer(70);
    if (flags & (Mesh | Faces)) addPart(kept, vertex, reading);
    // With 128 alone the record holds only places of vertices; with 64 as well, as in 192, it is a
    // real vertex.
    if ((own & 128) && !(own & 64)) {
        faces.push_back({g.integer(71), g.integer(72), g.integer(73), g.integer(74)});
        return;
    }
    if (own & 16) return; // a control point of the curve that the other vertices draw
    Vertex v{g.point(10), g.real(42), float(g.real(40, startWidth)), float(g.real(41, endWidth))};
    if (!(flags & (InSpace | Mesh | Faces))) v.at.z = elevation;
    vertices.push_back(v);
}

std::vector<std::vector<Point>> PolylineParts::meshLines() const {
    std::vector<std::vector<Point>> lines;
    const std::size_t count = vertices.size();
    // Negative sizes must go first, since the casts would turn them into huge numbers. Too few
    // vertices give no lines.
    if (rows < 1 || columns < 1 || std::size_t(rows) > count || std::size_t(columns) > count ||
        std::size_t(rows) * std::size_t(columns) > count)
        return lines;
    // A closed line runs one step further and `%` leads back: four points give 0, 1, 2, 3, 0.
    const auto line = [&](int first, int step, int number, bool closed) {
        std::vector<Point> &points = lines.emplace_back();
        for (int i = 0; i < number + int(closed); ++i)
            points.push_back(vertices[std::size_t(first + i % number * step)].at);
    };
    for (int i = 0; i < rows; ++i)
        line(i * columns, 1, columns, flags & ClosedAcross);
    for (int j = 0; j < columns; ++j)
        line(j, columns, rows, flags & Closed);
    return lines;
}

std::vector<std::vector<Point>> PolylineParts::faceLines() const {
    std::vector<std::vector<Point>> lines;
    for (const std::array<int, 4> &face : faces) {
        // Unused corners are 0, so {1, -2, 3, 0} counts three: edges 1-2 and 3-1 are drawn, 2-3 is
        // hidden.
        const int corners = int(std::count_if(face.begin(), face.end(), [](int i) { return i != 0; }));
        for (int i = 0; i < corners; ++i) {
            const std::size_t a = std::size_t(std::abs(face[std::size_t(i)])),
                              b = std::size_t(std::abs(face[std::size_t((i + 1) % corners)]));
            if (face[std::size_t(i)] > 0 && a <= vertices.size() && b > 0 && b <= vertices.size())
                lines.push_back({vertices[a - 1].at, vertices[b - 1].at});
        }
    }
    return lines;
}

std::optional<Shape> PolylineParts::finish() {
    if (flags & (Mesh | Faces)) {
        kept.lines = flags & Mesh ? meshLines() : faceLines();
        return std::move(kept);
    }
    if (vertices.empty()) return {};
    return Polyline{std::move(vertices), bool(flags & Closed)};
}

} // namespace engine::files::dxf
