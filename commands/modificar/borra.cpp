// BORRA: erases what is selected. Walls, openings and jambs that go alone leave the walls around them whole.
#include "borra.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "en_muro.h"
#include "geometry/curves.h"
#include "muros.h"
#include "ocultos.h"
#include "ordenes.h"
#include "recubrimiento.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

#include <unordered_set>

using namespace engine;

namespace {

Box conSuPareja(const Document &documento, const Entity &entidad) {
    Box caja = documento.box(entidad);
    if (const EntityPtr otra = EntidadEnlazada(documento, entidad)) caja.add(documento.box(*otra));
    return caja;
}

std::vector<Id> murosJunto(const Document &documento, Id muro) {
    return documento.in(conSuPareja(documento, documento[muro]).grown(0.5 / MetrosPorUnidad()), Reach::Crossing,
                        {.tags = {etiqueta::Muro, etiqueta::MuroCurvo}});
}

// Pillars that stand where it met other walls make way meanwhile. One that parts it from a wall in its line stays: else
// both would go.
void borraMuro(Document &documento, Id muro) {
    const Cara cara = *CaraDe(documento[muro].shape);
    std::vector<Id> enLinea = murosJunto(documento, muro);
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

// One by one. A wall between two pieces of another one waits until those that are chosen have gone: they would become
// one, and go or stay together.
void borraMuros(Document &documento, const std::vector<Id> &ids) {
    const std::unordered_set<Id> elegidas(ids.begin(), ids.end());
    std::vector<Id> muros;
    for (const Id id : ids) {
        const EntityPtr otra = EsCaraMuro(documento[id]) ? EntidadEnlazada(documento, documento[id]) : nullptr;
        if (otra && id < otra->id && elegidas.contains(otra->id)) muros.push_back(id);
    }
    for (std::size_t quedan = muros.size() + 1; muros.size() < quedan;) {
        quedan = muros.size();
        std::erase_if(muros, [&](Id muro) {
            const EntityPtr una = documento.find(muro), pareja = una ? EntidadEnlazada(documento, *una) : nullptr;
            if (!pareja) return true;              // a short piece that went with another wall
            std::vector<EntityPtr> tambien, otros; // chosen ones around it, and those that stay
            for (const Id id : murosJunto(documento, muro))
                if (id != muro && id != pareja->id && GruesoMuro(documento, documento[id]) > cerca)
                    (elegidas.contains(id) ? tambien : otros).push_back(documento.find(id));
            if (otros.empty() && elegidas.size() > 2) { // one alone may have covered others
                documento.remove(pareja->id);
                documento.remove(muro);
                return true;
            }
            Undo intento(documento);
            borraMuro(documento, muro);
            const auto falta = [&](const EntityPtr &cara) { return !documento.find(cara->id); };
            const auto seHaceUno = [&](const EntityPtr &cara) { // with a piece that stays
                return curves::length(documento[cara->id].shape) > curves::length(cara->shape) + cerca &&
                       std::ranges::any_of(otros, [&](const EntityPtr &otra) {
                           return falta(otra) && EnLinea(*CaraDe(cara->shape), *CaraDe(otra->shape));
                       });
            };
            if (std::ranges::any_of(tambien, falta) || std::ranges::any_of(tambien, seHaceUno))
                return intento.rollBack(), false;
            return intento.commit(), true;
        });
    }
}

} // namespace

void Borra(Document &documento, std::vector<Id> ids, bool conHueco) {
    std::optional<DejaHuecos> abiertos;
    if (conHueco) abiertos.emplace();
    Undo paso(documento, "Borrar");
    for (const Id id : std::vector(ids))
        if (conHueco && EsCarpinteria(ClaseDe(documento, documento[id])))
            if (const EntityPtr mocheta = MochetaDe(documento, *documento[id].as<Insert>())) {
                ids.push_back(mocheta->id);
                if (const EntityPtr otra = EntidadEnlazada(documento, *mocheta)) ids.push_back(otra->id);
            }
    borraMuros(documento, ids);
    for (const Id id : ids)
        documento.remove(id);
    paso.commit();
}

void BorraSeleccion(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const bool elegidas = !vista.grips().empty();
    do {
        const std::vector<Id> ids = ConOcultos(vista.document(), SeleccionaEntidades(vista));
        if (ids.empty()) return;
        Borra(dibujo.documento(), ids, vista.modifiers() & Qt::ControlModifier);
    } while (dibujo.sigue() && !elegidas);
}
