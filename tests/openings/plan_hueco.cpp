// Openings come and go in any order, wherever they fit: the walls are what they were before.
#include "plan_hueco.h"
#include "caras_muro.h"
#include "muros.h"

#include <gtest/gtest.h>
#include <random>

using namespace engine;

namespace {

// Cuts openings into the walls of chance rooms, closes them again in another order and expects the
// faces to be as they were. Walls are compared through this list, in whole millimetres and sorted,
// so neither the direction of a face nor the order of drawing matters. A wall line that has lost
// its partner is written as a text of its own, so it shows up as a difference. The seed decides
// rooms, pieces and order, which makes a failing case repeatable.
std::vector<QString> paredes(const Document &documento) {
    std::vector<QString> todas;
    for (const Id id : documento.all({.tags = {etiqueta::Muro}})) {
        const auto muro = CarasDe(documento, id);
        QString texto = muro ? QString() : "without its other face";
        for (const Cara &cara : muro ? std::vector{muro->cara, muro->opuesta} : std::vector<Cara>{}) {
            std::array<std::pair<long, long>, 2> extremos;
            for (const int i : {0, 1}) {
                const Point p = i ? cara.end : cara.start;
                extremos[i] = {std::lround(p.x * 1000), std::lround(p.y * 1000)};
            }
            std::ranges::sort(extremos);
            for (const auto &[x, y] : extremos)
                texto += QString("%1,%2 ").arg(x).arg(y);
        }
        todas.push_back(texto);
    }
    std::ranges::sort(todas);
    return todas;
}

} // namespace

TEST(PlanHueco, WallsAreWholeAfterwards) {
    int puestos = 0;
    for (unsigned semilla = 0; semilla < 60; ++semilla) {
        SCOPED_TRACE(semilla);
        std::mt19937 azar(semilla);
        const auto entre = [&](double a, double b) { return std::uniform_real_distribution(a, b)(azar); };
        Document documento;
        const auto muro = [&](Point a, Point b, double grueso) {
            EjecutaAccionEnMuro(documento, {Cara(a, b), grueso, Lado::Izquierda});
        };
        // The partitions stay at least 1 m from the outer faces.
        const double ancho = entre(3, 8), alto = entre(3, 8), x = entre(1, ancho - 1), y = entre(1, alto - 1);
        muro({0, 0}, {ancho, 0}, 0.25);
        muro({ancho, 0}, {ancho, alto}, 0.25);
        muro({ancho, alto}, {0, alto}, 0.25);
        muro({0, alto}, {0, 0}, 0.25);
        muro({x, 0.25}, {x, alto - 0.25}, 0.07);
        muro({0.25, y}, {x, y}, 0.07);
        const std::vector<QString> antes = paredes(documento);

        std::vector<Id> puestas;
        for (int i = 0; i < 8; ++i) {
            // The faces are listed anew for each piece, because earlier openings have split some
            // of them.
            const std::vector<Id> caras = documento.all({.tags = {etiqueta::Muro}});
            const auto aqui = CarasDe(documento, caras[azar() % caras.size()]);
            AjustesCarpinteria elegida;
            elegida.pagina = static_cast<AjustesCarpinteria::Pagina>(azar() % 3);
            // Modes start at 1, so the mode numbered 0 is not among those tried.
            elegida.puerta.modo.tipo = static_cast<Modo::Tipo>(1 + azar() % 4);
            elegida.ventana.modo.tipo = static_cast<Modo::Tipo>(1 + azar() % 5);
            const Carpinteria pieza = Mide(elegida, &*aqui);
            // Scaling from the origin moves the point off the middle, and for some faces off their
            // line too: (4, 8) may become (4.4, 8.8).
            const Point punto = midpoint(aqui->cara.start, aqui->cara.end) * entre(0.9, 1.1);
            const auto hueco = Situa(*aqui, pieza, ModoDe(elegida), punto, azar() % 2);
            // A piece that does not fit is no failure, but it is not counted either.
            if (!hueco) continue;
            CreaCarpinteria(documento, {pieza, aqui, hueco});
            puestas.push_back(documento.last(documento.model()));
        }
        puestos += static_cast<int>(puestas.size());
        std::ranges::shuffle(puestas, azar);
        // The jamb is found through the insert, so the insert must still be in the drawing when
        // its gap is closed.
        for (const Id puesta : puestas)
            UneTrasBorrar(documento, MochetaDe(documento, *documento[puesta].as<Insert>())->id);
        EXPECT_EQ(paredes(documento), antes);
    }
    // Of 480 tries more than 200 must have been placed, or the comparison above would prove
    // little.
    EXPECT_GT(puestos, 200);
}
