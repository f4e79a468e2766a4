// Which lines are the faces of one wall.
#include "parejas.h"

#include <gmock/gmock.h>

using namespace engine;

// A long line that faces two short ones belongs to two walls, whichever of them was drawn first.
TEST(Parejas, DaIgualElOrden) {
    std::vector<Cara> lineas{Line{{0, 0}, {10, 0}}, Line{{4, 0.12}, {0, 0.12}}, Line{{5, 0.12}, {10, 0.12}}};
    const auto porX = [](const Cara &a, const Cara &b) { return a.start.x < b.start.x; };
    std::ranges::sort(lineas, porX);
    do {
        std::vector<std::pair<double, double>> muros; // where the long face begins and ends
        for (const Pareja &pareja : EmparejaCaras(lineas, 0.15))
            for (const Cara &cara : pareja.caras)
                if (cara.start.y == 0) muros.emplace_back(std::minmax({cara.start.x, cara.end.x}));
        EXPECT_THAT(muros, testing::UnorderedElementsAre(std::pair(0., 4.), std::pair(4., 10.)));
    } while (std::next_permutation(lineas.begin(), lineas.end(), porX));
}
