#pragma once

#include "document/tables.h"

namespace engine::files {

// The nearest of ours to 0xRRGGBB.
Color nearestColor(std::uint32_t rgb);

// What others say of the look of layers, entities and sheets, and we don't use: extended properties keep it. Formats
// that have a place for it get it there.
inline const QString exactColor = "RGB", transparency = "TRANSPARENCY", plotStyles = "PLOTSTYLES";
inline const QString cornersKind = "CORNERS"; // of a filled area that was no hatch there: its type

// A colour of three numbers stands beside one by its index. Ours is the nearest; the exact one holds as long as that
// stays.
struct ExactColor {
    std::uint32_t rgb = 0;
    Color beside = 7;
};
Color keepExact(ExactColor color, Properties &in);
std::optional<ExactColor> exactIn(const Properties &properties, Color ours);

inline bool saysLook(const Property &p) {
    return p.tag == exactColor || p.tag == transparency || p.tag == plotStyles || p.tag == cornersKind;
}

} // namespace engine::files
