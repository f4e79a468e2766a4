// BISECTRIZ: the line that halves the angle between two lines, on the side where they are longer. Two lines in a row
// get the perpendicular where they touch, and a line that is picked twice the one at its start.
#include "dibujo/tangentes.h"
#include "geometria_plana.h"
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

std::optional<Line> bisectriz(const Line &a, const Line &b, double largo) {
    if (const auto vertice = CorteDosRectas(a.start, a.end, b.start, b.end)) {
        const Point enA = PuntoADistancia(*vertice, ExtremoLejano(a, *vertice), largo),
                    enB = PuntoADistancia(*vertice, ExtremoLejano(b, *vertice), largo);
        return Line{*vertice, PuntoADistancia(*vertice, midpoint(enA, enB), largo)};
    }
    for (const auto &[comun, extremo] : {std::pair{a.start, a.end}, std::pair{a.end, a.start}})
        if (MismoPunto(comun, b.start) || MismoPunto(comun, b.end)) {
            const auto [izquierda, derecha] = PuntosPerpendiculares(comun, extremo, largo);
            return Line{izquierda, derecha};
        }
    return {};
}

} // namespace

void DibujaBisectriz(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    while (dibujo.sigue()) {
        const auto lineas = PideParLineas(vista);
        if (!lineas) continue;
        if (const auto linea = bisectriz(lineas->first.linea, lineas->second.linea, 100 * vista.pixelSize()))
            dibujo.documento().add(*linea);
        else
            vista.refuse(Traduce("Entre esas líneas no hay ningún ángulo"));
    }
}
