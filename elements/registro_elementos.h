// Puts pillars, wall cavities, distributions and stairs into the program.
#pragma once

struct Registro;

void RegistraElementos(Registro &registro);
