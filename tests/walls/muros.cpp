// Walls in a drawing: links, undo, and what goes when one is taken away.
#include "muros.h"
#include "caras_muro.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

// Each wall once, "0 0 4 0 / 0 0.25 4 0.25"; "?" where the faces don't name each other.
std::vector<std::string> muros(const Document &document) {
    std::vector<std::string> lines;
    const auto face = [](const Entity &e) {
        const Line &l = std::get<Line>(e.shape);
        return QString("%1 %2 %3 %4").arg(l.start.x).arg(l.start.y).arg(l.end.x).arg(l.end.y).toStdString();
    };
    for (const Id id : document.all({.tags = {etiqueta::Muro}})) {
        const EntityPtr other = EntidadEnlazada(document, document[id]);
        if (!other || EntidadEnlazada(document, *other)->id != id)
            lines.push_back(face(document[id]) + " ?");
        else if (id < other->id)
            lines.push_back(face(document[id]) + " / " + face(*other));
    }
    return lines;
}

Id dibuja(Document &document, Line trazo, double grueso = 0.25) {
    return EjecutaAccionEnMuro(document, {trazo, grueso});
}

} // namespace

TEST(Muros, CadaUnoUnPaso) {
    Document document;
    const LayerId layer = document.add(Layer{.name = "MUROS"});
    document.forgetUndo();
    dibuja(document, {{0, 0}, {4, 0}});
    {
        const WithoutUndo silent(document);
        document.changeCurrent([&](Current &current) { current.layer = layer; });
    }
    const Id stem = dibuja(document, {{2, 0.25}, {2, 3}}, 0.1);
    const auto joined = muros(document);
    EXPECT_THAT(joined,
                ElementsAre("0 0 1.9 0 / 0 0.25 1.9 0.25", "2 0.25 2 3 / 1.9 0.25 1.9 3", "1.9 0 4 0 / 2 0.25 4 0.25"));
    EXPECT_NE(document[document.last(document.model())].layer, layer); // a piece looks like the wall that it was

    RehaceExtremosMuro(document, EntidadEnlazada(document, document[stem])->id);
    EXPECT_THAT(muros(document), ElementsAre("0 0 4 0 / 0 0.25 4 0.25"));
    document.undo();
    EXPECT_EQ(muros(document), joined);
    document.undo();
    document.undo();
    EXPECT_EQ(muros(document).size(), 0u);
    EXPECT_FALSE(document.canUndo());
    document.redo();
    document.redo();
    EXPECT_EQ(muros(document), joined);
}

TEST(Muros, UnExtremoSeMueve) {
    Document document;
    dibuja(document, {{0, 0}, {4, 0}});
    dibuja(document, {{0, 3}, {4, 3}});
    const Id stem = dibuja(document, {{2, 0.25}, {2, 2}}, 0.1);
    LimpiaUniones(document, stem, 0);
    EXPECT_THAT(muros(document), testing::Contains("0 0 4 0 / 0 0.25 4 0.25"));
    for (const Id face : {stem, EntidadEnlazada(document, document[stem])->id})
        document.change(face, [](Entity &e) { std::get<Line>(e.shape).end.y = 3; });
    RehaceUniones(document, stem, 1, {2, 3});
    EXPECT_THAT(muros(document), ElementsAre("0 0 4 0 / 0 0.25 4 0.25", "0 3 1.9 3 / 0 3.25 1.9 3.25",
                                             "2 0.25 2 3 / 1.9 0.25 1.9 3", "2 3 4 3 / 1.9 3.25 4 3.25"));
}

// Drawn at right angles, a wall ends beside the point that the mouse shows. The two meet all the same.
TEST(Muros, AlPuntoSenalado) {
    struct Caso {
        std::vector<Line> antes;
        Line trazo;
        Point senalado;
        std::string queda;
    };
    const std::vector<Caso> casos{
        {{{{6, 4}, {4, 0}}}, {{0, 2.05}, {5, 2.05}}, {5, 2}, "0 2.05 5.025 2.05 / 0 2.15 5.075 2.15"},
        {{{{4, 0}, {8, 0}}, {{8, 0}, {8, 3}}}, {{8.05, -2.5}, {8.05, 0}}, {8, 0}, "8 0 8.05 0 / 7.75 0.25 7.75 0.25"},
        {{{{4, 2}, {8, 2.02}}}, {{1.5, 1.95}, {4, 1.95}}, {4, 2}, "4 2 8 2.02 / 3.99875 2.25 7.99875 2.27"},
        {{{{0, 0}, {4, 0}}}, {{4, 0}, {4.6, 0}}, {4, 0.25}, "4 0 4.6 0 / 4 0.1 4.6 0.1"},
        {{{{0, 0}, {2, 0}}}, {{-1, -3}, {-1, 0}}, {2, 0}, "0 0 2 0 / 0 0.25 2 0.25"},
    };
    for (const Caso &caso : casos) {
        Document document;
        for (const Line &trazo : caso.antes)
            dibuja(document, trazo);
        EjecutaAccionEnMuro(document, {caso.trazo, 0.1, Lado::Izquierda, caso.senalado});
        EXPECT_THAT(muros(document), testing::Contains(caso.queda));
    }
}

TEST(Muros, EnUnPunto) {
    Document document;
    const Id face = dibuja(document, {{0, 0}, {4, 0}});
    const Id other = EntidadEnlazada(document, document[face])->id;
    EXPECT_EQ(MuroEnPunto(document, {1, 0.1})->ids, (std::array{face, other}));
    EXPECT_FALSE(MuroEnPunto(document, {1, 0.3}));
    document.change(document[face].layer, [](Layer &layer) { layer.locked = true; });
    EXPECT_FALSE(MuroEnPunto(document, {1, 0}));
}

TEST(Muros, SinUnTrozoEnLaUnion) { // between a corner and a wall that ends beside it
    Document document;
    dibuja(document, {{0, 0}, {4, 0}});
    dibuja(document, {{4, 0}, {4, 3}});
    dibuja(document, {{3.75, 0.65}, {1.75, 2.15}}, 0.2);
    ASSERT_THAT(muros(document), testing::Contains("4 0 4 0.4 / 3.75 0.25 3.75 0.4"));
    RehaceExtremosMuro(document, document.at({4, 0.2}, 0.01, {.tags = {etiqueta::Muro}}).front());
    EXPECT_THAT(muros(document), ElementsAre("0 0 4 0 / 0 0.25 3.95 0.25", "3.75 0.65 1.75 2.15 / 3.95 0.25 1.63 1.99",
                                             "4 0 4 3 / 3.75 0.65 3.75 3"));
}

// Walls that meet in one point, in the order in which they are drawn. One of them goes: the others leave no gap.
TEST(Muros, SinUnoDeUnNudo) {
    struct Wall {
        double degrees, thickness;
        bool inward = false;
    };
    const Point centre{5, 5};
    const auto gaps = [&](const Document &document) {
        int open = 0;
        for (const Id id : document.all({.tags = {etiqueta::Muro}})) {
            const Line &face = std::get<Line>(document[id].shape);
            for (const Point end : {face.start, face.end})
                open += distance(end, centre) < 1 && distance(face.start, face.end) > cerca &&
                        document.at(end, cerca, {.tags = {etiqueta::Muro}}).size() == 1;
        }
        return open;
    };
    const auto check = [&](const std::vector<Wall> &walls, Lado side, std::size_t gone) {
        Document document;
        std::vector<Id> drawn;
        for (const auto &[degrees, thickness, inward] : walls) {
            const Point far = polar(centre, degrees * pi / 180, 3);
            const Line line = inward ? Line{far, centre} : Line{centre, far};
            drawn.push_back(EjecutaAccionEnMuro(document, {line, thickness, side}));
        }
        EXPECT_EQ(gaps(document), 0);
        RehaceExtremosMuro(document, drawn[gone]);
        EXPECT_EQ(gaps(document), 0) << walls[0].degrees << ' ' << walls[1].degrees << ' ' << walls[2].degrees
                                     << " without " << walls[gone].degrees;
    };
    for (std::vector<Wall> walls : {std::vector<Wall>{{0, 0.07}, {90, 0.25}, {180, 0.15}, {270, 0.25}},
                                    {{0, 0.07}, {90, 0.25}, {180, 0.15, true}, {270, 0.25}},
                                    {{0, 0.25}, {90, 0.07}, {180, 0.07}, {270, 0.09}}})
        do
            for (std::size_t gone = 0; gone < walls.size(); ++gone)
                check(walls, Lado::Izquierda, gone);
        while (std::ranges::next_permutation(walls, {}, &Wall::degrees).found);
    for (std::size_t gone = 0; gone < 4; ++gone)
        check({{0, 0.09}, {90, 0.4}, {180, 0.07}, {270, 0.07}}, Lado::Izquierda, gone);
    check({{30, 0.4}, {135, 0.09}, {75, 0.25}, {315, 0.07}}, Lado::Eje, 1);
    check({{15, 0.4, true}, {60, 0.07}, {300, 0.15}, {240, 0.07, true}}, Lado::Derecha, 0);
}

TEST(Muros, SinSuHueco) {
    for (const double first : {0., 0.25}) { // face of the second piece: drawings of others may have either
        Document document;
        const auto piece = [&](double from, double to, double y) {
            const Id a = document.add(Line{{from, y}, {to, y}});
            EnlazaCarasMuro(document, a, document.add(Line{{from, 0.25 - y}, {to, 0.25 - y}}));
        };
        piece(0, 1, 0);
        piece(1.8, 4, first);
        const Id jamb = document.add(Line{{1, 0}, {1, 0.25}});
        EnlazaMochetas(document, jamb, document.add(Line{{1.8, 0}, {1.8, 0.25}}));
        UneTrasBorrar(document, jamb);
        EXPECT_THAT(muros(document), ElementsAre("0 0 4 0 / 0 0.25 4 0.25"));
        EXPECT_EQ(document.all().size(), 2u);
    }
}

// A half circle on a wall, and a wall on it: joined, erased, shortened and undone like straight ones.
TEST(Muros, Curvos) {
    Document document;
    const auto describe = [&] {
        std::vector<std::string> lines;
        for (const Id id : document.all({.tags = {etiqueta::Muro, etiqueta::MuroCurvo}})) {
            const Entity &face = document[id];
            const auto number = [](double v) { return QString::number(std::round(v * 1e6) / 1e6 + 0.0); };
            const Point a = PrimerExtremoCara(face), b = SegundoExtremoCara(face);
            lines.push_back(QStringList{number(a.x), number(a.y), number(b.x), number(b.y)}.join(' ').toStdString());
        }
        return lines;
    };
    dibuja(document, {{0, 0}, {8, 0}});
    const auto alone = describe();
    const Id arc = EjecutaAccionEnMuro(document, {Cara({6, 0.25}, {2, 0.25}, {4, 0.25}, 2), 0.2, Lado::Izquierda});
    const auto joined = describe();
    EXPECT_EQ(joined.size(), 8u); // the straight one is opened at both ends
    EXPECT_EQ(document[arc].kind(), Kind::Arc);
    EXPECT_EQ(MuroEnPunto(document, {4, 2.1})->ids[0], arc);
    EXPECT_EQ(EjecutaAccionEnMuro(document, {Cara({4.1, 5}, {3.9, 5}, {4, 5}, 0.1), 0.2}), Id{}); // no room inside

    RehaceExtremosMuro(document, arc);
    EXPECT_EQ(describe(), alone);
    document.undo();
    EXPECT_EQ(describe(), joined);

    LimpiaUniones(document, arc, 1);
    for (const Id face : {arc, EntidadEnlazada(document, document[arc])->id})
        document.change(face, [](Entity &e) { e.as<Arc>()->end = pi / 2; });
    EXPECT_EQ(describe().size(), 6u);
    const Id stem = dibuja(document, {{4, 5}, {4, 2.25}}); // from above to its end
    EXPECT_EQ(document.all({.tags = {etiqueta::Muro, etiqueta::MuroCurvo}}).size(), 8u);
    RehaceExtremosMuro(document, stem);
    EXPECT_EQ(describe().size(), 6u);
}
