// Openings and pillars are moved, copied and erased by any tool: the walls follow, in the same step.
#include "en_muro.h"

#include "caras_muro.h"
#include "document/editing.h"
#include "muros.h"
#include "plan_hueco.h"
#include "recubrimiento.h"

#include <gmock/gmock.h>
#include <random>

using namespace engine;

namespace {

// Builds a small floor plan and watches its document, so that changes made by the tools reach
// AjustaMuros while the step is still being finished. The tests put openings and pillars in the
// walls, then move, copy, turn, explode or erase them through the ordinary document calls. They
// never ask for the walls to be mended. What they compare is the list of wall lines before and
// after, as text. The observer is registered before the walls are drawn and has to be forgotten
// before the document goes.
struct EnMuro : testing::Test, StepObserver {
    Document d;
    EnMuro() {
        d.observe(this);
        // The outer faces run anticlockwise round 9 x 6 and the thickness goes to the left, which
        // is inwards: the lower wall fills y 0 to 0.25. The partition fills x 4.93 to 5.
        muro({0, 0}, {9, 0}, 0.25);
        muro({9, 0}, {9, 6}, 0.25);
        muro({9, 6}, {0, 6}, 0.25);
        muro({0, 6}, {0, 0}, 0.25);
        muro({5, 0.25}, {5, 5.75}, 0.07);
    }
    ~EnMuro() override { d.forget(this); }
    void finishing(const std::vector<Touched> &cambios) override { AjustaMuros(d, cambios); }

    void muro(Point a, Point b, double grueso) { EjecutaAccionEnMuro(d, {Cara(a, b), grueso, Lado::Izquierda}); }
    // Needs a wall at the point, since the result of MuroEnPunto is used unchecked. When the piece
    // does not fit it returns an empty Id and draws nothing. Otherwise the new insert is the last
    // entity of the model, which is how its id is found.
    Id pon(const Carpinteria &pieza, Point punto) {
        const auto muro = CarasDe(d, MuroEnPunto(d, punto)->ids[0]);
        const auto hueco = Situa(*muro, pieza, {}, punto, false);
        if (!hueco) return {};
        CreaCarpinteria(d, {pieza, muro, hueco});
        return d.last(d.model());
    }
    Id ponPilar(Point punto) {
        // Adding the pillar and cutting the walls round it are held together as one step until the
        // commit.
        Undo paso(d);
        const Pilar pilar{0.3, 0.3};
        const Id id = d.add(Insert{.block = DefinePilar(d, pilar), .position = punto});
        RodeaPilar(d, id, pilar, 0.05);
        paso.commit();
        return id;
    }
    void mueve(std::vector<Id> ids, Point by) { editing::transform(d, ids, Transform::move(by)); }

    // Faces and jambs by their ends, in any order and direction.
    std::vector<std::string> paredes() const {
        std::vector<std::string> todas;
        for (const Id id : d.all({.kinds = {Kind::Line}})) {
            const Line &linea = *d[id].as<Line>();
            std::array<std::pair<long, long>, 2> extremos;
            for (const int i : {0, 1}) {
                const Point p = i ? linea.end : linea.start;
                // Whole millimetres, so that rounding errors from moving there and back do not
                // count as a difference.
                extremos[i] = {std::lround(p.x * 1000), std::lround(p.y * 1000)};
            }
            std::ranges::sort(extremos);
            todas.push_back(QString("%1 %2,%3 %4,%5")
                                .arg(EsMocheta(d[id]) ? "jamb" : "face")
                                .arg(extremos[0].first)
                                .arg(extremos[0].second)
                                .arg(extremos[1].first)
                                .arg(extremos[1].second)
                                .toStdString());
        }
        std::ranges::sort(todas);
        return todas;
    }
    // An opening in a wall has two jambs, so the tests read the size of this list as twice the
    // number of openings.
    std::vector<std::string> mochetas() const {
        std::vector<std::string> suyas = paredes();
        std::erase_if(suyas, [](const std::string &linea) { return !linea.starts_with("jamb"); });
        return suyas;
    }
};

const Puerta puerta{.hojas = 1, .lado = 1, .fondo = 0.07, .cerco = 0.03, .hoja1 = 0.725};
const Ventana ventana{.largo = 1.2, .fondo = 0.05, .cerco = 0.02, .grueso = 0.25};

} // namespace

TEST_F(EnMuro, WallsFollowEachTool) {
    const auto entero = paredes();
    const Id una = pon(puerta, {1, 0.25}), otra = pon(ventana, {8.5, 0});
    const auto puestas = paredes();
    mueve({una}, {0.5, 0}); // over a part of its old gap
    // The door is 0.725 + 2 x 0.03 = 0.785 wide. Moved from x 1 to 1.5 it ends at 2.285, and the
    // old gap from 1 to 1.5 must be closed again.
    EXPECT_THAT(mochetas(), testing::IsSupersetOf({"jamb 1500,0 1500,250", "jamb 2285,0 2285,250"}));
    EXPECT_EQ(mochetas().size(), 4u);
    d.undo();
    EXPECT_EQ(paredes(), puestas);

    mueve({una}, {1, 3}); // free in the room: a plain block
    EXPECT_EQ(mochetas().size(), 2u);
    mueve({una}, {-1, -3});
    EXPECT_EQ(paredes(), puestas);

    // Into a thin wall at right angles: it turns, and its frame is no thicker than the wall.
    mueve({una}, {4, 2});
    EXPECT_THAT(mochetas(), testing::IsSupersetOf({"jamb 4930,2250 5000,2250"}));
    EXPECT_EQ(mochetas().size(), 4u);
    d.undo();

    // The copy stands at x 6 in the same wall, so three openings give six jambs.
    const Id copia = d.copy(std::array{una}, Transform::move({5, 0})).front();
    EXPECT_EQ(mochetas().size(), 6u);
    {
        // One step for the three removals, so that the single undo below brings all of them back.
        Undo paso(d);
        for (const Id id : {una, otra, copia})
            d.remove(id);
        paso.commit();
    }
    EXPECT_EQ(paredes(), entero);
    d.undo();
    EXPECT_EQ(mochetas().size(), 6u);
    for (const Id id : {una, otra, copia})
        editing::explode(d, id); // its pieces stay in the gap
    EXPECT_EQ(mochetas().size(), 6u);
}

TEST_F(EnMuro, PillarsTakeTheirPlaceAlong) {
    const auto entero = paredes();
    const Id pilar = ponPilar({2, 0.125});
    const auto puesto = paredes();
    mueve({pilar}, {4, 0});
    EXPECT_NE(paredes(), puesto);
    mueve({pilar}, {-4, 0});
    EXPECT_EQ(paredes(), puesto);
    // The copy cuts the wall at x 6 while the first pillar is still at 2. Removing both must leave
    // no trace of either.
    const Id copia = d.copy(std::array{pilar}, Transform::move({4, 0})).front();
    d.remove(pilar);
    d.remove(copia);
    EXPECT_EQ(paredes(), entero);
}

// Whatever happens to them, each pair of jambs has its opening, one undo takes back each step, and without them the
// walls are what they were.
TEST_F(EnMuro, ChanceSteps) {
    const auto entero = paredes();
    // The document is not renewed between seeds. Each seed therefore has to end with the walls it
    // began with, which the last check makes sure of.
    for (unsigned semilla = 0; semilla < 30; ++semilla) {
        std::mt19937 azar(semilla);
        const auto entre = [&](double a, double b) { return std::uniform_real_distribution(a, b)(azar); };
        std::vector<Id> puestas;
        for (int paso = 0; paso < 25; ++paso) {
            SCOPED_TRACE(testing::Message() << "seed " << semilla << ", step " << paso);
            std::erase_if(puestas, [&](Id id) { return !d.find(id); });
            const auto antes = paredes();
            // With fewer than three pieces a new one is tried, so the other actions always have
            // something to work on.
            const int que = puestas.size() < 3 ? 0 : int(azar() % 6);
            const Id una = que ? puestas[azar() % puestas.size()] : Id{};
            const Point by = azar() % 2 ? Point{entre(-2, 2), 0} : Point{entre(-4, 4), entre(-4, 4)};
            const bool hecho = que == 0 || d.canUndo();
            if (que == 0) {
                // Points on the inner faces of the lower and upper walls, on the partition and on
                // the outer face of the left wall.
                const std::array<Point, 4> lugares{
                    {{entre(0.5, 8), 0.25}, {entre(0.5, 8), 5.75}, {5, entre(1, 5)}, {0, entre(1, 5)}}};
                const Carpinteria pieza = azar() % 2 ? Carpinteria(puerta) : Carpinteria(ventana);
                // The point may fall in a gap where no wall is found, and pon cannot take that.
                if (const Point aqui = lugares[azar() % 4]; MuroEnPunto(d, aqui))
                    if (const Id nueva = pon(pieza, aqui)) puestas.push_back(nueva);
            } else if (que == 1) {
                mueve({una}, by);
            } else if (que == 2) {
                // Both ids may be the same piece, so a repeated id in the list is tried too.
                mueve({una, puestas.front()}, by);
            } else if (que == 3) {
                puestas.push_back(d.copy(std::array{una}, Transform::move(by)).front());
            } else if (que == 4) {
                // Turns about the centre of the room. A half turn lays the 9 x 6 outline on
                // itself, while a quarter turn takes pieces off their walls.
                editing::transform(d, std::array{una}, Transform::rotate({4.5, 3}, pi / 2 * double(azar() % 4)));
            } else {
                d.remove(una);
            }
            ASSERT_TRUE(hecho);
            std::size_t conHueco = 0;
            for (const Id id : puestas)
                conHueco += d.find(id) && MochetaDe(d, *d[id].as<Insert>());
            // Jambs left without an opening make this fail. Openings that have fewer jambs than
            // two each do not.
            ASSERT_GE(conHueco * 2, mochetas().size());
            const auto despues = paredes();
            // A placing that did not fit made no step, and an undo here would take back an earlier
            // one.
            if (despues == antes) continue;
            d.undo();
            ASSERT_EQ(paredes(), antes);
            d.redo();
            ASSERT_EQ(paredes(), despues);
        }
        std::ranges::shuffle(puestas, azar);
        for (const Id id : puestas)
            d.remove(id);
        ASSERT_EQ(paredes(), entero) << "seed " << semilla;
    }
}
