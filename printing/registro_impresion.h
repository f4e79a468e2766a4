// Puts printing into the program.
#pragma once

struct Registro;

void RegistraImpresion(Registro &registro);
