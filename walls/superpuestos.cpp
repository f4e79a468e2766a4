#include "superpuestos.h"

#include "contorno.h"
#include "franja.h"
#include "geometria_plana.h"
#include "geometry/curves.h"

#include <map>

using namespace engine;

namespace {

// What encloses the others: their faces, the open ends of their walls, and the sides of their gaps.
struct Borde {
    enum Clase { Linea, Tapa, Hueco } clase;
    Shape forma;
    Box caja;
    Esquina de;
};

class Otros {
public:
    // Only all walls together tell on which side of a step one stands; theirs begin there among these.
    Otros(const Planta &planta, const Contorno &deTodos, std::size_t primero)
        : muros(planta.muros), huecos(planta.huecos), todas(deTodos), suyos(primero), contorno(muros, muros.size()),
          abiertos(huecos, huecos.size()) {
        const auto libres = contorno.libres();
        for (std::size_t m = 0; m < muros.size(); ++m) {
            masGrueso = std::max(masGrueso, GruesoDe(muros[m]));
            for (int i = 0; i < 2 && contorno.cuenta(m); ++i) {
                const Esquina cara{m, i, 0}, fin{m, 0, i};
                if (Largo(contorno.cara(cara)) > cerca) pon(Borde::Linea, contorno.cara(cara), cara);
                if (libres[m][i]) pon(Borde::Tapa, Line{contorno.en(fin), contorno.en(fin.otraCara())}, fin);
            }
        }
        for (std::size_t m = 0; m < huecos.size(); ++m)
            for (const int i : {0, 1})
                pon(Borde::Hueco, huecos[m].caras[i], {m, i, 0});
    }

    struct Junto { // what a wall meets, and the walls that it crosses, or along which it runs half inside them
        std::vector<const Borde *> bordes;
        std::map<const Muro *, bool> enteros;
    };
    Junto junto(const Muro &muro) const {
        Box sitio;
        for (const Cara &cara : muro.caras)
            if (Largo(cara) > cerca) sitio.add(curves::box(FormaDe(cara)));
        sitio = sitio.grown(std::max(2 * GruesoDe(muro), masGrueso) + cerca); // a step has no thickness
        Junto hallado;
        for (const Borde &borde : todos) {
            if (!borde.caja.meets(sitio)) continue;
            hallado.bordes.push_back(&borde);
            const Muro &otro = muroDe(borde);
            const auto [cual, nuevo] = hallado.enteros.try_emplace(&otro);
            if (!nuevo) continue;
            const bool mezclan = seMezclan(muro, otro);
            cual->second =
                borde.clase == Borde::Hueco ? mezclan && sobresale(muro, otro) : mezclan || seCruzan(muro, otro);
        }
        return hallado;
    }

    enum Sitio { Fuera, Igual, Dentro };
    // Of a point of a face that looks to that side.
    Sitio sitioDe(const Junto &junto, Point p, Point fuera) const {
        std::optional<Sitio> encima;
        double menor = std::numeric_limits<double>::infinity(), mira = 0;
        for (const Borde *borde : junto.bordes) {
            const auto cercano = curves::nearest(borde->forma, p);
            if (cierraEscalon(*borde) && (MismoPunto(cercano->point, curves::start(borde->forma)) ||
                                          MismoPunto(cercano->point, curves::end(borde->forma))))
                continue;
            const Point suyo = afuera(*borde, cercano->point);
            const double igual = dot(suyo, fuera);
            const bool entero = junto.enteros.at(&muroDe(*borde));
            if (cercano->distance < cerca && std::abs(igual) > 0.99 && !entero) {
                if (borde->clase == Borde::Linea && igual > 0) return Igual;
                const bool abre = igual > 0 ? borde->clase == Borde::Hueco : borde->clase == Borde::Tapa;
                encima = std::max(encima.value_or(Fuera), abre ? Dentro : Fuera);
            }
            // At a corner that side counts which the point faces most.
            const double frente = dot(suyo, p - cercano->point);
            if (cercano->distance > menor + cerca / 10 ||
                (cercano->distance > menor - cerca / 10 && std::abs(frente) < std::abs(mira)))
                continue;
            menor = std::min(menor, cercano->distance);
            mira = frente;
        }
        if (encima) return *encima;
        const auto enEntero = [&](const auto &otro) { return otro.second && ContieneMuro(*otro.first, p); };
        const bool dentro = mira < -cerca / 10 && menor < masGrueso; // beside the corner of an open side it is just 0
        return dentro && std::ranges::none_of(junto.enteros, enEntero) ? Dentro : Fuera;
    }

private:
    void pon(Borde::Clase clase, const Cara &linea, const Esquina &de) {
        const Shape forma = FormaDe(linea);
        todos.push_back({clase, forma, curves::box(forma), de});
    }
    const Muro &muroDe(const Borde &borde) const {
        return (borde.clase == Borde::Hueco ? huecos : muros)[borde.de.muro];
    }
    // What closes a step beside a thicker wall has that one behind it: beside its end it tells nothing.
    bool cierraEscalon(const Borde &borde) const {
        return borde.clase == Borde::Linea && Largo(muros[borde.de.muro].caras[1 - borde.de.cara]) < cerca;
    }
    Point afuera(const Borde &borde, Point p) const {
        return borde.clase == Borde::Linea   ? todas.haciaAfuera({suyos + borde.de.muro, borde.de.cara, 0}, p)
               : borde.clase == Borde::Hueco ? abiertos.haciaAfuera(borde.de, p)
                                             : caraAfuera(borde);
    }
    Point caraAfuera(const Borde &tapa) const { // square to it: it may be askew
        const Line &linea = std::get<Line>(tapa.forma);
        const Point rumbo = Unidad(linea.end - linea.start), lado{-rumbo.y, rumbo.x};
        return dot(lado, contorno.haciaDentro(tapa.de)) > 0 ? lado * -1 : lado;
    }
    static bool seMezclan(const Muro &uno, const Muro &otro) {
        const Cara &a = uno.caras[0], &b = otro.caras[0];
        const double grueso = std::max(GruesoDe(uno), GruesoDe(otro));
        if (!a.radio != !b.radio ||
            (a.radio ? !MismoPunto(a.centro, b.centro) : SeCruzan(Direccion(uno), Direccion(otro))))
            return false;
        const Franja franja(uno, 1);
        const auto [bajo, alto] = std::minmax({franja.lado(otro.caras[0].start), franja.lado(otro.caras[1].start)});
        if (alto < cerca || bajo > franja.ancho - cerca || franja.ancho < cerca ||
            (std::abs(bajo) < cerca && std::abs(alto - franja.ancho) < cerca))
            return false; // beside it, or the same, or a step
        const auto [desde, hasta] = std::minmax({franja.hondo(b.start), franja.hondo(b.end)});
        return std::min(hasta, 0.) - std::max(desde, -Largo(a)) > grueso + cerca;
    }
    static bool sobresale(const Muro &uno, const Muro &otro) { // at the side of that one
        const Franja franja(otro, 1);
        return std::ranges::any_of(uno.caras, [&](const Cara &cara) {
            const double lado = franja.lado(cara.start);
            return lado < -cerca || lado > franja.ancho + cerca;
        });
    }
    static bool seCruzan(const Muro &uno, const Muro &otro) {
        for (const Cara &a : uno.caras)
            for (const Cara &b : otro.caras) {
                const auto cortes = curves::intersections(FormaDe(a), FormaDe(b));
                if (std::ranges::none_of(cortes, [&](Point p) {
                        return std::ranges::none_of(std::array{a.start, a.end, b.start, b.end},
                                                    [&](Point fin) { return MismoPunto(p, fin); });
                    }))
                    return false;
            }
        return true;
    }

    Muros muros, huecos;
    const Contorno &todas;
    const std::size_t suyos;
    const Contorno contorno, abiertos;
    std::vector<Borde> todos;
    double masGrueso = 0;
};

struct Trozo { // of a face, in lengths from its start
    double desde, hasta;
    Point a, b;
};
using Trozos = std::vector<Trozo>;

Trozos loQueQueda(const Contorno &contorno, const Esquina &cara, const Otros &otros, const Otros::Junto &junto,
                  bool cede) {
    const Cara linea = contorno.cara(cara);
    const double largo = Largo(linea);
    const Shape forma = FormaDe(linea);
    std::vector<std::pair<double, Point>> cortes{{0, linea.start}, {largo, linea.end}};
    const auto corta = [&](Point p) {
        const double hasta = curves::nearest(forma, p)->along;
        if (std::ranges::none_of(cortes, [&](const auto &corte) { return std::abs(corte.first - hasta) < cerca; }))
            cortes.emplace_back(hasta, p);
    };
    for (const Borde *borde : junto.bordes) // their corners first: what meets there ends in one point
        for (const Point p : {curves::start(borde->forma), curves::end(borde->forma)})
            if (curves::nearest(forma, p)->distance < cerca) corta(p);
    for (const Borde *borde : junto.bordes)
        for (const Point p : curves::intersections(forma, borde->forma))
            corta(p);
    std::ranges::sort(cortes, {}, &std::pair<double, Point>::first);
    Trozos quedan;
    for (std::size_t i = 1; i < cortes.size(); ++i) {
        const auto &[desde, a] = cortes[i - 1];
        const auto &[hasta, b] = cortes[i];
        const Point medio = curves::pointAt(forma, (desde + hasta) / 2);
        const auto sitio = otros.sitioDe(junto, medio, contorno.haciaAfuera(cara, medio));
        if (sitio == Otros::Dentro || (sitio == Otros::Igual && cede)) continue;
        if (!quedan.empty() && quedan.back().hasta == desde)
            quedan.back().hasta = hasta, quedan.back().b = b;
        else
            quedan.push_back({desde, hasta, a, b});
    }
    return quedan;
}

// What is left of both faces, paired again: where one of them opens, the wall is two.
class Reparto {
public:
    Reparto(Muros &todos, std::size_t cual, std::array<Trozos, 2> partes)
        : muro(todos[cual]), contorno(todos, todos.size()), eje{cual, Largo(muro.caras[0]) < cerca, 0},
          quedan(std::move(partes)) {}

    Muros piezas() {
        separa();
        Muros hechas;
        for (std::size_t tramo = 0; tramo <= separaciones.size(); ++tramo) {
            const std::array suyos{en(0, tramo), en(1, tramo)};
            if (!suyos[0] && !suyos[1]) continue;
            Muro pieza = muro;
            for (const int k : {0, 1}) {
                const Cara &entera = muro.caras[k];
                if (suyos[k]) {
                    pieza.caras[k].start = suyos[k]->a, pieza.caras[k].end = suyos[k]->b;
                } else if (Largo(entera) > cerca) {
                    const Point aqui = Pie(entera, suyos[1 - k]->a);
                    pieza.caras[k] = Line{aqui, aqui};
                }
            }
            pieza.cerrado[0] = muro.cerrado[0] && MismoPunto(pieza.caras[0].start, muro.caras[0].start);
            pieza.cerrado[1] = muro.cerrado[1] && MismoPunto(pieza.caras[0].end, muro.caras[0].end);
            if (!hechas.empty()) pieza.ids = {}, pieza.modelo = muro.ids[0] ? muro.ids[0] : muro.modelo;
            hechas.push_back(pieza);
        }
        return hechas;
    }

private:
    using Lugares = std::array<double, 2>; // along the wall, on each face

    double a(Point p) const { return contorno.avance(eje, p); }
    void separa() {
        const double grueso = GruesoDe(muro);
        std::array<std::vector<Lugares>, 2> bocas; // from where to where
        for (const int k : {0, 1})
            for (std::size_t i = 1; i < quedan[k].size(); ++i)
                bocas[k].push_back({a(quedan[k][i - 1].b), a(quedan[k][i].a)});
        const auto lejos = [](const Lugares &una, const Lugares &otra) { return std::abs(una[0] - otra[0]); };
        for (const Lugares &boca : bocas[0]) {
            separaciones.push_back({std::midpoint(boca[0], boca[1]), boca[0]});
            const auto enfrente =
                std::ranges::min_element(bocas[1], {}, [&](const Lugares &otra) { return lejos(boca, otra); });
            if (enfrente == bocas[1].end() || lejos(boca, *enfrente) >= grueso ||
                std::ranges::any_of(bocas[0],
                                    [&](const Lugares &una) { return lejos(una, *enfrente) < lejos(boca, *enfrente); }))
                continue;
            separaciones.back()[1] = std::midpoint((*enfrente)[0], (*enfrente)[1]);
            bocas[1].erase(enfrente);
        }
        for (const Lugares &boca : bocas[1])
            separaciones.push_back({boca[0], std::midpoint(boca[0], boca[1])});
        std::ranges::sort(separaciones);
        for (const int k : {0, 1})
            for (const Lugares &lugar : separaciones)
                parte(k, lugar[k]);
    }
    void parte(int k, double lugar) { // the face that goes on there
        const auto suyo = std::ranges::find_if(
            quedan[k], [&](const Trozo &trozo) { return a(trozo.a) < lugar - cerca && a(trozo.b) > lugar + cerca; });
        if (suyo == quedan[k].end()) return;
        const Shape forma = FormaDe(muro.caras[k]);
        const double junto = std::lerp(suyo->desde, suyo->hasta, (lugar - a(suyo->a)) / (a(suyo->b) - a(suyo->a)));
        const Point corte = curves::pointAt(forma, junto);
        const Trozo resto{junto, suyo->hasta, corte, suyo->b};
        suyo->hasta = junto, suyo->b = corte;
        quedan[k].insert(suyo + 1, resto);
    }
    const Trozo *en(int k, std::size_t tramo) const {
        for (const Trozo &trozo : quedan[k]) {
            const double medio = std::midpoint(a(trozo.a), a(trozo.b));
            const auto antes = std::ranges::count_if(separaciones, [&](const Lugares &l) { return l[k] < medio; });
            if (std::size_t(antes) == tramo) return &trozo;
        }
        return nullptr;
    }

    const Muro muro;
    const Contorno contorno;
    const Esquina eje;
    std::array<Trozos, 2> quedan;
    std::vector<Lugares> separaciones;
};

} // namespace

Muros Recorta(const Planta &unos, const Planta &otros, bool ceden) {
    const Muros &antes = unos.muros;
    Muros juntos = antes, despues = antes;
    juntos.insert(juntos.end(), otros.muros.begin(), otros.muros.end());
    const Contorno contorno(juntos, juntos.size());
    const Otros alrededor(otros, contorno, antes.size());
    for (std::size_t m = 0; m < antes.size(); ++m) {
        const auto junto = alrededor.junto(antes[m]);
        if (junto.bordes.empty() || antes[m].borrado) continue;
        std::array<Trozos, 2> quedan;
        bool entero = true;
        for (const int k : {0, 1}) {
            const Cara &cara = antes[m].caras[k];
            if (Largo(cara) < cerca) continue;
            quedan[k] = loQueQueda(contorno, {m, k, 0}, alrededor, junto, ceden);
            entero &= quedan[k].size() == 1 && quedan[k][0].a == cara.start && quedan[k][0].b == cara.end;
        }
        if (entero) continue;
        const Muros piezas = Reparto(juntos, m, std::move(quedan)).piezas();
        despues[m].borrado = piezas.empty();
        if (piezas.empty()) continue;
        despues[m] = piezas[0];
        despues.insert(despues.end(), piezas.begin() + 1, piezas.end());
    }
    return despues;
}
