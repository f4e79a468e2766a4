#include "uniones.h"

#include "contorno.h"
#include "franja.h"
#include "geometria_plana.h"
#include "geometry/curves.h"

using namespace engine;

namespace {

// How far faces may run on to their corner, in thicknesses: that of two walls on opposite sides of a bend by 30°.
constexpr double casiRecto = 2.001;

// One end of a new wall, and what it opens.
class Apertura {
public:
    Apertura(Muros &todos, Extremo fin)
        : muros(todos), extremo(fin), contorno(todos, fin.muro), franja(todos[fin.muro], fin.cual),
          nuevas(todos[fin.muro].caras), rumbo(contorno.haciaDentro({fin.muro, 0, fin.cual})),
          holgura(std::max(10 * cerca, franja.ancho / 100)) {}

    void une(Point lugar, bool fijo) {
        donde = lugar;
        if (!esquina(lugar)) abre(lugar, fijo);
        for (int cara = 0; cara < 2; ++cara)
            abreAlLado({extremo.muro, cara, extremo.cual});
        tapa();
    }

private:
    struct Borde { // of what is there: a face, or the open end of a wall
        Cara linea{};
        Esquina de{};
        bool tapa = false;
    };
    struct Luz { // what a part of the strip lights
        Borde borde{};
        Point a{}, b{}; // towards the first face, and towards the second
    };

    bool esquina(Point lugar);
    std::optional<Point> corteCon(int cara, const Esquina &con) const;
    bool seCortan(int cara, const Esquina &con) const;
    void empalma(int cara, const Esquina &con);
    void junta(int cara, Esquina con);
    void abre(Point lugar, bool fijo);
    bool toca(const std::vector<Borde> &todos) const;
    bool roza(Point lugar);
    void abreAlLado(const Esquina &mia);
    void tapa();
    std::vector<Borde> bordes() const;
    std::optional<Point> roce(const Cara &linea) const;
    std::vector<double> partes(const std::vector<Borde> &todos, Point lugar) const;
    std::optional<Luz> ilumina(const std::vector<Borde> &todos, double desde, double hasta, bool vecina,
                               double nivel) const;
    Esquina finDe(int cara, const Luz &luz) const;
    bool rodea(int cara, const Luz &luz);
    bool sobra(int cara, const Luz &luz);
    void quita(const Luz &luz);
    void quitaSombra(Luz &una, Luz &otra);
    void parte(const Esquina &cara, std::array<Point, 2> bocas);
    void acaba(int cara, Point p) { contorno.en({extremo.muro, cara, extremo.cual}) = p; }
    Point afuera(const Borde &borde, Point p) const {
        return borde.tapa ? contorno.haciaDentro(borde.de) * -1 : contorno.haciaAfuera(borde.de, p);
    }
    bool doblaAqui(const Esquina &cara) const;
    bool tras(const Esquina &fin) const;   // a wall passes between it and the new one
    bool tapado(const Esquina &fin) const; // the new wall lies over it, and ends a little beyond
    bool mio(const Esquina &e) const {     // the new wall ends there too, with its other end
        const auto mia = [&](const Esquina &esquina) {
            const Esquina otra{extremo.muro, 0, 1 - extremo.cual};
            return MismoPunto(contorno.en(otra), contorno.en(esquina)) ||
                   MismoPunto(contorno.en(otra.otraCara()), contorno.en(esquina));
        };
        return mia(e) || mia(e.otraCara());
    }
    bool libre(const Esquina &e) const { return contorno.libre(e) && !mio(e); }
    bool hayMuro(Point p) const {
        for (std::size_t m = 0; m < muros.size(); ++m)
            if (contorno.cuenta(m) && ContieneMuro(muros[m], p)) return true;
        return false;
    }

    Muros &muros;
    const Extremo extremo;
    const Contorno contorno;
    const Franja franja;
    const std::array<Cara, 2> nuevas; // the faces of the new wall as they were drawn
    const Point rumbo;                // from the junction along it
    const double holgura;             // what was typed is near: in millimetres whole ones
    Point donde{};                    // where the user ended it
    double lejos = 0;                 // corners farther away are cut off by a step
    std::vector<Muro> pasos;          // pieces that close steps
};

// From the free end of a wall the new one makes a corner with it, at any angle:
// each of its faces meets the one that is next when turning from it around the
// junction. Several walls may end there without touching, in line on one axis.
bool Apertura::esquina(Point lugar) {
    std::vector<Esquina> finales;
    bool dentro = false; // a wall that goes on there
    lejos = franja.ancho;
    for (std::size_t m = 0; m < muros.size(); ++m) {
        if (!contorno.cuenta(m)) continue;
        bool acaba = false;
        for (const Esquina &e : {Esquina{m, 0, 0}, Esquina{m, 0, 1}}) {
            const Point una = contorno.en(e), otra = contorno.en(e.otraCara());
            const auto entre = [&](Point p) {
                return distance(una, p) + distance(p, otra) < distance(una, otra) + holgura;
            };
            if ((entre(lugar) || (tapado(e) && entre(lugar - contorno.haciaDentro(e) * contorno.avance(e, lugar)))) &&
                libre(e) && !tras(e))
                finales.push_back(e), acaba = true;
        }
        const bool alli = acaba || ContieneMuro(muros[m], lugar);
        if (alli) lejos = std::max(lejos, GruesoDe(muros[m]));
        dentro |= alli && !acaba;
    }
    if (dentro)
        std::erase_if(finales, [&](const Esquina &e) {
            return !MismoPunto(contorno.en(e), lugar) && !MismoPunto(contorno.en(e.otraCara()), lugar);
        });
    if (finales.empty()) return false;
    const auto giro = [&](const Esquina &e) {
        const Point suyo = contorno.haciaDentro(e);
        return normalAngle(std::atan2(cross(rumbo, suyo), dot(rumbo, suyo)));
    };
    const auto [primera, ultima] = std::ranges::minmax(finales, {}, giro);
    if (giro(primera) < 1e-3 || giro(ultima) > 2 * pi - 1e-3) return true; // along a wall that is there
    // Each wall shows its right face to the one that comes before it, and its
    // left face to the one after.
    const auto esIzquierda = [&](const Esquina &e, Point suyo) {
        return dot(contorno.haciaAfuera(e, contorno.en(e)), Point{-suyo.y, suyo.x}) > 0;
    };
    const bool izquierda = esIzquierda({extremo.muro, 1, extremo.cual}, rumbo);
    const auto caraDe = [&](const Esquina &e, bool laIzquierda) {
        return esIzquierda(e, contorno.haciaDentro(e)) == laIzquierda ? e : e.otraCara();
    };
    const std::array<std::pair<int, Esquina>, 2> lados{
        {{izquierda, caraDe(primera, false)}, {!izquierda, caraDe(ultima, true)}}};
    const bool seguido = std::ranges::any_of(lados, [&](const auto &lado) {
        return !seCortan(lado.first, lado.second) && dot(contorno.haciaDentro(lado.second), rumbo) < 0;
    });
    for (const auto &[cara, con] : lados)
        if (seguido)
            empalma(cara, con);
        else if (seCortan(cara, con))
            junta(cara, con);
        else // arcs that bend away from each other: both keep their ends
            pasos.push_back(Escalon(muros, con, contorno.en({extremo.muro, cara, extremo.cual})));
    muros.insert(muros.end(), pasos.begin(), pasos.end());
    return true;
}

bool Apertura::tras(const Esquina &fin) const {
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (int i = 0; i < 2 && m != fin.muro && contorno.cuenta(m); ++i) {
            const Cara &cara = contorno.cara({m, i, 0});
            for (const Point p : {contorno.en(fin), contorno.en(fin.otraCara())}) {
                const double avance = contorno.avance({m, i, 0}, p);
                if (Largo(cara) > cerca && EstaEn(cara, p) && avance > cerca && avance < Largo(cara) - cerca &&
                    dot(contorno.haciaAfuera({m, i, 0}, p), rumbo) < 0)
                    return true;
            }
        }
    return false;
}

bool Apertura::tapado(const Esquina &fin) const {
    const Muro nuevo{.caras = nuevas};
    const Point suyo = contorno.haciaDentro(fin), poco = suyo * (2 * cerca); // one that ends at its side is not
    const auto dentro = [&](Point p) { return ContieneMuro(nuevo, p) && ContieneMuro(nuevo, p + poco); };
    const double faltan = -contorno.avance(fin, donde);
    return !contorno.cara(fin).radio && SeCruzan(suyo, rumbo) && faltan > cerca && faltan < casiRecto * franja.ancho &&
           dentro(contorno.en(fin)) && dentro(contorno.en(fin.otraCara()));
}

// A line that goes on from an arc meets it twice, as far before its end as beyond: there it would bend into the room.
std::optional<Point> Apertura::corteCon(int cara, const Esquina &con) const {
    const Cara &suya = contorno.cara(con);
    const Point fin = contorno.en(con);
    const auto corte = CorteCaras(nuevas[cara], suya, fin);
    if (!corte || !suya.radio || nuevas[cara].radio || contorno.avance(con, *corte) > -cerca) return corte;
    const Point otro = Pie(nuevas[cara], suya.centro) * 2 - *corte;
    return distance(otro, fin) < distance(*corte, fin) + cerca ? otro : *corte;
}

// Nearly in line, faces would meet far outside the plan.
bool Apertura::seCortan(int cara, const Esquina &con) const {
    const auto corte = corteCon(cara, con);
    return corte &&
           (dot(contorno.haciaDentro(con), rumbo) > -0.8 || distance(*corte, contorno.en(con)) < casiRecto * lejos);
}

// It begins where the other ends; a piece closes the step between walls of
// different thickness.
void Apertura::empalma(int cara, const Esquina &con) {
    const Point desde = contorno.en(con), suyo = contorno.haciaDentro(con);
    const Point hasta = CorteCaras(nuevas[cara], Line{desde, desde + Point{-suyo.y, suyo.x}}, desde).value_or(desde);
    acaba(cara, hasta);
    if (!MismoPunto(desde, hasta)) pasos.push_back(Escalon(muros, con, hasta));
}

void Apertura::junta(int cara, Esquina con) {
    const Point corte = *corteCon(cara, con);
    while (contorno.avance(con, corte) > Largo(contorno.cara(con)) + cerca) { // covered whole: the next in line is cut
        const auto siguiente = contorno.sigue(con.otroExtremo());
        if (!siguiente) {
            if (!contorno.cara(con).radio) break; // turned until the next wall comes; an arc would go all around
            contorno.en(con) = contorno.en(con.otroExtremo());
            pasos.push_back(Escalon(muros, con, corte));
            return acaba(cara, corte);
        }
        contorno.en(con) = contorno.en(con.otroExtremo());
        con = *siguiente;
    }
    acaba(cara, contorno.en(con) = corte);
}

std::vector<Apertura::Borde> Apertura::bordes() const {
    std::vector<Borde> todos;
    const auto libres = contorno.libres();
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (int i = 0; i < 2 && contorno.cuenta(m); ++i) {
            const Esquina cara{m, i, 0}, fin{m, 0, i};
            if (Largo(contorno.cara(cara)) > cerca) todos.push_back({contorno.cara(cara), cara});
            if (libres[m][i] && !mio(fin))
                todos.push_back({Line{contorno.en(fin), contorno.en(fin.otraCara())}, fin, true});
        }
    return todos;
}

// Where the strip only just reaches a face, since one of both bends away.
std::optional<Point> Apertura::roce(const Cara &linea) const {
    const Cara &mia = nuevas[0];
    if (!mia.radio && !linea.radio) return {};
    if (!linea.radio) return Pie(linea, mia.centro);
    if (!mia.radio) return Pie(linea, Pie(mia, linea.centro));
    const Point aparte = mia.centro - linea.centro;
    if (length(aparte) < cerca) return {};
    const Point radio = Unidad(aparte) * linea.radio, uno = linea.centro + radio, otro = linea.centro - radio;
    return distance(uno, donde) < distance(otro, donde) ? uno : otro;
}

// Where the strip must be parted, so that each part lights one thing alone.
std::vector<double> Apertura::partes(const std::vector<Borde> &todos, Point lugar) const {
    std::vector<double> cortes{0, franja.ancho, std::clamp(franja.lado(lugar), 0.0, franja.ancho)};
    for (const Borde &borde : todos) {
        for (const Point p : {borde.linea.start, borde.linea.end})
            if (distance(p, lugar) < 4 * lejos + franja.ancho) cortes.push_back(franja.lado(p));
        if (const auto p = roce(borde.linea)) cortes.push_back(franja.lado(*p));
    }
    std::ranges::sort(cortes);
    std::vector<double> distintos{0};
    for (const double corte : cortes)
        if (corte > distintos.back() + cerca && corte < franja.ancho - cerca) distintos.push_back(corte);
    distintos.push_back(franja.ancho);
    return distintos;
}

// Its wall ends at this very point, nearly in line with the new one: a step closes what is between them.
bool Apertura::doblaAqui(const Esquina &cara) const {
    return std::ranges::any_of(std::array{cara, cara.otroExtremo()}, [&](const Esquina &fin) {
        return (MismoPunto(contorno.en(fin), donde) || MismoPunto(contorno.en(fin.otraCara()), donde)) &&
               std::abs(dot(contorno.haciaDentro(fin), rumbo)) > 0.8;
    });
}

// The first thing in the light between two distances across: what one stands in
// at a level, or what comes next. The level is that of the border with the part
// that was lit before: the second border, or with `vecina` the first.
std::optional<Apertura::Luz> Apertura::ilumina(const std::vector<Borde> &todos, double desde, double hasta, bool vecina,
                                               double nivel) const {
    const double margen = 10 * cerca;
    struct Cruce {
        Luz luz;
        double orden, hondo; // ahead: in the middle, and at the shared border
        bool entra;
    };
    std::vector<Cruce> cruces;
    const Cara rayo = franja.a((desde + hasta) / 2), bajo = franja.a(desde), alto = franja.a(hasta);
    const auto ajusta = [&](const Cara &linea, Point p) {
        return MismoPunto(linea.start, p) ? linea.start : MismoPunto(linea.end, p) ? linea.end : p;
    };
    for (const Borde &borde : todos)
        for (const Point p : Cortes(rayo, borde.linea)) {
            const double contra = dot(afuera(borde, p), franja.rumbo(p));
            if (std::abs(contra) < 1e-3) continue;
            const auto corta = [&](const Cara &orilla) {
                const auto corte = CorteCaras(orilla, borde.linea, p);
                return corte ? corte : roce(borde.linea);
            };
            const auto a = corta(bajo), b = corta(alto);
            if (!a || !b || distance(*a, *b) > 8 * lejos) continue; // hardly askew: it would shine along the face
            if (!borde.tapa && distance(*a, *b) > casiRecto * lejos && doblaAqui(borde.de)) continue;
            const Luz luz{borde, ajusta(borde.linea, *a), ajusta(borde.linea, *b)};
            const double orden = franja.hondo(p);
            cruces.push_back({luz, orden, franja.hondo(vecina ? luz.b : luz.a, orden), contra < 0});
        }
    // The light comes from the new wall's other end.
    const auto foco = [&](int cara) {
        const Esquina otra{extremo.muro, cara, 1 - extremo.cual};
        return contorno.cara(otra).radio ? -Largo(contorno.cara(otra)) : franja.hondo(contorno.en(otra));
    };
    const double origen = std::lerp(foco(0), foco(1), (vecina ? hasta : desde) / franja.ancho);
    const double llega = franja.hondo(donde);
    const double umbral = std::max(origen, std::min(std::lerp(origen, llega, 0.5), llega - lejos - 2 * margen));
    std::erase_if(cruces, [&](const Cruce &x) { return x.hondo < umbral + margen; });
    std::ranges::sort(cruces, {}, &Cruce::orden);
    std::optional<Luz> encima;
    for (const Cruce &x : cruces) {
        if (x.hondo > nivel + margen) { // from outside on to the next thing
            if (!encima && x.entra && x.hondo < nivel + 2 * lejos) return x.luz;
            break;
        }
        if (x.entra && !encima) encima = x.luz;
        if (!x.entra && x.hondo < nivel - margen) encima.reset();
        if (!x.entra && x.hondo >= nivel - margen && encima) break;
    }
    return encima;
}

// Whether the last stretch of it, as it was drawn, meets anything at all.
bool Apertura::toca(const std::vector<Borde> &todos) const {
    const auto fin = [&](int cara) { return ExtremoDe(nuevas[cara], extremo.cual); };
    double grueso = 0; // several may leave as much between them
    for (std::size_t m = 0; m < muros.size(); ++m) {
        if (!contorno.cuenta(m)) continue;
        for (const Point p : {donde, fin(0), fin(1)}) // on a slanted face what was typed may end just before it
            if (ContieneMuro(muros[m], p) || ContieneMuro(muros[m], p - rumbo * holgura)) return true;
        grueso = std::max(grueso, GruesoDe(muros[m]));
    }
    const double largo = std::min(grueso, Largo(nuevas[0]) / 2);
    const auto dentro = [&](Point p) {
        return franja.lado(p) > -holgura && franja.lado(p) < franja.ancho + holgura && franja.hondo(p) < holgura &&
               franja.hondo(p) > -largo;
    };
    const std::array lados{Cara(fin(0), fin(1)), nuevas[0], nuevas[1]};
    return std::ranges::any_of(todos, [&](const Borde &borde) {
        return dentro(borde.linea.start) || dentro(borde.linea.end) ||
               std::ranges::any_of(lados, [&](const Cara &lado) {
                   return std::ranges::any_of(curves::intersections(FormaDe(lado), FormaDe(borde.linea)), dentro);
               });
    });
}

void Apertura::abre(Point lugar, bool fijo) {
    std::vector<Borde> todos = bordes();
    const bool suelto = !toca(todos); // it ends in the open
    if (suelto) {                     // only what is close by draws it on
        const double alcance = fijo ? Rendija() : franja.ancho;
        std::erase_if(todos, [&](const Borde &borde) {
            return curves::nearest(FormaDe(borde.linea), lugar)->distance > alcance;
        });
        if (fijo && todos.empty()) return;
    }
    const std::vector<double> cortes = partes(todos, lugar);
    const int cuantas = int(cortes.size()) - 1;
    const double aqui = franja.lado(lugar);
    int medio = 0;
    while (medio < cuantas && cortes[medio + 1] <= aqui + cerca)
        ++medio;
    std::vector<std::optional<Luz>> luces(cuantas);
    double nivel = franja.hondo(lugar);
    for (int i = medio; i < cuantas && (luces[i] = ilumina(todos, cortes[i], cortes[i + 1], false, nivel)); ++i)
        nivel = franja.hondo(luces[i]->b);
    nivel = medio < cuantas && luces[medio] ? franja.hondo(luces[medio]->a) : franja.hondo(lugar);
    if (const bool enBorde = medio > 0 && medio < cuantas && std::abs(cortes[medio] - aqui) < cerca;
        enBorde && nivel > franja.hondo(lugar) + cerca && // the first part passes by a tip at which the user ended it
        ilumina(todos, cortes[medio - 1], cortes[medio], true, franja.hondo(lugar)))
        nivel = franja.hondo(lugar);
    for (int i = medio - 1; i >= 0 && (luces[i] = ilumina(todos, cortes[i], cortes[i + 1], true, nivel)); --i)
        nivel = franja.hondo(luces[i]->a);

    std::vector<Luz> juntas; // neighbours on one thing put together
    for (const auto &luz : luces) {
        if (!luz) continue;
        Luz *ultima = juntas.empty() ? nullptr : &juntas.back();
        if (ultima && ultima->borde.tapa == luz->borde.tapa && ultima->borde.de.mismaCara(luz->borde.de) &&
            ultima->borde.de.extremo == luz->borde.de.extremo)
            ultima->b = luz->b;
        else
            juntas.push_back(*luz);
    }
    if (juntas.empty()) {
        if (roza(lugar) || suelto || !MismoPunto(lugar, donde)) return;
        for (const Cara &cara : nuevas) // what the user drew passes by a corner: the other face ends at its wall
            if (const Point fin = ExtremoDe(cara, extremo.cual);
                !MismoPunto(fin, lugar) && hayMuro(fin) && contorno.acabanEn(fin).empty())
                return abre(fin, fijo);
        return;
    }
    acaba(0, juntas.front().a);
    acaba(1, juntas.back().b);
    if ((!luces.front() && !sobra(0, juntas.front())) || (!luces.back() && !sobra(1, juntas.back()))) {
        muros[extremo.muro].caras = nuevas; // into an opening
        return;
    }
    for (const int cara : {0, 1}) // it ends at that very corner
        if (const Luz &luz = cara ? juntas.back() : juntas.front();
            !luz.borde.tapa && (cara ? luces.back() : luces.front()))
            rodea(cara, luz);
    for (std::size_t i = 1; i < juntas.size(); ++i)
        quitaSombra(juntas[i - 1], juntas[i]);
    for (const Luz &luz : juntas)
        quita(luz);
    muros.insert(muros.end(), pasos.begin(), pasos.end());
}

// What lies hidden between two lit parts goes too: a step that runs ahead, or
// one and the rest of the face behind it.
void Apertura::quitaSombra(Luz &una, Luz &otra) {
    if (MismoPunto(una.b, otra.a)) return;
    const auto acabaEn = [&](const Luz &luz, Point p) {
        return MismoPunto(p, luz.borde.linea.start) || MismoPunto(p, luz.borde.linea.end);
    };
    for (const bool alReves : {false, true}) {
        Luz &antes = alReves ? otra : una, &despues = alReves ? una : otra;
        const Point desde = alReves ? antes.a : antes.b;
        Point &hasta = alReves ? despues.b : despues.a;
        for (const Esquina &e : contorno.acabanEn(desde)) {
            if (e.mismaCara(despues.borde.de) && !despues.borde.tapa) { // the light comes down on it behind its corner
                hasta = desde;
                return;
            }
            const Point fin = contorno.en(e.otroExtremo());
            if (!MismoPunto(fin, hasta) &&
                (despues.borde.tapa || !acabaEn(despues, fin) || (franja.lado(fin) > franja.lado(hasta)) != alReves))
                continue;
            quita({{contorno.cara(e), {e.muro, e.cara, 0}}, desde, fin});
            hasta = fin;
            return;
        }
    }
    if (una.borde.tapa || otra.borde.tapa) return;
    for (const Esquina &e : {una.borde.de, una.borde.de.otroExtremo()}) // an arc passes close by the corner of both
        for (const Esquina &f : {otra.borde.de, otra.borde.de.otroExtremo()})
            if (const Point esquina = contorno.en(e);
                MismoPunto(esquina, contorno.en(f)) && distance(esquina, una.b) + distance(esquina, otra.a) < 4 * lejos)
                una.b = otra.a = esquina;
}

// Of what the light meets, the end that is nearest to its border.
Esquina Apertura::finDe(int cara, const Luz &luz) const {
    const Point esquina = cara ? luz.b : luz.a;
    const Esquina &fin = luz.borde.de;
    if (luz.borde.tapa) return MismoPunto(contorno.en(fin), esquina) ? fin : fin.otraCara();
    return MismoPunto(contorno.en(fin.otroExtremo()), esquina) ? fin.otroExtremo() : fin;
}

// Beside the free end of a wall the new one makes a corner with its far face.
bool Apertura::rodea(int cara, const Luz &luz) {
    const Point esquina = cara ? luz.b : luz.a;
    const Esquina fin = finDe(cara, luz), lejana = luz.borde.tapa ? fin : fin.otraCara();
    if ((!luz.borde.tapa && !MismoPunto(contorno.en(fin), esquina)) || !libre(fin)) return false;
    const auto corte = CorteCaras(nuevas[cara], contorno.cara(lejana), esquina);
    if (!corte || distance(*corte, esquina) > 4 * lejos) return false;
    acaba(cara, contorno.en(lejana) = *corte);
    return true;
}

// One face of the new wall passes by the corner at which the light ends.
bool Apertura::sobra(int cara, const Luz &luz) {
    const Point esquina = cara ? luz.b : luz.a;
    const Borde &borde = luz.borde;
    const Esquina fin = finDe(cara, luz);
    if (contorno.cerrada(fin)) return false;
    if (!MismoPunto(contorno.en(fin), esquina) && !borde.tapa) { // it bends away from the face that the other one meets
        const Point desde = Pie(nuevas[cara], esquina), enfrente = Pie(nuevas[1 - cara], esquina);
        acaba(cara, desde);
        pasos.push_back({.caras = {Line{esquina, desde}, Line{enfrente, enfrente}}, .modelo = muros[fin.muro].ids[0]});
        return true;
    }
    if (rodea(cara, luz)) return true;
    auto corte = CorteCaras(nuevas[cara], borde.linea, esquina);
    if (!corte || distance(*corte, esquina) > 4 * lejos) corte = Pie(nuevas[cara], esquina);
    acaba(cara, *corte);
    pasos.push_back(Escalon(muros, fin, *corte));
    return true;
}

// It only touches a corner: the face that looks towards it goes on as a piece that closes its end.
bool Apertura::roza(Point lugar) {
    for (const Esquina &fin : contorno.acabanEn(lugar)) {
        if (dot(contorno.haciaAfuera(fin, lugar), rumbo) < 0.1 || contorno.cerrada(fin)) continue;
        const bool segunda = std::abs(franja.lado(lugar)) < cerca; // the face that passes by
        const auto corte = CorteCaras(nuevas[segunda], contorno.cara(fin), lugar);
        if (!corte || contorno.avance(fin, *corte) > 0 || distance(*corte, lugar) > 4 * lejos) continue;
        acaba(!segunda, lugar);
        acaba(segunda, *corte);
        muros.push_back(Escalon(muros, fin, *corte));
        return true;
    }
    return false;
}

// Beside the closed end of another wall nothing stays between both.
void Apertura::abreAlLado(const Esquina &mia) {
    const Point fin = contorno.en(mia), fuera = contorno.haciaAfuera(mia, fin);
    if (contorno.acabanEn(fin).empty() || contorno.acabanEn(contorno.en(mia.otraCara())).empty()) return;
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (int i = 0; i < 4 && contorno.cuenta(m); ++i) {
            const Esquina otra{m, i / 2, i % 2};
            const Point hasta = contorno.en(otra);
            const double solape = contorno.avance(mia, hasta), largo = Largo(contorno.cara(otra));
            const bool esPaso = Largo(contorno.cara(otra.otraCara())) < cerca; // it may go whole
            if (largo < cerca || !EnLinea(contorno.cara(mia), contorno.cara(otra)) || solape < cerca ||
                solape > std::min(2 * lejos, Largo(contorno.cara(mia)) - cerca) ||
                solape > largo + (esPaso ? 1 : -1) * cerca || std::abs(contorno.avance(otra, fin) - solape) > cerca ||
                contorno.acabanEn(hasta).size() < 2 || !hayMuro(midpoint(fin, hasta) + fuera * (10 * cerca)))
                continue;
            contorno.en(mia) = hasta;
            return quita({{contorno.cara(otra), {m, i / 2, 0}}, hasta, fin});
        }
}

// A lining that runs along a wall from its corner: only one of its faces meets another there.
void Apertura::tapa() {
    const Esquina una{extremo.muro, 0, extremo.cual}, otra = una.otraCara();
    const auto hayEsquina = [&](Point p) { // the jamb of an opening is one too
        for (std::size_t m = 0; m < muros.size(); ++m)
            for (int i = 0; i < 4 && contorno.cuenta(m); ++i)
                if (MismoPunto(contorno.en({m, i / 2, i % 2}), p)) return true;
        return false;
    };
    const bool aqui = hayEsquina(contorno.en(una)), alli = hayEsquina(contorno.en(otra));
    if (aqui != alli) muros.push_back(Escalon(muros, aqui ? una : otra, contorno.en(aqui ? otra : una)));
}

// Takes what is lit out of a face, or closes what is left of an open end.
void Apertura::quita(const Luz &luz) {
    const Esquina cara = luz.borde.de;
    if (luz.borde.tapa) {
        const auto &[esquina, otra] = Line(luz.borde.linea); // a face may have been cut meanwhile
        const bool enOrden = distance(esquina, luz.a) < distance(esquina, luz.b);
        const Point una = enOrden ? luz.a : luz.b, ultima = enOrden ? luz.b : luz.a;
        if (!MismoPunto(esquina, una)) pasos.push_back(Escalon(muros, cara, una));
        if (!MismoPunto(otra, ultima)) pasos.push_back(Escalon(muros, cara.otraCara(), ultima));
        return;
    }
    const bool enOrden = contorno.avance(cara, luz.a) < contorno.avance(cara, luz.b);
    const Point desde = enOrden ? luz.a : luz.b, hasta = enOrden ? luz.b : luz.a;
    const Muro &muro = muros[cara.muro];
    const bool antes = !MismoPunto(muro.caras[cara.cara].start, desde) || muro.cerrado[0];
    const bool despues = !MismoPunto(muro.caras[cara.cara].end, hasta) || muro.cerrado[1];
    if (antes && despues) return parte(cara, {desde, hasta});
    if (antes)
        contorno.en(cara.otroExtremo()) = desde;
    else if (despues)
        contorno.en(cara) = hasta;
    else {
        contorno.en(cara) = contorno.en(cara.otroExtremo()) = desde;
        if (Largo(contorno.cara(cara.otraCara())) < cerca) muros[cara.muro].borrado = true;
    }
}

// Cuts a wall in two where the new one ends at its face. The other face is cut
// opposite, or at its end when the new wall arrives beyond it: a piece at a
// corner.
void Apertura::parte(const Esquina &cara, std::array<Point, 2> bocas) {
    const Muro muro = muros[cara.muro];
    const Esquina enfrente = cara.otraCara();
    const Cara &otra = muro.caras[enfrente.cara];
    Point corte = Largo(otra) > cerca ? Pie(otra, bocas[0]) : otra.start;
    if (Largo(otra) > cerca && (otra.radio || nuevas[0].radio)) // with arcs: where the first face would cross it
        corte = CorteCaras(nuevas[0], otra, bocas[0]).value_or(corte);
    const Esquina final = enfrente.otroExtremo();
    if (contorno.avance(final, bocas[1]) < cerca || contorno.avance(final, corte) < cerca)
        corte = otra.end;
    else if (contorno.avance(enfrente, bocas[0]) < cerca || contorno.avance(enfrente, corte) < cerca)
        corte = otra.start;

    Muro antes = muro, despues = muro;
    antes.caras[cara.cara].end = bocas[0];
    despues.caras[cara.cara].start = bocas[1];
    antes.caras[enfrente.cara].end = despues.caras[enfrente.cara].start = corte;
    antes.cerrado[1] = despues.cerrado[0] = false;
    if (MismoPunto(corte, otra.start) && !MismoPunto(corte, otra.end))
        std::swap(antes, despues); // the larger one stays
    despues.ids = {};
    despues.modelo = muro.ids[0] ? muro.ids[0] : muro.modelo;
    muros[cara.muro] = antes;
    muros.push_back(despues);
}

} // namespace

Muros Une(Muros muros, Extremo extremo, Point lugar, bool fijo) {
    Apertura(muros, extremo).une(lugar, fijo);
    return muros;
}
