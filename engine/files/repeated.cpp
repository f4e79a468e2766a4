#include "files/repeated.h"

#include <QSet>

namespace engine::files {

QString repeated(const QString &text) {
    if (text.isEmpty() || text.size() > 32) return text;
    static thread_local QSet<QString> known;
    if (known.size() > 1000) known.clear();
    return *known.insert(text);
}

void shareFill(Shape &shape) {
    static thread_local Rare<Fill> last;
    Rare<Fill> *fill = fillOf(shape);
    if (!fill || !*fill) return;
    if (*fill == last)
        *fill = last;
    else
        last = *fill;
}

} // namespace engine::files
