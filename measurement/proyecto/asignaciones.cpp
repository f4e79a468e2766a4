#include "asignaciones.h"

#include "consultas.h"

namespace medicion {

void CopiaAsignaciones(Base &base, Lado hacia) {
    Ejecuta(base, hacia, sql::QuitaAsignaciones);
    Ejecuta(base, hacia, sql::CopiaAsignaciones[int(hacia)]);
}

} // namespace medicion
