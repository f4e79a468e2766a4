// The index palette that CAD drawings share.
#include "document/tables.h"

namespace engine {
namespace {

constexpr std::uint32_t rgb(double red, double green, double blue) {
    return static_cast<std::uint32_t>(red) << 16 | static_cast<std::uint32_t>(green) << 8 |
           static_cast<std::uint32_t>(blue);
}

// 10 to 249: 24 hues in steps of 15°, each in five depths, the odd ones mixed half with white.
std::uint32_t hue(int index) {
    constexpr double depths[] = {255, 165, 127, 76, 38};
    const double top = depths[index % 10 / 2], low = index % 2 ? top / 2 : 0;
    const auto channel = [&](int shift) { // 0 at the colour itself, full from 4 to 12 steps away, as a ramp between
        const int away = std::abs((index / 10 - 1 + shift) % 24 - 12);
        return low + (top - low) * std::clamp(away - 4, 0, 4) / 4.0;
    };
    return rgb(channel(0), channel(16), channel(8));
}

Palette usual() {
    Palette palette{0x000000, 0xFF0000, 0xFFFF00, 0x00FF00, 0x00FFFF, 0x0000FF, 0xFF00FF, 0xFFFFFF, 0x808080, 0xC0C0C0};
    for (int i = 10; i < 250; ++i)
        palette[i] = hue(i);
    for (int i = 250; i < 256; ++i) {
        const double grey = 51 + (i - 250) * 40.8;
        palette[i] = rgb(grey, grey, grey);
    }
    return palette;
}

} // namespace

const Palette &defaultPalette() {
    static const Palette palette = usual();
    return palette;
}

} // namespace engine
