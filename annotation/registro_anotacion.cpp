#include "registro_anotacion.h"

void registraAnotacion(Registro &) {}
