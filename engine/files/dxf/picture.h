// The ready-made picture that a file holds of an entity which only another program knows.
#pragma once

#include "files/dxf/object.h"

namespace engine::files::dxf {

// Lines, filled corners and texts that look like it; each begins with what `common` holds, and only the first has its
// handle. The page is that of the texts in it.
std::vector<Object> pictureOf(const QByteArray &graphics, const Object &common, int codePage);
std::vector<Object> pictureOf(const Object &entity, int codePage); // from the graphics among its groups

} // namespace engine::files::dxf
