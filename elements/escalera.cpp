/*
 * Draws a stair seen from the side as a list of separate lines. The risers are first shared out
 * among up to three flights, and a running point then passes from one flight to the next, so their
 * order matters. The first flight advances in the direction asked for, a middle one is seen from
 * its front, and the last one comes back.
 */
#include "escalera.h"

using namespace engine;

// Rounds down: 2.8 m gives 16.47, so 16 risers of 17.5 cm. The tiny addition keeps an exact
// multiple from losing a riser to rounding.
int PeldanosPara(double metros) {
    return static_cast<int>(std::clamp(metros / 0.17 + 1e-9, 0.0, 999.0));
}

// Risers of each flight. A straight stair counts as one flight, whatever landing it has.
static std::array<int, 3> tramosDe(const DatosEscalera &datos) {
    const int total = datos.peldanos, primeros = datos.primero ? datos.primero : total / 2, quedan = total - primeros;
    if (datos.tramos == 1 || (datos.tramos == 2 && datos.angulo == 0)) return {total, 0, 0};
    int cruzados = 0; // of a flight that is seen from its front
    // With 17 risers and no numbers given, the first flight has 8, the middle one 4 (from 4.5) and
    // the last one 5.
    if (datos.tramos == 3)
        cruzados = datos.segundo ? datos.segundo : static_cast<int>(std::nearbyint(quedan / 2.0)); // half: to even
    else if (datos.angulo == 90)
        cruzados = quedan;
    return {primeros, cruzados, quedan - cruzados};
}

std::vector<Line> Escalera(const DatosEscalera &datos, Point desde, Point hacia) {
    const bool recta = datos.tramos == 1 || (datos.tramos == 2 && datos.angulo == 0);
    const auto [primeros, cruzados, vuelven] = tramosDe(datos);
    const int mitad = datos.primero ? datos.primero : datos.peldanos / 2;

    const double lado = hacia.x < desde.x ? -1 : 1;
    const Point sube{0, (hacia.y < desde.y ? -1 : 1) * datos.tabica}, ancho{lado * datos.ancho, 0};
    std::vector<Line> lineas;
    Point aqui = desde;
    const auto sigue = [&](Point cuanto) {
        lineas.push_back({aqui, aqui + cuanto});
        aqui = aqui + cuanto;
    };
    // A flight of n risers has n - 1 treads. The tread after riser number meseta gets the length
    // of the landing; 0 means no landing, as i starts at 1.
    const auto tramo = [&](int peldanos, double avance, int meseta) { // ends with a riser
        for (int i = 1; i <= peldanos; ++i) {
            sigue(sube);
            if (i < peldanos) sigue({i == meseta ? lado * datos.meseta : avance, 0});
        }
    };
    tramo(primeros, lado * datos.huella, recta && datos.tramos == 2 ? mitad : 0);
    if (recta) return lineas;
    lineas.push_back({aqui, aqui + ancho});
    // Each step adds both sides and the top of a rectangle; its bottom is the line drawn before
    // it.
    for (int i = 0; i < cruzados; ++i) {
        const Point abajo = aqui;
        sigue(sube);
        lineas.push_back({aqui, aqui + ancho});
        lineas.push_back({aqui + ancho, abajo + ancho});
    }
    tramo(vuelven, -lado * datos.huella, 0);
    return lineas;
}
