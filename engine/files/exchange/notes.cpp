/*
 * Stores what the exchange formats have no place for as properties under reserved tags, and puts
 * it back after reading. Styles and layouts carry their notes among their own properties, and
 * restoring takes these out again; the drawing's notes are a separate set. Where a file states a
 * value itself, such as a layout's name or the unit, that value wins over the note, since another
 * program may have changed it. Text kept from other programs is not interpreted, except to scale
 * the lengths in it.
 */
#include "files/exchange/notes.h"

#include "files/exchange/extended_data.h"
#include "files/exchange/packed.h"

namespace engine::files {
namespace {
// Writing and reading meet only in these tags. With another spelling, notes in files already
// written would no longer be found.
const QString hiddenStyleTag = QStringLiteral("VARKO:HIDDEN"), thicknessTag = QStringLiteral("VARKO:THICKNESS"),
              layoutTag = QStringLiteral("VARKO:LAYOUT"), settingsTag = QStringLiteral("VARKO:SETTINGS"),
              propertiesTag = QStringLiteral("VARKO:PROPERTIES"), lookTag = QStringLiteral("VARKO:LOOK"),
              nameTag = QStringLiteral("VARKO:NAME"), missingTag = QStringLiteral("VARKO:MISSING"),
              alignmentTag = QStringLiteral("VARKO:ALIGNMENT"), groupTag = QStringLiteral("VARKO:GROUP"),
              referencesTag = QStringLiteral("VARKO:REFERENCES");
}

template <class A>
void fields(A &a, native::Of<A, EntityGroup> &v) {
    // The binding names all members in the order of the struct, so a new member has to be added
    // here too.
    auto &[name, description, selectable, members] = v;
    a(1, name);
    a(2, description);
    a(3, selectable, true);
    a(4, members);
}

DimensionStyle portable(DimensionStyle style) {
    // Only what differs from the default gets a note. The style is a copy, so the drawing's own
    // stays without them.
    if (style.hidden) style.properties.add(hiddenStyleTag, 1);
    if (style.minimumThickness != 0) style.properties.add(thicknessTag, style.minimumThickness);
    return style;
}
void restore(DimensionStyle &style) {
    style.hidden = style.properties.remove(hiddenStyleTag);
    // Read before the tag is removed, as the pointer leads into these properties. Without a note
    // the thickness stays as it is, whereas hidden becomes false.
    if (const Property *thickness = style.properties.find(thicknessTag)) style.minimumThickness = thickness->real();
    style.properties.remove(thicknessTag);
}

TextStyle portable(TextStyle style) {
    if (const int look = style.look & (TextStyle::Underline | TextStyle::StrikeOut))
        style.properties.add(lookTag, look);
    return style;
}
void restore(TextStyle &style) {
    // Added to the bits that are already set, so that what the file itself told of the look stays.
    if (const Property *look = style.properties.find(lookTag)) style.look |= std::uint8_t(look->integer());
    style.properties.remove(lookTag);
}

Properties notesOf(const Layout &layout) {
    Layout own = layout;
    // What others left is kept out of the packed text and goes beside it, so that it can return to
    // its application.
    own.properties.items.edit([](std::vector<Property> &items) {
        std::erase_if(items, [](const Property &p) { return p.tag == asItCame || isOfOthers(p); });
    });
    Properties notes;
    for (const Property &p : layout.properties.items)
        if (isOfOthers(p)) notes.add(p);
    notes.add(layoutTag, packed(own));
    return notes;
}
void restore(Layout &layout) {
    const Property *notes = layout.properties.find(layoutTag);
    if (!notes) return;
    Layout own = unpacked<Layout>(notes->text());
    // The note replaces the whole layout except for its name and the properties of others, which
    // come from the file. Both must be fetched before the layout is overwritten.
    own.name = layout.name;
    for (const Property &p : layout.properties.items)
        if (isOfOthers(p)) own.properties.add(p);
    layout = std::move(own);
}

// Whether a group of what others said is a length: of the header with the variable that it belongs to.
static bool isLength(const QString &type, const QString &variable, int code) {
    static const QStringList lengths{"$INSBASE",   "$LIMMIN",    "$LIMMAX",   "$TRACEWID", "$SKETCHINC", "$FILLETRAD",
                                     "$ELEVATION", "$THICKNESS", "$CHAMFERA", "$CHAMFERB", "$CHAMFERC",  "$PLINEWID"};
    const auto isOneOf = [code](auto... codes) { return ((code == codes) || ...); };
    if (type == u"HEADER") return lengths.contains(variable) && code >= 10 && code < 50;
    // Directions, the lens (42) and the twist of a view are no lengths in the model and keep their
    // values.
    if (type == u"VIEW") return isOneOf(10, 20, 12, 22, 32, 40, 41, 43, 44);
    if (type == u"UCS") return isOneOf(10, 20, 30);
    return type == u"PLOTSETTINGS" && isOneOf(48, 49, 140, 141, 143);
}

void scaleWhatOthersSaid(Properties &ofDrawing, double factor) {
    ofDrawing.items.edit([&](std::vector<Property> &items) {
        for (Property &item : items) {
            if (item.tag != unusedOfOthers && item.tag != asItCame) continue;
            QStringList lines = item.text().split('\n');
            // Codes with their values stand behind a check sum, that of a view behind its name.
            const qsizetype first = item.tag == asItCame ? 1 : 2;
            // The first pair names the type of the record; with too few lines it is empty, and
            // nothing counts as a length.
            const QString type = lines.value(first + 1);
            int flags = 0;
            QString variable;
            // The flags need a pass of their own, as they decide whether anything is scaled and
            // may stand behind the lengths.
            for (qsizetype i = first; i + 1 < lines.size(); i += 2)
                if (lines[i] == u"70") flags = int(lines[i + 1].toDouble());
            // Views of paper space and page set-ups of sheets measure paper, which the model's
            // unit doesn't change.
            const bool isOfSheet = (type == u"VIEW" && flags & 1) || (type == u"PLOTSETTINGS" && !(flags & 1024));
            for (qsizetype i = first; i + 1 < lines.size() && !isOfSheet; i += 2) {
                const int code = lines[i].toInt();
                // In the header a name with code 9 comes before its values, so it holds until the
                // next one. With factor 1000, a 40 of 0.5 behind $FILLETRAD becomes 500.
                if (code == 9) variable = lines[i + 1];
                // 17 digits bring a double back exactly.
                if (isLength(type, variable, code))
                    lines[i + 1] = QString::number(lines[i + 1].toDouble() * factor, 'g', 17);
            }
            item.value = lines.join('\n');
        }
    });
}

Properties notesOfMissing() {
    Properties notes;
    notes.add(missingTag, 1);
    return notes;
}
bool onlyForOthers(const Properties &notes) {
    return notes.has(missingTag);
}

void noteName(Properties &properties, const QString &name) {
    properties.add(nameTag, name);
}
QString extractName(Properties &properties) {
    const Property *noted = properties.find(nameTag);
    const QString name = noted ? noted->text() : QString();
    properties.remove(nameTag);
    return name;
}

std::vector<EntityGroup> groupsOf(const Document &document) {
    std::vector<EntityGroup> groups;
    for (const Property &p : document.properties().items) {
        if (p.tag != groupTag) continue;
        EntityGroup group = unpacked<EntityGroup>(p.text());
        // Only the result is thinned out; the drawing keeps its entries until setGroups() writes
        // them anew. A group without any member left isn't returned.
        std::erase_if(group.members, [&](Id id) { return !document.find(id); });
        if (!group.members.empty()) groups.push_back(std::move(group));
    }
    return groups;
}
void setGroups(Document &document, const std::vector<EntityGroup> &groups) {
    Properties properties = document.properties();
    // Each group is an entry of its own under the same tag, so all old ones go first. An empty
    // list thus removes all groups.
    properties.removeAll(groupTag);
    properties.items.edit([&](std::vector<Property> &items) {
        for (const EntityGroup &group : groups)
            items.push_back({groupTag, Property::Text, packed(group)});
    });
    document.setProperties(std::move(properties));
}

// Metre, centimetre, millimetre, foot, inch: in DXF and DWG they have these numbers.
constexpr std::array statedUnits{6, 5, 4, 2, 1};

int statedUnit(int unit) {
    // The sign doesn't count: 3 and -3 both give 4, and unitStated(4) gives 3. For 0 the
    // subtraction wraps round to a huge index, which the test turns into 0.
    const auto own = static_cast<std::size_t>(std::abs(unit)) - 1;
    return own < statedUnits.size() ? statedUnits[own] : 0;
}
int unitStated(int code) {
    const auto own = std::ranges::find(statedUnits, code);
    return own == statedUnits.end() ? 0 : static_cast<int>(own - statedUnits.begin()) + 1;
}

Properties notesOf(const Document &document) {
    Properties notes;
    notes.add(settingsTag, packed(document.settings()));
    // Both alignments have the same tag and are told apart by their order alone: horizontal first,
    // as restore() expects.
    notes.add(alignmentTag, int(document.current().horizontal));
    notes.add(alignmentTag, int(document.current().vertical));
    QStringList references;
    for (const Block &block : document.blocks())
        if (!block.file.isEmpty()) references += block.name;
    // Written even if there are no references, because listsReference() takes a missing list for
    // an older file.
    notes.add(referencesTag, references.join(u'\n'));
    Properties own = document.properties();
    for (const QString &tag : {groupTag, asItCame, unusedOfOthers}) // for which every file has a place
        own.removeAll(tag);
    if (!own.items.empty()) notes.add(propertiesTag, packed(own));
    return notes;
}
void restore(Document &document, const Properties &notes) {
    if (const Property *p = notes.find(settingsTag)) {
        Settings settings = unpacked<Settings>(p->text());
        // The unit from the file must be set before this call. If the note has -3 and the file 3,
        // the note's sign is kept; if the file has another unit, that one is taken, and with 0 the
        // note decides.
        const int stated = document.settings().realUnits; // others may have changed it since
        if (stated && std::abs(settings.realUnits) != stated) settings.realUnits = stated;
        document.setSettings(settings);
    }
    std::vector<int> alignment;
    for (const Property &p : notes.items)
        if (p.tag == alignmentTag) alignment.push_back(p.integer());
    // Anything but a full pair is ignored.
    if (alignment.size() == 2)
        document.changeCurrent([&](Current &c) {
            c.horizontal = HAlign(alignment[0]);
            c.vertical = VAlign(alignment[1]);
        });
    // This replaces all properties of the drawing, and the note has neither groups nor what others
    // said. Those have to be set afterwards, or they are lost.
    if (const Property *p = notes.find(propertiesTag)) document.setProperties(unpacked<Properties>(p->text()));
}

bool listsReference(const Properties &notes, const QString &block) {
    const Property *references = notes.find(referencesTag);
    if (!references) return notes.has(settingsTag); // before there was that list, only references named a file
    // Whole names are compared, so a block isn't taken for a reference because its name is part of
    // another.
    return references->text().split(u'\n').contains(block);
}

} // namespace engine::files
