// Openings drawn in plan, as an architect does. x runs along the picked face over the gap, from its start at 0, and the
// wall lies below, where y is negative; a window in a curved wall bends about the wall's centre instead, at (0,
// radius).
#pragma once

#include "carpinteria.h"
#include "document/document.h"

// Plain shapes; none for the user's own joinery, which has a block.
std::vector<engine::Entity> Figuras(const Carpinteria &pieza, double metrosPorUnidad);
// The block of that name: the one that is there, or a new one.
engine::BlockId DefineCarpinteria(engine::Document &documento, const Carpinteria &pieza);

// ---- The single kinds, each in its own file
std::vector<engine::Entity> GeneraPuerta(const Puerta &puerta, double metrosPorUnidad);
std::vector<engine::Entity> GeneraVentana(const Ventana &ventana, double metrosPorUnidad);
std::vector<engine::Entity> GeneraArmario(const Armario &armario, double metrosPorUnidad,
                                          double hojaAbatible = 0.03); // how thick, in metres
