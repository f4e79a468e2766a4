// The wall tools. Each registers itself from its own file.
#pragma once

struct Registro;

void RegistraMuroCurvo(Registro &registro);
void RegistraMuroParalelo(Registro &registro);
void RegistraCruce(Registro &registro);
void RegistraLineasAParticion(Registro &registro);
void RegistraDivide(Registro &registro);
