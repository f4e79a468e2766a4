// The dialog of the command CAPA: all layers with their states and looks. Nothing changes before "Aceptar", then all of
// it in one undo step.
#pragma once

class TForm1;

void EditaCapas(TForm1 &dibujo);
