// Copying, moving and ordering what stands in the tree, as it is done by drag and drop. All of it inside EnTransaccion.
#pragma once

#include "base.h"

namespace medicion {

enum class Nivel { Edificio, Planta, Recinto, Paramento };

// With all that is below it, as the last one of that parent (a building has none). Gives the copy.
qint64 Copia(Base &base, Nivel nivel, qint64 id, qint64 padre = 0);
void Mueve(Base &base, Nivel nivel, qint64 id, qint64 padre);
// It takes the place of `lugar` in the list; what stands between moves up or down by one.
void Reordena(Base &base, Nivel nivel, qint64 id, qint64 lugar);

// An object to a row of any level
qint64 CopiaObjeto(Base &base, qint64 id, Nivel nivel, qint64 padre);
void MueveObjeto(Base &base, qint64 id, Nivel nivel, qint64 padre);

// A room as a type of the price base describes it
qint64 CopiaRecintoTipo(Base &base, qint64 tipo, qint64 planta);

} // namespace medicion
