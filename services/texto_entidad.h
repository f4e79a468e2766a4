// Texts, whether they have one line or several.
#pragma once

#include "caras_muro.h"

// What the entity says. Null: it is no text.
inline const engine::Text *TextoDe(const engine::Entity &entity) {
    const auto *lines = entity.as<engine::MultilineText>();
    return lines ? &lines->text : entity.as<engine::Text>();
}

// Whether it belongs to the title block of its sheet.
inline void PonEnCajetin(engine::Entity &text, bool belongs) {
    if (text.properties().has(etiqueta::EnCajetin) == belongs) return;
    text.editProperties([belongs](engine::Properties &properties) {
        properties.removeAll(etiqueta::EnCajetin);
        if (belongs) properties.add(etiqueta::EnCajetin, 1);
    });
}
