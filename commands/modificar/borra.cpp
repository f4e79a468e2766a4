// BORRA: erases what is selected. Walls, openings and jambs that go alone leave the walls around them whole.
#include "borra.h"

#include "caras_muro.h"
#include "carpinteria.h"
#include "muros.h"
#include "ordenes.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

using namespace engine;

static void borra(Document &documento, std::vector<Id> ids, bool conHueco) {
    Undo paso(documento, "Borrar");
    const EntityPtr primera = documento.find(ids.front());
    EntityPtr mocheta;
    if (ids.size() == 1 && EsCarpinteria(ClaseDe(documento, *primera)))
        mocheta = MochetaDe(documento, *primera->as<Insert>());
    else if (ids.size() == 2 && EsMocheta(*primera))
        mocheta = primera;
    else if (ids.size() == 2 && EsCaraMuro(*primera))
        RehaceExtremosMuro(documento, primera->id);
    if (mocheta && conHueco) {
        ids.push_back(mocheta->id);
        if (const EntityPtr otra = EntidadEnlazada(documento, *mocheta)) ids.push_back(otra->id);
    } else if (mocheta) {
        UneTrasBorrar(documento, mocheta->id);
    }
    for (const Id id : ids)
        documento.remove(id);
    paso.commit();
}
void Borra(Document &documento, std::vector<Id> ids, bool) {
    Undo paso(documento, "Borrar");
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
