// Tools that change whole selections: move, copy, rotate, scale, mirror, array, stretch.
#include "geometry/curves.h"
#include "view/given.h"

namespace engine::tools {

namespace {

std::vector<Entity> entities(const Document &document, const Ids &ids) {
    std::vector<Entity> all;
    for (const Id id : ids)
        if (const EntityPtr entity = document.find(id)) all.push_back(*entity);
    return all;
}

PointPrompt carrying(const DrawingView &view, const Ids &ids, Point from, std::function<Transform(Point)> by) {
    return {.from = from, .carried = {entities(view.document(), ids), std::move(by)}};
}

Box boxOf(const DrawingView &view, const Ids &ids) {
    Box box;
    for (const Id id : ids)
        if (const EntityPtr entity = view.document().find(id)) box.add(view.document().box(*entity, view.unitsPerMm()));
    return box;
}

std::function<Transform(Point)> movingFrom(Point base) {
    return [base](Point to) { return Transform::move(to - base); };
}

} // namespace

static std::optional<Point> target(DrawingView &view, const Ids &ids, Point from, Given<Point> to) {
    return get(view, to, carrying(view, ids, from, movingFrom(from)));
}

std::optional<Point> move(DrawingView &view, const Ids &ids, Given<Point> from, Given<Point> to) {
    const auto base = get(view, from);
    if (!base) return {};
    const auto there = target(view, ids, *base, to);
    if (there) editing::transform(view.document(), ids, Transform::move(*there - *base));
    return there;
}

Ids copy(DrawingView &view, const Ids &ids, Given<Point> from, Given<Point> to) {
    const auto base = get(view, from);
    if (!base) return {};
    const auto there = target(view, ids, *base, to);
    return there ? view.document().copy(ids, Transform::move(*there - *base)) : Ids{};
}

std::optional<double> rotate(DrawingView &view, const Ids &ids, Given<Point> centre, Given<double> turn, Ids *copies) {
    const auto about = get(view, centre);
    if (!about) return {};
    auto by = turn.value;
    if (!by) {
        PointPrompt how =
            carrying(view, ids, *about, [&](Point to) { return Transform::rotate(*about, angle(*about, to)); });
        how.prompt = turn.prompt;
        by = view.askAngle(how);
    }
    if (!by) return {};
    const Transform turned = Transform::rotate(*about, *by);
    if (copies)
        *copies = view.document().copy(ids, turned);
    else
        editing::transform(view.document(), ids, turned);
    return by;
}

std::optional<double> scale(DrawingView &view, const Ids &ids, Given<Point> base, Given<double> factor) {
    const auto about = get(view, base);
    if (!about) return {};
    auto by = factor.value;
    if (!by) {
        const Box box = boxOf(view, ids);
        double whole = 0;
        for (const Point corner : box.corners())
            whole = std::max(whole, distance(*about, corner));
        if (!(whole > 0) || !std::isfinite(whole)) whole = 1;
        PointPrompt how = carrying(view, ids, *about, [&](Point to) {
            const double size = std::max(distance(*about, to) / whole, 1e-9);
            return Transform::scale(*about, size, size);
        });
        how.prompt = factor.prompt;
        how.straight = false;
        by = view.askNumber(how);
        if (by && !view.typed()) *by /= whole;
    }
    if (!by || !(*by > 0) || !std::isfinite(*by)) return {};
    editing::transform(view.document(), ids, Transform::scale(*about, *by, *by));
    return by;
}

Ids mirror(DrawingView &view, const Ids &ids, Given<Point> p, Given<Point> q, bool keepOriginals) {
    const auto first = get(view, p);
    if (!first) return {};
    const auto by = [&](Point to) { return Transform::mirror(*first, to); };
    PointPrompt how = carrying(view, ids, *first, by);
    if (how.carried.entities.size() < 1000) // shown as they will be, with readable texts
        how.preview = [by, all = std::exchange(how.carried.entities, {})](Point to) {
            std::vector<Entity> mirrored;
            for (const Entity &entity : all)
                mirrored.push_back(transformed(entity, by(to)));
            return mirrored;
        };
    const auto second = get(view, q, how);
    if (!second || *first == *second) return {};
    return editing::mirror(view.document(), ids, *first, *second, keepOriginals);
}

Ids array(DrawingView &view, const Ids &ids, int rows, int columns, Given<double> rowStep, Given<double> columnStep) {
    const Box box = boxOf(view, ids);
    if (box.empty() || rows < 1 || columns < 1) return {};
    const std::vector<Entity> all = entities(view.document(), ids);
    const auto preview = [&](double up, double aside) {
        std::vector<Entity> copies;
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns && copies.size() < 2000; ++column)
                for (Entity entity : all) {
                    entity.shape = curves::transformed(entity.shape, Transform::move({column * aside, row * up}));
                    copies.push_back(std::move(entity));
                }
        return copies;
    };
    // Typed, or how far up or aside the picked point lies.
    const auto ask = [&](const Given<double> &step, double Point::*axis,
                         const std::function<std::vector<Entity>(double)> &with) {
        if (step.value) return step.value;
        auto asked = view.askDistance({.prompt = step.prompt, .from = box.min, .preview = [&](Point to) {
                                           return with(to.*axis - box.min.*axis);
                                       }});
        if (asked && !view.typed()) asked = view.document().settings().lastPoint.*axis - box.min.*axis;
        return asked;
    };
    const auto up = rows > 1 ? ask(rowStep, &Point::y, [&](double step) { return preview(step, box.width()); })
                             : std::optional(0.0);
    if (!up) return {};
    const auto aside =
        columns > 1 ? ask(columnStep, &Point::x, [&](double step) { return preview(*up, step); }) : std::optional(0.0);
    return aside ? editing::array(view.document(), ids, rows, columns, *up, *aside) : Ids{};
}

bool stretch(DrawingView &view, const Ids &ids, Point corner, Point opposite, Given<Point> from, Given<Point> to) {
    const Transform upright = Transform::rotate({}, view.camera().rotation);
    const Box window = Box(upright(corner), upright(opposite)).grown(1e-6); // a corner snaps to what it is to take
    const auto base = get(view, from);
    if (!base) return false;
    const std::vector<Entity> all = entities(view.document(), ids);
    PointPrompt how = carrying(view, {}, *base, movingFrom(*base)); // as far as the marker, also in ortho mode
    how.preview = [&](Point at) {
        std::vector<Entity> changed = all;
        for (Entity &entity : changed)
            entity.shape = curves::stretched(entity.shape, window, at - *base, upright);
        return changed;
    };
    const auto target = get(view, to, how);
    if (!target) return false;
    editing::stretch(view.document(), ids, window, *target - *base, upright);
    return true;
}

} // namespace engine::tools
