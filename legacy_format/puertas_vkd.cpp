/*
 * Builds the block of a door in plan from its record: a frame piece at each end, and one or two
 * open leaves with their swings. The name is made of the measures, so doors that agree in them to
 * the thousandth share one block. Lengths are in metres.
 */
#include "puertas_vkd.h"

#include "bloques.h"

using namespace engine;

namespace vkd {
namespace {

constexpr double cerco = 0.025, hoja = 0.04, tope = 0.01;

Entity poligonal(std::initializer_list<Point> puntos, bool cerrada = false) {
    Polyline linea{.closed = cerrada};
    for (const Point punto : puntos)
        linea.vertices.push_back({punto});
    return {.shape = std::move(linea)};
}

// The frame at one end; `s` is 1 where the opening lies to the right, else -1. Behind the leaf it has a stop.
Entity jamba(double x, int s, double fondo) {
    // Without depth beyond the leaf there is no room for a stop, and a plain rectangle does.
    if (fondo <= hoja) return poligonal({{x, 0}, {x + s * cerco, 0}, {x + s * cerco, -fondo}, {x, -fondo}});
    const double dentro = x + s * cerco, borde = dentro + s * tope;
    return poligonal({{x, 0}, {dentro, 0}, {dentro, -hoja}, {borde, -hoja}, {borde, -fondo}, {x, -fondo}});
}

// A leaf that stands open, and its swing.
void ponHoja(std::vector<Entity> &figuras, double x, int s, double ancho) {
    figuras.push_back(poligonal({{x, 0}, {x + s * hoja, 0}, {x + s * hoja, ancho}, {x, ancho}}, true));
    // The swing is a quarter circle around the hinge, from 0 for a leaf at the left end and up to
    // half a turn for one at the right.
    figuras.push_back({.shape = engine::Arc{{x, 0}, ancho, s > 0 ? 0 : pi / 2, s > 0 ? pi / 2 : pi}});
}

} // namespace

BlockId DefinePuerta(Document &documento, const Puerta &p) {
    const int tipo = static_cast<int>(p.tipo), hojas = tipo == 2 ? 1 : tipo == 1 || tipo == 3 ? 2 : tipo;
    // Type 2 ignores the second width of the record, and type 1 repeats the first.
    const double hoja1 = p.hoja1, hoja2 = tipo == 2 ? 0 : tipo == 1 ? hoja1 : std::abs(p.hoja2);
    // A depth of 0 means the wall's thickness, but at most 0.15: walls of 0.1 and 0.3 give 0.1 and
    // 0.15.
    const double fondo = p.fondo != 0 ? p.fondo : std::min(p.grueso, 0.15f);
    const auto milesimas = [](double largo) { return QString::number(std::llround(largo * 1000)); };
    const QString nombre = QString("VARKO_PU_%1%2_%3_25_%4_90_%5_90")
                               .arg(hojas)
                               .arg(static_cast<int>(p.lado + 1))
                               .arg(milesimas(fondo), milesimas(hoja1), milesimas(hoja2));
    if (const BlockId hecho = documento.blocks().id(nombre)) return hecho;

    // A single leaf of 0.8 gives 0.85 in all.
    const double final = hoja1 + hoja2 + 2 * cerco;
    std::vector<Entity> figuras{jamba(0, 1, fondo), jamba(final, -1, fondo)};
    ponHoja(figuras, cerco, 1, hoja1);
    if (hoja2 != 0) ponHoja(figuras, final - cerco, -1, hoja2);
    NormalizaEntidadesBloque(documento, figuras, true);
    return documento.defineBlock(nombre, {}, std::move(figuras));
}

} // namespace vkd
