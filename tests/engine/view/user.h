// A view of 800 × 600 pixels, 100 to a drawing unit, and someone who uses it: while the view waits for an answer,
// the next step is taken each time its event loop has nothing else to do.
#pragma once

#include "view/drawing_view.h"

#include <QCoreApplication>
#include <QMouseEvent>
#include <QTimer>
#include <deque>
#include <gtest/gtest.h>

namespace engine {

inline void PrintTo(const Point &p, std::ostream *out) {
    *out << "(" << p.x << ", " << p.y << ")";
}

// Base for tests that need a view with someone at it. The document is shared by test and view, so
// what a tool changes can be read at once. Snapping is off at first, which keeps clicks exactly
// where they are aimed.
class WithView : public testing::Test {
protected:
    using Step = std::function<void()>;

    WithView() {
        view->resize(800, 600);
        view->show();
        view->setCamera({{0, 0}, 6});
        Settings settings = document.settings();
        settings.snaps = SnapNone;
        document.setSettings(settings);
    }

    // The answer to a question while these steps are taken.
    template <class Ask>
    auto during(std::deque<Step> todo, Ask ask) {
        // Kept in the fixture and not in a local, so that a test can drop the steps that are left.
        steps = std::move(todo);
        // The timers belong to this object: when the answer is there and it goes out of scope, a
        // step still pending is cancelled and cannot reach the locals that are gone.
        QObject life;
        std::function<void()> next = [&] {
            if (steps.empty()) return;
            // Taken off the queue before it runs, since a nested wait inside it goes on with the
            // steps that follow.
            const Step step = std::move(steps.front());
            steps.pop_front();
            QTimer::singleShot(0, &life, next); // a step may wait itself
            step();
        };
        QTimer::singleShot(0, &life, next);
        // Checks on the way out, after ask has made its value, whichever type that is. A step left
        // over means that the view asked fewer questions than expected.
        struct Check {
            std::deque<Step> &left;
            ~Check() { EXPECT_TRUE(left.empty()) << left.size() << " steps were not taken"; }
        } check{steps};
        return ask();
    }

    void mouse(QEvent::Type type, QPointF pixel, Qt::MouseButton button, Qt::KeyboardModifiers modifiers = {}) {
        // Qt wants the buttons that are down after the event: none after a release. A move names
        // no button as its cause, though one may be held, as in a drag.
        const Qt::MouseButtons held = type == QEvent::MouseButtonRelease ? Qt::NoButton : button;
        QMouseEvent event(type, pixel, view->mapToGlobal(pixel), type == QEvent::MouseMove ? Qt::NoButton : button,
                          held, modifiers);
        QCoreApplication::sendEvent(view.get(), &event);
    }
    // At a drawing point, on its pixel.
    void moveTo(Point at) { mouse(QEvent::MouseMove, view->toPixel(at), Qt::NoButton); }
    void click(Point at, Qt::MouseButton button = Qt::LeftButton, Qt::KeyboardModifiers modifiers = {}) {
        moveTo(at);
        mouse(QEvent::MouseButtonPress, view->toPixel(at), button, modifiers);
        // Events are handled before sendEvent returns, so the press may already have done away
        // with the view.
        if (view) mouse(QEvent::MouseButtonRelease, view->toPixel(at), button, modifiers);
    }
    void drag(Point from, Point to, Qt::KeyboardModifiers modifiers = {}) {
        moveTo(from);
        mouse(QEvent::MouseButtonPress, view->toPixel(from), Qt::LeftButton, modifiers);
        mouse(QEvent::MouseMove, view->toPixel(to), Qt::LeftButton, modifiers);
        mouse(QEvent::MouseButtonRelease, view->toPixel(to), Qt::LeftButton, modifiers);
    }
    void key(Qt::Key key, const QString &text = {}, Qt::KeyboardModifiers modifiers = {}) {
        QKeyEvent event(QEvent::KeyPress, key, modifiers, text);
        QCoreApplication::sendEvent(view.get(), &event);
    }
    void typeLetters(const QString &text) {
        // One key press for each character, with the text alone to tell what it is.
        for (const QChar letter : text)
            key(Qt::Key_unknown, letter);
    }
    Step clicking(Point at, Qt::KeyboardModifiers modifiers = {}) {
        // Captured by value, because the step runs long after the arguments are gone.
        return [=, this] { click(at, Qt::LeftButton, modifiers); };
    }
    Step moving(Point at) {
        return [=, this] { moveTo(at); };
    }
    Step typing(const QString &text) {
        return [=, this] { EXPECT_TRUE(view->type(text)) << text.toStdString(); };
    }
    Step giving(Point at, bool relative = false) {
        return [=, this] { EXPECT_TRUE(view->give(at, relative)) << at.x << ", " << at.y; };
    }
    Step giving(double number) {
        return [=, this] { EXPECT_TRUE(view->give(number)) << number; };
    }
    Step pressing(Qt::Key which) {
        return [=, this] { key(which); };
    }

    std::shared_ptr<Document> shared = std::make_shared<Document>();
    // Order matters for these members: the reference and the view both need the document that is
    // made first, and the view is destroyed before the fixture lets go of it.
    Document &document = *shared;
    std::unique_ptr<DrawingView> view = std::make_unique<DrawingView>(shared);
    std::deque<Step> steps;
};

// Takes an optional, so that a question left without an answer fails with "nowhere" and is never
// dereferenced.
inline testing::AssertionResult near(std::optional<Point> found, Point expected, double within = 1e-6) {
    if (found && distance(*found, expected) <= within) return testing::AssertionSuccess();
    auto failure = testing::AssertionFailure() << "not at (" << expected.x << ", " << expected.y << ") but ";
    return found ? failure << "(" << found->x << ", " << found->y << ")" : failure << "nowhere";
}

} // namespace engine
