// Second points that are measured or marked.
#pragma once

#include "view/drawing_view.h"

// They lie where the marker is, also in ortho mode, as what is carried does.
inline engine::PointPrompt HastaMarca(engine::PointPrompt como) {
    como.toMarker = true;
    return como;
}
