// Openings in plan, as the lines that are drawn. Metres; x along the picked face, the wall below.
#include "al_abrir.h"
#include "figuras_carpinteria.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using enum LadoMuro;
using enum TipoVentana;
using enum TipoArmario;

namespace {

// "line 0 0 1.2 0", "arc cx cy r from to", "path x y …", "leaf x y width height degrees"
std::vector<std::string> dibujo(const Carpinteria &pieza, double metros = 1) {
    // The figures keep the order in which Figuras gives them, so ElementsAre checks the order of
    // drawing as well. A kind of entity not handled below becomes an empty string, which
    // ElementsAre does not match.
    std::vector<std::string> figuras;
    for (const Entity &e : Figuras(pieza, metros)) {
        QStringList partes;
        const auto pon = [&](std::initializer_list<double> numeros) {
            // Four decimals hide the noise of the arithmetic, and adding 0.0 turns a negative zero
            // into plain 0, so that it is not written as "-0".
            for (const double n : numeros)
                partes += QString::number(std::round(n * 1e4) / 1e4 + 0.0);
        };
        if (const auto *l = e.as<Line>()) {
            partes += "line";
            pon({l->start.x, l->start.y, l->end.x, l->end.y});
        } else if (const auto *a = e.as<Arc>()) {
            partes += "arc";
            // Angles are kept in radians and written in degrees.
            pon({a->centre.x, a->centre.y, a->radius, a->start * 180 / pi, a->end * 180 / pi});
        } else if (const auto *p = e.as<Polyline>()) {
            partes += p->closed ? "ring" : "path";
            for (const Vertex &v : p->vertices)
                pon({v.at.x, v.at.y});
        } else if (const auto *r = e.as<Rectangle>()) {
            partes += "leaf";
            pon({r->corner.x, r->corner.y, r->width, r->height, r->rotation * 180 / pi});
        }
        figuras.push_back(partes.join(' ').toStdString());
    }
    return figuras;
}

} // namespace

TEST(FigurasCarpinteria, Puertas) {
    // The opening is 0.03 + 0.725 + 0.03 = 0.785 wide. The frame is 0.07 deep and steps out by
    // 0.01 behind the leaf, which is 0.04 thick. Negative heights go down into the wall. The arc
    // has the leaf's width as radius and ends at the opening angle, 45.
    EXPECT_THAT(dibujo(Puerta{1, Interior, 0.07, 0.03, 0.725, 45}),
                ElementsAre("path 0 0 0.03 0 0.03 -0.04 0.04 -0.04 0.04 -0.07 0 -0.07",
                            "path 0.785 0 0.755 0 0.755 -0.04 0.745 -0.04 0.745 -0.07 0.785 -0.07",
                            "leaf 0.03 0 0.725 -0.04 45", "arc 0.03 0 0.725 0 45"));
    // In a wall thinner than a leaf; the first one closed. Centimetres.
    EXPECT_THAT(dibujo(Puerta{2, Interior, 3.5, 3, 60, 0, 30, 90}, 0.01),
                ElementsAre("path 0 0 3 0 3 -3.5 0 -3.5", "path 96 0 93 0 93 -3.5 96 -3.5", "leaf 3 0 60 -3.5 0",
                            "leaf 93 0 -30 -3.5 -90", "arc 93 0 30 90 180"));
}

TEST(FigurasCarpinteria, Ventanas) {
    // Centred in a wall of 0.25, a frame 0.05 deep starts at (0.25 - 0.05) / 2 = 0.1 below the
    // face and ends at 0.15, with the glass halfway at 0.125. The two leaves share the width and
    // meet at 0.6.
    EXPECT_THAT(dibujo(Ventana{Alfeizar, Centro, 1.2, 2, 0.05, 0.02, 0.25}),
                ElementsAre("line 0 0 1.2 0", "line 0 -0.1 1.2 -0.1", "line 0 -0.15 1.2 -0.15", // faces of the frame
                            "line 0.02 -0.1 0.02 -0.15", "line 0.04 -0.1 0.04 -0.15",           // post, leaf
                            "line 0.04 -0.125 0.58 -0.125", "line 0.58 -0.1 0.58 -0.15",        // glass, its end
                            "line 0.6 -0.2 0.6 -0.05",                                          // where they meet
                            "line 0.62 -0.1 0.62 -0.15", "line 0.62 -0.125 1.16 -0.125", "line 1.16 -0.1 1.16 -0.15",
                            "line 1.18 -0.1 1.18 -0.15", "line 0 -0.25 1.2 -0.25"));
    // Without leaves there is no frame, only the face and the sill, which stands out 0.03 beyond
    // the wall and 0.03 at either side.
    EXPECT_THAT(dibujo(Ventana{Vierteaguas, Interior, 1, 0, 0.05, 0.02, 0.25}),
                ElementsAre("line 0 0 1 0", "path -0.03 -0.25 -0.03 -0.28 1.03 -0.28 1.03 -0.25"));

    // Picked from inside the curve the wall lies outwards, from outside it lies towards the centre.
    const double largo = 3 * pi / 6;
    // Depth is added to the radius here: the frame takes the last 0.05 of the wall, from 3.2 to
    // 3.25. In the second case depth is taken off, so the frame ends at 2.95 and the wall at 2.75.
    EXPECT_THAT(dibujo(Ventana{Alfeizar, Exterior, largo, 1, 0.05, 0.02, 0.25, 3, true}),
                testing::IsSupersetOf({"arc 0 3 3 270 300", "arc 0 3 3.2 270 300", "arc 0 3 3.25 270 300"}));
    EXPECT_THAT(dibujo(Ventana{Alfeizar, Interior, largo, 1, 0.05, 0.02, 0.25, 3, false}),
                testing::IsSupersetOf({"arc 0 3 3 270 300", "arc 0 3 2.95 270 300", "arc 0 3 2.75 270 300"}));
}

TEST(FigurasCarpinteria, Armarios) {
    // Three leaves of 0.4 and three posts of 0.045 make 1.335. The first two leaves close against
    // each other at 0.445, and the third starts after a post that runs from 0.845 to 0.89.
    const std::vector<std::string> impar = dibujo(Armario{Abatibles, false, 0.4, 3, 0.05, 0.045});
    EXPECT_THAT(impar, testing::IsSupersetOf({"leaf 0.045 0 0.4 -0.03 30", "leaf 0.845 0 -0.4 -0.03 -30",
                                              "leaf 1.29 0 -0.4 -0.03 -30", // the odd one closes like the one before it
                                              "path 1.335 0 1.29 0 1.29 -0.03 1.278 -0.03 1.278 -0.05 1.335 -0.05"}));
    EXPECT_EQ(impar.size(), 2u + 3 * 4 + 1);
    // Sliding leaves lie at two depths, 0 to 0.02 and 0.03 to 0.05, so that they can pass. They
    // need no post between them: 2 x 0.6 + 2 x 0.045 = 1.29.
    EXPECT_THAT(dibujo(Armario{Correderas, true, 0.6, 2, 0.05, 0.045}),
                ElementsAre("path 0 0 0.045 0 0.045 -0.05 0 -0.05", "leaf 0.045 0 0.6 -0.02 0",
                            "line 0.045 -0.05 0.645 -0.05", "leaf 1.245 -0.03 -0.6 -0.02 0", "line 1.245 0 0.645 0",
                            "path 1.29 0 1.245 0 1.245 -0.05 1.29 -0.05"));
}

TEST(FigurasCarpinteria, TomanElColorDeSuInsercion) {
    Document document;
    std::vector<Entity> fijas{{.linetype = 2, .color = 5, .shape = Line{{0, 0}, {1, 0}}}};
    document.defineBlock("VARKO_PU_11_70_30_600_90", {}, fijas); // from an older drawing
    document.defineBlock("VARKO_PUERTA", {}, fijas);             // somebody's own
    const Puerta puerta{1, Interior, 0.07, 0.03, 0.725, 90};
    const BlockId nueva = DefineCarpinteria(document, puerta);
    // Defining the same door again gives back the block that is there instead of a second one.
    EXPECT_EQ(DefineCarpinteria(document, puerta), nueva);
    ActualizaBloquesCarpinteria(document);
    for (const Block &bloque : document.blocks())
        for (const EntityPtr &e : document.entities(bloque.space)) {
            // Both names start with VARKO_PU, so those letters alone cannot decide: only the block
            // with sizes in its name takes the colour and linetype of its insert, and the other
            // keeps 5 and 2.
            EXPECT_EQ(e->color, bloque.name == "VARKO_PUERTA" ? 5 : colorByBlock);
            EXPECT_EQ(e->linetype, bloque.name == "VARKO_PUERTA" ? 2 : linetypeByBlock);
        }
}
