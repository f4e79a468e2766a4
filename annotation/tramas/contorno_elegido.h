// What a click on a line, a closed figure or a hatch encloses.
#pragma once

#include "document/document.h"

struct Contorno {
    std::vector<engine::Loop> lazos{};
    engine::Id trama{}; // the hatch that was picked
};
// Of a line or the face of a wall: the room on its side, across its doors. None when nothing closes; changes nothing.
std::optional<Contorno> ContornoElegido(const engine::Document &documento, engine::Id lado, double holgura);

engine::Loop Lazo(const engine::Polyline &contorno);
