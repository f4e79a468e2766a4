// Undo and redo. Some commands take back their own last step; for others the drawing's journal does it.
#include "deshacer.h"

#include "comandos.h"
#include "registro.h"
#include "repeticion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

namespace {

void deshace(TForm1 &dibujo, bool rehacer) {
    switch (FIni->ejecutor.deshacer()) {
    case Rasgos::Vista:
        if (!rehacer) dibujo.MotorDibujo->type("UNDO");
        break;
    case Rasgos::Propio:
        dibujo.pideDeshacer(rehacer);
        break;
    case Rasgos::Dibujo:
        if (dibujo.documento().stepBegun()) break; // it waits for its last answer
        OlvidaDesplazamiento();
        rehacer ? dibujo.documento().redo() : dibujo.documento().undo();
        break;
    case Rasgos::Ninguno:
        break;
    }
}

// The tools are grey when there is nothing to take back; what runs may have steps of its own.
void muestra() {
    const TForm1 *dibujo = FIni->dibujoActivo();
    const bool enMarcha = FIni->ejecutor.enMarcha();
    FIni->permite("AccDeshacer", dibujo && (enMarcha || dibujo->documento().canUndo()));
    FIni->permite("AccRehacer", dibujo && (enMarcha || dibujo->documento().canRedo()));
}

} // namespace

PreguntaTrasDeshacer::PreguntaTrasDeshacer(const TForm1 &dibujo) {
    QObject::connect(&dibujo, &TForm1::deshecho, &oyente, [&dibujo] { dibujo.MotorDibujo->interrupt(); });
}

void RegistraDeshacer(Registro &registro) {
    registro.dibujoActivado += [](TForm1 &) { muestra(); };
    registro.dibujoCreado += [](TForm1 &dibujo) {
        QObject::connect(&dibujo, &TForm1::cambiada, &dibujo, muestra);
        QObject::connect(&FIni->ejecutor, &Ejecutor::empieza, &dibujo, muestra);
        QObject::connect(&FIni->ejecutor, &Ejecutor::termina, &dibujo, muestra, Qt::QueuedConnection);
    };
    registro.orden(comando::Deshace, [](TForm1 &dibujo) { deshace(dibujo, false); }, {.modo = Rasgos::Directo});
    registro.orden(comando::Rehace, [](TForm1 &dibujo) { deshace(dibujo, true); }, {.modo = Rasgos::Directo});
}
