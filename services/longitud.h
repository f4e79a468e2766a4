// A length that outlives the drawing in which it was given: a setting, or what a tool remembers from one use to the
// next. It holds metres and reads as units of the drawing in front, so that it is as long in the next one.
#pragma once

double MetrosPorUnidad(); // of the drawing in front

class Longitud {
public:
    constexpr Longitud() = default;
    Longitud(double dibujada) : metros(dibujada * MetrosPorUnidad()) {} // units of the drawing in front
    operator double() const { return metros / MetrosPorUnidad(); }
    double enMetros() const { return metros; }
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

// Whether the user reads and types lengths as they stand, which on paper are millimetres: he works on a sheet, in none
// of its windows.
bool EnPapel();
void PonEnPapel(bool hoja);
// While one lives, lengths are those of the model, also on a sheet: for dialogs that describe parts of a building.
class SegunModelo {
public:
    SegunModelo();
    ~SegunModelo();
    SegunModelo(const SegunModelo &) = delete;
    SegunModelo &operator=(const SegunModelo &) = delete;
};
