// Time for a pillar with its covering that follows the pointer along the walls of a plan.
#include "pilar.h"
#include "times.h"

#include <QTimer>

using namespace engine;

// Shows a covered pillar under the pointer for 400 moves, each followed by a grab that forces the
// view to be drawn. The timer is queued first and works while askPoint is asking, then interrupts
// it. Nothing is added to the document here, as each preview only returns shapes.
void measurePillars(std::shared_ptr<Document> drawing) {
    DrawingView view(drawing);
    view.resize(1920, 1080);
    view.show();
    view.setCamera({.centre = {20, 15}, .height = 12});
    const AjustesPilar pillar{.recubre = true};
    const auto show = [&](Point at) {
        Dibujo drawn = MuestraPilar(*drawing, pillar, Transform::move(at));
        view.setTransient(QStringLiteral("GAP"), std::move(drawn.quita), Qt::black);
        return drawn.nuevo;
    };
    QTimer::singleShot(0, [&] {
        measure(
            "a pillar follows the pointer along walls", 400,
            [&](int i) {
                view.moveTo({12 + 0.02 * (i % 400), i % 2 ? 20 : 20.1});
                view.grab();
            },
            5);
        view.interrupt();
    });
    view.askPoint({.band = Band::None, .preview = show, .snaps = SnapNone});
}
