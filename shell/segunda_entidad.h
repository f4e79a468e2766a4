// The second of two entities that belong together. The first one stays marked meanwhile; when an undo takes it back,
// the question ends.
#pragma once

#include "ventana_dibujo.h"

#include <QScopeGuard>

inline std::optional<engine::Picked> PideSegundaEntidad(const TForm1 &dibujo, engine::Id primera,
                                                        engine::EntityPrompt pregunta) {
    engine::DrawingView &vista = *dibujo.MotorDibujo;
    const auto sigueAhi = [&vista, primera] { return vista.document().find(primera) != nullptr; };
    QObject oyente;
    QObject::connect(&dibujo, &TForm1::deshecho, &oyente, [&] {
        if (!sigueAhi()) vista.interrupt();
    });
    if (pregunta.preview)
        pregunta.preview = [sigueAhi, previa = std::move(pregunta.preview)](const engine::Picked &otra) {
            return sigueAhi() ? previa(otra) : std::vector<engine::Entity>{};
        };
    const auto sinResalte = qScopeGuard([&vista] { vista.setHighlight({}); });
    vista.setHighlight(std::array{primera});
    const auto segunda = vista.askEntity(pregunta);
    return sigueAhi() ? segunda : std::nullopt;
}
