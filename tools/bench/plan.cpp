/*
 * Builds the plan that the drawing measurements share: flats of four rooms on a nearly square
 * grid, each with walls, doors, texts, circles, an outline and a hatch. Layers, the door block and
 * the pattern come first, because the entities refer to them. Other benchmarks aim at fixed points
 * and rely on the measures used here.
 */
#include "plan.h"

#include "caras_muro.h"

using namespace engine;

std::unique_ptr<Document> makePlan(int flats) {
    auto plan = std::make_unique<Document>();
    Document &document = *plan;
    const WithoutUndo quiet(document);
    const auto layer = [&](const char *name, Color color) {
        return document.add(Layer{.name = QString::fromLatin1(name), .color = color});
    };
    const LayerId walls = layer("MUROS", 7), doors = layer("PUERTAS", 3), texts = layer("TEXTOS", 2);
    layer("COTAS", 4);
    const LayerId hatches = layer("TRAMAS", 8);
    const BlockId door =
        document.defineBlock(QStringLiteral("PUERTA"), {},
                             {Entity{.shape = Line{{0, 0}, {0, 0.8}}}, Entity{.shape = Arc{{0, 0}, 0.8, 0, pi / 2}},
                              Entity{.shape = Line{{0, 0}, {0.8, 0}}}});
    document.add(HatchPattern{.name = QStringLiteral("ANSI31"), .rows = {{.angle = pi / 4, .step = {0, 3.175}}}});

    // 4,000 flats give 63 columns, and a 64th row takes the 31 left over.
    const int columns = std::max(1, int(std::sqrt(flats)));
    for (int flat = 0; flat < flats; ++flat) {
        // The whole-number division gives the row: with 20 columns, flat 45 stands at (60, 20).
        // Outlines of 10 by 8 leave a gap of 2 on both axes.
        const double x = flat % columns * 12., y = flat / columns * 10.;
        const auto add = [&](LayerId on, Shape shape, Color color = colorByLayer) {
            return document.add(Entity{.layer = on, .color = color, .shape = std::move(shape)});
        };
        for (int room = 0; room < 4; ++room) {
            // Rooms go left to right, then up: room 3 starts 5 to the right and 4 up.
            const double left = x + room % 2 * 5, bottom = y + room / 2 * 4;
            std::vector<Id> faces;
            for (const double face : {0., 0.1}) { // two faces for a wall
                // The first pass draws the room as 5 by 4, the second 0.1 further in on every
                // side, 4.8 by 3.8.
                const Point a{left + face, bottom + face}, b{left + 5 - face, bottom + 4 - face};
                for (const Line &side :
                     {Line{a, {b.x, a.y}}, Line{{b.x, a.y}, b}, Line{b, {a.x, b.y}}, Line{{a.x, b.y}, a}})
                    faces.push_back(add(walls, side));
            }
            // The first four faces are the outer ones and the next four the inner ones, in the
            // same order of sides, so side + 4 is the other face of the same wall. Both passes
            // must keep that order.
            for (int side = 0; side < 4; ++side)
                EnlazaCarasMuro(document, faces[side], faces[side + 4]);
            // A quarter turn more for each room, so every flat has the door in all four
            // directions.
            add(doors, Insert{door, {left + 1, bottom}, 1, 1, room * pi / 2});
            add(texts, Text{.string = QStringLiteral("Dormitorio %1").arg(room + 1),
                            .position = {left + 1.5, bottom + 2},
                            .height = 0.2});
            add(walls, Circle{{left + 3, bottom + 3}, 0.3});
        }
        add(walls, Polyline{{Vertex{{x, y}}, Vertex{{x + 10, y}}, Vertex{{x + 10, y + 8}}, Vertex{{x, y + 8}}}, true});
        add(hatches,
            Hatch{{Loop{{Vertex{{x, y}}, Vertex{{x + 1, y}}, Vertex{{x + 1, y + 1}}, Vertex{{x, y + 1}}}}},
                  Fill{.kind = Fill::Pattern, .name = QStringLiteral("ANSI31"), .scale = 0.05, .outline = false}},
            7);
    }
    return plan;
}
