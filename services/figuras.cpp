/*
 * Makes and recognises the fill of erase zones, cuts holes into hatches, and turns closed figures
 * into polylines. A cut adds loops marked cutOut to a hatch and leaves its own loops alone; the
 * area that remains then decides whether the hatch stays. RecortaTramas builds on AbreHuecosTramas
 * and touches just the hatches that it returns, so those that were removed are not looked up
 * again.
 */
#include "figuras.h"

#include "ajustes.h"
#include "geometry/curves.h"

using namespace engine;

Fill RellenoZonaBorrado() {
    Fill fill;
    fill.kind = Fill::Solid;
    fill.color = static_cast<Color>(ajustes.ColorZonaBorrado);
    fill.outline = false;
    fill.mask = true;
    return fill;
}

bool EsRellenoZonaBorrado(const Entity &entity) {
    const Rare<Fill> *fill = fillOf(entity.shape);
    if (!fill || (*fill)->kind != Fill::Solid) return false;
    // A fill coloured by layer is compared by the entity's own colour value, since the fill holds
    // only the marker.
    const Color color = (*fill)->color == colorByLayer ? entity.color : (*fill)->color;
    return color == ajustes.ColorZonaBorrado;
}

std::vector<Id> AbreHuecosTramas(Document &document, std::span<const Loop> holes, Id except) {
    std::vector<std::pair<Box, const Loop *>> placed;
    for (const Loop &hole : holes)
        placed.emplace_back(curves::box(Polyline{hole.vertices, true, hole.smooth}), &hole);
    std::vector<Id> opened;
    for (const Id id : document.all({.kinds = {Kind::Hatch}, .except = {except}, .locked = false})) {
        // By their boxes: a window in the middle of a hatch meets none of its lines.
        const Box around = document.box(document[id]);
        std::vector<Loop> own;
        for (const auto &[box, hole] : placed)
            if (box.meets(around)) own.emplace_back(*hole).cutOut = true;
        // Hatches away from all holes are skipped, so they are neither changed nor returned.
        if (own.empty()) continue;
        document.change(id, [&](Entity &entity) {
            std::vector<Loop> &loops = entity.as<Hatch>()->loops;
            loops.insert(loops.end(), own.begin(), own.end());
        });
        // Measured after the change, so it counts old and new holes together. The limit is a
        // square with sides of 0.01 mm, not zero, because rounding can leave a trace of area.
        if (SuperficieTrama(document[id].as<Hatch>()->loops) <= 1e-10 * 1.0_m * 1.0_m)
            document.remove(id); // nobody could pick what is left
        else
            opened.push_back(id);
    }
    return opened;
}

void RecortaTramas(Document &document, std::span<const Loop> zone, Id except) {
    for (const Id id : AbreHuecosTramas(document, zone, except))
        document.change(
            id, [](Entity &entity) { entity.as<Hatch>()->fill.edit([](Fill &fill) { fill.outline = false; }); });
}

double SuperficieTrama(std::span<const Loop> loops) {
    return curves::area(curves::visible(loops, 0.00001_m));
}

std::optional<Polyline> ContornoDeFigura(const Shape &figure) {
    Polyline outline;
    outline.closed = true;
    if (const auto *circle = std::get_if<Circle>(&figure)) {
        // A vertex carries the tangent of a quarter of the angle that its arc sweeps to the next
        // one: for 90° that is tan(22.5°), about 0.414.
        for (int quarter = 0; quarter < 4; ++quarter)
            outline.vertices.push_back({polar(circle->centre, quarter * pi / 2, circle->radius), std::tan(pi / 8)});
    } else if (const auto *arc = std::get_if<Arc>(&figure)) {
        // The second vertex has no bulge, so the closing side is the straight chord. A half circle
        // from 0° to 180° gets tan(45°) = 1 on the first.
        outline.vertices = {
            {polar(arc->centre, arc->start, arc->radius), std::tan(normalAngle(arc->end - arc->start) / 4)},
            {polar(arc->centre, arc->end, arc->radius)}};
    } else if (const auto *ellipse = std::get_if<Ellipse>(&figure)) {
        // Of arcs, with exactly its area.
        if (const auto arcs = curves::join(std::array<Shape, 1>{*ellipse})) outline.vertices = arcs->vertices;
        // Area grows with the square of the scale, hence the root: arcs that enclose 0.99 of the
        // ellipse are enlarged about its centre by √(1/0.99), about 1.005.
        const double grow = std::sqrt(curves::area(figure) / curves::area(outline));
        if (grow > 0)
            return std::get<Polyline>(curves::transformed(outline, Transform::scale(ellipse->centre, grow, grow)));
    } else if (const auto *rectangle = std::get_if<Rectangle>(&figure)) {
        const Transform turn = Transform::rotate(rectangle->corner, rectangle->rotation);
        const Point across{rectangle->width, 0}, up{0, rectangle->height};
        // The corners go round the rectangle; with the last two swapped the outline would cross
        // itself. They are offsets from the corner, about which the turn is made.
        for (const Point p : {Point{}, across, across + up, up})
            outline.vertices.push_back({turn(rectangle->corner + p)});
    } else {
        return {};
    }
    return outline;
}
