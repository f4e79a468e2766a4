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
    std::map<Id, std::size_t> donde;
    for (std::size_t i = 0; i < cambios.size(); ++i)
        donde.emplace((cambios[i].before ? cambios[i].before : cambios[i].after)->id, i);
    for (const auto &[antes, ahora, espacio] : primero) {
        const Id id = (antes ? antes : ahora)->id;
        const auto otro = donde.find(id);
        const EntityPtr es = documento.find(id);
        if (!sigueAMuros(antes ? *antes : *ahora)) {
            if (otro != donde.end())
                cambios[otro->second].before = antes;
            else if (antes || es)
                cambios.push_back({antes, es, espacio});
        } else if (antes && otro == donde.end() && es == ahora && es) {
            documento.put(*antes);
        }
    }
    std::erase_if(cambios, [](const Cambio &cambio) { return !cambio.before && !cambio.after; });
    return cambios;
}

// Straight walls that are gone, from end to end, each by its two faces.
static std::vector<std::array<Line, 2>> idos(const Document &documento, const Cambios &cambios) {
    std::vector<Id> caras;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && !ahora && espacio == documento.model() && antes->as<Line>() && EsCaraMuro(*antes))
            caras.push_back(antes->id);
    std::vector<std::array<Line, 2>> muros;
    if (caras.empty() || caras.size() > 40 || std::ranges::any_of(cambios, VaAparte)) return muros;
    const Document previo = beforeStep(documento, cambios);
    for (const Id cara : caras)
        if (const EntityPtr otra = EntidadEnlazada(previo, previo[cara]);
            otra && otra->as<Line>() && cara < otra->id && // and has not become a part of another one
            !MuroEnPunto(documento, midpoint(curves::middle(previo[cara].shape), curves::middle(otra->shape))))
            muros.push_back({CaraEntera(previo, cara), *otra->as<Line>()});
    return muros;
}

Cambios ConElDibujado(Document &documento, Cambios cambios) {
    const auto quitados = idos(documento, cambios);
    if (quitados.empty()) return cambios;
    const auto enSuLugar = [&](const Cambio &cambio) {
        const auto &[antes, nueva, espacio] = cambio;
        if (antes || espacio != documento.model() || !EsCaraMuro(*nueva) || !documento.find(nueva->id)) return false;
        const auto muro = MuroDe(documento, nueva->id);
        return muro && std::ranges::any_of(quitados,
                                           [&](const auto &caras) { return JuntoASuLugar(*muro, caras[0], caras[1]); });
    };
    for (std::size_t hace = 0; hace < 20; ++hace) {
        const auto paso = StepObserver::finished(documento, hace);
        if (!paso) break;
        if (std::ranges::any_of(*paso, enSuLugar)) return juntos(documento, *paso, std::move(cambios));
    }
    return cambios;
}
