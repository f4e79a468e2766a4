// What each struct is stored as, in both directions: a field's number, its member, and the value that is left out.
// The first line of each takes the struct apart, so that a member which is not named here does not compile.
// A number keeps its meaning for ever; new fields take new numbers. format.md describes the same to others.
#pragma once

#include "files/native/wire.h"

namespace engine::files::native {

// ---- Parts of entities and records
template <class A>
void fields(A &a, Of<A, Property> &v) {
    auto &[tag, type, value] = v;
    // The tag passes through a QString: copied out for the Writer, put back only for the Reader,
    // since v is const when writing.
    QString name = *tag;
    a(1, name);
    if constexpr (reads<A>) tag = name;
    a(2, type, Property::Text);
    // The number is 3 plus the place in the variant, so this has to stay last, and the order of
    // the alternatives is part of the format.
    a.alternatives(3, value);
}
template <class A>
void fields(A &a, Of<A, Fill> &v) {
    auto &[kind, color, second, name, angle, scale, outline, mask] = v;
    a(1, kind);
    a(2, color);
    a(3, second);
    a(4, name);
    a(5, angle);
    // A fallback belongs to the format: it is not written, so changing the 1 here would change
    // what existing files mean.
    a(6, scale, 1);
    a(7, outline, true);
    a(8, mask);
}
template <class A>
void fields(A &a, Of<A, Vertex> &v) {
    // All four may be left out. The vertex still counts in its list, as a field of length 0, since
    // a list writes each of its elements.
    auto &[at, bulge, startWidth, endWidth] = v;
    a(1, at);
    a(2, bulge);
    a(3, startWidth);
    a(4, endWidth);
}
template <class A>
void fields(A &a, Of<A, Properties> &v) {
    auto &[items] = v;
    a(1, items);
    if constexpr (reads<A>) { // in older files these were none
        double thickness;
        QString hyperlink;
        // Only read, never written: what fields 2 and 3 hold becomes items, and the next saving
        // stores it in field 1.
        a(2, thickness);
        a(3, hyperlink);
        // Absent fields come as 0 and as an empty string, and then add no item.
        if (thickness != 0) v.add(thicknessTag, thickness);
        if (!hyperlink.isEmpty()) v.add(hyperlinkTag, hyperlink);
    }
}

// ---- Shapes
template <class A>
void fields(A &a, Of<A, Line> &v) {
    auto &[start, end] = v;
    a(1, start);
    a(2, end);
}
template <class A>
void fields(A &a, Of<A, Arc> &v) {
    // These names are bound by position: two members of one type swapped in the struct would still
    // compile here and change places in the file.
    auto &[centre, radius, start, end, fill] = v;
    a(1, centre);
    a(2, radius);
    a(3, start);
    a(4, end);
    a(5, fill);
}
template <class A>
void fields(A &a, Of<A, Circle> &v) {
    auto &[centre, radius, fill] = v;
    a(1, centre);
    a(2, radius);
    a(3, fill);
}
template <class A>
void fields(A &a, Of<A, Ellipse> &v) {
    auto &[centre, major, minor, rotation, start, end, fill] = v;
    a(1, centre);
    a(2, major);
    a(3, minor);
    a(4, rotation);
    a(5, start);
    // A full ellipse leaves out both angles, start at 0 and end at exactly 2 * pi. Any other end
    // is stored, also 0.
    a(6, end, 2 * pi);
    a(7, fill);
}
template <class A>
void fields(A &a, Of<A, Polyline> &v) {
    auto &[vertices, closed, smooth, fill] = v;
    // One field 1 for each vertex, in their order; the Reader collects them until another number
    // comes.
    a(1, vertices);
    a(2, closed);
    a(3, smooth);
    a(4, fill);
}
template <class A>
void fields(A &a, Of<A, Rectangle> &v) {
    auto &[corner, width, height, rotation, fill] = v;
    a(1, corner);
    a(2, width);
    a(3, height);
    a(4, rotation);
    a(5, fill);
}
template <class A>
void fields(A &a, Of<A, Text> &v) {
    auto &[string, position, height, rotation, widthFactor, fixedHeight, style, horizontal, vertical] = v;
    a(1, string);
    a(2, position);
    a(3, height);
    a(4, rotation);
    // Without this 1 a missing factor would read as 0.
    a(5, widthFactor, 1);
    a(6, fixedHeight);
    a(7, style);
    a(8, horizontal, HAlign::Left);
    a(9, vertical, VAlign::Baseline);
}
template <class A>
void fields(A &a, Of<A, LetterLook> &v) {
    auto &[from, height, widthFactor, color, look, font] = v;
    a(1, from);
    // Height falls back to 1 but widthFactor to the empty value of its type; making the two alike
    // would change how stored looks are read.
    a(2, height, 1);
    a(3, widthFactor);
    a(4, color);
    a(5, look);
    a(6, font);
}
template <class A>
void fields(A &a, Of<A, std::vector<LetterLook>> &v) {
    // For a list that is one value, such as the content of a Rare: it becomes a nested field,
    // whose repeated field 1 holds the elements. A plain vector member goes through the vector
    // overloads instead.
    a(1, v);
}
template <class A>
void fields(A &a, Of<A, MultilineText> &v) {
    auto &[text, width, lineSpacing, looks] = v;
    a(1, text);
    a(2, width);
    a(3, lineSpacing, 1);
    a(4, looks);
}
template <class A>
void fields(A &a, Of<A, ArcText> &v) {
    auto &[string, centre, radius, start, end, height, style] = v;
    a(1, string);
    a(2, centre);
    a(3, radius);
    a(4, start);
    a(5, end);
    a(6, height);
    a(7, style);
}
template <class A>
void fields(A &a, Of<A, Attribute> &v) {
    auto &[tag, prompt, text, layer, color, hidden] = v;
    a(1, tag);
    a(2, prompt);
    a(3, text);
    a(4, layer);
    a(5, color);
    a(6, hidden);
}
template <class A>
void fields(A &a, Of<A, Insert> &v) {
    auto &[block, position, xScale, yScale, rotation, attributes] = v;
    a(1, block);
    a(2, position);
    a(3, xScale, 1);
    a(4, yScale, 1);
    a(5, rotation);
    a(6, attributes);
}
template <class A>
void fields(A &a, Of<A, AttributeDefinition> &v) {
    auto &[attribute] = v;
    // The whole attribute is nested as one field, so its numbers 1 to 6 do not mix with those of
    // the definition.
    a(1, attribute);
}
template <class A>
void fields(A &a, Of<A, DimensionDetails> &v) {
    // linearUnit stands in the middle of the struct but has number 17. The calls below go by
    // number, not by member: the Reader only moves forward, so a field asked for too late would be
    // lost.
    auto &[textHeight, arrowSize, textGap, scaleFactor, extensionBeyond, extensionOffset, textColor, lineColor,
           extensionColor, precision, linearUnit, arrowBlock, textStyle, text, textAt, vertex, end] = v;
    a(1, textHeight);
    a(2, arrowSize);
    a(3, textGap);
    a(4, scaleFactor);
    a(5, extensionBeyond);
    a(6, extensionOffset);
    a(7, textColor);
    a(8, lineColor);
    a(9, extensionColor);
    a(10, precision);
    a(11, arrowBlock);
    a(12, textStyle);
    a(13, text);
    a(14, textAt);
    a(15, vertex);
    a(16, end);
    a(17, linearUnit);
}
template <class A>
void fields(A &a, Of<A, Dimension> &v) {
    auto &[kind, style, first, second, line, rotation, own] = v;
    a(1, kind);
    a(2, style);
    a(3, first);
    a(4, second);
    a(5, line);
    a(6, rotation);
    a(7, own);
}
template <class A>
void fields(A &a, Of<A, Loop> &v) {
    auto &[vertices, cutOut, smooth] = v;
    a(1, vertices);
    a(2, cutOut);
    a(3, smooth);
}
template <class A>
void fields(A &a, Of<A, Hatch> &v) {
    auto &[loops, fill] = v;
    a(1, loops);
    a(2, fill);
}
template <class A>
void fields(A &a, Of<A, ImageReference> &v) {
    auto &[image, position, width, rotation, clip] = v;
    a(1, image);
    a(2, position);
    a(3, width);
    a(4, rotation);
    a(5, clip);
}
template <class A>
void fields(A &a, Of<A, PointMark> &v) {
    auto &[position, fixedSize] = v;
    a(1, position);
    a(2, fixedSize);
}
template <class A>
void fields(A &a, Of<A, Viewport> &v) {
    auto &[centre, width, height, viewCentre, scale, rotation, outline, frozen] = v;
    a(1, centre);
    a(2, width);
    a(3, height);
    a(4, viewCentre);
    a(5, scale, 1);
    a(6, rotation);
    a(7, outline);
    a(8, frozen);
}
template <class A>
void fields(A &a, Of<A, std::vector<LayerId>> &v) {
    // Layer ids are single values, so all of them go packed into one field, as places in the layer
    // table.
    a(1, v);
}
template <class A>
void fields(A &a, Of<A, std::vector<Point>> &v) {
    // Points have a length of their own, so unlike the layer ids each one is a field 1.
    a(1, v);
}
template <class A>
void fields(A &a, Of<A, Foreign> &v) {
    auto &[type, lines, data] = v;
    a(1, type);
    a(2, lines);
    a(3, data);
}

// The shape's field is 16 + its kind. Without one that this version knows, the entity can't be shown: false.
template <class A>
bool fields(A &a, Of<A, Entity> &v) {
    auto &[id, layer, linetype, linetypeScale, weight, color, shape, extras] = v;
    // The bare code would be stored as a plain number; as a LinetypeRef it becomes a place in the
    // table when it names a record.
    LinetypeRef own{linetype};
    a(1, id);
    a(2, layer);
    a(3, own, LinetypeRef{linetypeByLayer});
    a(4, linetypeScale, 1);
    a(5, weight, weightByLayer);
    a(6, color);
    a(7, extras);
    if constexpr (reads<A>) linetype = own.code;
    // Comes last, because the shapes take the numbers from 16 on: the second alternative is field
    // 17. New fields of an entity have 8 to 15 left. decode() skips and counts an entity for which
    // this is false.
    return a.alternatives(16, shape);
}

// ---- Records. Their ids are not stored: references are places in the table.
template <class A>
void fields(A &a, Of<A, TextStyle> &v) {
    auto &[id, name, font, height, widthFactor, oblique, look, effects, properties] = v;
    a(1, name);
    a(2, font);
    a(3, height);
    a(4, widthFactor, 1);
    a(5, oblique);
    a(6, look);
    a(7, effects);
    // Only the items, without a struct around them, so the older fields 2 and 3 of Properties are
    // not looked for in records.
    a(8, properties.items);
}
template <class A>
void fields(A &a, Of<A, Linetype::Element> &v) {
    auto &[length, text, style, scale, rotation, offset] = v;
    a(1, length);
    a(2, text);
    a(3, style);
    a(4, scale, 1);
    a(5, rotation);
    a(6, offset);
}
template <class A>
void fields(A &a, Of<A, Linetype> &v) {
    auto &[id, name, description, elements, properties] = v;
    a(1, name);
    a(2, description);
    a(3, elements);
    a(4, properties.items);
}
template <class A>
void fields(A &a, Of<A, Layer> &v) {
    auto &[id, name, color, linetype, weight, frozen, locked, off, properties] = v;
    LinetypeRef own{linetype};
    a(1, name);
    a(2, color, 7);
    // No fallback is given, so the code left out is 0, unlike in an entity, where it is
    // linetypeByLayer. A layer with that code has it stored.
    a(3, own);
    a(4, weight, weightByLayer);
    a(5, frozen);
    a(6, locked);
    a(7, off);
    a(8, properties.items);
    if constexpr (reads<A>) linetype = own.code;
}
template <class A>
void fields(A &a, Of<A, DimensionStyle> &v) {
    auto &[id, name, extensionLines, dimensionLine, extensionColor, lineColor, textColor, extensionBeyond,
           extensionOffset, arrowBlock, arrowSize, textStyle, textHeight, textGap, textHorizontal, textAbove,
           linearUnit, angularUnit, linearPrecision, angularPrecision, scaleFactor, minimumThickness, hidden,
           properties] = v;
    a(1, name);
    a(2, extensionLines, true);
    a(3, dimensionLine, true);
    a(4, extensionColor, colorByBlock);
    a(5, lineColor, colorByBlock);
    a(6, textColor, colorByBlock);
    a(7, extensionBeyond);
    a(8, extensionOffset);
    a(9, arrowBlock);
    a(10, arrowSize);
    a(11, textStyle);
    a(12, textHeight);
    a(13, textGap);
    a(14, textHorizontal);
    a(15, textAbove, true);
    a(16, linearUnit, DimensionStyle::Decimal);
    a(17, angularUnit, DimensionStyle::Degrees);
    a(18, linearPrecision);
    a(19, angularPrecision);
    a(20, scaleFactor, 1);
    a(21, minimumThickness);
    a(22, hidden);
    a(23, properties.items);
}
template <class A>
void fields(A &a, Of<A, HatchPattern::Row> &v) {
    auto &[angle, origin, step, dashes] = v;
    a(1, angle);
    a(2, origin);
    a(3, step);
    a(4, dashes);
}
template <class A>
void fields(A &a, Of<A, HatchPattern> &v) {
    auto &[id, name, description, rows, properties] = v;
    a(1, name);
    a(2, description);
    a(3, rows);
    a(4, properties.items);
}
template <class A>
void fields(A &a, Of<A, Image> &v) {
    // The picture itself is not among the fields: only its name, its size and the properties are
    // stored.
    auto &[id, name, width, height, properties] = v;
    a(1, name);
    a(2, width);
    a(3, height);
    a(4, properties.items);
}
template <class A>
void fields(A &a, Of<A, Block> &v) {
    // The space is bound but not stored. A piece of entities names its block, and decode() takes
    // the space which that block has in the new drawing.
    auto &[id, name, base, file, space, properties] = v;
    a(1, name);
    a(2, base);
    a(3, file);
    a(4, properties.items);
}
template <class A>
void fields(A &a, Of<A, Pens> &v) {
    auto &[width, color] = v;
    a(1, width);
    a(2, color);
}
template <class A>
void fields(A &a, Of<A, PrintSettings> &v) {
    auto &[paperMm, drawingUnits, windowFrom, windowTo, rotation, left, top, right, bottom, landscape, extents, fit,
           centred, blackAndWhite, paper, paperSize, printer, copies, pens] = v;
    // Taken apart on its own, so that its two numbers lie flat in fields 15 and 16 and not in a
    // nested one.
    auto &[paperWidth, paperHeight] = paperSize;
    a(1, paperMm, 1);
    a(2, drawingUnits, 1);
    a(3, windowFrom);
    a(4, windowTo);
    a(5, left);
    a(6, top);
    a(7, right);
    a(8, bottom);
    a(9, landscape);
    a(10, extents);
    a(11, fit);
    a(12, centred);
    a(13, blackAndWhite);
    a(14, paper);
    a(15, paperWidth);
    a(16, paperHeight);
    a(17, printer);
    a(18, copies, 1);
    a(19, pens);
    // Fifth in the struct but number 20: a number once given is not moved to follow the members.
    a(20, rotation);
}
template <class A>
void fields(A &a, Of<A, Layout> &v) {
    // As with a block, the space is not stored; a piece that names this layout goes to the space
    // it has in the drawing.
    auto &[id, name, space, background, print, properties] = v;
    a(1, name);
    a(2, background);
    a(3, print);
    a(4, properties.items);
}

// ---- The drawing's own values
template <class A>
void fields(A &a, Of<A, View> &v) {
    auto &[centre, height, rotation] = v;
    a(1, centre);
    a(2, height);
    a(3, rotation);
}
template <class A>
void fields(A &a, Of<A, Current> &v) {
    auto &[layer, color, linetype, weight, textStyle, textHeight, horizontal, vertical, dimensionStyle] = v;
    LinetypeRef own{linetype};
    a(1, layer);
    a(2, color);
    a(3, own, LinetypeRef{linetypeByLayer});
    a(4, weight, weightByLayer);
    a(5, textStyle);
    a(6, textHeight);
    a(7, horizontal, HAlign::Left);
    a(8, vertical, VAlign::Baseline);
    a(9, dimensionStyle);
    if constexpr (reads<A>) linetype = own.code;
}
template <class A>
void fields(A &a, Of<A, Settings> &v) {
    auto &[snaps, ortho, orthoAngle, gridShown, gridSnap, gridX, gridY, gridBase, gridLimits, pointMode, pointSize,
           linetypeScale, lastPoint, masks, displayUnits, realUnits, palette] = v;
    std::optional<Point> gridFrom, gridTo; // absent: no limits
    // An empty box is written as two absent points. When reading, what the box holds here does not
    // matter, since both optionals are emptied before they are filled.
    if (!gridLimits.empty()) {
        gridFrom = gridLimits.min;
        gridTo = gridLimits.max;
    }
    a(1, snaps);
    a(2, ortho);
    a(3, orthoAngle);
    a(4, gridShown);
    a(5, gridSnap);
    a(6, gridX);
    a(7, gridY);
    a(8, gridBase);
    a(9, gridFrom);
    a(10, gridTo);
    a(11, pointMode);
    a(12, pointSize);
    a(13, linetypeScale, 1);
    a(14, lastPoint);
    a(15, masks, true);
    a(16, displayUnits);
    a(17, realUnits);
    a(18, palette);
    // One corner alone gives no limits, just as none does.
    if constexpr (reads<A>) gridLimits = gridFrom && gridTo ? Box(*gridFrom, *gridTo) : Box();
}

} // namespace engine::files::native
