/*
 * Leaves the Registro it is given unchanged, as its body is empty.
 */
#include "registro_medicion.h"

void registraMedicion(Registro &) {}
