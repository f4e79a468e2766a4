// LINEA: lines end to end. An undo takes the last one back, and the next begins where the drawing's last line ends.
#include "ordenes.h"
#include "punto_senalado.h"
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

// By mouse and at right angles a line leads exactly to the corner that is shown: when it began by eye it moves aside,
// and the one before it ends there.
Line lineaHasta(TForm1 &dibujo, Id anterior, Point desde, Point punto) {
    const DrawingView &vista = *dibujo.MotorDibujo;
    const auto senalado = vista.typed() ? std::nullopt : PuntoSenalado(vista, vista.rawPoint(), punto);
    if (!senalado) return {desde, punto};
    Document &documento = dibujo.documento();
    const EntityPtr ultima = documento.find(anterior);
    const Line *antes = ultima ? ultima->as<Line>() : nullptr;
    const auto inicio = InicioAlineado(antes ? std::optional(antes->start) : std::nullopt, desde, punto, *senalado);
    if (!inicio) return {desde, punto};
    if (antes) documento.change(anterior, [&](Entity &entidad) { entidad.as<Line>()->end = *inicio; });
    return {*inicio, *senalado};
}

} // namespace

void DibujaLinea(TForm1 &dibujo) {
    std::optional<Point> desde;
    Id anterior;
    bool aOjo = false; // the point from which the next one begins
    while (dibujo.sigue()) {
        const auto punto =
            dibujo.MotorDibujo->askPoint({.prompt = desde ? textos::AlPunto : textos::DelPunto, .from = desde});
        if (!punto) {
            deshaceORehace(dibujo, desde);
            aOjo = false;
            continue;
        }
        const bool desdeAOjo = std::exchange(aOjo, DadoAOjo(*dibujo.MotorDibujo, dibujo.MotorDibujo->rawPoint()));
        if (desde && *desde != *punto) {
            Undo paso(dibujo.documento(), "Línea");
            const Line linea = desdeAOjo ? lineaHasta(dibujo, anterior, *desde, *punto) : Line{*desde, *punto};
            anterior = dibujo.documento().add(linea);
            paso.commit();
            desde = linea.end;
        } else {
            desde = punto;
        }
    }
}
