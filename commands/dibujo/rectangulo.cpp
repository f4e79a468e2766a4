// RECTANGULO: by two opposite corners.
#include "ordenes.h"
#include "textos.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

void DibujaRectangulo(TForm1 &dibujo) {
    while (dibujo.sigue())
        engine::tools::rectangle(*dibujo.MotorDibujo, textos::IndiquePrimeraEsquina, textos::IndiqueSegundaEsquina);
}
