// Cut, copy and paste of entities.
#pragma once

struct Registro;

void registraPortapapeles(Registro &registro);
