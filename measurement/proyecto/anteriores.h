// What was measured of a room before. It goes when the room is measured anew, but for what the user has typed.
#pragma once

#include "tablas.h"

namespace medicion {

// What says so of its rows: "R", or "R123" for a further place of that room, which then has a number of its own. `sala`:
// the room, with the number of the place as "Marca"; without one it is the first.
QString MedidoComo(Base &base, const Recinto &sala, QChar herramienta);

struct Anteriores {
    Anteriores() = default; // of none
    // What that tool had measured in one place. Nothing says so in older projects: there it is all that no other one has.
    Anteriores(Base &base, const Recinto &sala, QChar herramienta);

    std::vector<Paramento> paramentos{};
    std::vector<Objeto> objetos{};  // with those that hang on its faces
    std::vector<Objeto> escritos{}; // of the user's own, on its faces too

    QString referencia(const QString &VST) const; // of the first face of that kind
    bool cuenta(bool otro) const;                 // openings were counted, not deducted; without any: `otro`
    // A new face gets the reference and the height of the one whose place it takes. `elegida`: its own is wanted.
    void conserva(Paramento &nuevo, bool elegida) const;
};
// The one that is most like it; null: none.
const Paramento *MasParecido(const std::vector<Paramento> &entre, const Paramento &paramento);

} // namespace medicion
