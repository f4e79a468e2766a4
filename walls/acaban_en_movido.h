// A wall that is moved across itself takes along the ends of those that ended at it, so that rooms stay closed.
#pragma once

#include "cara.h"
#include "document/steps.h"

#include <set>

// The faces of the rounded corners at which those that are moved across themselves meet others: they go along.
std::vector<engine::Id> EsquinasRedondas(const engine::Document &documento, const std::vector<engine::Id> &ids,
                                         engine::Point paso);

// Also when the step of a slanted one was typed, in whole millimetres.
bool VaDeTraves(const Muro &muro, engine::Point paso);

struct FinalLlevado {
    engine::Id cara;
    int extremo;
    engine::Point rumbo; // of the wall from its first end to its second: it may run the other way afterwards
    std::array<engine::Point, 2> hasta; // where its faces end then
    bool crece;
    bool enMedio; // of that wall; else it also ends at one in line with it, which stays
};
// Before the step; `caras` are those that go. None when they lie in several lines or go along themselves, too.
// `aparte`: layers that are locked only so that walls stay whole where those end at them.
std::vector<FinalLlevado> AcabanEnMovido(const engine::Document &documento, const std::vector<engine::Id> &caras,
                                         engine::Point paso, const std::set<engine::LayerId> &aparte);
// Two that ended at it opposite each other, not quite in line, would meet once it goes: the one that gets shorter lets
// go first. Gives the ends that are to be joined with it where it comes.
std::vector<std::pair<engine::Id, int>> SueltaEnfrentados(engine::Document &documento,
                                                          const std::vector<FinalLlevado> &finales);
// After it. What would run beside others, or has none of its length left, stays. Gives the ends that made a corner with
// such a wall, and that are to be joined with it once the other one has been.
std::vector<std::pair<engine::Id, int>> LlevaFinales(engine::Document &documento,
                                                     const std::vector<FinalLlevado> &finales,
                                                     const std::vector<engine::Id> &caras);
// How many ends lie open where a step has moved a wall away from them, or one end of it off what it met.
std::size_t FinalesAbiertos(const engine::Document &documento,
                            const std::vector<engine::StepObserver::Touched> &cambios);
