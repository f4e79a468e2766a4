// Measurement lines of the faces and objects that need new ones. The sums above them are views and follow by
// themselves.
#pragma once

#include "base.h"

namespace medicion {

void Recalcula(Base &base);            // what was noted since the last time; EnTransaccion calls it
void Presupuesto_Completo(Base &base); // everything; typed and imported lines stay

} // namespace medicion
