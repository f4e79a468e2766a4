#include "superficies_al_dia.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "geometry/curves.h"
#include "grupos_capas.h"
#include "texto_entidad.h"
#include "texto_superficie.h"
#include "tramas/contorno_elegido.h"

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

// Where something has changed that can bound a room: walls, and lines that were there before.
struct Zona {
    Box caja{};
    std::vector<LayerId> capas{};
};
Zona zonaDe(const Document &documento, const std::vector<Cambio> &cambios) {
    Zona zona;
    for (const auto &[antes, ahora, espacio] : cambios) {
        const Entity &una = antes ? *antes : *ahora;
        if (espacio != documento.model() || !curves::isCurve(una.shape)) continue;
        if (!antes && !EsCaraMuro(una)) continue;
        for (const EntityPtr &forma : {antes, ahora})
            if (forma) zona.caja.add(curves::box(forma->shape));
        if (!std::ranges::count(zona.capas, una.layer)) zona.capas.push_back(una.layer);
    }
    return zona;
}

// Whether a sheet shows the text without what has changed, as that of a reform does with the walls that go.
bool valeEnUnaHoja(const Document &documento, LayerId texto, const std::vector<LayerId> &cambiadas) {
    for (const Layout &hoja : documento.layouts()) {
        const auto oculta = [&](LayerId capa) {
            return EstadoEn(documento, documento.layers()[capa], GrupoDe(documento, hoja.id)).congelada;
        };
        if (hoja.space != documento.model() && !oculta(texto) && std::ranges::any_of(cambiadas, oculta)) return true;
    }
    return false;
}

Document antesDe(const Document &documento, const std::vector<Cambio> &cambios) {
    Document antes(documento);
    const WithoutUndo callado(antes);
    for (const Cambio &cambio : cambios)
        if (!cambio.before)
            antes.remove(cambio.after->id);
        else if (!cambio.after)
            antes.add(*cambio.before, cambio.space);
        else
            antes.put(*cambio.before);
    return antes;
}

} // namespace

SuperficiesAlDia SiguenSuperficies(Document &documento, const std::vector<Cambio> &cambios) {
    SuperficiesAlDia hecho;
    const auto [cambiada, capas] = zonaDe(documento, cambios);
    if (cambiada.empty() || cambios.size() > 5000) return hecho;     // whole plans go as they are
    const Box zona = cambiada.grown(20 / ajustes.metrosPorUnidad()); // as far as a room reaches
    struct Rotulo {
        Id id;
        Point donde;
        std::optional<Contorno> ahora, antes{};
    };
    const auto dice = [](const Text &texto, const std::optional<Contorno> &recinto) {
        return recinto && ConSuperficie(texto.string, Superficie(*recinto)) == texto.string;
    };
    std::vector<Rotulo> rotulos;
    for (const Id id : documento.all({.kinds = {Kind::Text, Kind::MultilineText}}, documento.model())) {
        const Text &texto = *TextoDe(documento[id]);
        if (!zona.contains(texto.position) || !LeeSuperficie(texto.string)) continue;
        if (auto recinto = ContornoAlrededor(documento, texto.position); !dice(texto, recinto))
            rotulos.push_back({id, texto.position, std::move(recinto)});
    }
    if (rotulos.empty()) return hecho;
    const Document antes = antesDe(documento, cambios);
    std::erase_if(rotulos, [&](Rotulo &rotulo) {
        const EntityPtr viejo = antes.find(rotulo.id);
        const Text *texto = viejo ? TextoDe(*viejo) : nullptr;
        if (!texto || texto->string != TextoDe(documento[rotulo.id])->string) return true; // written in this step
        rotulo.antes = ContornoAlrededor(antes, texto->position);
        return !dice(*texto, rotulo.antes);
    });
    const auto contiene = [](const Contorno &recinto, Point p) { return curves::inside(Bordes(recinto).front(), p); };
    for (const Rotulo &uno : rotulos) {
        const Layer &capa = documento.layers()[documento[uno.id].layer];
        const bool vale = uno.ahora && !capa.locked && !valeEnUnaHoja(documento, capa.id, capas) &&
                          std::ranges::none_of(rotulos, [&](const Rotulo &otro) { // of another room
                              return contiene(*uno.ahora, otro.donde) && !contiene(*uno.antes, otro.donde);
                          });
        ++(vale ? hecho.nuevas : hecho.dudosas);
        if (vale)
            documento.change(uno.id, [&](Entity &entidad) {
                auto *lineas = entidad.as<MultilineText>();
                Text &texto = lineas ? lineas->text : *entidad.as<Text>();
                texto.string = ConSuperficie(texto.string, Superficie(*uno.ahora));
            });
    }
    return hecho;
}
