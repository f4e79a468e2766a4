/*
 * Replays a list of drawing commands and turns the shapes among them into LWPOLYLINE, SOLID and
 * TEXT objects. pictureOf steps from record to record by their sizes and gives each to take, which
 * reads the operands and calls line, solid, arc or text. Colour, fill and matrix commands draw
 * nothing but change what later shapes get, so the records must be taken in their order. A shape
 * is read in full before begin adds its object, so data that ends early leaves no half-made one.
 */
#include "files/dwg/picture.h"

#include "files/code_pages.h"
#include "files/dwg/groups.h"
#include "geometry/curves.h"

namespace engine::files::dwg {
namespace {

enum Command {
    CircleCommand = 2,
    ArcCommand = 4,
    ThreePointArc = 5,
    OpenLine = 6,
    Polygon = 7,
    Faces = 9,
    TextCommand = 11,
    ColourNumber = 14,
    FillCommand = 20,
    TrueColour = 22,
    PushMatrix = 29,
    PopMatrix = 31,
    LineWithNormal = 32,
    WideText = 38
};

Point crossed(Point a, Point b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

class Picture {
public:
    Picture(const dxf::Object &common, int codePage) : usual(common), page(codePage) {}

    // The reader is a copy and pictureOf seeks by the record's size, so a case may leave operands
    // unread, and an unlisted command is passed over.
    void take(unsigned command, BitReader in) {
        switch (command) {
        case CircleCommand: {
            const Point centre = point(in);
            const double radius = in.rd();
            arc(centre, {radius, 0, 0}, point(in), 2 * pi);
            break;
        }
        case ArcCommand: {
            const Point centre = point(in);
            const double radius = in.rd();
            const Point normal = point(in), start = point(in);
            const double size = std::sqrt(dot(start, start) + start.z * start.z);
            // start is only a direction here and is stretched to the radius: (0, 2, 0) with radius
            // 5 becomes (0, 5, 0). One of zero length cannot be stretched, and the arc is dropped.
            if (size > 0) arc(centre, start * (radius / size), normal, in.rd());
            break;
        }
        case ThreePointArc: {
            const Point a = placed(point(in)), b = placed(point(in)), c = placed(point(in));
            line({{a, curves::bulge(a, b, c)}, {c}}, false);
            break;
        }
        case OpenLine:
        case LineWithNormal:
        case Polygon: {
            std::vector<Vertex> corners;
            for (const Point p : points(in))
                corners.push_back({placed(p)});
            // A SOLID has at most four corners, so a filled polygon with five or more is drawn as
            // its closed outline.
            if (command == Polygon && filled && corners.size() < 5)
                solid(corners);
            else
                line(corners, command == Polygon);
            break;
        }
        case Faces: {
            const std::vector<Point> corners = points(in);
            // left counts the numbers still to come: for two triangles it is 8, then 4, then 0.
            // The min below keeps the unsigned difference from wrapping when a face claims more
            // than is left.
            for (std::size_t left = in.rl(); left > 1;) {
                const std::size_t count = in.rl();
                std::vector<Vertex> face;
                // The index is read even when it names no corner, which keeps the following ones
                // in step; the face just loses that corner.
                for (std::size_t i = 0; i < count; ++i)
                    if (const std::size_t at = in.rl(); at < corners.size()) face.push_back({placed(corners[at])});
                left -= std::min(left, count + 1);
                filled &&face.size() < 5 ? solid(face) : line(face, true);
            }
            break;
        }
        case TextCommand:
        case WideText:
            text(in, command == WideText);
            break;
        case ColourNumber:
            colour = static_cast<int>(in.rl());
            break;
        case TrueColour: {
            const std::uint32_t value = in.rl();
            // 0xC3000005 gives colour 5, a top byte of 0xC1 gives 0, and others give 256, with
            // which begin keeps the colours of the common object.
            colour = value >> 24 == 0xC3 ? int(value & 0xFF) : value >> 24 == 0xC1 ? 0 : 256;
            break;
        }
        case FillCommand:
            filled = in.rl() == 1;
            break;
        case PushMatrix: {
            Transform t;
            t.a = in.rd();
            t.c = in.rd();
            in.rd();
            t.dx = in.rd();
            t.b = in.rd();
            t.d = in.rd();
            in.rd();
            t.dy = in.rd();
            // Multiplied with the matrix on top, so the new top holds the whole chain and placed
            // needs no other.
            matrices.push_back(matrices.back() * t);
            break;
        }
        case PopMatrix:
            // The first matrix stays, since placed calls back(), which needs a vector that is not
            // empty.
            if (matrices.size() > 1) matrices.pop_back();
            break;
        default:
            break;
        }
    }

    std::vector<dxf::Object> objects;

private:
    static Point point(BitReader &in) {
        Point p;
        p.x = in.rd();
        p.y = in.rd();
        p.z = in.rd();
        return p;
    }
    static std::vector<Point> points(BitReader &in) {
        const std::size_t count = in.rl();
        // A point takes 192 bits, so 1920 bits left allow 10 points. This comes before the vector
        // is made, or a damaged count could ask for a huge one.
        if (count > in.left() / (3 * 64)) throw Damaged("impossible count");
        std::vector<Point> all(count);
        for (Point &p : all)
            p = point(in);
        return all;
    }
    Point placed(Point p) const { return matrices.back()(p); }

    // The reference holds only until the next begin, as a growing vector moves its objects.
    dxf::Object &begin(const char *type) {
        dxf::Object &o = objects.emplace_back(usual);
        o.type = type;
        if (objects.size() > 1) {
            o.data.clear();
            std::erase_if(o.groups, [](const dxf::Group &g) { return g.code == 5; });
        }
        if (colour != 256) {
            // Both colour groups go, or an old true colour would stand beside the new index.
            std::erase_if(o.groups, [](const dxf::Group &g) { return g.code == 62 || g.code == 420; });
            o.add(62, colour);
        }
        return o;
    }
    void line(const std::vector<Vertex> &vertices, bool closed) {
        // Checked before begin, so that a shape which is not drawn does not use up the one object
        // with the handle.
        if (vertices.size() < 2) return;
        dxf::Object &o = begin("LWPOLYLINE");
        o.add(70, closed);
        o.add(38, vertices[0].at.z);
        for (const Vertex &vertex : vertices) {
            o.addFlat(10, vertex.at);
            o.add(42, vertex.bulge);
        }
    }
    void solid(const std::vector<Vertex> &corners) {
        if (corners.size() < 3) return;
        dxf::Object &o = begin("SOLID");
        // Four corners go out as 0, 1, 3, 2 and three as 0, 1, 2, 2. The callers pass fewer than
        // five.
        const std::size_t order[] = {0, 1, corners.size() - 1, 2}; // as a Z
        for (int i = 0; i < 4; ++i)
            o.add(10 + i, corners[order[i]].at);
    }
    // In two halves, as a polyline holds it.
    void arc(Point centre, Point start, Point normal, double sweep) {
        const Point across = crossed(normal, start);
        const auto at = [&](double angle) {
            return placed(centre + start * std::cos(angle) + across * std::sin(angle));
        };
        // A bulge is the tangent of a quarter of the arc's angle, and each half spans sweep / 2: a
        // full circle gives tan(pi / 4) = 1. A single arc could not hold the circle, as its ends
        // would coincide.
        const double bulge = std::tan(sweep / 8) * (normal.z < 0 ? -1 : 1);
        line({{at(0), bulge}, {at(sweep / 2), bulge}, {at(sweep)}}, false);
    }
    void text(BitReader &in, bool wide) {
        const Point insert = point(in);
        point(in);
        const Point direction = point(in);
        QString content;
        if (wide) {
            for (char16_t sign = in.rs(); sign != 0; sign = in.rs())
                content += QChar(sign);
        } else {
            QByteArray bytes;
            for (char sign = static_cast<char>(in.rc()); sign != 0; sign = static_cast<char>(in.rc()))
                bytes += sign;
            content = fromCodePage(bytes, page);
        }
        // The characters are padded to whole 32 bits: position 40 moves on to 64, while 64 stays.
        in.seek((in.position() + 31) / 32 * 32);
        in.skip(64);
        const double height = in.rd(), width = in.rd(), oblique = in.rd();
        dxf::Object &o = begin("TEXT");
        o.add(10, placed(insert));
        o.add(40, height * matrices.back().scaling());
        o.add(1, encoded(content));
        o.addAngle(50, angle({}, matrices.back().direction(direction)));
        o.add(41, width);
        o.addAngle(51, oblique);
    }

    const dxf::Object &usual;
    int page, colour = 256;
    bool filled = false;
    std::vector<Transform> matrices{{}};
};

} // namespace

std::vector<dxf::Object> pictureOf(const QByteArray &graphics, const dxf::Object &common, int codePage) {
    Picture picture(common, codePage);
    BitReader in(graphics);
    try {
        in.rl();
        for (std::uint32_t left = in.rl(); left > 0 && in.left() >= 64; --left) {
            const std::size_t from = in.position();
            const std::size_t size = in.rl();
            const unsigned command = in.rl();
            // The size includes the 8 bytes of size and command, so a smaller one would not lead
            // past this record's own head.
            if (size < 8) break;
            picture.take(command, in);
            in.seek(from + size * 8);
        }
    } catch (const Damaged &) { // what was drawn so far is better than nothing
    }
    return std::move(picture.objects);
}

} // namespace engine::files::dwg
