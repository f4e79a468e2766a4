// MRECINTO: rooms are pointed at in the drawing, and stand in the measurement with their faces, openings and objects.
#include "ordenes_toma.h"

#include "acciones.h"
#include "ajustes.h"
#include "arbol.h"
#include "avisos.h"
#include "cambios.h"
#include "consultas.h"
#include "comandos.h"
#include "dialogo.h"
#include "modulo.h"
#include "recinto_medido.h"
#include "registro.h"
#include "textos_medicion.h"
#include "traduccion.h"
#include "tramas/contorno_elegido.h"
#include "ui_mide_recinto.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QRegularExpression>
#include <QTabWidget>
#include <QToolBar>
#include <QToolButton>

using namespace engine;
using namespace medicion;

namespace {

OpcionesRecinto ultimas; // as the user left them
bool marca = true;
QStringList nombres; // typed before

std::vector<Entity> relleno(Contorno contorno) {
    const auto color = static_cast<Color>(ajustes.ColorZonaBorrado);
    return {{.shape = Hatch{std::move(contorno.lazos), Fill{.kind = Fill::Solid, .color = color}}}};
}

// A name that ends in a number counts up while there is a room called so.
QString nombreLibre(Base &base, QString nombre) {
    static const QRegularExpression numero("\\d{1,6}$");
    QStringList usados;
    for (Consulta recintos(base, Lado::Proyecto, sql::NombresDeRecintos); recintos.sigue();)
        usados += recintos.da<QString>(0);
    while (usados.contains(nombre, Qt::CaseInsensitive)) {
        const auto cifras = numero.match(nombre);
        if (!cifras.hasMatch()) break;
        nombre = nombre.left(cifras.capturedStart()) + QString::number(cifras.captured().toInt() + 1);
    }
    return nombre;
}

void llenaNombres(QComboBox &combo, Base &base) {
    QStringList todos = nombres + CaptaRecintos(base);
    todos.removeDuplicates();
    todos.sort(Qt::CaseInsensitive);
    combo.addItems(todos);
    combo.lineEdit()->setMaxLength(10);
    const QString nombre = nombreLibre(base, ultimas.nombre);
    combo.setCurrentIndex(todos.isEmpty() ? -1 : std::max(0, int(todos.indexOf(ultimas.nombre))));
    if (todos.isEmpty() || nombre != ultimas.nombre) combo.setEditText(nombre);
}

bool pide(const RecintoMedido &medido, Modulo &modulo) {
    QDialog dialogo(FIni);
    Ui::FRecinto ui;
    ui.setupUi(&dialogo);
    PreparaDialogo(dialogo);
    ui.EtiPerimetrorecinto->setText(FormatoFijo(medido.perimetro, 2));
    ui.EtiSupRecinto->setText(FormatoFijo(medido.area, 2));
    ui.EtiObjetosParamento->setText(QString::number(medido.carpinterias.size()));
    ui.EtiObjetosrecinto->setText(QString::number(medido.objetos.size()));
    llenaNombres(*ui.EdNuevoRecinto, modulo.base);

    const std::pair<QCheckBox *, bool *> casillas[]{
        {ui.CbNuevoRecinto, &ultimas.nuevo}, {ui.CbVertical, &ultimas.perimetro},
        {ui.CbAgrupar, &ultimas.agrupa},     {ui.CbSuelo, &ultimas.suelo},
        {ui.CbTecho, &ultimas.techo},        {ui.CbCarpinterias, &ultimas.carpinterias},
        {ui.CbObjetos, &ultimas.objetos},    {ui.CbMarcar, &marca}};
    const std::pair<ComboCalidad *, QString *> calidades[]{{ui.ComboVertical, &ultimas.calidadV},
                                                           {ui.ComboSuelo, &ultimas.calidadS},
                                                           {ui.ComboTecho, &ultimas.calidadT}};
    for (const auto &[casilla, valor] : casillas)
        casilla->setChecked(*valor);
    for (const auto &[combo, valor] : calidades) {
        combo->llena(modulo.listas.P_Referencias);
        combo->setEditText(*valor);
    }
    if (!modulo.listas.T_Recintos.actual()) ui.CbNuevoRecinto->setChecked(true);
    const auto permite = [&] {
        ui.EdNuevoRecinto->setEnabled(ui.CbNuevoRecinto->isChecked());
        ui.CbAgrupar->setEnabled(ui.CbVertical->isChecked());
        ui.CbCarpinterias->setEnabled(ui.CbVertical->isChecked());
        ui.CbDescontar->setEnabled(ui.CbVertical->isChecked() && ui.CbCarpinterias->isChecked());
    };
    permite();
    for (QCheckBox *casilla : {ui.CbNuevoRecinto, ui.CbVertical, ui.CbCarpinterias})
        QObject::connect(casilla, &QCheckBox::toggled, &dialogo, permite);
    QObject::connect(ui.CbDescontar, &QCheckBox::clicked, &dialogo, [](bool si) {
        if (si) Avisa(textos::AtencionDuplicidadCarpinterias);
    });
    const auto ponCalidades = [&](const QString &final) {
        ui.ComboVertical->setEditText("IV-" + final);
        ui.ComboSuelo->setEditText("IS-" + final);
        ui.ComboTecho->setEditText("IT-" + final);
    };
    QObject::connect(ui.BitBtn3, &QPushButton::clicked, &dialogo, [&] { ponCalidades("TIPO"); });
    QObject::connect(ui.BitBtn4, &QPushButton::clicked, &dialogo, [&] {
        const QString nombre = ui.EdNuevoRecinto->currentText();
        if (nombre.size() >= 3) ponCalidades(nombre.left(ui.Edit1->value()).toUpper());
    });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;

    for (const auto &[casilla, valor] : casillas)
        *valor = casilla->isChecked();
    for (const auto &[combo, valor] : calidades)
        *valor = combo->codigo();
    ultimas.cuenta = ui.CbDescontar->isChecked();
    ultimas.nombre = ui.EdNuevoRecinto->currentText();
    if (!ultimas.nombre.isEmpty()) nombres += ultimas.nombre;
    return true;
}

void mide(TForm1 &dibujo, const Contorno &contorno, Modulo &modulo) {
    const Loop &borde = contorno.lazos.front();
    const RecintoMedido medido =
        LeeRecinto(dibujo.documento(), {.vertices = borde.vertices, .closed = true, .smooth = borde.smooth});
    dibujo.MotorDibujo->setTransient("MRECINTO", relleno(contorno));
    const bool vale = pide(medido, modulo);
    dibujo.MotorDibujo->setTransient("MRECINTO", {});
    if (!vale) return;
    Listas &listas = modulo.listas;
    qint64 recinto = 0;
    const bool hecho = Haz(modulo.base, [&] {
        recinto = AnadeRecinto(modulo.base, medido, ultimas, listas.T_Plantas.actual(), listas.T_Recintos.actual());
    });
    if (!hecho) return;
    listas.T_Recintos.ve(recinto);
    if (!marca || contorno.trama) return;
    Undo paso(dibujo.documento(), "Recinto");
    dibujo.documento().add(medido.contorno);
    paso.commit();
}

QToolButton *puntoAPunto() {
    return FIni->findChild<QToolButton *>("BotonPuntoapunto");
}

void mideRecintos(TForm1 &dibujo) {
    Modulo *modulo = EmpiezaToma();
    while (modulo && dibujo.sigue()) {
        const auto contorno = puntoAPunto()->isChecked() ? PidePuntos(dibujo) : PideRecinto(dibujo, relleno);
        if (!contorno) return;
        if (!contorno->lazos.empty()) mide(dibujo, *contorno, *modulo);
    }
}

void ponBoton() {
    auto *boton = new QToolButton;
    boton->setIcon(Icono("AccPolilinea"));
    boton->setToolTip(Traduce("Punto a punto"));
    boton->setCheckable(true);
    boton->setFocusPolicy(Qt::NoFocus);
    FIni->ponControl("BotonPuntoapunto", boton);
}

} // namespace

Modulo *EmpiezaToma() {
    if (!FIni->barra("BarraMenuMedicion")->isVisible()) return nullptr;
    Modulo &modulo = ModuloDatosMedicion();
    if (!modulo.listas.T_Plantas.rowCount() && !Haz(modulo.base, [&] { NoHayPlanta(modulo.base); })) return nullptr;
    if (auto *paginas = FIni->findChild<QTabWidget *>("PCMedicion")) paginas->setCurrentIndex(0);
    return &modulo;
}

void RegistraMideRecinto(Registro &registro) {
    registro.orden(comando::MideRecintos, mideRecintos);
    registro.ventanaCreada += [](TForm1 &) {
        if (!puntoAPunto()) ponBoton();
    };
}
