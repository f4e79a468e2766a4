// Records, layouts and pictures under the codes of DXF.
#pragma once

#include "files/dwg/groups.h"
#include "files/dwg/table_objects.h"

namespace engine::files::dwg {

// The file numbers line weights, from 29 on −1 by layer, −2 by block, −3 the usual one; all others are hundredths of a
// mm.
int hundredthsOf(int weight);
int weightNumber(int hundredths);

// The same calls write a layer and read one. Flags, colour and weight go through locals because
// their DXF form differs from the members: they are packed before the calls, for writing, and
// unpacked after them, for reading.
template <class G>
void codes(G &g, LayerObject &o) {
    g.text(2, o.name);
    // Frozen is bit 1 and locked bit 4, so a layer that is both gives 5. Off has no bit: it is the
    // sign of the colour, and colour 7 switched off is −7.
    int flags = o.frozen | o.locked << 2, colour = o.off ? -std::abs(o.colour.index) : o.colour.index;
    int weight = hundredthsOf(o.weight);
    g.number(70, flags);
    g.number(62, colour, 7);
    g.name(6, o.linetype);
    g.handle(390, o.plotStyle);
    g.number(290, o.plots, 1);
    g.number(370, weight, -3);
    if constexpr (G::reading) {
        o.frozen = flags & 1;
        o.locked = flags & 4;
        o.off = colour < 0;
        o.colour.index = std::abs(colour);
        o.weight = weightNumber(weight);
    }
}

void codes(auto &g, ApplicationObject &o) {
    g.text(2, o.name);
}

template <class G>
void codes(G &g, TextStyleObject &o) {
    g.text(2, o.name);
    // Bit 1 for a file of shapes, bit 4 for vertical text; reading keeps no other bits.
    int flags = o.shapes | o.vertical << 2;
    g.number(70, flags);
    g.real(40, o.height);
    g.real(41, o.width, 1);
    g.angle(50, o.oblique);
    g.number(71, o.effects);
    g.real(42, o.lastHeight);
    g.text(3, o.font);
    g.text(4, o.bigFont);
    if constexpr (G::reading) {
        o.shapes = flags & 1;
        o.vertical = flags & 4;
    }
}

void codes(auto &g, DimensionStyleObject &o) {
    DimensionVariables &v = o.variables;
    g.text(2, o.name);
    g.text(3, v.post);
    g.number(176, v.lineColour.index);
    g.number(177, v.extensionColour.index);
    g.number(178, v.textColour.index);
    // The numeric variables bring their own code and usual value, so a new one belongs in that
    // list and needs no line here.
    for (auto &[code, value, usual] : v.values)
        g.real(code, value, usual);
    g.text(4, v.alternatePost);
    g.handle(340, v.textStyle);
    g.handle(342, v.arrow);
    g.handle(343, v.arrow1);
    g.handle(344, v.arrow2);
}

template <class G>
void codes(G &g, WindowObject &o) {
    // DXF has the height and the ratio of width to height: 500 by 300 gives about 1.667. Without a
    // height the ratio is 1, which avoids a division by zero.
    double aspect = o.height > 0 ? o.width / o.height : 1;
    g.text(2, o.name);
    g.point(12, o.centre);
    g.point(14, o.snapSpacing);
    g.point(15, o.gridSpacing);
    g.point(17, o.target);
    g.real(40, o.height);
    g.real(41, aspect);
    g.angle(51, o.twist);
    g.number(75, o.snap);
    g.number(76, o.grid);
    // Needs both the height and the ratio, hence after the calls: 300 and 1.5 make a width of 450.
    if constexpr (G::reading) o.width = o.height * aspect;
}

void codes(auto &g, ViewObject &o) {
    g.text(2, o.name);
    g.always(40, o.height);
    g.point(10, o.centre);
    g.always(41, o.width);
    g.point(11, o.direction);
    g.point(12, o.target);
    g.always(42, o.lens);
    g.always(43, o.front);
    g.always(44, o.back);
    g.angle(50, o.twist);
    g.always(70, o.paper);
    g.always(71, o.mode);
    g.number(281, o.shading);
}

void codes(auto &g, CoordinateObject &o) {
    // No member holds these flags: 0 goes out, and what comes in is dropped.
    int flags = 0;
    g.text(2, o.name);
    g.always(70, flags);
    g.point(10, o.origin);
    g.point(11, o.x);
    g.point(12, o.y);
}

void codes(auto &g, ImageDefinition &o) {
    g.text(1, o.file);
    g.point(10, o.pixels);
    g.point(11, o.pixelSize);
    g.number(281, o.units);
}

void codes(auto &g, GroupObject &o) {
    g.part("AcDbGroup");
    g.text(300, o.description);
    g.number(70, o.unnamed);
    g.number(71, o.selectable, 1);
    g.handles(340, o.members);
}

void codes(auto &g, PlotSettings &o) {
    g.part("AcDbPlotSettings");
    g.text(1, o.setup);
    g.text(2, o.printer);
    g.text(4, o.paper);
    g.always(40, o.left);
    g.always(41, o.bottom);
    g.always(42, o.right);
    g.always(43, o.top);
    g.always(44, o.width);
    g.always(45, o.height);
    g.always(46, o.origin.x);
    g.always(47, o.origin.y);
    g.always(48, o.windowMin.x);
    g.always(49, o.windowMin.y);
    g.always(140, o.windowMax.x);
    g.always(141, o.windowMax.y);
    g.always(142, o.paperMm);
    g.always(143, o.drawingUnits);
    g.always(70, o.plotFlags);
    g.always(72, o.paperUnits);
    g.always(73, o.rotation);
    g.always(74, o.area);
    g.text(7, o.styleSheet);
    g.always(75, o.scaleKind);
    g.always(147, o.scale);
}

void codes(auto &g, LayoutObject &o) {
    // The cast picks the function for PlotSettings; without it this one would call itself without
    // end. Code 1 is the setup there and the layout's name below, so the fields have to stay
    // behind their own call of part.
    codes(g, static_cast<PlotSettings &>(o));
    g.part("AcDbLayout");
    g.text(1, o.name);
    g.always(71, o.tab);
    g.point(11, o.limitsMax);
    g.point(14, o.min);
    g.point(15, o.max);
    g.handle(330, o.block);
    g.handle(331, o.viewport);
}

template <class G>
void codes(G &g, LinetypeObject &o) {
    g.text(2, o.name);
    g.text(3, o.description);
    g.always(40, o.length);
    // The flags come before the rest of a dash, as they decide how much of it there is: nothing
    // for a plain dash, shape and placing for flag 4, and a text as well for flag 2.
    g.list(49, o.dashes, [&](auto &part, LinetypeObject::Dash &dash) {
        part.always(49, dash.length);
        part.number(74, dash.flags);
        if ((dash.flags & 6) == 0) return;
        part.number(75, dash.shape);
        part.handle(340, dash.style);
        part.real(46, dash.scale, 1);
        part.angle(50, dash.rotation);
        part.real(44, dash.x);
        part.real(45, dash.y);
        if ((dash.flags & 2) == 0) return;
        // In a text dash the shape is a place in the texts of the linetype. Writing looks the text
        // up by it; reading stores the text and keeps its new place: after a first text of three
        // letters at 0, the next one gets 4.
        QString text = o.textAt(dash.shape);
        part.text(9, text);
        if constexpr (G::reading) dash.shape = o.addText(text);
    });
}

void codes(auto &g, SortOrder &o) {
    g.part("AcDbSortentsTable");
    g.handle(330, o.block);
    // Entity and key stand together here, while fields has all the keys first and the entities
    // after them.
    g.list(331, o.items, [](auto &part, SortOrder::Item &item) {
        part.handle(331, item.entity);
        part.handle(5, item.key);
    });
}

void codes(auto &g, DictionaryObject &o) {
    g.list(3, o.items, [](auto &part, DictionaryObject::Item &item) {
        part.text(3, item.name);
        part.handle(350, item.object);
    });
    g.handle(340, o.usual);
}

void codes(auto &g, MultilineStyle &o) {
    g.text(2, o.name);
    g.list(49, o.lines, [](auto &part, MultilineStyle::Line &line) { part.always(49, line.offset); });
}

} // namespace engine::files::dwg
