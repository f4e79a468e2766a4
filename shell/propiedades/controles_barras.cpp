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

void CambiaSeleccionOActual(const std::function<void(Document &, std::span<const Id>)> &seleccion,
                            const std::function<void(Document &)> &actual) {
    TForm1 *dibujo = FIni->ventanaActiva();
    if (!dibujo) return;
    DrawingView &vista = *dibujo->MotorDibujo;
    const std::vector<Id> ids = AgrupaEnlazados(dibujo->documento(), vista.grips());
    ids.empty() ? actual(dibujo->documento()) : seleccion(dibujo->documento(), ids);
    FIni->ejecutor.rasgos().reempiezaConPropiedades ? vista.interrupt() : vista.refreshInput();
    vista.setFocus();
    FIni->registro.valoresCambiados();
}

namespace {

// The click that enters a field selects what stands there: what is typed then takes its place.
class SeleccionaAlEntrar : public QObject {
public:
    explicit SeleccionaAlEntrar(QComboBox &l) : QObject(&l), lista(l) {
        lista.installEventFilter(this);
        lista.lineEdit()->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *objeto, QEvent *evento) override {
        if (objeto == &lista && evento->type() == QEvent::FocusIn)
            entra = static_cast<QFocusEvent *>(evento)->reason() == Qt::MouseFocusReason;
        if (objeto == lista.lineEdit() && evento->type() == QEvent::MouseButtonPress)
            pulsado = static_cast<QMouseEvent *>(evento)->pos();
        if (objeto == lista.lineEdit() && evento->type() == QEvent::MouseButtonRelease && std::exchange(entra, false)) {
            const QPoint movido = static_cast<QMouseEvent *>(evento)->pos() - pulsado;
            if (movido.manhattanLength() < QApplication::startDragDistance()) lista.lineEdit()->selectAll();
        }
        return false;
    }

private:
    QComboBox &lista;
    bool entra = false;
    QPoint pulsado;
};

} // namespace

QComboBox *CreaListaLibre(const QString &consejo, std::function<void(const QString &)> elegido) {
    auto *lista = new QComboBox;
    lista->setToolTip(Traduce(consejo));
    lista->setEditable(true);
    lista->setInsertPolicy(QComboBox::NoInsert);
    new SeleccionaAlEntrar(*lista);
    lista->setCompleter(nullptr); // "1/5" is no beginning of "1/50"
    lista->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    const auto devuelveTeclas = [] { FIni->teclado.devuelve(); };
    QObject::connect(lista, &QComboBox::textActivated, lista, [elegido](const QString &texto) {
        elegido(texto);
        FIni->registro.valoresCambiados();
    });
    QObject::connect(lista, &QComboBox::activated, lista, devuelveTeclas);
    QObject::connect(lista->lineEdit(), &QLineEdit::returnPressed, lista, devuelveTeclas);
    QObject::connect(lista->lineEdit(), &QLineEdit::editingFinished, lista, [lista, elegido] {
        if (!lista->lineEdit()->isModified()) return;
        lista->lineEdit()->setModified(false);
        elegido(lista->currentText());
        FIni->registro.valoresCambiados(); // a text that says nothing gives way to what holds
    });
    return lista;
}

void MuestraTexto(QComboBox &lista, const QString &texto) {
    if (lista.lineEdit()->isModified() && lista.hasFocus()) return;
    lista.setCurrentIndex(lista.findText(texto));
    lista.setEditText(texto);
}
