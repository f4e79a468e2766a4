/*
 * Works out, after walls have changed, which pieces a hatch filled and which it fills now.
 * MurosCerca holds the wall parts around the changes, once for the document before and once for
 * the one after; PlanTrama keeps the old pieces, marks those accounted for and collects the new
 * ones. SigueMuros runs Llenos over both: lee must come first, as it finds the filled walls and
 * those that have gone, and sigue decides from these which present walls and joints belong to the
 * hatch.
 */
#include "tramas/plan_trama.h"

#include "caras_muro.h"
#include "en_su_lugar.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "muros.h"
#include "pilares.h"

using namespace engine;

// Faces already known by id come in through `idas`, and those that meet the changed boxes are
// added. The parts are worked out last, since they need the whole set.
MurosCerca::MurosCerca(const Document &d, const std::vector<Box> &cambiado, std::set<Id> idas)
    : documento(d), caras(std::move(idas)) {
    for (const Box &caja : cambiado)
        for (const Id id : documento.in(caja, Reach::Crossing, CarasTodas))
            caras.insert(id);
    muros = MurosPorSitio(PartesDe(documento, std::vector(caras.begin(), caras.end())));
}

// A face without its partner is a mere line, so the linked entity must be found as well.
bool MurosCerca::tieneMuro(Id cara) const {
    const EntityPtr una = documento.find(cara);
    return una && EsCaraMuro(*una) && EntidadEnlazada(documento, *una);
}

PlanTrama::PlanTrama(const std::vector<Loop> &lazos, bool e, EntityPtr t)
    : trama(std::move(t)), eran(lazos), van(eran.size()), esperaba(e) {}

// Marks the old loop as accounted for and tells whether there was one. dejadas later returns just
// the marked ones.
bool PlanTrama::toma(const Pieza &pieza) {
    const auto lazo = eran.busca(pieza);
    if (lazo) van[*lazo] = true;
    return lazo.has_value();
}

void PlanTrama::pon(Pieza pieza) {
    if (!nuevas.tiene(pieza)) nuevas.pon(std::move(pieza));
}

Piezas PlanTrama::dejadas() const {
    Piezas piezas;
    for (std::size_t i = 0; i < eran.size(); ++i)
        if (van[i]) piezas.pon(eran[i]);
    return piezas;
}

namespace {

// Takes the point at the same share of each face's own length, then the middle between the two, so
// the faces may differ in length.
Point enMedio(const MurosCerca &plano, const ParteMuro &muro, double parte = 0.5) { // of its thickness, so far along it
    const auto medio = [&](Id cara) {
        const Shape &forma = plano.documento[cara].shape;
        return curves::pointAt(forma, curves::length(forma) * parte);
    };
    return midpoint(medio(muro.caras[0]), medio(muro.caras[1]));
}

class Llenos { // the walls that a hatch filled
public:
    Llenos(PlanTrama &p, const MurosCerca &a, const MurosCerca &b) : plan(p), antes(a), ahora(b) {}
    void lee();
    void sigue();

private:
    void lee(const ParteMuro &muro, const Pieza &pieza);
    bool esDeOtra(std::size_t cual, const Pieza &pieza) const;
    void buscaSustitutos();
    bool esNuevo(const ParteMuro &muro) const {
        return !antes.tieneMuro(muro.caras[0]) && !antes.tieneMuro(muro.caras[1]);
    }
    bool esSuyo(const ParteMuro &muro) const;
    bool yaEstaba(const ParteMuro &muro, Point aqui) const;
    bool algoSeHaMovido() const;
    bool seHaMovido(Id cara) const { return ahora.tieneMuro(cara) && !EnLinea(ahora.cara(cara), antes.cara(cara)); }

    PlanTrama &plan;
    const MurosCerca &antes, &ahora;
    Box zona{}; // where they were and are, or a little aside
    std::set<Id> caras{};
    Piezas llenas{}; // with where they met
    struct Ido {
        Point medio, rumbo;
        std::vector<Point> finales; // of its faces
    };
    std::vector<Ido> idos{};   // those that have become a part of others, or are gone
    std::set<Id> sustitutos{}; // drawn aside, and those erased in several steps
    bool dejanSitio = false;   // no wall is where one of those was
    bool movidos = false;      // the user has drawn no walls: new ones are pieces of those that were there
};

void Llenos::lee() {
    for (const Pieza &pieza : plan.eran)
        zona.add(pieza.caja.grown(1.0_m));
    for (const std::size_t i : antes.muros.dondePartes.en(zona))
        if (const Pieza pieza(antes.muros.partes[i].contorno); plan.eran.tiene(pieza) && !esDeOtra(i, pieza))
            lee(antes.muros.partes[i], pieza);
    // Without a filled wall the joints are not taken either, and sigue stops at the same test.
    if (llenas.empty()) return;
    for (const std::size_t i : antes.muros.dondeUniones.en(zona))
        if (const Pieza pieza(antes.muros.uniones[i]); plan.toma(pieza)) llenas.pon(pieza);
    const auto esElMismo = [&](const MuroIdo &ido) { return ido.entera == plan.idos.front().entera; };
    // True if all the filled walls have gone, all were straight and all share the same `entera`.
    // Three filled walls of which two are gone give 2 entries in idos but 6 faces, not 4, and it
    // is false.
    plan.sinSuMuro =
        plan.idos.size() == idos.size() && caras.size() == 2 * idos.size() && std::ranges::all_of(plan.idos, esElMismo);
}

// Where a wall is torn down and another one built in its place, the hatch fills that of its own layer.
bool Llenos::esDeOtra(std::size_t cual, const Pieza &pieza) const {
    // Without a hatch entity no layer counts as its own, and then nothing is ruled out.
    const auto enSuCapa = [&](std::size_t i) {
        return plan.trama && antes.documento[antes.muros.partes[i].caras[0]].layer == plan.trama->layer;
    };
    return !enSuCapa(cual) && std::ranges::any_of(antes.muros.dondePartes.en(pieza.caja), [&](std::size_t i) {
        return enSuCapa(i) && Pieza(antes.muros.partes[i].contorno) == pieza;
    });
}

void Llenos::lee(const ParteMuro &muro, const Pieza &pieza) {
    // Three cases. If a face still makes a wall, the part is kept as filled. If faces remain but
    // make no wall, the piece is not taken. If both are gone, it is taken and the wall is also
    // noted in idos.
    const bool esMuro = std::ranges::any_of(muro.caras, [&](Id cara) { return ahora.tieneMuro(cara); });
    const auto quedan = std::ranges::count_if(muro.caras, [&](Id cara) { return !!ahora.documento.find(cara); });
    if (!esMuro && quedan) { // mere lines
        plan.dudosa |= quedan == 1;
        return;
    }
    plan.toma(pieza);
    llenas.pon(pieza);
    caras.insert(muro.caras.begin(), muro.caras.end());
    if (esMuro) return;
    const Point medio = enMedio(antes, muro);
    // Middle, direction and ends are read from the old document, as the new one no longer has
    // these faces.
    idos.push_back({medio, RumboEn(antes.cara(muro.caras[0]), medio), {}});
    for (const Id cara : muro.caras)
        for (const Point fin : {antes.cara(cara).start, antes.cara(cara).end})
            idos.back().finales.push_back(fin);
    const EntityPtr una = antes.documento.find(muro.caras[0]), otra = antes.documento.find(muro.caras[1]);
    // Only a pair of straight lines goes on to Relevos through plan.idos; a curved wall is
    // followed by its entry in idos alone.
    if (una->as<Line>() && otra->as<Line>()) plan.idos.push_back(IdoDe(antes.documento, *una, *otra));
}

void Llenos::buscaSustitutos() {
    // A wall that was moved may have left the zone of the old pieces, so the place where it stands
    // now is added.
    for (const Id cara : caras)
        if (ahora.tieneMuro(cara)) zona.add(ahora.documento.box(ahora.documento[cara]).grown(Roce()));
    if (plan.idos.empty()) return;
    Muros nuevos;
    // Candidates are parts neither of whose faces made a wall before. Those that Relevos matches
    // to the gone walls are remembered by id, and the zone grows to hold them.
    for (const ParteMuro &parte : ahora.muros.partes)
        if (esNuevo(parte))
            if (const auto muro = MuroDe(ahora.documento, parte.caras[0])) nuevos.push_back(*muro);
    for (const Muros &relevo : Relevos(ahora.documento, std::move(nuevos), plan.idos))
        for (const Muro &muro : relevo) {
            sustitutos.insert(muro.ids.begin(), muro.ids.end());
            zona.add(CajaDe(muro).grown(Roce()));
        }
}

void Llenos::sigue() {
    if (llenas.empty()) return;
    // esSuyo reads sustitutos, movidos and dejanSitio, and the loop over the parts searches zona,
    // so all four must be ready before that loop.
    buscaSustitutos();
    movidos = !idos.empty() || algoSeHaMovido();
    // One gone wall whose middle lies in no present part is enough.
    dejanSitio = std::ranges::any_of(idos, [&](const Ido &ido) {
        return std::ranges::none_of(ahora.muros.dondePartes.en(Box(ido.medio, ido.medio)), [&](std::size_t i) {
            return Pieza(ahora.muros.partes[i].contorno).tiene(ido.medio);
        });
    });
    std::set<std::size_t> suyos;
    std::set<Id> ajenas;
    for (const std::size_t i : ahora.muros.dondePartes.en(zona)) {
        const ParteMuro &muro = ahora.muros.partes[i];
        if (esSuyo(muro)) {
            plan.pon(Pieza(muro.contorno));
            suyos.insert(i);
        } else {
            ajenas.insert(muro.caras.begin(), muro.caras.end());
        }
    }
    std::vector<Id> suyas = ahora.documento.in(zona, Reach::Crossing, CarasTodas); // with those that only close a step
    // Joints are first worked out from the hatch's own faces, as if the walls of others were not
    // there. A face that belongs to no part stays in.
    std::erase_if(suyas, [&](Id cara) { return !ahora.caras.contains(cara) || ajenas.contains(cara); });
    for (const Polyline &encuentro : PartesDe(ahora.documento, suyas).uniones)
        plan.pon(Pieza(encuentro));
    const auto esSuya = [&](std::size_t i) { return suyos.contains(i); };
    // The second pass goes through the joints of all walls near: one counts if its middle lay in
    // something filled, or if Pasan accepts it for the hatch's own parts. Those found in both
    // passes go in once, as plan.pon drops repeats.
    for (const std::size_t i : ahora.muros.dondeUniones.en(zona)) // where a wall without a hatch meets one with it
        if (const Polyline &encuentro = ahora.muros.uniones[i];
            llenas.tiene(EnMedio(encuentro)) || Pasan(ahora.muros, encuentro, esSuya))
            plan.pon(Pieza(encuentro));
}

// On the same place as the one that has gone, such as what stays below what is torn down.
bool Llenos::yaEstaba(const ParteMuro &muro, Point aqui) const {
    // Both must hold: an old part had a face in common with this wall, and that same part covered
    // the point.
    return std::ranges::any_of(antes.muros.dondePartes.en(Box(aqui, aqui)), [&](std::size_t i) {
        const ParteMuro &parte = antes.muros.partes[i];
        return std::ranges::find_first_of(parte.caras, muro.caras) != parte.caras.end() &&
               Pieza(parte.contorno).tiene(aqui);
    });
}

bool Llenos::algoSeHaMovido() const {
    if (std::ranges::any_of(caras, [&](Id cara) { return seHaMovido(cara); })) return true;
    const std::vector<Id> pilares = antes.documento.in(zona, Reach::Crossing, PilaresTodos);
    // A column whose shape or place has changed counts; one that was erased does not.
    return std::ranges::any_of(pilares, [&](Id pilar) {
        const EntityPtr uno = ahora.documento.find(pilar);
        return uno && uno->shape != antes.documento[pilar].shape;
    });
}

// Goes from the surest sign to the weakest: a known face, the place of a gone wall, the area that
// was filled, and last the line of a gone or remaining wall. From the test of esNuevo on, only
// walls with two new faces are left.
bool Llenos::esSuyo(const ParteMuro &muro) const {
    if (std::ranges::any_of(muro.caras, [&](Id c) { return caras.contains(c) || sustitutos.contains(c); })) return true;
    const Pieza pieza(muro.contorno);
    const auto enSuLugar = [&](const Ido &ido) { // and does not only run across it
        return pieza.tiene(ido.medio) && !SeCruzan(RumboEn(ahora.cara(muro.caras[0]), ido.medio), ido.rumbo) &&
               !yaEstaba(muro, ido.medio);
    };
    if (std::ranges::any_of(idos, enSuLugar)) return true;
    if (!esNuevo(muro)) return false;
    const auto loTenian = [&](const Piezas &suyas) { // and it does not only cross them there
        // The middle alone is not enough. A new wall 4 m long that crosses a filled one 0.2 m
        // thick at right angles has its middle inside, but its quarter points lie 1 m away, so
        // this test does not take it.
        return suyas.tiene(enMedio(ahora, muro)) &&
               (suyas.tiene(enMedio(ahora, muro, 0.25)) || suyas.tiene(enMedio(ahora, muro, 0.75)));
    };
    if (loTenian(llenas) || loTenian(plan.antiguas)) return true;
    const Point aqui = enMedio(ahora, muro);
    // Where another wall stood without a hatch, the one that now lies there is kept out of the two
    // weaker tests below.
    const bool deOtro = !llenas.tiene(aqui) && // that stood there without a hatch
                        std::ranges::any_of(antes.muros.dondePartes.en(Box(aqui, aqui)), [&](std::size_t i) {
                            return Pieza(antes.muros.partes[i].contorno).tiene(aqui);
                        });
    const auto pasaPor = [&](Point fin) {
        return std::ranges::any_of(muro.caras, [&](Id c) {
            const Cara cara = ahora.cara(c);
            // Curved faces are passed over, since the distance is measured to a straight line.
            return !cara.radio && DistanciaPuntoRecta(cara.start, cara.end, fin) < cerca;
        });
    };
    const auto saleDe = [&](const Ido &ido) { return std::ranges::any_of(ido.finales, pasaPor); };
    // Takes a wall that passes through an end of a gone one, provided that some gone wall left its
    // place empty.
    if (!deOtro && dejanSitio && std::ranges::any_of(idos, saleDe)) return true; // turned about its end
    // A new wall in line with a filled face that still stands is taken when walls or columns have
    // moved or walls have gone. If the user merely draws one there, movidos is false and it stays
    // without a hatch.
    return movidos && !deOtro && std::ranges::any_of(caras, [&](Id cara) {       // it was cut off that one
               return ahora.tieneMuro(cara) && EnLinea(ahora.cara(cara), ahora.cara(muro.caras[0]));
           });
}

} // namespace

void SigueMuros(PlanTrama &plan, const MurosCerca &antes, const MurosCerca &ahora) {
    Llenos llenos(plan, antes, ahora);
    llenos.lee();
    llenos.sigue();
}
