// How the tools get what they need: the value that is known, or the user's answer.
#pragma once

#include "view/tools.h"

namespace engine::tools {

inline std::optional<Point> get(DrawingView &view, const Given<Point> &given, PointPrompt how = {}) {
    if (given.value) {
        view.document().changeSettings([&](Settings &settings) { settings.lastPoint = *given.value; });
        return given.value;
    }
    how.prompt = given.prompt;
    return view.askPoint(how);
}

inline Id refuse(DrawingView &view) {
    view.refuse();
    return {};
}

// An entity that is only shown.
inline Entity shown(Shape shape) {
    Entity entity;
    entity.shape = std::move(shape);
    return entity;
}

} // namespace engine::tools
