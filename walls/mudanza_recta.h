// Straight walls at right angles, moved across themselves: what they and those around them become.
#pragma once

#include "cara.h"
#include "document/document.h"

#include <set>

struct PlanMudanza {
    Muros antes, despues; // new ones are the last
};
// `caras` are those that go. `aparte`: layers that are locked only so that walls stay whole where those end. None when
// others than such walls are concerned.
std::optional<PlanMudanza> PlaneaMudanza(engine::Document &documento, const std::vector<engine::Id> &caras,
                                         engine::Point paso, const std::set<engine::LayerId> &aparte);
