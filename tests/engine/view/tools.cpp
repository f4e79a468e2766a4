/*
 * Runs the editing tools as a user would: a tool is started inside during, asks the view for
 * points or numbers, and gets them from queued clicks, typed values and keys before it returns.
 * The result is then read from the document, by id or as the last entity of the model. Steps
 * within a test build on one another, because the same line goes on being turned and scaled, so
 * the order of the calls matters. SetUp empties the undo history, so that what can be undone
 * afterwards comes from the tools.
 */
#include "view/tools.h"
#include "user.h"

#include "geometry/curves.h"
#include "render/printing.h"

namespace engine {
namespace {

class Tools : public WithView {
protected:
    using Ids = std::vector<Id>;
    // Added while the fixture is constructed, before SetUp, so its creation is no longer in the
    // undo history when a test begins.
    const Id line = document.add(Line{{0, 0}, {2, 0}});

    // The entity must be a line: std::get throws for another shape, which fails the test.
    const Line &at(Id id) { return std::get<Line>(document[id].shape); }
    std::size_t count() { return document.entities(document.model()).size(); }
    void SetUp() override { document.forgetUndo(); }
    static QString ask() { return QStringLiteral("?"); }
};

TEST_F(Tools, SelectionsAreMovedCopiedTurnedScaledAndMirrored) {
    // The base is (0, 0) and the click (1, 1), so the end goes from (2, 0) to (3, 1).
    during({clicking({1, 1})}, [&] { tools::move(*view, {line}, {0, 0}, ask()); });
    EXPECT_TRUE(near(at(line).end, {3, 1}));
    EXPECT_TRUE(document.undo() && !document.canUndo()); // one step

    // Given as relative, (0, 2) counts from the base; the last point is kept as the absolute place
    // that results.
    const Ids copies = during({giving(Point{0, 2}, true)}, [&] {
        return tools::copy(*view, {line}, Point{0, 0}, ask());
    });
    ASSERT_EQ(copies.size(), 1u);
    EXPECT_TRUE(near(at(copies[0]).end, {2, 2}));
    EXPECT_TRUE(near(document.settings().lastPoint, {0, 2}));

    // The angle is the direction from the base to the click: straight up, so pi / 2.
    EXPECT_NEAR(*during({clicking({0, 1.5})},
                        [&] {
                            return tools::rotate(*view, {line}, Point{0, 0}, ask());
                        }),
                pi / 2, 1e-9);
    EXPECT_TRUE(near(at(line).end, {0, 2}));
    // With somewhere to put new ids, the tool turns a copy and leaves the original upright; the
    // copy is the last entity of the model.
    Ids turned;
    during({giving(-pi / 2)}, [&] { return tools::rotate(*view, {line}, Point{0, 0}, ask(), &turned); });
    EXPECT_TRUE(near(at(line).end, {0, 2}));
    EXPECT_TRUE(near(at(document.last(document.model())).end, {2, 0}));

    EXPECT_EQ(during({giving(0.5)}, [&] { return tools::scale(*view, {line}, Point{0, 0}, ask()); }), 0.5);
    // The line now reaches 1 from the base, so the click at a distance of 2 below gives a factor
    // of 2 / 1.
    EXPECT_TRUE(near(at(line).end, {0, 1}));
    // Picked: twice as far as the farthest corner.
    EXPECT_NEAR(*during({clicking({2, 0})}, [&] { return tools::scale(*view, {line}, Point{0, 0}, ask()); }), 2, 1e-9);

    // The axis runs from (1, 0) to the click at (1, 2), so x becomes 2 - x, and the original
    // stays.
    const Ids mirrored = during({clicking({1, 2})}, [&] { return tools::mirror(*view, {line}, Point{1, 0}, ask()); });
    ASSERT_EQ(mirrored.size(), 1u);
    EXPECT_TRUE(near(at(mirrored[0]).start, {2, 0}));
    EXPECT_TRUE(near(at(line).start, {0, 0}));
}

TEST_F(Tools, CurvesAreTrimmedAndExtended) {
    // The edge crosses the long line at x = 1; the shorter one stops at 0.5 and would meet the
    // edge if it went on.
    const Id edge = document.add(Line{{1, -1}, {1, 1}}), shorter = document.add(Line{{0, 0.5}, {0.5, 0.5}});
    // Called when a pick is turned down, which none of the picks here should be.
    const auto refused = [] { ADD_FAILURE(); };
    // The piece that is clicked is the one that goes: 1.5 lies beyond the edge, so 0 to 1 remains.
    // The tool keeps asking for more until Return.
    during({clicking({1.5, 0}), pressing(Qt::Key_Return)}, [&] { tools::trim(*view, {edge}, ask(), refused); });
    EXPECT_TRUE(near(at(line).end, {1, 0}));
    const Id mark = document.add(Line{{0.75, -1}, {0.75, 1}}); // is no edge
    document.change(mark, [](Entity &e) { e.editProperties([](Properties &p) { p.add(printing::screenOnly, 1); }); });
    // With no edges named, the other curves serve. The line at 0.75 would be met first, but it is
    // for the screen only and is passed over, so the end gets to 1.
    during({clicking({0.4, 0.5}), pressing(Qt::Key_Return)}, [&] { tools::extend(*view, {}, ask(), refused); });
    EXPECT_TRUE(near(at(shorter).end, {1, 0.5}));
}

TEST_F(Tools, DimensionsArePlacedAlongTheAxisThatIsMeant) {
    // The measured points span 0 to 2 across and 0 to 1 up. A place above that box keeps the given
    // angle, and one beside it turns the dimension by a right angle.
    const auto place = [&](Point to, double angle) {
        const Id id = during({clicking(to)}, [&] {
            return tools::dimension(*view, Dimension::Linear, Point{2, 1}, Point{0, 0}, ask(), angle);
        });
        return document[id].as<Dimension>()->rotation;
    };
    EXPECT_EQ(place({1, 2}, 0), 0);
    EXPECT_EQ(place({3, 0.5}, 0), pi / 2);
    // An angle that was asked for is kept as it is, not rounded to an axis.
    EXPECT_EQ(place({0, 2}, pi / 6), pi / 6);
    // A typed number is the distance from what is measured, on the pointer's side of it.
    const Id typed = during({[&] {
                                 moveTo({3.5, 2});
                             },
                             [&] { view->give(0.5); }},
                            [&] {
                                return tools::dimension(*view, Dimension::Aligned, Point{2, 1}, Point{0, 0}, ask());
                            });
    const Point through = document[typed].as<Dimension>()->line;
    // The cross product over the length of (2, 1), which is the root of 5, is the signed distance
    // from the measured line. The pointer at (3.5, 2) is on the positive side but only about 0.22
    // away, so 0.5 can come from the typed number alone.
    EXPECT_NEAR(cross({2, 1}, through) / std::sqrt(5), 0.5, 1e-9);
    const Id radius = during({clicking({2, 0})}, [&] {
        return tools::radialDimension(*view, Dimension::Radius, Circle{{0, 0}, 1}, ask());
    });
    ASSERT_TRUE(radius);
    // The click at (2, 0) gives the direction; the point itself is put on the circle.
    EXPECT_TRUE(near(document[radius].as<Dimension>()->second, {1, 0}));
}

TEST_F(Tools, TextsAreEditedInTheirPlace) {
    const Id text = document.add(Text{"Sala", {0, 1}, 0.2});
    EXPECT_TRUE(during({[&] {
                            // While it is edited the stored text is hidden, so that it is not
                            // shown twice; it must be back once the tool returns.
                            EXPECT_TRUE(document.hidden(text));
                            typeLetters(" 2");
                        },
                        pressing(Qt::Key_Return)},
                       [&] { return tools::editText(*view, text); }));
    EXPECT_EQ(document[text].as<Text>()->string, "Sala 2");
    EXPECT_FALSE(document.hidden(text));
}

// Every tool, with the mouse moved to see its preview, left at each of its questions.
TEST_F(Tools, ACancelledToolLeavesNothing) {
    const Id other = document.add(Line{{0, 0}, {0, 2}});
    document.forgetUndo();
    const Ids ids{line};
    const Point from{0.5, 0};
    const std::pair<const char *, std::function<void()>> all[] = {
        {"move", [&] { tools::move(*view, ids, from, ask()); }},
        {"copy", [&] { tools::copy(*view, ids, from, ask()); }},
        {"rotate", [&] { tools::rotate(*view, ids, from, ask()); }},
        {"scale", [&] { tools::scale(*view, ids, from, ask()); }},
        {"mirror", [&] { tools::mirror(*view, ids, from, ask()); }},
        {"stretch",
         [&] {
             tools::stretch(*view, ids, {1, -1}, {3, 1}, from, ask());
         }},
        {"trim", [&] { tools::trim(*view, {other}, ask(), [] {}); }},
        {"break",
         [&] {
             tools::breakAt(*view, Picked{line, {1, 0}}, from, ask());
         }},
        {"dimension",
         [&] {
             tools::dimension(*view, Dimension::Aligned, from, {1, 1}, ask());
         }},
        {"angular",
         [&] {
             tools::angularDimension(*view, from, {1, 0}, {0, 1}, ask());
         }},
    };
    const Point points[] = {{0.5, 1}, {1.5, 1.2}, {1, 2}};
    for (const auto &[name, tool] : all)
        for (int given = 0; given < 3; ++given) {
            // The answers come first, then the pointer moves so that a preview appears, grab makes
            // the view paint it, and the interruption ends the wait.
            std::deque<Step> todo;
            for (int i = 0; i < given; ++i)
                todo.push_back(clicking(points[i]));
            bool cancelled = false;
            todo.push_back(moving({2, 1.5}));
            todo.push_back([&] { view->grab(); });
            todo.push_back([&] { view->interrupt(), cancelled = true; });
            const std::size_t before = count();
            // A tool that finishes early leaves steps behind; they are dropped before during
            // checks that the queue is empty.
            during(std::move(todo), [&] { tool(), steps.clear(); });
            // Its change is undone and forgotten, so the next tool starts from the same drawing
            // and an empty history. More points would not be asked for, hence the break.
            if (!cancelled) { // it had all it needed
                document.undo();
                document.forgetUndo();
                break;
            }
            EXPECT_EQ(count(), before) << name;
            EXPECT_FALSE(document.canUndo()) << name << " after " << given << " points";
        }
}

} // namespace
} // namespace engine
