// Texts as records of older drawings.
#pragma once

#include "document/document.h"
#include "registros_vkd.h"

namespace vkd {

enum class ClaseTexto : std::uint8_t { Dibujo, Atributo, Bloque };

// Without colour and layer; it has no letters when there is nothing to write.
Texto EscribeTexto(const engine::Document &documento, const engine::Text &texto, ClaseTexto clase);

// The number of a font for which a text style stands.
int MapShxFontName(const engine::Document &documento, const QString &fuente);

} // namespace vkd
