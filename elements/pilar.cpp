/*
 * Finds where a pillar goes and what to show before it is placed. A pillar is described about its
 * own centre, and a transform then carries it to its place in the drawing. The preview lists both
 * what would be added and the stretches of wall that would go.
 */
#include "pilar.h"

#include "geometria_plana.h"
#include "recubrimiento.h"

using namespace engine;

// Whole division gives the row and the remainder the column. In a pillar of 0.4 by 0.2, point 1 is
// (-0.2, 0.1), 5 is the centre and 9 is (0.2, -0.1).
Point PuntoDePilar(const Pilar &pilar, int punto) {
    return {((punto - 1) % 3 - 1) * pilar.largo / 2, (1 - (punto - 1) / 3) * pilar.ancho / 2};
}

// Shifts each line towards the point picked on the other and takes the crossing of the two shifted
// lines.
std::optional<Point> ADistancia(const LineaElegida &una, double d1, const LineaElegida &otra, double d2) {
    const auto paralela = [](const LineaElegida &cara, double d, Point hacia) {
        const auto &[a, b] = cara.linea;
        const auto [izquierda, derecha] = PuntosPerpendiculares(a, b, d);
        const Point aparte = (LadoDeRecta(a, b, hacia) >= 0 ? izquierda : derecha) - a;
        return Line{a + aparte, b + aparte};
    };
    const Line p = paralela(una, d1, otra.punto), q = paralela(otra, d2, una.punto);
    if (const auto corte = CorteDosRectas(p.start, p.end, q.start, q.end)) return corte;
    const auto extremo = [](const LineaElegida &cara) {
        const auto &[a, b] = cara.linea;
        return distance(b, cara.punto) < distance(a, cara.punto) ? b : a;
    };
    // Parallel lines still give a point if a distance is 0: the end nearest to the pick on the
    // line with distance 0, or the middle of both such ends if both are 0.
    if (d1 && d2) return {};
    if (d2) return extremo(una);
    return d1 ? extremo(otra) : midpoint(extremo(una), extremo(otra));
}

Dibujo MuestraPilar(const Document &documento, const AjustesPilar &pieza, const Transform &donde) {
    Dibujo plan{.nuevo = EjesPilar(documento, pieza.largo, pieza.ancho)};
    plan.nuevo.push_back({.color = documento.current().color, .shape = ContornoPilar(pieza.pilar())});
    // Runs before the covering is added, because PlaneaPilar() is given the transform itself.
    for (Entity &figura : plan.nuevo)
        figura = transformed(figura, donde);
    if (!pieza.recubre || pieza.aDistancia) return plan; // where it will stand is not known yet
    const ObraPilar obra = PlaneaPilar(documento, pieza.pilar(), pieza.grueso(), donde);
    for (const Line &linea : obra.recubrimiento)
        plan.nuevo.push_back({.shape = linea});
    for (const auto &[muro, quitado] : SitioEnMuros(documento, obra.contorno))
        for (int i = 0; i < 2; ++i)
            if (quitado[i] && quitado[i]->first != quitado[i]->second)
                plan.quita.push_back(
                    {.shape = FormaDe(Entre(i ? muro.opuesta : muro.cara, quitado[i]->first, quitado[i]->second))});
    return plan;
}
