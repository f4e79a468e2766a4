// The view commands, and the scale at which a drawing is seen.
#pragma once

#include <QString>

struct Registro;
class TForm1;

void registraVista(Registro &registro);

// "1/50.00": of the screen in the model, of the viewport that is worked in; empty on a layout's paper.
QString TextoEscala(const TForm1 &ventana);
