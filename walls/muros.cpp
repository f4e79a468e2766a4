// From the drawing to plain walls, and back with what the rules made of them.
#include "muros.h"

#include "ajustes.h"
#include "bloqueados.h"
#include "caras_muro.h"
#include "cierre.h"
#include "contorno.h"
#include "encuentro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "piezas.h"
#include "recubrimiento.h"
#include "recuerdo_tapados.h"
#include "sitio_pilar.h"
#include "tapados.h"
#include "uniones.h"

#include <unordered_map>
#include <unordered_set>

using namespace engine;

namespace {

bool hayMocheta(const Document &documento, Point a, Point b) {
    return std::ranges::any_of(documento.at(a, cerca, MochetasTodas), [&](Id id) {
        return MismosExtremos(std::get<Line>(documento[id].shape), {a, b});
    });
}

// Both faces, without asking for jambs. The first is the one that was drawn first.
std::optional<Muro> carasDe(const Document &documento, Id cara) {
    const EntityPtr una = documento.find(cara), otra = una ? EntidadEnlazada(documento, *una) : nullptr;
    if (!otra || EntidadEnlazada(documento, *otra) != una) return {};
    const bool enOrden = una->id < otra->id;
    const Entity &primera = enOrden ? *una : *otra, &segunda = enOrden ? *otra : *una;
    const auto a = CaraDe(primera.shape), b = CaraDe(segunda.shape);
    if (!a || !b || !a->radio != !b->radio) return {};
    return Muro{.caras = {*a, *b}, .ids = {primera.id, segunda.id}, .capa = primera.layer};
}

// The walls that a change at some points can reach: those there, and those that meet them, two steps far.
class Alrededores {
public:
    explicit Alrededores(const Document &d) : documento(d) {}

    void en(Point p) {
        const double masGrueso = std::max(*std::ranges::max_element(ajustes.GruesosParticion), ajustes.GruesoParticion);
        std::vector<std::size_t> tanda;
        const auto busca = [&](double radio, bool dentro) {
            for (const Id id : documento.in(Box(p, p).grown(radio), Reach::Crossing, CarasLibres))
                if (const auto muro = dentro ? carasDe(documento, id) : std::nullopt;
                    !dentro || (muro && ContieneMuro(*muro, p)))
                    if (const auto cual = anade(id)) tanda.push_back(*cual);
        };
        busca(masGrueso / 2 + cerca, false);
        for (double radio = masGrueso; tanda.empty() && radio < 10 * masGrueso; radio *= 3)
            busca(radio, true); // within a thicker wall?
        std::unordered_set<std::size_t> vistos(tanda.begin(), tanda.end());
        for (int paso = 0; paso < 2; ++paso) {
            std::vector<std::size_t> siguientes;
            for (const std::size_t cual : tanda)
                for (const std::size_t otro : alrededor(cual))
                    if (vistos.insert(otro).second) siguientes.push_back(otro);
            tanda = std::move(siguientes);
        }
    }
    std::optional<std::size_t> anade(Id cara) {
        if (const auto conocido = conocidos.find(cara); conocido != conocidos.end()) return conocido->second;
        const auto muro = MuroDe(documento, cara);
        if (!muro) return {};
        muros.push_back(*muro);
        vecinos.emplace_back();
        for (const Id id : muro->ids)
            conocidos[id] = muros.size() - 1;
        return muros.size() - 1;
    }
    Muros muros;

private:
    std::vector<std::size_t> alrededor(std::size_t cual) {
        if (!vecinos[cual]) {
            std::vector<std::size_t> hallados;
            const Muro muro = muros[cual];
            for (const Cara &cara : muro.caras)
                for (const Point esquina : {cara.start, cara.end})
                    for (const Id id : documento.at(esquina, cerca, CarasLibres))
                        if (const auto otro = anade(id)) hallados.push_back(*otro);
            vecinos[cual] = std::move(hallados);
        }
        return *vecinos[cual];
    }
    const Document &documento;
    std::unordered_map<Id, std::size_t> conocidos; // by either face
    std::vector<std::optional<std::vector<std::size_t>>> vecinos;
};

// Of an arc only the angles whose ends moved: the rest must not change by rounding.
void cambia(Document &documento, Id id, const Cara &antes, const Cara &ahora) {
    if (antes == ahora) return;
    documento.change(id, [&](Entity &e) {
        const Shape forma = FormaDe(ahora);
        auto *arco = e.as<Arc>();
        if (!arco || MismoPunto(ahora.start, ahora.end)) {
            e.shape = forma;
            return;
        }
        if (!(antes.start == ahora.start)) arco->start = std::get<Arc>(forma).start;
        if (!(antes.end == ahora.end)) arco->end = std::get<Arc>(forma).end;
    });
}

Id nueva(Document &documento, const Cara &cara, Id modelo) {
    if (!modelo) return documento.add(FormaDe(cara));
    Entity otra = documento[modelo];
    otra.shape = FormaDe(cara);
    SueltaEnlazada(otra);
    return documento.add(otra);
}

// The end of a wall that a jamb closes: on this side of the gap, since what is to be torn down may stand in it.
std::optional<Extremo> cierra(const Muros &muros, const Line &mocheta, const Line &enfrente,
                              const std::unordered_set<Id> &menos) {
    const Point hueco = midpoint(enfrente.start, enfrente.end) - midpoint(mocheta.start, mocheta.end);
    for (std::size_t i = 0; i < muros.size(); ++i)
        for (const int cual : {0, 1}) {
            if (menos.contains(muros[i].ids[0])) continue;
            const auto &[a, b] = muros[i].caras;
            const Cara &cara = Largo(a) < Largo(b) ? b : a; // beside a corner the short one may run back
            const Point una = ExtremoDe(a, cual), rumbo = RumboEn(cara, una) * (cual ? -1 : 1);
            if (MismosExtremos(mocheta, {una, ExtremoDe(b, cual)}) && dot(rumbo, hueco) < cerca)
                return Extremo{i, cual};
        }
    return {};
}

struct Entorno {
    Muros muros;
    std::size_t cual;
};
// A wall of the drawing with those around its ends.
std::optional<Entorno> entorno(const Document &documento, Id cara, std::initializer_list<int> extremos) {
    Alrededores alrededores(documento);
    const auto cual = alrededores.anade(cara);
    if (!cual) return {};
    const std::array<Cara, 2> caras = alrededores.muros[*cual].caras;
    for (const int extremo : extremos)
        for (const Cara &una : caras)
            alrededores.en(ExtremoDe(una, extremo));
    return Entorno{alrededores.muros, *cual};
}

// Where nothing has joined the ends of a wall, they may stand at one that stays as it is, or at a pillar.
void encajaSueltos(const Document &documento, const Muro &antes, std::span<Muro> piezas) {
    for (Muro &pieza : piezas)
        for (const int extremo : {0, 1}) {
            const auto igual = [&](int k) {
                return extremo ? pieza.caras[k].end == antes.caras[k].end
                               : pieza.caras[k].start == antes.caras[k].start;
            };
            if (igual(0) && igual(1) && !EncajaEnBloqueado(documento, pieza, extremo, Rendija()))
                LlegaAPilar(documento, pieza, extremo);
        }
}

// What closes gaps in walls on locked layers stays as it is, like those, when the new wall ends beside it.
void quitaCierres(const Document &documento, Muros &muros, const Muro &nuevo) {
    for (Muro &muro : muros)
        if (muro.ids != nuevo.ids && AcabaJuntoACierre(documento, nuevo, muro)) muro.borrado = true;
}

// The next opening begins where this one ends, or a wall runs across there: no piece is left in between.
bool acabaSinMuro(const Document &documento, const Entity &mocheta) {
    static const Filter lineas{.kinds = {Kind::Line}, .tags = {etiqueta::Muro, etiqueta::Mocheta}, .locked = false};
    const Line &suya = std::get<Line>(mocheta.shape);
    return std::ranges::any_of(documento.at(midpoint(suya.start, suya.end), cerca, lineas), [&](Id id) {
        const Line &otra = std::get<Line>(documento[id].shape);
        return id != mocheta.id && (EsMocheta(documento[id]) ? MismosExtremos(otra, suya) : EnLinea(otra, suya));
    });
}

// The walls around a gap, and what they become without it.
struct Cierre {
    Muros antes, despues;
    std::size_t cual; // the one across the gap
};
std::optional<Cierre> cierreDe(const Document &documento, Id mocheta, const std::unordered_set<Id> &menos = {}) {
    const EntityPtr una = documento.find(mocheta), otra = una ? EntidadEnlazada(documento, *una) : nullptr;
    if (!otra || una->kind() != Kind::Line || otra->kind() != Kind::Line) return {};
    const Line aqui = std::get<Line>(una->shape), alli = std::get<Line>(otra->shape);
    Alrededores alrededores(documento);
    alrededores.en(midpoint(aqui.start, aqui.end));
    alrededores.en(midpoint(alli.start, alli.end));
    Muros &muros = alrededores.muros;
    const auto finEn = [&](const Entity &suya, const Line &esta, const Line &enfrente) {
        const auto fin = cierra(muros, esta, enfrente, menos);
        if (fin || !acabaSinMuro(documento, suya)) return fin;
        muros.push_back({.caras = {Line{esta.start, esta.start}, Line{esta.end, esta.end}}, .modelo = suya.id});
        return std::optional(Extremo{muros.size() - 1, 0});
    };
    const auto primero = finEn(*una, aqui, alli), segundo = finEn(*otra, alli, aqui);
    if (!primero || !segundo || primero->muro == segundo->muro) return {};
    Muros despues = Funde(muros, *primero, *segundo);
    const std::size_t cual = despues[primero->muro].borrado ? segundo->muro : primero->muro;
    return Cierre{muros, std::move(despues), cual};
}

} // namespace

std::optional<Muro> MuroDe(const Document &documento, Id cara) {
    auto muro = carasDe(documento, cara);
    if (!muro) return {};
    const auto &[a, b] = muro->caras;
    muro->cerrado = {hayMocheta(documento, a.start, b.start), hayMocheta(documento, a.end, b.end)};
    return muro;
}

std::optional<Muro> MuroEnPunto(const Document &documento, Point p) {
    Alrededores alrededores(documento);
    alrededores.en(p);
    for (Muro muro : alrededores.muros) {
        if (!ContieneMuro(muro, p) || EsEscalonMuro(documento[muro.ids[0]], documento[muro.ids[1]])) continue;
        const auto lejos = [&](const Cara &cara) { return distance(p, Pie(cara, p)); };
        if (lejos(muro.caras[1]) < lejos(muro.caras[0])) {
            std::swap(muro.caras[0], muro.caras[1]);
            std::swap(muro.ids[0], muro.ids[1]);
        }
        return muro;
    }
    return {};
}

std::optional<int> ExtremoEnPunto(Point p, const Entity &cara) {
    if (cara.kind() != Kind::Line && cara.kind() != Kind::Arc) return {};
    if (MismoPunto(p, PrimerExtremoCara(cara))) return 0;
    if (MismoPunto(p, SegundoExtremoCara(cara))) return 1;
    return {};
}

Muros MurosJunto(const Document &documento, std::span<const Point> puntos) {
    Alrededores alrededores(documento);
    for (const Point p : puntos)
        alrededores.en(p);
    return alrededores.muros;
}

std::vector<Id> AplicaMuros(Document &documento, const Muros &antes, const Muros &despues) {
    std::vector<Id> hechas, quitadas; // the latter go last, since new pieces may look like them
    for (std::size_t i = 0; i < despues.size(); ++i) {
        const Muro &muro = despues[i];
        if (i < antes.size() && muro == antes[i]) continue;
        if (muro.borrado) {
            if (muro.ids[0]) quitadas.insert(quitadas.end(), muro.ids.begin(), muro.ids.end());
        } else if (muro.ids[0]) {
            for (int k = 0; k < 2; ++k)
                cambia(documento, muro.ids[k], antes[i].caras[k], muro.caras[k]);
        } else {
            const Id modelo = ModeloDe(despues, muro), primera = nueva(documento, muro.caras[0], modelo);
            EnlazaCarasMuro(documento, primera, nueva(documento, muro.caras[1], modelo));
            hechas.push_back(primera);
        }
    }
    for (const Id id : quitadas)
        documento.remove(id);
    return hechas;
}

PlanMuro PlaneaMuro(const Document &documento, const Trazo &pedido) {
    Trazo trazo = pedido;
    std::array extremos{trazo.linea.start, trazo.linea.end};
    Alrededores alrededores(documento);
    for (const Point p : extremos)
        alrededores.en(p);
    if (trazo.recoge) alrededores.en(*trazo.recoge);
    quitaCierres(documento, alrededores.muros, MuroSobre(trazo.linea, trazo.grueso, trazo.lado));
    Muros recogidos = alrededores.muros;
    if (trazo.recoge) extremos[1] = Recoge(recogidos, trazo);
    extremos[0] = trazo.linea.start;
    const Muro nuevo = MuroSobre(trazo.linea, trazo.grueso, trazo.lado);
    PlanMuro plan{.tapados = MurosTapados(documento, nuevo, trazo.aparte)};
    std::vector<std::size_t> tapados;
    for (const Id id : plan.tapados) {
        tapados.push_back(*alrededores.anade(id));
        const std::array<Cara, 2> suyas = alrededores.muros[tapados.back()].caras;
        for (const Cara &cara : suyas)
            alrededores.en(cara.start), alrededores.en(cara.end);
    }
    const auto unidos = [&](Muros muros) {
        std::ranges::copy(recogidos, muros.begin());
        muros.push_back(nuevo);
        return nuevo.borrado ? muros : UneSobre(muros, muros.size() - 1, extremos, trazo.fijos, tapados);
    };
    std::vector<std::pair<Extremo, Muro>> alLado;
    const auto reune = [&](const Muro &muro) {
        for (const auto &[id, extremo] : AcabanAlLado(documento, muro))
            if (const Extremo fin{*alrededores.anade(id), extremo}; // in line they are one wall
                !std::ranges::count(alLado, fin, &std::pair<Extremo, Muro>::first))
                alLado.emplace_back(fin, muro);
    };
    reune(nuevo);
    const Muros habia = alrededores.muros, esquinas = unidos(habia);
    for (std::size_t i = 0; i < habia.size(); ++i) // in a corner the other wall grows, too
        if (!esquinas[i].borrado && !(esquinas[i].caras == habia[i].caras)) reune(ConEsquinas(esquinas[i], esquinas));
    std::vector<Extremo> apoyados;
    for (const auto &[id, extremo] : ApoyadosEn(documento, plan.tapados))
        apoyados.push_back({*alrededores.anade(id), extremo});
    plan.antes = alrededores.muros;
    plan.despues = plan.antes.size() == habia.size() ? esquinas : unidos(plan.antes);
    Reconoce(plan.antes, plan.despues, plan.antes.size());
    for (const auto &[final, alli] : alLado) {
        const auto [fin, otroFin] = FinalDe(plan.despues[final.muro], final.cual);
        const Point medio = midpoint(fin, otroFin);
        const Point lugar = ContieneMuro(alli, medio) ? medio : ContieneMuro(alli, fin) ? fin : otroFin;
        if (!plan.despues[final.muro].borrado) plan.despues = Une(std::move(plan.despues), final, lugar, true);
    }
    for (const auto &[muro, extremo] : apoyados)
        ApoyaEn(plan.despues[muro], extremo, nuevo);
    encajaSueltos(documento, nuevo, std::span(plan.despues).subspan(plan.antes.size()));
    return plan;
}

GiroMuro::GiroMuro(const Document &d, Id cara, Point eje) : documento(d), modelo(cara) {
    const auto alrededor = entorno(documento, cara, {0, 1});
    if (!alrededor) return;
    antes = alrededor->muros;
    const std::size_t cual = alrededor->cual;
    const auto &[una, otra] = antes[cual].caras;
    const int fijo = std::min(distance(una.end, eje), distance(otra.end, eje)) <
                     std::min(distance(una.start, eje), distance(otra.start, eje));
    sin = Suelta(antes, {cual, fijo}); // a corner there stays as it is cut, and takes the turned wall
    sin[cual].borrado = true;
    sin = Suelta(sin, {cual, 1 - fijo});
}

PlanMuro GiroMuro::planea(const Trazo &trazo) const {
    if (antes.empty()) return {};
    const std::array extremos{trazo.linea.start, trazo.linea.end};
    Alrededores alrededores(documento);
    for (const Muro &muro : antes)
        alrededores.anade(muro.ids[0]);
    if (alrededores.muros != antes) // an undo meanwhile
        return GiroMuro(documento, modelo, trazo.linea.start).planea(trazo);
    for (const Point p : extremos)
        alrededores.en(p);
    PlanMuro plan{alrededores.muros, alrededores.muros, {}};
    std::copy_n(sin.begin(), antes.size(), plan.despues.begin());
    plan.despues.insert(plan.despues.end(), sin.begin() + std::ptrdiff_t(antes.size()), sin.end());
    const std::size_t nuevo = plan.despues.size();
    const Muro girado = MuroSobre(trazo.linea, trazo.grueso, trazo.lado);
    plan.despues.push_back(girado);
    plan.despues.back().modelo = modelo;
    for (int i = 0; i < 2; ++i)
        plan.despues = Une(plan.despues, {nuevo, i}, extremos[i]);
    encajaSueltos(documento, girado, std::span(plan.despues).subspan(nuevo));
    return plan;
}

// A wall that was there before it is drawn: what it looked like, and what it covers.
struct Llegado {
    Trazo trazo;
    Entity modelo;
    std::vector<Property> recuerdo;
};

static Id dibuja(Document &documento, const Trazo &trazo, const Llegado *llegado) {
    Undo paso(documento, "Muro");
    const Muro nuevo = MuroSobre(trazo.linea, trazo.grueso, trazo.lado);
    PreparaHuecos(documento, nuevo);
    CierraTapados(documento, nuevo, trazo.aparte);
    const PlanMuro plan = PlaneaMuro(documento, trazo);
    const std::vector<Property> recuerdo = llegado ? llegado->recuerdo : RecuerdoDe(documento, plan.tapados);
    std::vector<Id> hechas = AplicaMuros(documento, plan.antes, plan.despues);
    const Cara entera = nuevo.caras[0]; // it may be in pieces already
    for (const Id hecha : hechas) {
        if (llegado)
            for (const Id id : {hecha, EntidadEnlazada(documento, documento[hecha])->id})
                documento.change(id, [&](Entity &cara) {
                    Entity otra = llegado->modelo;
                    otra.id = id, otra.shape = cara.shape, otra.extras = cara.extras;
                    cara = otra;
                });
        if (!recuerdo.empty() && EnLinea(entera, *CaraDe(documento[hecha].shape))) Recuerda(documento, hecha, recuerdo);
    }
    paso.commit();
    std::erase_if(hechas, [&](Id hecha) { return !documento.find(hecha); }); // by what answered to it
    if (hechas.empty()) return {};
    const Cara primera = *CaraDe(documento[hechas.front()].shape);
    return *std::ranges::min_element(hechas, {}, [&](Id hecha) {
        const Cara cara = *CaraDe(documento[hecha].shape);
        return EnLinea(primera, cara) ? distance(cara.end, trazo.linea.end) : std::numeric_limits<double>::infinity();
    });
}

std::vector<Trazo> FueraDeGruesos(const Document &documento, const Trazo &trazo) {
    const Muro nuevo = MuroSobre(trazo.linea, trazo.grueso, trazo.lado);
    Muros gruesos = GruesosDe(documento, nuevo, true);
    if (!FueraDe(gruesos, nuevo).empty()) gruesos = GruesosDe(documento, nuevo); // it makes one as thick longer
    if (gruesos.empty()) return {trazo};
    const Point desde = trazo.linea.start, rumbo = Direccion(nuevo);
    std::vector<Trazo> partes;
    for (const Tramo &tramo : FueraDe(gruesos, nuevo)) {
        Trazo &parte = partes.emplace_back(trazo);
        if (tramo.desde > 0) parte.linea.start = desde + rumbo * tramo.desde, parte.suelto = false;
        if (tramo.hasta < Largo(trazo.linea)) parte.linea.end = desde + rumbo * tramo.hasta, parte.recoge.reset();
    }
    const bool aparte = std::ranges::any_of(gruesos, [&](const Muro &grueso) { // it is to stand in the place of that
        return documento[grueso.ids[0]].layer != documento.current().layer;
    });
    return partes.empty() && aparte ? std::vector{trazo} : partes;
}

// What comes to end at a new wall once it is there parts that, too.
static Id ultimaPieza(const Document &documento, Id cara, Point hasta) {
    auto ultima = documento.find(cara) ? MuroDe(documento, cara) : std::nullopt;
    if (!ultima) return {};
    const auto lejos = [&](const Muro &muro) { return distance(muro.caras[0].end, hasta); };
    RecorrePiezas(documento, *ultima, Tras::Todo, [&, linea = ultima->caras](const Muro &otro) {
        const bool suya = EnLinea(linea[0], otro.caras[0]) && EnLinea(linea[1], otro.caras[1]);
        if (suya && lejos(otro) < lejos(*ultima)) ultima = otro;
        return suya;
    });
    return ultima->ids[0];
}

Id EjecutaAccionEnMuro(Document &documento, const Trazo &pedido) {
    Undo paso(documento, "Muro");
    const Trazo trazo = EnSuLinea(documento, pedido);
    Id ultimo{};
    Cara lugar;
    for (const Trazo &parte : FueraDeGruesos(documento, trazo))
        RetiraPilares(documento, {}, FinesBajoPilares(documento, MuroSobre(parte.linea, parte.grueso, parte.lado)),
                      [&] { ultimo = dibuja(documento, parte, nullptr), lugar = parte.linea; });
    if (!(lugar == trazo.linea)) {
        const Muro entero = MuroSobre(trazo.linea, trazo.grueso, trazo.lado);
        const Muros gruesos = GruesosDe(documento, entero);
        RecuerdanNuevo(documento, gruesos, entero);
        if (!ultimo && !gruesos.empty()) ultimo = gruesos.back().ids[0];
    }
    paso.commit();
    return ultimaPieza(documento, ultimo, trazo.linea.end);
}

std::vector<Id> DibujaEncima(Document &documento, const std::vector<Id> &caras) {
    std::vector<Llegado> llegados;
    std::vector<Id> idas;
    Undo paso(documento);
    for (const Id cara : caras) {
        const auto muro = documento.find(cara) ? MuroDe(documento, cara) : std::nullopt;
        if (!muro || muro->ids[0] != cara || muro->cerrado[0] || muro->cerrado[1] ||
            !CierraTapados(documento, *muro, caras))
            continue;
        const auto &[una, otra] = muro->caras;
        const bool izquierda = cross(una.end - una.start, otra.start - una.start) > 0;
        llegados.push_back({{.linea = una,
                             .grueso = GruesoDe(*muro),
                             .lado = izquierda ? Lado::Izquierda : Lado::Derecha,
                             .aparte = caras},
                            documento[cara],
                            RecuerdoDe(documento, MurosTapados(documento, *muro, caras))});
        idas.insert(idas.end(), muro->ids.begin(), muro->ids.end());
    }
    for (const Id id : idas) // all, so that none joins one that is still to be drawn
        documento.remove(id);
    for (const Llegado &uno : llegados)
        dibuja(documento, uno.trazo, &uno);
    paso.commit();
    return idas;
}

void RehaceExtremosMuro(Document &documento, Id cara, bool queda) {
    const auto alrededor = entorno(documento, cara, {0, 1});
    if (!alrededor) return;
    Muros despues = alrededor->muros;
    Muro &muro = despues[alrededor->cual];
    // What closes a step, or is left of a wall at a corner, is one line: just that goes. Not so beside an opening.
    if (!Entero(muro) && !muro.cerrado[0] && !muro.cerrado[1])
        muro.borrado = true;
    else
        despues = Quita(despues, alrededor->cual), Reconoce(alrededor->muros, despues, alrededor->cual);
    const Muro &sitio = alrededor->muros[alrededor->cual];
    if (queda) despues[alrededor->cual] = sitio;
    const EntityPtr primera = CaraQueRecuerda(documento, sitio);
    Undo paso(documento);
    AplicaMuros(documento, alrededor->muros, despues);
    if (!queda) DevuelveTapados(documento, {{primera, sitio}});
    paso.commit();
}

void LimpiaUniones(Document &documento, Id cara, int extremo, bool seVa) {
    const auto alrededor = entorno(documento, cara, {extremo});
    if (!alrededor) return;
    Muros muros = alrededor->muros;
    muros[alrededor->cual].borrado = seVa;
    muros = Suelta(muros, {alrededor->cual, extremo});
    Reconoce(alrededor->muros, muros, alrededor->cual);
    if (seVa) muros[alrededor->cual] = alrededor->muros[alrededor->cual];
    Undo paso(documento);
    AplicaMuros(documento, alrededor->muros, muros);
    paso.commit();
}

void RehaceUniones(Document &documento, Id cara, int extremo) {
    auto alrededor = entorno(documento, cara, {extremo});
    if (!alrededor) return;
    quitaCierres(documento, alrededor->muros, Muro(alrededor->muros[alrededor->cual]));
    const auto &[una, otra] = alrededor->muros[alrededor->cual].caras;
    const Point primera = ExtremoDe(una, extremo), segunda = ExtremoDe(otra, extremo);
    // The user gave one of these: that which lies on a face, or else in a wall.
    const std::array posibles{primera, midpoint(primera, segunda), segunda};
    const auto donde = [&](bool enCara) {
        return std::ranges::find_if(posibles, [&](Point p) {
            return std::ranges::any_of(alrededor->muros, [&](const Muro &muro) {
                if (muro.borrado || muro.ids == alrededor->muros[alrededor->cual].ids || !ContieneMuro(muro, p))
                    return false;
                return !enCara || EstaEn(muro.caras[0], p) || EstaEn(muro.caras[1], p);
            });
        });
    };
    auto lugar = donde(true);
    if (lugar == posibles.end()) lugar = donde(false);
    Muros despues = alrededor->muros;
    const bool suelto = lugar == posibles.end();
    if (!suelto || !EncajaEnBloqueado(documento, despues[alrededor->cual], extremo)) {
        despues = Une(alrededor->muros, {alrededor->cual, extremo}, suelto ? segunda : *lugar);
        Muro &muro = despues[alrededor->cual];
        if (despues == alrededor->muros) EncajaEnBloqueado(documento, muro, extremo, GruesoDe(muro));
    }
    Undo paso(documento);
    AplicaMuros(documento, alrededor->muros, despues);
    paso.commit();
}

Id SigueEnLinea(Document &documento, Id cara, int extremo, const std::unordered_set<Id> &menos) {
    const EntityPtr esta = documento.find(cara);
    const auto muro = esta ? MuroDe(documento, cara) : std::nullopt;
    if (!muro || muro->cerrado[extremo]) return cara;
    const auto en = [&](int k) { return ExtremoDe(muro->caras[k], extremo); };
    for (const Id otra : documento.at(en(0), cerca, CarasLibres)) {
        if (menos.contains(otra) || documento[otra].layer != esta->layer) continue;
        const auto suyo = MuroDe(documento, otra);
        if (!suyo || suyo->ids == muro->ids) continue;
        for (const int k : {0, 1}) {
            const auto fin = [&](int i) { return ExtremoDe(suyo->caras[i], k); };
            const bool recto = MismoPunto(fin(0), en(0)) && MismoPunto(fin(1), en(1)),
                       cruzado = MismoPunto(fin(1), en(0)) && MismoPunto(fin(0), en(1));
            if (!recto && !cruzado) continue;
            if (!EnLinea(muro->caras[0], suyo->caras[recto ? 0 : 1]) ||
                !EnLinea(muro->caras[1], suyo->caras[recto ? 1 : 0]))
                continue;
            const Muros antes{*muro, *suyo};
            AplicaMuros(documento, antes, Funde(antes, {0, extremo}, {1, k}));
            const Cara linea = *CaraDe(esta->shape);
            for (const Id id : {muro->ids[0], muro->ids[1], suyo->ids[0], suyo->ids[1]})
                if (const EntityPtr queda = documento.find(id); queda && EnLinea(linea, *CaraDe(queda->shape)))
                    return id;
            return cara;
        }
    }
    return cara;
}

std::optional<Muro> MuroSinHueco(const Document &documento, Id mocheta) {
    const auto cierre = cierreDe(documento, mocheta);
    return cierre ? std::optional(cierre->despues[cierre->cual]) : std::nullopt;
}

void UneTrasBorrar(Document &documento, Id mocheta, const std::unordered_set<Id> &menos) {
    Undo paso(documento);
    Id entero{};
    const auto cierre = cierreDe(documento, mocheta, menos);
    if (cierre) {
        const std::vector<Id> nuevas = AplicaMuros(documento, cierre->antes, cierre->despues);
        entero = nuevas.empty() ? cierre->despues[cierre->cual].ids[0] : nuevas.front();
    }
    const EntityPtr una = documento.find(mocheta), otra = una ? EntidadEnlazada(documento, *una) : nullptr;
    if (otra) documento.remove(otra->id);
    documento.remove(mocheta);
    const auto acababa = [&](const Line &fin) { // a piece beside the gap did so: nothing has changed there
        return std::ranges::any_of(
            cierre->antes, [&](const Muro &muro) { return Largo(muro.caras[0]) > cerca && AcabaEn(muro, fin); });
    };
    for (const int extremo : {0, 1}) // walls that met beside the gap may have made a corner meanwhile
        if (const auto muro = entero ? MuroDe(documento, entero) : std::nullopt; muro && !muro->cerrado[extremo]) {
            const Line fin{ExtremoDe(muro->caras[0], extremo), ExtremoDe(muro->caras[1], extremo)};
            if (acababa(fin)) continue;
            const auto empieza = [&](Id id) { // a thinner one, or what closes a thicker one
                const Cara cara = *CaraDe(documento[id].shape);
                const auto otro = std::ranges::count(muro->ids, id) ? std::nullopt : MuroDe(documento, id);
                return (EnLinea(fin, cara) && PasaPor(cara, midpoint(fin.start, fin.end))) ||
                       (otro && Entero(*otro) && std::ranges::any_of(std::array{0, 1}, [&](int k) {
                            return std::ranges::all_of(FinalDe(*otro, k), [&](Point p) { return PasaPor(fin, p); });
                        }));
            };
            if (std::ranges::any_of(documento.in(Box(fin.start, fin.end), Reach::Crossing, CarasLibres), empieza))
                RehaceUniones(documento, entero, extremo);
        }
    paso.commit();
}
