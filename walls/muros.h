// The walls of a drawing: found, drawn, joined and taken away. Each function that changes it is one undo step, or joins
// the open group. What a click on one face selects is in seleccion.h; the links between faces are in caras_muro.h.
#pragma once

#include "cara.h"
#include "document/document.h"

#include <span>
#include <unordered_set>

std::optional<Muro> MuroDe(const engine::Document &documento,
                           engine::Id cara); // the face that was drawn first comes first
// The wall at a point, on a face of it or between them, the nearer face first. Walls on locked layers don't count.
std::optional<Muro> MuroEnPunto(const engine::Document &documento, engine::Point p);
// Whether a point is an end of a face, a line or an arc: 0 the first, 1 the second.
std::optional<int> ExtremoEnPunto(engine::Point p, const engine::Entity &cara);

// ---- Drawing
struct Trazo {
    Cara linea{}; // as the user gives it: a face, or the axis
    double grueso = 0;
    Lado lado = Lado::Izquierda;
    std::optional<engine::Point> recoge{}; // a wall's point just beside the line's end: they are to meet
    bool suelto = false;                   // the start was given by eye: it may move aside for that
    std::array<bool, 2> fijos{};           // an end that was typed holds, also close to another wall
    std::span<const engine::Id> aparte{};  // faces, in order, that it leaves as they are when it covers them
};
// What drawing it would change: the walls there are, as they would be, then the new ones, the drawn wall first.
struct PlanMuro {
    Muros antes{}, despues{};
    std::vector<engine::Id> tapados{}; // thinner ones that become a part of it, by their first faces
    std::vector<Cara> huecos{};        // of its faces, where what stands in those leaves it open
    const Muro &nuevo() const { return despues[antes.size()]; } // marked as gone when there is no room for it
};
PlanMuro PlaneaMuro(const engine::Document &documento, const Trazo &trazo);
// A thinner wall along a thick one is drawn only where it stands out of that. None: it lies in it, or in one as thick, on
// the same layer.
std::vector<Trazo> FueraDeGruesos(const engine::Document &documento, const Trazo &trazo);
// The same for a wall that turns about an end of one of its faces, to wherever the pointer is.
class GiroMuro {
public:
    GiroMuro(const engine::Document &documento, engine::Id cara, engine::Point eje);
    PlanMuro planea(const Trazo &trazo) const;

private:
    const engine::Document &documento;
    engine::Id modelo;
    Muros antes{}, sin{}; // the walls around it, with it and without
};
// Draws it and joins it with the walls at both ends. Gives its first face, that of its last piece when walls beside it
// part it, that of a thick wall in which it lies, or nothing when there is no room for it or it was there.
engine::Id EjecutaAccionEnMuro(engine::Document &documento, const Trazo &trazo);
// Those that have come over thinner ones stand there as if they had been drawn; `caras` are in order. Gives their faces
// that are gone.
std::vector<engine::Id> DibujaEncima(engine::Document &documento, const std::vector<engine::Id> &caras);

// ---- For tools with a plan of their own
// The walls that a change at some points can reach: those there, and those that meet them.
Muros MurosJunto(const engine::Document &documento, std::span<const engine::Point> puntos);
// Writes the walls that differ, new ones behind the old. Gives the first faces of the new ones.
std::vector<engine::Id> AplicaMuros(engine::Document &documento, const Muros &antes, const Muros &despues);

// ---- Changing walls. `cara` is either face; extremo 0 is the first end of the faces, 1 the second
// Takes the wall away; those that it met close again. It may also stay where it is, to be moved from there.
void RehaceExtremosMuro(engine::Document &documento, engine::Id cara, bool queda = false);
// Before an end is moved away: the wall that it met in the middle is whole again. Its own faces stay as they are, and
// so does a corner that it makes with one other wall, unless the whole wall goes elsewhere.
void LimpiaUniones(engine::Document &documento, engine::Id cara, int extremo, bool seVa = false);
// After an end was moved: joins it with the walls that it lies on now.
void RehaceUniones(engine::Document &documento, engine::Id cara, int extremo);
// One wall out of two of a layer that go on in line there, but for those that are `menos`. Gives that face of it.
engine::Id SigueEnLinea(engine::Document &documento, engine::Id cara, int extremo,
                        const std::unordered_set<engine::Id> &menos = {});

// Takes both jambs of a gap away; the wall is whole again between them. Others that end there too are `menos`.
void UneTrasBorrar(engine::Document &documento, engine::Id mocheta, const std::unordered_set<engine::Id> &menos = {});
std::optional<Muro> MuroSinHueco(const engine::Document &documento, engine::Id mocheta); // as it would be then
