#include "ocultos.h"

#include "capa_oculta.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "document/editing.h"
#include "elementos_activos.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "longitud.h"
#include "muros.h"
#include "piezas.h"
#include "sitio_pilar.h"

#include <set>
#include <unordered_set>

using namespace engine;

static std::vector<EntityPtr> ocultas(const Document &documento, bool bloqueadas, Filter filtro, const Box &aqui = {}) {
    const EntityPtr ventana = documento.find(documento.activeViewport());
    for (const Layer &capa : documento.layers())
        if ((bloqueadas || !capa.locked) &&
            (EstaOculta(capa) || (ventana && std::ranges::count(*ventana->as<Viewport>()->frozen, capa.id) > 0)))
            filtro.layers.push_back(capa.id);
    std::vector<EntityPtr> halladas;
    if (filtro.layers.empty()) return halladas;
    filtro.unseen = true;
    for (const Id id : aqui.empty() ? documento.all(filtro) : documento.concerning(aqui, filtro))
        halladas.push_back(documento.find(id));
    return halladas;
}

std::vector<EntityPtr> InsercionesOcultas(const Document &documento, const Box &aqui) {
    static const Filter mochetas{.kinds = {Kind::Line}, .tags = {etiqueta::Mocheta}, .unseen = true};
    std::vector<EntityPtr> halladas = ocultas(documento, false, {.kinds = {Kind::Insert}}, aqui);
    std::erase_if(halladas, [&](const EntityPtr &una) {
        return EsCarpinteria(ClaseDe(documento, *una)) &&
               std::ranges::any_of(documento.at(una->as<Insert>()->position, 0.001_m, mochetas),
                                   [&](Id id) { return documento[id].layer == una->layer; });
    });
    return halladas;
}

std::vector<EntityPtr> CarasOcultas(const Document &documento) {
    return ocultas(documento, true, CarasTodas);
}

// Where a gap ends with its wall, faces without length stand there for it.
static bool esRemate(const Document &documento, Id cara) {
    const EntityPtr otra = EntidadEnlazada(documento, documento[cara]);
    return curves::length(documento[cara].shape) < cerca && otra && curves::length(otra->shape) < cerca;
}

// The faces that end at a gap, on one side of it.
static std::vector<Id> piezasEn(const Document &documento, const Line &aqui, const Line &alli) {
    std::vector<Id> piezas = documento.at(aqui.start, cerca, CarasTodas);
    std::erase_if(piezas, [&](Id id) {
        const Entity &pieza = documento[id];
        const auto acaba = [&](Point p) { return ExtremoEnPunto(p, pieza).has_value(); };
        const auto sigue = [&](Point p) { return EstaEn(*CaraDe(pieza.shape), p) && !acaba(p); };
        return !acaba(aqui.start) || (!sigue(alli.start) && !sigue(alli.end)) || esRemate(documento, id);
    });
    return piezas;
}

static std::vector<Id> rematesDe(const Document &documento, const Line &mocheta) {
    const auto enElla = [&](Id id) { return MismosExtremos(*documento[id].as<Line>(), mocheta); };
    std::vector<Id> remates;
    // Where the next gap begins they are its own, too.
    if (std::ranges::count_if(documento.at(mocheta.start, cerca, MochetasTodas), enElla) > 1) return remates;
    for (const Id id : documento.at(mocheta.start, cerca, CarasTodas))
        if (esRemate(documento, id))
            if (const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
                MismoPunto(PrimerExtremoCara(*otra), mocheta.end))
                remates.insert(remates.end(), {id, otra->id});
    return remates;
}

// A gap goes with what stands in it where its wall does; of one that a window cut through, nothing does.
static std::vector<Id> conHuecos(const Document &documento, std::vector<Id> ids,
                                 const std::unordered_set<Id> &elegidas) {
    const auto elegida = [&](Id id) { return elegidas.contains(id); };
    if (std::ranges::all_of(ids, [&](Id id) { return EsMocheta(documento[id]); })) { // the gap itself
        const std::vector<Id> aberturas = AberturasEntre(documento, ids);
        for (const Id id : std::set(aberturas.begin(), aberturas.end()))
            ids.push_back(id);
        return ids;
    }
    Box caja;
    for (const Id id : ids)
        if (const Entity &una = documento[id]; EsCaraMuro(una) || EsMocheta(una)) caja.add(documento.box(una));
    if (caja.empty()) return ids;
    std::vector<Id> enteros, partidos; // by one jamb
    std::unordered_set<Id> vistas;
    for (const Id id : documento.in(caja.grown(cerca), Reach::Crossing, MochetasLibres)) {
        const EntityPtr una = documento.find(id), otra = EntidadEnlazada(documento, *una);
        if (!otra || !otra->as<Line>() || vistas.contains(otra->id)) continue;
        vistas.insert(id);
        std::vector<Id> piezas = piezasEn(documento, *una->as<Line>(), *otra->as<Line>());
        std::ranges::copy(piezasEn(documento, *otra->as<Line>(), *una->as<Line>()), std::back_inserter(piezas));
        if (!piezas.empty() && std::ranges::all_of(piezas, elegida))
            enteros.push_back(id);
        else if (elegida(id))
            partidos.push_back(id);
    }
    std::unordered_set<Id> quedan, van(ids.begin(), ids.end());
    const auto conPareja = [&](Id id) { return std::array{id, EntidadEnlazada(documento, documento[id])->id}; };
    for (const Id id : partidos)
        for (const Id mocheta : conPareja(id))
            quedan.insert(mocheta);
    for (const Id id : AberturasEntre(documento, partidos))
        if (elegida(id))
            for (const Id mocheta : conPareja(MochetaDe(documento, *documento[id].as<Insert>())->id))
                quedan.erase(mocheta);
    std::erase_if(ids, [&](Id id) { return quedan.contains(id); });
    std::vector<Id> suyos = AberturasEntre(documento, enteros);
    for (const Id id : enteros)
        for (const Id mocheta : conPareja(id)) {
            suyos.push_back(mocheta);
            std::ranges::copy(rematesDe(documento, *documento[mocheta].as<Line>()), std::back_inserter(suyos));
        }
    for (const Id id : suyos)
        if (van.insert(id).second) ids.push_back(id);
    return ids;
}

std::vector<Id> ConOcultos(const Document &documento, std::vector<Id> ids) {
    if (ids.empty()) return ids;
    const std::unordered_set<Id> elegidas(ids.begin(), ids.end());
    const auto enMochetas = [&](const Entity &abertura) {
        const auto [una, otra] = MochetasDe(documento, *abertura.as<Insert>());
        return otra && elegidas.contains(una->id) && elegidas.contains(otra->id);
    };
    const auto enMuros = [&](const Entity &pilar) { // or where they end
        const Shape contorno = ContornoConRecubrimiento(documento, pilar);
        const auto muro = MuroEnPunto(documento, placement(*pilar.as<Insert>(), {})(Point{}));
        return (muro && elegidas.contains(muro->ids[0])) ||
               std::ranges::any_of(documento.in(curves::box(contorno).grown(cerca), Reach::Crossing),
                                   [&](Id id) { return elegidas.contains(id) && EsCaraMuro(documento[id]); });
    };
    for (const EntityPtr &oculta : InsercionesOcultas(documento)) {
        const bool esPilar = LeePilar(documento, oculta->as<Insert>()->block).has_value();
        if (!elegidas.contains(oculta->id) &&
            (esPilar ? enMuros(*oculta) : EsCarpinteria(ClaseDe(documento, *oculta)) && enMochetas(*oculta)))
            ids.push_back(oculta->id);
    }
    std::vector<Id> caras;
    std::ranges::copy_if(ids, std::back_inserter(caras), [&](Id id) { return EsCaraMuro(documento[id]); });
    for (const BajoPilar &tapado : BajoPilares(documento, caras))
        if (!elegidas.contains(tapado.muro.ids[0]))
            ids.insert(ids.end(), tapado.muro.ids.begin(), tapado.muro.ids.end());
    return conHuecos(documento, std::move(ids), elegidas);
}

std::vector<Id> ParaBorrar(const Document &documento, const std::vector<Id> &elegidas) {
    std::vector<Id> ids = ConOcultos(documento, elegidas);
    std::unordered_set<Id> van(ids.begin(), ids.end());
    const auto seVa = [&](Id id) { return van.contains(id); };
    for (const Id id : elegidas) {
        const EntityPtr una = documento.find(id), otra = EsMocheta(*una) ? EntidadEnlazada(documento, *una) : nullptr;
        if (!otra || seVa(id) || !AberturasEntre(documento, {id}).empty()) continue;
        const std::vector<Id> piezas = piezasEn(documento, *una->as<Line>(), *otra->as<Line>());
        if (piezas.empty() || !std::ranges::all_of(piezas, seVa)) continue;
        for (const Id mocheta : {id, otra->id})
            if (van.insert(mocheta).second) ids.push_back(mocheta);
    }
    return ids;
}

std::vector<Id> ParaLlevar(const Document &documento, std::vector<Id> ids) {
    const std::unordered_set<Id> elegidas(ids.begin(), ids.end());
    std::erase_if(ids, [&](Id id) {
        const auto muro = EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        if (!muro || Entero(*muro)) return false;
        const bool remate = esRemate(documento, id), enHueco = muro->cerrado[0] || muro->cerrado[1];
        if (enHueco != remate) return false;
        bool van = false, quedan = false;
        for (const Cara &cara : muro->caras)
            for (const Point fin : {cara.start, cara.end})
                for (const Id otra : documento.at(fin, cerca, LineasDeMuro))
                    if (!std::ranges::count(muro->ids, otra) && EsMocheta(documento[otra]) == remate)
                        (elegidas.contains(otra) ? van : quedan) = true;
        return quedan && van != remate;
    });
    return ConOcultos(documento, std::move(ids));
}

void LlevaOcultas(Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    struct Hueco {
        Line mocheta;
        Point otra;
        Transform paso;
    };
    std::unordered_map<Id, const StepObserver::Touched *> tocadas;
    for (const StepObserver::Touched &cambio : cambios)
        if (cambio.before && cambio.after && cambio.space == documento.space())
            tocadas.emplace(cambio.after->id, &cambio);
    std::vector<Hueco> huecos;
    for (const auto &[id, cambio] : tocadas) {
        const Line *antes = EsMocheta(*cambio->before) ? cambio->before->as<Line>() : nullptr,
                   *ahora = antes ? cambio->after->as<Line>() : nullptr;
        const EntityPtr otra = ahora ? EntidadEnlazada(documento, *cambio->after) : nullptr;
        const auto suya = otra ? tocadas.find(otra->id) : tocadas.end();
        if (suya == tocadas.end() || MismoPunto(antes->start, antes->end)) continue;
        const double escala = distance(ahora->start, ahora->end) / distance(antes->start, antes->end),
                     giro = angle(ahora->start, ahora->end) - angle(antes->start, antes->end);
        const Transform paso = Transform::move(ahora->start - antes->start) * Transform::rotate(antes->start, giro) *
                               Transform::scale(antes->start, escala, escala);
        const Point alli = PrimerExtremoCara(*suya->second->before);
        if (MismoPunto(paso(alli), PrimerExtremoCara(*suya->second->after))) huecos.push_back({*antes, alli, paso});
    }
    if (huecos.empty()) return;
    Box estaban;
    for (const Hueco &hueco : huecos)
        estaban.add(Box(hueco.mocheta.start, hueco.mocheta.end)), estaban.add(hueco.otra);
    std::vector<std::pair<Id, Transform>> siguen;
    for (const EntityPtr &entidad : InsercionesOcultas(documento, estaban.grown(0.001_m))) {
        const Insert *abertura = entidad->as<Insert>();
        if (tocadas.contains(entidad->id)) continue;
        const Point aqui = abertura->position, eje = placement(*abertura, {}).direction({1, 0});
        const auto suyo = std::ranges::find_if(huecos, [&](const Hueco &hueco) {
            const Point hasta = hueco.otra - aqui;
            return dot(hasta, eje) > 0.5 * length(hasta) * length(eje) &&
                   curves::nearest(hueco.mocheta, aqui)->distance < 0.001_m;
        });
        if (suyo != huecos.end()) siguen.emplace_back(entidad->id, suyo->paso);
    }
    for (const auto &[id, paso] : siguen)
        editing::transform(documento, std::array{id}, paso);
}
