/*
 * Recognises the opening behind a block insert, finds its jambs and the wall under it, and plans
 * its gap in a wall. `AberturaDe` turns an entity into an `Abertura`, `MuroQueOcupa` looks for the
 * wall, and `PlanEn` and `PlanAlLado` fit the opening there, both through `planEn`. The document
 * is only read here, and a search or plan that fails gives an empty optional.
 */
#include "abertura.h"

#include "caras_muro.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "longitud.h"
#include "muros.h"

using namespace engine;

std::optional<Abertura> AberturaDe(const Document &documento, const EntityPtr &entidad) {
    const Insert *insercion = entidad ? entidad->as<Insert>() : nullptr;
    const Block *bloque = insercion ? documento.blocks().find(insercion->block) : nullptr;
    if (!bloque || !EsCarpinteria(ClaseDe(documento, *entidad))) return {};
    // The sign is dropped because a mirrored insert has a negative scale and is still an opening:
    // -2 with 2 passes, 2 with 2.1 doesn't.
    const double escala = std::abs(insercion->xScale);
    if (std::abs(escala - std::abs(insercion->yScale)) > 1e-6 * escala) return {}; // distorted: a plain block
    Carpinteria pieza = LeeCarpinteria(escala == 1 ? bloque->name : NombreEscalado(bloque->name, escala));
    // Sizes otherwise come from the name of the block, but those of an own block come from the
    // document, unscaled, so the scale is applied here.
    if (std::holds_alternative<Propia>(pieza))
        if (const auto propia = CarpinteriaPropia(documento, bloque->name))
            pieza = Propia{propia->nombre, propia->ancho * escala, propia->fondo * escala};
    return Abertura{entidad->id, *insercion, pieza};
}

bool EntraEnMuro(const Abertura &abertura, const Line &mocheta) {
    // Positive for a point on the side away from `fuera`, so into the wall. One end of the jamb
    // deeper than `cerca` is enough; an own block without depth passes untested.
    const auto hondo = [&](Point a) { return dot(abertura.insercion.position - a, abertura.fuera()); };
    const auto *propia = std::get_if<Propia>(&abertura.pieza);
    return (propia && !propia->fondo) || std::max(hondo(mocheta.start), hondo(mocheta.end)) > cerca;
}

std::optional<std::array<Id, 2>> MochetasPropias(const Document &documento, const Abertura &abertura) {
    for (const Id id : documento.at(abertura.insercion.position, cerca, MochetasTodas)) {
        const EntityPtr otra = EntidadEnlazada(documento, documento[id]);
        if (!otra || !EntraEnMuro(abertura, *documento[id].as<Line>())) continue;
        // A bent window is a little narrower than long; of damaged names nothing is known but the direction.
        const double ancho = Largo(abertura.pieza);
        const Point hasta =
            curves::nearest(otra->shape, abertura.insercion.position)->point - abertura.insercion.position;
        // With a known width, the linked jamb must come within 6 % of it to `fin()`: 0.048 for
        // 0.80. Without one only the direction counts, up to 60 degrees off the axis, whose cosine
        // is 0.5.
        if (ancho > 0 ? curves::nearest(otra->shape, abertura.fin())->distance < 0.06 * ancho
                      : dot(hasta, abertura.eje({1, 0})) > 0.5 * length(hasta))
            return std::array{id, otra->id};
    }
    return {};
}

std::optional<CarasMuro> MuroQueOcupa(const Document &documento, const Abertura &abertura) {
    // Kinds without a `fondo` count as 0 deep, so the three probes below fall on one point.
    const auto fondo = std::visit(
        [](const auto &p) {
            if constexpr (requires { p.fondo; }) return p.fondo;
            return 0.0;
        },
        abertura.pieza);
    const auto cabe = [&](const Muro &muro, Point aqui, bool aLoLargo) { // not across the end of one beside it
        const Cara &cara = muro.caras[0];
        const Point pie = Pie(cara, aqui);
        // 0.97 is the cosine of about 14 degrees: closer than that, it runs along the wall. If
        // not, it passes only in the second round and away from the ends of the face.
        return std::abs(dot(abertura.eje({1, 0}), RumboEn(cara, pie))) > 0.97 ||
               (!aLoLargo && !MismoPunto(pie, cara.start) && !MismoPunto(pie, cara.end));
    };
    // Walls that it runs along are tried first at all three depths, and only then those that it
    // lies across. A depth of 0.3 is probed at 0, 0.15 and 0.3.
    for (const bool aLoLargo : {true, false})
        for (const double parte : {0.0, 0.5, 1.0}) {
            const double dentro = aLoLargo ? double(0.001_m) : 0; // the next piece of its wall may begin at its edge
            const Point aqui = abertura.insercion.position + abertura.eje({dentro, -parte * fondo});
            const auto muro = MuroEnPunto(documento, aqui);
            if (!muro || !cabe(*muro, aqui, aLoLargo)) continue;
            // Seen from the side to which it looked already; from the nearer one when it lay across.
            const double mira = dot(abertura.fuera(), Unidad(Pie(muro->caras[0], aqui) - Pie(muro->caras[1], aqui)));
            return CarasDe(documento, muro->ids[mira < -0.3 ? 1 : 0]);
        }
    return {};
}

static std::optional<PlanHueco> planEn(const CarasMuro &muro, const Abertura &abertura, double grueso, bool girada) {
    if (muro.cara.radio && std::holds_alternative<Armario>(abertura.pieza)) return {};
    Carpinteria pieza = AjustadaA(muro, abertura.pieza, grueso);
    const Point donde = abertura.insercion.position, rumbo = RumboEn(muro.cara, donde), eje = abertura.eje({1, 0});
    const double alineada = dot(eje, rumbo);
    if (girada && std::abs(alineada) < 0.97) return {}; // the user has turned it out of the wall
    if (auto *propia = std::get_if<Propia>(&pieza)) {   // its insert doesn't tell on which side it lies
        const double ancho = distance(Pie(muro.cara, donde), Pie(muro.opuesta, donde)),
                     hondo = distance(Pie(muro.cara, donde), donde);
        const auto lejos = [&](int lado) {
            return std::abs(Hundido(Propia{{}, propia->ancho, propia->fondo, lado}, ancho) - hondo);
        };
        // Takes the side whose computed depth comes nearest to where the insert lies now; in a tie
        // the lowest number wins.
        propia->lado = std::ranges::min(std::array{1, 2, 3}, {}, lejos);
    }
    const bool espejo = abertura.insercion.xScale * abertura.insercion.yScale < 0;
    // The present mirroring is tried first. The gap must run the same way as the opening, unless
    // that lay more than about 72 degrees off the wall (cosine under 0.3), where its direction
    // decides nothing.
    for (const bool asi : {espejo, !espejo})
        if (const auto hueco = Situa(muro, pieza, {Modo::Fijo}, donde, asi);
            hueco && (std::abs(alineada) < 0.3 || dot(hueco->cara[1] - hueco->cara[0], eje) > 0))
            return PlanHueco{pieza, muro, hueco};
    return {};
}

std::optional<PlanHueco> PlanEn(const Document &documento, const CarasMuro &muro, const Abertura &abertura,
                                double grueso, bool girada) {
    const auto plan = planEn(muro, abertura, grueso, girada);
    return plan ? plan : planEn(HastaEsquinas(documento, muro), abertura, grueso, girada);
}

std::optional<Point> SitioEn(const CarasMuro &muro, double ancho, bool aFavor, Point cercaDe) {
    const Tramo libre = TramoEnfrentado(muro);
    // Limits for the starting point, measured along the face. With 0 to 4 free and a width of 0.9,
    // it begins between 0 and 3.1 in the direction of the face, and between 0.9 and 4 against it.
    // Crossed limits mean no room, and `clamp` must not get them.
    const double primero = libre.desde + (aFavor ? 0 : ancho), ultimo = libre.hasta - (aFavor ? ancho : 0);
    if (ultimo < primero) return {};
    const Shape cara = FormaDe(muro.cara);
    return curves::pointAt(cara, std::clamp(curves::nearest(cara, cercaDe)->along, primero, ultimo));
}

std::optional<PlanHueco> PlanAlLado(CarasMuro muro, Abertura abertura, Point hasta, bool girada) {
    const Point desde = abertura.insercion.position;
    // Makes `cara` the side towards which the opening looks; direction, distance and angle below
    // are all taken from it.
    if (dot(abertura.fuera(), Pie(muro.cara, desde) - Pie(muro.opuesta, desde)) < 0) std::swap(muro.cara, muro.opuesta);
    const bool aFavor = dot(abertura.eje({1, 0}), RumboEn(muro.cara, desde)) > 0;
    const auto aqui = SitioEn(muro, Largo(abertura.pieza), aFavor, hasta);
    if (!aqui) return {};
    abertura.insercion.position =
        PuntoADistancia(*aqui, Pie(muro.opuesta, *aqui), distance(desde, Pie(muro.cara, desde)));
    // Along a curved wall the insert turns by the angle that it has moved round the centre.
    if (muro.cara.radio) abertura.insercion.rotation += angle(muro.cara.centro, *aqui) - angle(muro.cara.centro, desde);
    return planEn(muro, abertura, 0, girada);
}
