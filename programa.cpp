// Puts the subsystems together. Each has one line here.
#include "programa.h"

#include "arranque.h"
#include "registro.h"

#include <QApplication>

int Varko(int argc, char **argv) {
    QApplication aplicacion(argc, argv);
    Registro registro;
    registraShell(registro);
    return Arranca(registro, QApplication::arguments().value(1));
}
