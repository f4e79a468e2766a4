#include "registro_carpinteria.h"

void registraCarpinteria(Registro &) {}
