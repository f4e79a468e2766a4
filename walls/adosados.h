// Walls that lie side by side, such as one with its lining: each meets the others by itself.
#pragma once

#include "acaban_en_movido.h"

// Those that come at once do so one after the other, as when they are drawn. Who waits for its turn stands apart.
void UnoTrasOtro(engine::Document &documento, const std::vector<engine::Id> &caras,
                 const std::function<void(const std::vector<engine::Id> &)> &llegan);

// Of those that end at one that goes, the first does so as if it were alone: the others stand apart until then.
Muros ApartaAdosados(engine::Document &documento, std::vector<FinalLlevado> &finales);
void VuelvenAdosados(engine::Document &documento, const Muros &apartados); // to where their ends are now
