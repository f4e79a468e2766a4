/*
 * Binds text fields, check boxes and combo boxes to the current row of a list. Each binding has a
 * reader that runs once at the start and again whenever the list signals leida, and a handler for
 * the user's own action that writes the value or moves the row. The writing side listens to
 * signals that come from the user, so showing a row does not write it back.
 */
#include "enlaces.h"

#include "combo_calidad.h"
#include "formato.h"
#include "propiedades/controles_barras.h"

#include <QCheckBox>
#include <QKeyEvent>

using namespace medicion;

namespace {

// The budget that the user wants. Escape is for this field alone: a command in the drawing goes on.
class Importe : public QObject {
public:
    // The field is the parent, so it owns this filter and deletes it.
    Importe(QLineEdit &field, const std::function<void()> &alEntrar) : QObject(&field), campo(field), entra(alEntrar) {
        campo.installEventFilter(this);
    }

protected:
    bool eventFilter(QObject *, QEvent *evento) override {
        if (evento->type() == QEvent::FocusIn) {
            // Reads again now that the field has the focus, which changes the shown text to the
            // form for editing before it is selected.
            entra();
            QMetaObject::invokeMethod(&campo, &QLineEdit::selectAll, Qt::QueuedConnection); // after the click
        }
        return evento->type() == QEvent::KeyPress && static_cast<QKeyEvent *>(evento)->key() == Qt::Key_Escape;
    }

private:
    QLineEdit &campo;
    const std::function<void()> entra;
};

} // namespace

void Enlaza(QLineEdit &linea, Registros &lista, const char *campo, Formato formato) {
    const auto lee = [&linea, &lista, campo, formato] {
        // What is typed has no points between its thousands: they would be decimal ones.
        const QVariant valor = lista.valor(campo);
        // Text that the user has begun to type is kept when the list is read again.
        if (!linea.isModified())
            linea.setText(linea.hasFocus() ? TextoParaEditar(valor, formato) : TextoDe(valor, formato));
        linea.setCursorPosition(0);
    };
    QObject::connect(&lista, &Registros::leida, &linea, lee);
    QObject::connect(&linea, &QLineEdit::editingFinished, &linea, [&linea, &lista, campo, formato, lee] {
        // The mark is saved before it is cleared, and cleared before anything is written: the
        // reader leaves a modified field alone, so otherwise the stored value would not be shown.
        const bool tecleado = linea.isModified();
        const QString texto = linea.text();
        linea.setModified(false);
        if (tecleado && ValorDe(texto, formato, {}).isNull()) RechazaValor(texto);
        if (tecleado && lista.filaActual() >= 0)
            lista.ponValor(lista.filaActual(), campo, ValorDe(texto, formato, lista.valor(campo)));
        lee();
    });
    if (EsNumero(formato) && !linea.isReadOnly()) new Importe(linea, lee);
    lee();
}

void Enlaza(QCheckBox &casilla, Registros &lista, const char *campo) {
    const auto lee = [&casilla, &lista, campo] { casilla.setChecked(lista.valor(campo).toBool()); };
    QObject::connect(&lista, &Registros::leida, &casilla, lee);
    // Unlike toggled, clicked is not emitted by setChecked, so the reader can't set off a write.
    QObject::connect(&casilla, &QCheckBox::clicked, &casilla, [&lista, campo](bool marcada) {
        if (lista.filaActual() >= 0) lista.ponValor(lista.filaActual(), campo, marcada);
    });
    lee();
}

void Enlaza(QComboBox &combo, Registros &lista, const char *campo, int columnas) {
    combo.setModel(&lista);
    MuestraColumnas(combo, columnas);
    combo.setModelColumn(lista.columna(campo));
    const auto lee = [&combo, &lista] { combo.setCurrentIndex(lista.filaActual()); };
    QObject::connect(&lista, &Registros::leida, &combo, lee);
    // Likewise activated comes only from the user's choice, not from setCurrentIndex.
    QObject::connect(&combo, &QComboBox::activated, &combo, [&lista](int fila) { lista.irAFila(fila); });
    lee();
}
