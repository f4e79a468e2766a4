/*
 * Compares and gathers closed outlines with a small tolerance. A Pieza holds its loop, the border
 * as a closed polyline and its box, which rules out far points before the border is examined.
 * Piezas keeps them in a list with an index by place, and its searches ask that index first.
 */
#include "tramas/piezas_trama.h"

#include "ajustes.h"
#include "geometry/curves.h"
#include "tramas/contorno_elegido.h"

using namespace engine;

// A millimetre in units of the drawing: with 0.01 m to the unit it gives 0.1.
double Roce() {
    return 0.001 / MetrosPorUnidad();
}

// The mean of the corners; there must be at least one, as the sum is divided by their number.
Point EnMedio(const Polyline &encuentro) {
    Point suma;
    for (const Vertex &vertice : encuentro.vertices)
        suma = suma + vertice.at;
    return suma * (1.0 / double(encuentro.vertices.size()));
}

// Each member is built from the one before, so their order of declaration matters.
Pieza::Pieza(Loop l) : lazo(std::move(l)), borde{lazo.vertices, true, lazo.smooth}, caja(curves::box(borde)) {}

Pieza::Pieza(const Polyline &contorno) : Pieza(Lazo(contorno)) {}

bool Pieza::tiene(Point p) const {
    return caja.contains(p) && curves::inside(borde, p);
}

bool Pieza::pasaPor(Point p) const {
    return caja.grown(Roce()).contains(p) && curves::nearest(borde, p)->distance < Roce();
}

bool operator==(const Pieza &a, const Pieza &b) {
    // Corners alone do not settle it: they may all lie on the other border while a side runs
    // elsewhere, so the areas are compared too. An extra corner in the middle of a side makes no
    // difference.
    const auto sigue = [](const Pieza &una, const Pieza &otra) {
        return std::ranges::all_of(una.lazo.vertices, [&](const Vertex &v) { return otra.pasaPor(v.at); });
    };
    return a.lazo.cutOut == b.lazo.cutOut && a.caja.grown(Roce()).contains(b.caja) &&
           b.caja.grown(Roce()).contains(a.caja) && sigue(a, b) && sigue(b, a) &&
           std::abs(curves::area(a.borde) - curves::area(b.borde)) < Roce() * curves::length(a.borde);
}

Piezas::Piezas(const std::vector<Loop> &lazos) {
    for (const Loop &lazo : lazos)
        pon(Pieza(lazo));
}

void Piezas::pon(Pieza pieza) {
    // Both grow together, as the index that `donde` returns is the place in `todas`.
    donde.pon(pieza.caja);
    todas.push_back(std::move(pieza));
}

std::optional<std::size_t> Piezas::busca(const Pieza &pieza) const {
    for (const std::size_t i : donde.en(pieza.caja.grown(Roce())))
        if (todas[i] == pieza) return i;
    return {};
}

bool Piezas::tiene(Point p) const {
    return std::ranges::any_of(donde.en(Box(p, p).grown(Roce())), [&](std::size_t i) { return todas[i].tiene(p); });
}

bool Piezas::cubren(const Pieza &una, double resto) const {
    if (una.lazo.cutOut) return false;
    std::vector<Loop> lazos, huecos{una.lazo};
    for (const std::size_t i : donde.en(una.caja))
        (todas[i].lazo.cutOut ? huecos : lazos).push_back(todas[i].lazo);
    const auto area = [](const std::vector<Loop> &todos) { return curves::area(curves::visible(todos, Roce())); };
    const double entera = curves::area(una.borde);
    // huecos begins with the piece itself, so more than one means real holes. When these leave
    // less than half of it, it does not count as filled.
    if (lazos.empty() || (huecos.size() > 1 && area(huecos) < 0.5 * entera)) return false;
    const double cubierta = area(lazos);
    lazos.push_back(una.lazo);
    // What the piece would add is what is still free. Of an area of 10 with 9.5 covered it adds
    // 0.5, which passes with a resto of 0.1, since 1 may stay free.
    return area(lazos) - cubierta < Roce() * curves::length(una.borde) + resto * entera;
}

bool operator==(const Piezas &unas, const Piezas &otras) {
    return unas.size() == otras.size() && std::ranges::all_of(unas, [&](const Pieza &una) { return otras.tiene(una); });
}
