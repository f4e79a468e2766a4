// Where the measurement window lies: a part of the main window that comes and goes with the bar of its tools.
#pragma once

struct Registro;

void RegistraBarraMedicion(Registro &registro);
bool MedicionesAbiertas(); // since the program began, also when they are hidden now
bool AbreMediciones();     // shown, with the user's project. False: it can't be read, and the user knows
