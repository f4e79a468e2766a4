#include "document/paper.h"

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

void setStyle(const Document &document, Dimension &dimension, DimensionStyleId style) {
    const DimensionStyle *before = document.dimensionStyles().find(dimension.style);
    const DimensionStyle *now = document.dimensionStyles().find(style);
    dimension.style = style;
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

} // namespace engine
