// Property, layer and display commands.
#include "ordenes_propiedades.h"

#include "ajustes.h"
#include "avisos.h"
#include "barra_propiedades.h"
#include "capas.h"
#include "colores.h"
#include "comandos.h"
#include "edita_capas.h"
#include "grosores.h"
#include "iguala_propiedades.h"
#include "pide_datos.h"
#include "registro.h"
#include "seleccion.h"
#include "seleccion_comun.h"
#include "textos_programa.h"
#include "tipos_linea.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

// The source is asked for before the targets, and without one nothing happens. If it is also among
// the targets, IgualaPropiedades skips it.
void igualaPropiedades(TForm1 &dibujo) {
    const auto origen = PideEntidad(*dibujo.MotorDibujo, textos::IndiqueEntidad);
    if (!origen) return;
    const std::vector<Id> destinos = SeleccionaSinSoltar(*dibujo.MotorDibujo);
    // Opened once both picks are done and committed after the loop, so that all targets form one
    // undo step.
    Undo paso(dibujo.documento());
    for (const Id destino : destinos)
        IgualaPropiedades(dibujo.documento(), origen->id, destino);
    paso.commit();
}

void captaPropiedades(TForm1 &dibujo) {
    const auto origen = PideEntidad(*dibujo.MotorDibujo, textos::IndiqueEntidad);
    if (!origen) return;
    CaptaPropiedades(dibujo.documento(), origen->id);
    // Told after the capture, so that whoever reacts finds the new current values in place.
    FIni->registro.propiedadesCaptadas(dibujo, origen->id);
}

// Needs no source: the values come from the document and the settings for new texts. As in
// igualaPropiedades, one undo step covers all targets.
void aplicaPropiedades(TForm1 &dibujo) {
    const std::vector<Id> destinos = SeleccionaSinSoltar(*dibujo.MotorDibujo);
    Undo paso(dibujo.documento());
    for (const Id destino : destinos)
        AplicaPropiedades(dibujo.documento(), destino);
    paso.commit();
}

void captaCapa(TForm1 &dibujo) {
    const auto entidad = PideEntidad(*dibujo.MotorDibujo, textos::IndiqueEntidad);
    if (!entidad) return;
    const LayerId capa = dibujo.documento()[entidad->id].layer;
    // Choosing an entity on the layer that is already current changes nothing.
    if (capa != dibujo.documento().current().layer) PonCapaActual(dibujo.documento(), capa);
}

// Of the layer that the bar shows.
void cambiaNombreCapa(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const std::vector<Id> &marcadas = dibujo.MotorDibujo->grips();
    // Without a selection it is the current layer, otherwise the one the selected entities share.
    // When they differ the value is empty and the command ends.
    const auto capa = marcadas.empty() ? documento.current().layer : LeeSeleccionComun(documento, marcadas).capa.valor;
    // Layer "0" keeps its name.
    if (!capa || documento.layers()[*capa].name == u"0") return;
    const auto nombre = PideTexto(textos::NuevoNombreCapa, {}, documento.layers()[*capa].name);
    if (!nombre) return;
    // CambiaNombreCapa answers with an error text, which is shown; an empty one means that there
    // is nothing to report.
    if (const QString error = CambiaNombreCapa(documento, *capa, *nombre); !error.isEmpty()) Avisa(error);
}

// Offers by layer and by block too, since the current colour may be inherited. A cancel leaves it
// as it was.
void eligeColorActual(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const auto color =
        SeleccionaColor(FIni, documento.current().color, documento.settings().palette, Heredados::CapaYBloque);
    if (color) documento.changeCurrent([&](Current &actual) { actual.color = *color; });
}

// Everything anew; points in the size that marks have on the screen.
void regenera(TForm1 &dibujo) {
    // Set before aplicaAjustes, so that the settings are applied with the new point size and the
    // repaint comes last.
    dibujo.documento().changeSettings([](Settings &valores) { valores.pointSize = 0; });
    dibujo.aplicaAjustes();
    dibujo.MotorDibujo->update();
}

} // namespace

// Ties each command to a function that receives the drawing. Those registered with orden go by
// constants of `comando`; those with accion go by a text name, which has to be kept exactly as it
// is.
void RegistraOrdenesPropiedades(Registro &registro) {
    registro.orden(comando::IgualaPropiedades, igualaPropiedades);
    registro.orden(comando::CaptaPropiedades, captaPropiedades);
    registro.orden(comando::AplicaPropiedades, aplicaPropiedades);

    registro.orden(comando::Capa, EditaCapas);
    registro.orden(comando::CaptaCapa, captaCapa);
    registro.accion("BotonNombrecapa", cambiaNombreCapa, {.modo = Rasgos::Directo});
    registro.accion("TBItem105", eligeColorActual, {.modo = Rasgos::Directo});
    registro.orden(comando::TipoLinea, [](TForm1 &dibujo) { EligeTipoLinea(dibujo); });
    // The weight counterpart of eligeColorActual: it sets the current value and leaves the
    // selected entities alone.
    registro.orden(comando::GruesoLinea, [](TForm1 &dibujo) {
        Document &documento = dibujo.documento();
        const auto grosor = SeleccionaGrosor(FIni, documento.current().weight);
        if (grosor) documento.changeCurrent([&](Current &actual) { actual.weight = *grosor; });
    });
    // The selection is completed before the conversion starts, as it is an argument of the call;
    // the same goes for the line type below.
    registro.accion("TBItem134", [](TForm1 &dibujo) {
        ConvierteAColorFijo(dibujo.documento(), SeleccionaEntidades(*dibujo.MotorDibujo));
    });
    registro.accion("TBItem133", [](TForm1 &dibujo) {
        ConvierteATipoLineaFijo(dibujo.documento(), SeleccionaEntidades(*dibujo.MotorDibujo));
    });

    // The view turns by the opposite of orthoAngle: at 30 it gets -30, at 0 it is not turned.
    registro.orden(comando::PuntoVista,
                   [](TForm1 &dibujo) { dibujo.MotorDibujo->setRotation(-dibujo.documento().settings().orthoAngle); });
    registro.orden(comando::Regenera, regenera);
    // Just repaints, whereas regenera first resets the point size and applies the settings again.
    registro.orden(comando::Redibuja, [](TForm1 &dibujo) { dibujo.MotorDibujo->update(); }, {.modo = Rasgos::Directo});
}
