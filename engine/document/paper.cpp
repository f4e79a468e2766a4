#include "document/paper.h"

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

// The factor with which a dimension there measures the model; none beside the viewports, and for angles.
std::optional<double> factorAt(const Document &document, SpaceId space, const Dimension &dimension) {
    if (space == document.model() || dimension.kind == Dimension::Angular || dimension.kind == Dimension::AngularLines)
        return {};
    const std::vector<EntityPtr> &all = document.entities(space);
    const Point middle = midpoint(dimension.first, dimension.second);
    for (auto entity = all.rbegin(); entity != all.rend(); ++entity) {
        const auto *window = (*entity)->as<Viewport>();
        if (!window || window->scale <= 0) continue;
        const Point half{window->width / 2, window->height / 2};
        const Box box = Box(window->centre - half, window->centre + half).grown(1e-6 * window->width);
        if (!box.contains(dimension.first) || !box.contains(dimension.second)) continue;
        if (!curves::inside(frameOf(document, *window), middle)) continue;
        const DimensionStyle *style = document.dimensionStyles().find(dimension.style);
        return (style && style->scaleFactor != 0 ? style->scaleFactor : 1) / window->scale;
    }
    return {};
}

bool measures(const Dimension &dimension, std::optional<double> factor) {
    const std::optional<double> &own = dimension.own->scaleFactor;
    return own && factor ? std::abs(*own - *factor) <= 1e-9 * std::abs(*factor) : !own && !factor;
}

void setFactor(Dimension &dimension, std::optional<double> factor) {
    dimension.own.edit([&](DimensionDetails &own) { own.scaleFactor = factor; });
}

} // namespace

double readableHeight(const Document &document, double height) {
    if (document.space() == document.model()) return height;
    const PrintSettings &print = document.layouts()[document.activeLayout()].print;
    const double mm = print.paperMm > 0 && print.drawingUnits > 0 ? print.paperMm / print.drawingUnits : 1;
    return height * mm >= smallest && height * mm <= largest ? height : usual / mm;
}

void setStyle(const Document &document, Dimension &dimension, DimensionStyleId style) {
    const DimensionStyle *before = document.dimensionStyles().find(dimension.style);
    const DimensionStyle *now = document.dimensionStyles().find(style);
    const bool follows =
        !dimension.own->scaleFactor || measures(dimension, factorAt(document, document.space(), dimension));
    dimension.style = style;
    if (const auto factor = factorAt(document, document.space(), dimension); factor && follows)
        setFactor(dimension, factor);
    const auto factor = [&](const DimensionStyle *of) {
        return of && of->textHeight > 0 ? readableHeight(document, of->textHeight) / of->textHeight : 1;
    };
    const double was = factor(before), is = factor(now);
    if (was == 1 && is == 1) return;
    dimension.own.edit([&](DimensionDetails &own) {
        for (const auto &size : sizes) {
            std::optional<double> &value = own.*size.own;
            if (was != 1 && value && std::abs(*value - before->*size.style * was) < 1e-6) value.reset();
            if (is != 1 && !value) value = now->*size.style * is;
        }
    });
}

void followViewport(const Document &document, SpaceId space, Dimension &dimension, const Dimension &before) {
    const bool moved = dimension.first != before.first || dimension.second != before.second;
    if (!moved || space == document.model() || !measures(dimension, before.own->scaleFactor)) return;
    const std::optional<double> now = factorAt(document, space, dimension);
    if (now && measures(before, factorAt(document, space, before))) setFactor(dimension, now);
}

void keepMeasures(Document &document, const std::function<void()> &change) {
    std::vector<Id> following;
    for (const Layout &layout : document.layouts()) {
        if (layout.space == document.model()) continue;
        for (const EntityPtr &entity : document.entities(layout.space))
            if (const auto *dimension = entity->as<Dimension>(); dimension && dimension->own->scaleFactor)
                if (measures(*dimension, factorAt(document, layout.space, *dimension))) following.push_back(entity->id);
    }
    change();
    for (const Id id : following)
        document.change(id, [&](Entity &entity) {
            auto &dimension = *entity.as<Dimension>();
            if (const auto factor = factorAt(document, document.spaceOf(id), dimension)) setFactor(dimension, factor);
        });
}

const Viewport *viewportAt(const Document &document, SpaceId space, Point at) {
    if (space == document.model()) return nullptr;
    const std::vector<EntityPtr> &all = document.entities(space);
    for (auto entity = all.rbegin(); entity != all.rend(); ++entity)
        if (const auto *window = (*entity)->as<Viewport>(); window && window->scale > 0)
            if (curves::inside(frameOf(document, *window), at)) return window;
    return nullptr;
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
