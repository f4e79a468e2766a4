// BORRA: erases what is selected. Walls, openings and jambs that go alone leave the walls around them whole.
#include "borra.h"

#include "caras_muro.h"
#include "carpinteria.h"
#include "en_muro.h"
#include "muros_idos.h"
#include "ocultos.h"
#include "ordenes.h"
#include "seleccion.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

void Borra(Document &documento, std::vector<Id> ids, bool conHueco) {
    std::optional<DejaHuecos> abiertos;
    if (conHueco) abiertos.emplace();
    Undo paso(documento, "Borrar");
    for (const Id id : std::vector(ids))
        if (conHueco && EsCarpinteria(ClaseDe(documento, documento[id])))
            for (const EntityPtr &mocheta : MochetasDe(documento, *documento[id].as<Insert>()))
                if (mocheta) ids.push_back(mocheta->id);
    SacaMuros(documento, ids);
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
        const auto esMocheta = [&](Id id) { return EsMocheta(vista.document()[id]); };
        const std::vector<Id> todas = ParaBorrar(vista.document(), ids);
        const bool soloMochetas = std::ranges::all_of(ids, esMocheta); // then the door stays
        Borra(dibujo.documento(), soloMochetas ? ids : todas, vista.modifiers() & Qt::ControlModifier);
        if (const std::size_t quedan = todas.size() - ids.size(); soloMochetas && quedan)
            FIni->AnadeHistorial(Traduce("Carpinterías que quedan sin hueco: ") + QString::number(quedan));
    } while (dibujo.sigue() && !elegidas);
}
