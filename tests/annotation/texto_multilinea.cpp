// The window for texts of several lines.
#include "textos/texto_multilinea.h"
#include "windows_1252.h"

#include <QAction>
#include <QPlainTextEdit>
#include <QTemporaryFile>
#include <gtest/gtest.h>

TEST(TextoMultilinea, AcceptsTheDialogBesideIt) {
    QDialog coloca;
    coloca.show();
    TFmemo memo(coloca);
    memo.muestra("Arial");
    for (const bool antiguo : {false, true}) {
        QTemporaryFile fichero;
        ASSERT_TRUE(fichero.open());
        const QString texto = "Salón\r\ncocina";
        fichero.write(antiguo ? AWindows1252(texto) : texto.toUtf8());
        fichero.close();
        memo.abre(fichero.fileName());
        EXPECT_EQ(memo.lineas(), QStringList({"Salón", "cocina"}));
    }
    for (int i = 0; i < 2; ++i)
        memo.findChild<QAction *>("Aumentar")->trigger();
    EXPECT_EQ(memo.findChild<QPlainTextEdit *>("Memo1")->font().pixelSize(), 17);

    memo.reject();
    EXPECT_TRUE(coloca.isVisible());
    memo.muestra("Arial");
    EXPECT_EQ(memo.lineas().size(), 2);
    memo.accept();
    EXPECT_EQ(coloca.result(), QDialog::Accepted);
    EXPECT_FALSE(coloca.isVisible());
}
