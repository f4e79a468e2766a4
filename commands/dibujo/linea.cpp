// LINEA: lines end to end. An undo takes the last one back, and the next begins where the drawing's last line ends.
#include "ordenes.h"
#include "textos.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

std::optional<Point> finalUltimaLinea(const Document &documento) {
    const EntityPtr ultima = documento.find(documento.last(documento.space()));
    const auto *linea = ultima ? ultima->as<Line>() : nullptr;
    return linea ? std::optional(linea->end) : std::nullopt;
}

// With Ctrl at the last click the next line still begins where this one did.
void deshaceORehace(TForm1 &dibujo, std::optional<Point> &desde) {
    const bool deshace = dibujo.tomaDeshacer(), rehace = dibujo.tomaRehacer();
    if (!deshace && !rehace) return;
    rehace ? dibujo.documento().redo() : dibujo.documento().undo();
    if (dibujo.MotorDibujo->modifiers() & Qt::ControlModifier) return;
    if (const auto final = finalUltimaLinea(dibujo.documento())) desde = final;
}

} // namespace

void DibujaLinea(TForm1 &dibujo) {
    std::optional<Point> desde;
    while (dibujo.sigue()) {
        const auto punto =
            dibujo.MotorDibujo->askPoint({.prompt = desde ? textos::AlPunto : textos::DelPunto, .from = desde});
        if (!punto) {
            deshaceORehace(dibujo, desde);
            continue;
        }
        if (desde && *desde != *punto) dibujo.documento().add(Line{*desde, *punto});
        desde = punto;
    }
}
