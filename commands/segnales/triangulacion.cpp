// STRIANGULA: a mark at typed distances from two points, to the left of the way from the first to the second.
#include "geometria_plana.h"
#include "interprete.h"
#include "ordenes.h"
#include "segnales.h"
#include "textos.h"
#include "unidades.h"
#include "ventana_dibujo.h"

using namespace engine;

void TriangulaSegnal(TForm1 &ventana) {
    DrawingView &vista = *ventana.MotorDibujo;
    std::optional<Point> a;
    while (ventana.sigue()) {
        opciones.PideSegundoRadio = a.has_value();
        if (!a) {
            a = vista.askPoint({.prompt = textos::RadioPrimerPunto + FormateaLongitud(opciones.Distancia1) + "  " +
                                          textos::IndiquePrimerPunto});
            continue;
        }
        const auto b = vista.askPoint({.prompt = textos::RadioSegundoPunto + FormateaLongitud(opciones.Distancia2) +
                                                 "  " + textos::IndiqueSegundoPunto,
                                       .from = a});
        if (!b) continue;
        const std::vector<Point> cortes = CorteCirculos({*a, opciones.Distancia1}, {*b, opciones.Distancia2});
        const auto izquierda =
            std::ranges::max_element(cortes, {}, [&](Point corte) { return cross(*b - *a, corte - *a); });
        if (izquierda != cortes.end()) ColocaSegnales(ventana.documento(), std::array{*izquierda});
        a.reset();
    }
}
