// The layer dialog.
#include "edita_capas.h"

#include "colores.h"
#include "dialogo.h"
#include "grosores.h"
#include "tabla_capas.h"
#include "tipos_linea.h"
#include "traduccion.h"
#include "ui_edita_capas.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

using namespace engine;

namespace {

// Needs the model already set on the view, because the widths are measured from its headers and
// cells.
void preparaTabla(QTableView &vista) {
    vista.verticalHeader()->hide();
    vista.verticalHeader()->setDefaultSectionSize(24);
    vista.setIconSize({16, 16});
    // QTableView makes sizeHintForColumn protected while its base class has it public, hence the
    // reference to the base.
    const QAbstractItemView &celdas = vista;
    QHeaderView &cabecera = *vista.horizontalHeader();
    cabecera.setHighlightSections(false);
    cabecera.setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    cabecera.setSectionResizeMode(TablaCapas::Nombre, QHeaderView::Stretch);
    // The widest of three wins: a column of 64 whose heading needs 70 and whose cells need 40 gets
    // 70. The name column stretches over what is left.
    for (const auto &[columna, ancho] : {std::pair{TablaCapas::Visible, 64},
                                         {TablaCapas::Bloqueada, 84},
                                         {TablaCapas::Color, 110},
                                         {TablaCapas::TipoLinea, 130},
                                         {TablaCapas::Grosor, 110}})
        cabecera.resizeSection(columna, std::max({ancho, cabecera.sectionSizeHint(columna),
                                                  celdas.sizeHintForColumn(columna)})); // desktops have larger fonts
}

} // namespace

// The dialog works on `tabla`, and the document receives the result through aplica at the end. The
// connected lambdas refer to local variables, which holds because espera returns before this
// function does.
void EditaCapas(TForm1 &dibujo) {
    Document &documento = dibujo.documento();
    if (documento.activeViewport()) { // what shows there is up to the layer groups of the sheet
        FIni->AnadeHistorial(Traduce("Salga de la ventana de la hoja para cambiar las capas"));
        return;
    }
    QDialog dialogo(FIni);
    const auto ui = PreparaDialogo<Ui::FCapas>(dialogo);
    TablaCapas tabla(documento, &dialogo);
    ui.Capas->setModel(&tabla);
    preparaTabla(*ui.Capas);

    // Is -1 while no cell is current, which the buttons below have to cope with.
    const auto fila = [&] { return ui.Capas->currentIndex().row(); };
    const auto elige = [&](int cual) { ui.Capas->setCurrentIndex(tabla.index(cual, TablaCapas::Nombre)); };
    const auto botones = [&] {
        ui.BBorrar->setEnabled(tabla.puedeBorrar(fila()));
        ui.BActual->setEnabled(fila() >= 0 && fila() != tabla.filaActual());
    };
    // The buttons depend on the contents of the table as well as on the current row, so both
    // signals refresh them.
    QObject::connect(&tabla, &TablaCapas::dataChanged, &dialogo, botones);
    QObject::connect(&tabla, &TablaCapas::rechazada, ui.Aviso, &QLabel::setText);
    QObject::connect(ui.Capas->selectionModel(), &QItemSelectionModel::currentChanged, &dialogo, botones);
    // The new row must be current before edit is called, since the editor opens on the current
    // cell, the name.
    QObject::connect(ui.BNueva, &QPushButton::clicked, &dialogo, [&] {
        elige(tabla.anade());
        ui.Capas->edit(ui.Capas->currentIndex());
    });
    QObject::connect(ui.BBorrar, &QPushButton::clicked, &dialogo, [&] { tabla.borra(fila()); });
    QObject::connect(ui.BActual, &QPushButton::clicked, &dialogo, [&] { tabla.ponActual(fila()); });
    // A click on a mark turns it; on a look it opens its choice.
    QObject::connect(ui.Capas, &QTableView::clicked, &dialogo, [&](const QModelIndex &celda) {
        const Layer &capa = tabla.capa(celda.row());
        // Takes the optional result of a choice and the member of Layer it belongs to. A cancelled
        // choice is empty and leaves the layer alone; one lambda thus serves colour, line type and
        // weight.
        const auto pon = [&](auto valor, auto Layer::*campo) {
            if (valor) tabla.cambia(celda.row(), [&](Layer &c) { c.*campo = *valor; });
        };
        switch (celda.column()) {
        case TablaCapas::Visible:
        case TablaCapas::Bloqueada:
            tabla.conmuta(celda.row(), static_cast<TablaCapas::Columna>(celda.column()));
            break;
        case TablaCapas::Color:
            pon(SeleccionaColor(&dialogo, capa.color, documento.settings().palette, Heredados::No), &Layer::color);
            break;
        case TablaCapas::TipoLinea:
            pon(SeleccionaTipoLinea(&dialogo, documento, capa.linetype, false), &Layer::linetype);
            break;
        case TablaCapas::Grosor:
            pon(SeleccionaGrosor(&dialogo, capa.weight), &Layer::weight);
            break;
        }
    });

    // Stands after the connections so that making this row current also sets the state of the
    // buttons.
    elige(tabla.filaActual());
    // On cancel the table is simply dropped with its edits, and aplica is not reached.
    if (FIni->ejecutor.espera(dialogo) == QDialog::Accepted) tabla.aplica(documento);
}
