// EMPALME: rounds the corner of two lines or arcs, or makes one with the radius 0. A number typed at any time is the
// next radius.
#include "comandos.h"
#include "geometry/curves.h"
#include "ordenes.h"
#include "registro.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

#include <QRegularExpression>

using namespace engine;

namespace {

double radio = 0;

bool tomaRadio(TForm1 &dibujo, const QString &texto) {
    static const QRegularExpression numero(R"(^[\d.,][^;<]*$)"); // no point
    if (!numero.match(texto).hasMatch()) return false;
    radio = LeeLongitud(texto);
    FIni->AnadeHistorial(textos::NuevoRadio + FormateaLongitud(radio));
    dibujo.MotorDibujo->interrupt();
    return true;
}

QString conRadio(const QString &indicacion) {
    return textos::Radio + FormateaLongitud(radio) + "  " + indicacion;
}

void empalmaEntidades(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    const Document &documento = dibujo.documento();
    const std::vector<Kind> clases{Kind::Line, Kind::Arc, Kind::Polyline};
    std::optional<Picked> a;
    while (dibujo.sigue()) {
        if (!a || !documento.find(a->id)) {
            a = PideEntidad(vista, conRadio(textos::PrimerElemento), {.kinds = clases, .locked = false});
            continue;
        }
        const Shape primero = documento[a->id].shape;
        const auto vistaPrevia = [&](const Picked &b) {
            std::vector<Entity> partes;
            if (const auto hecho = curves::fillet(primero, a->at, documento[b.id].shape, b.at, radio)) {
                partes = {{.shape = hecho->first}, {.shape = hecho->second}};
                if (hecho->arc) partes.push_back({.shape = *hecho->arc});
            }
            return partes;
        };
        const auto b = vista.askEntity({.prompt = conRadio(textos::SegundoElemento),
                                        .filter = {.kinds = clases, .except = {a->id}, .locked = false},
                                        .preview = vistaPrevia});
        if (!b) continue;
        editing::fillet(dibujo.documento(), a->id, a->at, b->id, b->at, radio);
        a.reset();
    }
}

} // namespace

void RegistraEmpalme(Registro &registro) {
    registro.orden(comando::Empalme, empalmaEntidades);
    registro.opcion(comando::Empalme, tomaRadio);
}
