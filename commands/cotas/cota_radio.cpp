// ACORADIO and ACODIAMETRO: dimensions of circles and arcs.
#include "ordenes.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

namespace {

void acota(TForm1 &ventana, Dimension::Kind clase) {
    while (ventana.sigue())
        tools::radialDimension(*ventana.MotorDibujo, clase, textos::IndiquePuntoArcoOCirculo, textos::IndiquePunto);
}

} // namespace

void AcotaRadio(TForm1 &ventana) {
    acota(ventana, Dimension::Radius);
}

void AcotaDiametro(TForm1 &ventana) {
    acota(ventana, Dimension::Diameter);
}
