#include "capas_aparte.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"
#include "piezas.h"

using namespace engine;

using Cambios = std::vector<StepObserver::Touched>;

static bool esDeMuro(const Entity &una) {
    return EsCaraMuro(una) || EsMocheta(una);
}

// From jamb to jamb, where a wall may end while its neighbour is open there.
static void anadeHueco(const Document &documento, const Insert &abertura, std::vector<Entity> &caras) {
    const auto [una, otra] = MochetasDe(documento, abertura);
    if (!otra || !una->as<Line>() || !otra->as<Line>()) return;
    for (const Point fin : ExtremosCara(*una)) {
        Entity canto = *una;
        canto.shape = Line{fin, curves::nearest(otra->shape, fin)->point};
        caras.push_back(canto);
    }
}

// The faces that were changed, as they were, and those of walls that an opening leaves or comes into.
static std::vector<Entity> carasDe(const Document &documento, const Cambios &cambios) {
    std::vector<Entity> caras;
    std::set<Id> vistas;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (espacio == documento.space() && antes && EsCaraMuro(*antes)) { // what went with its door is not joined yet
            caras.push_back(*antes);
            vistas.insert(antes->id);
        }
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (espacio != documento.space()) continue;
        for (const EntityPtr &una : {antes, ahora})
            if (const Insert *abertura = una ? una->as<Insert>() : nullptr) {
                anadeHueco(documento, *abertura, caras);
                for (const Id id : documento.at(abertura->position, cerca, CarasTodas))
                    for (const Id pieza : PiezasDelMuro(documento, id))
                        if (vistas.insert(pieza).second) caras.push_back(documento[pieza]);
            }
    }
    return caras;
}

// Whether a wall ends at a face between the ends of that, and not just a corner of it lies there. `pareja`: its other
// face, if it has one.
static bool acabaEn(const Entity &una, const Entity *pareja, const Entity &otra) {
    const Cara suya = *CaraDe(otra.shape);
    const auto llega = [&](Point fin) { return EstaEn(suya, fin); };
    return (!pareja || std::ranges::any_of(ExtremosCara(*pareja), llega)) &&
           std::ranges::any_of(ExtremosCara(una),
                               [&](Point fin) { return PasaPor(suya, fin) && !ExtremoEnPunto(fin, otra); });
}

// Whether walls of one layer open those of the other where they end: both are one plan.
static bool abren(const Document &documento, LayerId una, LayerId otra) {
    Filter suyas = CarasTodas, ajenas = CarasTodas;
    suyas.layers = {una}, ajenas.layers = {otra};
    return std::ranges::any_of(documento.all(suyas), [&](Id id) {
        const auto muro = MuroDe(documento, id);
        if (!muro || muro->ids[0] != id) return false;
        return std::ranges::any_of(std::array{0, 1}, [&](int extremo) {
            const std::array fin = FinalDe(*muro, extremo);
            const auto sigue = [&](Point aqui, Point alli) { // the other wall, from there on
                return std::ranges::any_of(documento.at(aqui, cerca, ajenas), [&](Id cara) {
                    const auto final = ExtremoEnPunto(aqui, documento[cara]);
                    const Point rumbo = RumboEn(*CaraDe(documento[cara].shape), aqui) * (final && *final ? -1 : 1);
                    return final && dot(rumbo, aqui - alli) > distance(aqui, alli) / 2;
                });
            };
            return sigue(fin[0], fin[1]) && sigue(fin[1], fin[0]);
        });
    });
}

// Layers on which walls have come, gone or changed otherwise than by a gap that runs along them.
static std::set<LayerId> conMurosCambiados(const Document &documento, const Cambios &cambios) {
    struct Finales {
        std::vector<Point> antes, ahora;
    };
    std::map<LayerId, Finales> muros;
    Finales huecos;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (espacio != documento.space()) continue;
        for (const auto &[una, finales] : {std::pair{antes, &Finales::antes}, std::pair{ahora, &Finales::ahora}})
            if (una && esDeMuro(*una))
                std::ranges::copy(ExtremosCara(*una),
                                  std::back_inserter((EsMocheta(*una) ? huecos : muros[una->layer]).*finales));
    }
    const auto esta = [](const std::vector<Point> &entre, Point p) {
        return std::ranges::any_of(entre, [&](Point otro) { return MismoPunto(otro, p); });
    };
    std::set<LayerId> capas;
    for (const auto &[capa, suyos] : muros)
        if (!std::ranges::all_of(suyos.antes, [&](Point p) { return esta(suyos.ahora, p) || esta(huecos.antes, p); }) ||
            !std::ranges::all_of(suyos.ahora, [&](Point p) { return esta(suyos.antes, p) || esta(huecos.ahora, p); }))
            capas.insert(capa);
    return capas;
}

static void bloquea(Layer &capa) {
    capa.locked = true;
}

CapasAparte::CapasAparte(Document &d, const Cambios &cambios) : documento(d) {
    if (cambios.size() > 1000) return; // a whole plan
    busca(carasDe(documento, cambios), conMurosCambiados(documento, cambios));
}

CapasAparte::CapasAparte(Document &d, const std::vector<Id> &seVan) : documento(d) {
    if (seVan.size() > 1000) return;
    std::set<LayerId> suyas;
    std::vector<Entity> caras;
    for (const Id id : seVan) {
        suyas.insert(documento[id].layer);
        if (EsCaraMuro(documento[id])) caras.push_back(documento[id]);
    }
    busca(caras, suyas);
}

void CapasAparte::busca(const std::vector<Entity> &caras, const std::set<LayerId> &suyas) {
    std::set<LayerId> aparte;
    const auto parejaDe = [&](const Entity &cara) { // as it was, too
        const auto suya = std::ranges::find(caras, ParejaDe(cara), &Entity::id);
        return suya == caras.end() ? EntidadEnlazada(documento, cara).get() : &*suya;
    };
    for (const Entity &cara : caras)
        for (const Id id : documento.in(curves::box(cara.shape).grown(cerca), Reach::Crossing, CarasLibres))
            if (const Entity &otra = documento[id];
                otra.layer != cara.layer && !suyas.contains(otra.layer) && !aparte.contains(otra.layer) &&
                (acabaEn(otra, EntidadEnlazada(documento, otra).get(), cara) || acabaEn(cara, parejaDe(cara), otra)) &&
                // what ends in a gap tells nothing by itself
                !(EsMocheta(cara) && abren(documento, otra.layer, cara.layer)))
                aparte.insert(otra.layer);
    capas = std::move(aparte);
    bloqueadas.emplace(documento, capas, bloquea);
}

void CapasAparte::abreHuecos(const Cambios &cambios) {
    if (capas.empty()) return;
    std::set<LayerId> conHuecos;
    for (const auto &[antes, ahora, espacio] : cambios)
        for (const EntityPtr &una : {antes, ahora}) {
            const Insert *abertura = una ? una->as<Insert>() : nullptr;
            if (espacio != documento.space() || !una || !(abertura || EsMocheta(*una))) continue;
            for (const Id id : documento.at(abertura ? abertura->position : PrimerExtremoCara(*una), cerca, CarasTodas))
                conHuecos.insert(documento[id].layer);
        }
    bloqueadas.reset();
    std::erase_if(capas, [&](LayerId capa) { return conHuecos.contains(capa); });
    bloqueadas.emplace(documento, capas, bloquea);
}
