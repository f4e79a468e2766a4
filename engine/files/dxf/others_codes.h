// Others say more of a record, a sheet or a viewport than we have a place for. What would go back to them otherwise
// than it came is kept among the properties of what has it, and written again.
#pragma once

#include "files/dxf/reading.h"

namespace engine::files::dxf {

// `ours`: what we write of the same, now that it is read; names and handles don't count.
void storeOthersCodes(const Object &theirs, const Object &ours, const Reading &reading, Properties &in);
// In place of ours as long as those are the same as then; later what we never write goes on behind them.
void addOthersCodes(const Properties &kept, Object &ours);

// Named views, axes and page set-ups, for which we have no use, go back whole.
struct Unused {
    QString name;
    Properties codes; // for addOthersCodes
};
void storeUnused(const Object &theirs, const Reading &reading, Properties &in);
std::vector<Unused> unusedOf(const Document &document, const char *type);

double scaleOf(const DimensionStyle &style); // of its sizes, as it is written
// The header repeats the values of the current dimension style: where it does not, others take theirs instead.
Object variablesOf(const DimensionStyle &current);
// Its variables of how others work; the drawing has them among its properties. Those of dimensions hold as long as the
// current style stays the same.
void storeOthersVariables(const Object &header, const DimensionStyle &current, const Reading &reading, Properties &in);
void addOthersVariables(const Properties &kept, const DimensionStyle &current, Object &header);

} // namespace engine::files::dxf
