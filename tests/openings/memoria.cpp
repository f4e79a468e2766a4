// The joinery schedule: rows, codes, files, and the sheet.
#include "schedule/alturas.h"
#include "schedule/alzados.h"
#include "schedule/ficheros_memoria.h"
#include "schedule/lamina.h"
#include "schedule/recuento.h"

#include "caras_muro.h"

#include <QTemporaryDir>
#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;

namespace {

// Turns block names into rows of a schedule, adds equal openings together, and takes the rows
// through files, elevations, the sheet and the labels in a drawing. SacaDatos reads a name with
// its colour and mirroring, and IncorporaDatos either raises the count of an equal row or appends
// one with a new number. The later tests start from rows made this way or filled in by hand. The
// key in a row is what ties it to its opening, and elevations are drawn from it.
void suma(Filas &filas, const char *bloque, bool espejo = false, Color color = 0) {
    IncorporaDatos(filas, SacaDatos(bloque, color, espejo, {}));
}

// A blank field still takes its place between the spaces, which is why a row without a height
// shows a run of them.
std::vector<std::string> texto(const Filas &filas) {
    std::vector<std::string> lineas;
    for (const Fila &f : filas)
        lineas.push_back(QStringList{f.modelo, f.tipo, f.largo, f.alto, f.unidades, f.mano.trimmed()}
                             .join(' ')
                             .trimmed()
                             .toStdString());
    return lineas;
}

} // namespace

TEST(Memoria, CuentaAberturasIguales) {
    Filas filas;
    for (const char *ventana : {"VARKO_VE_11_1200_2_50_20_250", "VARKO_VE_11_1200_2_50_20_70"}) // walls differ
        suma(filas, ventana);
    // The mirrored door is a right hand one with a row of its own. The two others are counted
    // together.
    for (const bool espejo : {false, true, false})
        suma(filas, "VARKO_PU_11_70_30_725_90", espejo);
    // The same door in another colour is not the same row.
    suma(filas, "VARKO_PU_11_70_30_725_90", false, 3);
    // Neither name gives a leaf width, so the length is "--". The names differ, and so they stay
    // two rows.
    suma(filas, "VARKO_PU_HUECO");
    suma(filas, "VARKO_PU_rota");
    suma(filas, "VARKO_AR_20_400_3_50_45");
    suma(filas, "VARKO_CU_REJA");
    suma(filas, "VARKO_CU_REJA");
    // Numbers were given on arrival, so sorting only brings the kinds into order: doors, windows,
    // cupboards, the rest.
    OrdenaValores(filas);
    EXPECT_THAT(texto(filas),
                ElementsAre("P01i Puerta 0.725 2.030 2 I", "P02d Puerta 0.725 2.030 1 D", "P03i Puerta 0.725 2.030 1 I",
                            "P04 Puerta -- 2.030 1", "P05 Puerta -- 2.030 1", "V01 Ventana 1.200 1.200 2",
                            "A01d Armario 1.335 2.500 1 D", "CU01 Carpintería --   2"));
    EXPECT_EQ(filas[1].descripcion, "Puerta: 1 hoja de 0.725 m. / Mano derecha");

    filas.erase(filas.begin()); // its number stays free, the next one is not given twice
    suma(filas, "VARKO_PU_11_70_30_800_90");
    // Four doors are left, but the highest number is P05, so the next is 6 and not the count plus
    // one.
    EXPECT_EQ(filas.back().modelo, "P06i");
    filas.back().descripcion = "De roble"; // what the user changes is another row from then on
    suma(filas, "VARKO_PU_11_70_30_800_90");
    EXPECT_EQ(filas.back().modelo, "P07i");
}

TEST(Memoria, OrdenaPorModelo) {
    Filas filas;
    for (const char *modelo : {"P1x", "P10", "P02i", "P02", "P02d"})
        filas.push_back({.tipo = "Puerta", .modelo = modelo, .clave = "VARKO_PU_HUECO"});
    filas.push_back({.modelo = "P01"}); // a blank row of a file
    // Sorting also drops the blank row, so P01 is missing below. P1x comes last although its
    // number is less than 2.
    OrdenaValores(filas);
    std::vector<QString> modelos;
    for (const Fila &fila : filas)
        modelos.push_back(fila.modelo);
    EXPECT_THAT(modelos, ElementsAre("P02", "P02d", "P02i", "P10", "P1x"));
}

TEST(Memoria, VuelveDeSuFichero) {
    QTemporaryDir carpeta;
    const QString ruta = carpeta.filePath("prueba.MEM");
    Filas filas;
    // The name has a letter outside ASCII, which must survive the writing and reading.
    suma(filas, "VARKO_CU_PEÑA");
    suma(filas, "VARKO_VE_11_1200_2_50_20_250");
    ASSERT_TRUE(GuardaFilas(ruta, filas));
    EXPECT_EQ(LeeFilas(ruta), filas);
    // One line for the count and ten for each of the two rows.
    EXPECT_EQ(LeeLineas(ruta)->size(), 21);

    // Older files have the sizes in the unit of the plan. The user may have typed another length.
    for (const char *clave : {"VARKO_PU_11_7000_3000_62500_90", "VARKO_PU_11_70000_30000_625000_90"})
        for (const char *largo : {"0.625", "0.700", "1.200"}) {
            // The first key is 100 times too large and the second 1000 times: 62500 / 100 and
            // 625000 / 1000 are both 625. The angle of 90 has no unit and stays. A typed length of
            // 1.200 fits neither, so it must not spoil the result.
            GuardaLineas(ruta, {"1", "Puerta", "P01", "", "", largo, "2.03", "1", "Auto", "", clave});
            EXPECT_EQ(LeeFilas(ruta)->front().clave, "VARKO_PU_11_70_30_625_90") << clave << largo;
        }

    // The count cannot be relied on for the number of rows. Reading stops where the lines end and
    // keeps the row that was cut short.
    GuardaLineas(ruta, {"999999999", "Puerta", "P01"}); // less than it says
    EXPECT_EQ(LeeFilas(ruta)->size(), 1u);
    // An empty file, one that does not start with a number and one with a negative count are
    // refused as a whole, and so is a file that does not exist.
    for (const QStringList &otro : {QStringList(), {"Lista de la compra", "Pan"}, {"-3"}}) {
        GuardaLineas(ruta, otro);
        EXPECT_FALSE(LeeFilas(ruta));
    }
    EXPECT_FALSE(LeeFilas(carpeta.filePath("nada.MEM")));
}

TEST(Memoria, RecuerdaLosAlzadosElegidos) {
    Filas filas{{.color = "3", .bloque = "reja.dwg", .clave = "VARKO_CU_REJA"}};
    Preferencias elegidos;
    // Remembering the same choice twice must not add a second entry.
    for (int vez = 0; vez < 2; ++vez)
        Recuerda(elegidos, filas, false);
    EXPECT_EQ(elegidos.size(), 1u);
    filas[0].bloque = "otra.dwg";
    Recuerda(elegidos, filas, true); // while they are applied, the first choice stays
    EXPECT_EQ(BuscaPrefer(elegidos, filas[0]), "reja.dwg");
    Recuerda(elegidos, filas, false);
    EXPECT_EQ(BuscaPrefer(elegidos, filas[0]), "otra.dwg");
    // Colour is part of what is looked up, and without an entry for it the answer is "Auto".
    filas[0].color = "4";
    EXPECT_EQ(BuscaPrefer(elegidos, filas[0]), "Auto");
    // The sizes are 100 times those of the row's key, 120000 for 1200 and 25000 for 250, and must
    // still be found as the same window.
    elegidos.push_back({"VARKO_VE_11_120000_2_5000_2000_25000", "4", "de un plano en centimetros.dwg"});
    filas[0].clave = "VARKO_VE_11_1200_2_50_20_250";
    EXPECT_EQ(BuscaPrefer(elegidos, filas[0]), elegidos.back().bloque);
}

TEST(Memoria, Alzados) {
    const auto dibujo = [](const char *bloque, const char *mano, Alzado alzado, bool maletero = false) {
        std::vector<std::string> figuras;
        const auto pon = [&](std::initializer_list<double> numeros) {
            QStringList partes;
            for (const double n : numeros)
                partes += QString::number(std::round(n * 1e4) / 1e4 + 0.0);
            figuras.push_back(partes.join(' ').toStdString());
        };
        Alturas alturas;
        alturas.maletero = maletero;
        for (const Entity &e : FigurasAlzado(alzado, {.mano = mano, .clave = bloque}, alturas)) {
            // Lines give four numbers and circles only their centre, two. Other kinds are left out
            // of the list, and so out of the sizes checked below.
            if (const auto *l = e.as<Line>()) pon({l->start.x, l->start.y, l->end.x, l->end.y});
            if (const auto *c = e.as<Circle>()) pon({c->centre.x, c->centre.y});
        }
        return figuras;
    };
    // The leaf runs from x -0.4 to 0.4 with 0.05 of frame outside it. With the frame on top the
    // height is 2.05, centred on 0, so it goes from -1.025 to 1.025 and the leaf ends at 0.975.
    const auto puerta = dibujo("VARKO_PU_11_70_50_800_90", "D", {{0, 0}, 0.8, 2});
    EXPECT_EQ(puerta.size(), 8u);
    EXPECT_THAT(puerta, testing::IsSupersetOf({"-0.45 -1.025 -0.45 1.025", "-0.4 0.975 0.4 0.975", "-0.35 0.025"}));
    // The leaves meet at -0.625 + 0.75 = 0.125, with a circle 0.05 to each side.
    const auto doble = dibujo("VARKO_PU_21_70_50_750_90_500_90", "I", {{0, 0}, 1.25, 2});
    EXPECT_THAT(doble, testing::IsSupersetOf({"0.125 -1.025 0.125 0.975", "0.075 0.025", "0.175 0.025"}));

    const auto ventana = dibujo("VARKO_VE_11_1200_2_50_50_250", "", {{0, 0}, 1.2, 1});
    // Two leaves add nine figures to the eight of a window without any, among them the line at x 0
    // where they meet.
    EXPECT_EQ(ventana.size(), 17u);
    EXPECT_THAT(ventana, testing::IsSupersetOf({"-0.51 -0.41 -0.51 0.41", "0 -0.45 0 0.45", "0.51 0.41 0.51 -0.41"}));
    EXPECT_EQ(dibujo("VARKO_VE_11_1200_0_50_50_250", "", {{0, 0}, 1.2, 1}).size(), 8u);

    // The point is the centre: 1.8 x 2.5 round (10, 20) runs from 9.1 to 10.9 and from 18.75 to
    // 21.25. The first leaf ends at 9.1 + 0.02 + 0.58 = 9.7.
    const Alzado armario{{10, 20}, 1.8, 2.5};
    const auto abatible = dibujo("VARKO_AR_20_580_3_50_20", "I", armario);
    EXPECT_EQ(abatible.size(), 16u);
    EXPECT_THAT(abatible, testing::IsSupersetOf(
                              {"9.1 18.75 9.1 21.25", "9.7 18.77 9.7 21.23", "9.6 19.8", "9.8 19.8", "10.4 19.8"}));
    // The upper compartment cuts each leaf in two, with 0.02 between them from 20.8 to 20.82.
    const auto maletero = dibujo("VARKO_AR_20_580_3_50_20", "I", armario, true);
    EXPECT_EQ(maletero.size(), 28u);
    EXPECT_THAT(maletero, testing::IsSupersetOf({"9.12 18.77 9.12 20.8", "9.12 20.82 9.12 21.23", "10.35 21.025"}));
    // This kind shares the clear width evenly instead of using the 0.58 of the key: (1.8 - 0.04) /
    // 3 = 0.5867, so the first joint is at 9.12 + 0.5867.
    EXPECT_THAT(dibujo("VARKO_AR_11_580_3_50_20", "", armario), testing::Contains("9.7067 18.77 9.7067 21.23"));
}

TEST(Memoria, ReparteLaLamina) {
    Filas filas;
    for (const char *largo : {"0.800", "5.000", "0.800"})
        filas.push_back({.largo = largo, .alto = "2.030", .clave = "VARKO_PU_HUECO"});
    filas.push_back({.largo = "1.800", .alto = "3.000", .clave = "VARKO_AR_20_580_3_50_20"});
    const std::vector<Celda> celdas = RepartidaEnLamina(filas, 100); // in centimetres
    std::vector<Point> esquinas;
    for (const Celda &celda : celdas)
        esquinas.push_back(celda.esquina);
    // Cells are 100 apart, a metre in this unit: 480 + 100 puts the second row at 580, and 500 +
    // 100 puts the next cell at 600. A door of 0.8 m still gets a cell 600 wide, so the last one
    // starts at 1300.
    EXPECT_THAT(esquinas, ElementsAre(Point{0, 0}, Point{0, 580}, Point{600, 580}, Point{1300, 580}));
    EXPECT_EQ(celdas[0].alto, 480);
    EXPECT_EQ(celdas[2].ancho, 600);
}

TEST(Memoria, RotulaJuntoALaAbertura) {
    Document documento;
    const Id a = documento.add(Line{{1, 0}, {1, 0.25}}), b = documento.add(Line{{1.785, 0}, {1.785, 0.25}});
    // The label finds the gap through this link between the jambs, and is centred at (1 + 1.785) /
    // 2 = 1.3925.
    EnlazaMochetas(documento, a, b);
    const BlockId puerta =
        documento.defineBlock("VARKO_PU_11_70_30_725_90", {}, {Entity{.shape = Line{{0, 0}, {1, 0}}}});
    documento.add(Insert{puerta, {1, 0}});
    documento.add(Insert{puerta, {5, 5}}); // in no wall
    const LayerId apagada = documento.add(Layer{.name = "apagada", .frozen = true});
    // An insert on a frozen layer is neither counted nor labelled, hence 2 units and two labels.
    documento.add(Entity{.layer = apagada, .shape = Insert{puerta, {9, 9}}});

    Filas filas;
    SumaElementos(documento, {}, 0, filas, {}, {});
    EXPECT_THAT(texto(filas), ElementsAre("P01i Puerta 0.725 2.030 2 I"));
    const auto rotulos = documento.all({.kinds = {Kind::Text}});
    ASSERT_EQ(rotulos.size(), 2u);
    const Text &junto = *documento[rotulos[0]].as<Text>();
    EXPECT_EQ(junto.string, "P01i");
    EXPECT_NEAR(junto.position.x, 1.3925, 1e-9);
    // The wall ends at 0.25, and the text keeps 0.1 off it.
    EXPECT_NEAR(documento.box(documento[rotulos[0]]).min.y, 0.35, 0.01); // clear of the wall
    EXPECT_EQ(documento[rotulos[1]].as<Text>()->position, (Point{5, 5}));
    documento.undo(); // takes one of them back
    EXPECT_EQ(documento.all({.kinds = {Kind::Text}}).size(), 1u);

    // Beside a wall that runs across its text, the label keeps half its width off.
    SumaElementos(documento, {}, pi / 2, filas, {}, {}); // and counts again
    EXPECT_THAT(texto(filas), ElementsAre("P01i Puerta 0.725 2.030 4 I"));
    const auto otra = documento.all({.kinds = {Kind::Text}});
    // One label was left after the undo and this count adds two.
    ASSERT_EQ(otra.size(), 3u);
    EXPECT_NEAR(documento.box(documento[otra[1]]).min.y, 0.35, 0.01);
}
