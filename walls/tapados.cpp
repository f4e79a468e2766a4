// What stands inside a thicker wall.
#include "tapados.h"

#include "caras_muro.h"
#include "cierre.h"
#include "contorno.h"
#include "franja.h"
#include "geometria_plana.h"
#include "geometry/curves.h"
#include "hueco_muro.h"
#include "longitud.h"
#include "recuerdo_tapados.h"

using namespace engine;

namespace {

Point fin(const Muro &muro, int cual, int cara) {
    return ExtremoDe(muro.caras[cara], cual);
}
Point fin(const Muro &muro, int cual) {
    return midpoint(fin(muro, cual, 0), fin(muro, cual, 1));
}

// Between both faces of the other one, or of what would be its continuation. The corners of slanted ones were rounded
// when they were typed.
bool entreCaras(const Muro &nuevo, const Cara &cara) {
    const Franja franja(nuevo, 1);
    const double holgura = std::max(0.0015 / MetrosPorUnidad(), franja.ancho / 500);
    return std::ranges::all_of(std::array{cara.start, cara.end}, [&](Point p) {
        return franja.lado(p) > -holgura && franja.lado(p) < franja.ancho + holgura;
    });
}
bool cabeEn(const Muro &nuevo, const Cara &cara) {
    return Largo(cara) > cerca && entreCaras(nuevo, cara);
}

double largoDe(const Muro &muro) {
    return std::max(Largo(muro.caras[0]), Largo(muro.caras[1]));
}
// Where another one in its line begins and ends, seen along it.
Tramo juntoA(const Muro &muro, const Muro &otro) {
    Tramo tramo{std::numeric_limits<double>::infinity(), -std::numeric_limits<double>::infinity()};
    for (const Cara &cara : otro.caras)
        for (const Point p : {cara.start, cara.end}) {
            const double avance = dot(p - muro.caras[0].start, Direccion(muro));
            tramo = {std::min(tramo.desde, avance), std::max(tramo.hasta, avance)};
        }
    return tramo;
}

// Which ends of a wall stand out of a thicker one that covers it; none: it doesn't.
std::optional<std::array<bool, 2>> asoma(const Muro &nuevo, const Muro &muro) {
    const double grueso = GruesoDe(nuevo), largo = Largo(nuevo.caras[0]);
    if (GruesoDe(muro) > grueso - cerca || !cabeEn(nuevo, muro.caras[0]) || !cabeEn(nuevo, muro.caras[1])) return {};
    const Franja franja(nuevo, 1);
    const double esquina = GruesoDe(muro) / 2; // what sticks out there is no wall
    std::array<bool, 2> fuera{};
    std::array<double, 2> desde{}, hasta{}; // where both faces are beside it
    for (const int k : {0, 1}) {            // in a corner one face is longer
        const double una = franja.hondo(fin(muro, k, 0)), otra = franja.hondo(fin(muro, k, 1));
        fuera[k] = std::min(una, otra) > esquina || std::max(una, otra) < -largo - esquina;
        desde[k] = std::clamp(std::min(una, otra), -largo, 0.);
        hasta[k] = std::clamp(std::max(una, otra), -largo, 0.);
        if (!fuera[k] && muro.cerrado[k]) return {};
    }
    const bool entero = !fuera[0] && !fuera[1];
    if (std::max(desde[1] - hasta[0], desde[0] - hasta[1]) < (entero ? double(cerca) : grueso / 2)) return {};
    return fuera;
}

// What lies hardly beyond its ends lies on them: a point that was typed is seldom quite on the axis of a slanted wall.
Point alAlcance(const Muro &muro, Point p, double margen) {
    const Franja franja(muro, 1);
    const double hondo = franja.hondo(p), sobra = hondo - std::clamp(hondo, -Largo(muro.caras[0]), 0.);
    return std::abs(sobra) < margen - cerca ? p - franja.rumbo(p) * sobra : p;
}

// The ends of walls that meet some others, and are none of theirs.
std::vector<Extremo> acabanEn(const Muros &muros, std::span<const std::size_t> otros) {
    std::vector<Point> suyos;
    for (const std::size_t otro : otros)
        for (const Cara &cara : muros[otro].caras)
            suyos.insert(suyos.end(), {cara.start, cara.end});
    const auto toca = [&](Point p) { return std::ranges::any_of(suyos, [&](Point q) { return MismoPunto(p, q); }); };
    std::vector<Extremo> hallados;
    for (std::size_t i = 0; i < muros.size() && !suyos.empty(); ++i)
        for (const int cual : {0, 1})
            if (std::ranges::find(otros, i) == otros.end() &&
                (toca(fin(muros[i], cual, 0)) || toca(fin(muros[i], cual, 1))))
                hallados.push_back({i, cual});
    return hallados;
}

// Whether a wall goes on where a new one ends: from the other wall of the corner that one below it makes there, on
// either side of that.
bool sigueTras(const Muro &nuevo, const Muro &tapado, const Muro &muro, int cual) {
    const bool elMismo = EnUnaLinea(tapado, muro); // parted by that corner
    if (elMismo || muro.borrado || muro.cerrado[cual] || muro.caras[0].radio || !Entero(muro)) return false;
    for (const int k : {0, 1}) {
        const Franja franja(nuevo, k);
        const auto hondos = [&](const Muro &otro, int extremo) {
            const double primera = franja.hondo(fin(otro, extremo, 0)), segunda = franja.hondo(fin(otro, extremo, 1));
            return std::pair(std::min(primera, segunda), std::max(primera, segunda));
        };
        const auto [desde, hasta] = hondos(muro, cual);
        const double una = franja.lado(fin(muro, cual, 0)), otra = franja.lado(fin(muro, cual, 1));
        for (const int extremo : {0, 1}) {
            const auto [dentro, fuera] = hondos(tapado, extremo);
            if ((std::abs(dentro) < cerca) == (std::abs(fuera) < cerca)) continue; // no corner
            const double detras = std::abs(desde) < cerca ? 0 : fuera, holgura = detras ? -cerca : +cerca;
            if (std::abs(desde - detras) < cerca && std::abs(hasta - detras) < cerca &&
                franja.hondo(fin(muro, 1 - cual)) > detras + cerca && std::max(una, otra) > holgura &&
                std::min(una, otra) < franja.ancho - holgura)
                return true;
        }
    }
    return false;
}

// Changes the walls around an end: of all that lie along a thick one, it can reach few.
template <class Cambio>
Muros enSuSitio(Muros muros, Extremo extremo, Cambio cambia) {
    double lejos = 10 * GruesoDe(muros[extremo.muro]);
    for (const Muro &muro : muros)
        if (!muro.borrado) lejos = std::max(lejos, 10 * GruesoDe(muro));
    const Box sitio =
        Box(fin(muros[extremo.muro], extremo.cual, 0), fin(muros[extremo.muro], extremo.cual, 1)).grown(lejos);
    Muros pocos;
    std::vector<std::size_t> cuales;
    for (std::size_t m = 0; m < muros.size(); ++m) {
        if (m == extremo.muro) extremo.muro = pocos.size();
        if (std::ranges::none_of(muros[m].caras,
                                 [&](const Cara &cara) { return sitio.meets(curves::box(FormaDe(cara))); }))
            continue;
        cuales.push_back(m);
        pocos.push_back(muros[m]);
    }
    pocos = cambia(std::move(pocos), extremo);
    for (std::size_t i = 0; i < cuales.size(); ++i)
        muros[cuales[i]] = pocos[i];
    muros.insert(muros.end(), pocos.begin() + std::ptrdiff_t(cuales.size()), pocos.end());
    return muros;
}
Muros sueltaAlli(Muros muros, Extremo extremo) {
    return enSuSitio(std::move(muros), extremo, Suelta);
}
Muros uneAlli(Muros muros, Extremo extremo, Point lugar) {
    return enSuSitio(std::move(muros), extremo,
                     [&](Muros pocos, Extremo e) { return Une(std::move(pocos), e, lugar); });
}

// What made a corner with a thin wall, and nothing else, makes it where the new one ends.
void llevaEsquina(Muros &muros, const Muro &entero, const Muro &fino, Point esquina) {
    const double alcance = GruesoDe(entero);
    const auto junto = [&](Point p) {
        return distance(p, fin(fino, 0)) < alcance || distance(p, fin(fino, 1)) < alcance;
    };
    const Contorno contorno(muros, muros.size());
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (const int cual : {0, 1}) {
            Muro &muro = muros[m];
            if (muro.borrado || muro.cerrado[cual] || muro.caras[0].radio || !junto(fin(muro, cual)) ||
                !contorno.libre({m, 0, cual}) || !SeCruzan(Direccion(muro), Direccion(entero)) ||
                std::ranges::none_of(muro.caras, [&](const Cara &cara) { return EstaEn(cara, esquina); }))
                continue;
            for (Cara &cara : muro.caras)
                ExtremoDe(cara, cual) = Pie(cara, esquina);
        }
}

// What of a wall stands out at its end k.
Muro parteFuera(const Muro &nuevo, Muro muro, int k) {
    const bool alFinal = Franja(nuevo, 1).hondo(fin(muro, k)) > -Largo(nuevo.caras[0]) / 2;
    const Line corte{fin(nuevo, alFinal, 0), fin(nuevo, alFinal, 1)};
    for (Cara &cara : muro.caras) {
        Point &borde = k ? cara.start : cara.end;
        borde = CorteCaras(cara, corte, borde).value_or(borde);
    }
    return muro;
}

// It goes on from the thick wall's end. The second rest of a wall is one of its own.
Muros conResto(Muros muros, std::size_t cual, Muro resto, int k) {
    if (muros[cual].borrado) {
        muros[cual] = resto;
    } else {
        resto.modelo = resto.ids[0];
        resto.ids = {};
        cual = muros.size();
        muros.push_back(resto);
    }
    return uneAlli(std::move(muros), {cual, 1 - k}, fin(resto, 1 - k));
}

// It makes the corner with a wall as thick that ends at its side, not a thinner one that goes on flush behind that.
void tomaEsquinas(Muros &muros, Muro &nuevo) {
    const double grueso = GruesoDe(nuevo);
    for (Muro &fino : muros)
        for (const int cual : {0, 1})
            for (const int cara : {0, 1})
                for (const int k : {0, 1})
                    for (Cara &suya : nuevo.caras) {
                        Point &punta = ExtremoDe(fino.caras[cara], cual), &fin = ExtremoDe(suya, k);
                        if (fino.borrado || fino.caras[0].radio || !Entero(fino) || GruesoDe(fino) > grueso - cerca ||
                            !MismoPunto(punta, fin) || !EnLinea(fino.caras[cara], suya))
                            continue;
                        const Point esquina = Pie(suya, ExtremoDe(fino.caras[1 - cara], cual));
                        const Point fuera = Direccion(nuevo) * (k ? 1 : -1);
                        if (dot(esquina - fin, fuera) > grueso - cerca &&
                            dot(ExtremoDe(fino.caras[cara], 1 - cual) - esquina, fuera) > cerca)
                            punta = fin = esquina;
                    }
}

} // namespace

std::vector<Id> MurosTapados(const Document &documento, const Muro &nuevo, std::span<const Id> aparte) {
    static const Filter caras{.kinds = {Kind::Line}, .tags = {etiqueta::Muro}, .locked = false};
    if (nuevo.borrado || nuevo.caras[0].radio) return {};
    const int tramos = std::clamp(int(Largo(nuevo.caras[0]) / std::max<double>(4 * GruesoDe(nuevo), cerca)), 1, 100);
    std::vector<Id> hallados;
    for (int i = 0; i < tramos; ++i) { // a slanted wall passes by much that lies in its box
        Box caja;
        for (const Cara &cara : nuevo.caras)
            for (const double borde : {i, i + 1})
                caja.add(cara.start + (cara.end - cara.start) * (borde / tramos));
        for (const Id id : documento.in(caja.grown(cerca), Reach::Crossing, caras)) {
            if (!cabeEn(nuevo, *CaraDe(documento[id].shape)) || std::ranges::find(hallados, id) != hallados.end() ||
                std::ranges::binary_search(aparte, id))
                continue;
            const auto muro = MuroDe(documento, id);
            if (muro && muro->ids[0] == id && asoma(nuevo, *muro)) hallados.push_back(id);
        }
    }
    return hallados;
}

bool CierraTapados(Document &documento, const Muro &nuevo, std::span<const Id> aparte) {
    if (nuevo.borrado || nuevo.caras[0].radio) return false;
    const Franja franja(nuevo, 1);
    const auto cruza = [&](const Line &mocheta) { // the new wall, or its continuation
        const double largo = distance(mocheta.start, mocheta.end);
        return largo < franja.ancho - cerca && cabeEn(nuevo, mocheta) &&
               std::abs(franja.hondo(mocheta.end) - franja.hondo(mocheta.start)) < 0.01 * largo;
    };
    const auto dentro = [&](const Line &mocheta) {
        const double hondo = franja.hondo(mocheta.start);
        return hondo < cerca && -hondo < Largo(nuevo.caras[0]) + cerca;
    };
    const auto vinoCon = [&](const Line &mocheta) {
        return std::ranges::any_of(documento.at(mocheta.start, cerca, CarasLibres),
                                   [&](Id id) { return std::ranges::binary_search(aparte, id); });
    };
    Undo paso(documento);
    for (const Id id : documento.in(CajaDe(nuevo).grown(cerca), Reach::Crossing, MochetasLibres)) {
        const EntityPtr una = documento.find(id), otra = una ? EntidadEnlazada(documento, *una) : nullptr;
        if (!otra || !cruza(*una->as<Line>()) || !cruza(*otra->as<Line>()) ||
            (!dentro(*una->as<Line>()) && !dentro(*otra->as<Line>())) || vinoCon(*una->as<Line>()))
            continue;
        CierraPorAhora(documento, id);
    }
    if (MurosTapados(documento, nuevo, aparte).empty()) return false;
    paso.commit();
    return true;
}

Muros GruesosDe(const Document &documento, const Muro &fino, bool iguales) {
    Muros gruesos;
    if (fino.borrado || fino.caras[0].radio) return gruesos;
    const Box sitio = CajaDe(fino).grown(10 * GruesoDe(fino)); // the faces of a thick one are far off
    for (const Id id : documento.in(sitio, Reach::Crossing, CarasLibres)) {
        const Cara cara = *CaraDe(documento[id].shape);
        if (cara.radio || SeCruzan(Unidad(cara.end - cara.start), Direccion(fino))) continue;
        const auto otro = MuroDe(documento, id);
        if (!otro || otro->ids[0] != id || GruesoDe(*otro) < GruesoDe(fino) + (iguales ? -cerca : +cerca) ||
            !entreCaras(*otro, fino.caras[0]) || !entreCaras(*otro, fino.caras[1]))
            continue;
        const double largo = largoDe(fino), esquina = std::min(GruesoDe(*otro), largo / 2); // of both
        if (const Tramo suyo = juntoA(fino, *otro); suyo.hasta > esquina && suyo.desde < largo - esquina)
            gruesos.push_back(*otro);
    }
    std::erase_if(gruesos, [&](const Muro &otro) { // one that closes a step between others is no piece of such a wall
        const Cara &larga = otro.caras[Largo(otro.caras[0]) < cerca];
        return !Entero(otro) && std::ranges::none_of(gruesos, [&](const Muro &grueso) {
            return Entero(grueso) && (EnLinea(larga, grueso.caras[0]) || EnLinea(larga, grueso.caras[1]));
        });
    });
    std::ranges::sort(gruesos, {}, [&](const Muro &otro) { return juntoA(fino, otro).desde; });
    for (Muro &otro : gruesos) { // an opening stays as wide, also where the wall beyond it has gone
        const Muro suyo = otro;
        const std::array fines{fin(suyo, 0), fin(suyo, 1)};
        otro = ConEsquinas(suyo, MurosJunto(documento, fines)); // what goes on in the wall where it ends is none
        for (const int extremo : {0, 1})
            for (const HuecoMuro &hueco : HuecosEn(documento, suyo, extremo))
                for (Cara &cara : otro.caras)
                    ExtremoDe(cara, extremo) = Pie(cara, hueco.sitio.caras[0].end);
    }
    return gruesos;
}

std::vector<Tramo> FueraDe(const Muros &gruesos, const Muro &fino) {
    const double largo = largoDe(fino);
    std::vector<Tramo> fuera;
    double desde = 0;
    const auto hasta = [&](double donde, double menor) {
        if (donde - desde > menor) fuera.push_back({desde, donde});
    };
    bool sigue = false; // behind an opening
    for (const Muro &otro : gruesos) {
        const Tramo suyo = juntoA(fino, otro);
        if (!sigue) hasta(suyo.desde, desde > 0 ? Rendija() : GruesoDe(otro));
        if (suyo.hasta < desde) continue;
        desde = suyo.hasta;
        sigue = otro.cerrado[dot(Direccion(otro), Direccion(fino)) > 0];
    }
    hasta(largo, desde > 0 ? GruesoDe(gruesos.back()) : 0);
    return fuera;
}

Muros UneSobre(Muros muros, std::size_t nuevo, const std::array<Point, 2> &extremos, const std::array<bool, 2> &fijos,
               std::span<const std::size_t> tapados) {
    const Muros antes = muros;
    const Muro &entero = antes[nuevo];
    muros[nuevo].borrado = true;
    // Steps in between go too. What ended at them from the side waits: two opposite ones would become one.
    const Muro largo = ConEsquinas(entero, antes);
    const Franja franja(largo, 1);
    const auto enMedio = [&](Point p, double holgura) {
        const double hondo = franja.hondo(p);
        return ContieneMuro(largo, p) && hondo < holgura && hondo > -holgura - Largo(largo.caras[0]);
    };
    const auto alLado = [&](Point p) {
        return std::ranges::any_of(tapados, [&](std::size_t cual) {
            return std::ranges::any_of(antes[cual].caras, [&](const Cara &cara) { return PasaPor(cara, p); });
        });
    };
    std::vector<Extremo> acaban = acabanEn(antes, tapados);
    const auto pasa = [&](const Extremo &fin) { // what one of them met there goes on behind it, and is whole again
        const auto &[a, b] = antes[fin.muro].caras;
        return !(alLado(ExtremoDe(a, fin.cual)) && alLado(ExtremoDe(b, fin.cual))) &&
               std::ranges::any_of(acaban, [&](const Extremo &otro) {
                   return otro.muro != fin.muro && EnUnaLinea(antes[fin.muro], antes[otro.muro]);
               });
    };
    // Flush with an end at which the covered wall makes a corner, on the outside of that.
    const auto enEsquina = [&](Point una, Point otra) {
        const Point p = std::abs(franja.hondo(una)) < std::abs(franja.hondo(otra)) ? una : otra;
        return std::ranges::any_of(acaban, [&](const Extremo &suyo) {
            const auto [a, b] = FinalDe(antes[suyo.muro], suyo.cual);
            return (MismoPunto(a, p) || MismoPunto(b, p)) && std::abs(franja.lado(a) - franja.lado(b)) > cerca &&
                   SeCruzan(Direccion(antes[suyo.muro]), Direccion(entero));
        });
    };
    std::vector<std::size_t> esperan;
    for (std::size_t otro = 0; otro < antes.size(); ++otro) // it would make a corner of its own meanwhile
        for (const int cual : {0, 1}) {
            const auto sigue = [&](std::size_t tapado) {
                return sigueTras(entero, antes[tapado], antes[otro], cual) ||
                       sigueTras(largo, antes[tapado], antes[otro], cual);
            };
            if (otro == nuevo || muros[otro].borrado || std::ranges::none_of(tapados, sigue)) continue;
            muros[otro].borrado = true;
            muros = sueltaAlli(std::move(muros), {otro, cual});
            esperan.push_back(otro);
            std::erase(acaban, Extremo{otro, cual});
            acaban.push_back({otro, cual}); // last: it comes to the corner that the others make
        }
    for (const std::size_t cual : tapados)
        muros[cual].borrado = true;
    for (const Extremo &suyo : acaban) {
        const auto [otro, cual] = suyo;
        const auto &[a, b] = antes[otro].caras;
        const Point una = ExtremoDe(a, cual), otra = ExtremoDe(b, cual);
        const bool escalon =
            !Entero(antes[otro]) || dot(a.end - a.start, b.end - b.start) < 0; // so short that a face is turned
        const double holgura = !escalon && enEsquina(una, otra) ? +cerca : -cerca;
        if (antes[otro].borrado || antes[otro].cerrado[cual] || !enMedio(una, holgura) || !enMedio(otra, holgura))
            continue;
        if (!escalon && (std::abs(franja.lado(una) - franja.lado(otra)) > cerca || pasa(suyo))) continue;
        muros[otro].borrado = true;
        if (!escalon) esperan.push_back(otro);
    }
    for (const std::size_t cual : tapados) {
        const auto fuera = *asoma(entero, antes[cual]);
        for (const int k : {0, 1})
            if (!fuera[k]) muros = sueltaAlli(std::move(muros), {cual, k});
    }
    for (const std::size_t cual : tapados)
        for (const Point esquina : extremos)
            llevaEsquina(muros, entero, antes[cual], esquina);
    muros[nuevo].borrado = false;
    for (const int k : {0, 1})
        muros = Une(std::move(muros), {nuevo, k}, extremos[k], fijos[k]);
    const Muro unido = muros[nuevo];
    const auto espera = [&](const Extremo &otro) { return std::ranges::count(esperan, otro.muro) > 0; };
    for (const Extremo &otro : acaban) {
        if (espera(otro)) muros[otro.muro] = antes[otro.muro];
        if (otro.muro == nuevo || muros[otro.muro].borrado || !Entero(muros[otro.muro])) continue;
        const Muro &aqui = espera(otro) ? largo : entero;
        const Point una = fin(muros[otro.muro], otro.cual, 0), otra = fin(muros[otro.muro], otro.cual, 1);
        const bool laUna = ContieneMuro(aqui, una), laOtra = ContieneMuro(aqui, otra);
        const Point punto = espera(otro) && laUna != laOtra
                                ? (laUna ? una : otra)
                                : alAlcance(aqui, midpoint(una, otra), GruesoDe(muros[otro.muro]) / 2);
        if (ContieneMuro(aqui, punto)) muros = uneAlli(std::move(muros), otro, punto);
    }
    for (const std::size_t cual : tapados)
        for (const int k : {0, 1}) {
            if (!(*asoma(entero, antes[cual]))[k]) continue;
            if (muros[cual].borrado && ContieneMuro(unido, fin(antes[cual], k))) // it was drawn on over it
                muros = sueltaAlli(std::move(muros), {cual, k});
            else
                muros = conResto(std::move(muros), cual, parteFuera(entero, antes[cual], k), k);
        }
    tomaEsquinas(muros, muros[nuevo]);
    return muros;
}

void TapaEntre(Document &documento, const Muro &fino, const Muros &gruesos, bool entero) {
    const std::vector<Tramo> fuera = FueraDe(gruesos, fino);
    const double largo = largoDe(fino);
    const auto asoma = [&](int k) { return !fuera.empty() && (k ? fuera.back().hasta == largo : !fuera[0].desde); };
    if (gruesos.empty() || (fuera.empty() && !entero) || (fuera.size() == 1 && asoma(0) && asoma(1)) ||
        (fino.cerrado[0] && !asoma(0)) || (fino.cerrado[1] && !asoma(1)))
        return;
    const std::vector<Property> recuerdo = RecuerdoDe(documento, std::array{fino.ids[0]});
    for (const int k : {0, 1})
        if (!asoma(k) && !fuera.empty()) LimpiaUniones(documento, fino.ids[0], k);
    Muros quedan{fino};
    quedan[0].borrado = fuera.empty();
    for (std::size_t i = 0; i < fuera.size(); ++i) {
        Muro parte = fino;
        for (Cara &cara : parte.caras) {
            const Cara entera = cara;
            const auto a = [&](double donde) { return Pie(entera, fino.caras[0].start + Direccion(fino) * donde); };
            if (fuera[i].desde > 0) cara.start = a(fuera[i].desde);
            if (fuera[i].hasta < largo) cara.end = a(fuera[i].hasta);
        }
        if (!i) {
            quedan[0] = parte;
            continue;
        }
        parte.ids = {}, parte.modelo = fino.ids[0];
        quedan.push_back(parte);
    }
    std::vector<Id> ids = AplicaMuros(documento, {fino}, quedan);
    if (!fuera.empty()) ids.insert(ids.begin(), fino.ids[0]);
    for (std::size_t i = 0; i < ids.size(); ++i) {
        if (fuera[i].desde > 0) RehaceUniones(documento, ids[i], 0);
        if (fuera[i].hasta < largo) RehaceUniones(documento, ids[i], 1);
    }
    for (const Muro &grueso : gruesos)
        if (Entero(fino) && documento.find(grueso.ids[0])) Recuerda(documento, grueso.ids[0], recuerdo);
}

std::vector<std::pair<Id, int>> AcabanAlLado(const Document &documento, const Muro &nuevo) {
    std::vector<std::pair<Id, int>> finales;
    const std::array formas{FormaDe(nuevo.caras[0]), FormaDe(nuevo.caras[1])};
    const auto solo = [&](Point p) { return documento.at(p, cerca, CarasLibres).size() == 1; };
    const auto libre = [&](Point p, int lado) {
        const auto aqui = curves::nearest(formas[lado], p);
        return aqui->along > cerca && aqui->along < Largo(nuevo.caras[lado]) - cerca && solo(p);
    };
    // With both corners on one face, or with one between them.
    const auto acaba = [&](const Muro &muro, int extremo) {
        const std::array fin = FinalDe(muro, extremo);
        const auto en = [&](int lado) {
            return std::ranges::all_of(fin,
                                       [&](Point p) { return curves::nearest(formas[lado], p)->distance < cerca; });
        };
        const auto libres = [&](int lado) { return libre(fin[0], lado) && libre(fin[1], lado); };
        for (const int lado : {0, 1})
            if (en(lado)) return solo(fin[0]) && solo(fin[1]); // also flush with its end
        return SeCruzan(RumboEn(muro.caras[0], fin[0]), RumboEn(nuevo.caras[0], fin[0])) && libres(0) && libres(1) &&
               (ContieneMuro(nuevo, fin[0]) || ContieneMuro(nuevo, fin[1]));
    };
    for (const Id id : documento.in(CajaDe(nuevo).grown(cerca), Reach::Crossing, CarasLibres)) {
        const auto muro = MuroDe(documento, id);
        for (const int extremo : {0, 1})
            if (muro && muro->ids[0] == id && !muro->cerrado[extremo] && acaba(*muro, extremo))
                finales.emplace_back(id, extremo);
    }
    return finales;
}

std::vector<std::pair<Id, int>> ApoyadosEn(const Document &documento, std::span<const Id> tapados) {
    const double holgura = 0.001 / MetrosPorUnidad(); // it may have been turned there
    std::vector<std::pair<Id, int>> finales;
    for (const Id tapado : tapados) {
        const std::array<Cara, 2> caras = MuroDe(documento, tapado)->caras;
        for (const Cara &cara : caras) {
            const Shape forma = FormaDe(cara);
            const auto apoya = [&](Point p) {
                const auto aqui = curves::nearest(forma, p);
                return aqui->distance < holgura && aqui->along > cerca && aqui->along < Largo(cara) - cerca;
            };
            for (const Id id : documento.in(curves::box(forma).grown(holgura), Reach::Crossing, CarasLibres)) {
                const auto muro = std::ranges::count(tapados, id) ? std::nullopt : MuroDe(documento, id);
                for (const int extremo : {0, 1})
                    if (muro && muro->ids[0] == id && !muro->cerrado[extremo] &&
                        apoya(ExtremoDe(muro->caras[0], extremo)) && apoya(ExtremoDe(muro->caras[1], extremo)))
                        finales.emplace_back(id, extremo);
            }
        }
    }
    return finales;
}
