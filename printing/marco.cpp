// Applies a plan of the sheet to the drawing.
#include "marco.h"

#include "caras_muro.h"
#include "presentaciones/presentaciones.h"
#include "zonas_texto.h"

using namespace engine;

namespace {

// What is there keeps its handle and look. True: it is new.
bool pon(Document &documento, SpaceId espacio, Id &id, const Shape &forma) {
    const EntityPtr hay = documento.find(id);
    if (!hay) id = documento.add(forma, espacio);
    if (hay && !(hay->shape == forma)) documento.change(id, [&](Entity &entidad) { entidad.shape = forma; });
    return !hay;
}

void quita(Document &documento, Id &id) {
    documento.remove(std::exchange(id, {}));
}

void llevaCampos(Document &documento, SpaceId espacio, const Transform &por) {
    for (const Id id : documento.all({.tags = {etiqueta::EnCajetin}}, espacio)) {
        documento.change(id, [&](Entity &texto) { texto = transformed(texto, por); });
        if (documento[id].properties().has(etiqueta::ZonaBorrado)) ActualizaZonaBorradoTexto(documento, id, true);
    }
}

bool ponCajetin(Document &documento, SpaceId espacio, Id &id, Insert nuevo) {
    const EntityPtr hay = documento.find(id);
    const Insert *antes = hay ? hay->as<Insert>() : nullptr;
    if (antes && antes->block == nuevo.block) {
        const Point base = documento.blocks()[nuevo.block].base;
        nuevo.attributes = antes->attributes;
        if (nuevo == *antes) return false;
        const Transform por = placement(nuevo, base) * placement(*antes, base).inverse();
        nuevo.attributes = transformed(*hay, por).as<Insert>()->attributes;
        llevaCampos(documento, espacio, por);
    }
    return pon(documento, espacio, id, nuevo);
}

} // namespace

Puestos LeePuestos(const Document &documento, LayoutId id) {
    const Layout &presentacion = documento.layouts()[id];
    const auto puesto = [&](const QString &etiqueta) {
        const Property *item = presentacion.properties.find(etiqueta);
        const EntityPtr entidad = item ? documento.find(item->handle()) : nullptr;
        return entidad && documento.spaceOf(entidad->id) == presentacion.space ? entidad->id : Id{};
    };
    if (documento.layouts().position(id) == 0) return {};
    return {puesto(etiqueta::Margen), puesto(etiqueta::Cajetin)};
}

void AplicaPlano(Document &documento, LayoutId id, const Plano &plano, Puestos &puestos) {
    const Layout &presentacion = documento.layouts()[id];
    const SpaceId espacio = presentacion.space;
    if (!(presentacion.print == plano.papel)) documento.change(id, [&](Layout &l) { l.print = plano.papel; });
    bool nuevo = false;
    if (plano.marco.empty())
        quita(documento, puestos.marco);
    else
        nuevo = pon(documento, espacio, puestos.marco,
                    Rectangle{plano.marco.min, plano.marco.width(), plano.marco.height()});
    if (plano.cajetin && plano.cajetin->block)
        nuevo |= ponCajetin(documento, espacio, puestos.cajetin, *plano.cajetin);
    else
        quita(documento, puestos.cajetin);
    if (nuevo && puestos.marco) documento.bringToFront(puestos.marco);
}

void QuitaMarco(Document &documento, Puestos &puestos) {
    quita(documento, puestos.marco);
    quita(documento, puestos.cajetin);
}
