#include "registro_medicion.h"

void RegistraMedicion(Registro &) {}
