// Cut, copy and paste of entities.
#pragma once

struct Registro;

void RegistraPortapapeles(Registro &registro);
