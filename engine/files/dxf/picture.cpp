/*
 * Turns the drawing commands that an entity carries as bytes into plain objects: polylines, solids
 * and texts. Bytes reads numbers in order and throws TooShort at the end of the data; Picture
 * holds the state that commands change for those after them, namely colour, filling and a stack of
 * matrices. pictureOf walks the commands by their stated size, so one that is unknown or only
 * partly read does not disturb the next. The new objects start as copies of the entity's common
 * groups.
 */
#include "files/dxf/picture.h"

#include "files/code_pages.h"
#include "files/exchange/formatted_text.h"
#include "geometry/curves.h"

#include <QDataStream>

namespace engine::files::dxf {
namespace {

struct TooShort {};

// Plain numbers, the lowest byte first.
class Bytes {
public:
    explicit Bytes(const QByteArray &data) : size(data.size()), in(data) { in.setByteOrder(QDataStream::LittleEndian); }
    template <class T>
    T next() {
        T value{};
        in >> value;
        // Checked after each read, so that the value left by a failed one is not taken for data.
        if (in.status() != QDataStream::Ok) throw TooShort();
        return value;
    }
    double real() { return next<double>(); }
    std::uint32_t number() { return next<quint32>(); }
    Point point() {
        const double x = real(), y = real();
        return {x, y, real()};
    }
    qint64 at() const { return in.device()->pos(); }
    qint64 left() const { return size - at(); }
    void go(qint64 to) {
        if (to < 0 || to > size || !in.device()->seek(to)) throw TooShort();
    }

private:
    qint64 size;
    QDataStream in;
};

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
    Picture(const Object &common, int codePage) : usual(common), page(codePage) {}

    void draw(unsigned command, Bytes &in) {
        switch (command) {
        case CircleCommand: {
            const Point centre = in.point();
            const double radius = in.real();
            arc(centre, {radius, 0, 0}, in.point(), 2 * pi);
            break;
        }
        case ArcCommand: {
            const Point centre = in.point();
            const double radius = in.real();
            const Point normal = in.point(), start = in.point();
            const double size = std::sqrt(dot(start, start) + start.z * start.z);
            // A direction without length gives no starting point and would divide by zero.
            // Otherwise it is stretched to the radius: (0, 2, 0) with radius 5 becomes (0, 5, 0).
            if (size > 0) arc(centre, start * (radius / size), normal, in.real());
            break;
        }
        case ThreePointArc: {
            const Point a = placed(in.point()), b = placed(in.point()), c = placed(in.point());
            line({{a, curves::bulge(a, b, c)}, {c}}, false);
            break;
        }
        case OpenLine:
        case LineWithNormal:
        case Polygon: {
            std::vector<Vertex> corners;
            for (const Point p : points(in))
                corners.push_back({placed(p)});
            line(corners, command == Polygon);
            break;
        }
        case Faces: {
            const std::vector<Point> corners = points(in);
            // Counts the numbers in the list, where a face takes one for its count and one for
            // each corner. Two faces of four corners make 10, then 5, then 0.
            for (std::size_t left = in.number(); left > 1;) {
                const std::size_t count = in.number();
                std::vector<Vertex> face;
                for (std::size_t i = 0; i < count; ++i)
                    if (const std::size_t at = in.number(); at < corners.size()) face.push_back({placed(corners[at])});
                left -= std::min(left, count + 1);
                line(face, true);
            }
            break;
        }
        case TextCommand:
        case WideText:
            text(in, command == WideText);
            break;
        case ColourNumber:
            colour = static_cast<int>(in.number());
            break;
        case TrueColour: {
            const std::uint32_t value = in.number();
            const std::uint32_t kind = value >> 24;
            // 0xC3000005 gives colour 5. Other kinds give 256, with which begin() leaves the
            // entity's own colour.
            colour = kind == 0xC3 ? int(value & 0xFF) : 256;
            if (kind == 0xC1) colour = 0; // by block
            break;
        }
        case FillCommand:
            filled = in.number() == 1;
            break;
        case PushMatrix: {
            std::array<double, 8> m; // two rows
            for (double &x : m)
                x = in.real();
            // The third number of each row, which belongs to the height, is not used. The rows
            // that follow are skipped by the caller's go().
            matrices.push_back(matrices.back() * Transform{m[0], m[4], m[1], m[5], m[3], m[7]});
            break;
        }
        case PopMatrix:
            // The first matrix stays, since placed() and text() need one even after a pop too
            // many.
            if (matrices.size() > 1) matrices.pop_back();
            break;
        default:
            break;
        }
    }

    std::vector<Object> objects;

private:
    static std::vector<Point> points(Bytes &in) {
        const std::size_t count = in.number();
        // A point takes 24 bytes. With 48 left, a count of 3 is refused here, before memory is
        // taken for a broken count.
        if (qint64(count) > in.left() / 24) throw TooShort();
        std::vector<Point> all(count);
        for (Point &p : all)
            p = in.point();
        return all;
    }
    Point placed(Point p) const { return matrices.back()(p); }

    Object &begin(const char *type) {
        Object &o = objects.emplace_back(usual);
        o.type = type;
        // The first object stands for the entity and keeps its handle and extended data; the
        // others must not repeat the handle, which is unique in a drawing.
        if (objects.size() > 1) {
            o.data.clear();
            std::erase_if(o.groups, [](const Group &g) { return g.code == 5; });
        }
        if (colour != 256) {
            // Both go before the new colour comes: an old 62 would be found first, and a 420 would
            // still give another colour.
            std::erase_if(o.groups, [](const Group &g) { return g.code == 62 || g.code == 420; });
            o.add(62, colour);
        }
        return o;
    }
    void line(const std::vector<Vertex> &vertices, bool closed) {
        // A SOLID has at most four corners; a filled polygon with more is drawn as its outline.
        if (closed && filled && vertices.size() < 5) return solid(vertices);
        if (vertices.size() < 2) return;
        Object &o = begin("LWPOLYLINE");
        o.add(70, closed);
        // This kind of polyline has one height for all its vertices, so that of the first one
        // counts.
        o.add(38, vertices[0].at.z);
        for (const Vertex &vertex : vertices) {
            o.addFlat(10, vertex.at);
            o.add(42, vertex.bulge);
        }
    }
    void solid(const std::vector<Vertex> &corners) {
        if (corners.size() < 3) return;
        Object &o = begin("SOLID");
        // Four corners go out as 0, 1, 3, 2. With three, the order is 0, 1, 2, 2: the last is
        // repeated.
        const std::size_t order[] = {0, 1, corners.size() - 1, 2}; // as a Z
        for (int i = 0; i < 4; ++i)
            o.add(10 + i, corners[order[i]].at);
    }
    // In two halves, as a polyline holds it.
    void arc(Point centre, Point start, Point normal, double sweep) {
        // Start and across are the two axes of the circle. With a normal of (0, 0, 1), a start of
        // (5, 0, 0) gives (0, 5, 0).
        const Point across = crossed(normal, start);
        const auto at = [&](double angle) {
            return placed(centre + start * std::cos(angle) + across * std::sin(angle));
        };
        // A bulge is the tangent of a quarter of the arc's angle, and each half has sweep / 2. A
        // full circle gives tan(45°) = 1, two half circles. Seen from below, the arc turns the
        // other way.
        const double bulge = std::tan(sweep / 8) * (normal.z < 0 ? -1 : 1);
        line({{at(0), bulge}, {at(sweep / 2), bulge}, {at(sweep)}}, false);
    }
    void text(Bytes &in, bool wide) {
        const Point insert = in.point();
        // Not used, but it has to be read to reach the direction behind it.
        in.point();
        const Point direction = in.point();
        QString content;
        if (wide) {
            while (const char16_t sign = in.next<quint16>())
                content += QChar(sign);
        } else {
            QByteArray bytes;
            while (const quint8 sign = in.next<quint8>())
                bytes += char(sign);
            content = fromCodePage(bytes, page);
        }
        // Goes on to the next multiple of four and then over 8 bytes: from 13 to 16, then to 24.
        in.go((in.at() + 3) / 4 * 4 + 8);
        const double height = in.real(), width = in.real(), oblique = in.real();
        // All reading is done by now, so a TooShort leaves no half-made text among the objects.
        Object &o = begin("TEXT");
        o.add(10, placed(insert));
        o.add(40, height * matrices.back().scaling());
        constexpr int plain = 932; // of double bytes: all but plain letters become \U+XXXX, which any page reads
        o.add(1, toCodePage(withCarets(content), plain));
        o.addAngle(50, angle({}, matrices.back().direction(direction)));
        o.add(41, width);
        o.addAngle(51, oblique);
    }

    const Object &usual;
    int page, colour = 256;
    bool filled = false;
    std::vector<Transform> matrices{{}};
};

} // namespace

std::vector<Object> pictureOf(const QByteArray &graphics, const Object &common, int codePage) {
    Picture picture(common, codePage);
    Bytes in(graphics);
    try {
        in.number();
        for (std::uint32_t left = in.number(); left > 0; --left) {
            const qint64 from = in.at();
            const std::uint32_t size = in.number(), command = in.number();
            // The size includes its own 8 bytes. With less, the next step would land inside this
            // command or on it again.
            if (size < 8) break;
            picture.draw(command, in);
            // Counted from the start of the command, wherever draw() has stopped.
            in.go(from + size);
        }
    } catch (const TooShort &) { // what was drawn so far is better than nothing
    }
    return std::move(picture.objects);
}

std::vector<Object> pictureOf(const Object &entity, int codePage) {
    Object common;
    QByteArray graphics;
    const Group *const end = entity.groups.data() + entity.groups.size();
    for (const Group *g = entity.groups.data(); g != end; ++g) {
        if (g->code == 310) { // the first row of them
            for (; g != end && g->code == 310; ++g)
                graphics += QByteArray::fromHex(g->text);
            // The run may have reached the end, where another ++g would step past it. Groups
            // behind the rows are not looked at.
            break;
        }
        static constexpr int shared[] = {5, 6, 8, 48, 60, 62, 67, 370, 420};
        if (std::ranges::count(shared, g->code)) common.groups.push_back(*g);
    }
    common.data = entity.data;
    return pictureOf(graphics, common, codePage);
}

} // namespace engine::files::dxf
