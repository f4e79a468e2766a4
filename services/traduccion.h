// The interface in another language: texts are looked up by their Spanish wording in "Formularios.txt".
#pragma once

#include <QString>

class QObject;
class QWidget;

bool CargaIdioma(const QString &path); // once at start; without such a file everything stays Spanish
bool Traducido();
QString Traduce(const QString &spanish);
void TraduceFormulario(QWidget *window); // its caption and all it holds; at the end of the window's constructor
// A control, an action or a menu. One whose dynamic property "sinTraducir" is set shows the user's own names and stays.
void TraduceControl(QObject *control);
