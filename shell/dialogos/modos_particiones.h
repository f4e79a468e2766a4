// How walls are drawn: with one face or both, on their axis, changing the side at corners. For all drawings.
#pragma once

struct Registro;

void RegistraModosParticiones(Registro &registro);
void MuestraModosParticiones(); // check marks of the menu items
