// CURVAP: one smooth curve through points. C closes it, and an undo takes its last point back.
#include "comandos.h"
#include "ordenes.h"
#include "registro.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"
#include "view/tools.h"

void RegistraCurvaPuntos(Registro &registro) {
    registro.orden(comando::CurvaPuntos, [](TForm1 &dibujo) {
        const SinOrto libre(dibujo.documento()); // from point to point in line it would be no curve
        engine::tools::curve(*dibujo.MotorDibujo, textos::DelPunto, textos::AlPunto);
    });
    const auto cierra = [](TForm1 &dibujo, const QString &texto) {
        return texto.toUpper() == "C" && dibujo.MotorDibujo->type("CLOSE");
    };
    registro.opcion(comando::CurvaPuntos, cierra, textos::FormaCerrar);
}
