// Which references things in the drawing get. The rows are LeeTodo<Asignacion>; their order counts.
#pragma once

#include "base.h"

namespace medicion {

void CopiaAsignaciones(Base &base, Lado hacia); // in place of those of that side. Inside Haz

} // namespace medicion
