// ALARGA: lengthens lines and arcs up to others. What was selected beforehand goes to one entity that the user picks:
// lines and arcs are lengthened up to it; texts, blocks and other entities with a place of their own move onto it.
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

using namespace engine;

namespace {

std::optional<Point> lugarDe(const Shape &forma) {
    if (const auto *texto = std::get_if<Text>(&forma)) return texto->position;
    if (const auto *bloque = std::get_if<Insert>(&forma)) return bloque->position;
    if (const auto *circulo = std::get_if<Circle>(&forma)) return circulo->centre;
    if (const auto *elipse = std::get_if<Ellipse>(&forma)) return elipse->centre;
    if (const auto *punto = std::get_if<PointMark>(&forma)) return punto->position;
    if (const auto *rectangulo = std::get_if<Rectangle>(&forma)) return rectangulo->corner;
    if (const auto *ventana = std::get_if<Viewport>(&forma))
        return ventana->centre - Point{ventana->width / 2, ventana->height / 2};
    return {};
}

std::optional<Point> centroDe(const Shape &forma) {
    if (const auto *arco = std::get_if<Arc>(&forma)) return arco->centre;
    return std::holds_alternative<Circle>(forma) || std::holds_alternative<Ellipse>(forma) ? lugarDe(forma)
                                                                                           : std::nullopt;
}

// Where it meets the limit when it goes on, nearest to its own beginning. Lines and arcs as limits count as endless
// lines and whole circles, polylines only as far as they are drawn.
std::optional<Point> corteMasCercano(const Shape &forma, const Shape &limite) {
    const auto prolonga = std::holds_alternative<Polyline>(limite) ? curves::Extend::First : curves::Extend::Both;
    const std::vector<Point> cortes = curves::intersections(forma, limite, prolonga);
    const auto cercano =
        std::ranges::min_element(cortes, {}, [&](Point p) { return distance(curves::start(forma), p); });
    return cercano == cortes.end() ? std::nullopt : std::optional(*cercano);
}

// Where a place comes to lie: at the foot of its perpendicular on a line, towards the centre of a circle, else along
// the drawing's H/V angle.
std::optional<Point> sobreLimite(Point lugar, const Shape &limite, double anguloHV) {
    if (const auto *linea = std::get_if<Line>(&limite)) return PiePerpendicular(linea->start, linea->end, lugar);
    const Point hacia = centroDe(limite).value_or(polar(lugar, anguloHV, 1));
    return corteMasCercano(Line{lugar, hacia}, limite);
}

// The frame of a sheet's window, which goes along with it.
Id marcoDe(const Document &documento, Id id) {
    const EntityPtr entidad = documento.find(id);
    const auto *ventana = entidad ? entidad->as<Viewport>() : nullptr;
    return ventana ? ventana->outline : Id{};
}

void llevaALimite(Document &documento, const std::vector<Id> &ids, Id limite) {
    const Shape hasta = documento[limite].shape;
    std::vector<Id> marcos;
    for (const Id id : ids)
        if (const Id marco = marcoDe(documento, id)) marcos.push_back(marco);
    Undo paso(documento);
    for (const Id id : ids) {
        const EntityPtr entidad = id == limite || std::ranges::count(marcos, id) ? nullptr : documento.find(id);
        if (!entidad) continue;
        const Shape &forma = entidad->shape;
        if (const auto lugar = lugarDe(forma)) {
            if (const auto destino = sobreLimite(*lugar, hasta, documento.settings().orthoAngle))
                editing::transform(documento, std::array{id, marcoDe(documento, id)},
                                   Transform::move(*destino - *lugar));
        } else if (std::holds_alternative<Line>(forma) || std::holds_alternative<Arc>(forma)) {
            if (const auto corte = corteMasCercano(forma, hasta))
                editing::extend(documento, id, std::array{limite}, *corte);
        }
    }
    paso.commit();
}

} // namespace

void AlargaEntidades(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const bool elegidas = !vista.grips().empty();
    const std::vector<Id> ids = SeleccionaEntidades(vista);
    if (!dibujo.sigue()) return;
    if (!elegidas)
        tools::extend(vista, ids, textos::IndiqueEntidad,
                      [] { FIni->AnadeHistorial(Traduce("En esa dirección no hay nada hasta donde alargarla")); });
    else if (const auto limite = PideEntidad(vista, textos::SeleccioneEntidad))
        llevaALimite(dibujo.documento(), ids, limite->id);
}
