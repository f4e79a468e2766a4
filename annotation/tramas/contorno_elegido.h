// The outline that the user gives: a room, a closed figure or a hatch with one click, walls, or corners one by one.
#pragma once

#include "lectura/partes.h"

#include <functional>

struct Contorno {
    std::vector<engine::Loop> lazos{};
    engine::Id trama{}; // the hatch that was picked
};
// The room in which a point lies, with a wall or line no farther away than `alcance`. Ends count as one when they are
// no farther apart than `holgura`.
std::optional<engine::Polyline> ContornoAlrededor(const engine::Document &documento, engine::Point punto,
                                                  double holgura, double alcance);

// Asks for it: a click on its outline, or anywhere within. None: the user ends it. Without loops: nothing closes there.
// `paredes`: in a room with a hatch its walls count, not the hatch.
class TForm1;
using MuestraContorno = std::function<std::vector<engine::Entity>(Contorno)>; // drawn before the click
std::optional<Contorno> PideRecinto(TForm1 &dibujo, const MuestraContorno &muestra, bool paredes = false);
// The walls that the user selects; openings in them when `mochetas`. None: he selects nothing. Without parts: one of
// them has lost its other face, which is marked, and he is told.
std::optional<PartesMuros> SeleccionaPartesMuro(TForm1 &dibujo, bool mochetas);
// To show it: what lies within stays in view.
std::vector<engine::Entity> Borde(Contorno contorno);
std::vector<engine::Entity> Rayado(Contorno contorno, engine::Color color);
std::optional<Contorno> PidePuntos(TForm1 &dibujo); // its corners, one by one

engine::Loop Lazo(const engine::Polyline &contorno);
