#include "orden_dibujo.h"

#include "caras_muro.h"
#include "seleccion.h"

using namespace engine;

void TraeAlFrenteConEnlace(Document &document, Id id) {
    const EntityPtr entity = document.find(id);
    if (!entity) return;
    if (const EntityPtr linked = EntidadEnlazada(document, *entity)) document.bringToFront(linked->id);
    document.bringToFront(id);
}

void MandaAlFondoObjeto(Document &document, Id id) {
    const EntityPtr entity = document.find(id);
    if (!entity) return;
    const EntityPtr linked = EntidadEnlazada(document, *entity);
    document.sendToBack(id);
    if (entity->kind() == Kind::Text && entity->properties().has(etiqueta::ZonaBorrado)) {
        document.change(id,
                        [](Entity &e) { e.editProperties([](Properties &p) { p.remove(etiqueta::ZonaBorrado); }); });
        if (linked) document.remove(linked->id);
    } else if (linked) {
        document.sendToBack(linked->id);
    }
}

void OrdenaSeleccion(DrawingView &view, Orden where) {
    const std::vector<Id> chosen = SeleccionaEntidades(view);
    Undo step(view.document());
    for (const Id id : chosen)
        (where == Orden::AlFrente ? TraeAlFrenteConEnlace : MandaAlFondoObjeto)(view.document(), id);
    step.commit();
}
