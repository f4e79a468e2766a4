#include "registro_anotacion.h"

void RegistraAnotacion(Registro &) {}
