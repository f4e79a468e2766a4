// How long the engine takes for what users wait for, and how that grows: bench [flats]
// Without an argument for plans of 400, 4,000 and 40,000 flats. No figure may grow faster than the drawing.
// "budget": the measurement of 200 and 2,000 rooms.
#include "files/files.h"
#include "plan.h"
#include "render/printing.h"
#include "render/renderer.h"
#include "times.h"

#include <QApplication>
#include <QFileInfo>
#include <QProcess>
#include <QTemporaryDir>
#ifdef __linux__
#include <unistd.h>
#endif

using namespace engine;

// Chooses between three jobs by its arguments: reading one file, timing the budget, or taking
// plans through all drawing measurements. For a plan, measureAll hands one document from step to
// step, so a later step meets what earlier ones changed in it. Files are written here but read by
// a second run of the same program, started with --open, so that its time and memory start from
// nothing. Most limits that depend on size are a fixed part plus a share of what 40,000 flats may
// take.
void measureView(std::shared_ptr<Document> document, double size); // view_times.cpp
void measureWalls(Document &plan);                                 // wall_times.cpp
void measureOpenings(std::shared_ptr<Document> plan);              // opening_times.cpp
void measurePillars(std::shared_ptr<Document> plan);               // pillar_times.cpp
void measureAnnotation(std::shared_ptr<Document> plan);            // annotation_times.cpp
void measureTown(int houses);                                      // town_times.cpp
void measureBudget(int rooms);                                     // budget_times.cpp
void measurePriceBase(int items);
files::Loaded openOlder(const QString &file); // legacy_times.cpp
void saveOlder(const Document &plan, const QString &file);

namespace {

double megabytesInUse() { // 0 where nothing tells
    long whole = 0, resident = 0;
#ifdef __linux__
    if (std::FILE *file = std::fopen("/proc/self/statm", "r")) {
        // The second number is the resident size in pages. If both can't be read it goes back to
        // 0, so half a line never counts. With pages of 4096 bytes, 25,000 pages become 102.4 MB.
        if (std::fscanf(file, "%ld %ld", &whole, &resident) != 2) resident = 0;
        std::fclose(file);
    }
    resident *= sysconf(_SC_PAGESIZE);
#endif
    return double(resident) / 1e6;
}

// In a process of its own, where nothing that was read before helps or counts.
int open(const QString &file, double atMost, double mostMemory) {
    // Taken before the load, so the memory reported is only what the drawing adds. The result is
    // kept outside the timed lambda, so the drawing is still held after the run.
    const double before = megabytesInUse();
    files::Loaded loaded;
    measure(
        "  and read it", 1, [&](int) { loaded = file.endsWith(u".vkd") ? openOlder(file) : files::load(file); }, atMost,
        [&] { return megabytesInUse() - before; }, "of memory", mostMemory);
    if (!loaded) std::printf("    it cannot be read\n");
    return loaded ? 0 : 1;
}

void measureFiles(const Document &plan, int flats) {
    const QTemporaryDir folder;
    struct {
        const char *what, *ending;
        // A 0 means that no figure is set, and atMost passes it on as 0 without adding the fixed
        // 100 ms.
        double write, read; // ms that a plan of 40,000 flats may take
    } const all[] = {{"write DXF", "dxf", 3000, 1800},
                     {"write DWG", "dwg", 0, 3000},
                     {"write the own format", "vdml", 900, 900},
                     {"write it compressed", "vdcl", 0, 0},
                     {"write it for older versions", "vkd", 0, 5000}};
    // The fixed 100 ms cover what does not shrink with the plan: reading DXF with 4,000 flats may
    // take 100 + 1800 * 4000 / 40000 = 280 ms.
    const auto atMost = [&](double ms) { return ms > 0 ? 100 + ms * flats / 40000 : 0; };
    for (const auto &[what, ending, write, read] : all) {
        const QString file = folder.filePath(QStringLiteral("plan.") + QLatin1String(ending));
        measure(
            what, 1, [&](int) { file.endsWith(u".vkd") ? saveOlder(plan, file) : void(files::save(plan, file)); },
            atMost(write), [&] { return double(QFileInfo(file).size()) / 1e6; }, "on disk");
        // Waits for the child to end, so the folder still exists while it reads and nothing runs
        // beside the next measurement. The order of the arguments must match what main takes
        // apart: file, milliseconds, megabytes. For 4,000 flats the memory limit is 20 + 48 = 68
        // MB.
        QProcess::execute(QCoreApplication::applicationFilePath(),
                          {QStringLiteral("--open"), file, QString::number(atMost(read)),
                           QString::number(20 + 480. * flats / 40000)});
    }
}

void measureDrawing(Document &plan, const Box &all, double size) { // 1: of 40,000 flats
    Paint how;
    how.size = {1920, 1080};
    Renderer renderer(plan);
    // The paint is captured by reference, so a new toDevice between measurements is enough to
    // change what is drawn.
    const auto draw = [&](int) { renderer.image(how); };
    // The height of the view must also hold the width in a 16:9 image. A plan of 320 by 100 needs
    // 320 * 9 / 16 = 180, which beats 100, and the margin of 5% makes it 189.
    how.toDevice = viewTransform({all.centre(), std::max(all.height(), all.width() * 9 / 16) * 1.05}, how.size);
    measure("draw the whole for the first time", 1, draw, 100 + 200 * size);
    measure("draw the whole", 10, draw, 10 + 14 * size);
    how.toDevice = viewTransform({all.centre(), 30}, how.size);
    measure("draw a close view", 10, draw);

    const QTemporaryDir folder;
    // The print window is set to the extents, so that preview and PDF below deal with the whole
    // plan.
    plan.change(plan.activeLayout(), [&](Layout &layout) {
        layout.print.fit = true;
        layout.print.windowFrom = all.min;
        layout.print.windowTo = all.max;
    });
    // One renderer for both preview measurements, so that the second shows what is gained once it
    // has drawn the sheet.
    Renderer sheet(plan);
    const auto preview = [&](int) { printing::preview(plan, plan.activeLayout(), {806, 638}, &sheet); };
    measure("preview its sheet for the first time", 1, preview);
    measure("preview its sheet", 10, preview, 100);
    measure(
        "write the whole as PDF", 1,
        [&](int) { printing::writePdf(plan, plan.activeLayout(), folder.filePath(QStringLiteral("plan.pdf"))); },
        600 + 5400 * size);
}

void measureEditing(Document &plan, const Box &all) {
    measure("find what is at a point", 1000, [&](int i) { plan.at(all.min + Point{0.1 * i, 0.07 * i}, 0.1); });
    // A list of its own, made before the clock starts, so the loop below does not depend on the
    // document's order while entities change.
    const std::vector<Id> ids = plan.ids(plan.model());
    measure("move a tenth of all", 1, [&](int) {
        Undo group(plan);
        for (std::size_t i = 0; i < ids.size(); i += 10)
            plan.change(ids[i], [](Entity &entity) { entity = transformed(entity, Transform::move({1, 1})); });
        group.commit();
    });
    // Takes back the whole move, because it was committed as one group. Another recorded change
    // between the two measurements would be undone in its place.
    measure("undo that", 1, [&](int) { plan.undo(); });
}

void measureAll(int flats) {
    const std::shared_ptr<Document> plan = makePlan(flats);
    std::printf("%d flats, %zu entities\n", flats, plan->entities(plan->model()).size());
    measureFiles(*plan, flats);
    Box all;
    // The timed call also fills the box that drawing and editing need, so it has to come before
    // them.
    measure("find the extents", 1, [&](int) { all = plan->extents(plan->model()); });
    measureDrawing(*plan, all, flats / 40000.);
    measureEditing(*plan, all);
    measureView(plan, flats / 40000.);
    measureWalls(*plan);
    measureOpenings(plan);
    measurePillars(plan);
    measureAnnotation(plan);
    measureTown(flats / 10);
    std::printf("\n");
}

} // namespace

int main(int argc, char **argv) {
    // Must come before the QApplication, which picks its platform when it is made. A platform set
    // from outside is kept.
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    const QStringList arguments = QCoreApplication::arguments();
    // Five with the name of the program itself, as measureFiles passes them.
    if (arguments.size() == 5 && arguments[1] == QLatin1String("--open"))
        return open(arguments[2], arguments[3].toDouble(), arguments[4].toDouble());
    if (arguments.size() == 2 && arguments[1] == QLatin1String("budget")) {
        for (const int rooms : {200, 2000})
            measureBudget(rooms);
        measurePriceBase(60000);
        return 0;
    }
    // toInt gives 0 for what is no number, so "abc", "0" and "-5" all end here. The word "budget"
    // has already been dealt with above.
    if (arguments.size() > 2 || (arguments.size() == 2 && arguments[1].toInt() <= 0)) {
        std::fprintf(stderr, "usage: bench [flats | budget]\n");
        return 1;
    }
    if (arguments.size() == 2) return measureAll(arguments[1].toInt()), 0;
    for (const int flats : {400, 4000, 40000})
        measureAll(flats);
}
