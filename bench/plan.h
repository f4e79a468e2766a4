// A plan of flats to measure with: 46 entities each, the walls, doors, names and hatches of four rooms.
#pragma once

#include "document/document.h"

namespace bench {

// Lays the flats out row by row in a grid, each with its own copies of the walls, names and hatch;
// the doors are inserts of one shared block.
inline std::shared_ptr<engine::Document> plan(int flats) {
    using namespace engine;
    auto plan = std::make_shared<Document>();
    Document &document = *plan;
    // Lasts until the function returns, so it needs its name: a temporary would end on this same
    // line, before anything is added.
    const WithoutUndo loading(document);
    const auto layer = [&](const char *name, Color color) { return document.add(Layer{.name = name, .color = color}); };
    const LayerId walls = layer("MUROS", 7), doors = layer("PUERTAS", 3), names = layer("TEXTOS", 2),
                  hatches = layer("TRAMAS", 8);
    const auto entity = [](LayerId on, Shape shape) {
        Entity made;
        made.layer = on;
        made.shape = std::move(shape);
        return made;
    };
    const BlockId door =
        document.defineBlock("PUERTA", {},
                             {entity({}, Line{{0, 0}, {0, 0.8}}), entity({}, Arc{{0, 0}, 0.8, 0, pi / 2}),
                              entity({}, Line{{0, 0}, {0.8, 0}})});
    // The root is cut to a whole number: 10 flats give 3 columns, and flat 7 lands in column 1,
    // row 2, at (12, 20).
    const int columns = std::max(1, int(std::sqrt(flats)));
    for (int i = 0; i < flats; ++i) {
        // The row comes from an integer division, done before the product with 10.0. A flat
        // measures 10 by 8, so these steps leave gaps of 2.
        const double x = i % columns * 12.0, y = i / columns * 10.0;
        for (int room = 0; room < 4; ++room) {
            // Rooms 0 to 3 start at (0, 0), (5, 0), (0, 4) and (5, 4) within the flat.
            const double left = x + room % 2 * 5, low = y + room / 2 * 4;
            // Two outlines for a room, the second 0.1 further in. Neighbours repeat the edge they
            // share.
            for (const double t : {0.0, 0.1}) {
                const Point corners[] = {
                    {left + t, low + t}, {left + 5 - t, low + t}, {left + 5 - t, low + 4 - t}, {left + t, low + 4 - t}};
                for (int side = 0; side < 4; ++side)
                    document.add(entity(walls, Line{corners[side], corners[(side + 1) % 4]}));
            }
            document.add(entity(doors, Insert{.block = door, .position = {left + 1, low}, .rotation = room * pi / 2}));
            document.add(entity(names, Text{.string = QStringLiteral("Dormitorio %1").arg(room + 1),
                                            .position = {left + 1.5, low + 2},
                                            .height = 0.2}));
            document.add(entity(walls, Circle{{left + 3, low + 3}, 0.3}));
        }
        document.add(entity(walls, Polyline{{{{x, y}}, {{x + 10, y}}, {{x + 10, y + 8}}, {{x, y + 8}}}, true}));
        Fill lines;
        lines.kind = Fill::Lines;
        lines.scale = 0.16;
        lines.angle = pi / 4;
        document.add(entity(hatches, Hatch{{Loop{{{{x, y}}, {{x + 1, y}}, {{x + 1, y + 1}}, {{x, y + 1}}}}}, lines}));
    }
    return plan;
}

} // namespace bench
