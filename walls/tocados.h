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
// An end that is parted from what it meets before a step of the window, and joined where it lies then.
struct FinalSuelto {
    engine::Id cara;
    int extremo;
    enum { SuFinal, SuMuro, LoQueEncuentra } queda; // alone the step would only pull its wall aside
};
std::vector<FinalSuelto> FinalesSueltos(const engine::Document &documento,
                                        const std::function<bool(engine::Point)> &dentro,
                                        std::span<const engine::Id> ids, engine::Point paso);
void Suelta(engine::Document &documento, const FinalSuelto &final);
// A room that slides along the wall behind it leaves that whole: what lies between its partitions stays, if the wall
// runs on beyond both, and as far as the room goes.
std::set<engine::Id> QuedanDetras(const engine::Document &documento, std::span<const engine::Id> ids,
                                  engine::Point paso);
