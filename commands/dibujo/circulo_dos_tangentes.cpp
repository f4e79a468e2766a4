// CIRTG2R: a circle of a given radius that touches two lines, in the angle between their longer parts. With the radius
// 0 it touches the first line where that was picked, and so it does between parallel lines.
#include "dibujo/tangentes.h"
#include "geometria_plana.h"
#include "ordenes.h"
#include "pide_datos.h"
#include "seleccion.h"
#include "tecleado.h"
#include "textos_ordenes.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

// Touches both sides of an angle, at that distance from its corner.
Circle enAngulo(Point vertice, double rumbo, double otroRumbo, double lejos) {
    const double medio = std::remainder(otroRumbo - rumbo, 2 * pi) / 2;
    return {polar(vertice, rumbo + medio, lejos / std::cos(medio)), lejos * std::abs(std::tan(medio))};
}

std::optional<Circle> circulo(const LineaElegida &a, const LineaElegida &b) {
    const auto &[primera, punto, id] = a;
    const Line &segunda = b.linea;
    if (id == b.id) return Circle{}; // no room: refused
    const auto vertice = CorteDosRectas(primera.start, primera.end, segunda.start, segunda.end);
    if (!vertice) {
        const Point enfrente = PiePerpendicular(segunda.start, segunda.end, punto);
        return Circle{midpoint(punto, enfrente), distance(punto, enfrente) / 2};
    }
    const auto radio = PideNumero(textos::IndiqueRadio, {}, "0,000", Traduce("Una longitud"), LeeLongitud);
    if (!radio) return {};
    const auto rumbo = [&](const Line &linea) { return angle(*vertice, ExtremoLejano(linea, *vertice)); };
    if (const double pedido = *radio; pedido != 0) {
        const double medio = std::abs(std::remainder(rumbo(segunda) - rumbo(primera), 2 * pi)) / 2;
        return Circle{enAngulo(*vertice, rumbo(primera), rumbo(segunda), pedido / std::tan(medio)).centre, pedido};
    }
    return enAngulo(*vertice, angle(*vertice, punto), rumbo(segunda), distance(*vertice, punto));
}

} // namespace

void DibujaCirculoDosTangentes(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue()) {
        const auto lineas = PideParLineas(vista);
        if (!lineas) continue;
        const auto hecho = circulo(lineas->first, lineas->second);
        if (hecho && hecho->radius > 0)
            dibujo.documento().add(*hecho);
        else if (hecho)
            vista.refuse(textos::DatosErroneos);
    }
}
