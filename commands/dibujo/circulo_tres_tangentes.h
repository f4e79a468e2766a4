// The circle that touches three lines which the user picks.
#pragma once

#include "view/drawing_view.h"

std::optional<engine::Circle> PideCirculoTresTangentes(engine::DrawingView &vista);
