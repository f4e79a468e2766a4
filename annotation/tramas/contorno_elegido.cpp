#include "tramas/contorno_elegido.h"

#include "figuras.h"
#include "geometry/curves.h"
#include "lectura/recinto.h"

using namespace engine;

Loop Lazo(const Polyline &contorno) {
    return {.vertices = contorno.vertices, .smooth = contorno.smooth};
}

std::optional<Contorno> ContornoElegido(const Document &documento, Id lado, double holgura) {
    const EntityPtr entidad = documento.find(lado);
    if (!entidad) return {};
    if (const auto *trama = entidad->as<Hatch>()) return Contorno{trama->loops, lado};
    std::optional<Polyline> contorno;
    if (const auto *polilinea = entidad->as<Polyline>())
        contorno = *polilinea;
    else if (entidad->as<Line>() || entidad->as<Arc>())
        contorno = ContornoRecinto(documento, lado, holgura);
    if (!contorno) contorno = ContornoDeFigura(entidad->shape);
    if (!contorno) return {};
    contorno->closed = true;
    if (!(std::abs(curves::area(*contorno)) > 0)) return {};
    return Contorno{{Lazo(*contorno)}};
}
