// LINEA: lines end to end. An undo takes the last one back, and the next begins where the drawing's last line ends.
#include "deshacer.h"
#include "ordenes.h"
#include "textos.h"
#include "ventana_dibujo.h"

using namespace engine;

void DibujaLinea(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const PreguntaTrasDeshacer trasDeshacer(dibujo);
    std::optional<Point> desde;
    while (dibujo.sigue()) {
        const auto antes = documento.version();
        const auto punto = vista.askPoint({.prompt = desde ? textos::AlPunto : textos::DelPunto, .from = desde});
        if (punto) {
            if (desde && *desde != *punto) documento.add(Line{*desde, *punto});
            desde = punto;
        } else if (documento.version() != antes) { // an undo or redo; with Ctrl at the last click the start stays
            const bool conControl = vista.modifiers() & Qt::ControlModifier;
            const EntityPtr ultima = documento.find(documento.last(documento.space()));
            const auto *linea = ultima ? ultima->as<Line>() : nullptr;
            if (linea && !conControl) desde = linea->end;
            vista.beginAnswers(); // the next undo is not to bring back points of the line that went
        }
    }
}
