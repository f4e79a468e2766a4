#include "mascaras.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "figuras.h"
#include "pilares.h"

using namespace engine;

namespace {

const QString outlinePoint = "Pborrado"; // one for each corner, on the first entity of the block

void fill(Document &document, Id id, const Fill &with) {
    document.change(id, [&](Entity &entity) {
        if (Rare<Fill> *own = fillOf(entity.shape)) *own = with;
    });
}

Fill outlined(Fill with) {
    with.outline = true;
    return with;
}

Fill pillar() {
    if (ajustes.RellenarPilar != 1) return outlined(RellenoZonaBorrado());
    return {.kind = Fill::Solid, .color = static_cast<Color>(ajustes.ColorRellenoPilar)};
}

void addZone(Document &document, SpaceId space, std::vector<Vertex> corners, bool smooth) {
    Entity zone{.layer = document.layers().at(0).id,
                .shape = Polyline{std::move(corners), true, smooth, RellenoZonaBorrado()}};
    zone.editProperties([](Properties &p) { p.add(etiqueta::ZonaBorrado, QString(" ")); });
    document.sendToBack(document.add(std::move(zone), space));
}

void pointsToZone(Document &document, SpaceId space, Id id) {
    std::vector<Vertex> corners;
    for (const Property &item : document[id].properties().items)
        if (const Point *at = std::get_if<Point>(&item.value);
            at && item.tag->compare(outlinePoint, Qt::CaseInsensitive) == 0)
            corners.push_back({*at});
    if (corners.size() < 3) return;
    document.change(id,
                    [](Entity &entity) { entity.editProperties([](Properties &p) { p.removeAll(outlinePoint); }); });
    addZone(document, space, std::move(corners), false);
}

} // namespace

void PreparaMascaras(Document &document, BlockId block) {
    const QString name = document.blocks()[block].name.toUpper();
    const SpaceId space = document.blocks()[block].space;
    const std::vector<Id> ids = document.ids(space);
    if (ids.empty()) return;
    if (name.startsWith(PrefijoPilar)) {
        const Kind kind = document[ids.front()].kind();
        if (kind == Kind::Polyline || kind == Kind::Circle) fill(document, ids.front(), pillar());
        return;
    }
    if (const TipoCarpinteria *joinery = TipoDe(name); joinery && joinery->hojas) {
        for (const Id id : ids) {
            const Entity &entity = document[id];
            const Polyline *outline = entity.as<Polyline>();
            if (entity.kind() == Kind::Rectangle || (outline && outline->vertices.size() == 4))
                fill(document, id, outlined(RellenoZonaBorrado()));
        }
        return;
    }
    if (document[ids.front()].properties().has(outlinePoint)) pointsToZone(document, space, ids.front());
    for (const Id id : ids) {
        const EntityPtr entity = document.find(id);
        if (!entity->properties().has(etiqueta::ZonaBorrado)) continue;
        if (const Hatch *hatch = entity->as<Hatch>()) {
            if (!hatch->loops.empty())
                addZone(document, space, hatch->loops.front().vertices, hatch->loops.front().smooth);
            document.remove(id);
        } else {
            fill(document, id, RellenoZonaBorrado());
            document.change(id, [&](Entity &e) { e.layer = document.layers().at(0).id; });
        }
    }
}
