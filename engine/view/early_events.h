// Clicks and keys that come too early: an input has its answer, but the command has not asked the next question yet.
// They wait for that one.
#pragma once

#include "geometry/point.h"

#include <QEvent>
#include <deque>
#include <memory>
#include <optional>

namespace engine {

class ViewCore;

class EarlyEvents {
public:
    explicit EarlyEvents(ViewCore &view) : core(view) {}
    bool delays(const QEvent &event); // false: it is not too early, nor any other
    void deliver();                   // as long as somebody takes them
    void deliverSoon();               // once control is back in the event loop
    void drop();

private:
    struct Early {
        std::unique_ptr<QEvent> event;
        std::optional<Point> exact; // where the mouse is, if the program said it in drawing units
    };
    ViewCore &core;
    std::deque<Early> events;
    bool delivering = false;
};

} // namespace engine
