// Qualities ("Ref." on the screen): what a face or object is made of. One with a code serves many; one without belongs
// to a single face or object and goes with it. All of it inside Haz.
#pragma once

#include "tablas.h"

namespace medicion {

struct Reemplazo; // claves.h

// A quality that gets the code of another one becomes that one, with all that is made of it. A key that the project
// lacks comes from the price base; `reemplazo` says which items it may overwrite. Gives the quality that remains.
qint64 GuardaCalidad(Base &base, Calidad calidad);
qint64 GuardaCalidad(Base &base, Calidad calidad, const Reemplazo &reemplazo);

qint64 CalidadDe(Base &base, Lado lado, const QString &codigo);            // 0: none
qint64 CalidadDe(Base &base, const QString &codigo, const QString &texto); // made when there is none

// What the objects of a block are made of: as the last one that was measured, if that has a code.
struct CalidadDeBloque {
    Enlace IdCalidad;
    QString Calidad;
};
CalidadDeBloque CalidadBloque(Base &base, const QString &nombreBloque);

// Links a face or object to the quality of its code. Makes that when it is new, or a private one without a code.
void PonCalidad(Base &base, Paramento &paramento);
void PonCalidad(Base &base, Objeto &objeto);

bool SePuedeBorrarCalidad(Base &base, qint64 id); // not while anything is made of it

} // namespace medicion
