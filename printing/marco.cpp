// Applies a plan of the sheet to the drawing.
#include "marco.h"

#include "caras_muro.h"
#include "presentaciones/presentaciones.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

// An entity that is there already keeps its handle and look. True: it is new.
bool dibuja(Document &documento, SpaceId espacio, Id &id, const Shape &forma) {
    // When nothing is found under id, the new entity's id is written back through the reference,
    // so the next plan changes that entity instead of adding a second one.
    const EntityPtr hay = documento.find(id);
    if (!hay) id = documento.add(forma, espacio);
    if (hay) documento.change(id, [&](Entity &entidad) { entidad.shape = forma; });
    return !hay;
}

void quita(Document &documento, Id &id) {
    // The caller's id is emptied before the removal, so a later dibuja starts afresh with a new
    // entity.
    documento.remove(std::exchange(id, {}));
}

void llevaTextos(Document &documento, SpaceId espacio, const Transform &por) {
    for (const Id id : documento.all({.tags = {etiqueta::EnCajetin}}, espacio)) {
        documento.change(id, [&](Entity &texto) { texto = transformed(texto, por); });
        // Done after the move, so that it works from the text's new place.
        if (documento[id].properties().has(etiqueta::ZonaBorrado)) ActualizaZonaBorradoTexto(documento, id, true);
    }
}

// The user's texts go along with the same block only: in another one they would stand anywhere.
bool dibujaCajetin(Document &documento, SpaceId espacio, Id &id, Insert nuevo) {
    const EntityPtr hay = documento.find(id);
    const Insert *antes = hay ? hay->as<Insert>() : nullptr;
    if (antes && antes->block == nuevo.block) {
        // The plan's insert comes without attributes. Taking over the old ones first lets the
        // comparison below see only place, scale and the like; an unchanged title block then
        // leaves the drawing untouched.
        nuevo.attributes = antes->attributes;
        if (nuevo == *antes) return false;
        const Point base = documento.blocks()[nuevo.block].base;
        // Read from right to left: the old insertion is undone, then the new one is applied. With
        // both at scale 1 and unturned, a move from (10,0) to (30,0) takes a text at (12,5) to
        // (32,5).
        const Transform por = insertTransform(nuevo, base) * insertTransform(*antes, base).inverse();
        nuevo.attributes = transformed(*hay, por).as<Insert>()->attributes;
        llevaTextos(documento, espacio, por);
    }
    return dibuja(documento, espacio, id, nuevo);
}

} // namespace

Puestos LeePuestos(const Document &documento, LayoutId id) {
    const Layout &presentacion = documento.layouts()[id];
    const auto puesto = [&](const QString &etiqueta) {
        const Property *item = presentacion.properties.find(etiqueta);
        const EntityPtr entidad = item ? documento.find(item->handle()) : nullptr;
        // An id counts only while its entity exists and stands in this layout's own space.
        // Otherwise it comes back empty and AplicaPlano draws a new one.
        return entidad && documento.spaceOf(entidad->id) == presentacion.space ? entidad->id : Id{};
    };
    if (documento.layouts().position(id) == 0) return {};
    return {puesto(etiqueta::Margen), puesto(etiqueta::Cajetin)};
}

void AplicaPlano(Document &documento, LayoutId id, const Plano &plano, Puestos &puestos) {
    const Layout &presentacion = documento.layouts()[id];
    const SpaceId espacio = presentacion.space;
    documento.change(id, [&](Layout &l) { l.print = plano.papel; });
    // The plan's places are in the turned drawing, so the opposite turn about the origin brings
    // them back.
    const Transform alDibujo = Transform::rotate({}, -plano.papel.rotation);
    bool nuevo = false;
    if (plano.marco.empty())
        quita(documento, puestos.marco);
    else
        nuevo = dibuja(documento, espacio, puestos.marco,
                       Rectangle{alDibujo(plano.marco.min), plano.marco.width(), plano.marco.height(),
                                 plano.papel.rotation ? -plano.papel.rotation : 0});
    if (plano.cajetin && plano.cajetin->block) {
        Insert cajetin = *plano.cajetin;
        cajetin.position = alDibujo(cajetin.position);
        cajetin.rotation -= plano.papel.rotation;
        // With || instead of |= the title block would not be drawn whenever the frame is new.
        nuevo |= dibujaCajetin(documento, espacio, puestos.cajetin, cajetin);
    } else {
        quita(documento, puestos.cajetin);
    }
    if (nuevo && puestos.marco) documento.bringToFront(puestos.marco);
}
