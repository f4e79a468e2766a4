// The property bar: layer, colour, line type, weight and styles of what is selected, else of what is drawn next.
// A choice changes the selected entities in one undo step, or the drawing's current values.
#pragma once

struct Registro;
class TForm1;

void registraBarraPropiedades(Registro &registro);
void creaBarraPropiedades(); // once, when the main window is there

void EligeTipoLinea(TForm1 &ventana); // in the dialog; for the selection, or for what is drawn next
