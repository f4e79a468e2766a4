// The view commands, and the scale at which a drawing is seen.
#pragma once

#include <QString>

struct Registro;
class TForm1;

void registraVista(Registro &registro);

// The denominator N of 1/N; 0 on the paper of a layout, where there is none.
double EscalaVista(const TForm1 &ventana);
QString TextoEscala(double denominador); // "1/50.00"; empty for 0
