// What was measured of a room before. It goes when the room is measured anew, but for what the user has typed.
#pragma once

#include "tablas.h"

namespace medicion {

// What says so of its rows: "R", or "R123" for a further place of that room, which then has a number of its own.
// `sala`: the room, with the number of the place as "Marca"; without one it is the first.
QString MedidoComo(Base &base, const Recinto &sala, QChar herramienta);
std::optional<std::int32_t> MarcaAparte(const QString &medido); // that number; none for the first place

struct Anteriores {
    Anteriores() = default; // of none
    // What that tool had measured in one place. Nothing says so in older projects: there it is all that no other one
    // has.
    Anteriores(Base &base, const Recinto &sala, QChar herramienta);

    std::vector<Paramento> paramentos{};
    std::vector<Objeto> objetos{};  // with those that hang on its faces
    std::vector<Objeto> escritos{}; // of the user's own, on its faces too

    QString referencia(const QString &VST) const; // of the first face of that kind
    bool cuenta(bool otro) const;                 // openings were counted, not deducted; without any: `otro`
    // That one of the new faces, with what the user has typed in the one whose place it takes: reference, height,
    // units, name. `elegida`: its own reference is wanted, unless that one is known to have been typed.
    Paramento conserva(const std::vector<Paramento> &nuevos, std::size_t cual, bool elegida) const;
};
// The user has given it another reference than the one that it was measured with, and it keeps that.
bool TieneOtraReferencia(const auto &fila) {
    return !fila.Tomada.isNull() && fila.Calidad.compare(fila.Tomada, Qt::CaseInsensitive) != 0;
}
const QString &TextoMedido(const Objeto &objeto); // as it was drawn, whatever the user has typed since
double UnidadesMedidas(const Objeto &objeto);     // also where they are deducted
bool EsDeLados(const Paramento &paramento);       // of a room: those of one length, not all of them together
// Whose place it takes; null: none. What is as long as before is the same, and what has changed follows what is gone.
const Paramento *Antecesor(const std::vector<Paramento> &viejos, const std::vector<Paramento> &nuevos,
                           std::size_t cual);

} // namespace medicion
