#include "segnales.h"

#include "ajustes.h"
#include "caras_muro.h"

using namespace engine;

namespace {

int fixedSize() {
    return -56 * ajustes.DimensionSenales;
}

} // namespace

void ColocaSegnales(Document &document, std::span<const Point> points) {
    Undo step(document, "Señal");
    for (const Point point : points) {
        Entity mark{
            .weight = 0, .color = static_cast<Color>(ajustes.ColorSenales), .shape = PointMark{point, fixedSize()}};
        mark.editProperties([](Properties &p) { p.add(etiqueta::Segnal, 0); });
        document.add(mark);
    }
    step.commit();
}

void AplicaEstiloSegnales(Document &document) {
    for (const Layout &layout : document.layouts())
        for (const Id mark : document.all({.kinds = {Kind::Point}, .tags = {etiqueta::Segnal}}, layout.space))
            document.change(mark, [](Entity &e) { e.as<PointMark>()->fixedSize = fixedSize(); });
}
