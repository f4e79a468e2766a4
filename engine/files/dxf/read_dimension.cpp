// Dimensions and their styles.
#include "document/dimension_parts.h"
#include "files/dxf/reading.h"
#include "files/exchange/formatted_text.h"
#include "files/exchange/notes.h"

namespace engine::files::dxf {
namespace {

// What stands around the number; text style and arrows, which are references, up to R12 by name.
void setText(DimensionValues &values, const Group &g, Reading &reading) {
    if (g.code == 3) {
        QString &around = values.numbers.around = withoutFormat(reading.text(g.text)).plain;
        if (around.endsWith(u'\n')) around.chop(1); // with nothing below the dimension line
    }
    // Called only for the codes below that hold a handle; other groups cost no search.
    const auto name = [&] { return reading.file.name(g.handle()); };
    if (g.code == 340) values.style.textStyle = reading.textStyle(name());
    if (g.code == 342) values.style.arrowBlock = arrowFrom(reading.text(name()));
    if (g.code == 5 && reading.file.version < 1012 && !g.text.isEmpty())
        values.style.arrowBlock = arrowFrom(reading.text(g.text));
}

} // namespace

DimensionValues readDimensionStyle(const Object &o, Reading &reading) {
    DimensionValues values;
    values.style.name = reading.text(Groups(o).text(2));
    for (const Group &g : o.groups) {
        // In a style record 70 holds flags of the record itself, not a variable of the style.
        if (g.code != 70) values.set(g.code, g.number);
        setText(values, g, reading);
    }
    values.style.properties = reading.properties(o);
    // Must follow the line above, which replaces all properties and would wipe out the numbers.
    values.numbers.storeIn(values.style.properties);
    return values;
}

void readDimension(const Object &o, Reading &reading, Shapes &out) {
    const Groups g = o;
    // The low three bits are the kind, higher ones are flags: 163 is 128 + 32 + 3, thus kind 3.
    const int kind = g.integer(70) & 7;
    // These are placed as an insert of the block that holds their drawn picture; without such a
    // block nothing is added.
    if (kind > 5 || o.type != "DIMENSION") { // coordinates, arc lengths: as they were drawn
        const BlockId block = reading.block(g.text(2));
        if (!block) return;
        out.push_back(Insert{block, {}});
        if (kind > 5) reading.messages.add(Loaded::Problem::Redrawn, QStringLiteral("DIMORDINATE"));
        return;
    }
    const QByteArray name = g.has(3) ? g.text(3) : QByteArray("STANDARD");
    Dimension dimension;
    dimension.kind = Dimension::Kind(kind);
    dimension.style = reading.dimensionStyle(name);
    DimensionDetails own;
    const Point line = g.point(10), text = g.point(11);
    dimension.first = g.point(13);
    dimension.second = g.point(14);
    dimension.line = line;
    if (kind == Dimension::Linear) dimension.rotation = g.angle(50);
    if (kind == Dimension::Angular || kind == Dimension::AngularLines) own.vertex = g.point(15);
    // For this kind 10 is the end of a measured line, and the place of the dimension line stands
    // in 16.
    if (kind == Dimension::AngularLines) {
        own.end = line;
        dimension.line = g.point(16);
    }
    if (kind == Dimension::Radius || kind == Dimension::Diameter) {
        dimension.second = g.point(15);
        // For a radius 10 is the centre. For a diameter 10 and 15 are opposite points, so (0, 0)
        // and (4, 0) give the centre (2, 0).
        dimension.first = kind == Dimension::Radius ? line : midpoint(line, dimension.second);
        dimension.line = text;
    }
    own.text = withoutFormat(reading.text(g.text(1))).plain;
    // "<>" stands for the measured number, so alone it means no text of its own.
    if (own.text == u"<>") own.text.clear();
    if (g.integer(70) & 128) own.textAt = text;

    // Values of its own stand among the extended data, as pairs of a variable's number and the value.
    if (!o.data.empty()) {
        // Begins with the values of the style and keeps a copy of them, so that afterwards only
        // what the pairs changed is stored with the dimension.
        DimensionValues values = reading.file.dimensionStyle(reading.text(name));
        const DimensionStyle style = values.scaled();
        const NumberLook numbers = values.numbers;
        bool inside = false;
        for (std::size_t i = 0; i + 1 < o.data.size(); ++i) {
            const Group &item = o.data[i];
            if (item.code == 1000) inside = item.text == "DSTYLE";
            if (item.code == 1002 && item.text == "}") inside = false;
            if (!inside || item.code != 1070) continue;
            // Takes the value along with its number, so that a value which is itself a 1070 isn't
            // read as the next variable. The pair 1070 = 40, 1040 = 2.5 sets variable 40 to 2.5,
            // just as a group 40 in a style would.
            Group value = o.data[++i];
            value.code = int(item.number);
            values.set(value.code, value.number);
            setText(values, value, reading);
        }
        copyDifferences(style, values.scaled(), own);
        if (!(values.numbers == numbers)) { // it has a style of its own, which no list shows
            // The copy gets no id, because it is added as a new style, and the dimension is then
            // pointed at it. The style that others share stays as it is.
            DimensionStyle hidden = reading[dimension.style];
            values.numbers.storeIn(hidden.properties);
            hidden.id = {};
            hidden.hidden = true;
            dimension.style = reading.missing.add(std::move(hidden));
        }
    }
    if (!(own == DimensionDetails())) dimension.own = std::move(own);
    out.push_back(std::move(dimension));
}

void readSheetMeasure(const Object &o, Dimension &dimension, const Reading &reading) {
    if (dimension.kind == Dimension::Angular || dimension.kind == Dimension::AngularLines) return;
    const Groups g = o;
    // The factor of the style holds unless the extended data has a value for variable 144; of
    // several the last counts.
    double factor = reading.file.dimensionStyle(reading.text(g.text(3))).style.scaleFactor;
    for (std::size_t i = 0; i + 1 < o.data.size(); ++i)
        if (o.data[i].code == 1070 && o.data[i].number == 144 && o.data[i + 1].code == 1040)
            factor = o.data[i + 1].number;
    const double size = measurement(dimension), measured = g.real(42);
    // A factor of 0 would make every number 0, so it counts as 1, and the sign is dropped.
    double real = factor == 0 ? 1 : std::abs(factor);
    const auto differs = [](double a, double b) { return std::abs(a - b) > 1e-3 * std::abs(b); };
    // Corrects only if the stored measure fits neither the drawn size nor that size times the
    // factor, within a thousandth. Size 10, factor 1 and measure 500 give 50; measure 10.005
    // changes nothing.
    if (size > 0 && measured > 0 && differs(measured, size) && differs(measured, size * real)) real *= measured / size;
    // On a sheet each dimension has a factor of its own: it follows the scale of its window, not the style.
    dimension.own.edit([real](DimensionDetails &own) { own.scaleFactor = real; });
}

} // namespace engine::files::dxf
