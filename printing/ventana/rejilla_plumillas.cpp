// The grid of pens.
#include "rejilla_plumillas.h"

#include "propiedades/colores.h"
#include "textos_impresion.h"
#include "textos_programa.h"
#include "unidades.h"

#include <QHeaderView>
#include <QLineEdit>
#include <QTableWidget>

using namespace engine;

namespace {

enum Columna { Dibujo, Impresora, Grosor };

QString nombre(int color) {
    return color == 7 ? QString(textos::Negro) : NombreColor(Color(color));
}

QString texto(int grosor) {
    return FormatoFijo(grosor / 100., 2);
}

} // namespace

RejillaPlumillas::RejillaPlumillas(QTableWidget &t, QComboBox &c, QComboBox &g, Plumillas &p, const Document &documento)
    : QObject(&t), tabla(t), listaColores(c), listaGrosores(g), plumillas(p), paleta(documento.settings().palette) {
    paleta[0] = 0xFFFFFF;
    paleta[7] = 0;
    const std::set<int> usados = SalvaColores(documento);
    colores.assign(usados.begin(), usados.end());
    tabla.setRowCount(int(colores.size()));
    for (int columna = Dibujo; columna <= Grosor; ++columna) {
        tabla.horizontalHeaderItem(columna)->setText(textos::TitulosPlumillas[columna]);
        tabla.setColumnWidth(columna,
                             std::max(tabla.columnWidth(columna), tabla.horizontalHeader()->sectionSizeHint(columna)));
    }
    for (int fila = 0; fila < tabla.rowCount(); ++fila)
        for (int columna = Dibujo; columna <= Grosor; ++columna) {
            auto *celda = new QTableWidgetItem;
            if (columna == Grosor) celda->setTextAlignment(Qt::AlignRight | Qt::AlignVCenter);
            tabla.setItem(fila, columna, celda);
        }
    tabla.selectRow(0);
    inicializaColores();

    tabla.viewport()->setMouseTracking(true);
    tabla.viewport()->installEventFilter(this);
    connect(&tabla, &QTableWidget::itemSelectionChanged, this, [this] {
        anterior = comun;
        colorSeleccion();
        emit seleccionada();
    });
    connect(&tabla, &QTableWidget::cellDoubleClicked, this, &RejillaPlumillas::pulsaDosVeces);
    connect(&listaColores, &QComboBox::activated, this, [this](int cual) {
        if (cual < listaColores.count() - 1) return coloraRango(listaColores.itemData(cual).toInt());
        const auto otro = SeleccionaColor(&listaColores, Color(comun.color), paleta, Heredados::No);
        otro ? coloraRango(*otro) : muestraComun();
    });
    const auto leeGrosor = [this] {
        const int grosor = int((LeeNumeroDecimal(listaGrosores.currentText()).value_or(0) + 0.002) * 100);
        grosor >= 1 && grosor <= Plumillas::maximo ? gruesoaRango(grosor) : muestraComun();
    };
    connect(&listaGrosores, &QComboBox::activated, this, leeGrosor);
    connect(listaGrosores.lineEdit(), &QLineEdit::editingFinished, this, [this, leeGrosor] {
        listaGrosores.lineEdit()->isModified() ? leeGrosor() : muestraComun(); // given up
    });
}

void RejillaPlumillas::inicializaColores() {
    listaColores.clear();
    listaColores.addItem(textos::TitulosPlumillas[0], 0);
    for (int basico = 1; basico <= 7; ++basico)
        nuevoColor(basico);
    listaColores.addItem(textos::NombresColor.back());
    listaGrosores.clear();
    for (int fila = 0; fila < tabla.rowCount(); ++fila)
        muestraFila(fila);
    colorSeleccion();
    anterior = {};
}

std::set<int> RejillaPlumillas::elegidos() const {
    std::set<int> elegidos;
    for (const QModelIndex &fila : tabla.selectionModel()->selectedRows())
        elegidos.insert(colores[fila.row()]);
    return elegidos;
}

void RejillaPlumillas::muestraFila(int fila) {
    const int dibujo = colores[fila], impresora = plumillas.color(dibujo), grosor = plumillas.grosor(dibujo);
    for (const auto &[columna, color] : {std::pair{Dibujo, dibujo}, {Impresora, impresora}}) {
        tabla.item(fila, columna)->setText(nombre(color));
        tabla.item(fila, columna)->setIcon(MuestraColor(QColor::fromRgb(paleta[color])));
    }
    tabla.item(fila, Grosor)->setText(texto(grosor));
    nuevoColor(impresora);
    nuevoGrueso(grosor);
}

void RejillaPlumillas::colorSeleccion() {
    const std::set<int> elegidas = elegidos();
    comun = {};
    if (!elegidas.empty()) comun = {plumillas.color(*elegidas.begin()), plumillas.grosor(*elegidas.begin())};
    for (const int color : elegidas) {
        if (plumillas.color(color) != comun.color) comun.color = 0;
        if (plumillas.grosor(color) != comun.grosor) comun.grosor = 0;
    }
    muestraComun();
}

void RejillaPlumillas::muestraComun() {
    listaColores.setCurrentIndex(comun.color ? listaColores.findData(comun.color) : -1);
    listaGrosores.setCurrentIndex(comun.grosor ? listaGrosores.findText(texto(comun.grosor)) : -1);
    if (!comun.grosor) listaGrosores.clearEditText();
}

void RejillaPlumillas::coloraRango(int color) {
    for (const QModelIndex &fila : tabla.selectionModel()->selectedRows()) {
        const int dibujo = colores[fila.row()];
        plumillas.colores[dibujo] = color ? color : dibujo;
        muestraFila(fila.row());
    }
    colorSeleccion();
    emit cambiada();
}

void RejillaPlumillas::gruesoaRango(int grosor) {
    for (const QModelIndex &fila : tabla.selectionModel()->selectedRows()) {
        plumillas.grosores[colores[fila.row()]] = grosor;
        muestraFila(fila.row());
    }
    colorSeleccion();
    emit cambiada();
}

// Hands the colour or the width of the rows that were selected before on to this one.
void RejillaPlumillas::pulsaDosVeces(int fila, int columna) {
    const int dibujo = colores[fila];
    if (columna == Dibujo)
        plumillas.colores[dibujo] = dibujo;
    else if (columna == Impresora && anterior.color)
        plumillas.colores[dibujo] = anterior.color;
    else if (columna == Grosor && anterior.grosor)
        plumillas.grosores[dibujo] = anterior.grosor;
    else
        return;
    muestraFila(fila);
    colorSeleccion();
    emit cambiada();
}

void RejillaPlumillas::nuevoColor(int color) {
    if (listaColores.findData(color) >= 0) return;
    const int sitio = color <= 7 ? listaColores.count() : listaColores.count() - 1; // before "Otro..."
    listaColores.insertItem(sitio, MuestraColor(QColor::fromRgb(paleta[color])), nombre(color), color);
}

void RejillaPlumillas::nuevoGrueso(int grosor) {
    if (listaGrosores.findText(texto(grosor)) >= 0) return;
    int sitio = 0;
    while (sitio < listaGrosores.count() && listaGrosores.itemText(sitio).toDouble() < grosor / 100.)
        ++sitio;
    listaGrosores.insertItem(sitio, texto(grosor));
}

// The pointer over the grid ends what is typed elsewhere.
bool RejillaPlumillas::eventFilter(QObject *, QEvent *evento) {
    if (evento->type() == QEvent::MouseMove && !tabla.hasFocus()) tabla.setFocus();
    return false;
}
