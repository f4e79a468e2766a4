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

// The one of these that looks most like a line type of the drawing's own.
std::uint8_t parecida(const Linetype &linea) {
    int puntos = 0, trazos = 0;
    double corto = 1e300, largo = 0;
    for (const Linetype::Element &elemento : linea.elements) {
        puntos += elemento.length == 0;
        if (elemento.length <= 0) continue;
        ++trazos;
        corto = std::min(corto, elemento.length);
        largo = std::max(largo, elemento.length);
    }
    if (trazos == 0) return puntos ? 1 : 0;
    if (puntos == 0 && largo < 1.5 * corto) return 2;
    return puntos + trazos > 2 ? 4 : 3;
}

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

LinetypeCode TipoLineaDeCodigoAntiguo(std::uint8_t codigo) {
    return codigo < std::size(lineas) ? lineas[codigo] : linetypeContinuous;
}

std::uint8_t LegacyLineTypeIndex(const Document &documento, LinetypeCode linea, LayerId capa) {
    if (linea == linetypeByLayer)
        if (const Layer *suya = documento.layers().find(capa)) linea = suya->linetype;
    if (linea > linetypeOwn) {
        const Linetype *propia =
            documento.linetypes().find(RecordId<Linetype>{static_cast<std::uint32_t>(linea - linetypeOwn)});
        return propia ? parecida(*propia) : 0;
    }
    const auto fija = std::ranges::find(lineas, linea);
    return static_cast<std::uint8_t>(fija == std::end(lineas) ? 0 : fija - lineas);
}

double AnchoFuenteAntigua(int fuente, bool enBloque) {
    static constexpr double anchos[] = {2, 2.5, 2, 2.5, 2.85, 2.8, 2.82};
    if (fuente >= 1 && fuente <= int(std::size(anchos))) return anchos[fuente - 1];
    return enBloque ? 1 : 2;
}

} // namespace vkd
