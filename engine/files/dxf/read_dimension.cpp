// Dimensions and their styles.
#include "document/dimension_parts.h"
#include "files/dxf/reading.h"
#include "files/exchange/formatted_text.h"
#include "files/exchange/notes.h"

namespace engine::files::dxf {
namespace {

// Text style and arrows are references, up to R12 by name.
void setReference(DimensionValues &values, const Group &g, Reading &reading) {
    const auto name = [&] { return reading.name(toHandle(g.text)); };
    if (g.code == 340) values.style.textStyle = reading.textStyle(name());
    if (g.code == 342) values.style.arrowBlock = arrowFrom(reading.text(name()));
    if (g.code == 5 && reading.version < 1012 && !g.text.isEmpty())
        values.style.arrowBlock = arrowFrom(reading.text(g.text));
}

// One that writes its numbers otherwise than its style has a style of its own, which no list shows.
DimensionStyleId styleWith(const NumberLook &numbers, DimensionStyleId id, Reading &reading) {
    DimensionStyle own = reading.document().dimensionStyles()[id];
    numbers.keepIn(own.properties);
    own.id = {};
    own.hidden = true;
    const QString name = own.name;
    for (int number = 2;; ++number) {
        own.name = name + u'_' + QString::number(number);
        const DimensionStyle *known = reading.document().dimensionStyles().find(own.name);
        if (!known) return reading.loading().add(std::move(own));
        if (known->hidden && known->properties == own.properties) return known->id;
    }
}

} // namespace

void readDimensionStyle(const Object &o, Reading &reading) {
    DimensionValues values;
    values.style.name = reading.text(Groups(o).text(2));
    for (const Group &g : o.groups) {
        if (g.code != 70) values.set(g.code, g.number);
        if (g.code == 3) values.numbers.around = reading.text(g.text);
        setReference(values, g, reading);
    }
    values.style.properties = reading.properties(o);
    values.numbers.keepIn(values.style.properties);
    reading.dimensionValues[values.style.name.toCaseFolded()] = values;
    DimensionStyle style = values.scaled();
    restore(style);
    reading.add(std::move(style), Groups(o).text(2));
}

void readDimension(const Object &o, Reading &reading, Shapes &out) {
    const Groups g = o;
    const int kind = g.integer(70) & 7;
    if (kind > 5 || o.type != "DIMENSION") { // coordinates, arc lengths: as they were drawn
        if (const BlockId block = reading.block(g.text(2))) out.push_back(Insert{block, {}});
        if (kind > 5) reading.loading().note(Loading::Problem::Redrawn, QStringLiteral("DIMORDINATE"));
        return;
    }
    const QByteArray name = g.has(3) ? g.text(3) : QByteArray("STANDARD");
    Dimension dimension;
    dimension.kind = Dimension::Kind(kind);
    dimension.style = reading.dimensionStyle(name);
    DimensionDetails own;
    const Point line = g.point(10), text = g.point(11);
    switch (dimension.kind) {
    case Dimension::Linear:
    case Dimension::Aligned:
        dimension.first = g.point(13);
        dimension.second = g.point(14);
        dimension.line = line;
        if (kind == Dimension::Linear) dimension.rotation = g.angle(50);
        break;
    case Dimension::Angular:
        dimension.first = g.point(13);
        dimension.second = g.point(14);
        own.vertex = g.point(15);
        dimension.line = line;
        break;
    case Dimension::AngularLines:
        dimension.first = g.point(13);
        dimension.second = g.point(14);
        own.vertex = g.point(15);
        own.end = line;
        dimension.line = g.point(16);
        break;
    case Dimension::Radius:
        dimension.first = line;
        dimension.second = g.point(15);
        dimension.line = text;
        break;
    case Dimension::Diameter:
        dimension.first = midpoint(line, g.point(15));
        dimension.second = g.point(15);
        dimension.line = text;
        break;
    }
    own.text = withoutFormat(reading.text(g.text(1))).plain;
    if (own.text == u"<>") own.text.clear();
    if (g.integer(70) & 128) own.textAt = text;

    // What differs from the style stands among the extended data, as pairs of a variable's number and its value.
    if (!o.data.empty()) {
        DimensionValues values = reading.dimensionValues[reading.text(name).toCaseFolded()];
        const DimensionStyle style = values.scaled();
        const NumberLook numbers = values.numbers;
        bool inside = false;
        for (std::size_t i = 0; i + 1 < o.data.size(); ++i) {
            const Group &item = o.data[i];
            if (item.code == 1000) inside = item.text == "DSTYLE";
            if (item.code == 1002 && item.text == "}") inside = false;
            if (!inside || item.code != 1070) continue;
            Group value = o.data[++i];
            value.code = int(item.number);
            values.set(value.code, value.number);
            setReference(values, value, reading);
            if (value.code == 3) values.numbers.around = reading.text(value.text);
        }
        takeDifferences(style, values.scaled(), own);
        if (!(values.numbers == numbers)) dimension.style = styleWith(values.numbers, dimension.style, reading);
    }
    if (!(own == DimensionDetails())) dimension.own = std::move(own);
    out.push_back(std::move(dimension));
}

void readSheetMeasure(const Object &o, Dimension &dimension, Reading &reading) {
    if (dimension.kind == Dimension::Angular || dimension.kind == Dimension::AngularLines) return;
    const Groups g = o;
    double factor = reading.dimensionValues[reading.text(g.text(3)).toCaseFolded()].style.scaleFactor;
    for (std::size_t i = 0; i + 1 < o.data.size(); ++i)
        if (o.data[i].code == 1070 && o.data[i].number == 144 && o.data[i + 1].code == 1040)
            factor = o.data[i + 1].number;
    const double size = measurement(dimension), measured = g.real(42);
    double real = factor == 0 ? 1 : std::abs(factor);
    const auto differs = [](double a, double b) { return std::abs(a - b) > 1e-3 * std::abs(b); };
    if (size > 0 && measured > 0 && differs(measured, size) && differs(measured, size * real)) real *= measured / size;
    if (real != styleOf(reading.document(), dimension).scaleFactor)
        dimension.own.edit([real](DimensionDetails &own) { own.scaleFactor = real; });
}

} // namespace engine::files::dxf
