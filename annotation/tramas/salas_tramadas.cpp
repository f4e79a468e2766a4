// A floor's hatch goes on filling its room. One whose room stands open waits until walls close it again.
#include "caras_muro.h"
#include "espera.h"
#include "figuras.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "pilares.h"
#include "render/printing.h"
#include "tramas/plan_trama.h"
#include "tramas/recinto_seguido.h"

using namespace engine;

namespace {

class Salas {
public:
    Salas(PlanTrama &p, const CambioPlano &c, const SitiosEnMuros &s)
        : plan(p), antes(c.antes), ahora(c.ahora), cambiado(c.donde), idas(c.idas), sitios(s) {}
    void sigue();

private:
    bool esFigura(const Pieza &pieza) const;
    bool tieneMuro(const Pieza &figura) const;
    bool sigue(std::size_t cual); // false: it filled none
    void siguePilares(const Pieza &recinto);
    bool acabaEnLinea(const Contorno &uno, const Pieza &recinto) const;
    bool estaLibre(const Contorno &uno) const;
    bool cierraUnMuro(const Contorno &uno) const;
    bool seCierra(const Contorno &uno, const Pieza &abierto, bool &sola) const;
    bool junta(const Contorno &uno, const Pieza &recinto) const;
    bool tieneOtro(const Contorno &uno, const Pieza &recinto) const;
    bool eraSala(Pieza hueco) const;
    void sigueEsquinas(std::size_t cual);

    PlanTrama &plan;
    const MurosCerca &antes, &ahora;
    const PorSitio &cambiado;
    const std::vector<Loop> &idas;
    const SitiosEnMuros &sitios;
};

void Salas::sigue() {
    for (std::size_t i = 0; i < plan.eran.size(); ++i)
        if (const Loop &lazo = plan.eran[i].lazo; !plan.van[i] && !lazo.smooth && (lazo.cutOut || !sigue(i)))
            sigueEsquinas(i);
}

// Whether a line lies on each of its sides: a column of another office that stands beside a wall does not follow that.
bool Salas::esFigura(const Pieza &pieza) const {
    static const Filter lineas{.kinds = {Kind::Line, Kind::Arc, Kind::Circle, Kind::Polyline, Kind::Rectangle}};
    const Document &documento = ahora.documento;
    const std::vector<Vertex> &esquinas = pieza.lazo.vertices;
    for (std::size_t i = 0; i < esquinas.size(); ++i) {
        const Vertex &desde = esquinas[i], &hasta = esquinas[(i + 1) % esquinas.size()];
        const auto loSigue = [&](Id id) {
            const Entity &una = documento[id];
            const auto pasaPor = [&](Point p) { return curves::nearest(una.shape, p)->distance < Roce(); };
            return !EsCaraMuro(una) && !EsMocheta(una) && !una.properties().has(printing::screenOnly) &&
                   pasaPor(desde.at) && pasaPor(hasta.at);
        };
        if (MismoPunto(desde.at, hasta.at)) continue;
        const Point medio = curves::middle(Polyline{{desde, hasta}});
        if (std::ranges::none_of(documento.at(medio, Roce(), lineas), loSigue)) return false;
    }
    return true;
}

// Whether a wall has moved into it, as a façade does onto its terrace.
bool Salas::tieneMuro(const Pieza &figura) const {
    return std::ranges::any_of(ahora.caras, [&](Id cara) {
        return ahora.tieneMuro(cara) && std::ranges::any_of(MediosDe(ahora.documento, cara), [&](Point medio) {
                   return figura.tiene(medio) && !figura.pasaPor(medio);
               });
    });
}

std::optional<Contorno> salaComo(const Document &documento, const Pieza &recinto, const std::vector<Id> &alBorde) {
    for (const Id cara : alBorde)
        for (const Point aqui : MediosDe(documento, cara))
            if (auto era = ContornoElegido(documento, cara, aqui); era && Pieza(era->lazos.front()) == recinto)
                return era;
    return {};
}

bool Salas::sigue(std::size_t cual) {
    const Pieza recinto = plan.eran[cual];
    if (distance(recinto.caja.min, recinto.caja.max) < 0.2_m) return true; // the plan was given too small a unit
    const Box alrededor = recinto.caja.grown(Roce());
    if (!plan.esperaba && cambiado.en(alrededor).empty()) return true;
    if (esFigura(recinto) && !tieneMuro(recinto)) return true;
    const std::vector<Id> alBorde = CarasAlrededor(antes.documento, recinto);
    const std::optional<Contorno> era = salaComo(antes.documento, recinto, alBorde);
    if (!era && !plan.esperaba) return false;
    plan.deRecinto = true;

    std::vector<Contorno> son = RecintosDe(ahora.documento, alBorde, era && era->porFuera);
    std::erase_if(son, [&](const Contorno &uno) { return acabaEnLinea(uno, recinto); });
    if (!era || !era->porFuera) {
        plan.salas.insert(cual);
        std::ranges::move(RecintosNuevos(ahora.documento, alrededor, antes.documento), std::back_inserter(plan.vistas));
        if (era) std::ranges::copy(son, std::back_inserter(plan.vistas));
    }
    bool sola = false; // in a room that was two
    if (!era) {
        auto alli = SalaAlrededor(ahora.documento, EnMedio({recinto.lazo})); // other walls may stand around it now
        const auto esEsa = [&](const Contorno &uno) { return Pieza(uno.lazos.front()) == Pieza(alli->lazos.front()); };
        if (alli && std::ranges::none_of(son, esEsa)) son.push_back(std::move(*alli));
        if (std::ranges::any_of(son, [&](const Contorno &uno) { return cierraUnMuro(uno); }))
            std::ranges::copy_if(son, std::back_inserter(plan.libres),
                                 [&](const Contorno &uno) { return estaLibre(uno); });
        std::erase_if(son, [&](const Contorno &uno) { return !seCierra(uno, recinto, sola); });
        const bool seReparte = son.size() == 1 && !sola && !tieneOtro(son.front(), recinto); // others may wait there
        if (seReparte) plan.cerradas.push_back(son.front());
        if (seReparte || son.size() != 1) {
            plan.abiertas.insert(cual);
            siguePilares(recinto);
            return true;
        }
    }
    if (const auto entera = std::ranges::find_if(son, [&](const Contorno &uno) { return junta(uno, recinto); });
        entera != son.end())
        son = {Contorno(*entera)};
    QuitaAjenos(son, recinto, antes.documento, ahora.documento);
    if (son.empty()) // all its walls were made anew
        if (auto alli = ContornoAlrededor(ahora.documento, EnMedio({recinto.lazo}));
            alli && !acabaEnLinea(*alli, recinto) &&
            AreaComun(*alli, recinto.lazo) > 0.5 * std::max(AreaDe(*alli), curves::area(recinto.borde)))
            son.push_back(std::move(*alli));
    if (son.empty()) return plan.perdidas.insert(cual), true;
    plan.tomaOtra |= !sola && std::ranges::any_of(son, [&](const Contorno &uno) { return tieneOtro(uno, recinto); });
    plan.toma(recinto);
    for (const Contorno &uno : era ? std::vector{*era} : son) // with the pillars in it
        for (const Loop &lazo : uno.lazos)
            plan.toma(Pieza(lazo));
    for (const Contorno &uno : son)
        for (const Loop &lazo : uno.lazos)
            plan.pon(Pieza(lazo));
    return true;
}

std::optional<Pieza> huecoDe(const Document &documento, Id pilar) {
    const EntityPtr uno = documento.find(pilar);
    const auto medidas = uno ? LeePilar(documento, uno->as<Insert>()->block) : std::nullopt;
    if (!medidas) return {};
    const Shape borde = ContornoPilar(*medidas, *uno->as<Insert>());
    Pieza hueco(medidas->redondo ? *ContornoDeFigura(borde) : std::get<Polyline>(borde));
    hueco.lazo.cutOut = true;
    return hueco;
}

// Those in an open room, which can't be read again.
void Salas::siguePilares(const Pieza &recinto) {
    for (const Id id : antes.documento.in(recinto.caja, Reach::Crossing, {.kinds = {Kind::Insert}})) {
        const auto era = huecoDe(antes.documento, id), es = huecoDe(ahora.documento, id);
        if (era && plan.toma(*era) && es) plan.pon(*es);
    }
}

// Whether a line bounds it now that lay in the room before, as the step of a stage does.
bool Salas::acabaEnLinea(const Contorno &uno, const Pieza &recinto) const {
    return uno.conLineas && std::ranges::any_of(curves::pieces(Pieza(uno.lazos.front()).borde), [&](const Shape &lado) {
               const Point medio = curves::middle(lado);
               return recinto.tiene(medio) && !recinto.pasaPor(medio) &&
                      ahora.documento.at(medio, Roce(), CarasTodas).empty();
           });
}

bool Salas::estaLibre(const Contorno &uno) const {
    const Document &documento = ahora.documento;
    const auto oculta = [&](const Entity &una) { return documento.layers()[una.layer].frozen; };
    const Filter tramas{.kinds = {Kind::Hatch}, .unseen = true};
    return std::ranges::none_of(documento.at(EnMedio({uno.lazos.front()}), 0, tramas), [&](Id id) {
        return !Espera(documento[id]) && oculta(documento[id]) == oculta(*plan.trama);
    });
}

// Whether a wall closes a room again where most of the open one was, or the hatch of the rest has
// gone: then the one that is left is `sola`.
bool Salas::seCierra(const Contorno &uno, const Pieza &abierto, bool &sola) const {
    double llena = AreaComun(uno, abierto.lazo);
    const auto otra = [&](const Pieza &una) { // which looks different, and waits there, too
        return !plan.delMismo->tiene(una) && AreaComun(uno, una.lazo) > 0.5 * curves::area(una.borde);
    };
    const bool enElla = llena > 0.5 * curves::area(abierto.borde) && std::ranges::none_of(*plan.esperan, otra);
    for (const Loop &ida : idas)
        if (const double parte = enElla ? AreaComun(uno, ida) : 0; parte > 0.5 * curves::area(Pieza(ida).borde))
            llena += parte, sola = true;
    if (llena <= 0.5 * std::max(AreaDe(uno), curves::area(abierto.borde))) return false;
    return sola || cierraUnMuro(uno);
}

// Whether a new wall does, or a longer one.
bool Salas::cierraUnMuro(const Contorno &uno) const {
    const auto llega = [&](Id cara) { // it parts what was one room
        if (Largo(ahora.cara(cara)) < Largo(antes.cara(cara)) + cerca) return false;
        const auto era = ContornoElegido(antes.documento, cara, curves::middle(antes.documento[cara].shape));
        return !era || AreaDe(uno) < 0.9 * AreaDe(*era);
    };
    return std::ranges::any_of(CarasAlrededor(ahora.documento, Pieza(uno.lazos.front())), [&](Id cara) {
        return ahora.caras.contains(cara) && ahora.tieneMuro(cara) && (!antes.tieneMuro(cara) || llega(cara));
    });
}

// Whether it is one now out of that room and others with the same floor, which may be much larger.
bool Salas::junta(const Contorno &uno, const Pieza &recinto) const {
    if (AreaComun(uno, recinto.lazo) < 0.95 * curves::area(recinto.borde)) return false;
    double llena = 0;
    for (const Pieza &una : *plan.delMismo)
        if (!una.lazo.cutOut) llena += AreaComun(uno, una.lazo);
    return llena > 0.9 * AreaDe(uno);
}

// Whether it has taken in a whole room that neither this hatch filled nor one that looks like it.
bool Salas::tieneOtro(const Contorno &uno, const Pieza &recinto) const {
    const Pieza nueva(uno.lazos.front());
    const std::vector<Id> suyas = CarasAlrededor(ahora.documento, nueva);
    const auto seHaIdo = [&](const Loop &otra) { // with its walls, as all of a plan that is moved
        const std::vector<Id> caras = CarasAlrededor(antes.documento, Pieza(otra));
        return std::ranges::any_of(caras, [&](Id cara) { return ahora.tieneMuro(cara); }) &&
               std::ranges::none_of(caras, [&](Id cara) { return std::ranges::count(suyas, cara) > 0; });
    };
    const auto esParte = [&](const Contorno &otra) { // of one that it filled, up to a line
        return std::ranges::any_of(*plan.delMismo, [&](const Pieza &una) { return acabaEnLinea(otra, una); });
    };
    return std::ranges::any_of(antes.documento.in(nueva.caja, Reach::Crossing, CarasTodas), [&](Id cara) {
        return std::ranges::any_of(MediosDe(antes.documento, cara), [&](Point aqui) {
            const auto otra = nueva.pasaPor(aqui) && !recinto.pasaPor(aqui) ? RecintoJunto(antes.documento, cara, aqui)
                                                                            : std::nullopt;
            return otra && !esParte(*otra) && !plan.delMismo->tiene(Pieza(otra->lazos.front())) &&
                   AreaComun(uno, otra->lazos.front()) > 0.95 * AreaDe(*otra) && !seHaIdo(otra->lazos.front());
        });
    });
}

// That was cut out: what stands at a wall, as a counter does, stays where it is.
bool Salas::eraSala(Pieza hueco) const {
    hueco.lazo.cutOut = false;
    return LlenaSala(antes.documento, hueco);
}

// It fills a part of a room, or a porch: its corners go with walls and pillars.
void Salas::sigueEsquinas(std::size_t cual) {
    const auto puntos = [](const Loop &lazo) {
        std::vector<Point> todos;
        for (const Vertex &vertice : lazo.vertices)
            todos.push_back(vertice.at);
        return todos;
    };
    const std::vector<Point> eran = puntos(plan.eran[cual].lazo);
    if (cual >= plan.estan.size() || plan.estan[cual].vertices.size() != eran.size()) return;
    Loop lazo = plan.estan[cual];
    const std::vector<Point> son = sitios.esquinas(eran, puntos(lazo));
    if (son == puntos(lazo) || (lazo.cutOut && !eraSala(plan.eran[cual]))) return;
    for (std::size_t i = 0; i < son.size(); ++i)
        lazo.vertices[i].at = son[i];
    plan.van[cual] = true;
    plan.pon(Pieza(std::move(lazo)));
}

} // namespace

void SigueSalas(PlanTrama &plan, const CambioPlano &cambio, const SitiosEnMuros &sitios) {
    Salas(plan, cambio, sitios).sigue();
}

bool LlenaSala(const Document &documento, const Pieza &pieza) {
    return salaComo(documento, pieza, CarasAlrededor(documento, pieza)).has_value();
}

bool LlenaMuroOSala(const Document &documento, const Pieza &pieza) {
    const auto esEsa = [&](const ParteMuro &parte) { return Pieza(parte.contorno) == pieza; };
    return std::ranges::any_of(PartesDe(documento, CarasAlrededor(documento, pieza)).partes, esEsa) ||
           LlenaSala(documento, pieza);
}
