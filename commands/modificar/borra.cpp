// BORRA: erases what is selected. One wall that goes alone leaves those that it met whole; so does an opening, or its
// jambs, with the wall in which it was. With Ctrl the gap of an opening stays.
#include "caras_muro.h"
#include "carpinteria.h"
#include "muros.h"
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

using namespace engine;

static void borra(Document &documento, std::vector<Id> ids, bool conHueco) {
    Undo paso(documento);
    const Entity &primera = documento[ids.front()];
    if (ids.size() == 1 && EsCarpinteria(ClaseDe(documento, primera))) {
        const EntityPtr mocheta = MochetaDe(documento, *primera.as<Insert>());
        if (mocheta && conHueco)
            ids = AgrupaEnlazados(documento, std::array{mocheta->id, primera.id});
        else if (mocheta)
            UneTrasBorrar(documento, mocheta->id);
    } else if (ids.size() == 2 && EsMocheta(primera)) {
        UneTrasBorrar(documento, primera.id);
    } else if (ids.size() == 2 && EsCaraMuro(primera)) {
        RehaceExtremosMuro(documento, primera.id);
    }
    for (const Id id : ids)
        documento.remove(id);
    paso.commit();
}

void BorraSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const bool elegidas = !vista.grips().empty();
    do {
        const std::vector<Id> ids = SeleccionaEntidades(vista);
        if (ids.empty()) return;
        borra(dibujo.documento(), ids, vista.modifiers() & Qt::ControlModifier);
    } while (dibujo.sigue() && !elegidas);
}
