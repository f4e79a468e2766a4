// Undo and redo. What the user has told a command goes first; where nothing of it is pending, the drawing's last step.
#include "deshacer.h"

#include "comandos.h"
#include "registro.h"
#include "repeticion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QLineEdit>

namespace {

void deshace(TForm1 &dibujo, bool rehacer) {
    QLineEdit &linea = FIni->lineaComando();
    if (!rehacer && !linea.text().isEmpty()) return linea.clear(); // what is just being typed comes last
    engine::DrawingView &vista = *dibujo.MotorDibujo;
    const Rasgos rasgos = FIni->ejecutor.rasgos();
    if (!rasgos.deshace) return;
    if (rehacer ? vista.redoAnswer() : vista.undoAnswer()) {
        if (!rasgos.retrocede) FIni->ejecutor.boton(comando::Nada);
        return;
    }
    if (SoloRespuestas::cuantas || dibujo.documento().stepBegun()) return; // it waits for its last answer
    OlvidaDesplazamiento();
    rehacer ? dibujo.documento().redo() : dibujo.documento().undo();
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
