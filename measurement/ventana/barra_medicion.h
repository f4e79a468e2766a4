// Where the measurement window lies: a part of the main window that comes and goes with the bar of its tools.
#pragma once

struct Registro;
class TFMedicion;

void RegistraBarraMedicion(Registro &registro);
TFMedicion &AbreMediciones(); // shown, with the user's project
