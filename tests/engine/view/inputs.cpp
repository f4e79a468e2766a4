/*
 * Checks how questions put to a drawing view are answered by mouse, keyboard or direct call, and
 * how they end without an answer. A question blocks its caller, so `during` takes steps that act
 * while it waits and hands back what the question returned. A step may itself ask something; the
 * steps after it then serve that inner question before the outer one goes on. An empty result
 * means that no value came, and word() and finished() tell why. The later tests end questions from
 * outside, by interrupting, closing or destroying the view.
 */
#include "user.h"

namespace engine {
namespace {

using Inputs = WithView;

TEST_F(Inputs, APointComesFromTheMouseOrTheKeyboard) {
    struct Case {
        const char *what;
        Step typed;
        Point expected;
    };
    // The pointer stands at (3, 4) seen from the base (1, 1), with ortho it lies straight above it.
    for (const auto &[what, typed, expected] : {Case{"absolute", giving(Point{2.5, -1}), {2.5, -1}},
                                                {"relative", giving(Point{2, 1}, true), {3, 2}},
                                                {"towards the pointer", giving(1.5), {1, 2.5}}}) {
        document.changeSettings([](Settings &s) { s.ortho = true; });
        // The move has to come first, because a bare distance takes its direction from the
        // pointer. From (1, 1) the pointer is 1 to the right and 1.9 up, so ortho keeps the
        // vertical, and 1.5 leads to (1, 2.5). Relative (2, 1) leads to (3, 2); typed points are
        // not bent by ortho.
        const auto point = during({moving({2, 2.9}), typed}, [&] { return view->askPoint({.from = Point{1, 1}}); });
        EXPECT_TRUE(near(point, expected)) << what;
        EXPECT_TRUE(view->typed());
        EXPECT_TRUE(near(document.settings().lastPoint, expected));
    }
    const auto clicked = during({clicking({2, 2.9}, Qt::ControlModifier)}, [&] {
        return view->askPoint({.from = Point{1, 1}});
    });
    // The answer is bent to the vertical through the base, while rawPoint() keeps the place
    // clicked. The bent answer also becomes the last point, so the relative (1, 0) below ends at
    // (2, 2.9).
    EXPECT_TRUE(near(clicked, {1, 2.9}));
    EXPECT_TRUE(near(view->rawPoint(), {2, 2.9}));
    EXPECT_EQ(view->modifiers(), Qt::ControlModifier);
    // Without a base, relative input goes on from the last point.
    EXPECT_TRUE(near(during({giving(Point{1, 0}, true)}, [&] { return view->askPoint(); }), {2, 2.9}));
}

TEST_F(Inputs, AnExactPointIsNoPixel) {
    const Point exact{1.00012345, -0.7000321};
    // At 100 pixels to the unit, a mouse position would round these decimals to about 0.01.
    // press() takes drawing coordinates, so the comparison can be exact.
    EXPECT_EQ(during({[&] { view->press(exact); }}, [&] { return view->askPoint(); }), exact);
}

TEST_F(Inputs, WordsEnterAndEscapeAreToldApart) {
    const PointPrompt prompt{.words = {"Cerrar"}};
    // The word matches regardless of case and comes back in the prompt's spelling. The point
    // itself stays empty, as it does after Enter and Escape.
    EXPECT_FALSE(during({typing("cerrar")}, [&] { return view->askPoint(prompt); }));
    EXPECT_EQ(view->word(), "Cerrar");
    EXPECT_FALSE(during({pressing(Qt::Key_Return)}, [&] { return view->askPoint(prompt); }));
    // The word of the question before must be gone by now, or Enter would look like a word.
    EXPECT_TRUE(view->finished() && view->word().isEmpty());
    EXPECT_FALSE(during({[&] { click({0, 0}, Qt::RightButton); }}, [&] { return view->askPoint(prompt); }));
    EXPECT_TRUE(view->finished());
    // An unknown word is refused and leaves the question open; it takes the Escape to end it.
    // Unlike Enter and the right button, Escape leaves finished() false.
    EXPECT_FALSE(during({[&] { EXPECT_FALSE(view->type("abrir")); }, pressing(Qt::Key_Escape)},
                        [&] { return view->askPoint(prompt); }));
    EXPECT_FALSE(view->finished());
}

TEST_F(Inputs, DistancesAndAnglesArePickedOrTyped) {
    EXPECT_EQ(during({giving(2.5)}, [&] { return view->askDistance({.from = Point{1, 0}}); }), 2.5);
    EXPECT_NEAR(*during({clicking({1, 2})}, [&] { return view->askDistance({.from = Point{1, 0}}); }), 2, 1e-9);
    // Without a base the angle needs two clicks, here from (0, 0) straight up to (0, 2), which is
    // pi / 2. A typed angle is given in radians.
    EXPECT_NEAR(*during({clicking({0, 0}), clicking({0, 2})}, [&] { return view->askAngle({}); }), pi / 2, 1e-9);
    EXPECT_NEAR(*during({giving(pi / 4)}, [&] { return view->askAngle({}); }), pi / 4, 1e-9);
}

TEST_F(Inputs, AnInputSurvivesZoomsUndoAndAnotherInputOnTop) {
    const Id line = document.add(Line{{0, 0}, {1, 0}});
    std::optional<Point> corner, opposite;
    // The fourth step asks two questions of its own, so the next two clicks answer those and the
    // last click is left for the outer one. The corners (-1, -1) and (1, 0.5) put the camera's
    // centre at (0, -0.25).
    const auto point = during({moving({1, 1}), [&] { view->zoom(2); }, [&] { document.undo(); },
                               [&] {
                                   corner = view->askPoint({.prompt = "inner"});
                                   opposite = view->askCorner(*corner);
                                   // Both inner questions have returned, so the outer prompt must
                                   // be showing again.
                                   EXPECT_EQ(view->prompt(), "outer");
                                   view->zoomWindow(*corner, *opposite);
                               },
                               clicking({-1, -1}), clicking({1, 0.5}), clicking({0.25, 0.25})},
                              [&] { return view->askPoint({.prompt = "outer"}); });
    EXPECT_FALSE(document.find(line));
    EXPECT_TRUE(near(opposite, {1, 0.5}, 0.01));
    EXPECT_TRUE(near(point, {0.25, 0.25}, 0.01));
    EXPECT_TRUE(near(view->camera().centre, {0, -0.25}, 0.01));
}

TEST_F(Inputs, DirectionsAtMultiplesOfAnAngleAttract) {
    using Polar = DrawingView::Look::Polar;
    const auto pointed = [&](Polar polar, Point at) {
        view->changeLook([=](DrawingView::Look &look) {
            look.polar = polar;
            look.polarStep = pi / 6;
        });
        // press() passes the point without rounding it to a pixel, which lets an unattracted point
        // be compared exactly.
        return *during({[=, this] { view->press(at); }}, [&] { return view->askPoint({.from = Point{0, 0}}); });
    };
    const Point beside{1, 0.55}; // two pixels off 30 degrees
    EXPECT_NEAR(angle({0, 0}, pointed(Polar::Near, beside)), pi / 6, 1e-9);
    // This point lies at about 16.7 degrees, some 24 pixels from the 30 degree ray: too far for
    // Near. Only turns it to the nearest multiple regardless of distance, and that is 30, since
    // 16.7 is above 15.
    EXPECT_EQ(pointed(Polar::Near, {1, 0.3}), (Point{1, 0.3}));
    EXPECT_NEAR(angle({0, 0}, pointed(Polar::Only, {1, 0.3})), pi / 6, 1e-9);
    EXPECT_EQ(pointed(Polar::Off, beside), beside);
}

TEST_F(Inputs, AnInterruptionEndsTheInnermostOnly) {
    // Starts with a value, so that an empty result proves the inner question was ended.
    std::optional<Point> inner = Point{};
    const auto outer = during({[&] { inner = view->askPoint(); }, [&] { view->interrupt(); }, clicking({1, 1})},
                              [&] { return view->askPoint(); });
    EXPECT_FALSE(inner);
    EXPECT_TRUE(near(outer, {1, 1}));
}

TEST_F(Inputs, ASecondQuickClickBelongsToTheNextInput) {
    // Both arrive before the first input has returned.
    const auto both = [&] {
        // The first click answers the open question, but askPoint() cannot return until this step
        // is over. The second click therefore has to be kept for the next call.
        click({1, 1});
        EXPECT_FALSE(view->type("3,3")); // a text has no place to wait
        click({2, 2});
    };
    std::optional<Point> first, second;
    during({both}, [&] {
        first = view->askPoint();
        second = view->askPoint();
    });
    EXPECT_TRUE(near(first, {1, 1}));
    EXPECT_TRUE(near(second, {2, 2}));
    EXPECT_TRUE(view->grips().empty());
}

TEST_F(Inputs, AnErrorDuringAnEventReachesTheOneWhoAsked) {
    const PointPrompt prompt{.preview = [](Point at) -> std::vector<Entity> {
        if (at.x > 1) throw Refused("no");
        return {};
    }};
    // The preview throws while the mouse move is handled, yet the exception must come out of
    // askPoint(), with the question closed behind it.
    EXPECT_THROW(during({moving({2, 0})}, [&] { return view->askPoint(prompt); }), Refused);
    EXPECT_FALSE(view->asking());
}

// A command with an input inside an input, which uses the view again after each of them.
struct Command {
    DrawingView &view;
    std::vector<QString> ended{};
    // Each answer above depth 3 opens a question one level deeper; an empty answer ends the loop.
    // Adding a mark afterwards uses the view once more, so the view must outlive every level.
    void run(int depth) {
        const PointPrompt prompt{.prompt = QString::number(depth)};
        while (const auto point = view.askPoint(prompt))
            if (depth < 3) run(depth + 1);
        ended.push_back(prompt.prompt);
        view.document().add(PointMark{});
    }
};

TEST_F(Inputs, ClosingEndsAllInputsFromTheTopAndOnlyThenDestroys) {
    Command command{*view};
    bool gone = false;
    // The widget will delete itself through deleteLater(), so the fixture must give up ownership
    // or it would be deleted twice.
    DrawingView *widget = view.release();
    QObject::connect(widget, &QObject::destroyed, [&] { gone = true; });
    const auto press = [&] { widget->press({0, 0}); };
    // Two presses lead from depth 1 to depth 3, where the closing finds three questions open.
    // Depths 2 and 1 ask again once the level below returns, and must get an empty answer at once.
    during({press, press, [&] { widget->deleteLater(); }}, [&] { command.run(1); });
    EXPECT_EQ(command.ended, (std::vector<QString>{"3", "2", "1"}));
    EXPECT_FALSE(gone);
    // Qt holds deferred deletes back until control returns to an event loop. None is running here,
    // so they are sent by hand.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    QCoreApplication::processEvents();
    EXPECT_TRUE(gone);
}

TEST_F(Inputs, EvenAViewDestroyedAtOnceEndsItsInputs) {
    std::optional<Point> inner = Point{}, outer = Point{};
    // Both calls are still on the stack when the view is destroyed, so each has to come back empty
    // without using it again.
    during({[&] { inner = view->askPoint(); }, [&] { view.reset(); }}, [&] { outer = view->askPoint(); });
    EXPECT_FALSE(inner || outer);
}

TEST_F(Inputs, NothingIsAskedWhileAllIsInterrupted) {
    EXPECT_TRUE(during({[&] { view->give(2); }}, [&] { return view->askNumber({}); }));
    EXPECT_FALSE(during({[&] { view->interruptAll(); }}, [&] { return view->askPoint(); }));
    // No steps are given here: the question must come back by itself until resume() is called.
    // typed() must not still report the number given above.
    EXPECT_FALSE(view->askPoint());
    EXPECT_FALSE(view->typed());
    view->resume();
    EXPECT_TRUE(during({clicking({0, 0})}, [&] { return view->askPoint(); }));
}

TEST_F(Inputs, ATextIsTypedInItsPlace) {
    view->keyFilter = [](QKeyEvent &) { return true; }; // the program's keys are off meanwhile
    // Left puts the caret before the n, Backspace takes the i, and 0xF3 is ó. The filter above
    // claims every key it is shown, so the letters must reach the text without passing it.
    const auto text = during({[&] { typeLetters("Salin"); }, pressing(Qt::Key_Left), pressing(Qt::Key_Backspace),
                              [&] { typeLetters(QString(QChar(0xF3))); }, pressing(Qt::Key_Return)},
                             [&] { return view->askText(Text{.string = {}, .position = {}, .height = 0.3}); });
    EXPECT_EQ(text, QString::fromUtf8("Salón"));
}

TEST_F(Inputs, WhatIsTypedWhileACommandBeginsIsForItsFirstQuestion) {
    bool begins = true;
    QString typed;
    view->busy = [&] { return begins; };
    // Returning true claims the key. The text is collected here to show when the keys are
    // delivered: not while busy() is true, but before the first step of the next question runs.
    view->keyFilter = [&](QKeyEvent &event) { return typed += event.text(), true; };
    typeLetters("0;1");
    EXPECT_EQ(typed, "");
    begins = false;
    during({[&] {
               EXPECT_EQ(typed, "0;1");
               view->interrupt();
           }},
           [&] { return view->askPoint({}); });
}

} // namespace
} // namespace engine
