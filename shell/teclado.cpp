// The keyboard's way to the drawing.
#include "teclado.h"

#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QAbstractButton>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMdiArea>
#include <QMdiSubWindow>
#include <QMenuBar>
#include <QPlainTextEdit>
#include <QTabBar>
#include <QToolBar>

namespace {

template <class Clase>
bool estaDentroDe(const QWidget *control) {
    while (control && !qobject_cast<const Clase *>(control))
        control = control->parentWidget();
    return control;
}

// Where text can be typed; a combo has the focus for its line.
QLineEdit *campoDe(QWidget &control) {
    auto *lista = qobject_cast<QComboBox *>(&control);
    return lista ? lista->lineEdit() : qobject_cast<QLineEdit *>(&control);
}

// Controls with keys of their own, such as the tables of a docked window, are not among them.
bool loTienePrestado(const QWidget &control) {
    const auto *lista = qobject_cast<const QComboBox *>(&control);
    return (lista && !lista->isEditable()) || estaDentroDe<QToolBar>(&control) ||
           qobject_cast<const QAbstractButton *>(&control) || qobject_cast<const QTabBar *>(&control) ||
           qobject_cast<const QMenuBar *>(&control) || qobject_cast<const QMdiArea *>(&control) ||
           qobject_cast<const QMdiSubWindow *>(&control) || qobject_cast<const QMainWindow *>(&control);
}

// Shift and its like, and accents that wait for their letter: the key that follows tells.
bool soloModifica(int tecla) {
    return (tecla >= Qt::Key_Shift && tecla <= Qt::Key_ScrollLock) || tecla == Qt::Key_AltGr ||
           (tecla >= Qt::Key_Dead_Grave && tecla <= Qt::Key_Dead_Longsolidusoverlay) || tecla == Qt::Key_unknown;
}

bool leSirve(const QLineEdit &campo, const QKeyEvent &tecla) {
    const bool hayTexto = !campo.text().isEmpty();
    if (tecla.matches(QKeySequence::Copy) || tecla.matches(QKeySequence::Cut)) return campo.hasSelectedText();
    if (tecla.matches(QKeySequence::Undo)) return hayTexto && campo.isUndoAvailable();
    if (tecla.matches(QKeySequence::Redo)) return campo.isRedoAvailable();
    if (tecla.matches(QKeySequence::SelectAll)) return hayTexto;
    if (tecla.matches(QKeySequence::Paste)) return true;
    switch (tecla.key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Tab:
    case Qt::Key_Backtab:
        return true;
    case Qt::Key_Left:
    case Qt::Key_Right:
    case Qt::Key_Home:
    case Qt::Key_End:
    case Qt::Key_Backspace:
    case Qt::Key_Delete:
        return hayTexto;
    case Qt::Key_Up:
    case Qt::Key_Down:
        return &campo != &FIni->lineaComando();
    default:
        return !tecla.text().isEmpty() && tecla.text().at(0).isPrint();
    }
}

// A bar that floats is a window of its own.
QWidget &conTeclado() {
    QWidget *ventana = qobject_cast<QToolBar *>(QApplication::activeWindow());
    if (!ventana) ventana = FIni;
    return ventana->focusWidget() ? *ventana->focusWidget() : *ventana;
}

} // namespace

Teclado::Teclado(TFIni &p) : principal(p) {
    qApp->installEventFilter(this);
}

bool Teclado::devuelveTeclas() {
    const TForm1 *dibujo = principal.dibujoActivo();
    QWidget &control = conTeclado();
    if (!dibujo || (&control != dibujo->MotorDibujo && !loTienePrestado(control))) return false;
    if (control.window() != &principal) {
        control.clearFocus();
        principal.activateWindow();
    }
    dibujo->MotorDibujo->setFocus();
    return true;
}

bool Teclado::eventFilter(QObject *objeto, QEvent *evento) {
    switch (evento->type()) {
    case QEvent::KeyPress: // an Escape for which a table has no use comes up to the main window
        if (const TForm1 *dibujo = principal.dibujoActivo(); dibujo && objeto == &principal &&
                                                             objeto != &conTeclado() &&
                                                             static_cast<QKeyEvent *>(evento)->key() == Qt::Key_Escape)
            return QCoreApplication::sendEvent(dibujo->MotorDibujo, evento);
        [[fallthrough]];
    case QEvent::ShortcutOverride:
        return objeto == &conTeclado() && tecla(*static_cast<QWidget *>(objeto), *evento);
    case QEvent::Wheel: { // over a list it would change the drawing by accident
        const auto *lista = qobject_cast<QComboBox *>(objeto);
        return lista && estaDentroDe<QToolBar>(lista);
    }
    case QEvent::Hide:
        if (objeto->isWidgetType() && static_cast<QWidget *>(objeto)->windowType() == Qt::Popup)
            QMetaObject::invokeMethod(this, &Teclado::listaCerrada, Qt::QueuedConnection);
        return false;
    default:
        return false;
    }
}

// True: the key has gone to the drawing instead.
bool Teclado::tecla(QWidget &control, QEvent &evento) {
    const TForm1 *dibujo = principal.dibujoActivo();
    if (!dibujo || &control == dibujo->MotorDibujo || !loTienePrestado(control)) return false;
    const auto &pulsada = static_cast<QKeyEvent &>(evento);
    if (soloModifica(pulsada.key())) return false;
    const bool escape = pulsada.key() == Qt::Key_Escape;
    if (qobject_cast<QMenuBar *>(&control) && !escape) return false;
    QLineEdit *campo = campoDe(control);
    // The arrows open a list; its choice would otherwise be over with the first of them.
    const bool flecha = pulsada.key() == Qt::Key_Up || pulsada.key() == Qt::Key_Down;
    if (auto *lista = qobject_cast<QComboBox *>(&control); lista && flecha && evento.type() == QEvent::KeyPress) {
        lista->showPopup();
        return true;
    }
    if (campo && leSirve(*campo, pulsada)) return false;
    if (evento.type() == QEvent::ShortcutOverride) { // the menus' shortcuts hold
        evento.ignore();
        return true;
    }
    const bool debido = campo && campo->isModified() && campo != &principal.lineaComando();
    devuelveTeclas();
    if (!escape || !debido) QCoreApplication::sendEvent(dibujo->MotorDibujo, &evento);
    evento.accept();
    return true;
}

// A menu or list that was closed without a choice has no use for keys any more.
void Teclado::listaCerrada() {
    QWidget &control = conTeclado();
    if (QApplication::activePopupWidget()) return;
    if (qobject_cast<QMenuBar *>(&control) || qobject_cast<QComboBox *>(&control)) devuelveTeclas();
}
