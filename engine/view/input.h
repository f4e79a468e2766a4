// One thing that is asked. See core.cpp for its life.
#pragma once

#include "view/drawing_view.h"

#include <exception>
#include <variant>

class QEventLoop;
class QKeyEvent;
class QPainter;

namespace engine {

class ViewCore;

using Selected = std::vector<std::vector<Id>>; // after each pick
using Answer = std::variant<std::monostate, Point, double, Picked, Selected>;

class Input {
public:
    enum class End { Waiting, Value, Word, Finished, Cancelled };

    explicit Input(ViewCore &view) : core(view) {}
    virtual ~Input() = default;

    QString prompt{};
    QStringList words{};
    Asks asks = Asks::Words;
    Answer answer{};
    std::optional<Point> from{}; // what ortho, snaps and typed distances refer to
    std::optional<std::uint32_t> snaps{};
    bool asksPoint = false; // snaps, grid and ortho count
    bool straight = true;   // ortho does
    bool toMarker = false;  // but a marked snap counts more than ortho
    bool turns = false;     // with Shift or Ctrl the same point may be clicked twice
    bool ownsKeys = false;  // before the program
    bool showsCross = true; // else the widget's own cursor

    virtual void moved() {}
    virtual void pressed(Qt::KeyboardModifiers) {}
    virtual void released() {}
    virtual bool typed(const QString &) { return false; }
    virtual bool given(Point) { return false; } // typed as well
    virtual bool given(double) { return false; }
    virtual bool key(QKeyEvent &) { return false; }
    virtual void inputMethod(QEvent &) {}
    virtual void finish(); // Enter or a right click
    virtual void cancel();
    virtual bool undoBegun() { return false; } // a window, a pick; false: nothing is begun, the answer before it goes
    virtual void reopen(const Answer &) {}     // an undo has opened it again
    virtual bool answersItself() { return false; }
    virtual void drawingChanged() {}  // an undo, a loaded drawing
    virtual void paint(QPainter &) {} // over the picture, in device pixels
    virtual const std::vector<Id> *selected() const { return nullptr; }

protected:
    ViewCore &core;

private:
    friend class ViewCore;
    friend class Answers;
    End end = End::Waiting;
    QString word{};
    bool byTyping = false;
    QEventLoop *loop = nullptr;
    std::exception_ptr error{}; // from the program's part of an event
};

// How the last one ended.
struct LastInput {
    Input::End end = Input::End::Cancelled;
    QString word{};
    bool typed = false;
    Qt::KeyboardModifiers modifiers{};
    Point raw{};
};

} // namespace engine
