// "Guardar VKD": a copy of the drawing for older versions of the program.
#pragma once

#include <QString>

class TForm1;

extern QString CarpetaVKD; // of the last older drawing that was opened or saved
void GuardaDibujoAntiguo(TForm1 &dibujo);
