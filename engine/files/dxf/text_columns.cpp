// Texts in columns, as they come since release 2018.
#include "files/dxf/reading.h"
#include "files/exchange/codes.h"
#include "render/fonts.h"

namespace engine::files::dxf {
namespace {

MultilineText partOf(const MultilineText &whole, qsizetype from, qsizetype to) {
    MultilineText part = whole;
    part.text.string = whole.text.string.sliced(from, to - from);
    const std::vector<LetterLook> &all = *whole.looks;
    // Finds the look in force at the first letter. With looks from 0, 10 and 20, a part from 12 to
    // 25 gets 20 here and steps back to 10; in the part they begin at 0 and 8.
    auto next = std::ranges::upper_bound(all, from, {}, &LetterLook::from);
    if (next != all.begin()) --next; // the part begins with this one
    std::vector<LetterLook> looks;
    for (; next != all.end() && next->from < to; ++next) {
        LetterLook look = *next;
        look.from = std::max(0, look.from - std::int32_t(from));
        if (look != LetterLook()) looks.push_back(std::move(look));
    }
    part.looks.clear();
    if (!looks.empty()) part.looks = std::move(looks);
    return part;
}

} // namespace

// The ends are positions of line breaks in the whole text and must be sorted, as they are searched
// by halves. A text that never breaks into a second column comes back unchanged.
std::vector<MultilineText> partColumns(const MultilineText &text, const std::vector<qsizetype> &ends,
                                       const Groups &layout, const Document &document) {
    std::vector<double> rooms = layout.reals(46); // how high each column is; 0: the rest goes there
    if (rooms.empty()) rooms.push_back(layout.real(41));
    const double width = layout.real(44), gutter = layout.real(45), step = width + gutter;
    double most = layout.integer(72); // the last one takes the rest
    // Without a count it follows from the whole width: 32 with columns of 10 and gutters of 1
    // gives 33 / 11 = 3.
    if (most <= 0 && step > 0) most = std::round((layout.real(42) + gutter) / step);
    const double height = fonts::height(document, text.text),
                 pitch = fonts::linePitch * (text.lineSpacing > 0 ? text.lineSpacing : 1) * height;

    std::vector<MultilineText> columns;
    qsizetype begin = 0, at = 0;
    int lines = 0;
    for (const QString &line : fonts::lines(document, text)) {
        const double room = rooms[std::min(columns.size(), rooms.size() - 1)];
        // Tests whether one more line fits: with height 1, pitch 1.5 and room 4, three lines reach
        // exactly 4 and the fourth is too much. The small excess forgives rounding, and the last
        // column is never full.
        const bool isFull = room > 0 && height + lines * pitch > 1.001 * room && double(columns.size() + 1) < most;
        // at - 1 is the break before this line, which belongs to neither column. A column takes at
        // least one line, even when its room is too small.
        if (lines > 0 && (isFull || std::ranges::binary_search(ends, at - 1))) {
            columns.push_back(partOf(text, begin, at - 1));
            begin = at;
            lines = 0;
        }
        at += line.size() + 1;
        ++lines;
    }
    if (columns.empty()) return {text};
    columns.push_back(partOf(text, begin, text.text.string.size()));

    const int anchor = attachmentTo({text.text.horizontal, text.text.vertical}) - 1; // 0 to 8, row by row
    // Each column keeps its horizontal alignment, so the first one moves by none, half or all of
    // the difference between one column and the whole row. With three columns of 10 and gutters of
    // 1 that is 0, -11 or -22.
    const double left = anchor % 3 / 2. * (width - (double(columns.size()) * step - gutter)),
                 up = anchor / 3 / 2. * layout.real(43);
    const bool fromTheRight = layout.integer(74) != 0;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        Text &column = columns[i].text;
        const std::size_t place = fromTheRight ? columns.size() - 1 - i : i;
        // The shift is meant along the lines of the text, so it turns with them. The height is
        // already in it, hence the alignment to the top below.
        column.position = column.position + Transform::rotate({}, column.rotation)({left + double(place) * step, up});
        column.vertical = VAlign::Top;
    }
    return columns;
}

} // namespace engine::files::dxf
