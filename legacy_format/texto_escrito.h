// Texts as records of older drawings.
#pragma once

#include "document/document.h"
#include "registros_vkd.h"

namespace vkd {

// Without colour and layer; it has no letters when there is nothing to write.
Texto EscribeTexto(const engine::Document &documento, const engine::Text &texto, bool enBloque);

// The number of a font for which a text style stands.
int MapShxFontName(const engine::Document &documento, const QString &fuente);

} // namespace vkd
