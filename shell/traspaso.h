// A drawing that is opened from the desktop goes to the program that runs already: no two work on the same one.
#pragma once

#include <QString>

class QObject;

bool LoAbreOtro(const QString &ruta);  // a program that runs has taken it, and comes to the front
bool LoTieneOtro(const QString &ruta); // it is open there
// Takes drawings from those that start later, for as long as that one lives.
void AtiendeOtros(QObject &principal);
