// The ready-made picture that a file holds of an entity which only another program knows.
#pragma once

#include "files/dxf/object.h"

namespace engine::files::dwg {

// Lines, filled corners and texts that look like it; each begins with what `common` holds, and only the first has its
// handle.
std::vector<dxf::Object> pictureOf(const QByteArray &graphics, const dxf::Object &common, int codePage);

} // namespace engine::files::dwg
