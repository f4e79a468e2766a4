// Others say more of a record, a sheet or a viewport than we keep. What would go back to them otherwise than it came is
// kept as it was, and written again in place of ours for as long as ours stays the same.
#pragma once

#include "files/dxf/reading.h"

namespace engine::files::dxf {

bool saysMore(const Object &entity); // of all others we keep what there is

// `ours`: what we write of that object now that it is read.
void keepAsItCame(const Object &object, const Object &ours, const Reading &reading, Properties &in);
void giveBack(const Properties &kept, Object &ours);

// Views, axes and page set-ups go back whole.
struct Unused {
    QString name;
    Properties said; // for giveBack
};
void keepUnused(const Object &object, const Reading &reading, Properties &in);
std::vector<Unused> unusedOf(const Document &document, const char *type);

// The same for the header's variables; the drawing has them among its properties. Those of dimensions hold as long as
// the current style, here as we write it, stays the same.
void keepHeader(const Object &header, const Object &ours, const Object &dimensionStyle, const Reading &reading,
                Properties &in);
void giveBackHeader(const Properties &kept, const Object &dimensionStyle, Object &ours);

} // namespace engine::files::dxf
