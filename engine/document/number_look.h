// How a dimension writes what it has measured. A style keeps it among its properties, where it is not the usual look.
#pragma once

#include "document/entity.h"

namespace engine {

// As one rounds on paper: what a computer holds as 3.85499… is 3.855, and becomes 3.86.
QString fixedDecimals(double value, int precision);

struct NumberLook {
    enum Zeros { Leading = 4, Trailing = 8 };
    int hiddenZeros = 0, hiddenInAngles = 0;
    char16_t decimalSign = u'.';
    double rounding = 0; // to a multiple of it; 0: as precise as the decimals
    QString around{};    // "some <> cm", with the number at <>, or without <> in front; not for angles
    friend bool operator==(const NumberLook &, const NumberLook &) = default;

    static NumberLook in(const Properties &properties);
    void storeIn(Properties &properties) const;

    QString decimal(double value, int precision, bool angle = false) const;
    QString length(const QString &number, const QString &sign) const; // sign: of a radius or diameter
};

} // namespace engine
