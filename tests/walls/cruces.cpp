// Walls that run through each other.
#include "cruces.h"
#include "geometry/curves.h"

#include <gmock/gmock.h>

using namespace engine;

// Each crossing leaves four open ends, however the walls run, and nothing between the faces of either.
TEST(Cruces, AbiertosEnCruz) {
    const Muro recto = MuroSobre(Line{{0, 0}, {8, 0}}, 0.25, Lado::Izquierda);
    const auto arco = [](Point centro, double radio, double desde, double hasta) {
        return MuroSobre(*CaraDe(Arc{centro, radio, desde * pi / 180, hasta * pi / 180}), 0.3, Lado::Derecha);
    };
    struct Caso {
        Muro otro;
        std::size_t muros;
    };
    for (const Caso &caso : {Caso{MuroSobre(Line{{4, -3}, {4, 3}}, 0.2, Lado::Eje), 4},
                             {MuroSobre(Line{{5, 3}, {2, -3}}, 0.2, Lado::Derecha), 4},
                             {MuroSobre(Line{{4, 3}, {4, 0.25}}, 0.2, Lado::Derecha), 2}, // only touches
                             {arco({0, 0}, 5, -80, 80), 4},
                             {arco({4, -1}, 2, 0, 180), 6}}) { // crosses twice
        for (const std::size_t cual : {0, 1}) {
            const Muros muros = Cruza({recto, caso.otro}, cual);
            EXPECT_EQ(muros.size(), caso.muros);
            if (muros.size() == 2) continue;
            for (const Muro &uno : muros)
                for (const Muro &otro : muros)
                    for (const Cara &cara : uno.caras) {
                        const Point medio = curves::pointAt(FormaDe(cara), Largo(cara) / 2);
                        EXPECT_TRUE(&uno == &otro || !ContieneMuro(otro, medio)) << medio.x << ' ' << medio.y;
                    }
        }
    }
}
