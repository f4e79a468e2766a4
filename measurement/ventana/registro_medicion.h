// Puts measurement and budget into the program.
#pragma once

struct Registro;

void RegistraMedicion(Registro &registro);
