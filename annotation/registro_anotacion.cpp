#include "registro_anotacion.h"

#include "ordenes_anotacion.h"

void RegistraAnotacion(Registro &registro) {
    RegistraTextos(registro);

    RegistraDistribucionEnCapas(registro);

    RegistraLimpia(registro);
    RegistraUtilidadesAnotacion(registro);
}
