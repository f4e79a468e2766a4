// How walls join and heal, with numbers.
#include "uniones.h"
#include "cierre.h"
#include "geometria_plana.h"
#include "geometry/curves.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

Muro caras(const Line &una, const Line &otra, Id id) {
    return {.caras = {una, otra}, .ids = {id, Id{id.value + 1}}};
}

Muros dibuja(Muros muros, const Cara &trazo, double grueso, Lado lado = Lado::Izquierda) {
    const std::size_t nuevo = muros.size();
    muros.push_back(MuroSobre(trazo, grueso, lado));
    muros[nuevo].ids = {Id{2 * nuevo + 1}, Id{2 * nuevo + 2}};
    return Une(Une(muros, {nuevo, 0}, trazo.start), {nuevo, 1}, trazo.end);
}

Muros borra(Muros muros, std::size_t cual) {
    muros[cual].borrado = true;
    muros = Suelta(Suelta(muros, {cual, 0}), {cual, 1});
    std::erase_if(muros, [](const Muro &muro) { return muro.borrado; });
    return muros;
}

// "0 0 4 0 / 0 0.25 4 0.25", a wall in each
std::vector<std::string> texto(const Muros &muros) {
    std::vector<std::string> lines;
    const auto number = [](double v) { return QString::number(std::round(v * 1e4) / 1e4 + 0.0).toStdString(); };
    const auto face = [&](const Line &l) {
        return number(l.start.x) + ' ' + number(l.start.y) + ' ' + number(l.end.x) + ' ' + number(l.end.y);
    };
    for (const Muro &muro : muros)
        lines.push_back(face(muro.caras[0]) + " / " + face(muro.caras[1]));
    return lines;
}

// Faces that end alone, and pairs that cross, or touch elsewhere than at an end of both.
struct Fallos {
    int sueltos = 0, cruces = 0, toques = 0;
    friend bool operator==(const Fallos &, const Fallos &) = default;
};
Fallos fallos(const Muros &muros) {
    Fallos count;
    std::vector<Cara> faces;
    for (const Muro &muro : muros)
        for (const Cara &face : muro.caras)
            if (!MismoPunto(face.start, face.end)) faces.push_back(face);
    const auto ends = [](const Cara &face, Point p) { return MismoPunto(face.start, p) || MismoPunto(face.end, p); };
    for (const Cara &face : faces) {
        for (const Point end : {face.start, face.end})
            count.sueltos += std::ranges::count_if(faces, [&](const Line &other) { return ends(other, end); }) == 1;
        for (const Cara &other : faces)
            if (&face != &other)
                for (const Point p : curves::intersections(FormaDe(face), FormaDe(other)))
                    if (const int shared = ends(face, p) + ends(other, p); shared < 2)
                        ++(shared ? count.toques : count.cruces);
    }
    return count;
}

} // namespace

TEST(Uniones, Esquina) {
    const Muros recto = dibuja({}, {{0, 0}, {4, 0}}, 0.25);
    EXPECT_THAT(texto(dibuja(recto, {{4, 0}, {4, 3}}, 0.1)),
                ElementsAre("0 0 4 0 / 0 0.25 3.9 0.25", "4 0 4 3 / 3.9 0.25 3.9 3"));
    EXPECT_THAT(texto(dibuja(recto, {{4, -3}, {4, 0}}, 0.1, Lado::Derecha)), // outside, and towards the corner
                ElementsAre("0 0 4 0 / 0 0.25 4.1 0.25", "4 -3 4 0 / 4.1 -3 4.1 0.25"));
    EXPECT_THAT(texto(dibuja(recto, {{4, 0}, {6, 0}}, 0.25)), // in line: nothing to cut
                ElementsAre("0 0 4 0 / 0 0.25 4 0.25", "4 0 6 0 / 4 0.25 6 0.25"));
    EXPECT_THAT(texto(dibuja(recto, {{3.95, 0.25}, {3.95, 3}}, 0.1, Lado::Eje)), // to the face, flush with its end
                ElementsAre("0 0 4 0 / 0 0.25 3.9 0.25", "4 0 4 3 / 3.9 0.25 3.9 3"));
    for (const Point to : {Point{4, 3}, Point{4, -3}})
        for (const Lado lado : {Lado::Izquierda, Lado::Derecha})
            EXPECT_EQ(texto(borra(dibuja(recto, {{4, 0}, to}, 0.1, lado), 1)), texto(recto)) << to.y << int(lado);
    const Muros thinner = dibuja(recto, {{4, 0}, {6, 0}}, 0.1); // a piece closes the end of the thicker one
    EXPECT_THAT(texto(thinner),
                ElementsAre("0 0 4 0 / 0 0.25 4 0.25", "4 0 6 0 / 4 0.1 6 0.1", "4 0.25 4 0.1 / 4 0 4 0"));
    EXPECT_EQ(texto(borra(thinner, 1)), texto(recto));
    EXPECT_THAT(texto(dibuja(dibuja({}, {{0, 0}, {4, 0}}, 0.2, Lado::Eje), {{4, 0}, {4, 3}}, 0.2, Lado::Eje)),
                ElementsAre("0 -0.1 4.1 -0.1 / 0 0.1 3.9 0.1", "4.1 -0.1 4.1 3 / 3.9 0.1 3.9 3"));
}

// A bend by 30° gets a mitre, whichever way it lies; a slighter one a step, also where a partition stands already.
TEST(Uniones, CasiEnLinea) {
    for (int turned = 0; turned < 360; turned += 13) {
        const auto way = [&](double degrees) { return polar({5, 5}, (degrees + turned) * pi / 180, 3); };
        const Muros bend = dibuja(dibuja({}, {way(180), {5, 5}}, 0.25), {{5, 5}, way(30)}, 0.25, Lado::Derecha);
        EXPECT_EQ(bend.size(), 2u) << turned;
    }
    const Muros corner = dibuja(dibuja({}, {{2, 5.5}, {5, 5}}, 0.15), {{5, 5}, {5, 2}}, 0.15);
    EXPECT_THAT(texto(dibuja(corner, {{5, 5}, {8, 5}}, 0.4)),
                ElementsAre("2 5.5 5 5 / 2.0247 5.648 5.15 5.1271", "5 5 5 2 / 5.15 5 5.15 2",
                            "5.15 5 8 5 / 5.15 5.4 8 5.4", "5.15 5.1271 5.15 5.4 / 5 5 5 5"));
    // Almost along a wall, from its end: no face runs far out.
    const Muros recto = dibuja({}, {{0, 0}, {4, 0}}, 0.25), ele = dibuja(recto, {{4, 0}, {4, 3}}, 0.25);
    struct Caso {
        Muros antes;
        Point desde;
        double degrees, grueso;
        Lado lado;
    };
    for (const Caso &caso : {Caso{recto, {3.75, 0.25}, 165, 0.25, Lado::Derecha},
                             {recto, {3.75, 0.25}, 168, 0.4, Lado::Derecha},
                             {ele, {4, 0}, 194, 0.4, Lado::Izquierda}}) {
        const Line trazo{caso.desde, polar(caso.desde, caso.degrees * pi / 180, 2.5)};
        for (const Muro &muro : dibuja(caso.antes, trazo, caso.grueso, caso.lado))
            for (const Cara &cara : muro.caras)
                EXPECT_LT(std::max(cara.start.x, cara.end.x), 5) << caso.degrees;
    }
}

// A round tower is more than half a circle; a partition meets it half a turn from its end.
TEST(Uniones, Torre) {
    const Point centro{5, 1.85}, inicio{6.2, 0.25}, enfrente = centro * 2 - inicio;
    const Muros torre = dibuja(dibuja({}, {{0, 0}, {10, 0}}, 0.25), {inicio, {3.8, 0.25}, centro, 2}, 0.2);
    EXPECT_EQ(fallos(torre), (Fallos{.sueltos = 4}));
    const Muros todos = dibuja(torre, {enfrente, enfrente * 2 - centro}, 0.1, Lado::Eje);
    EXPECT_EQ(fallos(todos), (Fallos{.sueltos = 6}));
    EXPECT_EQ(todos.size(), torre.size() + 2);
}

TEST(Uniones, HabitacionCerrada) {
    Muros muros = dibuja({}, {{0, 0}, {4, 0}}, 0.25);
    for (const Line &trazo : {Line{{4, 0}, {4, 3}}, {{4, 3}, {0, 3}}, {{0, 3}, {0, 0}}})
        muros = dibuja(muros, trazo, 0.25);
    EXPECT_THAT(texto(muros), ElementsAre("0 0 4 0 / 0.25 0.25 3.75 0.25", "4 0 4 3 / 3.75 0.25 3.75 2.75",
                                          "4 3 0 3 / 3.75 2.75 0.25 2.75", "0 3 0 0 / 0.25 2.75 0.25 0.25"));
    EXPECT_THAT(
        texto(borra(muros, 3)), // the ends are square again
        ElementsAre("0 0 4 0 / 0 0.25 3.75 0.25", "4 0 4 3 / 3.75 0.25 3.75 2.75", "4 3 0 3 / 3.75 2.75 0 2.75"));
}

TEST(Uniones, EnTe) {
    const Muros recto{caras({{0, 1}, {10, 1}}, {{0, 0}, {10, 0}}, {1})};
    const auto cut = ElementsAre("0 1 4 1 / 0 0 4 0", testing::_, "5 1 10 1 / 4 0 10 0");
    EXPECT_THAT(texto(dibuja(recto, {{4, 9}, {4, 1}}, 1)), cut);
    EXPECT_THAT(texto(dibuja(recto, {{4, 9}, {4, 0}}, 1)), cut);                  // clicked on the far face
    EXPECT_THAT(texto(dibuja(recto, {{4.5, 0.3}, {4.5, 9}}, 1, Lado::Eje)), cut); // and between both
    EXPECT_THAT(texto(borra(dibuja(recto, {{4, 9}, {4, 1}}, 1), 1)), ElementsAre("0 1 10 1 / 0 0 10 0"));
    // Through one wall to the next: only that one is opened.
    const Muros dos = dibuja(recto, {{0, -4}, {10, -4}}, 1);
    EXPECT_THAT(texto(dibuja(dos, {{4, 20}, {4, -3}}, 1)),
                ElementsAre("0 1 10 1 / 0 0 10 0", "0 -4 4 -4 / 0 -3 4 -3", "4 20 4 -3 / 5 20 5 -3", testing::_));
}

// A wall that arrives where two others meet.
TEST(Uniones, JuntoAOtraUnion) {
    // At the corner itself: the second face opens the wall, the first one ends where the neighbour goes on.
    const Muros corner = dibuja(dibuja({}, {{10, 0}, {0, 0}}, 1, Lado::Derecha), {{0, 0}, {0, 10}}, 1, Lado::Derecha);
    EXPECT_THAT(texto(dibuja(corner, {{0, -10}, {0, 0}}, 1, Lado::Derecha)),
                ElementsAre("10 0 1 0 / 10 1 1 1", "0 0 0 10 / 1 1 1 10", "0 -10 0 0 / 1 -10 1 0"));
    // Beyond the end of the inner face: what is left of the outer one is a piece with nothing opposite.
    const Muros outside{caras({{0, 0}, {10, 0}}, {{0, 1}, {9, 1}}, {1}),
                        caras({{10, 0}, {10, 5}}, {{9, 1}, {9, 5}}, {3})};
    const Muros stub = dibuja(outside, {{9.6, -10}, {9.6, 0}}, 0.8);
    EXPECT_THAT(texto(stub), ElementsAre("0 0 8.8 0 / 0 1 9 1", "10 0 10 5 / 9 1 9 5", "9.6 -10 9.6 0 / 8.8 -10 8.8 0",
                                         "9.6 0 10 0 / 9 1 9 1"));
    EXPECT_EQ(texto(borra(stub, 2)), texto(outside));
    // Across the joint of two walls in line, and out of a corner, wider than the wall that it goes on from.
    const Muros inLine = dibuja(dibuja({}, {{0, 0}, {4, 0}}, 0.25), {{4, 0}, {8, 0}}, 0.25);
    EXPECT_THAT(texto(dibuja(inLine, {{4, -3}, {4, 0}}, 0.2, Lado::Eje)),
                ElementsAre("0 0 3.9 0 / 0 0.25 4 0.25", "4.1 0 8 0 / 4 0.25 8 0.25", "4.1 -3 4.1 0 / 3.9 -3 3.9 0"));
}

// A short lining in a corner keeps both faces: one lies on that of the wall.
TEST(Uniones, ForroEnUnRincon) {
    const Muros rincon = dibuja(dibuja({}, {{0, 0}, {6, 0}}, 0.25), {{0, 5}, {0, 0}}, 0.25);
    EXPECT_THAT(texto(dibuja(rincon, {{0.2, 0.4}, {0.7, 0.4}}, 0.15, Lado::Derecha)),
                testing::Contains("0.25 0.4 0.7 0.4 / 0.25 0.25 0.7 0.25"));
}

// Four walls to one point, of two thicknesses: without the last one the step between the others is where it was.
TEST(Uniones, Estrella) {
    for (const Lado lado : {Lado::Derecha, Lado::Eje}) {
        Muros tres;
        for (const auto &[trazo, grueso] :
             {std::pair{Line{{5, 5}, {5, 2}}, 0.25}, {{{5, 8}, {5, 5}}, 0.15}, {{{8, 5}, {5, 5}}, 0.15}})
            tres = dibuja(tres, trazo, grueso, lado);
        const Muros cuatro = dibuja(tres, {{5, 5}, {2, 5}}, 0.25, lado);
        EXPECT_EQ(fallos(cuatro).sueltos, 8);
        const auto visibles = [](Muros muros) {
            std::erase_if(muros, [](const Muro &m) { return Largo(m.caras[0]) + Largo(m.caras[1]) < cerca; });
            return texto(muros);
        };
        EXPECT_THAT(visibles(borra(cuatro, tres.size())), testing::UnorderedElementsAreArray(visibles(tres)));
    }
}

// At the jamb of an opening a wall ends; what lies beyond it is not touched.
TEST(Uniones, JuntoAUnHueco) {
    Muros recto{caras({{0, 0}, {4, 0}}, {{0, 0.25}, {4, 0.25}}, {1})};
    recto[0].cerrado = {false, true};
    EXPECT_THAT(texto(dibuja(recto, {{4, -3}, {4, 0}}, 0.1)),
                ElementsAre("0 0 3.9 0 / 0 0.25 4 0.25", "4 -3 4 0 / 3.9 -3 3.9 0", "4 0 4 0 / 4 0.25 4 0.25"));
    EXPECT_THAT(texto(dibuja(recto, {{3.95, -3}, {3.95, 0}}, 0.1, Lado::Derecha)), // partly before the opening
                ElementsAre("0 0 4 0 / 0 0.25 4 0.25", "3.95 -3 3.95 0 / 4.05 -3 4.05 0"));
}

// From free ends and corners, along faces and through them, at every angle: no face ends alone but at the new free end,
// and none crosses another. Taken away again, the wall leaves what was there.
TEST(Uniones, LimpiasEnTodoAngulo) {
    const Muros recto = dibuja({}, {{0, 0}, {4, 0}}, 0.25);
    const Muros ele = dibuja(recto, {{4, 0}, {4, 3}}, 0.15);
    const Muros te = dibuja(ele, {{2, 0.25}, {2, 3}}, 0.07);
    const Point centro{2, -3};
    const Muros curvo = dibuja({}, {polar(centro, 1, 4), polar(centro, 2.1, 4), centro, 4}, 0.25);
    const Muros cima = dibuja(curvo, {{2, 1}, {2, 3}}, 0.15);
    struct Caso {
        Muros antes;
        Point desde;
        double de, a; // degrees
    };
    const std::vector<Caso> casos{{recto, {4, 0}, -150, -10},
                                  {recto, {4, 0}, 10, 150},
                                  {recto, {1.5, 0.25}, 15, 165},
                                  {recto, {1.5, 0}, 20, 160},
                                  {ele, {4, 0.05}, -85, 75},
                                  {ele, {4, 1}, -75, 75},
                                  {ele, {3.2, 0.25}, 100, 165},
                                  {te, {2, 0}, 195, 345},
                                  {te, {1.93, 1}, 110, 190},
                                  {te, {2.9, 0.1}, 70, 110},
                                  {curvo, {2, 1}, 15, 165},
                                  {curvo, {2, 0.75}, 200, 340},
                                  {cima, polar(centro, 1.3, 4), 20, 100},
                                  {cima, {2, 0.75}, 200, 340}};
    const auto curva = [](Point desde, double rumbo, double radio) { // leaves in that direction, bends left, or right
        const Point medio = polar(desde, rumbo + pi / 2, radio), fin = polar(medio, rumbo - pi / 2 + 2 / radio, radio);
        return radio > 0 ? Cara(desde, fin, medio, radio) : Cara(fin, desde, medio, -radio);
    };
    for (const Caso &caso : casos)
        for (double degrees = caso.de; degrees <= caso.a; degrees += 5)
            for (const Lado lado : {Lado::Izquierda, Lado::Derecha})
                for (const int como : {0, 1, 2, 3}) {
                    const double rumbo = degrees * pi / 180;
                    Cara trazo{caso.desde, polar(caso.desde, rumbo, 2)};
                    if (como == 1) std::swap(trazo.start, trazo.end);
                    if (como > 1) trazo = curva(caso.desde, rumbo, como == 2 ? 4 : -4);
                    if (como > 1 && std::min(degrees - caso.de, caso.a - degrees) < 30)
                        continue; // bends back to the wall
                    const Muros muros = dibuja(caso.antes, trazo, 0.1, lado);
                    const Fallos before = fallos(caso.antes), after = fallos(muros);
                    const bool fromEnd = caso.antes.size() == 1 && caso.desde == Point{4, 0};
                    EXPECT_EQ(after.cruces + (como < 2 ? after.toques : 0), 0)
                        << caso.desde.x << ' ' << caso.desde.y << ' ' << degrees << " " << como << int(lado);
                    EXPECT_EQ(after.sueltos, before.sueltos + (fromEnd ? 0 : 2))
                        << caso.desde.x << ' ' << degrees << " " << como << int(lado);
                    if (fromEnd) continue; // how long the old wall was is a matter of the angle
                    EXPECT_EQ(texto(borra(muros, caso.antes.size())), texto(caso.antes))
                        << degrees << " " << como << int(lado);
                }
}

// The straight walls beside a corner curve stay as they were cut for it.
TEST(Uniones, SinSuCurva) {
    const Muros rectos =
        dibuja(dibuja({}, {{0, 0}, {4, 0}}, 0.15, Lado::Derecha), {{6, 2}, {6, 5}}, 0.15, Lado::Derecha);
    const Muros curva = dibuja(rectos, {{4, -0.15}, {6.15, 2}, {4, 2}, 2.15}, 0.15);
    EXPECT_EQ(fallos(curva).sueltos, 4);
    EXPECT_EQ(texto(borra(curva, 2)), texto(rectos));
}
