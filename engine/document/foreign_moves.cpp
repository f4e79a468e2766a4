/*
 * Keeps one running transform as a text note at the end of the raw data: noteMove reads the last
 * note through movedBy, combines it with the new move and writes the sum in its place.
 */
#include "document/foreign_moves.h"

namespace engine {

static const QByteArray mark = "999\nmoved ";

void noteMove(Foreign &foreign, const Transform &by) {
    if (foreign.data.isEmpty()) return;
    const Transform all = by * movedBy(foreign).value_or(Transform{});
    if (const qsizetype old = foreign.data.lastIndexOf(mark); old >= 0) foreign.data.truncate(old);
    foreign.data += mark;
    // Seventeen significant digits let movedBy read back exactly the same doubles, so repeated
    // moves add no loss from the text.
    for (const double value : {all.a, all.b, all.c, all.d, all.dx, all.dy, all.dz})
        foreign.data += QByteArray::number(value, 'g', 17) + ' ';
    foreign.data += '\n';
}

std::optional<Transform> movedBy(const Foreign &foreign) {
    const qsizetype noted = foreign.data.lastIndexOf(mark);
    if (noted < 0) return {};
    const QList<QByteArray> values = foreign.data.sliced(noted + mark.size()).trimmed().split(' ');
    if (values.size() != 7) return {};
    const auto value = [&](int i) { return values[i].toDouble(); };
    return Transform{value(0), value(1), value(2), value(3), value(4), value(5), value(6)};
}

} // namespace engine
