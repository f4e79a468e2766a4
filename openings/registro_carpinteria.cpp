/*
 * Hooks the joinery code into the registry: the command that opens it, what happens to elements
 * activated or captured, and what a newly opened drawing goes through, ending with the schedule's
 * own registration.
 */
#include "registro_carpinteria.h"

#include "al_abrir.h"
#include "comandos.h"
#include "ordenes_carpinteria.h"
#include "registro.h"
#include "schedule/memoria.h"
#include "ventana_dibujo.h"

void RegistraCarpinteria(Registro &registro) {
    registro.orden(comando::Carpinteria, AbreCarpinterias, {.marcasAtraen = false});
    registro.elementosActivados += DejaDeColocarApagadas;
    registro.propiedadesCaptadas += [](TForm1 &dibujo, engine::Id id) { CaptaCarpinteria(dibujo.documento(), id); };
    registro.dibujaOtro([](TForm1 &dibujo, engine::Id id) {
        if (!CaptaCarpinteria(dibujo.documento(), id)) return false;
        dibujo.boton(comando::Carpinteria);
        return true;
    });
    registro.dibujoAbierto += [](TForm1 &dibujo) {
        // Temporary blocks go before the joinery blocks are brought up to date.
        QuitaBloquesTemporales(dibujo.documento());
        ActualizaBloquesCarpinteria(dibujo.documento());
    };
    RegistraMemoria(registro);
}
