/*
 * Moves the pieces of wall and the jambs that lie in a gap along with the walls that end at it,
 * and brings back pieces erased in earlier steps when a new opening stands in their place. The
 * drawing as it was before the current step tells the old geometry, while changes are written to
 * the live document. What ties the passes together is tocadas, the ids changed in the step and
 * those moved here, so that no piece is moved twice. New jambs are dressed first, then the
 * fillings follow, and the erased ones return last.
 */
#include "rellenos.h"

#include "caras_muro.h"
#include "carpinteria.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "muros.h"
#include "muros_ocultos.h"

using namespace engine;

namespace {

class Rellenos {
public:
    // Members are initialised in the order they are declared, not in the order written here: antes
    // and ajenas are both made from cambios, which must therefore stay declared before them.
    Rellenos(Document &d, const SitiosEnMuros &s)
        : documento(d), sitios(s), cambios(StepObserver::soFar(d)), antes(beforeStep(d, cambios)),
          ajenas(CapasDeOtraPlanta(d, cambios)) {
        // What is new has no state before and what was erased has none after, so the id comes from
        // whichever is there.
        for (const auto &[era, es, espacio] : cambios)
            tocadas.insert((era ? era : es)->id);
    }

    // Those of a door that stands in its gap for one state alone are of that one's layer, also where they are made
    // anew.
    void vistenMochetas() {
        // Only jambs made in this step count. The look is taken from the jamb that the same
        // opening had before, unless that one was on its wall's own layer: then the new one is
        // right as it came.
        for (const auto &[era, es, espacio] : cambios) {
            if (era || espacio != documento.space() || !EsMocheta(*es)) continue;
            for (const Id id : AberturasEntre(documento, {es->id})) {
                const EntityPtr abertura = antes.find(id);
                const EntityPtr una = abertura ? MochetaDe(antes, *abertura->as<Insert>()) : nullptr;
                if (!una || una->layer == es->layer || !una->as<Line>() || esDeSuMuro(*una)) continue;
                viste(es->id, *una);
            }
        }
    }

    void siguen() {
        std::vector<Muro> huecos;
        for (const auto &[era, es, espacio] : cambios)
            if (era && espacio == documento.space() && EsMocheta(*era))
                if (const auto hueco = EntreMochetas(antes, era->id)) huecos.push_back(*hueco);
        // The test of tocadas has to come first: whatever was made in this step is listed there
        // and does not exist in antes, where the next test looks up the layer.
        for (const Id id : documento.in(sitios.donde(), Reach::Crossing, lineas))
            if (const auto suyo = tocadas.contains(id) || ajenas.contains(antes[id].layer) || esDelMuro(id)
                                      ? std::nullopt
                                      : sitioDe(id))
                huecos.push_back(*suyo);
        // Nothing moves until all gaps are gathered, as sigue changes both the document and
        // tocadas, by which the loop above chooses.
        for (const Muro &hueco : huecos)
            if (acabanMuros(hueco, 0) && acabanMuros(hueco, 1)) sigue(hueco);
    }

    // Who wants another door there erases the one that is there and places that: what was torn down for it comes back.
    void vuelven() {
        for (const auto &[era, es, espacio] : cambios) {
            const auto hueco = era || espacio != documento.space() || !EsMocheta(*es) || !documento.find(es->id)
                                   ? std::nullopt
                                   : EntreMochetas(documento, es->id);
            // Both jambs of a new opening are among the changes; only the one with the lower id
            // goes on, or the filling would come back twice.
            if (!hueco || EntidadEnlazada(documento, *es)->id < es->id) continue;
            // Goes back through at most ten finished steps and ends at the first that gives
            // something back, or when there are no more.
            for (std::size_t hace = 0; hace < 10; ++hace) {
                const auto paso = StepObserver::finished(documento, hace);
                if (!paso || vuelve(*hueco, es->id, *paso)) break;
            }
        }
    }

private:
    bool vuelve(const Muro &hueco, Id mocheta, const std::vector<StepObserver::Touched> &paso) {
        // Gives a piece only if that step erased it and it is still gone. One that has come back
        // since, by undoing for example, is not added a second time.
        const auto quitada = [&](Id id) -> EntityPtr {
            const auto una = std::ranges::find_if(
                paso, [&](const auto &cambio) { return cambio.before && !cambio.after && cambio.before->id == id; });
            return una == paso.end() || documento.find(id) ? nullptr : una->before;
        };
        for (const auto &[era, es, espacio] : paso) {
            const EntityPtr jamba = era && !es && EsMocheta(*era) ? quitada(era->id) : nullptr;
            const EntityPtr otra = jamba ? quitada(ParejaDe(*jamba)) : nullptr;
            if (!otra || !jamba->as<Line>() || !otra->as<Line>()) continue;
            const Muro antiguo = EntreMochetas(*jamba->as<Line>(), *otra->as<Line>());
            // The new opening may be wider or narrower than the old one, so it is enough that the
            // middle of the old gap lies within the new one.
            if (!ContieneMuro(hueco, midpoint(curves::middle(jamba->shape), curves::middle(otra->shape)))) continue;
            for (const auto &[cara, queda, alli] : paso) {
                const EntityPtr una = cara && !queda && EsCaraMuro(*cara) ? quitada(cara->id) : nullptr;
                const EntityPtr enfrente = una ? quitada(ParejaDe(*una)) : nullptr;
                // Comparing with the first face of the old gap alone is enough: both faces of the
                // filling were erased in the same step, so the loop comes to the one that fits,
                // and the other follows as its pair.
                if (!enfrente || !una->as<Line>() || !MismosExtremos(*una->as<Line>(), antiguo.caras[0])) continue;
                std::array nuevas{*una, *enfrente};
                for (Entity &nueva : nuevas) {
                    // Each copy keeps its layer and look and only gets a new shape, the face of
                    // the new gap on its own side: index 0 if it is in line with that one,
                    // otherwise 1.
                    const bool primera = EnLinea(hueco.caras[0], *CaraDe(nueva.shape));
                    nueva.shape = Line(hueco.caras[!primera]);
                }
                AnadeCaras(documento, nuevas);
                for (const Id id : {mocheta, EntidadEnlazada(documento, documento[mocheta])->id})
                    viste(id, *jamba);
                return true;
            }
        }
        return false;
    }

    void viste(Id mocheta, const Entity &como) {
        documento.change(mocheta, [&](Entity &una) {
            una.layer = como.layer, una.color = como.color;
            una.linetype = como.linetype, una.weight = como.weight;
        });
    }

    // Hidden lines are included, since the state that a sheet doesn't show has to follow as well.
    static inline const Filter lineas{
        .kinds = {Kind::Line}, .tags = {etiqueta::Muro, etiqueta::Mocheta}, .locked = false, .unseen = true};

    bool esDeSuMuro(const Entity &mocheta) const {
        const Line &linea = *mocheta.as<Line>();
        // A jamb belongs to its wall if a face on the same layer meets its start at an angle. A
        // face that runs on in line with the jamb doesn't count.
        return std::ranges::any_of(antes.at(linea.start, cerca, CarasTodas), [&](Id id) {
            return antes[id].layer == mocheta.layer &&
                   !VanJuntos(RumboEn(*CaraDe(antes[id].shape), linea.start), Unidad(linea.end - linea.start));
        });
    }

    // The user has parted a wall, and left that piece of it where it is.
    bool esDelMuro(Id id) const {
        const EntityPtr una = antes.find(id);
        return una && EsCaraMuro(*una) && std::ranges::any_of(ExtremosCara(*una), [&](Point fin) {
                   return std::ranges::any_of(antes.at(fin, cerca, CarasTodas), [&](Id otra) {
                       return tocadas.contains(otra) && antes[otra].layer == una->layer &&
                              EnLinea(*CaraDe(antes[otra].shape), *CaraDe(una->shape));
                   });
               });
    }

    // What lies between two faces, or two jambs.
    std::optional<Muro> sitioDe(Id id) const {
        // Empty without a partner, or if either of the two is not a straight line. Faces make up
        // the gap as they are; for jambs it is what runs from one to the other.
        const EntityPtr una = antes.find(id), otra = una ? EntidadEnlazada(antes, *una) : nullptr;
        if (!otra || !una->as<Line>() || !otra->as<Line>()) return {};
        if (EsMocheta(*una)) return EntreMochetas(*una->as<Line>(), *otra->as<Line>());
        return Muro{.caras = {*una->as<Line>(), *otra->as<Line>()}};
    }

    // Whether a wall that has changed ended there in line with it. Where one that has not does so, too, as on another
    // floor, all belongs to that.
    bool acabanMuros(const Muro &hueco, int extremo) const {
        // The direction out of the gap at this end. A face drawn towards the gap is turned round
        // before comparing, so it doesn't matter which way it was drawn: with outwards at (1, 0),
        // one from (1, 0) to (3, 0) and one from (3, 0) to (1, 0) both give 1, and one at right
        // angles 0. The limit of 0.999 allows about 2.5 degrees.
        const Point fuera = Direccion(hueco) * (extremo ? 1 : -1);
        return std::ranges::all_of(FinalDe(hueco, extremo), [&](Point fin) {
            bool hay = false, queda = false;
            for (const Id id :
                 antes.at(fin, cerca, {.kinds = {Kind::Line}, .tags = {etiqueta::Muro}, .unseen = true})) {
                const Cara cara = *CaraDe(antes[id].shape);
                const auto suyo = ExtremoEnPunto(fin, antes[id]);
                if (suyo && Largo(cara) > cerca && !ajenas.contains(antes[id].layer) &&
                    dot(RumboEn(cara, fin) * (*suyo ? -1 : 1), fuera) > 0.999)
                    (tocadas.contains(id) ? hay : queda) = true;
            }
            // Both corners of the end must pass: a changed face at each, and no unchanged one.
            return hay && !queda;
        });
    }

    // Piece by piece from its ends: what only lies over it is of another floor.
    std::vector<Id> loQueLlena(const Muro &hueco) const {
        std::vector<std::array<Point, 2>> finales{FinalDe(hueco, 0), FinalDe(hueco, 1)};
        const auto llega = [&](const std::array<Point, 2> &fin) {
            return std::ranges::any_of(finales, [&](const auto &otro) {
                return MismosExtremos({fin[0], fin[1]}, {otro[0], otro[1]});
            });
        };
        std::vector<Id> suyas, posibles = antes.in(CajaDe(hueco).grown(cerca), Reach::Inside, lineas);
        std::erase_if(posibles, [&](Id id) { return tocadas.contains(id) || ajenas.contains(antes[id].layer); });
        // Goes round until a pass finds nothing new, as each piece found adds its own ends. In a
        // gap from 0 to 2, pieces 0 to 0.5 and 1.5 to 2 fit at once, and through them 0.5 to 1.5;
        // one from 0.2 to 0.8 touches none of these ends and stays out.
        for (bool sigue = true; std::exchange(sigue, false);)
            std::erase_if(posibles, [&](Id id) {
                const auto suyo = sitioDe(id);
                if (!suyo || (!llega(FinalDe(*suyo, 0)) && !llega(FinalDe(*suyo, 1)))) return false;
                finales.insert(finales.end(), {FinalDe(*suyo, 0), FinalDe(*suyo, 1)});
                suyas.push_back(id);
                return sigue = true;
            });
        return suyas;
    }

    void sigue(const Muro &hueco) {
        const std::vector<Id> suyas = loQueLlena(hueco);
        if (suyas.empty()) return;
        std::vector<std::pair<Point, Point>> esquinas;
        // Pairs of where each corner was and where it is now; the first two belong to the same end
        // of the gap.
        for (const int extremo : {0, 1})
            for (const Point fin : FinalDe(hueco, extremo))
                esquinas.emplace_back(fin, sitios.de(fin, {}));
        const auto &[desde, hasta] = esquinas[0];
        // Takes the first corner to its new place and turns by as much as that end of the gap has
        // turned, without scaling. If (0, 0) and (0, 0.2) go to (1, 0) and (1, 0.2), there is no
        // turn and (0.5, 0) goes to (1.5, 0).
        const Transform lleva =
            Transform::move(hasta) *
            Transform::rotate({}, angle(hasta, esquinas[1].second) - angle(desde, esquinas[1].first)) *
            Transform::move(Point{} - desde);
        const auto alli = [&](Point p) {
            // Corners go exactly to their own new places, so a face that spans the gap stretches
            // with it. Points between them keep their distance from the first end.
            for (const auto &[era, es] : esquinas)
                if (MismoPunto(era, p)) return es;
            return lleva(p);
        };
        // If no corner has moved, the pieces stay, unless the wall now runs through the gap and
        // makes them superfluous.
        if (std::ranges::all_of(esquinas, [](const auto &una) { return MismoPunto(una.first, una.second); })) {
            if (estaCerrado(hueco)) quita(suyas);
            return;
        }
        for (const Id id : suyas) {
            const Line era = *antes[id].as<Line>();
            documento.change(id, [&](Entity &una) { una.shape = Line{alli(era.start), alli(era.end)}; });
            tocadas.insert(id);
            if (!EsMocheta(antes[id])) continue;
            // The opening is looked for at the old place of the jamb, where it still stood in
            // antes. Entering it in tocadas comes last in the condition and lets it through once:
            // its present shape is transformed, so the second jamb would otherwise carry it along
            // again.
            for (const Id abertura : antes.in(antes.box(antes[id]).grown(cerca), Reach::Crossing,
                                              {.kinds = {Kind::Insert}, .locked = false, .unseen = true}))
                if (EsCarpinteria(ClaseDe(antes, antes[abertura])) &&
                    curves::nearest(era, antes[abertura].as<Insert>()->position)->distance < 0.001_m &&
                    tocadas.insert(abertura).second)
                    documento.change(abertura, [&](Entity &una) { una.shape = curves::transformed(una.shape, lleva); });
        }
    }

    // Whether the wall runs through there now.
    bool estaCerrado(const Muro &hueco) const {
        // Both faces of the gap need a changed face in line with them at their middle.
        return std::ranges::all_of(hueco.caras, [&](const Cara &cara) {
            return std::ranges::any_of(documento.at(midpoint(cara.start, cara.end), cerca, CarasTodas), [&](Id id) {
                return tocadas.contains(id) && EnLinea(cara, *CaraDe(documento[id].shape));
            });
        });
    }

    void quita(const std::vector<Id> &suyas) {
        // A single jamb among them means that an opening stands there, and then nothing is
        // removed.
        if (std::ranges::any_of(suyas, [&](Id id) { return EsMocheta(antes[id]); })) return;
        for (const Id id : suyas)
            if (documento.find(id)) documento.remove(id);
    }

    Document &documento;
    const SitiosEnMuros &sitios;
    const std::vector<StepObserver::Touched> cambios;
    const Document antes;
    const std::set<LayerId> ajenas;
    std::set<Id> tocadas{};
};

} // namespace

// All changes form one undo step, committed at the end. The return of erased pieces must stay
// last: the faces it adds are neither in tocadas nor in antes, and the search for fillings would
// look them up there.
void SiguenRellenos(Document &documento, const SitiosEnMuros &sitios) {
    if (sitios.donde().empty()) return;
    Undo paso(documento);
    Rellenos rellenos(documento, sitios);
    rellenos.vistenMochetas();
    rellenos.siguen();
    rellenos.vuelven();
    paso.commit();
}
