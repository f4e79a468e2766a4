// A length that outlives the drawing in which it was given: what a tool remembers from one use to the next. It holds
// metres and reads as units of the drawing in front, so that it is as long in the next one. On sheets it is another one,
// in millimetres of paper.
#pragma once

#include "ajustes.h"

#include <optional>

class Longitud {
public:
    constexpr Longitud() : metros(0), papel(0) {}
    Longitud(double dibujada) { // units of the drawing in front
        EnPapel() ? papel = dibujada : metros = dibujada * ajustes.metrosPorUnidad();
    }
    constexpr Longitud(const Longitud &) = default;
    // What was given on a sheet leaves the model's as it is, and the other way round.
    Longitud &operator=(const Longitud &otra) {
        if (otra.metros) metros = otra.metros;
        if (otra.papel) papel = otra.papel;
        return *this;
    }
    operator double() const { return EnPapel() ? papel.value_or(0) : metros.value_or(0) / ajustes.metrosPorUnidad(); }
    static constexpr Longitud deMetros(double cuantos) {
        Longitud longitud;
        longitud.metros = cuantos;
        longitud.papel = 10 * cuantos; // as at 1/100, until another one is given there
        return longitud;
    }

private:
    std::optional<double> metros, papel;
};

constexpr Longitud operator""_m(long double metros) {
    return Longitud::deMetros(static_cast<double>(metros));
}
