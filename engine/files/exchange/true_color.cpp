#include "files/exchange/true_color.h"

namespace engine::files {

// Of the first 255, by the eye of an adding machine: good enough for a colour that is none of ours.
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
    return Color(std::min_element(palette.begin() + 1, palette.end(),
                                  [&](std::uint32_t a, std::uint32_t b) { return far(a) < far(b); }) -
                 palette.begin());
}

} // namespace engine::files
