// Corners of polygons.
#include "poligono_regular.h"

using namespace engine;

Polyline Contorno(const PoligonoRegular &p) {
    Polyline contorno;
    contorno.closed = true;
    // Measured by the radius, four corners skip this branch and begin at the top like other
    // polygons.
    if (p.lados == 4 && !p.porRadio) {
        const double ancho = p.medida / 2, alto = (p.segunda > 0 ? p.segunda : p.medida) / 2;
        contorno.vertices = {{{-ancho, alto}}, {{ancho, alto}}, {{ancho, -alto}}, {{-ancho, -alto}}};
        return contorno;
    }
    // A triangle with side 2 gets the radius 1 / sin(60°), about 1.155.
    const double radio = p.porRadio ? double(p.medida) : p.medida / 2 / std::sin(pi / p.lados);
    for (int i = 0; i < p.lados; ++i)
        contorno.vertices.push_back({polar({}, pi / 2 + 2 * pi * i / p.lados, radio)});
    return contorno;
}
