// A dimension goes on measuring the walls and openings that it was drawn for, whatever tool moves them.
#pragma once

#include "document/steps.h"

#include <functional>

// What a step has changed; told when the walls have followed.
void SiguenCotas(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
// At the free end of a wall that is lengthened or shortened. Where another one is they stay.
void SiguenCotas(engine::Document &documento, const std::vector<engine::Id> &suyas, engine::Point desde,
                 engine::Point hasta);

// Tells where the points of walls and openings have gone; those at the free end of a wall keep their place along `eje`.
struct SitiosMovidos {
    engine::Box donde{}; // all of them
    std::function<engine::Point(engine::Point p, engine::Point eje)> hasta{};
};
SitiosMovidos SitiosEnMuros(const engine::Document &documento,
                            const std::vector<engine::StepObserver::Touched> &cambios);
