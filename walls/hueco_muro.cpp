#include "hueco_muro.h"

#include "ajustes.h"
#include "caras_muro.h"
#include "carpinteria.h"
#include "elementos_activos.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"
#include "ocultos.h"

using namespace engine;

Muro EntreMochetas(const Line &una, const Line &otra) {
    const bool cruzadas = dot(una.end - una.start, otra.end - otra.start) < 0;
    return {.caras = {Line{una.start, ExtremoDe(otra, cruzadas)}, Line{una.end, ExtremoDe(otra, !cruzadas)}}};
}

std::vector<HuecoMuro> HuecosEn(const Document &documento, const Muro &muro, int extremo) {
    std::vector<HuecoMuro> hallados;
    if (!muro.cerrado[extremo]) return hallados;
    const auto en = [&](int k) { return ExtremoDe(muro.caras[k], extremo); };
    for (const Id id : documento.at(en(0), cerca, MochetasTodas)) {
        const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
        const Line *fin = otra ? otra->as<Line>() : nullptr;
        if (!fin) continue;
        hallados.push_back({id, muro});
        for (const int k : {0, 1}) { // a face may have no length there
            const bool primero = distance(en(k), fin->start) < distance(en(k), fin->end);
            hallados.back().sitio.caras[k] = Entre(muro.caras[k], en(k), primero ? fin->start : fin->end);
        }
    }
    return hallados;
}

static bool seSolapan(const Muro &uno, const Muro &otro) {
    const auto &[a, b] = uno.caras;
    auto [c, d] = otro.caras;
    if (!EnLinea(a, c)) std::swap(c, d);
    if (!EnLinea(a, c) || !EnLinea(b, d)) return false;
    const auto en = [forma = FormaDe(a)](Point p) { return curves::nearest(forma, p)->along; };
    return !MismosExtremos({a.start, a.end}, {c.start, c.end}) && std::abs(en(c.end) - en(c.start)) > cerca;
}

bool Estorba(const Document &documento, const Muro &muro, const Muro &hueco) {
    const Cara &lado = hueco.caras[0];
    const auto dentro = [&](const Cara &cara, int extremo) {
        const Point fin = ExtremoDe(cara, extremo), aqui = Pie(lado, fin);
        return SeCruzan(RumboEn(cara, fin), RumboEn(lado, aqui)) && ContieneMuro(hueco, fin) &&
               !MismoPunto(aqui, lado.start) && !MismoPunto(aqui, lado.end);
    };
    const auto tapa = [&](int extremo) { // one that runs across it
        const auto [una, otra] = FinalDe(hueco, extremo);
        return ContieneMuro(muro, una) && ContieneMuro(muro, otra) &&
               SeCruzan(RumboEn(muro.caras[0], una), RumboEn(lado, una));
    };
    if (tapa(0) != tapa(1)) return true;
    for (const int extremo : {0, 1}) {
        if (!muro.cerrado[extremo] && dentro(muro.caras[0], extremo) != dentro(muro.caras[1], extremo)) return true;
        for (const HuecoMuro &otro : HuecosEn(documento, muro, extremo))
            if (seSolapan(hueco, otro.sitio)) return true;
    }
    return false;
}

void CierraPorAhora(Document &documento, Id mocheta, const std::unordered_set<Id> &menos) {
    const EntityPtr una = documento.find(mocheta), otra = EntidadEnlazada(documento, *una);
    const bool vacio = AberturasEntre(documento, {mocheta}).empty();
    Undo paso(documento);
    UneTrasBorrar(documento, mocheta, menos);
    if (vacio) { // of a gap without joinery the jambs are all there is
        Entity aqui = *una, alli = *otra;
        aqui.id = alli.id = {};
        const Id nueva = documento.add(aqui);
        EnlazaMochetas(documento, nueva, documento.add(alli));
    }
    paso.commit();
}

std::optional<Muro> EntreMochetas(const Document &documento, Id mocheta) {
    const EntityPtr una = documento.find(mocheta), otra = una ? EntidadEnlazada(documento, *una) : nullptr;
    const Line *aqui = otra ? una->as<Line>() : nullptr, *alli = otra ? otra->as<Line>() : nullptr;
    if (!aqui || !alli) return {};
    return EntreMochetas(*aqui, *alli);
}

// Whether the end of a wall lies along a jamb, or the other way round.
static bool junto(const Line &fin, const Line &mocheta) {
    return (EstaEn(mocheta, fin.start) && EstaEn(mocheta, fin.end)) ||
           (EstaEn(fin, mocheta.start) && EstaEn(fin, mocheta.end));
}

// From one jamb to the other.
static bool llena(const Muro &muro, const Muro &hueco) {
    const auto acaba = [&](int extremo, int enfrente) {
        const auto [a, b] = FinalDe(muro, extremo);
        const auto [c, d] = FinalDe(hueco, enfrente);
        return junto({a, b}, {c, d});
    };
    return (acaba(0, 0) && acaba(1, 1)) || (acaba(0, 1) && acaba(1, 0));
}

// A gap without joinery that belongs to its wall, not to one state of a reform.
static bool esVano(const Document &documento, const Entity &mocheta) {
    return AberturasEntre(documento, {mocheta.id}).empty() &&
           std::ranges::any_of(documento.at(PrimerExtremoCara(mocheta), cerca, CarasLibres),
                               [&](Id id) { return documento[id].layer == mocheta.layer; });
}

// Where the wall beside an opening was erased, one of another thickness finds a wall without length, as at a wall's
// end.
static void remata(Document &documento, const Muro &nuevo, const Entity &mocheta) {
    const Line linea = *mocheta.as<Line>();
    const bool hayOtro = std::ranges::any_of(std::array{linea.start, linea.end},
                                             [&](Point p) { return !documento.at(p, cerca, CarasTodas).empty(); });
    const auto acaba = [&](int extremo) {
        const auto [a, b] = FinalDe(nuevo, extremo);
        return junto({a, b}, linea) && std::abs(distance(a, b) - distance(linea.start, linea.end)) > cerca;
    };
    if (hayOtro || (!acaba(0) && !acaba(1))) return;
    AplicaMuros(documento, {},
                {{.caras = {Line{linea.start, linea.start}, Line{linea.end, linea.end}}, .modelo = mocheta.id}});
}

void PreparaHuecos(Document &documento, const Muro &suyo) {
    const std::array fines{suyo.caras[0].start, suyo.caras[0].end, suyo.caras[1].start, suyo.caras[1].end};
    const Muro nuevo = ConEsquinas(suyo, MurosJunto(documento, fines));
    Undo paso(documento);
    for (const Id id : documento.in(CajaDe(nuevo).grown(cerca), Reach::Crossing, MochetasLibres)) {
        const auto hueco = EntreMochetas(documento, id);
        if (hueco && llena(suyo, *hueco) && esVano(documento, documento[id])) {
            documento.remove(EntidadEnlazada(documento, documento[id])->id);
            documento.remove(id);
        } else if (hueco && Estorba(documento, nuevo, *hueco)) {
            CierraPorAhora(documento, id);
        } else if (hueco) {
            remata(documento, suyo, documento[id]);
        }
    }
    paso.commit();
}

bool EnHueco(const Document &documento, Point p, Point aparte) {
    const std::vector<Id> junto = documento.in(Box(p, p).grown(3 / MetrosPorUnidad()), Reach::Crossing, MochetasTodas);
    return std::ranges::any_of(junto, [&](Id id) {
        const auto hueco = EntreMochetas(documento, id);
        if (!hueco || EstaEn(*documento[id].as<Line>(), p) || EstaEn(Line{hueco->caras[0].end, hueco->caras[1].end}, p))
            return false;
        return ContieneMuro(*hueco, p) ||
               (length(aparte) > cerca && std::ranges::any_of(hueco->caras, [&](const Cara &cara) {
                    if (!SeCruzan(Unidad(aparte), RumboEn(cara, p))) return false; // in the same wall
                    const auto cortes = curves::intersections(Line{p - aparte, p + aparte}, FormaDe(cara));
                    return std::ranges::any_of(cortes, [&](Point corte) {
                        return !MismoPunto(corte, cara.start) && !MismoPunto(corte, cara.end);
                    });
                }));
    });
}

std::vector<Id> AberturasEntre(const Document &documento, const std::vector<Id> &mochetas) {
    std::vector<Id> aberturas;
    for (const Id una : mochetas) {
        const EntityPtr otra = EntidadEnlazada(documento, documento[una]);
        const Box caja = CajaConPareja(documento, una).grown(cerca);
        std::vector<Id> alli = documento.in(caja, Reach::Crossing, {.kinds = {Kind::Insert}});
        for (const EntityPtr &oculta : InsercionesOcultas(documento, caja))
            if (caja.contains(oculta->as<Insert>()->position)) alli.push_back(oculta->id);
        for (const Id id : alli) {
            if (!EsCarpinteria(ClaseDe(documento, documento[id]))) continue; // furniture that stands at a jamb
            const EntityPtr suya = MochetaDe(documento, *documento[id].as<Insert>());
            if (suya && (suya->id == una || suya->id == otra->id)) aberturas.push_back(id);
        }
    }
    return aberturas;
}
