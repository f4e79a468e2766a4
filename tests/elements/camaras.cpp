// Cavities and axes along chains of walls, as the lines that are drawn.
#include "camara.h"
#include "caras_muro.h"
#include "geometry/curves.h"
#include "muros.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

Id muro(Document &d, const Shape &a, const Shape &b) {
    const Id una = d.add(a), otra = d.add(b);
    EnlazaCarasMuro(d, una, otra);
    return una;
}

std::vector<std::string> camara(const Document &d, Id cara, double distancia, double espesor) {
    std::vector<std::string> lineas;
    for (const Shape &forma : Camara(CadenaDe(d, *CarasDe(d, cara)), distancia, espesor)) {
        const Point a = curves::start(forma), b = curves::end(forma);
        QString texto = std::holds_alternative<Arc>(forma) ? "arc" : "line";
        for (const double n : {a.x, a.y, b.x, b.y})
            texto += " " + QString::number(std::round(n * 1000) / 1000 + 0.0);
        lineas.push_back(texto.toStdString());
    }
    return lineas;
}

} // namespace

TEST(Camaras, EnUnMuroSuelto) {
    Document d;
    const Id abajo = muro(d, Line{{0, 0}, {5, 0}}, Line{{5, 0.3}, {0, 0.3}}); // the other face runs backwards
    EXPECT_THAT(camara(d, abajo, 0.06, 0.05), ElementsAre("line 0.19 0.06 4.81 0.06", "line 0.19 0.11 4.81 0.11",
                                                          "line 0.19 0.06 0.19 0.11", "line 4.81 0.06 4.81 0.11"));
    EXPECT_THAT(camara(d, abajo, 0.06, 0), ElementsAre("line 0 0.15 5 0.15"));
}

TEST(Camaras, DanLaVueltaAUnaHabitacion) {
    Document d; // the walls run either way; the first side is in two pieces
    const Id suelo = muro(d, Line{{0, 0}, {2, 0}}, Line{{0.2, 0.2}, {2, 0.2}});
    muro(d, Line{{5, 0}, {2, 0}}, Line{{4.8, 0.2}, {2, 0.2}});
    muro(d, Line{{5, 0}, {5, 4}}, Line{{4.8, 0.2}, {4.8, 3.8}});
    muro(d, Line{{0, 4}, {5, 4}}, Line{{0.2, 3.8}, {4.8, 3.8}});
    muro(d, Line{{0, 4}, {0, 0}}, Line{{0.2, 3.8}, {0.2, 0.2}});
    EXPECT_THAT(camara(d, suelo, 0, 0), testing::UnorderedElementsAre("line 0.1 0.1 4.9 0.1", "line 4.9 0.1 4.9 3.9",
                                                                      "line 4.9 3.9 0.1 3.9", "line 0.1 3.9 0.1 0.1"));
    EXPECT_EQ(camara(d, suelo, 0.05, 0.05).size(), 8u);
}

TEST(Camaras, DanLaVueltaDesdeCualquierMuro) {
    Document d; // behind two partitions
    const std::array<Point, 4> esquinas{{{0, 0}, {9, 0}, {9, 4}, {0, 4}}};
    for (int i = 0; i < 4; ++i)
        EjecutaAccionEnMuro(d, {Line{esquinas[i], esquinas[(i + 1) % 4]}, 0.25});
    for (const double x : {3., 6.})
        EjecutaAccionEnMuro(d, {Line{{x, 0.25}, {x, 3.75}}, 0.15});
    for (const Id cara : d.all())
        if (GruesoMuro(d, d[cara]) > 0.2) {
            EXPECT_EQ(camara(d, cara, 0.05, 0.05).size(), 8u);
        }
}

TEST(Camaras, SiguenPorArcosYAcabanDondeCambiaElGrueso) {
    Document d; // a wall, a quarter of a circle, a wall, and a thinner one
    const Id recto = muro(d, Line{{0, 0}, {3, 0}}, Line{{0, 0.2}, {3, 0.2}});
    const Id fuera = muro(d, Arc{{3, 2}, 2, -pi / 2, 0}, Arc{{3, 2}, 1.8, -pi / 2, 0});
    muro(d, Line{{5, 2}, {5, 4}}, Line{{4.8, 2}, {4.8, 4}});
    muro(d, Line{{5, 4}, {5, 6}}, Line{{4.9, 4}, {4.9, 6}});
    EXPECT_THAT(camara(d, fuera, 0, 0), ElementsAre("line 0 0.1 3 0.1", "arc 3 0.1 4.9 2", "line 4.9 2 4.9 4"));
    // From the inner face, whichever was picked.
    EXPECT_THAT(camara(d, fuera, 0.05, 0.05), testing::Contains("arc 3 0.15 4.85 2"));
    EXPECT_THAT(camara(d, recto, 3, 1), testing::IsEmpty()) << "past the arc's centre";
}

TEST(Camaras, AcabanEnLaEsquinaCuandoUnHuecoDejaPocoMuro) {
    Document d; // between wardrobes that leave 5 cm on either side
    muro(d, Line{{0.25, 0.25}, {0.25, 0.3}}, Line{{0, 0}, {0, 0.3}});
    const Id suelo = muro(d, Line{{0.25, 0.25}, {2.75, 0.25}}, Line{{0, 0}, {3, 0}});
    muro(d, Line{{2.75, 0.25}, {2.75, 0.3}}, Line{{3, 0}, {3, 0.3}});
    EXPECT_THAT(camara(d, suelo, 0.06, 0.05),
                testing::UnorderedElementsAre("line 0.14 0.19 2.86 0.19", "line 0.14 0.14 2.86 0.14",
                                              "line 0.14 0.19 0.14 0.14", "line 2.86 0.19 2.86 0.14"));
    const Id resto = muro(d, Line{{9, 0}, {9.2, 0}}, Line{{9, 0.25}, {9.2, 0.25}}); // between two doors
    EXPECT_THAT(camara(d, resto, 0.06, 0.05), testing::IsEmpty());
}
