/*
 * Carries out the editing tools: a snapshot of the entity is looked up, the curve geometry works
 * out the new shapes, and the document is changed once there is a result. Tools that may write
 * more than one change wrap them in an Undo step that ends with commit(); extend and join write a
 * single one and need none. Changed curves keep their id, while a split-off piece, a fillet arc or
 * a joined curve is added as a copy of an existing entity. followText stands apart: it works on
 * plain text values, without a document.
 */
#include "document/editing.h"

#include "document/dimension_parts.h"
#include "geometry/curves.h"

namespace engine::editing {
namespace {

void setShape(Document &document, Id id, Shape shape) {
    document.change(id, [&](Entity &entity) { entity.shape = std::move(shape); });
}

// Adds an entity like the given one, in its space. Links from others stay with the old one.
Id addLike(Document &document, Id id, Shape shape) {
    // A copy, so the old entity keeps its shape while the new one takes over layer, colour, line
    // type and extended properties.
    Entity entity = document[id];
    entity.shape = std::move(shape);
    return document.addCopies({std::move(entity)}, document.spaceOf(id)).front();
}

// The curve keeps its first piece, the rest is new; without pieces it goes.
Id setPieces(Document &document, Id id, const curves::Broken &pieces) {
    Id rest;
    // If only the rest is left, it goes into the old entity under its old id, and the answer is
    // none. A new entity needs both pieces.
    if (pieces.kept && pieces.rest) rest = addLike(document, id, *pieces.rest);
    if (pieces.kept || pieces.rest)
        setShape(document, id, pieces.kept ? *pieces.kept : *pieces.rest);
    else
        document.remove(id);
    return rest;
}

// The curves of the edges, also those inside blocks and dimensions.
std::vector<Shape> edgeCurves(const Document &document, std::span<const Id> edges, Id except) {
    std::vector<Shape> result;
    std::vector<Entity> open;
    // The curve being edited must not act as its own edge, and ids that name nothing are passed
    // over.
    for (const Id id : edges)
        if (const EntityPtr edge = id == except ? EntityPtr() : document.find(id)) open.push_back(*edge);
    while (!open.empty()) {
        // Moved out before pop_back, because the parts pushed below reuse the same vector. Nested
        // blocks are opened level by level this way.
        const Entity edge = std::move(open.back());
        open.pop_back();
        if (curves::isCurve(edge.shape))
            result.push_back(edge.shape);
        else if (edge.kind() != Kind::MultilineText)
            for (Entity &part : parts(document, edge))
                open.push_back(std::move(part));
    }
    return result;
}

} // namespace

void transform(Document &document, std::span<const Id> ids, const Transform &by) {
    Undo step(document);
    // The entity is replaced as a whole, since extended properties can move with the shape.
    for (const Id id : ids)
        document.change(id, [&](Entity &entity) { entity = transformed(entity, by); });
    step.commit();
}

bool trim(Document &document, Id curve, std::span<const Id> edges, Point picked) {
    const EntityPtr entity = document.find(curve);
    // A missing curve and a cut that yields nothing both end as nullopt, before any undo step is
    // opened.
    const auto pieces = entity ? curves::trim(entity->shape, edgeCurves(document, edges, curve), picked) : std::nullopt;
    if (!pieces) return false;
    Undo step(document);
    setPieces(document, curve, *pieces);
    step.commit();
    return true;
}

bool extend(Document &document, Id curve, std::span<const Id> edges, Point picked) {
    const EntityPtr entity = document.find(curve);
    const auto longer =
        entity ? curves::extend(entity->shape, edgeCurves(document, edges, curve), picked) : std::nullopt;
    if (longer) setShape(document, curve, *longer);
    return longer.has_value();
}

void stretch(Document &document, std::span<const Id> ids, const Box &window, Point by, const Transform &upright) {
    Undo step(document);
    for (const Id id : ids)
        document.change(id,
                        [&](Entity &entity) { entity.shape = curves::stretched(entity.shape, window, by, upright); });
    step.commit();
}

Id fillet(Document &document, Id first, Point pickedFirst, Id second, Point pickedSecond, double radius) {
    const EntityPtr a = document.find(first), b = document.find(second);
    // A curve can't be rounded against itself, so the same id twice is refused.
    if (!a || !b || first == second) return {};
    const auto corner = curves::fillet(a->shape, pickedFirst, b->shape, pickedSecond, radius);
    if (!corner) return {};
    Undo step(document);
    // The arc inherits from the first curve. Without an arc the answer is empty although both
    // curves have changed, so an empty id doesn't prove that nothing happened.
    const Id arc = corner->arc ? addLike(document, first, *corner->arc) : Id{};
    setShape(document, first, corner->first);
    setShape(document, second, corner->second);
    step.commit();
    return arc;
}

Broken breakAt(Document &document, Id curve, Point first, Point second) {
    const EntityPtr entity = document.find(curve);
    if (!entity || !curves::isCurve(entity->shape)) return {};
    const curves::Broken pieces = curves::breakAt(entity->shape, first, second);
    if (pieces.kept == entity->shape && !pieces.rest) return {}; // all of it lies beside them
    Undo step(document);
    const Id rest = setPieces(document, curve, pieces);
    step.commit();
    // Done is reported apart from the rest, because a break may shorten or remove the curve
    // without leaving a second part.
    return {true, rest};
}

Id join(Document &document, std::span<const Id> ids) {
    std::vector<Shape> shapes;
    for (const Id id : ids)
        if (const EntityPtr entity = document.find(id)) shapes.push_back(entity->shape);
    // One missing member refuses the whole join: three ids of which two are found give 2 against
    // 3.
    const auto whole = shapes.size() == ids.size() ? curves::join(shapes) : std::nullopt;
    return whole ? addLike(document, ids.front(), *whole) : Id{};
}

void followText(MultilineText &text, const MultilineText &old) {
    // Editing an empty Rare would allocate a list for nothing.
    if (!text.looks) return;
    const QString &before = old.text.string, &now = text.text.string;
    const auto head = std::mismatch(before.begin(), before.end(), now.begin(), now.end()).first - before.begin();
    // Limits the tail so that no letter counts for both ends. From "one two" to "one big two" the
    // head is 4, at most 3 letters remain, and the tail is 3.
    const auto most = std::min(before.size(), now.size()) - head;
    const auto tail = std::mismatch(before.rbegin(), before.rbegin() + most, now.rbegin()).first - before.rbegin();
    text.looks.edit([&](std::vector<LetterLook> &looks) {
        for (LetterLook &look : looks) {
            // Looks in the tail shift with it: in that example 4 becomes 4 + 11 - 7 = 8. Earlier
            // ones stay, but are held at the start of the tail when the letters they stood on are
            // gone.
            look.from =
                std::int32_t(look.from >= before.size() - tail ? look.from + now.size() - before.size()
                                                               : std::min<qsizetype>(look.from, now.size() - tail));
            if (text.text.style != old.text.style) look.font.clear();
        }
    });
}

} // namespace engine::editing
