// The numbers by which older drawings name colours and line types.
#pragma once

#include "document/document.h"

namespace vkd {

engine::Color ColorDeCodigoAntiguo(std::uint8_t codigo);
std::uint8_t LegacyColourIndex(const engine::Document &documento, engine::Color color, engine::LayerId capa);

engine::LinetypeCode TipoLineaDeCodigoAntiguo(std::uint8_t codigo);
std::uint8_t LegacyLineTypeIndex(engine::LinetypeCode linea);

// The fonts that the older program brought along, from number 1 on; those of a file come after them.
inline constexpr std::array fuentesAntiguas{"Arial",           "Courier New",      "Courier New", "Times New Roman",
                                            "Times New Roman", "Monotype Corsiva", "Arial"};
inline constexpr int fuenteCursiva = 5;
// How wide the letters of a font are, for the width that a text record gives.
double AnchoFuenteAntigua(int fuente, bool enBloque);

} // namespace vkd
