/*
 * Compares what a file said of a record with what we would write of it, and keeps theirs as text
 * where the two differ. That text begins with a digest of ours at the time. On writing, the digest
 * is worked out anew: if it is the same, their groups replace ours, otherwise they only fill gaps.
 * Header variables and unused records go the same way, with the current dimension style or a bare
 * frame as the object that is digested. So the object given on writing must be built like the one
 * given on storing, or the digests do not agree.
 */
#include "files/dxf/others_codes.h"

#include "files/code_pages.h"
#include "files/dxf/source.h"
#include "files/dxf/written_values.h"
#include "files/exchange/dimension_values.h"
#include "files/exchange/formatted_text.h"
#include "files/exchange/notes.h"

#include <QCryptographicHash>
#include <QSet>
#include <ranges>

namespace engine::files::dxf {
namespace {

// The codes of a part of an object that are compared and kept. Names and handles differ from file to file.
struct KeptPart {
    const char *type, *subclass;
    std::vector<std::pair<int, int>> codes;
    bool whole = false; // its codes say something only together
    // Codes from 1000 on are extended data, which stands in Object::data behind 1001. The first
    // range decides for the whole part, so a part must not mix both kinds.
    int marker() const { return codes[0].first < 1000 ? 100 : 1001; }
    bool has(int code) const {
        // Handles are left out even inside a range: 1005 lies within 1000 to 1071 but is not kept,
        // as it would point to nothing in another file.
        return valueOf(code) != Value::Handle && std::ranges::any_of(codes, [&](const auto &range) {
                   return code >= range.first && code <= range.second;
               });
    }
};

auto partsOf(const QByteArray &type) {
    using Codes = std::vector<std::pair<int, int>>;
    static const Codes plot{{1, 7}, {40, 49}, {70, 70}, {72, 75}, {140, 143}, {147, 149}};
    static const std::vector<KeptPart> all{
        {"STYLE", "AcDbTextStyleTableRecord", {{3, 4}, {40, 41}, {50, 50}, {70, 71}}},
        {"STYLE", "ACAD", {{1000, 1071}}, true}, // extended data: the font's family
        {"DIMSTYLE",
         "AcDbDimStyleTableRecord",
         {{3, 4}, {40, 48}, {70, 79}, {140, 148}, {170, 179}, {271, 289}, {371, 372}}},
        {"BLOCK", "AcDbBlockBegin", {{4, 4}}},
        {"TEXT", "AcDbText", {{10, 11}, {20, 21}, {30, 31}, {40, 41}, {50, 50}, {72, 72}}, true},
        {"LAYOUT", "AcDbPlotSettings", plot},
        {"LAYOUT", "AcDbLayout", {{10, 37}, {70, 70}, {76, 76}, {146, 146}}},
        {"PLOTSETTINGS", "AcDbPlotSettings", plot},
        {"VIEW", "AcDbViewTableRecord", {{10, 12}, {20, 22}, {31, 32}, {40, 44}, {50, 50}, {70, 71}, {281, 281}}},
        {"UCS", "AcDbUCSTableRecord", {{10, 12}, {20, 22}, {30, 32}, {70, 70}}},
        {"VIEWPORT",
         "AcDbViewport",
         {{1, 1}, {10, 45}, {50, 51}, {68, 68}, {71, 74}, {79, 90}, {110, 146}, {281, 281}}}};
    // The view is lazy and outlives the call, so it holds its own copy of the type; the list it
    // walks is static.
    return all | std::views::filter([type](const KeptPart &part) { return type == part.type; });
}

// The first group of each code counts: later releases use some codes again for something else.
std::vector<Group> groupsIn(const Object &object, const KeptPart &part) {
    std::vector<Group> groups;
    // The search for a code runs over what is already taken, so a second 1000 in the same part is
    // dropped and the order of the file is kept.
    for (const Group &g : object.part(part.subclass, part.marker()))
        if (part.has(g.code) && std::ranges::count(groups, g.code, &Group::code) == 0) groups.push_back(g);
    return groups;
}

// A group as text: equal for equal values.
QByteArray lineOf(const Group &g, int digits = 10) {
    // Noise around zero and a negative zero become a plain 0, so that they do not count as a
    // difference.
    const double number = std::abs(g.number) < 1e-12 ? 0 : g.number;
    // Ten digits hide the rounding of a calculation: 0.1 + 0.2 and 0.3 give the same line. With 17
    // digits a double comes back exactly, which is why the kept text is written with those.
    return QByteArray::number(g.code) + '\n' +
           (valueOf(g.code) == Value::Text ? g.text : QByteArray::number(number, 'g', digits)) + '\n';
}

QByteArray linesOf(const auto &groups, int digits) {
    QByteArray lines;
    for (const Group &g : groups)
        lines += lineOf(g, digits);
    return lines;
}

QByteArray digest(const Object &ours) {
    QCryptographicHash hash(QCryptographicHash::Md5);
    // Only the listed codes go in, so renaming a record or giving it another handle leaves its
    // digest as it was. Changing the table of parts or the digits here changes the digests, and
    // properties stored before then count as changed.
    for (const KeptPart &part : partsOf(ours.type))
        hash.addData(linesOf(groupsIn(ours, part), 10));
    return hash.result().toHex();
}

// A point of a plane may come with its height.
bool isHeight(const Group &g) {
    return g.code >= 30 && g.code < 40;
}

std::vector<Group> in1252(std::vector<Group> groups, const Reading &reading) {
    for (Group &g : groups)
        if (!g.text.isEmpty()) g.text = toCodePage(withCarets(reading.text(g.text)), 1252);
    return groups;
}

// Whether a part of their object says something that ours does not.
bool saysMore(const std::vector<Group> &theirs, const std::vector<Group> &ours) {
    // Silence differs too: if they have nothing in this part and we would write something, they
    // would get back more than they gave.
    if (theirs.empty()) return !ours.empty();
    return std::ranges::any_of(theirs, [&](const Group &g) {
        // An empty text or a height of 0 says nothing, so ours may lack it. Another number that is
        // 0 does count: a 70 of 0 needs the same 70 among ours.
        const bool isEmpty = valueOf(g.code) == Value::Text ? g.text.isEmpty() : isHeight(g) && g.number == 0;
        const auto isThis = [&](const Group &own) { return own.code == g.code && lineOf(own) == lineOf(g); };
        return !isEmpty && std::ranges::none_of(ours, isThis);
    });
}

// Whether their dimension style leaves out a code that we always write, with another value than counts there then.
bool leavesOut(const Groups &theirs, const Groups &ours) {
    // If theirs has no 43 and ours writes 3.75, the result is true, as 0.38 was meant. If ours has
    // no 43 either, it reads as 0.38 and nothing differs.
    for (const auto &[code, usual] : {std::pair(43, 0.38), {141, 0.09}, {172, 0.}})
        if (!theirs.has(code) && ours.real(code, usual) != usual) return true;
    return false;
}

// What was kept of an object, and whether we would still write the same of it as then.
struct Kept {
    QByteArray text; // of which the codes are views
    Object codes{};
    bool unchanged = false;
};
std::optional<Kept> keptIn(const Properties &properties, const Object &ours) {
    const Property *property = properties.find(asItCame);
    // Latin-1 maps each byte to one character and back, so the bytes in code page 1252 pass
    // through the property's text unchanged.
    Kept kept{property ? property->text().toLatin1() : QByteArray()};
    // The digest is hexadecimal and holds no line break, so the first one ends it. A property
    // without any is not of this form and is ignored.
    const qsizetype end = kept.text.indexOf('\n');
    if (end < 0) return {};
    kept.unchanged = kept.text.first(end) == digest(ours);
    // The rest reads like an object in a file: 0 and the type, then marker, subclass and groups of
    // each part. The groups stay valid when a Kept is moved, as its text keeps its buffer.
    Source(QByteArrayView(kept.text).sliced(end + 1)).next(kept.codes);
    return kept;
}

// Unchanged: theirs stand in place of ours. Else only those follow that we never write, or leave empty.
void addPart(const KeptPart &part, const Object &theirs, bool unchanged, Object &ours) {
    std::vector<Group> &all = part.marker() == 1001 ? ours.data : ours.groups;
    const auto begins = [&](const Group &g) { return g.code == part.marker(); };
    const auto start = std::ranges::find_if(all, [&](const Group &g) { return begins(g) && g.text == part.subclass; });
    // Theirs are added only to a part that we write ourselves; without our marker there is no
    // place for them.
    if (start == all.end()) return;
    const auto givesWay = [&](const Group &g) {
        return part.has(g.code) && (unchanged || (valueOf(g.code) == Value::Text && g.text.isEmpty()));
    };
    const auto next = std::find_if(start + 1, all.end(), begins);
    // The erasing begins behind start, so start stays valid, and end is then the next marker or
    // the end of the list. Both are used below.
    const auto end = all.erase(std::remove_if(start + 1, next, givesWay), next);
    const auto isSaid = [&](int code) { return std::ranges::count(start + 1, end, code, &Group::code) > 0; };

    std::vector<Group> more = groupsIn(theirs, part);
    // A height also gives way where we wrote its point without one: their 31 is dropped if our 11
    // is there, since 31 - 20 = 11. Otherwise an old height would be joined to a new point.
    std::erase_if(more, [&](const Group &g) { return isSaid(g.code) || (isHeight(g) && isSaid(g.code - 20)); });
    // The kept text is gone once addOthersCodes returns, while ours goes on to be written.
    for (Group &g : more)
        g.text.detach(); // from the property's text
    // Extended data come here only when unchanged, so our own values have just been removed. With
    // none of theirs to follow, the application's marker would stand alone.
    if (part.marker() == 1001 && more.empty())
        all.erase(start);
    else
        all.insert(end, more.begin(), more.end());
}

// We write a dimension style's sizes as large as they are drawn, and a tick as an arrow.
void fitToOurs(Object &style) {
    // Taken before anything is changed. With a scale of 2, their 46 of 1.25 becomes 2.5, to match
    // our sizes, which have the scale in them already.
    const double scale = Groups(style).real(40, 1);
    // Their tick size would otherwise be added beside the arrow that we write for it.
    std::erase_if(style.groups, [](const Group &g) { return g.code == 142; });
    for (Group &g : style.groups)
        if (g.code == 46) g.number *= scale; // how far a line goes on beyond ticks
}

} // namespace

void storeOthersCodes(const Object &theirs, const Object &ours, const Reading &reading, Properties &in) {
    if (reading.file.version < 1015) return; // other codes
    QByteArray kept = "0\n" + theirs.type + '\n';
    bool differs = theirs.type == "DIMSTYLE" && leavesOut(theirs, ours);
    for (const KeptPart &part : partsOf(theirs.type)) {
        const std::vector<Group> groups = in1252(groupsIn(theirs, part), reading);
        differs = differs || saysMore(groups, groupsIn(ours, part));
        // The marker is written even when no group follows, so that part() later finds an empty
        // part instead of taking the whole object for it.
        kept += QByteArray::number(part.marker()) + '\n' + part.subclass + '\n';
        kept += linesOf(groups, 17);
    }
    // Stored only if a part differs, but then with all parts, because on writing, an unchanged
    // object has its kept codes replaced in each of them.
    if (differs) in.add(asItCame, QString::fromLatin1(digest(ours) + '\n' + kept));
}

void addOthersCodes(const Properties &properties, Object &ours) {
    std::optional<Kept> kept = keptIn(properties, ours);
    if (!kept) return;
    // An unchanged style gets their scale back together with their sizes, so only a changed one
    // needs fitting.
    if (!kept->unchanged && ours.type == "DIMSTYLE") fitToOurs(kept->codes);
    // A part whose codes belong together is dropped once ours has changed: a text that has moved
    // must not get single values of its old place.
    for (const KeptPart &part : partsOf(ours.type))
        if (kept->unchanged || !part.whole) addPart(part, kept->codes, kept->unchanged, ours);
}

// ---- Views, axes and page set-ups ---------------------------------------------------------------------------------

void storeUnused(const Object &theirs, const Reading &reading, Properties &in) {
    const bool isRecord = theirs.type != "PLOTSETTINGS";
    const QByteArray name = isRecord ? Groups(theirs).text(2) : theirs.part("AcDbPlotSettings").text(1);
    // The writer's object for an unused record has to give the same digest as this frame, or their
    // codes would only be added to it instead of replacing its own.
    Object frame{theirs.type, {}, {}}; // as it is written
    frame.add(100, partsOf(theirs.type).front().subclass);
    if (isRecord) frame.add(70, 0);
    Properties codes;
    storeOthersCodes(theirs, frame, reading, codes);
    const Property *kept = codes.find(asItCame);
    // The name becomes the first line, so it must not hold a line break itself. A record without a
    // name, or one that says no more than the frame, is not kept.
    if (kept && !name.isEmpty()) in.add(unusedOfOthers, reading.text(name).remove('\n') + '\n' + kept->text());
}

std::vector<Unused> unusedOf(const Document &document, const char *type) {
    std::vector<Unused> all;
    for (const Property &p : document.properties().items) {
        // The lines are 0 the name, 1 the digest, 2 the "0" that begins an object, and 3 its type.
        if (p.tag != unusedOfOthers || p.text().section('\n', 3, 3) != QLatin1String(type)) continue;
        all.push_back({p.text().section('\n', 0, 0), {}});
        // Without the name, the text has the form that addOthersCodes reads.
        all.back().codes.add(asItCame, p.text().section('\n', 1));
    }
    return all;
}

// ---- The header ---------------------------------------------------------------------------------------------------

namespace {

// Variables of release 2000 that tell how others work.
bool isSetting(const QByteArray &variable) {
    static const QByteArrayList all =
        QByteArray("$INSBASE $LIMMIN $LIMMAX $LIMCHECK $PLIMMIN $PLIMMAX $PLIMCHECK $PINSBASE $REGENMODE $FILLMODE "
                   "$QTEXTMODE $MIRRTEXT $ATTMODE $TRACEWID $CELTSCALE $DISPSILH $LUNITS $LUPREC $AUNITS $AUPREC "
                   "$ANGBASE $ANGDIR $SKETCHINC $FILLETRAD $ELEVATION $PELEVATION $THICKNESS $CHAMFERA $CHAMFERB "
                   "$CHAMFERC $CHAMFERD $SKPOLY $TDCREATE $TDUCREATE $TDINDWG $PLINEWID $PLINEGEN $SPLFRAME "
                   "$SPLINETYPE $SPLINESEGS $SURFTAB1 $SURFTAB2 $SURFTYPE $SURFU $SURFV $USERI1 $USERI2 $USERI3 "
                   "$USERI4 $USERI5 $USERR1 $USERR2 $USERR3 $USERR4 $USERR5 $WORLDVIEW $SHADEDGE $SHADEDIF $MAXACTVP "
                   "$UNITMODE $VISRETAIN $PSLTSCALE $TREEDEPTH $CMLJUST $CMLSCALE $MEASUREMENT $PROXYGRAPHICS "
                   "$ENDCAPS $JOINSTYLE $LWDISPLAY $XEDIT $PSTYLEMODE $HYPERLINKBASE $EXTNAMES $PSVPSCALE $OLESTARTUP "
                   "$DIMASO $DIMSHO")
            .split(' ');
    return all.contains(variable);
}

// Those that repeat the current dimension style.
bool isOfDimensions(const QByteArray &variable) {
    return std::ranges::any_of(headerNames(), [&](const auto &known) { return variable == known.second; });
}

} // namespace

static Object asWritten(const DimensionStyle &style) {
    Object values = valuesOf(style);
    addOthersCodes(style.properties, values);
    return values;
}

double scaleOf(const DimensionStyle &style) {
    const double scale = Groups(asWritten(style)).real(40, 1);
    // A scale of 0 or less cannot size anything, so it counts as 1.
    return scale > 0 ? scale : 1;
}

Object variablesOf(const DimensionStyle &current) {
    Object header;
    const Object written = asWritten(current);
    // Groups only points into the object, so the object needs a name here and must live as long.
    const Groups style = written;
    for (const auto &[code, name] : headerNames()) {
        const Group *g = style.find(code);
        if (!g) continue;
        // The header gives values by kind, not by the style's code: a 41 becomes a 40, a 3 becomes
        // a 1, and a 271 becomes a 70.
        int codeInHeader = 70;
        if (valueOf(code) == Value::Text) codeInHeader = 1;
        if (valueOf(code) == Value::Real) codeInHeader = 40;
        header.add(9, name);
        header.groups.push_back({codeInHeader, g->number, g->text});
    }
    return header;
}

void storeOthersVariables(const Object &header, const DimensionStyle &current, const Reading &reading, Properties &in) {
    if (reading.file.version < 1015) return;
    // The values that we write ourselves.
    QSet<QByteArray> usual{"9\n$INSBASE\n10\n0\n20\n0\n30\n0\n", "9\n$MEASUREMENT\n70\n1\n"};
    const Object ours = variablesOf(current), theirs{{}, in1252(header.groups, reading), {}};
    // A variable is compared as a whole, name and values together, so one with the same name but
    // another value is still kept.
    Groups(ours).each(9, [&](const Groups &variable) { usual.insert(linesOf(variable, 15)); });
    QByteArray kept;
    Groups(theirs).each(9, [&](const Groups &variable) {
        const QByteArray name = variable.text(9), lines = linesOf(variable, 15);
        if ((isSetting(name) || isOfDimensions(name)) && !usual.contains(lines)) kept += lines;
    });
    // HEADER serves as the type of an object, so that keptIn can read the variables like the codes
    // of a record.
    if (!kept.isEmpty()) in.add(asItCame, QString::fromLatin1(digest(asWritten(current)) + "\n0\nHEADER\n" + kept));
}

void addOthersVariables(const Properties &properties, const DimensionStyle &current, Object &header) {
    const std::optional<Kept> kept = keptIn(properties, asWritten(current));
    if (!kept) return;
    Groups(kept->codes).each(9, [&](const Groups &variable) {
        const QByteArray name = variable.text(9);
        // Once the current style has changed, their dimension variables would contradict it, so
        // ours stay. The other settings still go back.
        if (!kept->unchanged && isOfDimensions(name)) return;
        bool isSame = false;
        std::erase_if(header.groups, [&](const Group &own) {
            // The flag holds from one 9 to the next, so the values behind a name go with it. This
            // relies on the groups being visited in order.
            if (own.code == 9) isSame = own.text == name;
            return isSame;
        });
        // Copies the bytes, since these groups are views of a text that ends with this function
        // while the header lives on.
        for (const Group &g : variable)
            header.groups.push_back({g.code, g.number, QByteArray(g.text.data(), g.text.size())});
    });
}

} // namespace engine::files::dxf
