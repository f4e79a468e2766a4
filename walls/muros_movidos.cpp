/*
 * Carries walls that an edit has moved as whole pieces: it frees them from the corners they leave
 * and joins them to what stands where they arrive. The constructor of Mudanza sorts the changes
 * into created, touched and moved faces. Then haz puts the touched shapes back, adds the pieces,
 * openings and covered walls that must follow, and runs mueve with the pillars out of the way.
 * There a ready plan is applied, or whole walls are taken out and put in, or faces are stretched
 * in place. These steps share tocadas and movidos; sueltas and finales hold positions in movidos,
 * so nothing may be erased from it after suelta.
 */
#include "muros_movidos.h"

#include "acaban_en_movido.h"
#include "adosados.h"
#include "ajustes.h"
#include "caras_muro.h"
#include "document/editing.h"
#include "finales_movidos.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "mudanza_recta.h"
#include "muros.h"
#include "muros_idos.h"
#include "ocultos.h"
#include "piezas.h"
#include "recubrimiento.h"
#include "tapados.h"

#include <functional>
#include <set>
#include <unordered_map>

using namespace engine;

namespace {

using Cambio = StepObserver::Touched;

// A pair of linked faces and the step from their former place to the new one. Both ids must be in
// tocadas as well: saca takes the former faces from there, and mueve counts on it to tell whole
// walls from stretched ones.
struct Movido {
    std::array<Id, 2> caras;
    Transform paso;
};
// The wall is kept as a position in movidos and not by its ids, because saca may give it new faces
// between suelta, which notes the end, and the pass that joins it.
struct Union {
    std::size_t movido;
    int extremo;
    bool cortada = false; // for a corner with walls that stay
};

// How a face was carried from one place to another; none when its length changed too.
std::optional<Transform> pasoDe(const Cara &antes, const Cara &ahora) {
    if (Largo(antes) < cerca || std::abs(Largo(antes) - Largo(ahora)) > cerca ||
        std::abs(antes.radio - ahora.radio) > cerca)
        return {};
    // The turn comes first, about the old start, and then the shift. A face from (0,0)-(4,0) to
    // (2,1)-(2,5) turns by 90 degrees and shifts by (2,1): its end goes to (0,4) and then to
    // (2,5), which agrees, so the step holds.
    const double giro = angle(ahora.start, ahora.end) - angle(antes.start, antes.end);
    const Transform paso = Transform::move(ahora.start - antes.start) * Transform::rotate(antes.start, giro);
    return distance(paso(antes.end), ahora.end) < cerca ? std::optional(paso) : std::nullopt;
}

// About which point it turns; none: it only moves.
std::optional<Point> centroDe(const Transform &paso, Point p) {
    const double giro = angle({}, paso.direction({1, 0}));
    const Point va = paso(p) - p;
    // The tangent below is a divisor, so turns of nearly nothing or of a full circle must leave
    // here.
    if (std::abs(std::sin(giro / 2)) < 1e-6) return {};
    // The centre lies on the perpendicular through the middle of the way that p goes. For a
    // quarter turn that takes (1,0) to (0,1), the way is (-1,1) and its middle (0.5,0.5); adding
    // (-1,-1) * 0.5 gives (0,0).
    return p + va * 0.5 + Point{-va.y, va.x} * (0.5 / std::tan(giro / 2));
}

// An end that was cut askew for the corner where it was.
void cuadra(Document &documento, const Muro &muro, int extremo) {
    // The end of the first face is taken as right and its foot on the second one becomes the other
    // end, so that the end is square again. Only the second face changes.
    Cara segunda = muro.caras[1];
    ExtremoDe(segunda, extremo) = Pie(segunda, ExtremoDe(muro.caras[0], extremo));
    documento.change(muro.ids[1], [&](Entity &e) { e.shape = FormaDe(segunda); });
}

// The constructor sees the document as the edit left it, while haz starts by putting the touched
// walls back. Tests that ask the document therefore belong to one half or the other; vaCon fits
// both, since it compares only the two states kept with each change.
class Mudanza {
public:
    Mudanza(Document &d, const std::vector<Cambio> &cambios, const std::set<LayerId> &a) : documento(d), aparte(a) {
        // This pass has to be complete before the next one, since esOtraPieza looks through all of
        // creadas and correSuHueco through all of mochetas. A jamb that was erased counts here
        // too, by its former line.
        for (const Cambio &cambio : cambios)
            if (!cambio.before)
                creadas.insert(cambio.after->id);
            else if (EsMocheta(*cambio.before) && cambio.before->as<Line>())
                mochetas.push_back(*cambio.before->as<Line>());
        // These join creadas only after the loop. Added at once, they would be found by
        // esOtraPieza for later changes, and the outcome would hang on the order of the changes.
        std::vector<Id> otras;
        for (const Cambio &cambio : cambios)
            if (cambio.before && cambio.after && cambio.space == documento.space() && CaraDe(cambio.before->shape) &&
                !estaIgual(cambio)) {
                if (esOtraPieza(cambio) || correSuHueco(cambio))
                    otras.push_back(cambio.after->id);
                else
                    tocadas.emplace(cambio.after->id, cambio);
            }
        creadas.insert(otras.begin(), otras.end());
        for (const auto &[id, cambio] : tocadas)
            if (const EntityPtr otra = EsCaraMuro(*cambio.after) ? EntidadEnlazada(documento, *cambio.after) : nullptr;
                otra && id < otra->id && tocadas.contains(otra->id)) {
                const Cambio &suya = tocadas.at(otra->id);
                // A face that was stretched or has no length gives no step, so its partner may
                // give it instead. Both faces are then checked against that step, which keeps a
                // wall with one stretched face out of movidos.
                auto paso = pasoDe(*CaraDe(cambio.before->shape), *CaraDe(cambio.after->shape));
                if (!paso) paso = pasoDe(*CaraDe(suya.before->shape), *CaraDe(suya.after->shape)); // that of a step
                // A step that leaves both ends where they were is no move.
                const auto queda = [&](Point aqui) { return distance((*paso)(aqui), aqui) < cerca; };
                if (paso && vaCon(id, *paso) && vaCon(otra->id, *paso) &&
                    !(queda(PrimerExtremoCara(*cambio.before)) && queda(SegundoExtremoCara(*cambio.before))))
                    movidos.push_back({{id, otra->id}, *paso});
            }
        // The map behind tocadas has no fixed order, and the first moved wall later sets the
        // common step, so the order is settled by id.
        std::ranges::sort(movidos, {}, [](const Movido &movido) { return movido.caras[0]; });
        if (!movidos.empty() && movidos.size() <= 1000) leeUnidas();
        // Walls that the tool has already joined at a parted wall drop out, together with those of
        // which only another piece was joined. They stay in tocadas, so they still get their new
        // shape as touched faces.
        std::erase_if(movidos, [&](const Movido &movido) {
            const auto unida = [&](Id id) { return unidas.contains(id); };
            return unida(movido.caras[0]) ||
                   (!unidas.empty() && std::ranges::any_of(PiezasDelMuro(documento, movido.caras[0]), unida));
        });
    }

    void haz() {
        // Changed jambs are reason enough to go on without a moved wall, since conSusHuecos may
        // find one by them.
        if ((movidos.empty() && mochetas.empty()) || movidos.size() > 1000) return; // whole plans go as they are
        Undo paso(documento);
        // Neighbours that stayed are still at the old corners, so the document can tell what met
        // what only while the moved faces are back there too.
        for (const auto &[id, cambio] : tocadas) // as before the move
            pon(id, cambio.before->shape);
        if (movidos.empty()) conSusHuecos();
        if (movidos.empty()) return;
        conSusPiezas();
        conLosTapados();
        cierraEnEsquinas();
        // Each pillar wraps the work so far in one more call, and the last one is called first.
        // The inner obra must be captured by copy: by reference the function would call itself
        // without end.
        std::function<void()> obra = [&] { mueve(); };
        std::ranges::copy(pilaresAlFinal(), std::back_inserter(estorban));
        for (const Point pilar : estorban)
            obra = [&, pilar, obra] { RetiraPilares(documento, {}, Box(pilar, pilar), obra); };
        obra();
        paso.commit();
    }
    // Reads movidos anew each time, so after saca it also gives the ids of faces that were put in
    // afresh.
    std::vector<Id> ids() const {
        std::vector<Id> caras;
        for (const Movido &movido : movidos)
            caras.insert(caras.end(), movido.caras.begin(), movido.caras.end());
        return caras;
    }
    bool estanUnidos() const { return unidos; }

private:
    // An opening was closed and cut again: the piece on one side of it is the one on the other side now, and where it
    // was stands a new one.
    bool esOtraPieza(const Cambio &cambio) const {
        // Say a wall from 0 to 10 had pieces 0-2 and 3-10, and the first is now 9-10 beside a new
        // one at 0-8. Both old ends, 0 and 2, are far from 9-10 and the new piece reaches them, so
        // this is not a move of the first piece.
        const Cara antes = *CaraDe(cambio.before->shape), ahora = *CaraDe(cambio.after->shape);
        const auto lejos = [&](Point p) { return curves::nearest(cambio.after->shape, p)->distance > cerca; };
        if (!EsCaraMuro(*cambio.after) || !EnLinea(antes, ahora) || !lejos(antes.start) || !lejos(antes.end))
            return false;
        return std::ranges::any_of(creadas, [&](Id id) {
            const EntityPtr nueva = documento.find(id);
            return nueva && EsCaraMuro(*nueva) && EnLinea(antes, *CaraDe(nueva->shape)) &&
                   (curves::nearest(nueva->shape, antes.start)->distance < cerca ||
                    curves::nearest(nueva->shape, antes.end)->distance < cerca);
        });
    }
    static bool estaIgual(const Cambio &cambio) { // its opening was closed and cut again
        // Only kind and end points are compared. Such a face stays out of tocadas, and so counts
        // neither as moved nor as stretched.
        return EsCaraMuro(*cambio.after) && cambio.before->kind() == cambio.after->kind() &&
               MismoPunto(PrimerExtremoCara(*cambio.before), PrimerExtremoCara(*cambio.after)) &&
               MismoPunto(SegundoExtremoCara(*cambio.before), SegundoExtremoCara(*cambio.after));
    }
    // Only its opening has gone elsewhere: at the other end nothing has changed.
    bool correSuHueco(const Cambio &cambio) const {
        const Cara antes = *CaraDe(cambio.before->shape), ahora = *CaraDe(cambio.after->shape);
        // Exactly one end may have moved. With the start fixed, the index below is 1 and picks the
        // old end; otherwise it picks the old start. A face 0-2 that is now 0-3 passes when a
        // changed jamb used to stand at 2.
        const bool fijo = MismoPunto(antes.start, ahora.start);
        const auto acaba = [&](const Line &mocheta) {
            const Point p = ExtremoDe(antes, fijo);
            return MismoPunto(mocheta.start, p) || MismoPunto(mocheta.end, p);
        };
        return fijo != MismoPunto(antes.end, ahora.end) && EsCaraMuro(*cambio.after) && EnLinea(antes, ahora) &&
               std::min(Largo(antes), Largo(ahora)) > cerca && std::ranges::any_of(mochetas, acaba);
    }
    // Where the tool has parted a wall, with another one between its pieces, all that ends at the new piece is joined.
    void leeUnidas() {
        for (const Id nueva : creadas) {
            const auto cara = documento.find(nueva) ? CaraDe(documento[nueva].shape) : std::nullopt;
            if (!cara || !EsCaraMuro(documento[nueva])) continue;
            // Whether some face other than the new one, but in its line, ends at p.
            const auto otraPieza = [&](Point p) {
                return std::ranges::any_of(documento.at(p, cerca, CarasTodas), [&](Id id) {
                    return id != nueva && EnLinea(*cara, *CaraDe(documento[id].shape)) &&
                           ExtremoEnPunto(p, documento[id]);
                });
            };
            std::vector<Id> suyas;
            bool parte = false;
            // A new face ends at (4,0), where a partition's face ends too, and that one's partner
            // ends at (4.2,0). If another face in the line of the new one ends there, the
            // partition stands between two pieces of one wall, and the faces found at both ends of
            // the new one count as joined, with their partners.
            for (const Point p : {cara->start, cara->end})
                for (const Id id : documento.at(p, cerca, CarasTodas)) {
                    const auto extremo = ExtremoEnPunto(p, documento[id]);
                    const EntityPtr otra = extremo ? EntidadEnlazada(documento, documento[id]) : nullptr;
                    if (!otra) continue;
                    suyas.insert(suyas.end(), {id, otra->id});
                    parte |= otraPieza(*extremo ? SegundoExtremoCara(*otra) : PrimerExtremoCara(*otra));
                }
            if (parte) unidas.insert(suyas.begin(), suyas.end());
        }
    }
    bool seVa(Id cara) const {
        return std::ranges::any_of(movidos, [&](const Movido &m) { return std::ranges::count(m.caras, cara) > 0; });
    }
    // Compares the states kept with the change and not the document, so it holds whether or not
    // the shapes have been put back. A face added by vanTambien has equal states and passes only
    // for a step that leaves it in place.
    bool vaCon(Id cara, const Transform &paso) const {
        const auto suya = tocadas.find(cara);
        if (suya == tocadas.end()) return false;
        const Entity &antes = *suya->second.before, &ahora = *suya->second.after;
        return distance(paso(PrimerExtremoCara(antes)), PrimerExtremoCara(ahora)) < cerca &&
               distance(paso(SegundoExtremoCara(antes)), SegundoExtremoCara(ahora)) < cerca;
    }
    // Pillars in which walls ended that go away, and from which nothing else does.
    std::vector<Point> pilaresAlFinal() const {
        std::set<Id> vistos;
        std::vector<Point> hallados;
        for (const Movido &movido : movidos)
            for (const Id id : documento.in(documento.box(documento[movido.caras[0]]).grown(1 / MetrosPorUnidad()),
                                            Reach::Crossing, PilaresTodos)) {
                const Entity &pilar = documento[id];
                if (!vistos.insert(id).second || !OcupaSitio(pilar)) continue;
                // A pillar counts when at least one stretch under it begins at a leaving face and
                // has no face at its far end, and when no other touched face meets any of its
                // stretches. One that is walked through or shared stays.
                bool alguno = false, solos = true;
                for (const Line &tramo : TomadoPor(pilar)) {
                    const std::vector<Id> sigue = documento.at(tramo.end, cerca, CarasTodas);
                    for (const Id cara : documento.at(tramo.start, cerca, CarasTodas))
                        if (tocadas.contains(cara)) (sigue.empty() && seVa(cara) ? alguno = true : solos = false);
                    solos &= std::ranges::none_of(sigue, [&](Id cara) { return tocadas.contains(cara); });
                }
                if (alguno && solos) hallados.push_back(pilar.as<Insert>()->position);
            }
        return hallados;
    }
    // Whether an opening beside it has become wider or narrower: one of its jambs went along alone.
    bool ensancha(Id cara) const {
        // A jamb that was touched while its partner was not means that the gap has changed its
        // width.
        const auto sola = [&](Id mocheta) {
            const EntityPtr otra = EntidadEnlazada(documento, documento[mocheta]);
            return tocadas.contains(mocheta) && otra && !tocadas.contains(otra->id);
        };
        return std::ranges::any_of(ExtremosCara(documento[cara]), [&](Point p) {
            return std::ranges::any_of(documento.at(p, cerca, MochetasTodas), sola);
        });
    }
    void vanTambien(const std::array<Id, 2> &caras) { // though nobody has touched them
        // Before and after are the same entity here, in the former place. The entry is needed
        // because tocadas must know each moved face; where it goes is told by the step in movidos
        // alone.
        for (const Id cara : caras)
            tocadas.emplace(cara, Cambio{documento.find(cara), documento.find(cara), documento.space()});
    }
    // One that is all doors and windows has no face with a length: it goes with their jambs, when all of them do.
    void conSusHuecos() {
        // New walls are gathered apart, since vanTambien adds to tocadas and must not do so while
        // the loop is walking through it.
        std::vector<Movido> puntos;
        for (const auto &[id, cambio] : tocadas) {
            const auto paso = EsMocheta(*cambio.before)
                                  ? pasoDe(*CaraDe(cambio.before->shape), *CaraDe(cambio.after->shape))
                                  : std::nullopt;
            for (const Id cara :
                 paso ? documento.at(PrimerExtremoCara(*cambio.before), cerca, CarasTodas) : std::vector<Id>()) {
                const auto muro = MuroDe(documento, cara);
                if (!muro || !AcabaEn(*muro, *cambio.before->as<Line>())) continue;
                const auto vienen = [&](Point p) {
                    return std::ranges::all_of(documento.at(p, cerca, MochetasTodas),
                                               [&](Id otra) { return vaCon(otra, *paso); });
                };
                // One wall with a real length, or one jamb at it that does not follow the same
                // step, ends the search with movidos still empty, and haz then stops.
                if (std::max(Largo(muro->caras[0]), Largo(muro->caras[1])) > cerca || !vienen(muro->caras[0].start))
                    return;
                if (std::ranges::none_of(puntos, [&](const Movido &uno) { return uno.caras == muro->ids; }))
                    puntos.push_back({muro->ids, *paso});
            }
        }
        for (const Movido &punto : puntos)
            vanTambien(punto.caras);
        movidos = std::move(puntos);
        std::ranges::sort(movidos, {}, [](const Movido &movido) { return movido.caras[0]; });
    }
    // A wall goes whole: with its pieces behind doors and windows, and so with these. Unless one of them is stretched.
    void conSusPiezas() {
        // The bound is fixed beforehand, so pieces added here are not searched again. Entries are
        // reached by position because push_back may move the whole vector.
        for (std::size_t i = 0, elegidos = movidos.size(); i < elegidos; ++i) {
            const std::vector<Id> piezas = PiezasDelMuro(documento, movidos[i].caras[0]);
            for (const Id id : piezas) // a mere point, beside a door at a corner
                if (const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
                    otra && !seVa(id) && vaCon(id, movidos[i].paso) && vaCon(otra->id, movidos[i].paso))
                    movidos.push_back({{id, otra->id}, movidos[i].paso});
            // A piece that is new, or touched without going along, means that this wall was
            // stretched. Its untouched pieces then stay where they are.
            const auto cambia = [&](Id id) { return creadas.contains(id) || (tocadas.contains(id) && !seVa(id)); };
            if (std::ranges::any_of(piezas, cambia) || ensancha(movidos[i].caras[0])) continue;
            for (const Id id : piezas) {
                const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
                if (!otra || tocadas.contains(id) || tocadas.contains(otra->id)) continue;
                vanTambien({id, otra->id});
                movidos.push_back({{id, otra->id}, movidos[i].paso});
            }
        }
    }
    void conLosTapados() {
        // The pointers lead into movidos, so the covered walls wait in tapados until the loop is
        // done; adding them at once could leave the pointers dangling.
        std::map<Id, const Movido *> suyos;
        for (const Movido &movido : movidos)
            for (const Id cara : movido.caras)
                suyos[cara] = &movido;
        std::vector<Movido> tapados;
        for (const auto &[muro, pilar, lados] : BajoPilares(documento, ids())) {
            estorban.push_back(documento[pilar].as<Insert>()->position);
            // The pillar is noted even when its wall was already touched, for it stands in the way
            // all the same; only the wall is not added twice.
            if (tocadas.contains(muro.ids[0]) || tocadas.contains(muro.ids[1])) continue;
            vanTambien(muro.ids);
            tapados.push_back({muro.ids, suyos[lados[0]]->paso});
        }
        std::ranges::move(tapados, std::back_inserter(movidos));
    }
    // A door right at a corner leaves its wall no length there that could meet others: it is put in again at the end.
    void cierraEnEsquinas() {
        for (const Movido &movido : movidos) {
            const auto muro = documento.find(movido.caras[0]) ? MuroDe(documento, movido.caras[0]) : std::nullopt;
            if (!muro || std::max(Largo(muro->caras[0]), Largo(muro->caras[1])) > cerca) continue;
            for (const HuecoMuro &hueco : HuecosEn(documento, *muro, 0)) {
                // What stands in the gap is looked up by the jamb, so this must come before the
                // gap is closed. It is then moved straight to where the wall will be.
                const std::vector<Id> aberturas = AberturasEntre(documento, {hueco.mocheta}); // that are still there
                UneTrasBorrar(documento, hueco.mocheta);
                editing::transform(documento, aberturas, movido.paso);
            }
        }
        olvidaIdos();
    }
    // Later steps look faces up by id without asking whether they exist, so this follows the steps
    // that may remove some. It shifts positions in movidos and must therefore run before suelta
    // stores any.
    void olvidaIdos() {
        const auto falta = [&](Id id) { return !documento.find(id); };
        std::erase_if(tocadas, [&](const auto &tocada) { return falta(tocada.first); });
        std::erase_if(movidos, [&](const Movido &movido) { return falta(movido.caras[0]); });
    }
    void mueve() {
        // Three moved walls need exactly six touched wall faces. A seventh belongs to a wall that
        // was stretched or went otherwise, and then no wall is taken out whole.
        enteros = 2 * movidos.size() == std::size_t(std::ranges::count_if(tocadas, [](const auto &tocada) {
                      return EsCaraMuro(*tocada.second.after);
                  }));
        std::optional<PlanMudanza> plan;
        if (enteros) {
            // The step is straightened first, because closing the openings and the plan both work
            // with avance.
            endereza();
            cierraPegados();
            olvidaIdos();
            plan = PlaneaMudanza(documento, ids(), avance(), aparte);
            olvidaIdos();
        }
        if (enteros && !plan) {
            // Without a plan, the walls that end at a moved one are found and freed while
            // everything still stands in its former place.
            llevados = AcabanEnMovido(documento, ids(), avance(), aparte);
            adosados = ApartaAdosados(documento, llevados);
            esquinas = SueltaEnfrentados(documento, llevados);
            olvidaIdos(); // pieces that were parted only by what has let go
        }
        for (std::size_t i = 0; i < movidos.size(); ++i)
            for (const int extremo : {0, 1})
                suelta({i, extremo});
        // Needs finales, which suelta has just filled, and the old positions, so it stands between
        // the two.
        const auto huecos = huecosEntreMovidos();
        if (plan)
            AplicaMuros(documento, plan->antes, plan->despues);
        else if (enteros)
            saca();
        for (const auto &[id, cambio] : tocadas)
            if (!seVa(id)) pon(id, cambio.after->shape);
        // The step is applied to the shape as it is now, since suelta may have changed the end,
        // and since faces added by vanTambien have no new shape of their own.
        for (const Movido &movido : movidos)
            for (const Id id : movido.caras)
                if (const EntityPtr cara = enteros ? nullptr : documento.find(id))
                    pon(id, curves::transformed(cara->shape, movido.paso));
        for (const auto &[ids, movido] : huecos)
            editing::transform(documento, ids, movidos[movido].paso);
        // A plan already holds the finished walls, joints included, so nothing below is needed.
        unidos = plan.has_value();
        if (unidos) return;
        std::vector<Id> todas = ids();
        std::ranges::sort(todas);
        // An end is joined only where a staying wall is near, none ends there in the same way, and
        // no glazed gap meets it. CierraTapados comes last and so runs only for ends that pass the
        // other tests.
        for (const Union &fin : sueltas)
            if (const auto muro = MuroDe(documento, movidos[fin.movido].caras[0]);
                muro && hayOtros(*muro, fin.extremo) && !acabaOtroIgual(*muro, fin.extremo) &&
                !llegaAHueco(*muro, fin.extremo) && !CierraTapados(documento, *muro, todas)) {
                if (fin.cortada) cuadra(documento, *muro, fin.extremo);
                PreparaHuecos(documento, *muro); // as for one that is drawn there
                RehaceUniones(documento, muro->ids[0], fin.extremo);
            }
        for (const auto &[cara, extremo] : esquinas)
            if (documento.find(cara)) RehaceUniones(documento, cara, extremo);
        VuelvenAdosados(documento, adosados);
    }
    bool hayOtros(const Muro &muro, int extremo) const { // at that end, that were there
        const auto &[a, b] = muro.caras;
        // The search box spans both face ends and is widened by the wall's own thickness; one face
        // that does not move is enough.
        const Box fin = extremo ? Box(a.end, b.end) : Box(a.start, b.start);
        return !std::ranges::all_of(documento.in(fin.grown(GruesoDe(muro)), Reach::Crossing, CarasTodas),
                                    [&](Id id) { return seVa(id); });
    }
    // One that was there ends in the same place, and the joint is made.
    bool acabaOtroIgual(const Muro &muro, int extremo) const {
        const std::array fines = FinalDe(muro, extremo);
        // Tells whether the other wall lies on the same side of the shared end. For a wall along
        // +x that ends at 10, one from 10 back to 4 gives -6 * -1 = 6 and counts; one from 10 on
        // to 16 gives -6 and does not.
        const auto dentro = [&](const Cara &cara, int hacia) {
            return dot(ExtremoDe(cara, 1 - hacia) - ExtremoDe(cara, hacia), Direccion(muro)) * (extremo ? -1 : 1) >
                   cerca;
        };
        return !muro.caras[0].radio && std::ranges::any_of(documento.at(fines[0], cerca, CarasLibres), [&](Id id) {
            const auto suyo = ExtremoEnPunto(fines[0], documento[id]);
            const auto otro = suyo && !seVa(id) ? MuroDe(documento, id) : std::nullopt;
            return otro && AcabaEn(*otro, {fines[0], fines[1]}) && dentro(*CaraDe(documento[id].shape), *suyo);
        });
    }
    // It ends at the next one in its line and at a partition that is all glass, of which nothing is left to join.
    bool llegaAHueco(const Muro &muro, int extremo) const {
        const auto otras = [&](Point p) {
            std::vector<Id> caras = documento.at(p, cerca, CarasLibres);
            std::erase_if(caras, [&](Id id) { return seVa(id) || !ExtremoEnPunto(p, documento[id]); });
            return caras;
        };
        const auto [una, otra] = FinalDe(muro, extremo);
        const auto esPunto = [&](Id id) { return Largo(*CaraDe(documento[id].shape)) < cerca; };
        const auto enPunto = [&](Point p) {
            // A face of no length with a jamb beside it is what remains of a wall that is all
            // opening. One side of the end is enough, provided that staying faces end at both.
            return !documento.at(p, cerca, MochetasLibres).empty() && std::ranges::any_of(otras(p), esPunto);
        };
        return !otras(una).empty() && !otras(otra).empty() && (enPunto(una) || enPunto(otra));
    }
    // A wing that turns about a point of the wall at which it ends still ends there, with all of its walls; so does one
    // that would come out a little behind that wall, and one that is moved across itself along a slanted one.
    void sigueEnSuMuro(const Movido &movido, int extremo, std::map<Id, Shape> &adonde) const {
        const auto muro = MuroDe(documento, movido.caras[0]);
        if (!muro || muro->cerrado[extremo] || muro->caras[0].radio) return;
        const auto [una, otra] = FinalDe(*muro, extremo);
        // The line across the old end stands for the face of the wall it met. The document still
        // holds the old place here, while adonde holds the new one.
        const Cara eje{una, otra};
        const double ancho = Largo(eje);
        if (ancho < cerca) return;
        const auto centro = centroDe(movido.paso, una);
        const bool deTraves = !centro && VaDeTraves(*muro, movido.paso(una) - una);
        double sale = 0;
        const auto llega = [&](Point p) { // that wall, which is open where others end at it
            return std::ranges::any_of(documento.in(Box(p, p).grown(ancho), Reach::Crossing, CarasTodas), [&](Id id) {
                const Cara cara = *CaraDe(documento[id].shape);
                const EntityPtr pareja = EnLinea(cara, eje) ? EntidadEnlazada(documento, documento[id]) : nullptr;
                if (!pareja || tocadas.contains(id)) return false;
                const Cara detras = *CaraDe(pareja->shape);
                // Between the two faces these distances add up to the thickness: 0.05 + 0.15 in a
                // wall of 0.2. A point 0.1 outside gives 0.1 + 0.3, so the sum shows whether the
                // centre lies within the wall.
                const auto junto = [&](Point q) { return distance(Pie(cara, q), q) + distance(q, Pie(detras, q)); };
                const double grueso = distance(Pie(cara, p), Pie(detras, p));
                // Three cases pull the end back to that wall: the turn is about a point in it, a
                // move across leaves the end short, or the end comes out behind by less than half
                // a metre. In metres, with a wall of 0.2, an overshoot of 0.45 is drawn back and
                // one of 0.8 is not.
                return (centro && junto(*centro) < grueso + Rendija()) || (deTraves && sale < -cerca) ||
                       (sale > grueso && sale < grueso + 0.5 / MetrosPorUnidad());
            });
        };
        std::array<Cara, 2> caras;
        for (const int k : {0, 1}) {
            caras[k] = *CaraDe(adonde.at(muro->ids[k]));
            // The step may have swapped start and end of a face, and the end to be fitted is then
            // the opposite one.
            const bool alReves = MismoPunto(movido.paso(muro->caras[k].start), caras[k].end);
            Point &fin = ExtremoDe(caras[k], extremo != int(alReves));
            const Point rumbo = RumboEn(caras[k], fin);
            const auto corte = SeCruzan(rumbo, RumboEn(eje, una)) ? CorteCaras(caras[k], eje, fin) : std::nullopt;
            // Positive when the end goes beyond the old line, negative when it falls short. It
            // must be set before llega is called, which reads it.
            if (corte) sale = dot(fin - *corte, rumbo) * (extremo != int(alReves) ? 1 : -1);
            if (!corte || !llega(*corte)) return;
            fin = *corte;
            // After the cut the face must still run the same way with some length; otherwise the
            // wall keeps its plain moved shape.
            if (dot(caras[k].end - caras[k].start, rumbo) < cerca) return;
        }
        // Written only when both faces have passed, so that a wall is never fitted on one side
        // alone.
        for (const int k : {0, 1})
            adonde[muro->ids[k]] = FormaDe(caras[k]);
    }
    // A slanted wall that follows one piece of the wall at which it ended comes to it a little farther along: so far
    // that piece goes on.
    void llegaASuEsquina(const FinalLlevado &llevado, std::map<Id, Shape> &adonde) const {
        const std::array esquina = FinalDe(*MuroDe(documento, llevado.cara), llevado.extremo);
        // What remains of the way once the common step is taken off. With a step of (0,500), an
        // end that goes from (1000,0) to (1200,500) leaves (200,0), and the piece is lengthened by
        // that.
        const Point alLado = llevado.hasta[0] - esquina[0] - avance();
        if (length(alLado) < cerca) return;
        const auto enEsquina = [&](const std::array<Point, 2> &fin) {
            return std::ranges::any_of(fin,
                                       [&](Point p) { return MismoPunto(p, esquina[0]) || MismoPunto(p, esquina[1]); });
        };
        std::vector<std::pair<std::array<Id, 2>, int>> piezas;
        for (const Movido &movido : movidos)
            if (const auto muro = MuroDe(documento, movido.caras[0]); muro && !muro->caras[0].radio)
                for (const int extremo : {0, 1})
                    if (enEsquina(FinalDe(*muro, extremo))) piezas.emplace_back(muro->ids, extremo);
        // With two pieces at the corner it would not be clear which one has to go on, and with
        // none there is nothing to lengthen.
        if (piezas.size() != 1) return;
        for (const Id id : piezas[0].first)
            if (Line *cara = std::get_if<Line>(&adonde.at(id))) {
                Point &fin = ExtremoDe(*cara, piezas[0].second);
                fin = fin + alLado;
            }
    }
    Point avance() const { // of all of them, without a turn
        // Needs at least one moved wall. When the first one turns, or another would take this
        // point elsewhere, the result is zero, which the callers here read as no common step.
        const Point aqui = PrimerExtremoCara(documento[movidos[0].caras[0]]), va = movidos[0].paso(aqui) - aqui;
        const auto igual = [&](const Movido &movido) { return MismoPunto(movido.paso(aqui), aqui + va); };
        return !centroDe(movidos[0].paso, aqui) && std::ranges::all_of(movidos, igual) ? va : Point{};
    }
    // Across a slanted wall the step was typed in whole millimetres, and leads a little along it, too.
    void endereza() {
        const auto primero = movidos.empty() ? std::nullopt : MuroDe(documento, movidos[0].caras[0]);
        if (!primero) return;
        const Point va = avance(), rumbo = Direccion(*primero);
        // The part of the step along the wall is taken away. For direction (0.6,0.8) and step
        // (80,-61) it is -0.8, and the step becomes (80.48,-60.36), which is square to the wall.
        const double sobra = dot(va, rumbo);
        const auto deTraves = [&](const Movido &movido) {
            const auto muro = MuroDe(documento, movido.caras[0]);
            return muro && VanJuntos(Direccion(*muro), rumbo) && VaDeTraves(*muro, va);
        };
        const auto mocheta = [](const auto &tocada) { return EsMocheta(*tocada.second.after); };
        // Touched jambs rule this out: they are put at the place the edit gave them, which a
        // trimmed step would no longer match.
        if (sobra == 0 || !std::ranges::all_of(movidos, deTraves) || std::ranges::any_of(tocadas, mocheta)) return;
        for (Movido &movido : movidos)
            movido.paso = Transform::move(va - rumbo * sobra);
    }
    // An opening right beside one that goes across leaves nothing of its own wall there that could follow.
    void cierraPegados() {
        const Point va = avance();
        for (const Id id : ids()) {
            const auto muro = length(va) < cerca ? std::nullopt : MuroDe(documento, id);
            if (!muro || muro->caras[0].radio || !VaDeTraves(*muro, va)) continue;
            const auto alli = [&](Point p) {
                return std::ranges::any_of(documento.at(p, cerca, CarasLibres), [&](Id cara) {
                    return tocadas.contains(cara) &&
                           EnLinea(*CaraDe(documento[cara].shape), *CaraDe(documento[id].shape));
                });
            };
            // Looks for an untouched jamb that lies along the moving face, with touched faces in
            // that line at both of its ends: it belongs to an opening in the wall that crosses
            // here.
            for (const Id mocheta : documento.in(documento.box(documento[id]), Reach::Crossing, MochetasLibres))
                if (const EntityPtr una = tocadas.contains(mocheta) ? nullptr : documento.find(mocheta);
                    una && alli(una->as<Line>()->start) && alli(una->as<Line>()->end))
                    CierraPorAhora(documento, mocheta);
        }
    }
    // They leave as if they were erased, and come as if they were copied there.
    void saca() {
        std::map<Id, Shape> adonde;
        // Every new shape is worked out before any is adjusted, since llegaASuEsquina may change
        // the face of a wall other than its own.
        for (const Movido &movido : movidos)
            for (const Id id : movido.caras)
                adonde[id] = curves::transformed(documento[id].shape, movido.paso);
        for (const Movido &movido : movidos)
            for (const int extremo : {0, 1})
                sigueEnSuMuro(movido, extremo, adonde);
        for (const FinalLlevado &llevado : llevados)
            if (!std::ranges::count(esquinas, std::pair(llevado.cara, llevado.extremo)))
                llegaASuEsquina(llevado, adonde);
        // All that reads the old corners has to be done by now. The ends that LlevaFinales gives
        // back are joined later with the rest of esquinas.
        SacaMuros(documento, ids(), adonde);
        std::ranges::copy(LlevaFinales(documento, llevados, ids()), std::back_inserter(esquinas));
        for (Movido &movido : movidos) { // a short piece that went with another one
            if (documento.find(movido.caras[0])) continue;
            // Built from the former entities in tocadas, so all but the shape is kept. The new
            // shape is found under the old id, and only then are the ids replaced.
            std::array nuevas{*tocadas.at(movido.caras[0]).before, *tocadas.at(movido.caras[1]).before};
            for (Entity &cara : nuevas)
                cara.shape = adonde.at(cara.id);
            movido.caras = AnadeCaras(documento, nuevas);
        }
    }
    struct Hueco {
        std::vector<Id> ids; // its jambs, and what stands between them
        std::size_t movido;
    };
    // Gaps that stayed where they were, while the wall went away on both sides of them.
    std::vector<Hueco> huecosEntreMovidos() const {
        std::vector<Hueco> huecos;
        for (const auto &[mocheta, movido] : finales) {
            const EntityPtr otra = EntidadEnlazada(documento, documento[mocheta]);
            // Each pair is taken once, at its lower id, and only if the walls on both sides have
            // gone.
            const auto suyo = otra && mocheta < otra->id ? finales.find(otra->id) : finales.end();
            if (suyo == finales.end()) continue;
            const Point aqui = otra->as<Line>()->start;
            // If the two walls would carry the gap to different places, it follows neither.
            if (distance(movidos[movido].paso(aqui), movidos[suyo->second].paso(aqui)) > cerca) continue;
            huecos.push_back({AberturasEntre(documento, {mocheta}), movido});
            huecos.back().ids.insert(huecos.back().ids.end(), {mocheta, otra->id});
        }
        return huecos;
    }
    void pon(Id id, const Shape &forma) {
        documento.change(id, [&](Entity &e) { e.shape = forma; });
    }
    // Walls that end at a corner of that end, and which end of theirs it is; those that stay, or those that move.
    std::vector<std::pair<Id, int>> vecinos(const std::array<EntityPtr, 2> &caras, int extremo, bool seMueven) const {
        std::vector<std::pair<Id, int>> hallados;
        for (const EntityPtr &cara : caras) {
            const Point esquina = extremo ? SegundoExtremoCara(*cara) : PrimerExtremoCara(*cara);
            // Touched faces count as moving here, even those that are merely stretched. The two
            // faces of the wall itself are left out.
            for (const Id id : documento.at(esquina, cerca, CarasTodas))
                if (const auto suyo = ExtremoEnPunto(esquina, documento[id]);
                    suyo && id != caras[0]->id && id != caras[1]->id && tocadas.contains(id) == seMueven)
                    hallados.emplace_back(id, *suyo);
        }
        return hallados;
    }
    void suelta(Union fin) {
        const auto muro = MuroDe(documento, movidos[fin.movido].caras[0]);
        if (!muro) return;
        const std::array caras{documento.find(muro->ids[0]), documento.find(muro->ids[1])};
        // An end closed by a jamb has no corner to undo. A jamb there that was not touched is
        // noted with this wall, for huecosEntreMovidos.
        if (muro->cerrado[fin.extremo]) {
            const Point esquina = fin.extremo ? SegundoExtremoCara(*caras[0]) : PrimerExtremoCara(*caras[0]);
            for (const Id id : documento.at(esquina, cerca, MochetasTodas))
                if (!tocadas.contains(id)) finales.emplace(id, fin.movido);
            return;
        }
        const auto quedan = vecinos(caras, fin.extremo, false);
        // The wall goes on together with its neighbours, so its own joint is kept. In the
        // stretched case only the ends of those that stay are cleaned, except faces that are new
        // or that the tool has joined.
        if (!vecinos(caras, fin.extremo, true).empty()) { // what ends at walls that go on together
            for (const auto &[id, extremo] : quedan)
                if (!enteros && !unidas.contains(id) && !creadas.contains(id) && documento.find(id))
                    LimpiaUniones(documento, id, extremo);
            return;
        }
        // Whole walls are squared only after they have arrived, when it is certain that they get a
        // new joint; stretched ones are cleaned and squared right here, before they move.
        fin.cortada = enteros && !quedan.empty();
        sueltas.push_back(fin);
        if (quedan.empty() || enteros) return;
        LimpiaUniones(documento, muro->ids[0], fin.extremo, true);
        cuadra(documento, *muro, fin.extremo);
    }

    Document &documento;
    const std::set<LayerId> &aparte; // see AcabanEnMovido
    // Every entry has both a before and an after. Faces and jambs are both in here, so each use
    // must tell them apart.
    std::unordered_map<Id, Cambio> tocadas;
    std::vector<Line> mochetas; // where they were that have changed
    // Besides faces that are really new, creadas holds those that esOtraPieza or correSuHueco has
    // sorted out.
    std::set<Id> creadas, unidas;
    std::vector<Movido> movidos;
    std::vector<Union> sueltas;
    std::vector<FinalLlevado> llevados;
    Muros adosados;                           // to one of these
    std::vector<Point> estorban;              // pillars that step aside while walls go
    std::vector<std::pair<Id, int>> esquinas; // of walls that stay, with those that follow a moved one
    bool enteros = false;                     // whole walls, none is stretched
    bool unidos = false;                      // where they have come, too
    std::map<Id, std::size_t> finales;        // jambs that stayed, and whose wall went away
};

} // namespace

std::vector<Id> JuntaMurosMovidos(Document &documento, const std::vector<Cambio> &cambios,
                                  const std::set<LayerId> &aparte) {
    // Comes first, so that Mudanza meets the document with this already done.
    LlevaOcultas(documento, cambios);
    Mudanza mudanza(documento, cambios, aparte);
    mudanza.haz();
    JuntaFinalesMovidos(documento, cambios, mudanza.ids());
    // An empty list tells the caller that the walls are joined where they came. Otherwise the
    // moved faces are returned, also when there were too many and haz left them as they were.
    return mudanza.estanUnidos() ? std::vector<Id>() : mudanza.ids();
}
