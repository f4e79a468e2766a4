// The window in which ESTIRA looks for corners.
#pragma once

#include "cara.h"
#include "document/document.h"

#include <functional>
#include <span>

// Whether a wall gets there, also where it goes on in line past partitions and openings.
bool LlegaA(const engine::Document &documento, const Muro &muro, const std::function<bool(engine::Point)> &alli);
// Whether one of its two ends lies there with both faces, as far as it goes.
bool TomaUnFinal(const engine::Document &documento, const Muro &muro, const std::function<bool(engine::Point)> &alli);
// A wall along the window's edge and a corner on it go or stay as a whole, as their middle does; a pillar takes its
// covering along. Faces alone get theirs thicker.
engine::Box SinPartirMuros(const engine::Document &documento, engine::Box ventana, const engine::Transform &derecha);
// What the user's window took and can't go by itself, and what he can do instead. Empty: nothing of that kind.
QString PorqueQueda(const engine::Document &documento, const engine::Box &pedida, const engine::Transform &derecha);
// What goes on in line behind a wall that crosses one of which the window takes a face alone: it stays as thick as it
// is.
std::vector<engine::Id> TrasCruces(const engine::Document &documento, std::span<const engine::Id> ids,
                                   const std::function<bool(engine::Point)> &dentro);
// Where walls end that stay: at the jambs of empty openings that the user's own window leaves out, though the one that
// parts no walls may take them in, and at ends in the open and such jambs that this one would part.
std::vector<engine::Point> FinalesQuietos(const engine::Document &documento, const engine::Box &pedida,
                                          const engine::Box &ventana, const std::vector<engine::Id> &ids,
                                          const engine::Transform &derecha);
// Where walls along the step end at pillars that stay, of which the window has taken no more than an edge: they stay,
// too.
std::vector<engine::Point> FinalesEnPilares(const engine::Document &documento, std::span<const engine::Id> ids,
                                            const std::function<bool(engine::Point)> &dentro, engine::Point paso);
// Without a wall on its edge that goes on outside, and that the step would turn: the user's own window took only one of
// its faces, and others whole.
engine::Box SinTorcer(const engine::Document &documento, const engine::Box &pedida, const engine::Box &ventana,
                      const engine::Transform &derecha, engine::Point paso);
// The window with the rest of the walls across the step that have one end in it and less than a quarter of their length
// outside: they go whole, unless it would take in more than those. So does a front up to the wall between two houses,
// which takes the end of that along. `quietas` gets the ends of others that lie in it, and stay.
engine::Box ConEnteros(const engine::Document &documento, const engine::Box &ventana, const engine::Transform &derecha,
                       engine::Point paso, std::vector<engine::Point> &quietas);
