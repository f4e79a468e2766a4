// Varko: a CAD program for architects and builders.
#include "aplicacion.h"
#include "programa.h"

int main(int argc, char **argv) {
    const Aplicacion aplicacion(argc, argv);
    return Varko(QApplication::arguments().value(1));
}
