// The pull of lines and arcs on the pointer.
#include "atraccion.h"

#include "geometry/curves.h"

using namespace engine;

namespace {
constexpr double ventajaExtremo = 5; // an end may be so many times farther away than the line itself
}

Atraccion::Atraccion(DrawingView &v) : vista(v), antes(v.project) {
    vista.project = [this](Point punto) {
        const Point marcado = antes ? antes(punto) : punto;
        return marcado == punto ? atrae(punto) : marcado;
    };
}

Atraccion::~Atraccion() {
    vista.project = antes;
}

Point Atraccion::atrae(Point punto) const {
    const Document &documento = vista.document();
    const Settings &valores = documento.settings();
    if (valores.snaps != SnapNone) return punto;
    static const Filter filtro{.kinds = {Kind::Line, Kind::Arc}};
    const double alcance = vista.look().pickBox / 2.0 * vista.pixelSize();
    const bool recto = valores.ortho && desde;
    Point mejor = punto;
    double menor = alcance;
    const auto prueba = [&](Point candidato, double peso) {
        if (const double lejos = distance(candidato, punto); lejos <= alcance && lejos / peso < menor) {
            menor = lejos / peso;
            mejor = {candidato.x, candidato.y};
        }
    };
    for (const Id id : vista.at(punto, filtro)) {
        const Shape &forma = documento[id].shape;
        if (recto) {
            const Point rumbo = punto - *desde;
            const double largo = length(rumbo);
            if (largo == 0) continue;
            const Line rayo{*desde, *desde + rumbo * ((largo + alcance) / largo)};
            for (const Point corte : curves::intersections(rayo, forma))
                prueba(corte, 1);
            continue;
        }
        if (const auto cercano = curves::nearest(forma, punto)) prueba(cercano->point, 1);
        for (const Point extremo : {curves::start(forma), curves::end(forma)})
            prueba(extremo, ventajaExtremo);
    }
    return mejor;
}
