// RECORTAIM: shows only what lies inside an outline of an image, or the whole of a clipped one again.
#include "geometry/curves.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "traduccion.h"
#include "ventana_dibujo.h"

#include <QScopeGuard>

using namespace engine;

namespace {

// Any entity may be the outline: what is no line or curve counts with its border or its box.
Shape contornoDe(const Document &documento, const Entity &entidad) {
    if (const auto *trama = entidad.as<Hatch>()) return Polyline{trama->loops.front().vertices, true};
    return curves::isCurve(entidad.shape) ? entidad.shape : curves::ring(documento.box(entidad).corners());
}

// The outline in the image's pixels.
std::vector<Point> recorte(const Document &documento, const ImageReference &imagen, const Shape &contorno) {
    const Transform enPixeles = imageTransform(imagen, documento.images()[imagen.image]).inverse();
    const Box caja = curves::box(contorno);
    std::vector<Point> puntos;
    for (const Point punto : curves::sample(contorno, 0.001 * std::max(caja.width(), caja.height())))
        puntos.push_back(enPixeles(punto));
    if (curves::isClosed(contorno)) puntos.pop_back(); // the first one again
    return puntos;
}

// A straight line, or an outline beside the image, would leave nothing to see, nor to pick afterwards.
bool muestraAlgo(const std::vector<Point> &puntos, const Image &imagen) {
    Box caja;
    for (const Point punto : puntos)
        caja.add(punto);
    return puntos.size() > 2 && caja.meets(Box({}, {double(imagen.width), double(imagen.height)}));
}

void escribeRecorte(Document &documento, Id imagen, const std::vector<Point> &puntos) {
    documento.change(imagen, [&](Entity &entidad) { entidad.as<ImageReference>()->clip = puntos; });
}

} // namespace

void RecortaImagen(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const auto sinResalte = qScopeGuard([&vista] { vista.setHighlight({}); });
    while (dibujo.sigue()) {
        vista.setHighlight({});
        const auto imagen = PideEntidad(vista, Traduce("Indique imagen"), {.kinds = {Kind::Image}, .locked = false});
        if (!imagen) continue;
        const auto referencia = *documento[imagen->id].as<ImageReference>();
        if (!referencia.clip.empty()) {
            escribeRecorte(documento, imagen->id, {});
            continue;
        }
        vista.setHighlight(std::array{imagen->id});
        const auto contorno = PideEntidad(vista, textos::IndiqueEntidad, {.except = {imagen->id}});
        if (!contorno) continue;
        const std::vector<Point> puntos =
            recorte(documento, referencia, contornoDe(documento, documento[contorno->id]));
        if (muestraAlgo(puntos, documento.images()[referencia.image]))
            escribeRecorte(documento, imagen->id, puntos);
        else
            vista.refuse(textos::DatosErroneos);
    }
}
