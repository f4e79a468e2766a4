// The list of recent drawings, which the settings keep: at most six, newest first.
#pragma once

#include <QStringList>

class FicheroIni;
class QMenu;

const QStringList &Recientes();
void AnadeReciente(const QString &ruta);
void PreparaRecientes(QMenu &menu); // filled when it opens
void LeeRecientes(const FicheroIni &ini);
void PonRecientes(FicheroIni &ini);
