#include "registro_muros.h"

#include "comandos.h"
#include "muro_recto.h"
#include "registro.h"

void RegistraMuros(Registro &registro) {
    registro.orden(comando::Muro, DibujaMuro);
}
