// Dimensions, with a block that shows others what they look like.
#include "document/dimension_parts.h"
#include "files/dxf/writing.h"
#include "files/exchange/codes.h"
#include "files/exchange/dimension_values.h"

namespace engine::files::dxf {
namespace {

// Values that differ from the style, as pairs of a variable's number and the value.
void addOwnValues(const Dimension &dimension, Object &o, Writing &writing) {
    const DimensionDetails &own = *dimension.own;
    // Own sizes are divided by this scale before they are written: with a scale of 2, an own size
    // of 5 goes out as 2.5.
    const double scale = writing.records.scaleOf(dimension.style);
    std::vector<Group> values;
    // A pair has to stay together and in this order, since only the number in front tells a reader
    // which variable the value belongs to.
    const auto add = [&](int variable, Group value) {
        values.push_back({1070, double(variable)});
        values.push_back(std::move(value));
    };
    for (const auto &size : ownSizes)
        if (const auto &value = own.*size.inDimension) add(size.number, {1040, *value / scale});
    for (const auto &color : ownColors)
        if (const auto &value = own.*color.inDimension) add(color.number, {1070, double(colorTo(*value))});
    if (own.scaleFactor) add(144, {1040, *own.scaleFactor});
    if (own.precision) add(271, {1070, double(*own.precision)});
    if (own.linearUnit) add(277, {1070, double(*own.linearUnit)});
    // A handle goes in as a double here, which holds whole numbers exactly up to 2^53.
    if (own.arrowBlock) add(342, {1005, double(writing.records.arrow(*own.arrowBlock))});
    if (own.textStyle) add(340, {1005, double(writing.of(*own.textStyle).handle)});
    // Leaving before the application is added keeps an empty DSTYLE list out of the object.
    if (values.empty()) return;
    writing.addApplication(o, "ACAD");
    o.data.push_back({1000, 0, "DSTYLE"});
    o.data.push_back({1002, 0, "{"});
    o.data.insert(o.data.end(), values.begin(), values.end());
    o.data.push_back({1002, 0, "}"});
}

} // namespace

void write(const Dimension &dimension, Object &o, Parts &, const Entity &entity, Writing &writing) {
    const DimensionDetails &own = *dimension.own;
    std::vector<Entity> parts = dimensionParts(writing.document, entity);
    Point text = own.textAt.value_or(dimension.line);
    // The text sits where dimensionParts() put it, unless the dimension has a place of its own. If
    // there are several texts the last one counts, and without one the point stays at
    // dimension.line. This has to happen before the parts are moved away below.
    for (const Entity &part : parts)
        if (const Text *shown = part.as<Text>(); shown && !own.textAt) text = shown->position;
    QString name = "*D" + QString::number(entity.id.value);
    while (writing.document.blocks().find(name))
        name += u'0';
    const Reference block{name.toLatin1(), writing.fresh()};
    // The dimension only refers to the block by this name and handle; its content waits in the
    // list under the same reference.
    writing.dimensionBlocks.push_back({block, std::move(parts)});

    // The place of the text is all that says where the line of a round dimension ends.
    const bool round = dimension.kind == Dimension::Radius || dimension.kind == Dimension::Diameter;
    const Point centre = dimension.first, on = dimension.second;
    // A diameter is defined by the point opposite to the second one: with the centre at 0,0 and
    // that point at 5,0 it is -5,0. Between two lines the end of the second line goes here, and
    // dimension.line moves to code 16 below.
    Point defining = dimension.line;
    if (dimension.kind == Dimension::Radius) defining = centre;
    if (dimension.kind == Dimension::Diameter) defining = centre + (centre - on);
    if (dimension.kind == Dimension::AngularLines) defining = own.end;
    o.type = "DIMENSION";
    o.add(100, "AcDbDimension");
    o.add(2, block);
    o.add(10, defining);
    o.add(11, round && !own.textAt ? dimension.line : text);
    // The number of the kind goes into the file as it is, so the values of the enum must not
    // change. A kind of 3 gives 35, and 163 if the text has its own place.
    o.add(70, int(dimension.kind) + 32 + (own.textAt ? 128 : 0));
    if (!own.text.isEmpty()) o.add(1, encoded(own.text));
    o.add(71, 5);
    o.add(42, measurement(dimension));
    o.add(3, writing.of(dimension.style));
    switch (dimension.kind) {
    case Dimension::Linear:
    case Dimension::Aligned:
        o.add(100, "AcDbAlignedDimension");
        o.add(13, dimension.first);
        o.add(14, dimension.second);
        // A linear dimension is an aligned one with an angle and a second class after it.
        if (dimension.kind == Dimension::Linear) {
            o.addAngle(50, dimension.rotation);
            o.add(100, "AcDbRotatedDimension");
        }
        break;
    case Dimension::Radius:
    case Dimension::Diameter:
        o.add(100, dimension.kind == Dimension::Radius ? "AcDbRadialDimension" : "AcDbDiametricDimension");
        o.add(15, on);
        o.add(40, 0.);
        break;
    case Dimension::Angular:
    case Dimension::AngularLines:
        o.add(100, dimension.kind == Dimension::Angular ? "AcDb3PointAngularDimension" : "AcDb2LineAngularDimension");
        o.add(13, dimension.first);
        o.add(14, dimension.second);
        o.add(15, own.vertex);
        if (dimension.kind == Dimension::AngularLines) o.add(16, dimension.line);
        break;
    }
    addOwnValues(dimension, o, writing);
}

} // namespace engine::files::dxf
