// The program's text files are Windows-1252. One that an editor has saved as UTF-8 is read as well.
#pragma once

#include "files/code_pages.h"

inline QString DeWindows1252(QByteArrayView bytes) {
    return engine::files::fromText(bytes);
}
// Signs that it lacks become \U+XXXX, which reads back.
inline QByteArray AWindows1252(QStringView text) {
    return engine::files::toCodePage(text, 1252);
}
