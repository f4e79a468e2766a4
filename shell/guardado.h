// Saving drawings: under their name or another one, and the copies that the program makes by itself.
#pragma once

#include "files/files.h"

class TForm1;
struct Registro;

void RegistraGuardado(Registro &registro);

bool Guardarya(TForm1 &dibujo); // under its name; asks for one when it has none. False: not saved
// Whether the drawing may be written there, also by other formats' commands. False: the file is open in another window,
// or the user does not want it replaced.
bool ConfirmaDestino(const TForm1 &dibujo, const QString &ruta);
bool GuardaCopia(const TForm1 &dibujo); // in case that the program does not end well

engine::Document CopiaParaGuardar(const TForm1 &dibujo); // with what the subsystems add before it is written
engine::files::Saved EscribeDibujo(const engine::Document &copia, const QString &ruta);
