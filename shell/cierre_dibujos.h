// Closing drawings, and the program with them.
#pragma once

struct Registro;

void RegistraCierreDibujos(Registro &registro);
