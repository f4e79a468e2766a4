// Hatches: paths of edges, and the lines of a pattern.
#include "files/dxf/reading.h"
#include "files/exchange/hatches.h"
#include "files/exchange/splines.h"
#include "files/exchange/true_color.h"

namespace engine::files::dxf {
namespace {

// Walks the groups in their order, which is what gives them their meaning here.
class Walk {
public:
    Walk(const Group *from, const Group *to) : at(from), end(to) {}
    bool is(int code) const { return at != end && at->code == code; }
    // Moves on only if the code fits; otherwise it gives the fallback and stays, so a missing
    // group doesn't shift those behind it.
    double next(int code, double fallback = 0) { return is(code) ? (at++)->number : fallback; }
    // Clamped while still a double, because converting one beyond the range of int is undefined.
    int integer(int code, int fallback = 0) { return int(std::clamp(next(code, fallback), -1e9, 1e9)); }
    Point point(int code) {
        const double x = next(code);
        return {x, next(code + 10)};
    }
    void skipTo(std::initializer_list<int> codes) {
        while (at != end && std::find(codes.begin(), codes.end(), at->code) == codes.end())
            ++at;
    }
    const Group *at, *end;
};

Loop polylinePath(Walk &walk) {
    Loop loop;
    // These three are only stepped over, and must be to reach the first 10. The vertex count in 93
    // isn't needed: the path lasts as long as points follow.
    walk.next(72);
    walk.next(73);
    walk.next(93);
    while (walk.is(10)) {
        const Point at = walk.point(10);
        loop.vertices.push_back({at, walk.next(42)});
    }
    // The loop closes by itself, so a last vertex that repeats the first is dropped.
    if (loop.vertices.size() > 2 && loop.vertices.front().at == loop.vertices.back().at) loop.vertices.pop_back();
    return loop;
}

Loop edgePath(Walk &walk) {
    LoopBuilder loop;
    walk.next(93);
    // Each edge begins with 72 and its kind. An unknown kind ends the path, unless another 72
    // follows directly, and readHatch() then skips to the next path.
    while (walk.is(72)) {
        switch (walk.integer(72)) {
        case 1: {
            // Read in a statement of its own: C++ doesn't fix the order of arguments, and the walk
            // must take 10 before 11.
            const Point from = walk.point(10);
            loop.line(from, walk.point(11));
            break;
        }
        case 2: {
            const Point centre = walk.point(10);
            const double radius = walk.next(40), start = walk.next(50) * pi / 180, end = walk.next(51) * pi / 180;
            // 73 tells the direction: 0 makes the last argument true, and a missing one counts as
            // 1.
            loop.arc(centre, radius, start, end, !walk.integer(73, 1));
            break;
        }
        case 3: {
            const Point centre = walk.point(10), axis = walk.point(11);
            const double ratio = walk.next(40), start = walk.next(50) * pi / 180, end = walk.next(51) * pi / 180;
            loop.ellipse({centre, length(axis), length(axis) * ratio, angle({}, axis), start, end},
                         !walk.integer(73, 1));
            break;
        }
        case 4: {
            Spline spline;
            spline.degree = walk.integer(94, 3);
            // Flags and counts are stepped over in file order; knots and points are taken by their
            // codes instead of by these counts.
            for (const int code : {73, 74, 95, 96})
                walk.next(code);
            while (walk.is(40))
                spline.knots.push_back(walk.next(40));
            // Accepts weights both between the control points and behind them.
            while (walk.is(10) || walk.is(42)) {
                if (walk.is(10))
                    spline.controls.push_back(walk.point(10));
                else
                    spline.weights.push_back(walk.next(42));
            }
            std::vector<Point> line;
            for (const Vertex &vertex : polylineFrom(spline).vertices)
                line.push_back(vertex.at);
            loop.points(line);
            walk.next(97); // points that it was drawn through, and tangents
            for (const int code : {11, 12, 13})
                while (walk.is(code))
                    walk.point(code);
            break;
        }
        }
    }
    return loop.finish();
}

PatternLook lookOf(const Groups &g) {
    PatternLook look;
    // Clamped before the cast, so that an odd number can't give a kind that doesn't exist; a
    // missing one counts as 1.
    look.kind = PatternLook::Kind(std::clamp(g.integer(76, 1), 0, 2));
    look.angle = g.angle(52);
    look.scale = g.real(41, 1);
    look.crossed = g.integer(77) != 0;
    // Each line of the pattern begins with its angle, 53; then come base point, offset and the
    // list of dashes.
    g.each(53, [&](const Groups &line) {
        look.lines.push_back(
            {line.angle(53), {line.real(43), line.real(44)}, {line.real(45), line.real(46)}, line.reals(49)});
    });
    return look;
}

// Colours that run into one another are read as the first of them.
std::optional<Color> gradientColor(const Groups &g) {
    const Group *const gradient = g.find(450);
    if (!gradient || gradient->number == 0) return {};
    // Looks only from 450 on, since the same codes may stand earlier with another meaning. A true
    // colour in 421 goes before the index in 63, which counts only from 1 to 255.
    const Groups rest(gradient, g.end());
    if (rest.has(421)) return nearestColor(std::uint32_t(rest.integer(421)));
    const int index = rest.integer(63);
    return index > 0 && index < 256 ? std::optional(Color(index)) : std::nullopt;
}

} // namespace

void readHatch(const Object &o, Reading &reading, Shapes &out) {
    const Groups g = o;
    if (g.integer(71)) reading.messages.add(Loaded::Problem::Loosened, QStringLiteral("HATCHASSOC"));
    const double elevation = g.point(10).z;
    std::vector<Loop> paths, textBoxes;
    Walk walk(g.begin(), g.end());
    // The paths begin behind 91; a 92 or 75 in front of it must not be taken for one of theirs.
    walk.skipTo({91});
    // Each round skips what a path left unread, and stops at the next path or at 75, which follows
    // the last one.
    for (walk.skipTo({92, 75}); walk.is(92); walk.skipTo({92, 75})) {
        const int flags = walk.integer(92);
        // Bit 2 marks a path of vertices, so 7 goes to polylinePath() and 1 to edgePath().
        Loop path = flags & 2 ? polylinePath(walk) : edgePath(walk);
        // Paths hold only x and y; the height of the whole hatch comes from its first point.
        for (Vertex &vertex : path.vertices)
            vertex.at.z = elevation;
        (flags & 8 ? textBoxes : paths).push_back(std::move(path));
    }
    const auto style = Islands(std::clamp(g.integer(75), 0, 2));
    const Groups pattern(walk.at, g.end()); // the codes before mean other things
    PatternLook look = lookOf(pattern);
    look.name = reading.text(g.text(2));
    look.solid = g.integer(70) != 0;
    Fill fill = fillFrom(look);
    if (fill.kind == Fill::Pattern) {
        // The pattern may come back under another name and size, so both the name and the factor
        // must be taken over.
        const auto [name, factor] = reading.missing.add(patternFrom(look));
        fill.name = name;
        fill.scale *= factor;
    }
    if (const std::optional<Color> color = gradientColor(g)) {
        reading.messages.add(Loaded::Problem::Redrawn, QStringLiteral("GRADIENT"));
        fill.color = *color;
    }
    // Each separate area becomes a hatch of its own, all with the same fill.
    for (std::vector<Loop> &area : areasOf(std::move(paths), style, std::move(textBoxes)))
        if (!area.empty()) out.push_back(Hatch{std::move(area), fill});
}

} // namespace engine::files::dxf
