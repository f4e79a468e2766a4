#include "document/units.h"

#include "document/number_look.h"

namespace engine {

std::optional<double> dimensionFactor(const Settings &settings) {
    const auto metres = [](int unit) {
        return unit > 0 && unit <= static_cast<int>(metresPerUnit.size()) ? metresPerUnit[unit - 1] : 0;
    };
    const double own = metres(std::abs(settings.realUnits)), shown = metres(settings.displayUnits);
    return own > 0 && shown > 0 ? std::optional(own / shown) : std::nullopt;
}

std::uint8_t usualFormat(const Settings &settings) {
    const bool feetAndInches = settings.displayUnits == static_cast<int>(metresPerUnit.size());
    return feetAndInches ? DimensionStyle::Architectural : DimensionStyle::Decimal;
}

void changeUnit(DimensionStyle &style, std::optional<double> before, const Settings &now) {
    const double old = style.scaleFactor != 0 ? style.scaleFactor : 1, factor = dimensionFactor(now).value_or(1);
    style.linearUnit = usualFormat(now);
    style.scaleFactor = before ? old * factor / *before : factor;
    const double larger = style.scaleFactor / old;
    if (std::abs(larger - 1) < 1e-9) return;
    NumberLook look = NumberLook::in(style.properties);
    look.rounding *= larger;
    const qsizetype number = look.around.indexOf(u"<>");
    look.around.truncate(number < 0 ? 0 : number + 2); // what stands behind it may name the unit
    look.storeIn(style.properties);
}

} // namespace engine
