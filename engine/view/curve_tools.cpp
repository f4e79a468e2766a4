// Tools that cut and lengthen single curves: trim, extend, break.
#include "geometry/curves.h"
#include "render/printing.h"
#include "view/tools.h"

#include <QScopeGuard>

namespace engine::tools {

namespace {

// Locked curves are left out as well, so that neither the pick nor its preview offers one to be
// cut or lengthened.
Filter editableCurves() {
    Filter filter;
    filter.kinds = curveKinds;
    filter.locked = false;
    return filter;
}

// The given edges, or all curves in sight. To trim, only curves that touch the trimmed one are needed.
Ids edgesFor(const DrawingView &view, const Ids &edges, Id curve, bool beyond) {
    // Given edges are passed on unchecked. They may hold the picked curve itself, or one that is
    // no longer in the drawing; shapes() leaves both out for the preview.
    if (!edges.empty()) return edges;
    const Document &document = view.document();
    Filter filter;
    filter.kinds = curveKinds;
    filter.except = {curve};
    // The widget's corners in drawing units. Only the search for extending uses them, through the
    // view's own in(), which also handles a turned view.
    const Point corner = view.toDrawing({0, 0}),
                opposite = view.toDrawing({double(view.width()), double(view.height())});
    // The box of a level line is flat: an end on it may miss it by rounding.
    const Box box = document.box(document[curve]).grown(view.pixelSize());
    // An edge to extend to lies away from the curve, so the whole visible window is searched. An
    // edge that cuts must cross the curve's own box.
    Ids inSight =
        beyond ? view.in(corner, opposite, Reach::Crossing, filter) : document.in(box, Reach::Crossing, filter);
    std::erase_if(inSight, [&](Id id) { return document[id].properties().has(printing::screenOnly); }); // mere marks
    return inSight;
}

// Without the curve itself, which may be among the given edges and would otherwise count as its
// own edge. Ids that find() no longer knows are skipped.
std::vector<Shape> shapes(const Document &document, const Ids &ids, Id without) {
    std::vector<Shape> all;
    for (const Id id : ids)
        if (const EntityPtr entity = document.find(id); entity && id != without) all.push_back(entity->shape);
    return all;
}

// The part that a cut removes: from the end of the first piece to the start of the rest.
std::vector<Entity> removed(const Shape &curve, const curves::Broken &broken) {
    // Places are lengths along the curve. On an open one of length 100, a first piece that ends at
    // 30 and a rest that starts at 60 give 30 to 60; with no rest the removed part runs to 100.
    const double whole = curves::length(curve);
    const auto along = [&](Point at) { return curves::nearest(curve, at)->along; };
    double from = broken.kept ? along(curves::end(*broken.kept)) : 0,
           to = broken.rest ? along(curves::start(*broken.rest)) : whole;
    if (curves::isClosed(curve) && broken.kept) { // opened: the removed part begins at the end of the remaining one
        to = along(curves::start(*broken.kept));
        // The removed part may run over the start of a closed curve. With length 100 and a
        // remaining piece from 20 to 70, from is 70 and to becomes 120; places above 100 are
        // brought back by one length below.
        if (to <= from) to += whole;
    } else if (!broken.rest && broken.kept && curves::length(*broken.kept) > 0 &&
               distance(curves::start(*broken.kept), curves::start(curve)) > 1e-9 * whole) { // the beginning went
        // The only piece left starts away from the curve's start. If it covers 40 to 100 of 100,
        // the lines above gave 100 to 100; the removed part is 0 to 40.
        from = 0;
        to = along(curves::start(*broken.kept));
    }
    Polyline piece;
    constexpr int steps = 64;
    for (int i = 0; i <= steps; ++i) {
        const double at = from + (to - from) * i / steps;
        piece.vertices.push_back({curves::pointAt(curve, at > whole ? at - whole : at)});
    }
    return {Entity{.shape = std::move(piece)}};
}

using Edit = std::function<bool(Document &, Id, const Ids &, Point)>;
using Preview = std::function<Shown(const Shape &, const std::vector<Shape> &, Point)>;

// Asks for one curve after the other until no entity is given. The edges are looked up anew for
// each pick, because every edit changes the drawing. Preview and edit get the same edges, the one
// as shapes and the other as ids, so what is shown agrees with what is done.
void pickAndEdit(DrawingView &view, const Ids &edges, const QString &prompt, bool beyond, const Edit &edit,
                 const Preview &preview, const Refused &refused) {
    const auto shownAt = [&](const Picked &picked) -> Shown {
        const Document &document = view.document();
        const Ids all = edgesFor(view, edges, picked.id, beyond);
        // Above this count the curve is shown unchanged; the edit itself still uses all the edges.
        if (all.size() > 2000) // too slow to follow the pointer
            return std::vector{document[picked.id]};
        const Shape &curve = document[picked.id].shape;
        return preview(curve, shapes(document, all, picked.id), picked.at);
    };
    view.setHighlight(edges);
    // Takes the highlight away however the loop is left.
    const auto after = qScopeGuard([&view] { view.setHighlight({}); });
    while (const auto picked = view.askEntity({.prompt = prompt, .filter = editableCurves(), .preview = shownAt}))
        if (!edit(view.document(), picked->id, edgesFor(view, edges, picked->id, beyond), picked->at)) refused();
}

} // namespace

void trim(DrawingView &view, const Ids &edges, const QString &prompt, const Refused &refused) {
    pickAndEdit(
        view, edges, prompt, false, editing::trim,
        [](const Shape &curve, const std::vector<Shape> &cutting, Point at) {
            // The preview is the piece that will vanish, not what remains. Where nothing can be
            // cut, nothing is shown.
            const auto broken = curves::trim(curve, cutting, at);
            return broken ? removed(curve, *broken) : std::vector<Entity>{};
        },
        refused);
}

void extend(DrawingView &view, const Ids &edges, const QString &prompt, const Refused &refused) {
    pickAndEdit(view, edges, prompt, true, editing::extend, curves::extend, refused);
}

// Two points split a closed curve into two parts. The pair is ordered so that the way from its
// first to its second point holds the picked place. An open curve keeps the given order.
std::pair<Point, Point> aroundPicked(const Shape &curve, Point picked, Point first, Point second) {
    const double whole = curves::length(curve);
    const auto from = curves::nearest(curve, first);
    if (!curves::isClosed(curve) || !from) return {first, second};
    const auto after = [&](Point at) {
        // Places counted from the first point. With length 100, the first at 80 and the second at
        // 10, end is 30; a pick at 95 gives 15 and keeps the order, one at 50 gives 70 and swaps
        // it.
        const double along = curves::nearest(curve, at)->along - from->along;
        return along < 0 ? along + whole : along;
    };
    const double end = after(second), place = after(picked), close = 1e-6 * whole;
    // Picked where it is broken: the shorter piece.
    const bool neither = place < close || place > whole - close || std::abs(place - end) < close;
    return (neither ? end <= whole / 2 : place < end) ? std::pair(first, second) : std::pair(second, first);
}

editing::Broken breakAt(DrawingView &view, const Picked &picked, Point first, const QString &second) {
    // A copy, so that the preview and the final order are worked out from the same curve however
    // long the input waits.
    const Shape shape = view.document()[picked.id].shape;
    const auto preview = [&](Point at) {
        const auto [from, to] = aroundPicked(shape, picked.at, first, at);
        return removed(shape, curves::breakAt(shape, from, to));
    };
    const auto at =
        view.askPoint({.prompt = second, .from = first, .band = Band::None, .preview = preview, .straight = false});
    if (!at) return {};
    const auto [from, to] = aroundPicked(shape, picked.at, first, *at);
    return editing::breakAt(view.document(), picked.id, from, to);
}

} // namespace engine::tools
