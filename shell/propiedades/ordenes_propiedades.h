// The commands for properties, layers and the way a drawing is shown.
#pragma once

struct Registro;

void RegistraOrdenesPropiedades(Registro &registro);
