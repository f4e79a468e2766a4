// Time to preview a wall, and to read the plan's walls.
#include "caras_muro.h"
#include "lectura/partes.h"
#include "lectura/recinto.h"
#include "muros.h"
#include "times.h"

using namespace engine;

void measureWalls(Document &plan) {
    const std::vector<Id> lines = plan.all({.kinds = {Kind::Line}});
    {
        const WithoutUndo quiet(plan);
        for (std::size_t i = 0; i + 7 < lines.size(); i += 8) // four outer faces of a room, then the inner ones
            for (std::size_t side = 0; side < 4; ++side)
                EnlazaCarasMuro(plan, lines[i + side], lines[i + side + 4]);
    }
    // Jumps from room to room, but lands on the first inner face: with 80 lines, i = 1 gives
    // 63,356 % 80 = 76, which is 4 in the group of eight from 72.
    const auto inner = [&](int i) { return lines[(std::size_t(i) * 7919 * 8 + 4) % lines.size()]; };
    measure(
        "preview a wall across a room", 200,
        [&](int i) {
            const Point from = std::get<Line>(plan[inner(i)].shape).start + Point{1 + 0.01 * i, 0};
            PlaneaMuro(plan, {Cara(from, from + Point{0, 3.8}), 0.1});
        },
        1);
    measure(
        "follow the outline of a room", 200,
        [&](int i) {
            const Line face = std::get<Line>(plan[inner(i)].shape);
            // The direction turned left by a quarter gives the second point, on the side of the
            // face to be followed.
            const Point at = midpoint(face.start, face.end), along = Unidad(face.end - face.start);
            Recintos(plan, 0.01).junto(inner(i), at, at + Point{-along.y, along.x});
        },
        1);
    measure("take all walls apart", 1, [&](int) { PartesDe(plan, lines); });
}
