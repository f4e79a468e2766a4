// Puts the subsystems together. Each has one line here.
#include "programa.h"

#include "arranque.h"
#include "registro.h"
#include "registro_muros.h"
#include "registro_ordenes.h"

void RegistraSubsistemas(Registro &registro) {
    registraShell(registro);
    registraMuros(registro);
    registraOrdenes(registro);
}

int Varko(const QString &dibujo) {
    Registro registro;
    RegistraSubsistemas(registro);
    return Arranca(registro, dibujo);
}
