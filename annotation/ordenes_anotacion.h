// The tools of this folder. Each registers itself from its own file.
#pragma once

struct Registro;

// ---- textos/
void RegistraTextos(Registro &registro);
