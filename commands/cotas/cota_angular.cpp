// ACOANGULAR: the angle between two lines.
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void AcotaAngulo(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue())
        if (const auto lineas = PideDosLineas(vista))
            tools::angularDimension(vista, lineas->vertice, lineas->primera, lineas->segunda, textos::IndiquePunto);
}
