// The unit that one drawing unit stands for.
#pragma once

struct Registro;

void RegistraUnidadesDibujo(Registro &registro);
