// ACORADIO and ACODIAMETRO: dimensions of circles and arcs.
#include "ordenes.h"
#include "textos_ordenes.h"
#include "tramo_elegido.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

namespace {

void acota(TForm1 &dibujo, Dimension::Kind clase) {
    while (dibujo.sigue()) {
        const auto elegido = PideTramo(*dibujo.MotorDibujo, textos::IndiquePuntoArcoOCirculo, Tramo::Curvo);
        if (!elegido) continue;
        const auto *arco = std::get_if<Arc>(&elegido->forma);
        const Circle circulo = arco ? Circle{arco->centre, arco->radius} : std::get<Circle>(elegido->forma);
        tools::radialDimension(*dibujo.MotorDibujo, clase, circulo, textos::IndiquePunto);
    }
}

} // namespace

void AcotaRadio(TForm1 &dibujo) {
    acota(dibujo, Dimension::Radius);
}

void AcotaDiametro(TForm1 &dibujo) {
    acota(dibujo, Dimension::Diameter);
}
