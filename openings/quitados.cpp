#include "quitados.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"

#include <set>

using namespace engine;

static double alLado() { // so far from it a new opening may still be the one that stood there
    return 0.5 / MetrosPorUnidad();
}
static bool lleva(const EntityPtr &mocheta, Point p) {
    return curves::nearest(mocheta->shape, p)->distance <= cerca;
}
static Point medio(const EntityPtr &linea) {
    return curves::middle(linea->shape);
}

// Of an opening that the step has only made anew, as when its wall gets another neighbour.
static bool rehecha(const Quitados::Cambios &cambios, const Entity &mocheta, EntityPtr StepObserver::Touched::*lado) {
    return std::ranges::any_of(cambios, [&](const StepObserver::Touched &cambio) {
        const EntityPtr &otra = cambio.*lado;
        return !(cambio.before && cambio.after) && otra && otra->as<Line>() && EsMocheta(*otra) &&
               MismosExtremos(*otra->as<Line>(), *mocheta.as<Line>());
    });
}

void Quitados::anota(const Cambios &cambios) {
    std::vector<EntityPtr> inserciones, mochetas;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (!antes || ahora) continue;
        std::erase_if(aberturas, [&](const Abertura &vieja) { // what went last counts
            return vieja.ahora == antes->id || vieja.pieza->id == antes->id;
        });
        if (antes->as<Insert>())
            inserciones.push_back(antes);
        else if (antes->as<Line>() && EsMocheta(*antes))
            mochetas.push_back(antes);
    }
    if (mochetas.size() > 400) return; // whole plans go as they are
    const auto pareja = [&](const EntityPtr &una) {
        const auto otra = std::ranges::find(mochetas, ParejaDe(*una), &Entity::id);
        return otra == mochetas.end() ? EntityPtr{} : *otra;
    };
    std::set<Id> conPieza;
    for (const EntityPtr &insercion : inserciones)
        for (const EntityPtr &una : mochetas) {
            if (!lleva(una, insercion->as<Insert>()->position)) continue;
            const EntityPtr otra = pareja(una);
            if (!otra) continue;
            aberturas.push_back({insercion, {una, otra}});
            conPieza.insert({una->id, otra->id});
        }
    for (const EntityPtr &una : mochetas)
        if (const EntityPtr otra = pareja(una); otra && una->id < otra->id && !conPieza.contains(una->id) &&
                                                !rehecha(cambios, *una, &StepObserver::Touched::after))
            aberturas.push_back({una, {una, otra}});
}

static const QString faltaHueco = "HUECOIDO";

void Quitados::recuerda(Document &documento) {
    anota(IdosAnotados(documento, faltaHueco, EnlazaMochetas));
}

void Quitados::guarda(Document &documento) const {
    std::vector<ParIdo> idos;
    for (const Abertura &quitada : aberturas)
        if (!documento.find(quitada.ahora) && !documento.find(quitada.mochetas[0]->id)) {
            const std::array mochetas{*quitada.mochetas[0]->as<Line>(), *quitada.mochetas[1]->as<Line>()};
            idos.push_back({mochetas, mochetas});
        }
    AnotaIdos(documento, faltaHueco, idos);
}

Quitados::Cambios Quitados::con(Document &documento, Cambios cambios) {
    anota(cambios);
    if (!aberturas.empty()) {
        ponAberturas(documento, cambios);
        ponCopias(documento, cambios);
        guarda(documento);
    }
    std::vector<Id> nuevas;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (antes && !ahora && antes->as<Insert>()) return cambios;
        if (!antes && ahora->as<Insert>() && MochetaDe(documento, *ahora->as<Insert>())) nuevas.push_back(ahora->id);
    }
    if (!nuevas.empty()) copias = std::move(nuevas);
    return cambios;
}

static bool acotada(const Document &documento, const Line &mocheta) {
    const Box aqui = Box(mocheta.start, mocheta.end).grown(cerca);
    return std::ranges::any_of(documento.concerning(aqui, {.kinds = {Kind::Dimension}}), [&](Id id) {
        const Dimension &cota = *documento[id].as<Dimension>();
        return aqui.contains(cota.first) || aqui.contains(cota.second);
    });
}

// Else its wall has gone with it.
static bool muroCerrado(const Document &documento, const std::array<EntityPtr, 2> &mochetas) {
    const Point centro = midpoint(medio(mochetas[0]), medio(mochetas[1]));
    const double grueso = curves::length(mochetas[0]->shape);
    return !documento.in(Box(centro, centro).grown(grueso / 2 + cerca), Reach::Crossing, CarasTodas).empty();
}

// Who copies a window along its wall and then erases the first one has moved it, unless the copy has dimensions.
void Quitados::ponCopias(const Document &documento, Cambios &cambios) {
    if (copias.empty()) return;
    for (Abertura &quitada : aberturas) {
        const bool ahora = std::ranges::any_of(
            cambios, [&](const auto &cambio) { return cambio.before == quitada.pieza && !cambio.after; });
        if (!ahora || documento.find(quitada.ahora) || !muroCerrado(documento, quitada.mochetas)) continue;
        for (const Id copia : copias) {
            if (std::ranges::count(aberturas, copia, &Abertura::ahora)) continue; // another one's
            const Insert *nueva = documento.find(copia) ? documento[copia].as<Insert>() : nullptr;
            const Insert *vieja = quitada.pieza->as<Insert>();
            if (!nueva || !vieja || nueva->block != vieja->block) continue;
            const auto [una, otra] = MochetasDe(documento, *nueva);
            if (!otra) continue;
            const Point desde = medio(una), rumbo = Unidad(medio(otra) - desde);
            const std::array estaba{medio(quitada.mochetas[0]) - desde, medio(quitada.mochetas[1]) - desde};
            if (std::max(std::abs(cross(rumbo, estaba[0])), std::abs(cross(rumbo, estaba[1]))) > cerca ||
                acotada(documento, *una->as<Line>()) || acotada(documento, *otra->as<Line>()))
                continue;
            for (const int i : {0, 1})
                cambios.push_back({quitada.mochetas[i], dot(rumbo, estaba[i]) < dot(rumbo, estaba[1 - i]) ? una : otra,
                                   documento.model()});
            quitada.ahora = copia;
            break;
        }
    }
}

// None: it is no opening that has just come.
static std::array<EntityPtr, 2> mochetasDe(const Document &documento, const EntityPtr &nueva,
                                           const Quitados::Cambios &cambios) {
    if (const Insert *abertura = nueva->as<Insert>()) return MochetasDe(documento, *abertura);
    const EntityPtr una = nueva->as<Line>() && EsMocheta(*nueva) ? documento.find(nueva->id) : nullptr;
    const EntityPtr otra = una ? EntidadEnlazada(documento, *una) : nullptr;
    if (!otra || otra->id < una->id || rehecha(cambios, *una, &StepObserver::Touched::before) ||
        !AberturasEntre(documento, {una->id}).empty())
        return {};
    return {una, otra};
}

// The new one is that of the erased ones of which it has most, or right beside which it stands. To the others there it
// leaves no room any more: what ends at their jambs ends at its own now. All others are told to be gone.
void Quitados::ponAberturas(const Document &documento, Cambios &cambios) {
    for (const auto &[antes, nueva, espacio] : Cambios(cambios)) {
        if (antes) continue;
        const auto [una, otra] = mochetasDe(documento, nueva, cambios);
        if (!otra) continue;
        const Point desde = medio(una), rumbo = Unidad(medio(otra) - desde);
        const double ancho = distance(desde, medio(otra));
        struct Tapada {
            Abertura *quitada;
            std::array<double, 2> donde; // along the new one
            double comun;
        };
        std::vector<Tapada> tapadas;
        const auto falta = [&](const Abertura &quitada) {
            for (const EntityPtr &mocheta : quitada.mochetas)
                cambios.push_back({mocheta, nullptr, espacio});
        };
        for (Abertura &quitada : aberturas) {
            if (documento.find(quitada.ahora) || documento.find(quitada.mochetas[0]->id)) continue; // back by an undo
            const Point primera = medio(quitada.mochetas[0]) - desde, ultima = medio(quitada.mochetas[1]) - desde;
            if (std::max(std::abs(cross(rumbo, primera)), std::abs(cross(rumbo, ultima))) > cerca) {
                falta(quitada);
                continue;
            }
            const std::array donde{dot(rumbo, primera), dot(rumbo, ultima)};
            const auto [menor, mayor] = std::ranges::minmax(donde);
            const double comun = std::min(mayor, ancho) - std::max(menor, 0.0);
            comun > -alLado() ? tapadas.push_back({&quitada, donde, comun}) : falta(quitada);
        }
        const auto suya = std::ranges::max_element(tapadas, {}, &Tapada::comun);
        if (suya == tapadas.end()) continue;
        for (const Tapada &tapada : tapadas) {
            if (&tapada != &*suya && tapada.comun < cerca) {
                falta(*tapada.quitada);
                continue;
            }
            const double centro = (tapada.donde[0] + tapada.donde[1]) / 2;
            for (const int i : {0, 1}) {
                const bool primera = &tapada == &*suya ? tapada.donde[i] < centro : centro < ancho / 2;
                cambios.push_back({tapada.quitada->mochetas[i], primera ? una : otra, espacio});
            }
            tapada.quitada->ahora = nueva->id;
        }
    }
}

std::optional<EnOtraHoja> HuecosEnLugarDeOcultos(const Document &documento, const Quitados::Cambios &cambios) {
    std::vector<Box> nuevos;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (!antes && ahora->as<Insert>())
            if (const auto [una, otra] = MochetasDe(documento, *ahora->as<Insert>()); otra) {
                nuevos.push_back(documento.box(*una));
                nuevos.back().add(documento.box(*otra));
            }
    Filter ocultas = MochetasTodas;
    ocultas.layers = nuevos.empty() ? std::vector<LayerId>() : CapasDeOtroPlano(documento);
    ocultas.unseen = true;
    if (ocultas.layers.empty()) return {};
    Quitados::Cambios quitadas, puestas;
    const auto quita = [&](const EntityPtr &una) {
        quitadas.push_back({una, nullptr, documento.model()});
        puestas.push_back({nullptr, una, documento.model()});
    };
    for (const Id id : documento.all(ocultas, documento.model())) {
        const EntityPtr una = documento.find(id), otra = EntidadEnlazada(documento, *una);
        if (!otra || otra->id < id) continue;
        Box hueco = documento.box(*una);
        hueco.add(documento.box(*otra));
        if (std::ranges::none_of(nuevos, [&](const Box &nuevo) { return nuevo.grown(alLado()).meets(hueco); }))
            continue;
        quita(una), quita(otra);
        const Filter piezas{.kinds = {Kind::Insert}, .layers = ocultas.layers, .unseen = true};
        for (const Id pieza : documento.concerning(hueco.grown(cerca), piezas))
            if (const Point en = documento[pieza].as<Insert>()->position; lleva(una, en) || lleva(otra, en))
                quita(documento.find(pieza));
    }
    if (quitadas.empty()) return {};
    quitadas.insert(quitadas.end(), cambios.begin(), cambios.end());
    EnOtraHoja aqui{beforeStep(documento, puestas), {}};
    aqui.cambios = Quitados().con(aqui.plano, std::move(quitadas));
    return aqui;
}
