// Copies of the open drawing that the program makes by itself, in the user's folder "SegFiles".
#pragma once

#include "document/document.h"

#include <QFileInfo>

// Writes a copy when there are unsaved changes; the drawing keeps its name and stays unsaved. Tells each step to the
// command history, also that the copy can't be written (false): it must not end the user's command.
bool GuardaCopiaSeguridad(const engine::Document &document, const std::function<void(const QString &)> &AnadeHistorial);
QFileInfo UltimaCopiaSeguridad(); // no file when there is none
void BorraCopiasAntiguas();       // those older than the days of the settings

// While the program runs a mark lies beside its copies. False: one that ran before left its mark, and a later copy.
bool EmpiezaSesion();
void TerminaSesion();
