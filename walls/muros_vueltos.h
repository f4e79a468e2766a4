// Walls that were cut out and are pasted where they stood: all joints are again what they were.
#pragma once

#include "document/document.h"

#include <set>

// `caras` have just come. False: one of the last steps did not take just these away, or others have changed there
// since.
bool VuelvenMuros(engine::Document &documento, const std::vector<engine::Id> &caras);
// The layers that they left before they were cut out: that is another plan of the house, and theirs is whole without
// the walls that they met there.
std::set<engine::LayerId> CapasDejadas(const engine::Document &documento, const std::vector<engine::Id> &caras);
// Those that no sheet shows with them: the walls of both plans are on `comunes`.
std::set<engine::LayerId> CapasDelOtroPlano(const engine::Document &documento, const std::set<engine::LayerId> &unas,
                                            const std::set<engine::LayerId> &comunes);
