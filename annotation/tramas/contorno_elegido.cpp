#include "tramas/contorno_elegido.h"

#include "figuras.h"
#include "geometry/curves.h"
#include "lectura/recinto.h"
#include "poligono.h"
#include "textos_muros.h"
#include "ventana_dibujo.h"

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

std::optional<Contorno> PideRecinto(TForm1 &dibujo, const MuestraContorno &muestra) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const auto contorno = [&](const Picked &elegido) {
        return ContornoElegido(dibujo.documento(), elegido.id, vista.pixelSize());
    };
    const auto antes = [&](const Picked &elegido) {
        auto hallado = contorno(elegido);
        return hallado ? muestra(std::move(*hallado)) : std::vector<Entity>();
    };
    const auto elegido = vista.askEntity({.prompt = textos::IndiqueLineaPerimetro, .preview = antes});
    if (!elegido) return {};
    auto hallado = contorno(*elegido);
    return hallado ? hallado : Contorno{};
}

std::optional<Contorno> PidePuntos(TForm1 &dibujo) {
    const auto poligono = PidePoligonoSegnales(dibujo);
    return poligono ? std::optional(Contorno{{Lazo(*poligono)}}) : std::nullopt;
}
