// The property bar: layer, colour, line type, weight and styles of what is selected, else of what is drawn next.
// A choice changes the selected entities in one undo step, or the drawing's current values.
#pragma once

struct Registro;
class TForm1;

void RegistraBarraPropiedades(Registro &registro);
void CreaBarraPropiedades(); // once, when the main window is there

void EligeTipoLinea(TForm1 &dibujo); // in the dialog; for the selection, or for what is drawn next
