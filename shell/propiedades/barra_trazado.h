// The part of the property bar that says how is drawn and seen: scale, wall thickness, and the axes of the ortho mode.
#pragma once

#include "seleccion_comun.h"

class QCheckBox;
class QComboBox;
class TForm1;

class BarraTrazado {
public:
    BarraTrazado();
    void muestra(const TForm1 &dibujo, const SeleccionComun &comun);
    void actualizaEscala(const TForm1 &dibujo);

private:
    QComboBox *ComboEscala, *ComboParticiones, *ComboHV;
    QCheckBox *CheckHV;
    bool escalaDeVentanas = false; // of selected viewports: the view's own waits
};
