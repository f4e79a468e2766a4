// The variables of a dimension style. The header of a drawing holds a set of the same form.
#pragma once

#include "files/dwg/fields.h"

namespace engine::files::dwg {

struct DimensionVariables {
    QString post, alternatePost;
    double scale = 1, arrowSize = 2.5, extensionOffset = 0.625, extensionBeyond = 1.25;
    double textHeight = 2.5, tickSize = 0, linearFactor = 1, textGap = 0.625;
    bool textInsideHorizontal = false, textOutsideHorizontal = false;
    bool noExtension1 = false, noExtension2 = false, noLine1 = false, noLine2 = false;
    bool twoArrows = false;
    double rounding = 0;
    int hiddenZeros = 8, hiddenInAngles = 0, decimalSign = 44;
    int textAbove = 1, linearUnit = 2, angularUnit = 0, decimals = 2, angularDecimals = 0;
    Colour lineColour{0}, extensionColour{0}, textColour{0};
    Handle textStyle = 0, arrow = 0, arrow1 = 0, arrow2 = 0;
    QString arrowName; // in R14 blocks are given by name

    // All others by their codes in DXF, with what counts there when they are left out.
    struct Other {
        int code;
        double value, usual = value;
    };
    std::array<Other, 30> others{
        {{43, 0.38}, {46, 0},  {47, 0},  {48, 0},  {71, 0},  {72, 0},  {141, 0.09}, {143, 25.4}, {145, 0},  {146, 1},
         {148, 0},   {170, 0}, {171, 2}, {172, 0}, {174, 0}, {175, 0}, {272, 4},    {273, 2},    {274, 2},  {276, 0},
         {279, 0},   {280, 0}, {283, 1}, {284, 0}, {285, 0}, {286, 0}, {288, 0},    {289, 3},    {371, -2}, {372, -2}}};
    double &operator[](int code) { return std::ranges::find(others, code, &Other::code)->value; }
};

template <class F>
void fields(F &f, DimensionVariables &v) {
    if (!f.since(Version::R2000)) {
        int fit = 0;
        f.b(v[71], v[72], v.textInsideHorizontal, v.textOutsideHorizontal, v.noExtension1, v.noExtension2, v[170],
            v[172], v.twoArrows, v[174], v[175]);
        f.rc(v[171], v.hiddenZeros);
        f.b(v.noLine1, v.noLine2);
        f.rc(v[283], v[280], fit);
        f.b(v[288]);
        f.rc(v[284], v[285], v[286], v.textAbove);
        f.bs(v.linearUnit, v.angularUnit, v.decimals, v[272], v[273], v[274]);
        f.h(HardPointer, v.textStyle);
    } else {
        f.t(v.post, v.alternatePost);
    }
    f.bd(v.scale, v.arrowSize, v.extensionOffset, v[43], v.extensionBeyond, v.rounding, v[46], v[47], v[48]);
    if (f.since(Version::R2007)) {
        f.bd(1.0, 0.0); // fixed extension line, jog angle
        f.bs(0);
        f.colour(Colour());
    }
    if (f.since(Version::R2000)) {
        f.b(v[71], v[72], v.textInsideHorizontal, v.textOutsideHorizontal, v.noExtension1, v.noExtension2);
        f.bs(v.textAbove, v.hiddenZeros, v.hiddenInAngles);
    }
    if (f.since(Version::R2007)) f.bs(0); // arc symbol
    f.bd(v.textHeight, v[141], v.tickSize, v[143], v.linearFactor, v[145], v[146], v.textGap);
    if (!f.since(Version::R2000)) {
        f.t(v.post, v.alternatePost, v.arrowName, QString(), QString());
        f.colour(v.lineColour);
        f.colour(v.extensionColour);
        f.colour(v.textColour);
        return;
    }
    f.bd(v[148]);
    f.b(v[170]);
    f.bs(v[171]);
    f.b(v[172], v.twoArrows, v[174], v[175]);
    f.colour(v.lineColour);
    f.colour(v.extensionColour);
    f.colour(v.textColour);
    f.bs(v.angularDecimals, v.decimals, v[272], v[273], v[274], v.angularUnit, v[276], v.linearUnit, v.decimalSign,
         v[279], v[280]);
    f.b(v.noLine1, v.noLine2);
    f.bs(v[283], v[284], v[285], v[286]);
    f.b(v[288]);
    f.bs(v[289]);
    if (f.since(Version::R2007)) f.b(0);
    if (f.since(Version::R2010)) {
        f.b(0);
        f.bd(0.0);
        f.t(QString());
        f.bd(0.0);
        f.t(QString());
    }
    f.h(HardPointer, v.textStyle, Handle(), v.arrow, v.arrow1, v.arrow2);
    if (f.since(Version::R2007)) f.h(HardPointer, Handle(), Handle(), Handle());
    f.bs(v[371], v[372]);
}

} // namespace engine::files::dwg
