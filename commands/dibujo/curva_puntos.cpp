// CURVAP: one smooth curve through points. C closes it, and an undo takes its last point back.
#include "comandos.h"
#include "ordenes.h"
#include "registro.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "ventana_dibujo.h"

using namespace engine;

namespace {

void dibujaCurva(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const SinOrto libre(dibujo.documento()); // from point to point in line it would be no curve
    Polyline curva{.smooth = true};
    const auto hasta = [&](Point punto) {
        Polyline sigue = curva;
        sigue.vertices.push_back({punto});
        return sigue;
    };
    while (!curva.closed) {
        const bool empezada = !curva.vertices.empty();
        PointPrompt pregunta{.prompt = empezada ? textos::AlPunto : textos::DelPunto, .band = Band::None};
        if (empezada) {
            pregunta.from = curva.vertices.back().at;
            pregunta.preview = hasta;
            pregunta.words = {"CLOSE", "UNDO"};
        }
        if (const auto punto = vista.askPoint(pregunta)) {
            if (!empezada || *punto != curva.vertices.back().at) curva = hasta(*punto);
        } else if (vista.word() == u"UNDO") {
            curva.vertices.pop_back();
        } else if (vista.word() == u"CLOSE") {
            curva.closed = curva.vertices.size() > 2;
        } else {
            break; // also cancelled: what was drawn stays
        }
    }
    if (curva.vertices.size() > 1) dibujo.documento().add(std::move(curva));
}

} // namespace

void RegistraCurvaPuntos(Registro &registro) {
    registro.orden(comando::CurvaPuntos, dibujaCurva);
    const auto cierra = [](TForm1 &dibujo, const QString &texto) {
        return texto.toUpper() == "C" && dibujo.MotorDibujo->type("CLOSE");
    };
    registro.opcion(comando::CurvaPuntos, cierra, textos::FormaCerrar);
}
