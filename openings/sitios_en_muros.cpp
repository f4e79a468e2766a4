#include "sitios_en_muros.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "grupos_capas.h"
#include "hueco_muro.h"
#include "medidas.h"
#include "muros.h"
#include "render/printing.h"
#include "sitio_pilar.h"

using namespace engine;

static bool lleva(const Entity &linea, Point p) {
    const auto cercano = curves::nearest(linea.shape, p);
    return cercano && cercano->distance < cerca;
}

SitiosEnMuros::SitiosEnMuros(const Document &d, std::vector<Cambio> c, std::optional<Document> era)
    : documento(d), cambios(std::move(c)), previo(std::move(era)) {
    for (const Cambio &cambio : cambios) {
        if (!cambio.before || cambio.space != documento.model()) continue;
        const Entity &antes = *cambio.before;
        if (HizoSitio(antes))
            for (const Line &tramo : TomadoPor(antes)) {
                tomados.push_back(tramo);
                zona.add(tramo.end);
            }
        if (EsCaraMuro(antes) && CaraDe(antes.shape)) {
            caras.emplace(antes.id, &cambio);
            for (const Point fin : {curves::start(antes.shape), curves::end(antes.shape)})
                for (const Id id : documento.at(fin, cerca, CarasTodas)) // a wall that stays whole is measured outside
                    if (const EntityPtr otra = EntidadEnlazada(documento, documento[id]))
                        zona.add(Pie(*CaraDe(otra->shape), fin));
        } else if (EsMocheta(antes) && antes.as<Line>())
            mochetas.emplace(antes.id, &antes);
        else if (antes.as<Insert>() && cambio.after && cambio.after->as<Insert>())
            (LeePilar(documento, antes.as<Insert>()->block) ? pilares : aberturas).push_back(&cambio);
        else
            continue;
        zona.add(documento.box(antes));
        if (const EntityPtr otra = EntidadEnlazada(documento, antes)) zona.add(documento.box(*otra)); // that may stay
    }
    if ((caras.empty() && pilares.empty()) || caras.size() + pilares.size() > 2000) { // whole plans go as they are
        zona = {};
        return;
    }
    for (const Cambio &cambio : cambios)
        if (!cambio.before && cambio.space == documento.model() && cambio.after)
            if (const auto muro = EsCaraMuro(*cambio.after) ? MuroDe(documento, cambio.after->id) : std::nullopt) {
                nuevos.push_back(*muro);
                zona.add(documento.box(*cambio.after));
            }
    zona = zona.grown(cerca);
}

SitiosEnMuros SitiosEnMuros::en(const Layout &hoja) const {
    std::vector<Cambio> vistos;
    const auto oculta = [&](const Entity &una) { return OcultaEn(documento, hoja.id, una.layer); };
    std::ranges::copy_if(cambios, std::back_inserter(vistos), [&](const Cambio &cambio) {
        const auto &[antes, ahora, espacio] = cambio;
        if (!antes || !ahora || antes->id == ahora->id || !documento.find(ahora->id))
            return !oculta(antes ? *antes : *ahora);
        // A door of the other plan, in a wall of both, does not take the place of one that was erased here.
        const std::vector<Id> suyas = AberturasEntre(documento, {ahora->id});
        return !oculta(*antes) && std::ranges::none_of(suyas, [&](Id id) { return oculta(documento[id]); });
    });
    return {documento, std::move(vistos), antes()}; // where walls of the other state stood, too
}

static double cruce(const Cara &a, const Cara &b, Point p) { // 1: square to each other
    return std::abs(cross(RumboEn(a, p), RumboEn(b, p)));
}
static bool cruzan(const Cara &a, const Cara &b, Point p) {
    return SeCruzan(RumboEn(a, p), RumboEn(b, p));
}

// On a face, square to what is measured.
static Point alLado(const Cara &cara, Point p, Point eje) {
    if (Largo(cara) < cerca) return cara.start;
    const Cara recta{p, p + Point{-eje.y, eje.x}};
    const bool cruza = !MismoPunto(eje, {}) && cruzan(cara, recta, p);
    const auto corte = cruza ? CorteCaras(cara, recta, p) : std::nullopt;
    return corte ? *corte : Pie(cara, p);
}

// On the face of a wall it stays in line with the others.
static Point enCara(const Cara &cara, Point p, Point eje) {
    if (MismoPunto(eje, {})) return Pie(cara, p);
    const Cara recta{p, p + eje};
    const auto corte = cruce(cara, recta, p) > 0.5 ? CorteCaras(cara, recta, p) : std::nullopt; // else far away
    return corte ? *corte : alLado(cara, p, eje);
}

static bool esEsquina(const Document &documento, Point p) {
    const std::vector<Id> aqui = documento.at(p, cerca, CarasTodas);
    const auto cara = [&](Id id) { return *CaraDe(documento[id].shape); };
    return std::ranges::any_of(aqui, [&](Id id) { return cruzan(cara(id), cara(aqui.front()), p); });
}

// The new wall in whose place, or beside it, a face stood that is gone.
const Muros &SitiosEnMuros::relevoDe(Id ida) const {
    if (!relevos) {
        std::vector<MuroIdo> idos;
        for (const auto &[id, cambio] : caras)
            if (!cambio->after)
                if (const auto otra = caras.find(ParejaDe(*cambio->before));
                    otra != caras.end() && cambio->before->as<Line>() && otra->second->before->as<Line>())
                    idos.push_back(IdoDe(antes(), *cambio->before, *otra->second->before));
        std::vector<Muros> suyos = Relevos(documento, nuevos, idos);
        for (const auto &[id, cambio] : caras) { // one that stood beside it may go on there now
            const auto muro = cambio->after && documento.find(id) ? MuroDe(documento, id) : std::nullopt;
            if (!muro || Largo(muro->caras[0]) < Largo(*CaraDe(cambio->before->shape)) + cerca) continue;
            for (std::size_t i = 0; i < idos.size(); ++i)
                if (suyos[i].empty() && EnSuLugar(*muro, idos[i])) suyos[i].push_back(*muro);
        }
        relevos.emplace();
        for (std::size_t i = 0; i < idos.size(); ++i)
            relevos->emplace(idos[i].cara, suyos[i]);
    }
    return (*relevos)[ida];
}

const Document &SitiosEnMuros::antes() const {
    if (!previo) previo.emplace(beforeStep(documento, cambios));
    return *previo;
}

static bool vaCon(const Line &antes, const Line &ahora, Point p, Point ya) {
    const double largo = distance(antes.start, antes.end);
    const double escala = largo < cerca ? 1 : distance(ahora.start, ahora.end) / largo;
    return std::abs(distance(p, antes.start) * escala - distance(ya, ahora.start)) < cerca &&
           std::abs(distance(p, antes.end) * escala - distance(ya, ahora.end)) < cerca;
}

bool SitiosEnMuros::conSuMuro(Point p, Point ya) const {
    const auto enCara = [&](const auto &suya) {
        const EntityPtr &antes = suya.second->before, &ahora = suya.second->after;
        const Line *era = antes->as<Line>(), *es = ahora ? ahora->as<Line>() : nullptr;
        return era && es && lleva(*antes, p) && vaCon(*era, *es, p, ya) && lleva(*ahora, ya);
    };
    const auto enHuecoDe = [&](const auto &suya) {
        const auto otra = mochetas.find(ParejaDe(*suya.second));
        if (otra == mochetas.end()) return false;
        const EntityPtr una = mochetaAhora(*suya.second), fin = mochetaAhora(*otra->second);
        if (!una || !fin) return false;
        const auto entre = [](const Entity &a, const Entity &b) {
            return EntreMochetas(*a.as<Line>(), *b.as<Line>()).caras;
        };
        for (const Line &era : entre(*suya.second, *otra->second))
            for (const Line &es : entre(*una, *fin))
                if (curves::nearest(era, p)->distance < cerca && vaCon(era, es, p, ya)) return true;
        return false;
    };
    return !MismoPunto(p, ya) && (std::ranges::any_of(caras, enCara) || std::ranges::any_of(mochetas, enHuecoDe));
}

namespace {

// A partition ends right beside an opening. What is measured from there is the one of both that it measures whole, else
// the one that it does not pass over.
struct JuntoAHueco {
    bool esHueco;
    Point esquina; // of the partition
};

std::optional<JuntoAHueco> juntoAHueco(const Document &documento, Point p, Point hasta) {
    for (const Id id : documento.at(p, cerca, MochetasTodas)) {
        const auto hueco = EntreMochetas(documento, id);
        if (!hueco) continue;
        const Line &mocheta = *documento[id].as<Line>();
        const Point hacia = Direccion(*hueco) * (lleva(documento[id], hueco->caras[0].start) ? 1 : -1);
        const double donde = dot(hasta - p, hacia);
        for (const Point fin : {mocheta.start, mocheta.end})
            for (const Id cara : documento.at(fin, cerca, CarasTodas)) {
                const auto muro = MuroDe(documento, cara);
                if (!muro || !VanJuntos(Direccion(*muro), Unidad(mocheta.end - mocheta.start))) continue;
                const double grueso = -dot(Pie(muro->caras[muro->ids[0] == cara], fin) - fin, hacia);
                if (grueso > cerca)
                    return {{donde > 0 ? std::abs(donde - Largo(hueco->caras[0])) < cerca
                                       : std::abs(donde + grueso) > cerca,
                             fin}};
            }
    }
    return {};
}

} // namespace

Point SitiosEnMuros::de(Point p, Point eje, Point ya, std::optional<Point> hasta) const {
    if (!zona.contains(p) || conSuMuro(p, ya)) return ya;
    if (const auto alli = enPilar(p)) return *alli;
    if (caras.empty()) return ya;
    const auto junto = hasta ? juntoAHueco(antes(), p, *hasta) : std::nullopt;
    if (junto && !junto->esHueco) return p + enMuro(junto->esquina, eje) - junto->esquina;
    if (junto && std::ranges::none_of(mochetas, [&](const auto &una) { return lleva(*una.second, p); })) return p;
    const auto o = [&](Point alli) { return MismoPunto(alli, p) ? ya : alli; };
    for (const auto &[id, mocheta] : mochetas)
        if (const auto aqui = lleva(*mocheta, p) ? enHueco(*mocheta, p) : std::nullopt) return *aqui;
    if (const auto aqui = conAbertura(p)) return *aqui;
    if (const auto canto = cantoDeHueco(p)) return o(enCara(*canto, p, eje));
    if (const auto detras = enfrente(p, eje, ya)) return o(*detras);
    const Point alli = enMuro(p, eje);
    if (!MismoPunto(alli, p) || MismoPunto(p, ya) || !esEsquina(antes(), p)) return o(alli);
    return esEsquina(documento, p) ? p : esquinaJunto(ya);
}

// At a pillar that stands before the walls: its corner or middle, where that is now.
std::optional<Point> SitiosEnMuros::enPilar(Point p) const {
    for (const Cambio *cambio : pilares) {
        const Insert &pilar = *cambio->before->as<Insert>(), &ahora = *cambio->after->as<Insert>();
        const auto era = LeePilar(documento, pilar.block), es = LeePilar(documento, ahora.block);
        const Point q = placement(pilar, {}).inverse()(p);
        if (!es || std::abs(q.x) > era->largo / 2 + cerca || std::abs(q.y) > era->ancho / 2 + cerca) continue;
        if (!antes().at(p, cerca, CarasTodas).empty()) return {};
        return placement(ahora, {})({q.x * es->largo / era->largo, q.y * es->ancho / era->ancho});
    }
    return {};
}

// Walls that turn a little, or are made anew, meet a little beside where their old faces lead.
Point SitiosEnMuros::esquinaJunto(Point p) const {
    Point mejor = p;
    double lejos = 0.02 / MetrosPorUnidad();
    for (const Id id : documento.in(Box(p, p).grown(lejos), Reach::Crossing, CarasTodas))
        for (const Point fin : {curves::start(documento[id].shape), curves::end(documento[id].shape)})
            if (distance(fin, p) < lejos && esEsquina(documento, fin)) lejos = distance(fin, p), mejor = fin;
    return mejor;
}

std::optional<Cara> SitiosEnMuros::curva(Point centro, Point enCurva) const {
    for (const auto &[id, cambio] : caras) {
        const Arc *antes = cambio->before->as<Arc>();
        if (!antes || !MismoPunto(antes->centre, centro) || !lleva(*cambio->before, enCurva)) continue;
        if (const auto ahora = cambio->after ? CaraDe(cambio->after->shape) : std::nullopt; ahora && ahora->radio)
            return ahora;
    }
    return {};
}

// The edge of a door or window, which may be wider now. None: it is gone.
std::optional<Point> SitiosEnMuros::enHueco(const Entity &mocheta, Point p) const {
    const EntityPtr ahora = mochetaAhora(mocheta);
    if (!ahora) return {};
    const Line antes = *mocheta.as<Line>(), linea = *ahora->as<Line>(); // on the same side of the wall
    const bool final = distance(p, antes.end) < distance(p, antes.start);
    const bool alReves = dot(antes.end - antes.start, linea.end - linea.start) < 0;
    return final != alReves ? linea.end : linea.start;
}

// One that finds no room has no gap until it is moved on, or its place is free: its edges are where it stands.
std::optional<Point> SitiosEnMuros::conAbertura(Point p) const {
    for (const Cambio *cambio : aberturas) {
        const Insert &era = *cambio->before->as<Insert>(), &es = *cambio->after->as<Insert>();
        const Point alli = placement(era, {}).inverse()(p);
        if (std::abs(alli.y) > 1.0_m || (MochetaDe(antes(), era) && MochetaDe(documento, es))) continue;
        const QString &nombre = documento.blocks()[era.block].name;
        const auto propia = CarpinteriaPropia(documento, nombre);
        const double largo = propia ? propia->ancho : Largo(LeeCarpinteria(nombre));
        const auto muro = largo > 0 ? MuroEnPunto(antes(), era.position) : std::nullopt;
        if (muro && std::min(std::abs(alli.x), std::abs(alli.x - largo)) < cerca &&
            std::abs(alli.y) < GruesoDe(*muro) + cerca)
            return placement(es, {})(alli);
    }
    return {};
}

EntityPtr SitiosEnMuros::mochetaAhora(const Entity &antes) const {
    if (const EntityPtr queda = documento.find(antes.id); queda && queda->as<Line>()) return queda;
    for (const Cambio &cambio : cambios) // that of another one, which has come in its place
        if (cambio.before && cambio.before->id == antes.id && cambio.after && cambio.after->as<Line>())
            return documento.find(cambio.after->id);
    const auto pareja = mochetas.find(ParejaDe(antes));
    const auto cubre = [](const Entity &ahora, const Entity &una) { return lleva(ahora, curves::middle(una.shape)); };
    const auto enSuSitio = [&](const Entity &ahora) { // also in a thicker wall, or when it hangs on its other side
        const EntityPtr otra = EntidadEnlazada(documento, ahora);
        return ahora.as<Line>() && cubre(ahora, antes) &&
               (pareja == mochetas.end() || (otra && cubre(*otra, *pareja->second)));
    };
    for (const Cambio &cambio : cambios)
        if (!cambio.before && cambio.after && EsMocheta(*cambio.after) && enSuSitio(*cambio.after)) return cambio.after;
    for (const Cambio *cambio : aberturas) {
        const Point desde = cambio->before->as<Insert>()->position;
        const bool segunda = pareja != mochetas.end() && lleva(*pareja->second, desde);
        if (!segunda && !lleva(antes, desde)) continue;
        const auto [una, otra] = MochetasDe(documento, *cambio->after->as<Insert>());
        return otra && una->as<Line>() && otra->as<Line>() ? (segunda ? otra : una) : nullptr;
    }
    return {};
}

// Also where a pillar had taken its place out of the face, and at a corner that its wall had left to a new one.
bool SitiosEnMuros::llevaba(const Cambio &cambio, Point p) const {
    const Entity &cara = *cambio.before;
    const auto enSuLinea = [&](const auto &otra) { // that had the corner itself
        return lleva(*otra.second->before, p) && EnLinea(*CaraDe(otra.second->before->shape), *CaraDe(cara.shape));
    };
    const auto alli = [&](const Muro &muro) { return CajaDe(muro).grown(cerca).contains(p); };
    return lleva(cara, p) ||
           std::ranges::any_of(tomados,
                               [&](const Line &tramo) {
                                   return lleva(cara, tramo.start) && curves::nearest(tramo, p)->distance < cerca;
                               }) ||
           (distance(p, Pie(*CaraDe(cara.shape), p)) < cerca && std::ranges::any_of(nuevos, alli) &&
            !esDeOtra(*CaraDe(cara.shape), p) && std::ranges::none_of(caras, enSuLinea));
}

// What runs from jamb to jamb where a face is open, as it is now; not that of an opening that has left the place.
std::optional<Cara> SitiosEnMuros::cantoDeHueco(Point p) const {
    if (!documento.at(p, cerca, CarasTodas).empty()) return {};
    for (const auto &[id, mocheta] : mochetas) {
        const auto otra = mochetas.find(ParejaDe(*mocheta));
        if (otra == mochetas.end()) continue;
        for (const Line &canto : EntreMochetas(*mocheta->as<Line>(), *otra->second->as<Line>()).caras) {
            if (curves::nearest(canto, p)->distance >= cerca) continue;
            const auto va = [&](const Entity &suya, Point fin) { // with its wall, when the opening is gone
                return enHueco(suya, fin).value_or(enMuro(fin, {}));
            };
            Cara ahora{va(*mocheta, canto.start), va(*otra->second, canto.end)};
            if (MismoPunto(ahora.start, canto.start) && !mochetaAhora(*mocheta)) // the new wall has its own gap there
                ahora.start = canto.start + (ahora.end - canto.end);
            else if (MismoPunto(ahora.end, canto.end) && !mochetaAhora(*otra->second))
                ahora.end = canto.end + (ahora.start - canto.start);
            return ahora;
        }
    }
    return {};
}

// Between a corner and an opening right beside it a face has no length, and runs like the other one of its wall.
static Cara conRumbo(const Document &documento, const Entity &cara) {
    const EntityPtr otra = curves::length(cara.shape) < cerca ? EntidadEnlazada(documento, cara) : nullptr;
    return *CaraDe(otra ? otra->shape : cara.shape);
}

// On the outside of a wall, right behind the corner of a partition and at nothing else, that corner is measured.
std::optional<Point> SitiosEnMuros::enfrente(Point p, Point eje, Point ya) const {
    const Document &era = antes();
    const auto cara = [](const Document &de, Id id) { return *CaraDe(de[id].shape); };
    const double roce = 0.001 / MetrosPorUnidad(); // walls that were stretched are a little askew
    std::vector<Id> aqui =
        era.at(p, roce, {.kinds = {Kind::Line, Kind::Arc, Kind::Circle, Kind::Polyline, Kind::Insert}});
    std::erase_if(aqui, [&](Id id) { return era[id].properties().has(printing::screenOnly); }); // of a measured room
    if (std::ranges::any_of(
            aqui, [&](Id id) { return !EsCaraMuro(era[id]) || cruzan(cara(era, id), cara(era, aqui.front()), p); }))
        return {};
    for (const Id id : aqui) {
        const EntityPtr dentro = EntidadEnlazada(era, era[id]);
        if (!dentro) continue;
        const Point pie = alLado(*CaraDe(dentro->shape), p, eje);
        for (const Id otra : era.at(pie, roce, CarasTodas)) {
            const auto cambio = caras.find(otra);
            const Cara suya = cara(era, otra);
            if (!cruzan(conRumbo(era, era[otra]), *CaraDe(dentro->shape), pie)) continue;
            if (cambio == caras.end()) { // it stays, whatever the tool has moved
                if (!documento.at(p, cerca, CarasTodas).empty()) return p;
                continue;
            }
            const Point esquina = distance(suya.start, pie) < distance(suya.end, pie) ? suya.start : suya.end;
            const Point alli = de(esquina, {}, esquina + (ya - p));
            const EntityPtr &queda = cambio->second->after;
            const Cara ahora = queda ? conRumbo(documento, *queda) : suya;
            const std::vector<Id> muros = documento.at(alli, roce, CarasTodas);
            const auto cuanto = [&](Id una) { // a piece without length, up to the window beside it, may go any way
                const Cara pieza = cara(documento, una);
                return Largo(pieza) < cerca ? 0.5 : cruce(pieza, ahora, alli);
            };
            const auto muro = std::ranges::max_element(muros, {}, cuanto);
            const EntityPtr fuera = muro == muros.end() ? nullptr : EntidadEnlazada(documento, documento[*muro]);
            if (!fuera || cuanto(*muro) < 0.1) continue;
            const Cara exterior = *CaraDe(fuera->shape);
            const bool juntos = !MismoPunto(ya, p) && distance(Pie(exterior, ya), ya) < cerca && // turned with the wall
                                std::abs(distance(ya, alli) - distance(p, esquina)) < cerca;
            return juntos ? ya : alLado(exterior, alli, eje);
        }
    }
    return {};
}

// Whether a wall that has not changed ends there, in line with that one.
bool SitiosEnMuros::esDeOtra(const Cara &cara, Point p) const {
    return std::ranges::any_of(documento.at(p, cerca, CarasTodas), [&](Id id) {
        return !caras.contains(id) && EnLinea(*CaraDe(documento[id].shape), cara);
    });
}

// What a face is now at a point: that of a thicker wall, when one was drawn over it, or of one in its place. Where the
// corner itself has `movido`, another wall that lies there now has only come along.
std::optional<Cara> SitiosEnMuros::ahoraEs(const Cambio &cambio, Point p, bool movido) const {
    const auto queda = cambio.after ? CaraDe(cambio.after->shape) : std::nullopt;
    if (queda && (movido || lleva(*cambio.after, p))) return queda;
    const Line *una = cambio.before->as<Line>();
    const auto otra = una ? caras.find(ParejaDe(*cambio.before)) : caras.end();
    if (otra == caras.end()) return queda;
    Cara pareja = *CaraDe(otra->second->before->shape);
    if (Largo(pareja) < cerca) pareja.end = pareja.start + (una->end - una->start); // beside a corner
    const Point aqui = midpoint(una->start, una->end), alli = Pie(pareja, aqui);
    const auto tapa = [&](const Muro &muro) {
        const double grueso = GruesoDe(muro);
        const auto dentro = [&](Point q) {
            return distance(q, Pie(muro.caras[0], q)) + distance(q, Pie(muro.caras[1], q)) < grueso + cerca;
        };
        return !muro.caras[0].radio && VanJuntos(Unidad(una->end - una->start), Direccion(muro)) &&
               distance(aqui, alli) < grueso - cerca && dentro(aqui) && dentro(alli);
    };
    const auto llega = [&](const Muro &muro) { // it may be another piece of the same wall that was made thicker
        return curves::nearest(FormaDe(muro.caras[0]), Pie(muro.caras[0], p))->distance < GruesoDe(muro) + cerca;
    };
    const auto cual = [](const Muros &muros, const auto &vale) {
        const auto muro = std::ranges::find_if(muros, vale);
        return muro == muros.end() ? nullptr : &*muro;
    };
    const Muro *muro = cual(nuevos, [&](const Muro &m) { return tapa(m) && llega(m); });
    if (!muro && !queda) muro = cual(relevoDe(cambio.before->id), llega);
    if (!muro && !queda)
        for (const auto &[id, otro] : caras) // it has become a part of another piece of its wall, and gone with that
            if (VaAparte(*otro) && EnLinea(*CaraDe(otro->before->shape), *una))
                if (const Cara ahora = *CaraDe(otro->after->shape); lleva(*otro->after, Pie(ahora, p))) return ahora;
    if (!muro) return queda;
    const auto &[primera, segunda] = muro->caras; // on the same side of the wall
    return dot(Pie(primera, aqui) - Pie(segunda, aqui), aqui - alli) > 0 ? primera : segunda;
}

// Whether another wall stands between there and a face.
static bool trasOtroMuro(const Document &documento, const Cara &cara, Point p) {
    const Point junto = curves::nearest(FormaDe(cara), p)->point;
    const auto separa = [&](Id id) {
        return std::ranges::any_of(curves::intersections(Line{p, junto}, documento[id].shape), [&](Point corte) {
            return distance(corte, p) > cerca && distance(corte, junto) > cerca;
        });
    };
    return documento.at(p, cerca, CarasTodas).empty() &&
           std::ranges::any_of(documento.in(Box(p, junto), Reach::Crossing, CarasTodas), separa);
}

Point SitiosEnMuros::enMuro(Point p, Point eje) const {
    std::vector<Cara> lineas; // on which it lay, as they are now
    std::optional<Cara> movida;
    const Cambio *ida = nullptr;
    std::vector<const Cambio *> suyas;
    for (const auto &[id, cambio] : caras)
        if (llevaba(*cambio, p)) suyas.push_back(cambio);
    const bool movido = std::ranges::any_of(suyas, [](const Cambio *cambio) { return VaAparte(*cambio); });
    bool falta = false; // a face that has gone, with none in its place
    for (const Cambio *cambio : suyas) {
        const auto ahora = ahoraEs(*cambio, p, movido);
        falta |= !cambio->after && !ahora;
        if (!ahora || Largo(*ahora) < cerca) continue;
        lineas.push_back(*ahora);
        if (EnLinea(*ahora, *CaraDe(cambio->before->shape))) continue;
        movida = ahora;
        ida = cambio;
    }
    if (!movida && falta)
        for (const Cambio *cambio : suyas) // the corner has gone along this face, and another wall is there now
            if (const auto esquina = esquinaDe(*cambio, p, true)) return *esquina;
    if (!movida) return finalLibre(suyas, p).value_or(p);
    for (const Id id : documento.at(p, cerca, CarasTodas))
        if (const auto quieta = caras.contains(id) ? std::nullopt : CaraDe(documento[id].shape))
            lineas.push_back(*quieta);
    for (const Cara &otra : lineas)
        if (const auto corte = cruzan(*movida, otra, p) ? CorteCaras(*movida, otra, p) : std::nullopt)
            return esquinaJunto(*corte);
    if (const auto esquina = esquinaDe(*ida, p)) return *esquina;
    if (const auto fin = MismoPunto(eje, {}) ? finalLibre(suyas, p) : std::nullopt) return *fin;
    const Point alli = enCara(*movida, p, eje);
    return trasOtroMuro(documento, *movida, alli) ? p : alli; // it has gone to another room
}

// The end of a face, where it is now.
static std::optional<Point> finalAhora(const StepObserver::Touched &cambio, Point p) {
    const auto ahora = cambio.after ? CaraDe(cambio.after->shape) : std::nullopt;
    const Cara antes = *CaraDe(cambio.before->shape);
    const bool final = MismoPunto(antes.end, p);
    if (!ahora || (!final && !MismoPunto(antes.start, p))) return {};
    const bool alReves = dot(antes.end - antes.start, ahora->end - ahora->start) < 0;
    return final != alReves ? ahora->end : ahora->start;
}

// Where walls ended at nothing but each other, as beside an opening without jambs, and have gone along themselves. One
// that has taken in another piece of its wall has not.
std::optional<Point> SitiosEnMuros::finalLibre(const std::vector<const Cambio *> &suyas, Point p) const {
    if (std::ranges::any_of(documento.at(p, cerca, CarasTodas), [&](Id id) { return !caras.contains(id); })) return {};
    std::optional<Point> alli;
    for (const Cambio *cambio : suyas) {
        const auto fin = finalAhora(*cambio, p);
        if (!fin || (alli && !MismoPunto(*alli, *fin))) return {};
        alli = fin;
    }
    const auto dentro = [&](const auto &otra) {
        return !otra.second->after && alli && lleva(*suyas.front()->after, curves::middle(otra.second->before->shape));
    };
    return std::ranges::any_of(caras, dentro) ? std::nullopt : alli;
}

// The corner at which a face ended, where it has gone; the other wall there may have been made anew.
std::optional<Point> SitiosEnMuros::esquinaDe(const Cambio &cambio, Point p, bool conNuevo) const {
    const auto alli = finalAhora(cambio, p);
    if (!alli) return {};
    const Cara ahora = *CaraDe(cambio.after->shape);
    const auto vale = [&](Id id) { return !conNuevo || caras.contains(id) || !this->antes().find(id); };
    for (const Id id : documento.at(*alli, cerca, CarasTodas))
        if (vale(id) && cruzan(ahora, *CaraDe(documento[id].shape), *alli)) return alli;
    return {};
}

// The front of a porch stays as straight as it was when one end of it goes: its corner at the house slides along the
// wall.
void SitiosEnMuros::quedaRecto(const std::vector<Point> &antes, std::vector<Point> &ahora) const {
    const auto enMuro = [&](Point p) { return !documento.at(p, cerca, CarasLibres).empty(); };
    const auto conMuro = [&](Point p, Point hacia) { return enMuro(p + Unidad(hacia - p) * 0.02_m); };
    const std::vector<Point> son = ahora;
    const std::size_t n = son.size();
    for (std::size_t i = 0; i < n; ++i)
        for (const std::size_t j : {(i + 1) % n, (i + n - 1) % n}) {
            const Point lado = son[(2 * i + n - j) % n]; // on the wall
            const bool va = !MismoPunto(son[i], antes[i]);
            if (va != MismoPunto(son[j], antes[j]) || !conMuro(son[i], lado) || conMuro(son[i], son[j])) continue;
            const auto corte = CorteCaras({son[j], son[j] + antes[i] - antes[j]}, {lado, son[i]}, son[i]);
            if (corte && (!enMuro(son[j]) || (va && enMuro(*corte)))) ahora[i] = *corte;
        }
}

std::vector<Point> SitiosEnMuros::esquinas(const std::vector<Point> &antes, const std::vector<Point> &ya) const {
    if (zona.empty()) return ya;
    std::vector<Point> ahora;
    const std::size_t n = antes.size();
    for (std::size_t i = 0; i < n; ++i) {
        const Point p = antes[i], siguiente = de(p, Unidad(antes[(i + 1) % n] - p), ya[i]);
        ahora.push_back(siguiente == ya[i] ? de(p, Unidad(p - antes[(i + n - 1) % n]), ya[i]) : siguiente);
    }
    quedaRecto(antes, ahora);
    return ahora;
}
