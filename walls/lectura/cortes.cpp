#include "lectura/cortes.h"

#include "cara.h"
#include "caras_muro.h"
#include "geometry/curves.h"

using namespace engine;

std::vector<Point> CortesConMuros(const Document &documento, const Line &linea, bool tambienLineas) {
    Filter filtro{.kinds = {Kind::Line, Kind::Arc}};
    if (!tambienLineas) filtro.tags = {etiqueta::Muro, etiqueta::MuroCurvo, etiqueta::Mocheta, etiqueta::MochetaCurva};
    std::vector<Point> puntos;
    for (const Id id : documento.in(Box(linea.start, linea.end).grown(cerca), Reach::Crossing, filtro)) {
        const std::vector<Point> cortes = curves::intersections(documento[id].shape, linea);
        puntos.insert(puntos.end(), cortes.begin(), cortes.end());
    }
    std::ranges::sort(puntos, {}, [&](Point p) { return dot(p - linea.start, linea.end - linea.start); });
    const auto repetidos = std::ranges::unique(puntos, [](Point a, Point b) { return distance(a, b) < cerca; });
    puntos.erase(repetidos.begin(), repetidos.end());
    return puntos;
}
