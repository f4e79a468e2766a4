// What the view does when the drawing changes.
#include "view/inputs.h"

namespace engine {

void ViewCore::touched(const Entity &entity, SpaceId space) {
    refreshBackdrop();
    if (space != paper() || shown->isInvalid() || ++changes > 500) { // more are sooner painted than looked up
        snapper->forget();                                           // it may be a part of a block
        return shown->invalidate();
    }
    const Transform device = paperToDevice();
    const Box box = document->box(entity, paintOptions().pixelsPerMm / device.scaling());
    if (box.empty()) return;
    QPolygonF corners;
    for (const Point corner : box.corners())
        corners << ViewCore::device(device(corner));
    QRectF pixels = corners.boundingRect();
    // Letters reach out of their box, marks have a size of their own.
    const double beyond = 8 * ratio() + 0.3 * std::min(pixels.width(), pixels.height());
    shown->invalidate(pixels.adjusted(-beyond, -beyond, beyond, beyond));
}

void ViewCore::changed(const Entity &before, const Entity &after, SpaceId space) {
    touched(before, space);
    touched(after, space);
}

void ViewCore::removed(const Entity &entity, SpaceId space) {
    touched(entity, space);
    gripsStale = true;
    if (idle->holds(entity.id)) idle->drop();
}

void ViewCore::content() {
    shown->invalidate();
    snapper->forget();
    gripsStale = true;
    refreshBackdrop();
}

void ViewCore::tablesChanged() {
    if (idle->away()) idle->drop();
    content();
}

void ViewCore::undone() {
    content();
    idle->drop();
    idle->drawingChanged();
    for (Input *input : inputs)
        input->drawingChanged();
}

void ViewCore::replaced() {
    highlight.clear();
    transients.clear();
    grips.clear();
    earlier.clear();
    selectedBefore.clear();
    seen = document->settings();
    undone();
    if (view) {
        track();
        emit view->cameraChanged();
        emit view->gripsChanged();
    }
}

// Snap modes and the last point change all the time; only what shows in the picture is painted anew.
void ViewCore::settingsChanged() {
    const auto picture = [](const Settings &s) {
        return std::tie(s.pointMode, s.pointSize, s.linetypeScale, s.masks, s.palette);
    };
    const Settings before = std::exchange(seen, document->settings());
    if (picture(before) != picture(seen)) shown->invalidate();
    if (idle->away()) idle->drop();
    refreshBackdrop();
    track();
}

void ViewCore::hiddenChanged() {
    shown->invalidate();
    refreshBackdrop();
}

} // namespace engine
