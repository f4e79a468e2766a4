#include "registro_carpinteria.h"

#include "al_abrir.h"
#include "registro.h"
#include "ventana_dibujo.h"

void RegistraCarpinteria(Registro &registro) {
    registro.dibujoAbierto += [](TForm1 &dibujo) { ActualizaBloquesCarpinteria(dibujo.documento()); };
}
