// Commands, tool names, and the interface in another language.
#include "textos.h"
#include "comandos.h"
#include "traduccion.h"

#include <QComboBox>
#include <QListWidget>
#include <QPushButton>
#include <QTemporaryDir>
#include <gtest/gtest.h>
#include <set>

TEST(Comandos, AreFoundByKeywordAndAlias) {
    EXPECT_EQ(ComandoConClave("linea"), comando::Linea);
    EXPECT_EQ(ComandoConClave("li"), comando::Linea);
    EXPECT_EQ(ComandoConClave("MU"), comando::Muro);
    EXPECT_EQ(ComandoConClave("señal"), comando::Segnal);
    EXPECT_EQ(ComandoConClave("SELECPOL"), comando::SeleccionaPoligono);
    EXPECT_EQ(ComandoConClave("NADA"), 0);
    EXPECT_EQ(ComandoConClave(""), 0) << "an empty line is no command, though some have no keyword";
}

TEST(Comandos, NoWordMeansTwo) {
    std::set<QString> words;
    std::set<int> tags;
    for (const Comando &c : TablaComandos()) {
        EXPECT_TRUE(tags.insert(c.etiqueta).second) << c.etiqueta;
        for (const QStringView word : {c.clave, c.alias})
            EXPECT_TRUE(word.isEmpty() || words.insert(word.toString()).second) << qPrintable(word.toString());
    }
}

TEST(Herramientas, HaveAPlaceInTheHelp) {
    for (const auto &[tool, place] : {std::pair{"", "1"},
                                      {"Ratón", "1"},
                                      {"Línea", "16"},
                                      {"Altura fija", "131"},
                                      {"Escala de tipo de línea", "Escala de tipo de línea"}}) // the manual names it so
        EXPECT_EQ(LugarAyuda(tool), place);
}

class Idioma : public testing::Test {
protected:
    void SetUp() override {
        QFile file(folder.filePath("Formularios.txt"));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write("[Strings]\r\naceptar=OK\r\nDel punto:=\"From point: "
                   "\"\r\nDirecci\xF3n:=Direction\r\nRojo=Red\r\nCapa=\r\n");
        file.close();
        ASSERT_TRUE(CargaIdioma(file.fileName()));
    }
    void TearDown() override { CargaIdioma({}); }
    QTemporaryDir folder;
};

TEST_F(Idioma, TranslatesTexts) {
    EXPECT_EQ(QString(textos::DelPunto), "From point: ");
    EXPECT_EQ(QString(Texto(u"Dirección: ")), "Direction");
    EXPECT_EQ(QString(Texto(u"Rojo")), "Red");
    EXPECT_EQ(QString(Texto(u"Capa")), "") << "a translation that is there but empty";
    EXPECT_EQ(QString(textos::DistanciaErronea), "Distancia erronea") << "none in the file";
    CargaIdioma(folder.filePath("none.txt"));
    EXPECT_FALSE(Traducido());
    EXPECT_EQ(QString(textos::DelPunto), "Del punto: ");
}

TEST_F(Idioma, TranslatesWindowsButNotTheUsersNames) {
    QWidget window;
    window.setWindowTitle("Rojo");
    QPushButton button("&Aceptar", &window);
    button.setToolTip("Rojo");
    QComboBox colours(&window);
    colours.addItems({"Rojo", "Verde"});
    QListWidget groups(&window), list(&window);
    groups.setObjectName("ListaGrupos");
    groups.addItem("Rojo");
    list.addItem("Rojo");
    TraduceFormulario(&window);
    EXPECT_EQ(window.windowTitle(), "Red");
    EXPECT_EQ(button.text(), "OK");
    EXPECT_EQ(button.toolTip(), "OK");
    EXPECT_EQ(colours.itemText(0), "Red");
    EXPECT_EQ(colours.itemText(1), "Verde");
    EXPECT_EQ(groups.item(0)->text(), "Rojo");
    EXPECT_EQ(list.item(0)->text(), "Red");
}
