// Doors, windows and pillars on hidden layers: nobody can select them, but they belong to their walls.
#pragma once

#include "document/steps.h"

// That may be changed; only those at a box when one is given. Where the jambs are hidden with it, as those of a window
// that a reform replaces, it is theirs.
std::vector<engine::EntityPtr> InsercionesOcultas(const engine::Document &documento, const engine::Box &aqui = {});
std::vector<engine::EntityPtr> CarasOcultas(const engine::Document &documento); // of walls, on locked layers too
// With those that stand in what is selected, and with the gaps, doors and windows of selected walls: the window that
// took a wall may have left a leaf out, or have caught a jamb of another one.
std::vector<engine::Id> ConOcultos(const engine::Document &documento, std::vector<engine::Id> ids);
// The same for what is erased: selected jambs without joinery don't stay alone where the wall on one side goes.
std::vector<engine::Id> ParaBorrar(const engine::Document &documento, const std::vector<engine::Id> &elegidas);
// The same for what leaves its place: what closes a step between walls that don't end quite opposite is a part of their
// joint, and goes only with all of them; a face without length at the jamb of an opening goes with that.
std::vector<engine::Id> ParaLlevar(const engine::Document &documento, std::vector<engine::Id> ids);
// They go where a step has moved their jambs.
void LlevaOcultas(engine::Document &documento, const std::vector<engine::StepObserver::Touched> &cambios);
