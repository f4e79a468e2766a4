#include "registro_impresion.h"

void RegistraImpresion(Registro &) {}
