// What keeps its place when walls are moved or stretched. A partition that a window takes whole goes alone: not so the
// walls at which it ends, nor what stands in line with it or beside it behind these.
#pragma once

#include "document/document.h"

#include <functional>
#include <set>

// The faces that a window only touches there: they stay. Empty when no wall is in line with one that goes or begins
// behind such a wall, or when others have to stretch.
std::vector<engine::Id> SoloTocados(const engine::Document &documento, const std::function<bool(engine::Point)> &dentro,
                                    std::span<const engine::Id> ids);
// Ends of walls that a step of the window would only pull aside: each lies on a face that gets longer or shorter, and
// still reaches it.
std::vector<std::pair<engine::Id, int>> FinalesQueQuedan(const engine::Document &documento,
                                                         const std::function<bool(engine::Point)> &dentro,
                                                         std::span<const engine::Id> ids, engine::Point paso);
// A room that slides along the wall behind it leaves that whole: what lies between its partitions stays, if the wall
// runs on beyond both, and as far as the room goes.
std::set<engine::Id> QuedanDetras(const engine::Document &documento, std::span<const engine::Id> ids,
                                  engine::Point paso);
