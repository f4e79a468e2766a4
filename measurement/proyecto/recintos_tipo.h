// Types of rooms in the price base: what a new room is made of. All of it inside EnTransaccion.
#pragma once

#include "tablas.h"

namespace medicion {

qint64 GuardaRecintoTipo(Base &base, Recinto tipo); // makes the qualities that it names
qint64 GuardaObjetoTipo(Base &base, Objeto objeto);
void Borracalidadvacia_G(Base &base); // qualities of the price base that no type of rooms names any more

// What the quality of a wall (V), floor (S) or ceiling (T) is called when it is made for a room of that name.
QString TextoCalidad(QChar VST, const QString &codigo, const QString &recinto);

} // namespace medicion
