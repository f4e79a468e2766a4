// The view commands, and the scale at which a drawing is seen.
#pragma once

#include <QString>

struct Registro;
class TForm1;

void RegistraVista(Registro &registro);
void ZoomTodo(TForm1 &dibujo); // all that is drawn, and of a layout its sheet

// The denominator N of 1/N: of the screen in the model, of the viewport that is worked in; 0 on a layout's paper.
double EscalaVista(const TForm1 &dibujo);
QString TextoEscala(double denominador); // "1/50.00"; empty for 0
