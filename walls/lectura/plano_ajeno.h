// What plain lines mean in the plans of other offices, where a room has no walls of ours around it.
#pragma once

#include "document/document.h"

inline constexpr double Roce = 0.02; // metres: what lies so close touches

// A line of the plan's grid: it goes on beyond the walls that it crosses, and parts no room.
bool EsEje(const engine::Document &documento, const engine::Entity &entidad);

bool EsPlano(const engine::Document &documento, const engine::Block &bloque); // too large for a single thing
// The closed figures of a block, or the one that its lines make. None of a whole plan.
std::vector<engine::Shape> FigurasDe(const engine::Document &documento, const engine::Insert &insercion);
// The four-sided one that a line makes with three others, told by the oldest of them only.
std::optional<engine::Polyline> FiguraConOtras(const engine::Document &documento, const engine::Entity &linea);

// What closes the gap of a door or a window on both faces of its wall, whatever else its block shows.
std::vector<engine::Line> CierresDe(const engine::Document &documento, const engine::Insert &insercion);
std::vector<engine::Line> CierresDe(const engine::Document &documento, const engine::Arc &hoja); // a door's swing
bool EsPuerta(const engine::Document &documento, const engine::Entity &entidad); // that swing, or its leaf
