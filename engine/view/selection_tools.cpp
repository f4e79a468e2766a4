// Tools that change whole selections: move, copy, rotate, scale, mirror, stretch.
#include "geometry/curves.h"
#include "view/tools.h"

namespace engine::tools {

namespace {

std::vector<Entity> entities(const Document &document, const Ids &ids) {
    std::vector<Entity> all;
    for (const Id id : ids)
        if (const EntityPtr entity = document.find(id)) all.push_back(*entity);
    return all;
}

PointPrompt carrying(const DrawingView &view, const Ids &ids, const QString &prompt, Point from,
                     std::function<Transform(Point)> by) {
    return {.prompt = prompt, .from = from, .carried = {entities(view.document(), ids), std::move(by)}};
}

std::optional<Point> askTarget(DrawingView &view, const Ids &ids, Point from, const QString &to) {
    return view.askPoint(carrying(view, ids, to, from, [from](Point at) { return Transform::move(at - from); }));
}

} // namespace

Box boxOf(const DrawingView &view, const Ids &ids) {
    Box box;
    for (const Id id : ids)
        if (const EntityPtr entity = view.document().find(id)) box.add(view.document().box(*entity, view.unitsPerMm()));
    return box;
}

void move(DrawingView &view, const Ids &ids, Point from, const QString &to) {
    if (const auto target = askTarget(view, ids, from, to))
        editing::transform(view.document(), ids, Transform::move(*target - from));
}

Ids copy(DrawingView &view, const Ids &ids, Point from, const QString &to) {
    const auto target = askTarget(view, ids, from, to);
    return target ? view.document().copy(ids, Transform::move(*target - from)) : Ids{};
}

std::optional<double> rotate(DrawingView &view, const Ids &ids, Point centre, const QString &angle, Ids *copies) {
    const auto turn = view.askAngle(carrying(
        view, ids, angle, centre, [centre](Point to) { return Transform::rotate(centre, engine::angle(centre, to)); }));
    if (!turn) return {};
    const Transform by = Transform::rotate(centre, *turn);
    if (copies)
        *copies = view.document().copy(ids, by);
    else
        editing::transform(view.document(), ids, by);
    return turn;
}

std::optional<double> scale(DrawingView &view, const Ids &ids, Point base, const QString &factor) {
    const Box box = boxOf(view, ids);
    double whole = 0;
    for (const Point corner : box.corners())
        whole = std::max(whole, distance(base, corner));
    if (!(whole > 0) || !std::isfinite(whole)) whole = 1;
    PointPrompt how = carrying(view, ids, factor, base, [=](Point to) {
        const double size = std::max(distance(base, to) / whole, 1e-9);
        return Transform::scale(base, size, size);
    });
    how.straight = false;
    auto by = view.askNumber(how);
    if (by && !view.typed()) *by /= whole;
    if (!by || !(*by > 0)) return {};
    editing::transform(view.document(), ids, Transform::scale(base, *by, *by));
    return by;
}

Ids mirror(DrawingView &view, const Ids &ids, Point p, const QString &q) {
    const auto by = [p](Point to) { return Transform::mirror(p, to); };
    PointPrompt how = carrying(view, ids, q, p, by);
    if (how.carried.entities.size() < 1000) // shown as they will be, with readable texts
        how.preview = [by, all = std::exchange(how.carried.entities, {})](Point to) {
            std::vector<Entity> mirrored;
            for (const Entity &entity : all)
                mirrored.push_back(transformed(entity, by(to)));
            return mirrored;
        };
    const auto second = view.askPoint(how);
    return second && !(*second == p) ? view.document().copy(ids, by(*second)) : Ids{};
}

void stretch(DrawingView &view, const Ids &ids, Point corner, Point opposite, Point from, const QString &to) {
    const Transform upright = Transform::rotate({}, view.camera().rotation);
    const Box window = Box(upright(corner), upright(opposite)).grown(1e-6); // a corner snaps to what it is to take
    const auto preview = [&, all = entities(view.document(), ids)](Point at) {
        std::vector<Entity> changed = all;
        for (Entity &entity : changed)
            entity.shape = curves::stretched(entity.shape, window, at - from, upright);
        return changed;
    };
    const auto target = view.askPoint({.prompt = to, .from = from, .preview = preview, .toMarker = true});
    if (target) editing::stretch(view.document(), ids, window, *target - from, upright);
}

} // namespace engine::tools
