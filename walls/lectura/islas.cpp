/*
 * Turns what stands in a room into loops to cut out of it. Walls come first: from a face well
 * inside the room the outline around it is followed, and kept only if it encloses the wall's other
 * face. Pillar blocks that reach the room's box come next, drawn with their covering.
 */
#include "lectura/islas.h"

#include "cara.h"
#include "caras_muro.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "lectura/recinto.h"
#include "pilares.h"
#include "sitio_pilar.h"

using namespace engine;

namespace {

Point medio(const Shape &curva) {
    return curves::pointAt(curva, curves::length(curva) / 2);
}

// The room's own walls have faces on the outline itself, at distance 0, and must not count as
// islands.
bool dentro(const Polyline &contorno, Point punto) {
    return curves::inside(contorno, punto) && curves::nearest(contorno, punto)->distance > cerca;
}

// A free wall has the room all around it: its outline encloses its other face.
std::optional<Polyline> rodeado(const Document &documento, const Entity &cara) {
    const EntityPtr otra = EntidadEnlazada(documento, cara);
    auto borde = otra ? ContornoRecinto(documento, cara.id, 0) : std::nullopt;
    return borde && curves::inside(*borde, medio(otra->shape)) ? borde : std::nullopt;
}

} // namespace

std::vector<Loop> IslasDeRecinto(const Document &documento, const Polyline &contorno) {
    const Box caja = curves::box(contorno);
    std::vector<std::pair<Box, Polyline>> muros;
    for (const Id id : documento.in(caja, Reach::Crossing, {.tags = {etiqueta::Muro, etiqueta::MuroCurvo}})) {
        const Entity &cara = documento[id];
        const Point punto = medio(cara.shape);
        const auto rodea = [&](const auto &isla) {
            return isla.first.contains(punto) && curves::inside(isla.second, punto);
        };
        // Once an outline is kept, faces whose middle lies in it are skipped, so the second face
        // of the same wall gives no second island. Its box is tested first, which is cheaper.
        if (!dentro(contorno, punto) || std::ranges::any_of(muros, rodea)) continue;
        if (auto borde = rodeado(documento, cara))
            muros.emplace_back(curves::box(*borde).grown(cerca), std::move(*borde));
    }
    std::vector<Loop> islas;
    for (auto &[lugar, borde] : muros)
        islas.push_back({.vertices = std::move(borde.vertices), .cutOut = true});

    for (const Id id : documento.in(caja, Reach::Crossing, {.kinds = {Kind::Insert}, .blocks = {"VARKO_PI_"}})) {
        const Insert &insercion = *documento[id].as<Insert>();
        const auto pilar = LeePilar(documento.blocks()[insercion.block].name);
        if (!pilar) continue;
        const Transform donde = placement(insercion, {});
        // The covering depends on where the pillar stands, so the placement has to be known before
        // the outline.
        const Shape borde =
            curves::transformed(ContornoPilar(*pilar, GruesoRecubrimiento(documento, *pilar, donde)), donde);
        const auto *recto = std::get_if<Polyline>(&borde);
        islas.push_back({.vertices = (recto ? *recto : *ContornoDeFigura(borde)).vertices, .cutOut = true});
    }
    return islas;
}
