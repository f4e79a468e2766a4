#include "registro_impresion.h"

void registraImpresion(Registro &) {}
