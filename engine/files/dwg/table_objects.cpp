/*
 * Keeps the texts of a linetype's dashes in one run of bytes, each ended by a NUL and found again
 * by its place.
 */
#include "files/dwg/table_objects.h"

namespace engine::files::dwg {

QString LinetypeObject::textAt(int place) const {
    // A place counts characters: place 3 is byte 3, or byte 6 where the texts are wide.
    const qsizetype unit = wide ? 2 : 1, from = place * unit;
    if (place < 0 || from >= texts.size()) return {};
    const QByteArrayView rest = QByteArrayView(texts).sliced(from);
    if (!wide) return fromCodePage(rest.first(qstrnlen(rest.data(), rest.size())), codePage);
    QString text;
    // The low byte comes first. A single byte left at the end is no character and is passed over.
    for (qsizetype i = 0; i + 1 < rest.size(); i += 2) {
        const QChar sign(static_cast<uchar>(rest[i]), static_cast<uchar>(rest[i + 1]));
        if (sign.isNull()) break;
        text += sign;
    }
    return text;
}

int LinetypeObject::addText(const QString &text) {
    const QByteArray content = toCodePage(text, 1252) + '\0';
    const auto place = static_cast<int>(texts.size());
    if (place + content.size() > 256) return 0; // the file has no more room
    texts += content;
    return place;
}

} // namespace engine::files::dwg
