// Tags, names of rooms and the like stand on many entities: while a file is read, those that say the same share it.
#pragma once

#include <QString>

namespace engine::files {

QString repeated(const QString &text);

} // namespace engine::files
