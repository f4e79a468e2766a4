#include "celda.h"

#include "colores_medicion.h"
#include "combo_calidad.h"
#include "rejilla.h"

#include <QHelpEvent>
#include <QPlainTextEdit>
#include <QToolTip>

using namespace medicion;

namespace {

const Columna &columnaDe(const QModelIndex &celda) {
    return static_cast<const Registros *>(celda.model())->columna(celda.column());
}
const Rejilla &rejillaDe(const QStyleOptionViewItem &opcion) {
    return *static_cast<const Rejilla *>(opcion.widget);
}

QColor mezcla(const QColor &color, const QColor &fondo, float parte) {
    const auto canal = [parte](float a, float b) { return a * parte + b * (1 - parte); };
    return QColor::fromRgbF(canal(color.redF(), fondo.redF()), canal(color.greenF(), fondo.greenF()),
                            canal(color.blueF(), fondo.blueF()));
}

} // namespace

void Celda::initStyleOption(QStyleOptionViewItem *opcion, const QModelIndex &celda) const {
    QStyledItemDelegate::initStyleOption(opcion, celda);
    const Rejilla &rejilla = rejillaDe(*opcion);
    const Columna &columna = columnaDe(celda);
    const QVariant valor = celda.data(Qt::EditRole);
    if (columna.formato == Formato::Memo)
        opcion->text = valor.toString().isEmpty() ? QString() : QString("···");
    else if (columna.formato != Formato::Casilla)
        opcion->text = TextoDe(valor, columna.formato);
    opcion->displayAlignment = Qt::AlignVCenter | (EsNumero(columna.formato) ? Qt::AlignRight : Qt::AlignLeft);

    // What can't be changed among what can be
    if (!columna.editable && rejilla.registros()->definicion().cambia) opcion->backgroundBrush = FondoFijo();
    if (rejilla.viste) rejilla.viste(celda, *opcion);
    // The current row decides what the lists below show, so it stays marked.
    if (rejilla.currentIndex().row() == celda.row()) {
        const QPalette &paleta = opcion->palette;
        const QColor fondo = opcion->backgroundBrush.style() == Qt::NoBrush ? paleta.color(QPalette::Base)
                                                                            : opcion->backgroundBrush.color();
        opcion->backgroundBrush = mezcla(paleta.color(QPalette::Highlight), fondo, 0.22F);
    }
    opcion->state &= ~QStyle::State_MouseOver;
}

// What the cell has no room for
bool Celda::helpEvent(QHelpEvent *evento, QAbstractItemView *rejilla, const QStyleOptionViewItem &opcion,
                      const QModelIndex &celda) {
    if (evento->type() != QEvent::ToolTip || !celda.isValid()) return false;
    QStyleOptionViewItem esta = opcion;
    initStyleOption(&esta, celda);
    QString texto;
    if (columnaDe(celda).formato == Formato::Memo)
        texto = celda.data().toString();
    else if (esta.fontMetrics.horizontalAdvance(esta.text) + 8 > esta.rect.width())
        texto = esta.text;
    QToolTip::showText(evento->globalPos(),
                       texto.isEmpty() ? texto : "<p style='white-space:pre-wrap'>" + texto.toHtmlEscaped(), rejilla);
    return true;
}

void Celda::paint(QPainter *pintor, const QStyleOptionViewItem &opcion, const QModelIndex &celda) const {
    QStyleOptionViewItem sinFoco = opcion;
    sinFoco.state &= ~QStyle::State_HasFocus;
    QStyledItemDelegate::paint(pintor, sinFoco, celda);
    if (!(opcion.state & QStyle::State_HasFocus)) return;
    pintor->save();
    pintor->setPen(QPen(opcion.palette.color(QPalette::Highlight), 2));
    pintor->drawRect(opcion.rect.adjusted(1, 1, -1, -1));
    pintor->restore();
}

QWidget *Celda::createEditor(QWidget *padre, const QStyleOptionViewItem &opcion, const QModelIndex &celda) const {
    const Columna &columna = columnaDe(celda);
    const QAbstractItemModel *codigos = rejillaDe(opcion).codigos();
    if (columna.formato == Formato::Memo) {
        auto *texto = new QPlainTextEdit(padre);
        texto->setTabChangesFocus(true);
        return texto;
    }
    if (codigos && columna.formato == Formato::Codigo) {
        auto *combo = new ComboCalidad(padre);
        combo->llena(*codigos);
        combo->setFrame(false);
        return combo;
    }
    auto *linea = new QLineEdit(padre);
    linea->setFrame(false);
    if (EsNumero(columna.formato)) linea->setAlignment(Qt::AlignRight);
    return linea;
}

void Celda::setEditorData(QWidget *editor, const QModelIndex &celda) const {
    const QString texto = TextoParaEditar(celda.data(Qt::EditRole), columnaDe(celda).formato);
    if (auto *combo = qobject_cast<ComboCalidad *>(editor)) {
        combo->setEditText(texto);
        combo->lineEdit()->selectAll();
    } else if (auto *memo = qobject_cast<QPlainTextEdit *>(editor)) {
        memo->setPlainText(texto);
    } else if (auto *linea = qobject_cast<QLineEdit *>(editor); linea && !linea->isModified()) {
        linea->setText(texto); // not while something is being typed and the list is read again
    }
}

QString Celda::tecleado(const QWidget &editor) {
    if (const auto *combo = qobject_cast<const ComboCalidad *>(&editor)) return combo->codigo();
    if (const auto *memo = qobject_cast<const QPlainTextEdit *>(&editor)) return memo->toPlainText();
    if (const auto *linea = qobject_cast<const QLineEdit *>(&editor)) return linea->text();
    return {};
}

void Celda::setModelData(QWidget *editor, QAbstractItemModel *modelo, const QModelIndex &celda) const {
    const Formato formato = columnaDe(celda).formato;
    const QVariant antes = celda.data(Qt::EditRole);
    const QString texto = tecleado(*editor);
    if (texto == TextoParaEditar(antes, formato)) return; // which may have fewer decimals
    if (const QVariant nuevo = ValorDe(texto, formato, antes); nuevo != antes) modelo->setData(celda, nuevo);
}

void Celda::updateEditorGeometry(QWidget *editor, const QStyleOptionViewItem &opcion, const QModelIndex &) const {
    QRect lugar = opcion.rect;
    const QRect todo = editor->parentWidget()->rect();
    if (qobject_cast<QPlainTextEdit *>(editor)) {
        lugar.setSize({std::min(360, todo.width()), std::min(130, todo.height())});
    } else if (qobject_cast<ComboCalidad *>(editor)) {
        lugar.setWidth(std::max(lugar.width(), 90));
    }
    lugar.moveRight(std::min(lugar.right(), todo.right()));
    lugar.moveBottom(std::min(lugar.bottom(), std::max(todo.bottom(), opcion.rect.bottom())));
    editor->setGeometry(lugar);
}

// In a text of several lines Enter begins the next one, and Ctrl+Enter ends it.
bool Celda::eventFilter(QObject *editor, QEvent *evento) {
    if (evento->type() == QEvent::KeyPress && qobject_cast<QPlainTextEdit *>(editor)) {
        const auto &tecla = *static_cast<QKeyEvent *>(evento);
        const bool intro = tecla.key() == Qt::Key_Return || tecla.key() == Qt::Key_Enter;
        if (intro && tecla.modifiers() & Qt::ControlModifier) {
            emit commitData(static_cast<QWidget *>(editor));
            emit closeEditor(static_cast<QWidget *>(editor), SubmitModelCache);
            return true;
        }
    }
    return QStyledItemDelegate::eventFilter(editor, evento);
}
