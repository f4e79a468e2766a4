// The commands of this folder, and their parts.
#pragma once

#include "document/document.h"

class TForm1;
struct AjustesCarpinteria;

void AbreCarpinterias(TForm1 &dibujo);
// Those that the user selects get what he has changed in the dialog: it began with the values of `mostrada`.
void ModificaCarpinterias(TForm1 &dibujo, const AjustesCarpinteria &elegida, const AjustesCarpinteria &mostrada);
// The next opening is like that one; false: it is none.
bool CaptaCarpinteria(const engine::Document &documento, engine::Id id);
