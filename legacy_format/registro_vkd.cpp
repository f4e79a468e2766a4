#include "registro_vkd.h"

void RegistraVKD(Registro &) {}
