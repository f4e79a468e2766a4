// Texts go into the drawing, in each way that the dialog offers.
#pragma once

#include "textos/ajustes_texto.h"

class TForm1;

// Asks for the places, until the user or another command ends it. The number is then that of the next text.
void ColocaTextos(TForm1 &dibujo, AjustesTexto &valores);
