#include "view/core.h"

#include "document/paper.h"
#include "geometry/curves.h"
#include "view/inputs.h"

#include <QApplication>
#include <QEventLoop>
#include <QMouseEvent>
#include <QPointer>

namespace engine {

namespace {

// Deletes a view once control is back in the event loop. Its own deleteLater() works only once, and was used up.
struct Farewell : QObject {
    explicit Farewell(DrawingView *leaving) : view(leaving) {}
    ~Farewell() override { delete view; }
    QPointer<DrawingView> view;
};

} // namespace

void Input::finish() {
    core.end(*this, End::Finished);
}
void Input::cancel() {
    core.end(*this, End::Cancelled);
}

ViewCore::ViewCore(DrawingView &widget, std::shared_ptr<Document> drawing) : view(&widget) {
    idle = std::make_unique<Idle>(*this);
    resting.setSingleShot(true);
    resting.setInterval(600);
    QObject::connect(&resting, &QTimer::timeout, [this] { refresh(); });
    setDocument(std::move(drawing));
}

ViewCore::~ViewCore() {
    if (document) document->forget(this);
}

void ViewCore::setDocument(std::shared_ptr<Document> drawing) {
    if (drawing == document) return;
    endAll(); // they ask about another drawing
    if (document) document->forget(this);
    document = std::move(drawing);
    shown = std::make_unique<Picture>(*document);
    snapper = std::make_unique<Snapper>(*document);
    document->observe(this);
    document->setWindowHeight(deviceSize().height() / how().pixelsPerMm);
    replaced();
}

void ViewCore::detach() {
    endAll();
    view = nullptr;
    resting.stop();
    document->forget(this);
}

// ---- Inputs -------------------------------------------------------------------------------------------------------

Input &ViewCore::top() const {
    return inputs.empty() ? *idle : *inputs.back();
}

bool ViewCore::wait(Input &input) {
    const auto self = shared_from_this();
    last.end = Input::End::Cancelled;
    last.word.clear();
    last.typed = false;
    if (!view || stopped || answers.rewinding()) return false;
    const bool own = inputs.empty();
    const Answers::Question question{input.prompt, input.from};
    const Point lastPoint = document->settings().lastPoint;
    if (own) {
        if (const auto before = answers.meet(question)) return repeat(input, *before);
        if (answers.rewinding()) return false;
        if (const Answer *reopened = answers.reopened())
            input.reopen(*reopened);
        else if (input.known())
            input.end = Input::End::Value;
    }
    idle->drop();
    QEventLoop loop;
    input.loop = &loop;
    inputs.push_back(&input);
    guarded([&] { showPrompt(); });
    if (view) {
        follow();
        refreshBackdrop();
        deliverLate();
    }
    if (input.end == Input::End::Waiting) loop.exec();
    std::erase(inputs, &input);
    if (input.end == Input::End::Waiting) // the whole application ends
        input.end = Input::End::Cancelled;
    last.end = input.end;
    last.word = input.word;
    last.typed = input.byTyping;
    if (own && input.end == Input::End::Value && input.answer.index() != 0)
        answers.add({question, input.answer, document->version(), lastPoint, last.typed, last.modifiers, last.raw});
    if (view) {
        refreshBackdrop();
        track();
        emit view->inputEnded();
    }
    if (view) showPrompt();
    if (view && !asking() && deleteWhenFree) (new Farewell(view))->deleteLater();
    soonDeliverLate();
    if (input.error) std::rethrow_exception(input.error);
    return input.end == Input::End::Value;
}

// As if the user had given it again.
bool ViewCore::repeat(Input &input, const Answers::Given &before) {
    input.answer = before.answer;
    input.end = last.end = Input::End::Value;
    last.typed = before.typed;
    last.modifiers = before.modifiers;
    last.raw = before.raw;
    if (const auto *point = std::get_if<Point>(&before.answer)) rememberPoint(*point);
    return true;
}

bool ViewCore::takeBack() {
    if (ending()) return true;
    if (top().takeBack()) return refreshBackdrop(), follow(), true;
    if (!asking()) return false;
    if (inputs.size() > 1) return interrupt(), true;
    const bool steps = top().words.contains(QStringLiteral("UNDO")), pending = answers.pending(document->version());
    if (!steps && !pending) return false;
    if (pending) rememberPoint(answers.takeBack().lastPoint);
    if (steps) return type(QStringLiteral("UNDO"));
    answers.comeBack(true);
    interrupt();
    return true;
}

void ViewCore::refuse() {
    if (asking() || !answers.pending(document->version())) return;
    rememberPoint(answers.takeBack().lastPoint);
    answers.comeBack(true);
}

bool ViewCore::giveBack() {
    if (ending()) return true;
    const auto before = inputs.size() == 1 ? answers.redo({top().prompt, top().from}) : std::nullopt;
    if (!before) return false;
    Input &input = top();
    repeat(input, *before);
    input.byTyping = before->typed;
    if (input.loop) input.loop->quit();
    return true;
}

void ViewCore::end(Input &input, Input::End how) {
    if (&input == idle.get() || input.end != Input::End::Waiting) return;
    input.end = how;
    if (input.loop) input.loop->quit();
}

void ViewCore::interrupt() {
    if (asking())
        end(top(), Input::End::Cancelled);
    else
        idle->drop();
}

void ViewCore::endAll() {
    if (!delivers) late.clear(); // what came after a late Escape holds
    for (Input *input : inputs)
        end(*input, Input::End::Cancelled);
}

template <class Do>
bool ViewCore::answered(Do run) { // run(Input &): false when it has no use for the answer
    if (!listens()) return false;
    Input &input = top();
    input.byTyping = true;
    bool used = true;
    guarded([&] { used = run(input); });
    return used;
}

bool ViewCore::type(const QString &text) {
    return answered([&](Input &input) {
        const QString typed = text.trimmed();
        for (const QString &word : input.words)
            if (word.compare(typed, Qt::CaseInsensitive) == 0) {
                input.word = word;
                end(input, Input::End::Word);
                return true;
            }
        if (!typed.isEmpty()) return input.typed(typed);
        input.finish();
        return true;
    });
}

bool ViewCore::give(Point at, bool relative) {
    const Point to = relative ? typedFrom() + at : at;
    return std::isfinite(to.x) && std::isfinite(to.y) && answered([&](Input &input) { return input.given(to); });
}

bool ViewCore::give(double number) {
    return std::isfinite(number) && answered([&](Input &input) { return input.given(number); });
}

void ViewCore::rememberPoint(Point point) {
    if (!(document->settings().lastPoint == point))
        document->changeSettings([&](Settings &settings) { settings.lastPoint = point; });
}

void ViewCore::showPrompt() {
    emit view->promptChanged(top().prompt);
}

// An error in what the program does during an event must not travel through Qt's event loop.
template <class Do>
void ViewCore::guarded(Do run) {
    if (!asking()) return run();
    Input &input = top();
    try {
        run();
    } catch (...) {
        input.error = std::current_exception();
        end(input, Input::End::Cancelled);
    }
}

void ViewCore::follow() {
    track();
    if (!ending()) guarded([&] { top().moved(); });
    refresh();
}

// ---- Mouse and keys -----------------------------------------------------------------------------------------------

void ViewCore::later(const QEvent &event) {
    late.push_back({std::unique_ptr<QEvent>(event.clone()), exact});
}

bool ViewCore::queues() {
    const auto own = exact;
    if (!delivers && !late.empty()) deliverLate();
    exact = own;
    return busy();
}

void ViewCore::soonDeliverLate() {
    if (view && !late.empty()) QTimer::singleShot(0, view, [this] { deliverLate(); });
}

void ViewCore::deliverLate() {
    const auto self = shared_from_this();
    // A dialog that opened meanwhile has nothing to do with them.
    if (const QWidget *modal = QApplication::activeModalWidget(); modal && view && modal != view->window())
        late.clear();
    while (view && !late.empty() && !busy()) {
        Late next = std::move(late.front());
        late.pop_front();
        exact = next.exact;
        delivers = true;
        QCoreApplication::sendEvent(view, next.event.get());
        delivers = false;
    }
}

void ViewCore::mouse(QMouseEvent &event) {
    const auto self = shared_from_this();
    const QEvent::Type type = event.type();
    const bool press = type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick;
    if (queues()) {
        if (type != QEvent::MouseMove) later(event);
        exact.reset();
        return;
    }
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
        if (asking())
            top().finish();
        else if (!previewOnly)
            emit view->menuWanted(pointer.at, event.globalPosition().toPoint());
    } else if (event.button() == Qt::LeftButton) {
        // A second point may come as a double click, but not the same one again.
        const double near = look.pickBox * pixelSize();
        const bool again = twice && top().asksPoint && distance(pointer.at, document->settings().lastPoint) < near;
        if (twice && !asking())
            doubleClicked();
        else if ((asking() || !previewOnly) && !again)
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
    if (queues()) return later(event);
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

// ---- The document's news ------------------------------------------------------------------------------------------

void ViewCore::touched(const Entity &entity, SpaceId space) {
    refreshBackdrop();
    if (space != paper() || shown->spoiled() || ++changes > 500) { // more are sooner painted than looked up
        snapper->forget();                                         // it may be a part of a block
        return shown->spoil();
    }
    const Transform device = paperToDevice();
    const Box box = document->box(entity, how().pixelsPerMm / device.scaling());
    if (box.empty()) return;
    QPolygonF corners;
    for (const Point corner : box.corners())
        corners << ViewCore::device(device(corner));
    QRectF pixels = corners.boundingRect();
    // Letters reach out of their box, marks and thick lines have a size of their own.
    double beyond = 8 * ratio() + 0.3 * std::min(pixels.width(), pixels.height());
    if (entity.weight > 0 && look.weights) beyond += entity.weight * how().pixelsPerMm;
    shown->spoil(pixels.adjusted(-beyond, -beyond, beyond, beyond));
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
    shown->spoil();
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
    const auto other = [](const Settings &s) {
        return std::tie(s.snaps, s.ortho, s.orthoAngle, s.gridShown, s.gridSnap, s.gridX, s.gridY, s.gridBase,
                        s.gridLimits.min, s.gridLimits.max, s.lastPoint, s.displayUnits, s.realUnits);
    };
    if (idle->away()) idle->drop();
    const Settings before = std::exchange(seen, document->settings());
    // No setting at all: an entity was hidden or shown.
    if (picture(before) != picture(seen) || other(before) == other(seen)) shown->spoil();
    refreshBackdrop();
    track();
}

} // namespace engine
