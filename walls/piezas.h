// A wall that the user sees as one is several in the drawing: openings part it, and so do the walls that end there.
#pragma once

#include "cara.h"
#include "caras_muro.h"
#include "document/document.h"

#include <functional>

// Faces and jambs that tools may change.
inline const engine::Filter LineasDeMuro{.kinds = {engine::Kind::Line, engine::Kind::Arc},
                                         .tags = {etiqueta::Muro, etiqueta::MuroCurvo, etiqueta::Mocheta},
                                         .locked = false};

enum class Tras { Huecos, Todo }; // behind what it is looked for
// Those that go on where a wall ends, on layers that tools may change. They may still lie a little aside.
Muros Siguientes(const engine::Document &documento, const Muro &muro, Tras tras = Tras::Todo);
// One after the other, from a wall on; what lies behind one only if that is taken for a piece of it.
void RecorrePiezas(const engine::Document &documento, const Muro &muro, Tras tras,
                   const std::function<bool(const Muro &)> &esPieza);
// The faces behind its openings that are in line with that one.
std::vector<engine::Id> PiezasDelMuro(const engine::Document &documento, engine::Id cara);
