#include "celda_tecleada.h"

#include <QAbstractItemView>
#include <QApplication>
#include <QKeyEvent>
#include <QPlainTextEdit>

namespace {

constexpr auto abriendo = "abriendo", tecleada = "tecleada";

bool terminaCelda(const QObject &editor, const QKeyEvent &tecla) {
    if (qobject_cast<const QPlainTextEdit *>(&editor) || tecla.modifiers() & ~Qt::KeypadModifier) return false;
    const bool aUnLado = tecla.key() == Qt::Key_Left || tecla.key() == Qt::Key_Right;
    return tecla.key() == Qt::Key_Up || tecla.key() == Qt::Key_Down || (aUnLado && editor.property(tecleada).toBool());
}

} // namespace

CeldaTecleada::CeldaTecleada(QAbstractItemView *tabla) : QStyledItemDelegate(tabla) {}

bool CeldaTecleada::eventFilter(QObject *objeto, QEvent *evento) {
    auto *editor = static_cast<QWidget *>(objeto);
    if (evento->type() == QEvent::Show) { // a key that opens the cell comes at once
        editor->setProperty(abriendo, true);
        QMetaObject::invokeMethod(
            editor, [editor] { editor->setProperty(abriendo, false); }, Qt::QueuedConnection);
    }
    if (evento->type() == QEvent::FocusOut && !QApplication::activeWindow()) return false;
    if (evento->type() != QEvent::KeyPress) return QStyledItemDelegate::eventFilter(editor, evento);
    const auto &tecla = *static_cast<QKeyEvent *>(evento);
    if (editor->property(abriendo).toBool() && tecla.key() != Qt::Key_F2) editor->setProperty(tecleada, true);
    const bool flecha = terminaCelda(*editor, tecla);
    editor->setProperty(ConFlecha, flecha);
    if (!flecha) return QStyledItemDelegate::eventFilter(editor, evento);
    emit commitData(editor);
    emit closeEditor(editor, SubmitModelCache);
    QKeyEvent sigue(QEvent::KeyPress, tecla.key(), Qt::NoModifier);
    QCoreApplication::sendEvent(parent(), &sigue);
    return true;
}
