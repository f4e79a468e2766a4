#include "pilares.h"

#include "ajustes.h"
#include "bloques.h"
#include "geometry/curves.h"
#include "mascaras.h"
#include "unidades.h"

using namespace engine;

// "VARKO_PI_400_300": both sides in thousandths of the drawing unit; 000 as the second: a round one.
QString NombrePilar(const Pilar &pillar) {
    const auto thousandths = [](double side) { return QString::number(std::llround(side * 1000)); };
    return PrefijoPilar + thousandths(pillar.largo) + '_' + (pillar.redondo ? "000" : thousandths(pillar.ancho));
}

std::optional<Pilar> LeePilar(const QString &block) {
    if (!block.startsWith(PrefijoPilar)) return {};
    const auto side = [&](int part) {
        return block.mid(PrefijoPilar.size()).section('_', part, part).toDouble() / 1000;
    };
    const double length = side(0), width = side(1);
    return width ? Pilar{length, width} : Pilar{length, length, true};
}

std::optional<Pilar> LeePilar(const Document &document, BlockId id) {
    const Block *block = document.blocks().find(id);
    std::optional<Pilar> pillar = block ? LeePilar(block->name) : std::nullopt;
    if (!pillar || document.entities(block->space).empty()) return pillar;
    const Shape &outline = document.entities(block->space).front()->shape;
    if (pillar->redondo ? !std::holds_alternative<Circle>(outline) : !std::holds_alternative<Polyline>(outline))
        return pillar;
    const Box box = curves::box(outline);
    return Pilar{box.max.x - box.min.x, box.max.y - box.min.y, pillar->redondo};
}

Shape ContornoPilar(const Pilar &pillar, double by) {
    const double x = pillar.largo / 2 + by, y = pillar.ancho / 2 + by;
    if (pillar.redondo) return Circle{{}, x};
    return Polyline{{{{-x, -y}}, {{-x, y}}, {{x, y}}, {{x, -y}}}, true};
}

BlockId DefinePilar(Document &document, const Pilar &pillar) {
    const QString name = NombrePilar(pillar);
    BlockId block = document.blocks().id(name);
    if (!block) {
        std::vector<Entity> entities{{.shape = ContornoPilar(pillar)}};
        NormalizaEntidadesBloque(document, entities, true);
        for (Entity &axis : EjesPilar(document, pillar.largo, pillar.ancho))
            entities.push_back(std::move(axis));
        block = document.defineBlock(name, {}, std::move(entities));
    }
    PreparaMascaras(document, block);
    return block;
}

std::vector<Entity> EjesPilar(const Document &document, double width, double depth) {
    if (ajustes.PonerEjesPilar != 1) return {};
    std::vector<Entity> axes;
    for (const Point half :
         {Point{width / 2 + ajustes.ExtensionEjesPilar, 0}, Point{0, depth / 2 + ajustes.ExtensionEjesPilar}})
        axes.push_back({.layer = document.layers().at(0).id,
                        .color = static_cast<Color>(ajustes.ColorEjesPilar),
                        .shape = Line{half * -1, half}});
    return axes;
}

void RehacePilares(Document &document) {
    std::vector<Block> pillars;
    for (const Block &block : document.blocks())
        if (LeePilar(block.name)) pillars.push_back(block);
    for (const Block &block : pillars) {
        const std::vector<EntityPtr> &old = document.entities(block.space);
        if (old.empty()) continue;
        std::vector<Entity> entities{*old.front()};
        const Pilar pillar = *LeePilar(document, block.id);
        for (Entity &axis : EjesPilar(document, pillar.largo, pillar.ancho))
            entities.push_back(std::move(axis));
        PreparaMascaras(document, document.defineBlock(block.name, block.base, std::move(entities), block.properties));
    }
}
