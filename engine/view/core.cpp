#include "view/core.h"

#include "view/inputs.h"

#include <QEventLoop>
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
    document->setWindowHeight(deviceSize().height() / paintOptions().pixelsPerMm);
    replaced();
}

void ViewCore::detach() {
    endAll();
    view = nullptr;
    resting.stop();
    document->forget(this);
}

// ---- Inputs -------------------------------------------------------------------------------------------------------
// The life of an input:
// 1. A command asks: wait() puts its input on top of the others and stays there, in an event loop.
// 2. Mouse, keys and typed answers go to the topmost input, until it calls end().
// 3. That leaves the loop. The command may still be busy: clicks from now on are kept for its next question.
// 4. wait() notes the answer, so that an undo can take it back, and returns to the command.
// 5. After such an undo the command begins anew, and wait() gives it the answers that still hold, without asking.

Input &ViewCore::top() const {
    return inputs.empty() ? *idle : *inputs.back();
}

bool ViewCore::wait(Input &input) {
    const auto self = shared_from_this();
    last.end = Input::End::Cancelled;
    last.word.clear();
    last.typed = false;
    if (!view || stopped || answers.mustEnd()) return false;
    const bool ofCommand = inputs.empty(); // not of a zoom while it waits
    if (ofCommand && answers.answerFor(input)) return input.end == Input::End::Value;
    idle->drop();
    QEventLoop loop;
    input.loop = &loop;
    inputs.push_back(&input);
    guarded([&] { showPrompt(); });
    if (view) {
        follow();
        refreshBackdrop();
        early.deliver();
    }
    if (input.end == Input::End::Waiting) loop.exec();
    std::erase(inputs, &input);
    if (input.end == Input::End::Waiting) input.end = Input::End::Cancelled; // the whole application ends
    last.end = input.end;
    last.word = input.word;
    last.typed = input.byTyping;
    const bool answered = input.end == Input::End::Value;
    if (ofCommand && answered && input.answer.index() != 0) answers.note(input);
    if (view) {
        refreshBackdrop();
        track();
        emit view->inputEnded();
    }
    if (view) showPrompt();
    if (view && !asking() && deleteWhenFree) (new Farewell(view))->deleteLater();
    early.deliverSoon();
    if (input.error) std::rethrow_exception(input.error);
    return answered;
}

bool ViewCore::undoAnswer() {
    if (ending()) return true;
    if (top().undoBegun()) {
        refreshBackdrop();
        follow();
        return true;
    }
    if (!asking()) return false;
    if (inputs.size() > 1) {
        interrupt();
        return true;
    }
    const bool undone = answers.undo();
    if (top().words.contains(QStringLiteral("UNDO"))) return type(QStringLiteral("UNDO"));
    if (!undone) return false;
    answers.beginAnew(Answers::Stage::ComesBack);
    interrupt();
    return true;
}

bool ViewCore::redoAnswer() {
    if (ending()) return true;
    if (inputs.size() != 1 || !answers.redo(top())) return false;
    if (top().loop) top().loop->quit();
    return true;
}

void ViewCore::refuse() {
    if (!asking() && answers.undo()) answers.beginAnew(Answers::Stage::ComesBack);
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
    early.drop();
    for (Input *input : inputs)
        end(*input, Input::End::Cancelled);
}

bool ViewCore::answerTyped(const std::function<bool(Input &)> &answer) {
    if (!listens()) return false;
    Input &input = top();
    input.byTyping = true;
    bool used = true;
    guarded([&] { used = answer(input); });
    return used;
}

bool ViewCore::type(const QString &text) {
    return answerTyped([&](Input &input) {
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
    return std::isfinite(to.x) && std::isfinite(to.y) && answerTyped([&](Input &input) { return input.given(to); });
}

bool ViewCore::give(double number) {
    return std::isfinite(number) && answerTyped([&](Input &input) { return input.given(number); });
}

void ViewCore::rememberPoint(Point point) {
    if (!(document->settings().lastPoint == point))
        document->changeSettings([&](Settings &settings) { settings.lastPoint = point; });
}

void ViewCore::showPrompt() {
    emit view->promptChanged(top().prompt);
}

// An error in what the program does during an event must not travel through Qt's event loop.
void ViewCore::guarded(const std::function<void()> &run) {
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

} // namespace engine
