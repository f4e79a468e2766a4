// What stands on each sheet of the workbook.
#pragma once

#include "base.h"
#include "cuaderno.h"

namespace medicion {

void EscribeMedicion(Base &base, Hoja &hoja);
void EscribePresupuesto(Base &base, Hoja &hoja, Hoja &resumen, bool referencias);

// Units and the sizes of that row, from that column on. Gives their product, in which empty cells don't count.
double EscribeMedidas(Hoja &hoja, int fila, int columna, Medida unidades, const Consulta &medidas);
// The product of some columns as it is shown, so that sums agree with the budget to the cent.
void EscribeProducto(Hoja &hoja, int fila, int columna, char desde, char hasta, double producto,
                     const Aspecto &aspecto = {});

} // namespace medicion
