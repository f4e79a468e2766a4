/*
 * Passes calls and Qt events on to a shared ViewCore, which holds the camera, the pointer, the
 * waiting inputs and the painting. An ask method builds an input on the stack and blocks in the
 * core's wait() while events keep arriving through event() and answer it; the result comes back as
 * an optional, empty when there was no value. The widget may be deleted during such a wait, so
 * code that waits holds its own pointer to the core. word(), typed(), modifiers() and rawPoint()
 * tell about the last input and are to be read before the next one.
 */
#include "view/drawing_view.h"

#include "view/inputs.h"
#include "view/text_input.h"

#include <QCoreApplication>
#include <QMouseEvent>
#include <QPainter>

namespace engine {

DrawingView::DrawingView(QWidget *parent) : DrawingView(std::make_shared<Document>(), parent) {}

DrawingView::DrawingView(std::shared_ptr<Document> document, QWidget *parent)
    : QWidget(parent), core(std::make_shared<ViewCore>(*this, std::move(document))) {
    // Without tracking, Qt reports moves only while a button is held, and the cross-hair and
    // previews would stand still.
    setMouseTracking(true);
    setFocusPolicy(Qt::StrongFocus);
    // Tells Qt that painting fills the whole widget, so the background is not erased before each
    // paint.
    setAttribute(Qt::WA_OpaquePaintEvent);
    setAttribute(Qt::WA_InputMethodEnabled);
    setCursor(Qt::BlankCursor); // the cross-hair stands for it
}

DrawingView::~DrawingView() {
    // The core lives on while a waiting method still holds it, so it must learn that its widget
    // goes.
    core->detach();
}

Document &DrawingView::document() const {
    return *core->document;
}
void DrawingView::setDocument(std::shared_ptr<Document> document) {
    core->setDocument(std::move(document));
}

const DrawingView::Look &DrawingView::look() const {
    return core->look;
}
void DrawingView::setLook(const Look &look) {
    // The exchange stores the new look and compares the old one with it. Only a change of locked
    // paints the picture anew; for the rest, the backdrop is enough.
    if (std::exchange(core->look, look).locked != look.locked) core->repaintPicture();
    core->refreshBackdrop();
}
void DrawingView::setPreviewOnly(bool preview) {
    core->previewOnly = preview;
    setCursor(preview ? Qt::ArrowCursor : Qt::BlankCursor);
    core->refreshBackdrop();
}

// ---- What is seen -------------------------------------------------------------------------------------------------

void DrawingView::zoom(double factor, std::optional<Point> about) {
    core->zoom(factor, about.value_or(camera().centre));
}
void DrawingView::zoomWindow(Point a, Point b) {
    // The window's corners are turned into the upright position of the screen, where they span a
    // plain box. show() gets the same turn, to know how the box lies.
    const Transform upright = Transform::rotate({}, camera().rotation);
    core->show(Box(upright(a), upright(b)), upright);
}
void DrawingView::zoomTo(const Box &box) {
    core->show(box);
}
void DrawingView::zoomExtents() {
    core->showAll();
}
bool DrawingView::zoomPrevious() {
    return core->previousCamera();
}
void DrawingView::pan(Point by) {
    View next = camera();
    // The camera goes against the drawing: panning by 10 to the right moves the centre from 100 to
    // 90, and the drawing appears 10 further right.
    next.centre = next.centre - Point{by.x, by.y};
    setCamera(next);
}
void DrawingView::setRotation(double angle) {
    View next = camera();
    next.rotation = angle;
    setCamera(next);
}
void DrawingView::askPan(const QString &prompt) {
    const auto keep = core;
    PanInput input(*keep);
    input.prompt = prompt;
    input.showsCross = false;
    const QCursor before = cursor();
    setCursor(Qt::OpenHandCursor);
    keep->wait(input);
    // The widget may have been deleted during the wait. Then no member may be touched, and only
    // the kept core can tell.
    if (keep->view) setCursor(before);
}
View DrawingView::camera() const {
    return core->camera();
}
void DrawingView::setCamera(const View &view) {
    core->setCamera(view);
}
Point DrawingView::toDrawing(QPointF pixel) const {
    // The core's transforms work in device pixels. At a ratio of 2, widget pixel 100 is device
    // pixel 200; toPixel() divides by the same ratio.
    const QPointF device = pixel * core->ratio();
    Point at = core->toDevice().inverse()({device.x(), device.y()});
    at.z = 0;
    return at;
}
QPointF DrawingView::toPixel(Point point) const {
    return core->pixel(point) / core->ratio();
}
double DrawingView::pixelSize() const {
    return core->pixelSize();
}
double DrawingView::unitsPerMm() const {
    return core->unitsPerMm();
}
Point DrawingView::pointer() const {
    return core->pointer.at;
}
std::vector<Id> DrawingView::at(Point point, const Filter &filter, std::optional<int> aperture) const {
    return core->at(point, filter, aperture);
}
std::vector<Id> DrawingView::in(Point a, Point b, Reach reach, const Filter &filter) const {
    return core->in(core->windowBetween(a, b), reach, filter);
}

// ---- Inputs -------------------------------------------------------------------------------------------------------
// Each keeps the core alive: the view may be gone when the waiting ends.

template <class Value>
static std::optional<Value> given(const Input &input) {
    // An input that ended without a value, or with one of another type, gives an empty result.
    const Value *answer = std::get_if<Value>(&input.answer);
    return answer ? std::optional(*answer) : std::nullopt;
}

std::optional<Point> DrawingView::askPoint(const PointPrompt &prompt) {
    const auto keep = core;
    PointInput input(*keep, prompt);
    keep->wait(input);
    return given<Point>(input);
}

std::optional<Point> DrawingView::askCorner(Point first, const QString &prompt, Band band) {
    return askPoint({.prompt = prompt, .from = first, .band = band, .straight = false});
}

// A typed number, or one measured between two points; the first point is asked for where it is not given.
static std::optional<double> measure(const std::shared_ptr<ViewCore> core, PointPrompt asked, Asks typed,
                                     double (*measured)(Point, Point)) {
    // One round if the first point is known or a number is typed, otherwise up to two. From (0,
    // 0), a given point (3, 4) measures a distance of 5. A wait without a value ends it at any
    // time, even after the first point.
    while (true) {
        PointInput input(*core, asked);
        input.asks = typed;
        if (!core->wait(input)) return {};
        // A typed number counts at once, even where the first point was still asked for.
        if (const auto number = given<double>(input)) return number;
        if (asked.from) return measured(*asked.from, std::get<Point>(input.answer));
        // The first point becomes the start for the next round, so that its input measures from
        // there.
        asked.from = std::get<Point>(input.answer);
        if (!asked.second.isEmpty()) asked.prompt = asked.second;
    }
}

std::optional<double> DrawingView::askDistance(const PointPrompt &prompt) {
    return measure(core, prompt, Asks::Distance, distance);
}

std::optional<double> DrawingView::askAngle(const PointPrompt &prompt) {
    return measure(core, prompt, Asks::Angle, angle);
}

std::optional<double> DrawingView::askNumber(const PointPrompt &prompt) {
    // Two points stand for a number as well: their distance.
    return measure(core, prompt, Asks::Number, distance);
}

std::optional<Picked> DrawingView::askEntity(const EntityPrompt &prompt) {
    const auto keep = core;
    EntityInput input(*keep, prompt);
    keep->wait(input);
    return given<Picked>(input);
}

std::optional<std::vector<Id>> DrawingView::askSelection(const SelectionPrompt &prompt) {
    const auto keep = core;
    SelectionInput input(*keep, prompt);
    if (!keep->wait(input)) return {};
    // The answer holds a list of selections, and the last one is the result. It is read only after
    // a successful wait.
    return std::get<Selected>(input.answer).back();
}

static std::optional<QString> typed(const std::shared_ptr<ViewCore> core, const Shape &format) {
    TextInput input(*core, format);
    // Must be read before the wait, because typing changes the text.
    const bool begun = input.text().isEmpty();
    // Escape leaves a text as it was; of a new one what was typed counts.
    if (!core->wait(input) && (!begun || input.text().trimmed().isEmpty())) return {};
    return input.text();
}
std::optional<QString> DrawingView::askText(const Text &format) {
    // Typed keys reach the text only while the view has the keyboard focus.
    setFocus();
    // The name is qualified because the member typed() would hide the function.
    return engine::typed(core, format);
}
std::optional<QString> DrawingView::askText(const MultilineText &format) {
    setFocus();
    return engine::typed(core, format);
}

bool DrawingView::asking() const {
    return core->asking();
}
bool DrawingView::selecting() const {
    // top() can be called with nothing asked; prompt() checks first, so that it then gives an
    // empty string.
    return core->top().selected();
}
QString DrawingView::prompt() const {
    return core->asking() ? core->top().prompt : QString();
}
QString DrawingView::word() const {
    return core->last.word;
}
bool DrawingView::finished() const {
    return core->last.end == Input::End::Finished;
}
bool DrawingView::typed() const {
    return core->last.typed;
}
Qt::KeyboardModifiers DrawingView::modifiers() const {
    return core->last.modifiers;
}
Point DrawingView::rawPoint() const {
    return core->last.raw;
}
Asks DrawingView::asks() const {
    // An input that has its answer but has not returned yet takes no more, so nothing is asked for
    // then.
    return core->listens() ? core->top().asks : Asks::Nothing;
}
bool DrawingView::type(const QString &text) {
    return core->type(text);
}
bool DrawingView::give(Point at, bool relative) {
    return core->give(at, relative);
}
bool DrawingView::give(double number) {
    return core->give(number);
}
bool DrawingView::undoAnswer() {
    return core->undoAnswer();
}
bool DrawingView::redoAnswer() {
    return core->redoAnswer();
}
void DrawingView::refuse(const QString &why) {
    core->refuse();
    emit refused(why);
}
void DrawingView::askAgain() {
    // With nothing asked, the answers are left as they are.
    if (!core->asking()) return;
    // The stage is set before the interrupt, so it already holds when the waiting code returns.
    core->answers.beginAnew(Answers::Stage::Repeats);
    core->interrupt();
}
void DrawingView::beginAnswers() {
    core->answers.forget();
}
bool DrawingView::comesBack() const {
    return core->answers.comesBack();
}
bool DrawingView::mustEnd() const {
    return core->answers.mustEnd();
}
bool DrawingView::runsAgain() {
    return core->answers.runsAgain();
}
void DrawingView::refreshInput() {
    core->follow();
}
void DrawingView::interrupt() {
    core->interrupt();
}
void DrawingView::interruptAll() {
    // Set before the inputs are ended, and it stays set until resume().
    core->stopped = true;
    core->endAll();
}
void DrawingView::resume() {
    // Cleared before the delivery of the early events is arranged.
    core->stopped = false;
    core->early.deliverSoon();
}

// ---- Mouse and keys -----------------------------------------------------------------------------------------------

void DrawingView::send(QEvent::Type type, Point exact, Qt::MouseButton button, Qt::MouseButtons held,
                       Qt::KeyboardModifiers modifiers) {
    // The event goes the same way as one from the user's mouse. Its pixel position passes through
    // the camera and may lose precision, so the exact point is left with the core beside it.
    const QPointF pixel = toPixel(exact);
    QMouseEvent event(type, pixel, mapToGlobal(pixel), button, held, modifiers);
    core->exact = exact;
    // Delivered at once, so the event may live on the stack. A press can start a command that
    // deletes this view, and no member is used afterwards.
    QCoreApplication::sendEvent(this, &event);
}
void DrawingView::moveTo(Point exact, Qt::KeyboardModifiers modifiers) {
    send(QEvent::MouseMove, exact, Qt::NoButton, Qt::NoButton, modifiers);
}
void DrawingView::press(Point exact, Qt::MouseButton button, Qt::KeyboardModifiers modifiers) {
    send(QEvent::MouseButtonPress, exact, button, button, modifiers);
}
void DrawingView::release(Point exact, Qt::MouseButton button, Qt::KeyboardModifiers modifiers) {
    // Qt reports the buttons still held after the event, so a released one is no longer among
    // them, while a pressed one is.
    send(QEvent::MouseButtonRelease, exact, button, Qt::NoButton, modifiers);
}
void DrawingView::doubleClick(Point exact, Qt::MouseButton button, Qt::KeyboardModifiers modifiers) {
    send(QEvent::MouseButtonDblClick, exact, button, button, modifiers);
}

bool DrawingView::event(QEvent *event) {
    // Handling an event may delete the view; the copy keeps the core alive until this method ends.
    const auto keep = core;
    switch (event->type()) {
    case QEvent::MouseMove:
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseButtonDblClick:
        keep->mouse(static_cast<QMouseEvent &>(*event));
        return true;
    case QEvent::Wheel:
        keep->wheel(static_cast<QWheelEvent &>(*event));
        return true;
    case QEvent::KeyPress:
        keep->key(static_cast<QKeyEvent &>(*event));
        return true;
    case QEvent::ShortcutOverride: // letters of a text are no shortcuts
        // Accepting it makes Qt send the key as an ordinary key press instead of running a
        // shortcut.
        if (keep->top().ownsKeys) event->accept();
        return true;
    case QEvent::InputMethod:
    case QEvent::InputMethodQuery:
        // Composed text goes to an input that owns the keys. Otherwise QWidget answers, as for any
        // widget without text.
        if (keep->top().ownsKeys) {
            keep->top().inputMethod(*event);
            keep->refresh();
            return true;
        }
        break;
    case QEvent::Resize:
        // The core gets the old size first, so that listeners of the signal find the camera
        // already adjusted.
        keep->resized(static_cast<QResizeEvent &>(*event).oldSize());
        emit cameraChanged(); // its scale
        break;
    case QEvent::Leave:
        keep->left();
        break;
    case QEvent::DeferredDelete:
        // Commands on the stack still use the view: it goes when the last of its inputs has returned.
        if (keep->asking()) {
            // Ends the waiting inputs, so that the commands return one by one. Returning true
            // without QWidget keeps this request from deleting the view now; the flag remembers
            // that it is still due.
            interruptAll();
            keep->deleteWhenFree = true;
            return true;
        }
        break;
    default:
        break;
    }
    return QWidget::event(event);
}

void DrawingView::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    core->paint(painter);
}

QImage DrawingView::picture() {
    return core->picture();
}

// ---- Over the drawing ---------------------------------------------------------------------------------------------

std::optional<Snapped> DrawingView::snap(Point near, std::uint32_t snaps, std::optional<Point> from) const {
    return core->snap(near, snaps, from);
}

void DrawingView::setTransient(const QString &name, std::vector<Entity> entities, QColor color) {
    // Each name stands for one set of entities: a new list replaces the old one, and an empty list
    // removes it.
    if (entities.empty())
        core->transients.erase(name);
    else
        core->transients[name] = {std::move(entities), color};
    core->refreshBackdrop();
}
void DrawingView::setHighlight(std::span<const Id> ids) {
    core->highlight.assign(ids.begin(), ids.end());
    core->refreshBackdrop();
}

const std::vector<Id> &DrawingView::grips() const {
    return core->gripsHere();
}
void DrawingView::setGrips(std::vector<Id> ids) {
    // Erased entities go first, so that they neither get grips nor count as a change.
    core->dropMissing(ids);
    // The exchange returns the old grips, and gripsHere() refers to the new ones by the time they
    // are compared. The same ids in another order count as a change. Only the grips of the current
    // workspace are replaced.
    if (std::exchange(core->gripsHere(), std::move(ids)) != core->gripsHere()) emit gripsChanged();
    core->refreshBackdrop();
}

} // namespace engine
