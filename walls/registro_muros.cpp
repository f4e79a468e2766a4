/*
 * Hands the wall tools to a registry, one order directly and the rest through the registration
 * function each tool brings.
 */
#include "registro_muros.h"

#include "comandos.h"
#include "herramientas_muros.h"
#include "muro_recto.h"
#include "registro.h"

void RegistraMuros(Registro &registro) {
    registro.orden(comando::Muro, DibujaMuro);
    RegistraMuroCurvo(registro);
    RegistraMuroParalelo(registro);
    RegistraCruce(registro);
    RegistraLineasAParticion(registro);
    RegistraDivide(registro);
}
