// Layout tabs and their menu.
#include "pestanas.h"

#include "acciones.h"
#include "ajustes.h"
#include "avisos.h"
#include "barra_pestanas.h"
#include "comandos.h"
#include "document/paper.h"
#include "grupos_capas.h"
#include "pide_datos.h"
#include "presentaciones.h"
#include "registro.h"
#include "textos_programa.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"
#include "ventanas_papel.h"
#include "vista.h"

#include <QMenu>

using namespace engine;

namespace {

LayoutId presentacionDe(const TForm1 &dibujo, int pestana) {
    return dibujo.documento().layouts().at(pestana).id;
}

// By the name that its tab shows, too.
const Layout *presentacionLlamada(const Document &documento, const QString &nombre) {
    const bool modelo = nombre.compare(Traduce("Modelo"), Qt::CaseInsensitive) == 0;
    return modelo ? &documento.layouts().at(0) : documento.layouts().find(nombre);
}

void sincroniza(TForm1 &dibujo) {
    QTabBar &pestanas = *dibujo.TabPresentaciones;
    const QSignalBlocker callada(pestanas);
    const auto &presentaciones = dibujo.documento().layouts();
    while (pestanas.count() > presentaciones.count())
        pestanas.removeTab(pestanas.count() - 1);
    for (int i = 0; i < presentaciones.count(); ++i) {
        const QString nombre = EnMenu(i ? presentaciones.at(i).name : Traduce("Modelo"));
        if (i == pestanas.count())
            pestanas.addTab(nombre);
        else if (pestanas.tabText(i) != nombre)
            pestanas.setTabText(i, nombre);
    }
    const int abierta = presentaciones.position(dibujo.documento().activeLayout());
    pestanas.setCurrentIndex(abierta);
    for (QAction *accion : pestanas.actions())
        if (accion->property("soloPapel").toBool()) accion->setEnabled(abierta > 0);
}

// A command that runs ends: it was begun somewhere else.
void abre(TForm1 &dibujo, LayoutId presentacion) {
    Document &documento = dibujo.documento();
    FIni->ejecutor.boton(comando::Nada);
    documento.activateViewport({});
    documento.activate(presentacion);
    const bool hoja = documento.space() != documento.model();
    if (hoja && documento.view(documento.space()) == View{}) ZoomTodo(dibujo); // it was never seen
    FIni->registro.presentacionCambiada(dibujo);
    sincroniza(dibujo);
    dibujo.MotorDibujo->setFocus();
}

// By a click on its tab a sheet shows its own layers. The model keeps what the sheet has set.
void cambiaPestana(TForm1 &dibujo, int pestana) {
    const LayoutId elegida = presentacionDe(dibujo, pestana);
    if (pestana > 0) AplicaGrupo(dibujo.documento(), dibujo.documento().layouts()[elegida].name.toUpper());
    abre(dibujo, elegida);
}

void nueva(TForm1 &dibujo, bool copia) {
    Document &documento = dibujo.documento();
    const auto respuesta = PideTexto(textos::NuevoNombrePresentacion, {});
    const QString nombre = respuesta.value_or(QString()).trimmed();
    if (nombre.isEmpty()) return;
    const Layout *hay = presentacionLlamada(documento, nombre);
    abre(dibujo, hay ? hay->id : NuevaPresentacion(documento, nombre, copia));
    ZoomTodo(dibujo);
}

void renombrarPresentacion(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    const LayoutId abierta = documento.activeLayout();
    const QString antes = documento.layouts()[abierta].name;
    const QString nombre = PideTexto(textos::NuevoNombrePresentacion, {}, antes).value_or(antes).trimmed();
    if (nombre.isEmpty() || nombre == antes) return;
    const Layout *otra = presentacionLlamada(documento, nombre);
    if (otra && otra->id != abierta) return Avisa(Traduce("Ya hay una presentación con ese nombre: ") + nombre);
    Undo paso(documento);
    documento.change(abierta, [&](Layout &presentacion) { presentacion.name = nombre; });
    RenombraGrupo(documento, antes.toUpper(), nombre.toUpper());
    paso.commit();
}

void borrarPresentacion(TForm1 &dibujo) {
    BorraPresentacion(dibujo.documento(), dibujo.documento().activeLayout());
    abre(dibujo, dibujo.documento().activeLayout());
}

// New texts have one height in the model, also seen through a viewport, and another on paper.
void separaAlturasTexto(TForm1 &dibujo) {
    const auto cambia = [&dibujo, enPapel = false, enModelo = Longitud(), enHoja = 0.0]() mutable {
        Document &documento = dibujo.documento();
        if (enPapel == (documento.space() != documento.model())) return;
        enPapel = !enPapel;
        double ahora = documento.current().textHeight;
        if (enPapel) {
            enModelo = ahora;
            ahora = enHoja > 0 ? enHoja : readableHeight(documento, ahora);
        } else {
            enHoja = ahora;
            ahora = enModelo;
        }
        const WithoutUndo callado(documento);
        documento.changeCurrent([ahora](Current &actual) { actual.textHeight = ahora; });
    };
    QObject::connect(&dibujo, &TForm1::tablasCambiadas, &dibujo, cambia);
}

struct Entrada {
    const char *nombre, *texto;
    Registro::Orden orden;
    bool soloPapel; // not on the model's tab
};
const std::vector<Entrada> &menu() {
    static const std::vector<Entrada> entradas{
        {"Nueva1", "Nueva Presentación", [](TForm1 &v) { nueva(v, false); }, false},
        {"CopiarPres", "Copiar Presentación", [](TForm1 &v) { nueva(v, true); }, true},
        {"Renombrar1", "Renombrar Presentación", renombrarPresentacion, true},
        {"Borrar1", "Borrar Presentación", borrarPresentacion, true},
        {"", "", {}, false},
        {"Nventana1", "Nueva ventana", NuevaVentana, true},
        {"Cventana1", "Convertir en ventana", VentanaReferencia, true},
        {"Sventana1", "Salir de ventana", [](TForm1 &v) { v.documento().activateViewport({}); }, true},
        {"", "", {}, false}};
    return entradas;
}

// Gives a drawing the tabs of its layouts, with their menu.
void preparaPestanas(TForm1 &dibujo) {
    separaAlturasTexto(dibujo);
    auto &pestanas = static_cast<TPestanas &>(*dibujo.TabPresentaciones);
    for (const Entrada &entrada : menu()) {
        auto *accion = new QAction(Traduce(QString::fromUtf8(entrada.texto)), &pestanas);
        accion->setObjectName(entrada.nombre);
        accion->setSeparator(!entrada.orden);
        accion->setProperty("soloPapel", entrada.soloPapel);
        pestanas.addAction(accion);
        if (entrada.orden)
            QObject::connect(accion, &QAction::triggered, &dibujo,
                             [&entrada] { FIni->ejecutor.accion(entrada.nombre); });
    }
    pestanas.addAction(FIni->accion("AccImprimir"));
    QObject::connect(&dibujo, &TForm1::tablasCambiadas, &pestanas, [&dibujo] { sincroniza(dibujo); });
    QObject::connect(&pestanas, &QTabBar::currentChanged, &dibujo,
                     [&dibujo](int pestana) { cambiaPestana(dibujo, pestana); });
    QObject::connect(&pestanas, &TPestanas::arrastrada, &dibujo, [&dibujo](int desde, int hasta) {
        dibujo.documento().moveRecord(presentacionDe(dibujo, desde), hasta);
    });
    sincroniza(dibujo);
}

} // namespace

void RegistraPresentaciones(Registro &registro) {
    for (const Entrada &entrada : menu())
        if (entrada.orden) registro.accion(entrada.nombre, entrada.orden);
    registro.dibujoCreado += preparaPestanas;
}
