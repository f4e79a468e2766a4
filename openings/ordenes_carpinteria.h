// The commands of this folder, and their parts.
#pragma once

#include "document/document.h"

class TForm1;
struct AjustesCarpinteria;

void AbreCarpinterias(TForm1 &dibujo);
void ModificaCarpinterias(TForm1 &dibujo, AjustesCarpinteria elegida); // those that the user selects
void DejaDeColocarApagadas(TForm1 &dibujo); // the command ends when its kind has been switched off
// The next opening is like that one; false: it is none.
bool CaptaCarpinteria(const engine::Document &documento, engine::Id id);
