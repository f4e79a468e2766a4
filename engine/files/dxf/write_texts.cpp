// Texts of one and of several lines, and attributes.
#include "files/dxf/writing.h"
#include "files/exchange/codes.h"
#include "files/exchange/formatted_text.h"

namespace engine::files::dxf {
namespace {

// All that texts and attributes share; the vertical alignment stands in different places.
void addText(const Text &text, Object &o, Writing &writing) {
    // A style that isn't found gives null, which leaves out 51 and 71; group 7 names the style
    // either way.
    const TextStyle *style = writing.document.textStyles().find(text.style);
    // Only the groups are taken over, with their own 100 "AcDbText" in front. The type that
    // valuesOf() sets is dropped, so the caller's ATTDEF or ATTRIB stands.
    const Object values = valuesOf(text);
    o.groups.insert(o.groups.end(), values.groups.begin(), values.groups.end());
    if (style && style->oblique != 0) o.addAngle(51, style->oblique);
    if (style && style->effects) o.add(71, style->effects);
    o.add(7, writing.of(text.style));
}

// The caller gives the code, 73 in TEXT and 74 in both kinds of attribute. The base line is number
// 0 and is left out, as readers take it by default.
void addVertical(const Text &text, int code, Object &o) {
    if (const int vertical = alignmentTo({text.horizontal, text.vertical}).second) o.add(code, vertical);
}

} // namespace

void write(const Text &text, Object &o, Parts &, const Entity &, Writing &writing) {
    o.type = "TEXT";
    addText(text, o, writing);
    // The class name stands here a second time: in DXF the vertical alignment of a TEXT belongs
    // behind this second mark, so it must come before 73.
    o.add(100, "AcDbText");
    addVertical(text, 73, o);
}

void write(const AttributeDefinition &definition, Object &o, Parts &, const Entity &, Writing &writing) {
    const Attribute &attribute = *definition.attribute;
    o.type = "ATTDEF";
    addText(attribute.text, o, writing);
    o.add(100, "AcDbAttributeDefinition");
    o.add(3, encoded(attribute.prompt));
    o.add(2, encoded(attribute.tag));
    o.add(70, int(attribute.hidden));
    addVertical(attribute.text, 74, o);
}

void write(const Attribute &attribute, Object &o, Writing &writing) {
    o.type = "ATTRIB";
    addText(attribute.text, o, writing);
    o.add(100, "AcDbAttribute");
    o.add(2, encoded(attribute.tag));
    o.add(70, int(attribute.hidden));
    addVertical(attribute.text, 74, o);
}

void write(const MultilineText &several, Object &o, Parts &, const Entity &, Writing &writing) {
    const Text &text = several.text;
    o.type = "MTEXT";
    o.add(100, "AcDbMText");
    o.add(10, text.position);
    o.add(40, text.height);
    o.add(41, double(several.width));
    // One number holds both directions, unlike the pairs of TEXT; a text on the base line counts
    // as one at the bottom.
    o.add(71, attachmentTo({text.horizontal, text.vertical}));
    o.add(72, 5); // written as the style says
    QByteArray content = encoded(withFormat(text.string, *several.looks));
    // Cuts by encoded bytes, not by characters. 600 bytes give two groups 3 of 250 and a last
    // group 1 of 100; exactly 250 go into group 1 alone. The pieces must stay in this order, with
    // group 1 behind them.
    for (; content.size() > 250; content.remove(0, 250))
        o.add(3, content.first(250));
    o.add(1, content);
    o.add(7, writing.of(text.style));
    if (text.rotation != 0) o.addAngle(50, text.rotation);
    o.add(73, 1);
    o.add(44, double(several.lineSpacing));
}

} // namespace engine::files::dxf
