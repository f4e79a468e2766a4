#include "files/exchange/formatted_text.h"

namespace engine::files {

FormattedText withoutFormat(QStringView text) {
    FormattedText result;
    QString &out = result.plain;
    out.reserve(text.size());
    const auto argument = [&](qsizetype &i) { // up to its semicolon
        const qsizetype from = i + 1, end = text.indexOf(u';', from);
        i = end < 0 ? text.size() : end;
        return text.sliced(from, i - from);
    };
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar c = text[i];
        if (c == u'{' || c == u'}') continue;
        if (c != u'\\' || i + 1 == text.size()) {
            out += c;
            continue;
        }
        switch (text[++i].unicode()) {
        case 'P':
        case 'X': // below the dimension line
        case 'N': // next column
            out += u'\n';
            break;
        case '~':
            out += QChar(QChar::Nbsp);
            break;
        case '\\':
        case '{':
        case '}':
            out += text[i];
            break;
        case 'L':
        case 'l':
        case 'O':
        case 'o':
        case 'K':
        case 'k':
            break; // lines below, above and through
        case 'H': {
            const QStringView value = argument(i);
            if (!out.isEmpty()) break;
            if (value.endsWith(u'x'))
                result.heightFactor = value.chopped(1).toDouble();
            else
                result.height = value.toDouble();
            break;
        }
        case 'W': {
            const QStringView value = argument(i);
            if (out.isEmpty() && !value.endsWith(u'x')) result.widthFactor = value.toDouble();
            break;
        }
        case 'F':
        case 'f': {
            const QStringView value = argument(i);
            if (out.isEmpty()) result.font = value.first(std::max<qsizetype>(0, value.indexOf(u'|'))).toString();
            break;
        }
        case 'S': { // one above the other: a^b, a/b, a#b
            QString parts = argument(i).toString();
            parts.replace(u'#', u'/').replace(u"^ "_qs, u"^"_qs).replace(u'^', u'/');
            while (parts.endsWith(u'/'))
                parts.chop(1);
            out += parts;
            break;
        }
        case 'Q':
        case 'T':
        case 'A':
        case 'C':
        case 'c':
        case 'p':
            argument(i);
            break;
        default: // no format of theirs: it was meant as it stands
            out += u'\\';
            out += text[i];
        }
    }
    return result;
}

QString withFormat(QStringView plain) {
    QString out;
    out.reserve(plain.size() + 16);
    for (const QChar c : plain) {
        if (c == u'\n') {
            out += u"\\P";
        } else if (c == QChar(QChar::Nbsp)) {
            out += u"\\~";
        } else {
            if (c == u'\\' || c == u'{' || c == u'}') out += u'\\';
            out += c;
        }
    }
    return out;
}

QString withoutCarets(QString text) {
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
        if (c == u'^')
            text.insert(++i, u' ');
        else if (c < u' ')
            text.replace(i++, 1, QString{u'^', QChar(c + u'@')});
    }
    return text;
}

} // namespace engine::files
