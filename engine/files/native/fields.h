// What each struct is stored as, in both directions: a field's number, its member, and the value that is left out.
// A number once given keeps its meaning for ever; what is new takes a new one. format.md describes the same to others.
#pragma once

#include "files/native/wire.h"

namespace engine::files::native {

// ---- Parts of entities and records
template <class A>
void fields(A &a, Property &v) {
    a(1, v.tag);
    a(2, v.type, Property::Text);
    a.alternatives(3, v.value);
}
template <class A>
void fields(A &a, Fill &v) {
    a(1, v.kind);
    a(2, v.color);
    a(3, v.second);
    a(4, v.name);
    a(5, v.angle);
    a(6, v.scale, 1);
    a(7, v.outline, true);
    a(8, v.mask);
}
template <class A>
void fields(A &a, Vertex &v) {
    a(1, v.at);
    a(2, v.bulge);
    a(3, v.startWidth);
    a(4, v.endWidth);
}
template <class A>
void fields(A &a, Extras &v) {
    a(1, v.properties.items);
    a(2, v.thickness);
    a(3, v.hyperlink);
}

// ---- Shapes
template <class A>
void fields(A &a, Line &v) {
    a(1, v.start);
    a(2, v.end);
}
template <class A>
void fields(A &a, Arc &v) {
    a(1, v.centre);
    a(2, v.radius);
    a(3, v.start);
    a(4, v.end);
    a(5, v.fill);
}
template <class A>
void fields(A &a, Circle &v) {
    a(1, v.centre);
    a(2, v.radius);
    a(3, v.fill);
}
template <class A>
void fields(A &a, Ellipse &v) {
    a(1, v.centre);
    a(2, v.major);
    a(3, v.minor);
    a(4, v.rotation);
    a(5, v.start);
    a(6, v.end, 2 * pi);
    a(7, v.fill);
}
template <class A>
void fields(A &a, Polyline &v) {
    a(1, v.vertices);
    a(2, v.closed);
    a(3, v.smooth);
    a(4, v.fill);
}
template <class A>
void fields(A &a, Rectangle &v) {
    a(1, v.corner);
    a(2, v.width);
    a(3, v.height);
    a(4, v.rotation);
    a(5, v.fill);
}
template <class A>
void fields(A &a, Text &v) {
    a(1, v.string);
    a(2, v.position);
    a(3, v.height);
    a(4, v.rotation);
    a(5, v.widthFactor, 1);
    a(6, v.fixedHeight);
    a(7, v.style);
    a(8, v.horizontal, HAlign::Left);
    a(9, v.vertical, VAlign::Baseline);
}
template <class A>
void fields(A &a, LetterLook &v) {
    a(1, v.from);
    a(2, v.height, 1);
    a(3, v.widthFactor);
    a(4, v.color);
    a(5, v.look);
    a(6, v.font);
}
template <class A>
void fields(A &a, std::vector<LetterLook> &v) {
    a(1, v);
}
template <class A>
void fields(A &a, MultilineText &v) {
    a(1, v.text);
    a(2, v.width);
    a(3, v.lineSpacing, 1);
    a(4, v.looks);
}
template <class A>
void fields(A &a, ArcText &v) {
    a(1, v.string);
    a(2, v.centre);
    a(3, v.radius);
    a(4, v.start);
    a(5, v.end);
    a(6, v.height);
    a(7, v.style);
}
template <class A>
void fields(A &a, Attribute &v) {
    a(1, v.tag);
    a(2, v.prompt);
    a(3, v.text);
    a(4, v.layer);
    a(5, v.color);
    a(6, v.hidden);
}
template <class A>
void fields(A &a, Insert &v) {
    a(1, v.block);
    a(2, v.position);
    a(3, v.xScale, 1);
    a(4, v.yScale, 1);
    a(5, v.rotation);
    a(6, v.attributes);
}
template <class A>
void fields(A &a, AttributeDefinition &v) {
    a(1, v.attribute);
}
template <class A>
void fields(A &a, DimensionDetails &v) {
    a(1, v.textHeight);
    a(2, v.arrowSize);
    a(3, v.textGap);
    a(4, v.scaleFactor);
    a(5, v.extensionBeyond);
    a(6, v.extensionOffset);
    a(7, v.textColor);
    a(8, v.lineColor);
    a(9, v.extensionColor);
    a(10, v.precision);
    a(11, v.arrowBlock);
    a(12, v.textStyle);
    a(13, v.text);
    a(14, v.textAt);
    a(15, v.vertex);
    a(16, v.end);
}
template <class A>
void fields(A &a, Dimension &v) {
    a(1, v.kind);
    a(2, v.style);
    a(3, v.first);
    a(4, v.second);
    a(5, v.line);
    a(6, v.rotation);
    a(7, v.own);
}
template <class A>
void fields(A &a, Loop &v) {
    a(1, v.vertices);
    a(2, v.cutOut);
    a(3, v.smooth);
}
template <class A>
void fields(A &a, Hatch &v) {
    a(1, v.loops);
    a(2, v.fill);
}
template <class A>
void fields(A &a, ImageReference &v) {
    a(1, v.image);
    a(2, v.position);
    a(3, v.width);
    a(4, v.rotation);
    a(5, v.clip);
}
template <class A>
void fields(A &a, PointMark &v) {
    a(1, v.position);
    a(2, v.fixedSize);
}
template <class A>
void fields(A &a, Viewport &v) {
    a(1, v.centre);
    a(2, v.width);
    a(3, v.height);
    a(4, v.viewCentre);
    a(5, v.scale, 1);
    a(6, v.rotation);
    a(7, v.outline);
    a(8, v.frozen);
}
template <class A>
void fields(A &a, std::vector<LayerId> &v) {
    a(1, v);
}
template <class A>
void fields(A &a, std::vector<Point> &v) {
    a(1, v);
}
template <class A>
void fields(A &a, Foreign &v) {
    a(1, v.type);
    a(2, v.lines);
    a(3, v.data);
}

// The shape's field is 16 + its kind. Without one that this version knows, the entity can't be shown: false.
template <class A>
bool fields(A &a, Entity &v) {
    LinetypeRef linetype{v.linetype};
    a(1, v.id);
    a(2, v.layer);
    a(3, linetype, LinetypeRef{linetypeByLayer});
    a(4, v.linetypeScale, 1);
    a(5, v.weight, weightByLayer);
    a(6, v.color);
    a(7, v.extras);
    v.linetype = linetype.code;
    return a.alternatives(16, v.shape);
}

// ---- Records. Their ids are not stored: references are places in the table.
template <class A>
void fields(A &a, TextStyle &v) {
    a(1, v.name);
    a(2, v.font);
    a(3, v.height);
    a(4, v.widthFactor, 1);
    a(5, v.oblique);
    a(6, v.look);
    a(7, v.effects);
    a(8, v.properties.items);
}
template <class A>
void fields(A &a, Linetype::Element &v) {
    a(1, v.length);
    a(2, v.text);
    a(3, v.style);
    a(4, v.scale, 1);
    a(5, v.rotation);
    a(6, v.offset);
}
template <class A>
void fields(A &a, Linetype &v) {
    a(1, v.name);
    a(2, v.description);
    a(3, v.elements);
    a(4, v.properties.items);
}
template <class A>
void fields(A &a, Layer &v) {
    LinetypeRef linetype{v.linetype};
    a(1, v.name);
    a(2, v.color, 7);
    a(3, linetype);
    a(4, v.weight, weightByLayer);
    a(5, v.frozen);
    a(6, v.locked);
    a(7, v.off);
    a(8, v.properties.items);
    v.linetype = linetype.code;
}
template <class A>
void fields(A &a, DimensionStyle &v) {
    a(1, v.name);
    a(2, v.extensionLines, true);
    a(3, v.dimensionLine, true);
    a(4, v.extensionColor, colorByBlock);
    a(5, v.lineColor, colorByBlock);
    a(6, v.textColor, colorByBlock);
    a(7, v.extensionBeyond);
    a(8, v.extensionOffset);
    a(9, v.arrowBlock);
    a(10, v.arrowSize);
    a(11, v.textStyle);
    a(12, v.textHeight);
    a(13, v.textGap);
    a(14, v.textHorizontal);
    a(15, v.textAbove, true);
    a(16, v.linearUnit, DimensionStyle::Decimal);
    a(17, v.angularUnit, DimensionStyle::Degrees);
    a(18, v.linearPrecision);
    a(19, v.angularPrecision);
    a(20, v.scaleFactor, 1);
    a(21, v.minimumThickness);
    a(22, v.hidden);
    a(23, v.properties.items);
}
template <class A>
void fields(A &a, HatchPattern::Row &v) {
    a(1, v.angle);
    a(2, v.origin);
    a(3, v.step);
    a(4, v.dashes);
}
template <class A>
void fields(A &a, HatchPattern &v) {
    a(1, v.name);
    a(2, v.description);
    a(3, v.rows);
    a(4, v.properties.items);
}
template <class A>
void fields(A &a, Image &v) {
    a(1, v.name);
    a(2, v.width);
    a(3, v.height);
    a(4, v.properties.items);
}
template <class A>
void fields(A &a, Block &v) {
    a(1, v.name);
    a(2, v.base);
    a(3, v.file);
    a(4, v.properties.items);
}
template <class A>
void fields(A &a, Pens &v) {
    a(1, v.width);
    a(2, v.color);
}
template <class A>
void fields(A &a, PrintSettings &v) {
    a(1, v.paperMm, 1);
    a(2, v.drawingUnits, 1);
    a(3, v.windowFrom);
    a(4, v.windowTo);
    a(5, v.left);
    a(6, v.top);
    a(7, v.right);
    a(8, v.bottom);
    a(9, v.landscape);
    a(10, v.extents);
    a(11, v.fit);
    a(12, v.centred);
    a(13, v.blackAndWhite);
    a(14, v.paper);
    a(15, v.paperSize.rwidth());
    a(16, v.paperSize.rheight());
    a(17, v.printer);
    a(18, v.copies, 1);
    a(19, v.pens);
}
template <class A>
void fields(A &a, Layout &v) {
    a(1, v.name);
    a(2, v.background);
    a(3, v.print);
    a(4, v.properties.items);
}

// ---- The drawing's own values
template <class A>
void fields(A &a, View &v) {
    a(1, v.centre);
    a(2, v.height);
    a(3, v.rotation);
}
template <class A>
void fields(A &a, Current &v) {
    LinetypeRef linetype{v.linetype};
    a(1, v.layer);
    a(2, v.color);
    a(3, linetype, LinetypeRef{linetypeByLayer});
    a(4, v.weight, weightByLayer);
    a(5, v.textStyle);
    a(6, v.textHeight);
    a(7, v.horizontal, HAlign::Left);
    a(8, v.vertical, VAlign::Baseline);
    a(9, v.dimensionStyle);
    v.linetype = linetype.code;
}
template <class A>
void fields(A &a, Settings &v) {
    std::optional<Point> gridFrom, gridTo; // absent: no limits
    if (!v.gridLimits.empty()) {
        gridFrom = v.gridLimits.min;
        gridTo = v.gridLimits.max;
    }
    a(1, v.snaps);
    a(2, v.ortho);
    a(3, v.orthoAngle);
    a(4, v.gridShown);
    a(5, v.gridSnap);
    a(6, v.gridX);
    a(7, v.gridY);
    a(8, v.gridBase);
    a(9, gridFrom);
    a(10, gridTo);
    a(11, v.pointMode);
    a(12, v.pointSize);
    a(13, v.linetypeScale, 1);
    a(14, v.lastPoint);
    a(15, v.masks, true);
    a(16, v.displayUnits);
    a(17, v.realUnits);
    a(18, v.palette);
    v.gridLimits = gridFrom && gridTo ? Box(*gridFrom, *gridTo) : Box();
}

} // namespace engine::files::native
