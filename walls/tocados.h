// A partition in line with one face of a thicker wall, which a window takes whole: it goes without that one.
#pragma once

#include "document/document.h"

#include <functional>

// The faces at which walls that go whole end, and which the window only touches there: they stay. Empty when no wall is
// in line with a thicker one, or when others have to stretch.
std::vector<engine::Id> SoloTocados(const engine::Document &documento, const std::function<bool(engine::Point)> &dentro,
                                    std::span<const engine::Id> ids);
