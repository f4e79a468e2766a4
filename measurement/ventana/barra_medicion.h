// Where the measurement window lies: a part of the main window that comes and goes with the bar of its tools.
#pragma once

struct Registro;

void RegistraBarraMedicion(Registro &registro);
bool AbreMediciones(); // shown, with the user's project. False: it can't be read, and the user knows
