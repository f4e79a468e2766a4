// A click anywhere in a room finds that room.
#include "caras_muro.h"
#include "geometry/curves.h"
#include "muros.h"
#include "plan_hueco.h"
#include "tramas/contorno_elegido.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct Plano {
    const char *nombre;
    std::vector<std::vector<Point>> muros; // 0.25 thick, to the left
    std::vector<Point> ventanas;
    std::vector<Line> tabiques;                // 0.1 thick, drawn after the windows
    double copia = 0;                          // all that once more, so far to the right
    std::vector<std::pair<Box, double>> salas; // where to click, and the area; 0: nothing closes there
};

const Plano planos[]{
    {"L",
     {{{0, 0}, {8, 0}, {8, 6}, {3, 6}, {3, 9}, {0, 9}, {0, 0}}},
     {{5, 0.25}},
     {},
     0,
     {{{{0.25, 0.25}, {7.75, 5.75}}, 48.75}, {{{0.25, 0.25}, {2.75, 8.75}}, 48.75}}},
    {"beside its like",
     {{{0, 0}, {9.5, 0}, {9.5, 7.5}, {0, 7.5}, {0, 0}}},
     {{2, 0.25}, {3, 0.25}, {2, 7.25}},
     {},
     9.5,
     {{{{0.25, 0.25}, {9.25, 7.25}}, 63}, {{{9.75, 0.25}, {18.75, 7.25}}, 63}}},
    {"partition at a window",
     {{{0, 0}, {6, 0}, {6, 4}, {0, 4}, {0, 0}}},
     {{3.5, 3.75}},
     {{{3, 0.25}, {3, 3.75}}},
     0,
     {{{{0.25, 0.25}, {2.9, 3.75}}, 2.65 * 3.5}, {{{3, 0.25}, {5.75, 3.75}}, 2.75 * 3.5}}},
    {"room in a hall",
     {{{0, 0}, {9, 0}, {9, 9}, {0, 9}, {0, 0}}, {{4, 4}, {6, 4}, {6, 6}, {4, 6}, {4, 4}}},
     {},
     {},
     0,
     {{{{4.25, 4.25}, {5.75, 5.75}}, 2.25}, {{{0.25, 0.25}, {8.75, 3.9}}, 72.25}}},
    {"open", {{{0, 0}, {6, 0}, {6, 4}, {0, 4}}}, {{2, 0.25}}, {{{3, 0.25}, {3, 2}}}, 0, {{{{0, 0}, {6, 4}}, 0}}},
};

void abreVentana(Document &documento, Point punto) {
    const auto muro = CarasDe(documento, documento.at(punto, 0.01, CarasTodas).front());
    AjustesCarpinteria elegida;
    elegida.pagina = AjustesCarpinteria::Ventanas;
    const Carpinteria pieza = Mide(elegida, &*muro);
    CreaCarpinteria(documento, {pieza, muro, Situa(*muro, pieza, ModoDe(elegida), punto, false)});
}

} // namespace

TEST(Recintos, AreFoundFromAnyPoint) {
    for (const Plano &plano : planos) {
        Document documento;
        for (const std::vector<Point> &esquinas : plano.muros)
            for (std::size_t i = 1; i < esquinas.size(); ++i)
                EjecutaAccionEnMuro(documento, {Line{esquinas[i - 1], esquinas[i]}, 0.25});
        for (const Point ventana : plano.ventanas)
            abreVentana(documento, ventana);
        for (const Line &tabique : plano.tabiques)
            EjecutaAccionEnMuro(documento, {tabique, 0.1});
        if (plano.copia) documento.copy(documento.all(), Transform::move({plano.copia, 0}));
        for (const auto &[donde, area] : plano.salas)
            for (int i = 0; i < 900; ++i) {
                const Point punto{donde.min.x + donde.width() * (i % 30 + 0.5) / 30,
                                  donde.min.y + donde.height() * (i / 30 + 0.5) / 30};
                const auto contorno = ContornoAlrededor(documento, punto, 0.01);
                ASSERT_NEAR(contorno ? curves::area(*contorno) : 0, area, 1e-3)
                    << plano.nombre << " at " << punto.x << ' ' << punto.y;
            }
    }
}
