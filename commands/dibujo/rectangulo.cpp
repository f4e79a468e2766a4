// RECTANGULO: by two opposite corners.
#include "ordenes.h"
#include "textos.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

void DibujaRectangulo(TForm1 &ventana) {
    while (ventana.sigue())
        engine::tools::rectangle(*ventana.MotorDibujo, textos::IndiquePrimeraEsquina, textos::IndiqueSegundaEsquina);
}
