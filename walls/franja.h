// The strip that a wall runs in, beyond one of its ends, in its own measures: across it from its first face to its
// second, and ahead from that end.
#pragma once

#include "cara.h"

class Franja {
public:
    Franja(const Muro &muro, int extremo);

    Cara a(double aparte) const; // what runs along it at that distance from the first face, whole
    double lado(engine::Point p) const;
    double hondo(engine::Point p) const;
    engine::Point rumbo(engine::Point p) const { return RumboEn(cara, p) * sentido; }
    double ancho = 0;

private:
    Cara cara;
    engine::Point origen, haciaOtra;
    double sentido, fuera = 1;
};
