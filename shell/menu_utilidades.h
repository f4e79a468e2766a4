// Menu items that work on a selection or on the whole drawing at once.
#pragma once

struct Registro;

void RegistraMenuUtilidades(Registro &registro);
