// Shapes moved, turned, mirrored and scaled. Texts stay readable when they are mirrored: what is mirrored is the place
// that they cover.
#include "document/foreign_moves.h"
#include "geometry/segment.h"

namespace engine::curves {

namespace {

Point direction(double angle) {
    return {std::cos(angle), std::sin(angle)};
}
// True for directions in which a text reads upright: to the right, or straight up. The tolerance
// grows with y, so a nearly vertical direction with rounding noise in x is judged by its y:
// (6e-17, 1) is readable, (6e-17, -1) is not, and neither is straight left.
bool readable(Point along) {
    return along.x > 1e-9 * std::abs(along.y) || (along.x > -1e-9 * std::abs(along.y) && along.y > 0);
}

// A visitor with an overload for each kind of shape. Each takes its shape by value and returns the
// result, which may be of another kind. What the transform does as a whole is worked out once in
// the constructor. The transform is held by reference and must outlive the visitor.
class Transformer {
public:
    explicit Transformer(const Transform &transform)
        : by(transform), uniform(transform.uniform()), mirrored(transform.mirrors()),
          still(transform.a == 1 && transform.b == 0 && transform.c == 0 && transform.d == 1),
          turn(std::atan2(transform.b, transform.a)) {}

    Shape operator()(Line s) const { return Line{by(s.start), by(s.end)}; }

    Shape operator()(Arc s) const {
        if (!uniform) {
            // Stretched unevenly, an arc becomes part of an ellipse. The end is given as start
            // plus sweep, so that it lies after the start even where the arc passes angle zero.
            Ellipse e{s.centre, s.radius, s.radius, 0, s.start, s.start + sweepOf(s.start, s.end), s.fill};
            return (*this)(e);
        }
        s.centre = by(s.centre);
        s.radius *= by.scaling();
        turnRange(s.start, s.end);
        turnFill(s.fill);
        return s;
    }

    Shape operator()(Circle s) const {
        if (!uniform) return (*this)(Ellipse{s.centre, s.radius, s.radius, 0, 0, 2 * pi, s.fill});
        s.centre = by(s.centre);
        s.radius *= by.scaling();
        turnFill(s.fill);
        return s;
    }

    Shape operator()(Ellipse s) const {
        // The images of the two half axes. The point at parameter t is now centre + u cos t + v
        // sin t, whatever the transform, and the rest of the method brings that back to square
        // axes.
        const Point u = by.direction(direction(s.rotation) * s.major),
                    v = by.direction(direction(s.rotation + pi / 2) * s.minor);
        s.centre = by(s.centre);
        turnFill(s.fill);
        double shift = 0;
        if (uniform) {
            s.rotation = turned(s.rotation);
            s.major *= by.scaling();
            s.minor *= by.scaling();
        } else { // the images of the axes are no axes: turn to where they stand square to each other
            // The parameter at which u cos t + v sin t is longest, so major comes out as the
            // longer axis. For u = (1, 0) and v = (0, 2) it is atan2(0, -3) / 2 = π/2, which makes
            // major v and minor -u.
            shift = std::atan2(2 * dot(u, v), dot(u, u) - dot(v, v)) / 2;
            const Point major = u * std::cos(shift) + v * std::sin(shift),
                        minor = v * std::cos(shift) - u * std::sin(shift);
            s.major = length(major);
            s.minor = length(minor);
            s.rotation = angle({}, major);
        }
        // A whole ellipse has no start that matters, so its range is set afresh instead of being
        // carried through the shift.
        if (sweepOf(s.start, s.end) >= 2 * pi) {
            s.start = 0;
            s.end = 2 * pi;
        } else if (mirrored) {
            // Mirroring reverses the sense in which the parameter runs: t becomes shift - t, and
            // the ends change places to keep the start before the end. With no shift, 0 to π/2
            // becomes -π/2 to 0.
            const double start = s.start;
            s.start = shift - s.end;
            s.end = shift - start;
        } else {
            s.start -= shift;
            s.end -= shift;
        }
        return s;
    }

    Shape operator()(Polyline s) const {
        turnVertices(s.vertices, s.closed, s.smooth);
        turnFill(s.fill);
        return s;
    }

    Shape operator()(Rectangle s) const {
        const Point along = by.direction(direction(s.rotation)), up = by.direction(direction(s.rotation + pi / 2));
        // Once sheared, the sides are no longer square and no rectangle can hold the result, so
        // its outline is transformed instead. The test is relative to both lengths and so does not
        // depend on the scale.
        if (std::abs(dot(along, up)) > 1e-9 * length(along) * length(up)) return (*this)(outline(s));
        s.corner = by(s.corner);
        s.width *= length(along);
        // The corner stays the image of the same corner. When mirrored, the other side lies
        // clockwise of the first one, which a negative height expresses.
        s.height *= mirrored ? -length(up) : length(up);
        s.rotation = turned(s.rotation);
        turnFill(s.fill);
        return s;
    }

    Shape operator()(Text s) const {
        turnText(s);
        return s;
    }
    Shape operator()(MultilineText s) const {
        // This has to come before turnText, which overwrites the rotation that tells in which
        // direction the width runs.
        s.width *= float(length(by.direction(direction(s.text.rotation))));
        turnText(s.text);
        return s;
    }
    Shape operator()(ArcText s) const {
        s.centre = by(s.centre);
        s.radius *= by.scaling();
        s.height *= by.scaling();
        turnRange(s.start, s.end);
        return s;
    }

    Shape operator()(Insert s) const {
        const Point along = by.direction(direction(s.rotation)), up = by.direction(direction(s.rotation + pi / 2));
        s.position = by(s.position);
        s.rotation = turned(s.rotation);
        // A scale of zero counts as 1, so it is replaced before the stretch is multiplied in.
        s.xScale = (s.xScale == 0 ? 1 : s.xScale) * length(along);
        s.yScale = (s.yScale == 0 ? 1 : s.yScale) * length(up);
        // Both branches give the same picture. Negating yScale mirrors across the direction of the
        // insert; negating xScale and adding half a turn does the same, and is chosen where the
        // rotation would otherwise leave the insert reading backwards or upside down.
        if (mirrored && readable(along)) {
            s.yScale = -s.yScale;
        } else if (mirrored) {
            s.xScale = -s.xScale;
            s.rotation = normalAngle(s.rotation + pi);
        }
        // The attribute texts have positions and angles of their own and don't follow from the
        // insert, so they are transformed one by one.
        for (Attribute &attribute : s.attributes)
            turnText(attribute.text);
        return s;
    }
    Shape operator()(AttributeDefinition s) const {
        s.attribute.edit([&](Attribute &attribute) { turnText(attribute.text); });
        return s;
    }

    Shape operator()(Dimension s) const {
        s.first = by(s.first);
        s.second = by(s.second);
        s.line = by(s.line);
        s.rotation = turned(s.rotation);
        if (s.own)
            s.own.edit([&](DimensionDetails &own) {
                own.vertex = by(own.vertex);
                own.end = by(own.end);
                if (own.textAt) own.textAt = by(*own.textAt);
            });
        return s;
    }

    Shape operator()(Hatch s) const {
        // Loops are closed, so the bulge of the last vertex counts too: it belongs to the segment
        // back to the first.
        for (Loop &loop : s.loops)
            turnVertices(loop.vertices, true, loop.smooth);
        turnFill(s.fill);
        return s;
    }

    Shape operator()(ImageReference s) const {
        // The stretch is measured along the old rotation, so this stands before the rotation
        // changes. When mirrored, the negative width and the half turn cancel along the width,
        // while the direction square to it changes sides.
        s.width *= length(by.direction(direction(s.rotation))) * (mirrored ? -1 : 1);
        s.position = by(s.position);
        s.rotation = mirrored ? normalAngle(turned(s.rotation) + pi) : turned(s.rotation);
        return s;
    }
    Shape operator()(PointMark s) const {
        s.position = by(s.position);
        return s;
    }
    Shape operator()(Viewport s) const {
        s.centre = by(s.centre);
        s.width *= by.scaling();
        s.height *= by.scaling();
        s.scale *= by.scaling();
        return s;
    }
    Shape operator()(Foreign s) const {
        for (auto &line : s.lines)
            for (Point &p : line)
                p = by(p);
        noteMove(s, by);
        return s;
    }

private:
    // Moves leave every angle exactly as it is.
    double turned(double old) const {
        if (still) return old;
        // An even turn adds the same amount to all angles. Otherwise the direction itself is sent
        // through the transform and measured again: mirrored top to bottom, 30° comes to point to
        // -30°.
        return uniform && !mirrored ? normalAngle(old + turn) : angle({}, by.direction(direction(old)));
    }
    // From start to end counter-clockwise, as it stays when mirrored.
    void turnRange(double &start, double &end) const {
        if (still) return;
        // The sweep is taken before start is overwritten. When mirrored, an angle x becomes turn -
        // x and the old end becomes the start. Mirrored left to right, turn is 180°, so 0° to 90°
        // becomes 90° to 180°. The end may exceed a full turn.
        const double sweep = sweepOf(start, end);
        start = normalAngle(mirrored ? turn - end : start + turn);
        end = start + sweep;
    }
    void turnFill(Rare<Fill> &fill) const {
        if (still || !fill) return;
        fill.edit([&](Fill &f) {
            f.angle = turned(f.angle);
            f.scale *= by.scaling();
        });
    }
    void turnVertices(std::vector<Vertex> &vertices, bool closed, bool smooth) const {
        // Bulges have no effect on a smooth curve, which is drawn through the positions alone, so
        // such vertices can be moved one by one under any transform. So can straight ones.
        const bool bent =
            !smooth && std::any_of(vertices.begin(), vertices.end(), [](const Vertex &v) { return v.bulge != 0; });
        if (bent && !uniform) {
            distort(vertices, closed);
            return;
        }
        for (Vertex &v : vertices) {
            v.at = by(v.at);
            turnWidths(v);
            // A bulge measures the angle of its arc, not a size: an even scale leaves it alone,
            // and mirroring changes its side.
            if (mirrored) v.bulge = -v.bulge;
        }
    }
    void turnWidths(Vertex &v) const {
        v.startWidth *= float(by.scaling());
        v.endWidth *= float(by.scaling());
    }
    // A distorted arc is no arc, but short ones come near.
    void distort(std::vector<Vertex> &vertices, bool closed) const {
        std::vector<Vertex> result;
        for (std::size_t i = 0; i < vertices.size(); ++i) {
            const bool last = i + 1 == vertices.size();
            const std::size_t first = result.size();
            // Goes into a new list, because the segment needs the next vertex untransformed, and
            // for the last one the first. The end of an open polyline starts no segment and is
            // kept as a plain point. An arc gets pieces of at most π/32 each: a quarter circle
            // becomes 16.
            const Segment s = Segment::bulged(vertices[i].at, vertices[last ? 0 : i + 1].at, vertices[i].bulge);
            if (s.kind == Segment::Round && s.sane() && (closed || !last))
                addShortArcs(result, int(std::ceil(std::abs(s.sweep) / (pi / 32))),
                             [&](double t) { return by(s.at(t)); });
            else
                result.push_back({by(vertices[i].at)});
            for (std::size_t k = first; k < result.size(); ++k) {
                result[k].startWidth = vertices[i].startWidth;
                result[k].endWidth = vertices[i].endWidth;
                turnWidths(result[k]);
            }
        }
        vertices = std::move(result);
    }
    void turnText(Text &text) const {
        // Both are measured with the old rotation, before the lines below replace it.
        const Point along = by.direction(direction(text.rotation)),
                    up = by.direction(direction(text.rotation + pi / 2));
        text.position = by(text.position);
        text.rotation = turned(text.rotation);
        text.height *= length(up);
        // The height has already taken the stretch upwards, so the width factor takes what remains
        // along the line. Stretched 3 times in x alone, a level text keeps its height and gets 3
        // times the factor.
        if (!uniform && length(up) > 0) text.widthFactor *= float(length(along) / length(up));
        if (!mirrored) return;
        if (!readable(along)) { // the same box, read from its other end
            text.rotation = normalAngle(text.rotation + pi);
            text.horizontal = text.horizontal == HAlign::Left    ? HAlign::Right
                              : text.horizontal == HAlign::Right ? HAlign::Left
                                                                 : text.horizontal;
        } else if (text.vertical == VAlign::Baseline &&
                   text.height > 0) { // the same box, with its top where its foot was
            // Mirrored top to bottom, a text of height 2 that stood from 0 to 2 has to cover 0 to
            // -2. Its rotation still reads, so the baseline moves by the new height along the
            // image of up, here to -2.
            text.position = text.position + up * (text.height / length(up));
        } else {
            text.vertical = text.vertical == VAlign::Middle ? VAlign::Middle
                            : text.vertical == VAlign::Top  ? VAlign::Bottom
                                                            : VAlign::Top;
        }
    }

    const Transform &by;
    bool uniform, mirrored, still;
    double turn;
};

} // namespace

// The result can be of another kind than the shape: an unevenly scaled circle comes back as an
// ellipse.
Shape transformed(const Shape &shape, const Transform &by) {
    return std::visit(Transformer(by), shape);
}

// The same curve run from its other end. Lines and polylines are turned round; other kinds come
// back unchanged.
Shape reversed(const Shape &curve) {
    if (const auto *line = std::get_if<Line>(&curve)) return Line{line->end, line->start};
    const auto *polyline = std::get_if<Polyline>(&curve);
    if (!polyline) return curve;
    Polyline back = *polyline;
    const std::size_t count = back.vertices.size();
    for (std::size_t i = 0; i < count; ++i) {
        // A vertex carries the bulge and widths of the segment that follows it, so backwards they
        // come from the vertex before. With 4 vertices, the new first one takes the position of 3
        // and the segment of 2, and the new last one the position of 0 and the closing segment of
        // 3. Bulges change sign and widths change ends.
        const Vertex &from = polyline->vertices[count - 1 - i],
                     &segment = polyline->vertices[(2 * count - 2 - i) % count];
        back.vertices[i] = {from.at, -segment.bulge, segment.endWidth, segment.startWidth};
    }
    return back;
}

} // namespace engine::curves
