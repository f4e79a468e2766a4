// The entities under the pointer, and the point that it means to the input that waits.
#include "document/paper.h"
#include "geometry/curves.h"
#include "view/core.h"

#include <cmath>

namespace engine {

std::vector<Id> ViewCore::at(Point point, const Filter &filter, std::optional<int> aperture) const {
    return shownOf(document->at(point, aperture.value_or(look.pickBox) / 2.0 * pixelSize(), filter, unitsPerMm()));
}

std::vector<Point> ViewCore::windowBetween(Point a, Point b) const {
    const Transform device = toDevice(), back = device.inverse();
    const Point from = device(a), to = device(b);
    return {a, back({to.x, from.y}), b, back({from.x, to.y})};
}

std::vector<Id> ViewCore::in(const std::vector<Point> &window, Reach reach, const Filter &filter) const {
    Box around;
    for (const Point corner : window)
        around.add(corner);
    const Point axis = toDevice().direction({1, 0});
    if (std::abs(axis.x * axis.y) <= 1e-9 * dot(axis, axis))
        return shownOf(document->in(around, reach, filter, unitsPerMm()));
    // In a view at an angle the index gives too many: each is looked at as it stands on the screen.
    const Transform upright = Transform::rotate({}, std::atan2(-axis.y, axis.x));
    const Box box(upright(window[0]), upright(window[2]));
    const Polyline edge = curves::ring(window);
    std::vector<Id> found = shownOf(document->in(around, Reach::Crossing, filter, unitsPerMm()));
    std::erase_if(found, [&](Id id) {
        Entity entity = (*document)[id];
        const bool crosses = !curves::isCurve(entity.shape) || !curves::intersections(entity.shape, edge).empty();
        entity.shape = curves::transformed(entity.shape, upright);
        const Box its = document->box(entity, unitsPerMm());
        return !box.contains(its) && (reach == Reach::Inside || !crosses || !box.meets(its));
    });
    return found;
}

// A viewport may hide layers of its own.
std::vector<Id> ViewCore::shownOf(std::vector<Id> found) const {
    if (const Viewport *inner = viewport(); inner && !inner->frozen->empty())
        std::erase_if(found, [&](Id id) { return std::ranges::count(*inner->frozen, (*document)[id].layer) > 0; });
    return found;
}

std::vector<Id> ViewCore::withPartners(std::vector<Id> ids, const std::function<std::vector<Id>(Id)> &linked) const {
    std::vector<std::pair<Id, Id>> windows; // and the outlines that clip them
    if (workspace().first != document->model() && !viewport())
        for (const EntityPtr &entity : document->entities(paper()))
            if (const auto *window = entity->as<Viewport>(); window && document->find(window->outline))
                windows.emplace_back(entity->id, window->outline);
    if (!linked && windows.empty()) return ids;
    std::vector<Id> all;
    all.reserve(ids.size());
    for (const Id id : ids) {
        if (linked)
            std::ranges::copy_if(linked(id), std::back_inserter(all),
                                 [&](Id one) { return bool(document->spaceOf(one)); });
        for (const auto &[window, outline] : windows)
            if (id == window || id == outline) all.push_back(id == window ? outline : window);
        all.push_back(id);
    }
    return all;
}

std::optional<Snapped> ViewCore::snap(Point near, std::uint32_t kinds, std::optional<Point> from) const {
    const Viewport *inner = viewport();
    const SnapQuery here{.near = near,
                         .reach = look.snapReach * pixelSize(),
                         .kinds = kinds,
                         .from = from,
                         .unitsPerMm = unitsPerMm(),
                         .hidden = inner ? *inner->frozen : std::vector<LayerId>{}};
    std::optional<Snapped> found = snapper->find(here);
    if (inner || paper() == document->model()) return found;
    // On a sheet also what its viewports show.
    const Viewport *window = viewportAt(*document, paper(), near);
    if (!window) return found;
    const Transform onPaper = viewportTransform(*window), behind = onPaper.inverse();
    SnapQuery there = here;
    there.in = document->model();
    there.near = behind(near);
    there.reach /= window->scale;
    there.unitsPerMm /= window->scale;
    if (from) there.from = behind(*from);
    there.hidden = *window->frozen;
    std::optional<Snapped> seenThrough = snapper->find(there);
    if (!seenThrough) return found;
    *seenThrough = {onPaper(seenThrough->point), seenThrough->kind, {}};
    const auto far = [&](const Snapped &one) { // any place on an entity counts when there is nothing else
        return std::pair(one.kind == SnapNearest, distance(one.point, near));
    };
    return found && far(*found) <= far(*seenThrough) ? found : seenThrough;
}

// Where the pointer stands: on the snapped point or the grid, and as H/V and the polar directions have it.
Point ViewCore::guided(const std::optional<Snapped> &snapped) const {
    const Input &input = top();
    const Settings &settings = document->settings();
    Point to = snapped ? snapped->point : pointer.raw;
    if (!snapped && settings.gridSnap && settings.gridX > 0 && settings.gridY > 0) {
        const Point by = pointer.raw - settings.gridBase;
        to = settings.gridBase + Point{std::round(by.x / settings.gridX) * settings.gridX,
                                       std::round(by.y / settings.gridY) * settings.gridY};
    }
    if (!input.straight || !input.from) return to;
    const bool marked = snapped && snapped->kind != SnapNearest;
    if (settings.ortho && !(marked && input.toMarker)) return alongAxes(*input.from, to, settings.orthoAngle);
    return look.polar != DrawingView::Look::Polar::Off && !snapped ? alongPolar(*input.from, to) : to;
}

void ViewCore::track() {
    const Input &input = top();
    const std::optional<Snapped> before = std::exchange(pointer.snapped, {});
    pointer.at = pointer.raw;
    if (!input.asksPoint || !view) return;
    pointer.snapped = snap(pointer.raw, input.snaps.value_or(document->settings().snaps), input.from);
    pointer.at = guided(pointer.snapped);
    if (view->project) pointer.at = view->project(pointer.at);
    if (!pointer.snapped || !before || !(before->point == pointer.snapped->point)) resting.start();
}

Point ViewCore::alongPolar(Point from, Point to) const {
    const double direction = std::round(angle(from, to) / look.polarStep) * look.polarStep;
    const Point along = polar(from, direction, distance(from, to) * std::cos(angle(from, to) - direction));
    return look.polar == DrawingView::Look::Polar::Only || distance(along, to) < look.snapReach * pixelSize() ? along
                                                                                                              : to;
}

Point ViewCore::typedFrom() const {
    return top().from.value_or(document->settings().lastPoint);
}

Point ViewCore::typedTo(double distance) const {
    const Settings &settings = document->settings();
    const Point base = typedFrom();
    // With H/V a snap would turn the direction. Beside the base it would lead back there: what counts is how the mouse
    // has moved since the click.
    const bool beside = engine::distance(base, pointer.raw) <= look.snapReach * pixelSize();
    const bool withoutSnap = beside ? pointer.raw != last.raw : settings.ortho;
    Point to = withoutSnap ? guided({}) : pointer.at;
    if (settings.ortho) to = alongAxes(base, to, settings.orthoAngle);
    return polar(base, engine::distance(base, to) > 0 ? angle(base, to) : settings.orthoAngle, distance);
}

} // namespace engine
