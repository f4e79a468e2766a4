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

// The texts that the user fills stand in the layout, beside the title block. In its block they wait as attributes,
// which no insert shows.
std::vector<Text> camposDe(Document &documento, BlockId bloque) {
    const SpaceId dentro = documento.blocks()[bloque].space;
    std::vector<Text> campos;
    for (const Id id : documento.ids(dentro)) {
        const Entity &campo = documento[id];
        if (!campo.properties().has(etiqueta::EnCajetin)) continue;
        if (const auto *atributo = campo.as<AttributeDefinition>()) campos.push_back(atributo->attribute->text);
        if (!campo.as<Text>()) continue;
        campos.push_back(*campo.as<Text>());
        const Attribute atributo{
            .tag = QString("CAMPO%1").arg(campos.size()), .prompt = campos.back().string, .text = campos.back()};
        documento.change(id, [&](Entity &entidad) { entidad.shape = AttributeDefinition{atributo}; });
    }
    return campos;
}

void ponCampos(Document &documento, SpaceId espacio, const Insert &cajetin) {
    const Transform sitio = placement(cajetin, documento.blocks()[cajetin.block].base);
    std::vector<Point> llenos; // from an earlier time
    for (const Id id : documento.all({.kinds = {Kind::Text}, .tags = {etiqueta::EnCajetin}}, espacio))
        llenos.push_back(documento[id].as<Text>()->position);
    for (const Text &campo : camposDe(documento, cajetin.block)) {
        const Shape texto = transformed(Entity{.shape = campo}, sitio).shape;
        const Text &puesto = std::get<Text>(texto);
        if (std::ranges::any_of(llenos, [&](Point p) { return distance(p, puesto.position) < puesto.height; }))
            continue;
        documento.change(documento.add(texto, espacio), [](Entity &entidad) {
            entidad.editProperties([](Properties &p) { p.add(etiqueta::EnCajetin, 1); });
        });
    }
}

// Those that nobody has filled.
void quitaCampos(Document &documento, SpaceId espacio, BlockId bloque) {
    for (const Text &campo : camposDe(documento, bloque))
        for (const Id id : documento.all({.kinds = {Kind::Text}, .tags = {etiqueta::EnCajetin}}, espacio))
            if (documento[id].as<Text>()->string == campo.string) documento.remove(id);
}

// Fields stand on paper only: the model's title block goes with the print window, and leaves them empty.
bool ponCajetin(Document &documento, SpaceId espacio, Id &id, Insert nuevo) {
    const bool papel = espacio != documento.model();
    const EntityPtr hay = documento.find(id);
    const Insert *antes = hay ? hay->as<Insert>() : nullptr;
    if (antes && antes->block == nuevo.block) {
        nuevo.attributes = antes->attributes;
        if (nuevo == *antes) return false;
        const Point base = documento.blocks()[nuevo.block].base;
        const Transform por = placement(nuevo, base) * placement(*antes, base).inverse();
        nuevo.attributes = transformed(*hay, por).as<Insert>()->attributes;
        llevaCampos(documento, espacio, por);
    } else {
        camposDe(documento, nuevo.block);
        if (papel && antes) quitaCampos(documento, espacio, antes->block);
        if (papel) ponCampos(documento, espacio, nuevo);
    }
    return pon(documento, espacio, id, nuevo);
}

void quitaCajetin(Document &documento, SpaceId espacio, Id &id) {
    const EntityPtr hay = documento.find(id);
    const Insert *cajetin = hay ? hay->as<Insert>() : nullptr;
    if (cajetin && espacio != documento.model()) quitaCampos(documento, espacio, cajetin->block);
    quita(documento, id);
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
        quitaCajetin(documento, espacio, puestos.cajetin);
    if (nuevo && puestos.marco) documento.bringToFront(puestos.marco);
}

void QuitaMarco(Document &documento, Puestos &puestos) {
    quita(documento, puestos.marco);
    quita(documento, puestos.cajetin);
}
