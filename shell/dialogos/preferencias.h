// The dialog of the program's settings.
#pragma once

struct Registro;

void RegistraPreferencias(Registro &registro);
