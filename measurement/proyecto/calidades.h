// Qualities ("Ref." on the screen): what a face or object is made of. One with a code serves many; one without belongs
// to a single face or object and goes with it. All of it inside EnTransaccion.
#pragma once

#include "claves.h"

namespace medicion {

// A quality that gets the code of another one becomes that one, with all that is made of it. A key that the project
// lacks comes from the price base; `reemplazo` says which items it may overwrite. Gives the quality that remains.
qint64 GuardaCalidad(Base &base, Calidad calidad, const Reemplazo &reemplazo = {});

qint64 CalidadDe(Base &base, Lado lado, const QString &codigo); // 0: none

// Links a Paramento or Objeto to the quality of its code. Makes that when it is new. Without a code it gets a private
// one; an object of the drawing gets that of its block.
template <class Fila>
void PonCalidad(Base &base, Fila &fila);

bool SePuedeBorrarCalidad(Base &base, qint64 id); // not while anything is made of it

} // namespace medicion
