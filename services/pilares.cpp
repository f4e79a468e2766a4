#include "pilares.h"

#include "ajustes.h"
#include "mascaras.h"
#include "unidades.h"

using namespace engine;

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

// "VARKO_PI_400_300": both sides in thousandths of the drawing unit; 000 as the second: a round one.
void RehacePilares(Document &document) {
    const QString prefix = "VARKO_PI_";
    std::vector<Block> pillars;
    for (const Block &block : document.blocks())
        if (block.name.startsWith(prefix)) pillars.push_back(block);
    for (const Block &block : pillars) {
        const auto side = [&](int part) {
            return LeeNumero(block.name.mid(prefix.size()).section('_', part, part)) / 1000;
        };
        const std::vector<EntityPtr> &old = document.entities(block.space);
        if (old.empty()) continue;
        std::vector<Entity> entities{*old.front()};
        for (Entity &axis : EjesPilar(document, side(0), side(1) > 0 ? side(1) : side(0)))
            entities.push_back(std::move(axis));
        PreparaMascaras(document,
                        document.defineBlock(block.name, block.base, std::move(entities), block.properties));
    }
}
