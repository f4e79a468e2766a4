/*
 * Works out a formula by recursive descent. Calcula puts the text in lower case without blanks,
 * and suma, producto, potencia and factor call each other from the weakest sign to the strongest,
 * each taking what it reads off the front of the same rest. An error doesn't stop the reading: it
 * clears a flag that Calcula looks at in the end.
 */
#include "expresion.h"

#include <numbers>

namespace medicion::bc3 {
namespace {

struct Lectura {
    QStringView resto;
    const std::array<double, 4> &valores;
    bool bien = true;

    bool acepta(char16_t sign) {
        if (!resto.startsWith(sign)) return false;
        resto = resto.sliced(1);
        return true;
    }
    double suma() {
        double value = producto();
        for (;;)
            if (acepta(u'+'))
                value += producto();
            else if (acepta(u'-'))
                value -= producto();
            else
                return value;
    }
    double producto() {
        double value = potencia();
        for (;;)
            if (acepta(u'*'))
                value *= potencia();
            else if (acepta(u'/'))
                value /= potencia();
            else
                return value;
    }
    double potencia() {
        // The sign takes in the whole power, so -2^2 is -4. Powers group from the right: 2^3^2 is
        // 2^9, or 512.
        if (acepta(u'-')) return -potencia();
        const double base = factor();
        return acepta(u'^') ? std::pow(base, potencia()) : base;
    }
    double factor() {
        if (acepta(u'(')) {
            const double value = suma();
            bien &= acepta(u')');
            return value;
        }
        for (std::size_t n = 0; n < valores.size(); ++n)
            if (acepta(char16_t(u'a' + n))) return valores[n];
        if (acepta(u'p')) return std::numbers::pi;
        qsizetype digits = 0;
        while (digits < resto.size() && (resto[digits].isDigit() || resto[digits] == u',' || resto[digits] == u'.'))
            ++digits;
        // No digits where a number should stand, as in "2*", is an error.
        bien &= digits > 0;
        const double value = TextToFloat(resto.first(digits));
        resto = resto.sliced(digits);
        return value;
    }
};

} // namespace

Medida Calcula(const QString &texto, const std::array<double, 4> &valores) {
    const QString text = texto.toLower().remove(u' ');
    if (text.isEmpty() || text.size() > 250) return {}; // each bracket is a call
    Lectura reading{text, valores};
    const double value = reading.suma();
    // What is left over, as in "2)", makes the text no expression, and so does a division by zero.
    return reading.bien && reading.resto.isEmpty() && std::isfinite(value) ? Medida(value) : Medida();
}

} // namespace medicion::bc3
