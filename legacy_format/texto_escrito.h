// Writes texts as records of older drawings.
#pragma once

#include "document/document.h"
#include "registros_vkd.h"

namespace vkd {

enum class ClaseTexto : std::uint8_t { Dibujo, Atributo, Bloque };

// The record of a text, without colour and layer. It has no letters when there is nothing to write.
Texto EscribeTexto(const engine::Document &documento, const engine::Text &texto, ClaseTexto clase);

} // namespace vkd
