// Steps in which the user picks.
#include "seleccion.h"
#include "caras_muro.h"

#include <QTimer>
#include <deque>
#include <gtest/gtest.h>

using namespace engine;

namespace {

class Elige : public testing::Test {
protected:
    void SetUp() override {
        a = d.add(Line{{0, 0}, {4, 0}});
        b = d.add(Line{{0, 1}, {4, 1}});
        EnlazaCarasMuro(d, a, b);
        view.resize(400, 400);
        view.zoomExtents();
    }
    // One after the other, each to the input that waits then; an empty one cancels it.
    void answerLater(std::deque<std::optional<Point>> answers) {
        QTimer::singleShot(0, &view, [this, answers]() mutable {
            const auto answer = answers.front();
            answers.pop_front();
            if (!answers.empty()) answerLater(answers);
            if (answer)
                EXPECT_TRUE(view.give(*answer));
            else
                view.interrupt();
        });
    }
    DrawingView view;
    Document &d = view.document();
    Id a, b;
};

} // namespace

TEST_F(Elige, GripsAreTakenOverWithTheOtherFace) {
    view.setGrips({a});
    EXPECT_EQ(SeleccionaSinSoltar(view), (std::vector{b, a}));
    EXPECT_EQ(view.grips(), std::vector{a}) << "as after copying";
    EXPECT_EQ(SeleccionaEntidades(view), (std::vector{b, a}));
    EXPECT_TRUE(view.grips().empty());
    answerLater({std::nullopt});
    EXPECT_TRUE(SeleccionaEntidades(view).empty());
    d.remove(a);
    view.setGrips({b});
    EXPECT_EQ(SeleccionaEntidades(view), std::vector{b});
    EXPECT_FALSE(EsCaraMuro(d[b])) << "its other face is gone";
}

TEST_F(Elige, AnAngleDoesNotFollowTheOrthoMode) {
    d.changeSettings([](Settings &s) { s.ortho = true; });
    answerLater({Point{0, 0}, Point{1, 1}});
    const std::optional<double> angle = PideAnguloEnPantalla(view);
    ASSERT_TRUE(angle);
    EXPECT_DOUBLE_EQ(*angle, pi / 4);
    answerLater({Point{0, 0}, std::nullopt});
    EXPECT_FALSE(PideAnguloEnPantalla(view));
    EXPECT_TRUE(d.settings().ortho) << "also after a cancelled input";
}

TEST_F(Elige, JambsDoNotHideWhatLiesBelow) {
    const Id jamb = d.add(Line{{0, 0}, {0, 1}}), other = d.add(Line{{0, 1}, {1, 0}});
    EnlazaMochetas(d, jamb, other);
    EXPECT_EQ(PideEntidadNoMocheta(view, {0, 0}, Kind::Line), a);
    EXPECT_FALSE(PideEntidadNoMocheta(view, {0, 0.5}, Kind::Line));
}

TEST_F(Elige, ApertureFollowsTheZoom) {
    const double d1 = Apertura(view);
    EXPECT_TRUE(PuntoEnTramoConApertura(view, {0, 0}, {4, 1}, {4 + 0.9 * d1, 99})) << "only along the longer side";
    EXPECT_FALSE(PuntoEnTramoConApertura(view, {0, 0}, {4, 1}, {4 + 1.1 * d1, 1}));
    view.zoom(2);
    EXPECT_NEAR(Apertura(view), d1 / 2, d1 * 1e-9);
}
