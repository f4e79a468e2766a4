// Puts the subsystems together. Each has one line here.
#include "programa.h"

#include "arranque.h"
#include "registro.h"

int Varko(const QString &dibujo) {
    Registro registro;
    registraShell(registro);
    return Arranca(registro, dibujo);
}
