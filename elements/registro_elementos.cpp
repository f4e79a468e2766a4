#include "registro_elementos.h"

void RegistraElementos(Registro &) {}
