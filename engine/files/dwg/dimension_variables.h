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
    QString arrowName, arrowName1, arrowName2; // in R14 blocks are given by name
};

template <class F>
void fields(F &f, DimensionVariables &v) {
    if (!f.since(Version::R2000)) {
        f.b(0, 0, v.textInsideHorizontal, v.textOutsideHorizontal, v.noExtension1, v.noExtension2, 0, 0, v.twoArrows, 0,
            0);
        f.rc(0, v.hiddenZeros);
        f.b(v.noLine1, v.noLine2);
        f.rc(0, 0, 0);
        f.b(0);
        f.rc(0, 0, 0, v.textAbove);
        f.bs(v.linearUnit, v.angularUnit, v.decimals, 0, 0, 0);
        f.h(HardPointer, v.textStyle);
    } else {
        f.t(v.post, v.alternatePost);
    }
    f.bd(v.scale, v.arrowSize, v.extensionOffset, 3.75, v.extensionBeyond, v.rounding, 0.0, 0.0, 0.0);
    if (f.since(Version::R2007)) {
        f.bd(1.0, 0.0); // fixed extension line, jog angle
        f.bs(0);
        f.colour(Colour());
    }
    if (f.since(Version::R2000)) {
        f.b(0, 0, v.textInsideHorizontal, v.textOutsideHorizontal, v.noExtension1, v.noExtension2);
        f.bs(v.textAbove, v.hiddenZeros, v.hiddenInAngles);
    }
    if (f.since(Version::R2007)) f.bs(0); // arc symbol
    f.bd(v.textHeight, 2.5, v.tickSize, 0.03937007874016, v.linearFactor, 0.0, 1.0, v.textGap);
    if (!f.since(Version::R2000)) {
        f.t(v.post, v.alternatePost, v.arrowName, v.arrowName1, v.arrowName2);
        f.colour(v.lineColour);
        f.colour(v.extensionColour);
        f.colour(v.textColour);
        return;
    }
    f.bd(0.0);
    f.b(0);
    f.bs(3);
    f.b(1, v.twoArrows, 0, 0);
    f.colour(v.lineColour);
    f.colour(v.extensionColour);
    f.colour(v.textColour);
    f.bs(v.angularDecimals, v.decimals, 2, 2, 3, v.angularUnit, 0, v.linearUnit, v.decimalSign, 0, 0);
    f.b(v.noLine1, v.noLine2);
    f.bs(0, 8, 0, 0);
    f.b(0);
    f.bs(3);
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
    f.bs(-2, -2); // line weights: by block
}

} // namespace engine::files::dwg
