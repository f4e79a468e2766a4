/*
 * Keeps what a DXF file says in selected groups beyond what we would write ourselves, and puts it
 * back on writing. The groups are stored as text in a property, behind a digest of our own object
 * at that time. If our object has another digest on writing, it has been changed since and the
 * stored groups are not used; in the header this holds for the dimension variables alone. Objects
 * we have no use for are stored under their names, and lengths in the stored text can be scaled
 * with the drawing.
 */
#include "files/dxf/as_it_came.h"

#include "files/code_pages.h"
#include "files/dxf/source.h"
#include "files/exchange/dimension_values.h"
#include "files/exchange/formatted_text.h"
#include "files/exchange/notes.h"

#include <QCryptographicHash>
#include <QSet>
#include <ranges>

namespace engine::files::dxf {
namespace {

// What is kept: codes that release 2000 has in that part of an object. All others are ours, and so are handles and
// names, since they change.
struct Kept {
    // For extended data `subclass` is the name behind code 1001, otherwise the marker behind code
    // 100.
    const char *type, *subclass;
    std::vector<std::pair<int, int>> codes;
    // Looks at the first range alone, so a part needs at least one range and must not mix both
    // kinds of codes.
    bool isData() const { return codes[0].first >= 1000; }
    // A handle is refused even when its code lies within a range.
    bool has(int code) const {
        return valueOf(code) != Value::Handle && std::ranges::any_of(codes, [&](const auto &range) {
                   return code >= range.first && code <= range.second;
               });
    }
};
// A type may have several parts, as STYLE and LAYOUT do. Code 70 occurs in both parts of a LAYOUT,
// so the stored text needs the marker before each part. The digest follows the order of this list.
const std::vector<Kept> &keptParts() {
    static const std::vector<Kept> all{
        {"STYLE", "AcDbTextStyleTableRecord", {{3, 4}, {40, 41}, {50, 50}, {70, 71}}},
        {"STYLE", "ACAD", {{1000, 1071}}}, // extended data: the font's family
        {"DIMSTYLE",
         "AcDbDimStyleTableRecord",
         {{3, 4}, {40, 48}, {70, 79}, {140, 148}, {170, 179}, {271, 289}, {371, 372}}},
        {"BLOCK", "AcDbBlockBegin", {{4, 4}}},
        {"TEXT", "AcDbText", {{10, 11}, {20, 21}, {30, 31}, {40, 41}, {50, 50}, {72, 72}}},
        {"LAYOUT", "AcDbPlotSettings", {{1, 7}, {40, 49}, {70, 70}, {72, 75}, {140, 143}, {147, 149}}},
        {"LAYOUT", "AcDbLayout", {{10, 17}, {20, 27}, {30, 37}, {70, 70}, {76, 76}, {146, 146}}},
        {"PLOTSETTINGS", "AcDbPlotSettings", {{1, 7}, {40, 49}, {70, 70}, {72, 75}, {140, 143}, {147, 149}}},
        {"VIEW", "AcDbViewTableRecord", {{10, 12}, {20, 22}, {31, 32}, {40, 44}, {50, 50}, {70, 71}, {281, 281}}},
        {"UCS", "AcDbUCSTableRecord", {{10, 12}, {20, 22}, {30, 32}, {70, 70}}},
        {"VIEWPORT",
         "AcDbViewport",
         {{1, 1},
          {10, 17},
          {20, 27},
          {30, 37},
          {40, 45},
          {50, 51},
          {68, 68},
          {71, 74},
          {79, 90},
          {110, 146},
          {281, 281}}}};
    return all;
}

// The same line where two objects say the same.
QByteArray lineOf(const Group &g, const QByteArray &text, int digits = 10) {
    // Tiny values and minus zero become 0, and ten digits hide rounding: 2.5 and 2.50000000001
    // give the same line.
    const double number = std::abs(g.number) < 1e-12 ? 0 : g.number;
    return QByteArray::number(g.code) + '\n' +
           (valueOf(g.code) == Value::Text ? text : QByteArray::number(number, 'g', digits)) + '\n';
}

// Of each code what comes first: later releases use some of them again.
std::vector<Group> partOf(const Object &object, const Kept &part) {
    std::vector<Group> groups;
    QSet<int> seen;
    const auto take = [&](const Group &g) {
        if (!part.has(g.code) || seen.contains(g.code)) return;
        seen.insert(g.code);
        groups.push_back(g);
    };
    if (!part.isData()) {
        std::ranges::for_each(object.part(part.subclass), take);
    } else {
        // Extended data holds blocks of several applications in a row. Each 1001 opens or closes
        // ours, and is not itself taken.
        bool inside = false;
        for (const Group &g : object.data) {
            if (g.code == 1001) inside = g.text == part.subclass;
            if (inside && g.code != 1001) take(g);
        }
    }
    return groups;
}

// Covers the kept codes alone, so a new handle or name does not make the stored groups invalid.
// Texts are taken as they stand, hence `ours` must already be in the form in which it is written.
QByteArray digest(const Object &ours) {
    QCryptographicHash hash(QCryptographicHash::Md5);
    for (const Kept &part : keptParts())
        if (ours.type == part.type)
            for (const Group &g : partOf(ours, part))
                hash.addData(lineOf(g, g.text));
    return hash.result().toHex();
}

} // namespace

// For a TEXT this depends on its alignment, which is 0 when code 72 is missing; types other than
// these two say no more.
bool saysMore(const Object &entity) {
    const int alignment = entity.type == "TEXT" ? Groups(entity).integer(72) : 0;
    return entity.type == "VIEWPORT" || alignment == 3 || alignment == 5; // fitted between two points
}

// Compares the object as read with `ours`, the same object as we would write it. A single
// difference stores the kept groups of all its parts, since giveBack() replaces whole parts;
// without one, nothing is added.
void keepAsItCame(const Object &object, const Object &ours, const Reading &reading, Properties &in) {
    QByteArray kept = "0\n" + object.type + '\n';
    bool differs = false;
    for (const Kept &part : keptParts()) {
        if (object.type != part.type) continue;
        QSet<QByteArray> said;
        for (const Group &g : partOf(ours, part))
            said.insert(lineOf(g, g.text));
        const std::vector<Group> groups = partOf(object, part);
        // A part that was missing but that we would write is a difference too. Its marker is then
        // stored with no groups, which makes giveBack() take ours out.
        differs = differs || (groups.empty() && !said.empty());
        // A style without code 43 for which we write 0.5 differs, but not one for which we write
        // 0.38. If we leave the code out as well, the usual value stands in and nothing differs.
        if (object.type == "DIMSTYLE") // what we write without having read it, and others take when it is left out
            for (const auto &[code, usual] : {std::pair(43, 0.38), {141, 0.09}, {172, 0.}})
                differs = differs || (std::ranges::count(groups, code, &Group::code) == 0 &&
                                      Groups(ours).real(code, usual) != usual);
        kept += (part.isData() ? QByteArray("1001\n") : QByteArray("100\n")) + part.subclass + '\n';
        for (const Group &g : groups) {
            // Brought into the form of our own written texts, as the lines are compared byte by
            // byte.
            const QByteArray text = toCodePage(withCarets(reading.text(g.text)), 1252);
            const bool flat = g.code >= 30 && g.code < 40 && g.number == 0; // a point of a plane, with its height
            // An empty text or a height of 0 is stored with the rest but is no reason to store
            // anything.
            const bool says = valueOf(g.code) == Value::Text ? !text.isEmpty() : !flat;
            differs = differs || (says && !said.contains(lineOf(g, text)));
            // 17 digits bring back the same double, while the comparison above uses 10.
            kept += lineOf(g, text, 17);
        }
    }
    // Latin-1 turns each byte into one character, so toLatin1() gives back the same bytes whatever
    // their code page.
    if (differs) in.add(asItCame, QString::fromLatin1(digest(ours) + '\n' + kept));
}

// Merges the stored groups into `ours` just before it is written. It does nothing when nothing was
// stored or `ours` has changed since.
void giveBack(const Properties &properties, Object &ours) {
    const Property *property = properties.find(asItCame);
    if (!property) return;
    const QByteArray text = property->text().toLatin1();
    const qsizetype end = text.indexOf('\n');
    // Without a line break the first line counts as empty, which no digest equals, so the slice
    // below starts behind a real one.
    if (text.first(std::max<qsizetype>(end, 0)) != digest(ours)) return;
    Source source(QByteArrayView(text).sliced(end + 1));
    Object object;
    source.next(object);

    for (const Kept &part : keptParts()) {
        if (ours.type != part.type) continue;
        std::vector<Group> kept = partOf(object, part);
        const Groups written = ours.part(part.subclass);
        // For a kept code 30 this looks for code 10 in ours: if we write the point without a
        // height, the kept height is dropped.
        std::erase_if(kept, [&](const Group &g) { // the height of a point that is flat with us
            return g.code >= 30 && g.code < 40 && written.has(g.code - 20) && !written.has(g.code);
        });
        // `ours` outlives the local text from which these groups were read, so they need bytes of
        // their own.
        for (Group &g : kept)
            g.text.detach(); // from the property's text
        std::vector<Group> &all = part.isData() ? ours.data : ours.groups;
        const int marker = part.isData() ? 1001 : 100;
        const auto begins = [&](const Group &g) { return g.code == marker; };
        auto at = std::ranges::find_if(all, [&](const Group &g) { return begins(g) && g.text == part.subclass; });
        // A part that we do not write is not added either.
        if (at == all.end()) continue;
        // The application's block was not in the file, so it goes with its 1001, up to the next
        // application.
        if (part.isData() && kept.empty()) {
            all.erase(at, std::find_if(at + 1, all.end(), begins));
            continue;
        }
        // In the places of ours, which others may count on, and the rest behind.
        for (++at; at != all.end() && !begins(*at);) {
            // If a STYLE of ours has codes 2, 40 and 70 and kept are 40 and 50, then 2 stays as a
            // name of ours, 40 takes the kept value, 70 goes and 50 is added at the end.
            const auto same = std::ranges::find(kept, at->code, &Group::code);
            if (same != kept.end()) {
                *at++ = *same;
                // Used up, so a second group of ours with this code is removed rather than
                // replaced.
                kept.erase(same);
            } else if (part.has(at->code)) {
                at = all.erase(at);
            } else {
                ++at;
            }
        }
        // `at` is now at the next marker or the end, so the rest still falls within this part.
        all.insert(at, kept.begin(), kept.end());
    }
}

// Stores an object that has no counterpart with us. The type must be in keptParts(), as the search
// for its part is not checked. Objects without a name, or that say no more than the bare frame,
// are dropped.
void keepUnused(const Object &object, const Reading &reading, Properties &in) {
    const bool record = object.type != "PLOTSETTINGS";
    Object frame{object.type, {}, {}}; // as it is written
    const auto isIts = [&](const Kept &part) { return object.type == part.type; };
    frame.add(100, std::ranges::find_if(keptParts(), isIts)->subclass);
    if (record) frame.add(70, 0);
    Properties said;
    keepAsItCame(object, frame, reading, said);
    // The name becomes the first line of the stored text, and a line break in it would shift the
    // lines that unusedOf() counts.
    const QString name =
        reading.text(record ? Groups(object).text(2) : object.part("AcDbPlotSettings").text(1)).remove('\n');
    if (const Property *p = said.find(asItCame); p && !name.isEmpty()) in.add(unusedOfOthers, name + '\n' + p->text());
}

std::vector<Unused> unusedOf(const Document &document, const char *type) {
    std::vector<Unused> all;
    for (const Property &p : document.properties().items) {
        if (p.tag != unusedOfOthers || p.text().section('\n', 3, 3) != QLatin1String(type)) continue;
        all.push_back({p.text().section('\n', 0, 0), {}});
        all.back().said.add(asItCame, p.text().section('\n', 1));
    }
    return all;
}

// ---- The header

namespace {

// What release 2000 keeps of how others work, and we have no use for. Those of dimensions are the current style's.
constexpr const char *ofOthers[] = {
    "$INSBASE",   "$LIMMIN",     "$LIMMAX",        "$LIMCHECK",      "$PLIMMIN",    "$PLIMMAX",    "$PLIMCHECK",
    "$PINSBASE",  "$REGENMODE",  "$FILLMODE",      "$QTEXTMODE",     "$MIRRTEXT",   "$ATTMODE",    "$TRACEWID",
    "$CELTSCALE", "$DISPSILH",   "$LUNITS",        "$LUPREC",        "$AUNITS",     "$AUPREC",     "$ANGBASE",
    "$ANGDIR",    "$SKETCHINC",  "$FILLETRAD",     "$ELEVATION",     "$PELEVATION", "$THICKNESS",  "$CHAMFERA",
    "$CHAMFERB",  "$CHAMFERC",   "$CHAMFERD",      "$SKPOLY",        "$TDCREATE",   "$TDUCREATE",  "$TDINDWG",
    "$PLINEWID",  "$PLINEGEN",   "$SPLFRAME",      "$SPLINETYPE",    "$SPLINESEGS", "$SURFTAB1",   "$SURFTAB2",
    "$SURFTYPE",  "$SURFU",      "$SURFV",         "$USERI1",        "$USERI2",     "$USERI3",     "$USERI4",
    "$USERI5",    "$USERR1",     "$USERR2",        "$USERR3",        "$USERR4",     "$USERR5",     "$WORLDVIEW",
    "$SHADEDGE",  "$SHADEDIF",   "$MAXACTVP",      "$UNITMODE",      "$VISRETAIN",  "$PSLTSCALE",  "$TREEDEPTH",
    "$CMLJUST",   "$CMLSCALE",   "$MEASUREMENT",   "$PROXYGRAPHICS", "$ENDCAPS",    "$JOINSTYLE",  "$LWDISPLAY",
    "$XEDIT",     "$PSTYLEMODE", "$HYPERLINKBASE", "$EXTNAMES",      "$PSVPSCALE",  "$OLESTARTUP", "$DIMASO",
    "$DIMSHO"};

// A variable is a group of code 9 with its name and the groups of its value behind it. `variable`
// must not be `end`, since the search starts one further on.
const Group *endOf(const Group *variable, const Group *end) {
    return std::find_if(variable + 1, end, [](const Group &g) { return g.code == 9; });
}

} // namespace

// Compares whole variables, name and values together, so a point is kept with all its coordinates
// even if one differs. Variables found neither in `ofOthers` nor in headerNames() are left out.
// The digest is that of the dimension style, on which the $DIM variables depend.
void keepHeader(const Object &header, const Object &ours, const Object &dimensionStyle, const Reading &reading,
                Properties &in) {
    const auto linesOf = [](const Group *variable, const Group *end, const auto &text) {
        QByteArray lines;
        for (const Group *last = endOf(variable, end); variable != last; ++variable)
            lines += lineOf(*variable, text(variable->text), 15);
        return lines;
    };
    const Groups all = header, known = ours;
    QSet<QByteArray> said;
    for (const Group *g = known.begin(); g != known.end(); g = endOf(g, known.end()))
        said.insert(linesOf(g, known.end(), [](const QByteArray &text) { return text; }));
    QByteArray kept;
    for (const Group *g = all.begin(); g != all.end(); g = endOf(g, all.end())) {
        const auto isIt = [g](const char *name) { return g->text == name; };
        if (std::ranges::none_of(ofOthers, isIt) && std::ranges::none_of(std::views::values(headerNames()), isIt))
            continue;
        const QByteArray lines = linesOf(
            g, all.end(), [&](const QByteArray &text) { return toCodePage(withCarets(reading.text(text)), 1252); });
        if (!said.contains(lines)) kept += lines;
    }
    if (!kept.isEmpty()) in.add(asItCame, QString::fromLatin1(digest(dimensionStyle) + "\n0\nHEADER\n" + kept));
}

// Unlike in giveBack(), another digest does not stop everything: the variables of the dimension
// style are then passed over, and the others still come back.
void giveBackHeader(const Properties &properties, const Object &dimensionStyle, Object &ours) {
    const Property *property = properties.find(asItCame);
    if (!property) return;
    const QByteArray text = property->text().toLatin1();
    const qsizetype start = std::max<qsizetype>(text.indexOf('\n'), 0);
    const bool sameStyle = text.first(start) == digest(dimensionStyle);
    Source source(QByteArrayView(text).sliced(start + 1));
    Object kept;
    source.next(kept);
    std::vector<Group> &all = ours.groups;
    const Group *const end = kept.groups.data() + kept.groups.size();
    for (const Group *g = kept.groups.data(), *next = g; g != end; g = next) {
        next = endOf(g, end);
        // $DIMASO and $DIMSHO begin like the style's variables but do not belong to it, so they do
        // not depend on the digest.
        const bool ofStyle = g->text.startsWith("$DIM") && g->text != "$DIMASO" && g->text != "$DIMSHO";
        if (ofStyle && !sameStyle) continue;
        const auto variable = [](const Group &one) { return one.code == 9; };
        const auto same =
            std::ranges::find_if(all, [&](const Group &one) { return variable(one) && one.text == g->text; });
        // Our variable goes with its values before the kept one is added at the end, so that no
        // name stands twice.
        if (same != all.end()) all.erase(same, std::find_if(same + 1, all.end(), variable));
        // The bytes are copied because `kept` and the text behind it end with this function.
        for (const Group *part = g; part != next; ++part)
            all.push_back({part->code, part->number, QByteArray(part->text.data(), part->text.size())});
    }
}

} // namespace engine::files::dxf

namespace engine::files {

// Multiplies the lengths within the stored text when the drawing is scaled. The digest in front is
// left as it is.
void scaleWhatOthersSaid(Properties &ofDrawing, double factor) {
    // $PLIMMIN, $PLIMMAX, $PINSBASE and $PELEVATION are missing because they measure the sheet,
    // and $CHAMFERD because it is an angle.
    static const QStringList lengths{"$INSBASE",   "$LIMMIN",    "$LIMMAX",   "$TRACEWID", "$SKETCHINC", "$FILLETRAD",
                                     "$ELEVATION", "$THICKNESS", "$CHAMFERA", "$CHAMFERB", "$CHAMFERC",  "$PLINEWID"};
    ofDrawing.items.edit([&](std::vector<Property> &items) {
        for (Property &item : items) {
            if (item.tag != unusedOfOthers && item.tag != asItCame) continue;
            QStringList lines = item.text().split('\n');
            // From here on the lines come in pairs, a code and its value. The first pair is 0 and
            // the type, hence the type at `first + 1`.
            const qsizetype first =
                item.tag == asItCame ? 1 : 2; // behind the name and the digest: codes with their values
            const QString type = lines.value(first + 1);
            // Looks at the first code 70 alone; without one, no bit counts as set.
            const auto flags = [&](int bit) {
                for (qsizetype i = first; i + 1 < lines.size(); i += 2)
                    if (lines[i] == "70") return (int(lines[i + 1].toDouble()) & bit) != 0;
                return false;
            };
            if (type == "VIEW" ? flags(1) : type == "PLOTSETTINGS" && !flags(1024)) continue; // of a sheet
            bool length = false;
            for (qsizetype i = first; i + 1 < lines.size(); i += 2) {
                const int code = lines[i].toInt();
                const auto oneOf = [code](auto... codes) { return ((code == codes) || ...); };
                // Holds until the next name, so it covers the values of this variable. With factor
                // 10, a $LIMMAX of 12 and 9 becomes 120 and 90, while $LUNITS stays.
                if (code == 9) length = lengths.contains(lines[i + 1]);
                // Codes of directions, such as 11 and 12 of a UCS, are not listed, since scaling
                // would change their length.
                if (type == "HEADER" ? length && code >= 10 && code < 50
                    : type == "VIEW" ? oneOf(10, 20, 12, 22, 32, 40, 41, 43, 44)
                    : type == "UCS"  ? oneOf(10, 20, 30)
                                     : type == "PLOTSETTINGS" && oneOf(48, 49, 140, 141, 143))
                    lines[i + 1] = QString::number(lines[i + 1].toDouble() * factor, 'g', 17);
            }
            item.value = lines.join('\n');
        }
    });
}

} // namespace engine::files
