// The measurement lines that a face or object gets from the key of its quality, and what they cost.
#pragma once

#include "numeros.h"

#include <span>
#include <vector>

namespace medicion {

struct Medidas {
    Medida Lo{}, La{}, Al{}, Ax{};
};

// How a line makes one of its five factors out of the measure of the element: "*" times the value, "+" plus the value,
// "K" the value alone. Without a value the line has no such factor; only the units are 1 then.
struct Factor {
    char16_t operador = u'*';
    Medida valor = 1;
};

struct LineaClave {
    qint64 IdPartida = 0; // 0: there is no such item, and no line
    double Precio1 = 0;
    Factor Ud{}, Lo{}, La{}, Al{}, Ax{};
    double Inferior = 0;    // where the band of the face begins that is measured
    double HuecosTotal = 0; // the smallest opening that is deducted …
    double HuecosPtje = 0;  // … and how much of it, in percent; 0: all. With 0 in both none is
};

struct Hueco { // an opening in a face
    qint64 IdObjeto = 0;
    double Unidades = 0;
    Medidas medidas{};
    double Inferior = 0;
};

struct LineaMedicion {
    qint64 IdPartida = 0, IdObjeto = 0; // IdObjeto: the opening that the line deducts
    Medida Ud, Lo, La, Al, Ax;
};

struct Medicion {
    std::vector<LineaMedicion> lineas;
    double Presup = 0;
};

// The first ones, and the others where there are none.
Medidas CompletaMedidas(const Medidas &primeras, Medidas otras);

// cantidad: how many there are of the element.
Medicion CalculaCalidad(double cantidad, const Medidas &elemento, std::span<const LineaClave> clave,
                        std::span<const Hueco> huecos = {});

} // namespace medicion
