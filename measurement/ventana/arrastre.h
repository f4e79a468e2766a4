// What rows of the measurement window do when they are dropped on another list, or on their own.
#pragma once

#include "rejilla.h"

namespace medicion {

struct Listas;

// `id` of the list `origen` over a row of `destino`, −1 below the last one. Nothing: it can't be dropped there.
std::optional<Rejilla::Llegada> PlaneaArrastre(Base &base, Listas &listas, Registros &destino, int fila,
                                               const QByteArray &origen, qint64 id, bool ctrl);

} // namespace medicion
