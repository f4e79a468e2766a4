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
    QString operator()(const engine::Entity &entidad) const; // null: none

private:
    const engine::Document &documento;
    std::vector<Asignacion> filas;
};

} // namespace medicion
