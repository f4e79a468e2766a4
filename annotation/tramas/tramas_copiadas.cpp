#include "tramas/tramas_copiadas.h"

#include "caras_muro.h"
#include "espera.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "render/printing.h"
#include "tramas/piezas_trama.h"
#include "tramas/recinto_seguido.h"

using namespace engine;

static bool parecidas(const Entity &una, const Entity &otra) {
    const Fill &esta = *una.as<Hatch>()->fill, &aquella = *otra.as<Hatch>()->fill;
    return una.layer == otra.layer && una.color == otra.color && !otra.properties().has(printing::screenOnly) &&
           esta.kind == aquella.kind && esta.color == aquella.color && esta.second == aquella.second &&
           esta.name == aquella.name;
}

// Whether something stands along more than half of its edge: of each side the middle tells.
static bool tieneLados(const Pieza &suelo, const std::function<bool(Point)> &hayAlgo) {
    double junto = 0;
    for (const Shape &lado : curves::pieces(Polyline{suelo.lazo.vertices, true}))
        if (hayAlgo(curves::middle(lado))) junto += curves::length(lado);
    return junto > 0.5 * curves::length(suelo.borde);
}

// The room that it fills there but for what is a little otherwise, such as a pillar in its corner.
static std::optional<Contorno> casiSuya(const Document &documento, const Pieza &suelo) {
    const auto sala = suelo.lazo.cutOut ? std::nullopt : SalaAlrededor(documento, EnMedio({suelo.lazo}));
    if (!sala || AreaComun(*sala, suelo.lazo) < 0.9 * std::max(AreaDe(*sala), curves::area(suelo.borde))) return {};
    const Pieza borde(sala->lazos.front());
    return tieneLados(suelo, [&](Point medio) { return borde.pasaPor(medio); }) ? sala : std::nullopt;
}

// Not all walls of its room have come along: it waits for one that closes that.
static bool quedaAbierta(const Document &documento, const Pieza &suelo) {
    if (suelo.lazo.cutOut || SalaAlrededor(documento, EnMedio({suelo.lazo}))) return false;
    return tieneLados(suelo, [&](Point medio) { return !documento.at(medio, Roce(), CarasTodas).empty(); });
}

static void llenaSalas(Document &documento, Id trama) {
    Piezas piezas;
    for (const Loop &lazo : documento[trama].as<Hatch>()->loops) {
        const auto sala = casiSuya(documento, Pieza(lazo));
        for (const Loop &uno : sala ? sala->lazos : std::vector{lazo}) // its pillars may be free in it already
            if (Pieza pieza(uno); !piezas.tiene(pieza)) piezas.pon(std::move(pieza));
    }
    if (piezas == Piezas(documento[trama].as<Hatch>()->loops)) return;
    std::vector<Loop> lazos;
    for (const Pieza &pieza : piezas)
        lazos.push_back(pieza.lazo);
    documento.change(trama, [&](Entity &una) { una.as<Hatch>()->loops = std::move(lazos); });
}

void AjustaCopiadas(Document &documento, std::set<Id> copiadas, const MurosPorSitio &ahora) {
    while (!copiadas.empty()) {
        llenaSalas(documento, *copiadas.begin());
        const EntityPtr trama = documento.find(*copiadas.begin());
        const Box aqui = documento.box(*trama);
        const Piezas suyas(trama->as<Hatch>()->loops);
        Piezas otras, muros, llenas, llenos, quedan;
        for (const Id id : documento.in(aqui, Reach::Crossing, {.kinds = {Kind::Hatch}}))
            if (!copiadas.contains(id) && parecidas(*trama, documento[id]))
                for (const Loop &lazo : documento[id].as<Hatch>()->loops)
                    otras.pon(Pieza(lazo));
        copiadas.erase(trama->id);
        for (const std::size_t i : ahora.dondePartes.en(aqui))
            muros.pon(Pieza(ahora.partes[i].contorno));
        for (const std::size_t i : ahora.dondeUniones.en(aqui))
            muros.pon(Pieza(ahora.uniones[i]));
        if (std::ranges::any_of(suyas, [&](const Pieza &una) {
                return !muros.tiene(una) && !muros.cubren(una, 0.5) && quedaAbierta(documento, una);
            }))
            PonEspera(documento, trama->id, true);
        if (otras.empty() && std::ranges::all_of(suyas, [&](const Pieza &una) { return muros.tiene(una); })) continue;
        for (const Pieza &una : suyas)
            if (muros.cubren(una)) llenas.pon(una);
        for (const Pieza &otra : otras)
            llenas.pon(otra);
        for (const Pieza &muro : muros)
            if (llenas.cubren(muro)) llenos.pon(muro);
        for (const Pieza &una : suyas)
            if (!llenos.cubren(una, 0.5)) quedan.pon(una); // corners have changed
        for (const Pieza &muro : llenos)
            if (!otras.cubren(muro)) quedan.pon(muro);
        if (quedan.empty())
            documento.remove(trama->id);
        else
            documento.change(trama->id, [&](Entity &una) {
                std::vector<Loop> &lazos = una.as<Hatch>()->loops;
                lazos.clear();
                for (const Pieza &queda : quedan)
                    lazos.push_back(queda.lazo);
            });
    }
}
