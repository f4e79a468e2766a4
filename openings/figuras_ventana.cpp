// Windows in plan: the frame, the leaves with their glass, the line where two of them meet, and the sill or the drip.
#include "figuras_carpinteria.h"

using namespace engine;

namespace {

// Draws lines along the wall and across it, at a depth from the picked face. In a curved wall, places along it are
// angles: the same code then draws the window bent.
struct Pared {
    double radio = 0; // 0: straight
    int sentido = 1;  // 1: deeper is farther from the centre

    double radioEn(double fondo) const { return radio + sentido * fondo; }
    Point en(double lugar, double fondo) const {
        return radio ? polar({0, radio}, lugar - pi / 2, radioEn(fondo)) : Point{lugar, -fondo};
    }
    Entity alLargo(double desde, double hasta, double fondo) const {
        if (!radio) return {.shape = Line{en(desde, fondo), en(hasta, fondo)}};
        return {.shape = Arc{{0, radio}, radioEn(fondo), desde + 1.5 * pi, hasta + 1.5 * pi}};
    }
    Entity alTraves(double lugar, double desde, double hasta) const {
        return {.shape = Line{en(lugar, desde), en(lugar, hasta)}};
    }
};

} // namespace

std::vector<Entity> GeneraVentana(const Ventana &v, double metrosPorUnidad) {
    using enum TipoVentana;
    using enum LadoMuro;
    const Pared pared{v.radio, !v.radio || v.concava ? 1 : -1};
    const double holgura = std::max(v.grueso - v.fondo, 0.0);
    const double cerca = (int(v.lado) - 1) * holgura / 2, lejos = cerca + v.fondo;
    const double medio = (cerca + lejos) / 2;
    const double largo = v.radio ? v.largo / v.radio : v.largo;
    const double cerco = v.radio ? v.cerco / pared.radioEn(medio) : v.cerco;

    std::vector<Entity> figuras;
    const auto pon = [&](Entity figura) { figuras.push_back(std::move(figura)); };
    // The faces of the wall go on over the gap, where the frame does not lie in them.
    if (v.tipo != Ventanal && (v.hojas <= 0 || (v.lado != Interior && holgura > 0))) pon(pared.alLargo(0, largo, 0));
    if (v.hojas > 0) {
        const double hoja = (largo - 2 * cerco) / v.hojas;
        const double solape = v.radio ? 0.05 / metrosPorUnidad : -0.1;
        pon(pared.alLargo(0, largo, cerca));
        pon(pared.alLargo(0, largo, lejos));
        pon(pared.alTraves(cerco, cerca, lejos));
        for (int i = 0; i < v.hojas; ++i) {
            const double desde = i * hoja + 2 * cerco, hasta = (i + 1) * hoja;
            if (i) pon(pared.alTraves(desde - cerco, cerca - solape, lejos + solape));
            pon(pared.alTraves(desde, cerca, lejos));
            pon(pared.alLargo(desde, hasta, medio));
            pon(pared.alTraves(hasta, cerca, lejos));
        }
        pon(pared.alTraves(largo - cerco, cerca, lejos));
    }
    if (v.tipo == Alfeizar && (v.hojas <= 0 || (v.lado != Exterior && holgura > 0)))
        pon(pared.alLargo(0, largo, v.grueso));
    if (v.tipo == Vierteaguas) {
        const double vuelo = 0.03 / metrosPorUnidad, fuera = v.grueso + vuelo;
        const double lado = v.radio ? vuelo / pared.radioEn(fuera) : vuelo;
        const double curva = v.radio ? std::tan((largo + 2 * lado) / 4) : 0;
        pon({.shape = Polyline{{{pared.en(-lado, v.grueso)},
                                {pared.en(-lado, fuera), curva},
                                {pared.en(largo + lado, fuera)},
                                {pared.en(largo + lado, v.grueso)}}}});
    }
    return figuras;
}
