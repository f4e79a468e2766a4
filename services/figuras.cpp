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
    const Color color = (*fill)->color == colorByLayer ? entity.color : (*fill)->color;
    return color == ajustes.ColorZonaBorrado;
}

// What it covers whole is gone. Gives whether it takes something off the rest.
static bool abreHueco(std::vector<Loop> &loops, const Loop &hole, const Box &box) {
    const double nothing = 1e-8 * 1.0_m * 1.0_m;
    const auto boxOf = [](const Loop &loop) { return curves::box(Polyline{loop.vertices, true, loop.smooth}); };
    const auto rest = [&](Loop loop) {
        loop.cutOut = false;
        return SuperficieTrama(std::array{loop, hole});
    };
    std::erase_if(loops,
                  [&](const Loop &loop) { return box.grown(0.001_m).contains(boxOf(loop)) && rest(loop) < nothing; });
    return std::ranges::any_of(loops, [&](const Loop &loop) {
        return !loop.cutOut && box.meets(boxOf(loop)) && rest(loop) < SuperficieTrama(std::array{loop}) - nothing;
    });
}

std::vector<Id> AbreHuecosTramas(Document &document, std::span<const Loop> holes, Id except) {
    std::vector<std::pair<Box, const Loop *>> placed;
    for (const Loop &hole : holes)
        placed.emplace_back(curves::box(Polyline{hole.vertices, true, hole.smooth}), &hole);
    std::vector<Id> opened;
    for (const Id id : document.all({.kinds = {Kind::Hatch}, .except = {except}, .locked = false})) {
        // By their boxes: a window in the middle of a hatch meets none of its lines.
        const Box around = document.box(document[id]);
        std::vector<std::pair<Box, Loop>> own;
        for (const auto &[box, hole] : placed)
            if (box.meets(around)) own.emplace_back(box, *hole).second.cutOut = true;
        if (own.empty()) continue;
        document.change(id, [&](Entity &entity) {
            std::vector<Loop> &loops = entity.as<Hatch>()->loops;
            std::erase_if(own, [&](const auto &one) { return !abreHueco(loops, one.second, one.first); });
            for (const auto &[box, hole] : own)
                loops.push_back(hole);
        });
        if (SuperficieTrama(document[id].as<Hatch>()->loops) <= 1e-10 * 1.0_m * 1.0_m)
            document.remove(id); // nobody could pick what is left
        else
            opened.push_back(id);
    }
    return opened;
}

// The lines of a mirrored floor, or of one turned by half, are the same with another angle.
static bool mismoRelleno(Fill una, const Fill &otra) {
    const bool girada = una.kind == Fill::Picture || una.kind == Fill::BlockTile; // these are seen to be
    const bool cruzada = una.kind == Fill::Crossed && (una.second == una.color || una.second == colorByLayer);
    if (std::abs(std::remainder(una.angle - otra.angle, girada ? 2 * pi : cruzada ? pi / 2 : pi)) > 1e-9) return false;
    if (std::abs(una.scale - otra.scale) > 1e-9 * otra.scale) return false;
    una.angle = otra.angle;
    una.scale = otra.scale;
    return una == otra;
}

bool SeVenIguales(const Entity &una, const Entity &otra) {
    const auto trazo = [](const Entity &e) {
        return std::tie(e.layer, e.color, e.linetype, e.linetypeScale, e.weight);
    };
    const Hatch *trama = una.as<Hatch>(), *suya = otra.as<Hatch>();
    return trama && suya && mismoRelleno(*trama->fill, *suya->fill) && trazo(una) == trazo(otra);
}

double SuperficieTrama(std::span<const Loop> loops) {
    return curves::area(curves::visible(loops, 0.00001_m));
}

std::optional<Polyline> ContornoDeFigura(const Shape &figure) {
    Polyline outline;
    outline.closed = true;
    if (const auto *circle = std::get_if<Circle>(&figure)) {
        for (int quarter = 0; quarter < 4; ++quarter)
            outline.vertices.push_back({polar(circle->centre, quarter * pi / 2, circle->radius), std::tan(pi / 8)});
    } else if (const auto *arc = std::get_if<Arc>(&figure)) {
        outline.vertices = {
            {polar(arc->centre, arc->start, arc->radius), std::tan(normalAngle(arc->end - arc->start) / 4)},
            {polar(arc->centre, arc->end, arc->radius)}};
    } else if (const auto *ellipse = std::get_if<Ellipse>(&figure)) {
        // Of arcs, with exactly its area.
        if (const auto arcs = curves::join(std::array<Shape, 1>{*ellipse})) outline.vertices = arcs->vertices;
        const double grow = std::sqrt(curves::area(figure) / curves::area(outline));
        if (grow > 0)
            return std::get<Polyline>(curves::transformed(outline, Transform::scale(ellipse->centre, grow, grow)));
    } else if (const auto *rectangle = std::get_if<Rectangle>(&figure)) {
        const Transform turn = Transform::rotate(rectangle->corner, rectangle->rotation);
        const Point across{rectangle->width, 0}, up{0, rectangle->height};
        for (const Point p : {Point{}, across, across + up, up})
            outline.vertices.push_back({turn(rectangle->corner + p)});
    } else {
        return {};
    }
    return outline;
}

Point EnMedio(const std::vector<Loop> &lazos) {
    const Box caja = curves::box(Polyline{lazos.front().vertices, true});
    Point medio = caja.centre();
    double lejos = 0;
    for (int i = 1; i < 8; ++i)
        for (int j = 1; j < 8; ++j) {
            const Point p = caja.min + Point{caja.width() * i / 8, caja.height() * j / 8};
            double suya = caja.width() + caja.height();
            for (const Loop &lazo : lazos) {
                const Polyline borde{lazo.vertices, true};
                suya =
                    curves::inside(borde, p) != lazo.cutOut ? std::min(suya, curves::nearest(borde, p)->distance) : 0;
            }
            if (suya > lejos) lejos = suya, medio = p;
        }
    return medio;
}

void QuitaVentanas(const Document &document, std::vector<Id> &ids) {
    std::vector<Id> windows = document.all({.kinds = {Kind::Viewport}});
    for (std::size_t i = windows.size(); i-- > 0;)
        windows.push_back(document[windows[i]].as<Viewport>()->outline);
    std::erase_if(ids, [&](Id id) { return std::ranges::count(windows, id) > 0; });
}
