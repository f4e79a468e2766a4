// Who wants a thinner wall erases the one that is there and draws another in its place.
#pragma once

#include "cara.h"
#include "document/steps.h"

#include <set>

// Whether a straight wall stands where there was one with these faces, thicker or thinner.
bool EnSuLugar(const Muro &muro, const engine::Line &una, const engine::Line &otra);
// A straight wall from end to end, by that face: its openings part it into several.
engine::Line CaraEntera(const engine::Document &documento, engine::Id cara);
// Or from end to end a little aside, as where a room gets some space from the next one.
bool JuntoASuLugar(const Muro &muro, const engine::Line &una, const engine::Line &otra, double metros = 0.5);
// Which new walls, by a face of each, were drawn there for those that are gone: one for each.
std::set<engine::Id> Sustitutos(const engine::Document &documento, std::vector<engine::Id> nuevas,
                                const std::vector<std::array<engine::Line, 2>> &idos);
// For how long an erased wall is remembered: as many steps that changed walls, whatever was done between them.
constexpr std::size_t pasosDeMuros = 20;
bool CambiaMuros(const std::vector<engine::StepObserver::Touched> &cambios);
// What a step changed, 0 is the last one. Nothing: there is none so far back, or it has changed the whole plan.
std::optional<std::vector<engine::StepObserver::Touched>> PasoAtras(const engine::Document &documento,
                                                                    std::size_t hace);
// What ended at a wall that one of the last steps erased goes on to the one that a step has drawn in its place.
void LlegaAlNuevo(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
