#include "cierre.h"

#include "contorno.h"
#include "geometria_plana.h"
#include "nudo.h"

using namespace engine;

namespace {

// Both are corners on one line. The older wall goes on to the far end of the other.
void funde(Muros &muros, const Contorno &contorno, Esquina a, Esquina b) {
    if (MasViejo(muros[b.muro], muros[a.muro])) std::swap(a, b);
    contorno.en(a.otraCara()) = contorno.en(b.otroExtremo().otraCara());
    contorno.en(a) = contorno.en(b.otroExtremo());
    muros[b.muro].borrado = true;
}

// Gives a wall that ended in a corner the square end that it was drawn with: where both first faces cross, since the
// user gave that point for the one and for the other.
void escuadra(const Contorno &contorno, const Esquina &fin, const Cara &antigua) {
    const Point donde = contorno.en(fin);
    if (std::abs(cross(contorno.haciaDentro(fin), RumboEn(antigua, donde))) < 0.01) return; // it went on from there
    const auto punto = Corte(contorno.cara(fin), antigua, donde);
    if (!punto) return;
    contorno.en(fin) = *punto;
    contorno.en(fin.otraCara()) = Pie(contorno.cara(fin.otraCara()), *punto);
}

// The wall that ends at the other faces of both.
std::optional<std::size_t> enfrente(const Contorno &contorno, const Esquina &a, const Esquina &b) {
    for (const Esquina &una : contorno.acabanEn(contorno.en(a.otraCara())))
        for (const Esquina &otra : contorno.acabanEn(contorno.en(b.otraCara())))
            if (una.muro == otra.muro && una.muro != a.muro && una.muro != b.muro) return una.muro;
    return {};
}

// Where the step between two faces side by side was: where a wall is square, or else in the middle.
Point lugarDelEscalon(const Muros &muros, const Contorno &contorno, const Esquina &a, const Esquina &b) {
    const Cara &linea = contorno.cara(a);
    const Point uno = contorno.en(a), otro = Pie(linea, contorno.en(b));
    const bool masGrueso = GruesoDe(muros[a.muro]) > GruesoDe(muros[b.muro]);
    const std::array pies{Pie(linea, contorno.en((masGrueso ? a : b).otraCara())),
                          Pie(linea, contorno.en((masGrueso ? b : a).otraCara()))};
    const auto entre = [&](Point p) { return dot(p - uno, p - otro) < 0.05 * dot(uno - otro, uno - otro); };
    if (distance(pies[0], pies[1]) < 0.05 * distance(uno, otro)) return pies[0];
    if (entre(pies[0]) != entre(pies[1])) return entre(pies[0]) ? pies[0] : pies[1];
    if (!entre(pies[0])) return midpoint(uno, otro);
    const auto esquina = [&](Point p) { return MismoPunto(p, uno) || MismoPunto(p, otro); };
    if (esquina(pies[0]) != esquina(pies[1])) return esquina(pies[0]) ? pies[0] : pies[1];
    const auto tercero = enfrente(contorno, a, b);
    const auto despues = [&](const Esquina &e) { return tercero && MasViejo(muros[e.muro], muros[*tercero]); };
    if (despues(a) && despues(b)) return midpoint(uno, otro); // all on one axis
    if (!tercero && distance(pies[0], pies[1]) < distance(uno, otro) - cerca) return pies[0];
    return pies[masGrueso == MasViejo(muros[a.muro], muros[b.muro])]; // of the younger one
}

// Two faces of different walls meet: in line, in a corner, or with a step between them.
void enlaza(Muros &muros, const Contorno &contorno, const Esquina &a, const Esquina &b) {
    const double lejos = 4 * std::max(GruesoDe(muros[a.muro]), GruesoDe(muros[b.muro]));
    const auto corte = Corte(contorno.cara(a), contorno.cara(b), contorno.en(a));
    if (contorno.enLinea(a, b)) {
        if (MismoPunto(contorno.en(a.otraCara()), contorno.en(b.otraCara()))) return funde(muros, contorno, a, b);
        // a wall on the other side still divides them
        const Esquina vieja = MasViejo(muros[a.muro], muros[b.muro]) ? a : b;
        contorno.en(a) = contorno.en(b) = Pie(contorno.cara(vieja), contorno.en(vieja.otraCara()));
    } else if (corte && (distance(*corte, contorno.en(a)) < lejos || distance(*corte, contorno.en(b)) < lejos)) {
        contorno.en(a) = contorno.en(b) = *corte;
    } else { // side by side
        const Point donde = lugarDelEscalon(muros, contorno, a, b);
        contorno.en(a) = donde;
        contorno.en(b) = Pie(contorno.cara(b), donde);
        muros.push_back(Escalon(muros, a, contorno.en(b)));
    }
}

// What the end of a wall leaves open, between the faces that ended at its corners.
void cierra(Muros &muros, Extremo extremo) {
    const Contorno contorno(muros, extremo.muro);
    const std::array<Cara, 2> antiguas = muros[extremo.muro].caras;
    const auto en = [&](int k) { return contorno.queAcabaEn(extremo.cual ? antiguas[k].end : antiguas[k].start); };
    std::optional<Esquina> a = en(0), b = en(1);
    // A piece that closed a step beside the wall goes too, unless the face on the other side ends at it.
    const auto esEscalon = [&](const std::optional<Esquina> &e) {
        return e && Largo(contorno.cara(e->otraCara())) < cerca && !MasViejo(muros[e->muro], muros[extremo.muro]);
    };
    const auto pasa = [&](std::optional<Esquina> &e) {
        muros[e->muro].borrado = true;
        e = contorno.queAcabaEn(contorno.en(e->otroExtremo()));
    };
    if (esEscalon(a) && esEscalon(b) && a->muro != b->muro) pasa(a), pasa(b);
    while (esEscalon(a) && b && !EstaEn(contorno.cara(*b), contorno.en(*a)))
        pasa(a);
    while (esEscalon(b) && a && !EstaEn(contorno.cara(*a), contorno.en(*b)))
        pasa(b);
    if (!a || !b) return;
    if (a->muro == b->muro) {
        if (!muros[extremo.muro].borrado || a->cara == b->cara || a->extremo != b->extremo) return;
        escuadra(contorno, {a->muro, 0, a->extremo}, antiguas[0]);
        // It stays closed where another wall touches one of its corners.
        const auto cuantas = [&](const Esquina &e) { return contorno.acabanEn(contorno.en(e)).size(); };
        if (cuantas(*a) % 2 && cuantas(*b) % 2 && cuantas(*a) + cuantas(*b) > 2)
            muros.push_back(Escalon(muros, *a, contorno.en(*b)));
    } else {
        enlaza(muros, contorno, *a, *b);
    }
}

// A short wall lay within one joint: what ended at each of its faces now meets there. Not where it was just a piece of
// a wall that runs through, which would grow back.
bool cierraAlLargo(Muros &muros, std::size_t cual) {
    const Contorno contorno(muros, cual);
    const std::array<Cara, 2> antiguas = muros[cual].caras;
    int seguidas = 0;
    for (const Cara &cara : antiguas) {
        const auto a = contorno.queAcabaEn(cara.start), b = contorno.queAcabaEn(cara.end);
        if (!a || !b || a->muro == b->muro) continue;
        seguidas += contorno.enLinea(*a, *b);
        enlaza(muros, contorno, *a, *b);
    }
    return seguidas < 2;
}

// A piece that closed a step beside the wall goes when nothing else ends there any more.
void barre(Muros &muros, const Contorno &contorno, Point p) {
    const std::vector<Esquina> todas = contorno.acabanEn(p);
    if (todas.size() != 1 || Largo(contorno.cara(todas[0].otraCara())) > cerca || contorno.cerrada(todas[0])) return;
    muros[todas[0].muro].borrado = true;
    barre(muros, contorno, contorno.en(todas[0].otroExtremo()));
}

// As they were before that wall, or else what meets now.
Muros cerrados(Muros muros, Extremo extremo) {
    if (auto nudo = NudoSin(muros, extremo)) return *nudo;
    const std::array<Cara, 2> antiguas = muros[extremo.muro].caras;
    cierra(muros, extremo);
    for (const Cara &cara : antiguas)
        barre(muros, Contorno(muros, extremo.muro), extremo.cual ? cara.end : cara.start);
    return muros;
}

// The end of a wall that another one only touched at a corner, closed along the line of what it met there, or square.
std::optional<Muros> conExtremoRecto(Muros muros, std::size_t aparte, const Esquina &fin, const Esquina &otra) {
    const Contorno contorno(muros, aparte);
    const Point esquina = contorno.en(fin.otraCara());
    if (!EstaEn(contorno.cara(otra), esquina)) return {};
    Point hasta = Pie(contorno.cara(fin), esquina);
    for (const Esquina &e : contorno.acabanEn(esquina))
        if (e.muro != fin.muro && e.muro != otra.muro)
            hasta = Corte(contorno.cara(fin), contorno.cara(e), esquina).value_or(hasta);
    contorno.en(otra) = esquina;
    contorno.en(fin) = hasta;
    muros.push_back(Escalon(muros, fin, esquina));
    return muros;
}

// The faces that ended at the wall's corners can't meet. A piece from one to the other lies where the wall itself was:
// it runs into nothing.
Muros tapados(Muros muros, Extremo extremo) {
    const Contorno contorno(muros, extremo.muro);
    const Esquina fin{extremo.muro, 0, extremo.cual};
    const auto a = contorno.queAcabaEn(contorno.en(fin)), b = contorno.queAcabaEn(contorno.en(fin.otraCara()));
    if (!a || !b || a->muro == b->muro) return muros;
    for (const auto &[una, otra] : {std::pair(*a, *b), std::pair(*b, *a)})
        if (const auto sin = conExtremoRecto(muros, extremo.muro, una, otra);
            sin && Cruces(*sin, extremo.muro) <= Cruces(muros, extremo.muro))
            return *sin;
    muros.push_back(Escalon(muros, *a, contorno.en(*b)));
    return muros;
}

} // namespace

Muros Suelta(Muros muros, Extremo extremo) {
    Muros sin = cerrados(muros, extremo);
    return Cruces(sin, extremo.muro) > Cruces(muros, extremo.muro) ? tapados(muros, extremo) : sin;
}

Muros Quita(Muros muros, std::size_t cual) {
    muros[cual].borrado = true;
    const int habia = Cruces(muros, cual);
    const Muros sin = cerrados(cerrados(muros, {cual, 0}), {cual, 1});
    if (Cruces(sin, cual) <= habia) return sin;
    const auto &[una, otra] = muros[cual].caras;
    if (std::max(Largo(una), Largo(otra)) < 4 * GruesoDe(muros[cual]))
        if (Muros juntos = muros; cierraAlLargo(juntos, cual) && Cruces(juntos, cual) <= habia) return juntos;
    return Suelta(Suelta(std::move(muros), {cual, 0}), {cual, 1});
}

Muros Funde(Muros muros, Extremo uno, Extremo otro) {
    // At a wall's end an opening leaves faces without length: only the other piece tells which way the wall runs.
    const auto sinLargo = [&](const Extremo &extremo) {
        return std::ranges::all_of(muros[extremo.muro].caras, [](const Cara &cara) { return Largo(cara) < cerca; });
    };
    if (sinLargo(uno)) uno.cual = 1 - otro.cual;
    if (sinLargo(otro)) otro.cual = 1 - uno.cual;
    const Contorno contorno(muros, muros.size());
    const Esquina a{uno.muro, 0, uno.cual}, b{otro.muro, 0, otro.cual};
    const auto lejos = [&](const Esquina &enfrente) { // which lies across the gap
        return distance(contorno.en(a), contorno.en(enfrente)) +
               distance(contorno.en(a.otraCara()), contorno.en(enfrente.otraCara()));
    };
    funde(muros, contorno, a, lejos(b) <= lejos(b.otraCara()) ? b : b.otraCara());
    return muros;
}
