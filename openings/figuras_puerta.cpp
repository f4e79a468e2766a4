// Doors in plan: posts, and each leaf open at its angle with the arc that it sweeps.
#include "figuras_carpinteria.h"
#include "jamba.h"

using namespace engine;

// Sets the posts at both ends and hinges each leaf at the inner edge of its post: with posts of
// 0.05 and leaves of 0.8 and 0.4, the second hinge is at 1.25 of 1.3.
std::vector<Entity> GeneraPuerta(const Puerta &puerta, double metrosPorUnidad) {
    const double grueso = std::min(0.04 / metrosPorUnidad, puerta.fondo), luz = puerta.hoja1 + puerta.hoja2;
    const double ancho = 2 * puerta.cerco + luz;
    const Jamba jamba{puerta.cerco, puerta.fondo, grueso, 0.01 / metrosPorUnidad};
    std::vector<Entity> figuras{jamba.en(0, 1), jamba.en(ancho, -1)};

    const auto hoja = [&](Point bisagra, int sentido, double largo, double grados) {
        const double giro = grados * pi / 180;
        figuras.push_back(Opaca(Rectangle{bisagra, sentido * largo, -grueso, sentido * giro}));
        // A closed leaf sweeps nothing. One that opens to the left by 90° sweeps from 90° to 180°.
        if (grados)
            figuras.push_back(
                {.shape = sentido > 0 ? Arc{bisagra, largo, 0, giro} : Arc{bisagra, largo, pi - giro, pi}});
    };
    hoja({puerta.cerco, 0}, 1, puerta.hoja1, puerta.angulo1);
    if (puerta.hoja2) hoja({puerta.cerco + luz, 0}, -1, puerta.hoja2, puerta.angulo2);
    return figuras;
}
