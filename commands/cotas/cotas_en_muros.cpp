#include "cotas_en_muros.h"

#include "capa_oculta.h"
#include "caras_muro.h"
#include "cota_continua.h"
#include "document/dimension_parts.h"
#include "document/editing.h"
#include "document/paper.h"
#include "en_dos_pasos.h"
#include "espera.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "grupos_capas.h"
#include "hueco_muro.h"
#include "muros.h"
#include "render/renderer.h"
#include "sitio_pilar.h"
#include "sitios_en_muros.h"

#include <functional>
#include <set>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

// One that went with its wall is right already.
void sigueCurva(Document &documento, Id id, const Dimension &antes, const Cara &curva, const Transform &alPapel) {
    const Dimension &ahora = *documento[id].as<Dimension>();
    const Point centro = alPapel(curva.centro);
    const double radio = distance(centro, alPapel(curva.start));
    if (MismoPunto(ahora.first, centro) && std::abs(distance(ahora.first, ahora.second) - radio) < cerca) return;
    const Point hacia = centro + Unidad(antes.second - antes.first) * radio;
    const Point donde = alPapel(curves::nearest(FormaDe(curva), alPapel.inverse()(hacia))->point);
    documento.change(id, [&](Entity &entidad) {
        Dimension &nueva = *entidad.as<Dimension>();
        nueva.first = centro;
        nueva.second = donde;
        nueva.line = antes.line + donde - antes.second;
    });
}

// Those that measure there, on a sheet through its windows, and those that have changed themselves.
std::set<Id> cotasEn(const Document &documento, SpaceId espacio, const Box &donde, const std::vector<Cambio> &cambios,
                     const Filter &cuales = {.kinds = {Kind::Dimension}, .locked = false}) {
    std::vector<Box> sitios;
    if (espacio == documento.model())
        sitios.push_back(donde);
    else
        for (const Id id : documento.all({.kinds = {Kind::Viewport}, .unseen = true}, espacio))
            sitios.push_back(viewportTransform(*documento[id].as<Viewport>())(donde));
    std::set<Id> cotas;
    for (const Box &sitio : sitios)
        for (const Id id : documento.concerning(sitio, cuales, espacio))
            cotas.insert(id);
    for (const Cambio &cambio : cambios)
        if (cambio.space == espacio && cambio.before && cambio.after && cambio.after->as<Dimension>())
            cotas.insert(cambio.after->id);
    return cotas;
}

using Tocadas = std::unordered_map<Id, EntityPtr>; // as they were before

// The faces of walls that are erased now, or have gone elsewhere. One that is longer now has taken in the others. And
// the jambs of openings erased before, when the user has come to place new ones.
std::vector<Shape> carasPerdidas(const Document &documento, const std::vector<Cambio> &cambios,
                                 const SitiosEnMuros &sitios) {
    std::vector<Shape> caras;
    std::set<Id> deAhora;
    for (const Cambio &cambio : cambios)
        if (cambio.before) deAhora.insert(cambio.before->id);
    for (const Cambio &cambio : sitios.todos())
        if (cambio.before && !cambio.after && EsMocheta(*cambio.before) && !documento.find(cambio.before->id) &&
            !deAhora.contains(cambio.before->id))
            caras.push_back(cambio.before->shape);
    for (const Cambio &cambio : cambios)
        if (cambio.before && (!cambio.after || VaAparte(cambio)) && cambio.space == documento.model() &&
            (EsMocheta(*cambio.before) ||
             (EsCaraMuro(*cambio.before) &&
              documento.at(curves::middle(cambio.before->shape), cerca, CarasTodas).empty())))
            caras.push_back(cambio.before->shape);
    for (const Cambio &cambio : cambios) { // and where a door has gone with its wall
        const Line *una =
            cambio.before && !cambio.after && EsMocheta(*cambio.before) ? cambio.before->as<Line>() : nullptr;
        const auto otra = std::ranges::find_if(cambios, [&](const Cambio &c) {
            return una && c.before && !c.after && c.before->id == ParejaDe(*cambio.before) && c.before->as<Line>();
        });
        if (otra == cambios.end()) continue;
        for (const Line &canto : EntreMochetas(*una, *otra->before->as<Line>()).caras)
            caras.push_back(canto);
    }
    return caras;
}

// The faces of walls that have become shorter, each with the other one of its wall.
std::vector<std::array<Cara, 2>> carasAcortadas(const Document &documento, const std::vector<Cambio> &cambios) {
    std::vector<std::array<Cara, 2>> caras;
    for (const auto &[antes, ahora, espacio] : cambios) {
        if (!antes || !ahora || espacio != documento.model() || !EsCaraMuro(*antes) || !EsCaraMuro(*ahora)) continue;
        const Cara era = *CaraDe(antes->shape);
        if (Largo(*CaraDe(ahora->shape)) >= Largo(era) - cerca) continue;
        const auto otra = std::ranges::find_if(
            cambios, [pareja = ParejaDe(*antes)](const Cambio &c) { return c.before && c.before->id == pareja; });
        if (otra != cambios.end()) caras.push_back({era, *CaraDe(otra->before->shape)});
    }
    return caras;
}

// Whether such a wall has left that point for good: not to another one that meets it there, nor to a pillar.
bool dejado(const Document &documento, const std::array<Cara, 2> &era, Point p) {
    if (!PasaPor(era[0], p)) return false;
    const Point enfrente = Pie(era[1], p);
    return documento.at(p, cerca, CarasTodas).empty() && documento.at(enfrente, cerca, CarasTodas).empty() &&
           !MuroEnPunto(documento, p + Unidad(p - enfrente) * 2 * cerca) &&
           std::ranges::none_of(TomadoEn(documento, {p, p}), [&](const Line &tomado) { return PasaPor(tomado, p); });
}

// Whether a partition ended right behind the wall on whose outside that lies.
bool detras(const Document &documento, Point p, Point fin) {
    return std::ranges::any_of(documento.at(p, cerca, CarasTodas), [&](Id id) {
        const EntityPtr dentro = EntidadEnlazada(documento, documento[id]);
        return dentro && MismoPunto(Pie(*CaraDe(dentro->shape), p), fin);
    });
}

// Whether the wall of an opening that lies there runs across what is measured.
bool hayHueco(const Document &documento, Point p, Point eje) {
    const std::vector<Id> junto = documento.in(Box(p, p).grown(3 / MetrosPorUnidad()), Reach::Crossing, MochetasTodas);
    return std::ranges::any_of(junto, [&](Id id) {
        const auto hueco = EntreMochetas(documento, id);
        return hueco && std::ranges::any_of(hueco->caras, [&](const Cara &canto) {
                   return PasaPor(canto, p) && !VanJuntos(RumboEn(canto, p), eje);
               });
    });
}

// Whether a wall ends there, or runs across what is measured. On the outside of a wall, that of a partition right
// behind it is measured.
bool hayMuro(const Document &documento, Point p, Point eje, bool oculto) {
    const auto acaba = [&](Point aqui) {
        const Filter muros{.tags = {etiqueta::Muro, etiqueta::MuroCurvo, etiqueta::Mocheta}, .unseen = oculto};
        return std::ranges::any_of(documento.at(aqui, cerca, muros), [&](Id id) {
            const auto cara = CaraDe(documento[id].shape);
            return cara && (MismoPunto(eje, {}) || ExtremoEnPunto(aqui, documento[id]) ||
                            !VanJuntos(RumboEn(*cara, aqui), eje));
        });
    };
    return acaba(p) || hayHueco(documento, p, eje) ||
           std::ranges::any_of(documento.at(p, cerca, CarasTodas), [&](Id id) {
               const EntityPtr dentro = EntidadEnlazada(documento, documento[id]);
               return dentro && acaba(Pie(*CaraDe(dentro->shape), p));
           });
}

// From the model to where the dimension lies, through the window under it. None: it measures the paper.
std::optional<Transform> desdeModelo(const Document &documento, SpaceId espacio, const Dimension &cota) {
    if (espacio == documento.model()) return Transform{};
    const Viewport *ventana = viewportUnder(documento, espacio, cota.first, cota.second);
    return ventana ? std::optional(viewportTransform(*ventana)) : std::nullopt;
}

// In what direction it measures. None: from a wall, wherever that runs.
Point ejeDe(const Dimension &cota) {
    if (cota.kind == Dimension::Linear) return polar({}, cota.rotation, 1);
    return cota.kind == Dimension::Aligned ? Unidad(cota.second - cota.first) : Point{};
}

// Those of its points wait that have lost their wall, now or before, and have none again. Gives whether one has now.
bool esperaMuro(Document &documento, Id id, SpaceId espacio, const std::function<bool(Point)> &haPerdido) {
    const EntityPtr entidad = documento.find(id);
    const Dimension *cota = entidad ? entidad->as<Dimension>() : nullptr;
    const auto alPapel = cota ? desdeModelo(documento, espacio, *cota) : std::nullopt;
    if (!alPapel) return false;
    const Transform alModelo = alPapel->inverse();
    const Point eje = Unidad(alModelo.direction(ejeDe(*cota)));
    const bool oculta = EstaOculta(documento.layers()[entidad->layer]);
    const QString esperaban = ParteEnEspera(*entidad);
    QString esperan;
    bool ahora = false;
    for (const auto &[punto, nombre] : {std::pair{cota->first, '1'}, std::pair{cota->second, '2'}}) {
        const Point p = alModelo(punto);
        const bool perdido = haPerdido(p);
        if ((!perdido && !esperaban.contains(nombre)) || hayMuro(documento, p, eje, oculta)) continue;
        esperan += nombre;
        ahora |= perdido;
    }
    PonEspera(documento, id, esperan);
    return ahora;
}

// Where its line runs from wall to wall, its points go along those with it.
void vaConSuLinea(Dimension &nueva, const Dimension &antes, const std::function<bool(Point)> &enMuro) {
    const auto enLinea = [&](Point p) { return MismoPunto(onItsLine(antes, p), p); };
    if (!enLinea(antes.first) || !enLinea(antes.second) || enLinea(nueva.line)) return;
    for (Point *punto : {&nueva.first, &nueva.second})
        if (const Point alli = onItsLine(nueva, *punto); enMuro(alli)) *punto = alli;
}

// A wall that would pass its line takes that along: it stays on its side, as far away as it was.
void noSeQuedaDetras(Dimension &nueva, const Dimension &antes) {
    if (!MismoPunto(nueva.line, antes.line)) return;
    const auto haciaLinea = [](const Dimension &cota, Point p) { return onItsLine(cota, p) - p; };
    const Point una = haciaLinea(antes, antes.first), otra = haciaLinea(antes, antes.second);
    const Point deUna = haciaLinea(nueva, nueva.first), deOtra = haciaLinea(nueva, nueva.second);
    if (dot(una, deUna) >= 0 || dot(otra, deOtra) >= 0) return;
    nueva.line = nueva.line + (length(una) < length(otra) ? una - deUna : otra - deOtra);
}

void sigueCota(Document &documento, Id id, SpaceId espacio, const SitiosEnMuros &sitios, const Tocadas &tocadas,
               std::vector<Cambio> &seguidas) {
    const EntityPtr ahora = documento.find(id);
    const auto tocada = tocadas.find(id);
    const EntityPtr antes = tocada == tocadas.end() ? ahora : tocada->second;
    if (!antes) return;
    const Dimension &cota = *antes->as<Dimension>();
    const auto ventana = desdeModelo(documento, espacio, cota);
    if (!ventana) return;
    const Transform &alPapel = *ventana, alModelo = alPapel.inverse();
    const auto lleva = [&](Point p, Point &punto, Point eje, std::optional<Point> hasta = {}) {
        if (hasta) hasta = alModelo(*hasta);
        const Point ya = alModelo(punto), alli = sitios.de(alModelo(p), alModelo.direction(eje), ya, hasta);
        if (!MismoPunto(ya, alli)) punto = alPapel(alli);
    };
    const auto enMuro = [&](Point p) { return !documento.at(alModelo(p), cerca, CarasTodas).empty(); };
    const Point recto = Unidad(cota.second - cota.first);
    // Chosen together with a wall that it measures, it was moved whole: its ends at walls that stay do so, too.
    const auto quedaEnMuro = [&](Point p, Point &punto, Point hasta) {
        const Point aqui = alModelo(p), rumbo = alModelo.direction(ejeDe(cota));
        if (!sitios.conSuMuro(aqui, alModelo(punto)) && hayMuro(documento, aqui, Unidad(rumbo), false) &&
            MismoPunto(sitios.de(aqui, rumbo, aqui, alModelo(hasta)), aqui))
            punto = punto - ejeDe(cota) * dot(punto - p, ejeDe(cota));
    };
    if (cota.kind == Dimension::Radius || cota.kind == Dimension::Diameter) {
        const auto curva = sitios.curva(alModelo(cota.first), alModelo(cota.second));
        if (curva) sigueCurva(documento, id, cota, *curva, alPapel);
        return;
    }
    const bool angulo = cota.kind == Dimension::Angular || cota.kind == Dimension::AngularLines;
    const Point eje = angulo                           ? Point{-recto.y, recto.x}
                      : cota.kind == Dimension::Linear ? polar({}, cota.rotation, 1)
                                                       : Point{};
    documento.change(id, [&](Entity &entidad) {
        Dimension &nueva = *entidad.as<Dimension>();
        if (!angulo && !MismoPunto(nueva.first, cota.first) &&
            MismoPunto(nueva.first - cota.first, nueva.second - cota.second)) {
            quedaEnMuro(cota.first, nueva.first, cota.second);
            quedaEnMuro(cota.second, nueva.second, cota.first);
        }
        lleva(cota.first, nueva.first, eje, cota.second);
        lleva(cota.second, nueva.second, eje, cota.first);
        if (cota.kind == Dimension::Linear) vaConSuLinea(nueva, cota, enMuro);
        if (!angulo) noSeQuedaDetras(nueva, cota);
        if (!angulo) return;
        DimensionDetails propias = *nueva.own;
        const Point otro = Unidad(cota.own->end - cota.own->vertex);
        lleva(cota.own->vertex, propias.vertex, {-otro.y, otro.x});
        if (cota.kind == Dimension::AngularLines) lleva(cota.own->end, propias.end, {-otro.y, otro.x});
        if (!(propias == *nueva.own)) nueva.own = propias;
    });
    if (documento.find(id) == ahora) return;
    if (!angulo && measurement(cota) > cerca && measurement(*documento[id].as<Dimension>()) < cerca)
        documento.remove(id); // what it measured is no more, and its neighbours meet
    else
        seguidas.push_back({ahora, documento.find(id), espacio});
}

// Those that are hidden here follow the walls that the sheet shows with them.
void siguenOcultas(Document &documento, const SitiosEnMuros &todos, std::vector<Cambio> &seguidas) {
    std::vector<Id> ocultas = documento.concerning(
        todos.donde(), {.kinds = {Kind::Dimension}, .locked = false, .unseen = true}, documento.model());
    std::erase_if(ocultas, [&](Id id) { return !documento.layers()[documento[id].layer].frozen; });
    for (const Layout &hoja : documento.layouts()) {
        if (hoja.space == documento.model() || ocultas.empty()) continue;
        const SitiosEnMuros sitios = todos.en(hoja);
        std::erase_if(ocultas, [&](Id id) {
            if (sitios.donde().empty() || OcultaEn(documento, hoja.id, documento[id].layer)) return false;
            sigueCota(documento, id, documento.model(), sitios, {}, seguidas);
            return true;
        });
    }
}

// Another one on its layer measures the same, on the same line.
bool repetida(const Document &documento, Id id, SpaceId espacio, const std::set<Id> &aparte) {
    const auto recta = [](const Entity &una) {
        const Dimension *cota = una.as<Dimension>();
        return cota && (cota->kind == Dimension::Linear || cota->kind == Dimension::Aligned) ? cota : nullptr;
    };
    const Entity &una = documento[id];
    const Dimension *esta = recta(una);
    if (!esta) return false;
    const Point desde = onItsLine(*esta, esta->first), hasta = onItsLine(*esta, esta->second);
    const Filter suyas{.kinds = {Kind::Dimension}, .layers = {una.layer}};
    const std::vector<Id> cotas = documento.in(Box(desde, hasta).grown(cerca), Reach::Crossing, suyas, 0, espacio);
    return std::ranges::any_of(cotas, [&](Id suya) {
        const Dimension *otra = suya == id || aparte.contains(suya) ? nullptr : recta(documento[suya]);
        if (!otra || otra->own != esta->own) return false;
        const Point aqui = onItsLine(*otra, otra->first), alli = onItsLine(*otra, otra->second);
        return (MismoPunto(aqui, desde) && MismoPunto(alli, hasta)) ||
               (MismoPunto(aqui, hasta) && MismoPunto(alli, desde));
    });
}

// A house that is mirrored or copied onto its party wall brings the dimension of that once more.
void quitaRepetidas(Document &documento, const std::vector<Cambio> &cambios) {
    if (std::ranges::none_of(cambios, [](const Cambio &c) { return !c.before && EsCaraMuro(*c.after); })) return;
    std::set<Id> nuevas;
    for (const Cambio &cambio : cambios)
        if (!cambio.before) nuevas.insert(cambio.after->id);
    for (const Cambio &cambio : cambios)
        if (!cambio.before && documento.find(cambio.after->id) &&
            repetida(documento, cambio.after->id, cambio.space, nuevas))
            documento.remove(cambio.after->id);
}

void siguenSuyas(Document &documento, const std::vector<Cambio> &cambios, const SitiosEnMuros &sitios) {
    Tocadas tocadas;
    for (const Cambio &cambio : cambios)
        if (const Entity &una = *(cambio.before ? cambio.before : cambio.after); una.as<Dimension>())
            tocadas.emplace(una.id, cambio.before);
    std::vector<Cambio> seguidas;
    for (const Layout &hoja : documento.layouts()) {
        const std::set<Id> suyas = cotasEn(documento, hoja.space, sitios.donde(), cambios);
        const auto siguen = [&](const SitiosEnMuros &vistos) {
            for (const Id id : suyas)
                sigueCota(documento, id, hoja.space, vistos, tocadas, seguidas);
        };
        if (!suyas.empty()) hoja.space == documento.model() ? siguen(sitios) : siguen(sitios.en(hoja));
    }
    siguenOcultas(documento, sitios, seguidas);
    std::erase_if(seguidas, [&](const Cambio &cambio) { // a wall that is moved onto another one, too
        const bool sobra = repetida(documento, cambio.after->id, cambio.space, {});
        if (sobra) documento.remove(cambio.after->id);
        return sobra;
    });
    SigueCintaCorrida(documento, seguidas);
    OrdenaCadenas(documento, seguidas);
}

} // namespace

int SiguenCotas(Document &documento, const std::vector<Cambio> &cambios, const SitiosEnMuros &sitios) {
    std::vector<Shape> perdidas;
    std::vector<std::array<Cara, 2>> acortadas;
    if (!sitios.donde().empty()) {
        siguenSuyas(documento, cambios, sitios);
        perdidas = carasPerdidas(documento, cambios, sitios);
        acortadas = carasAcortadas(documento, cambios);
    }
    const auto haPerdido = [&](Point p) {
        return std::ranges::any_of(perdidas,
                                   [&](const Shape &perdida) {
                                       const auto junto = curves::nearest(perdida, p);
                                       return junto && (junto->distance < cerca || detras(documento, p, junto->point));
                                   }) ||
               std::ranges::any_of(acortadas, [&](const auto &era) { return dejado(documento, era, p); });
    };
    int sueltas = 0;
    for (const Layout &hoja : documento.layouts())
        for (const Id id : cotasEn(documento, hoja.space, sitios.donde(), cambios))
            sueltas += esperaMuro(documento, id, hoja.space, haPerdido);
    Box conMuros = sitios.donde();
    for (const Cambio &cambio : cambios)
        if (cambio.after && cambio.space == documento.model() && EsCaraMuro(*cambio.after))
            conMuros.add(documento.box(*cambio.after));
    for (const Layout &hoja : documento.layouts()) // on locked and hidden layers, too
        for (const Id id : cotasEn(documento, hoja.space, conMuros, {}, QueEsperan({Kind::Dimension})))
            esperaMuro(documento, id, hoja.space, [](Point) { return false; });
    quitaRepetidas(documento, cambios); // also of one that was left of an erased house, and has just found its place
    return sueltas;
}

void SiguenCotasDelPlano(Document &documento, const SitiosEnMuros &sitios) {
    std::vector<Cambio> seguidas;
    for (const Id id : cotasEn(documento, documento.model(), sitios.donde(), {}))
        if (EsSoloDeEstePlano(documento, documento[id].layer, documento.model()))
            sigueCota(documento, id, documento.model(), sitios, {}, seguidas);
    SigueCintaCorrida(documento, seguidas);
    OrdenaCadenas(documento, seguidas);
}

void SiguenCotas(Document &documento, const std::vector<Id> &suyas, Point desde, Point hasta) {
    if (!documento.at(desde, cerca, {.tags = {etiqueta::Muro, etiqueta::MuroCurvo}, .except = suyas}).empty()) return;
    const Box aqui = Box(desde, desde).grown(cerca);
    editing::stretch(documento, documento.concerning(aqui, {.kinds = {Kind::Dimension}, .locked = false}), aqui,
                     hasta - desde);
}
