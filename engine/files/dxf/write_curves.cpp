// Lines, arcs, polylines and whatever is only kept.
#include "files/dxf/foreign.h"
#include "files/dxf/writing.h"
#include "files/exchange/splines.h"

namespace engine::files::dxf {
namespace {

void begin(Object &o, const char *type, const char *subclass) {
    o.type = type;
    o.add(100, subclass);
}
void addThickness(Object &o, const Entity &entity) {
    // Left out when it is 0.
    if (const double thickness = entity.thickness()) o.add(39, thickness);
}

} // namespace

void write(const Line &line, Object &o, Parts &, const Entity &entity, Writing &) {
    begin(o, "LINE", "AcDbLine");
    addThickness(o, entity);
    o.add(10, line.start);
    o.add(11, line.end);
}

void write(const Circle &circle, Object &o, Parts &, const Entity &entity, Writing &) {
    // Written this way the test also catches a radius that is not a number. The object then stays
    // as it came, without a type.
    if (!(circle.radius > 0)) return;
    begin(o, "CIRCLE", "AcDbCircle");
    addThickness(o, entity);
    o.add(10, circle.centre);
    o.add(40, circle.radius);
}

void write(const Arc &arc, Object &o, Parts &parts, const Entity &entity, Writing &writing) {
    if (!(arc.radius > 0)) return;
    // An arc is a circle with a second subclass, so the circle's groups must come first and only
    // the type is replaced. The radius was tested above, so the circle is sure to be written.
    write(Circle{arc.centre, arc.radius}, o, parts, entity, writing);
    o.type = "ARC";
    o.add(100, "AcDbArc");
    o.addAngle(50, normalAngle(arc.start));
    o.addAngle(51, normalAngle(arc.end));
}

void write(const Ellipse &ellipse, Object &o, Parts &, const Entity &, Writing &) {
    if (!(ellipse.major > 0) || !(ellipse.minor > 0)) return;
    const bool turned = ellipse.minor > ellipse.major; // the long axis comes first
    // With major 1, minor 2 and no rotation, the long axis points to 90 degrees with length 2, and
    // the ratio is 0.5. The angles count from that axis, so a quarter turn is taken off: a start
    // of 90 degrees becomes 0.
    const double shift = turned ? pi / 2 : 0;
    begin(o, "ELLIPSE", "AcDbEllipse");
    o.add(10, ellipse.centre);
    o.add(11, polar({}, ellipse.rotation + shift, std::max(ellipse.major, ellipse.minor)));
    // The ratio is kept above 0, however thin the ellipse is.
    o.add(40, std::max(1e-6, std::min(ellipse.major, ellipse.minor) / std::max(ellipse.major, ellipse.minor)));
    // A full turn is written as exactly 0 to 2 pi, wherever it began, so that rounding leaves no
    // gap.
    const bool whole = ellipse.end - ellipse.start >= 2 * pi - 1e-9;
    o.add(41, whole ? 0 : ellipse.start - shift);
    o.add(42, whole ? 2 * pi : ellipse.end - shift);
}

void write(const PointMark &point, Object &o, Parts &, const Entity &entity, Writing &) {
    begin(o, "POINT", "AcDbPoint");
    addThickness(o, entity);
    o.add(10, point.position);
}

namespace {

void writeSpline(const Polyline &smooth, Object &o) {
    const Spline spline = splineOf(smooth);
    begin(o, "SPLINE", "AcDbSpline");
    o.add(70, 8 + int(spline.closed)); // in a plane
    // The counts stand before the lists they announce and must match the groups added below.
    o.add({{71, spline.degree}, {72, spline.knots.size()}, {73, spline.controls.size()}, {74, spline.fits.size()}});
    o.add({{42, 1e-10}, {43, 1e-10}, {44, 1e-10}});
    for (const double knot : spline.knots)
        o.add(40, knot);
    for (const Point &p : spline.controls)
        o.add(10, p);
    for (const Point &p : spline.fits)
        o.add(11, p);
}

void writeInSpace(const Polyline &line, Object &o, std::vector<Object> &parts) {
    // The object itself holds only the head; each vertex becomes an object of its own in parts, in
    // the order of the line.
    begin(o, "POLYLINE", "AcDb3dPolyline");
    o.add(66, 1);
    o.add(10, Point());
    o.add(70, 8 + int(line.closed));
    for (const Vertex &v : line.vertices) {
        // The reference holds only until the next emplace_back, which may move all the objects, so
        // each vertex is finished within its turn.
        Object &vertex = parts.emplace_back();
        begin(vertex, "VERTEX", "AcDbVertex");
        vertex.add(100, "AcDb3dPolylineVertex");
        vertex.add(10, v.at);
        vertex.add(70, 32);
    }
}

} // namespace

// Chooses between three forms: a spline for smooth lines of more than two vertices, a line in
// space when heights differ and there are no bulges or widths, and otherwise a flat one.
void write(const Polyline &line, Object &o, Parts &parts, const Entity &entity, Writing &) {
    if (line.vertices.empty()) return;
    if (line.smooth && line.vertices.size() > 2) return writeSpline(line, o);
    const auto flat = [&](const Vertex &v) { return v.at.z == line.vertices[0].at.z; };
    const auto plain = [](const Vertex &v) { return v.bulge == 0 && v.startWidth == 0 && v.endWidth == 0; };
    // Only the form in space has a height for each vertex, but it has no bulges or widths. A line
    // with both is written flat, at the height of its first vertex.
    if (!std::all_of(line.vertices.begin(), line.vertices.end(), flat) &&
        std::all_of(line.vertices.begin(), line.vertices.end(), plain))
        return writeInSpace(line, o, parts);
    begin(o, "LWPOLYLINE", "AcDbPolyline");
    o.add(90, int(line.vertices.size()));
    o.add(70, int(line.closed));
    // One height serves the whole line; the vertices below come without theirs.
    if (line.vertices[0].at.z != 0) o.add(38, line.vertices[0].at.z);
    addThickness(o, entity);
    for (const Vertex &v : line.vertices) {
        o.addFlat(10, v.at);
        // Both widths are written as soon as one of them isn't 0, so a line that tapers to a point
        // keeps its 0.
        if (v.startWidth != 0 || v.endWidth != 0) {
            o.add(40, double(v.startWidth));
            o.add(41, double(v.endWidth));
        }
        if (v.bulge != 0) o.add(42, v.bulge);
    }
}

// An area that hides others is written as an image without a picture. Its outline is in pixels of that image, which is
// one pixel wide and high.
static void writeWipeout(const std::vector<Point> &outline, Object &o) {
    Box box;
    for (const Point &p : outline)
        box.add(p);
    // The corners are divided by both sizes below, so an outline without an area is left out.
    if (!(box.width() > 0) || !(box.height() > 0)) return;
    begin(o, "WIPEOUT", "AcDbWipeout");
    o.add(90, 0);
    o.add(10, box.min);
    o.add(11, Point{box.width(), 0});
    o.add(12, Point{0, box.height()});
    o.addFlat(13, {1, 1});
    o.addHandle(340, 0);
    o.add({{70, 7}, {280, 1}, {281, 50}, {282, 50}, {283, 0}});
    o.addHandle(360, 0);
    o.add(71, 2);
    const auto corner = [&](Point p) {
        // The middle of the image is 0, and y runs downwards. In a box from (0, 0) to (10, 4) the
        // lower left corner becomes (-0.5, 0.5) and the upper right one (0.5, -0.5).
        o.addFlat(14, {(p.x - box.min.x) / box.width() - 0.5, 0.5 - (p.y - box.min.y) / box.height()});
    };
    // One more than the outline has, since the first corner is repeated to close it: four corners
    // give five.
    o.add(91, int(outline.size()) + 1);
    for (const Point &p : outline)
        corner(p);
    corner(outline.front());
}

void write(const Foreign &foreign, Object &o, Parts &parts, const Entity &entity, Writing &writing) {
    if (foreign.type == u"WIPEOUT" && !foreign.lines.empty()) return writeWipeout(foreign.lines.front(), o);
    std::vector<Object> kept = objectsOf(foreign);
    if (kept.empty()) return;
    o = std::move(kept.front());
    // The first kept object is the entity itself, the others follow it as its parts.
    parts.assign(std::make_move_iterator(kept.begin() + 1), std::make_move_iterator(kept.end()));
    for (Group &g : o.groups) { // a dimension style that may be gone
        if (g.code != 3) continue;
        // The style is looked up by its name again. When the document no longer has it, the
        // current dimension style takes its place, so the group always refers to a style that is
        // written.
        const DimensionStyleId style = writing.document.dimensionStyles().id(QString::fromLatin1(g.text));
        const Reference &known = writing.of(style ? style : writing.document.current().dimensionStyle);
        g = {3, double(known.handle), known.name};
    }
    const Property *link = entity.properties().find(noteOf);
    // A link to an entity that is gone finds nothing, and the object stays as it was kept.
    const EntityPtr note = link ? writing.document.find(link->handle()) : EntityPtr();
    if (!note) return;
    // The kind and the handle must fit together: 1 for an entity that is itself only kept, 2 for
    // an inserted block, 0 for the rest. The kind only replaces a group 73 that is already there.
    int kind = 0; // a text
    if (note->as<Foreign>()) kind = 1;
    if (note->as<Insert>()) kind = 2;
    for (Group &g : o.groups)
        if (g.code == 73) g.number = kind;
    o.addHandle(340, note->id.value);
}

} // namespace engine::files::dxf
