#include "muros_idos.h"

#include "ajustes.h"
#include "capas_aparte.h"
#include "caras_muro.h"
#include "cierre.h"
#include "encimados.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "muros.h"
#include "piezas.h"
#include "recubrimiento.h"
#include "recuerdo_tapados.h"

#include <unordered_set>

using namespace engine;

namespace {

class Salida {
public:
    Salida(Document &d, const std::vector<Id> &caras, const std::map<Id, Shape> &hasta)
        : documento(d), elegidas(caras.begin(), caras.end()), adonde(hasta) {
        for (const Id id : caras) {
            const EntityPtr otra = EsCaraMuro(documento[id]) ? EntidadEnlazada(documento, documento[id]) : nullptr;
            if (!otra || otra->id < id || !elegidas.contains(otra->id)) continue;
            muros.push_back(id);
            for (const Id cara : {id, otra->id})
                for (const Point fin : ExtremosCara(documento[cara]))
                    finales.push_back(fin);
        }
    }

    // One by one. A wall between two pieces of another one waits until those that are chosen have gone: they would
    // become one, and go or stay together.
    void haz() {
        apartaApoyados();
        vecinos = finesQueQuedan();
        const std::vector<Nudo> nudos = adonde.empty() ? nudosQueQuedan() : std::vector<Nudo>();
        std::vector<Point> firmes;
        std::ranges::copy_if(finales, std::back_inserter(firmes), [&](Point fin) {
            return std::ranges::any_of(documento.at(fin, cerca, CarasLibres),
                                       [&](Id id) { return !elegidas.contains(id); });
        });
        for (std::size_t quedan = muros.size() + 1; muros.size() < quedan;) {
            quedan = muros.size();
            std::erase_if(muros, [&](Id muro) { return sale(muro); });
        }
        for (const Id muro : muros)
            if (const EntityPtr otra = EntidadEnlazada(documento, documento[muro])) quitaSinMas(muro, otra->id);
        DevuelveTapados(documento, idos, firmes);
        for (const Point fin : finales) {
            quitaEscalon(fin);
            while (cierra(fin)) {
            }
            quitaSuelto(fin);
        }
        for (const Nudo &nudo : nudos)
            rehaz(nudo);
        for (const auto &[aparte, donde] : apoyados)
            lleva(aparte, donde);
    }

    // Once all that stay are there.
    void acaba() {
        for (const Fin &fin : vecinos)
            if (fin.solo && !sigueEnOtro(fin)) corta(fin);
        for (const auto &[id, forma] : adonde)
            if (documento.find(id)) documento.change(id, [&](Entity &cara) { cara.shape = forma; });
    }

private:
    struct Fin { // of a wall that stays
        Id cara;
        int extremo;
        Point donde;
        bool solo; // at a wall that goes on both sides of it: the user had drawn it to there
    };
    struct Nudo { // several were drawn to one point: what is left there when one after the other goes may be much
        Point donde;
        double alcance; // of what belongs to it
        std::vector<std::pair<Id, int>> quedan;
    };
    std::vector<Nudo> nudosQueQuedan() const {
        std::vector<Nudo> hallados;
        for (const Id id : muros) {
            const Muro suyo = *MuroDe(documento, id);
            for (const int extremo : {0, 1}) {
                const Point fin = ExtremoDe(suyo.caras[0], extremo);
                Muros junto = MurosJunto(documento, FinalDe(suyo, extremo));
                std::erase_if(junto, [](const Muro &muro) { return !Entero(muro); });
                for (const Muro &otro : junto)
                    if (const auto donde = CorteCaras(suyo.caras[0], otro.caras[0], fin))
                        if (const auto nudo = nudoEn(*donde, junto);
                            nudo && distance(*donde, fin) < nudo->alcance &&
                            std::ranges::none_of(hallados,
                                                 [&](const Nudo &uno) { return MismoPunto(uno.donde, nudo->donde); }))
                            hallados.push_back(*nudo);
            }
        }
        return hallados;
    }
    std::optional<Nudo> nudoEn(Point donde, const Muros &junto) const {
        Nudo nudo{donde, 0, {}};
        for (const Muro &muro : junto)
            nudo.alcance = std::max(nudo.alcance, 3 * GruesoDe(muro));
        int acaban = 0;
        for (const Muro &muro : junto)
            for (const int extremo : {0, 1}) {
                const double lejos = distance(ExtremoDe(muro.caras[0], extremo), donde);
                if (lejos > nudo.alcance || lejos > distance(ExtremoDe(muro.caras[0], 1 - extremo), donde)) continue;
                if (muro.cerrado[extremo] || !EstaEn(muro.caras[0], donde)) return {};
                ++acaban;
                if (!elegidas.contains(muro.ids[0])) nudo.quedan.emplace_back(muro.ids[0], extremo);
            }
        return acaban > 2 && !nudo.quedan.empty() ? std::optional(nudo) : std::nullopt;
    }
    // They are drawn there again if that takes less.
    void rehaz(const Nudo &nudo) {
        std::vector<Point> puntos;
        for (const Id id : documento.in(Box(nudo.donde, nudo.donde).grown(nudo.alcance), Reach::Crossing, CarasLibres))
            for (const Point fin : ExtremosCara(documento[id]))
                if (distance(fin, nudo.donde) < nudo.alcance) puntos.push_back(fin);
        const Muros antes = MurosJunto(documento, puntos);
        Muros despues = antes;
        for (Muro &muro : despues) {
            const auto alli = [&](Point p) { return distance(p, nudo.donde) < nudo.alcance; };
            muro.borrado = std::ranges::all_of(FinalDe(muro, 0), alli) && std::ranges::all_of(FinalDe(muro, 1), alli);
        }
        std::vector<Extremo> fines;
        for (const auto &[id, extremo] : nudo.quedan) {
            const auto muro = std::ranges::find(despues, id, [](const Muro &uno) { return uno.ids[0]; });
            if (muro == despues.end() || muro->borrado) return;
            fines.push_back({std::size_t(muro - despues.begin()), extremo});
        }
        for (const Extremo &fin : fines)
            despues[fin.muro].borrado = true;
        for (const Extremo &fin : fines) {
            Muro &muro = despues[fin.muro];
            muro.borrado = false;
            for (Cara &cara : muro.caras)
                ExtremoDe(cara, fin.cual) = Pie(cara, nudo.donde);
            despues = Une(std::move(despues), fin, nudo.donde);
        }
        const auto caras = [](const Muros &todos) {
            std::ptrdiff_t cuantas = 0;
            for (const Muro &muro : todos)
                if (!muro.borrado)
                    cuantas += std::ranges::count_if(muro.caras, [](const Cara &cara) { return Largo(cara) > cerca; });
            return cuantas;
        };
        if (caras(despues) < caras(antes)) AplicaMuros(documento, antes, despues);
    }
    std::vector<Fin> finesQueQuedan() const {
        std::vector<Fin> hallados;
        std::unordered_set<Id> vistos;
        for (const Point aqui : finales)
            for (const Id id : documento.at(aqui, cerca, CarasLibres)) {
                const auto muro = elegidas.contains(id) ? std::nullopt : MuroDe(documento, id);
                if (!muro || !vistos.insert(muro->ids[0]).second || !Entero(*muro)) continue;
                for (const int extremo : {0, 1})
                    if (!muro->cerrado[extremo])
                        hallados.push_back(
                            {muro->ids[0], extremo, ExtremoDe(muro->caras[0], extremo), acabaEnIdo(*muro, extremo)});
            }
        return hallados;
    }
    bool acabaEnIdo(const Muro &muro, int extremo) const {
        std::array<std::optional<Cara>, 2> lados;
        for (const int k : {0, 1})
            for (const Id id : documento.at(ExtremoDe(muro.caras[k], extremo), cerca, CarasLibres)) {
                if (std::ranges::count(muro.ids, id)) continue;
                const auto suyo = elegidas.contains(id) ? std::nullopt : MuroDe(documento, id);
                if (suyo && Entero(*suyo)) return false; // what is left of a wall in its corner goes with it
                if (!suyo || Largo(*CaraDe(documento[id].shape)) > cerca) lados[k] = CaraDe(documento[id].shape);
            }
        return lados[0] && lados[1] && !(*lados[0] == *lados[1]) && EnLinea(*lados[0], *lados[1]);
    }
    bool apoyaEnOtro(const Muro &muro, int extremo) const {
        const auto en = [&](int k) { return ExtremoDe(muro.caras[k], extremo); };
        return std::ranges::any_of(documento.at(midpoint(en(0), en(1)), cerca, CarasLibres), [&](Id id) {
            const Cara cara = *CaraDe(documento[id].shape);
            return !elegidas.contains(id) && documento[id].layer != muro.capa && EstaEn(cara, en(0)) &&
                   EstaEn(cara, en(1));
        });
    }
    // Those on the whole face of one that stays, which was locked when they came, are of another plan: they have no
    // part in the joints, and end a little before them meanwhile.
    void apartaApoyados() {
        for (const Muro &junto : MurosJunto(documento, finales))
            for (const int extremo : {0, 1}) {
                const Muro muro = *MuroDe(documento, junto.ids[0]);
                if (elegidas.contains(muro.ids[0]) || !Entero(muro) || muro.cerrado[extremo] ||
                    !apoyaEnOtro(muro, extremo))
                    continue;
                const Point medio = curves::middle(FormaDe(muro.caras[0]));
                apoyados.push_back({{medio, Pie(muro.caras[1], medio)}, FinalDe(muro, extremo)});
                lleva(apoyados.back().second, apoyados.back().first);
            }
    }
    void lleva(const std::array<Point, 2> &desde, const std::array<Point, 2> &hasta) {
        for (const Id id : documento.at(desde[0], cerca, CarasLibres)) {
            const auto muro = MuroDe(documento, id);
            for (const int extremo : {0, 1})
                if (muro && MismoPunto(ExtremoDe(muro->caras[0], extremo), desde[0]) &&
                    MismoPunto(ExtremoDe(muro->caras[1], extremo), desde[1])) {
                    Muro otro = *muro;
                    for (const int k : {0, 1})
                        ExtremoDe(otro.caras[k], extremo) = hasta[k];
                    AplicaMuros(documento, {*muro}, {otro});
                    return;
                }
        }
    }
    // Two that ended opposite have become one.
    bool sigueEnOtro(const Fin &fin) const {
        const auto muro = documento.find(fin.cara) ? MuroDe(documento, fin.cara) : std::nullopt;
        return muro && std::ranges::any_of(vecinos, [&](const Fin &otro) {
                   return !documento.find(otro.cara) && ContieneMuro(*muro, otro.donde);
               });
    }
    void corta(const Fin &fin) {
        const auto antes = documento.find(fin.cara) ? MuroDe(documento, fin.cara) : std::nullopt;
        if (!antes || antes->ids[0] != fin.cara || !EstaEn(antes->caras[0], fin.donde)) return;
        for (const int k : {0, 1}) // it may make a corner with one that ended opposite
            if (documento.at(ExtremoDe(antes->caras[k], fin.extremo), cerca, CarasLibres).size() > 1) return;
        Muro muro = *antes;
        for (Cara &cara : muro.caras)
            ExtremoDe(cara, fin.extremo) = Pie(cara, fin.donde);
        AplicaMuros(documento, {*antes}, {muro});
    }
    // A step between two that did not end quite opposite closes nothing any more, and parts the wall there.
    void quitaEscalon(Point aqui) {
        Muros junto = MurosJunto(documento, std::array{aqui});
        std::erase_if(junto, [&](const Muro &muro) { return elegidas.contains(muro.ids[0]); });
        const auto escalon = std::ranges::find_if(junto, [](const Muro &muro) { // not one at the jamb of an opening
            return std::max(Largo(muro.caras[0]), Largo(muro.caras[1])) < cerca && !muro.cerrado[0] && !muro.cerrado[1];
        });
        if (escalon == junto.end()) return;
        for (const Id id : escalon->ids)
            documento.remove(id);
        for (const Muro &muro : junto)
            for (const int extremo : {0, 1})
                SigueEnLinea(documento, muro.ids[0], extremo);
    }
    // One that closed the joint until the last of its walls had gone.
    void quitaSuelto(Point aqui) {
        const auto otras = [&](const Muro &muro, const Cara &cara) {
            return std::ranges::any_of(std::array{cara.start, cara.end}, [&](Point fin) {
                return std::ranges::any_of(documento.at(fin, cerca, LineasDeMuro),
                                           [&](Id id) { return !std::ranges::count(muro.ids, id); });
            });
        };
        for (const Muro &muro : MurosJunto(documento, std::array{aqui}))
            if (!Entero(muro) && !elegidas.contains(muro.ids[0]) &&
                (!otras(muro, muro.caras[0]) || !otras(muro, muro.caras[1])))
                for (const Id id : muro.ids)
                    documento.remove(id);
    }
    // What is left of a joint at which several ended: one corner of two walls may still be open.
    bool cierra(Point aqui) {
        Muros antes = MurosJunto(documento, std::array{aqui});
        std::erase_if(antes, [&](const Muro &muro) { return elegidas.contains(muro.ids[0]); });
        const Muros despues = Cierra(antes, aqui);
        AplicaMuros(documento, antes, despues);
        return std::ranges::any_of(despues, &Muro::borrado); // a face goes on to the next one
    }
    bool sale(Id muro) {
        const EntityPtr una = documento.find(muro), pareja = una ? EntidadEnlazada(documento, *una) : nullptr;
        if (!pareja) return true;              // a short piece that went with another wall
        std::vector<EntityPtr> tambien, otros; // chosen ones around it, and those that stay
        for (const Id id : junto(muro))
            if (id != muro && id != pareja->id && GruesoMuro(documento, documento[id]) > cerca)
                (elegidas.contains(id) ? tambien : otros).push_back(documento.find(id));
        if (otros.empty() && elegidas.size() > 2) { // one alone may have covered others
            quitaSinMas(muro, pareja->id);
            return true;
        }
        Undo intento(documento);
        const Gruesos antes = idos;
        recuerda(muro);
        suelta(muro, pareja->id);
        const auto falta = [&](const EntityPtr &cara) { return !documento.find(cara->id); };
        const auto seHaceUno = [&](const EntityPtr &cara) { // with a piece that stays
            return curves::length(documento[cara->id].shape) > curves::length(cara->shape) + cerca &&
                   std::ranges::any_of(otros, [&](const EntityPtr &otra) {
                       return falta(otra) && EnLinea(*CaraDe(cara->shape), *CaraDe(otra->shape));
                   });
        };
        if (std::ranges::any_of(tambien, falta) || std::ranges::any_of(tambien, seHaceUno))
            return intento.rollBack(), idos = antes, false;
        return intento.commit(), true;
    }
    void recuerda(Id cara) {
        if (const auto muro = adonde.empty() ? MuroDe(documento, cara) : std::nullopt)
            idos.emplace_back(CaraQueRecuerda(documento, *muro), *muro);
    }
    // Pillars that stand where it met other walls make way meanwhile. One that parts it from a wall in its line stays:
    // else both would go.
    void suelta(Id muro, Id pareja) {
        const Cara cara = *CaraDe(documento[muro].shape);
        std::vector<Id> enLinea = junto(muro);
        std::erase_if(enLinea, [&](Id id) {
            const auto otra = CaraDe(documento[id].shape);
            return !otra || !EnLinea(cara, *otra);
        });
        const auto rehace = [&] {
            if (adonde.empty())
                OlvidaTapados(documento,
                              CaraQueRecuerda(documento, *MuroDe(documento, muro))->id); // until all have gone
            RehaceExtremosMuro(documento, muro, !adonde.empty());
            quita(muro, pareja);
        };
        bool hecho = false;
        Undo intento(documento);
        RetiraPilares(documento, {}, CajaConPareja(documento, muro), [&] {
            hecho = std::ranges::all_of(enLinea, [&](Id id) { return documento.find(id) != nullptr; });
            if (hecho) rehace();
        });
        if (hecho) return intento.commit();
        intento.rollBack();
        rehace();
    }
    void quitaSinMas(Id una, Id otra) {
        recuerda(una);
        quita(una, otra);
    }
    void quita(Id una, Id otra) {
        for (const Id id : {otra, una})
            if (adonde.empty())
                documento.remove(id);
            else // out of the way, since where it goes it may touch those that it leaves
                documento.change(id, [&](Entity &cara) {
                    cara.shape = curves::transformed(adonde.at(id), Transform::move({1e6 / MetrosPorUnidad(), 0}));
                });
    }
    std::vector<Id> junto(Id muro) const {
        return documento.in(CajaConPareja(documento, muro).grown(0.5 / MetrosPorUnidad()), Reach::Crossing, CarasTodas);
    }

    Document &documento;
    const std::unordered_set<Id> elegidas;
    const std::map<Id, Shape> &adonde;
    std::vector<Id> muros;
    std::vector<Point> finales;
    std::vector<Fin> vecinos;
    std::vector<std::pair<std::array<Point, 2>, std::array<Point, 2>>> apoyados; // where they are meanwhile, and were
    Gruesos idos;                                                                // they may have covered others
};

} // namespace

// A wall that goes on both sides of a gap goes as one, and so do those that it covers come back.
static void cierraEntreIdos(Document &documento, const std::vector<Id> &caras) {
    const std::unordered_set<Id> elegidas(caras.begin(), caras.end());
    for (const Id id : caras)
        for (const int extremo : {0, 1}) {
            const auto muro = documento.find(id) ? MuroDe(documento, id) : std::nullopt;
            if (!muro) break;
            for (const HuecoMuro &hueco : HuecosEn(documento, *muro, extremo)) {
                const std::vector<Id> enfrente = documento.at(hueco.sitio.caras[0].end, cerca, CarasLibres);
                if (std::ranges::none_of(enfrente, [&](Id otra) { return elegidas.contains(otra); })) continue;
                if (elegidas.contains(hueco.mocheta))
                    UneTrasBorrar(documento, hueco.mocheta);
                else
                    CierraPorAhora(documento, hueco.mocheta);
                break;
            }
        }
}

// Of a wall that goes with its door nobody sees the millimetres behind that.
static std::vector<Id> conRestos(const Document &documento, std::vector<Id> caras) {
    const std::unordered_set<Id> elegidas(caras.begin(), caras.end());
    const auto muros = [&](const EntityPtr &mocheta) {
        std::vector<Id> hallados = documento.at(PrimerExtremoCara(*mocheta), cerca, CarasLibres);
        std::erase_if(hallados, [&](Id id) { return !ExtremoEnPunto(PrimerExtremoCara(*mocheta), documento[id]); });
        return hallados;
    };
    for (const Id id : elegidas) {
        const Insert *abertura = documento[id].as<Insert>();
        if (!abertura) continue;
        const auto [una, otra] = MochetasDe(documento, *abertura);
        if (!otra) continue;
        for (const auto &[aqui, alli] : {std::pair(una, otra), std::pair(otra, una)}) {
            const std::vector<Id> suyas = muros(aqui);
            const auto muro = suyas.size() == 1 ? MuroDe(documento, suyas[0]) : std::nullopt;
            if (muro && std::max(Largo(muro->caras[0]), Largo(muro->caras[1])) < Rendija() &&
                std::ranges::all_of(muros(alli), [&](Id cara) { return elegidas.contains(cara); }))
                caras.insert(caras.end(), muro->ids.begin(), muro->ids.end());
        }
    }
    return caras;
}

// Those that lie upon a part of one that goes have no joints of their own beside it: they stand apart until it has
// gone.
static std::map<Id, Shape> tapanUnaParte(const Document &documento, const std::vector<Id> &caras) {
    const std::unordered_set<Id> elegidas(caras.begin(), caras.end());
    std::map<Id, Shape> encima;
    for (const Id id : caras) {
        const auto muro = EsCaraMuro(documento[id]) ? MuroDe(documento, id) : std::nullopt;
        if (!muro || muro->ids[0] != id) continue;
        for (const Id otra : documento.in(CajaDe(*muro), Reach::Crossing, CarasLibres))
            if (const auto suyo = MuroDe(documento, otra);
                suyo && Entero(*suyo) && !elegidas.contains(otra) && TapaUnaParte(documento, otra, id))
                for (const Id suya : suyo->ids)
                    encima.emplace(suya, documento[suya].shape);
    }
    return encima;
}

void SacaMuros(Document &documento, const std::vector<Id> &elegidas, const std::map<Id, Shape> &adonde) {
    const CapasAparte quietas(documento, elegidas);
    Undo paso(documento);
    const std::vector<Id> caras = adonde.empty() ? conRestos(documento, elegidas) : elegidas;
    if (adonde.empty()) cierraEntreIdos(documento, caras);
    std::vector<Id> quedan;
    std::ranges::copy_if(caras, std::back_inserter(quedan), [&](Id id) { return documento.find(id) != nullptr; });
    const std::map<Id, Shape> encima = tapanUnaParte(documento, quedan);
    std::map<Id, Shape> aparte;
    std::vector<Id> suyas;
    for (const auto &[id, forma] : encima) {
        suyas.push_back(id);
        aparte.emplace(id, curves::transformed(forma, Transform::move({0, 1e6 / MetrosPorUnidad()})));
    }
    if (!suyas.empty()) {
        Salida apartada(documento, suyas, aparte);
        apartada.haz();
        apartada.acaba();
    }
    std::erase_if(quedan, [&](Id id) { return !documento.find(id); });
    Salida salida(documento, quedan, adonde);
    salida.haz();
    for (const auto &[id, forma] : encima)
        if (documento.find(id)) documento.change(id, [&](Entity &cara) { cara.shape = forma; });
    for (const auto &[id, forma] : encima)
        for (const int extremo : {0, 1})
            if (const auto muro = documento.find(id) ? MuroDe(documento, id) : std::nullopt; muro && muro->ids[0] == id)
                RehaceUniones(documento, id, extremo);
    salida.acaba();
    paso.commit();
}
