// GIRA: turns what is selected about a centre. With Ctrl at the centre turned copies go, and may be repeated; with
// Shift the angle is that between two entities of the drawing.
#include "ordenes.h"
#include "orientacion.h"
#include "repeticion.h"
#include "seleccion.h"
#include "textos_muros.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

namespace {

// The same whichever way the entity runs.
std::optional<double> pideDireccion(const TForm1 &dibujo, const QString &indicacion) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto entidad = PideEntidad(
        vista, indicacion, {.kinds = {Kind::Line, Kind::Insert, Kind::Rectangle, Kind::Text, Kind::Polyline}});
    if (!entidad) return {};
    const Entity &elegida = dibujo.documento()[entidad->id];
    const auto *bloque = elegida.as<Insert>();
    const auto *texto = elegida.as<Text>();
    const double angulo = normalAngle(bloque  ? bloque->rotation
                                      : texto ? texto->rotation
                                              : DireccionEn(elegida, entidad->at).value_or(0));
    return angulo > pi ? angulo - pi : angulo;
}

std::optional<double> pideAngulo(const TForm1 &dibujo) {
    const auto desde = pideDireccion(dibujo, textos::IndiqueLineaBase);
    if (!desde) return {};
    const auto hasta = pideDireccion(dibujo, textos::IndiqueNuevoAngulo);
    if (!hasta) return {};
    return *hasta - *desde;
}

} // namespace

void GiraSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const bool elegidas = !vista.grips().empty();
    do {
        const std::vector<Id> ids = SeleccionaEntidades(vista);
        if (ids.empty()) return;
        const auto centro = PideBase(vista, ids, textos::IndiqueCentro);
        if (!centro) return;
        if (ConTecla(vista, Qt::ControlModifier)) {
            std::vector<Id> copias;
            const Originales originales = OriginalesDe(vista.document(), ids);
            if (const auto angulo = tools::rotate(vista, ids, *centro, textos::IndiqueNuevoAngulo, &copias))
                RecuerdaDesplazamiento(dibujo, {.originales = originales,
                                                .copias = copias,
                                                .base = *centro,
                                                .giro = true,
                                                .angulo = *angulo});
            return;
        }
        if (!ConTecla(vista, Qt::ShiftModifier))
            tools::rotate(vista, ids, *centro, textos::IndiqueNuevoAngulo);
        else if (const auto angulo = pideAngulo(dibujo))
            tools::rotate(vista, ids, *centro, *angulo);
    } while (dibujo.sigue() && !elegidas);
}
