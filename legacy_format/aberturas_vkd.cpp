/*
 * Turns the records of doors, windows and wardrobes into block definitions. The three public
 * functions take the same path: they settle the measures, form a name from them, return the block
 * that already has this name, and otherwise gather the figures, normalize them and define the
 * block. The name is thus the key by which equal openings share a block, and a measure that
 * changes the figures has to be part of it. The helpers only append or return entities and don't
 * touch the document.
 */
#include "aberturas_vkd.h"

#include "bloques.h"
#include "figuras_carpinteria.h"
#include "geometry/curves.h"

using namespace engine;

namespace vkd {
namespace {

// Width of the door frame, thickness of the leaf, and how far the stop juts out, in metres.
constexpr double cerco = 0.025, hoja = 0.04, tope = 0.01;

Entity poligonal(std::initializer_list<Point> puntos, bool cerrada = false) {
    Polyline linea = curves::path({puntos.begin(), puntos.end()});
    linea.closed = cerrada;
    return {.shape = std::move(linea)};
}

// The frame at one end; `s` is 1 where the opening lies to the right, else -1. Behind the leaf it has a stop.
Entity jamba(double x, int s, double fondo) {
    // No deeper than the leaf, there is no room for a stop. Both outlines stay open on the side at
    // `x`, towards the wall.
    if (fondo <= hoja) return poligonal({{x, 0}, {x + s * cerco, 0}, {x + s * cerco, -fondo}, {x, -fondo}});
    // With x = 0, s = 1 and fondo = 0.1 the frame is 0.025 wide down to -0.04 and 0.035 wide from
    // there to -0.1.
    const double dentro = x + s * cerco, borde = dentro + s * tope;
    return poligonal({{x, 0}, {dentro, 0}, {dentro, -hoja}, {borde, -hoja}, {borde, -fondo}, {x, -fondo}});
}

// A leaf that stands open, and its swing.
void dibujaHoja(std::vector<Entity> &figuras, double x, int s, double ancho) {
    figuras.push_back(poligonal({{x, 0}, {x + s * hoja, 0}, {x + s * hoja, ancho}, {x, ancho}}, true));
    // A quarter circle about the hinge, between the closed leaf's tip and the open one's: 0 to 90
    // degrees to the right, 90 to 180 to the left.
    figuras.push_back({.shape = engine::Arc{{x, 0}, ancho, s > 0 ? 0 : pi / 2, s > 0 ? pi / 2 : pi}});
}

QString milesimas(double largo) {
    // Rounded, not cut off: 0.7 stored as a float is slightly less and would give 699.
    return QString::number(std::llround(largo * 1000));
}

// The frame, with the leaves as lines in its middle.
void dibujaCerco(std::vector<Entity> &figuras, double largo, int hojas, double arriba, double fondo) {
    const auto recta = [&](double x1, double y1, double x2, double y2) {
        figuras.push_back({.shape = Line{{x1, y1}, {x2, y2}}});
    };
    const auto cruza = [&](double x) { recta(x, arriba, x, arriba - fondo); };
    recta(0, arriba, largo, arriba);
    recta(0, arriba - fondo, largo, arriba - fondo);
    // Each leaf's share begins with a post of 0.04, and the last post is taken off beforehand. For
    // largo 1.24 and two leaves the share is 0.6: posts begin at 0, 0.6 and 1.2. Needs at least
    // one leaf.
    const double ancho = (largo - 0.04) / hojas, medio = arriba - fondo / 2;
    for (int i = 0; i < hojas; ++i) {
        const double x = i * ancho;
        if (i > 0) cruza(x);
        cruza(x + 0.02);
        cruza(x + 0.04);
        recta(x + 0.04, medio, x + ancho, medio);
    }
    cruza(largo - 0.04);
    cruza(largo - 0.02);
}

} // namespace

BlockId DefinePuerta(Document &documento, const Puerta &p) {
    const int tipo = static_cast<int>(p.tipo);
    // Kinds 1 and 3 have two leaves and kind 2 has one; other kinds put their own number into the
    // name.
    int hojas = tipo;
    if (tipo == 1 || tipo == 3) hojas = 2;
    if (tipo == 2) hojas = 1;
    const double hoja1 = p.hoja1;
    double hoja2 = std::abs(p.hoja2);
    if (tipo == 1) hoja2 = hoja1;
    if (tipo == 2) hoja2 = 0;
    // Zero means that the wall's thickness decides, up to 0.15: a wall of 0.1 gives 0.1, one of
    // 0.3 gives 0.15.
    const double fondo = p.fondo != 0 ? p.fondo : std::min(p.grueso, 0.15f);
    // For kind 1 with lado 0, fondo 0.1 and hoja1 0.7 this is VARKO_PU_21_100_25_700_90_700_90.
    const QString nombre = QString("VARKO_PU_%1%2_%3_25_%4_90_%5_90")
                               .arg(hojas)
                               .arg(static_cast<int>(p.lado + 1))
                               .arg(milesimas(fondo), milesimas(hoja1), milesimas(hoja2));
    if (const BlockId hecho = documento.blocks().id(nombre)) return hecho;

    const double final = hoja1 + hoja2 + 2 * cerco;
    std::vector<Entity> figuras{jamba(0, 1, fondo), jamba(final, -1, fondo)};
    dibujaHoja(figuras, cerco, 1, hoja1);
    if (hoja2 != 0) dibujaHoja(figuras, final - cerco, -1, hoja2);
    NormalizaEntidadesBloque(documento, figuras, true);
    return documento.defineBlock(nombre, {}, std::move(figuras));
}

BlockId DefineVentana(Document &documento, const Ventana &v) {
    const int tipo = static_cast<int>(v.tipo), hojas = static_cast<int>(v.hojas), lado = static_cast<int>(v.lado);
    const int cifra = tipo == 0 || tipo == 1 ? tipo + 2 : 1; // of its kind, in the block's name
    const double largo = v.largo, grueso = v.grueso;
    // Without a depth of its own the frame has 0.05, and it is never deeper than a wall of known
    // thickness.
    const double suyo = v.fondo != 0 ? double(v.fondo) : 0.05, fondo = grueso > 0 ? std::min(suyo, grueso) : suyo;
    const QString nombre = QString("VARKO_VE_%1%2_%3_%4_%5_20_%6")
                               .arg(cifra)
                               .arg(lado + 1)
                               .arg(milesimas(largo))
                               .arg(hojas)
                               .arg(milesimas(fondo), milesimas(grueso));
    if (const BlockId hecho = documento.blocks().id(nombre)) return hecho;

    const bool hundido = fondo < grueso, vacio = tipo == 0 && hojas == 0;
    std::vector<Entity> figuras;
    const auto cara = [&](double y) { figuras.push_back({.shape = Line{{0, y}, {largo, y}}}); };
    // A wall face gets its line where the frame doesn't reach it, or where there are no leaves at
    // all. With lado 0 the frame lies flush with y = 0, with lado 2 flush with the other face.
    if (tipo != 1 && ((lado != 0 && hundido) || vacio)) cara(0);
    // For grueso 0.3 and fondo 0.1 the frame's upper edge is at 0, -0.1 or -0.2 for lado 0, 1 or
    // 2.
    if (hojas > 0) dibujaCerco(figuras, largo, hojas, hundido ? lado * (fondo - grueso) / 2 : 0, fondo);
    if (tipo == 0 && hojas > 0)
        figuras.push_back(poligonal(
            {{-0.03, -grueso}, {-0.03, -grueso - 0.03}, {largo + 0.03, -grueso - 0.03}, {largo + 0.03, -grueso}}));
    else if (tipo != 1 && ((lado != 2 && hundido) || vacio))
        cara(-grueso);
    NormalizaEntidadesBloque(documento, figuras, true);
    return documento.defineBlock(nombre, {}, std::move(figuras));
}

BlockId DefineArmario(Document &documento, const Armario &a) {
    const int hojas = static_cast<int>(a.hojas);
    // The leading colons matter: within this namespace the plain name means the record that comes
    // in as `a`.
    const ::Armario armario{.tipo = a.tipo == 0 ? TipoArmario::Abatibles : TipoArmario::Correderas,
                            .pares = hojas % 2 == 0,
                            .hoja = a.hoja,
                            .hojas = std::max(hojas, 1),
                            .fondo = 0.05,
                            .cerco = 0.045};
    const QString nombre = QString("VARKO_AR_%1%2_%3_%4_50_45")
                               .arg(int(armario.tipo))
                               .arg(armario.pares ? 1 : 0)
                               .arg(milesimas(a.hoja))
                               .arg(hojas);
    if (const BlockId hecho = documento.blocks().id(nombre)) return hecho;
    std::vector<Entity> figuras = GeneraArmario(armario, 1, 0.02);
    NormalizaEntidadesBloque(documento, figuras, true);
    return documento.defineBlock(nombre, {}, std::move(figuras));
}

} // namespace vkd
