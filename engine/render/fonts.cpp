#include "render/fonts.h"
#include "render/text_run.h"

namespace engine::fonts {

namespace {

// Signs that switch a look on and off, beyond all letters.
constexpr char32_t underline = 0x110000, overline = 0x110001, strikeOut = 0x110002;

// The letters as they are shown: %%c %%d %%p are signs, %%u %%o %%k switch, %%nnn is a letter's number.
template <class Each>
void eachSign(QStringView string, Each each) {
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
                shown = string.mid(i + 2, 3).toUInt(&number);
                used = 5;
                if (!number || string.size() < i + used || shown < 32) shown = 0;
            }
            if (shown != 0) {
                each(shown);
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
        if (sign < underline) width += face.glyph(sign).advance;
    });
    return width;
}

const TextStyle &styleOf(const Document &document, TextStyleId id) {
    static const TextStyle plain;
    const TextStyle *style = document.textStyles().find(id);
    return style ? *style : plain;
}
const Face &faceOf(const TextStyle &style) {
    return face(style.font, style.look & TextStyle::Bold, style.look & TextStyle::Italic);
}

double heightOr(const Document &document, double own, const TextStyle &style) {
    return own > 0 ? own : style.height > 0 ? style.height : document.current().textHeight;
}
double heightOf(const Document &document, const Text &text, const TextStyle &style, double unitsPerMm) {
    return text.fixedHeight != 0 ? std::abs(text.fixedHeight) / 100. * unitsPerMm
                                 : heightOr(document, text.height, style);
}

Run layOut(const Face &face, const TextStyle &style, QStringView string) {
    Run run;
    run.strokes = face.strokes;
    const struct Line {
        char32_t sign;
        double y;
    } lines[] = {{underline, -0.2}, {overline, face.ascent}, {strikeOut, 0.35}};
    double since[] = {-1, -1, -1}; // where each line began
    if (style.look & TextStyle::Underline) since[0] = 0;
    if (style.look & TextStyle::StrikeOut) since[2] = 0;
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
        if (!glyph.path.isEmpty()) run.letters.push_back({&glyph, run.width});
        run.width += glyph.advance;
    });
    for (int line = 0; line < 3; ++line)
        end(line);
    return run;
}

// Text of one or more lines about its anchor: what boxes and letters have in common.
struct Block {
    const TextStyle &style;
    const Face &face;
    double height, stretch; // of letters, and their width to height
    std::vector<QString> lines;
    std::vector<double> widths;
    double first = 0, pitch = 0; // base line of the first line, and how far down the next one is
    HAlign align;
    Transform place; // from about the anchor into the drawing

    double left(std::size_t line) const {
        const double width = widths[line];
        return align == HAlign::Right ? -width : align == HAlign::Centre ? -width / 2 : 0;
    }
    Corners corners() const {
        Box box;
        for (std::size_t i = 0; i < lines.size(); ++i)
            box.add({left(i), 0}), box.add({left(i) + widths[i], 0});
        const double bottom = first - pitch * double(lines.size() - 1) - face.descent * height;
        const double top = first + face.ascent * height;
        const double x = style.effects & TextStyle::Mirrored ? -1 : 1,
                     y = style.effects & TextStyle::UpsideDown ? -1 : 1;
        const Box shown({box.min.x * x, bottom * y}, {box.max.x * x, top * y});
        return {place(shown.min), place({shown.max.x, shown.min.y}), place(shown.max),
                place({shown.min.x, shown.max.y})};
    }
    std::vector<Run> runs() const {
        const double x = style.effects & TextStyle::Mirrored ? -1 : 1,
                     y = style.effects & TextStyle::UpsideDown ? -1 : 1;
        std::vector<Run> all;
        for (std::size_t i = 0; i < lines.size(); ++i) {
            Run run = layOut(face, style, lines[i]);
            run.toDrawing = place * Transform{x, 0, 0, y} * Transform::move({left(i), first - pitch * double(i)}) *
                            Transform{height * stretch, 0, height * std::tan(style.oblique), height};
            all.push_back(std::move(run));
        }
        return all;
    }
};

Block block(const Document &document, const Text &text, double stretch, std::vector<QString> lines, double spacing,
            double unitsPerMm) {
    const TextStyle &style = styleOf(document, text.style);
    const Face &face = faceOf(style);
    Block block{style,
                face,
                heightOf(document, text, style, unitsPerMm),
                stretch > 0 ? stretch : 1,
                std::move(lines),
                {},
                0,
                0,
                text.horizontal,
                {}};
    for (const QString &line : block.lines)
        block.widths.push_back(measure(face, line) * block.height * block.stretch);
    block.pitch = linePitch * spacing * block.height;
    const double below = block.pitch * double(block.lines.size() - 1);
    switch (text.vertical) {
    case VAlign::Top:
        block.first = -block.height;
        break;
    case VAlign::Middle:
        block.first = (below - block.height) / 2;
        break;
    case VAlign::Bottom:
        block.first = below + face.descent * block.height;
        break;
    default:
        break;
    }
    block.place = Transform::move(text.position) * Transform::rotate({}, text.rotation);
    return block;
}
Block block(const Document &document, const Text &text, double unitsPerMm) {
    return block(document, text, text.widthFactor, {text.string}, 1, unitsPerMm);
}
Block block(const Document &document, const MultilineText &text, double unitsPerMm) {
    return block(document, text.text, styleOf(document, text.text.style).widthFactor, lines(document, text),
                 text.lineSpacing > 0 ? text.lineSpacing : 1, unitsPerMm);
}

Letters joined(const std::vector<Run> &runs) {
    Letters letters;
    letters.path.setFillRule(Qt::WindingFill);
    for (const Run &run : runs) {
        letters.path.addPath(run.path());
        letters.strokes = run.strokes;
    }
    return letters;
}

} // namespace

QPainterPath Run::path(bool small) const {
    QPainterPath path;
    path.setFillRule(Qt::WindingFill);
    const Transform &t = toDrawing;
    for (const Letter &letter : letters) {
        const Point at = t({letter.x, 0});
        if (small) {
            const QPainterPath &lines = letter.glyph->small;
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
        path.lineTo(point(bar.to, bar.y));
        if (!strokes) {
            path.lineTo(point(bar.to, bar.y + barHeight));
            path.lineTo(point(bar.from, bar.y + barHeight));
            path.closeSubpath();
        }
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
    const double radius = text.radius + face.descent * height;
    if (text.radius <= 0) return {};
    const Run whole = layOut(face, style, text.string);
    const double middle = text.start + normalAngle(text.end - text.start) / 2;
    std::vector<Run> all;
    for (const Run::Letter &letter : whole.letters) {
        const double advance = letter.glyph->advance;
        const double angle = middle + (whole.width / 2 - letter.x - advance / 2) * height * stretch / radius;
        Run run{{{letter.glyph, 0}}, {}, advance, whole.strokes, {}};
        run.toDrawing = Transform::move(polar(text.centre, angle, radius)) * Transform::rotate({}, angle - pi / 2) *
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

double width(const Document &document, const QString &string, TextStyleId id, double height) {
    const TextStyle &style = styleOf(document, id);
    return measure(faceOf(style), string) * heightOr(document, height, style);
}

double height(const Document &document, const Text &text, double unitsPerMm) {
    return heightOf(document, text, styleOf(document, text.style), unitsPerMm);
}

std::vector<QString> lines(const Document &document, const MultilineText &text) {
    const TextStyle &style = styleOf(document, text.text.style);
    const Face &face = faceOf(style);
    const double room =
        text.width / (heightOr(document, text.text.height, style) * (style.widthFactor > 0 ? style.widthFactor : 1));
    std::vector<QString> lines;
    for (const QString &paragraph : text.text.string.split(u'\n')) {
        if (text.width <= 0) {
            lines.push_back(paragraph);
            continue;
        }
        const double blank = measure(face, u" ");
        QStringList words = paragraph.split(u' ');
        QString line = words.takeFirst();
        double width = measure(face, line);
        for (const QString &word : words) {
            const double wide = measure(face, word);
            if (width + blank + wide > room) {
                lines.push_back(line);
                line = word;
                width = wide;
            } else {
                line += u' ' + word;
                width += blank + wide;
            }
        }
        lines.push_back(line);
    }
    return lines;
}

Letters letters(const Document &document, const Text &text, double unitsPerMm) {
    return joined(runs(document, text, unitsPerMm));
}
Letters letters(const Document &document, const MultilineText &text, double unitsPerMm) {
    return joined(runs(document, text, unitsPerMm));
}
Letters letters(const Document &document, const ArcText &text) {
    return joined(runs(document, text));
}

} // namespace engine::fonts
