// ACOANGULAR: the angle between two lines.
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void AcotaAngulo(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue()) {
        const auto lineas = PideDosLineas(vista);
        if (!lineas) continue;
        if (lineas->vertice)
            tools::angularDimension(vista, *lineas->vertice, lineas->primera, lineas->segunda, textos::IndiquePunto);
        else
            vista.refuse(Traduce("No se cortan"));
    }
}
