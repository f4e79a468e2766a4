/*
 * Lists the groups of styles, layouts, viewports and texts, without the handles and names that
 * others add. Each valuesOf() begins an object with its type and first class name and then adds
 * codes in the order of the format. That order matters: a code such as 1 or 70 can come back
 * behind a later class name with another meaning. Values are turned into DXF numbers on the way,
 * mostly by the functions of codes.h.
 */
#include "files/dxf/written_values.h"

#include "document/number_look.h"
#include "files/code_pages.h"
#include "files/exchange/codes.h"
#include "files/exchange/formatted_text.h"
#include "files/exchange/true_color.h"

namespace engine::files::dxf {
namespace {

Object begun(const char *type, const char *subclass) {
    Object o{type, {}, {}};
    o.add(100, subclass);
    return o;
}

} // namespace

// The carets must be put in before the conversion, which works on bytes and ends the QString.
QByteArray encoded(const QString &text) {
    return toCodePage(withCarets(text), 1252);
}

Object valuesOf(const TextStyle &style) {
    Object o = begun("STYLE", "AcDbTextStyleTableRecord");
    o.add({{70, 0}, {40, style.height}, {41, style.widthFactor}});
    o.addAngle(50, style.oblique);
    o.add(71, style.effects);
    o.add(3, encoded(fontTo(style.font)));
    o.add(4, "");
    // Group 3 has room for a file name alone, so the family and its bold and italic bits go into
    // extended data. Bold and italic together give 0x3000000. A .shx font is its own file and
    // needs none of this.
    if (!style.font.endsWith(u".shx", Qt::CaseInsensitive)) {
        const int look =
            (style.look & TextStyle::Bold ? 0x2000000 : 0) | (style.look & TextStyle::Italic ? 0x1000000 : 0);
        o.data = {{1001, 0, "ACAD"}, {1000, 0, encoded(style.font)}, {1071, double(look)}};
    }
    return o;
}

Object valuesOf(const DimensionStyle &s) {
    const NumberLook look = NumberLook::in(s.properties);
    Object o = begun("DIMSTYLE", "AcDbDimStyleTableRecord");
    o.add(70, 0);
    o.add(3, encoded(look.around));
    o.add({{40, 1}, {41, s.arrowSize}, {42, s.extensionOffset}});
    // A text height of 2 gives 3.
    o.add(43, 1.5 * s.textHeight); // between lines that begin at one point
    o.add({{44, s.extensionBeyond}, {45, look.rounding}, {140, s.textHeight}});
    o.add(141, s.textHeight); // the mark of a centre
    o.add({{144, s.scaleFactor}, {147, s.textGap}});
    // 75 and 76 suppress the two extension lines, hence the negation; one flag of ours serves
    // both. 281 and 282 do the same for the halves of the dimension line.
    o.add({{73, s.textHorizontal}, {74, s.textHorizontal}, {75, !s.extensionLines}, {76, !s.extensionLines}});
    o.add({{77, s.textAbove}, {176, colorTo(s.lineColor)}, {177, colorTo(s.extensionColor)}});
    o.add({{178, colorTo(s.textColor)}, {179, s.angularPrecision}, {271, s.linearPrecision}});
    o.add({{275, s.angularUnit}, {277, s.linearUnit}, {281, !s.dimensionLine}, {282, !s.dimensionLine}});
    // 79 has its bits two places lower than ours: 12 becomes 3. DimensionValues::set() moves them
    // up again.
    o.add({{78, look.hiddenZeros}, {79, look.hiddenInAngles / 4}, {278, look.decimalSign}, {172, 1}});
    return o;
}

Object valuesOf(const Layout &layout, bool isModel) {
    const PrintSettings &print = layout.print;
    const Property *const styles = layout.properties.find(plotStyles);
    Object o = begun("LAYOUT", "AcDbPlotSettings");
    o.add(1, "");
    o.add(2, print.printer.isEmpty() ? QByteArray("none_device") : encoded(print.printer));
    o.add(4, encoded(print.paper));
    o.add(6, "");
    // In the order left, bottom, right, top, which is that of 40 to 43 for an upright sheet.
    double own[] = {print.left, print.bottom, print.right, print.top}, edges[4];
    if (!isModel) { // others count from the two margins on
        own[0] = -print.windowFrom.x * print.paperMm / print.drawingUnits;
        own[1] = -print.windowFrom.y * print.paperMm / print.drawingUnits;
    }
    // Landscape moves each margin on by one place: 40 gets the top, 41 the left, 42 the bottom and
    // 43 the right one. The remainder brings the top, index 3, round to 0.
    for (int i = 0; i < 4; ++i) // those of the paper as it leaves the printer
        edges[(i + int(print.landscape)) % 4] = own[i];
    o.add({{40, edges[0]}, {41, edges[1]}, {42, edges[2]}, {43, edges[3]}});
    o.add({{44, print.paperSize.width()}, {45, print.paperSize.height()}, {46, 0}, {47, 0}});
    o.add({{48, print.windowFrom.x}, {49, print.windowFrom.y}, {140, print.windowTo.x}, {141, print.windowTo.y}});
    o.add({{142, print.paperMm}, {143, print.drawingUnits}});
    // A centred model that isn't fitted gives 1024 + 4 + 128 + 32 = 1188.
    o.add(70, (isModel ? 1024 : 0) | (print.centred ? 4 : 0) | (print.fit ? 16 : 0) | 128 | 32);
    o.add(72, 1);
    o.add(73, int(print.landscape));
    // The later line wins. A sheet gets 5; the model gets 4, or 5 if its window is empty, and
    // extents replace either with 1.
    int area = 4;                                                 // the window
    if (!isModel || print.windowFrom == print.windowTo) area = 5; // the layout
    if (isModel && print.extents) area = 1;
    o.add(74, area);
    o.add(7, styles ? encoded(styles->text()) : QByteArray());
    o.add(75, print.fit ? 0 : 16);
    // At 1 mm for 50 units this is 0.02; without units it is 1, which avoids a division by zero.
    o.add(147, print.drawingUnits != 0 ? print.paperMm / print.drawingUnits : 1);
    o.add({{148, 0}, {149, 0}});
    // What follows belongs to the layout itself: 1 is now its name and 70 its own flags, no longer
    // those of the plot settings.
    o.add(100, "AcDbLayout");
    o.add(1, isModel ? QByteArray("Model") : encoded(layout.name));
    o.add(70, 1);
    o.addFlat(10, {});
    o.addFlat(11, {print.paperSize.width(), print.paperSize.height()});
    o.add(12, Point());
    o.add(14, Point());
    o.add(15, Point());
    o.add(146, 0.);
    o.add(13, Point());
    o.add(16, Point{1, 0, 0});
    o.add(17, Point{0, 1, 0});
    o.add(76, 0);
    return o;
}

Object valuesOf(const Viewport &viewport) {
    Object o = begun("VIEWPORT", "AcDbViewport");
    o.add(10, viewport.centre);
    o.add({{40, viewport.width}, {41, viewport.height}, {68, 1}});
    // The centre is turned by the same angle that goes out in 51, because DXF gives it in the axes
    // of the turned view.
    o.addFlat(12, Transform::rotate({}, viewport.rotation)(viewport.viewCentre));
    o.addFlat(13, {});
    o.addFlat(14, {10, 10});
    o.addFlat(15, {10, 10});
    o.add(16, Point{0, 0, 1});
    o.add(17, Point());
    // 45 is the height of the view in drawing units: 200 on the sheet at a scale of 0.02 shows
    // 10000.
    o.add({{42, 50}, {43, 0}, {44, 0}, {45, viewport.height / viewport.scale}, {50, 0}});
    o.addAngle(51, viewport.rotation);
    o.add({{72, 100}, {90, 0x8020 | (viewport.outline ? 0x10000 : 0)}});
    o.add(1, "");
    o.add({{281, 0}, {71, 1}, {74, 0}});
    o.add(110, Point());
    o.add(111, Point{1, 0, 0});
    o.add(112, Point{0, 1, 0});
    o.add({{79, 0}, {146, 0}});
    return o;
}

Object valuesOf(const Text &text) {
    const auto [horizontal, vertical] = alignmentTo({text.horizontal, text.vertical});
    Object o = begun("TEXT", "AcDbText");
    o.add(10, text.position);
    o.add(40, text.height);
    o.add(1, encoded(text.string));
    if (text.rotation != 0) o.addAngle(50, text.rotation);
    if (text.widthFactor != 1) o.add(41, double(text.widthFactor));
    // Text at the left on the base line needs no second point. If either number differs from 0,
    // both 72 and 11 are written, even when 72 is 0. The vertical number is left to the caller, as
    // its code depends on the entity.
    if (horizontal == 0 && vertical == 0) return o;
    o.add(72, horizontal);
    o.add(11, text.position);
    return o;
}

} // namespace engine::files::dxf
