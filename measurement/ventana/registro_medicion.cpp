#include "registro_medicion.h"

#include "barra_medicion.h"

void RegistraMedicion(Registro &registro) {
    RegistraBarraMedicion(registro);
}
