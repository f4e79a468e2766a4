/*
 * Checks what a drawing view shows: how camera, window size and rotation map pixels to drawing
 * points, and whether the painted picture agrees with the document. Most expectations rest on a
 * view of 800 by 600 pixels and a camera 6 units high, hence 100 pixels to the unit, with y up in
 * the drawing and down on the screen. The second fixture puts a viewport on a sheet, so that the
 * same calls work on the sheet or on the model, depending on which is active.
 */
#include "user.h"

#include <QWheelEvent>

namespace engine {
namespace {

class Seeing : public WithView {
protected:
    // What a view that has just been made would show.
    QImage fresh() {
        // Size and look belong to the widget and are copied by hand. The camera is not copied: it
        // comes along with what `shared` holds, so a change of camera shows up here too.
        DrawingView other(shared);
        other.resize(view->size());
        other.setLook(view->look());
        return other.picture();
    }
    static int differences(const QImage &a, const QImage &b) {
        int count = 0;
        // Runs over the size of `a`, so `b` must be at least as large.
        for (int y = 0; y < a.height(); ++y)
            for (int x = 0; x < a.width(); ++x)
                count += a.pixel(x, y) != b.pixel(x, y);
        return count;
    }
};

TEST_F(Seeing, ABarThatComesLeavesTheDrawingWhereItWasOnTheScreen) {
    QWidget window;
    window.resize(800, 600);
    DrawingView inside(shared);
    inside.setParent(&window);
    inside.setGeometry(0, 0, 800, 600);
    window.show();
    const Point corner = inside.toDrawing({100, 200});
    inside.moveTo(corner);
    inside.setGeometry(0, 30, 800, 570);
    // The view now begins 30 pixels lower in its window, so a point that stays put on the screen
    // moves from 200 to 170 in the view's own pixels.
    EXPECT_NEAR(inside.toPixel(corner).x(), 100, 1e-6);
    EXPECT_NEAR(inside.toPixel(corner).y(), 170, 1e-6);
    inside.setGeometry(0, 0, 800, 600);
    EXPECT_NEAR(inside.toPixel(corner).y(), 200, 1e-6);
}

TEST_F(Seeing, TheWheelZoomsToThePointer) {
    const QPointF pixel(700, 100);
    const Point below = view->toDrawing(pixel);
    // Qt counts 120 to a wheel notch, so 240 is two notches. Each zooms by 1.5, together 2.25, and
    // the point below the pointer must not move.
    QWheelEvent wheel(pixel, view->mapToGlobal(pixel), {}, {0, 240}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase,
                      false);
    QCoreApplication::sendEvent(view.get(), &wheel);
    EXPECT_TRUE(near(view->toDrawing(pixel), below));
    EXPECT_NEAR(view->camera().height, 6 / 2.25, 1e-9);
}

TEST_F(Seeing, EarlierViewsComeBackOneByOne) {
    const View first = view->camera();
    view->zoom(2);
    view->zoom(2);
    view->zoomWindow({3, 3}, {1, 2});
    EXPECT_TRUE(near(view->camera().centre, {2, 2.5}));
    EXPECT_NEAR(view->camera().height, 1.5, 1e-9); // as wide as the window
    // The heights went 6, 3, 1.5 and then 1.5 for the window. Two steps back lead to 3, the third
    // to the start.
    EXPECT_TRUE(view->zoomPrevious() && view->zoomPrevious());
    EXPECT_EQ(view->camera().height, 3);
    EXPECT_TRUE(view->zoomPrevious());
    EXPECT_EQ(view->camera(), first);
}

TEST_F(Seeing, ThePictureIsDraggedByHandUntilTheUserEndsIt) {
    // The camera goes against the hand: the drags add up to (2, 0.5), the centre ends at (-2,
    // -0.5). Panning goes on after a drag, so the right click is needed to end it.
    during({[&] {
                drag({0, 0}, {1, 0.5});
            },
            [&] {
                drag({0, 0}, {1, 0});
            },
            [&] {
                click({0, 0}, Qt::RightButton);
            }},
           [&] { view->askPan(); });
    EXPECT_TRUE(near(view->camera().centre, {-2, -0.5}));
}

TEST_F(Seeing, WhatIsMarkedCoversNothing) {
    const std::vector<Vertex> corners{{{1, 0.5}}, {{5, 0.5}}, {{5, 2.5}}, {{1, 2.5}}};
    const Id floor = document.add(Hatch{{Loop{.vertices = corners}}, Fill{.kind = Fill::Solid, .color = 5}});
    document.add(Line{{0, 1.5}, {6, 1.5}});
    const QPoint onLine = view->toPixel({3, 1.5}).toPoint(), onEdge = view->toPixel({3, 2.5}).toPoint();
    const auto around = [](const QImage &image, QPoint at) {
        std::vector<QRgb> colors;
        // A column of five pixels, since both the line and the edge run level and would be crossed
        // by it even if painted a pixel off.
        for (int y = -2; y <= 2; ++y)
            colors.push_back(image.pixel(at + QPoint(0, y)));
        return colors;
    };
    const QImage before = view->picture();
    view->setHighlight(std::array{floor});
    const QImage marked = view->picture();
    // The line across the solid fill must look as before; the mark may show at the outline, 100
    // pixels above.
    EXPECT_EQ(around(marked, onLine), around(before, onLine));
    EXPECT_NE(around(marked, onEdge), around(before, onEdge));
}

TEST_F(Seeing, ATurnedViewKeepsItsMiddleAndItsPoints) {
    view->setCamera({{3, 1}, 6});
    view->setRotation(pi / 2);
    EXPECT_TRUE(near(view->toDrawing({400, 300}), {3, 1}));
    // 100 pixels up is one unit, and with a quarter turn that unit is added to x.
    EXPECT_TRUE(near(view->toDrawing({400, 200}), {4, 1})); // x points upwards
    EXPECT_TRUE(near(view->toDrawing(view->toPixel({5, -2})), {5, -2}));
}

TEST_F(Seeing, ATurnedViewIsFilledByTheWindowThatIsSeen) {
    view->setRotation(pi / 4);
    // On a screen turned by 45 degrees these corners span a square with sides of 4 / √2 = √8. The
    // window is wider than high, so the height decides.
    view->zoomWindow({0, 0}, {0, 4}); // its diagonal
    EXPECT_TRUE(near(view->camera().centre, {0, 2}));
    EXPECT_NEAR(view->camera().height, std::sqrt(8), 1e-9);
    // Being level, the line has a width of 6√2 on the screen and no height, so the width decides.
    // The factor 1.04 leaves a margin, and height / width turns the width into a camera height.
    document.add(Line{{0, 0}, {6, -6}}); // lies level on the screen
    view->zoomExtents();
    EXPECT_TRUE(near(view->camera().centre, {3, -3}));
    EXPECT_NEAR(view->camera().height, 6 * std::sqrt(2) * 1.04 * view->height() / view->width(), 1e-9);
}

// The picture is kept, moved and mended in places: it must not be told from one painted at once.
TEST_F(Seeing, AMendedPictureIsLikeANewOne) {
    // Without axes, they cannot be what makes the picture differ from the black one below.
    view->changeLook([](DrawingView::Look &look) { look.axes = false; });
    std::vector<Id> lines;
    // The lines reach well past the edges of the view, so every move uncovers parts that were not
    // painted before. Line i is at index i + 40.
    for (int i = -40; i <= 40; ++i)
        lines.push_back(document.add(Line{{i * 0.3, -9}, {i * 0.3 + 2, 9}}));
    const Id text = document.add(Text{.string = "Salón", .position = {-2, 1}, .height = 0.5});
    QImage empty(view->size(), QImage::Format_RGB32);
    empty.fill(Qt::black);
    EXPECT_GT(differences(view->picture(), empty), 0);

    mouse(QEvent::MouseButtonPress, {400, 300}, Qt::MiddleButton);
    // Taking the picture after each move makes the next one start from a moved picture. In the end
    // the hand has gone 70 pixels right and 30 down, which puts the centre at (-0.7, 0.3).
    for (const QPointF to : {QPointF(431, 280), {180, 350}, {470, 330}}) {
        mouse(QEvent::MouseMove, to, Qt::NoButton);
        EXPECT_EQ(differences(view->picture(), fresh()), 0) << to.x();
    }
    mouse(QEvent::MouseButtonRelease, {470, 330}, Qt::MiddleButton);
    EXPECT_TRUE(near(view->camera().centre, {-0.7, 0.3}));

    document.remove(lines[40]);
    document.change(text, [](Entity &entity) { entity.as<Text>()->string = "Dormitorio"; });
    document.add(Circle{{1, 1}, 0.7});
    // Comparing here, before the undo, makes the view mend its picture twice instead of once for
    // all changes.
    EXPECT_EQ(differences(view->picture(), fresh()), 0);
    document.undo();
    document.hide(lines[42]);
    EXPECT_EQ(differences(view->picture(), fresh()), 0);
}

// ---- Viewports ----------------------------------------------------------------------------------------------------

// A sheet with a viewport of 4 × 2 at its middle, which shows the model around (100, 50) at 1 : 10, turned upright.
class InAViewport : public WithView {
protected:
    InAViewport() {
        // The model is named outright. The viewport below names no space and lands on the sheet,
        // so the sheet must be activated before it is added and before the camera is set.
        inModel = document.add(Line{{100, 50}, {105, 50}}, document.model());
        const LayoutId sheet = document.add(Layout{.name = "Plano"});
        document.activate(sheet);
        view->setCamera({{0, 0}, 6});
        window = document.add(Viewport{
            .centre = {0, 0}, .width = 4, .height = 2, .viewCentre = {100, 50}, .scale = 0.1, .rotation = pi / 2});
    }
    Id inModel, window;
};

TEST_F(InAViewport, PointsPicksAndNewEntitiesAreTheModels) {
    // This pixel is (0.5, -0.2) on the sheet, inside the viewport, so the double click makes it
    // active.
    mouse(QEvent::MouseButtonDblClick, {450, 320}, Qt::LeftButton);
    ASSERT_EQ(document.activeViewport(), window);
    EXPECT_TRUE(near(view->toDrawing({400, 300}), {100, 50}));
    EXPECT_TRUE(near(view->toDrawing({400, 250}), {105, 50})); // x points upwards, 0.1 sheet units to one of the model
    // 100 pixels are one sheet unit and that is ten model units, so a pixel measures 0.1 in the
    // model.
    EXPECT_NEAR(view->pixelSize(), 0.1, 1e-12);
    // The click is about two pixels from the end of the line and snaps to it. Snapping has to
    // measure in the viewport's pixels, not the sheet's.
    const auto end = during({clicking({104.9, 50.2})}, [&] { return view->askPoint({.snaps = SnapEnd}); });
    EXPECT_TRUE(near(end, {105, 50}));
    const auto picked = during({clicking({102, 50})}, [&] { return view->askEntity(); });
    ASSERT_TRUE(picked);
    EXPECT_EQ(picked->id, inModel);
    EXPECT_EQ(document.spaceOf(document.add(Line{{0, 0}, *end})), document.model());

    view->zoom(2); // the model in its window, not the sheet
    // Zooming doubles the viewport's scale, while the sheet's camera keeps its height of 6.
    EXPECT_NEAR(document[window].as<Viewport>()->scale, 0.2, 1e-12);
    EXPECT_EQ(document.view(document.table<Layout>()[document.activeLayout()].space).height, 6);

    // Pixel 700 is x = 3 on the sheet, and the viewport ends at x = 2.
    mouse(QEvent::MouseButtonDblClick, {700, 300}, Qt::LeftButton); // beside it
    EXPECT_FALSE(document.activeViewport());
    EXPECT_TRUE(near(view->toDrawing({400, 300}), {0, 0}));
}

TEST_F(InAViewport, EachSpaceKeepsItsGrips) {
    view->setGrips({window});
    // Changing the space puts the sheet's grips aside rather than dropping them: they are back
    // once the viewport is left, and the model's are gone from view.
    document.activateViewport(window);
    EXPECT_TRUE(view->grips().empty());
    view->setGrips({inModel});
    document.activateViewport({});
    EXPECT_EQ(view->grips(), std::vector<Id>{window});
}

} // namespace
} // namespace engine
