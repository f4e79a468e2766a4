// LINEA: lines end to end. After an undo the next one begins where the last that is left ends.
#include "deshacer.h"
#include "ordenes.h"
#include "punto_senalado.h"
#include "textos.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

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
    const Document &documento = dibujo.documento();
    const PreguntaTrasDeshacer trasDeshacer(dibujo);
    std::optional<Point> inicio;
    std::vector<Id> cadena;
    bool aOjo = false; // the point from which the next one begins
    while (dibujo.sigue()) {
        Id anterior;
        for (const Id id : cadena)
            if (documento.find(id)) anterior = id;
        const auto desde = anterior ? std::optional(documento[anterior].as<Line>()->end) : inicio;
        const auto punto =
            dibujo.MotorDibujo->askPoint({.prompt = desde ? textos::AlPunto : textos::DelPunto, .from = desde});
        if (!punto) {
            aOjo = false;
            continue;
        }
        const bool desdeAOjo = std::exchange(aOjo, DadoAOjo(*dibujo.MotorDibujo, dibujo.MotorDibujo->rawPoint()));
        if (!desde) inicio = punto;
        if (!desde || *desde == *punto) continue;
        Undo paso(dibujo.documento(), "Línea");
        cadena.push_back(
            dibujo.documento().add(desdeAOjo ? lineaHasta(dibujo, anterior, *desde, *punto) : Line{*desde, *punto}));
        paso.commit();
    }
}
