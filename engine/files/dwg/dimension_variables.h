// The variables of a dimension style. The header of a drawing holds a set of the same form.
#pragma once

#include "files/dwg/fields.h"

namespace engine::files::dwg {

struct DimensionVariables {
    QString post, alternatePost;
    Colour lineColour{0}, extensionColour{0}, textColour{0};
    Handle textStyle = 0, arrow = 0, arrow1 = 0, arrow2 = 0;
    QString arrowName; // in R14 blocks are given by name

    // All others by their codes in DXF, with what counts there when they are left out. exchange/dimension_values.cpp
    // has their names.
    struct Value {
        // `usual` takes the first value unless it is given apart. {40, 1} has 1 for both, but
        // {278, ',', '.'} starts with 44 while 46 is what counts when the code is left out.
        int code;
        double value, usual = value;
    };
    std::vector<Value> values{
        {40, 1},  {41, 0.18},      {42, 0.0625}, {43, 0.38},  {44, 0.18}, {45, 0},     {46, 0},  {47, 0},
        {48, 0},  {71, 0},         {72, 0},      {73, 1},     {74, 1},    {75, 0},     {76, 0},  {77, 0},
        {78, 0},  {79, 0},         {140, 0.18},  {141, 0.09}, {142, 0},   {143, 25.4}, {144, 1}, {145, 0},
        {146, 1}, {147, 0.09},     {148, 0},     {170, 0},    {171, 2},   {172, 0},    {173, 0}, {174, 0},
        {175, 0}, {179, 0},        {271, 4},     {272, 4},    {273, 2},   {274, 2},    {275, 0}, {276, 0},
        {277, 2}, {278, ',', '.'}, {279, 0},     {280, 0},    {281, 0},   {282, 0},    {283, 1}, {284, 0},
        {285, 0}, {286, 0},        {288, 0},     {289, 3},    {371, -2},  {372, -2}};
    // The code must stand in the list above, so one that is newly used in fields() needs its entry
    // there first. The reference lasts until the list changes its size.
    double &operator[](int code) { return std::ranges::find(values, code, &Value::code)->value; }
};

// The order of the calls is the form of the data itself: each one goes on where the last ended. A
// value without a variable here still needs its call, with a constant in its place, or all that
// follows would shift.
void fields(auto &f, DimensionVariables &v) {
    if (!f.since(Version::R2000)) {
        // This byte has no variable, but it must be passed over.
        int fit = 0;
        f.b(v[71], v[72], v[73], v[74], v[75], v[76], v[170], v[172], v[173], v[174], v[175]);
        f.rc(v[171], v[78]);
        f.b(v[281], v[282]);
        f.rc(v[283], v[280], fit);
        f.b(v[288]);
        f.rc(v[284], v[285], v[286], v[77]);
        f.bs(v[277], v[275], v[271], v[272], v[273], v[274]);
        f.h(HardPointer, v.textStyle);
    } else {
        f.t(v.post, v.alternatePost);
    }
    f.bd(v[40], v[41], v[42], v[43], v[44], v[45], v[46], v[47], v[48]);
    if (f.since(Version::R2007)) {
        f.bd(1.0, 0.0); // fixed extension line, jog angle
        f.bs(0);
        f.colour(Colour());
    }
    // R14 had these near its start, with 77 and 78 as single bytes; here they are short numbers,
    // and 79 is new.
    if (f.since(Version::R2000)) {
        f.b(v[71], v[72], v[73], v[74], v[75], v[76]);
        f.bs(v[77], v[78], v[79]);
    }
    if (f.since(Version::R2007)) f.bs(0); // arc symbol
    f.bd(v[140], v[141], v[142], v[143], v[144], v[145], v[146], v[147]);
    // R14 ends with its texts and colours. The codes 79, 148, 179, 276, 278, 279, 289, 371 and 372
    // are not touched on this way and keep the values they had.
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
    f.b(v[172], v[173], v[174], v[175]);
    f.colour(v.lineColour);
    f.colour(v.extensionColour);
    f.colour(v.textColour);
    f.bs(v[179], v[271], v[272], v[273], v[274], v[275], v[276], v[277], v[278], v[279], v[280]);
    f.b(v[281], v[282]);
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
    // The empty handle holds the place between the text style and the arrows.
    f.h(HardPointer, v.textStyle, Handle(), v.arrow, v.arrow1, v.arrow2);
    if (f.since(Version::R2007)) f.h(HardPointer, Handle(), Handle(), Handle());
    f.bs(v[371], v[372]);
}

} // namespace engine::files::dwg
