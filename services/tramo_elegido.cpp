/*
 * Finds the straight or curved piece nearest to a point. TramoEn takes entities apart and looks
 * first in the present space, then through the sheet's window at that point into the model.
 * PideTramo uses it both for the preview and for the click, so the piece shown under the cursor is
 * the one that is taken.
 */
#include "tramo_elegido.h"

#include "document/editing.h"
#include "document/paper.h"
#include "geometry/curves.h"
#include "render/renderer.h"
#include "seleccion.h"

using namespace engine;

namespace {

// Blocks are opened recursively, so pieces of nested blocks count too.
std::vector<Shape> piecesOf(const Document &document, const Entity &entity) {
    std::vector<Shape> pieces;
    if (entity.kind() == Kind::Insert) {
        for (const Entity &part : editing::parts(document, entity))
            std::ranges::move(piecesOf(document, part), std::back_inserter(pieces));
        return pieces;
    }
    const auto *polyline = entity.as<Polyline>();
    if (entity.kind() == Kind::Circle) return {entity.shape};
    // The filter in TramoEn names no ellipses, but a block may hold them, so they have to be
    // turned away here.
    if (entity.kind() == Kind::Ellipse || (polyline && polyline->smooth)) return {};
    return curves::pieces(entity.shape);
}

// `reach` starts as the pick distance and shrinks with each hit: at 5, pieces 4, 2 and 3 away
// leave the one at 2. Of two equally near, the first found stays. Whatever is not a Line counts as
// curved.
std::optional<Shape> nearestPiece(const Document &document, const std::vector<Id> &found, Point at, Tramo kind,
                                  double reach) {
    std::optional<Shape> best;
    for (const Id id : found)
        for (const Shape &piece : piecesOf(document, document[id]))
            if (std::holds_alternative<Line>(piece) == (kind == Tramo::Recto))
                if (const auto on = curves::nearest(piece, at); on && on->distance < reach) {
                    reach = on->distance;
                    best = piece;
                }
    return best;
}

} // namespace

std::optional<Shape> TramoEn(const DrawingView &view, Point at, Tramo kind) {
    const Document &document = view.document();
    const Filter curves{.kinds = {Kind::Line, Kind::Arc, Kind::Circle, Kind::Polyline, Kind::Rectangle, Kind::Insert}};
    const double reach = Apertura(view);
    // What is drawn on the sheet itself goes before what shows through a window.
    if (const auto here = nearestPiece(document, view.at(at, curves), at, kind, reach)) return here;
    const Viewport *window = viewportAt(document, document.space(), at);
    if (!window) return {};
    const Transform onPaper = viewportTransform(*window);
    // The search goes on in the model's coordinates, so the pick distance is divided by the
    // window's scale: 2 on paper at a scale of 0.02 are 100 in the model, the same stretch on the
    // screen.
    const Point behind = onPaper.inverse()(at);
    std::vector<Id> found =
        document.at(behind, reach / window->scale, curves, view.unitsPerMm() / window->scale, document.model());
    // A layer frozen in this window is not visible there and must not be picked through it.
    std::erase_if(found, [&](Id id) { return std::ranges::count(*window->frozen, document[id].layer) > 0; });
    const auto there = nearestPiece(document, found, behind, kind, reach / window->scale);
    // Back to paper, so that the result lies in the same coordinates as the point the caller gave.
    return there ? std::optional(curves::transformed(*there, onPaper)) : std::nullopt;
}

std::optional<TramoElegido> PideTramo(DrawingView &view, const QString &prompt, Tramo kind,
                                      const std::vector<Entity> &marked) {
    // Without snaps the point stays where the user clicked. At a snapped corner two sides would be
    // equally near.
    const PointPrompt how{.prompt = prompt,
                          .preview =
                              [&](Point here) {
                                  // Starts from a fresh copy each time, or the pieces of earlier
                                  // cursor positions would stay in the preview.
                                  std::vector<Entity> shown = marked;
                                  if (const auto piece = TramoEn(view, here, kind)) shown.push_back({.shape = *piece});
                                  return shown;
                              },
                          .snaps = SnapNone,
                          .straight = false};
    // A miss is signalled and the question asked again. The loop ends with a piece, or empty when
    // askPoint gives no point.
    while (const auto at = view.askPoint(how)) {
        if (const auto piece = TramoEn(view, *at, kind)) return TramoElegido{*piece, *at};
        emit view.missed(false);
    }
    return {};
}
