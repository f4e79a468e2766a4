// BORRA: erases what is selected. Walls, openings and jambs that go alone leave the walls around them whole.
#include "caras_muro.h"
#include "carpinteria.h"
#include "muros.h"
#include "ordenes.h"
#include "recubrimiento.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

Box conSuPareja(const Document &documento, const Entity &entidad) {
    Box caja = documento.box(entidad);
    if (const EntityPtr otra = EntidadEnlazada(documento, entidad)) caja.add(documento.box(*otra));
    return caja;
}

// The wall may end in a pillar there.
void retiraHueco(Document &documento, const Entity &mocheta, Id abertura = {}) {
    RetiraPilares(documento, {}, conSuPareja(documento, mocheta),
                  [&] { UneTrasBorrar(documento, mocheta.id, abertura); });
}

// Pillars that stand where it met other walls make way meanwhile. One that parts it from a wall in its line stays: else
// both would go.
void borraMuro(Document &documento, Id muro) {
    const Cara cara = *CaraDe(documento[muro].shape);
    std::vector<Id> enLinea = documento.all({.tags = {etiqueta::Muro, etiqueta::MuroCurvo}});
    std::erase_if(enLinea, [&](Id id) {
        const auto otra = CaraDe(documento[id].shape);
        return !otra || !EnLinea(cara, *otra);
    });
    bool hecho = false;
    Undo intento(documento);
    RetiraPilares(documento, {}, conSuPareja(documento, documento[muro]), [&] {
        hecho = std::ranges::all_of(enLinea, [&](Id id) { return documento.find(id) != nullptr; });
        if (hecho) RehaceExtremosMuro(documento, muro);
    });
    if (hecho) return intento.commit();
    intento.rollBack();
    RehaceExtremosMuro(documento, muro);
}

// With `conHueco` an opening goes with its jambs, and the gap in the wall stays.
void borra(Document &documento, const std::vector<Id> &ids, bool conHueco) {
    Undo paso(documento, "Borrar");
    const EntityPtr primera = documento.find(ids.front());
    if (ids.size() == 1 && EsCarpinteria(ClaseDe(documento, *primera))) {
        const EntityPtr mocheta = MochetaDe(documento, *primera->as<Insert>());
        if (mocheta && conHueco) {
            if (const EntityPtr otra = EntidadEnlazada(documento, *mocheta)) documento.remove(otra->id);
            documento.remove(mocheta->id);
        } else if (mocheta) {
            retiraHueco(documento, *mocheta, primera->id);
        }
    } else if (ids.size() == 2 && EsCaraMuro(*primera)) {
        borraMuro(documento, primera->id);
    } else if (ids.size() == 2 && EsMocheta(*primera)) {
        retiraHueco(documento, *primera);
    }
    std::vector<EntityPtr> pilares;
    for (const Id id : ids) {
        const EntityPtr entidad = documento.find(id);
        if (entidad && entidad->kind() == Kind::Insert) pilares.push_back(entidad);
        documento.remove(id);
    }
    RetiraPilares(documento, pilares);
    paso.commit();
}

} // namespace

void BorraSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const bool elegidas = !vista.grips().empty();
    do {
        const std::vector<Id> ids = SeleccionaEntidades(vista);
        if (ids.empty()) return;
        borra(dibujo.documento(), ids, vista.modifiers() & Qt::ControlModifier);
    } while (dibujo.sigue() && !elegidas);
}
