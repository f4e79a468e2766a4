/*
 * Reads typed text strictly, and what does not match as a whole gives no value. LeeNumeroDecimal
 * is the base to which the other readers hand their parts once marks, units or separators are off.
 * Feet and inches are tried before plain numbers where both may be typed, since their marks tell
 * them apart. Lengths depend on the unit that `ajustes` holds at the moment of the call.
 */
#include "tecleado.h"

#include "ajustes.h"

#include <QRegularExpression>
#include <QStringList>
#include <cmath>
#include <limits>

namespace {

// 3,5, 3-1/2 or 1/2
Leido withFraction(const QString &text) {
    // Whole part, numerator and denominator. "3-1/2" gives 3 + 1/2 = 3.5; without a whole part its
    // capture is empty and reads as 0.
    static const QRegularExpression form(R"(^(?:(\d+)(?:\s*-\s*|\s+))?(\d+)/(\d+)$)");
    const QRegularExpressionMatch parts = form.match(text);
    if (!parts.hasMatch()) return LeeNumeroDecimal(text);
    const double over = parts.captured(3).toDouble();
    if (over == 0) return {};
    return parts.captured(1).toDouble() + parts.captured(2).toDouble() / over;
}

} // namespace

Leido LeeNumeroDecimal(const QString &text) {
    // The lookahead asks for a digit at the start or right after a leading point: ".5" and "5."
    // pass, "." and an empty text do not. "1.234,5" has two points after the replacement and
    // fails.
    static const QRegularExpression form(R"(^[-+]?(?=\.?\d)\d*\.?\d*$)");
    const QString number = text.trimmed().replace(',', '.');
    return form.match(number).hasMatch() ? Leido(number.toDouble()) : std::nullopt;
}

QString SinUnidad(const QString &text, const QString &unit) {
    const QString all = text.trimmed();
    // A blank before the unit may remain, as in "12 €"; LeeNumeroDecimal trims it.
    return all.endsWith(unit) ? all.chopped(unit.size()) : all;
}

std::optional<int> LeeEntero(const QString &text) {
    const Leido value = LeeNumeroDecimal(text);
    // Must come before the cast, which is undefined for a double beyond the range of int. The cast
    // cuts towards zero: 2.9 gives 2 and -2.9 gives -2.
    if (!value || std::abs(*value) > std::numeric_limits<int>::max()) return {};
    return static_cast<int>(*value);
}

Leido LeePiesPulgadas(const QString &text) {
    // Sign, feet, inches and the inch mark. The sign holds for the whole length: -5' 3" is -(12 *
    // 5 + 3) = -63. A hyphen after the feet only separates, and must have a digit behind it. Two
    // apostrophes count as an inch mark.
    static const QRegularExpression form(
        R"(^([-+]?)\s*(?:([\d.,]+)'(?:\s*-(?=\s*\d))?\s*)?(?:([\d.,][\d.,/ -]*)("?))?$)");
    const QRegularExpressionMatch parts = form.match(text.trimmed().replace("''", "\""));
    const QString feet = parts.captured(2), inches = parts.captured(3).trimmed();
    if (feet.isEmpty() && parts.captured(4).isEmpty()) return {}; // without a mark it is something else
    // A part that was left out counts as 0, but one that is there and cannot be read spoils the
    // whole.
    const Leido foot = feet.isEmpty() ? 0 : LeeNumeroDecimal(feet), inch = inches.isEmpty() ? 0 : withFraction(inches);
    if (!foot || !inch) return {};
    const double value = 12 * *foot + *inch;
    return parts.captured(1) == u"-" ? -value : value;
}

Leido LeeNumero(const QString &text) {
    // The quotient brings inches into the unit that is shown, the same one in which a plain number
    // is returned below.
    if (const Leido inches = LeePiesPulgadas(text))
        return *inches * FactoresUnidad[PiesYPulgadas] / FactoresUnidad[ajustes.UnidadMostrada()];
    return LeeNumeroDecimal(text);
}

Leido LeeLongitud(const QString &text) {
    const Leido shown = LeeNumero(text);
    return shown ? Leido(*shown / ajustes.FactorUnidades()) : std::nullopt;
}

Leido LeeAngulo(const QString &text) {
    return LeeNumeroDecimal(SinUnidad(QString(text).replace(u'º', u'°'), "°"));
}

std::optional<Razon> LeeRazon(const QString &text) {
    const QStringList parts = QString(text).replace(':', '/').split('/');
    if (parts.size() != 2) return {};
    const Leido paper = LeeNumeroDecimal(parts[0]), real = LeeNumeroDecimal(parts[1]);
    // An empty value compares as not greater than 0, so neither side is dereferenced unless both
    // were read.
    return paper > 0.0 && real > 0.0 ? std::optional(Razon{*paper, *real}) : std::nullopt;
}

Leido LeeCoordenada(const QString &text) {
    // The order matters: a plain number is taken as it stands, whereas LeeLongitud would divide it
    // by the unit factor.
    const Leido drawn = LeeNumeroDecimal(text);
    return drawn ? drawn : LeeLongitud(text);
}

std::optional<engine::Point> LeePunto(const QString &text) {
    const QStringList parts = text.split(';');
    if (parts.size() != 2 && parts.size() != 3) return {};
    // With two parts z stays 0. The semicolon separates because the comma is a decimal sign:
    // "3,5;2" is x = 3.5, y = 2.
    double at[3] = {};
    for (qsizetype i = 0; i < parts.size(); ++i) {
        const Leido value = LeeCoordenada(parts[i]);
        if (!value) return {};
        at[i] = *value;
    }
    return engine::Point{at[0], at[1], at[2]};
}

QString AbreviaturaUnidad(int unidad) {
    constexpr const char *units[] = {"m", "cm", "mm", "ft", "in", ""};
    // The unit is an index into this table and must lie between 0 and 5.
    return units[unidad];
}

QString UnidadDibujo() {
    return AbreviaturaUnidad(ajustes.UnidadMostrada());
}
