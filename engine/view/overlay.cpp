// Paints a view: the drawing's picture, and over it grid, highlight, grips, previews, snap markers and cross-hair.
// All of it in device pixels.
#include "document/paper.h"
#include "render/printing.h"
#include "view/core.h"
#include "view/grips.h"

#include <QPainter>
#include <QPainterPath>

namespace engine {

namespace {

// Markers differ in shape, so that one is known without reading. `half` is half their size.
void paintMarker(QPainter &painter, Snap kind, QPointF at, double half) {
    const auto point = [&](double x, double y) { return at + QPointF(x, y) * half; };
    const QRectF square(point(-1, -1), point(1, 1));
    switch (kind) {
    case SnapEnd:
        painter.drawRect(square);
        break;
    case SnapMiddle:
        painter.drawPolygon(QPolygonF{point(-1, 0.8), point(1, 0.8), point(0, -1)});
        break;
    case SnapCentre:
        painter.drawEllipse(square);
        break;
    case SnapQuadrant:
        painter.drawPolygon(QPolygonF{point(0, -1.2), point(1.2, 0), point(0, 1.2), point(-1.2, 0)});
        break;
    case SnapIntersection:
        painter.drawLine(point(-1, -1), point(1, 1));
        painter.drawLine(point(-1, 1), point(1, -1));
        break;
    case SnapPerpendicular:
        painter.drawPolyline(QPolygonF{point(-1, -1), point(-1, 1), point(1, 1)});
        painter.drawPolyline(QPolygonF{point(-1, 0), point(0, 0), point(0, 1)});
        break;
    case SnapTangent:
        painter.drawEllipse(QRectF(point(-0.8, -0.6), point(0.8, 1)));
        painter.drawLine(point(-1, -0.8), point(1, -0.8));
        break;
    case SnapNearest:
        painter.drawPolygon(QPolygonF{point(-1, -1), point(1, -1), point(-1, 1), point(1, 1)});
        break;
    case SnapInsertion:
        painter.drawRect(QRectF(point(-1, -1), point(0.3, 0.3)));
        painter.drawRect(QRectF(point(-0.3, -0.3), point(1, 1)));
        break;
    case SnapPoint:
        painter.drawEllipse(square);
        painter.drawLine(point(-1, -1), point(1, 1));
        painter.drawLine(point(-1, 1), point(1, -1));
        break;
    case SnapNone:
        break;
    }
}

// A line of one pixel through the middle of pixels.
QPointF crisp(QPointF at) {
    return {std::floor(at.x()) + 0.5, std::floor(at.y()) + 0.5};
}

} // namespace

Paint ViewCore::paintOptions() const {
    Paint how;
    how.space = paper();
    how.toDevice = paperToDevice();
    how.size = deviceSize();
    how.pixelsPerMm = (view ? view->logicalDpiY() : 96) / 25.4 * ratio();
    how.background = document->layouts()[document->activeLayout()].background;
    how.lockedColor = look.locked.isValid() ? std::optional(look.locked.rgb() & 0xFFFFFF) : std::nullopt;
    how.hairline = std::max(1, qRound(ratio()));
    return how;
}

QColor ViewCore::contrast() const {
    return qGray(paintOptions().background) < 128 ? QColor(Qt::white) : QColor(Qt::black);
}

std::array<QPen, 2> ViewCore::pens() const {
    const QColor color = contrast();
    return {QPen(qGray(color.rgb()) < 128 ? Qt::white : Qt::black, 3 * ratio()), QPen(color, ratio())};
}

void ViewCore::refresh() {
    if (view) view->update();
}

void ViewCore::refreshBackdrop() {
    backdropStale = true;
    refresh();
}

std::vector<Entity> ViewCore::entities(std::span<const Id> ids) const {
    std::vector<Entity> found;
    found.reserve(ids.size());
    for (const Id id : ids)
        if (const EntityPtr entity = document->find(id)) {
            found.push_back(*entity);
            if (const auto *window = entity->as<Viewport>())
                found.back().shape = frameOf(*document, *window); // not what it shows
        }
    return found;
}

void ViewCore::dropMissing(std::vector<Id> &ids) const {
    std::erase_if(ids, [&](Id id) { return !document->spaceOf(id); });
}

std::vector<Id> &ViewCore::gripsHere() {
    std::vector<Id> &here = grips[workspace()];
    if (std::exchange(gripsStale, false))
        for (auto &[where, ids] : grips)
            dropMissing(ids);
    return here;
}

void ViewCore::paintEntities(QPainter &painter, std::span<const Entity> entities, QColor color,
                             const Transform &moved) {
    if (entities.empty()) return;
    Paint paint = paintOptions();
    paint.space = document->space();
    paint.toDevice = toDevice() * moved;
    // The cover has to be wider: a part of an arc or a slanted line doesn't fall on the same pixels as the whole.
    if (color.isValid() && (color.rgb() & 0xFFFFFF) == paint.background) paint.hairline += 2;
    shown->painter().paint(painter, paint, entities,
                           color.isValid() ? std::optional<std::uint32_t>(color.rgb() & 0xFFFFFF) : std::nullopt);
}

void ViewCore::paintMarked(QPainter &painter, std::span<const Entity> entities) {
    if (entities.empty()) return;
    Paint paint = paintOptions();
    Pens pens;
    if (entities.size() < 5000) { // wide lines take their time
        pens.width.fill(static_cast<float>(2 * ratio() / paint.pixelsPerMm));
        paint.pens = &pens;
    }
    paint.space = document->space();
    paint.toDevice = toDevice();
    paint.outlines = true;
    shown->painter().paint(painter, paint, entities, look.highlight.rgb() & 0xFFFFFF);
}

void ViewCore::paintHighlight(QPainter &painter, std::span<const Id> ids) {
    paintMarked(painter, entities(ids));
}

void ViewCore::clipToViewport(QPainter &painter) const {
    const Viewport *inner = viewport();
    if (!inner) return;
    const Transform device = paperToDevice();
    QPolygonF frame;
    for (const Vertex &vertex : frameOf(*document, *inner).vertices)
        frame << ViewCore::device(device(vertex.at));
    painter.setPen(QPen(look.highlight, 2 * ratio()));
    painter.drawPolygon(frame);
    QPainterPath path;
    path.addPolygon(frame);
    painter.setClipPath(path);
}

void ViewCore::paintGrid(QPainter &painter) const {
    const Settings &settings = document->settings();
    if (!settings.gridShown || !(settings.gridX > 0) || !(settings.gridY > 0)) return;
    const Transform device = toDevice();
    // Dots closer than a few pixels would be a grey area: then only every fifth, tenth … is shown.
    const auto spaced = [&](double step) {
        for (bool five = true; step * device.scaling() < 8 * ratio(); five = !five)
            step *= five ? 5 : 2;
        return step;
    };
    const double x = spaced(settings.gridX), y = spaced(settings.gridY);
    Box part;
    const QSize size = deviceSize();
    const Transform back = device.inverse();
    for (const Point corner :
         {Point{0, 0}, Point(size.width(), 0), Point(size.width(), size.height()), Point(0, size.height())})
        part.add(back(corner));
    if (!settings.gridLimits.empty() && settings.gridLimits.width() > 0) {
        part.min = {std::max(part.min.x, settings.gridLimits.min.x), std::max(part.min.y, settings.gridLimits.min.y)};
        part.max = {std::min(part.max.x, settings.gridLimits.max.x), std::min(part.max.y, settings.gridLimits.max.y)};
    }
    // Counted from the window: so far from the base that numbers have no such steps, they would never end.
    const auto first = [](double from, double base, double step) {
        return std::max(from, base + std::ceil((from - base) / step) * step);
    };
    const Point start{first(part.min.x, settings.gridBase.x, x), first(part.min.y, settings.gridBase.y, y)};
    QPolygonF dots;
    for (int i = 0; start.x + i * x <= part.max.x; ++i)
        for (int j = 0; start.y + j * y <= part.max.y; ++j)
            dots << crisp(ViewCore::device(device({start.x + i * x, start.y + j * y})));
    QColor color = contrast();
    color.setAlpha(170);
    painter.setPen(QPen(color, ratio()));
    painter.drawPoints(dots);
}

// Around the paper of a layout it is darker.
void ViewCore::paintSheet(QPainter &painter) const {
    const LayoutId layout = document->activeLayout();
    if (layout == document->layouts().at(0).id) return;
    const printing::Sheet sheet = printing::sheetOf(*document, layout);
    const Transform device = paperToDevice() * sheet.toPaper.inverse();
    const double width = sheet.paper.width(), height = sheet.paper.height();
    QPolygonF paper;
    for (const Point corner : {Point{0, 0}, Point{width, 0}, Point{width, height}, Point{0, height}})
        paper << crisp(ViewCore::device(device(corner)));
    QPainterPath beside;
    beside.addRect(QRectF(QPointF(), deviceSize()));
    beside.addPolygon(paper);
    beside.closeSubpath();
    QColor color = contrast();
    color.setAlpha(24);
    painter.fillPath(beside, color);
    color.setAlpha(110);
    painter.setPen(QPen(color, ratio()));
    painter.drawPolygon(paper);
}

// The directions of x and y, in the lower left corner.
void ViewCore::paintAxes(QPainter &painter) const {
    const double unit = ratio(), arm = 32 * unit;
    const Transform device = toDevice();
    const QPointF origin = crisp({22 * unit, deviceSize().height() - 22 * unit});
    QFont font = painter.font();
    font.setPixelSize(qRound(11 * unit));
    painter.setFont(font);
    for (const auto &[axis, name, color] :
         {std::tuple{Point{1, 0}, "X", QColor(0xD9, 0x4A, 0x4A)}, {Point{0, 1}, "Y", QColor(0x3A, 0x9D, 0x4E)}}) {
        const Point along = device.direction(axis) * (1 / length(device.direction(axis)));
        const QPointF way(along.x, along.y), side(-along.y, along.x), tip = origin + way * arm;
        painter.setPen(QPen(color, 1.5 * unit));
        painter.drawLine(origin, tip);
        painter.drawPolyline(
            QPolygonF{tip - way * 6 * unit + side * 3 * unit, tip, tip - way * 6 * unit - side * 3 * unit});
        const QPointF at = tip + way * 9 * unit;
        painter.drawText(QRectF(at - QPointF(10, 10) * unit, at + QPointF(10, 10) * unit), Qt::AlignCenter,
                         QLatin1String(name));
    }
}

void ViewCore::paintGrips(QPainter &painter) const {
    const auto here = grips.find(workspace());
    if (here == grips.end() || here->second.size() > mostGrips) return;
    const double half = std::floor(look.grip * ratio() / 2);
    const QRectF part = QRectF({}, QSizeF(deviceSize())).adjusted(-half, -half, half, half);
    painter.setRenderHint(QPainter::Antialiasing, false);
    painter.setPen(QPen(contrast(), 1));
    painter.setBrush(look.gripColor);
    for (const Id id : here->second)
        if (const EntityPtr entity = document->find(id))
            for (const Grip &grip : gripsOf(*document, *entity))
                if (const QPointF at = pixel(grip.at); part.contains(at))
                    painter.drawRect(QRectF(std::floor(at.x()) - half, std::floor(at.y()) - half, 2 * half, 2 * half));
    painter.setBrush(Qt::NoBrush);
    painter.setRenderHint(QPainter::Antialiasing);
}

void ViewCore::paintBackdrop() {
    const std::vector<Id> *selected = asking() ? top().selected() : &gripsHere();
    // A large selection is drawn in its colour at once, a small one over the picture.
    static const std::vector<Id> none;
    const std::vector<Id> &large = selected && selected->size() > mostGrips ? *selected : none;
    if (tinted != large) {
        tinted = large;
        tint = IdSet(large);
        shown->invalidate();
    }
    Paint paint = paintOptions();
    if (!tint.empty())
        paint.tint = [this, color = look.highlight.rgb() & 0xFFFFFF](Id id) {
            return tint.contains(id) ? std::optional(color) : std::nullopt;
        };
    backdrop = shown->show(paint);
    changes = 0;
    backdropStale = false;
    QPainter painter(&backdrop);
    painter.setRenderHint(QPainter::Antialiasing);
    if (!previewOnly) paintSheet(painter);
    if (look.axes && !previewOnly) paintAxes(painter);
    clipToViewport(painter);
    paintGrid(painter);
    for (const auto &[name, layer] : transients)
        paintEntities(painter, layer.entities, layer.color);
    paintHighlight(painter, highlight);
    if (selected && tint.empty()) paintHighlight(painter, *selected);
    if (!asking()) paintGrips(painter);
}

void ViewCore::paintPointer(QPainter &painter) const {
    if (!pointer.inside || previewOnly || !top().showsCross) return;
    const double unit = ratio();
    const Input &input = top();
    const QPointF at = crisp(pixel(input.asksPoint ? pointer.at : pointer.raw));
    const double arm = look.cross * unit / 2,
                 box = input.asksPoint && !look.boxWithPoints ? 0 : look.pickBox * unit / 2;
    painter.setRenderHint(QPainter::Antialiasing, false);
    for (const QPen &pen : pens()) {
        painter.setPen(pen);
        for (const QPointF way : {QPointF(1, 0), {-1, 0}, {0, 1}, {0, -1}})
            if (arm > box) painter.drawLine(at + way * box, at + way * arm);
        if (box > 0) painter.drawRect(QRectF(at - QPointF(box, box), at + QPointF(box, box)));
    }
    painter.setRenderHint(QPainter::Antialiasing);
    if (pointer.snapped && look.snapMarker > 0) paintSnap(painter, *pointer.snapped);
}

void ViewCore::paintSnap(QPainter &painter, const Snapped &snapped) const {
    const double unit = ratio(), half = look.snapMarker * unit / 2;
    const QPointF at = crisp(pixel(snapped.point));
    // The dark rim makes a light colour seen on white.
    for (const auto &[color, width] : {std::pair{QColor(0x20, 0x20, 0x20), 4.0}, {look.snapColor, 2.0}}) {
        painter.setPen(QPen(color, width * unit, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
        paintMarker(painter, snapped.kind, at, half);
    }
    const QString name = resting.isActive() || !look.snapName ? QString() : look.snapName(snapped.kind);
    if (name.isEmpty()) return;
    QFont font = painter.font();
    font.setPixelSize(qRound(12 * unit));
    painter.setFont(font);
    QRectF text = painter.boundingRect(QRectF(at + QPointF(half + 10 * unit, half + 6 * unit), QSizeF(1, 1)), 0, name);
    const QPointF beyond(text.right() + 8 * unit - deviceSize().width(),
                         text.bottom() + 5 * unit - deviceSize().height());
    text.translate(-std::max(0.0, beyond.x()), beyond.y() > 0 ? at.y() - half - 6 * unit - text.bottom() : 0);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(0x30, 0x30, 0x30, 220));
    painter.drawRoundedRect(text.adjusted(-5 * unit, -2 * unit, 5 * unit, 2 * unit), 3 * unit, 3 * unit);
    painter.setBrush(Qt::NoBrush);
    painter.setPen(Qt::white);
    painter.drawText(text, 0, name);
}

void ViewCore::paint(QPainter &painter) {
    if (backdropStale || backdrop.size() != deviceSize()) paintBackdrop();
    painter.scale(1 / ratio(), 1 / ratio());
    painter.drawImage(0, 0, backdrop);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.save();
    clipToViewport(painter);
    if (pointer.inside || asking()) top().paint(painter);
    painter.restore();
    paintPointer(painter);
}

QImage ViewCore::picture() {
    paintBackdrop();
    return backdrop;
}

} // namespace engine
