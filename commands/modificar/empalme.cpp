// EMPALME: rounds the corner of two lines or arcs, or of a polyline; with the radius 0 the lines only meet there. A
// number typed at any time is the next radius.
#include "comandos.h"
#include "geometry/curves.h"
#include "longitud.h"
#include "ordenes.h"
#include "registro.h"
#include "segunda_entidad.h"
#include "seleccion.h"
#include "textos_ordenes.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "view/tools.h"

#include <QRegularExpression>

using namespace engine;

namespace {

Longitud radio;

bool leeRadio(TForm1 &dibujo, const QString &texto) {
    static const QRegularExpression numero(R"(^[\d.,][^;<]*$)"); // and no point
    if (!numero.match(texto).hasMatch()) return false;
    const Leido nuevo = LeeLongitud(texto);
    FIni->AnadeHistorial(nuevo ? textos::NuevoRadio + FormateaLongitud(*nuevo) : QString(textos::RadioErroneo));
    if (!nuevo) return true;
    radio = *nuevo;
    dibujo.MotorDibujo->interrupt();
    return true;
}

QString conRadio(const QString &indicacion) {
    return textos::Radio + FormateaLongitud(radio) + "  " + indicacion;
}

// Both entities as they will be, and the new arc between them. Two sides of one polyline may be picked as well.
std::vector<Entity> empalme(const Document &documento, const Picked &a, const Picked &b) {
    Entity primera = documento[a.id], segunda = documento[b.id];
    if (a.id == b.id) {
        const auto redondeada = curves::rounded(primera.shape, a.at, b.at, radio);
        if (!redondeada) return {};
        primera.shape = *redondeada;
        return {primera};
    }
    const auto hecho = curves::fillet(primera.shape, a.at, segunda.shape, b.at, radio);
    if (!hecho) return {};
    primera.shape = hecho->first;
    segunda.shape = hecho->second;
    std::vector<Entity> partes{primera, segunda};
    if (hecho->arc) partes.push_back({.shape = *hecho->arc});
    return partes;
}

void empalmaEntidades(TForm1 &dibujo) {
    DrawingView &vista = *dibujo.MotorDibujo;
    Document &documento = dibujo.documento();
    const std::vector<Kind> clases{Kind::Line, Kind::Arc, Kind::Polyline, Kind::Rectangle};
    std::optional<Picked> a;
    while (dibujo.sigue()) {
        if (!a || !documento.find(a->id)) {
            a = PideEntidad(vista, conRadio(textos::PrimerElemento), {.kinds = clases, .locked = false});
            continue;
        }
        Filter segundas{.kinds = clases, .locked = false};
        const Kind clase = documento[a->id].kind();
        if (clase == Kind::Line || clase == Kind::Arc) segundas.except = {a->id};
        const auto b = PideSegundaEntidad(
            dibujo, a->id,
            {.prompt = conRadio(textos::SegundoElemento), .filter = segundas, .preview = [&](const Picked &otra) {
                 return empalme(documento, *a, otra);
             }});
        if (!b) continue;
        const std::vector<Entity> hecho = empalme(documento, *a, *b);
        if (hecho.empty())
            vista.refuse(textos::DatosErroneos);
        else if (a->id == b->id)
            documento.put(hecho.front());
        else
            editing::fillet(documento, a->id, a->at, b->id, b->at, radio);
        a.reset();
    }
}

} // namespace

void RegistraEmpalme(Registro &registro) {
    registro.orden(comando::Empalme, empalmaEntidades);
    registro.opcion(comando::Empalme, leeRadio, textos::EscribaRadio);
}
