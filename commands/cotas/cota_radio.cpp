// ACORADIO and ACODIAMETRO: dimensions of circles and arcs.
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

namespace {

void acota(TForm1 &dibujo, Dimension::Kind clase) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue()) {
        const auto elegida = PideEntidad(vista, textos::IndiquePuntoArcoOCirculo, {.kinds = {Kind::Circle, Kind::Arc}});
        if (!elegida) continue;
        const Entity &curva = dibujo.documento()[elegida->id];
        const auto *arco = curva.as<Arc>();
        const Circle circulo = arco ? Circle{arco->centre, arco->radius} : *curva.as<Circle>();
        tools::radialDimension(vista, clase, circulo, textos::IndiquePunto);
    }
}

} // namespace

void AcotaRadio(TForm1 &dibujo) {
    acota(dibujo, Dimension::Radius);
}

void AcotaDiametro(TForm1 &dibujo) {
    acota(dibujo, Dimension::Diameter);
}
