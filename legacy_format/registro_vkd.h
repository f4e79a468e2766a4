// Puts older drawing files into the program.
#pragma once

struct Registro;

void RegistraVKD(Registro &registro);
