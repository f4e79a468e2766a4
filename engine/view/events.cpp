// What the mouse and the keys do: the program comes first, then the topmost input.
#include "document/paper.h"
#include "geometry/curves.h"
#include "view/inputs.h"

#include <QMouseEvent>

namespace engine {

void ViewCore::mouse(QMouseEvent &event) {
    const auto self = shared_from_this();
    const QEvent::Type type = event.type();
    const bool press = type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick;
    if (early.delays(event)) return exact.reset();
    const auto point = std::exchange(exact, {});
    pointer.pixel = event.position();
    pointer.inside = true;
    pointer.raw = point ? *point : view->toDrawing(pointer.pixel);
    guarded([&] {
        track();
        if (press && event.button() != Qt::MiddleButton) top().byTyping = false;
        if (press && event.button() == Qt::LeftButton) {
            last.modifiers = event.modifiers();
            last.raw = pointer.raw;
            pointer.pressed = pointer.pixel;
        }
        if (view->mouseFilter && view->mouseFilter(event, pointer.at)) return;
        if (!view || ending()) return;
        if (type == QEvent::MouseMove) {
            if (dragged) dragFrom(*dragged);
            emit view->pointerMoved(pointer.at);
            if (view && !ending()) top().moved();
        } else if (press) {
            clicked(event);
        } else if (event.button() == Qt::MiddleButton) {
            dragged.reset();
        } else if (event.button() == Qt::LeftButton && !previewOnly) {
            top().released();
        }
    });
    refresh();
}

void ViewCore::clicked(QMouseEvent &event) {
    const bool twice = event.type() == QEvent::MouseButtonDblClick;
    if (event.button() == Qt::MiddleButton) {
        if (twice)
            view->zoomExtents();
        else
            dragged = pointer.pixel;
    } else if (event.button() == Qt::RightButton) {
        if (asking()) top().finish();
    } else if (event.button() == Qt::LeftButton) {
        // A second point may come as a double click, but not the same one again.
        const double near = look.pickBox * pixelSize();
        const bool turns = top().turns && event.modifiers() & (Qt::ShiftModifier | Qt::ControlModifier);
        const bool sameAgain = top().asksPoint && distance(pointer.at, document->settings().lastPoint) < near;
        if (twice && !asking())
            doubleClicked();
        else if ((asking() || !previewOnly) && !(twice && sameAgain && !turns))
            top().pressed(event.modifiers());
    }
}

// On a layout's paper a double click in a viewport goes in, and one beside it comes out again.
void ViewCore::doubleClicked() {
    idle->drop();
    const Point onPaper = paperToDevice().inverse()(toDevice()(pointer.raw));
    const auto covers = [&](const Viewport &window) { return curves::inside(frameOf(*document, window), onPaper); };
    const Viewport *inner = viewport();
    if (inner && !covers(*inner)) return document->activateViewport({});
    const std::vector<Id> hits = at(pointer.raw, {}, {});
    if (!inner && !previewOnly && paper() != document->model() &&
        std::ranges::all_of(hits, [&](Id id) { return (*document)[id].kind() == Kind::Viewport; })) {
        const std::vector<EntityPtr> &all = document->entities(paper());
        for (auto entity = all.rbegin(); entity != all.rend(); ++entity)
            if (const auto *window = (*entity)->as<Viewport>(); window && covers(*window))
                return document->activateViewport((*entity)->id);
    }
    emit view->doubleClicked(pointer.at, hits.empty() ? Id{} : hits.front());
}

void ViewCore::wheel(QWheelEvent &event) {
    if (previewOnly && view->mouseFilter) return; // a picture to click on stays as it is
    pointer.pixel = event.position();
    const double steps = (event.angleDelta().y() != 0 ? event.angleDelta().y() : event.angleDelta().x()) / 120.0;
    guarded([&] { zoom(std::pow(look.wheelStep, steps), view->toDrawing(pointer.pixel), Step::Running); });
}

void ViewCore::key(QKeyEvent &event) {
    const auto self = shared_from_this();
    if (early.delays(event)) return;
    guarded([&] {
        const bool first = top().ownsKeys;
        if (first && top().key(event)) return;
        if (view->keyFilter && view->keyFilter(event)) return;
        if (!view || ending() || (!first && top().key(event))) return;
        if (event.key() == Qt::Key_Escape)
            top().cancel();
        else if (asking() && (event.key() == Qt::Key_Return || event.key() == Qt::Key_Enter))
            top().finish();
        else
            event.ignore();
    });
    refresh();
}

void ViewCore::left() {
    pointer.inside = false;
    refresh();
}

} // namespace engine
