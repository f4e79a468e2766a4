/*
 * Translates colours and line types between the numbers of older drawings and those of the engine,
 * by small tables searched in both directions, and gives the letter width of a font number.
 */
#include "codigos_vkd.h"

using namespace engine;

namespace vkd {
namespace {

struct Par {
    int codigo, propio;
};
constexpr Par colores[] = {{0, 7},     {8, 1},   {14, 221},  {62, 2},  {68, 96},  {71, 3},    {117, 5}, {121, 150},
                           {153, 140}, {156, 4}, {184, 214}, {192, 6}, {230, 25}, {241, 250}, {247, 8}, {252, 9}};

constexpr LinetypeCode lineas[] = {linetypeContinuous, 2, 1, 3, 4}; // dots, dashes, a dot or two between dashes

} // namespace

Color ColorDeCodigoAntiguo(std::uint8_t codigo) {
    // A number that the table lacks goes through unchanged: 192 becomes 6, while 200 stays 200.
    const auto par = std::ranges::find(colores, codigo, &Par::codigo);
    return static_cast<Color>(par == std::end(colores) ? codigo : par->propio);
}

std::uint8_t LegacyColourIndex(const Document &documento, Color color, LayerId capa) {
    // If the layer is not found, the colour goes on to the table as it is.
    if (color == colorByLayer)
        if (const Layer *suya = documento.layers().find(capa)) color = suya->color;
    const auto par = std::ranges::find(colores, color, &Par::propio);
    return static_cast<std::uint8_t>(par == std::end(colores) ? color : par->codigo);
}

LinetypeCode TipoLineaDeCodigoAntiguo(std::uint8_t codigo) {
    // The place in the table is the older number, so 1 gives line type 2.
    return codigo < std::size(lineas) ? lineas[codigo] : linetypeContinuous;
}

std::uint8_t LegacyLineTypeIndex(LinetypeCode linea) {
    if (linea == linetypeByLayer || linea == linetypeByBlock) return 0;
    const auto conocida = std::ranges::find(lineas, linea);
    return static_cast<std::uint8_t>(conocida == std::end(lineas) ? 2 : conocida - lineas); // others become dashes
}

double AnchoFuenteAntigua(int fuente, bool enBloque) {
    static constexpr double anchos[] = {2, 2.5, 2, 2.5, 2.85, 2.8, 2.82};
    // Fonts count from 1: number 5 takes anchos[4], 2.85.
    if (fuente >= 1 && fuente <= int(std::size(anchos))) return anchos[fuente - 1];
    return enBloque ? 1 : 2;
}

} // namespace vkd
