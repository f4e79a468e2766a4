// Entities as DXF and DWG know them. What only we know goes along as extended properties of reserved names, and further
// entities show others what it looks like; reading takes both back.
#pragma once

#include "document/document.h"

namespace engine::files {

// In draw order. The one with the entity's id is the entity itself; the others have none. No rectangle, no text along
// an arc and no closed shape with a fill is among them; texts have a height. unitsPerMm: what a millimetre on paper is,
// for all that has its size there.
std::vector<Entity> portable(const Document &document, const Entity &entity, double unitsPerMm);

// Not to be shown by others: to be marked so in the file.
bool invisible(const Entity &portable);

// Makes the entity again what it was. False for one that is not to be kept: it only showed what another looks like, or
// another program has hidden it.
bool restore(Entity &entity, bool hidden = false);

// The same for what styles and layouts have beyond what they know there.
DimensionStyle portable(DimensionStyle style);
void restore(DimensionStyle &style);
TextStyle portable(TextStyle style);
void restore(TextStyle &style);
// The family of a font file, and the file of a family; .shx files are both.
QString fontFrom(const QString &file);
QString fontTo(const QString &family);
Properties notesOf(const Layout &layout);
void restore(Layout &layout); // from its properties; those are its own again
// What others want in a file though the drawing has none: a paper layout, a standard style.
Properties notesOfMissing();
bool onlyForOthers(const Properties &notes);
// A name that they do not allow. Taken out again, it is empty for all others.
void noteName(Properties &properties, const QString &name);
QString takeName(Properties &properties);

// Settings and properties of the drawing, as properties of something that every file has.
Properties notesOf(const Document &document);
void restore(Document &document, const Properties &notes);

// Of the space's layout, or the model's.
double unitsPerMm(const Document &document, SpaceId space);

} // namespace engine::files
