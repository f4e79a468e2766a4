// The whole program, for its own main() and for the driver that tests it.
#pragma once

#include <QString>

struct Registro;

int Varko(const QString &ruta); // runs until the user leaves; a drawing to begin with, or none

void RegistraSubsistemas(Registro &registro);
