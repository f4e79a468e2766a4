/*
 * Collects the variables of a dimension style one by one and makes a DimensionStyle of them. An
 * object starts with the defaults, set() is called for each number that a file gives, and scaled()
 * then applies the overall scale. Sizes must wait for that last step, because the scale can come
 * before or after them. The functions at the end translate arrow names and pick out what a single
 * dimension has of its own.
 */
#include "files/exchange/dimension_values.h"

#include "files/exchange/codes.h"

namespace engine::files {

// These stay wherever set() isn't called for a variable; the arrow is one by name, since an empty
// name means none.
DimensionValues::DimensionValues() {
    style.extensionBeyond = 0.18;
    style.extensionOffset = 0.0625;
    style.arrowSize = style.textHeight = 0.18;
    style.textGap = 0.09;
    style.linearPrecision = 4;
    style.textHorizontal = true;
    style.textAbove = false;
    style.arrowBlock = solidArrow;
}

// headerNames() tells the variables' names: 41 is $DIMASZ.
void DimensionValues::set(int variable, double to) {
    // Clamped first, as converting a double beyond the range of int is undefined. Sizes are taken
    // from the unclamped value.
    const int number = int(std::clamp(to, -1e9, 1e9));
    for (const auto &size : ownSizes)
        if (size.number == variable) style.*size.inStyle = to;
    for (const auto &color : ownColors)
        if (color.number == variable) style.*color.inStyle = colorFrom(number);
    // A scale of 0 or less would make the sizes vanish or turn them round, so 1 stands in.
    if (variable == 40) scale = to > 0 ? to : 1;
    if (variable == 45) numbers.rounding = std::max(0., to);
    if (variable == 73) style.textHorizontal = number != 0;
    // Either of the two switches sets the one flag for both lines, and the last call counts.
    if (variable == 75 || variable == 76) style.extensionLines = number == 0;
    if (variable == 77) style.textAbove = number != 0;
    if (variable == 78) // the lower bits are of feet and inches
        numbers.hiddenZeros = number & (NumberLook::Leading | NumberLook::Trailing);
    // Bits 1 and 2 are moved up to where hiddenInAngles has them; valuesOf() divides by 4 to write
    // them.
    if (variable == 79) numbers.hiddenInAngles = (number & 3) * NumberLook::Leading;
    // A tick size above 0 replaces both size and arrow; 0 leaves the arrow as it is. A later call
    // that sets the arrow size replaces this one.
    if (variable == 142 && to > 0) {
        style.arrowSize = to;
        style.arrowBlock = tickArrow;
    }
    if (variable == 144) style.scaleFactor = to;
    if (variable == 147) style.textGap = std::abs(to); // negative: with a frame
    // A negative number leaves the precision as it was; one above 8 becomes 8.
    if (variable == 179 && number >= 0) style.angularPrecision = std::int16_t(std::min(number, 8));
    if (variable == 270 || variable == 277) {
        // Decimal is set first, so it holds for numbers other than 3 and 4, fractions (5)
        // included.
        style.linearUnit = DimensionStyle::Decimal;
        if (number == 3) style.linearUnit = DimensionStyle::Engineering;
        if (number == 4) style.linearUnit = DimensionStyle::Architectural;
        if (number == 5) numbers.hiddenZeros |= NumberLook::Trailing; // 2 1/2 becomes 2.5
    }
    if (variable == 271) style.linearPrecision = std::int16_t(std::clamp(number, 0, 8));
    if (variable == 275) style.angularUnit = std::uint8_t(std::clamp(number, 0, 3));
    // 44 gives a comma. Spaces, control characters and what doesn't fit one UTF-16 unit give a
    // point.
    if (variable == 278) numbers.decimalSign = number > u' ' && number < 0x10000 ? char16_t(number) : u'.';
    if (variable == 281 || variable == 282) style.dimensionLine = number == 0;
}

// Multiplies a copy, so the style keeps its sizes as read and a second call doesn't scale twice.
// With a scale of 50, 0.18 becomes 9.
DimensionStyle DimensionValues::scaled() const {
    DimensionStyle result = style;
    for (const auto &size : ownSizes)
        result.*size.inStyle *= scale;
    if (result.scaleFactor < 0) result.scaleFactor = 1; // it counts on sheets alone
    return result;
}

// The table is static, so the span stays valid after the return.
std::span<const std::pair<int, const char *>> headerNames() {
    static constexpr std::pair<int, const char *> names[] = {
        {3, "$DIMPOST"},    {4, "$DIMAPOST"},   {40, "$DIMSCALE"},  {41, "$DIMASZ"},     {42, "$DIMEXO"},
        {43, "$DIMDLI"},    {44, "$DIMEXE"},    {45, "$DIMRND"},    {46, "$DIMDLE"},     {47, "$DIMTP"},
        {48, "$DIMTM"},     {71, "$DIMTOL"},    {72, "$DIMLIM"},    {73, "$DIMTIH"},     {74, "$DIMTOH"},
        {75, "$DIMSE1"},    {76, "$DIMSE2"},    {77, "$DIMTAD"},    {78, "$DIMZIN"},     {79, "$DIMAZIN"},
        {140, "$DIMTXT"},   {141, "$DIMCEN"},   {142, "$DIMTSZ"},   {143, "$DIMALTF"},   {144, "$DIMLFAC"},
        {145, "$DIMTVP"},   {146, "$DIMTFAC"},  {147, "$DIMGAP"},   {148, "$DIMALTRND"}, {170, "$DIMALT"},
        {171, "$DIMALTD"},  {172, "$DIMTOFL"},  {173, "$DIMSAH"},   {174, "$DIMTIX"},    {175, "$DIMSOXD"},
        {176, "$DIMCLRD"},  {177, "$DIMCLRE"},  {178, "$DIMCLRT"},  {179, "$DIMADEC"},   {271, "$DIMDEC"},
        {272, "$DIMTDEC"},  {273, "$DIMALTU"},  {274, "$DIMALTTD"}, {275, "$DIMAUNIT"},  {276, "$DIMFRAC"},
        {277, "$DIMLUNIT"}, {278, "$DIMDSEP"},  {279, "$DIMTMOVE"}, {280, "$DIMJUST"},   {281, "$DIMSD1"},
        {282, "$DIMSD2"},   {283, "$DIMTOLJ"},  {284, "$DIMTZIN"},  {285, "$DIMALTZ"},   {286, "$DIMALTTZ"},
        {288, "$DIMUPT"},   {289, "$DIMATFIT"}, {371, "$DIMLWD"},   {372, "$DIMLWE"}};
    return names;
}

// With them an empty name is the solid arrow, with us it is no arrow; so the empty one must be
// translated before "_None" becomes empty.
QString arrowFrom(const QString &name) {
    if (name.isEmpty()) return solidArrow;
    return name.compare(u"_None", Qt::CaseInsensitive) == 0 ? QString() : name;
}
// The way back: an empty name becomes "_None", and the solid arrow becomes empty.
QString arrowTo(const QString &name) {
    if (name.isEmpty() || name.compare(u"VDDIM_NONE", Qt::CaseInsensitive) == 0) return QStringLiteral("_None");
    return name.compare(solidArrow, Qt::CaseInsensitive) == 0 ? QString() : name;
}

// Values that are equal aren't touched and keep what `into` held before, so that the dimension
// goes on following its style there.
void copyDifferences(const DimensionStyle &style, const DimensionStyle &own, DimensionDetails &into) {
    const auto copy = [&](auto &value, auto member) {
        if (style.*member != own.*member) value = own.*member;
    };
    for (const auto &size : ownSizes)
        copy(into.*size.inDimension, size.inStyle);
    for (const auto &color : ownColors)
        copy(into.*color.inDimension, color.inStyle);
    copy(into.scaleFactor, &DimensionStyle::scaleFactor);
    copy(into.precision, &DimensionStyle::linearPrecision);
    copy(into.linearUnit, &DimensionStyle::linearUnit);
    copy(into.arrowBlock, &DimensionStyle::arrowBlock);
    copy(into.textStyle, &DimensionStyle::textStyle);
}

} // namespace engine::files
