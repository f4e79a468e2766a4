// Entities as DXF and DWG know them. What only we know goes along as extended properties of reserved names, and further
// entities show others what it looks like; reading takes both back.
#pragma once

#include "document/document.h"

namespace engine::files {

// In draw order. The one with the entity's id is the entity itself; the others have none. No rectangle, no text along
// an arc and no closed shape with a fill is among them; texts have a height. unitsPerMm: what a millimetre on paper is,
// for all that has its size there.
std::vector<Entity> portable(const Document &document, const Entity &entity, double unitsPerMm);

// Extended property of entities that only this program shows; reading removes it.
inline const QString invisibleElsewhere = "VARKO:HIDDEN";
// Not to be shown by others: to be marked so in the file.
bool invisible(const Entity &portable);

// Makes the entity again what it was. False for one that is not to be kept: it only showed what another looks like, or
// another program has hidden it.
bool restore(Entity &entity, bool hidden = false);

// A paper millimetre in drawing units, by the space's print settings or the model's.
double unitsPerMm(const Document &document, SpaceId space);

} // namespace engine::files
