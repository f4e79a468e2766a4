// Pictures are asked for facts: what is covered, in which colour, and how far the ink reaches.
#include "render/renderer.h"
#include "render/canvas.h"
#include "render/dashes.h"
#include "render/hatching.h"
#include "render/pictures.h"
#include "render/plotter.h"
#include "render/printing.h"

#include <QPainter>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <random>

using namespace engine;

namespace {

constexpr QRgb red = 0xFFFF0000, yellow = 0xFFFFFF00, green = 0xFF00FF00, blue = 0xFF0000FF, black = 0xFF000000,
               white = 0xFFFFFFFF;

// A picture of 100 × 100 drawing units from the origin, 4 pixels for each.
struct Pictures : testing::Test {
    Document document;
    // Declared after the document, which it takes on construction. One renderer serves all paints
    // of a test, so anything it keeps from one paint has to follow later changes.
    Renderer renderer{document};
    Paint how;
    QImage image;
    Pictures() {
        how.size = {400, 400};
        how.pixelsPerMm = 4;
        show({{50, 50}, 100});
    }
    void show(const View &view) { how.toDevice = viewTransform(view, how.size); }
    void paint() { image = renderer.image(how); }
    // The first colour that is not the background within a pixel of the point; else the background.
    QRgb at(double x, double y) const {
        // The point has to lie more than a pixel inside the picture, because the neighbours are
        // read without a check of the edges. Rows are searched from the top, so where two colours
        // meet the upper left one wins.
        const Point p = how.toDevice({x, y});
        for (int dy = -1; dy <= 1; ++dy)
            for (int dx = -1; dx <= 1; ++dx)
                if (const QRgb found = image.pixel(int(p.x) + dx, int(p.y) + dy); (found & 0xFFFFFF) != how.background)
                    return found;
        return 0xFF000000 | how.background;
    }
    // In pixels, both ends counted. Without ink the rectangle is null, with left 0 and width 0.
    QRect ink() const {
        QRect box;
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                if ((image.pixel(x, y) & 0xFFFFFF) != how.background) box |= QRect(x, y, 1, 1);
        return box;
    }
    Id add(Shape shape, Color color = 1, LayerId layer = {}, LinetypeCode linetype = linetypeContinuous) {
        Entity entity;
        entity.shape = std::move(shape);
        entity.color = color;
        entity.layer = layer;
        entity.linetype = linetype;
        return document.add(entity, document.model());
    }
    static Fill solid(Color color = colorByLayer) { return Fill{.kind = Fill::Solid, .color = color}; }
};

TEST(Bands, FitWithoutASeam) {
    const QSize size(160, 120);
    QImage whole(size, QImage::Format_RGB32), banded(size, QImage::Format_RGB32);
    whole.fill(black), banded.fill(black);
    std::mt19937 random(7);
    std::uniform_real_distribution<double> near(-40, 200), far(-1e7, 1e7);
    std::vector<std::array<QPointF, 2>> lines;
    // One line in four has an end up to 1e7 pixels away, to strain the clipping.
    for (int i = 0; i < 400; ++i)
        lines.push_back({QPointF(near(random), near(random)),
                         i % 4 ? QPointF(near(random), near(random)) : QPointF(far(random), far(random))});
    // With 7 rows the 120 are cut into 17 bands and a last one of a single row. Each band gets
    // every line in the same order, so later colours win alike.
    const auto draw = [&](QImage &image, int rows) {
        for (int top = 0; top < size.height(); top += rows) {
            BandCanvas canvas(image.bits(), image.bytesPerLine(), size, top, std::min(rows, size.height() - top));
            for (std::size_t i = 0; i < lines.size(); ++i)
                canvas.stroke(lines[i], Ink{QRgb(0xFF000000 | (i + 1) * 7919)});
        }
    };
    draw(whole, size.height());
    draw(banded, 7);
    EXPECT_EQ(whole, banded);
}

TEST_F(Pictures, APartIsPaintedAsTheWholeIs) { // what the mouse has drawn lies on the edges of pixels
    show({{4.378, 2.717}, 13.7});
    const Transform toDrawing = how.toDevice.inverse();
    // Lines at whole pixels sit where rounding may tip either way, so a part computed with another
    // offset could differ by a row or column.
    for (int i = 20; i < 380; i += 12) {
        add(Line{toDrawing({20, double(i)}), toDrawing({380, double(i)})});
        add(Line{toDrawing({double(i), 20}), toDrawing({double(i), 380})});
    }
    paint();
    Paint part = how;
    part.size = {200, 150};
    // The move acts on pixels, after the drawing has been transformed: pixel (101, 77) of the
    // whole becomes (0, 0) of the part.
    part.toDevice = Transform::move({-101, -77}) * how.toDevice;
    EXPECT_EQ(renderer.image(part), image.copy(101, 77, 200, 150));
}

TEST_F(Pictures, WhatSticksOutOfItsBoxIsWholeInEveryPart) {
    const auto gas = document.add(Linetype{
        .name = "GAS", .elements = {{.length = 10}, {.length = -8, .text = "GAS", .scale = 6, .offset = {-7, -3}}}});
    // The text is 1 high by its field, yet -800 is 8 mm, here 32 pixels or 8 units, so the ink
    // reaches far past what that height suggests.
    const BlockId sign = document.defineBlock("SIGN", {}, {Entity{.shape = Text{"Sg", {}, 1, 0, 1, -800}}});
    for (int i = 0; i < 10; ++i) {
        add(Line{{0, i * 9.}, {50, i * 9.}}, 1, {}, LinetypeCode(linetypeOwn + gas.value));
        add(ArcText{"Ágil", {70, i * 9.}, 6, 0, pi, 5}, 2);
        add(Insert{sign, {85, i * 9.}}, 3);
    }
    paint();
    EXPECT_NE(at(92, 84), black);
    Paint part = how;
    part.size = {400, 150};
    part.toDevice = Transform::move({0, -77}) * how.toDevice;
    EXPECT_EQ(renderer.image(part), image.copy(0, 77, 400, 150));
}

TEST_F(Pictures, PlainLinesAreDrawnAsAllOthers) {
    // Lines with an odd number take this type from their layer, the others are continuous, so both
    // ways of drawing alternate.
    document.change(document.layers().at(0).id, [](Layer &layer) { layer.linetype = 3; });
    std::minstd_rand chance;
    const auto any = [&] { return double(chance() % 1600) / 16; };
    for (int i = 0; i < 60; ++i)
        add(Line{{any(), any()}, {any(), any()}}, Color(1 + i % 6), {}, i % 2 ? linetypeByLayer : linetypeContinuous);
    paint();
    how.onPaper = true; // looks at each
    EXPECT_EQ(renderer.image(how), image);
}

TEST_F(Pictures, LaterOnesCoverAndMasksHide) {
    add(Line{{0, 50}, {100, 50}}, 1);
    add(Rectangle{{10, 40}, 20, 20, 0, solid()}, 2);
    // A mask paints in the background's colour, not in its own 3: it hides the red line below, and
    // the blue one added later still crosses it.
    const Id mask =
        add(Rectangle{{40, 40}, 20, 20, 0, Fill{.kind = Fill::Solid, .color = 3, .outline = false, .mask = true}});
    add(Line{{0, 45}, {100, 45}}, 5);
    paint();
    EXPECT_EQ(at(35, 50), red);
    EXPECT_EQ(at(20, 50), yellow);
    EXPECT_EQ(at(50, 50), black);
    EXPECT_EQ(at(50, 45), blue);
    document.changeSettings([](Settings &settings) { settings.masks = false; });
    paint();
    EXPECT_EQ(at(50, 50), red);
    document.changeSettings([](Settings &settings) { settings.masks = true; });
    document.sendToBack(mask);
    paint();
    EXPECT_EQ(at(50, 50), red);
}

TEST_F(Pictures, FollowTheDocument) {
    const BlockId block = document.defineBlock(QStringLiteral("B"), {}, {Entity{.shape = Line{{0, 0}, {10, 0}}}});
    const Id line = add(Line{{0, 80}, {50, 80}});
    add(Insert{block, {10, 10}}, 3);
    paint();
    EXPECT_EQ(at(25, 80), red);
    // Puts both changes in one step, so the single undo() below takes back the line and the block
    // together.
    Undo step(document);
    document.change(line, [](Entity &e) { e.shape = Line{{60, 80}, {90, 80}}; });
    // The same name replaces the block's content. The insert at (10, 10) is not touched, yet its
    // line moves from y 10 to y 30, x 60 to 80.
    document.defineBlock(QStringLiteral("B"), {}, {Entity{.shape = Line{{50, 20}, {70, 20}}}});
    step.commit();
    paint();
    EXPECT_EQ(at(25, 80), black);
    EXPECT_EQ(at(75, 80), red);
    EXPECT_EQ(at(15, 10), black);
    EXPECT_NE(at(70, 30), black);
    document.hide(line);
    paint();
    EXPECT_EQ(at(75, 80), black);
    document.hide(line, false);
    document.undo();
    paint();
    EXPECT_EQ(at(25, 80), red);
    EXPECT_NE(at(15, 10), black);
}

TEST_F(Pictures, BlocksInheritWhatTheyLeaveOpen) {
    const LayerId zero = document.layers().at(0).id;
    const LayerId greens = document.add(Layer{.name = QStringLiteral("G"), .color = 3});
    const LayerId blues = document.add(Layer{.name = QStringLiteral("A"), .color = 5});
    const auto part = [&](double y, Color color, LayerId layer) {
        Entity entity{.layer = layer, .color = color, .shape = Line{{0, y}, {10, y}}};
        return entity;
    };
    const Fill byBlock{.kind = Fill::Solid, .color = colorByBlock};
    const Entity area{
        .layer = zero, .color = 1, .shape = Polyline{{{{0, 40}}, {{10, 40}}, {{5, 50}}}, true, false, byBlock}};
    // Inserted at (10, 10) in colour 2 on the green layer, the line at 0 takes the insert's layer
    // (green), the one at 10 its colour (yellow), the one at 20 keeps its own layer (blue) and the
    // one at 30 its own colour (red). The area has colour 1 itself, but its filling takes the
    // insert's yellow.
    const BlockId inner = document.defineBlock(QStringLiteral("I"), {},
                                               {part(0, colorByLayer, zero), part(10, colorByBlock, zero),
                                                part(20, colorByLayer, blues), part(30, 1, zero), area});
    // Mirrored inside a block that is stretched by 2: the middle 5 of a part goes to 20 - 5 = 15,
    // then to 50 + 2 × 15 = 80, the second x tested below.
    Entity nested{.layer = zero, .color = colorByBlock, .shape = Insert{inner, {20, 0}, -1, 1}};
    const BlockId outer = document.defineBlock(QStringLiteral("O"), {}, {nested});
    add(Insert{inner, {10, 10}}, 2, greens);
    add(Insert{outer, {50, 10}, 2, 1}, 2, greens);
    paint();
    for (const double x : {15., 80.}) {
        EXPECT_EQ(at(x, 10), green);
        EXPECT_EQ(at(x, 20), yellow);
        EXPECT_EQ(at(x, 30), blue);
        EXPECT_EQ(at(x, 40), red);
        EXPECT_EQ(at(x, 53), yellow);
    }
    document.change(greens, [](Layer &layer) { layer.off = true; });
    paint();
    for (const double x : {15., 80.}) {
        EXPECT_EQ(at(x, 10), black);
        EXPECT_EQ(at(x, 30), blue) << "the layer of this line is on";
    }
    // Parts on the first layer go off with the insert's layer; the blue lines remain, from 10 to
    // 20 and from 70 to 90 at y 30.
    EXPECT_EQ(document.extents(document.model()), Box({10, 30}, {90, 30}));
    document.change(greens, [](Layer &layer) { layer.off = false; });
    document.change(blues, [](Layer &layer) { layer.frozen = true; });
    document.change(greens, [](Layer &layer) { layer.locked = true; });
    paint();
    EXPECT_EQ(at(15, 30), black);
    EXPECT_EQ(at(80, 40), 0xFF000000 | *how.lockedColor);
}

TEST_F(Pictures, APolylineIsWideOnlyWhereItSaysSo) {
    add(Polyline{{{{10, 50}}, {{50, 50}, 0, 20, 0}, {{90, 50}}}}); // a shaft and its arrow
    paint();
    EXPECT_EQ(at(30, 50), red);
    EXPECT_EQ(at(30, 53), black);
    // The arrow is 20 wide at 50 and 0 at 90, so at 55 it is 17.5 wide and reaches 8.75 up.
    EXPECT_EQ(at(55, 55), red);
}

TEST_F(Pictures, AHatchThatCrossesItselfIsFilledWhole) {
    Loop star;
    // Steps of 144° make a five-pointed star whose middle is wound round twice; filling by the
    // odd-even rule would leave it empty.
    for (int i = 0; i < 5; ++i)
        star.vertices.push_back({polar({50, 50}, i * 4 * pi / 5, 40)});
    add(Hatch{{star}, Fill{.kind = Fill::Solid, .outline = false}});
    paint();
    EXPECT_EQ(at(50, 50), red);
    EXPECT_EQ(at(80, 50), red);
    EXPECT_EQ(at(15, 50), black);
}

TEST_F(Pictures, BlocksWithinBlocksEndInTime) {
    BlockId inner = document.defineBlock("0", {}, {Entity{.shape = Line{{0, 0}, {90, 0}}}});
    // Each block holds the former one twice, so 39 rounds give 2^39 copies of one line, over 5 ×
    // 10^11. They all fall on y 39, one unit up for each level. Drawing them one by one would not
    // end in any useful time.
    for (int i = 1; i < 40; ++i)
        inner = document.defineBlock(QString::number(i), {},
                                     std::vector<Entity>(2, Entity{.shape = Insert{inner, {0, 1}}}));
    add(Insert{inner, {0, 0}});
    add(Line{{0, 39}, {100, 39}}, 3);
    paint();
    EXPECT_EQ(at(50, 39), green) << "what comes after them is drawn";
}

TEST_F(Pictures, AHeapOfTextsHidesOnlyWhatLiesBelowIt) {
    const auto text = [&](double y, Color color) {
        return add(Text{.string = QString(100, u'M'), .position = {1, y}, .height = 4}, color);
    };
    for (int i = 0; i < 1500; ++i)
        text(50, 2);
    const Id apart = text(80, 1);
    for (int i = 0; i < 100; ++i)
        text(50, 2);
    text(50, 5);
    paint();
    const QImage together = std::exchange(image, {});
    for (const Id id : document.ids(document.model()))
        if (id != apart) document.remove(id);
    paint();
    const QImage alone = std::exchange(image, together);
    // The rows above y 60 hold nothing but the text at 80, which has to look as it does without
    // the heap below it.
    const int above = int(how.toDevice({0, 60}).y);
    EXPECT_EQ(image.copy(0, 0, 400, above), alone.copy(0, 0, 400, above));
    int onTop = 0;
    for (int x = 0; x < 400; ++x)
        onTop += image.pixel(x, int(how.toDevice({0, 52}).y)) == blue;
    EXPECT_GT(onTop, 20);
}

TEST_F(Pictures, FlatInsertsAreNoSpecks) {
    const BlockId block = document.defineBlock("B", {}, {Entity{.shape = Line{{0, 0}, {1, 0}}}});
    // 60 units are 240 pixels, and both end pixels count: 241. The height is scaled to almost
    // nothing, which is no reason to skip the insert as too small.
    add(Insert{block, {20, 50}, 60, 0.0001});
    paint();
    EXPECT_EQ(ink().width(), 241);
}

TEST_F(Pictures, HatchesLeaveTheirCutOutsFree) {
    const auto square = [](double from, double to, bool cutOut) {
        return Loop{{{{from, from}}, {{to, from}}, {{to, to}}, {{from, to}}}, cutOut};
    };
    Fill fill{.kind = Fill::Lines, .angle = pi / 2, .scale = 10, .outline = false};
    // The second square cuts out where it overlaps the first and adds nothing where it sticks out
    // beyond 85: (90, 90) stays black.
    add(Hatch{{square(15, 85, false), square(45, 95, true)}, fill});
    paint();
    EXPECT_EQ(at(20, 50), red); // upright lines at every tenth unit
    EXPECT_EQ(at(25, 50), black);
    EXPECT_EQ(at(60, 30), red);
    EXPECT_EQ(at(60, 60), black);
    EXPECT_EQ(at(90, 90), black);
}

TEST(Dashes, AnEndlessLineStaysWhole) {
    int dashes = 0;
    const QPointF line[] = {{0, 0}, {1e30, 0}};
    // At 5 on and 5 off this would be 1e29 dashes; the line is handed on once instead.
    cutIntoDashes(line, {{5, -5}}, {0, 0, 100, 100}, [&](std::span<const QPointF>) { ++dashes; });
    EXPECT_EQ(dashes, 1);
}

TEST(Hatching, EndsHoweverFarItsLinesBegin) {
    const HatchLines lines{{-1e20, -1e20}, {1, 0}, {0, 1}, {0.5, -0.5}};
    // No line may come out, and the call has to return. Stepping there one unit at a time would
    // not: adding 1 to -1e20 leaves a double unchanged.
    hatch({{{0, 0}, {9, 0}, {9, 9}}}, lines, {0, 0, 9, 9}, [](QPointF, QPointF) { FAIL(); });
}

TEST_F(Pictures, SparseDashesOnNearLinesAreNoTone) {
    // The lines are 0.2 units apart, 0.8 of a pixel, but ink covers 2 of 100 units along them, so
    // a flat tone would be wrong here.
    const HatchPattern::Row row{.angle = 0, .origin = {50, 50}, .step = {1, 0.2}, .dashes = {2, -98}};
    document.add(HatchPattern{.name = QStringLiteral("P"), .rows = {row}});
    add(Rectangle{{0, 0}, 100, 100, 0, Fill{.kind = Fill::Pattern, .name = QStringLiteral("P"), .outline = false}});
    paint();
    EXPECT_EQ(at(51, 50), red);
    EXPECT_EQ(at(30, 50), black);
    show({{50, 50}, 10000});
    paint();
    EXPECT_NE(at(50, 50), black) << "from afar they are one";
}

TEST_F(Pictures, LineTypesBeginAndEndWithADash) {
    const auto dashes =
        document.add(Linetype{.name = QStringLiteral("D"), .elements = {{.length = 10}, {.length = -10}}});
    // 90 units hold five dashes and four gaps of 10: 5 to 15, 25 to 35 and so on, to 85 to 95. The
    // ink begins at 5 × 4 = 20 pixels.
    add(Line{{5, 50}, {95, 50}}, 1, {}, linetypeOwn + int(dashes.value));
    add(Circle{{50, 50}, 30}, 1, {}, linetypeInvisible);
    paint();
    EXPECT_EQ(ink().left(), 20);
    EXPECT_EQ(ink().height(), 1);
    EXPECT_EQ(at(10, 50), red);
    EXPECT_EQ(at(20, 50), black);
    EXPECT_EQ(at(30, 50), red);
    EXPECT_EQ(at(90, 50), red);
}

TEST_F(Pictures, FarFromTheOriginAndVeryNearLinesStayInPlace) {
    const Point far{4'473'120.25, 431'980.5};
    add(Line{far, far + Point{1e5, 1e5}});
    // 400 pixels for 0.004 units make 100000 for a unit, so the line's start, 0.001 left of the
    // centre, lies at pixel 100. In float, numbers as large as this x are 0.5 apart, too coarse by
    // far.
    show({far + Point{0.001, 0.001}, 0.004});
    paint();
    EXPECT_EQ(at(far.x + 0.001, far.y + 0.001), red);
    EXPECT_EQ(ink().left(), ink().left() < 0 ? 0 : 100);
}

TEST_F(Pictures, FixedSizesStayTheSameAtAnyZoom) {
    // 10 mm on paper, which at 4 pixels for a mm gives 40 pixels whatever the view.
    add(Text{QStringLiteral("H"), {50, 50}, 1, 0, 1, -1000});
    paint();
    const QSize size = ink().size();
    EXPECT_NEAR(size.height(), 40, 2);
    show({{50, 50}, 10000});
    paint();
    EXPECT_EQ(ink().size(), size);
}

TEST_F(Pictures, FollowWhateverChangesInTheDrawing) {
    std::minstd_rand chance;
    const auto any = [&](int from) { return int(chance() % unsigned(from)); };
    const auto line = [&] { return Line{{double(any(100)), double(any(100))}, {double(any(100)), double(any(100))}}; };
    for (int i = 0; i < 400; ++i)
        add(line(), Color(1 + i % 6));
    for (int round = 0; round < 200; ++round) {
        {
            Undo step(document);
            for (int i = any(40); i >= 0; --i) {
                const std::vector<Id> ids = document.ids(document.model());
                const Id one = ids[std::size_t(any(int(ids.size())))];
                const int what = round % 4 ? any(6) : 0; // mostly some of each
                if (what == 1) document.remove(one);
                if (what == 2) document.bringToFront(one);
                if (what == 3) document.sendToBack(one);
                if (what == 4) add(line(), Color(1 + any(6)));
                if (what == 0 || what == 5) document.change(one, [&](Entity &entity) { entity.shape = line(); });
            }
            step.commit();
        }
        // Takes back the whole round, because commit made it one step.
        if (round % 3 == 0) document.undo();
        paint();
        // A new renderer has kept nothing from earlier rounds, so a difference means the old one
        // missed a change.
        ASSERT_EQ(image, Renderer(document).image(how)) << round;
    }
}

TEST_F(Pictures, PaperShowsTheModelThroughItsViewports) {
    const LayerId other = document.add(Layer{.name = QStringLiteral("X")});
    add(Line{{-1000, 0}, {1000, 0}});
    add(Line{{0, -1000}, {0, 1000}}, 3, other);
    // The aid lies on the red line and reaches 100 × 0.1 = 10 units from a viewport's middle. Red
    // at (25, 60), where its end would fall in the first one, shows that screenOnly keeps it off
    // the paper.
    document.change(add(Line{{-100, 0}, {100, 0}}, 5),
                    [](Entity &aid) { aid.editProperties([](Properties &p) { p.add(printing::screenOnly, 1); }); });
    const LayoutId layout = document.add(Layout{.name = QStringLiteral("P")});
    const SpaceId paper = document.layouts()[layout].space;
    document.add(Viewport{{25, 50}, 40, 40, {0, 0}, 0.1, pi / 2}, paper);
    // Leaves out the layer of the green line in this viewport alone, so (75, 60) stays white.
    document.add(Viewport{{75, 50}, 40, 40, {0, 0}, 0.1, 0, {}, std::vector{other}}, paper);
    how.space = paper;
    how.background = 0xFFFFFF;
    paint();
    EXPECT_EQ(at(25, 60), red); // turned by 90°
    EXPECT_EQ(at(10, 50), green);
    EXPECT_EQ(at(25, 75), white); // cut at its edge
    EXPECT_EQ(at(60, 50), red);
    EXPECT_EQ(at(75, 60), white);
}

TEST_F(Pictures, PensHaveTheirWidthsAndColoursOnPaper) {
    Pens pens;
    pens.color = defaultPalette();
    pens.color[1] = 0x0000FF;
    pens.width[1] = 2.5f; // 10 pixels
    pens.color[2] = 0x000000;
    how.pens = &pens;
    how.background = 0xFFFFFF;
    add(Line{{20, 50}, {80, 50}});
    add(Line{{20, 90}, {80, 90}}, 2);
    add(Line{{50, 40}, {50, 99}}, 7); // white: it leaves nothing, and cuts nothing
    QImage paper(how.size, QImage::Format_RGB32);
    paper.fill(white);
    QPainter painter(&paper);
    renderer.paint(painter, how); // as onto a printer
    painter.end();
    image = paper;
    EXPECT_EQ(at(50, 90), black);
    EXPECT_EQ(at(50, 50), blue);
    EXPECT_EQ(at(50, 70), white);
    // Removes the two added last, in colours 7 and 2; the blue line remains and can be measured.
    for (int i = 0; i < 2; ++i)
        document.remove(document.last(document.model()));
    paint();
    EXPECT_NEAR(ink().height(), 10, 1);
    document.change(document.last(document.model()), [](Entity &line) { line.weight = 5; }); // its own one
    paint();
    EXPECT_NEAR(ink().height(), 20, 1);
}

TEST_F(Pictures, AFinePatternOnPaperIsAsLightAsItsLinesAreThin) {
    Pens pens;
    pens.width.fill(0.05F); // a fifth of a pixel
    how.pens = &pens;
    how.background = 0xFFFFFF;
    how.onPaper = true;
    add(Rectangle{.width = 80, .height = 80, .fill = Fill{.kind = Fill::Lines, .scale = 0.25}});
    paint();
    EXPECT_NEAR(qGray(at(40, 40)), 204, 2);
}

TEST_F(Pictures, InBlackAndWhiteWhatStandsOnAFloorIsRead) {
    Pens pens;
    pens.color = defaultPalette();
    how.pens = &pens;
    how.background = 0xFFFFFF;
    how.blackAndWhite = true;
    pens.width[2] = 2;
    add(Rectangle{.corner = {10, 10}, .width = 80, .height = 80, .fill = solid()});
    add(Line{{20, 50}, {80, 50}}, 2);
    paint();
    // The filling keeps the grey of its red, about 87, while the line turns black instead of the
    // light grey of yellow, so it stands out.
    EXPECT_EQ(at(50, 50), black);
    EXPECT_NEAR(qGray(at(50, 70)), qGray(defaultPalette()[1]), 2);
}

TEST(PictureFiles, AreReadInEachFormatThatDialogsOffer) {
    const QTemporaryDir folder;
    const QImage drawn(4, 2, QImage::Format_RGB32);
    for (const char *ending : {"jpg", "png", "bmp", "ico", "tif"}) {
        const QString file = folder.filePath(QStringLiteral("foto.") + ending);
        ASSERT_TRUE(drawn.save(file)) << ending;
        const std::shared_ptr<const PictureFile> read = picture(file, {});
        EXPECT_TRUE(read && read->size() == drawn.size()) << ending;
    }
}

} // namespace
