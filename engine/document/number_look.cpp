/*
 * Writes measured values as dimension text and keeps the settings for it in one property. A number
 * is rounded first, then loses its hidden zeros, then gets its decimal sign; length() sets it into
 * the surrounding text. storeIn() and in() share one layout of parts between spaces and must
 * change together.
 */
#include "document/number_look.h"

#include <QStringList>

#include <cmath>

namespace engine {

QString fixedDecimals(double value, int precision) {
    // Adds a millionth of the last decimal, away from zero: 1.005 with two decimals becomes
    // 1.00500001 and gives 1.01.
    return QString::number(value + std::copysign(1e-6 * std::pow(10, -precision), value), 'f', precision);
}

static const QString tag = QStringLiteral("NUMBERLOOK");

NumberLook NumberLook::in(const Properties &properties) {
    NumberLook look;
    const Property *kept = properties.find(tag);
    if (!kept) return look;
    const QString text = kept->text();
    const auto part = [&](int i) { return text.section(u' ', i, i); };
    look.hiddenZeros = part(0).toInt();
    look.hiddenInAngles = part(1).toInt();
    if (const ushort sign = part(2).toUShort(); sign > u' ') look.decimalSign = sign;
    look.rounding = std::max(0., part(3).toDouble());
    // Takes all from the fifth part on, since this text may contain spaces itself.
    look.around = text.section(u' ', 4);
    return look;
}

void NumberLook::storeIn(Properties &properties) const {
    properties.removeAll(tag);
    if (*this == NumberLook()) return;
    properties.add(
        tag,
        QString("%1 %2 %3 %4 ").arg(hiddenZeros).arg(hiddenInAngles).arg(int(decimalSign)).arg(rounding, 0, 'g', 17) +
            around);
}

QString NumberLook::decimal(double value, int precision, bool angle) const {
    const int hidden = angle ? hiddenInAngles : hiddenZeros;
    if (rounding > 0 && !angle) value = fixedDecimals(value / rounding, 0).toDouble() * rounding;
    QString text = fixedDecimals(value, precision);
    // Without decimals the zeros belong to the number: 100 must not become 1.
    if (hidden & Trailing && precision > 0) {
        while (text.endsWith(u'0'))
            text.chop(1);
        if (text.endsWith(u'.')) text.chop(1);
    }
    if (hidden & Leading && text.startsWith(u"0.")) text.remove(0, 1);
    return text.replace(u'.', QChar(decimalSign));
}

QString NumberLook::length(const QString &number, const QString &sign) const {
    const qsizetype place = around.indexOf(u"<>");
    if (place < 0) return sign + number + around;
    return (place == 0 ? sign : QString()) + QString(around).replace(place, 2, number); // what stands there replaces it
}

} // namespace engine
