// The dialog "Carpinterías": what goes into the walls next, or what the selected openings become.
#pragma once

#include "medidas.h"

class TForm1;

bool EligeCarpinteria(TForm1 &dibujo, AjustesCarpinteria &elegida); // false: cancelled, and nothing is changed
// Fills the choice with the sizes of an opening in the drawing. False: it is another block.
bool Capta(AjustesCarpinteria &elegida, const engine::Document &documento, const engine::Insert &abertura);
