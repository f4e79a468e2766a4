// Varko: a CAD program for architects and builders.
#include "programa.h"

#include <QApplication>

int main(int argc, char **argv) {
    const QApplication aplicacion(argc, argv);
    return Varko(QApplication::arguments().value(1));
}
