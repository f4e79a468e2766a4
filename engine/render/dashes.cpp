#include "render/dashes.h"
#include "render/canvas.h"

#include <algorithm>
#include <cmath>

namespace engine {

double Dashes::period() const {
    double sum = 0;
    for (const double length : lengths)
        sum += std::abs(length);
    return sum;
}

void cutIntoDashes(std::span<const QPointF> line, const Dashes &dashes, const QRectF &area,
                   const std::function<void(std::span<const QPointF>)> &dash, std::span<const int> marks,
                   const std::function<void(int, QPointF, QPointF)> &mark) {
    const auto distance = [](QPointF a, QPointF b) { return std::hypot(b.x() - a.x(), b.y() - a.y()); };
    double whole = 0;
    for (std::size_t i = 1; i < line.size(); ++i)
        whole += distance(line[i - 1], line[i]);
    double period = dashes.period();
    // Along a line from a broken file, as good as endless, a dash would not get any further.
    if (period <= 0 || whole <= period || !(whole < 1e12 * period) || line.size() < 2) return dash(line);

    // A closed line stretches the pattern until it has whole periods. An open one begins somewhere in the first dash
    // (`shift`), and its last dash goes on to the end, so that both ends look alike.
    const double opening = dashes.lengths[0];
    double stretch = 1, shift = 0, lastDash = whole;
    if (line.front() == line.back()) {
        stretch = whole / period / std::round(whole / period);
        period *= stretch;
    } else if (opening > 0) {
        const double first = (opening + std::fmod(whole, period)) / 2;
        shift = opening - first;
        lastDash = whole - first;
    }
    const int count = int(dashes.lengths.size());
    const auto lengthOf = [&](int element) { return std::abs(dashes.lengths[element]) * stretch; };
    struct InPattern {
        int element;
        double end; // of the element, along the line
    };
    const auto inPattern = [&](double along) {
        if (along + shift < 0) return InPattern{0, lengthOf(0) - shift}; // drawn out to the line's start
        double left = std::fmod(along + shift, period);
        int element = 0;
        while (element < count - 1 && left >= lengthOf(element))
            left -= lengthOf(element++);
        return InPattern{element, along - left + lengthOf(element)};
    };

    std::vector<QPointF> piece;
    const auto drawPiece = [&] {
        if (!piece.empty()) dash(piece);
        piece.clear();
    };
    double start = 0; // of the segment, along the line
    for (std::size_t i = 1; i < line.size(); ++i) {
        const QPointF a = line[i - 1], b = line[i];
        const double length = distance(a, b), end = start + length;
        QPointF from = a, to = b;
        if (length == 0 || !clipLine(from, to, area)) {
            if (length > 0) drawPiece();
            start = end;
            continue;
        }
        double at = start + distance(a, from);
        const double until = to == b ? end : start + distance(a, to);
        if (from != a) drawPiece();
        const QPointF direction = (b - a) / length;
        const auto point = [&](double along) { return a + direction * (along - start); };

        auto [element, elementEnd] = inPattern(at);
        while (true) {
            const bool last = at >= lastDash - 1e-9 * whole;
            const double stop = last ? until : std::min(until, std::min(elementEnd, std::max(lastDash, at)));
            const double size = dashes.lengths[element];
            if (last || size > 0) {
                if (piece.empty()) piece.push_back(point(at));
                piece.push_back(point(stop));
            } else if (size == 0) {
                drawPiece();
                piece.push_back(point(at));
                drawPiece();
            }
            if (stop >= until) break;
            drawPiece();
            if (std::find(marks.begin(), marks.end(), element) != marks.end()) mark(element, point(stop), direction);
            at = stop;
            element = (element + 1) % count;
            elementEnd = at + lengthOf(element);
        }
        if (to != b) drawPiece();
        start = end;
    }
    drawPiece();
}

} // namespace engine
