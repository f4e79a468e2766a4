// MODIFTEXTO: texts are changed where they stand, one after the other.
#include "ordenes.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

void ModificaTexto(TForm1 &ventana) {
    while (ventana.sigue())
        engine::tools::editText(*ventana.MotorDibujo, textos::IndicarTextoAModificar);
}
