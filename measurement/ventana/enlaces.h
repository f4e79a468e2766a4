// Controls that show one field of a list's current row, and write what is typed into it.
#pragma once

#include "registros.h"

class QCheckBox;
class QComboBox;
class QLineEdit;

void Enlaza(QLineEdit &linea, medicion::Registros &lista, const char *campo,
            medicion::Formato formato = medicion::Formato::Texto);
void Enlaza(QCheckBox &casilla, medicion::Registros &lista, const char *campo);
void Enlaza(QComboBox &combo, medicion::Registros &lista, const char *campo, int columnas); // chooses the current row
