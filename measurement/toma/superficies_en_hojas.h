// An area that was measured through the window of a sheet, and may stand in a table there, tells that of its room, also
// when the room is elsewhere now.
#pragma once

#include "espera.h"
#include "superficies_al_dia.h"
#include "tramas/contorno_elegido.h"

// Where on the paper it was measured. None in the model.
engine::Properties PuntoEnVentana(const Contorno &contorno);
void SiguenEnHojas(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios,
                   const engine::Box &zona, SuperficiesAlDia &hecho);

bool DiceArea(const engine::Entity &texto, const std::optional<Contorno> &recinto);
inline const QString esperaFigura = "FIGURA"; // what waits for one; the others do for a room of walls
struct Dicho {
    Alrededor *que; // a room or a figure: it goes on telling of such a one
    Contorno contorno;
};
std::optional<Dicho> LoQueDice(const engine::Entity &texto, const engine::Document &documento,
                               std::initializer_list<engine::Point> donde); // the first that fits
bool Contiene(const std::optional<Contorno> &recinto, engine::Point p);
