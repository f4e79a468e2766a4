// Copies of the open drawing that the program makes by itself, in the user's folder "SegFiles".
#pragma once

#include "document/document.h"

#include <QDateTime>
#include <QFileInfo>
#include <map>

// Writes a copy when there are unsaved changes; the drawing keeps its name and stays unsaved. `prepara` does to the
// copy what is done before each save. Tells each step to the command history, also that it can't be written (false): it
// must not end the user's command. Without a history it writes over the drawing's last copy, and says nothing.
bool GuardaCopiaSeguridad(const engine::Document &document, const std::function<void(const QString &)> &AnadeHistorial,
                          const std::function<void(engine::Document &)> &prepara = {});
QFileInfo UltimaCopiaSeguridad(); // no file when there is none
bool EsCopiaSeguridad(const QString &path);
void BorraCopiasAntiguas(); // those older than the days of the settings

QString NombreEnCopias(const QString &path); // of a drawing, in the names of its copies

// While the program runs a mark lies beside its copies. One that did not end well has left it.
struct SesionRota {
    QDateTime desde{};                   // invalid: it ended well
    QString enCurso{};                   // the drawing in front
    std::map<QString, QString> copias{}; // the last one of each drawing that it had changed, by its file
};
const SesionRota &SesionAnterior();
void EmpiezaSesion();
void AnotaEnCurso(const QString &path);
void OlvidaCopia(const QString &path); // no drawing of that name is open any more: none comes back after a crash
void TerminaSesion();
// What was in front when the program ended: as it was left, or after a crash its last copy, or itself when it had none.
QString RutaEnCurso();
