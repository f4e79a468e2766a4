#include "registro_elementos.h"

void registraElementos(Registro &) {}
