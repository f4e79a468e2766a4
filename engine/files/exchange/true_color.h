// Exact colours, and other looks that we do not use: the nearest colour of the palette, and what goes back to others.
#pragma once

#include "document/tables.h"

namespace engine::files {

// The palette's colour nearest to 0xRRGGBB.
Color nearestColor(std::uint32_t rgb);

// Exact colours, transparency and plot styles of others, which we don't use, are kept as extended properties. Formats
// that have a place for them get them there.
inline const QString exactColor = "RGB", transparency = "TRANSPARENCY", plotStyles = "PLOTSTYLES";
inline const QString cornersKind = "CORNERS"; // of a filled area that was no hatch there: its type

// An exact colour, and the palette's colour that was chosen for it. When the user has changed that one, the exact one
// no longer counts.
struct ExactColor {
    std::uint32_t rgb = 0;
    Color beside = 7;
};
Color storeExact(ExactColor color, Properties &in);
std::optional<ExactColor> exactIn(const Properties &properties, Color ours);

inline bool saysLook(const Property &p) {
    return p.tag == exactColor || p.tag == transparency || p.tag == plotStyles || p.tag == cornersKind;
}

} // namespace engine::files
