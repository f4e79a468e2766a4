/*
 * Fits dimensions and text heights to a sheet, where the factor of a dimension depends on the
 * viewport beneath it. viewportUnder() finds that viewport through frameOf(), and setStyle(),
 * setScale() and prepareUnit() derive factors from its scale. The latter two also edit states kept
 * for undo, through changeInSteps().
 */
#include "document/paper.h"
#include "document/dimension_parts.h"

#include "document/units.h"
#include "geometry/curves.h"

namespace engine {

static constexpr double smallest = 1, usual = 2.5, largest = 10; // mm

double readableHeight(const Document &document, double height) {
    if (document.space() == document.model()) return height;
    const PrintSettings &print = document.layouts()[document.activeLayout()].print;
    const double mm = print.paperMm > 0 && print.drawingUnits > 0 ? print.paperMm / print.drawingUnits : 1;
    // The limits are in millimetres, the result in drawing units: at 25.4 mm to a unit, a height
    // of 2.5 would be 63.5 mm, so it becomes 2.5 / 25.4, about 0.098.
    return height * mm >= smallest && height * mm <= largest ? height : usual / mm;
}

void setStyle(const Document &document, Dimension &dimension, DimensionStyleId id) {
    dimension.style = id;
    const DimensionStyle *style = document.dimensionStyles().find(id);
    if (document.space() == document.model() || !style) return;
    // One ratio for all sizes keeps their proportions: a style with text of 250, read as
    // millimetres, gives 0.01. A ratio of 1 clears the dimension's own sizes below.
    const double larger = style->textHeight > 0 ? readableHeight(document, style->textHeight) / style->textHeight : 1;
    const double factor = style->scaleFactor != 0 ? style->scaleFactor : 1;
    const Viewport *window = viewportUnder(document, document.space(), dimension.first, dimension.second);
    dimension.own.edit([&](DimensionDetails &own) {
        for (const auto &size : ownSizes)
            own.*size.inDimension = larger == 1 ? std::nullopt : std::optional(style->*size.inStyle * larger);
        // Beside a window it tells millimetres of paper, whatever the unit of the model.
        own.scaleFactor = factor / (window ? window->scale : dimensionFactor(document.settings()).value_or(factor));
        // Beside a window, a style that isn't decimal gives way to decimal numbers with two
        // places.
        if (window || style->linearUnit == DimensionStyle::Decimal) return;
        own.linearUnit = DimensionStyle::Decimal;
        own.precision = 2;
    });
}

// edit(Entity &)
template <class Edit>
static void changeDimensions(Document &document, SpaceId space, Edit edit) {
    for (const Id id : document.ids(space))
        if (document[id].as<Dimension>()) document.change(id, edit);
}

void setScale(Document &document, Id viewport, double scale) {
    const EntityPtr before = document.find(viewport);
    const Viewport *window = before ? before->as<Viewport>() : nullptr;
    if (!window || window->scale == scale) return;
    const SpaceId sheet = document.spaceOf(viewport);
    const auto follow = [&](Entity &entity) {
        Dimension &dimension = *entity.as<Dimension>();
        // The paper distance grows with the scale, so the factor shrinks: from 0.01 to 0.02, a
        // factor of 100 becomes 50. The pointer comparison finds the old viewport, so this must
        // run before the viewport is changed.
        if (dimension.own->scaleFactor && viewportUnder(document, sheet, dimension.first, dimension.second) == window)
            dimension.own.edit([&](DimensionDetails &own) { *own.scaleFactor *= window->scale / scale; });
    };
    changeDimensions(document, sheet, follow);
    document.changeInSteps(Kind::Dimension, [&](Entity &entity, SpaceId space) {
        // Reaches dimensions that are now deleted but still kept in steps; those in the document
        // were handled above.
        if (space == sheet && !document.find(entity.id)) follow(entity);
    });
    document.change(viewport, [&](Entity &entity) { entity.as<Viewport>()->scale = scale; });
}

void prepareUnit(Document &document, std::optional<double> before, double now) {
    std::vector<SpaceId> sheets, others{document.model()};
    for (const Layout &layout : document.layouts())
        if (layout.space != document.model()) sheets.push_back(layout.space);
    for (const Block &block : document.blocks())
        others.push_back(block.space);
    const auto prepare = [&](Entity &entity, SpaceId space) {
        Dimension &dimension = *entity.as<Dimension>();
        const bool onSheet = std::ranges::find(sheets, space) != sheets.end();
        // Off the sheets, a dimension without a factor or unit of its own simply follows its
        // style.
        if (!onSheet && !dimension.own->scaleFactor && !dimension.own->linearUnit) return;
        const Viewport *window = onSheet ? viewportUnder(document, space, dimension.first, dimension.second) : nullptr;
        const DimensionStyle style = styleOf(document, dimension);
        dimension.own.edit([&](DimensionDetails &own) {
            own.scaleFactor = style.scaleFactor;
            // Fixes the present factor and unit as the dimension's own, so that the coming change
            // of the style doesn't reach it.
            if (onSheet && !window) {
                own.linearUnit = style.linearUnit;
                return;
            }
            // With a known old unit the factor is converted: before 1, now 0.001 turns 100 into
            // 0.1. Without one it is built anew: now 1 over a window at 0.01 gives 100.
            if (before)
                *own.scaleFactor *= now / *before;
            else
                own.scaleFactor = now / (window ? window->scale : 1);
            if (before != now) own.linearUnit.reset();
        });
    };
    for (const std::vector<SpaceId> &spaces : {sheets, others})
        for (const SpaceId space : spaces)
            changeDimensions(document, space, [&](Entity &entity) { prepare(entity, space); });
    document.changeInSteps(Kind::Dimension, prepare);
}

const Viewport *viewportUnder(const Document &document, SpaceId space, Point first, Point second) {
    if (space == document.model()) return nullptr;
    const std::vector<EntityPtr> &all = document.entities(space);
    // Goes from the end of the list, so the uppermost window that holds both points wins. The
    // result points into an entity of the document; don't keep it across changes.
    for (auto entity = all.rbegin(); entity != all.rend(); ++entity) {
        const auto *window = (*entity)->as<Viewport>();
        if (!window || window->scale <= 0) continue;
        const Polyline frame = frameOf(document, *window);
        const auto shows = [&](Point at) {
            // Points on the frame count as inside, within a millionth of the window's width.
            return curves::inside(frame, at) || curves::nearest(frame, at)->distance <= 1e-6 * window->width;
        };
        if (shows(first) && shows(second)) return window;
    }
    return nullptr;
}

const Viewport *viewportAt(const Document &document, SpaceId space, Point at) {
    return viewportUnder(document, space, at, at);
}

Polyline frameOf(const Document &document, const Viewport &viewport) {
    const EntityPtr outline = document.find(viewport.outline);
    // An outline that is gone or not closed can't bound an area, so the box of the viewport serves
    // instead. Curves are sampled with a tolerance relative to their length, which works alike for
    // small and large ones.
    if (outline && curves::isClosed(outline->shape))
        return curves::ring(curves::sample(outline->shape, 1e-5 * curves::length(outline->shape)));
    return curves::ring(viewport.box().corners());
}

} // namespace engine
