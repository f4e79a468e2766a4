// The straight walls of a drawing: found, drawn, joined and taken away. Each function is one undo step, or joins the
// open group. What a click on one face selects is in seleccion.h; the links between faces are in caras_muro.h.
#pragma once

#include "document/document.h"
#include "uniones.h"

// The wall at a point, on a face of it or between them, the nearer face first. Walls on locked layers don't count.
std::optional<Muro> MuroEnPunto(const engine::Document &documento, engine::Point p);
// Whether a point is an end of a face, a line or an arc: 0 the first, 1 the second.
std::optional<int> ExtremoEnPunto(engine::Point p, const engine::Entity &cara);

// ---- Drawing
struct Trazo {
    engine::Line linea{}; // as the user gives it: a face, or the axis
    double grueso = 0;
    Lado lado = Lado::Izquierda;
};
// What drawing it would change: the walls there are, as they would be, then the new ones, the drawn wall first.
struct PlanMuro {
    Muros antes, despues;
    const Muro &nuevo() const { return despues[antes.size()]; }
};
PlanMuro PlaneaMuro(const engine::Document &documento, const Trazo &trazo);
// Draws it and joins it with the walls at both ends. Gives its first face.
engine::Id EjecutaAccionEnMuro(engine::Document &documento, const Trazo &trazo);

// ---- Changing walls. `cara` is either face; extremo 0 is the first end of the faces, 1 the second
// Takes the wall away; those that it met close again.
void RehaceExtremosMuro(engine::Document &documento, engine::Id cara);
// Before an end is moved away: the wall that it met in the middle is whole again. Its own faces stay as they are, and
// so does a corner that it makes with one other wall.
void LimpiaUniones(engine::Document &documento, engine::Id cara, int extremo);
// After an end was moved: joins it with the walls that it lies on now.
void RehaceUniones(engine::Document &documento, engine::Id cara, int extremo);

// Takes the opening away, when there is one, and both jambs; the wall is whole again between them.
void UneTrasBorrar(engine::Document &documento, engine::Id mocheta, engine::Id abertura = {});
