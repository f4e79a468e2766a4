/*
 * Measures a closed outline side by side and counts equal texts. LadosRecinto works on the pieces
 * of a closed copy, joins those that go on straight, and rounds only the finished sides; round
 * outlines give one length.
 */
#include "lados.h"

#include "geometry/curves.h"
#include "numeros.h"

namespace medicion {

using namespace engine;

namespace {

QString texto(double length) {
    return QString::number(Redondeados(length), 'f', 2);
}

// Two straight pieces that go on in the same direction
bool sigueRecta(const Shape &first, const Shape &next) {
    const auto *a = std::get_if<Line>(&first), *b = std::get_if<Line>(&next);
    if (!a || !b) return false;
    const Point u = a->end - a->start, v = b->end - b->start;
    // The dot product keeps out a piece that turns back on the first, which is parallel as well.
    // The other limit is the sine of the angle between them.
    return dot(u, v) > 0 && std::abs(cross(u, v)) <= 1e-6 * length(u) * length(v);
}

// An outline of arcs alone that has no corner anywhere: a circle or an ellipse.
bool esRedonda(const Shape &closed) {
    const double whole = curves::length(closed), tiny = 1e-6 * whole;
    double at = 0;
    return std::ranges::all_of(curves::pieces(closed), [&](const Shape &piece) {
        const double length = curves::length(piece);
        at += length;
        if (length < tiny) return true; // the last point may be the first one again, but for a rounding
        // Compares the directions just before and just behind each joint. fmod takes the last
        // joint round to the start, and remainder makes directions a full turn apart equal.
        const double before = curves::tangentAt(closed, at - tiny);
        const double after = curves::tangentAt(closed, std::fmod(at + tiny, whole));
        return std::holds_alternative<Arc>(piece) && std::abs(std::remainder(after - before, 2 * pi)) < 0.01;
    });
}

} // namespace

QStringList LadosRecinto(const Shape &contorno, bool agrupa) {
    if (!curves::isCurve(contorno)) return {};
    Shape closed = contorno;
    auto *line = std::get_if<Polyline>(&closed);
    // Done to the copy, so that the side from the last point to the first is measured too.
    if (line) line->closed = true;
    const bool curved = (line && line->smooth) || std::holds_alternative<Ellipse>(closed) || esRedonda(closed);
    if (agrupa || curved) return {texto(curves::length(closed))};

    const std::vector<Shape> pieces = curves::pieces(closed);
    std::vector<double> sides;
    // Lengths are added unrounded: 1.004 and 1.004 give 2.01, not 2.00.
    for (std::size_t i = 0; i < pieces.size(); ++i)
        if (const double length = curves::length(pieces[i]); i && sigueRecta(pieces[i - 1], pieces[i]))
            sides.back() += length;
        else
            sides.push_back(length);
    // A room of 4 by 3 begun halfway along a long wall has the pieces 2, 3, 4, 3, 2 and gives 4,
    // 3, 4, 3. A single side must not be added to itself.
    if (sides.size() > 1 && sigueRecta(pieces.back(), pieces.front())) { // it begins in the middle of a side
        sides.front() += sides.back();
        sides.pop_back();
    }
    QStringList texts;
    for (const double side : sides)
        texts += texto(side);
    return texts;
}

std::vector<Repeticion> RepeticionesLista(QStringList textos) {
    std::ranges::sort(textos, [](const QString &a, const QString &b) {
        const int order = a.compare(b, Qt::CaseInsensitive);
        // Texts that differ only in case need a fixed order, or "a", "A", "a" could stay mixed and
        // make three groups, as only neighbours are compared below.
        return order ? order < 0 : a < b;
    });
    std::vector<Repeticion> groups;
    for (const QString &text : std::as_const(textos))
        if (!groups.empty() && groups.back().texto == text)
            ++groups.back().veces;
        else
            groups.push_back({text});
    return groups;
}

} // namespace medicion
