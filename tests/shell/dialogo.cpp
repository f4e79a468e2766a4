// What every dialog of the program has in common.
#include "dialogo.h"

#include <QDialog>
#include <QLineEdit>
#include <gtest/gtest.h>

// A form's widths are drawn for small letters; what holds a text has to hold it in larger ones too.
TEST(Dialog, GrowsWithTheDesktopsLetters) {
    QDialog dialog;
    QLineEdit field(&dialog);
    QFont font = dialog.font();
    font.setPixelSize(24);
    dialog.setFont(font);
    field.setMaximumWidth(60);
    dialog.resize(200, 100);
    PreparaDialogo(dialog);
    EXPECT_EQ(field.maximumWidth(), 120);
    EXPECT_EQ(dialog.width(), 400);
}
