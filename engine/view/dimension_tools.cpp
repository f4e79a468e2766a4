// Tools that place dimensions, shown as they will be while their line is asked for.
#include "document/dimension_parts.h"
#include "document/paper.h"
#include "view/tools.h"

namespace engine::tools {

namespace {

// The place of a straight dimension's line: a point on it, or a typed distance from the two measured points.
std::optional<Point> askLine(DrawingView &view, PointPrompt how, const std::function<Dimension(Point)> &with) {
    const Dimension measured = with(view.pointer());
    // A given point becomes the drawing's last one, a typed distance doesn't: that tells them apart.
    view.document().changeSettings([&](Settings &settings) { settings.lastPoint = measured.second; });
    how.from = measured.second;
    how.straight = false;
    const auto far = view.askDistance(how);
    if (!far) return {};
    if (const Point last = view.document().settings().lastPoint; !(last == measured.second)) return last;
    const Dimension towards = with(view.pointer());
    const Point along = measuredWay(towards), across{-along.y, along.x};
    const Point aside = towards.line - midpoint(measured.first, measured.second);
    const Point out = dot(aside, across) < 0 ? across * -1 : across;
    return (dot(measured.first - measured.second, out) > 0 ? measured.first : measured.second) + out * *far;
}

Id place(DrawingView &view, const QString &line, const std::function<Dimension(Point)> &with) {
    const DimensionStyleId style = view.document().current().dimensionStyle;
    const auto made = [&](Point at) {
        Dimension dimension = with(at);
        setStyle(view.document(), dimension, style);
        return dimension;
    };
    const PointPrompt how{.prompt = line, .band = Band::None, .preview = made};
    const Dimension::Kind kind = with({}).kind;
    const bool straight = kind == Dimension::Linear || kind == Dimension::Aligned;
    const auto at = straight ? askLine(view, how, with) : view.askPoint(how);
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

Id dimension(DrawingView &view, Dimension::Kind kind, Point first, Point second, const QString &line, double angle) {
    if (first == second) {
        view.refuse();
        return {};
    }
    return place(view, line, [=](Point at) {
        Dimension made{.kind = kind, .first = first, .second = second, .line = at};
        if (kind == Dimension::Linear) made.rotation = measuredAngle(first, second, at, angle);
        return made;
    });
}

Id angularDimension(DrawingView &view, Point vertex, Point first, Point second, const QString &line) {
    return place(view, line, [=](Point at) {
        Dimension made{.kind = Dimension::Angular, .first = first, .second = second, .line = at};
        made.own.edit([&](DimensionDetails &own) { own.vertex = vertex; });
        return made;
    });
}

Id radialDimension(DrawingView &view, Dimension::Kind kind, const Circle &of, const QString &line) {
    return place(view, line, [=](Point at) {
        const Point on = polar(of.centre, angle(of.centre, at), of.radius);
        return Dimension{.kind = kind, .first = of.centre, .second = on, .line = at};
    });
}

} // namespace engine::tools
