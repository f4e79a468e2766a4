/*
 * Draws the front view of a door, window or wardrobe as plain lines and circles. The name in the
 * schedule row is read at the scale of the sheet, and its kind picks the function that draws it;
 * each adds to the same Vista, whose figures are handed back. Heights from Alturas are in metres
 * and are multiplied by metro, while width and height of the place are already in drawing units.
 */
#include "alzados.h"

#include "alturas.h"
#include "carpinteria.h"
#include "segun.h"

using namespace engine;

namespace {

class Vista {
public:
    explicit Vista(const Alzado &alzado) : metro(alzado.metro) {}

    void linea(double x1, double y1, double x2, double y2) { figuras.push_back({.shape = Line{{x1, y1}, {x2, y2}}}); }
    void marco(double x1, double y1, double x2, double y2) {
        linea(x1, y1, x1, y2);
        linea(x1, y2, x2, y2);
        linea(x2, y2, x2, y1);
        linea(x2, y1, x1, y1);
    }
    void pomo(double x, double y) { figuras.push_back({.shape = Circle{{x, y}, 0.03 * metro}}); }

    std::vector<Entity> figuras;
    const double metro;
};

// The floor line runs on below the frame.
void pintaPuerta(Vista &vista, const Alzado &a, const Puerta &p, bool izquierda) {
    // The width is that of the leaves and the frame lies outside it. Frame and leaf are centred
    // together: with a height of 2.03 and a frame of 0.07 the floor lies 1.05 below the middle and
    // the lintel 0.98 above it.
    const double cerco = p.cerco, x1 = a.centro.x - a.ancho / 2, x2 = x1 + a.ancho;
    const double suelo = a.centro.y - (a.alto + cerco) / 2, dintel = suelo + a.alto;
    const double pomo = suelo + 1.05 * a.metro, canto = 0.05 * a.metro;
    vista.marco(x1 - cerco, suelo, x2 + cerco, dintel + cerco);
    vista.linea(x1, suelo, x1, dintel);
    vista.linea(x1, dintel, x2, dintel);
    vista.linea(x2, dintel, x2, suelo);
    if (!p.hoja2) {
        // The handle is 5 cm from the edge away from the hand.
        vista.pomo(izquierda ? x2 - canto : x1 + canto, pomo);
        return;
    }
    // The width may have been changed in the schedule: the first leaf takes what the second leaves.
    const double segunda = p.hoja1 == p.hoja2 ? a.ancho / 2 : p.hoja2;
    // Leaves of 0.8 and 0.4 in a door widened to 1.3 become 0.9 and 0.4; equal ones get 0.65 each.
    const double junta = izquierda ? x2 - segunda : x1 + segunda;
    vista.linea(junta, suelo, junta, dintel);
    vista.pomo(junta - canto, pomo);
    vista.pomo(junta + canto, pomo);
}

void pintaVentana(Vista &vista, const Alzado &a, const Ventana &v, double cercoHoja) {
    const double x1 = a.centro.x - a.ancho / 2, y1 = a.centro.y - a.alto / 2, x2 = x1 + a.ancho, y2 = y1 + a.alto;
    const double f = v.cerco, d = cercoHoja;
    vista.marco(x1, y1, x2, y2);
    vista.marco(x1 + f, y1 + f, x2 - f, y2 - f);
    // The leaves share what the frame leaves free: 1.2 wide with a frame of 0.05 gives two of
    // 0.55. Without leaves only the frame is drawn.
    const double hoja = v.hojas > 0 ? (a.ancho - 2 * f) / v.hojas : 0;
    for (int i = 0; i < v.hojas; ++i) {
        const double x = x1 + f + i * hoja;
        if (i) vista.linea(x, y1 + f, x, y2 - f);
        vista.marco(x + d, y1 + f + d, x + hoja - d, y2 - f - d);
    }
}

// Hinged leaves stand in pairs between uprights, an odd one alone on the side of its hand. Sliding ones share one
// opening. A top box repeats the leaves above the doors.
void pintaArmario(Vista &vista, const Alzado &a, const Armario &armario, bool alFinal, const Alturas &alturas) {
    const double f = armario.cerco, x1 = a.centro.x - a.ancho / 2, x2 = x1 + a.ancho;
    const double suelo = a.centro.y - a.alto / 2, techo = suelo + a.alto;
    const double dintel = suelo + f + alturas.puertaArmario * a.metro;
    struct Piso {
        double desde, hasta, pomo;
    };
    // One tier from floor to top, or two with a top box. At 2.5 high, with a frame of 0.05 and
    // doors of 2.03, the lintel is at 2.08 and the box goes from 2.13 to 2.45, its handles halfway
    // at 2.29.
    std::vector<Piso> pisos{{suelo + f, techo - f, suelo + 1.05 * a.metro}};
    if (alturas.maletero) {
        pisos[0].hasta = dintel;
        pisos.push_back({dintel + f, techo - f, (dintel + techo) / 2});
    }
    vista.marco(x1, suelo, x2, techo);

    const int hojas = armario.hojas;
    const bool corredera = armario.tipo != TipoArmario::Abatibles;
    const int huecos = corredera || !hojas ? 1 : (hojas + 1) / 2;
    const int suelta = alFinal ? huecos - 1 : 0; // the opening of an odd leaf
    // There is one upright more than openings. Three hinged leaves in 1.65 with uprights of 0.05
    // make two openings and leaves of (1.65 - 0.15) / 3 = 0.5. Without leaves the divisor is 1,
    // and the single opening takes the whole inner width.
    const double hoja = (a.ancho - (huecos + 1) * f) / std::max(hojas, 1);
    const double canto = (alturas.maletero ? 0.05 : 0.1) * a.metro;
    double x = x1 + f;
    for (int hueco = 0; hueco < huecos; ++hueco) {
        int aqui = hojas % 2 && hueco == suelta ? 1 : 2;
        if (corredera) aqui = hojas;
        const double fin = x + (hojas ? aqui * hoja : a.ancho - 2 * f);
        for (const Piso &piso : pisos) {
            vista.marco(x, piso.desde, fin, piso.hasta);
            for (int i = 1; i < aqui; ++i)
                vista.linea(x + i * hoja, piso.desde, x + i * hoja, piso.hasta);
            if (corredera || !hojas) continue;
            // In a pair the handles stand on both sides of where the leaves meet. A leaf alone has
            // one, on its side towards the other openings.
            if (aqui == 2 || !alFinal) vista.pomo(x + hoja - canto, piso.pomo);
            if (aqui == 2 || alFinal) vista.pomo(fin - hoja + canto, piso.pomo);
        }
        x = fin + f;
    }
}

} // namespace

std::vector<Entity> FigurasAlzado(const Alzado &alzado, const Fila &fila, const Alturas &alturas) {
    const Carpinteria pieza = LeeCarpinteria(NombreEscalado(fila.clave, alzado.metro));
    const bool izquierda = fila.mano == "I";
    Vista vista(alzado);
    std::visit(Segun{[&](const Puerta &p) { pintaPuerta(vista, alzado, p, izquierda); },
                     [&](const Ventana &v) { pintaVentana(vista, alzado, v, alturas.hojaVentana * alzado.metro); },
                     [&](const Armario &a) { pintaArmario(vista, alzado, a, izquierda, alturas); },
                     [](const UnoDe<Vano, Propia> auto &) {}},
               pieza);
    // A member of a local is copied on return unless it is moved expressly.
    return std::move(vista.figuras);
}
