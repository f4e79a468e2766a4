#include "lados.h"

#include "geometry/curves.h"
#include "numeros.h"

namespace medicion {

using namespace engine;

namespace {

QString texto(double length) {
    return QString::number(Redondeados(length), 'f', 2);
}

// Two straight pieces that go on in the same direction, or arcs on the same circle
bool sigue(const Shape &first, const Shape &next) {
    if (const auto *a = std::get_if<Arc>(&first), *b = std::get_if<Arc>(&next); a && b)
        return distance(a->centre, b->centre) + std::abs(a->radius - b->radius) <= 1e-6 * a->radius;
    const auto *a = std::get_if<Line>(&first), *b = std::get_if<Line>(&next);
    if (!a || !b) return false;
    const Point u = a->end - a->start, v = b->end - b->start;
    return dot(u, v) > 0 && std::abs(cross(u, v)) <= 1e-6 * length(u) * length(v);
}

using Lado = std::vector<Shape>; // its pieces

std::vector<Lado> lados(const Shape &contorno, bool agrupa) {
    Shape closed = contorno;
    if (auto *line = std::get_if<Polyline>(&closed)) line->closed = true;
    if (agrupa || SoloPerimetro(contorno)) return {{closed}};
    std::vector<Lado> sides;
    for (const Shape &piece : curves::pieces(closed))
        if (!sides.empty() && sigue(sides.back().back(), piece))
            sides.back().push_back(piece);
        else
            sides.push_back({piece});
    if (sides.size() > 1 && sigue(sides.back().back(), sides.front().front())) { // it begins in the middle of a side
        sides.front().insert(sides.front().begin(), sides.back().begin(), sides.back().end());
        sides.pop_back();
    }
    return sides;
}

QString largo(const Lado &side) {
    double sum = 0;
    for (const Shape &piece : side)
        sum += curves::length(piece);
    return texto(sum);
}

} // namespace

bool SoloPerimetro(const Shape &contorno) {
    const auto *line = std::get_if<Polyline>(&contorno);
    return line ? line->smooth
                : std::holds_alternative<Circle>(contorno) || std::holds_alternative<Arc>(contorno) ||
                      std::holds_alternative<Ellipse>(contorno);
}

QStringList LadosRecinto(const Shape &contorno, bool agrupa) {
    QStringList texts;
    if (curves::isCurve(contorno)) std::ranges::transform(lados(contorno, agrupa), std::back_inserter(texts), largo);
    return texts;
}

QString LadoDe(const Shape &contorno, Point punto) {
    QString nearest;
    double least = HUGE_VAL;
    for (const Lado &side : lados(contorno, false))
        for (const Shape &piece : side)
            if (const auto near = curves::nearest(piece, punto); near && near->distance < least)
                least = near->distance, nearest = largo(side);
    return nearest;
}

std::vector<Repeticion> RepeticionesLista(QStringList textos) {
    std::ranges::sort(textos, [](const QString &a, const QString &b) {
        const int order = a.compare(b, Qt::CaseInsensitive);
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
