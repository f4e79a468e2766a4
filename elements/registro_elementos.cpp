/*
 * Passes the same registry to each group of commands in turn.
 */
#include "registro_elementos.h"

#include "ordenes_elementos.h"

void RegistraElementos(Registro &registro) {
    RegistraPilares(registro);
    RegistraCamaras(registro);
    RegistraEscaleras(registro);
    RegistraReparto(registro);
}
