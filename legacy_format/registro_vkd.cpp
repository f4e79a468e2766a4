#include "registro_vkd.h"

void registraVKD(Registro &) {}
