// ASIGNAR: which references openings and walls get, by what they are and how they are drawn.
#include "ordenes_toma.h"

#include "acciones.h"
#include "arbol_atributos.h"
#include "cambios.h"
#include "celda_asignacion.h"
#include "comandos.h"
#include "dialogo.h"
#include "referencias.h"
#include "registro.h"
#include "toma.h"
#include "traduccion.h"
#include "ui_asigna_referencias.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QHeaderView>

using namespace engine;
using namespace medicion;

namespace {

constexpr const char *campos[] = {"Color", "Capa", "TipoLin", "Grueso"}; // by Atributo
constexpr int fijas = 2;                                                 // reference and element

// The user may put the attributes in another order: the first one counts most.
void preparaOrden(Rejilla &rejilla, const Registros &lista) {
    QHeaderView &cabecera = *rejilla.horizontalHeader();
    // Places are filled from left to right, so a later move does not disturb the columns already
    // set: the first attribute goes to place 2, the next to 3. The signal is connected only
    // afterwards, so these moves do not write to ordenAtributos while it is being read.
    for (int lugar = 0; lugar < int(ordenAtributos.size()); ++lugar)
        cabecera.moveSection(cabecera.visualIndex(lista.columna(campos[int(ordenAtributos[std::size_t(lugar)])])),
                             fijas + lugar);
    cabecera.setSectionsMovable(true);
    cabecera.setToolTip(Traduce("Arrastre Color, Capa, Tipo de línea y Grueso: el primero decide antes"));
    QObject::connect(&cabecera, &QHeaderView::sectionMoved, &rejilla, [&] {
        // A fixed column that was pushed away is moved back first, and that move emits the signal
        // again. Only a call that finds both in their places goes on to store the order; otherwise
        // an attribute in place 0 or 1 would give a negative index below.
        for (int columna = 0; columna < fijas; ++columna)
            if (cabecera.visualIndex(columna) != columna)
                return cabecera.moveSection(cabecera.visualIndex(columna), columna); // comes here again
        // Visual place less the two fixed columns gives the rank: an attribute dragged to place 2
        // gets index 0 and decides first.
        for (const Atributo atributo : {Atributo::Color, Atributo::Capa, Atributo::TipoLinea, Atributo::Grosor})
            ordenAtributos[std::size_t(cabecera.visualIndex(lista.columna(campos[int(atributo)])) - fijas)] = atributo;
    });
}

void preparaRejilla(Ui::FSelAtributos &ui, Document &documento, Listas &listas) {
    Rejilla &rejilla = *ui.GridAsignaciones;
    Registros &lista = listas.T_Asignaciones;
    rejilla.muestraLista(lista, {}, &listas.P_Referencias);
    // A view does not take ownership of its delegates, so celdas is given the grid when it is
    // made. One delegate serves all five columns.
    auto *celdas = new CeldaAsignacion(documento, &rejilla);
    for (const char *campo : {"Elemento", "Color", "Capa", "TipoLin", "Grueso"})
        rejilla.setItemDelegateForColumn(lista.columna(campo), celdas);
    rejilla.viste = [](const QModelIndex &, QStyleOptionViewItem &opcion) { opcion.backgroundBrush = {}; };
    rejilla.setEditTriggers(Rejilla::DoubleClicked | Rejilla::EditKeyPressed | Rejilla::AnyKeyPressed);
    rejilla.preguntaAlBorrar = false;
    // A plain click opens a choice cell at once. Cells of other formats wait for one of the edit
    // triggers set above.
    QObject::connect(&rejilla, &QTableView::clicked, &rejilla, [&](const QModelIndex &celda) {
        const bool varias = QApplication::keyboardModifiers() != Qt::NoModifier; // more cells are being selected
        if (!varias && lista.columna(celda.column()).formato == Formato::Eleccion) rejilla.edit(celda);
    });
    preparaOrden(rejilla, lista);

    // Each number is the step handed to salta, with its sign as the direction. Zero would be no
    // step at all, so it marks the button that deletes rows.
    for (const auto &[boton, filas] : {std::pair{ui.AsignacionPrimera, -Rejilla::Todas},
                                       {ui.AsignacionAnterior, -1},
                                       {ui.AsignacionSiguiente, 1},
                                       {ui.AsignacionUltima, Rejilla::Todas},
                                       {ui.AsignacionBorra, 0}}) {
        boton->setIcon(Icono(boton->property("icono").toString()));
        boton->setIconSize({16, 16});
        // filas is copied into the slot because the loop variable is gone when the button is
        // clicked; the grid can be held by reference, as the connection ends with it.
        QObject::connect(boton, &QToolButton::clicked, &rejilla,
                         [&rejilla, filas = filas] { filas ? rejilla.salta(filas) : rejilla.borraFilas(); });
    }
}

// The first of the new rows waits for its reference.
void anade(const Document &documento, Base &base, Ui::FSelAtributos &ui) {
    const std::vector<Asignacion> nuevas = AsignacionesPara(documento, AtributosElegidos(*ui.TreeView1));
    // Counted before writing, this is the index of the first new row: with 7 rows there it is 7.
    // It relies on new rows being shown after the old ones.
    const int primera = ui.GridAsignaciones->model()->rowCount();
    // With nothing to add, or when the transaction fails, the current row and the focus stay where
    // they were.
    if (nuevas.empty() || !EnTransaccion(base, [&] {
            for (const Asignacion &una : nuevas)
                Escribe(base, Lado::Proyecto, una);
        }))
        return;
    ui.GridAsignaciones->selectionModel()->setCurrentIndex(ui.GridAsignaciones->model()->index(primera, 0),
                                                           QItemSelectionModel::ClearAndSelect);
    ui.GridAsignaciones->setFocus();
}

void asignarReferencias(TForm1 &dibujo) {
    // Comes first, so that a refusal ends the command before the measurement is opened or a dialog
    // is built.
    if (!ExigeMediciones()) return;
    Modulo &modulo = ModuloDatosMedicion();
    Document &documento = dibujo.documento();
    QDialog dialogo(FIni);
    Ui::FSelAtributos ui;
    ui.setupUi(&dialogo);
    dialogo.resize(1024, 500);
    PreparaDialogo(dialogo);
    LlenaAtributos(*ui.TreeView1, documento, true);
    preparaRejilla(ui, documento, modulo.listas);
    // The slot refers to locals of this function. They are still there at each click, because
    // espera returns only when the dialog has a result.
    QObject::connect(ui.BAgregar, &QToolButton::clicked, &dialogo, [&] { anade(documento, modulo.base, ui); });
    // Added rows are written to the project while the dialog is open, so closing it is not enough
    // to cancel. Accepting copies the assignments of the project to the price base; cancelling
    // copies those of the price base back over the project.
    const bool vale = FIni->ejecutor.espera(dialogo) == QDialog::Accepted;
    // The price base keeps them for the next projects, and has those of before.
    EnTransaccion(modulo.base, [&] { CopiaAsignaciones(modulo.base, vale ? Lado::General : Lado::Proyecto); });
}

} // namespace

void RegistraAsignaReferencias(Registro &registro) {
    registro.orden(comando::AsignaReferencias, asignarReferencias);
}
