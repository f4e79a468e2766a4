// The part of the drawing that is seen. While a viewport is worked in, all of this means the model behind it.
#include "document/paper.h"
#include "geometry/curves.h"
#include "view/core.h"

namespace engine {

namespace {

// Narrower, a drawing unit is no longer told from the next one; wider, nothing is seen any more.
constexpr double smallest = 1e-7, largest = 1e12;

} // namespace

double ViewCore::ratio() const {
    return view ? view->devicePixelRatioF() : 1;
}

QSize ViewCore::deviceSize() const {
    return view ? QSize(std::max(1, qRound(view->width() * ratio())), std::max(1, qRound(view->height() * ratio())))
                : QSize(1, 1);
}

SpaceId ViewCore::paper() const {
    return document->layouts()[document->activeLayout()].space;
}

ViewCore::Workspace ViewCore::workspace() const {
    return {paper(), document->activeViewport()};
}

const Viewport *ViewCore::viewport() const {
    const EntityPtr active = document->find(document->activeViewport());
    return active ? active->as<Viewport>() : nullptr; // the document keeps the snapshot
}

Transform ViewCore::paperToDevice() const {
    return viewTransform(document->view(paper()), deviceSize());
}

Transform ViewCore::toDevice() const {
    const Viewport *inner = viewport();
    return inner ? paperToDevice() * viewportTransform(*inner) : paperToDevice();
}

double ViewCore::pixelSize() const {
    return ratio() / toDevice().scaling();
}

double ViewCore::unitsPerMm() const {
    return paintOptions().pixelsPerMm / toDevice().scaling();
}

View ViewCore::camera() const {
    if (const Viewport *inner = viewport()) return {inner->viewCentre, inner->height / inner->scale, inner->rotation};
    return document->view(paper());
}

void ViewCore::setCamera(const View &wanted, Step step) {
    const View before = camera();
    View camera = wanted;
    camera.height = std::clamp(camera.height, smallest, largest);
    if (camera == before || !std::isfinite(camera.height) || !std::isfinite(length(camera.centre))) return;
    const bool goesOn = step == Step::Running && sinceRunning.isValid() && sinceRunning.elapsed() < 600;
    if (std::vector<View> &past = earlier[workspace()]; !goesOn) {
        past.push_back(before);
        if (past.size() > 100) past.erase(past.begin());
    }
    if (step == Step::Running)
        sinceRunning.start();
    else
        sinceRunning.invalidate();
    apply(camera);
}

void ViewCore::apply(const View &camera) {
    if (const Viewport *inner = viewport()) {
        WithoutUndo quietly(*document);
        setScale(*document, document->activeViewport(), inner->height / camera.height);
        document->change(document->activeViewport(), [&](Entity &entity) {
            entity.as<Viewport>()->viewCentre = camera.centre;
            entity.as<Viewport>()->rotation = camera.rotation;
        });
        document->setModified(true); // the sheet prints otherwise now
    } else {
        document->setView(paper(), camera);
    }
    backdropStale = true;
    if (!view) return;
    // The pointer stays on its pixel, and so is elsewhere in the drawing now.
    pointer.raw = view->toDrawing(pointer.pixel);
    follow();
    emit view->cameraChanged();
}

bool ViewCore::previousCamera() {
    std::vector<View> &past = earlier[workspace()];
    while (!past.empty() && past.back() == camera())
        past.pop_back();
    if (past.empty()) return false;
    const View back = past.back();
    past.pop_back();
    sinceRunning.invalidate();
    apply(back);
    return true;
}

void ViewCore::zoom(double factor, Point about, Step step) {
    if (!(factor > 0) || !std::isfinite(factor)) return;
    View next = camera();
    const double height = std::clamp(next.height / factor, smallest, largest);
    next.centre = about + (next.centre - about) * (height / next.height);
    next.height = height;
    setCamera(next, step);
}

void ViewCore::show(const Box &box, const Transform &upright) {
    if (box.empty()) return;
    View next = camera();
    const Transform back = upright.inverse();
    const Box turned = (Transform::rotate({}, next.rotation) * back)(box);
    const Viewport *inner = viewport();
    const double aspect = inner ? inner->width / inner->height : double(deviceSize().width()) / deviceSize().height();
    const double height = std::max(turned.height(), turned.width() / aspect);
    if (height > 0) next.height = height;
    next.centre = back(box.centre());
    next.centre.z = 0;
    setCamera(next);
}

void ViewCore::showAll() {
    // Texts and marks of fixed size grow as the view does: from a first view to a better one.
    const SpaceId space = viewport() ? document->model() : paper();
    const double angle = camera().rotation;
    Box box = document->extents(space, 0, angle);
    if (box.empty()) return;
    const double pixels = std::min(deviceSize().width(), deviceSize().height());
    box = document->extents(space, paintOptions().pixelsPerMm * std::max(box.width(), box.height()) / pixels, angle);
    show(box.grown(0.02 * std::max(box.width(), box.height())), Transform::rotate({}, angle));
}

// A bar that comes or goes beside the view leaves the drawing where it was on the screen: what the user is about to
// click must not jump away. In a window of another size the same part of the drawing is seen.
void ViewCore::resized(QSize before) {
    document->setWindowHeight(deviceSize().height() / paintOptions().pixelsPerMm);
    constexpr int bar = 80;
    const QPoint inWindow = view->mapTo(view->window(), QPoint()), moved = inWindow - cornerInWindow;
    const QSize now = view->size(), grown = now - before;
    const bool pointedAt = pointer.pixel.x() >= 0; // not while the window is still being put together
    const bool besideBar = pointedAt && view->isVisible() && view->window()->size() == windowSize &&
                           std::abs(grown.width()) <= bar && std::abs(grown.height()) <= bar;
    windowSize = view->window()->size();
    cornerInWindow = inWindow;
    if (!besideBar || before.isEmpty() || now.isEmpty()) return;
    View next = document->view(paper());
    const QPointF by = QPointF(moved) + QPointF(grown.width(), grown.height()) / 2;
    const double pixel = next.height / before.height();
    const Point shift = Transform::rotate({}, -next.rotation).direction({by.x() * pixel, -by.y() * pixel});
    next.centre = next.centre + shift;
    next.height = pixel * now.height();
    document->setView(paper(), next);
    pointer.pixel -= moved;
    backdropStale = true;
}

// Moves by whole device pixels, so that the picture can be moved; the fraction waits for the next time. Moving the
// camera asks again: a half that was rounded up then counts as nothing.
void ViewCore::dragFrom(QPointF &held) {
    const QPointF by = (pointer.pixel - held) * ratio(), whole(std::floor(by.x() + 0.5), std::floor(by.y() + 0.5));
    held += whole / ratio();
    const Point moved = toDevice().inverse().direction({whole.x(), whole.y()});
    View next = camera();
    next.centre = next.centre - Point{moved.x, moved.y};
    setCamera(next, Step::Running);
}

} // namespace engine
