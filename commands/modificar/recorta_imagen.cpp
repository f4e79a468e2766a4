// RECORTAIM: shows only what lies inside an outline of an image, or the whole of a clipped one again.
#include "geometry/curves.h"
#include "ordenes.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

#include <QScopeGuard>

using namespace engine;

namespace {

// The outline in the image's pixels.
std::vector<Point> recorte(const Document &documento, const ImageReference &imagen, const Shape &contorno) {
    const Transform enPixeles = placement(imagen, documento.images()[imagen.image]).inverse();
    const Box caja = curves::box(contorno);
    std::vector<Point> puntos;
    for (const Point punto : curves::sample(contorno, 0.001 * std::max(caja.width(), caja.height())))
        puntos.push_back(enPixeles(punto));
    if (curves::isClosed(contorno)) puntos.pop_back(); // it came back to the first
    return puntos;
}

void pon(Document &documento, Id imagen, const std::vector<Point> &puntos) {
    documento.change(imagen, [&](Entity &entidad) { entidad.as<ImageReference>()->clip = puntos; });
}

} // namespace

void RecortaImagen(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const auto sinResalte = qScopeGuard([&vista] { vista.setHighlight({}); });
    while (dibujo.sigue()) {
        vista.setHighlight({});
        const auto imagen = PideEntidad(vista, textos::IndiqueImagen, {.kinds = {Kind::Image}, .locked = false});
        if (!imagen) continue;
        const auto referencia = *documento[imagen->id].as<ImageReference>();
        if (!referencia.clip.empty()) {
            pon(documento, imagen->id, {});
            continue;
        }
        vista.setHighlight(std::array{imagen->id});
        const auto contorno = PideEntidad(vista, textos::IndiqueEntidad, {.kinds = tools::curveKinds});
        if (contorno) pon(documento, imagen->id, recorte(documento, referencia, documento[contorno->id].shape));
    }
}
