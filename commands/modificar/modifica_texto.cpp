// MODIFTEXTO: texts are changed where they stand, one after the other.
#include "ordenes.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

void ModificaTexto(TForm1 &dibujo) {
    while (dibujo.sigue())
        engine::tools::editText(*dibujo.MotorDibujo, textos::IndicarTextoAModificar);
}
