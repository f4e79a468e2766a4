/*
 * Turns the texts of a drawing into runs of letters, each with its transform, and derives boxes,
 * carets and line breaks from the same measures. Straight text goes through a Block: block() picks
 * style, face and height, add() puts pieces on lines, stack() places the lines about the anchor,
 * and runs(), corners() or caret() read the result. For multiline text, spans() wraps the lines
 * and eachLook() splits them where the look changes. Letters are measured with capitals 1 high and
 * scaled by the transform. Text on an arc needs no Block; its letters are placed one by one.
 */
#include "render/fonts.h"
#include "render/text_run.h"

namespace engine::fonts {

namespace {

// Signs that switch a look on and off, beyond all letters.
constexpr char32_t underline = 0x110000, overline = 0x110001, strikeOut = 0x110002;

// The letters as they are shown: %%c %%d %%p are signs, %%u %%o %%k switch, %%nnn is a letter's number.
template <class Each>
void eachSign(QStringView string, Each each) {
    // Both measure() and layOut() read strings through here, so that widths and letters agree on
    // what a code is. A code that is not understood leaves `shown` at 0, and its first "%" is then
    // passed on as an ordinary letter.
    for (qsizetype i = 0; i < string.size(); ++i) {
        const char16_t sign = string[i].unicode();
        if (sign == u'%' && i + 2 < string.size() && string[i + 1] == u'%') {
            char32_t shown = 0;
            qsizetype used = 3;
            switch (string[i + 2].toLower().unicode()) {
            case u'c':
                shown = U'Ø';
                break;
            case u'd':
                shown = U'°';
                break;
            case u'p':
                shown = U'±';
                break;
            case u'%':
                shown = U'%';
                break;
            case u'u':
                shown = underline;
                break;
            case u'o':
                shown = overline;
                break;
            case u'k':
                shown = strikeOut;
                break;
            default:
                bool number = false;
                // Three digits are needed: "%%065" gives 65, an "A", and uses five characters,
                // while "%%65" at the end of a string stays as written. Three digits reach 999 at
                // most, far below the switches from 0x110000 on.
                shown = string.mid(i + 2, 3).toUInt(&number);
                used = 5;
                if (!number || string.size() < i + used || shown < 32) shown = 0;
            }
            if (shown != 0) {
                each(shown);
                // One less than the code's length, as the loop adds the last step.
                i += used - 1;
                continue;
            }
        }
        if (QChar::isHighSurrogate(sign) && i + 1 < string.size() && string[i + 1].isLowSurrogate()) {
            each(QChar::surrogateToUcs4(string[i], string[i + 1]));
            ++i;
        } else {
            each(sign < 32 ? U' ' : char32_t(sign)); // tabs and the like
        }
    }
}

double measure(const Face &face, QStringView string) {
    double width = 0;
    eachSign(string, [&](char32_t sign) {
        // Switches have no width and must not reach glyph(), which would make a letter of them.
        if (sign < underline) width += face.glyph(sign).advance;
    });
    return width;
}

const TextStyle &styleOf(const Document &document, TextStyleId id) {
    // Stands in for a style id that the document does not have. Being static, it can be returned
    // by reference and kept in a Block.
    static const TextStyle plain;
    const TextStyle *style = document.textStyles().find(id);
    return style ? *style : plain;
}
const Face &faceOf(const TextStyle &style) {
    return face(style.font, style.look & TextStyle::Bold, style.look & TextStyle::Italic);
}

double heightOr(const Document &document, double own, const TextStyle &style) {
    // The text's own height goes first, then the style's, then the document's current one; 0 or
    // less means not set.
    return own > 0 ? own : style.height > 0 ? style.height : document.current().textHeight;
}
double heightOf(const Document &document, const Text &text, const TextStyle &style, double unitsPerMm) {
    // fixedHeight is in hundredths of a millimetre on paper: 250 at 2 units a millimetre gives a
    // height of 5. It wins over the other heights unless it is 0, and its sign does not matter.
    return text.fixedHeight != 0 ? std::abs(text.fixedHeight) / 100. * unitsPerMm
                                 : heightOr(document, text.height, style);
}

Run layOut(const Face &face, std::uint8_t look, QStringView string) {
    Run run;
    run.strokes = face.strokes;
    const struct Line {
        char32_t sign;
        double y;
    } lines[] = {{underline, -0.2}, {overline, face.ascent}, {strikeOut, 0.35}};
    // The place at which each bar was switched on, or -1 while it is off; the index is the sign's
    // distance from `underline`, so the order must be that of `lines`. With letters 1 wide,
    // "%%uAB%%uC" opens at 0 and closes at 2, which gives one bar from 0 to 2. If the look
    // underlines already, the first %%u switches that off.
    double since[] = {-1, -1, -1}; // where each line began
    if (look & TextStyle::Underline) since[0] = 0;
    if (look & TextStyle::StrikeOut) since[2] = 0;
    const auto end = [&](int line) {
        if (since[line] >= 0 && run.width > since[line]) run.bars.push_back({since[line], run.width, lines[line].y});
    };
    eachSign(string, [&](char32_t sign) {
        if (sign >= underline) {
            const int line = int(sign - underline);
            end(line);
            since[line] = since[line] < 0 ? run.width : -1;
            return;
        }
        const Glyph &glyph = face.glyph(sign);
        // Blanks have no path: they move the pen but put no letter into the run.
        if (!glyph.path.isEmpty()) run.letters.push_back({&glyph, run.width});
        run.width += glyph.advance;
    });
    // A bar that is still on runs to the end of the text.
    for (int line = 0; line < 3; ++line)
        end(line);
    return run;
}

// Letters that look the same.
struct Hand {
    const Face &face;
    double height, stretch; // of letters, and their width to height
    std::uint8_t look;
    Color color = 0;

    double measure(QStringView string) const { return fonts::measure(face, string) * height * stretch; }
};
double orOne(double factor) {
    return factor > 0 ? factor : 1;
}
Hand handOf(const TextStyle &style, const Face &usual, double height, const LetterLook &own) {
    // Letters with a font of their own do not inherit bold, italic or bars from the style; those
    // without one add their look to it.
    const std::uint8_t look = own.look | (own.font.isEmpty() ? style.look : 0);
    // `usual` has to be the face of `style`: it is taken without a lookup when neither font nor
    // look differs.
    return {own.font.isEmpty() && look == style.look
                ? usual
                : face(own.font.isEmpty() ? style.font : own.font, look & TextStyle::Bold, look & TextStyle::Italic),
            height * orOne(own.height), orOne(own.widthFactor > 0 ? own.widthFactor : style.widthFactor), look,
            own.color};
}

struct Span {
    qsizetype from, to;
};
// use(Span, const LetterLook &) for each stretch of one look; for an empty span as well.
template <class Use>
void eachLook(const MultilineText &text, Span span, Use use) {
    static const LetterLook usual;
    const std::vector<LetterLook> &looks = *text.looks;
    // The looks must be sorted by `from`; the one before `next` is in force. With looks from 0 and
    // 5, the span 3 to 8 gives 3 to 5 with the first and 5 to 8 with the second. Letters before
    // the first look get the default one.
    auto next = std::upper_bound(looks.begin(), looks.end(), span.from,
                                 [](qsizetype at, const LetterLook &look) { return at < look.from; });
    // Tested at the end, so that an empty line is reported once and still gets a height from its
    // look.
    do {
        const qsizetype end = next == looks.end() ? span.to : std::min<qsizetype>(span.to, next->from);
        use(Span{span.from, end}, next == looks.begin() ? usual : *std::prev(next));
        span.from = end;
    } while (span.from < span.to && next++ != looks.end());
}

// The lines of a text, as wrapped.
std::vector<Span> spans(const Document &document, const MultilineText &text) {
    const QStringView string = text.text.string;
    const TextStyle &style = styleOf(document, text.text.style);
    const Face &face = faceOf(style);
    // A fixed height is not asked for here, so the lines break at the same words whatever
    // unitsPerMm is.
    const double height = heightOr(document, text.text.height, style);
    const auto measure = [&](qsizetype from, qsizetype to) {
        double width = 0;
        eachLook(text, {from, to}, [&](Span part, const LetterLook &look) {
            width += handOf(style, face, height, look).measure(string.sliced(part.from, part.to - part.from));
        });
        return width;
    };
    const auto until = [&](QChar sign, qsizetype from, qsizetype end) {
        const qsizetype at = string.first(end).indexOf(sign, from);
        return at < 0 ? end : at;
    };
    std::vector<Span> lines;
    // "<=" lets an empty string give one empty line, and a line break at the very end one more.
    for (qsizetype start = 0; start <= string.size();) {
        const qsizetype end = until(u'\n', start, string.size());
        Span line{start, text.width > 0 ? until(u' ', start, end) : end};
        double width = line.to < end ? measure(line.from, line.to) : 0;
        while (line.to < end) {
            const qsizetype word = until(u' ', line.to + 1, end);
            const double blank = measure(line.to, line.to + 1), wide = measure(line.to + 1, word);
            // With a width of 10 and letters and blanks 1 wide, "aaaa bbbb cc" comes to 9 after
            // two words; the third would make 12 and starts a new line. The blank at the break
            // belongs to neither line. A single word that is too wide is not cut.
            if (width + blank + wide > text.width) {
                lines.push_back(line);
                line.from = line.to + 1;
                width = wide;
            } else {
                width += blank + wide;
            }
            line.to = word;
        }
        lines.push_back(line);
        start = end + 1;
    }
    return lines;
}

// Text of one or more lines about its anchor: what boxes and letters have in common.
struct Block {
    struct Piece {
        QString string;
        Hand hand;
        std::size_t line;
        double along, width; // from the line's beginning
    };
    struct Line {
        qsizetype from = 0;           // its first letter
        double width = 0, height = 0; // of its highest letters
        double base = 0;
    };
    const TextStyle &style;
    const Face &face;
    HAlign align;
    Transform place; // from about the anchor into the drawing
    std::vector<Piece> pieces{};
    std::vector<Line> lines{};

    // There has to be a line already. The piece begins where the line ended so far, and the
    // highest hand sets the line's height.
    void add(QString string, const Hand &hand) { // to the last line
        Line &line = lines.back();
        const double width = hand.measure(string);
        pieces.push_back({std::move(string), hand, lines.size() - 1, line.width, width});
        line.width += width;
        line.height = std::max(line.height, hand.height);
    }
    void stack(VAlign vertical, double spacing) {
        // The step down to a line is measured by that line's own height, so a line of large
        // letters moves away from the one above it.
        for (std::size_t i = 1; i < lines.size(); ++i)
            lines[i].base = lines[i - 1].base - linePitch * spacing * lines[i].height;
        const double below = -lines.back().base;
        // Until here the first base line is at 0 and the last at -below. Middle centres what lies
        // between the top of the first capitals and the last base line: with below 2 and height 1
        // the shift is 0.5, and the text reaches from 1.5 to -1.5. Bottom also leaves room for the
        // descent; Baseline keeps the first line on the anchor.
        const double first = vertical == VAlign::Top      ? -lines.front().height
                             : vertical == VAlign::Middle ? (below - lines.front().height) / 2
                             : vertical == VAlign::Bottom ? below + face.descent * lines.back().height
                                                          : 0;
        for (Line &line : lines)
            line.base += first;
    }

    double left(const Line &line) const {
        return align == HAlign::Right ? -line.width : align == HAlign::Centre ? -line.width / 2 : 0;
    }
    // Flips about the anchor, before the text is turned and moved into the drawing, so the anchor
    // itself stays where it is.
    Transform turned() const {
        return place * Transform{style.effects & TextStyle::Mirrored ? -1. : 1, 0, 0,
                                 style.effects & TextStyle::UpsideDown ? -1. : 1};
    }
    Point start(const Piece &piece) const { return {left(lines[piece.line]) + piece.along, lines[piece.line].base}; }
    Caret caret(qsizetype position) const {
        // The last line that begins at or before the position. The first one is left out of the
        // search, so there is a line to step back to even for a position before it.
        const auto after =
            std::find_if(lines.begin() + 1, lines.end(), [&](const Line &line) { return line.from > position; });
        const Line &line = *std::prev(after);
        double along = left(line);
        position -= line.from;
        for (const Piece &piece : pieces)
            if (&lines[piece.line] == &line && position > 0) {
                along += piece.hand.measure(QStringView(piece.string).left(position));
                position -= piece.string.size();
            }
        return {turned()({along, line.base - face.descent * line.height}),
                turned()({along, line.base + face.ascent * line.height})};
    }
    Corners corners() const {
        Box box;
        for (const Line &line : lines)
            box.add({left(line), 0}), box.add({left(line) + line.width, 0});
        // Height comes from the first and last line alone, width from the widest extent of all
        // lines.
        const double bottom = lines.back().base - face.descent * lines.back().height;
        const double top = lines.front().base + face.ascent * lines.front().height;
        const double x = style.effects & TextStyle::Mirrored ? -1 : 1,
                     y = style.effects & TextStyle::UpsideDown ? -1 : 1;
        const Box shown({box.min.x * x, bottom * y}, {box.max.x * x, top * y});
        return {place(shown.min), place({shown.max.x, shown.min.y}), place(shown.max),
                place({shown.min.x, shown.max.y})};
    }
    std::vector<Run> runs() const {
        std::vector<Run> all;
        for (const Piece &piece : pieces) {
            const Hand &hand = piece.hand;
            Run run = layOut(hand.face, hand.look, piece.string);
            run.color = hand.color;
            // Read from the right: scale and slant the letters, move them to the piece's start,
            // then flip and place. The slant moves points sideways by their height: with height 2
            // and a tangent of 0.25, the top of a capital goes from (0, 1) to (0.5, 2).
            run.toDrawing =
                turned() * Transform::move(start(piece)) *
                Transform{hand.height * hand.stretch, 0, hand.height * std::tan(style.oblique), hand.height};
            all.push_back(std::move(run));
        }
        return all;
    }
};

Block block(const Document &document, const Text &text) {
    const TextStyle &style = styleOf(document, text.style);
    // Has no lines yet. The two functions below add at least one before stack(), which reads the
    // first and the last.
    return {style, faceOf(style), text.horizontal,
            Transform::move(text.position) * Transform::rotate({}, text.rotation)};
}
Block block(const Document &document, const Text &text, double unitsPerMm) {
    Block block = fonts::block(document, text);
    const TextStyle &style = block.style;
    block.lines.emplace_back();
    // The width factor is the text's own here, not the style's. The string stays one line: a line
    // break in it is shown as a blank.
    block.add(text.string,
              {block.face, heightOf(document, text, style, unitsPerMm), orOne(text.widthFactor), style.look});
    block.stack(text.vertical, 1);
    return block;
}
Block block(const Document &document, const MultilineText &text, double unitsPerMm) {
    Block block = fonts::block(document, text.text);
    const double height = heightOf(document, text.text, block.style, unitsPerMm);
    for (const Span &line : spans(document, text)) {
        block.lines.push_back({line.from});
        eachLook(text, line, [&](Span part, const LetterLook &look) {
            block.add(text.text.string.sliced(part.from, part.to - part.from),
                      handOf(block.style, block.face, height, look));
        });
    }
    block.stack(text.text.vertical, orOne(text.lineSpacing));
    return block;
}

} // namespace

QPainterPath Run::path(bool small) const {
    QPainterPath path;
    // Where letters or bars overlap, the winding rule keeps them filled; odd-even would cut holes.
    path.setFillRule(Qt::WindingFill);
    const Transform &t = toDrawing;
    for (const Letter &letter : letters) {
        const Point at = t({letter.x, 0});
        if (small) {
            const QPainterPath &lines = letter.glyph->small;
            // `small` has straight lines only, so each element is either a move or a line, and the
            // points can be mapped directly into the one path.
            for (int i = 0; i < lines.elementCount(); ++i) {
                const QPainterPath::Element e = lines.elementAt(i);
                const QPointF to(t.a * e.x + t.c * e.y + at.x, t.b * e.x + t.d * e.y + at.y);
                e.isMoveTo() ? path.moveTo(to) : path.lineTo(to);
            }
            continue;
        }
        path.addPath(QTransform(t.a, t.b, t.c, t.d, at.x, at.y).map(letter.glyph->path));
    }
    for (const Bar &bar : bars) {
        const auto point = [&](double x, double y) {
            const Point p = t({x, y});
            return QPointF(p.x, p.y);
        };
        path.moveTo(point(bar.from, bar.y));
        // Fonts of strokes get a bar as a single line, outlines get a rectangle that reaches from
        // bar.y up by barHeight.
        if (!strokes) { // the way round that letters go, or they would cancel out where they meet
            path.lineTo(point(bar.from, bar.y + barHeight));
            path.lineTo(point(bar.to, bar.y + barHeight));
        }
        path.lineTo(point(bar.to, bar.y));
        if (!strokes) path.closeSubpath();
    }
    return path;
}

std::vector<Run> runs(const Document &document, const Text &text, double unitsPerMm) {
    return block(document, text, unitsPerMm).runs();
}
std::vector<Run> runs(const Document &document, const MultilineText &text, double unitsPerMm) {
    return block(document, text, unitsPerMm).runs();
}
std::vector<Run> runs(const Document &document, const ArcText &text) {
    const TextStyle &style = styleOf(document, text.style);
    const Face &face = faceOf(style);
    const double height = heightOr(document, text.height, style),
                 stretch = style.widthFactor > 0 ? style.widthFactor : 1;
    const double middle = text.start + normalAngle(text.end - text.start) / 2;
    // The tolerance keeps rounding from deciding: an arc whose middle is at pi may have a sine of
    // about -1e-16 and still counts as the upper half.
    const double side = std::sin(middle) < -1e-9 ? -1 : 1; // the lower half is read from within
    // In the upper half the base line lies on `radius`, with the descent outside the arc. In the
    // lower half the letters point to the centre, so their base line lies one height further out
    // and their tops touch `radius`.
    const double radius = text.radius + face.descent * height, base = side > 0 ? radius : radius + height;
    // Has to come before the loop, which divides by `radius`.
    if (text.radius <= 0) return {};
    const Run whole = layOut(face, style.look, text.string);
    std::vector<Run> all;
    for (const Run::Letter &letter : whole.letters) {
        const double advance = letter.glyph->advance;
        // The angle of the letter's middle, with the whole text centred on `middle`. Two letters 1
        // wide, of height 1 on radius 10, stand at +0.05 and -0.05 from it in the upper half. In
        // the lower half the signs change, so that the text still reads from left to right.
        const double angle = middle + side * (whole.width / 2 - letter.x - advance / 2) * height * stretch / radius;
        Run run{{{letter.glyph, 0}}, {}, advance, whole.strokes, {}};
        // Read from the right: the letter is centred on its own angle, scaled and slanted, turned
        // upright to the arc and moved onto the base line. At the top, an angle of pi / 2, the
        // turn is 0.
        run.toDrawing = Transform::move(polar(text.centre, angle, base)) *
                        Transform::rotate({}, angle - side * pi / 2) *
                        Transform{height * stretch, 0, height * std::tan(style.oblique), height} *
                        Transform::move({-advance / 2, 0});
        all.push_back(std::move(run));
    }
    return all;
}

Corners corners(const Document &document, const Text &text, double unitsPerMm) {
    return block(document, text, unitsPerMm).corners();
}
Corners corners(const Document &document, const MultilineText &text, double unitsPerMm) {
    return block(document, text, unitsPerMm).corners();
}

Caret caret(const Document &document, const Text &text, qsizetype position, double unitsPerMm) {
    return block(document, text, unitsPerMm).caret(position);
}
Caret caret(const Document &document, const MultilineText &text, qsizetype position, double unitsPerMm) {
    return block(document, text, unitsPerMm).caret(position);
}

// The style's width factor is not included.
double width(const Document &document, const QString &string, TextStyleId id, double height) {
    const TextStyle &style = styleOf(document, id);
    return measure(faceOf(style), string) * heightOr(document, height, style);
}

double height(const Document &document, const Text &text, double unitsPerMm) {
    return heightOf(document, text, styleOf(document, text.style), unitsPerMm);
}

// The strings keep their %% codes; the blanks and line breaks at which the text was split are
// gone.
std::vector<QString> lines(const Document &document, const MultilineText &text) {
    std::vector<QString> lines;
    for (const Span &line : spans(document, text))
        lines.push_back(text.text.string.sliced(line.from, line.to - line.from));
    return lines;
}

std::vector<std::pair<Text, Color>> pieces(const Document &document, const MultilineText &text) {
    const Block whole = block(document, text, 0);
    std::vector<std::pair<Text, Color>> pieces;
    for (const Block::Piece &piece : whole.pieces) {
        if (piece.string.isEmpty()) continue;
        Text own = text.text;
        own.string = piece.string;
        own.position = whole.turned()(whole.start(piece));
        own.height = piece.hand.height;
        own.widthFactor = float(piece.hand.stretch);
        // The position is already the left end of the piece's base line. With the alignment of the
        // whole text it would be shifted a second time.
        own.horizontal = HAlign::Left;
        own.vertical = VAlign::Baseline;
        pieces.emplace_back(std::move(own), piece.hand.color);
    }
    return pieces;
}

} // namespace engine::fonts
