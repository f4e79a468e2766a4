// What new texts get beside the drawing's current style, height and alignments: for all drawings, as long as the
// program runs.
#pragma once

#include <QString>

struct TextosNuevos {
    double anchura = 1;         // factor
    double interlineado = 1;    // 1, 1.5 or 2
    bool borradoZona = false;   // hides what lies below it
    bool cajetin = false;       // belongs to a title block
    bool autorrotacion = false; // lies along what is under the pointer
    QString pendiente{};        // a measured text with which the text dialog begins
};
inline TextosNuevos textosNuevos;
