#include "zonas_texto.h"

#include "bloques.h"
#include "caras_muro.h"
#include "figuras.h"
#include "orden_dibujo.h"

using namespace engine;

namespace {

const QString blockName = "VARKO_ZONAB";

// The text's box, as an insert of the unit square.
Insert over(const Document &document, const Entity &entity, BlockId block) {
    Entity level = entity;
    level.as<Text>()->rotation = 0;
    const Text &text = *entity.as<Text>();
    const Box box = document.box(level);
    return {block, Transform::rotate(text.position, text.rotation)(box.min), box.max.x - box.min.x,
            box.max.y - box.min.y, text.rotation};
}

// The one that the drawing has, or a new one.
BlockId zoneBlock(Document &document) {
    if (const BlockId there = document.blocks().id(blockName)) return there;
    std::vector<Entity> square{{.shape = Rectangle{{}, 1, 1, 0, RellenoZonaBorrado()}}};
    square[0].editProperties([](Properties &p) { p.add(etiqueta::ZonaBorrado, QString(" ")); });
    NormalizaEntidadesBloque(document, square, true);
    return document.defineBlock(blockName, {}, std::move(square));
}

} // namespace

void ActualizaZonaBorradoTexto(Document &document, Id id, bool wanted) {
    const EntityPtr text = document.find(id);
    if (!text || text->kind() != Kind::Text) return;
    const auto link = [&](Id zone) {
        document.change(id, [&](Entity &e) {
            e.editProperties([&](Properties &p) {
                p.removeAll(etiqueta::ZonaBorrado);
                if (zone) p.add(etiqueta::ZonaBorrado, zone);
            });
        });
    };
    EntityPtr zone = EntidadEnlazada(document, *text);
    const BlockId block = document.blocks().id(blockName);
    if (zone && (!zone->as<Insert>() || zone->as<Insert>()->block != block)) zone = nullptr;
    if (!wanted) {
        if (zone) document.remove(zone->id);
        if (text->properties().has(etiqueta::ZonaBorrado)) link({});
        return;
    }
    const Insert place = over(document, *text, zoneBlock(document));
    if (zone) {
        document.change(zone->id, [&](Entity &e) {
            e.shape = place;
            e.layer = text->layer;
        });
    } else {
        link(document.add(Entity{.layer = text->layer, .shape = place}, document.spaceOf(id)));
    }
    TraeAlFrenteConEnlace(document, id);
}

void CambiaTexto(Document &document, Id id, const std::function<void(Text &)> &edit) {
    Undo step(document);
    document.change(id, [&](Entity &entity) {
        if (auto *lines = entity.as<MultilineText>())
            edit(lines->text);
        else if (Text *text = entity.as<Text>())
            edit(*text);
    });
    if (const EntityPtr text = document.find(id); text && text->properties().has(etiqueta::ZonaBorrado))
        ActualizaZonaBorradoTexto(document, id, true);
    step.commit();
}

void AjustaZonasTextos(Document &document) {
    for (const SpaceId space : Espacios(document))
        for (const Id text : document.all({.kinds = {Kind::Text}, .tags = {etiqueta::ZonaBorrado}}, space))
            ActualizaZonaBorradoTexto(document, text, true);
}

void ActualizaZonasTextos(Document &document) {
    const std::vector<Id> texts = document.all({.kinds = {Kind::Text}, .tags = {etiqueta::ZonaBorrado}});
    if (!texts.empty() && !EntidadEnlazada(document, document[texts.front()])) AjustaZonasTextos(document);
}
