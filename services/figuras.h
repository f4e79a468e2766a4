// Closed figures: their fill, the zones that hide what lies below them, holes in hatches, and outlines as polylines.
#pragma once

#include "document/document.h"

// Of a figure that hides what lies below: in the background's colour, or in the settings' colour while zones are shown.
engine::Fill RellenoZonaBorrado();
// Filled by the user so that it is meant as such a zone.
bool EsRellenoZonaBorrado(const engine::Entity &entity);

// Cuts the outline out of all hatches around it that can be edited. `placed`: where the outline's block lies.
void AbreHuecosTramas(engine::Document &document, const engine::Polyline &outline,
                      const engine::Transform &placed = {});

// Circle, ellipse and rectangle, and an arc closed by its chord, as one closed polyline; none for other shapes.
std::optional<engine::Polyline> ContornoDeFigura(const engine::Shape &figure);
