// The list of recent drawings, which the settings keep: at most six, newest first.
#pragma once

#include <QStringList>

class FicheroIni;
class QMenu;

void AnadeReciente(const QString &ruta);
QString CarpetaReciente();          // where the user was last
void PreparaRecientes(QMenu &menu); // filled when it opens
void LeeRecientes(const FicheroIni &ini);
void EscribeRecientes(FicheroIni &ini);
