// Ways along the outline.
#include "contorno.h"

#include "geometria_plana.h"

using namespace engine;

double largo(const Line &cara) {
    return distance(cara.start, cara.end);
}

Point unidad(Point v) {
    const double size = length(v);
    return size > 0 ? v * (1 / size) : Point{};
}

Point direccion(const Muro &muro) {
    const Line &cara = largo(muro.caras[0]) < largo(muro.caras[1]) ? muro.caras[1] : muro.caras[0];
    return unidad(cara.end - cara.start);
}

std::optional<Point> corte(const Line &a, const Line &b) {
    return CorteDosRectas(a.start, a.start + unidad(a.end - a.start), b.start, b.start + unidad(b.end - b.start));
}

Point pie(const Line &recta, Point p) {
    return PiePerpendicular(recta.start, recta.end, p);
}

bool sobre(const Line &recta, Point p) {
    return MismoPunto(pie(recta, p), p);
}

Point Contorno::haciaDentro(const Esquina &e) const {
    return unidad(en(e.otroExtremo()) - en(e));
}

double Contorno::avance(const Esquina &e, Point p) const {
    return dot(p - en(e), haciaDentro(e));
}

Point Contorno::haciaAfuera(const Esquina &e) const {
    const Point along = direccion(muros[e.muro]), left{-along.y, along.x};
    return dot(left, cara(e.otraCara()).start - cara(e).start) > 0 ? left * -1 : left;
}

bool Contorno::enLinea(const Esquina &a, const Esquina &b) const {
    return sobre(cara(a), cara(b).start) && sobre(cara(a), cara(b).end);
}

std::vector<Esquina> Contorno::acabanEn(Point p) const {
    std::vector<Esquina> found;
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (int k = 0; k < 2 && cuenta(m); ++k)
            for (int end = 0; end < 2; ++end)
                if (const Esquina e{m, k, end}; !MismoPunto(cara(e).start, cara(e).end) && MismoPunto(en(e), p))
                    found.push_back(e);
    return found;
}

std::optional<Esquina> Contorno::queAcabaEn(Point p) const {
    const std::vector<Esquina> found = acabanEn(p);
    const auto longest = std::ranges::max_element(found, {}, [&](const Esquina &e) { return largo(cara(e)); });
    return longest == found.end() ? std::nullopt : std::optional(*longest);
}

std::optional<Esquina> Contorno::vecina(const Esquina &e) const {
    const Point from = haciaDentro(e);
    const double side = cross(from, haciaAfuera(e)) > 0 ? 1 : -1;
    std::optional<Esquina> best;
    double least = 0;
    for (const Esquina &other : acabanEn(en(e))) {
        if (other.muro == e.muro) continue;
        const Point to = haciaDentro(other);
        const double turn = normalAngle(side * std::atan2(cross(from, to), dot(from, to)));
        if (!best || turn < least) best = other, least = turn;
    }
    return best;
}

Esquina Contorno::siguiente(const Esquina &e) const {
    if (const auto next = vecina(e)) return *next;
    if (const auto next = vecina(e.otraCara())) return next->otraCara();
    return e.otraCara();
}

std::optional<Point> Contorno::salida(Point p, Point rumbo, double gruesos) const {
    std::optional<Point> nearest;
    double least = 0;
    bool outwards = false;
    const auto cross = [&](const Line &edge, Point out, double thickness) {
        const auto x = corte({p, p + rumbo}, edge);
        const double far = x ? dot(*x - p, rumbo) : 0;
        if (far < cerca || far > gruesos * thickness || (nearest && far >= least)) return;
        if (!PuntoEnSegmento(edge.start, edge.end, *x)) return;
        nearest = x, least = far, outwards = dot(out, rumbo) > 0;
    };
    for (std::size_t m = 0; m < muros.size(); ++m) {
        if (!cuenta(m)) continue;
        const auto &[a, b] = muros[m].caras;
        const double thickness = std::max(distance(b.start, pie(a, b.start)), distance(a.start, pie(b, a.start)));
        for (int i = 0; i < 2; ++i) {
            cross(muros[m].caras[i], haciaAfuera({m, i, 0}), thickness);
            if (const Esquina end{m, 0, i}; libre(end)) // open, but the way out all the same
                cross({en(end), en(end.otraCara())}, haciaDentro(end) * -1, thickness);
        }
    }
    return outwards ? nearest : std::nullopt;
}
