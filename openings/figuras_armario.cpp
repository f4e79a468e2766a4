// Built-in wardrobes in plan: the carcass, an upright between every two leaves, and the leaves: hinged ones stand open
// a little, sliding ones run on two tracks.
#include "figuras_carpinteria.h"
#include "jamba.h"

using namespace engine;

std::vector<Entity> GeneraArmario(const Armario &armario, double metrosPorUnidad, double hojaAbatible) {
    const double fondo = armario.fondo, cerco = armario.cerco, ancho = armario.hoja;
    const bool corredera = armario.tipo == TipoArmario::Correderas;
    const double grueso = std::min((corredera ? 0.02 : hojaAbatible) / metrosPorUnidad, fondo);
    const double rendija = 0.01 / metrosPorUnidad; // between the tracks of sliding leaves
    const Jamba jamba{cerco, fondo, 0.03 / metrosPorUnidad, corredera ? 0 : 0.012 / metrosPorUnidad};
    std::vector<Entity> figuras{jamba.en(0, 1)};
    const auto linea = [&](Point a, Point b) { figuras.push_back({.shape = Line{a, b}}); };
    const auto generaMontante = [&](double x) {
        const double fin = x + cerco, h = jamba.hoja, t = jamba.tope;
        const bool liso = !t || h >= fondo;
        figuras.push_back(liso ? Opaca(Polyline{{{{x, 0}}, {{fin, 0}}, {{fin, -fondo}}, {{x, -fondo}}}, true})
                               : Entity{.shape = Polyline{{{{x, 0}},
                                                           {{fin, 0}},
                                                           {{fin, -h}},
                                                           {{fin + t, -h}},
                                                           {{fin + t, -fondo}},
                                                           {{x - t, -fondo}},
                                                           {{x - t, -h}},
                                                           {{x, -h}}},
                                                          true}});
    };
    // One leaf, which begins at its hinge x and lies to the right of it (`sentido` 1) or to the left (−1).
    const auto generaHoja = [&](double x, int sentido) {
        const Point bisagra{x, 0}, punta{x + sentido * ancho, 0};
        if (corredera) {
            figuras.push_back(Opaca(Rectangle{{x, sentido > 0 ? 0 : -grueso - rendija}, sentido * ancho, -grueso}));
            const Point detras{0, sentido > 0 ? -fondo : 0};
            linea(bisagra + detras, punta + detras);
            return;
        }
        const double abierta = pi / 6;
        figuras.push_back(Opaca(Rectangle{bisagra, sentido * ancho, -grueso, sentido * abierta}));
        const Point canto{x + sentido * (ancho - grueso * std::tan(abierta / 2)), -grueso};
        linea(punta, Transform::rotate(bisagra, sentido * abierta)(canto));
        linea({x + 2 * sentido * grueso, 0}, punta);
        linea({x + sentido * 0.012 / metrosPorUnidad, -fondo}, {punta.x, -fondo});
    };

    double x = cerco;
    for (int i = 0; i < armario.hojas; ++i, x += ancho) {
        const bool nueva = i % 2 == 0; // begins a pair, unless it is the last one of an odd number
        if (i && nueva) {
            generaMontante(x);
            x += cerco;
        }
        if (nueva && (!i || i + 1 < armario.hojas))
            generaHoja(x, 1);
        else
            generaHoja(x + ancho, -1);
    }
    figuras.push_back(jamba.en(x + cerco, -1));
    return figuras;
}
