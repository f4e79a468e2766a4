#include "document/units.h"

namespace engine {

int dimensionUnit(const Document &document, int own) {
    constexpr int units = static_cast<int>(metresPerUnit.size());
    if (const int told = document.settings().displayUnits; told > 0 && told <= units) return told - 1;
    const DimensionStyle *style = document.dimensionStyles().find(document.current().dimensionStyle);
    for (int unit = 0; style && style->scaleFactor != 1 && unit < units - 1; ++unit)
        if (std::abs(style->scaleFactor * metresPerUnit[unit] / metresPerUnit[own] - 1) < 1e-9) return unit;
    return own;
}

double dimensionFactor(const Document &document) {
    const int own = std::abs(document.settings().realUnits) - 1;
    if (own < 0 || own >= static_cast<int>(metresPerUnit.size())) return 1;
    return metresPerUnit[own] / metresPerUnit[dimensionUnit(document, own)];
}

} // namespace engine
