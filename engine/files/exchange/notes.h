// DXF and DWG don't know all values of our records and of the drawing: the rest goes along as extended properties of
// reserved names.
#pragma once

#include "document/document.h"

namespace engine::files {

// With the notes among its properties, and without them again.
DimensionStyle portable(DimensionStyle style);
void restore(DimensionStyle &style);
TextStyle portable(TextStyle style);
void restore(TextStyle &style);

Properties notesOf(const Layout &layout);
void restore(Layout &layout); // from its properties; those are its own again
// Settings and properties of the drawing, as properties of something that every file has.
Properties notesOf(const Document &document);
int statedUnit(int unit); // of Settings::realUnits, as DXF and DWG have it; 0: not told
int unitStated(int code);
void restore(Document &document, const Properties &notes);
// Whether those notes list this block among the external references. Others must not take it for one: they would leave
// out what it holds.
bool listsReference(const Properties &notes, const QString &block);

// Entities that others hold together. The drawing has them among its properties.
struct EntityGroup {
    QString name{}, description{};
    bool selectable = true;
    std::vector<Id> members{};
};
std::vector<EntityGroup> groupsOf(const Document &document); // without what has been erased since
void setGroups(Document &document, const std::vector<EntityGroup> &groups);

// Codes of others, as dxf/others_codes.h keeps them: never among the extended data.
inline const QString asItCame = "VARKO:ORIGINAL";
// Named views, axes and page set-ups, for which we have no use.
inline const QString unusedOfOthers = "VARKO:UNUSED";
// When the model gets another unit, so do lengths in those views and in the settings of others.
void scaleWhatOthersSaid(Properties &ofDrawing, double factor);

// Others want a paper layout and a standard style in every file. These notes mark one that the drawing does not have.
Properties notesOfMissing();
bool onlyForOthers(const Properties &notes);
// A name that they do not allow. Taken out again, it is empty for all others.
void noteName(Properties &properties, const QString &name);
QString extractName(Properties &properties);

} // namespace engine::files
