// Lines and circles that touch others, and bisectors.
#pragma once

#include "document/entity.h"

engine::Point ExtremoLejano(const engine::Line &linea, engine::Point punto); // the end farther from the point

// Two points of the line that halves the angle between the far ends of two lines: where it crosses the line between
// their near ends, or the corner that they share, and that between their far ends. None for parallel lines.
std::optional<std::pair<engine::Point, engine::Point>> BisectrizDosLineas(const engine::Line &a, const engine::Line &b);

// The circle that touches three lines, inside the angles towards their far ends; none when two of its bisectors or all
// the lines are parallel, or when they all meet in one point.
std::optional<engine::Circle> CirculoTresTangentes(const engine::Line &a, const engine::Line &b, const engine::Line &c);

// The two lines that touch both circles; none when these meet. Inner ones cross between them.
enum class Tangentes { Interiores, Exteriores };
std::vector<engine::Line> TangentesDosCirculos(engine::Circle a, engine::Circle b, Tangentes cuales);
