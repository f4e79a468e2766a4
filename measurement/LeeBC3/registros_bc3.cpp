/*
 * Cuts the bytes of a BC3 file into records and turns their fields into texts and numbers, or
 * writes such records. Lee settles one code page for the whole file, then stores each record as a
 * letter and a view, so the bytes must outlive what it returns. Fields are found by Corta only
 * when asked for, and decoded by texto, parrafos or Numero. Escribe goes the other way and always
 * writes Windows bytes; free texts need Limpio first, since Escribe lets separators through.
 */
#include "registros_bc3.h"

#include <QHash>
#include <QVarLengthArray>

namespace medicion::bc3 {
namespace {

// What the bytes from 80 on mean.
constexpr char16_t Pagina437[] = u"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜ¢£¥₧ƒáíóúñÑªº¿⌐¬½¼¡«»░▒▓│┤╡╢╖╕╣║╗╝╜╛┐"
                                 u"└┴┬├─┼╞╟╚╔╩╦╠═╬╧╨╤╥╙╘╒╓╫╪┘┌█▄▌▐▀αßΓπΣσµτΦΘΩδ∞φε∩≡±≥≤⌠⌡÷≈°∙·√ⁿ²■ ";
constexpr char16_t Pagina850[] = u"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜø£Ø×ƒáíóúñÑªº¿®¬½¼¡«»░▒▓│┤ÁÂÀ©╣║╗╝¢¥┐"
                                 u"└┴┬├─┼ãÃ╚╔╩╦╠═╬¤ðÐÊËÈıÍÎÏ┘┌█▄¦Ì▀ÓßÔÒõÕµþÞÚÛÙýÝ¯´-±‗¾¶§÷¸°¨·¹³²■ ";
// 128 signs and the closing zero: a sign lost or added would shift all the later ones.
static_assert(std::size(Pagina437) == 129 && std::size(Pagina850) == 129);
// Windows, but with the Spanish letters of DOS: many files mix both.
constexpr char16_t PaginaWindows[] =
    u"€üéƒ„…†‡ˆ‰Š‹Œ\uFFFDŽ\uFFFD\uFFFD‘’“”•–—˜™š›œ\uFFFDžŸáíóúñÑªº¨©ª«¬-®¯°±²³´µ¶·¸¹º»¼½¾¿"
    u"ÀÁÂÃÄÅÆÇÈÉÊËÌÍÎÏÐÑÒÓÔÕÖ×ØÙÚÛÜÝÞßàáâãäåæçèéêëìíîïðñòóôõö÷øùúûüýþÿ";
static_assert(std::size(PaginaWindows) == 129);

// Many files say DOS and are written in Windows, or hold both: their small letters tell.
const char16_t *paginaDeclarada(const QByteArray &bytes) {
    // Without a heading, or without 850 or 437 in its fifth field, the answer is null and Lee
    // falls back to PaginaWindows.
    const qsizetype heading = bytes.indexOf("~V");
    if (heading < 0) return nullptr;
    const qsizetype end = bytes.indexOf("\n~", heading);
    const QByteArray page = bytes.mid(heading, end < 0 ? 1000 : end - heading).split('|').value(5);
    if (!page.contains("850") && !page.contains("437")) return nullptr;
    const auto letters = [&bytes](QByteArrayView some) {
        return std::ranges::count_if(bytes, [some](char c) { return uchar(c) >= 0x80 && some.contains(c); });
    };
    // The same six letters, á é í ó ú ñ, as Windows writes them and as DOS does. With 10 of the
    // first and 3 of the second the heading is overruled; with as many of each it is believed.
    if (letters("\xE1\xE9\xED\xF3\xFA\xF1") > letters("\xA0\x82\xA1\xA2\xA3\xA4")) return nullptr;
    return page.contains("850") ? Pagina850 : Pagina437;
}

bool esSalto(char c) { // some programs end their lines or files with other signs
    return c == '\n' || c == '\r' || c == '\0' || c == '\x1A';
}

} // namespace

// Without a separator the whole rest is the part and the field becomes empty, so further calls go
// on giving empty parts.
QByteArrayView Corta(QByteArrayView &field, char separator) {
    const qsizetype end = field.indexOf(separator);
    const QByteArrayView part = end < 0 ? field : field.first(end);
    field = end < 0 ? QByteArrayView() : field.sliced(end + 1);
    return part;
}

// Walks from the first field at each call. In "a|b|" field 2 is "b" and field 3 is empty.
QByteArrayView Registro::campo(int n) const {
    QByteArrayView rest = campos, field;
    while (n--)
        field = Corta(rest, '|');
    return field;
}

QString Registros::parrafos(QByteArrayView field) const {
    QString text;
    if (!pagina)
        text = QString::fromUtf8(field);
    else {
        text.resize(field.size());
        std::ranges::transform(field, text.begin(), [this](char c) {
            return QChar(uchar(c) < 0x80 ? char16_t(c) : pagina[uchar(c) - 0x80]);
        });
    }
    // Pairs go first, or "\r\n" would become two breaks.
    return text.remove(u'\x1A').replace("\r\n", "\n").replace(u'\r', u'\n').replace(QChar(0), u'\n');
}

QString Registros::texto(QByteArrayView field) const {
    // Nothing takes the place of a break: "ladri\r\nllo" becomes "ladrillo".
    return parrafos(field).remove(u'\n');
}

Registros Lee(const QByteArray &bytes) {
    Registros read;
    // Plain ASCII is valid UTF-8 too, so it needs no page.
    if (!bytes.isValidUtf8()) {
        read.pagina = paginaDeclarada(bytes);
        if (!read.pagina) read.pagina = PaginaWindows;
    }
    QByteArrayView file = bytes;
    if (file.startsWith("\xEF\xBB\xBF")) file = file.sliced(3);
    const auto begins = [&](qsizetype at) { // "~C|" does so within a line, too; any other "~" may belong to a text
        return at == 0 || esSalto(file[at - 1]) ||
               (at + 2 < file.size() && file[at + 1] >= 'A' && file[at + 1] <= 'Z' && file[at + 2] == '|');
    };
    // Gives the size of the file when no record follows, which ends the loop below; what stands
    // before the first record is skipped.
    const auto next = [&](qsizetype from) { // record
        while ((from = file.indexOf('~', from)) >= 0 && !begins(from))
            ++from;
        return from < 0 ? file.size() : from;
    };
    for (qsizetype start = next(0), end; start < file.size(); start = end) {
        end = next(start + 1);
        // "~C|a|b|\r\n" is cut behind its last "|". In "~C|a|b\r\n" a "b" stands there, so the
        // field is kept and only the line end goes.
        QByteArrayView record = file.sliced(start, end - start);
        // Behind the last "|" nothing counts, unless the field's own "|" is missing.
        if (const qsizetype behind = record.lastIndexOf('|') + 1;
            behind < record.size() && uchar(record[behind]) <= ' ')
            record.truncate(behind);
        // Stops at the "~" at the latest, so the record never gets empty here.
        while (esSalto(record.back()))
            record.chop(1);
        const char letter = record.size() > 1 ? record[1] : '\0';
        // Takes off "~C", so that field 1 is the first one behind the letter.
        Corta(record, '|');
        read.lista.push_back({letter, record});
    }
    return read;
}

Medida Numero(QByteArrayView field) {
    QVarLengthArray<char, 32> number;
    // Both "1.234,56" and "1,234.56" give 1234.56, but "1.234" gives 1.234: a lone separator is
    // always the decimal one.
    const qsizetype decimals = std::max(field.lastIndexOf(','), field.lastIndexOf('.'));
    for (qsizetype at = 0; at < field.size(); ++at)
        if (at == decimals)
            number << '.';
        else if (const char c = field[at]; c != ',' && c != '.' && c != ' ' && !esSalto(c))
            number << c;
    if (number.isEmpty()) return {};
    bool whole = false;
    double value = QByteArrayView(number).toDouble(&whole); // some programs write 0.00005 as 5E-05
    if (!whole) value = TextToFloat(QString::fromLatin1(number));
    return std::isfinite(value) ? Medida(value) : Medida();
}

QString DeWindows(const QByteArray &bytes) {
    QString text = QString::fromLatin1(bytes);
    // Only 80 to 9F differ from Latin-1 here. From A0 on the Latin-1 signs stay, unlike in Lee,
    // where A0 is "á".
    for (QChar &c : text)
        if (c.unicode() >= 0x80 && c.unicode() < 0xA0) c = PaginaWindows[c.unicode() - 0x80];
    return text;
}

QByteArray Escribe(char letter, const QStringList &fields) {
    static const QHash<char16_t, char> bytes = [] {
        QHash<char16_t, char> all;
        // "á" stands at A0 and at E1: the later byte overwrites the earlier one.
        for (int byte = 0x80; byte < 0x100; ++byte) // the later ones, of Windows, are those that others read too
            all[PaginaWindows[byte - 0x80]] = char(byte);
        return all;
    }();
    QString line = "~" + QString(QLatin1Char(letter)) + u'|' + fields.join(u'|') + "|\n";
    // Lone "\n" and "\r\n" both end as one "\r\n". The no-break space has no place in the page and
    // would be written as "?".
    line.replace("\r\n", "\n").replace("\n", "\r\n").replace(QChar::Nbsp, u' ');
    QByteArray written;
    written.reserve(line.size());
    for (const QChar c : std::as_const(line))
        written += c.unicode() < 0x80 ? char(c.unicode()) : bytes.value(c.unicode(), '?');
    return written;
}

QString Limpio(QString text) {
    // Lee would begin a record at a "~" that starts a line. Within a line "~C|" would do so too,
    // but its "|" is already gone.
    text.replace(u'|', u'/').replace(u'\\', u'/').replace("\n~", "\n-");
    if (text.startsWith(u'~')) text[0] = u'-';
    return text;
}

} // namespace medicion::bc3
