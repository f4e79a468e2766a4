// SELECPOL: adds to the selection what lies within a polygon; what crosses it too, when Ctrl is held at its first
// point.
#include "caras_muro.h"
#include "figuras.h"
#include "geometria_caras.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "poligono.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

bool dentro(const Document &documento, const Entity &entidad, const PoligonoSeleccion &poligono) {
    bool cruza = false;
    Point referencia;
    if (curves::isCurve(entidad.shape)) {
        cruza = !curves::intersections(poligono.contorno, entidad.shape).empty();
        referencia = curves::start(entidad.shape);
    } else {
        const Box caja = documento.box(entidad);
        const Polyline borde = *ContornoDeFigura(Rectangle{caja.min, caja.max.x - caja.min.x, caja.max.y - caja.min.y});
        cruza = !curves::intersections(poligono.contorno, borde).empty();
        referencia = caja.min;
    }
    return cruza ? poligono.conControl : PuntoInteriorFigura(poligono.contorno, referencia) == Posicion::Dentro;
}

} // namespace

void SeleccionaPoligono(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const Document &documento = dibujo.documento();
    const auto poligono = PidePoligonoSeleccion(dibujo);
    if (!poligono) return;
    std::vector<Id> elegidas = vista.grips();
    for (const Id id : documento.in(curves::box(poligono->contorno), Reach::Crossing, SelectionPrompt::unlocked()))
        if (dentro(documento, documento[id], *poligono)) elegidas.push_back(id);
    vista.setGrips(AgrupaEnlazados(documento, elegidas));
}
