// Hatches: paths with bulges, and the lines of a pattern.
#include "files/dxf/writing.h"
#include "files/exchange/hatches.h"
#include "files/exchange/true_color.h"

namespace engine::files::dxf {
namespace {

// An area by its corners, which it was in the file that it came from, as long as it can be one.
bool writeCorners(const Hatch &hatch, const PatternLook &look, Object &o, const Entity &entity) {
    const Property *kind = entity.properties().find(cornersKind);
    const std::vector<Vertex> &corners = hatch.loops[0].vertices;
    const bool bulges = std::ranges::any_of(corners, [](const Vertex &v) { return v.bulge != 0; });
    if (!kind || !look.solid || hatch.loops.size() > 1 || bulges || corners.size() < 3 || corners.size() > 4)
        return false;
    o.type = kind->text() == u"TRACE" ? "TRACE" : "SOLID";
    o.add(100, "AcDbTrace");
    const std::size_t order[] = {0, 1, corners.size() - 1, 2}; // as a Z
    for (int i = 0; i < 4; ++i)
        o.add(10 + i, corners[order[i]].at);
    return true;
}

} // namespace

void write(const Hatch &hatch, Object &o, Parts &, const Entity &entity, Writing &writing) {
    const std::vector<Loop> &paths = hatch.loops;
    if (paths.empty() || paths[0].vertices.empty()) return;
    const PatternLook look = lookOf(writing.document, *hatch.fill, writing.unitsPerMm);
    if (writeCorners(hatch, look, o, entity)) return;
    const Point first = paths[0].vertices[0].at;
    o.type = "HATCH";
    o.add(100, "AcDbHatch");
    o.add(10, Point{0, 0, first.z});
    o.add(210, Point{0, 0, 1});
    o.add(2, encoded(look.name));
    o.add({{70, look.solid}, {71, 0}, {91, paths.size()}});
    for (const Loop &path : paths) {
        const bool bulges =
            std::any_of(path.vertices.begin(), path.vertices.end(), [](const Vertex &v) { return v.bulge != 0; });
        o.add({{92, path.cutOut ? 2 + 16 : 2 + 1}, {72, bulges}, {73, 1}, {93, path.vertices.size()}});
        for (const Vertex &v : path.vertices) {
            o.addFlat(10, v.at);
            if (bulges) o.add(42, v.bulge);
        }
        o.add(97, 0);
    }
    // Style 1 fills the outermost area but for its holes, which is what others mostly write; style 0 fills areas and
    // holes by turns, which several areas need.
    o.add(75, int(std::ranges::count(paths, false, &Loop::cutOut) == 1));
    o.add(76, int(look.kind));
    if (!look.solid) {
        o.addAngle(52, look.angle);
        o.add({{41, look.scale}, {77, look.crossed}, {78, look.lines.size()}});
        for (const PatternLook::Line &line : look.lines) {
            o.addAngle(53, line.angle);
            o.add({{43, line.base.x}, {44, line.base.y}, {45, line.offset.x}, {46, line.offset.y}});
            o.add(79, int(line.dashes.size()));
            for (const double dash : line.dashes)
                o.add(49, dash);
        }
    }
    o.add(98, 1);
    o.addFlat(10, first);
}

} // namespace engine::files::dxf
