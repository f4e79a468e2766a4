// ZONABORRADO: clears what lies within an outline, cuts what crosses it, and leaves the outline.
#include "cara.h"
#include "caras_muro.h"
#include "document/editing.h"
#include "figuras.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "parte.h"
#include "poligono.h"
#include "seleccion.h"
#include "ventana_dibujo.h"

#include <map>
#include <ranges>

using namespace engine;

namespace {

// A piece of a curve to be taken out, from `desde` to `hasta`. `medio` lies on the curve halfway
// between them, not on the chord: it tells whether the piece is inside the outline, and later
// which remnant the piece belongs to.
struct Tramo {
    Point desde, medio, hasta;
};

// A curve with more crossings stays whole, and so does any ellipse or rectangle that is crossed.
std::size_t maximoCortes(const Shape &curva) {
    if (std::holds_alternative<Circle>(curva)) return 4;
    return std::holds_alternative<Ellipse>(curva) || std::holds_alternative<Rectangle>(curva) ? 1 : 2;
}

// The pieces of a curve that lie within the outline.
std::vector<Tramo> tramosDentro(const Shape &curva, const std::vector<Point> &cortes, const Polyline &contorno) {
    // Crossings become distances along the curve, and neighbours in sorted order bound the pieces.
    // An open line of length 10 crossed at 3 and 7 gives 0, 3, 7, 10, so three pieces are tested.
    const bool cerrada = curves::isClosed(curva);
    if (cortes.empty() || cortes.size() > maximoCortes(curva)) return {};
    const double largo = curves::length(curva);
    std::vector<double> lugares;
    for (const Point corte : cortes)
        lugares.push_back(curves::nearest(curva, corte)->along);
    if (!cerrada) lugares.insert(lugares.end(), {0, largo});
    std::ranges::sort(lugares);
    // The last piece of a closed curve runs on over its start. With length 12 and crossings at 2
    // and 8 the places are 2, 8, 14, and `punto` turns 14 back into 2. A single crossing yields
    // one piece, the whole round.
    if (cerrada) lugares.push_back(lugares.front() + largo);

    const auto punto = [&](double lugar) { return curves::pointAt(curva, lugar > largo ? lugar - largo : lugar); };
    std::vector<Tramo> dentro;
    for (std::size_t i = 1; i < lugares.size(); ++i) {
        const double desde = lugares[i - 1], hasta = lugares[i];
        const Point medio = punto((desde + hasta) / 2);
        // No crossing lies between neighbours, so the middle answers for the whole piece. Pieces
        // no longer than `cerca` are dropped, such as those from a crossing right at an end.
        if (hasta - desde > cerca && PuntoInteriorFigura(contorno, medio) == Posicion::Dentro)
            dentro.push_back({punto(desde), medio, punto(hasta)});
    }
    return dentro;
}

// No id is in both lists: a shape goes whole or is cut. Planning only reads the document, so each
// decision is made on uncut shapes.
struct Plan {
    std::vector<Id> borradas;
    std::vector<std::pair<Id, std::vector<Tramo>>> cortadas;
};

Plan planea(const Document &documento, const Polyline &contorno) {
    Plan plan;
    for (const Id id : documento.in(curves::box(contorno), Reach::Crossing, SelectionPrompt::unlocked())) {
        const Entity &entidad = documento[id];
        // An answer settles the shape as a whole: inside it goes, otherwise it stays. Only without
        // one are crossings looked for.
        if (const auto posicion = PosicionEnContorno(documento, entidad, contorno)) {
            if (posicion == Posicion::Dentro) plan.borradas.push_back(id);
            continue;
        }
        if (!curves::isCurve(entidad.shape)) continue;
        const std::vector<Point> cortes = curves::intersections(entidad.shape, contorno);
        // A wall is parted on both faces or not at all.
        const EntityPtr pareja = EntidadEnlazada(documento, entidad);
        if (pareja && cortes.size() == 2 && curves::intersections(pareja->shape, contorno).size() != 2) continue;
        auto tramos = tramosDentro(entidad.shape, cortes, contorno);
        if (tramos.empty()) continue;
        if (curves::isClosed(entidad.shape) && cortes.size() == 1) // it only touches the outline
            plan.borradas.push_back(id);
        else
            plan.cortadas.emplace_back(id, std::move(tramos));
    }
    return plan;
}

// Takes the inner pieces out of a curve. What is left of it comes back.
std::vector<Id> corta(Document &documento, Id id, const std::vector<Tramo> &tramos) {
    std::vector<Id> piezas{id};
    for (const Tramo &tramo : tramos) {
        // After a first cut the curve is in several pieces, and the next one may lie on any of
        // them. The one nearest to its middle is the one to break.
        const auto pieza = std::ranges::min_element(
            piezas, {}, [&](Id una) { return curves::nearest(documento[una].shape, tramo.medio)->distance; });
        if (const Id resto = editing::breakAt(documento, *pieza, tramo.desde, tramo.hasta).rest)
            piezas.push_back(resto);
    }
    return piezas;
}

void aplica(Document &documento, const Plan &plan) {
    std::vector<Id> tocadas = plan.borradas;
    std::ranges::copy(plan.cortadas | std::views::keys, std::back_inserter(tocadas));
    // Gathered before anything is removed, while the links can still be followed.
    const std::vector<Id> conParejas = AgrupaEnlazados(documento, tocadas); // these may lose their other face
    for (const Id id : plan.borradas)
        documento.remove(id);
    std::map<Id, std::vector<Id>> restos;
    for (const auto &[id, tramos] : plan.cortadas)
        restos[id] = corta(documento, id, tramos);
    for (const auto &[cara, piezas] : restos) {
        const EntityPtr pareja = documento.find(cara) ? EntidadEnlazada(documento, documento[cara]) : nullptr;
        if (!pareja) continue;
        const auto otras = restos.find(pareja->id);
        if (otras == restos.end())
            EnlazaRestos(documento, piezas, {pareja->id});
        else if (cara < otras->first)
            EnlazaRestos(documento, piezas, otras->second);
    }
    LimpiaEnlaces(documento, conParejas);
}

} // namespace

void CreaZonaBorrado(TForm1 &dibujo) {
    auto contorno = PidePoligonoSegnales(dibujo, 4);
    if (!contorno) return;
    Document &documento = dibujo.documento();
    Undo paso(documento);
    // Two vertices make a mere line with no inside: it is drawn, but clears nothing.
    contorno->closed = contorno->vertices.size() > 2;
    if (contorno->closed) {
        aplica(documento, planea(documento, *contorno));
        RecortaTramas(documento, std::vector{Loop{.vertices = contorno->vertices}});
    }
    // Added last, so that the plan doesn't find the outline itself among the shapes to clear.
    documento.add({.shape = *contorno});
    paso.commit();
}
