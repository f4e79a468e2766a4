// Texts go into the drawing, in each way that the dialog offers.
#pragma once

#include "textos/ajustes_texto.h"

class TForm1;

// What the text bar gives new texts now, and what it is to give them from now on. The rest stays as it is.
void TomaDeBarra(const engine::Document &documento, AjustesTexto &valores);
void DejaEnBarra(engine::Document &documento, const AjustesTexto &valores);

// Asks for the places, until the user or another command ends it. `edita`: he wants the dialog back, by a click with Shift
// and Ctrl; it ends this too.
void ColocaTextos(TForm1 &dibujo, AjustesTexto &valores, const std::function<void()> &edita = [] {});
// One that hangs on the pointer, once. None: the user ends it.
engine::Id ColocaTexto(TForm1 &dibujo, AjustesTexto &valores);
