/*
 * Shared helpers for the bar controls: they carry a value from a control into the drawing and keep
 * text fields easy to overtype. CambiaSeleccionOActual picks the target of a change, the selected
 * entities or the current values. CreaListaLibre builds an editable list that passes its text to a
 * callback, reports refused text through RechazaValor, and then calls valoresCambiados.
 * MuestraTexto works the other way and writes a value into such a list. All but the event filter
 * and MuestraTexto reach the main window through the global FIni.
 */
#include "controles_barras.h"

#include "caras_muro.h"
#include "traduccion.h"
#include "ventana_dibujo.h"
#include "ventana_principal.h"

#include <QApplication>
#include <QComboBox>
#include <QFocusEvent>
#include <QLineEdit>
#include <QMouseEvent>

using namespace engine;

// Exactly one of the two callbacks runs, and neither when no drawing is active. The span points
// into a local vector, so `seleccion` must not keep it after returning.
void CambiaSeleccionOActual(const std::function<void(Document &, std::span<const Id>)> &seleccion,
                            const std::function<void(Document &)> &actual) {
    TForm1 *dibujo = FIni->dibujoActivo();
    if (!dibujo) return;
    DrawingView &vista = *dibujo->MotorDibujo;
    const std::vector<Id> ids = AgrupaEnlazados(dibujo->documento(), vista.grips());
    ids.empty() ? actual(dibujo->documento()) : seleccion(dibujo->documento(), ids);
    vista.refreshInput();
    vista.setFocus();
    FIni->registro.valoresCambiados();
}

namespace {

// Event filter that is a child of its field and so lives as long as it. In an editable combo box
// the focus goes to the field's proxy, the box itself, so both objects are watched.
class Entrada : public QObject {
public:
    Entrada(QLineEdit &c, bool unClic)
        : QObject(&c), campo(c), conFoco(c.focusProxy() ? c.focusProxy() : &c), bastaUno(unClic) {
        campo.installEventFilter(this);
        if (conFoco != &campo) conFoco->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *objeto, QEvent *evento) override {
        // Focus arrives before the press of the same click. Entering with the tab key leaves
        // `entra` false, so a later click just places the cursor.
        if (objeto == conFoco && evento->type() == QEvent::FocusIn)
            entra = bastaUno && static_cast<QFocusEvent *>(evento)->reason() == Qt::MouseFocusReason;
        const bool segundo = evento->type() == QEvent::MouseButtonDblClick;
        if (objeto == &campo && (segundo || evento->type() == QEvent::MouseButtonPress)) {
            pulsado = static_cast<QMouseEvent *>(evento)->pos();
            entra |= segundo;
        }
        // Selecting waits for the release, because the press itself places the cursor and would
        // drop the selection. A longer drag keeps the part that the user marked.
        if (objeto == &campo && evento->type() == QEvent::MouseButtonRelease && std::exchange(entra, false)) {
            const QPoint movido = static_cast<QMouseEvent *>(evento)->pos() - pulsado;
            if (movido.manhattanLength() < QApplication::startDragDistance()) campo.selectAll();
        }
        return false;
    }

private:
    QLineEdit &campo;
    QWidget *conFoco;
    bool bastaUno;
    bool entra = false;
    QPoint pulsado;
};

} // namespace

void SeleccionaAlEntrar(QLineEdit &campo) {
    new Entrada(campo, true);
}

void SeleccionaConDosClics(QLineEdit &campo) {
    new Entrada(campo, false);
}

QComboBox *CreaListaLibre(const QString &consejo, std::function<bool(const QString &)> elegido) {
    auto *lista = new QComboBox;
    lista->setToolTip(Traduce(consejo));
    lista->setEditable(true);
    lista->setInsertPolicy(QComboBox::NoInsert);
    SeleccionaAlEntrar(*lista->lineEdit());
    lista->setCompleter(nullptr); // "1/5" is no beginning of "1/50"
    lista->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    const auto devuelveTeclas = [] { FIni->teclado.devuelveTeclas(); };
    QObject::connect(lista, &QComboBox::textActivated, lista, [elegido](const QString &texto) {
        elegido(texto);
        FIni->registro.valoresCambiados();
    });
    QObject::connect(lista, &QComboBox::activated, lista, devuelveTeclas);
    QObject::connect(lista->lineEdit(), &QLineEdit::returnPressed, lista, devuelveTeclas);
    // Comes on Return and again when the focus leaves. Clearing the modified mark first keeps the
    // same text from being applied twice.
    QObject::connect(lista->lineEdit(), &QLineEdit::editingFinished, lista, [lista, elegido] {
        if (!lista->lineEdit()->isModified()) return;
        lista->lineEdit()->setModified(false);
        const QString texto = lista->currentText();
        if (!elegido(texto)) RechazaValor(texto);
        FIni->registro.valoresCambiados(); // a text that says nothing gives way to what holds
    });
    return lista;
}

void RechazaValor(const QString &texto) {
    if (!texto.trimmed().isEmpty()) FIni->AnadeHistorial(texto + ": " + Traduce("Datos Erroneos"));
}

void MuestraTexto(QComboBox &lista, const QString &texto) {
    if (lista.lineEdit()->isModified() && lista.hasFocus()) return;
    // A text that is not in the list gives index -1, which empties the field; the text is
    // therefore set afterwards.
    lista.setCurrentIndex(lista.findText(texto));
    lista.setEditText(texto);
    if (!lista.hasFocus()) lista.lineEdit()->setCursorPosition(0); // a long name is read from its beginning
}
