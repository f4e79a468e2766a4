// Walls that come to where others are: drawn, copied, mirrored, pasted, moved, or out of a block.
#include "muros_movidos.h"

#include "adosados.h"
#include "bloqueados.h"
#include "capas_cambiadas.h"
#include "caras_muro.h"
#include "cierre.h"
#include "dobles.h"
#include "encimados.h"
#include "escalones.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "muros.h"
#include "muros_vueltos.h"
#include "sitio_pilar.h"
#include "superpuestos.h"
#include "tandas.h"
#include "tapados.h"

#include <unordered_set>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

class Llegada {
public:
    // Of those that are still to come nothing is there yet.
    Llegada(Document &d, const std::vector<Id> &estos, const std::unordered_set<Id> &otros, bool yaUnidos,
            const std::vector<EntityPtr> &pilaresDelPlano)
        : documento(d), llegados(estos.begin(), estos.end()), porLlegar(otros), unidos(yaUnidos),
          todosLosPilares(pilaresDelPlano) {}

    bool haz() { // whether some lay upon others
        if (!unidos) cierraHuecos(), seDibujan(), completa(), recibe();
        reune();
        if (estaban.muros.empty() || estaban.muros.size() * vienen.muros.size() > 25'000'000) return false;
        const Muros unos = Recorta(estaban, vienen, false), otros = Recorta(vienen, estaban, true);
        std::vector<Id> cambiados = aplica(estaban.muros, unos);
        for (const Id id : aplica(vienen.muros, otros)) {
            cambiados.push_back(id);
            llegados.insert({id, EntidadEnlazada(documento, documento[id])->id});
        }
        for (const Planta *planta : {&vienen, &estaban})
            for (const Muro &hueco : planta->huecos)
                for (const int extremo : {0, 1})
                    remata(hueco, extremo);
        for (const Id id : cambiados)
            for (const int extremo : {0, 1})
                SigueEnLinea(documento, id, extremo, porLlegar);
        for (const Planta *planta : {&vienen, &estaban})
            for (std::size_t i = 0; i < planta->muros.size() && !unidos; ++i)
                for (const Id id : planta->muros[i].ids)
                    for (const int extremo : {0, 1})
                        cierra(id, extremo, false);
        return doble;
    }
    // Pieces of one wall between which a pillar stood that has not come along.
    void salvaPilares() {
        if (llegados.size() <= 2) return; // one alone may have been drawn so
        for (const EntityPtr &pilar : todosLosPilares) {
            Box sitio;
            for (const auto &[desde, hasta] : TomadoPor(*pilar))
                sitio.add(Box(desde, hasta));
            if (sitio.empty()) continue;
            pilares.push_back(pilar);
            masAncho = std::max(masAncho, distance(sitio.min, sitio.max) + cerca);
        }
        if (pilares.empty()) return;
        const std::vector<Id> ids = enOrden();
        for (const bool entero : {true, false}) // first from one side of it to the other
            for (const Id id : ids)
                for (const int extremo : {0, 1})
                    while (salvaPilar(id, extremo, entero)) {
                    }
        const std::vector<Cortado> cortados = cortadosPorPilares();
        for (const Id id : ids)
            for (const int extremo : {0, 1})
                alarga(id, extremo, cortados);
    }
    // Walls that were put against thicker ones, or partly into them; `enteros`: also one that lies in them.
    void tapa(bool enteros) {
        const std::vector<Id> ids = enOrden();
        for (const Id id : ids) {
            const auto muro = llegado(id);
            if (!muro || muro->ids[0] != id) continue;
            Muros gruesos = GruesosDe(documento, *muro);
            std::erase_if(gruesos, [&](const Muro &otro) {
                return llegados.contains(otro.ids[0]) || porLlegar.contains(otro.ids[0]) ||
                       documento[otro.ids[0]].layer != documento[id].layer;
            });
            TapaEntre(documento, *muro, gruesos, enteros);
        }
    }

private:
    std::vector<Id> enOrden() const { // those that came until now: more do meanwhile
        std::vector<Id> ids(llegados.begin(), llegados.end());
        std::ranges::sort(ids);
        return ids;
    }
    Box caja(const Muro &muro) const { return CajaDe(muro).grown(2 * GruesoDe(muro) + cerca); }
    // Gives the first faces of those that are other or new.
    std::vector<Id> aplica(const Muros &antes, const Muros &despues) {
        std::vector<Id> cambiados = AplicaMuros(documento, antes, despues);
        for (std::size_t i = 0; i < antes.size(); ++i)
            if (!(antes[i] == despues[i]) && !despues[i].borrado) cambiados.push_back(despues[i].ids[0]);
        return cambiados;
    }
    std::optional<Muro> llegado(Id id) const {
        return llegados.contains(id) && documento.find(id) ? MuroDe(documento, id) : std::nullopt;
    }
    bool acabaOtro(const Muro &muro, Point aqui, bool llegado) const {
        return std::ranges::any_of(documento.at(aqui, cerca, CarasLibres), [&](Id otra) {
            return !std::ranges::count(muro.ids, otra) && llegados.contains(otra) == llegado &&
                   !porLlegar.contains(otra) && ExtremoEnPunto(aqui, documento[otra]);
        });
    }
    bool acabaAlguno(const Muro &muro, Point aqui) const {
        return acabaOtro(muro, aqui, true) || acabaOtro(muro, aqui, false);
    }
    // On the face of another one, which stays whole there since it is on another layer.
    bool acabaEnCara(const Muro &muro, Point aqui) const {
        return std::ranges::any_of(documento.at(aqui, cerca, CarasLibres), [&](Id otra) {
            return !std::ranges::count(muro.ids, otra) && llegados.contains(otra) &&
                   documento[otra].layer != documento[muro.ids[0]].layer;
        });
    }
    // Walls that end at a pillar, and how far they went before it stood there.
    struct Cortado {
        std::array<double, 2> largos, faltan;
        int extremo;
    };
    std::vector<Cortado> cortadosPorPilares() const {
        std::vector<Cortado> hallados;
        for (const EntityPtr &pilar : pilares) {
            const std::vector<Line> tomado = TomadoPor(*pilar);
            for (const Line &tramo : tomado)
                for (const Id id : documento.at(tramo.start, cerca, CarasLibres)) {
                    const auto muro = llegados.contains(id) ? std::nullopt : MuroDe(documento, id);
                    const auto extremo = ExtremoEnPunto(tramo.start, documento[id]);
                    if (!muro || muro->ids[0] != id || muro->caras[0].radio || !extremo) continue;
                    Cortado cortado{{Largo(muro->caras[0]), Largo(muro->caras[1])}, {}, *extremo};
                    for (const int k : {0, 1})
                        for (const auto &[desde, hasta] : tomado)
                            if (MismoPunto(desde, ExtremoDe(muro->caras[k], *extremo)))
                                cortado.faltan[k] = distance(desde, hasta);
                    const std::vector<Id> sigue = documento.at(tramo.end, cerca, CarasLibres);
                    if (std::ranges::none_of(
                            sigue, [&](Id otra) { return EnLinea(muro->caras[0], *CaraDe(documento[otra].shape)); }))
                        hallados.push_back(cortado);
                }
        }
        return hallados;
    }
    void alarga(Id id, int extremo, const std::vector<Cortado> &cortados) {
        const auto antes = llegado(id);
        if (!antes || antes->ids[0] != id || antes->cerrado[extremo] || antes->caras[0].radio) return;
        const auto es = [&](const Cortado &cortado) {
            return cortado.extremo == extremo && std::abs(cortado.largos[0] - Largo(antes->caras[0])) < cerca &&
                   std::abs(cortado.largos[1] - Largo(antes->caras[1])) < cerca;
        };
        const auto suyo = std::ranges::find_if(cortados, es);
        if (suyo == cortados.end()) return;
        Muro muro = *antes;
        for (const int k : {0, 1}) {
            Point &fin = ExtremoDe(muro.caras[k], extremo);
            if (PilarEn(documento, fin) || acabaAlguno(*antes, fin)) return;
            fin = fin + RumboEn(muro.caras[k], fin) * (extremo ? suyo->faltan[k] : -suyo->faltan[k]);
        }
        AplicaMuros(documento, {*antes}, {muro});
    }
    bool salvaPilar(Id id, int extremo, bool entero) {
        const auto muro = llegado(id);
        if (!muro || muro->ids[0] != id || muro->cerrado[extremo]) return false;
        const auto en = [&](int k) { return ExtremoDe(muro->caras[k], extremo); };
        for (const Id otra : documento.in(Box(en(0), en(1)).grown(masAncho), Reach::Crossing, CarasLibres)) {
            const Cara cara = *CaraDe(documento[otra].shape);
            const bool enLinea = otra != id && (EnLinea(muro->caras[0], cara) || EnLinea(muro->caras[1], cara));
            const auto suyo = enLinea ? llegado(otra) : std::nullopt;
            if (!suyo || suyo->ids[0] != otra) continue;
            const bool cruzado = !EnLinea(muro->caras[0], suyo->caras[0]);
            if (!EnLinea(muro->caras[0], suyo->caras[cruzado]) || !EnLinea(muro->caras[1], suyo->caras[!cruzado]))
                continue;
            for (const int k : {0, 1}) {
                const auto fin = [&](int i) { return ExtremoDe(suyo->caras[i], k); };
                const Point medio = midpoint(midpoint(en(0), en(1)), midpoint(fin(0), fin(1)));
                const std::array anchos{distance(en(0), fin(cruzado)), distance(en(1), fin(!cruzado))};
                const auto sigueAhi = [&](int i) { return anchos[i] < cerca || PilarEn(documento, en(i)); };
                const auto esBoca = [&](int i) { return anchos[i] > cerca && acabaOtro(*muro, en(i), true); };
                if (suyo->cerrado[k] || ContieneMuro(*muro, medio) || ContieneMuro(*suyo, medio) ||
                    (sigueAhi(0) && sigueAhi(1)) || esBoca(0) || esBoca(1) || !dejaPilar(anchos, entero))
                    continue;
                const Muros antes{*muro, *suyo};
                const Muros juntos = Funde(antes, {0, extremo}, {1, k});
                AplicaMuros(documento, antes, juntos);
                quitaDentro(juntos[juntos[0].borrado]);
                return true;
            }
        }
        return false;
    }
    // Pieces between partitions that ended under it, too.
    void quitaDentro(const Muro &entero) {
        for (const Id id : documento.in(CajaDe(entero), Reach::Crossing, CarasLibres)) {
            const auto muro = llegado(id);
            if (!muro || muro->ids == entero.ids || !EnLinea(entero.caras[0], *CaraDe(documento[id].shape))) continue;
            const Point medio = midpoint(muro->caras[0].start, muro->caras[1].end);
            if (ContieneMuro(entero, medio)) // not one that goes on behind it
                for (const Id cara : muro->ids)
                    documento.remove(cara);
        }
    }
    bool dejaPilar(const std::array<double, 2> &anchos, bool entero) const {
        return std::max(anchos[0], anchos[1]) > cerca &&
               std::ranges::any_of(pilares, [&](const EntityPtr &pilar) { return DejaHueco(*pilar, anchos, entero); });
    }
    // Over thinner ones that were there.
    void seDibujan() {
        const std::vector<Id> ids = enOrden();
        for (const Id id : ids) // their doors and windows cut them again
            while (cierraAbertura(id, ids)) {
            }
        for (const Id ida : DibujaEncima(documento, ids))
            llegados.erase(ida);
    }
    bool cierraAbertura(Id id, const std::vector<Id> &ids) {
        const auto muro = llegado(id);
        if (!muro || muro->ids[0] != id || (!muro->cerrado[0] && !muro->cerrado[1]) ||
            !CierraTapados(documento, *muro, ids))
            return false;
        for (const int extremo : {0, 1})
            for (const Id mocheta : documento.at(ExtremoDe(muro->caras[0], extremo), cerca, MochetasTodas))
                if (!AberturasEntre(documento, {mocheta}).empty()) return UneTrasBorrar(documento, mocheta), true;
        return false;
    }
    // Without those that they met and that have not come along.
    void completa() {
        const std::vector<Id> ids = enOrden();
        const auto cuadraTodos = [&] {
            for (const Id id : ids)
                for (const int extremo : {0, 1})
                    if (const auto muro = llegado(id); muro && muro->ids[0] == id) cuadra(*muro, extremo);
        };
        cuadraTodos();
        for (const Id id : ids)
            for (const int extremo : {0, 1})
                cierra(id, extremo, true);
        cuadraTodos(); // what has gone on along another one
    }
    // A corner at which nothing else ends, while something does at the other one. One that goes on as another
    // wall's may have the next one.
    void cierra(Id id, int extremo, bool soloLlegados) {
        while (cierraUna(id, extremo, soloLlegados)) {
        }
    }
    bool cierraUna(Id id, int extremo, bool soloLlegados) {
        const EntityPtr cara = documento.find(id);
        const auto muro = cara ? MuroDe(documento, id) : std::nullopt;
        if (!muro || muro->cerrado[extremo] || Largo(*CaraDe(cara->shape)) < cerca) return false;
        const Point aqui = extremo ? SegundoExtremoCara(*cara) : PrimerExtremoCara(*cara);
        if (acabaAlguno(*muro, aqui) || acabaEnCara(*muro, aqui) || PilarEn(documento, aqui)) return false;
        Muros muros = MurosJunto(documento, std::array{aqui});
        std::erase_if(muros, [&](const Muro &otro) {
            return porLlegar.contains(otro.ids[0]) || (soloLlegados && !llegados.contains(otro.ids[0]));
        });
        const Muros juntos = Cierra(muros, aqui);
        if (EntranEnBloqueado(documento, muros, juntos)) return false; // each ends at it
        for (const Id nueva : AplicaMuros(documento, muros, juntos))
            llegados.insert({nueva, EntidadEnlazada(documento, documento[nueva])->id});
        return std::ranges::any_of(juntos, &Muro::borrado);
    }
    // An end that was cut askew for a corner, as far as it went.
    void cuadra(Muro muro, int extremo) {
        const Muro antes = muro;
        const auto en = [&](int k) -> Point & { return ExtremoDe(muro.caras[k], extremo); };
        const Point fin = en(0), otroFin = en(1);
        if (muro.cerrado[extremo] || GruesoDe(muro) < cerca) return;
        for (const int k : {0, 1})
            if (acabaOtro(muro, en(k), true) || acabaEnCara(muro, en(k)) || PilarEn(documento, en(k))) return;
        if (acabaOtro(muro, en(0), false) && acabaOtro(muro, en(1), false)) return;
        std::array<bool, 2> esquina{}; // of straight walls, which make it again from there
        for (const int k : {0, 1})
            esquina[k] = !muro.caras[k].radio && acabaOtro(muro, en(k), false) &&
                         std::ranges::none_of(documento.at(en(k), cerca, CarasLibres),
                                              [&](Id id) { return documento[id].kind() == Kind::Arc; });
        for (const int k : {0, 1}) {
            // Beside an opening at the corner one of them may have no length.
            const Point rumbo = muro.caras[k].radio ? RumboEn(muro.caras[k], en(k)) : Direccion(muro);
            const Point pie =
                muro.caras[k].radio ? Pie(muro.caras[k], en(1 - k)) : en(k) + rumbo * dot(en(1 - k) - en(k), rumbo);
            const bool sale = dot(pie - en(k), rumbo) * (extremo ? 1 : -1) > cerca;
            if (esquina[1 - k] || (sale && !esquina[k])) en(k) = pie;
        }
        // Askew, it ended at an oblique wall, which may be a little farther away here. A square end stays where it is.
        const double alcance = distance(Pie(antes.caras[1], fin), otroFin) > cerca ? GruesoDe(muro) : 0;
        EncajaEnBloqueado(documento, muro, extremo, alcance);
        AplicaMuros(documento, {antes}, {muro});
        const Point mas = RumboEn(muro.caras[0], en(0)) * (extremo ? alcance : -alcance);
        if (acabaEnOtro(muro, {en(0), en(1)}) || acabaEnOtro(muro, {en(0) + mas, en(1) + mas}))
            RehaceUniones(documento, muro.ids[0], extremo);
    }
    bool juntoACierre(const Muro &uno, const Muro &otro) const { // either may be what came
        return AcabaJuntoACierre(documento, uno, otro) || AcabaJuntoACierre(documento, otro, uno);
    }
    bool acabaEnOtro(const Muro &muro, const std::array<Point, 2> &final) const { // that was there, but not in its line
        bool hay = false;
        for (const Muro &otro : MurosJunto(documento, final)) {
            const int dentro = ContieneMuro(otro, final[0]) + ContieneMuro(otro, final[1]);
            if (!dentro || otro.ids == muro.ids || porLlegar.contains(otro.ids[0])) continue;
            if (llegados.contains(otro.ids[0])) {
                if (dentro == 2) return false; // what it meets has come along
                continue;
            }
            if (!Entero(otro) || juntoACierre(muro, otro)) continue; // one that closes a step, or the other one
            if (!SeCruzan(RumboEn(muro.caras[0], final[0]), RumboEn(otro.caras[0], final[0]))) return false;
            hay = true;
        }
        return hay;
    }
    // What ends in one that came ends at it, as if it had been drawn to there.
    void recibe() {
        const std::vector<Id> ids = enOrden();
        for (const Id id : ids) {
            const auto muro = llegado(id);
            if (!muro || muro->ids[0] != id || GruesoDe(*muro) < cerca) continue;
            for (const Id cara : documento.in(caja(*muro), Reach::Crossing, CarasLibres))
                for (const int extremo : {0, 1}) {
                    const auto otro = llegados.contains(cara) || porLlegar.contains(cara) || !documento.find(cara)
                                          ? std::nullopt
                                          : MuroDe(documento, cara);
                    const auto suyo = llegado(id);
                    if (otro && otro->ids[0] == cara && suyo && acabaDentro(*otro, extremo, *suyo))
                        RehaceUniones(documento, cara, extremo);
                }
        }
    }
    bool acabaDentro(const Muro &muro, int extremo, const Muro &en) const {
        const auto &[a, b] = muro.caras;
        const std::array fines{ExtremoDe(a, extremo), ExtremoDe(b, extremo)};
        return !muro.cerrado[extremo] && GruesoDe(muro) > cerca &&
               SeCruzan(RumboEn(a, fines[0]), RumboEn(en.caras[0], fines[0])) &&
               (a.radio || en.caras[0].radio ||
                std::abs(dot(RumboEn(a, fines[0]), RumboEn(en.caras[0], fines[0]))) > 0.001) &&
               std::ranges::any_of(fines, [&](Point p) { return ContieneMuro(en, p); }) &&
               std::ranges::none_of(fines, [&](Point p) { return acabaOtro(muro, p, false); });
    }
    // What ends in its openings, too, and the walls in whose openings it ends.
    std::vector<Id> alrededor(const Muro &muro) const {
        Box sitio = caja(muro);
        for (const int extremo : {0, 1})
            for (const HuecoMuro &hueco : HuecosEn(documento, muro, extremo))
                sitio.add(caja(hueco.sitio));
        std::vector<Id> caras = documento.in(sitio, Reach::Crossing, CarasLibres);
        for (const Id id : documento.in(sitio, Reach::Crossing, {.kinds = {Kind::Insert}}))
            for (const EntityPtr &una : MochetasDe(documento, *documento[id].as<Insert>()))
                if (una)
                    std::ranges::copy(documento.at(PrimerExtremoCara(*una), cerca, CarasLibres),
                                      std::back_inserter(caras));
        return caras;
    }
    bool cierraHueco(const Muro &muro, const Muro &junto) const { // beside that one
        return std::ranges::any_of(std::array{0, 1}, [&](int extremo) {
            return std::ranges::any_of(HuecosEn(documento, junto, extremo),
                                       [&](const HuecoMuro &hueco) { return EstaSobre(hueco.sitio, muro); });
        });
    }
    // The walls that came and those that were there, where both are.
    void reune() {
        std::map<Id, Muro> cercanos;
        std::unordered_set<Id> ajenos;
        std::vector<Muro> nuevos;
        for (const Id id : llegados)
            if (const auto muro = documento.find(id) ? MuroDe(documento, id) : std::nullopt; muro && muro->ids[0] == id)
                nuevos.push_back(*muro);
        std::ranges::sort(nuevos, {}, [](const Muro &muro) { return muro.ids[0]; });
        for (const Muro &muro : nuevos) {
            bool junto = false;
            for (const Id id : alrededor(muro)) {
                if (llegados.contains(id) || porLlegar.contains(id)) continue;
                junto = true;
                const auto otro = MuroDe(documento, id);
                if (!otro) continue;
                const bool mismaCapa = documento[id].layer == documento[muro.ids[0]].layer;
                if (juntoACierre(muro, *otro) || (!mismaCapa && cierraHueco(*otro, muro)))
                    ajenos.insert(otro->ids[0]);
                else if (!EstaSobre(muro, *otro))
                    cercanos.try_emplace(otro->ids[0], *otro);
                else if (mismaCapa)
                    cercanos.try_emplace(otro->ids[0], *otro), doble = true;
                else // what is on another layer stays for itself
                    ajenos.insert(otro->ids[0]);
            }
            if (junto) pon(vienen, muro);
        }
        if (unidos && !doble) return;
        for (const auto &[id, muro] : cercanos)
            if (!ajenos.contains(id)) pon(estaban, muro);
    }
    // Where another wall ends right beside an opening, a face without length stays at the jamb: so the wall goes on to
    // there when that one goes.
    void remata(const Muro &hueco, int extremo) {
        const auto en = [&](int k) { return ExtremoDe(hueco.caras[k], extremo); };
        std::array<std::optional<Muro>, 2> suyos;
        for (const int k : {0, 1})
            for (const Id id : documento.at(en(k), cerca, CarasLibres))
                if (EnLinea(hueco.caras[k], *CaraDe(documento[id].shape)) && ExtremoEnPunto(en(k), documento[id]))
                    suyos[k] = MuroDe(documento, id);
        if (suyos[0].has_value() == suyos[1].has_value()) return;
        const int k = !suyos[0];
        const Muro antes = *suyos[k];
        const int cual = !EnLinea(hueco.caras[k], antes.caras[0]);
        const int fin = !MismoPunto(antes.caras[cual].start, en(k));
        const Point corte = Pie(antes.caras[cual], ExtremoDe(antes.caras[1 - cual], fin));
        if (MismoPunto(corte, en(k))) return;
        Muro muro = antes, resto = antes;
        ExtremoDe(muro.caras[cual], fin) = ExtremoDe(resto.caras[cual], 1 - fin) = corte;
        resto.caras[1 - cual].start = resto.caras[1 - cual].end = en(1 - k);
        resto.ids = {}, resto.modelo = antes.ids[0];
        AplicaMuros(documento, {antes}, {muro, resto});
    }
    void pon(Planta &planta, const Muro &muro) {
        planta.muros.push_back(muro);
        for (const int extremo : {0, 1}) {
            const auto en = [&](int k) { return ExtremoDe(muro.caras[k], extremo); };
            const Id pilar = muro.cerrado[extremo] ? Id{} : PilarEn(documento, en(0));
            if (pilar && HizoSitio(documento[pilar])) { // one that only lies upon walls parts none
                const Shape contorno = ContornoConRecubrimiento(documento, documento[pilar]);
                Muro hueco = muro;
                for (const int k : {0, 1}) {
                    const auto cortes = curves::intersections(FormaDe(muro.caras[k]), contorno, curves::Extend::First);
                    const auto lejos =
                        std::ranges::max_element(cortes, {}, [&](Point p) { return distance(p, en(k)); });
                    hueco.caras[k] = Entre(muro.caras[k], en(k), lejos == cortes.end() ? en(k) : *lejos);
                }
                planta.huecos.push_back(hueco);
            }
            for (const HuecoMuro &hueco : HuecosEn(documento, muro, extremo))
                planta.huecos.push_back(hueco.sitio);
        }
    }
    // Where an opening comes upon the end of another wall, or such an end to it, its wall is whole.
    void cierraHuecos() {
        const std::vector<Id> ids = enOrden();
        for (const Id id : ids)
            if (documento.find(id)) cierraLosDe(id);
        for (const Id id : ids)
            if (const auto muro = llegado(id); muro && muro->ids[0] == id)
                for (const Id otra : documento.in(caja(*muro), Reach::Crossing, CarasLibres))
                    if (documento.find(otra) && !llegados.contains(otra) && !porLlegar.contains(otra))
                        cierraLosDe(otra);
    }
    void cierraLosDe(Id cara) {
        const auto estorba = [&](const HuecoMuro &hueco) {
            return std::ranges::any_of(documento.in(caja(hueco.sitio), Reach::Crossing, CarasLibres), [&](Id id) {
                const bool ajeno = llegados.contains(id) != llegados.contains(cara) && !porLlegar.contains(id) &&
                                   documento[id].layer == documento[cara].layer;
                const auto muro = ajeno ? MuroDe(documento, id) : std::nullopt;
                return muro && Estorba(documento, *muro, hueco.sitio);
            });
        };
        for (const int extremo : {0, 1}) {
            const auto muro = documento.find(cara) ? MuroDe(documento, cara) : std::nullopt;
            if (!muro) return;
            const std::vector<HuecoMuro> huecos = HuecosEn(documento, *muro, extremo);
            const auto suyo = std::ranges::find_if(huecos, estorba);
            if (suyo == huecos.end()) continue;
            std::unordered_set<Id> ajenas; // those may have a jamb in the same place
            for (const Id id : documento.in(caja(suyo->sitio), Reach::Crossing, CarasLibres))
                if (llegados.contains(id) != llegados.contains(cara)) ajenas.insert(id);
            CierraPorAhora(documento, suyo->mocheta, ajenas);
        }
    }
    Document &documento;
    std::unordered_set<Id> llegados;
    const std::unordered_set<Id> &porLlegar;
    const bool unidos; // by the tool: only what is there twice is left
    const std::vector<EntityPtr> &todosLosPilares;
    bool doble = false;
    Planta estaban, vienen;
    std::vector<EntityPtr> pilares; // that took their place out of walls
    double masAncho = 0;            // of what they took
};

// Those that cover thinner ones come last: what they met has become one with the walls that were there by then.
std::array<std::vector<Id>, 2> encimaDespues(const Document &documento, std::vector<Id> tanda) {
    std::array<std::vector<Id>, 2> partes;
    std::ranges::sort(tanda);
    for (const Id id : tanda) {
        const auto muro = documento.find(id) ? MuroDe(documento, id) : std::nullopt;
        const bool entero = muro && !muro->cerrado[0] && !muro->cerrado[1];
        partes[entero && !MurosTapados(documento, *muro, tanda).empty()].push_back(id);
    }
    return partes;
}

void llegan(Document &documento, const std::vector<Cambio> &cambios, std::vector<Id> nuevas, std::vector<Id> movidos,
            bool unidos) {
    std::vector<EntityPtr> pilares;
    if (!unidos && nuevas.size() + movidos.size() > 2) {
        for (const Id id : documento.all(PilaresTodos))
            pilares.push_back(documento.find(id));
        for (const Cambio &cambio : StepObserver::soFar(documento)) // one that walls have left has forgotten its place
            if (cambio.before && HizoSitio(*cambio.before)) pilares.push_back(cambio.before);
    }
    Undo paso(documento);
    for (std::vector<Id> *estos : {&nuevas, &movidos}) { // both sides of one may look like a row of copies
        if (pilares.empty()) break;
        Llegada(documento, *estos, {}, unidos, pilares).salvaPilares();
        std::erase_if(*estos, [&](Id id) { return !documento.find(id); });
    }
    std::vector<std::vector<Id>> todas{nuevas};
    if (!unidos) todas = Tandas(documento, nuevas);
    todas.push_back(movidos);
    std::unordered_set<Id> faltan(nuevas.begin(), nuevas.end());
    bool dobles = false;
    for (const std::vector<Id> &tanda : todas)
        for (const std::vector<Id> &parte : encimaDespues(documento, tanda)) {
            for (const Id id : parte)
                faltan.erase(id);
            if (parte.empty()) continue;
            const auto llega = [&](const std::vector<Id> &estos) {
                Llegada llegada(documento, estos, faltan, unidos, pilares);
                dobles |= llegada.haz();
                if (!unidos)
                    llegada.tapa(tanda.size() > 2 && &tanda != &todas.back()); // one alone was meant to be there
            };
            unidos ? llega(parte) : UnoTrasOtro(documento, parte, llega);
        }
    if (dobles) QuitaDobles(documento, cambios);
    if (!nuevas.empty()) QuitaEscalones(documento);
    paso.commit();
}

// Each of the two plans is whole: what came joins the walls that both have, and those of either end at it.
void llegaAOtroPlano(Document &documento, const std::vector<Cambio> &cambios, const std::vector<Id> &nuevas,
                     const std::set<LayerId> &dejadas) {
    std::set<LayerId> suyas;
    for (const Id id : nuevas)
        suyas.insert(documento[id].layer);
    const std::array planos{dejadas, CapasDelOtroPlano(documento, dejadas, suyas)};
    const auto oculta = [](Layer &capa) { capa.frozen = true; };
    {
        const Cambiadas otras(documento, planos[1], oculta);
        const Cambiadas unas(documento, planos[0], [](Layer &capa) { capa.frozen |= !capa.locked; });
        llegan(documento, cambios, nuevas, {}, false);
    }
    const Cambiadas propias(documento, suyas, [](Layer &capa) { capa.locked = true; });
    for (const int plano : {0, 1}) {
        const Cambiadas otras(documento, planos[1 - plano], oculta);
        const Cambiadas vistas(documento, planos[plano], [](Layer &capa) {
            if (!capa.locked) capa.frozen = capa.off = false;
        });
        std::set<Id> acaban;
        for (const Id id : nuevas) {
            const auto muro = documento.find(id) ? MuroDe(documento, id) : std::nullopt;
            const auto dentro = [&](Point p) { return ContieneMuro(*muro, p); };
            for (const Id otra :
                 muro ? documento.in(CajaDe(*muro).grown(cerca), Reach::Crossing, CarasLibres) : std::vector<Id>())
                if (planos[plano].contains(documento[otra].layer) &&
                    std::ranges::any_of(ExtremosCara(documento[otra]), dentro))
                    acaban.insert({otra, EntidadEnlazada(documento, documento[otra])->id});
        }
        if (!acaban.empty()) llegan(documento, cambios, {}, {acaban.begin(), acaban.end()}, false);
    }
}

} // namespace

void JuntaMurosLlegados(Document &documento, const std::vector<Cambio> &cambios, const std::vector<Id> &movidos) {
    std::vector<Id> nuevas;
    bool unidos = false;
    const std::unordered_set<Id> suyas(movidos.begin(), movidos.end());
    for (const auto &[antes, ahora, espacio] : cambios)
        if (espacio == documento.space() && EsCaraMuro(ahora ? *ahora : *antes)) {
            if (!antes)
                nuevas.push_back(ahora->id);
            else if (!ahora || documento.find(ahora->id)) // else a short piece, which stands there anew
                unidos |= !suyas.contains(antes->id);
        }
    if (nuevas.size() + movidos.size() > 30000) return; // whole towns go as they are
    std::ranges::sort(nuevas);
    if (!unidos && movidos.empty() && !nuevas.empty()) {
        if (const std::set<LayerId> dejadas = CapasDejadas(documento, nuevas); !dejadas.empty())
            return llegaAOtroPlano(documento, cambios, nuevas, dejadas);
        if (VuelvenMuros(documento, nuevas)) return;
    }
    llegan(documento, cambios, nuevas, movidos, unidos);
}
