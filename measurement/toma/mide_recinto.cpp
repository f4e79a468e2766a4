// MRECINTO: rooms are pointed at in the drawing, and stand in the measurement with their faces, openings and objects.
#include "ordenes_toma.h"

#include "acciones.h"
#include "ajustes.h"
#include "avisos.h"
#include "comandos.h"
#include "dialogo.h"
#include "dialogo_toma.h"
#include "recinto_medido.h"
#include "registro.h"
#include "textos_medicion.h"
#include "traduccion.h"
#include "tramas/contorno_elegido.h"
#include "ui_mide_recinto.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QToolBar>
#include <QToolButton>

using namespace engine;
using namespace medicion;

namespace {

OpcionesRecinto ultimas; // as the user left them
bool marca = true;
int letras = 3; // of the room's name, in the references called after it

bool pide(const RecintoMedido &medido, Modulo &modulo) {
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FRecinto>(dialogo);
    ui.EtiPerimetrorecinto->setText(FormatoFijo(medido.perimetro, 2));
    ui.EtiSupRecinto->setText(FormatoFijo(medido.area, 2));
    ui.EtiObjetosParamento->setText(QString::number(medido.carpinterias.size()));
    ui.EtiObjetosrecinto->setText(QString::number(medido.objetos.size()));
    PreparaRecinto(dialogo, ui.CbNuevoRecinto, ui.EdNuevoRecinto, ultimas.nuevo, ultimas.nombre, modulo);
    PreparaReferencias(
        dialogo,
        {{"IV-", ui.ComboVertical, &ultimas.calidadV},
         {"IS-", ui.ComboSuelo, &ultimas.calidadS},
         {"IT-", ui.ComboTecho, &ultimas.calidadT}},
        ui.BitBtn3, ui.BitBtn4, ui.EdNuevoRecinto, [&] { return ui.Edit1->value(); }, modulo);
    ui.Edit1->setValue(letras);
    QObject::connect(&dialogo, &QDialog::accepted, ui.Edit1, [&] { letras = ui.Edit1->value(); });
    ultimas.cuenta = false; // each time anew: openings would count twice
    for (const auto &[casilla, valor] : {std::pair{ui.CbVertical, &ultimas.perimetro},
                                         {ui.CbAgrupar, &ultimas.agrupa},
                                         {ui.CbSuelo, &ultimas.suelo},
                                         {ui.CbTecho, &ultimas.techo},
                                         {ui.CbCarpinterias, &ultimas.carpinterias},
                                         {ui.CbDescontar, &ultimas.cuenta},
                                         {ui.CbObjetos, &ultimas.objetos},
                                         {ui.CbMarcar, &marca}})
        Recuerda(dialogo, casilla, *valor);

    const auto permite = [&] {
        ui.CbAgrupar->setEnabled(ui.CbVertical->isChecked());
        ui.CbCarpinterias->setEnabled(ui.CbVertical->isChecked());
        ui.CbDescontar->setEnabled(ui.CbVertical->isChecked() && ui.CbCarpinterias->isChecked());
    };
    permite();
    for (QCheckBox *casilla : {ui.CbVertical, ui.CbCarpinterias})
        QObject::connect(casilla, &QCheckBox::toggled, &dialogo, permite);
    QObject::connect(ui.CbDescontar, &QCheckBox::clicked, &dialogo, [](bool si) {
        if (si) Avisa(textos::AtencionDuplicidadCarpinterias);
    });
    return EsperaToma(dialogo);
}

void registraRecinto(TForm1 &dibujo, const Contorno &contorno, Modulo &modulo) {
    const Loop &borde = contorno.lazos.front();
    const Polyline linea{.vertices = borde.vertices, .closed = true, .smooth = borde.smooth};
    RecintoMedido medido = LeeRecinto(dibujo.documento(), linea, {modulo.base, dibujo.documento()});
    medido.sinLados = bool(contorno.trama);
    dibujo.MotorDibujo->setTransient("MRECINTO", Rayado(contorno, static_cast<Color>(ajustes.ColorZonaBorrado)));
    const bool vale = pide(medido, modulo);
    dibujo.MotorDibujo->setTransient("MRECINTO", {});
    if (!vale) return;
    if (linea.smooth) ultimas.agrupa = true; // it has no sides that could be told apart
    if (!EscribeToma(modulo, [&] { return AnadeRecinto(modulo, medido, ultimas); })) return;
    if (marca && !contorno.trama) DibujaMarcas(dibujo.documento(), {linea});
}

QToolButton *puntoAPunto() {
    return FIni->findChild<QToolButton *>("BotonPuntoapunto");
}

void medirRecintos(TForm1 &dibujo) {
    Modulo *modulo = EmpiezaToma();
    while (modulo && dibujo.sigue()) {
        const auto contorno = puntoAPunto()->isChecked() ? PidePuntos(dibujo) : PideRecinto(dibujo, Borde, true);
        if (!contorno) return;
        if (!contorno->lazos.empty()) registraRecinto(dibujo, *contorno, *modulo);
    }
}

void anadeBoton() {
    auto *boton = new QToolButton;
    boton->setIcon(Icono("AccPolilinea"));
    boton->setToolTip(Traduce("Punto a punto"));
    boton->setCheckable(true);
    boton->setFocusPolicy(Qt::NoFocus);
    QObject::connect(boton, &QToolButton::toggled, FIni, [] { // also while a room is being asked for
        if (FIni->ejecutor.comandoActual() != comando::MideRecintos) return;
        FIni->ejecutor.boton(comando::Nada);
        FIni->ejecutor.boton(comando::MideRecintos);
    });
    FIni->ponControl("BotonPuntoapunto", boton);
}

} // namespace

void RegistraMideRecinto(Registro &registro) {
    registro.orden(comando::MideRecintos, medirRecintos);
    registro.dibujoCreado += [](TForm1 &) {
        if (!puntoAPunto()) anadeBoton();
    };
}
