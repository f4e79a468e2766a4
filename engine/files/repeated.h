// Tags, names of rooms, fills and the like stand on many entities: while a file is read, those that say the same share
// it.
#pragma once

#include "document/entity.h"

namespace engine::files {

QString repeated(const QString &text);
void shareFill(Shape &shape); // with the entity read before; neighbours are mostly filled alike

} // namespace engine::files
