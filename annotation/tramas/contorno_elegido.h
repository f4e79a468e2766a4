// What a click on a line, a closed figure or a hatch encloses.
#pragma once

#include "document/document.h"

#include <functional>

struct Contorno {
    std::vector<engine::Loop> lazos{};
    engine::Id trama{}; // the hatch that was picked
};
// Of a line or the face of a wall: the room on its side, across its doors. None when nothing closes; changes nothing.
std::optional<Contorno> ContornoElegido(const engine::Document &documento, engine::Id lado, double holgura);

// Asks for it. None: the user ends it. Without loops: nothing closes there.
class TForm1;
using MuestraContorno = std::function<std::vector<engine::Entity>(Contorno)>; // drawn before the click
std::optional<Contorno> PideRecinto(TForm1 &dibujo, const MuestraContorno &muestra);
std::optional<Contorno> PidePuntos(TForm1 &dibujo); // its corners, one by one

engine::Loop Lazo(const engine::Polyline &contorno);
