// The program's text files are Windows-1252. One that an editor has saved as UTF-8 is read as well.
#pragma once

#include "files/code_pages.h"

#include <QStringDecoder>

inline QString DeWindows1252(QByteArrayView bytes) {
    QStringDecoder utf8(QStringDecoder::Utf8);
    const QString text = utf8(bytes);
    return utf8.hasError() ? engine::files::fromCodePage(bytes, 1252) : engine::files::withoutEscapes(text);
}
// Signs that it lacks become \U+XXXX, which reads back.
inline QByteArray AWindows1252(QStringView text) {
    return engine::files::toCodePage(text, 1252);
}
