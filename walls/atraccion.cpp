// The pull of lines and arcs on the pointer.
#include "atraccion.h"

#include "geometry/curves.h"
#include "ventana_principal.h"

using namespace engine;

namespace {
constexpr double ventajaExtremo = 5; // an end may be so many times farther away than the line itself
constexpr auto capa = "ATRACCION";
} // namespace

Atraccion::Atraccion(DrawingView &v) : vista(v), antes(v.project) {
    vista.project = [this](Point punto) {
        const Point previo = antes ? antes(punto) : punto;
        return previo == punto && !FIni->ejecutor.encima() ? atrae(punto) : previo; // not for a zoom on top
    };
}

Atraccion::~Atraccion() {
    vista.project = antes;
    vista.setTransient(capa, {});
}

Point Atraccion::atrae(Point punto) {
    const Document &documento = vista.document();
    const Settings &valores = documento.settings();
    if (valores.snaps != SnapNone) return marca({}), punto;
    static const Filter filtro{.kinds = {Kind::Line, Kind::Arc}};
    const double alcance = vista.look().pickBox / 2.0 * vista.pixelSize();
    std::optional<Snapped> mejor;
    double menor = alcance;
    const auto prueba = [&](Point candidato, Snap como, Id id) {
        const double lejos = distance(candidato, punto), cuenta = como == SnapEnd ? lejos / ventajaExtremo : lejos;
        if (cuenta > menor || (cuenta == menor && lejos == 0 && mejor)) return;
        menor = cuenta;
        mejor = Snapped{{candidato.x, candidato.y}, como, id};
    };
    for (const Id id : vista.at(punto, filtro)) {
        const Shape &forma = documento[id].shape;
        if (valores.ortho && desde) {
            const Point rumbo = punto - *desde;
            const double largo = length(rumbo);
            if (largo == 0) continue;
            for (const Point corte :
                 curves::intersections(Line{*desde, *desde + rumbo * ((largo + alcance) / largo)}, forma))
                prueba(corte, SnapNearest, id);
            continue;
        }
        for (const Point extremo : {curves::start(forma), curves::end(forma)})
            prueba(extremo, SnapEnd, id);
        if (const auto cercano = curves::nearest(forma, punto)) prueba(cercano->point, SnapNearest, id);
    }
    marca(mejor);
    return mejor ? mejor->point : punto;
}

void Atraccion::marca(std::optional<Snapped> donde) {
    const bool igual = donde.has_value() == marcado.has_value() &&
                       (!donde || (donde->point == marcado->point && donde->kind == marcado->kind));
    if (igual) return;
    marcado = donde;
    std::vector<Entity> lineas;
    if (donde) {
        const double medio = vista.look().snapMarker / 2.0 * vista.pixelSize();
        const auto esquina = [&](double x, double y) { return Vertex{donde->point + Point{x * medio, y * medio}}; };
        Polyline marco{{esquina(-1, 1), esquina(1, 1), esquina(1, -1), esquina(-1, -1)}, true};
        if (donde->kind == SnapNearest) std::swap(marco.vertices[2], marco.vertices[3]);
        lineas.push_back({.shape = marco});
    }
    vista.setTransient(capa, lineas, vista.look().snapColor);
}
