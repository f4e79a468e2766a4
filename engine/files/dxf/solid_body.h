// The body of a 3D solid or region: records of text, each letter turned into another one.
#pragma once

#include "files/dxf/object.h"

namespace engine::files::dxf {

// False, and nothing happens, when its form is unknown or can't follow: a solid keeps its proportions.
bool moveBody(Object &solid, const Transform &by);

} // namespace engine::files::dxf
