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

void igualaPropiedades(TForm1 &ventana) {
    const auto origen = PideEntidad(*ventana.MotorDibujo, textos::IndiqueEntidad);
    if (!origen) return;
    const std::vector<Id> destinos = SeleccionaEntidades(*ventana.MotorDibujo);
    Undo paso(ventana.documento(), "Igualar propiedades");
    for (const Id destino : destinos)
        IgualaPropiedades(ventana.documento(), origen->id, destino);
    paso.commit();
}

void captaPropiedades(TForm1 &ventana) {
    const auto origen = PideEntidad(*ventana.MotorDibujo, textos::IndiqueEntidad);
    if (!origen) return;
    CaptaPropiedades(ventana.documento(), origen->id);
    FIni->registro.propiedadesCaptadas(ventana, origen->id);
}

void aplicaPropiedades(TForm1 &ventana) {
    const std::vector<Id> destinos = SeleccionaEntidades(*ventana.MotorDibujo);
    Undo paso(ventana.documento(), "Aplicar propiedades");
    for (const Id destino : destinos)
        AplicaPropiedades(ventana.documento(), destino);
    paso.commit();
}

void captaCapa(TForm1 &ventana) {
    const auto entidad = PideEntidad(*ventana.MotorDibujo, textos::IndiqueEntidad);
    if (!entidad) return;
    const LayerId capa = ventana.documento()[entidad->id].layer;
    if (capa != ventana.documento().current().layer) PonCapaActual(ventana.documento(), capa);
}

// Of the layer that the bar shows.
void cambiaNombreCapa(TForm1 &ventana) {
    Document &documento = ventana.documento();
    const std::vector<Id> &marcadas = ventana.MotorDibujo->grips();
    const auto capa = marcadas.empty() ? documento.current().layer : LeeSeleccionComun(documento, marcadas).capa.valor;
    if (!capa || documento.layers()[*capa].name == u"0") return;
    const auto nombre = PideTexto(textos::NuevoNombreCapa, {}, documento.layers()[*capa].name);
    if (!nombre) return;
    if (const QString error = CambiaNombreCapa(documento, *capa, *nombre); !error.isEmpty()) Avisa(error);
}

// Everything anew; marks in their size on the screen.
void regenera(TForm1 &ventana) {
    ventana.aplicaAjustes();
    ventana.MotorDibujo->update();
}

} // namespace

void registraOrdenesPropiedades(Registro &registro) {
    registro.orden(comando::IgualaPropiedades, igualaPropiedades);
    registro.orden(comando::CaptaPropiedades, captaPropiedades);
    registro.orden(comando::AplicaPropiedades, aplicaPropiedades);

    registro.orden(comando::Capa, EditaCapas);
    registro.orden(comando::CaptaCapa, captaCapa);
    registro.accion("BotonNombrecapa", cambiaNombreCapa);
    registro.accion("TBItem105", [](TForm1 &ventana) {
        Document &documento = ventana.documento();
        const auto color =
            SeleccionaColor(FIni, documento.current().color, documento.settings().palette, Heredados::CapaYBloque);
        if (color) documento.changeCurrent([&](Current &actual) { actual.color = *color; });
    });
    registro.orden(comando::TipoLinea, [](TForm1 &ventana) { EligeTipoLinea(ventana); });
    registro.orden(comando::GruesoLinea, [](TForm1 &ventana) {
        Document &documento = ventana.documento();
        const auto grosor = SeleccionaGrosor(FIni, documento.current().weight);
        if (grosor) documento.changeCurrent([&](Current &actual) { actual.weight = *grosor; });
    });
    registro.accion("TBItem134", [](TForm1 &ventana) {
        ConvierteAColorFijo(ventana.documento(), SeleccionaEntidades(*ventana.MotorDibujo));
    });
    registro.accion("TBItem133", [](TForm1 &ventana) {
        ConvierteATipoLineaFijo(ventana.documento(), SeleccionaEntidades(*ventana.MotorDibujo));
    });

    registro.orden(comando::PuntoVista, [](TForm1 &ventana) {
        ventana.MotorDibujo->setRotation(-ventana.documento().settings().orthoAngle);
    });
    registro.orden(comando::Regenera, regenera);
    registro.orden(comando::Redibuja, [](TForm1 &ventana) { ventana.MotorDibujo->update(); },
                   {.modo = Rasgos::Directo});
}
