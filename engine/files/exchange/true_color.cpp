/*
 * Swaps exact colours for the nearest in the palette and keeps the exact one as a text property,
 * which counts only while the palette colour in use is still the nearest to it.
 */
#include "files/exchange/true_color.h"

namespace engine::files {

// By the squares of the differences in red, green and blue.
Color nearestColor(std::uint32_t rgb) {
    const Palette &palette = defaultPalette();
    const auto far = [&](std::uint32_t other) {
        int sum = 0;
        for (const int shift : {0, 8, 16}) {
            const int difference = int(rgb >> shift & 255) - int(other >> shift & 255);
            sum += difference * difference;
        }
        return sum;
    };
    // Entry 0 is left out; of entries equally near, the first wins.
    return Color(std::min_element(palette.begin() + 1, palette.end(),
                                  [&](std::uint32_t a, std::uint32_t b) { return far(a) < far(b); }) -
                 palette.begin());
}

Color storeExact(ExactColor color, Properties &in) {
    // 0xFF8000 beside 7 is kept as "FF8000 7"; exactIn() splits it at the space.
    in.add(exactColor, QString::number(color.rgb, 16).toUpper() + ' ' + QString::number(color.beside));
    return nearestColor(color.rgb);
}

std::optional<ExactColor> exactIn(const Properties &properties, Color ours) {
    const Property *kept = properties.find(exactColor);
    if (!kept) return {};
    const QString text = kept->text();
    const ExactColor color{text.section(' ', 0, 0).toUInt(nullptr, 16), Color(text.section(' ', 1).toInt())};
    return nearestColor(color.rgb) == ours ? std::optional(color) : std::nullopt;
}

} // namespace engine::files
