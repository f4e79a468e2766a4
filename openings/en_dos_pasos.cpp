#include "en_dos_pasos.h"

#include "caras_muro.h"
#include "en_su_lugar.h"
#include "geometry/curves.h"
#include "muros.h"
#include "sitios_en_muros.h"

#include <map>
#include <ranges>
#include <set>
#include <span>

using namespace engine;

using Cambio = StepObserver::Touched;
using Cambios = std::vector<Cambio>;

static Id idDe(const Cambio &cambio) {
    return (cambio.before ? cambio.before : cambio.after)->id;
}
static bool hay(const Cambio &cambio, std::initializer_list<Kind> clases) {
    return std::ranges::count(clases, (cambio.before ? cambio.before : cambio.after)->kind()) > 0;
}
static bool siguenAMuros(const Cambio &cambio) {
    return hay(cambio, {Kind::Hatch, Kind::Text, Kind::MultilineText});
}

// What earlier steps, the last one first, and this one have changed of the rest of the drawing, and of hatches if
// wanted.
static Cambios juntos(const Document &documento, std::span<const Cambios> pasos, const Cambios &cambios,
                      bool conTramas = false) {
    std::map<Id, Cambio> todos;
    for (const Cambios &paso : pasos | std::views::reverse)
        for (const Cambio &cambio : paso)
            if ((!siguenAMuros(cambio) || (conTramas && hay(cambio, {Kind::Hatch}))) && !hay(cambio, {Kind::Dimension}))
                todos.try_emplace(idDe(cambio), Cambio{cambio.before, documento.find(idDe(cambio)), cambio.space});
    for (const Cambio &cambio : cambios)
        todos.try_emplace(idDe(cambio), cambio);
    Cambios lista;
    for (const auto &[id, cambio] : todos)
        if (cambio.before != cambio.after) lista.push_back(cambio);
    return lista;
}

// Hatches and areas are again as they were before those steps.
static void devuelve(Document &documento, std::span<const Cambios> pasos, const Cambios &cambios) {
    std::set<Id> vistas;
    for (const Cambio &cambio : cambios)
        vistas.insert(idDe(cambio));
    for (const Cambios &paso : pasos | std::views::reverse)
        for (const Cambio &cambio : paso)
            if (siguenAMuros(cambio) && vistas.insert(idDe(cambio)).second && cambio.before)
                if (const EntityPtr es = documento.find(idDe(cambio)); es && !documento.layers()[es->layer].locked)
                    documento.put(*cambio.before);
}

// Where two rooms have become one, the second area is one too many; the other has followed in the same step.
static bool soloBorraTextos(const Cambios &paso) {
    const auto borrada = [](const Cambio &cambio) { return !cambio.after; };
    return std::ranges::any_of(paso, borrada) && std::ranges::none_of(paso, [&](const Cambio &cambio) {
               return !cambio.before || (borrada(cambio) && !hay(cambio, {Kind::Text, Kind::MultilineText}));
           });
}

// The user has changed hatches or texts himself, or moved walls: what he draws now is another one to those.
static bool separa(const Cambios &paso) {
    return std::ranges::any_of(paso, VaAparte) || (std::ranges::any_of(paso, siguenAMuros) && !soloBorraTextos(paso) &&
                                                   std::ranges::none_of(paso, [](const Cambio &cambio) {
                                                       return hay(cambio, {Kind::Line, Kind::Arc});
                                                   }));
}

struct Ido { // a piece of a wall
    Id cara;
    Line una, otra, entera; // `una` from end to end, also across doors
};

static bool enVezDe(const Ido &ido, const Muros &muros) {
    return std::ranges::any_of(muros, [&](const Muro &muro) {
        return EnSuLugar(muro, ido.una, ido.otra) || JuntoASuLugar(muro, ido.entera, ido.otra);
    });
}

// The faces that are only in one of the two drawings, before a step or after it, and are no part of others in the
// other.
static std::vector<EntityPtr> solas(const Document &documento, const Cambios &cambios, EntityPtr Cambio::*aqui,
                                    EntityPtr Cambio::*alli) {
    std::vector<EntityPtr> caras, otras;
    for (const Cambio &cambio : cambios) {
        if (cambio.space != documento.model()) continue;
        if (cambio.*alli && EsCaraMuro(*(cambio.*alli)))
            otras.push_back(cambio.*alli);
        else if (!(cambio.*alli) && EsCaraMuro(*(cambio.*aqui)))
            caras.push_back(cambio.*aqui);
    }
    if (caras.size() > 40) return {}; // whole plans come and go as they are
    std::erase_if(caras, [&](const EntityPtr &una) {
        const Point medio = curves::middle(una->shape);
        return std::ranges::any_of(
            otras, [&](const EntityPtr &otra) { return curves::nearest(otra->shape, medio)->distance < cerca; });
    });
    return caras;
}

// The straight walls that a step has taken away.
static std::vector<Ido> quitados(const Document &documento, const Cambios &cambios) {
    std::vector<Ido> muros;
    const std::vector<EntityPtr> caras = solas(documento, cambios, &Cambio::before, &Cambio::after);
    if (caras.empty() || std::ranges::any_of(cambios, VaAparte)) return muros;
    const Document previo = beforeStep(documento, cambios);
    for (const EntityPtr &cara : caras)
        if (const EntityPtr otra = EntidadEnlazada(previo, *cara); cara->as<Line>() && otra && otra->as<Line>())
            muros.push_back({cara->id, *cara->as<Line>(), *otra->as<Line>(), CaraEntera(previo, cara->id)});
    return muros;
}

// Those that it has drawn, and that are still there.
static Muros dibujados(const Document &documento, const Cambios &cambios) {
    Muros muros;
    for (const EntityPtr &cara : solas(documento, cambios, &Cambio::after, &Cambio::before))
        if (const auto muro = documento.find(cara->id) ? MuroDe(documento, cara->id) : std::nullopt)
            muros.push_back(*muro);
    return muros;
}

// So is the hatch of one wall, which went with it.
static void devuelveIdas(Document &documento, std::span<const Cambios> pasos, const std::vector<Ido> &idos) {
    for (const Cambios &paso : pasos)
        for (const auto &[antes, ahora, espacio] : paso) {
            if (!antes || ahora || !antes->as<Hatch>() || documento.layers()[antes->layer].locked) continue;
            const Box trama = documento.box(*antes);
            if (std::ranges::any_of(idos, [&](const Ido &ido) {
                    Box muro(ido.entera.start, ido.entera.end);
                    muro.add(Box(ido.otra.start, ido.otra.end));
                    return muro.grown(Rendija()).contains(trama);
                }))
                documento.add(*antes, espacio);
        }
}

Cambios ConSuOtraMitad(Document &documento, Cambios &cambios) {
    std::vector<Ido> idos = quitados(documento, cambios);
    Muros nuevos = dibujados(documento, cambios);
    if (idos.empty() == nuevos.empty()) return cambios; // both are in one step already
    const auto enVez = [](const Muros &unos, const std::vector<Ido> &otros) {
        return std::ranges::any_of(otros, [&](const Ido &ido) { return enVezDe(ido, unos); });
    };
    std::vector<Cambios> pasos;
    std::optional<Cambios> suyos;
    std::size_t juntas = 0, deMuros = 0;
    Muros despues;
    const auto yaIdos = [&](const Cambios &paso) { // that it has drawn, and a later one has taken away
        Muros muros;
        for (const EntityPtr &cara : solas(documento, paso, &Cambio::after, &Cambio::before))
            if (const auto ido = std::ranges::find(idos, cara->id, &Ido::cara); ido != idos.end())
                muros.push_back({.caras = {ido->una, ido->otra}});
        return muros;
    };
    const auto anota = [&](const Cambios &paso) {
        std::ranges::copy(yaIdos(paso), std::back_inserter(nuevos));
        std::ranges::copy(dibujados(documento, paso), std::back_inserter(nuevos));
        std::ranges::copy(quitados(documento, paso), std::back_inserter(idos));
    };
    const auto esSuya = [&](const Cambios &paso) {
        return enVez(nuevos, quitados(documento, paso)) || enVez(dibujados(documento, paso), idos) ||
               (suyos && !yaIdos(paso).empty());
    };
    for (bool seguidos = true; deMuros < pasosDeMuros && (seguidos || !suyos);) {
        auto paso = PasoAtras(documento, pasos.size());
        if (!paso) break;
        deMuros += CambiaMuros(*paso);
        pasos.push_back(std::move(*paso));
        seguidos = seguidos && !separa(pasos.back());
        const bool suya = esSuya(pasos.back());
        if (suya && !suyos) // its hatches, too, unless another wall has had them since
            suyos = juntos(documento, std::span(pasos).last(1), cambios,
                           !enVez(despues, quitados(documento, pasos.back())));
        std::ranges::copy(dibujados(documento, pasos.back()), std::back_inserter(despues));
        if (!suya || !seguidos) continue;
        for (; juntas < pasos.size(); ++juntas)
            anota(pasos[juntas]);
    }
    if (!suyos) return cambios;
    const auto unidos = std::span<const Cambios>(pasos).first(juntas);
    Cambios todos = juntos(documento, unidos, cambios);
    devuelve(documento, unidos, cambios);
    std::erase_if(idos, [&](const Ido &ido) { return !enVezDe(ido, nuevos); });
    devuelveIdas(documento, unidos, idos);
    cambios = std::move(todos);
    return *suyos;
}
