/*
 * Hands one registro to the registration function of each tool in the folder, grouped as in
 * ordenes_anotacion.h, so that a single call brings them all in.
 */
#include "registro_anotacion.h"

#include "ordenes_anotacion.h"

void RegistraAnotacion(Registro &registro) {
    RegistraTextos(registro);

    RegistraInsercionBloques(registro);
    RegistraDefinicionBloques(registro);
    RegistraCaracteristicasBloques(registro);
    RegistraBloqueUnico(registro);

    RegistraEstilosTexto(registro);
    RegistraEstilosCota(registro);
    RegistraTextoCota(registro);
    RegistraPaleta(registro);

    RegistraGestorCapas(registro);
    RegistraCapasEnteras(registro);
    RegistraDistribucionEnCapas(registro);

    RegistraLimpia(registro);
    RegistraUtilidadesAnotacion(registro);

    RegistraTramas(registro);
}
