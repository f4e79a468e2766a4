// Closed figures: their fill, the zones that hide what lies below them, holes in hatches, and outlines as polylines.
#pragma once

#include "document/document.h"

#include <span>

// Of a figure that hides what lies below: in the background's colour, or in the settings' colour while zones are shown.
engine::Fill RellenoZonaBorrado();
// Filled by the user so that it is meant as such a zone.
bool EsRellenoZonaBorrado(const engine::Entity &entity);

// Cuts the loops out of all hatches around them that can be edited, but for one. Tells which hatches they were; one of
// which nothing is left goes.
std::vector<engine::Id> AbreHuecosTramas(engine::Document &document, std::span<const engine::Loop> holes,
                                         engine::Id except = {});
// Cuts an erase zone of the user's out of the hatches. They lose their outline, which would frame the zone.
void RecortaTramas(engine::Document &document, std::span<const engine::Loop> zone, engine::Id except = {});

// The area that a hatch fills.
double SuperficieTrama(std::span<const engine::Loop> loops);

// Circle, ellipse and rectangle, and an arc closed by its chord, as one closed polyline; none for other shapes.
std::optional<engine::Polyline> ContornoDeFigura(const engine::Shape &figure);
