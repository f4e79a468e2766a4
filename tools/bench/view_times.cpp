// Time for a picture in the view while a drawing is panned, zoomed, pointed at and edited.
#include "times.h"
#include "view/tools.h"

#include <QCoreApplication>
#include <QTimer>
#include <QWheelEvent>

using namespace engine;

// The steps build on one another: each starts from the zoom and the edits that the one before
// left. Only the limit of the first picture depends on `size`.
void measureView(std::shared_ptr<Document> drawing, double size) {
    DrawingView view(drawing);
    Document &document = *drawing;
    view.resize(1920, 1080);
    view.show();
    document.changeSettings(
        [](Settings &settings) { settings.snaps = SnapEnd | SnapMiddle | SnapIntersection | SnapNearest; });

    const auto paint = [&] { view.grab(); };
    // Qt counts a wheel's turn in eighths of a degree, and 120 of them are one usual notch.
    const auto wheel = [&](QPointF pixel, int steps) {
        QWheelEvent event(pixel, view.mapToGlobal(pixel), {}, {0, 120 * steps}, Qt::NoButton, Qt::NoModifier,
                          Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(&view, &event);
    };
    // Step 0 presses the middle button and the later ones drag with it held. The place repeats
    // after six steps, (900, 500), (940, 525), (900, 550) and so on, and differs from the one
    // before, so there is a shift to paint each time.
    const auto pan = [&](int i) {
        const QPointF pixel(900 + i % 2 * 40, 500 + i % 3 * 25);
        QMouseEvent move(i == 0 ? QEvent::MouseButtonPress : QEvent::MouseMove, pixel, view.mapToGlobal(pixel),
                         i == 0 ? Qt::MiddleButton : Qt::NoButton, Qt::MiddleButton, {});
        QCoreApplication::sendEvent(&view, &move);
        paint();
    };
    // Must follow each run of pan: without the release the view would still take the middle button
    // as held in the next measurement.
    const auto stop = [&] {
        QMouseEvent up(QEvent::MouseButtonRelease, {900, 500}, view.mapToGlobal(QPointF(900, 500)), Qt::MiddleButton,
                       Qt::NoButton, {});
        QCoreApplication::sendEvent(&view, &up);
    };
    // The limit grows with the drawing: size 1 gives 300 ms.
    measure(
        "show it in a window", 1,
        [&](int) {
            view.zoomExtents();
            paint();
        },
        100 + 200 * size);
    measure("pan, all in sight", 40, pan);
    stop();
    measure("zoom in with the wheel, from all to a room", 12, [&](int) {
        wheel({960, 540}, 1);
        paint();
    });
    measure("zoom out again", 12, [&](int) {
        wheel({960, 540}, -1);
        paint();
    });
    view.zoomExtents();
    view.zoom(8);
    measure("pan, an eighth in sight", 40, pan);
    stop();
    measure("move the mouse, idle", 200, [&](int i) {
        view.moveTo(view.toDrawing({400.0 + 5 * i, 300.0 + 2 * i}));
        paint();
    });
    // Takes every fiftieth entity and wraps round at the end of the list, which must not be empty.
    // One that is not a line stays as it is, but its change and picture are timed too.
    measure("change a line", 20, [&](int i) {
        const std::vector<EntityPtr> &all = document.entities(document.model());
        document.change(all[std::size_t(i) * 50 % all.size()]->id, [](Entity &entity) {
            if (auto *line = entity.as<Line>()) line->end.x += 0.1;
        });
        paint();
    });

    // The timer is set before ask() and fires once an event loop runs, so `then` is measured while
    // the question is open; interrupt() follows it. The timer's function refers to locals of this
    // call, so ask() must not return before it has run.
    const auto asked = [&](const std::function<void()> &then, const std::function<void()> &ask) {
        QTimer::singleShot(0, [&] {
            then();
            view.interrupt();
        });
        ask();
    };
    const auto move = [&](int i) {
        view.moveTo(view.toDrawing({400.0 + 5 * i, 300.0 + 2 * i}));
        paint();
    };
    asked([&] { measure("move the mouse with snaps and a band", 200, move); },
          [&] { view.askPoint({.from = Point{}}); });
    view.zoomExtents();
    asked([&] { measure("the same, all in sight", 200, move); }, [&] { view.askPoint({.from = Point{}}); });
    std::vector<Id> some = document.ids(document.model());
    // Cuts a longer list to 5,000 and leaves a shorter one as it is.
    some.resize(std::min<std::size_t>(some.size(), 5000));
    asked([&] { measure("carry 5,000 entities", 50, move); }, [&] { tools::move(view, some, Point{}, QString()); });
    asked(
        [&] {
            // The selection is typed within the first step, so its time counts in the mean and
            // mostly shows as the worst.
            measure("select all, and move the mouse", 20, [&](int i) {
                if (i == 0) view.type("ALL");
                move(i);
            });
        },
        [&] { view.askSelection(); });
}
