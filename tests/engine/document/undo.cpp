// Steps, groups, roll-back and the mark "modified".
#include "document/document.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

Line lineTo(double x) {
    return {{0, 0}, {x, 0}};
}
double endOf(const Document &d, Id id) {
    return d[id].as<Line>()->end.x;
}
// Going through change() makes the new end something the document can take back.
void setEnd(Document &d, Id id, double x) {
    d.change(id, [&](Entity &e) { e.as<Line>()->end.x = x; });
}

TEST(Undo, aGroupIsOneStepAndKeepsHandlesAndOrder) {
    Document d;
    const Id a = d.add(lineTo(1)), b = d.add(lineTo(2)), c = d.add(lineTo(3));
    {
        Undo step(d);
        setEnd(d, b, 7);
        d.remove(b);
        d.sendToBack(c);
        step.commit();
    }
    EXPECT_EQ(d.ids(d.model()), (std::vector{c, a}));
    EXPECT_TRUE(d.undo());
    // The one undo has put b back between a and c, under its old handle and with the end 2 that it
    // had before the group set 7.
    EXPECT_EQ(d.ids(d.model()), (std::vector{a, b, c}));
    EXPECT_EQ(endOf(d, b), 2);
    EXPECT_TRUE(d.redo());
    EXPECT_EQ(d.ids(d.model()), (std::vector{c, a}));
    // The first undo takes the group back again, the second the adding of c, which leaves a and b.
    EXPECT_TRUE(d.undo());
    EXPECT_TRUE(d.undo()); // outside a group each change is a step
    EXPECT_EQ(d.ids(d.model()), (std::vector{a, b}));
    EXPECT_GT(d.add(lineTo(4)), c); // handles don't come back
}

TEST(Undo, withoutCommitNothingRemains) {
    Document d;
    const Id a = d.add(lineTo(1));
    // Undo, redo, undo leaves nothing to go back to and the adding of a to go forward to. The
    // group below may disturb neither.
    d.undo();
    d.redo();
    d.undo();
    try {
        Undo step(d);
        d.add(lineTo(2));
        const LayerId layer = d.add(Layer{.name = "Muros"});
        d.changeCurrent([&](Current &current) { current.layer = layer; });
        // The exception leaves the scope before a commit(), so the guard's destructor takes back
        // the line, the layer and the current layer.
        throw std::runtime_error("fault");
    } catch (const std::runtime_error &) {
    }
    EXPECT_TRUE(d.entities(d.model()).empty());
    EXPECT_EQ(d.layers().count(), 1);
    EXPECT_EQ(d.current().layer, d.layers().at(0).id);
    EXPECT_FALSE(d.canUndo());
    EXPECT_TRUE(d.redo()); // what was undone before is still there to be redone
    EXPECT_TRUE(d.find(a));
}

TEST(Undo, anInnerGroupJoinsOrTakesBackOnlyItsOwn) {
    Document d;
    const Id a = d.add(lineTo(1));
    {
        Undo outer(d);
        setEnd(d, a, 2);
        {
            // Rolling back takes the end from 3 to the 2 that the outer group had set, not to the
            // 1 from before it.
            Undo inner(d);
            setEnd(d, a, 3);
            inner.rollBack();
        }
        EXPECT_EQ(endOf(d, a), 2);
        {
            // Committed inside another group, this line makes no step of its own: the single undo
            // below removes it and also sets the end of a back to 1.
            Undo inner(d);
            d.add(lineTo(9));
            inner.commit();
        }
        outer.commit();
    }
    EXPECT_EQ(d.ids(d.model()).size(), 2u);
    d.undo();
    EXPECT_EQ(d.ids(d.model()), std::vector{a});
    EXPECT_EQ(endOf(d, a), 1);
}

TEST(Undo, groupsThatChangeNothingLeaveNoStep) {
    Document d;
    const Id a = d.add(lineTo(1));
    d.setModified(false);
    {
        Undo step(d);
        // The line comes and goes within the group and the end goes from 1 to 5 and back to 1, so
        // commit() has nothing left to record.
        d.remove(d.add(lineTo(2)));
        setEnd(d, a, 5);
        setEnd(d, a, 1);
        step.commit();
    }
    EXPECT_FALSE(d.modified());
    d.undo();
    EXPECT_FALSE(d.find(a));
    EXPECT_FALSE(d.canUndo());
}

TEST(Undo, worksWhileAGroupIsOpen) {
    Document d;
    const Id before = d.add(lineTo(1));
    Undo open(d);
    const Id first = d.add(lineTo(2));
    EXPECT_TRUE(d.undo()); // the group so far
    EXPECT_FALSE(d.find(first));
    EXPECT_TRUE(d.find(before));
    EXPECT_TRUE(d.redo());
    EXPECT_TRUE(d.find(first));
    const Id second = d.add(lineTo(3)); // goes into the guard's new group
    // What came after the redo is taken back, and the line first stays, since it now belongs to a
    // step that was finished before. The undo below still finds that step.
    open.rollBack();
    EXPECT_FALSE(d.find(second));
    EXPECT_TRUE(d.find(first));
    d.undo();
    EXPECT_EQ(d.ids(d.model()), std::vector{before});
}

TEST(Undo, whatAnOpenGroupHasChangedIsNotSaved) {
    Document d;
    Undo step(d);
    d.add(lineTo(1));
    EXPECT_TRUE(d.withoutBegunStep().all().empty());
    // Called within the group, this marks the state without the group's changes as saved. So the
    // commit makes the document modified, and the undo makes it unmodified again.
    d.setModified(false);
    step.commit();
    EXPECT_TRUE(d.modified());
    d.undo();
    EXPECT_FALSE(d.modified());
}

TEST(Undo, modifiedFollowsBackToTheSavedState) {
    Document d;
    const Id a = d.add(lineTo(1));
    // Saved is the state in which a ends at 1. The undos below pass it: one arrives there, the
    // next goes on to before a was added, and the redo returns.
    d.setModified(false);
    setEnd(d, a, 2);
    EXPECT_TRUE(d.modified());
    d.undo();
    EXPECT_FALSE(d.modified());
    d.undo();
    EXPECT_TRUE(d.modified());
    d.redo();
    EXPECT_FALSE(d.modified());
    {
        const WithoutUndo quiet(d);
        d.add(lineTo(5));
        Undo inner(d);
        setEnd(d, a, 8);
    } // rolled back, though nothing is recorded
    EXPECT_EQ(endOf(d, a), 1);
    EXPECT_FALSE(d.modified());
    EXPECT_TRUE(d.canRedo());
    // The step undone is the adding of a. What remains is the line to 5, which was added without a
    // step.
    d.undo();
    EXPECT_EQ(d.ids(d.model()).size(), 1u);
}

TEST(Undo, guardsOutliveTheirDocument) {
    auto d = std::make_unique<Document>();
    Undo group(*d);
    d->add(lineTo(1));
    d->clear();
    const Id a = d->add(lineTo(2));
    group.rollBack();
    EXPECT_FALSE(d->find(a));
    // This guard has its step cleared away and then its document destroyed. Its commit() and the
    // destructors of both guards run after that, so they must not touch the document.
    Undo late(*d);
    d->add(lineTo(3));
    {
        const WithoutUndo loading(*d);
        d->clear();
    }
    EXPECT_FALSE(d->undo());
    d.reset();
    late.commit();
}

// What an observer adds to a change belongs to the same step, and its answer to an undo is none.
TEST(Undo, observersTakePart) {
    Document d;
    struct Marks : Observer {
        Document &d;
        int undos = 0;
        explicit Marks(Document &of) : d(of) {}
        // Asking for the kind ends the chain: the point is itself added to the document and must
        // not bring another point.
        void added(const Entity &e, SpaceId) override {
            if (e.kind() == Kind::Line) d.add(PointMark{{1, 1}});
        }
        void removed(const Entity &, SpaceId) override {
            d.changeCurrent([](Current &current) { current.color = 3; });
        }
        void undone() override { ++undos; }
    } marks(d);
    d.observe(&marks);
    d.add(lineTo(1));
    EXPECT_EQ(d.ids(d.model()).size(), 2u);
    d.undo();
    EXPECT_TRUE(d.ids(d.model()).empty());
    EXPECT_EQ(marks.undos, 1);
    EXPECT_FALSE(d.canUndo());
    EXPECT_TRUE(d.redo());
    // marks is destroyed before d, so the document must let go of the pointer first.
    d.forget(&marks);
}

// As when another layout is shown in between, or the user sets the height of the next text.
TEST(Undo, leavesAloneWhatChangedSinceWithoutAStep) {
    Document d;
    const LayerId walls = d.add(Layer{.name = "MUROS"}), texts = d.add(Layer{.name = "TEXTOS"});
    d.changeCurrent([&](Current &now) { now.layer = walls; });
    d.change(walls, [](Layer &layer) { layer.color = 3; });
    d.changeCurrent([](Current &now) { now.color = 5; });
    {
        const WithoutUndo quiet(d);
        d.change(walls, [](Layer &layer) { layer.frozen = true; });
        d.changeCurrent([&](Current &now) {
            now.layer = texts;
            now.textHeight = 0.4;
        });
    }
    const auto state = [&] {
        const Current &now = d.current();
        return std::tuple(now.color, d.layers()[walls].color, d.layers()[walls].frozen, now.layer, now.textHeight);
    };
    const auto after = state();
    // The two undos take back the current colour 5 and the layer's colour 3, which becomes 7. The
    // quiet changes touched the same two records, so putting back whole records would lose frozen,
    // the current layer and the text height.
    d.undo();
    d.undo();
    EXPECT_EQ(state(), std::tuple(colorByLayer, Color(7), true, texts, 0.4));
    d.redo();
    d.redo();
    EXPECT_EQ(state(), after);
}

// A viewport is zoomed without a step, and a sheet must not be printed at a scale that it once had.
TEST(Undo, leavesTheScaleOfAViewport) {
    Document d;
    const Id window = d.add(Viewport{.width = 100, .height = 80, .scale = 5});
    const auto set = [&](double Viewport::*field, double value) {
        d.change(window, [&](Entity &entity) { entity.as<Viewport>()->*field = value; });
    };
    const auto scale = [&] { return d[window].as<Viewport>()->scale; };
    set(&Viewport::width, 120);
    {
        const WithoutUndo quiet(d);
        set(&Viewport::scale, 10);
    }
    d.undo();
    EXPECT_EQ(scale(), 10);
    // This removes the viewport. The redo adds it again with the scale 10 that it had last, not
    // the 5 it was first added with.
    d.undo();
    d.redo();
    EXPECT_EQ(scale(), 10);
    d.redo();
    EXPECT_EQ(scale(), 10);
    EXPECT_EQ(d[window].as<Viewport>()->width, 120);
}

// Dimensions measure in the unit that is set, whatever is undone. On sheets some have a factor of their own.
TEST(Undo, leavesTheUnitOfDimensions) {
    Document d;
    const DimensionStyleId old = d.current().dimensionStyle, added = d.add(DimensionStyle{.name = "Obra"});
    const Id onSheet = d.add(Dimension{.style = old, .second = {40, 0}});
    d.change(old, [](DimensionStyle &style) {
        style.textHeight = 3;
        style.scaleFactor = 2;
    });
    d.change(onSheet, [](Entity &entity) { entity.as<Dimension>()->line.y = 9; });
    {
        const WithoutUndo quiet(d);
        for (const DimensionStyleId id : {old, added})
            d.change(id, [](DimensionStyle &style) { style.scaleFactor *= 100; });
        d.change(onSheet, [](Entity &entity) {
            entity.as<Dimension>()->own.edit([](DimensionDetails &own) { own.scaleFactor = 1; });
        });
    }
    const auto factors = [&] {
        return std::tuple(d.dimensionStyles()[old].scaleFactor, d.dimensionStyles()[added].scaleFactor,
                          d[onSheet].as<Dimension>()->own->scaleFactor);
    };
    // Undoing the step that set the factor 2 keeps the later change of unit: 2 × 100 = 200 becomes
    // 100, not 1.
    d.undo();
    d.undo();
    EXPECT_EQ(factors(), std::tuple(100, 100, 1));
    EXPECT_EQ(d[onSheet].as<Dimension>()->line.y, 0);
    // Undoing everything removes the added style and the dimension too. Redone, they must have the
    // factors 100 and 1 that they got later without a step.
    while (d.undo()) {
    }
    while (d.redo()) {
    }
    EXPECT_EQ(factors(), std::tuple(200, 100, 1));
}

// Each layout shows layers of its own: a layer that was hidden in one is not shown in another.
TEST(Undo, leavesTheLayersOfOtherLayoutsAlone) {
    Document d;
    const LayerId walls = d.add(Layer{.name = "MUROS"});
    const LayoutId sheet = d.add(Layout{.name = "A1"}), model = d.layouts().at(0).id;
    d.change(walls, [](Layer &layer) {
        layer.frozen = true;
        layer.color = 3;
    });
    d.activate(sheet);
    // The layer was frozen while the model was shown. With the sheet shown, the undo takes the
    // colour from 3 to 7 but leaves the flag as it is.
    d.undo();
    EXPECT_TRUE(d.layers()[walls].frozen);
    EXPECT_EQ(d.layers()[walls].color, 7);
    // With the model shown again, the same step does reach the flag.
    d.activate(model);
    d.redo();
    d.undo();
    EXPECT_FALSE(d.layers()[walls].frozen);
}

} // namespace
