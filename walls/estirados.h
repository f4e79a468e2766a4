// Walls that are stretched stay as thick as they were, and straight from corner to corner across whatever meets them or
// stands in them; where they meet, their corners close again.
#pragma once

#include "document/document.h"

#include <functional>
#include <map>

// `estira` moves each corner inside by `paso`. The face with a corner at `base` goes exactly there. Openings that were
// taken out of their wall are carried with its end inside (true) or the other one. `quietas` are faces that stay.
void EstiraMuros(engine::Document &documento, const std::function<bool(engine::Point)> &dentro, engine::Point base,
                 engine::Point paso, const std::map<engine::Id, bool> &sacadas, std::span<const engine::Id> ids,
                 std::span<const engine::Id> quietas, const std::function<void()> &estira);
// All that changes when the corner at an end of a face goes elsewhere. That face as it is where a wall would then cover
// an opening.
std::vector<engine::Entity> ConEsquinaEn(const engine::Document &documento, engine::Id cara, int extremo,
                                         engine::Point hasta);
