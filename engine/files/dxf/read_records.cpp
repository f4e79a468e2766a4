// Layers, line types, text styles, images, groups and layouts.
#include "files/dxf/others_codes.h"
#include "files/dxf/written_values.h"
#include "files/exchange/codes.h"
#include "files/exchange/true_color.h"
#include "render/printing.h"

#include <QFileInfo>
#include <QPageSize>
#include <QRegularExpression>

namespace engine::files::dxf {

Layer readLayer(const Object &o, Reading &reading) {
    const Groups g = o;
    Layer layer{.name = reading.text(g.text(2)), .properties = reading.properties(o)};
    // An exact colour goes into the layer's properties, which therefore have to be read before
    // this.
    layer.color = colorOf(g, 7, layer.properties);
    // A layer has nothing to take its colour from, so 0 (by block) and 256 (by layer) become 7.
    if (layer.color < 1 || layer.color > 255) layer.color = 7;
    const int flags = g.integer(70);
    layer.frozen = flags & 1;
    layer.locked = flags & 4;
    // The sign of the colour number is the switch: -3 is a layer of colour 3 that is off. Without
    // a number it counts as on.
    layer.off = g.integer(62, 7) < 0;
    // An empty name would come back as "by layer", which means nothing for a layer itself, so a
    // missing group is given a name here.
    layer.linetype = reading.linetype(g.has(6) ? g.text(6) : QByteArray("CONTINUOUS"));
    layer.weight = weightFrom(g.integer(370, -3));
    layer.properties.removeAll(printing::screenOnly); // others may have changed it
    if (!g.integer(290, 1)) layer.properties.add(printing::screenOnly, 1);
    return layer;
}

std::optional<Linetype> readLinetype(const Object &o, Reading &reading) {
    const Groups g = o;
    Linetype linetype{.name = reading.text(g.text(2)), .description = reading.text(g.text(3))};
    // Line types with a fixed code of ours need no record; Reading::linetype finds them by name.
    if (fixedLinetype(linetype.name)) return {};
    // A dash begins with its group 49, and the groups behind it, up to the next 49, belong to it.
    g.each(49, [&](const Groups &dash) {
        Linetype::Element element{.length = dash.real(49),
                                  .scale = dash.real(46, 1),
                                  .rotation = dash.angle(50),
                                  .offset = {dash.real(44), dash.real(45)}};
        // Only bit 2, a text within the line, is read further. Other elements keep just their
        // length, scale, rotation and offset.
        if (dash.integer(74) & 2) {
            element.text = reading.text(dash.text(9));
            element.style = reading.textStyle(reading.file.name(dash.handle(340)));
        }
        linetype.elements.push_back(std::move(element));
    });
    linetype.properties = reading.properties(o);
    return linetype;
}

std::optional<TextStyle> readTextStyle(const Object &o, Reading &reading) {
    const Groups g = o;
    if (g.integer(70) & 1) return {}; // a file of shapes
    TextStyle style{.name = reading.text(g.text(2))};
    style.height = g.real(40);
    style.widthFactor = g.real(41, 1);
    style.oblique = g.angle(50);
    // Our flags have the same bits as group 71, so a mask is enough.
    style.effects = std::uint8_t(g.integer(71) & (TextStyle::Mirrored | TextStyle::UpsideDown));
    // A family stands among the extended data, with its look; else there is only a file.
    const QString file = QFileInfo(reading.text(g.text(3)).replace(u'\\', u'/')).fileName();
    // The file's name comes first, without its folders; a family in the extended data replaces it
    // below.
    style.font = fontFrom(file);
    const Groups font = o.part("ACAD", 1001);
    const int look = font.integer(1071);
    if (const QString family = reading.text(font.text(1000)); !family.isEmpty()) style.font = family;
    style.look = std::uint8_t((look & 0x2000000 ? TextStyle::Bold : 0) | (look & 0x1000000 ? TextStyle::Italic : 0));
    style.properties = reading.properties(o);
    // The properties must be in place before this, and the values for storeOthersCodes are taken
    // from the style as it is afterwards.
    restore(style);
    storeOthersCodes(o, valuesOf(style), reading, style.properties);
    return style;
}

Image readImage(const Object &o, const Reading &reading) {
    const Groups g = o;
    const Point pixels = g.point(10);
    // Limited before the conversion, since a double beyond the range of int has no defined result:
    // 3e9 becomes 1000000, -5 becomes 0.
    const auto size = [](double x) { return int(std::clamp(x, 0., 1e6)); };
    return {.name = reading.text(g.text(1)), .width = size(pixels.x), .height = size(pixels.y)};
}

// The origin of a paper layout is the corner of the printable area: the sheet is larger by the margins.
static void showSheet(PrintSettings &print) {
    // Drawing units for one mm of paper. At 1, a landscape A4 with margins of 5 left and 10 below
    // gives a window from (-5,-10) to (292,200).
    const double units = print.drawingUnits / print.paperMm;
    const QSizeF paper = print.landscape ? print.paperSize.transposed() : print.paperSize;
    print.windowFrom = Point{print.left, print.bottom} * -units;
    print.windowTo = print.windowFrom + Point{paper.width(), paper.height()} * units;
    // The window now includes the margins, which would otherwise count twice; extents, fit and
    // centring would override the window.
    print.left = print.top = print.right = print.bottom = 0;
    print.extents = print.fit = print.centred = false;
}

std::optional<View> sheetView(const Groups &g, double height) {
    const double twist = g.angle(51);
    if (!(height > 0)) return {};
    // The centre is turned back and added to the target just as readViewport does it.
    return View{g.point(17) + Transform::rotate({}, -twist)(g.point(12)), height, normalAngle(twist)};
}

Layout readLayout(const Object &o, const Reading &reading) {
    // The two parts use the same codes for different things, 71 and 1 among them, so each is
    // searched on its own.
    const Groups plot = o.part("AcDbPlotSettings"), own = o.part("AcDbLayout");
    Layout layout{.name = reading.text(own.text(1))};
    if (own.integer(71) > 0) layout.background = 0xFFFFFF; // paper
    PrintSettings &print = layout.print;
    const double unit = plot.integer(72, 1) == 0 ? 25.4 : 1; // of the paper, in mm
    const int flags = plot.integer(70), turned = plot.integer(73), area = plot.integer(74);
    // Both numbers must be above 0, for showSheet divides by paperMm; otherwise the usual scale
    // stays.
    if (plot.real(142) > 0 && plot.real(143) > 0) {
        print.paperMm = plot.real(142) * unit;
        print.drawingUnits = plot.real(143);
    }
    print.windowFrom = {plot.real(48), plot.real(49)};
    print.windowTo = {plot.real(140), plot.real(141)};
    // The file has the margins of the paper as it leaves the printer, though the drawing may be turned on it.
    const double edges[] = {plot.real(40), plot.real(41), plot.real(42), plot.real(43)};
    // The file's order is left, bottom, right, top. Each quarter turn shifts it by one: turned
    // once, our left margin is the paper's bottom one and our top margin its left one.
    double *const margins[] = {&print.left, &print.bottom, &print.right, &print.top};
    for (int i = 0; i < 4; ++i)
        *margins[i] = edges[(i + (turned & 3)) % 4];
    print.extents = area == 1;
    print.centred = flags & 4;
    // Group 75 counts only when flag 16 says that a standard scale is in use.
    print.fit = flags & 16 && plot.integer(75) == 0; // the first of the standard scales
    if (plot.real(44) > 0 && plot.real(45) > 0) {
        print.paperSize = QSizeF(plot.real(44), plot.real(45));
        // A quarter turn swaps the sides: paper of 297 x 210 is landscape unturned and upright
        // when turned once. This has to be settled before the next line stores the paper upright.
        print.landscape = (print.paperSize.width() > print.paperSize.height()) != (turned % 2 == 1);
        if (print.paperSize.width() > print.paperSize.height()) print.paperSize.transpose();
    }
    // Needs the scale, the margins, the paper and its direction, so it stays behind all of them.
    // Flag 1024 marks the model's own settings, which keep their window.
    if (!(flags & 1024)) showSheet(print);
    static const QRegularExpression series("[AB][0-9]");
    // The name is sought in three steps: a series such as A4 within the file's own name, then a
    // standard size close to the measures, then the measures themselves, as in "200 x 500 mm".
    const QPageSize known(print.paperSize, QPageSize::Millimeter, {}, QPageSize::FuzzyMatch);
    if (const auto name = series.match(reading.text(plot.text(4))); name.hasMatch())
        print.paper = name.captured();
    else if (known.id() != QPageSize::Custom)
        print.paper = known.name();
    else
        print.paper =
            QString("%1 x %2 mm").arg(print.paperSize.width(), 0, 'f', 0).arg(print.paperSize.height(), 0, 'f', 0);
    print.printer = reading.text(plot.text(2));
    // This name stands for no printer at all.
    if (print.printer.startsWith(QLatin1String("none_device"), Qt::CaseInsensitive)) print.printer.clear();
    layout.properties = reading.properties(o);
    restore(layout);
    // Group 7 decides alone: a plot style among the properties read above would otherwise stand
    // beside it or outlive its removal.
    layout.properties.removeAll(plotStyles);
    if (const QString file = reading.text(plot.text(7)); !file.isEmpty()) layout.properties.add(plotStyles, file);
    storeOthersCodes(o, valuesOf(layout, own.integer(71) <= 0), reading, layout.properties);
    return layout;
}

EntityGroup readGroup(const Object &o, const Reading &reading) {
    const Groups g = o.part("AcDbGroup");
    EntityGroup group{.description = reading.text(g.text(300)), .selectable = g.integer(71, 1) != 0};
    // Members keep the order of the file, and their handles are not looked up, so one may name an
    // entity that the drawing lacks.
    for (const Group &part : g)
        if (part.code == 340) group.members.push_back(Id{part.handle()});
    return group;
}

Color colorOf(const Groups &object, int usual, Properties &keeper) {
    const Color beside = colorFrom(object.integer(62, usual));
    if (!object.has(420)) return beside;
    // The file's exact colour replaces one kept earlier. Without group 420 the function has
    // returned already, and the keeper is left as it was.
    keeper.removeAll(exactColor);
    // The lower 24 bits are red, green and blue.
    return storeExact({std::uint32_t(object.real(420)) & 0xFFFFFF, beside}, keeper);
}

} // namespace engine::files::dxf
