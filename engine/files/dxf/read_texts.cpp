// Texts of one and of several lines, and attributes.
#include "files/dxf/reading.h"
#include "files/exchange/codes.h"
#include "files/exchange/formatted_text.h"
#include "geometry/curves.h"
#include "render/fonts.h"

namespace engine::files::dxf {
namespace {

// Mirrored, upside-down and slanted texts say so themselves; ours have it from their style.
TextStyleId styleWith(std::uint8_t effects, double oblique, TextStyleId id, Reading &reading) {
    TextStyle turned = reading[id];
    // Compared by the remainder, so slants that differ by whole turns count as equal.
    const bool slants = std::abs(std::remainder(turned.oblique - oblique, 2 * pi)) > 1e-6;
    if (turned.effects == effects && !slants) return id;
    turned.id = {};
    // The name is made from the differences, so the same wish leads to the same style again:
    // STANDARD with effects 4 and a slant of 15 degrees becomes STANDARD_4_I15.
    if (turned.effects != effects) turned.name += u'_' + QString::number(effects);
    if (slants) turned.name += "_I" + QString::number(std::remainder(oblique, 2 * pi) * 180 / pi, 'g', 4);
    turned.effects = effects;
    if (slants) turned.oblique = std::remainder(oblique, 2 * pi);
    // The drawing may have this style from an earlier text. If not, it is noted in `missing`, as
    // readers must not change the drawing.
    const TextStyleId known = reading.document.textStyles().id(turned.name);
    return known ? known : reading.missing.add(std::move(turned));
}

// Shared by texts and attributes, which differ in the code of the vertical alignment: 73 for the
// one, 74 for the other.
Text textOf(const Object &o, Reading &reading, int verticalCode) {
    const Groups g = o;
    const int horizontal = g.integer(72), vertical = g.integer(verticalCode);
    Text text{reading.text(g.text(1)), g.point(10), g.real(40), g.angle(50), float(g.real(41, 1))};
    text.style = reading.textStyle(g.has(7) ? g.text(7) : QByteArray("STANDARD"));
    text.style = styleWith(std::uint8_t(g.integer(71) & (TextStyle::Mirrored | TextStyle::UpsideDown)), g.angle(51),
                           text.style, reading);
    const bool between = horizontal == 3 || horizontal == 5; // from one point to the other
    if (between) {
        // Two points set the direction, and group 50 no longer counts.
        text.rotation = angle(text.position, g.point(11));
        const double room = distance(text.position, g.point(11));
        const double natural = fonts::width(reading.document, text.string, text.style, text.height);
        // Letters are stretched to fill the room: a natural width of 40 between points 50 apart
        // gives 1.25. With no room or no width the factor of the file stays.
        if (room > 0 && natural > 0) text.widthFactor = float(room / natural); // as high as the file says
    } else {
        const Alignment alignment = alignmentFrom(horizontal, vertical);
        text.horizontal = alignment.horizontal;
        text.vertical = alignment.vertical;
        // Aligned texts are placed by the second point; the first serves only when that is
        // missing. Plain left texts on the baseline keep the first.
        if (horizontal != 0 || vertical != 0) text.position = g.point(11, text.position);
    }
    return text;
}

} // namespace

void readText(const Object &o, Reading &reading, Shapes &out) {
    out.push_back(textOf(o, reading, 73));
}

Attribute readAttribute(const Object &o, Reading &reading) {
    const Groups g = o;
    Attribute attribute;
    attribute.tag = reading.text(g.text(2));
    attribute.prompt = reading.text(g.text(3));
    attribute.text = textOf(o, reading, 74);
    attribute.layer = reading.layer(g.text(8));
    Properties exact; // no place for it
    attribute.color = colorOf(g, 256, exact);
    attribute.hidden = g.integer(70) & 1;
    return attribute;
}

void readAttributeDefinition(const Object &o, Reading &reading, Shapes &out) {
    Attribute attribute = readAttribute(o, reading);
    attribute.layer = {}; // the entity's
    attribute.color = colorByLayer;
    out.push_back(AttributeDefinition{std::move(attribute)});
}

std::vector<qsizetype> setFormatted(const QString &content, MultilineText &text) {
    // text.text.height must be set by now, as formats are measured against it.
    FormattedText formatted = withoutFormat(content, text.text.height);
    text.text.string = std::move(formatted.plain);
    // One look for the whole text hands its factor over to the height: 2.5 with a factor of 2
    // becomes 5 with a factor of 1.
    if (formatted.looks.size() == 1 && formatted.looks[0].from == 0) // all of it
        text.text.height *= std::exchange(formatted.looks[0].height, 1.f);
    if (!formatted.looks.empty()) text.looks = std::move(formatted.looks);
    return std::move(formatted.columnEnds);
}

// A text may have an area that hides others below it.
static Polyline backdropOf(MultilineText lines, double beyond, Fill fill, const Document &document) {
    // The box is taken from the unturned text and its corners are turned afterwards. The box of a
    // turned text would be upright and too large. The rotation must be cleared before the box is
    // asked for.
    const Transform turned = Transform::rotate(lines.text.position, std::exchange(lines.text.rotation, 0));
    Polyline area{.closed = true, .fill = std::move(fill)};
    for (const Point corner : document.box(Entity{.shape = std::move(lines)}).grown(beyond).corners())
        area.vertices.push_back({turned(corner)});
    return area;
}

void readMultilineText(const Object &o, Reading &reading, Shapes &out) {
    const Groups g = o;
    QByteArray content; // a character may be cut in two
    for (const Group &part : g)
        if (part.code == 3 || part.code == 1) content += part.text;
    MultilineText result;
    Text &text = result.text;
    text.position = g.point(10);
    text.height = g.real(40);
    // All pieces are decoded together, and only after the height is known, which setFormatted
    // needs.
    const std::vector<qsizetype> columnEnds = setFormatted(reading.text(content), result);
    text.style = reading.textStyle(g.has(7) ? g.text(7) : QByteArray("STANDARD"));
    const Alignment alignment = attachmentFrom(g.integer(71, 1));
    text.horizontal = alignment.horizontal;
    text.vertical = alignment.vertical;
    const bool seenFromBehind = g.point(210, {0, 0, 1}).z < 0;
    for (const Group &turn : g) { // the last one counts
        // Seen from behind, the angle runs the other way round: 30 degrees become 150.
        if (turn.code == 50) text.rotation = (seenFromBehind ? 180 - turn.number : turn.number) * pi / 180;
        // The search starts at this very group, so it finds this direction and not an earlier one.
        if (turn.code == 11) text.rotation = angle({}, Groups(&turn, g.end()).point(11));
    }
    result.width = float(g.real(41));
    result.lineSpacing = float(g.real(44, 1));
    const auto add = [&](MultilineText column) {
        if (seenFromBehind) {
            // Mirrored on its own baseline, so that the position stays where it is.
            const Transform mirror = Transform::mirror(text.position, polar(text.position, text.rotation, 1));
            column = std::get<MultilineText>(curves::transformed(column, mirror));
        }
        if (const int backdrop = g.integer(90); backdrop & 3) {
            Fill fill{.kind = Fill::Solid, .color = colorFrom(g.integer(63, 256)), .outline = false};
            // Bit 2 wins over the colour: the area then only hides what is below.
            if (backdrop & 2) fill = Fill{.outline = false, .mask = true};
            // Added before the text, which would otherwise lie beneath it. Group 45 counts the
            // text height as 1: 1.5 leaves a border of half the height, 1 unit for a height of 2.
            out.push_back(backdropOf(column, (g.real(45, 1.5) - 1) * text.height, std::move(fill), reading.document));
        }
        out.push_back(std::move(column));
    };
    const Groups layout(o.embedded.data(), o.embedded.data() + o.embedded.size());
    // Without columns, or without the embedded object that describes them, the text stays whole.
    if (layout.integer(71) == 0) return add(result);
    const std::vector<MultilineText> columns = partColumns(result, columnEnds, layout, reading.document);
    // Reported only if the text really falls apart into several.
    if (columns.size() > 1) reading.messages.add(Loaded::Problem::Redrawn, QStringLiteral("MTEXT"));
    std::ranges::for_each(columns, add);
}

} // namespace engine::files::dxf
