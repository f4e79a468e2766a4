// "Guardar VKD": a copy of the drawing for older versions of the program.
#pragma once

class TForm1;

void GuardaDibujoAntiguo(TForm1 &dibujo);
