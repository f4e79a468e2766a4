// Which lines are the faces of one wall.
#include "parejas.h"

#include <gmock/gmock.h>

using namespace engine;

// A long line that faces two short ones belongs to two walls, wherever it stands in the list. The later one of the
// short ones tells where it is parted.
TEST(Parejas, UnaLineaDeDosMuros) {
    const Cara larga = Line{{0, 0}, {10, 0}}, corta = Line{{4, 0.12}, {0, 0.12}}, otra = Line{{5, 0.12}, {10, 0.12}};
    for (const auto &[cortas, corte] : {std::pair{std::array{corta, otra}, 5.}, {std::array{otra, corta}, 4.}})
        for (const int sitio : {0, 1, 2}) {
            std::vector<Cara> lineas(cortas.begin(), cortas.end());
            lineas.insert(lineas.begin() + sitio, larga);
            std::vector<std::pair<double, double>> muros; // where the long face begins and ends
            for (const Pareja &pareja : EmparejaCaras(lineas, 0.15))
                for (const Cara &cara : pareja.caras)
                    if (cara.start.y == 0) muros.emplace_back(std::minmax({cara.start.x, cara.end.x}));
            EXPECT_THAT(muros, testing::UnorderedElementsAre(std::pair(0., corte), std::pair(corte, 10.))) << sitio;
        }
}
