// Puts the small dialogs into the program.
#include "ayudas_dibujo.h"

#include "comandos.h"
#include "registro.h"

void RegistraAyudasDibujo(Registro &registro) {
    registro.accion("Aproximaciones", EditaAproximaciones, {.modo = Rasgos::Directo});
    registro.orden(comando::Rejilla, EditaRejilla);
    registro.orden(comando::ModoPunto, EditaModoPunto);
    registro.accion("TBItem129", EditaAlias, {.modo = Rasgos::Directo});
}
