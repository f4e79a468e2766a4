// ELIPSE: by its centre, the end of one axis and half the other one.
#include "ordenes.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

void DibujaElipse(TForm1 &dibujo) {
    while (dibujo.sigue())
        engine::tools::ellipse(*dibujo.MotorDibujo, textos::IndiqueCentro, textos::IndiquePrimerPunto,
                               textos::IndiqueSegundoPunto);
}
