// How the measurement rounds and reads numbers. Its databases and its calculations must agree to the cent.
#pragma once

#include <QString>
#include <QVarLengthArray>
#include <charconv>
#include <cmath>
#include <optional>

namespace medicion {

using Medida = std::optional<double>; // Null, 0 and missing are three things

// To hundredths. A fraction of a hundredth counts from 0.49999 on, so that what a computer holds as 10.62499… rounds as
// 10.625 does on paper.
inline double Redondeo(double x) {
    return std::floor(x * 100 + 0.50001) / 100;
}
inline double Redondeados(double x) {
    return std::copysign(Redondeo(std::abs(x)), x) + 0.0;
} // the same below 0

// Those that prices are written with: two, and more only where they say something.
inline int Decimales(double price) {
    QString text = QString::number(price, 'f', 6);
    while (text.endsWith(u'0'))
        text.chop(1);
    return std::max(2, int(text.size() - text.indexOf(u'.')) - 1);
}

// What a measurement line adds to its item. A negative one takes off as much as the same positive one adds.
inline Medida Parcial(Medida Ud, Medida Lo, Medida La, Medida Al, Medida Ax) {
    if (!Ud) return {};
    double product = Redondeo(std::abs(*Ud));
    for (const Medida &factor : {Lo, La, Al, Ax})
        if (factor) product *= Redondeo(*factor);
    return *Ud < 0 ? -Redondeo(product) : Redondeo(product);
}

inline bool SameFloat(double a, double b) {
    return std::abs(a - b) < 0.0001;
}

// Reads a number with a comma or, when there is none, a point for the decimals, up to what can't belong to it.
inline double TextToFloat(QStringView text) {
    while (text.startsWith(u' '))
        text = text.sliced(1);
    const bool negative = text.startsWith(u'-');
    if (negative || text.startsWith(u'+')) text = text.sliced(1);
    qsizetype separator = text.indexOf(u',');
    if (separator < 0) separator = text.indexOf(u'.');

    QVarLengthArray<char, 64> number;
    const auto takeDigits = [&](QStringView part) {
        for (const QChar c : part) {
            if (c < u'0' || c > u'9') break;
            number << char(c.unicode());
        }
    };
    number << '0';
    takeDigits(separator < 0 ? text : text.first(separator));
    number << '.';
    if (separator >= 0) takeDigits(text.sliced(separator + 1));
    double value = 0;
    if (std::from_chars(number.begin(), number.end(), value).ec != std::errc()) value = HUGE_VAL;
    return negative ? -value : value;
}

} // namespace medicion
