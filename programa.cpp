// Puts the subsystems together. Each has one line here.
#include "programa.h"

#include "arranque.h"
#include "ordenes.h"
#include "registro.h"
#include "registro_anotacion.h"
#include "registro_carpinteria.h"
#include "registro_elementos.h"
#include "registro_impresion.h"
#include "registro_medicion.h"
#include "registro_muros.h"
#include "registro_ordenes.h"
#include "registro_vkd.h"

void RegistraSubsistemas(Registro &registro) {
    RegistraShell(registro);
    RegistraMuros(registro);
    RegistraCarpinteria(registro);
    RegistraOrdenes(registro);
    RegistraAnotacion(registro);
    RegistraElementos(registro);
    RegistraMedicion(registro);
    RegistraVKD(registro);
    RegistraImpresion(registro);
    RegistraEdicion(registro); // last: starts the tool that draws what no other knows how to edit
}

int Varko(const QString &ruta) {
    Registro registro;
    RegistraSubsistemas(registro);
    return Arranca(registro, ruta);
}
