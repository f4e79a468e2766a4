#include "segnales.h"

#include "ajustes.h"
#include "caras_muro.h"

using namespace engine;

namespace {

int fixedSize() {
    return -56 * ajustes.DimensionSenales;
}

} // namespace

Id ColocaSegnal(Document &document, Point at) {
    Entity mark{.linetype = document.current().linetype,
                .weight = 0,
                .color = static_cast<Color>(ajustes.ColorSenales),
                .shape = PointMark{at, fixedSize()}};
    mark.editProperties([](Properties &p) { p.add(etiqueta::Segnal, 0); });
    return document.add(mark);
}

void AplicaEstiloSegnales(Document &document) {
    for (const Layout &layout : document.layouts())
        for (const Id mark : document.all({.kinds = {Kind::Point}, .tags = {etiqueta::Segnal}}, layout.space))
            document.change(mark, [](Entity &e) { e.as<PointMark>()->fixedSize = fixedSize(); });
}
