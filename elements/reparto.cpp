/*
 * Turns a number, a distance, a length and margins into points along a line or in a grid. serie()
 * solves one direction and derives whichever of number and distance is missing; Reparte() combines
 * the results along unit vectors from the first point. With neither given, the series is empty and
 * so is the result.
 */
#include "reparto.h"

#include "geometria_plana.h"

using namespace engine;

namespace {

double margen(double propio, double distancia) {
    return propio < 0 ? distancia / 2 : propio;
}

struct Serie {
    double cuantos = 0, distancia = 0, inicio = 0;
    double en(int i) const { return inicio + i * distancia; }
};

Serie serie(const Reparto &r, double hasta) {
    const double largo = r.longitud > 0 ? double(r.longitud) : hasta;
    if (r.elementos > 0 && r.distancia > 0) return {double(r.elementos), r.distancia, margen(r.inicial, r.distancia)};
    // Length 10, distance 3 and no margins: 4 fit, and half of the 1 left over puts them at 0.5,
    // 3.5, 6.5 and 9.5.
    if (r.distancia > 0) { // in the middle; the margins only limit them
        const double caben = largo - margen(r.inicial, r.distancia) - margen(r.final, r.distancia);
        const double cuantos = std::trunc(caben / r.distancia + 1e-9) + 1;
        return {cuantos, r.distancia, (largo - (cuantos - 1) * r.distancia) / 2};
    }
    if (r.elementos <= 0) return {};
    // Each half margin counts as half a gap. Four things with two half margins make 4 gaps: over a
    // length of 12 the distance is 3 and the first lies at 1.5.
    const double huecos = r.elementos - 1 + ((r.inicial < 0) + (r.final < 0)) / 2.0;
    const double distancia =
        huecos ? (largo - std::max<double>(r.inicial, 0) - std::max<double>(r.final, 0)) / huecos : 0;
    return {double(r.elementos), distancia, margen(r.inicial, distancia)};
}

} // namespace

bool FaltanDatos(const Reparto &r) {
    return r.elementos == 0 && r.distancia == 0;
}

bool Rebasa(const Reparto &r) {
    if (r.elementos <= 0 || r.distancia <= 0 || r.longitud <= 0) return false;
    const double largo =
        (r.elementos - 1) * r.distancia + margen(r.inicial, r.distancia) + margen(r.final, r.distancia);
    return largo > r.longitud + 1e-9;
}

// Needs two points, or three when there are columns.
std::vector<Point> Reparte(const Reparto &filas, const std::optional<Reparto> &columnas,
                           std::span<const Point> puntos) {
    const auto hacia = [&](Point p) {
        const double largo = distance(puntos[0], p);
        return largo ? (p - puntos[0]) * (1 / largo) : Point{};
    };
    const Serie x = serie(filas, distance(puntos[0], puntos[1]));
    Serie y{1};
    Point v{};
    if (columnas) {
        if (DistanciaPuntoRecta(puntos[1], puntos[2], puntos[0]) <= 0.009_m) return {};
        y = serie(*columnas, distance(puntos[0], puntos[2]));
        v = hacia(puntos[2]);
    }
    // Tested before the list grows; the counts are doubles, so their product cannot overflow an
    // int.
    if (x.cuantos < 1 || y.cuantos < 1 || x.cuantos * y.cuantos > maximoElementos) return {};
    const Point u = hacia(puntos[1]);
    std::vector<Point> sitios;
    for (int j = 0; j < y.cuantos; ++j)
        for (int i = 0; i < x.cuantos; ++i)
            sitios.push_back(puntos[0] + u * x.en(i) + v * y.en(j));
    return sitios;
}
