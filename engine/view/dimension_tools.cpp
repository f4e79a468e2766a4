// Tools that place dimensions, shown as they will be while their line is asked for.
#include "document/paper.h"
#include "geometry/curves.h"
#include "view/given.h"

namespace engine::tools {

namespace {

// The place of the dimension line: a point on it, or a typed distance from the two measured points.
std::optional<Point> askLine(DrawingView &view, PointPrompt how, const std::function<Dimension(Point)> &with) {
    const Dimension there = with(view.pointer());
    if (there.kind != Dimension::Linear && there.kind != Dimension::Aligned) return view.askPoint(how);
    how.from = there.second;
    how.straight = false;
    const auto far = view.askDistance(how);
    if (!far) return {};
    // Only a point becomes the drawing's last one, which was the second point before.
    const Point last = view.document().settings().lastPoint;
    if (distance(there.second, last) == *far) return last;
    const Dimension towards = with(view.pointer());
    const double along = there.kind == Dimension::Linear ? towards.rotation : angle(there.first, there.second);
    const Point across = polar({}, along + pi / 2, 1), aside = towards.line - midpoint(there.first, there.second);
    const Point out = dot(aside, across) < 0 ? across * -1 : across;
    return (dot(there.first - there.second, out) > 0 ? there.first : there.second) + out * *far;
}

Id place(DrawingView &view, const Given<Point> &line, const std::function<Dimension(Point)> &with) {
    const DimensionStyleId style = view.document().current().dimensionStyle;
    const auto made = [&](Point at) {
        Dimension dimension = with(at);
        setStyle(view.document(), dimension, style);
        return dimension;
    };
    const PointPrompt how{.prompt = line.prompt, .band = Band::None, .preview = [&](Point to) -> std::vector<Entity> {
                              return {shown(made(to))};
                          }};
    const auto at = line.value ? line.value : askLine(view, how, with);
    return at ? view.document().add(made(*at)) : Id{};
}

// A line beyond the points on one side measures along the axes' first direction, one beside them across it.
double measuredAngle(Point first, Point second, Point line, double angle) {
    const Transform turn = Transform::rotate({}, -angle);
    const Box box(turn(first), turn(second));
    const Point at = turn(line);
    const double aside = std::max({box.min.x - at.x, at.x - box.max.x, 0.0}),
                 up = std::max({box.min.y - at.y, at.y - box.max.y, 0.0});
    const double size = std::max(box.width(), box.height());
    if (box.height() <= 1e-9 * size) return angle;
    if (box.width() <= 1e-9 * size) return angle + pi / 2;
    return aside > up ? angle + pi / 2 : angle;
}

} // namespace

Id dimension(DrawingView &view, Dimension::Kind kind, Given<Point> first, Given<Point> second, Given<Point> line,
             double angle) {
    const auto a = get(view, first);
    if (!a) return {};
    const auto b = get(view, second, {.from = *a});
    if (!b) return {};
    if (*a == *b) return refuse(view);
    return place(view, line, [=](Point at) {
        Dimension made{.kind = kind, .first = *a, .second = *b, .line = at};
        if (kind == Dimension::Linear) made.rotation = measuredAngle(*a, *b, at, angle);
        return made;
    });
}

Id angularDimension(DrawingView &view, Given<Point> vertex, Given<Point> first, Given<Point> second,
                    Given<Point> line) {
    const auto corner = get(view, vertex);
    if (!corner) return {};
    const auto a = get(view, first, {.from = *corner});
    if (!a) return {};
    const auto b = get(view, second, {.from = *corner});
    if (!b) return {};
    return place(view, line, [=](Point at) {
        Dimension made{.kind = Dimension::Angular, .first = *a, .second = *b, .line = at};
        made.own.edit([&](DimensionDetails &own) { own.vertex = *corner; });
        return made;
    });
}

Id radialDimension(DrawingView &view, Dimension::Kind kind, const Circle &of, Given<Point> line) {
    return place(view, line, [=](Point at) {
        const Point on = polar(of.centre, angle(of.centre, at), of.radius);
        return Dimension{.kind = kind, .first = of.centre, .second = on, .line = at};
    });
}

} // namespace engine::tools
