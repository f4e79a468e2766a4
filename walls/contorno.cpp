// Ends of faces and what lies beside them.
#include "contorno.h"

#include "geometria_plana.h"

using namespace engine;

Point Contorno::haciaDentro(const Esquina &e) const {
    const Cara &una = cara(e);
    const Point rumbo = una.radio || Largo(una) > cerca ? RumboEn(una, en(e)) : Direccion(muros[e.muro]);
    return e.extremo ? rumbo * -1 : rumbo;
}

double Contorno::avance(const Esquina &e, Point p) const {
    const Cara &una = cara(e);
    if (!una.radio) return dot(p - en(e), haciaDentro(e));
    const double giro = angle(una.centro, p) - angle(una.centro, en(e));
    const double medio = Largo(una) / 2; // as far beyond one end as beyond the other, also of more than half a circle
    return medio + std::remainder(una.radio * (e.extremo ? -giro : giro) - medio, 2 * pi * una.radio);
}

Point Contorno::haciaAfuera(const Esquina &e, Point p) const {
    const Cara &una = cara(e), &otra = cara(e.otraCara());
    if (una.radio) return Unidad(p - una.centro) * (una.radio > otra.radio ? 1 : -1);
    const Point rumbo = Direccion(muros[e.muro]), izquierda{-rumbo.y, rumbo.x};
    if (Largo(otra) < cerca) { // a piece that closes a step: a wall stands behind it
        const auto hayMuro = [&](Point q) {
            for (std::size_t m = 0; m < muros.size(); ++m)
                if (m != e.muro && cuenta(m) && ContieneMuro(muros[m], q)) return true;
            return false;
        };
        const Point aparte = izquierda * (10 * cerca), poco = rumbo * (3 * cerca); // that wall may be cut askew
        for (const Point q : {midpoint(una.start, una.end), una.start + poco, una.end - poco})
            if (const bool aqui = hayMuro(q + aparte); aqui != hayMuro(q - aparte))
                return aqui ? izquierda * -1 : izquierda;
    }
    return dot(izquierda, otra.start - una.start) > 0 ? izquierda * -1 : izquierda;
}

std::vector<Esquina> Contorno::acabanEn(Point p) const {
    std::vector<Esquina> halladas;
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (int k = 0; k < 2 && cuenta(m); ++k)
            for (int extremo = 0; extremo < 2; ++extremo)
                if (const Esquina e{m, k, extremo}; !MismoPunto(cara(e).start, cara(e).end) && MismoPunto(en(e), p))
                    halladas.push_back(e);
    return halladas;
}

std::optional<Esquina> Contorno::queAcabaEn(Point p) const {
    const std::vector<Esquina> todas = acabanEn(p);
    const auto larga = std::ranges::max_element(todas, {}, [&](const Esquina &e) { return Largo(cara(e)); });
    return larga == todas.end() ? std::nullopt : std::optional(*larga);
}

std::optional<Esquina> Contorno::sigue(const Esquina &e) const {
    for (const Esquina &otra : acabanEn(en(e)))
        if (otra.muro != e.muro && enLinea(e, otra) && dot(haciaDentro(e), haciaDentro(otra)) < 0) return otra;
    return {};
}

bool Contorno::libre(const Esquina &e) const {
    const auto sola = [&](const Esquina &esquina) {
        return std::ranges::all_of(acabanEn(en(esquina)), [&](const Esquina &x) { return x.muro == e.muro; });
    };
    return !cerrada(e) && sola(e) && sola(e.otraCara());
}

std::vector<std::array<bool, 2>> Contorno::libres() const {
    std::vector<Esquina> todas; // from left to right
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (int i = 0; i < 4 && cuenta(m); ++i)
            if (const Esquina e{m, i / 2, i % 2}; !MismoPunto(cara(e).start, cara(e).end)) todas.push_back(e);
    const auto x = [&](const Esquina &e) { return en(e).x; };
    std::ranges::sort(todas, {}, x);
    const auto sola = [&](const Esquina &e) {
        for (auto otra = std::ranges::lower_bound(todas, x(e) - cerca, {}, x);
             otra != todas.end() && x(*otra) <= x(e) + cerca; ++otra)
            if (otra->muro != e.muro && MismoPunto(en(*otra), en(e))) return false;
        return true;
    };
    std::vector<std::array<bool, 2>> suyos(muros.size());
    for (std::size_t m = 0; m < muros.size(); ++m)
        for (const int extremo : {0, 1})
            suyos[m][extremo] =
                cuenta(m) && !cerrada({m, 0, extremo}) && sola({m, 0, extremo}) && sola({m, 1, extremo});
    return suyos;
}

Muro Escalon(const Muros &muros, const Esquina &desde, Point hasta) {
    const Muro &muro = muros[desde.muro];
    const auto extremo = [&](int k) { return desde.extremo ? muro.caras[k].end : muro.caras[k].start; };
    const Point enfrente = extremo(1 - desde.cara);
    return {.caras = {Line{extremo(desde.cara), hasta}, Line{enfrente, enfrente}},
            .modelo = muro.ids[0] ? muro.ids[0] : muro.modelo};
}

bool MasViejo(const Muro &a, const Muro &b) {
    return a.ids[0] && (!b.ids[0] || a.ids[0] < b.ids[0]);
}
