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

// ---- What the files of the single kinds share
std::vector<engine::Entity> GeneraPuerta(const Puerta &puerta, double metrosPorUnidad);
std::vector<engine::Entity> GeneraVentana(const Ventana &ventana, double metrosPorUnidad);
std::vector<engine::Entity> GeneraArmario(const Armario &armario, double metrosPorUnidad,
                                          double hojaAbatible = 0.03); // how thick, in metres

// In plan, leaves and plain posts hide the floor below them.
engine::Entity Opaca(engine::Shape figura);
// The post at an end of the gap, from its outer corner in the face; `sentido` 1 or −1: where the gap is. Behind the
// leaf it is wider by the stop against which that closes; a frame no deeper than the leaf has none.
struct Jamba {
    double ancho = 0, fondo = 0, hoja = 0, tope = 0;
    engine::Entity en(double x, int sentido) const;
};
