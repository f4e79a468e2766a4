#include "codigos_vkd.h"

using namespace engine;

namespace vkd {
namespace {

struct Par {
    int codigo, propio;
};
constexpr Par colores[] = {{0, 7},     {8, 1},   {14, 221},  {62, 2},  {68, 96},  {71, 3},    {117, 5}, {121, 150},
                           {153, 140}, {156, 4}, {184, 214}, {192, 6}, {230, 25}, {241, 250}, {247, 8}, {252, 9}};

// Of each line type the drawing's own, and a fixed one that looks like it.
struct Linea {
    LinetypeCode propia, fija;
};
constexpr Linea lineas[] = {{0, 0}, {104, 2}, {103, 1}, {110, 3}, {115, 0}};

} // namespace

Color ColorDeCodigoAntiguo(std::uint8_t codigo) {
    const auto par = std::ranges::find(colores, codigo, &Par::codigo);
    return static_cast<Color>(par == std::end(colores) ? codigo : par->propio);
}

std::uint8_t LegacyColourIndex(const Document &documento, Color color, LayerId capa) {
    if (color == colorByLayer)
        if (const Layer *suya = documento.layers().find(capa)) color = suya->color;
    const auto par = std::ranges::find(colores, color, &Par::propio);
    return static_cast<std::uint8_t>(par == std::end(colores) ? color : par->codigo);
}

LinetypeCode TipoLineaDeCodigoAntiguo(const Document &documento, std::uint8_t codigo) {
    if (codigo == 0 || codigo >= std::size(lineas)) return linetypeContinuous;
    const auto [propia, fija] = lineas[codigo];
    return documento.linetypes().find(RecordId<Linetype>{static_cast<std::uint32_t>(propia - linetypeOwn)}) ? propia
                                                                                                            : fija;
}

std::uint8_t LegacyLineTypeIndex(LinetypeCode linea) {
    switch (linea) {
    case linetypeContinuous:
    case linetypeByLayer:
    case linetypeByBlock:
        return 0;
    case 2:
    case 104:
        return 1;
    case 3:
    case 110:
        return 3;
    case 115:
        return 4;
    }
    return 2;
}

double AnchoFuenteAntigua(int fuente, bool enBloque) {
    static constexpr double anchos[] = {2, 2.5, 2, 2.5, 2.85, 2.8, 2.82};
    if (fuente >= 1 && fuente <= int(std::size(anchos))) return anchos[fuente - 1];
    return enBloque ? 1 : 2;
}

} // namespace vkd
