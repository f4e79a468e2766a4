// The files of the schedule: plain text in Windows-1252, one value a line, without quotes or titles.
#pragma once

#include "filas.h"

#include <QStringList>

std::optional<QStringList> LeeLineas(const QString &ruta); // none: it can't be read
bool GuardaLineas(const QString &ruta, const QStringList &lineas);

std::optional<Filas> LeeFilas(const QString &ruta); // none: that is no schedule
bool GuardaFilas(const QString &ruta, const Filas &filas);

// Which drawing the user has chosen as the elevation of a kind of opening; the last one counts.
struct Preferencia {
    QString clave, color, bloque;
    friend bool operator==(const Preferencia &, const Preferencia &) = default;
};
using Preferencias = std::vector<Preferencia>;
Preferencias LeePreferencias(const QString &ruta);
bool GuardaPreferencias(const QString &ruta, const Preferencias &preferencias);

QString BuscaPrefer(const Preferencias &preferencias, const Fila &fila); // "Auto" when there is none
// Stores the drawings that the rows have chosen. While preferences are applied, a kind keeps the one that it has.
void Recuerda(Preferencias &preferencias, const Filas &filas, bool aplicadas);
