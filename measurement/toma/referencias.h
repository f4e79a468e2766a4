// References that the user assigned to kinds of elements and to the way they are drawn.
#pragma once

#include "asignaciones.h"
#include "atributos.h"

namespace medicion {

// As the user last put the columns of the assignments.
inline OrdenAtributos ordenAtributos{Atributo::Color, Atributo::Capa, Atributo::TipoLinea, Atributo::Grosor};

// A row for every kind, with every layer, colour, line type and weight that was picked. Their references are yet to be
// typed.
std::vector<Asignacion> AsignacionesPara(const engine::Document &documento, const Atributos &elegidos);

// Those of one drawing's openings and walls, as the assignments stand now.
class Referencias {
public:
    Referencias(Base &base, const engine::Document &documento);
    // `variante`: as the function of that name has it; a face beside a step doesn't tell its wall's. Null: none.
    QString operator()(const engine::Entity &entidad, const QString &variante) const;
    QString operator()(const engine::Entity &entidad) const { return (*this)(entidad, Variante(documento, entidad)); }
    // The user gave it to the kind and size, and said nothing of this layer, or of how it is drawn.
    bool esGeneral(const engine::Entity &entidad, const QString &referencia) const;
    // The doors and windows that were asked for and got none, though other sizes of their kind have one.
    const QStringList &olvidadas() const { return sinFila; }

private:
    const engine::Document &documento;
    mutable std::vector<Asignacion> filas;
    mutable QStringList sinFila{};
};
// "P2 (0.100, 0.150)": the schedule tells doors in thinner walls apart, assignments only their sizes. Of those that
// more doors have been measured with than `antes`.
QStringList DeVariosCercos(Base &base, const engine::Document &documento, const std::vector<Objeto> &ahora,
                           const std::vector<Objeto> &antes);

} // namespace medicion
