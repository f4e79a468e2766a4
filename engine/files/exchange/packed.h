// Parts of a drawing as text, in our own format, so that they grow with it. References to records are lost.
#pragma once

#include "files/native/fields.h"

namespace engine::files {

template <class Part>
QString packed(const Part &part) {
    static const native::Tables none;
    native::Writer writer(none);
    fields(writer, part);
    return QString::fromLatin1(writer.out.toBase64());
}
template <class Part>
Part unpacked(const QString &text) {
    static const native::Tables none;
    const QByteArray bytes = QByteArray::fromBase64(text.toLatin1());
    bool damaged = false;
    native::Reader reader(bytes, none, damaged);
    Part part;
    fields(reader, part);
    return part;
}

} // namespace engine::files
