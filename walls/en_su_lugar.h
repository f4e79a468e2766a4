// Who wants a thinner wall erases the one that is there and draws another in its place.
#pragma once

#include "cara.h"
#include "document/steps.h"

bool VaAparte(const engine::StepObserver::Touched &cambio); // a face of a wall has left its line

struct MuroIdo { // a piece of a straight wall that is no more, by one of its faces
    engine::Id cara;
    engine::Line una, otra, entera; // `una` from end to end: openings part a wall into several
};
MuroIdo IdoDe(const engine::Document &antes, const engine::Entity &cara, const engine::Entity &otra);
// Those that a step has taken away, and those that it has drawn and that are still there. What it moves, or makes a
// part of another one, is neither.
std::vector<MuroIdo> MurosQuitados(const engine::Document &documento,
                                   const std::vector<engine::StepObserver::Touched> &cambios);
Muros MurosDibujados(const engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);

// Whether a new wall stands where that one was, thicker or thinner.
bool EnSuLugar(const Muro &nuevo, const MuroIdo &ido);
// What stands for each of them now: the new wall in its place, or else one beside it, from end to end; `lejos`: between
// the same walls also anywhere in the room that it has left. Of several the nearest, and each for one only.
std::vector<Muros> Relevos(const engine::Document &documento, Muros nuevos, const std::vector<MuroIdo> &idos,
                           bool lejos = true);

// For how long an erased wall is remembered: as many steps that changed walls, whatever was done between them.
constexpr std::size_t pasosDeMuros = 20;
bool CambiaMuros(const std::vector<engine::StepObserver::Touched> &cambios);
// What a step changed, 0 is the last one. Nothing: there is none so far back, or it has changed the whole plan.
std::optional<std::vector<engine::StepObserver::Touched>> PasoAtras(const engine::Document &documento,
                                                                    std::size_t hace);
// What ended at a wall that one of the last steps erased goes on to the one that a step has drawn in its place.
void LlegaAlNuevo(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
// Whether a new wall stands in the place of an erased one that made a corner there with another one, which has gone,
// too.
bool DoblabaElIdo(const engine::Document &documento, const Muro &nuevo, engine::Point esquina);
