// What the user typed, as a value or as nothing: a text that is not wholly what is asked for is none. Decimals are parted
// by a comma or a point; where both stand the last one parts them, and the other one, or a blank, parts thousands.
#pragma once

#include "geometry/point.h"

#include <QString>
#include <optional>

using Leido = std::optional<double>;

// A value may be followed by the unit in which it is shown.
Leido LeeNumeroDecimal(const QString &text, const QString &unit = {});
Leido LeeDinero(const QString &text); // "1.100 €" is eleven hundred
std::optional<int> LeeEntero(const QString &text);
Leido LeePiesPulgadas(const QString &text); // 12'-6", 5 1/2', 3-1/2": in inches
Leido LeeNumero(const QString &text);       // a length in the unit that is shown; feet and inches are real ones
Leido LeeLongitud(const QString &text);     // in drawing units
// In degrees: 17,5, 17°18'30. `mode`: how many degrees one of the user's units is.
Leido LeeAngulo(const QString &text, double mode = 1);

// How much on paper is how much in reality: 1/50, 1:2.000, 1/4"=1'.
struct Razon {
    double papel = 1, real = 1;
};
std::optional<Razon> LeeRazon(const QString &text);
Leido LeeFactor(const QString &text); // 0,5 or 1/2

// Coordinates are typed in drawing units, but with feet, inches or a unit behind them they are real lengths.
Leido LeeCoordenada(const QString &text);
std::optional<engine::Point> LeePunto(const QString &text); // x;y and x;y;z

inline Leido MayorQue(double limit, const Leido &value) {
    return value > limit ? value : std::nullopt;
}

QString AbreviaturaUnidad(int unidad); // "m"; none for feet and inches
QString UnidadDibujo();                // in which lengths are typed
