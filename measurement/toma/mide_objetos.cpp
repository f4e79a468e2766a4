// MOBJETOS: what the user selects stands in the measurement: blocks as objects, figures by their length and area.
#include "ordenes_toma.h"

#include "arbol.h"
#include "banda.h"
#include "cambios.h"
#include "comandos.h"
#include "dialogo.h"
#include "modulo.h"
#include "objetos_medidos.h"
#include "registro.h"
#include "seleccion.h"
#include "ui_mide_objetos.h"
#include "unidades.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;
using namespace medicion;

namespace {

OpcionesObjetos ultimas; // as the user left them
bool marca = true;

bool pide(const ObjetosMedidos &medido, Modulo &modulo) {
    QDialog dialogo(FIni);
    Ui::FMObjetos ui;
    ui.setupUi(&dialogo);
    PreparaDialogo(dialogo);
    ui.EtiPerimetrorecinto->setText(FormatoFijo(medido.perimetro, 2));
    ui.EtiSupRecinto->setText(FormatoFijo(medido.area, 2));
    ui.EtiObjetosrecinto->setText(QString::number(medido.objetos.size()));
    for (const QString &nombre : CaptaRecintos(modulo.base))
        if (ui.EdNuevoRecinto->findText(nombre) < 0) ui.EdNuevoRecinto->addItem(nombre);
    ui.EdNuevoRecinto->model()->sort(0);
    ui.EdNuevoRecinto->lineEdit()->setMaxLength(10);
    ui.EdNuevoRecinto->setEditText(ultimas.nombre);
    ui.EdNuevoRecinto->setFocus();
    ui.EdNuevoRecinto->lineEdit()->selectAll();

    const std::pair<QCheckBox *, bool *> casillas[]{{ui.CbNuevoRecinto, &ultimas.nuevo},
                                                    {ui.CbVertical, &ultimas.perimetro},
                                                    {ui.CbAgrupar, &ultimas.agrupaPerimetro},
                                                    {ui.CbSuelo, &ultimas.superficie},
                                                    {ui.cxCheckBox1, &ultimas.agrupaSuperficie},
                                                    {ui.CbObjetos, &ultimas.objetos},
                                                    {ui.CbMarcar, &marca}};
    const std::pair<ComboCalidad *, QString *> calidades[]{{ui.ComboVertical, &ultimas.calidadV},
                                                           {ui.ComboSuelo, &ultimas.calidadS}};
    for (const auto &[casilla, valor] : casillas)
        casilla->setChecked(*valor);
    for (const auto &[combo, valor] : calidades) {
        combo->llena(modulo.listas.P_Referencias);
        combo->setEditText(*valor);
    }
    if (!modulo.listas.T_Recintos.actual()) ui.CbNuevoRecinto->setChecked(true);
    ui.EdNuevoRecinto->setEnabled(ui.CbNuevoRecinto->isChecked());
    QObject::connect(ui.CbNuevoRecinto, &QCheckBox::toggled, ui.EdNuevoRecinto, &QWidget::setEnabled);
    const auto ponCalidades = [&](const QString &final) {
        ui.ComboVertical->setEditText("IV-" + final);
        ui.ComboSuelo->setEditText("IS-" + final);
    };
    QObject::connect(ui.BitBtn3, &QPushButton::clicked, &dialogo, [&] { ponCalidades("TIPO"); });
    QObject::connect(ui.BitBtn4, &QPushButton::clicked, &dialogo, [&] {
        const QString nombre = ui.EdNuevoRecinto->currentText();
        if (nombre.size() >= 3) ponCalidades(nombre.left(3).toUpper());
    });
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return false;

    for (const auto &[casilla, valor] : casillas)
        *valor = casilla->isChecked();
    for (const auto &[combo, valor] : calidades)
        *valor = combo->codigo();
    ultimas.nombre = ui.EdNuevoRecinto->currentText();
    return !ultimas.nuevo || !ultimas.nombre.isEmpty();
}

void mide(TForm1 &dibujo, std::span<const Id> elegidos, Modulo &modulo) {
    Document &documento = dibujo.documento();
    const ObjetosMedidos medido = LeeObjetos(documento, elegidos);
    dibujo.MotorDibujo->setHighlight(elegidos);
    const bool vale = pide(medido, modulo);
    dibujo.MotorDibujo->setHighlight({});
    if (!vale) return;
    Listas &listas = modulo.listas;
    qint64 recinto = 0;
    const bool hecho = Haz(modulo.base, [&] {
        recinto =
            AnadeObjetosMedidos(modulo.base, medido, ultimas, listas.T_Plantas.actual(), listas.T_Recintos.actual());
    });
    if (!hecho) return;
    listas.T_Recintos.ve(recinto);
    if (auto *banda = FIni->findChild<Banda *>("Panel3"); banda && ultimas.objetos && !medido.objetos.isEmpty())
        banda->abre(banda->widget(1));
    if (!marca) return;
    Undo paso(documento, "Medir objetos");
    for (const Id id : medido.marcas)
        documento.add(Shape(documento[id].shape));
    paso.commit();
}

void mideObjetos(TForm1 &dibujo) {
    Modulo *modulo = EmpiezaToma();
    while (modulo && dibujo.sigue()) {
        const std::vector<Id> elegidos = SeleccionaEntidades(*dibujo.MotorDibujo);
        if (elegidos.empty()) return;
        mide(dibujo, elegidos, *modulo);
    }
}

} // namespace

void RegistraMideObjetos(Registro &registro) {
    registro.orden(comando::MideObjetos, mideObjetos);
}
