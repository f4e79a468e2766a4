// The dialog with the project's data: who, what, where, when, and the heights that its measurement begins with.
#pragma once

#include "tablas.h"

void EditaDatosProyecto(medicion::Base &base);
// Begins with the program's settings. None: cancelled.
std::optional<medicion::DatosGenerales> PideDatosProyectoNuevo();
// What new projects and drawings begin with follows it.
bool GuardaDatosProyecto(medicion::Base &base, medicion::DatosGenerales datos);
// New floors, doors and windows are as high as the project says.
void AdoptaAlturas(const medicion::DatosGenerales &datos);
