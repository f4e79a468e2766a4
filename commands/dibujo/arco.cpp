// ARCO: through three points (P), or by centre, start and end (R). The horizontal and vertical mode rests meanwhile.
#include "interprete.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

void DibujaArco(TForm1 &ventana) {
    DrawingView &vista = *ventana.MotorDibujo;
    const SinOrto libre(ventana.documento());
    while (ventana.sigue())
        if (opciones.Arco == "3P")
            tools::arc(vista, tools::ArcBy::ThreePoints, textos::IndiquePrimerPunto, textos::IndiqueSegundoPunto,
                       textos::IndiqueUltimoPunto);
        else
            tools::arc(vista, tools::ArcBy::CentreStartEnd, textos::IndiqueCentro, textos::IndiquePrimerPunto,
                       textos::IndiqueUltimoPunto);
}
