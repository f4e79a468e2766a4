// Where openings come to lie on walls.
#include "situacion.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Five metres of straight wall, 0.25 thick. The swapped pair below is the same wall worked from
// its other side; it copies its faces out of this constant, so it has to be defined after it.
const CarasMuro abajo{{}, Cara({0, 0}, {5, 0}), Cara({0, 0.25}, {5, 0.25})};
const CarasMuro arriba{{}, abajo.opuesta, abajo.cara};
// Quarter circles about the origin with radii 3 and 3.25, so the curved wall is as thick as the
// straight one.
const Cara dentro({3, 0}, {0, 3}, {}, 3), fuera({3.25, 0}, {0, 3.25}, {}, 3.25);

// One leaf of 0.725 between two frame posts of 0.03 needs a gap of 0.785, the width the block test
// counts on.
Puerta puerta(int lado = 1) {
    return {.hojas = 1, .lado = LadoMuro(lado), .fondo = 0.07, .cerco = 0.03, .hoja1 = 0.725};
}

void cerca_(Point a, Point b, double margen = 1e-6) {
    EXPECT_NEAR(a.x, b.x, margen);
    EXPECT_NEAR(a.y, b.y, margen);
}

} // namespace

TEST(Situacion, AlongTheFace) {
    struct {
        const CarasMuro &muro;
        Modo modo;
        Point puntero;
        bool espejo;
        double ancho;
        // Where the two jambs lie along the face, first jamb first; the first is the greater one
        // when the opening runs towards smaller x. Empty means that no place may be found. A
        // distance counts from the end nearer to the pointer: 0.3 with the pointer at x = 4 gives
        // 5 − 0.3 = 4.7 and 4.7 − 0.9 = 3.8, while 4.3 + 0.9 exceeds the wall's 5.
        std::optional<std::pair<double, double>> x;
    } const casos[] = {
        {abajo, {}, {1.9, 0}, false, 0.9, {{1.9, 1}}},
        {abajo, {}, {1.9, 0}, true, 0.9, {{1.9, 2.8}}},
        {arriba, {}, {1, 0.25}, false, 0.9, {{1, 1.9}}},
        {arriba, {}, {4.5, 0.25}, false, 0.9, {{4.5, 3.6}}}, // fits only the other way
        {abajo, {Modo::ADistancia, 0.3}, {1, 0}, false, 0.9, {{0.3, 1.2}}},
        {abajo, {Modo::ADistancia, 0.3}, {4, 0}, false, 0.9, {{4.7, 3.8}}},
        {abajo, {Modo::ADistancia, 4.3}, {1, 0}, false, 0.9, {}},
        {abajo, {Modo::CentradaInterior}, {1, 0}, false, 1, {{2, 3}}},
        {abajo, {Modo::CentradaInterior}, {4, 0}, false, 1, {{3, 2}}},
        {abajo, {Modo::CentradaInterior}, {4, 0}, false, 6, {}},
        {abajo, {}, {1, 0}, false, 0, {}},
    };
    for (const auto &caso : casos) {
        SCOPED_TRACE(&caso - casos);
        const auto hueco = Situa(caso.muro, Vano{caso.ancho}, caso.modo, caso.puntero, caso.espejo);
        // Stops before the dereferences below if just one side has a value; when both are empty
        // the row is done.
        ASSERT_EQ(hueco.has_value(), caso.x.has_value());
        if (!hueco) continue;
        cerca_(hueco->cara[0], {caso.x->first, caso.muro.cara.start.y});
        cerca_(hueco->cara[1], {caso.x->second, caso.muro.cara.start.y});
        cerca_(hueco->opuesta[1], {caso.x->second, caso.muro.opuesta.start.y});
    }
    // The other face is shorter at one end: it has a middle of its own, and only opposite it there is room.
    const CarasMuro esquina{{}, Cara({0, 0}, {5, 0}), Cara({1, 0.25}, {5, 0.25})};
    // Dereferences the result unasked, so it is for pieces that do fit.
    const auto desde = [&](const Carpinteria &pieza, Modo::Tipo tipo) {
        return Situa(esquina, pieza, {tipo}, {0, 0}, false)->cara[0].x;
    };
    // Centred on the opposite face: that one runs from 1 to 5, its middle is 3, and half the width
    // less gives 2.5. The middle of the near face would give 2.
    EXPECT_NEAR(desde(Vano{1}, Modo::CentradaExterior), 2.5, 1e-9);
    // The longest stretch begins where the opposite face does, at 1, and not at the near face's
    // end.
    EXPECT_NEAR(desde(Ventana{.largo = 4}, Modo::LongitudMaxima), 1, 1e-9);
    EXPECT_NEAR(desde(Armario{.hoja = 1, .hojas = 2}, Modo::Libre), 2, 1e-9);
    // The gap would begin at 0.5, where the opposite face has not started yet.
    EXPECT_FALSE(Situa(esquina, Vano{0.9}, {Modo::ADistancia, 0.5}, {0, 0}, false));
}

// The block's x axis runs over the gap, and the wall lies at its −y: on either face, with either hand, on arcs too.
TEST(Situacion, TheBlockFitsIntoItsGap) {
    const CarasMuro muros[] = {abajo, arriba, {{}, dentro, fuera}, {{}, fuera, dentro}};
    for (const CarasMuro &muro : muros)
        for (const bool espejo : {false, true})
            for (const int lado : {1, 2, 3}) {
                SCOPED_TRACE(QString("%1 %2 %3").arg(&muro - muros).arg(espejo).arg(lado).toStdString());
                // A point on the face itself, far enough from both ends for either hand: at 45° on
                // the arcs, at mid length on the straight wall.
                const Point enMedio =
                    muro.cara.radio ? polar({}, pi / 4, muro.cara.radio) : Point{2.5, muro.cara.start.y};
                const auto hueco = Situa(muro, puerta(lado), {}, enMedio, espejo);
                ASSERT_TRUE(hueco);
                // The depth of the jamb is measured, not taken as 0.25, because on an arc a jamb
                // square to the straight block is a little longer. The block's origin lies this
                // far behind the face: for a jamb of 0.25 and a frame of 0.07 it is 0, 0.09 or
                // 0.18 for sides 1, 2 and 3, so that the frame is flush with the face, in the
                // middle or flush with the opposite face.
                const double jamba = distance(hueco->cara[0], hueco->opuesta[0]),
                             hondo = (lado - 1) * (jamba - 0.07) / 2;
                const Transform sitio = hueco->bloque.transform();
                cerca_(hueco->cara[0], enMedio);
                // The tolerance is a millimetre here, against a millionth for the pointer above.
                cerca_(sitio({0, hondo}), hueco->cara[0], 0.001);
                cerca_(sitio({0.785, hondo}), hueco->cara[1], 0.001);
                cerca_(sitio({0, hondo - jamba}), hueco->opuesta[0], 0.001);
            }
}

// A window bends about the wall's centre, which lies at (0, radius) in its block.
TEST(Situacion, CurvedWindows) {
    for (const CarasMuro &muro : {CarasMuro{{}, dentro, fuera}, CarasMuro{{}, fuera, dentro}})
        for (const bool espejo : {false, true}) {
            const double radio = muro.cara.radio;
            // The window has to be given the radius of the face it is put on, so it differs
            // between the two walls.
            const auto hueco = Situa(muro, Ventana{.largo = 1.2, .radio = radio}, {}, polar({}, pi / 4, radio), espejo);
            ASSERT_TRUE(hueco);
            const Transform sitio = hueco->bloque.transform();
            cerca_(sitio({0, 0}), hueco->cara[0]);
            cerca_(sitio({0, radio}), {});
            // The length is measured along the arc: 1.2 at radius 3 is an angle of 0.4, counted
            // from −90°, where the block's origin lies as seen from the centre.
            cerca_(sitio(polar({0, radio}, 1.2 / radio - pi / 2, radio)), hueco->cara[1]);
            // Without leaves it is a gap as long, between jambs that lead to the centre.
            const auto vano = Situa(muro, Vano{1.2, 0.25, true}, {}, polar({}, pi / 4, radio), espejo);
            ASSERT_TRUE(vano);
            for (int i = 0; i < 2; ++i) {
                cerca_(vano->cara[i], hueco->cara[i]);
                // Equal angles on both faces mean a radial jamb, unlike those of the door, which
                // stay square to its block.
                EXPECT_NEAR(angle({}, vano->opuesta[i]), angle({}, vano->cara[i]), 1e-9);
            }
        }
}
