/*
 * Shows the cells of the assignment table as layer, colour, linetype or weight, and edits them
 * with a drop-down list. The column's field decides both the display and the options. A choice
 * from the list is committed at once, while the entry for other values closes the editor first and
 * then opens a dialog that writes straight to the model. A null value means that nothing is
 * assigned, and the sentinel otro must not reach the model.
 */
#include "celda_asignacion.h"

#include "acciones.h"
#include "carpinteria.h"
#include "clases_elemento.h"
#include "comprobaciones.h"
#include "propiedades/colores.h"
#include "propiedades/grosores.h"
#include "propiedades/tipos_linea.h"
#include "registros.h"
#include "textos_programa.h"
#include "traduccion.h"

#include <QComboBox>
#include <QTimer>

using namespace engine;
using namespace medicion;

namespace {

struct Opcion {
    QVariant valor;
    QString texto;
    QIcon icono{};
};
// Compared with the values of the rows, so it has to differ from any real one; those of colours
// and linetypes are numbers.
const QVariant otro = "otro"; // opens the dialog with all of them

// The cast is unchecked: the model of the view has to be a Registros itself, not a proxy over one.
QByteArray campoDe(const QModelIndex &celda) {
    return static_cast<const Registros *>(celda.model())->columna(celda.column()).campo;
}

Opcion colorDe(const Document &documento, Color color) {
    return {color, NombreColor(color), MuestraColor(ColorEnPantalla(color, documento.settings().palette))};
}

// The order of the rows matters: filaDe takes the last one for a value that it does not find.
std::vector<Opcion> opciones(const Document &documento, const QByteArray &campo, const QVariant &ahora) {
    std::vector<Opcion> todas;
    if (campo == "Color") {
        std::set<Color> usados = CompruebaColores(documento).colores;
        // The colour of the cell may be used nowhere in the drawing. Without its own row the list
        // would open on the last one, and committing would erase the assignment.
        if (!ahora.isNull()) usados.insert(Color(ahora.toInt()));
        for (const Color primero : {colorByLayer, colorByBlock})
            todas.push_back(colorDe(documento, primero));
        // The first seven are offered in any case, the others only when in use.
        for (Color color = 1; color < colorByBlock; ++color)
            if (color <= 7 || usados.contains(color)) todas.push_back(colorDe(documento, color));
    } else if (campo == "Capa") {
        for (const Layer &capa : documento.layers())
            todas.push_back({capa.name, capa.name});
        std::ranges::sort(todas, {}, [](const Opcion &una) { return una.texto.toLower(); });
    } else if (campo == "TipoLin") {
        for (const TipoLinea &tipo : TiposLinea(documento))
            todas.push_back({tipo.codigo, tipo.texto});
    } else {
        // Rounded to three decimals because a float widened to double is not the decimal number:
        // 0.15 would become 0.1500000060 and not equal the 0.15 that setModelData stores.
        for (const float grosor : ListaGrosores(CompruebaColores(documento).gruesos))
            todas.push_back({std::round(double(grosor) * 1000) / 1000, TextoGrosor(grosor)});
    }
    if (campo == "Color" || campo == "TipoLin") todas.push_back({otro, textos::NombresColor.back()});
    // Its null value clears the cell. It stays last, as the fallback of filaDe.
    todas.push_back({{}, Traduce("Ninguno")});
    return todas;
}

int filaDe(const QComboBox &lista, const QVariant &valor) {
    for (int fila = 0; fila < lista.count(); ++fila)
        if (lista.itemData(fila) == valor) return fila;
    return lista.count() - 1;
}

} // namespace

// The base class fills in the option first; what is set here replaces it. A null value, or a
// linetype that is not in the list, keeps the text of the base class.
void CeldaAsignacion::initStyleOption(QStyleOptionViewItem *opcion, const QModelIndex &celda) const {
    Celda::initStyleOption(opcion, celda);
    const QVariant valor = celda.data(Qt::EditRole);
    const QByteArray campo = campoDe(celda);
    opcion->displayAlignment = Qt::AlignVCenter | Qt::AlignLeft;
    if (valor.isNull()) return;
    if (campo == "Elemento") {
        const auto &filas = *static_cast<const Registros *>(celda.model());
        opcion->icon = Icono(IconoDeImagen(filas.valor(celda.row(), "Imagen").toInt()));
        opcion->text = Traduce(TamanosCarpinteria(valor.toString()));
    } else if (campo == "Color") {
        const Opcion color = colorDe(documento, Color(valor.toInt()));
        opcion->icon = color.icono;
        opcion->text = color.texto;
    } else if (campo == "TipoLin") {
        for (const TipoLinea &tipo : TiposLinea(documento))
            if (tipo.codigo == valor.toInt()) opcion->text = tipo.texto;
    } else if (campo == "Capa") {
        opcion->text = valor.toString();
    } else if (campo == "Grueso") {
        opcion->text = TextoGrosor(valor.toFloat());
    }
    // Qt draws the icon only with this flag, and an icon set here comes after the base class has
    // chosen the flags.
    if (!opcion->icon.isNull()) opcion->features |= QStyleOptionViewItem::HasDecoration;
}

QWidget *CeldaAsignacion::createEditor(QWidget *padre, const QStyleOptionViewItem &, const QModelIndex &celda) const {
    auto *lista = new QComboBox(padre);
    const QByteArray campo = campoDe(celda);
    lista->setObjectName(campo == "Color" ? "ColorBox1" : campo == "TipoLin" ? "ComboTiposlin" : campo);
    lista->setMaxVisibleItems(16);
    lista->setEditable(campo == "Grueso");
    lista->setInsertPolicy(QComboBox::NoInsert);
    if (lista->isEditable()) lista->setCompleter(nullptr); // 0.1 is not 0.15
    for (const Opcion &una : opciones(documento, campo, celda.data(Qt::EditRole)))
        lista->addItem(una.icono, una.texto, una.valor);
    lista->setStyleSheet("QComboBox{combobox-popup:0}"); // below the cell, not over it
    lista->view()->setMinimumWidth(lista->view()->sizeHintForColumn(0) + 30);
    // An index that follows its row, since the dialog opens after the editor has closed and rows
    // may have moved by then.
    const QPersistentModelIndex esta(celda);
    auto *yo = const_cast<CeldaAsignacion *>(this);
    // The signal activated comes only from the user's choice, so setEditorData can set the row
    // without committing anything.
    connect(lista, &QComboBox::activated, this, [=](int fila) { yo->elige(lista, esta, fila); });
    // Put off until the event loop runs, when the view has placed and filled the editor. With the
    // list as context, nothing happens if it is destroyed before.
    QTimer::singleShot(0, lista, [lista] {
        if (lista->hasFocus()) lista->showPopup();
    });
    return lista;
}

// The row is read and the value committed before closeEditor, after which the view disposes of the
// list. The dialog is queued so that it does not run inside the signal of that same list.
void CeldaAsignacion::elige(QComboBox *lista, const QPersistentModelIndex &celda, int fila) {
    const bool otra = lista->itemData(fila) == otro;
    if (!otra) emit commitData(lista);
    emit closeEditor(lista);
    if (otra)
        QMetaObject::invokeMethod(
            this, [=, this] { eligeOtro(celda); }, Qt::QueuedConnection);
}

void CeldaAsignacion::eligeOtro(const QPersistentModelIndex &celda) {
    // The row may have been removed while the call was queued, and again while the dialog was
    // open; hence the second test below.
    if (!celda.isValid()) return;
    const QVariant ahora = celda.data(Qt::EditRole);
    std::optional<int> elegido;
    if (campoDe(celda) == "Color")
        elegido = SeleccionaColor(rejilla, Color(ahora.toInt()), documento.settings().palette, Heredados::CapaYBloque);
    else
        elegido = SeleccionaTipoLinea(rejilla, documento, ahora.isNull() ? linetypeByLayer : ahora.toInt());
    if (elegido && celda.isValid()) rejilla->model()->setData(celda, *elegido);
}

void CeldaAsignacion::setEditorData(QWidget *editor, const QModelIndex &celda) const {
    auto *lista = static_cast<QComboBox *>(editor);
    lista->setCurrentIndex(filaDe(*lista, celda.data(Qt::EditRole)));
}

// A typed text counts only where it differs from that of the current row; otherwise the data of
// the row is taken. Text that cannot be read as a weight gives null and clears the cell.
void CeldaAsignacion::setModelData(QWidget *editor, QAbstractItemModel *modelo, const QModelIndex &celda) const {
    const auto *lista = static_cast<const QComboBox *>(editor);
    QVariant valor = lista->currentData();
    if (lista->isEditable() && lista->currentText() != lista->itemText(lista->currentIndex())) {
        const auto tecleado = LeeGrosor(lista->currentText());
        valor = tecleado ? QVariant(std::round(double(*tecleado) * 1000) / 1000) : QVariant();
    }
    // The view may also commit by itself, for instance when the editor loses focus with that row
    // current.
    if (valor != otro) modelo->setData(celda, valor);
}
