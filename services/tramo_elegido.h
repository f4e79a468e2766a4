// The straight side or the arc that the user points at: of a plain entity, a polyline or what a block holds; on a sheet
// also of what its windows show.
#pragma once

#include "view/drawing_view.h"

enum class Tramo { Recto, Curvo };
struct TramoElegido {
    engine::Shape forma; // a line; an arc or a circle
    engine::Point punto; // where it was picked
};
std::optional<engine::Shape> TramoEn(const engine::DrawingView &view, engine::Point at, Tramo kind);
// `marked`: shown meanwhile, as what was picked before it.
std::optional<TramoElegido> PideTramo(engine::DrawingView &view, const QString &prompt, Tramo kind,
                                      const std::vector<engine::Entity> &marked = {});
