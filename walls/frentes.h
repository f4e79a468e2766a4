// Two houses that share a wall have each its own front. The one that is moved leaves the other where it is, also where
// both stand apart.
#pragma once

#include "document/document.h"

#include <functional>

struct OtroFrente {
    std::array<engine::Point, 2> final{}; // at the wall between them
    bool esquina = false;                 // that wall ends there, too
    std::pair<engine::Id, int> movido{};  // that end of the front that is moved
    double falta = 0;                     // until the one that is moved stands in line with it; below 0 it goes away
};
// Those with an end in the window, which takes the other house's front whole.
std::vector<OtroFrente> OtrosFrentes(const engine::Document &documento,
                                     const std::function<bool(engine::Point)> &dentro,
                                     std::span<const engine::Id> ids, engine::Point paso);
