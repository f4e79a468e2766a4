// A length that outlives the drawing in which it was given: what a tool remembers from one use to the next. It holds
// metres and reads as units of the drawing in front, so that it is as long in the next one.
#pragma once

#include "ajustes.h"

class Longitud {
public:
    constexpr Longitud() = default;
    Longitud(double dibujada) : metros(dibujada * ajustes.metrosPorUnidad()) {} // units of the drawing in front
    operator double() const { return metros / ajustes.metrosPorUnidad(); }
    static constexpr Longitud deMetros(double cuantos) {
        Longitud longitud;
        longitud.metros = cuantos;
        return longitud;
    }

private:
    double metros = 0;
};

constexpr Longitud operator""_m(long double metros) {
    return Longitud::deMetros(static_cast<double>(metros));
}
