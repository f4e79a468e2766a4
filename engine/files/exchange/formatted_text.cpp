/*
 * Turns a text with format commands in it into plain text and a list of looks, and such a pair
 * back into one text. The reader goes over the text once: commands change the look in force,
 * groups save and restore it, and a letter whose look differs from that of the letter before
 * starts a new entry in the list. The way back writes an entry as a group of its own, never one
 * inside another. The two functions for carets are a separate step, which neither direction calls.
 */
#include "files/exchange/formatted_text.h"

#include "document/tables.h"
#include "files/exchange/true_color.h"

namespace engine::files {

namespace {

// Good for one text only, as read() moves the result out. It holds just a view, so the string must
// outlive it.
class FormatReader {
public:
    FormatReader(QStringView string, double whole) : text(string), height(whole) {}

    FormattedText read() {
        result.plain.reserve(text.size());
        // Commands move this same position on and leave it at the last character they used,
        // because the loop then steps past it. A backslash at the very end has no letter behind it
        // and stays as text.
        for (at = 0; at < text.size(); ++at) {
            const QChar c = text[at];
            if (c == u'{')
                outer.push_back(now);
            else if (c == u'}')
                leaveGroup();
            else if (c == u'\\' && at + 1 < text.size())
                command(text[++at]);
            else
                append(text.sliced(at, 1));
        }
        return std::move(result);
    }

private:
    // The start is made equal first, so that it makes no difference when the looks are compared.
    // From a{\Lb}c come two entries, an underlined one from 1 and a default one from 2. The a
    // needs none: text before the first entry has the default look.
    void append(QStringView letters) {
        now.from = result.looks.empty() ? 0 : result.looks.back().from;
        if (now != (result.looks.empty() ? LetterLook() : result.looks.back())) {
            now.from = std::int32_t(result.plain.size());
            result.looks.push_back(now);
        }
        result.plain += letters;
    }
    void leaveGroup() {
        // A closing brace without its opening one is left out of the text and changes nothing.
        if (outer.empty()) return;
        now = outer.back();
        outer.pop_back();
    }
    QStringView argument() { // up to its semicolon
        // Without a semicolon the rest of the text is the argument, and reading ends there.
        const qsizetype from = at + 1, end = text.indexOf(u';', from);
        at = end < 0 ? text.size() : end;
        return text.sliced(from, at - from);
    }
    QStringView numberArgument() { // others may leave out its semicolon
        const qsizetype from = ++at;
        const auto isOneOf = [&](QStringView signs) { return at < text.size() && signs.contains(text[at]); };
        while (isOneOf(u"0123456789.,+-") || text.sliced(at).startsWith(u"e-", Qt::CaseInsensitive))
            ++at;
        if (isOneOf(u"x")) ++at;
        const QStringView value = text.sliced(from, at - from);
        // Back to the last character of the number, or the loop would skip a letter: in \H2.5xabc
        // the value is 2.5x and the text goes on with a.
        if (!isOneOf(u";")) --at;
        return value;
    }
    void line(std::uint8_t which, bool on) { now.look = std::uint8_t(on ? now.look | which : now.look & ~which); }

    void command(QChar letter) {
        switch (letter.unicode()) {
        case 'N':
            // Taken before the new line is added, so it is the index of that '\n' itself.
            result.columnEnds.push_back(result.plain.size());
            return append(u"\n");
        case 'P':
        case 'X': // below the dimension line
            return append(u"\n");
        case '~':
            return append(u"\u00a0");
        case '\\':
        case '{':
        case '}':
            return append(text.sliced(at, 1));
        case 'L':
        case 'l':
            return line(TextStyle::Underline, letter == u'L');
        case 'K':
        case 'k':
            return line(TextStyle::StrikeOut, letter == u'K');
        case 'O':
        case 'o':
            return; // a line above
        case 'H': {
            const QStringView value = numberArgument();
            // The look holds a factor of the whole height. If that is 5, \H2.5; gives 0.5, and
            // \H2x; behind it doubles this to 1. Where the whole height isn't known, a plain
            // number gives 0 and is passed over.
            double size = height > 0 ? value.toDouble() / height : 0;
            if (value.endsWith(u'x')) size = now.height * value.chopped(1).toDouble();
            if (size > 0) now.height = float(size);
            return;
        }
        case 'W': {
            const QStringView value = numberArgument();
            if (!value.endsWith(u'x')) now.widthFactor = std::max(0.f, value.toFloat());
            return;
        }
        case 'F':
        case 'f':
            return font(argument().toString().split(u'|'));
        case 'C': {
            const int color = numberArgument().toInt();
            // Numbers outside 1 to 255 become 0, for which commands() writes nothing.
            now.color = color > 0 && color < 256 ? Color(color) : Color(0);
            return;
        }
        case 'c': { // blue, green, red
            const std::uint32_t color = numberArgument().toUInt();
            now.color = nearestColor((color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF));
            return;
        }
        case 'S':
            return stacked(argument().toString());
        case 'Q':
        case 'T':
        case 'A':
            // Read only so that the number doesn't end up in the text.
            numberArgument();
            return;
        case 'p':
            argument();
            return;
        default: // no format of theirs: it was meant as it stands
            append(text.sliced(at - 1, 2));
        }
    }
    // A fraction, written a^b, a/b or a#b, becomes a/b behind the text before it: 3 1/2. With one half empty it is an
    // exponent or an index.
    void stacked(QString parts) {
        // All three signs become a slash, so that one split does for them: 1#2 gives 1/2, while
        // "2^ " has nothing below and gives a raised 2.
        parts.replace(u'#', u'/').replace(u"^ "_qs, u"^"_qs).replace(u'^', u'/');
        const QString above = parts.section(u'/', 0, 0).trimmed(), below = parts.section(u'/', 1).trimmed();
        if (above == u"2" && below.isEmpty()) return append(u"\u00b2");
        if (above == u"3" && below.isEmpty()) return append(u"\u00b3");
        if (above.isEmpty() || below.isEmpty()) return append(above + below);
        const bool number = !result.plain.isEmpty() && result.plain.back().isDigit() && above.front().isDigit();
        append((number ? u" "_qs : QString()) + above + u'/' + below);
    }
    // A font's name with its options: b1 bold, i1 italic.
    void font(const QStringList &parts) {
        now.font = parts.front();
        // An option that isn't there counts as off, so a font command sets both anew.
        line(TextStyle::Bold, parts.contains(u"b1"));
        line(TextStyle::Italic, parts.contains(u"i1"));
    }

    QStringView text;
    const double height;
    qsizetype at = 0;
    LetterLook now;
    std::vector<LetterLook> outer;
    FormattedText result;
};

QString commands(const LetterLook &look) {
    QString out;
    const auto has = [&](int which) { return (look.look & which) != 0; };
    if (!look.font.isEmpty())
        out += look.font.endsWith(u".shx", Qt::CaseInsensitive)
                   ? u"\\F%1;"_qs.arg(look.font)
                   : u"\\f%1|b%2|i%3;"_qs.arg(look.font).arg(has(TextStyle::Bold)).arg(has(TextStyle::Italic));
    // Relative, so the whole height need not be known here. It multiplies the height in force,
    // which is 1 wherever withFormat() opens a group.
    if (look.height != 1) out += u"\\H%1x;"_qs.arg(look.height);
    if (look.widthFactor > 0) out += u"\\W%1;"_qs.arg(look.widthFactor);
    if (look.color) out += u"\\C%1;"_qs.arg(look.color);
    if (has(TextStyle::Underline)) out += u"\\L";
    if (has(TextStyle::StrikeOut)) out += u"\\K";
    return out;
}

} // namespace

FormattedText withoutFormat(QStringView text, double height) {
    return FormatReader(text, height).read();
}

QString withFormat(QStringView plain, const std::vector<LetterLook> &looks) {
    QString out;
    out.reserve(plain.size() + 16);
    auto next = looks.begin();
    bool inside = false;
    for (qsizetype i = 0; i < plain.size(); ++i) {
        // The looks must be in the order of their starts. Where several start at one letter, the
        // last one holds and those before it leave at most an empty group.
        for (; next != looks.end() && next->from <= i; ++next) {
            if (inside) out += u'}';
            const QString look = commands(*next);
            // The default look has no commands and needs no group: it is enough to close the one
            // before.
            inside = !look.isEmpty();
            if (inside) out += u'{' + look;
        }
        const QChar c = plain[i];
        if (c == u'\n') {
            out += u"\\P";
        } else if (c == QChar(QChar::Nbsp)) {
            out += u"\\~";
        } else {
            if (c == u'\\' || c == u'{' || c == u'}') out += u'\\';
            out += c;
        }
    }
    if (inside) out += u'}';
    return out;
}

QString withoutCarets(QString text) {
    // The search goes on behind what was just replaced, so a caret won back from "^ " isn't read
    // again: "^ J" becomes ^J and not a new line.
    for (qsizetype i = text.indexOf(u'^'); i >= 0 && i + 1 < text.size(); i = text.indexOf(u'^', i + 1)) {
        const char16_t next = text[i + 1].unicode();
        if (next == u' ')
            text.remove(i + 1, 1);
        else if (next >= u'@' && next <= u'_')
            text.replace(i, 2, QChar(next - u'@'));
    }
    return text;
}

QString withCarets(QString text) {
    for (qsizetype i = 0; i < text.size(); ++i) {
        const char16_t c = text[i].unicode();
        // A new line, 10, becomes ^J, as J stands 10 behind '@'. withoutCarets() turns both forms
        // back.
        if (c == u'^')
            text.insert(++i, u' ');
        else if (c < u' ')
            text.replace(i++, 1, QString(u'^') + QChar(c + u'@'));
    }
    return text;
}

} // namespace engine::files
