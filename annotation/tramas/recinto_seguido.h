// Where a room is after its walls have changed: the faces around it lead there, also when its middle is elsewhere.
#pragma once

#include "tramas/contorno_elegido.h"
#include "tramas/piezas_trama.h"

// Where it may lie at one room and another: in the middle of each stretch between the walls that cross it.
std::vector<engine::Point> MediosDe(const engine::Document &documento, engine::Id cara);
std::vector<engine::Id> CarasAlrededor(const engine::Document &documento, const Pieza &recinto);
// None where another wall was laid along the face: behind it is the inside of that one.
std::optional<Contorno> RecintoJunto(const engine::Document &documento, engine::Id cara, engine::Point aqui);
std::vector<Contorno> RecintosDe(const engine::Document &documento, const std::vector<engine::Id> &caras,
                                 bool porFuera = false);
// Those on walls that were not there before.
std::vector<Contorno> RecintosNuevos(const engine::Document &documento, const engine::Box &alli,
                                     const engine::Document &antes);

double AreaDe(const Contorno &recinto); // with what stands in it
double AreaComun(const Contorno &recinto, const engine::Loop &otro);
// Those of several that it was not the greater part of, nor lies in whole, and the next room, to which a face has gone
// over.
void QuitaAjenos(std::vector<Contorno> &recintos, const Pieza &era, const engine::Document &antes,
                 const engine::Document &ahora);
