#include "segnales.h"

#include "ajustes.h"
#include "caras_muro.h"

using namespace engine;

namespace {

int fixedSize() {
    return -56 * ajustes.DimensionSenales;
}

Entity markAt(Point point) {
    Entity mark{.weight = 0, .color = static_cast<Color>(ajustes.ColorSenales), .shape = PointMark{point, fixedSize()}};
    mark.editProperties([](Properties &p) { p.add(etiqueta::Segnal, 0); });
    return mark;
}

} // namespace

void ColocaSegnales(Document &document, std::span<const Point> points) {
    Undo step(document);
    for (const Point point : points)
        document.add(markAt(point));
    step.commit();
}

void ActualizaSegnales(Document &document) {
    for (const Layout &layout : document.layouts())
        for (const Id old : document.all({.kinds = {Kind::Insert}, .tags = {etiqueta::Segnal}}, layout.space)) {
            document.add(markAt(document[old].as<Insert>()->position), layout.space);
            document.remove(old);
        }
}

void AplicaEstiloSegnales(Document &document) {
    for (const Layout &layout : document.layouts())
        for (const Id mark : document.all({.kinds = {Kind::Point}, .tags = {etiqueta::Segnal}}, layout.space))
            document.change(mark, [](Entity &e) { e.as<PointMark>()->fixedSize = fixedSize(); });
}

SegnalesOcultas::SegnalesOcultas(Document &d) : document(d) {
    for (const Layout &layout : document.layouts()) // a viewport shows the model's
        for (const Id mark : document.all({.kinds = {Kind::Point}, .tags = {etiqueta::Segnal}}, layout.space))
            if (!document.hidden(mark)) marks.push_back(mark);
    for (const Id mark : marks)
        document.hide(mark);
}

SegnalesOcultas::~SegnalesOcultas() {
    for (const Id mark : marks)
        document.hide(mark, false);
}
