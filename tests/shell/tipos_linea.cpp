// The samples of line types.
#include "propiedades/tipos_linea.h"

#include <QImage>
#include <QPixmap>
#include <QWidget>
#include <gtest/gtest.h>

using namespace engine;

// A drawing in millimetres makes all its strokes a thousand times as long.
TEST(Linetypes, AreRecognisedInDrawingsOfAnyUnit) {
    Document document;
    document.add(Linetype{.name = "HIDDEN", .elements = {{.length = 0.3}, {.length = -0.15}}});
    const QWidget list;
    const LinetypeCode hidden = TiposLinea(document).back().codigo;
    const QImage inMetres = MuestraTipoLinea(document, hidden, list).toImage();
    EXPECT_NE(inMetres, MuestraTipoLinea(document, linetypeContinuous, list).toImage());
    document.changeSettings([](Settings &values) { values.linetypeScale = 1000; });
    EXPECT_EQ(inMetres, MuestraTipoLinea(document, hidden, list).toImage());
}
