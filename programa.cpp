// Puts the subsystems together. Each has one line here.
#include "programa.h"

#include "arranque.h"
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
    registraShell(registro);
    registraMuros(registro);
    registraCarpinteria(registro);
    registraOrdenes(registro);
    registraAnotacion(registro);
    registraElementos(registro);
    registraMedicion(registro);
    registraVKD(registro);
    registraImpresion(registro);
}

int Varko(const QString &dibujo) {
    Registro registro;
    RegistraSubsistemas(registro);
    return Arranca(registro, dibujo);
}
