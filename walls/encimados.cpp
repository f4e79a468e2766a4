#include "encimados.h"

#include "caras_muro.h"
#include "en_su_lugar.h"
#include "geometry/curves.h"
#include "longitud.h"
#include "muros.h"

using namespace engine;

bool EstaSobre(const Muro &uno, const Muro &otro) {
    const auto &[a, b] = uno.caras;
    auto [c, d] = otro.caras;
    if (!EnLinea(a, c)) std::swap(c, d);
    if (std::ranges::any_of(std::array{a, b, c, d}, [](const Cara &cara) { return Largo(cara) < cerca; }) ||
        !EnLinea(a, c) || !EnLinea(b, d))
        return false;
    const Shape forma = FormaDe(a), otra = FormaDe(c);
    const auto dentro = [](const Shape &donde, Point p) {
        const auto aqui = curves::nearest(donde, p);
        return aqui->distance < cerca && aqui->along > cerca && aqui->along < curves::length(donde) - cerca;
    };
    const std::array puntos{c.start, c.end, curves::middle(otra)};
    return std::ranges::any_of(puntos, [&](Point p) { return dentro(forma, p); }) ||
           dentro(otra, curves::middle(forma));
}

// A curved one takes none in, however thick it is.
static bool tapaCurvo(const Muro &muro, const Muro &otro) {
    const double roce = 0.001_m;
    const auto radios = [](const Muro &m) { return std::minmax({m.caras[0].radio, m.caras[1].radio}); };
    const auto [a0, a1] = radios(muro);
    const auto [b0, b1] = radios(otro);
    if (a0 == 0 || b0 == 0 || distance(muro.caras[0].centro, otro.caras[0].centro) > roce) return false;
    const auto tras = [&](const Cara &cara, const Cara &enfrente) { // one stands behind the other
        return std::ranges::any_of(std::array{0.25, 0.5, 0.75}, [&](double parte) {
            const Point p = curves::pointAt(FormaDe(cara), parte * Largo(cara));
            const Point pie = cara.centro + (p - cara.centro) * (enfrente.radio / cara.radio);
            return curves::nearest(FormaDe(enfrente), pie)->distance < roce;
        });
    };
    return std::min(a1, b1) - std::max(a0, b0) > roce &&
           (tras(muro.caras[0], otro.caras[0]) || tras(otro.caras[0], muro.caras[0]));
}

bool TapaUnaParte(const Document &documento, Id una, Id otra) {
    const auto muro = [&](Id id) { return documento.find(id) ? MuroDe(documento, id) : std::nullopt; };
    const auto a = muro(una), b = muro(otra);
    if (!a || !b) return false;
    if (a->caras[0].radio || b->caras[0].radio) return tapaCurvo(*a, *b);
    const Point rumbo = Direccion(*a);
    if (!VanJuntos(rumbo, Direccion(*b))) return false;
    const double roce = 0.001_m;
    const auto comun = [&](const auto &medida) { // how much of it both have, and the smaller of them has
        const auto tramo = [&](const Muro &m) {
            return std::minmax(
                {medida(m.caras[0].start), medida(m.caras[0].end), medida(m.caras[1].start), medida(m.caras[1].end)});
        };
        const auto [a0, a1] = tramo(*a);
        const auto [b0, b1] = tramo(*b);
        return std::pair(std::min(a1, b1) - std::max(a0, b0), std::min(a1 - a0, b1 - b0));
    };
    const auto [ancho, menor] = comun([&](Point p) { return cross(rumbo, p); });
    return ancho > roce && ancho < menor - roce && comun([&](Point p) { return dot(rumbo, p); }).first > roce;
}

// New walls in the place of one on another layer, with which they do not become one. Whole plans may lie so.
static std::size_t enOtraCapa(const Document &documento) {
    Muros nuevos;
    for (const auto &[antes, ahora, espacio] : StepObserver::soFar(documento)) // also what they were parted into
        if (!antes && espacio == documento.space() && EsCaraMuro(*ahora) && documento.find(ahora->id))
            if (const auto muro = MuroDe(documento, ahora->id); muro && muro->ids[0] == ahora->id)
                nuevos.push_back(*muro);
    if (nuevos.size() > 20) return 0;
    return std::size_t(std::ranges::count_if(nuevos, [&](const Muro &muro) {
        return std::ranges::any_of(documento.in(CajaDe(muro), Reach::Crossing, CarasLibres), [&](Id id) {
            const auto otro =
                documento[id].layer == documento[muro.ids[0]].layer ? std::nullopt : MuroDe(documento, id);
            return otro && EstaSobre(muro, *otro);
        });
    }));
}

std::size_t MurosEncimados(const Document &documento, const std::vector<StepObserver::Touched> &cambios) {
    if (cambios.size() > 1000) return 0; // whole plans go as they are
    Muros llegados;
    for (const Muro &muro : MurosDibujados(documento, cambios)) // by each of its faces
        if (!std::ranges::count(llegados, muro)) llegados.push_back(muro);
    for (const auto &cambio : cambios)
        if (VaAparte(cambio) && cambio.space == documento.space() && documento.find(cambio.after->id))
            if (const auto muro = MuroDe(documento, cambio.after->id); muro && !std::ranges::count(llegados, *muro))
                llegados.push_back(*muro);
    const auto llega = [&](Id id) {
        return std::ranges::any_of(llegados, [&](const Muro &muro) { return std::ranges::count(muro.ids, id) > 0; });
    };
    const auto encimados = std::ranges::count_if(llegados, [&](const Muro &muro) {
        const Id suya = muro.ids[0];
        return std::ranges::any_of(documento.in(CajaDe(muro), Reach::Crossing, CarasLibres), [&](Id id) {
            return documento[id].layer == documento[suya].layer && !llega(id) && TapaUnaParte(documento, suya, id);
        });
    });
    return std::size_t(encimados) + enOtraCapa(documento);
}
