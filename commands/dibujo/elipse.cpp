// ELIPSE: by its centre, the end of one axis and half the other one.
#include "ordenes.h"
#include "textos.h"
#include "ventana_dibujo.h"

using namespace engine;

void DibujaElipse(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue()) {
        const auto centro = vista.askPoint({.prompt = textos::IndiqueCentro});
        if (!centro) continue;
        const auto extremo = vista.askPoint({.prompt = textos::IndiquePrimerPunto, .from = centro});
        if (!extremo) continue;
        // Two equal points leave the axis without length or direction, so this round is dropped
        // and the centre is asked for again.
        if (*extremo == *centro) {
            vista.refuse();
            continue;
        }
        const double semieje = distance(*centro, *extremo), giro = angle(*centro, *extremo);
        // The longer half axis goes first, and the angle belongs to it. With a first half axis of
        // 3 at angle 0, a second of 5 gives radii 5 and 3 turned by pi / 2, while a second of 2
        // gives 3 and 2 at angle 0.
        const auto elipse = [&](double otro) {
            return otro > semieje ? Ellipse{*centro, otro, semieje, normalAngle(giro + pi / 2)}
                                  : Ellipse{*centro, semieje, otro, giro};
        };
        const auto muestra = [&](Point aqui) { return elipse(distance(*centro, aqui)); };
        const auto otro = vista.askDistance(
            {.prompt = textos::IndiqueSegundoPunto, .from = centro, .preview = muestra, .straight = false});
        if (!otro) continue;
        if (*otro > 0)
            dibujo.documento().add(elipse(*otro));
        else
            vista.refuse();
    }
}
