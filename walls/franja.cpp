#include "franja.h"

using namespace engine;

Franja::Franja(const Muro &muro, int extremo)
    : cara(muro.caras[0]), origen(extremo ? cara.end : cara.start), sentido(extremo ? 1 : -1) {
    const Cara &otra = muro.caras[1];
    const Point rumbo = RumboEn(cara, origen);
    haciaOtra = {-rumbo.y, rumbo.x};
    ancho = cara.radio ? cara.radio - otra.radio : dot(otra.start - cara.start, haciaOtra); // left is inwards
    if (ancho < 0) ancho = -ancho, haciaOtra = haciaOtra * -1;
    fuera = otra.radio > cara.radio ? 1 : -1;
}

Cara Franja::a(double aparte) const {
    if (cara.radio) return {cara.start, cara.end, cara.centro, cara.radio + fuera * aparte};
    return Line{cara.start + haciaOtra * aparte, cara.end + haciaOtra * aparte};
}

double Franja::lado(Point p) const {
    return cara.radio ? fuera * (distance(p, cara.centro) - cara.radio) : dot(p - origen, haciaOtra);
}

double Franja::hondo(Point p) const {
    if (!cara.radio) return dot(p - origen, rumbo(p));
    return sentido * cara.radio * std::remainder(angle(cara.centro, p) - angle(cara.centro, origen), 2 * pi);
}

double Franja::hondo(Point p, double junto) const {
    return cara.radio ? junto + std::remainder(hondo(p) - junto, 2 * pi * cara.radio) : hondo(p);
}
