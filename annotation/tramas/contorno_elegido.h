// The outline that the user gives: a room, a closed figure or a hatch with one click, walls, or corners one by one.
#pragma once

#include "lectura/partes.h"

#include <functional>

class TForm1;

struct Contorno {
    std::vector<engine::Loop> lazos{};
    engine::Id trama{}; // the hatch that was picked
};
engine::Loop Lazo(const engine::Polyline &contorno);

// A click on the outline, or anywhere within; `vistaPrevia` is drawn before it. None: the user ends it. Without loops:
// nothing closes there. `paredes`: in a room with a hatch its walls count, not the hatch.
using VistaPreviaContorno = std::function<std::vector<engine::Entity>(Contorno)>;
std::optional<Contorno> PideRecinto(TForm1 &dibujo, const VistaPreviaContorno &vistaPrevia, bool paredes = false);
std::optional<Contorno> PidePuntos(TForm1 &dibujo); // its corners, one by one
// The walls that the user selects, and the openings in them. None: he selects nothing. Without parts: one of
// them has lost its other face, which is marked, and he is told.
std::optional<PartesMuros> SeleccionaPartesMuro(TForm1 &dibujo);

// The room of walls in which a point lies, or else the figure of other lines. Ends count as one when they are no
// farther apart than `holgura`.
std::optional<engine::Polyline> ContornoAlrededor(const engine::Document &documento, engine::Point punto,
                                                  double holgura, bool deMuros = true);

// Two ways to show an outline. What lies within stays in view.
std::vector<engine::Entity> Borde(Contorno contorno);
std::vector<engine::Entity> Rayado(Contorno contorno, engine::Color color);
