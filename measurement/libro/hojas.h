// What stands on each sheet of the workbook.
#pragma once

#include "base.h"
#include "cuaderno.h"

namespace medicion {

void EscribeMedicion(Base &base, Hoja &hoja);
void EscribePresupuesto(Base &base, Hoja &hoja, Hoja &resumen, bool referencias);

// A product as it is shown, so that sums agree with the budget to the cent. Empty cells and texts don't count.
void EscribeProducto(Hoja &hoja, int fila, int columna, char desde, char hasta, std::initializer_list<Medida> factores,
                     const Aspecto &aspecto = {});

} // namespace medicion
