// Puts printing into the program.
#pragma once

struct Registro;

void registraImpresion(Registro &registro);
