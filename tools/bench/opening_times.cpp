// Time for a door that follows the pointer along the walls of a plan, for putting it there, and for counting all doors.
#include "plan_hueco.h"
#include "schedule/alturas.h"
#include "schedule/recuento.h"
#include "times.h"

#include <QTimer>
#include <numeric>

using namespace engine;

// Times a door in three stages: as a preview under a moving pointer, as twenty real placements,
// and in the count of all openings. The preview runs inside askPoint, driven by a timer queued
// beforehand whose interrupt ends the question. The placements use the same planning call as the
// preview and leave their doors in the document, so the count that follows includes them.
void measureOpenings(std::shared_ptr<Document> drawing) {
    DrawingView view(drawing);
    Document &document = *drawing;
    view.resize(1920, 1080);
    view.show();
    view.setCamera({.centre = {20, 15}, .height = 12});
    const AjustesCarpinteria door;
    const Mano hand;
    // Jumps between 20.1 and 20, the two faces that makePlan gives a wall there, while x moves on
    // from 12 to 19.98.
    const auto onWall = [](int i) { return Point{12 + 0.02 * (i % 400), i % 2 ? 20 : 20.1}; };
    const auto show = [&](Point at) {
        Dibujo drawn = MuestraHueco(document, PlaneaHueco(view, door, at, hand), at, hand);
        view.setTransient(QStringLiteral("GAP"), std::move(drawn.quita), Qt::black);
        return drawn.nuevo;
    };
    QTimer::singleShot(0, [&] {
        measure(
            "a door follows the pointer along walls", 400,
            [&](int i) {
                view.moveTo(onWall(i));
                view.grab();
            },
            5);
        view.interrupt();
    });
    view.askPoint({.band = Band::None, .preview = show, .snaps = SnapNone});
    // Clears what the last preview left under this name.
    view.setTransient(QStringLiteral("GAP"), {});
    int placed = 0;
    measure("put a door into a wall", 20, [&](int i) {
        // Five flats along and four rows up, 2 into the wall: run 7 aims at (38, 10).
        const Point at{12 + i % 5 * 12. + 2, i / 5 * 10.};
        // Where no gap could be planned nothing is created, and the run does not count as placed.
        if (const PlanHueco plan = PlaneaHueco(view, door, at, hand); plan.hueco)
            CreaCarpinteria(document, plan), ++placed;
        view.grab();
    });
    if (placed < 20) std::printf("    only %d found their place\n", placed);

    document.change(document.blocks().id(u"PUERTA"), [](Block &b) { b.name = "VARKO_PU_11_70_30_740_90"; });
    Filas rows;
    measure(
        "count all openings and label them", 1, [&](int) { SumaElementos(document, {}, 0, rows, {}, {}); }, 500);
    // The units are text in the rows, and toInt adds 0 for one that is no whole number.
    const auto doors = std::accumulate(rows.begin(), rows.end(), 0,
                                       [](int sum, const Fila &row) { return sum + row.unidades.toInt(); });
    std::printf("    %d of them\n", doors);
}
