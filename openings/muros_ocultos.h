// In a reform, walls of the other state end at those that stay, and are hidden while these are changed.
#pragma once

#include "sitios_en_muros.h"

#include <set>

// Those that no sheet shows with any of these, or with the walls that a step has changed.
std::set<engine::LayerId> CapasDeOtraPlanta(const engine::Document &documento, const std::set<engine::LayerId> &unas);
std::set<engine::LayerId> CapasDeOtraPlanta(const engine::Document &documento,
                                            const std::vector<engine::StepObserver::Touched> &cambios);

// They go on ending there, where nothing hidden closes them: else they belong to another plan, such as another floor's.
void SiguenMurosOcultos(engine::Document &documento, const SitiosEnMuros &sitios);
