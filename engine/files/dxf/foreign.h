// Entities that we only keep: their groups, written again as they were.
#pragma once

#include "files/dxf/reading.h"

namespace engine::files::dxf {

// The caller adds the lines that show it. Its data are its own groups, and those of the vertices that follow it.
Foreign foreign(const Object &object, const Reading &reading);
void addPart(Foreign &to, const Object &part, const Reading &reading);

// The property of an arrow of others that names the text or block at its end.
inline const QString noteOf = "NOTE";

// The objects again, when a drawing of release 2000 can hold them without what they referred to; else none.
std::vector<Object> objectsOf(const Foreign &foreign);

} // namespace engine::files::dxf
