/*
 * Passes the caller's Registro by reference through eight registration functions, one after
 * another; a new group joins with a further call here.
 */
#include "registro_medicion.h"

#include "barra_medicion.h"
#include "ficheros_proyecto.h"
#include "ordenes_toma.h"

void RegistraMedicion(Registro &registro) {
    RegistraBarraMedicion(registro);
    RegistraFicherosProyecto(registro);
    RegistraSuperficie(registro);
    RegistraMideRecinto(registro);
    RegistraAsignaReferencias(registro);
    RegistraSeleccionaAtributos(registro);
    RegistraMideObjetos(registro);
    RegistraMideParticiones(registro);
}
