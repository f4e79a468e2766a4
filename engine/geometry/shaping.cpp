// Corners rounded off between two curves, and shapes stretched by a window.
#include "document/dimension_parts.h"
#include "geometry/segment.h"

namespace engine::curves {

namespace {

// The two curves as whole lines and circles, and how they may be moved by the radius.
std::vector<Shape> parallels(const Shape &curve, double radius) {
    std::vector<Shape> both;
    if (const auto *line = std::get_if<Line>(&curve)) {
        const double direction = angle(line->start, line->end);
        for (const double side : {pi / 2, -pi / 2})
            both.push_back(
                Line{polar(line->start, direction + side, radius), polar(line->end, direction + side, radius)});
    } else if (const auto *arc = std::get_if<Arc>(&curve)) {
        both.push_back(Circle{arc->centre, arc->radius + radius});
        if (arc->radius != radius) both.push_back(Circle{arc->centre, std::abs(arc->radius - radius)});
    }
    return both;
}
Point footOn(const Shape &curve, Point from) {
    Segment s = segments(curve).front();
    s.before = s.after = s.kind == Segment::Straight;
    s.ring = s.kind == Segment::Round;
    return s.nearest(from).point;
}

// How far along the curve a point lies: less than 0 before its start. Round an arc, the turn next to `near` counts.
double placeOn(const Shape &curve, Point at, double near) {
    if (const auto *line = std::get_if<Line>(&curve))
        return dot(at - line->start, line->end - line->start) / length(curve);
    const Arc &arc = std::get<Arc>(curve);
    return near + arc.radius * std::remainder(angle(arc.centre, at) - arc.start - near / arc.radius, 2 * pi);
}

// What a rounding that begins at `from` leaves of the curve, on the side of the corner that was picked.
std::optional<Shape> keptFrom(const Shape &curve, Point from, Point corner, Point picked) {
    const double whole = length(curve), close = 1e-9 * whole;
    const double atCorner = placeOn(curve, corner, whole / 2), place = placeOn(curve, from, atCorner);
    double side = nearest(curve, picked)->along - atCorner;
    if (std::abs(side) < 1e-3 * whole) side = whole / 2 - atCorner; // picked in the corner itself: the longer side
    const bool onwards = side > 0, onThatSide = (place - atCorner) * (onwards ? 1 : -1) >= -close;
    const double left = onwards ? whole - place : place;
    if (!onThatSide || !(left > close)) return {};
    if (const auto *line = std::get_if<Line>(&curve)) return onwards ? Line{from, line->end} : Line{line->start, from};
    Arc arc = std::get<Arc>(curve);
    if (left > 2 * pi * arc.radius) return {};
    (onwards ? arc.start : arc.end) = arc.start + place / arc.radius;
    return arc;
}

// Where the curves meet, or would if they were longer. Of several places, the one next to the clicks.
std::optional<Point> cornerOf(const Shape &first, Point pickedFirst, const Shape &second, Point pickedSecond) {
    const auto far = [](const Shape &curve, Point picked, Point corner) {
        return distance(corner, picked) + nearest(curve, corner)->distance;
    };
    const std::vector<Point> corners = intersections(first, second, Extend::Both);
    const auto best = std::ranges::min_element(
        corners, {}, [&](Point corner) { return far(first, pickedFirst, corner) + far(second, pickedSecond, corner); });
    return best == corners.end() ? std::nullopt : std::optional(*best);
}

// Direction in which the curve leaves one of its ends.
double leaving(const Shape &curve, Point end) {
    const bool atStart = distance(end, start(curve)) < distance(end, engine::curves::end(curve));
    return atStart ? tangentAt(curve, 0) : tangentAt(curve, length(curve)) + pi;
}

} // namespace

std::optional<Fillet> fillet(const Shape &first, Point pickedFirst, const Shape &second, Point pickedSecond,
                             double radius) {
    const auto fits = [](const Shape &s) {
        return (std::holds_alternative<Line>(s) || std::holds_alternative<Arc>(s)) && length(s) > 0;
    };
    if (!fits(first) || !fits(second) || !(radius >= 0)) return {};
    const std::optional<Point> corner = cornerOf(first, pickedFirst, second, pickedSecond);
    const auto cut = [&](Point onFirst, Point onSecond) -> std::optional<Fillet> {
        const auto a = keptFrom(first, onFirst, corner.value_or(onFirst), pickedFirst),
                   b = keptFrom(second, onSecond, corner.value_or(onSecond), pickedSecond);
        return a && b ? std::optional(Fillet{*a, *b, {}}) : std::nullopt;
    };
    if (radius == 0) return corner ? cut(*corner, *corner) : std::nullopt;

    std::optional<Fillet> best;
    double least = std::numeric_limits<double>::infinity();
    const auto consider = [&](Point centre) {
        const Point onFirst = footOn(first, centre), onSecond = footOn(second, centre);
        // Curves that never meet are not made longer.
        if (!corner && nearest(first, onFirst)->distance + nearest(second, onSecond)->distance > 1e-9 * radius) return;
        const double away =
            distance(onFirst, corner.value_or(pickedFirst)) + distance(onSecond, corner.value_or(pickedSecond));
        auto made = away < least ? cut(onFirst, onSecond) : std::nullopt;
        if (!made) return;
        // The short way round, which must run on from both.
        const double from = angle(centre, onFirst), to = angle(centre, onSecond), turn = normalAngle(to - from);
        made->arc = turn <= pi ? Arc{centre, radius, from, from + turn} : Arc{centre, radius, to, to + 2 * pi - turn};
        if (std::cos(leaving(made->first, onFirst) - leaving(*made->arc, onFirst)) > 0 ||
            std::cos(leaving(made->second, onSecond) - leaving(*made->arc, onSecond)) > 0)
            return;
        least = away;
        best = made;
    };
    for (const Shape &a : parallels(first, radius))
        for (const Shape &b : parallels(second, radius))
            for (const Point &centre : intersections(a, b, Extend::Both))
                consider(centre);
    return best;
}

std::optional<Polyline> rounded(const Shape &line, Point pickedFirst, Point pickedSecond, double radius) {
    const auto *rectangle = std::get_if<Rectangle>(&line);
    const auto *polyline = std::get_if<Polyline>(&line);
    if ((!rectangle && !polyline) || (polyline && polyline->smooth) || !(radius > 0)) return {};
    Polyline result = rectangle ? outline(*rectangle) : *polyline;
    if (result.closed && result.vertices.size() > 2 && result.vertices.front().at == result.vertices.back().at)
        result.vertices.pop_back();
    const std::vector<Shape> sides = pieces(result);
    if (sides.size() < 2 || sides.size() != result.vertices.size() - (result.closed ? 0 : 1)) return {};
    const auto sideAt = [&](Point picked) {
        const auto far = [&](const Shape &side) { return nearest(side, picked)->distance; };
        return static_cast<std::size_t>(std::ranges::min_element(sides, {}, far) - sides.begin());
    };
    std::size_t before = sideAt(pickedFirst), after = sideAt(pickedSecond);
    const auto follows = [&](std::size_t a, std::size_t b) {
        return b == a + 1 || (result.closed && b == 0 && a + 1 == sides.size());
    };
    if (!follows(before, after)) std::swap(before, after);
    if (!follows(before, after)) return {};
    const auto *in = std::get_if<Line>(&sides[before]), *out = std::get_if<Line>(&sides[after]);
    const auto made = in && out ? fillet(*in, in->start, *out, out->end, radius) : std::nullopt;
    if (!made || !made->arc) return {};
    const auto &shorter = std::get<Line>(made->first), &rest = std::get<Line>(made->second);
    if (!(shorter.start == in->start) || !(rest.end == out->end)) return {};
    const double turn =
        std::copysign(made->arc->end - made->arc->start, cross(in->end - in->start, out->end - out->start));
    const auto corner = result.vertices.begin() + static_cast<std::ptrdiff_t>(after);
    Vertex first = *corner;
    first.at = shorter.end;
    first.bulge = std::tan(turn / 4);
    corner->at = rest.start;
    result.vertices.insert(corner, first);
    return result;
}

Shape stretched(const Shape &shape, const Box &window, Point by, const Transform &upright) {
    const Box extent = box(transformed(shape, upright));
    if (!extent.empty() && window.contains(extent)) return transformed(shape, Transform::move(by));
    const auto holds = [&](Point p) { return window.contains(upright(p)); };
    const auto moved = [&](Point p) { return holds(p) ? p + by : p; };
    const auto move = [&](Point &p) { p = moved(p); };

    if (const auto *line = std::get_if<Line>(&shape)) return Line{moved(line->start), moved(line->end)};
    if (const auto *arc = std::get_if<Arc>(&shape)) { // its ends move, it bends as much as before
        const Point from = start(shape), to = end(shape);
        if (isClosed(shape) || (!holds(from) && !holds(to))) return shape;
        const auto bent = arcOf(moved(from), moved(to), std::tan(sweepOf(arc->start, arc->end) / 4));
        if (!bent) return shape;
        Arc result = *bent;
        result.fill = arc->fill;
        return result;
    }
    if (std::holds_alternative<Ellipse>(shape) && !isClosed(shape) && holds(start(shape)) && holds(end(shape)))
        return transformed(shape, Transform::move(by));
    if (const auto *polyline = std::get_if<Polyline>(&shape)) {
        Polyline result = *polyline;
        for (Vertex &v : result.vertices)
            move(v.at);
        return result;
    }
    if (const auto *rectangle = std::get_if<Rectangle>(&shape)) {
        Polyline line = outline(*rectangle);
        for (Vertex &v : line.vertices)
            move(v.at);
        const Point corner = line.vertices[0].at, along = line.vertices[1].at - corner,
                    up = line.vertices[3].at - corner;
        const Point ahead{std::cos(rectangle->rotation), std::sin(rectangle->rotation)};
        const double size = length(along) + length(up);
        if (distance(line.vertices[2].at, corner + along + up) > 1e-9 * size ||
            std::abs(cross(ahead, along)) > 1e-9 * size || std::abs(dot(ahead, up)) > 1e-9 * size)
            return line; // pulled askew
        Rectangle result = *rectangle;
        result.corner = corner;
        result.width = dot(ahead, along);
        result.height = cross(ahead, up);
        return result;
    }
    if (const auto *hatch = std::get_if<Hatch>(&shape)) {
        Hatch result = *hatch;
        for (Loop &loop : result.loops)
            for (Vertex &v : loop.vertices)
                move(v.at);
        return result;
    }
    if (const auto *dimension = std::get_if<Dimension>(&shape)) {
        Dimension result = *dimension;
        if (dimension->kind == Dimension::Radius || dimension->kind == Dimension::Diameter) {
            const bool along = holds(result.first) || holds(result.second); // its curve keeps the radius
            result.first = result.first + (along ? by : Point{});
            result.second = result.second + (along ? by : Point{});
        } else {
            move(result.first);
            move(result.second);
        }
        // In a chain, all lines may be given by a point of the first one.
        const bool straight = dimension->kind == Dimension::Aligned || dimension->kind == Dimension::Linear;
        if (straight && !holds(dimension->line) && holds(onItsLine(*dimension, dimension->first)) &&
            holds(onItsLine(*dimension, dimension->second)))
            result.line = result.line + by - measuredWay(*dimension) * dot(by, measuredWay(*dimension));
        else
            move(result.line);
        if (result.own)
            result.own.edit([&](DimensionDetails &own) {
                move(own.vertex);
                if (dimension->kind == Dimension::AngularLines) move(own.end);
                if (own.textAt) move(*own.textAt);
            });
        return result;
    }
    // Everything else goes along as a whole when its anchor lies in the window.
    const auto anchor = std::visit(
        [](const auto &s) -> std::optional<Point> {
            if constexpr (requires { s.position; })
                return s.position;
            else if constexpr (requires { s.centre; })
                return s.centre;
            else if constexpr (requires { s.text.position; })
                return s.text.position;
            else if constexpr (requires { s.attribute->text; })
                return s.attribute->text.position;
            else
                return {};
        },
        shape);
    return anchor && holds(*anchor) ? transformed(shape, Transform::move(by)) : shape;
}

} // namespace engine::curves
