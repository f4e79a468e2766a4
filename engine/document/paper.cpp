#include "document/paper.h"
#include "document/dimension_parts.h"

#include "document/units.h"
#include "geometry/curves.h"

namespace engine {

namespace {

constexpr double smallest = 1, usual = 2.5, largest = 10; // mm

constexpr struct {
    double DimensionStyle::*style;
    std::optional<double> DimensionDetails::*own;
} sizes[] = {{&DimensionStyle::textHeight, &DimensionDetails::textHeight},
             {&DimensionStyle::textGap, &DimensionDetails::textGap},
             {&DimensionStyle::arrowSize, &DimensionDetails::arrowSize},
             {&DimensionStyle::extensionBeyond, &DimensionDetails::extensionBeyond},
             {&DimensionStyle::extensionOffset, &DimensionDetails::extensionOffset}};

} // namespace

double readableHeight(const Document &document, double height) {
    if (document.space() == document.model()) return height;
    const PrintSettings &print = document.layouts()[document.activeLayout()].print;
    const double mm = print.paperMm > 0 && print.drawingUnits > 0 ? print.paperMm / print.drawingUnits : 1;
    return height * mm >= smallest && height * mm <= largest ? height : usual / mm;
}

void setStyle(const Document &document, Dimension &dimension, DimensionStyleId id) {
    dimension.style = id;
    const DimensionStyle *style = document.dimensionStyles().find(id);
    if (document.space() == document.model() || !style) return;
    const double larger = style->textHeight > 0 ? readableHeight(document, style->textHeight) / style->textHeight : 1;
    const double factor = style->scaleFactor != 0 ? style->scaleFactor : 1;
    const Viewport *window = viewportUnder(document, document.space(), dimension.first, dimension.second);
    dimension.own.edit([&](DimensionDetails &own) {
        for (const auto &size : sizes)
            own.*size.own = larger == 1 ? std::nullopt : std::optional(style->*size.style * larger);
        own.scaleFactor = factor / (window ? window->scale : dimensionFactor(document));
        if (window || style->linearUnit == DimensionStyle::Decimal) return;
        own.linearUnit = DimensionStyle::Decimal;
        own.precision = 2;
    });
}

// change(the dimension's own values, the dimension as it was)
template <class Change>
static void changeDimensions(Document &document, SpaceId space, Change change) {
    for (const Id id : document.ids(space))
        if (const EntityPtr before = document.find(id); const auto *dimension = before->as<Dimension>())
            document.change(id, [&](Entity &entity) {
                entity.as<Dimension>()->own.edit([&](DimensionDetails &own) { change(own, *dimension); });
            });
}

// change(the dimension's own values, its style with those, the viewport under it)
template <class Change>
static void changeOnSheets(Document &document, Change change) {
    for (const Layout &layout : document.layouts())
        if (layout.space != document.model())
            changeDimensions(document, layout.space, [&](DimensionDetails &own, const Dimension &dimension) {
                change(own, styleOf(document, dimension),
                       viewportUnder(document, layout.space, dimension.first, dimension.second));
            });
}

void setScale(Document &document, Id viewport, double scale) {
    const EntityPtr before = document.find(viewport);
    const Viewport *window = before ? before->as<Viewport>() : nullptr;
    if (!window || window->scale == scale) return;
    changeOnSheets(document, [&](DimensionDetails &own, const DimensionStyle &, const Viewport *under) {
        if (under == window && own.scaleFactor) *own.scaleFactor *= window->scale / scale;
    });
    document.change(viewport, [&](Entity &entity) { entity.as<Viewport>()->scale = scale; });
}

void prepareUnit(Document &document, double factor) {
    const auto multiply = [factor](DimensionDetails &own, const Dimension &) {
        if (own.scaleFactor) *own.scaleFactor *= factor;
    };
    changeDimensions(document, document.model(), multiply);
    for (const Block &block : document.blocks())
        changeDimensions(document, block.space, multiply);
    changeOnSheets(document, [&](DimensionDetails &own, const DimensionStyle &style, const Viewport *under) {
        own.scaleFactor = style.scaleFactor * (under ? factor : 1);
        if (!under) own.linearUnit = style.linearUnit;
    });
}

const Viewport *viewportUnder(const Document &document, SpaceId space, Point first, Point second) {
    if (space == document.model()) return nullptr;
    const std::vector<EntityPtr> &all = document.entities(space);
    for (auto entity = all.rbegin(); entity != all.rend(); ++entity) {
        const auto *window = (*entity)->as<Viewport>();
        if (!window || window->scale <= 0) continue;
        const Polyline frame = frameOf(document, *window);
        const auto shows = [&](Point at) {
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
    Polyline frame;
    frame.closed = true;
    const EntityPtr outline = document.find(viewport.outline);
    if (outline && curves::isClosed(outline->shape))
        for (const Point at : curves::sample(outline->shape, 1e-5 * curves::length(outline->shape)))
            frame.vertices.push_back({at});
    else
        for (const auto &[x, y] : {std::pair{-0.5, -0.5}, {0.5, -0.5}, {0.5, 0.5}, {-0.5, 0.5}})
            frame.vertices.push_back({viewport.centre + Point{x * viewport.width, y * viewport.height}});
    return frame;
}

} // namespace engine
