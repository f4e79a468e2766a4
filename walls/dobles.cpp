#include "dobles.h"

#include "cara.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "elementos_activos.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "ocultos.h"
#include "sitio_pilar.h"

#include <set>

using namespace engine;

namespace {

class Dobles {
public:
    Dobles(Document &d, const std::vector<StepObserver::Touched> &cambios)
        : documento(d), ocultas(InsercionesOcultas(d)) {
        for (const auto &[antes, ahora, espacio] : cambios)
            if (ahora && espacio == documento.space() && documento.find(ahora->id) &&
                (!antes || antes->shape != ahora->shape))
                nuevos.insert(ahora->id);
    }

    void quita() {
        for (const Id id : nuevos) {
            const EntityPtr una = documento.find(id);
            if (!una || !repetida(*una)) continue;
            if (EsMocheta(*una)) {
                const EntityPtr otra = EntidadEnlazada(documento, *una);
                if (!otra || !repetida(*otra)) continue;
                quitaPiezas(*una, *otra);
                documento.remove(otra->id);
            }
            documento.remove(id);
        }
    }

private:
    bool esAnterior(Id una, Id otra) const {
        return nuevos.contains(otra) && (!nuevos.contains(una) || una < otra) && una != otra;
    }
    // A jamb, a line of a covering or a pillar.
    bool repetida(const Entity &una) const {
        const Insert *pilar = ClaseDe(documento, una) == Clase::Pilares ? una.as<Insert>() : nullptr;
        const Line *linea = EsMocheta(una) || una.properties().has(etiqueta::Recubrimiento) ? una.as<Line>() : nullptr;
        if (!pilar && !linea) return false;
        const auto igual = [&](const Entity &otra) {
            if (pilar)
                return otra.as<Insert>()->block == pilar->block &&
                       MismoPunto(otra.as<Insert>()->position, pilar->position);
            return EsMocheta(otra) == EsMocheta(una) && MismosExtremos(*otra.as<Line>(), *linea);
        };
        const std::vector<Id> alli = pilar ? inserciones(Box(pilar->position, pilar->position))
                                           : documento.at(linea->start, 0.001_m, {.kinds = {Kind::Line}});
        return std::ranges::any_of(alli, [&](Id id) {
            return esAnterior(id, una.id) && documento[id].layer == una.layer && igual(documento[id]);
        });
    }
    // Also on hidden layers.
    std::vector<Id> inserciones(const Box &sitio) const {
        std::vector<Id> todas = documento.in(sitio.grown(cerca), Reach::Crossing, {.kinds = {Kind::Insert}});
        for (const EntityPtr &oculta : ocultas)
            if (documento.find(oculta->id) && sitio.grown(cerca).contains(oculta->as<Insert>()->position))
                todas.push_back(oculta->id);
        return todas;
    }
    // Of the openings that begin on one of these jambs and reach to the other.
    void quitaPiezas(const Entity &una, const Entity &otra) {
        Box hueco = documento.box(una);
        hueco.add(documento.box(otra));
        std::vector<Id> piezas = inserciones(hueco);
        std::erase_if(piezas, [&](Id id) {
            const Insert &pieza = *documento[id].as<Insert>();
            const auto aqui = curves::nearest(una.shape, pieza.position),
                       alli = curves::nearest(otra.shape, pieza.position);
            const Point hasta = (aqui->distance < alli->distance ? alli : aqui)->point - pieza.position;
            return !EsCarpinteria(ClaseDe(documento, documento[id])) ||
                   std::min(aqui->distance, alli->distance) > 0.001_m ||
                   dot(hasta, placement(pieza, {}).direction({1, 0})) < 0.5 * length(hasta);
        });
        for (const Id pieza : piezas)
            if (std::ranges::any_of(piezas, [&](Id primera) { return esAnterior(primera, pieza); }))
                documento.remove(pieza);
    }

    Document &documento;
    const std::vector<EntityPtr> ocultas;
    std::set<Id> nuevos;
};

} // namespace

void QuitaDobles(Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    Dobles(documento, cambios).quita();
}
