// The dialog with the project's data: who, what, where, when, and the heights that its measurement begins with.
#pragma once

#include "base.h"

// Shows the record and, accepted, writes it. What new projects and drawings begin with follows it. False: cancelled.
bool EditaDatosProyecto(medicion::Base &base);
// The record of a new project, from the program's settings
void IniciaDatosProyecto(medicion::Base &base);
