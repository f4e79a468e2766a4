#include "view/picture.h"

#include <QPainter>

namespace engine {

void Picture::invalidate(const QRectF &pixels) {
    if (whole || !pixels.isValid()) return;
    stale += pixels.intersected(image.rect()).toAlignedRect();
    if (stale.rectCount() > 32) stale = stale.boundingRect(); // many small pieces cost more than the whole
}

void Picture::paint(const QRect &part, const Paint &how) {
    Paint strip = how;
    strip.toDevice = Transform::move({-double(part.x()), -double(part.y())}) * how.toDevice;
    strip.size = part.size();
    const QImage fresh = renderer.image(strip);
    if (part == image.rect()) {
        image = fresh;
        return;
    }
    QPainter painter(&image);
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    painter.drawImage(part.topLeft(), fresh);
}

const QImage &Picture::show(const Paint &how) {
    const Transform &now = how.toDevice, &then = placed;
    const double dx = now.dx - then.dx, dy = now.dy - then.dy;
    const int x = static_cast<int>(std::lround(std::clamp(dx, -1e6, 1e6))),
              y = static_cast<int>(std::lround(std::clamp(dy, -1e6, 1e6)));
    const bool movable = how.space == space && how.size == image.size() && now.a == then.a && now.b == then.b &&
                         now.c == then.c && now.d == then.d && std::abs(dx - x) < 0.02 && std::abs(dy - y) < 0.02 &&
                         std::abs(x) < image.width() && std::abs(y) < image.height();
    Paint exact = how;
    if (whole || !movable) {
        stale = QRect({}, how.size);
        image = QImage(how.size, QImage::Format_RGB32);
    } else {
        // Remember where the picture really lies: rounding errors would add up from pan to pan.
        exact.toDevice.dx = then.dx + x;
        exact.toDevice.dy = then.dy + y;
        if (x != 0 || y != 0) {
            image = image.copy(QRect(QPoint(-x, -y), image.size()));
            stale.translate(x, y);
            stale += QRegion(image.rect()) - image.rect().translated(x, y);
            stale &= image.rect();
        }
    }
    whole = false;
    if (stale.rectCount() > 4) stale = stale.boundingRect();
    for (const QRect &part : stale)
        paint(part, exact);
    stale = {};
    space = how.space;
    placed = exact.toDevice;
    return image;
}

} // namespace engine
