// The program from its first window to the last.
#pragma once

#include <QString>

struct Registro;

// Runs until the user leaves; `dibujo`: a file to begin with. Gives the process's exit code.
int Arranca(const Registro &registro, const QString &ruta);

void RegistraShell(Registro &registro); // the tools of this folder
