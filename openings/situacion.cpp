#include "situacion.h"

#include "geometria_plana.h"
#include "geometry/curves.h"
#include "segun.h"

using namespace engine;

namespace {

// Lengths along the face at which the opening begins and ends.
using Extremos = std::pair<double, double>;

bool esCurva(const CarasMuro &muro, const Carpinteria &pieza) { // bent with the wall
    const auto sigueAlMuro = Segun{[](const Vano &vano) { return vano.radial; }, [](const Ventana &) { return true; },
                                   [](const UnoDe<Puerta, Armario, Propia> auto &) { return false; }};
    return muro.cara.radio && std::visit(sigueAlMuro, pieza);
}

bool muroALaDerecha(const CarasMuro &muro) { // of the way in which the face runs
    const auto &[cara, opuesta] = std::tie(muro.cara, muro.opuesta);
    return cara.radio ? opuesta.radio > cara.radio
                      : LadoDeRecta(cara.start, cara.end, midpoint(opuesta.start, opuesta.end)) < 0;
}

// A straight door in a curved wall takes up more of the face than its width. 0: it is wider than the whole circle.
double largoEnCara(const CarasMuro &muro, const Carpinteria &pieza) {
    const double ancho = Largo(pieza), diametro = 2 * muro.cara.radio;
    if (!diametro || esCurva(muro, pieza)) return ancho;
    return ancho < diametro ? diametro * std::asin(ancho / diametro) : 0;
}

std::optional<Extremos> extremos(const CarasMuro &muro, const Carpinteria &pieza, const Modo &modo, Point puntero,
                                 bool espejo) {
    const double ancho = largoEnCara(muro, pieza), largo = Largo(muro.cara);
    const Tramo libre = TramoEnfrentado(muro);
    const auto cabe = [&](double desde, double hasta) -> std::optional<Extremos> {
        const auto [primero, ultimo] = std::minmax(desde, hasta);
        if (ancho < cerca || primero < libre.desde - cerca || ultimo > libre.hasta + cerca) return {};
        return Extremos{std::clamp(desde, libre.desde, libre.hasta), std::clamp(hasta, libre.desde, libre.hasta)};
    };
    const Shape forma = FormaDe(muro.cara);
    const auto hasta = [&](Point p) { return curves::nearest(forma, p)->along; };
    const bool armario = std::holds_alternative<Armario>(pieza);
    if (!armario && modo.tipo == Modo::Libre) {
        const int mano = (esCurva(muro, pieza) || muroALaDerecha(muro)) != espejo ? 1 : -1;
        const double aqui = hasta(puntero);
        const auto asi = cabe(aqui, aqui + mano * ancho);
        return asi ? asi : cabe(aqui, aqui - mano * ancho);
    }
    const int sentido = distance(puntero, muro.cara.end) < distance(puntero, muro.cara.start) ? -1 : 1;
    if (!armario && modo.tipo == Modo::ADistancia) {
        const double desde = sentido > 0 ? double(modo.distancia) : largo - modo.distancia;
        return cabe(desde, desde + sentido * ancho);
    }
    double centro = (libre.desde + libre.hasta) / 2; // for wardrobes and "Longitud máxima"
    if (!armario && modo.tipo == Modo::CentradaInterior) centro = largo / 2;
    if (!armario && modo.tipo == Modo::CentradaExterior) centro = hasta(curves::middle(FormaDe(muro.opuesta)));
    return cabe(centro - sentido * ancho / 2, centro + sentido * ancho / 2);
}

// The ends of an opening from a to b on the other face of a curved wall. The jambs are parallel, not radial.
std::optional<std::pair<Point, Point>> mochetasParalelas(const Arc &opuesta, Point a, Point b) {
    const Point medio = (a - b) * 0.5, afuera = midpoint(a, b) - opuesta.centre;
    const auto corte = [&](Point desde) {
        const Point hasta = PuntoADistancia(desde, desde + afuera, 2 * opuesta.radius);
        return curves::intersections(Line{desde, hasta}, opuesta);
    };
    const std::vector<Point> primera = corte(opuesta.centre + medio), segunda = corte(opuesta.centre - medio);
    if (primera.empty() || segunda.empty()) return {};
    return std::pair{primera.front(), segunda.front()};
}

} // namespace

double Hundido(const Carpinteria &pieza, double grueso) {
    const auto segunLado = [&](const UnoDe<Puerta, Propia> auto &p) {
        const double holgura = grueso - p.fondo; // a block's name rounds the depth of a frame that fills the wall
        return holgura > 0.0005_m ? (int(p.lado) - 1) * holgura / 2 : 0;
    };
    return std::visit(Segun{segunLado, [](const UnoDe<Vano, Ventana, Armario> auto &) { return 0.0; }}, pieza);
}

std::optional<Hueco> Situa(const CarasMuro &muro, const Carpinteria &pieza, const Modo &modo, Point puntero,
                           bool espejo) {
    const auto tramo = extremos(muro, pieza, modo, puntero, espejo);
    if (!tramo) return {};
    const Shape cara = FormaDe(muro.cara), opuesta = FormaDe(muro.opuesta);
    const Point a = curves::pointAt(cara, tramo->first), b = curves::pointAt(cara, tramo->second);
    Hueco hueco{{a, b}, {curves::nearest(opuesta, a)->point, curves::nearest(opuesta, b)->point}, {}};
    const int sentido = tramo->second > tramo->first ? 1 : -1;
    double rumbo = angle(a, b); // of the block's x axis
    bool derecha = (sentido > 0) == muroALaDerecha(muro);
    if (esCurva(muro, pieza)) {
        rumbo = angle(muro.cara.centro, a) + sentido * pi / 2;
        derecha = sentido > 0;
    } else if (muro.cara.radio) {
        // A straight opening in a curved wall lies along the chord.
        const auto mochetas = mochetasParalelas(std::get<Arc>(opuesta), a, b);
        if (!mochetas) return {};
        hueco.opuesta = {mochetas->first, mochetas->second};
    }
    hueco.bloque.at = PuntoADistancia(a, hueco.opuesta[0], Hundido(pieza, distance(a, hueco.opuesta[0])));
    // Its y axis leads out of the wall.
    hueco.bloque.rotation = normalAngle(derecha ? rumbo : rumbo + pi);
    hueco.bloque.xScale = derecha ? 1 : -1;
    return hueco;
}
