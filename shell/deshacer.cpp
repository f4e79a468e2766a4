// Undo and redo. Some commands take back their own last step; for others the drawing's journal does it.
#include "deshacer.h"

#include "comandos.h"
#include "registro.h"
#include "repeticion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

namespace {

void deshace(TForm1 &ventana, bool rehacer) {
    switch (FIni->ejecutor.rasgos().deshacer) {
    case Rasgos::Vista:
        if (!rehacer) ventana.MotorDibujo->type("UNDO");
        break;
    case Rasgos::Propio:
        ventana.pideDeshacer(rehacer);
        break;
    case Rasgos::Dibujo:
        OlvidaDesplazamiento();
        rehacer ? ventana.documento().redo() : ventana.documento().undo();
        break;
    case Rasgos::Ninguno:
        break;
    }
}

} // namespace

PreguntaTrasDeshacer::PreguntaTrasDeshacer(const TForm1 &ventana) {
    QObject::connect(&ventana, &TForm1::deshecho, &oyente, [&ventana] { ventana.MotorDibujo->interrupt(); });
}

void registraDeshacer(Registro &registro) {
    registro.orden(comando::Deshace, [](TForm1 &ventana) { deshace(ventana, false); }, {.modo = Rasgos::Directo});
    registro.orden(comando::Rehace, [](TForm1 &ventana) { deshace(ventana, true); }, {.modo = Rasgos::Directo});
}
