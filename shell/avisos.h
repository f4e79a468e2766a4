// Message boxes: what the program has to say or ask, under its name.
#pragma once

#include <QMessageBox>

void Avisa(const QString &texto);             // what went wrong, and to which file or object
bool Pregunta(const QString &texto);          // yes or no; Escape is no
bool PreguntaSustituir(const QString &texto); // the same; Enter is no too: work would be gone
bool PreguntaSeguir(const QString &texto);    // go on with what was asked for, or not
bool ConfirmaSustituir(const QString &ruta);  // no such file yet, or the user lets it go
QMessageBox::StandardButton Pregunta(const QString &texto, QMessageBox::StandardButtons botones);
QMessageBox::StandardButton PreguntaGuardar(const QString &texto); // yes, no, or cancel what is under way
