/*
 * Paints lines, areas, letters and images with a QPainter, and thin lines straight into the pixels
 * of a band. Strokes of one ink are gathered and painted together by flush; whatever paints in
 * another way or changes the clip flushes first, so that things cover each other in the order of
 * the calls. Clips form a stack on top of the area given at the start, and each clip needs its
 * unclip. A band covers some rows of a larger bitmap but is addressed in the coordinates of the
 * whole.
 */
#include "render/canvas.h"

#include <cmath>

namespace engine {

// Narrows the part from..to of the line, as fractions of its length, side by side. From (-10, 5)
// to (10, 5) with the left side at 0, move is -20 and room -10, so from becomes 0.5 and a becomes
// (0, 5). On false, both points are left as they were.
bool clipLine(QPointF &a, QPointF &b, const QRectF &area) {
    double from = 0, to = 1;
    const QPointF d = b - a;
    const auto cut = [&](double move, double room) { // the part where move·t ≤ room
        // Parallel to this side, the line is inside or outside as a whole, and there is nothing to
        // divide by.
        if (move == 0) return room >= 0;
        const double t = room / move;
        if (move > 0)
            to = std::min(to, t);
        else
            from = std::max(from, t);
        return from <= to;
    };
    if (!cut(-d.x(), a.x() - area.left()) || !cut(d.x(), area.right() - a.x()) || !cut(-d.y(), a.y() - area.top()) ||
        !cut(d.y(), area.bottom() - a.y()))
        return false;
    const QPointF start = a;
    // An end that needs no cut is not recomputed and stays exactly equal to what came in.
    // Canvas::stroke relies on this when it compares the ends.
    if (from > 0) a = start + d * from;
    if (to < 1) b = start + d * to;
    return true;
}

// Cuts the ring at one side after the other, each working on what the last one left. The result
// may be empty, and a ring that leaves the area and comes back is joined along the border.
std::vector<QPointF> clipRing(std::span<const QPointF> ring, const QRectF &area) {
    std::vector<QPointF> kept(ring.begin(), ring.end()), next;
    const struct {
        bool vertical;
        double limit, sign;
    } sides[] = {{true, area.left(), 1}, {true, area.right(), -1}, {false, area.top(), 1}, {false, area.bottom(), -1}};
    for (const auto &side : sides) {
        next.clear();
        const auto inside = [&](QPointF p) { return ((side.vertical ? p.x() : p.y()) - side.limit) * side.sign; };
        for (std::size_t i = 0; i < kept.size(); ++i) {
            const QPointF a = kept[i], b = kept[(i + 1) % kept.size()];
            const double from = inside(a), to = inside(b);
            if (from >= 0) next.push_back(a);
            // The crossing lies where the distance reaches zero: from 3 inside to 1 outside, it is
            // 3/4 of the way. The signs differ here, so the divisor is not zero.
            if ((from < 0) != (to < 0)) next.push_back(a + (b - a) * (from / (from - to)));
        }
        kept.swap(next);
    }
    return kept;
}

Canvas::Canvas(QPainter &p, const QRectF &area) : painter(p) {
    // Paired with the restore in the destructor, which flushes before it so that gathered strokes
    // are still painted.
    painter.save();
    enter(area);
}

void Canvas::enter(const QRectF &area) {
    // Takes the whole numbers from the left side up to, but not including, the right one: 0 to 100
    // gives 0 to 99, so areas that touch share no pixel. The clamp keeps the conversion to int in
    // range.
    const auto up = [](double at) { return int(std::ceil(std::clamp(at, -1e9, 1e9))); };
    areas.emplace_back(
        area, QRect(QPoint(up(area.left()), up(area.top())), QPoint(up(area.right()) - 1, up(area.bottom()) - 1)));
}

Canvas::~Canvas() {
    flush();
    painter.restore();
}

void Canvas::stroke(std::span<const QPointF> line, const Ink &with) {
    if (line.empty()) return;
    // What has been gathered must go out while ink still holds its old value, as flush paints with
    // that.
    if (with != ink || lines.size() > 4096 || wide.elementCount() > 256) flush();
    ink = with;
    const double margin = ink.width * 1.5 + 1; // corners reach farther than half the width
    const QRectF seen = area().adjusted(-margin, -margin, margin, margin);
    if (ink.width <= 1) {
        // Starts at 1 for a real line. A single point starts at 0 and is paired with itself, to
        // leave a dot.
        for (std::size_t i = line.size() > 1; i < line.size(); ++i) {
            QPointF a = line[i > 0 ? i - 1 : 0], b = line[i];
            if (clipLine(a, b, seen)) lines += QLineF(a, b);
        }
        return;
    }
    // True while the path ends exactly where the next segment begins. Clipping breaks this, and
    // then the path starts anew, so that no line is drawn along the border.
    bool connected = false;
    QPointF before; // where the segment before this one began
    for (std::size_t i = line.size() > 1; i < line.size(); ++i) {
        const QPointF from = line[i > 0 ? i - 1 : 0], to = line[i];
        QPointF a = from, b = to;
        if (wide.elementCount() > 8) { // a path takes the square of its time where it goes to and fro
            flush();
            if (connected) wide.moveTo(before), wide.lineTo(from); // for the corner between the pieces
        }
        if (!clipLine(a, b, seen)) {
            connected = false;
            continue;
        }
        if (!connected || a != from) wide.moveTo(a);
        // A path ignores a line to the point where it already stands, so a dot is drawn out by a
        // hundredth of a pixel.
        wide.lineTo(a == b ? b + QPointF(0.01, 0) : b);
        connected = b == to;
        before = a;
    }
    if (connected && line.size() > 2 && line.front() == line.back() && area().contains(line.front()))
        wide.lineTo(line[1]); // the corner where it closes
}

void Canvas::flush() {
    if (lines.isEmpty() && wide.isEmpty()) return;
    // A pen of width 0 is one pixel wide under any transform.
    QPen pen(QColor::fromRgba(ink.color),
             ink.width > 1  ? ink.width
             : hairline > 1 ? hairline
                            : 0,
             Qt::SolidLine, ink.flat ? Qt::FlatCap : Qt::RoundCap, ink.flat ? Qt::MiterJoin : Qt::RoundJoin);
    painter.setPen(pen);
    painter.setBrush(Qt::NoBrush);
    painter.setRenderHint(QPainter::Antialiasing, ink.width > 1);
    if (!lines.isEmpty()) painter.drawLines(lines);
    if (!wide.isEmpty()) painter.drawPath(wide);
    lines.clear();
    wide = {};
}

void Canvas::fill(const std::vector<std::vector<QPointF>> &rings, QRgb color, Qt::FillRule rule) {
    QPainterPath path;
    path.setFillRule(rule);
    // The margin keeps the edges that clipping adds out of sight.
    const QRectF seen = area().adjusted(-2, -2, 2, 2);
    for (const std::vector<QPointF> &ring : rings) {
        const std::vector<QPointF> part = clipRing(ring, seen);
        if (part.size() < 3) continue;
        path.moveTo(part[0]);
        for (std::size_t i = 1; i < part.size(); ++i)
            path.lineTo(part[i]);
        path.closeSubpath();
    }
    if (path.isEmpty()) return;
    // Comes after the test for an empty path, so that areas out of view don't break up the
    // gathered strokes.
    flush();
    const QRectF box = path.boundingRect();
    const bool small = std::max(box.width(), box.height()) < 16; // an arrow, which would be a blot
    painter.setRenderHint(QPainter::Antialiasing, small);        // else neighbouring areas without a seam
    painter.fillPath(path, QColor::fromRgba(color));
}

void Canvas::fill(const QPainterPath &letters, QRgb color) {
    if (letters.isEmpty()) return;
    flush();
    painter.setRenderHint(QPainter::Antialiasing, true);
    painter.fillPath(letters, QColor::fromRgba(color));
}

void Canvas::stroke(const QPainterPath &letters, const Ink &with) {
    for (const QPolygonF &line : letters.toSubpathPolygons())
        stroke(std::span<const QPointF>(line.constData(), line.size()), with);
}

void Canvas::image(const QImage &image, const QTransform &toDevice, const QPainterPath &clip) {
    flush();
    painter.save();
    painter.setRenderHint(QPainter::SmoothPixmapTransform, true);
    // Combined with the transform already set, which in a band holds the offset of its rows. The
    // clip is set after it and is therefore in the coordinates of the image.
    painter.setTransform(toDevice, true);
    if (!clip.isEmpty()) painter.setClipPath(clip, Qt::IntersectClip);
    painter.drawImage(QPointF(), image);
    painter.restore();
}

void Canvas::clip(const QPainterPath &area) {
    flush();
    painter.save();
    const QRectF box = area.boundingRect();
    QPainterPath whole;
    whole.addRect(box);
    // Remembers for unclip whether this clip was a plain rectangle; shaped counts those in force
    // that are not.
    rectangular.push_back(area == whole);
    shaped += !rectangular.back();
    painter.setClipPath(area, Qt::IntersectClip);
    enter(this->area().intersected(box));
}

void Canvas::unclip() {
    // Has to happen while the clip still holds. There must be a clip to take back, or the stacks
    // below are empty.
    flush();
    painter.restore();
    shaped -= !rectangular.back();
    rectangular.pop_back();
    areas.pop_back();
}

// ---- Bands

BandPixels::BandPixels(uchar *bits, qsizetype bytesPerLine, QSize whole, int first, int count)
    : pixels(reinterpret_cast<QRgb *>(bits)), stride(bytesPerLine / qsizetype(sizeof(QRgb))), size(whole), top(first),
      rows(count), image(bits + first * bytesPerLine, whole.width(), count, bytesPerLine, QImage::Format_RGB32),
      painter(&image) {
    // Row first of the whole is row 0 of the image: with first = 100, y = 130 lands in row 30. The
    // pointer pixels still starts at the whole bitmap, so onePixel indexes it without this offset.
    // The image uses the given memory, which must outlive it.
    painter.translate(0, -first);
}

// BandPixels has to be built first and destroyed last, because Canvas saves and restores its
// painter.
BandCanvas::BandCanvas(uchar *bits, qsizetype bytesPerLine, QSize whole, int first, int count)
    : BandPixels(bits, bytesPerLine, whole, first, count),
      Canvas(BandPixels::painter, QRectF(0, first, whole.width(), count)) {}

void BandCanvas::stroke(std::span<const QPointF> line, const Ink &with) {
    if (with.width > 1 || !plainClip()) return Canvas::stroke(line, with);
    // The pixels below are written past the painter, so gathered strokes must be painted first to
    // lie beneath them.
    if (pending()) flush();
    // A hairline of 3 gives the offsets -1, 0 and 1, one of 2 gives -1 and 0.
    for (std::size_t i = line.size() > 1; i < line.size(); ++i)
        for (int k = 0; k < hairline; ++k) // as many side by side as it is wide
            onePixel(line[i > 0 ? i - 1 : 0], line[i], with.color, k - hairline / 2);
}

// One pixel in each column (or row) that the line passes, the one nearest to it at the column's middle. Counted in
// whole numbers from the line's own start, so that a band paints the same pixels as its neighbour would.
void BandCanvas::onePixel(QPointF a, QPointF b, QRgb color, int aside) {
    // Points set with the mouse lie exactly between two pixels. Shift them a little, or rounding may choose the other
    // pixel when only a part is repainted.
    constexpr QPointF edge(1. / 4096, 1. / 4096);
    a += edge;
    b += edge;
    const bool steep = std::abs(b.y() - a.y()) > std::abs(b.x() - a.x());
    (steep ? a.rx() : a.ry()) += aside;
    (steep ? b.rx() : b.ry()) += aside;
    const double xMin = std::min(a.x(), b.x()), xMax = std::max(a.x(), b.x()), yMin = std::min(a.y(), b.y()),
                 yMax = std::max(a.y(), b.y());
    const QRect &part = inside();
    if (yMax < part.top() || yMin > part.bottom() + 1 || xMax < part.left() || xMin > part.right() + 1) return;
    constexpr double far = 4096; // the same in every band
    if (xMin < -far || yMin < -far || xMax > size.width() + far || yMax > size.height() + far) {
        // Cutting at the band itself would give each band another starting point and other
        // rounding. This frame depends on the whole size alone, and keeps the numbers small enough
        // for the fixed point below.
        const QRectF reach(-far, -far, size.width() + 2 * far, size.height() + 2 * far);
        const QRectF around = reach.adjusted(-1, -1, 1, 1); // what comes from too far away ends anywhere
        if (!clipLine(a, b, reach) || !around.contains(a) || !around.contains(b)) return;
    }
    // u runs along the longer side, v across.
    double u0 = steep ? a.y() : a.x(), u1 = steep ? b.y() : b.x(), v0 = steep ? a.x() : a.y(),
           v1 = steep ? b.x() : b.y();
    if (u1 < u0) {
        std::swap(u0, u1);
        std::swap(v0, v1);
    }
    const double slope = u1 > u0 ? (v1 - v0) / (u1 - u0) : 0;
    constexpr double one = 4294967296.;
    // 32 bits for the whole part and 32 for the fraction. Shifting right by 32 rounds down, below
    // zero too: -0.5 becomes -1.
    const auto fixed = [](double number) { return std::int64_t(number * one); };
    const int first = int(fixed(u0) >> 32), last = int(fixed(u1) >> 32);
    // The height at the middle of the first column. With u0 = 0.25, v0 = 3 and slope 0.5 it is
    // 3.125, and the columns get rows 3, 3, 4.
    const std::int64_t start = fixed(v0 + (first + 0.5 - u0) * slope), step = fixed(slope);

    const int uMin = steep ? part.top() : part.left(), uMax = steep ? part.bottom() : part.right(),
              vMin = steep ? part.left() : part.top(), vMax = steep ? part.right() : part.bottom();
    int from = std::max(first, uMin), to = std::min(last, uMax);
    if (from > to) return;
    if (step != 0 && to - from > 16) { // skip what lies outside across, but for a pixel or two
        const double toMin = (vMin - start / one) / slope, toMax = (vMax + 1 - start / one) / slope;
        // Clamped while still double, since a slight slope gives huge numbers. The limits let from
        // end up one past to, so a line that misses the band leaves the loop empty.
        from = int(std::clamp(first + std::floor(std::min(toMin, toMax)) - 1, double(from), to + 1.));
        to = int(std::clamp(first + std::ceil(std::max(toMin, toMax)) + 1, from - 1., double(to)));
    }
    const qsizetype along = steep ? stride : 1, across = steep ? 1 : stride;
    // Counted from first, not from the first visible column: in whole numbers this is exactly what
    // adding step by step would give.
    std::int64_t v = start + (from - first) * step;
    for (int u = from; u <= to; ++u, v += step) {
        const std::int64_t row = v >> 32;
        if (row >= vMin && row <= vMax) pixels[u * along + row * across] = color;
    }
}

} // namespace engine
