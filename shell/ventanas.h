// How several drawings share the main window.
#pragma once

struct Registro;

void registraVentanas(Registro &registro);
