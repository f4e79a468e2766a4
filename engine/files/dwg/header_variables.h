// The settings of a drawing, and the few objects from which all others are found.
#pragma once

#include "files/dwg/dimension_variables.h"

namespace engine::files::dwg {

// Holds the settings that are kept; fields() passes constants for the rest. What a version lacks
// keeps the default given here.
struct HeaderVariables {
    struct Date {
        std::int32_t day = 0, milliseconds = 0; // Julian day
    };
    bool ortho = false, modelShown = true;
    int pointMode = 0;
    double linetypeScale = 1, textHeight = 2.5, pointSize = 0;
    Date created, updated;
    Colour colour;
    // The weight is flags & 0x1F: 0x2A1D leaves 0x1D, which is 29.
    int flags = 0x2A1D, units = 0; // bits 0 to 4 of the flags: weight of new entities
    Handle seed = 0, layer = 0x10, textStyle = 0x11, linetype = 0x15, dimensionStyle = 0x27, multilineStyle = 0x18;
    // The box is inside out, min above max, so an empty drawing differs from one with a single
    // point at the origin.
    Point min{1e20, 1e20, 1e20}, max{-1e20, -1e20, -1e20}; // of what is drawn: nothing
    DimensionVariables dimensions{};
    Handle blocks = 1, layers = 2, textStyles = 3, linetypes = 5, views = 6, coordinateSystems = 7, windows = 8,
           applications = 9, dimensionStyles = 0xA, viewportTable = 0xB;
    Handle groups = 0xD, multilineStyles = 0x17, dictionary = 0xC, layouts = 0x1A, plotSettings = 0x19,
           plotStyles = 0xE;
    Handle paperSpace = 0x1B, modelSpace = 0x1F, byLayer = 0x15, byBlock = 0x14, continuous = 0x16;
    QString fingerprint, versionId; // GUIDs
};

namespace detail {
// A coordinate system of a space: elevation, origin, axes, and what refers to them.
void coordinateSystem(auto &f) {
    // These are all constants: a reader moves past whatever the file holds, and a writer puts out
    // the plain axes. Both the paper and the model pass through here.
    f.bd(0.0);
    f.point(Point{}, Point{1, 0, 0}, Point{0, 1, 0});
    f.h(HardPointer, Handle());
    if (f.since(Version::R2000)) {
        f.h(HardPointer, Handle());
        f.bs(0);
        f.h(HardPointer, Handle());
        f.point(Point{}, Point{}, Point{}, Point{}, Point{}, Point{});
    }
}
} // namespace detail

void fields(auto &f, HeaderVariables &v) {
    // Nothing in the section names its values, so one too many or too few shifts all that follow.
    // For a FieldWriter r14, r2004 and r2007 are all false, so it writes just what R2000 has.
    const bool r14 = !f.since(Version::R2000), r2004 = f.since(Version::R2004), r2007 = f.since(Version::R2007);
    const auto date = [&](HeaderVariables::Date &d) { f.bl(d.day, d.milliseconds); };
    if (f.since(Version::R2013)) f.bll(0);
    f.bd(412148564080.0, 1.0, 1.0, 1.0);
    f.t(QString("m"), QString(), QString(), QString());
    f.bl(0, 0);
    if (r14) f.bs(0);
    if (!r2004) f.h(HardPointer, Handle());

    f.b(1, 1); // associative dimensions
    if (r14) f.b(0);
    f.b(0, v.ortho, 1, 1, 0, 1, 0);
    if (r14) f.b(0);
    if (r2004) f.b(0);
    f.b(1, 0, 0, 0);
    if (r14) f.b(0, 0);
    f.b(0, 1);
    if (r14) f.b(0);
    f.b(v.modelShown, 0, 1);
    if (r14) f.b(0);
    f.b(0, 0);

    f.bs(1);
    if (r14) f.bs(0);
    f.bs(3020, 2, 4, 0, 0);
    if (r14) f.bs(0);
    f.bs(1);
    if (r14) f.bs(0);
    f.bs(v.pointMode);
    if (r14) f.bs(0);
    if (r2004) f.bl(0, 0, 0);
    f.bs(0, 0, 0, 0, 0, 8, 6, 6, 6, 6, 6, 6, 3, 70, 0, 64, 4, 0, 50);

    // Only their places tell these apart: linetypeScale is the first, textHeight the second and
    // pointSize the eighth.
    f.bd(v.linetypeScale, v.textHeight, 1.0, 1.0, 0.0, 0.0, 0.0, v.pointSize, 0.0, 0.0, 0.0, 0.0, 0.0, 0.0, 0.0, 0.0,
         0.0, 0.0, 0.5, 20.0, 1.0);
    f.t(QString("."));
    date(v.created);
    date(v.updated);
    if (r2004) f.bl(0, 0, 0);
    f.bl(0, 0, 0, 0);
    f.colour(v.colour);
    // This handle stands among the data even where the others have a stream of their own; h()
    // would then look for it in the wrong stream.
    f.inlineHandle(v.seed);
    f.h(HardPointer, v.layer, v.textStyle, v.linetype);
    if (r2007) f.h(HardPointer, Handle());
    f.h(HardPointer, v.dimensionStyle, v.multilineStyle);
    if (!r14) f.bd(0.0);

    f.point(Point{}, Point{1e20, 1e20, 1e20}, Point{-1e20, -1e20, -1e20}); // of the paper
    f.point2(Point{}, Point{420, 297});
    detail::coordinateSystem(f);
    f.point(Point{}, v.min, v.max);
    f.point2(Point{}, Point{420, 297});
    detail::coordinateSystem(f);
    fields(f, v.dimensions);

    f.h(HardOwner, v.blocks, v.layers, v.textStyles, v.linetypes, v.views, v.coordinateSystems, v.windows,
        v.applications, v.dimensionStyles);
    // From R2004 on this handle is absent, and viewportTable keeps 0xB.
    if (!r2004) f.h(HardOwner, v.viewportTable);
    f.h(HardPointer, v.groups, v.multilineStyles);
    f.h(HardOwner, v.dictionary);
    // When R14 is read, layouts, plotSettings and plotStyles keep their defaults.
    if (!r14) {
        f.bs(1, 70);
        f.t(QString(), QString());
        f.h(HardPointer, v.layouts, v.plotSettings, v.plotStyles);
    }
    if (r2004) f.h(HardPointer, Handle(), Handle());
    if (r2007) f.h(HardPointer, Handle());
    if (f.since(Version::R2013)) f.h(HardPointer, Handle());
    if (!r14) {
        // This is a variable because its value decides what follows: 3 brings a handle, and the 0
        // that is written brings none.
        int plotStyleKind = 0;
        f.bl(v.flags);
        f.bs(v.units, plotStyleKind);
        if (plotStyleKind == 3) f.h(HardPointer, Handle());
        f.t(v.fingerprint, v.versionId);
    }
    if (r2004) {
        f.rc(0, 0, 0, 0, 0, 0);
        f.bs(0, 0);
        f.rc(0, 0);
        f.t(QString());
    }
    f.h(HardPointer, v.paperSpace, v.modelSpace, v.byLayer, v.byBlock, v.continuous);
    if (!r2007) f.bs(0, 0, 0, 0); // later versions go on with values that nothing here needs
}

} // namespace engine::files::dwg
