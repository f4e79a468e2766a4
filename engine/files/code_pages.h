// Texts of drawings that are kept in an 8-bit code page.
// Characters outside the page stand as \U+XXXX, double-byte ones also as \M+nXXXX.
#pragma once

#include <QByteArray>
#include <QString>

namespace engine::files {

// Pages are named by their Windows numbers: 1252, 932, 850 …; 28591 to 28599 are ISO 8859-1 to -9, 10000 is Macintosh.
// An unknown page counts as 1252.
QString fromCodePage(QByteArrayView bytes, int page);
QByteArray toCodePage(QStringView text, int page);

// A text file of whatever age: UTF-8 where it is that, else page 1252.
QString fromText(QByteArrayView bytes);

// The signs for \U+XXXX and \M+nXXXX; fromCodePage has done it already.
QString withoutEscapes(QString text);

} // namespace engine::files
