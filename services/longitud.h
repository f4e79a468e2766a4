// A length that outlives the drawing in which it was given: a setting, or what a tool remembers from one use to the
// next. It holds metres and reads as units of the drawing in front, so that it is as long in the next one. On sheets it
// is another one, in millimetres of paper.
#pragma once

#include <optional>

// Whether the lengths that the user reads and types are millimetres of paper: he works on a sheet, in none of its
// windows.
bool EnPapel();
void PonEnPapel(bool hoja);
// Whatever describes a building has the model's lengths there too.
class SegunModelo {
public:
    SegunModelo();
    ~SegunModelo();
    SegunModelo(const SegunModelo &) = delete;
    SegunModelo &operator=(const SegunModelo &) = delete;
};
double MetrosPorUnidad(); // of the drawing in front; what is drawn on paper is as at 1/100

class Longitud {
public:
    constexpr Longitud() : metros(0), papel(0) {}
    Longitud(double dibujada) { // units of the drawing in front
        EnPapel() ? papel = dibujada : metros = dibujada * MetrosPorUnidad();
    }
    constexpr Longitud(const Longitud &) = default;
    // What was given on a sheet leaves the model's as it is, and the other way round.
    Longitud &operator=(const Longitud &otra) {
        if (otra.metros) metros = otra.metros;
        if (otra.papel) papel = otra.papel;
        return *this;
    }
    operator double() const { return EnPapel() ? papel.value_or(0) : enMetros() / MetrosPorUnidad(); }
    double enMetros() const { return metros.value_or(0); } // the model's, wherever the user works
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
