#include "finales_movidos.h"

#include "bloqueados.h"
#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"
#include "sitio_pilar.h"

#include <map>
#include <ranges>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

Point finDe(const Entity &cara, int extremo) {
    return ExtremosCara(cara)[std::size_t(extremo)];
}
void ponComo(Document &documento, const EntityPtr &era) { // before the step, or after it
    documento.change(era->id, [&](Entity &cara) { cara.shape = era->shape; });
}

// An end that slid along a wall, past others that end there, has turned the pieces between them around. That wall is as
// it would be without it, and meets it where it is now.
void pasaDeLargo(Document &documento, const std::vector<Cambio> &cambios) {
    std::map<Id, const Cambio *> tocadas;
    std::vector<Cara> vueltas; // both faces of such a piece, as they were
    for (const Cambio &cambio : cambios) {
        if (!cambio.before || !cambio.after || cambio.space != documento.space() || !EsCaraMuro(*cambio.after))
            continue;
        tocadas.emplace(cambio.after->id, &cambio);
        const Cara antes = *CaraDe(cambio.before->shape), ahora = *CaraDe(cambio.after->shape);
        if (!antes.radio && std::min(Largo(antes), Largo(ahora)) > cerca &&
            dot(RumboEn(antes, {}), RumboEn(ahora, {})) < -0.999)
            vueltas.push_back(antes);
    }
    if (vueltas.empty()) return;
    const auto enLinea = [&](const Cambio &cambio) {
        const Cara antes = *CaraDe(cambio.before->shape);
        return std::ranges::any_of(vueltas, [&](const Cara &vuelta) { return EnLinea(vuelta, antes); });
    };
    const auto deEse = [&](const Cambio &cambio) {
        const EntityPtr otra = EntidadEnlazada(documento, *cambio.after);
        return enLinea(cambio) || (otra && tocadas.contains(otra->id) && enLinea(*tocadas.at(otra->id)));
    };
    const auto sueltos = [&](const Box &sitio) { // ends that meet nothing
        std::ptrdiff_t cuantos = 0;
        for (const Id id : documento.in(sitio, Reach::Crossing, CarasTodas))
            for (const Point p : ExtremosCara(documento[id]))
                cuantos += sitio.contains(p) && documento.at(p, cerca, CarasTodas).size() == 1;
        return cuantos;
    };
    for (const auto &[id, cambio] : tocadas) {
        const EntityPtr otra = EntidadEnlazada(documento, *cambio->after);
        if (!otra || id > otra->id || !tocadas.contains(otra->id) || deEse(*cambio)) continue;
        for (const int extremo : {0, 1}) {
            const Point estaba = finDe(*cambio->before, extremo);
            if (std::ranges::none_of(vueltas, [&](const Cara &vuelta) { return EstaEn(vuelta, estaba); })) continue;
            const Box sitio = Box(estaba, finDe(*cambio->after, extremo)).grown(0.5 / MetrosPorUnidad());
            const auto habia = sueltos(sitio);
            Undo paso(documento);
            std::vector<const Cambio *> otros;
            for (const auto &[suya, era] : tocadas) {
                if (!deEse(*era)) otros.push_back(era);
                ponComo(documento, era->before);
            }
            LimpiaUniones(documento, id, extremo);
            for (const Cambio *otro : otros)
                if (documento.find(otro->after->id)) ponComo(documento, otro->after);
            RehaceUniones(documento, id, extremo);
            if (sueltos(sitio) <= habia) paso.commit(); // else it came too close to another one
            return;
        }
    }
}

// The walls and jambs that are not as they were. Where an opening was closed and cut again the same ones stand anew.
std::vector<const Cambio *> conOtraForma(const std::vector<Cambio> &cambios) {
    const auto igual = [](const EntityPtr &una, const EntityPtr &otra) {
        return una && otra && una->shape == otra->shape && EsMocheta(*una) == EsMocheta(*otra);
    };
    std::vector<const Cambio *> otros;
    for (const Cambio &cambio : cambios) {
        const EntityPtr &una = cambio.after ? cambio.after : cambio.before;
        const auto vuelve = [&](const Cambio &otro) {
            return cambio.after ? igual(una, otro.before) : igual(una, otro.after);
        };
        if ((EsCaraMuro(*una) || EsMocheta(*una)) && std::ranges::none_of(cambios, vuelve)) otros.push_back(&cambio);
    }
    return otros;
}

// Where it came into another one that goes on in its line, that is there already: it ends where that begins.
std::array<Point, 2> hastaElSiguiente(Document &documento, const Muro &muro, int extremo, Point antes) {
    const std::array fin = FinalDe(muro, extremo);
    for (const Id id : documento.at(fin[0], cerca, CarasLibres)) {
        const auto otro = documento[id].layer == documento[muro.ids[0]].layer ? MuroDe(documento, id) : std::nullopt;
        if (!otro || otro->ids == muro.ids || GruesoDe(*otro) < cerca ||
            !std::ranges::all_of(otro->caras, [&](const Cara &cara) {
                return EnLinea(cara, muro.caras[0]) || EnLinea(cara, muro.caras[1]);
            }))
            continue;
        const auto lejos = [&](int k) { return distance(FinalDe(*otro, k)[0], antes); };
        const Point principio = FinalDe(*otro, lejos(1) < lejos(0))[0];
        Muro corto = muro;
        for (Cara &cara : corto.caras)
            ExtremoDe(cara, extremo) = Pie(cara, principio);
        AplicaMuros(documento, {muro}, {corto});
        return FinalDe(corto, extremo);
    }
    return fin;
}

// An end that went elsewhere alone: the wall that it leaves is whole again, and it joins the one that it reaches.
void correExtremos(Document &documento, const std::vector<Cambio> &cambios, const std::vector<Id> &movidos) {
    if (cambios.size() > 1000) return; // a whole plan
    const auto corrido = [&](const Cambio &cambio, int extremo) {
        if (!cambio.before || !cambio.after || cambio.space != documento.space() || !EsCaraMuro(*cambio.after) ||
            std::ranges::count(movidos, cambio.after->id) || !documento.find(cambio.after->id))
            return false;
        const Cara antes = *CaraDe(cambio.before->shape), ahora = *CaraDe(cambio.after->shape);
        return std::min(Largo(antes), Largo(ahora)) > cerca && (!antes.radio || EnLinea(antes, ahora)) &&
               !MismoPunto(finDe(*cambio.before, extremo), finDe(*cambio.after, extremo));
    };
    std::optional<std::vector<const Cambio *>> otros; // only once an end has moved
    for (const Cambio &una : cambios)
        for (const int extremo : {0, 1}) {
            const EntityPtr pareja = corrido(una, extremo) ? EntidadEnlazada(documento, *una.after) : nullptr;
            const auto otra = std::ranges::find_if(cambios, [&](const Cambio &cambio) {
                return pareja && una.after->id < pareja->id && cambio.after && cambio.after->id == pareja->id;
            });
            if (otra == cambios.end() || !corrido(*otra, extremo)) continue;
            std::array<Point, 4> sitios{finDe(*una.before, extremo), finDe(*otra->before, extremo),
                                        finDe(*una.after, extremo), finDe(*otra->after, extremo)};
            const auto estorba = [&](const Cambio &cambio) { // changed right there, not only at its other end
                const auto enPunto = [&](const EntityPtr &linea, Point p) { // 2: it ends there
                    return linea && curves::nearest(linea->shape, p)->distance < cerca
                               ? 1 + ExtremoEnPunto(p, *linea).has_value()
                               : 0;
                };
                return std::ranges::any_of(std::views::iota(0, 4), [&](int i) {
                    const int antes = enPunto(cambio.before, sitios[i]), ahora = enPunto(cambio.after, sitios[i]);
                    return antes != ahora && (i < 2 || std::max(antes, ahora) == 2); // there it may lie on one
                });
            };
            const auto esDePilar = [&](const Line &tomado) { // which gives it back when it goes
                return MismoPunto(tomado.start, sitios[2]) && MismoPunto(tomado.end, sitios[0]);
            };
            if (!otros) otros = conOtraForma(cambios);
            if (std::ranges::any_of(*otros,
                                    [&](const Cambio *cambio) {
                                        return cambio->after != una.after && cambio->after != otra->after &&
                                               estorba(*cambio);
                                    }) ||
                std::ranges::any_of(TomadoEn(documento, {sitios[2], sitios[3]}), esDePilar))
                continue;
            Undo paso(documento);
            ponComo(documento, una.before), ponComo(documento, otra->before);
            LimpiaUniones(documento, una.after->id, extremo);
            ponComo(documento, una.after), ponComo(documento, otra->after);
            const auto [aqui, enfrente] =
                hastaElSiguiente(documento, *MuroDe(documento, una.after->id), extremo, sitios[0]);
            sitios[2] = aqui, sitios[3] = enfrente;
            Muro muro = *MuroDe(documento, una.after->id);
            const auto llegaA = [&](const Muro &otro) {
                return otro.ids != muro.ids && (ContieneMuro(otro, sitios[2]) || ContieneMuro(otro, sitios[3])) &&
                       !VanJuntos(RumboEn(otro.caras[0], sitios[2]), RumboEn(muro.caras[0], sitios[2]));
            };
            if (std::ranges::any_of(MurosJunto(documento, std::array{sitios[2], sitios[3]}), llegaA) ||
                EncajaEnBloqueado(documento, muro, extremo))
                RehaceUniones(documento, una.after->id, extremo);
            paso.commit();
        }
}

} // namespace

void JuntaFinalesMovidos(Document &documento, const std::vector<Cambio> &cambios, const std::vector<Id> &movidos) {
    if (movidos.empty()) pasaDeLargo(documento, cambios);
    correExtremos(documento, cambios, movidos);
}
