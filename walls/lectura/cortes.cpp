/*
 * Collects the points where a line meets straight wall faces, or other unlocked lines too, and
 * returns them in order along it. Faces found near the line and faces rebuilt across openings feed
 * one list, which is then sorted and thinned.
 */
#include "lectura/cortes.h"

#include "cara.h"
#include "caras_muro.h"
#include "geometry/curves.h"

using namespace engine;

namespace {

// The faces of a wall go on across an opening, from jamb to jamb. The line passes between them, so that none of them is
// near it.
std::vector<Line> carasDeHuecos(const Document &documento, SpaceId en) {
    std::vector<Line> caras;
    for (const Id id : documento.all({.kinds = {Kind::Line}, .tags = {etiqueta::Mocheta}, .locked = false}, en)) {
        const Entity &una = documento[id];
        // An opening is met through both of its jambs; the one with the lower id draws its two
        // faces, so that neither comes twice.
        const EntityPtr otra = EntidadEnlazada(documento, una);
        if (!otra || otra->id < id) continue;
        const Line &a = *una.as<Line>(), &b = *otra->as<Line>();
        caras.push_back({a.start, b.start});
        caras.push_back({a.end, b.end});
    }
    return caras;
}

} // namespace

std::vector<Point> CortesConMuros(const Document &documento, const Line &linea, bool tambienLineas, SpaceId en) {
    std::vector<Point> puntos;
    const auto corta = [&](const Shape &otra) {
        const std::vector<Point> cortes = curves::intersections(otra, linea);
        puntos.insert(puntos.end(), cortes.begin(), cortes.end());
    };
    Filter filtro{.kinds = {Kind::Line}, .locked = false};
    if (!tambienLineas) filtro.tags = {etiqueta::Muro};
    for (const Id id : documento.in(Box(linea.start, linea.end).grown(cerca), Reach::Crossing, filtro, 0, en))
        if (!EsMocheta(documento[id])) corta(documento[id].shape);
    for (const Line &cara : carasDeHuecos(documento, en))
        corta(cara);
    // The removal below compares neighbours only, so the points must be in order first. At a
    // corner of two faces both give the same point, and one stays.
    std::ranges::sort(puntos, {}, [&](Point p) { return dot(p - linea.start, linea.end - linea.start); });
    const auto repetidos = std::ranges::unique(puntos, [](Point a, Point b) { return distance(a, b) < cerca; });
    puntos.erase(repetidos.begin(), repetidos.end());
    return puntos;
}
