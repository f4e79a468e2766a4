#include "registro_carpinteria.h"

void RegistraCarpinteria(Registro &) {}
