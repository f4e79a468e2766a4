// The second of two entities that belong together: the first one stays marked meanwhile.
#pragma once

#include "view/drawing_view.h"

#include <QScopeGuard>

inline std::optional<engine::Picked> PideSegundaEntidad(engine::DrawingView &vista, engine::Id primera,
                                                        const engine::EntityPrompt &pregunta) {
    const auto sinResalte = qScopeGuard([&vista] { vista.setHighlight({}); });
    vista.setHighlight(std::array{primera});
    return vista.askEntity(pregunta);
}
