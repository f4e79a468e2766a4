// Equal walls, doors and blocks of other layers may cost something else: one is torn down, another one built.
#pragma once

#include "anteriores.h"
#include "asignaciones.h"
#include "lectura/partes.h"

namespace medicion {

// References of their own for what would take those of others that were measured on other layers only, and their price.
// `antes`: what was measured here, which keeps its own.
std::vector<Asignacion> ReferenciasPorCapa(Base &base, const engine::Document &documento, const PartesMuros &muros,
                                           bool conCarpinterias, const Anteriores &antes);
std::vector<Asignacion> ReferenciasPorCapa(Base &base, const engine::Document &documento,
                                           std::span<const engine::Id> bloques, const Anteriores &antes,
                                           bool paraRecinto = false);
// Whether what is torn down costs as much as what is built, only the user knows. False: he cancels.
bool PreguntaPorCapa(Base &base, const std::vector<Asignacion> &aparte);

} // namespace medicion
