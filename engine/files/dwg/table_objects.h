// Tables and their records, dictionaries, layouts: everything of a drawing that is no entity.
#pragma once

#include "files/dwg/dimension_variables.h"
#include "files/dwg/object_types.h"

namespace engine::files::dwg {

// What stands ahead of the fields of an object that is no entity; Teller::decode reads it first
// unless told to use another head.
struct ObjectHead {
    Handle owner = 0, extension = 0;
    std::vector<Handle> reactors;
};

void fields(auto &f, ObjectHead &o) {
    f.bitSize14();
    // Counts start as the size of their vector, here and in the functions below: writing passes
    // that on, and reading replaces it before the handles or the list are read with it.
    std::size_t reactors = o.reactors.size();
    f.bl(reactors);
    // Stays false before 2004, when the file has no such bit, so the extension handle is then read
    // without a condition.
    bool noExtension = false;
    if (f.since(Version::R2004)) f.b(noExtension);
    // A literal holds the place of a field that has no member. It is written as it stands, and
    // what is read there is not kept.
    if (f.since(Version::R2013)) f.b(0);
    f.h(SoftPointer, o.owner);
    f.handles(SoftPointer, o.reactors, reactors);
    if (!noExtension) f.h(HardOwner, o.extension);
}

// ---- Tables

struct TableObject {
    std::vector<Handle> entries, more; // more: of dimension styles only
    Handle first = 0, second = 0;      // model and paper space; the line types by block and by layer
};

// The type is needed because tables differ: dimension styles have a second count and list since
// 2000, and the tables of blocks and linetypes end with two more handles. For other types the
// second list is empty and its call has nothing to do.
void fields(auto &f, TableObject &o, unsigned type) {
    std::size_t count = o.entries.size(), more = o.more.size();
    f.bl(count);
    if (type == DimensionStyleTable && f.since(Version::R2000)) f.rc(more);
    f.handles(SoftOwner, o.entries, count);
    f.handles(HardPointer, o.more, more);
    if (type == BlockTable || type == LinetypeTable) f.h(HardOwner, o.first, o.second);
}

// How each record of a table begins.
void recordFields(auto &f, QString &name) {
    f.t(name);
    // Before 2007 the number below stands between two single bits; since then it stands alone.
    if (!f.since(Version::R2007)) f.b(1);
    f.bs(0);
    if (!f.since(Version::R2007)) f.b(0);
    f.h(HardPointer, Handle()); // the block that it came with
}

struct BlockObject {
    QString name;
    bool anonymous = false, hasAttributes = false, external = false, overlay = false;
    Point base;
    QString file;
    Handle start = 0, end = 0, first = 0, last = 0, layout = 0;
    std::vector<Handle> entities; // since 2004; before, they are a chain from first to last
};

void fields(auto &f, BlockObject &o) {
    recordFields(f, o.name);
    f.b(o.anonymous, o.hasAttributes, o.external, o.overlay);
    if (f.since(Version::R2000)) f.b(0);
    std::size_t owned = 0, inserts = 0, preview = 0;
    // A block that comes from another file has neither a count of entities nor a chain here. Its
    // count stays 0, so the call for the listed entities below finds nothing to take.
    const bool own = !o.external && !o.overlay;
    if (f.since(Version::R2004) && own) f.bl(owned);
    f.point(o.base);
    f.t(o.file);
    if (f.since(Version::R2000)) {
        // One byte other than 0 stands for each insert of the block, and a 0 ends the row: 1, 1, 0
        // makes two. The number is needed further down for their handles. Writing puts out the 0
        // alone.
        for (int more = 0; f.rc(more), more != 0;)
            ++inserts;
        f.t(QString()); // a description
        // The size of a preview picture, read to get past the picture itself.
        f.bl(preview);
        f.skip(preview);
    }
    if (f.since(Version::R2007)) {
        f.bs(0);
        f.b(0);
        f.rc(0);
    }
    f.h(HardOwner, o.start);
    if (!f.since(Version::R2004) && own) f.h(SoftPointer, o.first, o.last);
    if (f.since(Version::R2004)) f.handles(SoftPointer, o.entities, owned);
    f.h(HardOwner, o.end);
    if (f.since(Version::R2000)) {
        // The handles of the inserts are of no use here, but the layout comes after them and would
        // be misread if they were left standing.
        std::vector<Handle> unused;
        f.handles(SoftPointer, unused, inserts);
        f.h(HardPointer, o.layout);
    }
}

struct LayerObject {
    QString name;
    bool frozen = false, off = false, locked = false, plots = true;
    int weight = 31; // index of a line weight
    Colour colour{7};
    Handle linetype = 0, plotStyle = 0xF;
};

template <class F>
void fields(F &f, LayerObject &o) {
    recordFields(f, o.name);
    if (!f.since(Version::R2000)) {
        // Before 2000 a layer has four bits and neither plots nor weight, which keep the values
        // they had.
        f.b(o.frozen, o.off, 0, o.locked);
    } else {
        // Since 2000 all goes into one number, with the weight from bit 5 on. A new layer that
        // plots, with weight 31, gives 16 + 31 * 32 = 1008.
        int flags = o.frozen | o.off << 1 | o.locked << 3 | o.plots << 4 | o.weight << 5;
        f.bs(flags);
        if constexpr (F::reading) {
            o.frozen = flags & 1;
            o.off = flags & 2;
            o.locked = flags & 8;
            o.plots = flags & 16;
            // Five bits, so 0 to 31; 1008 gives 31 again. It is an index, which hundredthsOf turns
            // into a width for DXF.
            o.weight = flags >> 5 & 31;
        }
    }
    f.colour(o.colour);
    if (f.since(Version::R2000)) f.h(HardPointer, o.plotStyle);
    if (f.since(Version::R2007)) f.h(HardPointer, Handle());
    f.h(HardPointer, o.linetype);
    if (f.since(Version::R2013)) f.h(HardPointer, Handle());
}

struct TextStyleObject {
    QString name;
    bool shapes = false, vertical = false; // shapes: no style, but a file of shapes; without a name
    double height = 0, width = 1, oblique = 0, lastHeight = 2.5;
    int effects = 0; // 2 backwards, 4 upside down
    QString font, bigFont;
};

void fields(auto &f, TextStyleObject &o) {
    recordFields(f, o.name);
    f.b(o.shapes, o.vertical);
    f.bd(o.height, o.width, o.oblique);
    f.rc(o.effects);
    f.bd(o.lastHeight);
    f.t(o.font, o.bigFont);
}

struct LinetypeObject {
    QString name;
    QString description;
    double length = 0;
    struct Dash {
        double length = 0, x = 0, y = 0, scale = 1, rotation = 0;
        // For a text dash, shape is no shape but the place of its text in texts.
        int shape = 0, flags = 0; // flags: 1 absolute rotation, 2 text, 4 shape
        Handle style = 0;
    };
    std::vector<Dash> dashes;
    QByteArray texts;  // one after the other, each with a NUL; a text dash counts from the start
    bool wide = false; // two bytes for each character, since 2007
    int codePage = 1252;

    // Empty when the place is below 0 or behind the end. The result depends on wide and codePage,
    // which have to fit the bytes in texts.
    QString textAt(int place) const;
    // Also 0 when the text with its NUL would go beyond 256 bytes; nothing is added then.
    int addText(const QString &text); // its place
};

template <class F>
void fields(F &f, LinetypeObject &o) {
    recordFields(f, o.name);
    f.t(o.description);
    f.bd(o.length);
    std::size_t count = o.dashes.size();
    f.rc(65, count);
    // Before 2007 the area of texts is there in any case; since then it is there only if some dash
    // has a text, which the list below finds out on its way.
    bool hasTexts = !f.since(Version::R2007);
    f.list(o.dashes, count, [&](LinetypeObject::Dash &d) {
        f.bd(d.length);
        f.bs(d.shape);
        f.h(HardPointer, d.style);
        f.rd(d.x, d.y);
        f.bd(d.scale, d.rotation);
        f.bs(d.flags);
        hasTexts = hasTexts || d.flags & 2;
    });
    // Room for 256 characters either way: 512 bytes when each takes two. The area has a fixed
    // size, however few texts it holds.
    if (hasTexts) f.raw(o.texts, f.since(Version::R2007) ? 512 : 256);
    // How to understand the bytes just read; textAt goes wrong without it.
    if constexpr (F::reading) {
        o.wide = f.since(Version::R2007);
        o.codePage = f.codePage();
    }
}

struct DimensionStyleObject {
    QString name;
    DimensionVariables variables;
};

void fields(auto &f, DimensionStyleObject &o) {
    recordFields(f, o.name);
    fields(f, o.variables);
    f.b(0);
}

struct ApplicationObject {
    QString name;
};

void fields(auto &f, ApplicationObject &o) {
    recordFields(f, o.name);
    f.rc(0);
}

// A window of the screen, with what it shows.
struct WindowObject {
    QString name;
    double height = 300, width = 500, twist = 0;
    Point centre, target;
    Point gridSpacing{10, 10}, snapSpacing{10, 10};
    bool grid = false, snap = false;
};

// Much of a window has no member and is passed as a literal. Each of these has its turn in the row
// of bits, so leaving one out would shift what follows. Unlike in DXF, the width is stored itself
// and not as a ratio.
void fields(auto &f, WindowObject &o) {
    recordFields(f, o.name);
    f.bd(o.height, o.width);
    f.point2(o.centre);
    f.point(o.target, Point{0, 0, 1});
    f.bd(o.twist, 50.0, 0.0, 0.0);
    f.bits(4, 1);
    if (f.since(Version::R2000)) f.rc(0);
    lightFields(f);
    f.point2(Point{}, Point{1, 1});
    f.b(0);
    f.bs(100);
    f.b(1);
    f.bb(3);
    f.b(o.grid);
    f.point2(o.gridSpacing);
    f.b(o.snap, 0);
    f.bs(0);
    f.bd(0.0);
    f.point2(Point{}, o.snapSpacing);
    if (f.since(Version::R2000)) {
        f.b(0, 1);
        axisFields(f);
    }
    if (f.since(Version::R2007)) {
        f.bs(0, 0);
        f.h(HardPointer, Handle(), Handle(), Handle());
    }
    if (f.since(Version::R2000)) f.h(HardPointer, Handle(), Handle());
}

struct ViewObject { // one with a name
    QString name;
    double height = 1, width = 1, twist = 0, lens = 50, front = 0, back = 0;
    Point centre, target, direction{0, 0, 1};
    int mode = 0, shading = 0;
    bool paper = false;
};

template <class F>
void fields(F &f, ViewObject &o) {
    recordFields(f, o.name);
    f.bd(o.height, o.width);
    f.point2(o.centre);
    f.point(o.target, o.direction);
    f.bd(o.twist, o.lens, o.front, o.back);
    // The file has four single bits in place of the mode, the last one turned round: mode 16 means
    // not at the eye. Mode 3, perspective with a cut in front, gives 1, 1, 0, 1.
    bool perspective = o.mode & 1, cutsFront = o.mode & 2, cutsBack = o.mode & 4, atEye = !(o.mode & 16);
    f.b(perspective, cutsFront, cutsBack, atEye);
    // Puts the mode together again from the bits: 1, 1, 0, 1 is 3. Only 1, 2, 4 and 16 can come
    // out of it.
    if constexpr (F::reading) o.mode = perspective | cutsFront << 1 | cutsBack << 2 | !atEye << 4;
    if (f.since(Version::R2000)) f.rc(o.shading);
    lightFields(f);
    f.b(o.paper);
    // When set, it brings two things at different places: the axes right here, and two handles
    // further down, between those of 2007. Writing leaves it false and so puts out neither.
    bool axes = false; // of its own
    if (f.since(Version::R2000)) f.b(axes);
    if (axes) {
        axisFields(f);
    }
    if (f.since(Version::R2007)) {
        f.b(1);
        f.h(HardPointer, Handle(), Handle(), Handle());
    }
    if (axes) f.h(HardPointer, Handle(), Handle());
    if (f.since(Version::R2007)) f.h(HardPointer, Handle());
}

struct CoordinateObject { // axes with a name
    QString name;
    Point origin, x{1, 0, 0}, y{0, 1, 0};
};

void fields(auto &f, CoordinateObject &o) {
    recordFields(f, o.name);
    f.point(o.origin, o.x, o.y);
    // Before 2000 the record ends with the axes.
    if (!f.since(Version::R2000)) return;
    f.bd(0.0);
    f.bs(0);
    int others = 0; // origins, one for each side of a body
    f.bs(others);
    // Stops at six, one for each side, even if the number that was read is larger: 1000 would
    // still take six origins.
    for (int i = 0; i < others && i < 6; ++i) {
        f.bs(0);
        f.point(Point{});
    }
    f.h(HardPointer, Handle(), Handle());
}

// ---- Named objects

struct DictionaryObject {
    struct Item {
        QString name;
        Handle object = 0;
    };
    std::vector<Item> items;
    Handle usual = 0; // with a default only
};

// The type tells whether a default belongs to the dictionary. Only then is its handle at the end,
// and the number behind the count is there before 2000 too.
void fields(auto &f, DictionaryObject &o, unsigned type) {
    const bool withDefault = type == DictionaryWithDefaultType;
    std::size_t count = o.items.size();
    f.bl(count);
    if (f.since(Version::R2000) || withDefault) f.bs(1);
    f.rc(0);
    f.list(o.items, count, [&](DictionaryObject::Item &i) { f.t(i.name); });
    // The names were a row of their own, and the objects follow in the same order. This loop
    // relies on the list above having made the items already.
    for (DictionaryObject::Item &i : o.items)
        f.h(SoftOwner, i.object);
    if (withDefault) f.h(HardPointer, o.usual);
}

struct GroupObject {
    QString description;
    bool unnamed = false, selectable = true;
    std::vector<Handle> members;
};

void fields(auto &f, GroupObject &o) {
    std::size_t count = o.members.size();
    f.t(o.description);
    f.bs(o.unnamed, o.selectable);
    f.bl(count);
    f.handles(HardPointer, o.members, count);
}

struct PlotSettings { // of a layout, or for all by a name
    QString setup, printer, paper, styleSheet;
    int plotFlags = 0x2B0, paperUnits = 1, rotation = 0, area = 5, scaleKind = 16; // flags: 0x400 the model
    double left = 0, bottom = 0, right = 0, top = 0, width = 0, height = 0;        // mm
    Point origin, windowMin, windowMax;
    double paperMm = 1, drawingUnits = 1, scale = 1;
};

// Begins with the same settings for plotting that can also stand alone, hence the base.
struct LayoutObject : PlotSettings {
    QString name;
    int tab = 0;
    Point limitsMax{420, 297}, min, max;
    Handle block = 0, viewport = 0;
};

// What a layout and settings on their own have in common. It is no overload of fields, since the
// two go on differently: the settings with up to two handles, the layout with its own data before
// any handle.
void plotFields(auto &f, PlotSettings &o) {
    f.t(o.setup, o.printer);
    f.bs(o.plotFlags);
    f.bd(o.left, o.bottom, o.right, o.top, o.width, o.height);
    f.t(o.paper);
    f.bd(o.origin.x, o.origin.y);
    f.bs(o.paperUnits, o.rotation, o.area);
    f.bd(o.windowMin.x, o.windowMin.y, o.windowMax.x, o.windowMax.y);
    // A text that only files before 2004 have at this place.
    if (!f.since(Version::R2004)) f.t(QString());
    f.bd(o.paperMm, o.drawingUnits);
    f.t(o.styleSheet);
    f.bs(o.scaleKind);
    f.bd(o.scale, 0.0, 0.0);
    if (f.since(Version::R2004)) f.bs(0, 0, 0);
}

void fields(auto &f, PlotSettings &o) {
    plotFields(f, o);
    if (f.since(Version::R2004)) f.h(HardPointer, Handle());
    if (f.since(Version::R2007)) f.h(HardPointer, Handle());
}

void fields(auto &f, LayoutObject &o) {
    plotFields(f, o);
    // Stays 0 before 2004, when no count is in the file, and the last call then takes no handles.
    std::size_t viewports = 0;
    f.t(o.name);
    f.bs(o.tab, 1);
    f.point(Point{});
    f.point2(Point{}, o.limitsMax);
    axisFields(f);
    f.point(o.min, o.max);
    if (f.since(Version::R2004)) {
        f.bl(viewports);
        f.h(HardPointer, Handle());
    }
    if (f.since(Version::R2007)) f.h(HardPointer, Handle());
    f.h(SoftPointer, o.block, o.viewport);
    f.h(HardPointer, Handle(), Handle());
    // Read and dropped, as the entities themselves show which viewports there are.
    std::vector<Handle> unused;
    f.handles(SoftPointer, unused, viewports);
}

// Up to release 2000 the viewports on the current paper are also in a table.
struct ViewportRecordObject {
    QString name;
    Handle viewport = 0, previous = 0;
};

void fields(auto &f, ViewportRecordObject &o) {
    recordFields(f, o.name);
    f.b(1);
    f.h(SoftPointer, o.viewport);
    f.h(HardPointer, o.previous);
}

// Without fields of their own, or none that matter.
struct PlaceholderObject {};
void fields(auto &, PlaceholderObject &) {}

struct ImageReactor {};
void fields(auto &f, ImageReactor &) {
    f.bl(2);
}

struct ImageDefinition {
    Point pixels, pixelSize{1, 1};
    QString file;
    int units = 0;
};

void fields(auto &f, ImageDefinition &o) {
    f.bl(0);
    f.point2(o.pixels);
    f.t(o.file);
    f.b(1);
    f.rc(o.units);
    f.point2(o.pixelSize);
}

// Another order of drawing than that of the entities.
struct SortOrder {
    struct Item {
        Handle key = 0, entity = 0;
    };
    Handle block = 0;
    std::vector<Item> items;
};

// The keys stand among the data, all ahead of the block; the entities follow in the same order.
// Item 0 gets the first key and the first entity, so neither loop may leave one out or sort the
// items in between.
void fields(auto &f, SortOrder &o) {
    std::size_t count = o.items.size();
    f.bl(count);
    f.list(o.items, count, [&](SortOrder::Item &i) { f.inlineHandle(i.key); });
    f.h(SoftPointer, o.block);
    for (SortOrder::Item &i : o.items)
        f.h(SoftPointer, i.entity);
}

struct MultilineStyle {
    QString name = "STANDARD";
    struct Line {
        double offset = 0;
        Colour colour;
    };
    std::vector<Line> lines;
};

void fields(auto &f, MultilineStyle &o) {
    f.t(o.name, QString());
    f.bs(0);
    f.colour(Colour());
    // Two right angles, in radians.
    f.bd(pi / 2, pi / 2);
    std::size_t count = o.lines.size();
    f.rc(count);
    f.list(o.lines, count, [&](MultilineStyle::Line &l) {
        f.bd(l.offset);
        f.colour(l.colour);
        // Both branches fill the same place at the end of a line: a handle since 2018, a number
        // before.
        if (f.since(Version::R2018))
            f.h(HardPointer, Handle());
        else
            f.bs(32767);
    });
}

} // namespace engine::files::dwg
