#include "view/grips.h"

#include "document/editing.h"
#include "geometry/curves.h"

namespace engine {

namespace {

// Each shape gives its grips together with what moving one does.
struct Handle {
    Grip grip;
    std::function<void(Shape &, Point)> put{}; // none: the whole entity is moved
};

template <class S, class Put>
Handle handle(Point at, Put put) {
    return {{at, false}, [put](Shape &shape, Point to) { put(std::get<S>(shape), to); }};
}
Handle mover(Point at) {
    return {{at, true}, {}};
}

void add(std::vector<Handle> &handles, const Line &line) {
    handles = {handle<Line>(line.start, [](Line &l, Point to) { l.start = to; }),
               handle<Line>(line.end, [](Line &l, Point to) { l.end = to; }), mover(midpoint(line.start, line.end))};
}

void add(std::vector<Handle> &handles, const Arc &arc) {
    // An end that is dragged leaves the other end and the middle of the arc where they are.
    const Point start = polar(arc.centre, arc.start, arc.radius), end = polar(arc.centre, arc.end, arc.radius),
                middle = polar(arc.centre, (arc.start + arc.end) / 2, arc.radius);
    const auto through = [](Arc &a, Point p, Point q, Point r) {
        if (const auto drawn = curves::arcThrough(p, q, r)) {
            a.centre = drawn->centre;
            a.radius = drawn->radius;
            a.start = drawn->start;
            a.end = drawn->end;
        }
    };
    handles = {handle<Arc>(start, [=](Arc &a, Point to) { through(a, to, middle, end); }),
               handle<Arc>(end, [=](Arc &a, Point to) { through(a, start, middle, to); }),
               handle<Arc>(middle, [=](Arc &a, Point to) { through(a, start, to, end); }), mover(arc.centre)};
}

void add(std::vector<Handle> &handles, const Circle &circle) {
    handles = {mover(circle.centre)};
    for (int quadrant = 0; quadrant < 4; ++quadrant)
        handles.push_back(
            handle<Circle>(polar(circle.centre, quadrant * pi / 2, circle.radius), [](Circle &c, Point to) {
                if (const double radius = distance(c.centre, to); radius > 0) c.radius = radius;
            }));
}

void add(std::vector<Handle> &handles, const Ellipse &ellipse) {
    handles = {mover(ellipse.centre)};
    for (int quadrant = 0; quadrant < 4; ++quadrant) {
        const bool major = quadrant % 2 == 0;
        handles.push_back(handle<Ellipse>(
            polar(ellipse.centre, ellipse.rotation + quadrant * pi / 2, major ? ellipse.major : ellipse.minor),
            [major](Ellipse &e, Point to) {
                if (const double half = distance(e.centre, to); half > 0) (major ? e.major : e.minor) = half;
            }));
    }
}

void add(std::vector<Handle> &handles, const Polyline &polyline) {
    const int count = static_cast<int>(polyline.vertices.size());
    for (int i = 0; i < count; ++i)
        handles.push_back(
            handle<Polyline>(polyline.vertices[i].at, [i](Polyline &p, Point to) { p.vertices[i].at = to; }));
    if (polyline.smooth || count > 100) return;
    // The middle of a side: a straight one is moved with both its ends, an arc is bent.
    for (int i = 0; i < (polyline.closed ? count : count - 1); ++i) {
        const int next = (i + 1) % count;
        const Point from = polyline.vertices[i].at, to = polyline.vertices[next].at;
        if (const auto arc = curves::arcOf(from, to, polyline.vertices[i].bulge))
            handles.push_back(
                handle<Polyline>(polar(arc->centre, (arc->start + arc->end) / 2, arc->radius),
                                 [=](Polyline &p, Point at) { p.vertices[i].bulge = curves::bulge(from, at, to); }));
        else
            handles.push_back(handle<Polyline>(midpoint(from, to), [=](Polyline &p, Point at) {
                const Point by = at - midpoint(from, to);
                p.vertices[i].at = from + by;
                p.vertices[next].at = to + by;
            }));
    }
}

void add(std::vector<Handle> &handles, const Rectangle &rectangle) {
    const Transform place = Transform::move(rectangle.corner) * Transform::rotate({}, rectangle.rotation);
    // x, y: which side is dragged; 0.5: neither
    const auto side = [&](double x, double y) {
        handles.push_back(
            handle<Rectangle>(place({x * rectangle.width, y * rectangle.height}), [=](Rectangle &r, Point to) {
                const Point local = place.inverse()(to);
                Point low{0, 0}, high{r.width, r.height};
                if (x != 0.5) (x == 0 ? low : high).x = local.x;
                if (y != 0.5) (y == 0 ? low : high).y = local.y;
                r.corner = place(low);
                r.width = high.x - low.x;
                r.height = high.y - low.y;
            }));
    };
    for (const auto &[x, y] :
         {std::pair{0.0, 0.0}, {1.0, 0.0}, {1.0, 1.0}, {0.0, 1.0}, {0.5, 0.0}, {1.0, 0.5}, {0.5, 1.0}, {0.0, 0.5}})
        side(x, y);
    handles.push_back(mover(place({rectangle.width / 2, rectangle.height / 2})));
}

void add(std::vector<Handle> &handles, const Dimension &dimension) {
    handles = {handle<Dimension>(dimension.first, [](Dimension &d, Point to) { d.first = to; }),
               handle<Dimension>(dimension.second, [](Dimension &d, Point to) { d.second = to; }),
               handle<Dimension>(dimension.line, [](Dimension &d, Point to) { d.line = to; })};
    if (dimension.kind == Dimension::Angular || dimension.kind == Dimension::AngularLines)
        handles.push_back(handle<Dimension>(dimension.own->vertex, [](Dimension &d, Point to) {
            d.own.edit([&](DimensionDetails &own) { own.vertex = to; });
        }));
}

void add(std::vector<Handle> &handles, const Hatch &hatch) {
    for (std::size_t l = 0; l < hatch.loops.size(); ++l)
        for (std::size_t v = 0; v < hatch.loops[l].vertices.size(); ++v)
            handles.push_back(handle<Hatch>(hatch.loops[l].vertices[v].at,
                                            [=](Hatch &h, Point to) { h.loops[l].vertices[v].at = to; }));
}

void add(std::vector<Handle> &handles, const Viewport &viewport) {
    handles = {mover(viewport.centre)};
    if (viewport.outline) return; // changed by that
    for (const auto &[x, y] : {std::pair{-1, -1}, {1, -1}, {1, 1}, {-1, 1}}) {
        const Point half{x * viewport.width / 2, y * viewport.height / 2};
        handles.push_back(handle<Viewport>(viewport.centre + half,
                                           [half](Viewport &v, Point to) { fit(v, Box(v.centre - half, to)); }));
    }
}

void add(std::vector<Handle> &handles, const Dimension &dimension, const Document &document) {
    add(handles, dimension);
    const auto placeText = [](Dimension &d, Point to) { d.own.edit([&](DimensionDetails &own) { own.textAt = to; }); };
    if (dimension.own->textAt) return handles.push_back(handle<Dimension>(*dimension.own->textAt, placeText));
    Entity whole;
    whole.shape = dimension;
    for (const Entity &part : editing::parts(document, whole))
        if (const auto *text = part.as<Text>()) return handles.push_back(handle<Dimension>(text->position, placeText));
}

std::vector<Handle> handlesOf(const Document &document, const Shape &shape) {
    std::vector<Handle> handles;
    std::visit(
        [&](const auto &s) {
            using S = std::decay_t<decltype(s)>;
            if constexpr (std::is_same_v<S, MultilineText>)
                handles = {mover(s.text.position)};
            else if constexpr (std::is_same_v<S, ArcText>)
                handles = {mover(s.centre)};
            else if constexpr (std::is_same_v<S, AttributeDefinition>)
                handles = {mover(s.attribute->text.position)};
            else if constexpr (std::is_same_v<S, Foreign>) {
                if (!s.lines.empty() && !s.lines.front().empty()) handles = {mover(s.lines.front().front())};
            } else if constexpr (std::is_same_v<S, ImageReference>) {
                handles = {mover(s.position)};
                const Image *image = document.images().find(s.image);
                if (image && image->width > 0) // the opposite corner scales it
                    handles.push_back(handle<ImageReference>(
                        s.position + Transform::rotate({}, s.rotation)
                                         .direction({s.width, std::abs(s.width) * image->height / image->width}),
                        [diagonal = std::hypot(1.0, double(image->height) / image->width)](ImageReference &i,
                                                                                           Point to) {
                            if (const double far = distance(i.position, to); far > 0)
                                i.width = std::copysign(far / diagonal, i.width);
                        }));
            } else if constexpr (std::is_same_v<S, Text> || std::is_same_v<S, Insert> || std::is_same_v<S, PointMark>)
                handles = {mover(s.position)};
            else if constexpr (std::is_same_v<S, Dimension>)
                add(handles, s, document);
            else
                add(handles, s);
        },
        shape);
    return handles;
}

} // namespace

void fit(Viewport &viewport, const Box &frame) {
    if (!(frame.width() > 0) || !(frame.height() > 0)) return;
    const Point by = frame.centre() - viewport.centre;
    viewport.viewCentre =
        viewport.viewCentre + Transform::rotate({}, -viewport.rotation).direction(by) * (1 / viewport.scale);
    viewport.centre = frame.centre();
    viewport.width = frame.width();
    viewport.height = frame.height();
}

std::vector<Grip> gripsOf(const Document &document, const Entity &entity) {
    std::vector<Grip> grips;
    for (const Handle &handle : handlesOf(document, entity.shape))
        grips.push_back(handle.grip);
    return grips;
}

Shape withGripAt(const Document &document, const Shape &shape, int grip, Point to) {
    const std::vector<Handle> handles = handlesOf(document, shape);
    if (grip < 0 || grip >= static_cast<int>(handles.size())) return shape;
    const Handle &held = handles[grip];
    if (!held.put) return curves::transformed(shape, Transform::move(to - held.grip.at));
    Shape changed = shape;
    held.put(changed, to);
    return changed;
}

} // namespace engine
