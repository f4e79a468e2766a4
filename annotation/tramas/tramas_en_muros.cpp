// What a hatch fills is read from the drawing as it was before the step: its loops are the outlines of walls and rooms
// there. Those are then read again.
#include "tramas/tramas_en_muros.h"

#include "cara.h"
#include "caras_muro.h"
#include "en_su_lugar.h"
#include "figuras.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "pilares.h"
#include "render/printing.h"
#include "render/renderer.h"
#include "sitios_en_muros.h"
#include "tramas/contorno_elegido.h"
#include "tramas/espera.h"
#include "tramas/piezas_trama.h"
#include "tramas/recinto_seguido.h"
#include "tramas/tramas_copiadas.h"

#include <map>
#include <set>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

// The walls around what has changed.
struct Cerca {
    const Document &documento;
    std::set<Id> caras;
    MurosPorSitio muros;

    // `idas`: faces that a step has erased, also on hidden layers.
    Cerca(const Document &d, const std::vector<Box> &cambiado, std::set<Id> idas = {})
        : documento(d), caras(std::move(idas)) {
        for (const Box &caja : cambiado)
            for (const Id id : documento.in(caja, Reach::Crossing, CarasTodas))
                caras.insert(id);
        muros = MurosPorSitio(PartesDe(documento, std::vector(caras.begin(), caras.end())));
    }
    bool tieneMuro(Id cara) const {
        const EntityPtr una = documento.find(cara);
        return una && EsCaraMuro(*una) && EntidadEnlazada(documento, *una);
    }
    Cara cara(Id cual) const { return *CaraDe(documento[cual].shape); }
    Point enMedio(const ParteMuro &muro, double parte = 0.5) const { // of its thickness, so far along it
        const auto medio = [&](Id cara) {
            const Shape &forma = documento[cara].shape;
            return curves::pointAt(forma, curves::length(forma) * parte);
        };
        return midpoint(medio(muro.caras[0]), medio(muro.caras[1]));
    }
};

class Seguidora { // of one hatch
public:
    // `s`: none when the tool that changed the walls has moved the hatch, too. `otras`: what hatches filled that are
    // gone.
    Seguidora(const Cerca &a, const Cerca &b, const PorSitio &c, const SitiosEnMuros *s, const std::vector<Loop> &lazos,
              bool e, const std::vector<Loop> &otras)
        : antes(a), ahora(b), cambiado(c), sitios(s), esperaba(e), idas(otras) {
        for (const Loop &lazo : lazos)
            estaban.pon(Pieza(lazo));
        suya.resize(estaban.size());
        sigueMuros();
        for (std::size_t i = 0; i < estaban.size(); ++i)
            if (!suya[i] && !estaban[i].lazo.cutOut && !estaban[i].lazo.smooth && !sigueRecinto(i) && sitios)
                sigueLados(i);
    }

    Piezas dejadas() const {
        Piezas piezas;
        for (std::size_t i = 0; i < estaban.size(); ++i)
            if (suya[i]) piezas.pon(estaban[i]);
        return piezas;
    }
    std::vector<bool> suya{}; // which of its loops go with walls
    Piezas nuevas{};          // in place of those
    bool dudosa = false, deRecinto = false;
    std::set<std::size_t> recintos{}, perdidos{}, abiertos{}; // of its loops: rooms, those that are gone or still open
    std::vector<Contorno> vistos{};                           // what is there now, whoever fills it
    const Piezas &era() const { return estaban; }
    void toma(std::size_t cual, const Contorno &nuevo); // that room is there now
    bool tomaOtro = false;                              // its room is one now with another that it did not fill

private:
    bool toma(const Pieza &pieza) { // it filled that
        const auto lazo = estaban.busca(pieza);
        if (lazo) suya[*lazo] = true;
        return lazo.has_value();
    }
    void pon(Pieza pieza) {
        if (!nuevas.tiene(pieza)) nuevas.pon(std::move(pieza));
    }
    void sigueMuros();
    bool esNuevo(const ParteMuro &muro) const {
        return !antes.tieneMuro(muro.caras[0]) && !antes.tieneMuro(muro.caras[1]);
    }
    bool esSuyo(const ParteMuro &muro) const;
    bool seHaMovido(Id cara) const { return ahora.tieneMuro(cara) && !EnLinea(ahora.cara(cara), antes.cara(cara)); }
    bool esFigura(const Pieza &pieza) const;
    bool sigueRecinto(std::size_t cual); // false: it filled none
    void siguePilares(const Pieza &recinto);
    bool seCierra(const Contorno &uno, const Pieza &abierto, bool &sola) const;
    bool tieneOtro(const Contorno &uno, const Pieza &recinto) const;
    void sigueLados(std::size_t cual);

    const Cerca &antes, &ahora;
    const PorSitio &cambiado;
    const SitiosEnMuros *const sitios;
    const bool esperaba; // its room was open
    const std::vector<Loop> &idas;
    Piezas estaban{};
    // Of the walls that it filled:
    std::set<Id> caras{};
    Piezas llenas{};           // with where they met
    std::vector<Point> idos{}; // the middles of those that have become a part of others, or are gone
    std::set<Id> sustitutos{}; // drawn aside, and those erased in several steps
};

void Seguidora::sigueMuros() {
    std::vector<std::array<Line, 2>> quitados; // from end to end, by their faces
    Box zona;                                  // where its walls were and are, or a little aside
    for (const Pieza &pieza : estaban)
        zona.add(pieza.caja.grown(1.0_m));
    for (const std::size_t i : antes.muros.dondePartes.en(zona)) {
        const ParteMuro &muro = antes.muros.partes[i];
        const Pieza pieza(muro.contorno);
        if (!estaban.tiene(pieza)) continue;
        const bool esMuro = std::ranges::any_of(muro.caras, [&](Id cara) { return ahora.tieneMuro(cara); });
        const auto quedan = std::ranges::count_if(muro.caras, [&](Id cara) { return !!ahora.documento.find(cara); });
        if (!esMuro && quedan) { // mere lines
            dudosa |= quedan == 1;
            continue;
        }
        toma(pieza);
        llenas.pon(pieza);
        caras.insert(muro.caras.begin(), muro.caras.end());
        if (esMuro) continue;
        idos.push_back(antes.enMedio(muro));
        const EntityPtr una = antes.documento.find(muro.caras[0]), otra = antes.documento.find(muro.caras[1]);
        if (una->as<Line>() && otra->as<Line>())
            quitados.push_back({CaraEntera(antes.documento, una->id), *otra->as<Line>()});
    }
    if (llenas.empty()) return;
    for (const std::size_t i : antes.muros.dondeUniones.en(zona))
        if (const Pieza pieza(antes.muros.uniones[i]); toma(pieza)) llenas.pon(pieza);
    for (const Id cara : caras)
        if (ahora.tieneMuro(cara)) zona.add(ahora.documento.box(ahora.documento[cara]).grown(Roce()));
    std::vector<Id> nuevos;
    for (const std::size_t i : ahora.muros.dondePartes.en(zona))
        if (esNuevo(ahora.muros.partes[i])) nuevos.push_back(ahora.muros.partes[i].caras[0]);
    sustitutos = Sustitutos(ahora.documento, std::move(nuevos), quitados);
    std::set<std::size_t> suyos;
    std::set<Id> ajenas;
    for (const std::size_t i : ahora.muros.dondePartes.en(zona)) {
        const ParteMuro &muro = ahora.muros.partes[i];
        if (esSuyo(muro)) {
            pon(Pieza(muro.contorno));
            suyos.insert(i);
        } else {
            ajenas.insert(muro.caras.begin(), muro.caras.end());
        }
    }
    std::vector<Id> suyas = ahora.documento.in(zona, Reach::Crossing, CarasTodas); // with those that only close a step
    std::erase_if(suyas, [&](Id cara) { return !ahora.caras.contains(cara) || ajenas.contains(cara); });
    for (const Polyline &encuentro : PartesDe(ahora.documento, suyas).uniones)
        pon(Pieza(encuentro));
    const auto esSuya = [&](std::size_t i) { return suyos.contains(i); };
    for (const std::size_t i : ahora.muros.dondeUniones.en(zona)) // where a wall without a hatch meets one with it
        if (const Polyline &encuentro = ahora.muros.uniones[i];
            llenas.tiene(EnMedio(encuentro)) || Pasan(ahora.muros, encuentro, esSuya))
            pon(Pieza(encuentro));
}

bool Seguidora::esSuyo(const ParteMuro &muro) const {
    if (std::ranges::any_of(muro.caras, [&](Id c) { return caras.contains(c) || sustitutos.contains(c); })) return true;
    if (const Pieza pieza(muro.contorno); std::ranges::any_of(idos, [&](Point p) { return pieza.tiene(p); }))
        return true;
    if (!esNuevo(muro)) return false;
    if (llenas.tiene(ahora.enMedio(muro)) && // and does not only cross it there
        (llenas.tiene(ahora.enMedio(muro, 0.25)) || llenas.tiene(ahora.enMedio(muro, 0.75))))
        return true;
    return std::ranges::any_of(caras, [&](Id cara) { // it was cut off another one after that had changed
        return ahora.tieneMuro(cara) && EnLinea(ahora.cara(cara), ahora.cara(muro.caras[0])) &&
               (!idos.empty() || seHaMovido(cara));
    });
}

// Whether a line lies on each of its sides: a column of another office that stands beside a wall does not follow that.
bool Seguidora::esFigura(const Pieza &pieza) const {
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

bool Seguidora::sigueRecinto(std::size_t cual) {
    const Pieza recinto = estaban[cual];
    if (distance(recinto.caja.min, recinto.caja.max) < 0.2_m) return true; // the plan was given too small a unit
    const Box alrededor = recinto.caja.grown(Roce());
    if (!esperaba && cambiado.en(alrededor).empty()) return true;
    if (esFigura(recinto)) return true;
    const std::vector<Id> alBorde = CarasAlrededor(antes.documento, recinto);
    std::optional<Contorno> era;
    for (const Id cara : alBorde) {
        era = ContornoElegido(antes.documento, cara, MedioDe(antes.documento, cara));
        if (era && Pieza(era->lazos.front()) == recinto) break;
        era.reset();
    }
    if (!era && !esperaba) return false;
    deRecinto = true;

    std::vector<Contorno> son = RecintosDe(ahora.documento, alBorde, era && era->porFuera);
    if (!era || !era->porFuera) {
        recintos.insert(cual);
        std::ranges::move(RecintosNuevos(ahora.documento, alrededor, antes.documento), std::back_inserter(vistos));
        if (era) std::ranges::copy(son, std::back_inserter(vistos));
    }
    bool sola = false; // in a room that was two
    if (!era) {
        std::erase_if(son, [&](const Contorno &uno) { return !seCierra(uno, recinto, sola); });
        if (son.size() != 1) {
            abiertos.insert(cual);
            siguePilares(recinto);
            return true;
        }
    }
    QuitaAjenos(son, recinto, antes.documento);
    if (son.empty()) // all its walls were made anew
        if (auto alli = ContornoAlrededor(ahora.documento, recinto.caja.centre());
            alli && AreaComun(*alli, recinto.lazo) > 0.5 * std::max(AreaDe(*alli), curves::area(recinto.borde)))
            son.push_back(std::move(*alli));
    if (son.empty()) return perdidos.insert(cual), true;
    tomaOtro |= !sola && std::ranges::any_of(son, [&](const Contorno &uno) { return tieneOtro(uno, recinto); });
    toma(recinto);
    for (const Contorno &uno : era ? std::vector{*era} : son) // with the pillars in it
        for (const Loop &lazo : uno.lazos)
            toma(Pieza(lazo));
    for (const Contorno &uno : son)
        for (const Loop &lazo : uno.lazos)
            pon(Pieza(lazo));
    return true;
}

void Seguidora::toma(std::size_t cual, const Contorno &nuevo) {
    suya[cual] = true;
    perdidos.erase(cual);
    if (AreaComun(nuevo, estaban[cual].lazo) > 0.5 * AreaDe(nuevo)) abiertos.erase(cual); // else others are there, too
    for (const Loop &lazo : nuevo.lazos) {
        toma(Pieza(lazo));
        pon(Pieza(lazo));
    }
}

std::optional<Pieza> huecoDe(const Document &documento, Id pilar) {
    const EntityPtr uno = documento.find(pilar);
    const auto medidas = uno ? LeePilar(documento, uno->as<Insert>()->block) : std::nullopt;
    if (!medidas) return {};
    const Shape borde = curves::transformed(ContornoPilar(*medidas), placement(*uno->as<Insert>(), {}));
    Pieza hueco(medidas->redondo ? *ContornoDeFigura(borde) : std::get<Polyline>(borde));
    hueco.lazo.cutOut = true;
    return hueco;
}

// Those in an open room, which can't be read again.
void Seguidora::siguePilares(const Pieza &recinto) {
    for (const Id id : antes.documento.in(recinto.caja, Reach::Crossing, {.kinds = {Kind::Insert}})) {
        const auto era = huecoDe(antes.documento, id), es = huecoDe(ahora.documento, id);
        if (era && toma(*era) && es) pon(*es);
    }
}

// Whether a new wall, or a longer one, closes a room again where most of the open one was, or the hatch of the rest has
// gone: then the one that is left is `sola`.
bool Seguidora::seCierra(const Contorno &uno, const Pieza &abierto, bool &sola) const {
    double llena = AreaComun(uno, abierto.lazo);
    for (const Loop &ida : idas)
        if (const double parte = AreaComun(uno, ida); parte > 0.9 * curves::area(Pieza(ida).borde))
            llena += parte, sola = true;
    if (llena <= 0.5 * std::max(AreaDe(uno), curves::area(abierto.borde))) return false;
    const auto llega = [&](Id cara) { // a wall has been made longer, and parts what was one room
        if (Largo(ahora.cara(cara)) < Largo(antes.cara(cara)) + cerca) return false;
        const auto era = ContornoElegido(antes.documento, cara, MedioDe(antes.documento, cara));
        return !era || AreaDe(uno) < 0.9 * AreaDe(*era);
    };
    return sola || std::ranges::any_of(ahora.caras, [&](Id cara) {
               return ahora.tieneMuro(cara) && Pieza(uno.lazos.front()).pasaPor(MedioDe(ahora.documento, cara)) &&
                      (!antes.tieneMuro(cara) || llega(cara));
           });
}

// Whether it has taken in a whole room that this hatch did not fill.
bool Seguidora::tieneOtro(const Contorno &uno, const Pieza &recinto) const {
    const Pieza nueva(uno.lazos.front());
    return std::ranges::any_of(antes.documento.in(nueva.caja, Reach::Crossing, CarasTodas), [&](Id cara) {
        const Point aqui = MedioDe(antes.documento, cara);
        const auto otra =
            nueva.pasaPor(aqui) && !recinto.pasaPor(aqui) ? RecintoJunto(antes.documento, cara) : std::nullopt;
        return otra && !estaban.tiene(Pieza(otra->lazos.front())) &&
               AreaComun(uno, otra->lazos.front()) > 0.95 * AreaDe(*otra);
    });
}

// It fills a part of a room: its sides on walls go with those.
void Seguidora::sigueLados(std::size_t cual) {
    Loop lazo = estaban[cual].lazo;
    const std::vector<Vertex> antiguos = lazo.vertices;
    const std::size_t n = antiguos.size();
    const auto en = [&](std::size_t i) { return antiguos[i % n].at; };
    for (std::size_t i = 0; i < n; ++i) {
        const Point a = en(i), b = en(i + 1), medio = midpoint(a, b), rumbo = Unidad(b - a);
        const Point desde = sitios->de(a, Unidad(a - en(i + n - 1))), hasta = sitios->de(b, Unidad(en(i + 2) - b));
        if (antiguos[i].bulge || MismoPunto(a, desde) || MismoPunto(b, hasta) ||
            MismoPunto(medio, sitios->de(medio, {-rumbo.y, rumbo.x})))
            continue;
        lazo.vertices[i].at = desde;
        lazo.vertices[(i + 1) % n].at = hasta;
    }
    if (lazo.vertices == antiguos) return;
    suya[cual] = true;
    pon(Pieza(std::move(lazo)));
}

// Walls, openings and pillars, as they were and as they are.
std::vector<Box> cambiadas(const Document &documento, const std::vector<Cambio> &cambios) {
    std::vector<Box> cajas;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (espacio != documento.space() || (antes && ahora && antes->shape == ahora->shape)) continue;
        for (const EntityPtr &una : {antes, ahora}) {
            const Insert *insercion = una ? una->as<Insert>() : nullptr;
            if (una && (EsCaraMuro(*una) || EsMocheta(*una) || (insercion && LeePilar(documento, insercion->block))))
                cajas.push_back(documento.box(*una).grown(Roce()));
        }
    }
    return cajas;
}

// What meets a wall on its other side is a part of where they meet.
void conSuOtraCara(const Document &documento, const std::vector<Box> &cajas, std::vector<Box> &todas) {
    std::set<Id> vistas;
    for (const Box &caja : cajas)
        for (const Id id : documento.in(caja, Reach::Crossing, CarasTodas))
            if (const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
                otra && vistas.insert(otra->id).second)
                todas.push_back(documento.box(*otra).grown(Roce()));
}

struct Vista { // of the walls, in the model or through a window of a sheet
    SpaceId espacio;
    const Viewport *ventana = nullptr;
    Transform aqui{}; // from the walls
};
std::vector<Vista> vistas(const Document &documento) {
    std::vector<Vista> todas{{documento.space()}};
    if (documento.space() != documento.model()) return todas;
    for (const Layout &hoja : documento.layouts())
        if (hoja.space != documento.model())
            for (const Id id : documento.all({.kinds = {Kind::Viewport}, .unseen = true}, hoja.space)) {
                const Viewport &ventana = *documento[id].as<Viewport>();
                todas.push_back({hoja.space, &ventana, viewportTransform(ventana)});
            }
    return todas;
}

std::vector<Id> tramasEn(const Document &documento, const Vista &vista, const std::vector<Box> &cajas) {
    static const Filter tramas{.kinds = {Kind::Hatch}, .unseen = true};
    std::set<Id> halladas;
    for (const Box &caja : cajas) {
        const Box alli = vista.aqui(caja);
        for (const auto &ids : {documento.in(alli, Reach::Crossing, tramas, 0, vista.espacio),
                                documento.at(alli.centre(), 0, tramas, 0, vista.espacio)})
            halladas.insert(ids.begin(), ids.end());
        // What closes an open room may stand beside what its hatch fills.
        for (const Id id : documento.in(vista.aqui(caja.grown(3.0_m)), Reach::Crossing, tramas, 0, vista.espacio))
            if (Espera(documento[id])) halladas.insert(id);
    }
    return {halladas.begin(), halladas.end()};
}

std::vector<Loop> lazosDe(const Entity &trama, const Transform &por) {
    return std::get<Hatch>(curves::transformed(trama.shape, por)).loops;
}

struct Trama {
    EntityPtr antes, ahora;
    Vista vista;
};

struct Seguida {
    Piezas dejadas, nuevas;
    std::vector<Loop> quedan; // that don't go with walls
    bool dudosa, tomaOtro, deRecinto, sinCerrar;
    Vista vista;

    bool tieneMasQue(const Seguida &otra) const {
        return std::ranges::count(quedan, false, &Loop::cutOut) ||
               std::ranges::any_of(nuevas, [&](const Pieza &una) { return !otra.nuevas.tiene(una); });
    }
};

// New rooms where hatches were, which none of them has followed: each goes to the one that filled most of it. One that
// waits does so until also the rest of its own room is filled.
void reparteSueltos(const std::vector<Seguidora *> &siguen) {
    Piezas eran, llenos;
    std::vector<Contorno> sueltos;
    for (const Seguidora *una : siguen) {
        for (const std::size_t i : una->recintos)
            eran.pon(una->era()[i]);
        for (const Pieza &nueva : una->nuevas)
            llenos.pon(nueva);
    }
    const auto enHueco = [&](const Contorno &visto) { // of the room around it
        return std::ranges::any_of(llenos, [&](const Pieza &una) {
            return una.lazo.cutOut && AreaComun(visto, una.lazo) > 0.9 * AreaDe(visto);
        });
    };
    for (const Seguidora *una : siguen)
        for (const Contorno &visto : una->vistos)
            if (const Pieza pieza(visto.lazos.front());
                !llenos.tiene(pieza) && !llenos.cubren(pieza, 0.5) && eran.cubren(pieza, 0.3) && !enHueco(visto)) {
                llenos.pon(pieza);
                sueltos.push_back(visto);
            }
    for (const Contorno &suelto : sueltos) {
        const Box alli = Pieza(suelto.lazos.front()).caja;
        const auto parte = [&](const Pieza &una) { return una.caja.meets(alli) ? AreaComun(suelto, una.lazo) : 0; };
        const Pieza &era = *std::ranges::max_element(eran, {}, parte);
        for (Seguidora *una : siguen)
            if (const auto cual = una->era().busca(era);
                cual && (!una->abiertos.contains(*cual) || llenos.cubren(era, 0.25)))
                una->toma(*cual, suelto);
    }
}

// Two rooms have become one: the hatch that also fills others leaves it to the one that has only this.
void reparteUnidos(std::map<Id, Seguida> &seguidas) {
    PorSitio donde;
    std::vector<Id> deQuien;
    for (auto &[id, una] : seguidas)
        for (const Pieza &nueva : una.nuevas) {
            donde.pon(nueva.caja);
            deQuien.push_back(id);
        }
    const auto comparten = [](const Piezas &unas, const Piezas &otras) {
        return std::ranges::any_of(unas, [&](const Pieza &una) { return otras.tiene(una); });
    };
    std::set<std::pair<Id, Id>> juntas;
    for (auto &[id, una] : seguidas)
        for (const Pieza &nueva : una.nuevas)
            for (const std::size_t i : donde.en(nueva.caja))
                if (const Seguida &otra = seguidas.at(deQuien[i]);
                    id < deQuien[i] && una.vista.espacio == otra.vista.espacio && otra.nuevas.tiene(nueva) &&
                    !comparten(una.dejadas, otra.dejadas))
                    juntas.emplace(id, deQuien[i]);
    for (const auto &[primera, segunda] : juntas) {
        Seguida *una = &seguidas.at(primera), *otra = &seguidas.at(segunda);
        const bool masQueOtra = una->tieneMasQue(*otra), masQueUna = otra->tieneMasQue(*una);
        const bool encuentro = masQueOtra && masQueUna && !una->deRecinto && !otra->deRecinto; // of walls of both
        if (masQueOtra == masQueUna && !encuentro) {
            una->dudosa = otra->dudosa = true;
            continue;
        }
        if (encuentro ? una->dejadas.size() > otra->dejadas.size() : masQueUna) std::swap(una, otra);
        Piezas suyas;
        for (const Pieza &pieza : una->nuevas)
            if (!otra->nuevas.tiene(pieza)) suyas.pon(pieza);
        una->nuevas = std::move(suyas);
        una->tomaOtro = otra->tomaOtro = false;
    }
}

} // namespace

// Those that have not gone with the walls that they lie on.
static int sinMuros(const Document &documento, std::vector<Cambio> cambios) {
    std::erase_if(cambios, [](const Cambio &cambio) { return !cambio.before; });
    std::set<Id> quedan;
    const std::vector<Box> cajas = cambiadas(documento, cambios);
    for (const Vista &vista : vistas(documento))
        for (const Id id : tramasEn(documento, vista, cajas))
            if (!documento[id].properties().has(printing::screenOnly)) quedan.insert(id);
    for (const Cambio &cambio : cambios)
        quedan.erase(cambio.before->id);
    return int(quedan.size());
}

// Those that were changed themselves, whose boxes come to the others, and those that lie in one.
static std::map<Id, Trama> tramasJunto(const Document &documento, const std::vector<Cambio> &cambios,
                                       std::vector<Box> &cajas) {
    std::map<Id, Trama> tramas;
    for (const auto &[antes, ahora, espacio] : cambios) {
        const EntityPtr queda =
            antes && ahora && antes->as<Hatch>() && espacio == documento.space() ? documento.find(antes->id) : nullptr;
        if (!queda) continue;
        cajas.push_back(documento.box(*antes));
        tramas[antes->id] = {antes, queda, {espacio}}; // that went with the walls
    }
    for (const Vista &vista : vistas(documento))
        for (const Id id : tramasEn(documento, vista, cajas))
            tramas.try_emplace(id, Trama{documento.find(id), documento.find(id), vista});
    std::erase_if(tramas, [&](const auto &una) { // the mark of what is measured
        return una.second.ahora->properties().has(printing::screenOnly);
    });
    return tramas;
}

int SiguenTramas(Document &documento, const std::vector<Cambio> &cambios, const SitiosEnMuros &sitios) {
    if (cambios.size() > 5000) return sinMuros(documento, cambios); // whole plans go as they are
    std::vector<Box> cajas = cambiadas(documento, cambios);
    std::vector<Loop> idas; // of rooms that have become one with others
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && !ahora && espacio == documento.space() && antes->as<Hatch>() && Espera(*antes)) {
            std::ranges::copy(antes->as<Hatch>()->loops, std::back_inserter(idas));
            cajas.push_back(documento.box(*antes));
        }
    if (cajas.empty()) return 0;
    std::map<Id, Trama> tramas = tramasJunto(documento, cambios, cajas);
    std::set<Id> copiadas;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (!antes && tramas.erase(ahora->id) && espacio == documento.space()) copiadas.insert(ahora->id);
    if (tramas.empty() && copiadas.empty()) return 0;

    const Document previo = beforeStep(documento, cambios);
    std::vector<Box> alrededor = cajas;
    for (const Document *una : {&previo, &std::as_const(documento)})
        conSuOtraCara(*una, cajas, alrededor);
    std::set<Id> carasIdas;
    for (const auto &[antes, ahora, espacio] : cambios)
        if (antes && !ahora && espacio == documento.space() && EsCaraMuro(*antes)) carasIdas.insert(antes->id);
    const Cerca antes(previo, alrededor, std::move(carasIdas)), ahora(documento, alrededor);
    PorSitio cambiado;
    for (const Box &caja : cajas)
        cambiado.pon(caja);
    std::map<Id, Seguida> seguidas;
    std::map<Id, Seguidora> siguen;
    std::map<SpaceId, std::vector<Seguidora *>> porEspacio;
    for (const auto &[id, trama] : tramas) {
        const auto sigue =
            siguen.try_emplace(id, antes, ahora, cambiado, trama.antes == trama.ahora ? &sitios : nullptr,
                               lazosDe(*trama.antes, trama.vista.aqui.inverse()), Espera(*trama.antes), idas);
        porEspacio[trama.vista.espacio].push_back(&sigue.first->second);
    }
    for (const auto &[espacio, suyas] : porEspacio)
        reparteSueltos(suyas);
    int dudosas = 0;
    for (const auto &[id, trama] : tramas) {
        Seguidora &sigue = siguen.at(id);
        sigue.dudosa |= !sigue.perdidos.empty();
        if (sigue.dejadas() == sigue.nuevas && (trama.antes == trama.ahora || sigue.nuevas.empty())) {
            const bool dudosa = sigue.dudosa || sigue.tomaOtro;
            dudosas += dudosa;
            if (dudosa) PonEspera(documento, id, sigue.deRecinto);
            continue;
        }
        std::vector<Loop> quedan;
        const std::vector<Loop> estan = lazosDe(*trama.ahora, trama.vista.aqui.inverse());
        for (std::size_t i = 0; i < estan.size(); ++i)
            if (i >= sigue.suya.size() || !sigue.suya[i]) quedan.push_back(estan[i]);
        const bool fija = documento.layers()[trama.ahora->layer].locked;
        seguidas.emplace(id, Seguida{sigue.dejadas(), std::move(sigue.nuevas), std::move(quedan), sigue.dudosa || fija,
                                     sigue.tomaOtro, sigue.deRecinto, !sigue.abiertos.empty(), trama.vista});
    }
    reparteUnidos(seguidas);
    for (auto &[id, una] : seguidas) {
        std::vector<Loop> lazos = std::move(una.quedan);
        for (const Pieza &pieza : una.nuevas)
            lazos.push_back(pieza.lazo);
        if (una.dudosa || una.tomaOtro || lazos.empty()) {
            ++dudosas;
            PonEspera(documento, id, una.deRecinto);
        } else {
            lazos = lazosDe({.shape = Hatch{std::move(lazos)}}, una.vista.aqui);
            documento.change(id, [&](Entity &trama) { trama.as<Hatch>()->loops = std::move(lazos); });
            PonEspera(documento, id, una.sinCerrar);
        }
    }
    AjustaCopiadas(documento, std::move(copiadas), ahora.muros);
    return dudosas;
}
