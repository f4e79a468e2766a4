// A dimension goes on measuring the walls and openings that it was drawn for, whatever tool moves them.
#pragma once

#include "document/steps.h"

class SitiosEnMuros;

// What a step has changed, and where that has taken the points of walls. Returns how many are left where a wall ended
// that is erased.
int SiguenCotas(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios,
                const SitiosEnMuros &sitios);
// New walls stand in the place of hidden ones, as of those torn down: those that no sheet shows with these follow.
void SiguenCotasDelPlano(engine::Document &documento, const SitiosEnMuros &sitios);
// At the free end of a wall that is lengthened or shortened. Where another one is they stay.
void SiguenCotas(engine::Document &documento, const std::vector<engine::Id> &suyas, engine::Point desde,
                 engine::Point hasta);
