#include "tecleado.h"

#include "ajustes.h"

#include <QRegularExpression>
#include <QStringList>
#include <algorithm>
#include <cmath>
#include <limits>

namespace {

const QRegularExpression plain(R"(^[-+]?(?=[.,]?\d)\d*[.,]?\d*$)"),
    pointGroups(R"(^[-+]?[1-9]\d{0,2}([. ])\d{3}(\1\d{3})*(,\d*)?$)"),
    commaGroups(R"(^[-+]?[1-9]\d{0,2}([, ])\d{3}(\1\d{3})*\.\d*$)");

bool is(const QRegularExpression &form, const QString &text) {
    return form.match(text).hasMatch();
}

// `thousands`: what "1.100" is, which alone may be either.
Leido number(QString text, bool thousands = false) {
    text = text.simplified();
    if (const bool fraction = is(plain, text); is(pointGroups, text) && (thousands || !fraction))
        text.remove('.');
    else if (is(commaGroups, text))
        text.remove(',');
    else if (!fraction)
        return {};
    bool read = false;
    const double value = text.remove(' ').replace(',', '.').toDouble(&read);
    return read ? Leido(value) : std::nullopt;
}

QString withoutUnit(const QString &text, const QString &unit) {
    const QString all = text.trimmed();
    return all.endsWith(unit, Qt::CaseInsensitive) ? all.chopped(unit.size()) : all;
}

// 12,5, 3-1/2 or 1/2
Leido withFraction(const QString &text) {
    static const QRegularExpression form(R"(^(?:(\d+)(?:\s*-\s*|\s+))?(\d+)\s*/\s*(\d+)$)");
    const QRegularExpressionMatch parts = form.match(text);
    if (!parts.hasMatch()) return number(text);
    const double over = parts.captured(3).toDouble();
    if (over == 0) return {};
    return parts.captured(1).toDouble() + parts.captured(2).toDouble() / over;
}

} // namespace

Leido LeeNumeroDecimal(const QString &text, const QString &unit) {
    return number(withoutUnit(text, unit));
}

Leido LeeDinero(const QString &text) {
    return number(withoutUnit(text, "€"), true);
}

std::optional<int> LeeEntero(const QString &text) {
    const Leido value = number(text);
    if (!value || *value != std::trunc(*value) || std::abs(*value) > std::numeric_limits<int>::max()) return {};
    return static_cast<int>(*value);
}

Leido LeePiesPulgadas(const QString &text) {
    static const QRegularExpression form(R"(^([-+]?)\s*(?:([\d., /-]+)'(?:\s*-(?=\s*\d))?\s*)?(?:([\d.,][\d., /-]*)("?))?$)");
    const QRegularExpressionMatch parts = form.match(text.trimmed().replace("''", "\""));
    const QString feet = parts.captured(2).trimmed(), inches = parts.captured(3).trimmed();
    if (feet.isEmpty() && parts.captured(4).isEmpty()) return {}; // without a mark it is something else
    const Leido foot = feet.isEmpty() ? 0 : withFraction(feet), inch = inches.isEmpty() ? 0 : withFraction(inches);
    if (!foot || !inch || (!inches.isEmpty() && *foot != std::trunc(*foot))) return {};
    const double value = 12 * *foot + *inch;
    return parts.captured(1) == u"-" ? -value : value;
}

Leido LeeNumero(const QString &text) {
    if (const Leido inches = LeePiesPulgadas(text))
        return *inches * FactoresUnidad[PiesYPulgadas] / FactoresUnidad[ajustes.UnidadMostrada()];
    return LeeNumeroDecimal(text, UnidadDibujo());
}

Leido LeeLongitud(const QString &text) {
    const Leido shown = LeeNumero(text);
    return shown ? Leido(*shown / ajustes.FactorUnidades()) : std::nullopt;
}

Leido LeeAngulo(const QString &text, double mode) {
    QString all = text.trimmed().replace(u'º', u'°').replace("''", "\"");
    if (!all.contains(u'°')) {
        const Leido units = number(all);
        return units ? Leido(*units * mode) : std::nullopt;
    }
    static const QRegularExpression form(R"(^([-+]?)(\d+)\s*°\s*(?:([\d.,]+)\s*'?|(\d+)\s*'\s*([\d.,]+)\s*"?)$)");
    const QRegularExpressionMatch parts = form.match(all);
    if (!parts.hasMatch()) return LeeNumeroDecimal(all, "°");
    const bool seconds = !parts.captured(5).isEmpty();
    const Leido minute = number(parts.captured(seconds ? 4 : 3)), second = seconds ? number(parts.captured(5)) : 0;
    if (!minute || !second || *minute >= 60 || *second >= 60) return {};
    const double degrees = parts.captured(2).toDouble() + *minute / 60 + *second / 3600;
    return parts.captured(1) == u"-" ? -degrees : degrees;
}

std::optional<Razon> LeeRazon(const QString &text) {
    static const QRegularExpression form(R"(^([^/:=]+)[/:]([^/:=]+)$)");
    Leido paper, real;
    if (text.count('=') == 1) {
        paper = LeePiesPulgadas(text.section('=', 0, 0));
        real = LeePiesPulgadas(text.section('=', 1));
    } else if (const QRegularExpressionMatch parts = form.match(text); parts.hasMatch()) {
        paper = number(parts.captured(1));
        real = number(parts.captured(2), true);
    }
    return paper && real && *paper > 0 && *real > 0 ? std::optional(Razon{*paper, *real}) : std::nullopt;
}

Leido LeeFactor(const QString &text) {
    if (const Leido value = number(text)) return value;
    const std::optional<Razon> ratio = LeeRazon(text);
    return ratio ? Leido(ratio->papel / ratio->real) : std::nullopt;
}

Leido LeeCoordenada(const QString &text) {
    const Leido drawn = number(text);
    return drawn ? drawn : LeeLongitud(text);
}

std::optional<engine::Point> LeePunto(const QString &text) {
    const QStringList parts = text.split(';');
    if (parts.size() != 2 && parts.size() != 3) return {};
    // Of a deed's 430.032;4.470.003 the second can only be thousands, so the first is too.
    const bool thousands = std::ranges::any_of(parts, [](const QString &part) {
        const QString all = part.simplified();
        return all.contains('.') && is(pointGroups, all) && !is(plain, all);
    });
    double at[3] = {};
    for (qsizetype i = 0; i < parts.size(); ++i) {
        const Leido value = thousands ? number(parts[i], true) : LeeCoordenada(parts[i]);
        if (!value) return {};
        at[i] = *value;
    }
    return engine::Point{at[0], at[1], at[2]};
}

QString AbreviaturaUnidad(int unidad) {
    constexpr const char *units[] = {"m", "cm", "mm", "ft", "in", ""};
    return units[unidad];
}

QString UnidadDibujo() {
    return AbreviaturaUnidad(ajustes.UnidadMostrada());
}
