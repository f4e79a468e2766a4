// How several drawings share the main window.
#pragma once

struct Registro;

void RegistraVentanas(Registro &registro);
