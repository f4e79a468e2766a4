// A room's outline as the lengths of its walls, and lists of equal things counted.
#pragma once

#include "document/entity.h"

#include <QStringList>

namespace medicion {

// The length of each side, with two decimals; walls drawn in several pieces are one side. `agrupa`: the whole
// perimeter, as of round outlines always.
QStringList LadosRecinto(const engine::Shape &contorno, bool agrupa = false);

struct Repeticion {
    QString texto;
    int veces = 1;
};
std::vector<Repeticion> RepeticionesLista(QStringList textos); // in alphabetical order

} // namespace medicion
