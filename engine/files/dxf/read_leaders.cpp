// Notes with an arrow. The old ones are lines that we keep; the later ones, with their text or block, become entities
// of ours, since release 2000 does not know them.
#include "files/dxf/foreign.h"
#include "files/dxf/reading.h"
#include "files/exchange/codes.h"
#include "geometry/curves.h"

namespace engine::files::dxf {

void readLeader(const Object &o, Reading &reading, Shapes &out) {
    Foreign leader = foreign(o, reading);
    // `points` refers to an element of leader.lines. Adding another line may move that element, so
    // the reference must not be used after the arrow is added.
    std::vector<Point> &points = leader.lines.emplace_back(Groups(o).points(10));
    if (points.size() > 1) { // its arrow
        // Both are copied before a curve replaces the points: the arrow's size comes from the
        // file's first segment, its direction from the first piece of the sampled curve.
        const Point tip = points[0], next = points[1];
        if (Groups(o).integer(72) == 1) { // a curve through its points
            Polyline curve{{}, false, true};
            for (const Point &p : points)
                curve.vertices.push_back({p});
            // The tolerance is a thousandth of the curve's length, so the number of points does
            // not depend on the drawing's units.
            points = curves::sample(curve, 1e-3 * curves::length(curve));
        }
        if (!Groups(o).integer(71, 1)) return out.push_back(std::move(leader));
        // A quarter of the first segment: 8 units give barbs of 2, each 0.16 radians, about 9
        // degrees, off the line.
        const double towards = angle(tip, points[1]), size = std::min(0.25 * distance(tip, next), 1e9);
        leader.lines.push_back({polar(tip, towards + 0.16, size), tip, polar(tip, towards - 0.16, size)});
    }
    out.push_back(std::move(leader));
}

void readMultileader(const Object &o, Reading &reading, Shapes &out) {
    const Groups all = o;
    const auto opens = [](const Group &g, int code, const char *name) { return g.code == code && g.text == name; };
    // Each search starts where the one before ended. If one finds nothing it stops at the end of
    // the object, and the ranges built from it are empty.
    const Group *const context =
        std::find_if(all.begin(), all.end(), [&](const Group &g) { return opens(g, 300, "CONTEXT_DATA{"); });
    const Group *const leaders =
        std::find_if(context, all.end(), [&](const Group &g) { return opens(g, 302, "LEADER{"); });
    const Group *const end = std::find_if(leaders, all.end(), [](const Group &g) { return g.code == 301; });
    // Only what stands before the first leader describes the text or block. Leaders use the same
    // codes for other things: 304 is the text here and opens a line there.
    const Groups content(context, leaders);
    const double arrow = content.real(140);

    // Each leader ends at a landing, to which its lines lead; the first point of a line has the arrow.
    Groups(leaders, end).each(302, [&](const Groups &leader) {
        // The shelf is the short piece from the landing towards the text: direction times length.
        const Point landing = leader.point(10), shelf = landing + leader.point(11) * leader.real(40);
        leader.each(304, [&](const Groups &line) {
            Polyline shown;
            for (const Point p : line.points(10))
                shown.vertices.push_back({p});
            shown.vertices.push_back({landing});
            // A shelf of no length would only repeat the landing.
            if (!(shelf == landing)) shown.vertices.push_back({shelf});
            // An arrow needs a second point for its direction and a size above 0. It is a filled
            // triangle with its tip on the line's first point.
            if (shown.vertices.size() > 1 && arrow > 0) {
                const Point tip = shown.vertices[0].at;
                const double towards = angle(tip, shown.vertices[1].at);
                const Loop head{{{tip}, {polar(tip, towards + 0.16, arrow)}, {polar(tip, towards - 0.16, arrow)}}};
                out.push_back(Hatch{{head}, Fill{.kind = Fill::Solid, .name = {}, .outline = false}});
            }
            out.push_back(std::move(shown));
        });
    });

    if (const QByteArray written = content.text(304); !written.isEmpty()) {
        MultilineText text;
        text.text.position = content.point(12);
        // The height must be set before setFormatted, which reads it and may multiply it.
        text.text.height = content.real(41);
        setFormatted(reading.text(written), text);
        // Taken as it stands, in radians, unlike the angles that other entities give in degrees.
        text.text.rotation = content.real(42);
        text.text.horizontal = attachmentFrom(content.integer(171, 1)).horizontal;
        text.text.style = reading.textStyle(reading.file.name(content.handle(340)));
        text.width = float(content.real(43));
        out.push_back(std::move(text));
    }
    // An unknown handle leads to an empty name and so to no block. Text and block are tested
    // separately, and an object with both gives both.
    if (const BlockId block = reading.block(reading.file.name(content.handle(341)))) {
        const Point scale = content.point(16, {1, 1, 1});
        out.push_back(Insert{block, content.point(15), scale.x, scale.y, content.real(46)});
    }
}

} // namespace engine::files::dxf
