#include "view/inputs.h"

#include "document/editing.h"
#include "geometry/curves.h"
#include "view/grips.h"

#include <QPainter>

namespace engine {

// ---- Point --------------------------------------------------------------------------------------------------------

PointInput::PointInput(ViewCore &view, const PointPrompt &asked) : Input(view), ask(asked) {
    prompt = ask.prompt;
    words = ask.words;
    from = ask.from;
    snaps = ask.snaps;
    straight = ask.straight;
    toMarker = ask.toMarker || ask.carried.by;
    turns = ask.turns;
    // More would not keep up with the pointer: then only some of them are shown.
    std::vector<Entity> &carry = ask.carried.entities;
    if (const std::size_t step = carry.size() / 20000 + 1; step > 1) {
        for (std::size_t i = 1; i * step < carry.size(); ++i)
            carry[i] = std::move(carry[i * step]);
        carry.resize(carry.size() / step);
    }
    asksPoint = true;
    asks = Asks::Point;
}

void PointInput::moved() {
    const Point at = core.pointer.at;
    if (ask.preview) preview = ask.preview(at);
    if (ask.carried.by) carried = ask.carried.by(at);
}

// The first corner of a window was pressed, and the pointer dragged to the other one.
void PointInput::released() {
    if (from && (ask.band == Band::Window || ask.band == Band::Rectangle) && core.dragging()) given(core.pointer.at);
}

bool PointInput::given(Point at) {
    answer = at;
    core.rememberPoint(at);
    core.end(*this, End::Value);
    return true;
}

bool PointInput::given(double number) {
    if (asks == Asks::Point) return given(core.typedTo(number));
    answer = number;
    core.end(*this, End::Value);
    return true;
}

void PointInput::paint(QPainter &painter) {
    core.paintEntities(painter, preview, core.look.highlight);
    core.paintEntities(painter, ask.carried.entities, core.look.highlight, carried);
    if (!from || ask.band == Band::None) return;
    const Point to = core.pointer.at;
    const QPointF start = core.pixel(*from), here = core.pixel(to);
    for (const QPen &pen : core.pens()) {
        painter.setPen(pen);
        if (ask.band == Band::Line) {
            painter.drawLine(start, here);
        } else if (ask.band == Band::Rectangle) {
            painter.drawPolygon(QPolygonF{start, core.pixel({to.x, from->y}), here, core.pixel({from->x, to.y})});
        } else {
            painter.drawRect(QRectF(start, here).normalized());
        }
    }
}

// Whether only its layer's lock keeps something from being found.
static bool isLocked(Filter filter, const std::function<std::vector<Id>(const Filter &)> &find) {
    if (filter.locked) return false;
    filter.locked = true;
    return !find(filter).empty();
}
static bool lockedThere(const ViewCore &core, const Filter &filter) {
    return isLocked(filter, [&](const Filter &all) { return core.at(core.pointer.raw, all, {}); });
}

// ---- Entity -------------------------------------------------------------------------------------------------------

EntityInput::EntityInput(ViewCore &view, const EntityPrompt &asked) : Input(view), ask(asked) {
    prompt = ask.prompt;
}

void EntityInput::moved() {
    hovered.clear();
    if (!core.pointer.inside || (!core.look.hover && !ask.preview)) return;
    const std::vector<Id> hits = core.at(core.pointer.raw, ask.filter, {});
    if (!hits.empty())
        hovered = ask.preview ? ask.preview({hits.front(), core.pointer.raw}) : core.entities({&hits.front(), 1});
}

void EntityInput::pressed(Qt::KeyboardModifiers) {
    if (!given(core.pointer.raw)) emit core.view->missed(lockedThere(core, ask.filter));
}

bool EntityInput::given(Point at) {
    const std::vector<Id> hits = core.at(at, ask.filter, {});
    if (hits.empty()) return false;
    answer = Picked{hits.front(), at};
    core.end(*this, End::Value);
    return true;
}

void EntityInput::paint(QPainter &painter) {
    core.paintMarked(painter, hovered);
}

// ---- Picking ------------------------------------------------------------------------------------------------------

bool PickingInput::toTheRight() const {
    return core.pointer.pixel.x() >= core.view->toPixel(*corner).x();
}

void PickingInput::moved() {
    hovered.clear();
    if (!corner && core.look.hover && core.pointer.inside) hovered = core.at(core.pointer.raw, filter, {});
    if (hovered.size() > 1) hovered.resize(1);
}

void PickingInput::pressed(Qt::KeyboardModifiers modifiers) {
    takesOut = modifiers & Qt::ShiftModifier;
    if (corner) return closeWindow();
    const std::vector<Id> hits = core.at(core.pointer.raw, filter, {});
    const bool ground = std::ranges::all_of(hits, [&](Id id) { return (*core.document)[id].kind() == Kind::Hatch; });
    below = ground ? hits : std::vector<Id>();
    if (ground)
        corner = core.pointer.raw;
    else
        pickNext(hits);
    if (hits.empty() && core.asking() && lockedThere(core, filter)) emit core.view->missed(true);
}

// A further click at the same place reaches what lies below.
void PickingInput::pickNext(const std::vector<Id> &hits) {
    const auto next =
        std::ranges::find_if(hits, [&](Id id) { return (std::ranges::find(ids, id) != ids.end()) == takesOut; });
    if (next != hits.end()) picked({*next}, takesOut);
}

bool PickingInput::undoBegun() {
    return std::exchange(corner, {}).has_value();
}

void PickingInput::released() {
    if (!corner) return;
    if (core.dragging()) return closeWindow();
    if (below.empty()) return;
    corner.reset();
    pickNext(std::exchange(below, {}));
}

void PickingInput::closeWindow() {
    const Reach reach = toTheRight() ? Reach::Inside : Reach::Crossing;
    const std::vector<Point> window = core.windowBetween(*corner, core.pointer.raw);
    corner.reset();
    pick([&](const Filter &wanted) { return core.in(window, reach, wanted); });
}

void PickingInput::pick(const std::function<std::vector<Id>(const Filter &)> &find) {
    std::vector<Id> found = find(filter);
    if (found.empty() && core.asking() && isLocked(filter, find)) emit core.view->missed(true);
    picked(std::move(found), takesOut);
}

bool PickingInput::change(std::vector<Id> found, bool takeOut, const std::function<std::vector<Id>(Id)> &linked) {
    const std::vector<Id> all = core.withPartners(std::move(found), linked);
    const std::size_t before = ids.size();
    if (takeOut) {
        const IdSet out(all);
        std::erase_if(ids, [&](Id id) { return out.contains(id); });
    } else {
        IdSet known(ids);
        if (all.size() > ids.capacity()) ids.reserve(ids.size() + all.size()); // at once when they are many
        for (const Id id : all)
            if (known.insert(id)) ids.push_back(id);
    }
    core.refreshBackdrop();
    return ids.size() != before;
}

void PickingInput::drawingChanged() {
    core.dropMissing(ids);
    hovered.clear();
    if (&core.top() == this) moved(); // not while a command asks for something
}

void PickingInput::paint(QPainter &painter) {
    core.paintHighlight(painter, hovered);
    if (!corner) return;
    const bool inside = toTheRight();
    QColor color = inside ? QColor(0x2F, 0x7D, 0xE1) : QColor(0x2E, 0xA0, 0x43);
    painter.setPen(QPen(color, core.ratio(), inside ? Qt::SolidLine : Qt::DashLine));
    color.setAlpha(40);
    painter.setBrush(color);
    painter.drawRect(QRectF(core.pixel(*corner), core.pixel(core.pointer.raw)));
    painter.setBrush(Qt::NoBrush);
}

// ---- Selection ----------------------------------------------------------------------------------------------------

SelectionInput::SelectionInput(ViewCore &view, const SelectionPrompt &asked) : PickingInput(view), ask(asked) {
    prompt = ask.prompt;
    filter = ask.filter;
    ids = ask.start;
    core.dropMissing(ids);
    if (!ids.empty()) picks.push_back(ids);
}

void SelectionInput::picked(std::vector<Id> found, bool takeOut) {
    if (!change(std::move(found), takeOut, ask.linked)) return;
    picks.push_back(ids);
    if (ask.single) finish();
}

bool SelectionInput::undoBegun() {
    if (PickingInput::undoBegun()) return true;
    if (picks.size() < 2) return false;
    picks.pop_back();
    ids = picks.back();
    core.dropMissing(ids);
    return true;
}

void SelectionInput::reopen(const Answer &before) {
    picks = std::get<Selected>(before);
    if (ask.single) picks.resize(1); // one pick ends it
    ids = picks.back();
    core.dropMissing(ids);
}

bool SelectionInput::answersItself() {
    if (ask.known) answer = picks;
    if (ask.known && !ids.empty()) core.selectedBefore = ids;
    return ask.known;
}

bool SelectionInput::typed(const QString &text) {
    if (text.compare(u"PREV", Qt::CaseInsensitive) == 0) {
        core.dropMissing(core.selectedBefore);
        picked(core.selectedBefore, false);
    } else if (text.compare(u"ALL", Qt::CaseInsensitive) == 0) {
        takesOut = false;
        pick([&](const Filter &wanted) { return core.document->all(wanted); });
    } else {
        return false;
    }
    return true;
}

void SelectionInput::finish() {
    if (!ids.empty()) core.selectedBefore = ids;
    if (picks.back() != ids) picks.push_back(ids); // an undo of the drawing may have taken some away
    answer = picks;
    core.end(*this, End::Value);
}

// ---- Idle ---------------------------------------------------------------------------------------------------------

void Idle::picked(std::vector<Id> found, bool takeOut) {
    ids = core.gripsHere();
    const bool changed = change(std::move(found), takeOut, core.view->linked);
    core.gripsHere() = ids;
    if (changed) emit core.view->gripsChanged();
}

void Idle::hold(Point at) {
    for (const Id id : core.gripsHere()) {
        const EntityPtr entity = core.document->find(id);
        const std::vector<Grip> grips = gripsOf(*core.document, *entity);
        for (int i = 0; i < static_cast<int>(grips.size()); ++i)
            if (distance(grips[i].at, at) <= 1e-3 * core.pixelSize()) held.push_back({id, i, grips[i].moves});
    }
    from = at;
    where = core.workspace();
    asksPoint = toMarker = true;
    asks = Asks::Point;
    prompt = core.look.gripPrompt;
    core.showPrompt();
}

void Idle::pressed(Qt::KeyboardModifiers modifiers) {
    if (!held.empty()) return moveGrips(core.pointer.at);
    const double reach = (core.look.grip / 2.0 + 2) * core.pixelSize();
    std::optional<Point> nearest;
    const bool takeOut = modifiers & Qt::ShiftModifier; // a grip that is to leave the selection is not moved
    if (!corner && !takeOut && core.gripsHere().size() <= ViewCore::mostGrips)
        for (const Id id : core.gripsHere())
            for (const Grip &grip : gripsOf(*core.document, (*core.document)[id]))
                if (const double far = distance(grip.at, core.pointer.raw);
                    far <= reach && (!nearest || far < distance(*nearest, core.pointer.raw)))
                    nearest = grip.at;
    if (!nearest) {
        ids = core.gripsHere();
        return PickingInput::pressed(modifiers);
    }
    hold(*nearest);
}

void Idle::released() {
    if (held.empty())
        PickingInput::released();
    else if (core.dragging())
        moveGrips(core.pointer.at);
}

bool Idle::given(Point at) {
    if (held.empty()) return false;
    core.rememberPoint(at);
    moveGrips(at);
    return true;
}

// The entity with its grip at that point; when the grip moves the whole, also the entities linked to it.
std::vector<Entity> Idle::changedBy(const Held &grip, Point to) const {
    std::vector<Entity> changed{(*core.document)[grip.id]};
    changed.front().shape = withGripAt(*core.document, changed.front().shape, grip.grip, to);
    if (grip.moves)
        for (const Id partner : core.partners(grip.id, core.view->linked))
            changed.push_back(transformed((*core.document)[partner], Transform::move(to - *from)));
    return changed;
}

void Idle::moved() {
    preview.clear();
    if (held.empty()) return PickingInput::moved();
    for (const Held &grip : held)
        for (Entity &entity : changedBy(grip, core.pointer.at))
            preview.push_back(std::move(entity));
}

void Idle::moveGrips(Point to) {
    const Point by = to - *from;
    Document &document = *core.document;
    std::vector<Id> changed, moved;
    Undo step(document);
    for (const Held &grip : std::exchange(held, {})) {
        if (grip.moves && std::ranges::find(moved, grip.id) == moved.end()) {
            moved.push_back(grip.id);
            for (const Id partner : core.partners(grip.id, core.view->linked))
                if (std::ranges::find(moved, partner) == moved.end()) moved.push_back(partner);
        } else if (!grip.moves) {
            changed.push_back(grip.id);
            document.change(grip.id,
                            [&](Entity &entity) { entity.shape = withGripAt(document, entity.shape, grip.grip, to); });
        }
    }
    drop();
    // A viewport goes on filling its outline.
    for (const Id id : std::vector(changed))
        for (const Id window : core.partners(id, {}))
            if (document[window].kind() == Kind::Viewport)
                document.change(window, [&](Entity &entity) {
                    fit(*entity.as<Viewport>(), document.box(document[id]));
                    changed.push_back(window);
                });
    std::erase_if(moved, [&](Id id) { return std::ranges::find(changed, id) != changed.end(); });
    editing::transform(document, moved, Transform::move(by));
    changed.insert(changed.end(), moved.begin(), moved.end());
    emit core.view->gripMoved(changed);
    step.commit();
}

bool Idle::drop() {
    const bool begun = corner || asksPoint;
    corner.reset();
    held.clear();
    hovered.clear();
    preview.clear();
    from.reset();
    asksPoint = false;
    if (!std::exchange(prompt, {}).isEmpty()) core.showPrompt();
    core.refresh();
    return begun;
}

void Idle::cancel() {
    if (!drop() && core.view && !core.gripsHere().empty()) core.view->setGrips({});
}

void Idle::paint(QPainter &painter) {
    if (held.empty()) return PickingInput::paint(painter);
    core.paintEntities(painter, preview, core.look.highlight);
    for (const QPen &pen : core.pens()) {
        painter.setPen(pen);
        painter.drawLine(core.pixel(*from), core.pixel(core.pointer.at));
    }
}

// ---- Pan ----------------------------------------------------------------------------------------------------------

void PanInput::moved() {
    if (last) core.dragFrom(*last);
}

} // namespace engine
