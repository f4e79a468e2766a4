/*
 * Translates between the numbers and names of DXF and DWG and our own, for colours, weights,
 * alignments, line types, planes and fonts. Most come in pairs, one function for reading and one
 * for writing, that share a table, so a change to a table acts on both ways. Numbers outside the
 * known ranges fall back to a default or to the nearest one instead of failing.
 */
#include "files/exchange/codes.h"

#include <array>

namespace engine::files {

// The sign tells that a layer is off and is dropped here, so −7 gives 7; a caller that needs it
// must look before. From 256 on it is by layer.
Color colorFrom(int theirs) {
    theirs = std::abs(theirs);
    if (theirs == 0) return colorByBlock;
    return theirs < 256 ? Color(theirs) : colorByLayer;
}
// The two special colours must be asked for first, since the clamp would make palette numbers of
// them.
int colorTo(Color ours) {
    if (ours == colorByLayer) return 256;
    if (ours == colorByBlock) return 0;
    return std::clamp<int>(ours, 1, 255);
}

// 25 becomes 0.25 mm. Of the negative numbers −2 alone is by block; the others, −3 among them,
// become by layer.
float weightFrom(int hundredths) {
    if (hundredths >= 0) return float(hundredths) / 100;
    return hundredths == -2 ? weightByBlock : weightByLayer;
}
// Takes the nearest weight of the row: 0.26 mm gives 25, and 3 mm gives 211, the thickest. In a
// tie the first, thinner one stays.
int weightTo(float mm) {
    if (mm < 0) return mm == weightByBlock ? -2 : -1;
    return *std::min_element(std::begin(lineWeights), std::end(lineWeights), [&](int a, int b) {
        return std::abs(float(a) - mm * 100) < std::abs(float(b) - mm * 100);
    });
}

namespace {
// By their numbers there.
constexpr std::array columns{HAlign::Left, HAlign::Centre, HAlign::Right};
// The place in each array is the number in the file, so the order must not change. Rows count from
// the top, verticals from the base line.
constexpr std::array verticals{VAlign::Baseline, VAlign::Bottom, VAlign::Middle, VAlign::Top};
constexpr std::array rows{VAlign::Top, VAlign::Middle, VAlign::Bottom};

int numberOf(auto alignment, const auto &all) { // 0 for one that a damaged file brought
    const auto found = std::ranges::find(all, alignment);
    return found == all.end() ? 0 : int(found - all.begin());
}
} // namespace

// 4 stands for the middle in both directions, whatever the vertical number says. Otherwise each
// number falls back by itself: 3 and 2 give left and middle.
Alignment alignmentFrom(int horizontal, int vertical) {
    if (horizontal == 4) return {HAlign::Centre, VAlign::Middle};
    return {horizontal > 0 && horizontal < 3 ? columns[std::size_t(horizontal)] : HAlign::Left,
            vertical > 0 && vertical < 4 ? verticals[std::size_t(vertical)] : VAlign::Baseline};
}
// Doesn't give back 4: centre and middle go out as 1 and 2.
std::pair<int, int> alignmentTo(Alignment ours) {
    return {numberOf(ours.horizontal, columns), numberOf(ours.vertical, verticals)};
}

// 6 becomes place 5, thus column 2 and row 1: right, middle. Numbers outside 1 to 9 are moved to
// the nearer end.
Alignment attachmentFrom(int attachment) {
    const auto place = std::size_t(std::clamp(attachment, 1, 9) - 1);
    return {columns[place % 3], rows[place / 3]};
}
// The rows have no base line, so it counts as the bottom: centred on the base line gives 2 * 3 + 1
// + 1 = 8.
int attachmentTo(Alignment ours) {
    const VAlign row = ours.vertical == VAlign::Baseline ? VAlign::Bottom : ours.vertical;
    return numberOf(row, rows) * 3 + numberOf(ours.horizontal, columns) + 1;
}

namespace {
// Continuous stands twice. Both names are read, but the first is the one written, so it must stay
// ahead of SOLID.
constexpr std::pair<LinetypeCode, const char16_t *> linetypes[] = {{linetypeByLayer, u"ByLayer"},
                                                                   {linetypeByBlock, u"ByBlock"},
                                                                   {linetypeContinuous, u"Continuous"},
                                                                   {1, u"DASHED0"},
                                                                   {2, u"DOT0"},
                                                                   {3, u"DASHDOT0"},
                                                                   {4, u"DASHDOTDO"},
                                                                   {linetypeInvisible, u"INVISIBLE"},
                                                                   {linetypeContinuous, u"SOLID"}};
}
std::optional<LinetypeCode> fixedLinetype(QStringView name) {
    for (const auto &[code, known] : linetypes)
        if (name.compare(QStringView(known), Qt::CaseInsensitive) == 0) return code;
    return {};
}
QString fixedLinetypeName(LinetypeCode code) {
    for (const auto &[known, name] : linetypes)
        if (known == code) return QString::fromUtf16(name);
    return {};
}

// Compares exactly: the least tilt counts as another plane. A normal without length passes.
bool inOurPlane(Point normal) {
    return normal.x == 0 && normal.y == 0 && normal.z >= 0;
}

// Builds the axes by DXF's arbitrary axis rule. A normal of (0, 0, −1) gives x = (−1, 0, 0) and y
// = (0, 1, 0), a mirror image. Without a usable length the transform stays the default one. The
// last value is the height less the elevation, so it is 0 for an upright normal.
Transform fromPlane(Point normal, double elevation) {
    const double size = std::sqrt(dot(normal, normal) + normal.z * normal.z);
    if (size == 0 || !std::isfinite(size)) return {};
    const Point n = normal * (1 / size);
    // The plane's x axis lies level: at right angles to the world's y axis for nearly upright normals, else to z.
    Point x = std::abs(n.x) < 1. / 64 && std::abs(n.y) < 1. / 64 ? Point{n.z, 0, -n.x} : Point{-n.y, n.x, 0};
    // The axis is not of length 1 yet when the normal is tilted; y, the cross product of normal
    // and x, relies on both being so.
    x = x * (1 / std::sqrt(dot(x, x) + x.z * x.z));
    const Point y{n.y * x.z - n.z * x.y, n.z * x.x - n.x * x.z, n.x * x.y - n.y * x.x};
    return {x.x, x.y, y.x, y.y, n.x * elevation, n.y * elevation, n.z * elevation - elevation};
}

namespace {
constexpr std::pair<const char *, const char *> fontFiles[] = {
    {"arial.ttf", "Arial"},         {"times.ttf", "Times New Roman"}, {"cour.ttf", "Courier New"},
    {"verdana.ttf", "Verdana"},     {"tahoma.ttf", "Tahoma"},         {"calibri.ttf", "Calibri"},
    {"arialn.ttf", "Arial Narrow"}, {"comic.ttf", "Comic Sans MS"},   {"gothic.ttf", "Century Gothic"},
    {"cambria.ttc", "Cambria"}};
}
// Listed files give their family; other TrueType and OpenType files lose their four-character
// ending. What is left counts as a shape font: "romans" becomes "romans.shx", and an empty name
// "txt.shx".
QString fontFrom(const QString &file) {
    for (const auto &[known, family] : fontFiles)
        if (file.compare(QLatin1String(known), Qt::CaseInsensitive) == 0) return family;
    if (file.endsWith(u".ttf", Qt::CaseInsensitive) || file.endsWith(u".ttc", Qt::CaseInsensitive) ||
        file.endsWith(u".otf", Qt::CaseInsensitive))
        return file.chopped(4);
    if (file.isEmpty()) return QStringLiteral("txt.shx");
    return file.contains(u'.') ? file : file + QStringLiteral(".shx");
}
// The list is asked first, as "Times New Roman" must become times.ttf; other families just get the
// ending.
QString fontTo(const QString &family) {
    for (const auto &[file, known] : fontFiles)
        if (family.compare(QLatin1String(known), Qt::CaseInsensitive) == 0) return file;
    return family.endsWith(u".shx", Qt::CaseInsensitive) ? family : family + QStringLiteral(".ttf");
}

} // namespace engine::files
