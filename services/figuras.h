// Closed figures: their fill, the zones that hide what lies below them, holes in hatches, and outlines as polylines.
#pragma once

#include "document/document.h"

#include <span>

// Of a figure that hides what lies below: in the background's colour, or in the settings' colour while zones are shown.
engine::Fill RellenoZonaBorrado();
// Filled by the user so that it is meant as such a zone.
bool EsRellenoZonaBorrado(const engine::Entity &entity);

// Cuts the loops out of all hatches around them that can be edited, but for one. Tells which hatches they were.
std::vector<engine::Id> AbreHuecosTramas(engine::Document &document, std::span<const engine::Loop> holes,
                                         engine::Id except = {});

// What a hatch fills, as exactly in any unit.
double SuperficieTrama(std::span<const engine::Loop> loops);

// Hatches that differ in nothing but what they fill.
bool SeVenIguales(const engine::Entity &una, const engine::Entity &otra);

// As far from the outline of a room, and from what stands in it, as a few tries find it.
engine::Point EnMedio(const std::vector<engine::Loop> &lazos);

// Circle, ellipse and rectangle, and an arc closed by its chord, as one closed polyline; none for other shapes.
std::optional<engine::Polyline> ContornoDeFigura(const engine::Shape &figure);

// Out of what was selected: a sheet's windows with the frames that clip them, by which they are picked.
void QuitaVentanas(const engine::Document &document, std::vector<engine::Id> &ids);
