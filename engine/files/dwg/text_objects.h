// Texts of one and of several lines, and attributes.
#pragma once

#include "files/dwg/entity_objects.h"

namespace engine::files::dwg {

struct TextObject {
    Point insert, align, normal{0, 0, 1}; // align holds the place unless both alignments are 0
    double elevation = 0, thickness = 0, oblique = 0, rotation = 0, height = 2.5, width = 1;
    QString text;
    int effects = 0;    // 2 backwards, 4 upside down
    int horizontal = 0; // 0 left, 1 centre, 2 right, 3 aligned, 4 middle, 5 fit
    int vertical = 0;   // 0 base line, 1 bottom, 2 middle, 3 top
    Handle style = 0;
};

void fields(auto &f, TextObject &o) {
    if (!f.since(Version::R2000)) {
        f.bd(o.elevation);
        f.point2(o.insert, o.align);
        f.point(o.normal);
        f.bd(o.thickness, o.oblique, o.rotation, o.height, o.width);
        f.t(o.text);
        f.bs(o.effects, o.horizontal, o.vertical);
    } else {
        // A bit for each value that is left out because it is the usual one.
        unsigned usual = (o.elevation == 0) | (o.align.x == 0 && o.align.y == 0) << 1 | (o.oblique == 0) << 2 |
                         (o.rotation == 0) << 3 | (o.width == 1) << 4 | (o.effects == 0) << 5 |
                         (o.horizontal == 0) << 6 | (o.vertical == 0) << 7;
        f.rc(usual);
        if (!(usual & 1)) f.rd(o.elevation);
        f.point2(o.insert);
        if (!(usual & 2)) {
            f.dd(o.align.x, o.insert.x);
            f.dd(o.align.y, o.insert.y);
        }
        f.normal(o.normal);
        f.thickness(o.thickness);
        if (!(usual & 4)) f.rd(o.oblique);
        if (!(usual & 8)) f.rd(o.rotation);
        f.rd(o.height);
        if (!(usual & 16)) f.rd(o.width);
        f.t(o.text);
        if (!(usual & 32)) f.bs(o.effects);
        if (!(usual & 64)) f.bs(o.horizontal);
        if (!(usual & 128)) f.bs(o.vertical);
    }
    f.h(HardPointer, o.style);
}

struct MultilineTextObject {
    Point insert, normal{0, 0, 1}, axis{1, 0, 0};
    double width = 0, height = 2.5, spacing = 1;
    int attachment = 1; // 1 to 9: top left, top centre … bottom right
    QString text;
    Handle style = 0;
    int backdrop = 0; // 1 in a colour, 2 in the window's
    double backdropSize = 1.5;
    Colour backdropColour{};
    struct Columns {
        int kind = 0; // 1 all of one height, 2 as many as the text needs
        int count = 0;
        double height = 0, width = 0, gutter = 0, wholeWidth = 0, wholeHeight = 0;
        bool fromTheRight = false;
        std::vector<double> heights; // when they differ
    } columns{};
};

void fields(auto &f, MultilineTextObject &o) {
    f.point(o.insert, o.normal, o.axis);
    f.bd(o.width);
    if (f.since(Version::R2007)) f.bd(0.0);
    f.bd(o.height);
    f.bs(o.attachment, 5);
    f.bd(0.0, 0.0);
    f.t(o.text);
    f.h(HardPointer, o.style);
    if (f.since(Version::R2000)) {
        f.bs(1);
        f.bd(o.spacing);
        f.b(0);
    }
    const bool r2018 = f.since(Version::R2018);
    if (f.since(Version::R2004)) {
        f.bl(o.backdrop);
        if (o.backdrop & 1 || (r2018 && o.backdrop & 16)) {
            f.bd(o.backdropSize);
            f.colour(o.backdropColour);
            f.bl(0);
        }
    }
    bool notAnnotative = false;
    if (r2018) f.b(notAnnotative);
    if (!notAnnotative) return;
    MultilineTextObject::Columns &columns = o.columns;
    bool automatic = false;
    f.bs(0);
    f.b(0);
    f.h(HardPointer, Handle());
    f.bl(0);
    f.point(Point{}, Point{});
    f.bd(0.0, columns.height, columns.wholeWidth, columns.wholeHeight);
    f.bs(columns.kind);
    if (columns.kind == 0) return;
    f.bl(columns.count);
    f.bd(columns.width, columns.gutter);
    f.b(automatic, columns.fromTheRight);
    if (!automatic && columns.kind == 2)
        f.list(columns.heights, std::max(0, columns.count), [&](double &height) { f.bd(height); });
}

struct AttributeObject : TextObject {
    QString tag, prompt;
    int flags = 0;      // 1 invisible, 2 constant, 4 verify, 8 preset
    bool lines = false; // of several lines, which `text` holds as well
};

void fields(auto &f, AttributeObject &o, unsigned type) {
    fields(f, static_cast<TextObject &>(o));
    if (f.since(Version::R2010)) f.rc(0);
    int kind = 1;
    if (f.since(Version::R2018)) f.rc(kind);
    if (kind > 1) { // a text of several lines, with the common fields of an entity in a form of their own
        int space = 0, linetype = 0, material = 0, plotStyle = 0, annotation = 0;
        bool noExtension = false;
        f.bb(space);
        f.bl(0);
        f.b(noExtension, 0);
        f.bs(0);
        f.bd(1.0);
        f.bb(linetype, material);
        f.rc(0);
        f.bb(plotStyle);
        f.b(0, 0, 0);
        f.bs(0);
        f.rc(29);
        for (const bool given : {space == 0, true, linetype == 3, material == 3, plotStyle == 3})
            if (given) f.h(HardPointer, Handle());
        MultilineTextObject lines;
        fields(f, lines);
        o.text = lines.text;
        o.lines = true;
        f.bs(annotation);
        if (annotation) {
            f.skip(static_cast<std::uint16_t>(annotation));
            f.h(HardPointer, Handle());
            f.bs(0);
        }
    }
    f.t(o.tag);
    f.bs(0);
    f.rc(o.flags);
    if (f.since(Version::R2007)) f.b(0);
    if (type == AttributeDefinitionType) {
        if (f.since(Version::R2010)) f.rc(0);
        f.t(o.prompt);
    }
}

} // namespace engine::files::dwg
