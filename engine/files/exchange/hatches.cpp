/*
 * Translates filled areas and their patterns between the drawing and the exchange formats. Coming
 * in, edges are chained to loops, and the loops are sorted by how many others lie around them into
 * areas with their cut-outs; going out, a hatch becomes paths that show the same when filling and
 * cutting alternate. Pattern lines come in turned and scaled, so angle and scale are taken out of
 * them before the drawing stores the pattern, and are put back in on the way out. A bulge belongs
 * to the edge from its vertex to the next one.
 */
#include "files/exchange/hatches.h"

#include "files/files.h"
#include "geometry/curves.h"
#include "render/hatching.h"

namespace engine::files {

// ---- Paths

void LoopBuilder::edge(Point from, Point to, double bulge) {
    if (vertices.empty()) {
        vertices.push_back({from});
    } else {
        const double gap = distance(vertices.back().at, from), other = distance(vertices.back().at, to);
        // While there is only one edge, its direction is still open. After (0,0) to (1,0), an edge
        // from (0,0) to (0,1) touches the first vertex and not the last, so the first edge is
        // turned.
        if (vertices.size() == 2 &&
            std::min(gap, other) > std::min(distance(vertices[0].at, from), distance(vertices[0].at, to))) {
            // the first edge ran the other way
            std::swap(vertices[0].at, vertices[1].at);
            // An arc that is run through backwards bends to the other side.
            vertices[0].bulge = -vertices[0].bulge;
            // This goes only one level deep: after the swap the nearer vertex is the last one, and
            // the test fails.
            return edge(from, to, bulge);
        }
        if (other < gap) {
            std::swap(from, to);
            bulge = -bulge;
        }
        // A gap within rounding is closed by using the vertex that is there. A wider one gets a
        // vertex of its own and so a straight edge across.
        if (distance(vertices.back().at, from) > 1e-6 * (1 + distance(from, to))) vertices.push_back({from});
    }
    vertices.back().bulge = bulge;
    vertices.push_back({to});
}

void LoopBuilder::arc(Point centre, double radius, double start, double end, bool clockwise) {
    double sweep = normalAngle(end - start);
    // Equal angles mean the whole circle, not an empty arc.
    if (sweep < 1e-9) sweep = 2 * pi;
    const double sign = clockwise ? -1 : 1;
    // A bulge is the tangent of a quarter of the sweep, which has no finite value for a full turn.
    // Two halves have tan(pi / 4) = 1 each.
    const int parts = sweep > pi * 1.5 ? 2 : 1; // a whole circle has no bulge
    for (int i = 0; i < parts; ++i)
        edge(polar(centre, sign * (start + sweep * i / parts), radius),
             polar(centre, sign * (start + sweep * (i + 1) / parts), radius), sign * std::tan(sweep / parts / 4));
}

void LoopBuilder::ellipse(Ellipse ellipse, bool clockwise) {
    if (clockwise) {
        // Mirrored angles run backwards, so the ends change places: clockwise from 0 to 1 is
        // sampled from -1 to 0, and the points are then reversed to run from 0 to -1.
        std::swap(ellipse.start, ellipse.end);
        ellipse.start = -ellipse.start;
        ellipse.end = -ellipse.end;
    }
    std::vector<Point> line = curves::sample(ellipse, std::abs(ellipse.major) * 1e-4);
    if (clockwise) std::reverse(line.begin(), line.end());
    points(line);
}

void LoopBuilder::points(const std::vector<Point> &line) {
    for (std::size_t i = 1; i < line.size(); ++i)
        edge(line[i - 1], line[i], 0);
}

Loop LoopBuilder::finish() {
    // A loop closes by itself, so an end that has come back to the start would be a double vertex.
    // The builder is empty afterwards and can take the next loop.
    if (vertices.size() > 1 &&
        distance(vertices.front().at, vertices.back().at) <= 1e-6 * (1 + length(vertices.back().at)))
        vertices.pop_back();
    return {std::exchange(vertices, {})};
}

namespace {

// Halfway across the area: close to its edge a point could also lie in a neighbour that shares this edge, or overlaps
// it a little.
Point pointWithin(const Polyline &outline) {
    const double length = curves::length(outline), along = length * 0.37;
    const Point edge = curves::pointAt(outline, along);
    // Which side is inside depends on the direction of the outline, so both are tried. In a square
    // of side 10 the point goes halfway to the opposite edge, 5 from either. If neither side is
    // inside, as with a very thin outline, the point on the edge has to do.
    for (const double side : {1e-4, -1e-4}) {
        const double across = curves::tangentAt(outline, along) + pi / 2;
        const Point beside = polar(edge, across, side * length);
        if (!curves::inside(outline, beside)) continue;
        double width = 2e-4 * length;
        const std::vector<Point> ends =
            curves::intersections(outline, Line{beside, polar(edge, across, side * 1e4 * length)});
        if (!ends.empty())
            width = distance(edge, *std::ranges::min_element(ends, {}, [&](Point p) { return distance(edge, p); }));
        return polar(edge, across, std::copysign(width / 2, side));
    }
    return edge;
}

} // namespace

std::vector<std::vector<Loop>> areasOf(std::vector<Loop> paths, Islands islands, std::vector<Loop> textBoxes) {
    for (std::vector<Loop> *loops : {&paths, &textBoxes})
        std::erase_if(*loops, [](const Loop &loop) { return loop.vertices.size() < 2; });
    // With one loop there is nothing to nest, and when islands are ignored all paths stay in one
    // area. Text boxes are dropped here.
    if (paths.size() + textBoxes.size() < 2 || islands == Islands::Ignored) return {std::move(paths)};

    // How many of the larger ones lie around each. Tests are counted: a file may hold any number of loops.
    struct Path {
        // The order of these members matters: the outline is made from the loop that was moved in,
        // and box and area from the outline.
        Loop loop;
        bool isTextBox = false;
        Polyline outline{loop.vertices, true};
        Box box = curves::box(outline);
        double area = curves::area(outline);
        std::size_t depth = 0;
    };
    std::vector<Path> sorted;
    for (Loop &loop : paths)
        sorted.push_back({std::move(loop)});
    for (Loop &loop : textBoxes)
        sorted.push_back({std::move(loop), true});
    // What lies around a loop is larger, so it stands before it and only earlier ones need a test.
    std::stable_sort(sorted.begin(), sorted.end(), [](const Path &a, const Path &b) { return a.area > b.area; });
    std::size_t work = 0;
    std::vector<std::vector<Loop>> areas;
    for (std::size_t i = 0; i < sorted.size(); ++i) {
        Path &inner = sorted[i];
        const Point probe = pointWithin(inner.outline);
        const double touching = 1e-3 * (inner.box.width() + inner.box.height()); // it may stick out by a rounding
        // The limit keeps the time bounded. Once it is reached, loops keep the depth counted so
        // far.
        for (std::size_t j = 0; j < i && work < 100'000'000; ++j) {
            ++work;
            if (sorted[j].isTextBox || !sorted[j].box.grown(touching).contains(inner.box)) continue;
            work += sorted[j].loop.vertices.size();
            if (curves::inside(sorted[j].outline, probe)) ++inner.depth;
        }
        if (islands == Islands::Outermost && inner.depth > 1) continue;
        inner.loop.cutOut = inner.depth % 2 == 1;
        if (inner.isTextBox && !inner.loop.cutOut) continue;
        // Depths 0 and 1 make the first area, 2 and 3 the second. Of three nested squares, the
        // outer two are an area with its hole, and the innermost begins another area.
        areas.resize(std::max(areas.size(), inner.depth / 2 + 1));
        areas[inner.depth / 2].push_back(std::move(inner.loop));
    }
    // A depth that no loop has kept leaves a gap in the list.
    std::erase_if(areas, [](const auto &loops) { return loops.empty(); });
    return areas;
}

std::vector<Loop> pathsOf(const Hatch &hatch) {
    Box box;
    bool smooth = false;
    for (const Loop &loop : hatch.loops) {
        box.add(curves::box(Polyline{loop.vertices, true, loop.smooth}));
        smooth = smooth || loop.smooth;
    }
    if (hatch.loops.size() < 2 && !smooth) return hatch.loops;
    const double error = 1e-4 * std::hypot(box.width(), box.height());
    const curves::Rings rings = curves::visible(hatch.loops, error);
    double plain = 0, smallest = INFINITY;
    for (const Loop &loop : hatch.loops) {
        // Sampled as finely as the visible rings, so that curves alone make little difference
        // between the two sums.
        const double area = std::abs(curves::area({curves::sample(Polyline{loop.vertices, true, loop.smooth}, error)}));
        plain += loop.cutOut ? -area : area;
        if (loop.cutOut) smallest = std::min(smallest, area);
    }
    // Overlaps and what sticks out make a difference, of a small hole too.
    const double difference = std::abs(curves::area(rings) - plain);
    // A square of 100 with a hole of 4 has 96. If half the hole sticks out, 98 are visible, and
    // the difference of 2 is far above 0.004, so the rings are written. Smooth loops always go out
    // as rings of points.
    if (!smooth && difference <= 1e-3 * std::min(std::abs(plain), smallest)) return hatch.loops;
    std::vector<Loop> paths;
    for (const std::vector<Point> &ring : rings) {
        Loop loop;
        for (const Point &p : ring)
            loop.vertices.push_back({p});
        loop.cutOut = curves::area(curves::Rings{ring}) < 0;
        paths.push_back(std::move(loop));
    }
    return paths;
}

// ---- Patterns

Fill fillFrom(const PatternLook &look) {
    Fill fill{.kind = Fill::Solid, .name = {}, .outline = false};
    if (look.solid || look.lines.empty()) return fill;
    if (look.kind == PatternLook::User) {
        const PatternLook::Line &line = look.lines.front();
        fill.kind = look.crossed || look.lines.size() > 1 ? Fill::Crossed : Fill::Lines;
        fill.angle = line.angle;
        // Only the part of the offset across the line is the spacing: for a line at angle 0 with
        // offset (1, 3) it is 3.
        fill.scale = std::abs(cross(polar({}, line.angle, 1), line.offset));
    } else {
        fill.kind = Fill::Pattern;
        fill.angle = look.angle;
        fill.scale = look.scale > 0 ? look.scale : 1;
        fill.name = look.name;
    }
    return fill;
}

HatchPattern patternFrom(const PatternLook &look) {
    const double scale = look.scale > 0 ? look.scale : 1;
    HatchPattern pattern;
    pattern.name = look.name.isEmpty() ? QStringLiteral("?") : look.name;
    for (const PatternLook::Line &line : look.lines) {
        HatchPattern::Row row;
        row.angle = line.angle - look.angle;
        // The origin is turned back by the pattern's angle alone, but the step by the line's whole
        // angle, as it is kept along and across its own row. With look and line at 90 degrees,
        // scale 2 and offset (-6, 0), the row has angle 0 and step (0, 3). lookOf() does the
        // reverse.
        row.origin = Transform::rotate({}, -look.angle)(line.base) * (1 / scale);
        row.step = Transform::rotate({}, -line.angle)(line.offset) * (1 / scale);
        for (const double dash : line.dashes)
            row.dashes.push_back(dash / scale);
        pattern.rows.push_back(std::move(row));
    }
    return pattern;
}

std::pair<QString, double> patternIn(Document &document, HatchPattern pattern) {
    const QString name = pattern.name;
    // A known pattern with the same lines is used again, at its ratio of size. If the lines
    // differ, -2, -3 and so on are tried until a name is free or its pattern fits.
    for (int number = 2;; ++number) { // another pattern may have the name
        const HatchPattern *known = document.patterns().find(pattern.name);
        if (!known) {
            const QString given = pattern.name;
            document.add(std::move(pattern));
            return {given, 1};
        }
        if (const auto factor = patternRatio(*known, pattern))
            return {known->name, std::abs(*factor - 1) < 1e-6 ? 1 : *factor};
        pattern.name = name + u'-' + QString::number(number);
    }
}

PatternLook lookOf(const Document &document, const Fill &fill, double unitsPerMm) {
    PatternLook look;
    look.name = QStringLiteral("SOLID");
    look.solid = fill.kind == Fill::Solid || fill.kind == Fill::None;
    if (look.solid) return look;
    // A pattern that the drawing doesn't have falls through to plain lines below.
    if (const HatchPattern *pattern = fill.kind == Fill::Pattern ? document.patterns().find(fill.name) : nullptr) {
        look.name = pattern->name;
        look.angle = fill.angle;
        look.scale = fill.scale;
        for (const HatchPattern::Row &row : pattern->rows) {
            PatternLook::Line line{row.angle + fill.angle, Transform::rotate({}, fill.angle)(row.origin) * fill.scale,
                                   Transform::rotate({}, row.angle + fill.angle)(row.step) * fill.scale};
            for (const double dash : row.dashes)
                line.dashes.push_back(dash * fill.scale);
            look.lines.push_back(std::move(line));
        }
        return look;
    }
    look.kind = PatternLook::User;
    look.name = QStringLiteral("_USER");
    const bool own = fill.kind == Fill::Lines || fill.kind == Fill::Crossed;
    // Lines and Crossed have their spacing in the drawing's units; the fixed kinds have theirs on
    // paper and need converting.
    look.scale = own && fill.scale > 0 ? fill.scale : fixedSpacing * unitsPerMm;
    look.angle = pi / 4; // also pictures and blocks, which others can't show
    if (own) look.angle = fill.angle;
    if (fill.kind == Fill::Backslash) look.angle = -pi / 4;
    if (fill.kind == Fill::Horizontal || fill.kind == Fill::Plus) look.angle = 0;
    if (fill.kind == Fill::Vertical) look.angle = pi / 2;
    look.crossed = fill.kind == Fill::Crossed || fill.kind == Fill::Plus || fill.kind == Fill::X;
    for (int i = 0; i <= int(look.crossed); ++i) {
        const double angle = look.angle + i * pi / 2;
        // The offset is at right angles to the line, so fillFrom() reads the same spacing from it.
        look.lines.push_back({angle, {}, polar({}, angle + pi / 2, look.scale)});
    }
    return look;
}

} // namespace engine::files
