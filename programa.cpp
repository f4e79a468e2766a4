// Puts the subsystems together. Each has one line here.
#include "programa.h"

#include "arranque.h"
#include "registro.h"
#include "registro_muros.h"
#include "registro_ordenes.h"

int Varko(const QString &dibujo) {
    Registro registro;
    registraShell(registro);
    registraMuros(registro);
    registraOrdenes(registro);
    return Arranca(registro, dibujo);
}
