// ACORADIO and ACODIAMETRO: dimensions of circles and arcs.
#include "ordenes.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

namespace {

void acota(TForm1 &dibujo, Dimension::Kind clase) {
    while (dibujo.sigue())
        tools::radialDimension(*dibujo.MotorDibujo, clase, textos::IndiquePuntoArcoOCirculo, textos::IndiquePunto);
}

} // namespace

void AcotaRadio(TForm1 &dibujo) {
    acota(dibujo, Dimension::Radius);
}

void AcotaDiametro(TForm1 &dibujo) {
    acota(dibujo, Dimension::Diameter);
}
