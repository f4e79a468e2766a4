/*
 * Checks how entities are chosen: through a selection question, through a question for a single
 * entity, and by clicks on an idle view, which set grips that can then be moved. The fixture adds
 * its three lines one by one, so the document is never empty and an undo takes back the right line
 * first. Results are compared in order, because a selection keeps the order in which things were
 * taken.
 */
#include "user.h"

namespace engine {
namespace {

// Three lines side by side: left at x = −2, middle at 0, right at 2; each from y = −1 to 1.
class Selecting : public WithView {
protected:
    std::vector<Id> select(std::deque<Step> todo, SelectionPrompt prompt = {}) {
        // Enter ends the selection; without it the question would wait on. A question that ends
        // without a value also gives an empty list here.
        todo.push_back(pressing(Qt::Key_Return));
        return during(std::move(todo), [&] { return view->askSelection(prompt); }).value_or(std::vector<Id>{});
    }
    Step dragging(Point from, Point to, Qt::KeyboardModifiers modifiers = {}) {
        // The step runs later, after the arguments are gone, so it keeps copies of them.
        return [=, this] { drag(from, to, modifiers); };
    }

    const Id left = document.add(Line{{-2, -1}, {-2, 1}}), middle = document.add(Line{{0, -1}, {0, 1}}),
             right = document.add(Line{{2, -1}, {2, 1}});
    using Ids = std::vector<Id>;
};

TEST_F(Selecting, ByClickAndWindow) {
    EXPECT_EQ(select({clicking({0, 0.5}), clicking({-2, 0.5})}), (Ids{middle, left}));
    // To the right only what lies inside, to the left also what is crossed; by dragging or by two clicks.
    EXPECT_EQ(select({dragging({-2.5, -1.5}, {0.5, 0.5})}), Ids{});
    // Reaching up to 1.5 the window holds both lines whole; the one before stopped at 0.5 and held
    // neither.
    EXPECT_EQ(select({dragging({-2.5, -1.5}, {0.5, 1.5})}), (Ids{left, middle}));
    EXPECT_EQ(select({clicking({0.5, 0.5}), clicking({-2.5, 0.2})}), (Ids{left, middle}));
    // With Shift a click or a window takes away: first the middle line, then the right one.
    EXPECT_EQ(select({typing("all"), clicking({0, 0.5}, Qt::ShiftModifier),
                      dragging({1.5, -1.5}, {2.5, 1.5}, Qt::ShiftModifier)}),
              Ids{left});
    // "prev" adds the result of the selection before, which was the left line, so this line
    // depends on the one above.
    EXPECT_EQ(select({clicking({2, 0}), typing("prev")}), (Ids{right, left}));
}

TEST_F(Selecting, AWindowIsParallelToTheScreenInATurnedView) {
    view->setRotation(pi / 4);
    const auto across = [&](QPointF from, QPointF to) { return dragging(view->toDrawing(from), view->toDrawing(to)); };
    // The lines run from the lower right to the upper left: a strip above the middle one crosses the right one alone.
    const QPointF middleTop = view->toPixel({0, 1}), rightTop = view->toPixel({2, 1}),
                  rightEnd = view->toPixel({2, -1});
    EXPECT_EQ(select({across({rightEnd.x() + 5, rightEnd.y() + 5}, {middleTop.x() + 80, rightTop.y() + 60})}),
              Ids{right});
    // From left to right, with 5 pixels to spare around the right line. In the drawing both
    // corners have y = 0, so a window parallel to its axes would have no height and hold nothing.
    EXPECT_EQ(select({across({rightTop.x() - 5, rightEnd.y() + 5}, {rightEnd.x() + 5, rightTop.y() - 5})}), Ids{right});
}

TEST_F(Selecting, AFurtherClickReachesWhatLiesBelow) {
    const Id above = document.add(Line{{0, -1}, {0, 1}});
    EXPECT_EQ(select({clicking({0, 0.5})}), Ids{above});
    // The first click takes the line added last. As that one is already chosen, the same click
    // again goes on to the one below.
    EXPECT_EQ(select({clicking({0, 0.5}), clicking({0, 0.5})}), (Ids{above, middle}));
}

TEST_F(Selecting, AWindowMayBeginOnAHatch) {
    const Id floor = document.add(Hatch{{Loop{{{{-3, -2}}, {{3, -2}}, {{3, 2}}, {{-3, 2}}}}}, Fill{.kind = Fill::Solid}});
    // Dragging from the fill opens a window; the hatch is not picked and, being larger than the
    // window, is not inside it either. A plain click at such a place does pick it.
    EXPECT_EQ(select({dragging({-2.5, -1.5}, {0.5, 1.5})}), (Ids{left, middle}));
    EXPECT_EQ(select({clicking({1, 0}), dragging({1, 1.5}, {2.5, -1.5})}), (Ids{floor, right}));
    EXPECT_EQ(select({clicking({1, 0}), clicking({1, 0}, Qt::ShiftModifier), clicking({2, 0})}), Ids{right});
}

TEST_F(Selecting, PartnersComeAndGoAlongAndAnUndoTakesWhatItMade) {
    const SelectionPrompt prompt{.linked = [&](Id id) { return id == left ? Ids{right} : Ids{}; }};
    // The partner is put before the entity that was clicked. Taking one away takes its partner
    // too, as the next selection shows.
    EXPECT_EQ(select({clicking({-2, 0})}, prompt), (Ids{right, left}));
    EXPECT_EQ(select({clicking({0, 0}), clicking({-2, 0}), clicking({-2, 0}, Qt::ShiftModifier)}, prompt), Ids{middle});
    // The undo removes the right line from the document, so it must leave the running selection as
    // well. This comes last because the line is then gone.
    EXPECT_EQ(select({typing("ALL"), [&] { document.undo(); }}), (Ids{left, middle}));
}

TEST_F(Selecting, AnEntityIsAskedForUntilOneIsHit) {
    // The first click is a whole unit from the nearest lines and hits nothing, so the question
    // stays open for the second.
    const auto picked = during({clicking({1, 0}), clicking({2, 0.25})}, [&] { return view->askEntity(); });
    ASSERT_TRUE(picked);
    EXPECT_EQ(picked->id, right);
    EXPECT_TRUE(near(picked->at, {2, 0.25}));
}

TEST_F(Selecting, GripsChangeWhatTheyBelongTo) {
    const Id other = document.add(Line{{0, 1}, {1, 1}}); // meets the middle line
    std::vector<Ids> moved;
    QObject::connect(view.get(), &DrawingView::gripMoved, [&](const Ids &ids) { moved.push_back(ids); });
    // Clicks away from the grips gather entities: nothing is moved until a grip of a chosen one is
    // hit.
    click({0, 0.5});
    click({0.5, 1});
    EXPECT_EQ(view->grips(), (Ids{middle, other}));
    // The ends that meet go together, by two clicks …
    click({0, 1});
    moveTo({0.3, 1.5});
    // While the grip follows the pointer the document stays as it was; the second click writes the
    // change.
    EXPECT_EQ(document[middle].as<Line>()->end, (Point{0, 1}));
    click({0.5, 2});
    EXPECT_TRUE(near(document[middle].as<Line>()->end, {0.5, 2}));
    EXPECT_TRUE(near(document[other].as<Line>()->start, {0.5, 2}));
    // … or by dragging, and one undo takes it back.
    drag({0, -1}, {-1, -1});
    EXPECT_TRUE(near(document[middle].as<Line>()->start, {-1, -1}));
    document.undo();
    EXPECT_EQ(document[middle].as<Line>()->start, (Point{0, -1}));
    // One signal for each finished move, naming what moved. Neither the undo nor the preview sent
    // one.
    EXPECT_EQ(moved, (std::vector<Ids>{{middle, other}, {middle}}));

    click({0, -1}); // taken up, and let go again
    // The first Escape only lets the grip go, the second clears the grips.
    key(Qt::Key_Escape);
    EXPECT_EQ(view->grips().size(), 2u);
    key(Qt::Key_Escape);
    EXPECT_TRUE(view->grips().empty());
}

TEST_F(Selecting, AMiddleGripMovesTheWholeWithItsPartners) {
    view->linked = [&](Id id) { return id == left ? Ids{right} : Ids{}; };
    click({-2, 0.5});
    EXPECT_EQ(view->grips(), (Ids{right, left}));
    // The middle grip shifts the line by (1, 0), and the partner's start goes from (2, -1) to (3,
    // -1).
    drag({-2, 0}, {-1, 0});
    EXPECT_TRUE(near(document[left].as<Line>()->start, {-1, -1}));
    EXPECT_TRUE(near(document[right].as<Line>()->start, {3, -1}));
}

TEST_F(Selecting, APreviewIsLookedAtOnly) {
    view->setPreviewOnly(true);
    int seen = 0;
    view->mouseFilter = [&](QMouseEvent &event, Point at) {
        seen += event.type() == QEvent::MouseButtonPress && near(at, {0, 0.5});
        // Returning false lets the event go on to the view, so it is the preview mode that keeps
        // the click from setting grips.
        return false;
    };
    click({0, 0.5});
    EXPECT_EQ(seen, 1);
    EXPECT_TRUE(view->grips().empty());
    // Snapping still works: the point is 2 pixels below the line's upper end.
    EXPECT_EQ(view->snap({0, 0.98}, SnapEnd)->id, middle);
}

} // namespace
} // namespace engine
