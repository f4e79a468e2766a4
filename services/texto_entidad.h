// The text that an entity shows, whether it has one line or several.
#pragma once

#include "document/entity.h"

inline const engine::Text *TextoDe(const engine::Entity &entity) { // null: it is no text
    const auto *lines = entity.as<engine::MultilineText>();
    return lines ? &lines->text : entity.as<engine::Text>();
}
