// A partition that a window takes whole goes alone: the walls at which it ends, and what stands in line with it or
// beside it behind these, keep their places.
#pragma once

#include "document/document.h"

#include <functional>

// The faces that a window only touches there: they stay. Empty when no wall is in line with one that goes or begins
// behind such a wall, or when others have to stretch.
std::vector<engine::Id> SoloTocados(const engine::Document &documento, const std::function<bool(engine::Point)> &dentro,
                                    std::span<const engine::Id> ids);
// Ends of walls that a step of the window would only pull aside: each lies on a face that gets longer or shorter, and
// still reaches it.
std::vector<std::pair<engine::Id, int>> FinalesQueQuedan(const engine::Document &documento,
                                                         const std::function<bool(engine::Point)> &dentro,
                                                         std::span<const engine::Id> ids, engine::Point paso);
