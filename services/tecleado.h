// What the user typed, as a value or as nothing: a text that is not wholly what is asked for is none. A number has one
// decimal sign, comma or point, and nothing else between its digits.
#pragma once

#include "geometry/point.h"

#include <QString>
#include <optional>

using Leido = std::optional<double>;

Leido LeeNumeroDecimal(const QString &text);
QString SinUnidad(const QString &text, const QString &unit); // which fields show behind a number: "12,50 €"
std::optional<int> LeeEntero(const QString &text);           // its whole part
Leido LeePiesPulgadas(const QString &text);                  // 5', 3", 5' 3-1/2": in inches
Leido LeeNumero(const QString &text);   // a length in the unit that is shown; feet and inches are real ones
Leido LeeLongitud(const QString &text); // in drawing units
Leido LeeAngulo(const QString &text);   // 17,5 or 17.500°

// How much on paper is how much in reality: 1/50, 1:50.
struct Razon {
    double papel = 1, real = 1;
};
std::optional<Razon> LeeRazon(const QString &text);

Leido LeeCoordenada(const QString &text);                   // in drawing units; feet and inches are real lengths
std::optional<engine::Point> LeePunto(const QString &text); // x;y and x;y;z

inline Leido MayorQue(double limit, const Leido &value) {
    return value > limit ? value : std::nullopt;
}

QString AbreviaturaUnidad(int unidad); // "m"; none for feet and inches
QString UnidadDibujo();                // in which lengths are typed
