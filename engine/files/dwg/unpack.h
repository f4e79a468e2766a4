// The two ways in which DWG files since 2004 are packed. Both repeat what was there before, in codes of their own.
#pragma once

#include <QByteArray>

namespace engine::files::dwg {

// At most `most` bytes come out. Damaged input gives what was unpacked before the damage.
QByteArray unpack2004(QByteArrayView packed, qsizetype most);
QByteArray unpack2007(QByteArrayView packed, qsizetype most);

} // namespace engine::files::dwg
