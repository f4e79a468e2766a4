// Time for tools that take half a town of houses along.
#include "document/editing.h"
#include "muros.h"
#include "times.h"
#include "tramas/contorno_elegido.h"

#include <cmath>

using namespace engine;

// Draws one house at the origin, then copies that set into a grid with cells 10 wide and 9 high.
static std::unique_ptr<Document> makeTown(int houses) {
    auto town = std::make_unique<Document>();
    const WithoutUndo quiet(*town);
    const Trazo wall{.grueso = 0.25}, partition{.grueso = 0.1};
    const auto draw = [&](Trazo how, Point from, Point to) {
        how.linea = Line{from, to};
        EjecutaAccionEnMuro(*town, how);
    };
    draw(wall, {0, 0}, {8, 0}), draw(wall, {8, 0}, {8, 6}), draw(wall, {8, 6}, {0, 6}), draw(wall, {0, 6}, {0, 0});
    draw(partition, {4, 0.25}, {4, 5.75}), draw(partition, {4, 3}, {7.75, 3});
    if (const auto room = ContornoAlrededor(*town, {2, 3}, 0.001)) town->add(Hatch{{Lazo(*room)}, Fill{.kind = Fill::Solid}});
    town->add(Dimension{.kind = Dimension::Linear, .first = {0, 0}, .second = {8, 0}, .line = {4, -1}});
    const std::vector<Id> house = town->all();
    // The whole part of the square root: 10 houses give 3 columns and so 4 rows, the last with one
    // house.
    const int columns = std::max(1, int(std::sqrt(houses)));
    // Starts at 1 because the drawn house already fills cell 0; with 3 columns, house 5 moves by
    // (20, 9).
    for (int i = 1; i < houses; ++i)
        town->copy(house, Transform::move({i % columns * 10., i / columns * 9.}));
    return town;
}

void measureTown(int houses) {
    const auto town = makeTown(houses);
    const Box all = town->extents(town->model());
    // Houses begin at multiples of 10, so a centre at x = 94 gives 90 + 2 = 92, between the left
    // wall of a house and its partition at 4.
    const Point middle{std::round(all.centre().x / 10) * 10 + 2, all.max.y + 1}; // through the first rooms
    const Box half = Box(all.min, middle).grown(1);
    // Both lists are taken before the stretch, so the move gets the ids found in the box as the
    // town first stood.
    const std::vector<Id> crossing = town->in(half, Reach::Crossing);
    const std::vector<Id> inside = town->in(half, Reach::Inside);
    measure("half a town of houses is stretched", 1, [&](int) { editing::stretch(*town, crossing, half, {0.5, 0}); }, 500);
    measure("and moved", 1, [&](int) { editing::transform(*town, inside, Transform::move({0, 0.5})); }, 500);
}
