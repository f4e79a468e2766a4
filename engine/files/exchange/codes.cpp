#include "files/exchange/codes.h"

namespace engine::files {

Color colorFrom(int theirs) {
    theirs = std::abs(theirs);
    return theirs == 0 ? colorByBlock : theirs < 256 ? Color(theirs) : colorByLayer;
}
int colorTo(Color ours) {
    return ours == colorByLayer ? 256 : ours == colorByBlock ? 0 : std::clamp<int>(ours, 1, 255);
}

float weightFrom(int hundredths) {
    return hundredths >= 0 ? float(hundredths) / 100 : hundredths == -2 ? weightByBlock : weightByLayer;
}
int weightTo(float mm) {
    if (mm < 0) return mm == weightByBlock ? -2 : -1;
    return *std::min_element(std::begin(lineWeights), std::end(lineWeights), [&](int a, int b) {
        return std::abs(float(a) - mm * 100) < std::abs(float(b) - mm * 100);
    });
}

Alignment alignmentFrom(int horizontal, int vertical) {
    const HAlign h = horizontal == 1 || horizontal == 4 ? HAlign::Centre
                     : horizontal == 2                  ? HAlign::Right
                                                        : HAlign::Left;
    if (horizontal == 4) return {h, VAlign::Middle};
    return {h, vertical == 1   ? VAlign::Bottom
               : vertical == 2 ? VAlign::Middle
               : vertical == 3 ? VAlign::Top
                               : VAlign::Baseline};
}
std::pair<int, int> alignmentTo(Alignment ours) {
    return {ours.horizontal == HAlign::Centre  ? 1
            : ours.horizontal == HAlign::Right ? 2
                                               : 0,
            ours.vertical == VAlign::Bottom   ? 1
            : ours.vertical == VAlign::Middle ? 2
            : ours.vertical == VAlign::Top    ? 3
                                              : 0};
}

Alignment attachmentFrom(int attachment) {
    const int place = std::clamp(attachment, 1, 9) - 1;
    static constexpr HAlign columns[] = {HAlign::Left, HAlign::Centre, HAlign::Right};
    static constexpr VAlign rows[] = {VAlign::Top, VAlign::Middle, VAlign::Bottom};
    return {columns[place % 3], rows[place / 3]};
}
int attachmentTo(Alignment ours) {
    const int column = ours.horizontal == HAlign::Centre ? 1 : ours.horizontal == HAlign::Right ? 2 : 0;
    const int row = ours.vertical == VAlign::Top ? 0 : ours.vertical == VAlign::Middle ? 1 : 2;
    return row * 3 + column + 1;
}

namespace {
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

bool inOurPlane(Point normal) {
    return normal.x == 0 && normal.y == 0 && normal.z >= 0;
}

Transform fromPlane(Point normal, double elevation) {
    const double size = std::sqrt(dot(normal, normal) + normal.z * normal.z);
    if (size == 0 || !std::isfinite(size)) return {};
    const Point n = normal * (1 / size);
    // The plane's x axis lies level: at right angles to the world's y axis for nearly upright normals, else to z.
    Point x = std::abs(n.x) < 1. / 64 && std::abs(n.y) < 1. / 64 ? Point{n.z, 0, -n.x} : Point{-n.y, n.x, 0};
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
QString fontFrom(const QString &file) {
    for (const auto &[known, family] : fontFiles)
        if (file.compare(QLatin1String(known), Qt::CaseInsensitive) == 0) return family;
    if (file.endsWith(u".ttf", Qt::CaseInsensitive) || file.endsWith(u".ttc", Qt::CaseInsensitive) ||
        file.endsWith(u".otf", Qt::CaseInsensitive))
        return file.chopped(4);
    return file.isEmpty() ? QStringLiteral("txt.shx") : file.contains(u'.') ? file : file + QStringLiteral(".shx");
}
QString fontTo(const QString &family) {
    for (const auto &[file, known] : fontFiles)
        if (family.compare(QLatin1String(known), Qt::CaseInsensitive) == 0) return file;
    return family.endsWith(u".shx", Qt::CaseInsensitive) ? family : family + QStringLiteral(".ttf");
}

} // namespace engine::files
