#include "files/code_pages.h"

#include <QStringDecoder>
#include <algorithm>
#include <array>
#include <map>
#include <mutex>

#ifdef Q_OS_WIN
#include <windows.h>
#else
#include <iconv.h>
#endif

namespace engine::files {
namespace {

#ifndef Q_OS_WIN
QByteArray iconvName(int page) {
    if (page == 10000) return "MACINTOSH";
    if (page > 28590 && page < 28600) return "ISO-8859-" + QByteArray::number(page - 28590);
    return "CP" + QByteArray::number(page);
}
#endif

// Bytes of any page to UTF-16; empty when the system has no such page or the bytes are none of it.
QString convert(QByteArrayView bytes, int page) {
    QString text(bytes.size() + 1, Qt::Uninitialized);
#ifdef Q_OS_WIN
    const int length = MultiByteToWideChar(page, 0, bytes.data(), static_cast<int>(bytes.size()),
                                           reinterpret_cast<wchar_t *>(text.data()), static_cast<int>(text.size()));
    text.truncate(length);
#else
    const iconv_t converter =
        iconv_open(Q_BYTE_ORDER == Q_LITTLE_ENDIAN ? "UTF-16LE" : "UTF-16BE", iconvName(page).constData());
    if (converter == reinterpret_cast<iconv_t>(-1)) return {};
    char *from = const_cast<char *>(bytes.data()), *to = reinterpret_cast<char *>(text.data());
    std::size_t fromLeft = bytes.size(), toLeft = text.size() * sizeof(QChar);
    iconv(converter, &from, &fromLeft, &to, &toLeft);
    iconv_close(converter);
    text.truncate(text.size() - static_cast<qsizetype>(toLeft / sizeof(QChar)));
#endif
    return text;
}

bool doubleBytes(int page) {
    return page == 932 || page == 936 || page == 949 || page == 950 || page == 1361;
}

// What each byte of a single-byte page means; bytes without a sign keep their number.
using Signs = std::array<char16_t, 256>;
const Signs &signsOf(int page) {
    static std::mutex guard;
    static std::map<int, Signs> known;
    const std::lock_guard lock(guard);
    const auto [found, isNew] = known.try_emplace(page);
    if (isNew) {
        const bool exists = !convert("A", page).isEmpty();
        for (int byte = 0; byte < 256; ++byte) {
            const char single = static_cast<char>(byte);
            const QString sign = byte < 0x80 ? QString() : convert({&single, 1}, exists ? page : 1252);
            found->second[byte] = sign.isEmpty() ? byte : sign[0].unicode();
        }
    }
    return found->second;
}

} // namespace

QString fromCodePage(QByteArrayView bytes, int page) {
    const auto isPlain = [](char byte) { return static_cast<uchar>(byte) < 0x80; };
    if (std::all_of(bytes.begin(), bytes.end(), isPlain)) return withoutEscapes(QString::fromLatin1(bytes));
    if (doubleBytes(page)) return withoutEscapes(convert(bytes, page));
    const Signs &signs = signsOf(page);
    QString text(bytes.size(), Qt::Uninitialized);
    for (qsizetype i = 0; i < bytes.size(); ++i)
        text[i] = QChar(signs[static_cast<uchar>(bytes[i])]);
    return withoutEscapes(std::move(text));
}

QByteArray toCodePage(QStringView text, int page) {
    QByteArray bytes;
    bytes.reserve(text.size());
    const Signs &signs = signsOf(doubleBytes(page) ? 1252 : page);
    for (const QChar sign : text) {
        const auto found = std::find(signs.begin() + 0x80, signs.end(), sign.unicode());
        if (sign.unicode() < 0x80)
            bytes += static_cast<char>(sign.unicode());
        else if (found != signs.end() && !doubleBytes(page) && sign.unicode() >= 0xA0) // what lies before is no sign
            bytes += static_cast<char>(found - signs.begin());
        else
            bytes += "\\U+" + QByteArray::number(sign.unicode(), 16).toUpper().rightJustified(4, '0');
    }
    return bytes;
}

QString fromText(QByteArrayView bytes) {
    QStringDecoder utf8(QStringDecoder::Utf8);
    const QString text = utf8(bytes);
    return utf8.hasError() ? fromCodePage(bytes, 1252) : withoutEscapes(text);
}

QString withoutEscapes(QString text) {
    if (!text.contains(u"\\U+") && !text.contains(u"\\M+")) return text;
    static constexpr int pages[] = {932, 950, 949, 1361, 936};
    QString signs;
    for (QStringView rest(text); !rest.isEmpty();) {
        bool isNumber = false;
        qsizetype used = 1;
        if (rest.startsWith(u"\\U+") && rest.size() >= 7) {
            const ushort sign = rest.mid(3, 4).toUShort(&isNumber, 16);
            if (isNumber) {
                signs += QChar(sign);
                used = 7;
            }
        } else if (rest.startsWith(u"\\M+") && rest.size() >= 8 && rest[3] >= u'1' && rest[3] <= u'5') {
            const ushort code = rest.mid(4, 4).toUShort(&isNumber, 16);
            if (isNumber) {
                const char both[] = {static_cast<char>(code >> 8), static_cast<char>(code)};
                signs += convert({both, 2}, pages[rest[3].unicode() - u'1']);
                used = 8;
            }
        }
        if (!isNumber) signs += rest[0];
        rest = rest.mid(used);
    }
    return signs;
}

} // namespace engine::files
