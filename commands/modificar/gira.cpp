// GIRA: turns what is selected about a centre. With Ctrl at the centre turned copies go, and may be repeated; with
// Shift the angle is that between two entities of the drawing.
#include "ordenes.h"
#include "repeticion.h"
#include "seleccion.h"
#include "textos_muros.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

using namespace engine;

namespace {

// A polyline gives the direction of its last side that lies beside the centre.
double direccion(const DrawingView &vista, const Shape &forma, Point centro) {
    if (const auto *linea = std::get_if<Line>(&forma)) return angle(linea->start, linea->end);
    if (const auto *bloque = std::get_if<Insert>(&forma)) return bloque->rotation;
    if (const auto *rectangulo = std::get_if<Rectangle>(&forma)) return rectangulo->rotation;
    if (const auto *texto = std::get_if<Text>(&forma)) return texto->rotation;
    double angulo = 0;
    const std::vector<Vertex> &vertices = std::get<Polyline>(forma).vertices;
    for (std::size_t i = 1; i < vertices.size(); ++i)
        if (PuntoEnTramoConApertura(vista, vertices[i - 1].at, vertices[i].at, centro))
            angulo = angle(vertices[i - 1].at, vertices[i].at);
    return angulo;
}

// From 0 up to a half turn, so that it doesn't matter which way a line was drawn.
std::optional<double> pideDireccion(const TForm1 &dibujo, const QString &indicacion, Point centro) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto entidad = PideEntidad(
        vista, indicacion, {.kinds = {Kind::Line, Kind::Insert, Kind::Rectangle, Kind::Text, Kind::Polyline}});
    if (!entidad) return {};
    const double angulo = normalAngle(direccion(vista, dibujo.documento()[entidad->id].shape, centro));
    return std::fmod(angulo + 1e-9, pi) - 1e-9; // a rounding error below a half turn counts as 0
}

std::optional<double> pideAngulo(const TForm1 &dibujo, Point centro) {
    const auto desde = pideDireccion(dibujo, textos::IndiqueLineaBase, centro);
    if (!desde) return {};
    const auto hasta = pideDireccion(dibujo, textos::IndiqueNuevoAngulo, centro);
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
            if (const auto angulo = tools::rotate(vista, ids, *centro, textos::IndiqueNuevoAngulo, &copias))
                RecuerdaDesplazamiento(
                    dibujo, {.ids = ids, .copias = copias, .base = *centro, .giro = true, .angulo = *angulo});
            return;
        }
        if (!ConTecla(vista, Qt::ShiftModifier))
            tools::rotate(vista, ids, *centro, textos::IndiqueNuevoAngulo);
        else if (const auto angulo = pideAngulo(dibujo, *centro))
            editing::transform(dibujo.documento(), ids, Transform::rotate(*centro, *angulo));
    } while (dibujo.sigue() && !elegidas);
}
