// Copies of the open drawings that the program makes by itself, in the user's folder "SegFiles".
#pragma once

#include "document/document.h"

#include <QFileInfo>

// Writes a copy when there are unsaved changes; the drawing keeps its name and stays unsaved. `prepara` does to the
// copy what is done before each save. Tells each step to the command history, also that it can't be written (false): it
// must not end the user's command.
bool GuardaCopiaSeguridad(const engine::Document &document, const std::function<void(const QString &)> &AnadeHistorial,
                          const std::function<void(engine::Document &)> &prepara = {});
QFileInfo UltimaCopiaSeguridad(); // no file when there is none
bool EsCopiaSeguridad(const QString &path);
void BorraCopiasAntiguas(); // those older than the days of the settings
