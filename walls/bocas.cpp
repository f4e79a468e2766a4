// The gaps that a new wall opens. It is parted along its length at every corner ahead, so that each part runs into one
// thing alone. The part at the user's point looks first; its neighbours go on from its level.
#include "apertura.h"

#include "geometria_plana.h"
#include "geometry/curves.h"

using namespace engine;

// Where a part of the wall crosses an edge.
struct Apertura::Cruce {
    Boca boca;           // from the side that the part shares with its neighbour
    double nivel, medio; // how far ahead: on that side, and in the middle of the part
    bool entra;          // a wall begins there; else it ends
};

std::vector<std::optional<Apertura::Boca>> Apertura::bocas() const {
    const std::vector<Borde> todos = bordes();
    if (!toca(todos)) return {}; // it ends in the open
    const std::vector<double> cortes = partes(todos);
    const int cuantas = int(cortes.size()) - 1;
    int primera = 0; // the part at the user's point
    while (primera < cuantas && cortes[primera + 1] <= franja.lado(lugar) + cerca)
        ++primera;

    std::vector<std::optional<Boca>> halladas(cuantas);
    double nivel = franja.hondo(lugar);
    for (int i = primera; i < cuantas; ++i) { // towards the second face
        halladas[i] = bocaDelante(todos, cortes[i], cortes[i + 1], nivel);
        if (!halladas[i]) break;
        nivel = franja.hondo(halladas[i]->b);
    }
    nivel = franja.hondo(primera < cuantas && halladas[primera] ? halladas[primera]->a : lugar);
    for (int i = primera - 1; i >= 0; --i) { // towards the first
        halladas[i] = bocaDelante(todos, cortes[i + 1], cortes[i], nivel);
        if (!halladas[i]) break;
        std::swap(halladas[i]->a, halladas[i]->b);
        nivel = franja.hondo(halladas[i]->a);
    }
    return halladas;
}

std::vector<Apertura::Borde> Apertura::bordes() const {
    std::vector<Borde> todos;
    const auto libres = contorno.libres();
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (int i = 0; i < 2 && contorno.cuenta(m); ++i) {
            const Esquina cara{m, i, 0}, fin{m, 0, i};
            todos.push_back({contorno.cara(cara), cara});
            if (libres[m][i]) todos.push_back({Line{contorno.en(fin), contorno.en(fin.otraCara())}, fin, true});
        }
    return todos;
}

// Whether the last stretch of it, as it was drawn, meets anything at all.
bool Apertura::toca(const std::vector<Borde> &todos) const {
    if (contorno.hayMuro(lugar, extremo.muro)) return true;
    double masGrueso = 0; // several may leave as much between them
    for (std::size_t m = 0; m < muros.size(); ++m)
        if (contorno.cuenta(m)) masGrueso = std::max(masGrueso, GruesoDe(muros[m]));
    const double tramo = std::min(masGrueso, Largo(nuevas[0]) / 2);
    const auto enTramo = [&](Point p) {
        return franja.lado(p) > -holgura && franja.lado(p) < franja.ancho + holgura && franja.hondo(p) < holgura &&
               franja.hondo(p) > -tramo;
    };
    const Line fin{ExtremoDe(nuevas[0], extremo.cual), ExtremoDe(nuevas[1], extremo.cual)};
    return std::ranges::any_of(todos, [&](const Borde &borde) {
        if (enTramo(borde.linea.start) || enTramo(borde.linea.end)) return true;
        return std::ranges::any_of(std::array{Cara(fin), nuevas[0], nuevas[1]}, [&](const Cara &lado) {
            return std::ranges::any_of(curves::intersections(FormaDe(lado), FormaDe(borde.linea)), enTramo);
        });
    });
}

// Where the wall is parted, measured across it.
std::vector<double> Apertura::partes(const std::vector<Borde> &todos) const {
    std::vector<double> cortes{std::clamp(franja.lado(lugar), 0.0, franja.ancho)};
    for (const Borde &borde : todos)
        for (const Point p : {borde.linea.start, borde.linea.end})
            cortes.push_back(franja.lado(p));
    std::ranges::sort(cortes);
    std::vector<double> distintos{0};
    for (const double corte : cortes)
        if (corte > distintos.back() + cerca && corte < franja.ancho - cerca) distintos.push_back(corte);
    distintos.push_back(franja.ancho);
    return distintos;
}

// The gap that a part of the wall opens, between the side that it shares with its neighbour and the other one. At its
// neighbour's level it stands in a wall already, or else it goes on to the next one.
std::optional<Apertura::Boca> Apertura::bocaDelante(const std::vector<Borde> &todos, double junto, double aparte,
                                                    double nivel) const {
    constexpr double masAlla = 2; // thicknesses: the next wall belongs to the same joint
    std::optional<Boca> dentro;
    for (const Cruce &cruce : cruces(todos, junto, aparte)) {
        const double delante = cruce.nivel - nivel;
        if (delante > holgura) {
            if (!dentro && cruce.entra && delante < masAlla * grueso) return cruce.boca;
            return dentro;
        }
        if (cruce.entra && !dentro) dentro = cruce.boca;
        if (!cruce.entra && delante < -holgura) dentro.reset(); // it came out again before
    }
    return dentro;
}

// The edges that a part of the wall crosses, the first one first.
std::vector<Apertura::Cruce> Apertura::cruces(const std::vector<Borde> &todos, double junto, double aparte) const {
    const auto esquinaEn = [&](const Cara &linea, Point p) { // the corner itself, when it is there
        return MismoPunto(linea.start, p) ? linea.start : MismoPunto(linea.end, p) ? linea.end : p;
    };
    const Cara medio = franja.a((junto + aparte) / 2), unLado = franja.a(junto), otroLado = franja.a(aparte);
    const double desde = principio(junto);
    std::vector<Cruce> hallados;
    for (const Borde &borde : todos)
        for (const Point p : Cortes(medio, borde.linea)) {
            const auto a = CorteCaras(unLado, borde.linea, p), b = CorteCaras(otroLado, borde.linea, p);
            if (!a || !b) continue;
            const bool sesgada = distance(*a, *b) > alcanceCasiEnLinea * grueso;
            if (sesgada && !borde.abierto && doblaAqui(borde.de)) continue;
            const Boca boca{borde, esquinaEn(borde.linea, *a), esquinaEn(borde.linea, *b)};
            const double hondo = franja.hondo(p), nivel = franja.hondo(boca.a, hondo);
            if (nivel >= desde) hallados.push_back({boca, nivel, hondo, entraEn(borde, p)});
        }
    std::ranges::sort(hallados, {}, &Cruce::medio);
    return hallados;
}

// Edges in the first half of the wall belong to its other end.
double Apertura::principio(double lado) const {
    const auto otroFin = [&](int cara) {
        const Esquina otra{extremo.muro, cara, 1 - extremo.cual};
        return contorno.cara(otra).radio ? -Largo(contorno.cara(otra)) : franja.hondo(contorno.en(otra));
    };
    return std::midpoint(std::lerp(otroFin(0), otroFin(1), lado / franja.ancho), franja.hondo(lugar));
}

// Whether the strip enters a wall there; else it leaves one.
bool Apertura::entraEn(const Borde &borde, Point p) const {
    const Point afuera = borde.abierto ? contorno.haciaDentro(borde.de) * -1 : contorno.haciaAfuera(borde.de, p);
    return dot(afuera, franja.rumbo(p)) < 0;
}

// Its wall ends at this very point, nearly in line with the new one: a step closes what is between them.
bool Apertura::doblaAqui(const Esquina &cara) const {
    return std::ranges::any_of(std::array{cara, cara.otroExtremo()}, [&](const Esquina &fin) {
        return (MismoPunto(contorno.en(fin), lugar) || MismoPunto(contorno.en(fin.otraCara()), lugar)) &&
               std::abs(dot(contorno.haciaDentro(fin), rumbo)) > casiEnLinea;
    });
}
