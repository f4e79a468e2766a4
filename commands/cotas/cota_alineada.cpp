// ACOALINEADA: dimensions along their two points.
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void AcotaAlineada(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue())
        if (const auto puntos = PideDosPuntos(vista))
            tools::dimension(vista, Dimension::Aligned, puntos->second, puntos->first, textos::IndiquePunto);
}
