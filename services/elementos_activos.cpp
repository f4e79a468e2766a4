/*
 * Sorts each entity into one Clase and hides those whose class is switched off. ClaseDe goes by
 * the kind of shape first, then by the tags in its properties, its fill or the name of its block.
 * AplicaElementosActivos runs this over all layouts and writes the result to the document, so a
 * new entity or a changed tag counts only after it is run again.
 */
#include "elementos_activos.h"

#include "caras_muro.h"
#include "carpinteria.h"
#include "pilares.h"

using namespace engine;

namespace {

Clase claseDeBloque(const QString &name) {
    // The table of carpentry goes first, so a name found there is never tested for the pillar
    // prefix.
    if (const TipoCarpinteria *kind = TipoDe(name)) return kind->clase;
    if (name.startsWith(PrefijoPilar)) return Clase::Pilares;
    return name == u"VARKO_ZONAB" ? Clase::Textos : Clase::Bloques;
}

} // namespace

Clase ClaseDe(const Document &document, const Entity &entity) {
    const auto has = [&](const QString &tag) { return entity.properties().has(tag); };
    const Rare<Fill> *fill = fillOf(entity.shape);
    // A filled figure counts as a hatch: a circle with a solid fill goes off with Tramas, not with
    // Circulos. Curved walls and tagged polygons return before this is asked, so they keep their
    // class when filled.
    const auto unlessFilled = [&](Clase kind) { return fill && (*fill)->kind != Fill::None ? Clase::Tramas : kind; };
    switch (entity.kind()) {
    case Kind::Line:
        return has(etiqueta::Muro) || has(etiqueta::Mocheta) ? Clase::MurosRectos : Clase::Rectas;
    case Kind::Arc:
        return has(etiqueta::MuroCurvo) ? Clase::MurosCurvos : unlessFilled(Clase::Arcos);
    case Kind::Circle:
        return unlessFilled(Clase::Circulos);
    case Kind::Ellipse:
        return unlessFilled(Clase::Elipses);
    case Kind::Polyline:
        if (has(etiqueta::Poligono)) return Clase::Poligonos;
        return unlessFilled(entity.as<Polyline>()->smooth ? Clase::CurvasPuntos : Clase::Polilineas);
    case Kind::Rectangle:
        return unlessFilled(Clase::Rectangulos);
    case Kind::Point:
        return has(etiqueta::Segnal) ? Clase::Segnales : Clase::Puntos;
    case Kind::Insert: {
        const Block *block = document.blocks().find(entity.as<Insert>()->block);
        const Clase kind = claseDeBloque(block ? block->name : QString());
        // The user's tag decides only when the name gave a plain block; a block known as a door or
        // a pillar keeps that class.
        return kind == Clase::Bloques && has(etiqueta::CarpinteriaUsuario) ? Clase::CarpinteriasUsuario : kind;
    }
    case Kind::Text:
    case Kind::MultilineText:
    case Kind::ArcText:
        return Clase::Textos;
    case Kind::Dimension:
        return Clase::Cotas;
    case Kind::Hatch:
        return Clase::Tramas;
    case Kind::Image:
        return Clase::Imagenes;
    default:
        return Clase::Ninguna;
    }
}

void AplicaElementosActivos(Document &document, const ElementosActivos &active) {
    for (const Layout &layout : document.layouts())
        for (const EntityPtr &entity : document.entities(layout.space))
            if (!document.layers()[entity->layer].frozen)
                document.hide(entity->id, !active[ClaseDe(document, *entity)]);
    // Erase zones have a switch of their own in the document's settings, as ClaseDe puts a figure
    // with such a solid fill among Tramas.
    document.changeSettings([&](Settings &s) { s.masks = active[Clase::ZonasBorrado]; });
}
