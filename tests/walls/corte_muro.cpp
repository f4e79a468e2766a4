// Stretches taken out of walls, and walls that are whole again afterwards.
#include "corte_muro.h"
#include "caras_muro.h"
#include "geometry/curves.h"
#include "muros.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The walls as lengths: each where its faces begin and end, from the left or counter-clockwise; plain faces stand
// alone.
std::vector<QString> muros(const Document &d) {
    const auto tramo = [](const Entity &cara) {
        const auto escribe = [](double valor) { return QString::number(std::round(valor * 1000) / 1000 + 0.0); };
        if (const Arc *arco = cara.as<Arc>()) return escribe(arco->start) + "-" + escribe(arco->end);
        const Line *linea = cara.as<Line>();
        return escribe(linea->start.x) + "-" + escribe(linea->end.x);
    };
    std::vector<QString> todos;
    for (const Id id : d.all()) {
        const EntityPtr otra = EntidadEnlazada(d, d[id]);
        if (EsMocheta(d[id]) || (otra && otra->id < id)) continue;
        todos.push_back(tramo(d[id]) + (otra ? " / " + tramo(*otra) : QString()));
    }
    return todos;
}

Id muro(Document &d, const Shape &a, const Shape &b) {
    const Id una = d.add(a), otra = d.add(b);
    EnlazaCarasMuro(d, una, otra);
    return una;
}

// As an opening does it, between two lengths along the first face. Gives a jamb.
Id abre(Document &d, Id cara, double desde, double hasta) {
    const CarasMuro caras = *CarasDe(d, cara);
    const Shape una = FormaDe(caras.cara), otra = FormaDe(caras.opuesta);
    const std::array aqui{curves::pointAt(una, desde), curves::pointAt(una, hasta)};
    const std::array alli{curves::nearest(otra, aqui[0])->point, curves::nearest(otra, aqui[1])->point};
    QuitaDeMuro(d, cara, {Quitado({aqui[0], aqui[1]}), Quitado({alli[0], alli[1]})}, Restos::SinLargo);
    const Id mocheta = d.add(Line{aqui[0], alli[0]});
    EnlazaMochetas(d, mocheta, d.add(Line{aqui[1], alli[1]}));
    return mocheta;
}

} // namespace

TEST(CorteMuro, AWallIsWholeAgainWithoutItsOpening) {
    struct {
        double desde, hasta;
        std::array<const char *, 2> quedan;
    } const casos[] = {{1, 1.9, {"0-1 / 0-1", "1.9-5 / 1.9-5"}},
                       {1.9, 1, {"0-1 / 0-1", "1.9-5 / 1.9-5"}},
                       {0, 1, {"0-0 / 0-0", "1-5 / 1-5"}},
                       {4, 5, {"0-4 / 0-4", "5-5 / 5-5"}},
                       {0, 5, {"0-0 / 0-0", "5-5 / 5-5"}}};
    for (const auto &caso : casos)
        for (const bool alReves : {false, true}) { // given from either face, whichever was drawn first
            SCOPED_TRACE(QString("%1 %2 %3").arg(caso.desde).arg(caso.hasta).arg(alReves).toStdString());
            Document d;
            const Id una = muro(d, Line{{0, 0}, {5, 0}}, Line{{0, 0.25}, {5, 0.25}});
            const Id cara = alReves ? EntidadEnlazada(d, d[una])->id : una;
            const Id mocheta = abre(d, cara, caso.desde, caso.hasta);
            EXPECT_THAT(muros(d), ElementsAre(caso.quedan[0], caso.quedan[1]));
            UneTrasBorrar(d, mocheta);
            EXPECT_THAT(muros(d), ElementsAre("0-5 / 0-5"));
            EXPECT_EQ(d.all().size(), 2u);
        }
}

// Faces of different length: at one end only one of them is used up.
TEST(CorteMuro, OpeningInACorner) {
    Document d;
    const Id cara = muro(d, Line{{0, 0}, {5, 0}}, Line{{0.25, 0.25}, {4.75, 0.25}});
    const Id mocheta = abre(d, cara, 0.25, 1.25);
    EXPECT_THAT(muros(d), ElementsAre("0-0.25 / 0.25-0.25", "1.25-5 / 1.25-4.75"));
    UneTrasBorrar(d, mocheta);
    EXPECT_THAT(muros(d), ElementsAre("0-5 / 0.25-4.75"));
}

TEST(CorteMuro, CurvedWalls) {
    for (const auto &[desde, hasta] : {std::pair{1.5, 2.4}, {2.4, 1.5}, {0.0, 1.0}, {5.0, 6.0}}) {
        SCOPED_TRACE(desde);
        Document d;
        const Id cara = muro(d, Arc{{1, 1}, 3, 5, 7}, Arc{{1, 1}, 3.25, 5, 7});
        const Id mocheta = abre(d, cara, desde, hasta);
        EXPECT_EQ(muros(d).size(), 2u);
        UneTrasBorrar(d, mocheta);
        EXPECT_THAT(muros(d), ElementsAre("5-7 / 5-7"));
    }
}

// Beside a corner a thing that stands in the wall leaves a piece of one face alone.
TEST(CorteMuro, OnlyWhatStandsOppositeIsAWall) {
    Document d;
    const Id cara = muro(d, Line{{0, 0}, {5, 0}}, Line{{0.25, 0.25}, {4.75, 0.25}});
    QuitaDeMuro(d, cara, {Quitado({{0.1, 0}, {0.5, 0}}), Quitado({{0.25, 0.25}, {0.5, 0.25}})}, Restos::Ninguno);
    EXPECT_THAT(muros(d), ElementsAre("0-0.1", "0.5-4.75 / 0.5-5"));

    Document e; // against one face: the other is only parted
    const Id otra = muro(e, Line{{0, 0}, {5, 0}}, Line{{0, 0.25}, {5, 0.25}});
    QuitaDeMuro(e, otra, {Quitado({{2, 0}, {2.4, 0}}), Quitado({{2, 0.25}, {2, 0.25}})}, Restos::Ninguno);
    EXPECT_THAT(muros(e), ElementsAre("0-2 / 0-2", "2.4-5 / 2-5"));

    Document f; // one face ends in it, the other stays whole
    const Id tercera = muro(f, Line{{0, 0}, {5, 0}}, Line{{0, 0.25}, {5, 0.25}});
    QuitaDeMuro(f, tercera, {Quitado({{4.8, 0}, {5, 0}}), std::nullopt}, Restos::Ninguno);
    EXPECT_THAT(muros(f), ElementsAre("0-4.8 / 0-5"));
}

// A partition and doors right beside it, in the middle of a wall or at its end: nothing is left of them, in whichever
// order they were drawn and go.
TEST(CorteMuro, DoorsBesideAPartition) {
    const std::vector<std::array<int, 3>> ordenes{{0, 1, 2}, {0, 2, 1}, {1, 0, 2}, {1, 2, 0}, {2, 0, 1}, {2, 1, 0}};
    for (const double x : {0., 3.})
        for (const auto &hechos : ordenes)
            for (const auto &quitados : ordenes) {
                Document d;
                muro(d, Line{{0, 0}, {8, 0}}, Line{{0, 0.25}, {8, 0.25}});
                const auto puerta = [&](double desde) {
                    const Id cara = d.at({desde + 0.5, 0}, cerca).front();
                    const double inicio = std::get<Line>(d[cara].shape).start.x;
                    return abre(d, cara, desde - inicio, desde + 1 - inicio);
                };
                std::array<Id, 3> ids;
                for (const int cual : hechos)
                    ids[cual] = cual ? puerta(cual == 1 ? x
                                              : x > 0   ? x - 1.1
                                                        : 7)
                                     : EjecutaAccionEnMuro(d, {Line{{x, 0.25}, {x, 3}}, 0.1});
                for (const int cual : quitados)
                    cual ? UneTrasBorrar(d, ids[cual]) : RehaceExtremosMuro(d, ids[0]);
                EXPECT_THAT(muros(d), ElementsAre("0-8 / 0-8")) << x << ' ' << hechos[0] << hechos[1] << quitados[0];
                EXPECT_EQ(d.all().size(), 2u);
            }
}
