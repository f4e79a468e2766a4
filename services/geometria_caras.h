// What commands that work along walls ask of their faces, which are lines and arcs, and of closed figures. Nothing here
// touches a drawing: faces go in, points and changed faces come out.
#pragma once

#include "geometry/curves.h"

// Where the face meets something else, nearest to one of its own ends.
std::optional<engine::Point> InterseccionMasCercana(const engine::Shape &face, const engine::Shape &other,
                                                    engine::curves::Extend extend, bool fromSecondEnd = false);

// The ends of an opening on a curved face, opposite those on the other face. The jambs are parallel, not radial.
std::optional<std::pair<engine::Point, engine::Point>> PuntosHuecoEnCara(const engine::Arc &face, engine::Point a,
                                                                         engine::Point b);

// The partner so that it runs the same way as the face. Arcs always do.
engine::Line AjustaCaraACorte(const engine::Line &face, const engine::Line &partner);

// A wall drawn from where two walls meet changes to its other side when the face that it would get crosses none of the
// two remembered faces.
bool CompruebaCambioCara(const engine::Line &remembered, const engine::Line &other, const engine::Line &candidate);

enum class Posicion { Fuera, Borde, Dentro };
Posicion PuntoInteriorFigura(const engine::Shape &figure, engine::Point p); // circle, or polyline taken as closed
