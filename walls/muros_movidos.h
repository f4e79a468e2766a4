// Walls that go elsewhere leave the others whole, and join where they arrive, whatever tool it was.
#pragma once

#include "document/steps.h"

#include <set>

// Both are told what a step has changed, before it ends, so that one undo takes all of it back. The first gives the
// faces that were moved or turned and are still to be joined where they are now. `aparte`: layers that are locked only
// so that walls stay whole where those end.
std::vector<engine::Id> JuntaMurosMovidos(engine::Document &documento,
                                          const std::vector<engine::StepObserver::Touched> &cambios,
                                          const std::set<engine::LayerId> &aparte = {});
// Those, and what is new: copied, mirrored, pasted, out of a block, or drawn upon another one.
void JuntaMurosLlegados(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios,
                        const std::vector<engine::Id> &movidos);
