// What the names of openings don't tell: how high they are. In metres; asked before the drawing is read.
#pragma once

#include <QString>

struct Alturas {
    double puertas = 2.03, ventanas = 1.2, ventanales = 2.03, hojaVentana = 0.04, armarios = 2.5, puertaArmario = 2.03;
    bool maletero = true; // wardrobes have a separate top box; not kept in the file
};
Alturas LeeAlturas(const QString &ruta); // what is missing there stays
bool GuardaAlturas(const QString &ruta, const Alturas &alturas);

bool PideAlturas(Alturas &alturas); // false: cancelled. What was typed stays all the same
