#include "document/paper.h"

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

// How a dimension there is to measure where its style does otherwise: the model behind a viewport, or the paper.
struct Measure {
    std::optional<double> factor{};
    bool decimal = false; // though the style has feet and inches
};

Measure measureAt(const Document &document, SpaceId space, const Dimension &dimension) {
    if (space == document.model() || dimension.kind == Dimension::Angular || dimension.kind == Dimension::AngularLines)
        return {};
    const DimensionStyle *found = document.dimensionStyles().find(dimension.style);
    const DimensionStyle style = found ? *found : DimensionStyle{};
    const double factor = style.scaleFactor != 0 ? style.scaleFactor : 1;
    if (const Viewport *window = viewportUnder(document, space, dimension.first, dimension.second))
        return {factor / window->scale};
    const double units = dimensionFactor(document);
    if (units == 1) return {};
    return {factor / units, style.linearUnit != DimensionStyle::Decimal};
}

bool measures(const Dimension &dimension, const Measure &as) {
    const std::optional<double> &own = dimension.own->scaleFactor;
    if (dimension.own->linearUnit.has_value() != as.decimal) return false;
    return own && as.factor ? std::abs(*own - *as.factor) <= 1e-9 * std::abs(*as.factor) : !own && !as.factor;
}

void setMeasure(Dimension &dimension, const Measure &as) {
    if (measures(dimension, as)) return;
    dimension.own.edit([&](DimensionDetails &own) {
        own.scaleFactor = as.factor;
        if (own.linearUnit.has_value() == as.decimal) return;
        own.linearUnit = as.decimal ? std::optional(DimensionStyle::Decimal) : std::nullopt;
        own.precision = as.decimal ? std::optional(2) : std::nullopt; // that of feet tells fractions
    });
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
        !dimension.own->scaleFactor || measures(dimension, measureAt(document, document.space(), dimension));
    dimension.style = style;
    if (follows) setMeasure(dimension, measureAt(document, document.space(), dimension));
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
    if (!moved || !viewportUnder(document, space, dimension.first, dimension.second)) return;
    const Measure was = measureAt(document, space, before);
    if (measures(before, was) && measures(dimension, was)) setMeasure(dimension, measureAt(document, space, dimension));
}

void keepMeasures(Document &document, const std::function<void()> &change) {
    std::vector<Id> following;
    for (const Layout &layout : document.layouts()) {
        if (layout.space == document.model()) continue;
        for (const EntityPtr &entity : document.entities(layout.space))
            if (const auto *dimension = entity->as<Dimension>())
                if (measures(*dimension, measureAt(document, layout.space, *dimension))) following.push_back(entity->id);
    }
    change();
    for (const Id id : following)
        document.change(id, [&](Entity &entity) {
            auto &dimension = *entity.as<Dimension>();
            setMeasure(dimension, measureAt(document, document.spaceOf(id), dimension));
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
