// CURVAP: one smooth curve through points. C closes it, and an undo takes its last point back.
#include "ordenes.h"
#include "textos.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

void DibujaCurvaPuntos(TForm1 &ventana) {
    engine::tools::curve(*ventana.MotorDibujo, textos::DelPunto, textos::AlPunto);
}
