// The text bar: style, height, width and alignments of the selected texts, else of new ones.
#pragma once

#include "seleccion_comun.h"

#include <QButtonGroup>

class QComboBox;
class QLineEdit;

class BarraTextos {
public:
    BarraTextos();
    void muestra(const engine::Document &documento, const SeleccionComun &comun);

private:
    QComboBox *ComboExTexto;
    QLineEdit *Editaltura, *EditAncho;
    QButtonGroup *horizontal, *vertical, *interlineado;
};
