/*
 * Finds the shapes in a compiled font file and runs the bytes of one as a small pen program, which
 * gives a letter's path and advance. Reading stores just ranges into the file's bytes, so the font
 * keeps the whole file and decodes a letter anew each time. A shape may call others: a plain part
 * goes on with the caller's pen, a placed one gets its own, and both use up one budget.
 */
#include "render/shx_font.h"

#include <cmath>
#include <numbers>
#include <vector>

namespace engine::fonts {

namespace {

// Reads little-endian numbers; past the end it gives 0 and remembers it.
struct Reader {
    QByteArrayView bytes;
    qsizetype at = 0;
    bool failed = false;

    std::uint32_t number(int size) {
        if (size > bytes.size() - at) {
            failed = true;
            return 0;
        }
        std::uint32_t value = 0;
        for (int i = 0; i < size; ++i)
            value |= std::uint32_t(std::uint8_t(bytes[at + i])) << 8 * i;
        at += size;
        return value;
    }
};

} // namespace

std::optional<ShxFont> ShxFont::read(QByteArray file) {
    const qsizetype mark = QByteArrayView(file).first(std::min<qsizetype>(file.size(), 64)).indexOf('\x1a');
    if (mark < 0) return {};
    const QByteArrayView header = QByteArrayView(file).first(mark);
    ShxFont font;
    Reader in{file, mark + 1};
    // Subtracting size avoids a sum that could overflow. Size 0 is refused too, and a code that
    // comes twice keeps its last range.
    const auto addShape = [&](std::uint32_t code, qsizetype from, qsizetype size) {
        if (from < 0 || size <= 0 || from > file.size() - size) return false;
        font.shapes[code] = {int(from), int(size)};
        return true;
    };

    if (header.contains("unifont")) {
        font.unicode = true;
        // The data follows its code and size, so after a bad size the next record cannot be found:
        // reading stops, and the shapes found so far stay.
        for (std::uint32_t left = in.number(2); left > 0; --left) {
            const std::uint32_t code = in.number(2), size = in.number(2);
            if (in.failed || !addShape(code, in.at, size)) break;
            in.at += size;
        }
    } else if (header.contains("bigfont")) {
        font.big = true;
        in.number(2); // size of an index entry
        std::uint32_t left = in.number(2);
        for (std::uint32_t range = in.number(2); range > 0 && !in.failed; --range)
            in.number(4);
        for (; left > 0 && !in.failed; --left) {
            const std::uint32_t code = in.number(2), size = in.number(2);
            addShape(code, in.number(4), size);
        }
    } else if (header.contains("shapes")) {
        in.number(4); // first and last code
        std::vector<std::pair<std::uint32_t, std::uint32_t>> index(in.number(2));
        for (auto &[code, size] : index) {
            code = in.number(2);
            size = in.number(2);
        }
        // The data follows the index in the same order: sizes 10 and 20 put the second shape 10
        // bytes after the first.
        for (const auto &[code, size] : index) {
            if (in.failed || !addShape(code, in.at, size)) break;
            in.at += size;
        }
    } else {
        return {};
    }

    // Shape 0 describes the font: its name, then the heights above and below the base line.
    const auto info = font.shapes.find(0);
    if (info == font.shapes.end()) return {};
    const QByteArrayView description = QByteArrayView(file).sliced(info->second.from, info->second.size);
    const qsizetype end = description.indexOf('\0');
    // Two height bytes must follow the NUL: after a name of 2 letters end is 2, so 5 bytes are
    // needed.
    if (end < 0 || description.size() < end + 3) return {};
    font.above = std::uint8_t(description[end + 1]);
    font.below = std::uint8_t(description[end + 2]);
    if (font.above <= 0) return {};
    font.bytes = std::move(file);
    return font;
}

// Shared by a shape and the plain parts it calls. When moved is set, the next stroke needs a
// moveTo first; code that changes the pen's place without go() must set it.
struct ShxFont::Pen {
    QPainterPath path;
    QPointF at;
    double scale = 1;
    bool down = true, moved = true;
    std::vector<QPointF> stack;
    int budget = 20'000; // steps for one letter, its parts included

    void go(double x, double y) {
        const QPointF to = at + QPointF(x, y) * scale;
        if (down) {
            if (moved) path.moveTo(at);
            path.lineTo(to);
        }
        moved = !down;
        at = to;
    }
    // From the pen's place along a circle, by steps of about 11 degrees.
    void arc(double radius, double from, double sweep) {
        const int steps = std::max(1, int(std::ceil(std::abs(sweep) / 0.2)));
        // Relative to the pen, so that the circle's point at angle from is (0, 0), where last
        // begins too. The radius is unscaled, as go() applies the scale.
        const QPointF centre(-radius * std::cos(from), -radius * std::sin(from));
        QPointF last;
        for (int i = 1; i <= steps; ++i) {
            const double angle = from + sweep * i / steps;
            const QPointF next = centre + radius * QPointF(std::cos(angle), std::sin(angle));
            go(next.x() - last.x(), next.y() - last.y());
            last = next;
        }
    }
    void bulge(double x, double y, double value) {
        const double chord = std::hypot(x, y), bend = value / 127;
        if (value == 0 || chord == 0) return go(x, y);
        // 127 is a half circle: bend 1 gives a sweep of pi, and a chord of 10 then a radius of 5.
        // A positive value turns counterclockwise. With value 0 the radius would be a division by
        // 0.
        const double sweep = 4 * std::atan(bend), radius = chord / (2 * std::sin(std::abs(sweep) / 2));
        const double direction = std::atan2(y, x), side = std::numbers::pi / 2 * (sweep > 0 ? 1 : -1);
        arc(radius, direction - sweep / 2 - side, sweep);
    }
};

void ShxFont::run(Pen &pen, std::uint32_t code, int depth) const {
    const auto found = shapes.find(code);
    if (found == shapes.end() || depth > 8) return;
    const QByteArrayView shape = QByteArrayView(bytes).sliced(found->second.from, found->second.size);
    const qsizetype name = shape.indexOf('\0');
    // Commands begin after the name's NUL. Without one, name is -1 and they are read from the
    // first byte.
    qsizetype at = name + 1;
    const auto byte = [&] { return at < shape.size() ? std::uint8_t(shape[at++]) : std::uint8_t(0); };
    const auto whole = [&] { return double(std::int8_t(byte())); };

    // Draws or skips the next command; false at the end of the shape.
    const auto step = [&](bool skip, const auto &self) -> bool {
        const std::uint8_t command = byte();
        const int length = command >> 4, direction = command & 15;
        if (length > 0) {
            // Directions go counterclockwise in sixteenths, the longer side being 1; y is the x of
            // four places earlier. 0x24 has length 2 and direction 4: x[4] is 0 and x[0] is 1, so
            // it goes 2 up.
            static constexpr double x[16] = {1, 1, 1, .5, 0, -.5, -1, -1, -1, -1, -1, -.5, 0, .5, 1, 1};
            if (!skip) pen.go(length * x[direction], length * x[(direction + 12) % 16]);
            return true;
        }
        switch (command) {
        case 0:
            return false;
        case 1:
        case 2:
            if (!skip) pen.down = command == 1, pen.moved = true;
            break;
        case 3:
        case 4: {
            const double factor = byte();
            // Factor 0 is ignored: it would divide by 0 or shrink all that follows to a point.
            if (!skip && factor > 0) pen.scale = command == 3 ? pen.scale / factor : pen.scale * factor;
            break;
        }
        case 5:
            if (!skip && pen.stack.size() < 16) pen.stack.push_back(pen.at);
            break;
        case 6:
            if (!skip && !pen.stack.empty()) {
                pen.at = pen.stack.back();
                pen.stack.pop_back();
                pen.moved = true;
            }
            break;
        case 7: {
            std::uint32_t part = byte();
            if (unicode) part = part << 8 | byte();
            if (big && part == 0) { // a placed part: code, corner, width and height
                // Two statements, since C++ does not fix which of two byte() calls in one
                // expression with | runs first.
                part = byte() << 8;
                part |= byte();
                const double x = whole(), y = whole();
                const double width = byte(), height = byte();
                if (!skip && width > 0 && height > 0 && above > 0) {
                    // Drawn from the origin at scale 1, then stretched: with above 20, width 10
                    // and height 30 give factors of 0.5 and 1.5. The caller's pen keeps its place.
                    Pen inner;
                    inner.budget = pen.budget;
                    run(inner, part, depth + 1);
                    pen.budget = inner.budget;
                    const QPointF corner = pen.at + QPointF(x, y) * pen.scale;
                    pen.path.addPath(
                        QTransform(width / above * pen.scale, 0, 0, height / above * pen.scale, corner.x(), corner.y())
                            .map(inner.path));
                    pen.moved = true;
                }
            } else if (!skip) {
                // The part's end place, scale and pen state carry over to the caller.
                run(pen, part, depth + 1);
            }
            break;
        }
        case 8:
        case 9:
            do {
                const double x = whole(), y = whole();
                if (command == 9 && x == 0 && y == 0) break;
                if (!skip) pen.go(x, y);
            } while (command == 9 && at < shape.size());
            break;
        case 10:
        case 11: {
            const double startPart = command == 11 ? byte() : 0, endPart = command == 11 ? byte() : 0;
            double radius = byte();
            if (command == 11) radius = radius * 256 + byte();
            const int octants = std::int8_t(byte());
            // Bits 4 to 6 hold the first octant, the low 3 the count, where 0 means a full circle.
            // 0x12 goes from 45 to 135 degrees, its negative from 45 down to -45.
            const int sign = octants < 0 ? -1 : 1, first = std::abs(octants) >> 4 & 7;
            const int count = (std::abs(octants) & 7) == 0 ? 8 : std::abs(octants) & 7;
            const double eighth = std::numbers::pi / 4;
            const double from = first + sign * startPart / 256;
            // endPart lies within the last octant, and 0 takes that one whole. Both parts 128 with
            // first 0 and count 2 give 0.5 to 1.5 octants.
            const double to = first + sign * (endPart > 0 ? count - 1 + endPart / 256 : count);
            if (!skip && radius > 0) pen.arc(radius, from * eighth, (to - from) * eighth);
            break;
        }
        case 12:
        case 13:
            do {
                const double x = whole(), y = whole();
                // The closing 0, 0 has no bend byte, so this test comes before bend is read.
                if (command == 13 && x == 0 && y == 0) break;
                const double bend = whole();
                if (!skip) pen.bulge(x, y, bend);
            } while (command == 13 && at < shape.size());
            break;
        case 14:
            return self(true, self); // only for writing downwards
        default:
            break;
        }
        return true;
    };
    // The budget counts commands, not the pairs in a list; those are bounded by the shape's size.
    while (at < shape.size() && pen.budget-- > 0 && step(false, step)) {
    }
}

std::optional<ShxFont::Strokes> ShxFont::letter(char32_t sign) const {
    // The signs for degrees, plus-minus and diameter have other places in these fonts.
    static constexpr std::uint32_t places[3][4] = {
        {0xB0, 0xB0, 127, 0}, {0xB1, 0xB1, 128, 0}, {0xD8, 0x2205, 0x2300, 129}};
    std::uint32_t code = sign;
    // There is no early exit: the last place in the row that the font has wins. A 0 just fills up
    // the row.
    for (const auto &place : places)
        if (place[0] == sign && !shapes.contains(sign))
            for (const std::uint32_t other : place)
                if (other != 0 && shapes.contains(other)) code = other;
    if (code == 0 || !shapes.contains(code)) return {};
    Pen pen;
    run(pen, code, 0);
    // The pen's last x is the advance, so a closing move with the pen up widens the letter's
    // space.
    return Strokes{pen.path, pen.at.x()};
}

} // namespace engine::fonts
