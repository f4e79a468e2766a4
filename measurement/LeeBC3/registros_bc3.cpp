#include "registros_bc3.h"

#include <QHash>

namespace medicion::bc3 {
namespace {

// What the bytes from 80 on mean.
constexpr char16_t Pagina437[] = u"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜ¢£¥₧ƒáíóúñÑªº¿⌐¬½¼¡«»░▒▓│┤╡╢╖╕╣║╗╝╜╛┐"
                                 u"└┴┬├─┼╞╟╚╔╩╦╠═╬╧╨╤╥╙╘╒╓╫╪┘┌█▄▌▐▀αßΓπΣσµτΦΘΩδ∞φε∩≡±≥≤⌠⌡÷≈°∙·√ⁿ²■ ";
constexpr char16_t Pagina850[] = u"ÇüéâäàåçêëèïîìÄÅÉæÆôöòûùÿÖÜø£Ø×ƒáíóúñÑªº¿®¬½¼¡«»░▒▓│┤ÁÂÀ©╣║╗╝¢¥┐"
                                 u"└┴┬├─┼ãÃ╚╔╩╦╠═╬¤ðÐÊËÈıÍÎÏ┘┌█▄¦Ì▀ÓßÔÒõÕµþÞÚÛÙýÝ¯´-±‗¾¶§÷¸°¨·¹³²■ ";
static_assert(std::size(Pagina437) == 129 && std::size(Pagina850) == 129);
// Windows, but with the Spanish letters of DOS: many files mix both. From B0 on it is Latin 1.
constexpr char16_t Windows[] = u"€üéƒ„…†‡ˆ‰Š‹Œ\uFFFDŽ\uFFFD\uFFFD‘’“”•–—˜™š›œ\uFFFDžŸáíóúñÑªº¨©ª«¬-®¯";
static_assert(std::size(Windows) == 49);

char16_t deWindows(uchar byte) {
    return byte >= 0x80 && byte < 0xB0 ? Windows[byte - 0x80] : byte;
}

const char16_t *paginaDeclarada(const QByteArray &bytes) {
    for (const char letter : QByteArrayView("\xE1\xED\xF1\xF3")) // frequent in Windows, box lines and signs in DOS
        if (bytes.contains(letter)) return nullptr;
    const qsizetype heading = bytes.indexOf("~V");
    if (heading < 0) return nullptr;
    const qsizetype end = bytes.indexOf("\n~", heading);
    const QByteArray page = bytes.mid(heading, end < 0 ? 1000 : end - heading).split('|').value(5);
    return page.contains("850") ? Pagina850 : page.contains("437") ? Pagina437 : nullptr;
}

QString descifra(const QByteArray &bytes) {
    if (bytes.isValidUtf8()) return QString::fromUtf8(bytes);
    const char16_t *page = paginaDeclarada(bytes);
    QString text(bytes.size(), Qt::Uninitialized);
    std::transform(bytes.begin(), bytes.end(), text.begin(), [&](char c) {
        const uchar byte = uchar(c);
        return QChar(page && byte >= 0x80 ? page[byte - 0x80] : deWindows(byte));
    });
    return text;
}

Registro registro(QStringView text) {
    Registro record{text.size() > 1 ? text[1].unicode() : char16_t(0), {}};
    const qsizetype start = text.indexOf(u'|');
    if (start < 0) return record;
    for (const QStringView field : text.sliced(start + 1).split(u'|')) {
        record.campos << field.toString();
        if (record.letra != u'T' || record.campos.size() != 2) record.campos.last().remove(u'\n');
    }
    return record;
}

} // namespace

std::vector<Registro> Lee(const QByteArray &bytes) {
    QString text = descifra(bytes);
    if (text.startsWith(QChar::ByteOrderMark)) text.remove(0, 1);
    text.remove(u'\x1A').replace("\r\n", "\n").replace(u'\r', u'\n').replace(QChar(0), u'\n');

    std::vector<Registro> records;
    qsizetype start = text.startsWith(u'~') ? 0 : text.indexOf("\n~") + 1;
    if (start == 0 && !text.startsWith(u'~')) return records;
    while (start < text.size()) {
        qsizetype end = text.indexOf("\n~", start);
        if (end < 0) end = text.size();
        records.push_back(registro(QStringView(text).sliced(start, end - start)));
        start = end + 1;
    }
    return records;
}

Medida Numero(QString text) {
    text = text.trimmed().replace(u'.', u',');
    if (text.isEmpty()) return {};
    for (qsizetype decimals = text.lastIndexOf(u','), at; (at = text.indexOf(u',')) < decimals; --decimals)
        text.remove(at, 1);
    const double number = TextToFloat(text);
    return std::isfinite(number) ? Medida(number) : Medida();
}

QByteArray Escribe(const Registro &record) {
    static const QHash<char16_t, char> bytes = [] {
        QHash<char16_t, char> all;
        for (int byte = 0x80; byte < 0x100; ++byte) // the later ones, of Windows, are those that others read too
            all[deWindows(uchar(byte))] = char(byte);
        return all;
    }();
    QString line = u'~' + QString(QChar(record.letra)) + u'|' + record.campos.join(u'|') + "|\n";
    line.replace("\r\n", "\n").replace("\n", "\r\n").replace(QChar::Nbsp, u' ');
    QByteArray written;
    written.reserve(line.size());
    for (const QChar c : std::as_const(line))
        written += c.unicode() < 0x80 ? char(c.unicode()) : bytes.value(c.unicode(), '?');
    return written;
}

QString Limpio(QString text) {
    text.replace(u'|', u'/').replace(u'\\', u'/').replace("\n~", "\n-");
    if (text.startsWith(u'~')) text[0] = u'-';
    return text;
}

} // namespace medicion::bc3
