/*
 * Ties the print command to Imprime, which handles undo itself.
 */
#include "registro_impresion.h"

#include "comandos.h"
#include "registro.h"
#include "ventana/impresion.h"

void RegistraImpresion(Registro &registro) {
    registro.orden(comando::Imprime, Imprime, {.deshace = false});
}
