#include "view/early_events.h"

#include "view/core.h"

#include <QApplication>

namespace engine {

bool EarlyEvents::delays(const QEvent &event) {
    const std::optional<Point> exact = core.exact;
    if (!delivering) deliver(); // earlier ones first
    core.exact = exact;
    if (core.view && !core.busy()) return false;
    if (event.type() != QEvent::MouseMove) events.push_back({std::unique_ptr<QEvent>(event.clone()), exact});
    return true;
}

void EarlyEvents::deliver() {
    const auto alive = core.shared_from_this();
    // A dialog that opened meanwhile has nothing to do with them.
    if (const QWidget *modal = QApplication::activeModalWidget(); modal && core.view && modal != core.view->window())
        events.clear();
    while (core.view && !events.empty() && !core.busy()) {
        const Early next = std::move(events.front());
        events.pop_front();
        core.exact = next.exact;
        delivering = true;
        QCoreApplication::sendEvent(core.view, next.event.get());
        delivering = false;
    }
}

void EarlyEvents::deliverSoon() {
    if (core.view && !events.empty()) QTimer::singleShot(0, core.view, [this] { deliver(); });
}

void EarlyEvents::drop() {
    if (!delivering) events.clear(); // what came after an early Escape is meant for the next command
}

} // namespace engine
