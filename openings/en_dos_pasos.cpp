#include "en_dos_pasos.h"

#include "caras_muro.h"
#include "en_su_lugar.h"
#include "geometry/curves.h"
#include "muros.h"
#include "sitios_en_muros.h"

#include <map>

using namespace engine;

using Cambio = StepObserver::Touched;
using Cambios = std::vector<Cambio>;

static bool sigueAMuros(const Entity &una) {
    return una.as<Dimension>() || una.as<Hatch>() || una.as<Text>() || una.as<MultilineText>();
}

static Cambios juntos(Document &documento, const Cambios &primero, Cambios cambios) {
    std::map<Id, std::size_t> despues;
    for (std::size_t i = 0; i < cambios.size(); ++i)
        despues.emplace((cambios[i].before ? cambios[i].before : cambios[i].after)->id, i);
    for (const auto &[antes, ahora, espacio] : primero) {
        const Entity &una = antes ? *antes : *ahora;
        const EntityPtr es = documento.find(una.id);
        const auto otraVez = despues.find(una.id);
        if (otraVez != despues.end()) {
            if (!sigueAMuros(una)) cambios[otraVez->second].before = antes;
        } else if (!sigueAMuros(una)) {
            cambios.push_back({antes, es, espacio});
        } else if (antes && es && es == ahora) {
            documento.put(*antes);
        }
    }
    std::erase_if(cambios, [](const Cambio &cambio) { return !cambio.before && !cambio.after; });
    return cambios;
}

using ParDeCaras = std::array<Line, 2>; // the first from end to end, also across doors

// The straight walls that a step has taken away.
static std::vector<ParDeCaras> quitados(const Document &documento, const Cambios &cambios) {
    std::vector<EntityPtr> idas, quedan;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (espacio != documento.model()) continue;
        if (ahora && EsCaraMuro(*ahora)) quedan.push_back(ahora);
        if (antes && !ahora && antes->as<Line>() && EsCaraMuro(*antes)) idas.push_back(antes);
    }
    std::erase_if(idas, [&](const EntityPtr &ida) { // it has become a part of another one
        const Point medio = curves::middle(ida->shape);
        return std::ranges::any_of(
            quedan, [&](const EntityPtr &cara) { return curves::nearest(cara->shape, medio)->distance < cerca; });
    });
    std::vector<ParDeCaras> muros;
    if (idas.empty() || idas.size() > 40 || std::ranges::any_of(cambios, VaAparte)) return muros;
    const Document previo = beforeStep(documento, cambios);
    for (const EntityPtr &ida : idas)
        if (const EntityPtr otra = EntidadEnlazada(previo, *ida); otra && otra->as<Line>())
            muros.push_back({CaraEntera(previo, ida->id), *otra->as<Line>()});
    return muros;
}

// Those that it has drawn, and that are still there.
static Muros dibujados(const Document &documento, const Cambios &cambios) {
    Muros muros;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (!antes && ahora && espacio == documento.model() && EsCaraMuro(*ahora) && documento.find(ahora->id))
            if (const auto muro = MuroDe(documento, ahora->id)) muros.push_back(*muro);
    return muros;
}

Cambios ConSuOtraMitad(Document &documento, Cambios cambios) {
    const std::vector<ParDeCaras> idos = quitados(documento, cambios);
    const Muros nuevos = dibujados(documento, cambios);
    if (idos.empty() == nuevos.empty()) return cambios; // both are in one step already
    const auto enVez = [](const Muros &unos, const std::vector<ParDeCaras> &otros) {
        return std::ranges::any_of(unos, [&](const Muro &muro) {
            return std::ranges::any_of(otros, [&](const ParDeCaras &ido) {
                return EnSuLugar(muro, ido[0], ido[1]) || JuntoASuLugar(muro, ido[0], ido[1]);
            });
        });
    };
    for (std::size_t hace = 0; hace < 20; ++hace) {
        const auto paso = StepObserver::finished(documento, hace);
        if (!paso) break;
        if (idos.empty() ? enVez(nuevos, quitados(documento, *paso)) : enVez(dibujados(documento, *paso), idos))
            return juntos(documento, *paso, std::move(cambios));
    }
    return cambios;
}
