#include "combo_calidad.h"

#include <QCompleter>
#include <QHeaderView>
#include <QStandardItemModel>
#include <QTableView>

namespace {

class ListaColumnas : public QTableView {
public:
    explicit ListaColumnas(QWidget *padre) : QTableView(padre) {
        horizontalHeader()->hide();
        verticalHeader()->hide();
        verticalHeader()->setDefaultSectionSize(fontMetrics().height() + 4);
        setShowGrid(false);
        setSelectionBehavior(SelectRows);
        setSelectionMode(SingleSelection);
        setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        setWordWrap(false);
    }

protected:
    void showEvent(QShowEvent *evento) override {
        resizeColumnsToContents();
        QTableView::showEvent(evento);
    }
};

} // namespace

void MuestraColumnas(QComboBox &combo) {
    auto *lista = new ListaColumnas(&combo);
    combo.setView(lista);
    lista->setMinimumWidth(lista->fontMetrics().averageCharWidth() * 42);
}

ComboCalidad::ComboCalidad(QWidget *padre) : QComboBox(padre) {
    setEditable(true);
    setInsertPolicy(NoInsert);
    setMaxVisibleItems(15);
    setModel(new QStandardItemModel(0, 2, this));
    MuestraColumnas(*this);
    completer()->setCompletionMode(QCompleter::InlineCompletion);
    connect(this, &QComboBox::editTextChanged, this, [this](const QString &texto) {
        if (texto == texto.toUpper()) return;
        const int lugar = lineEdit()->cursorPosition();
        const int desde = lineEdit()->selectionStart(), largo = lineEdit()->selectionLength();
        const QSignalBlocker callado(this);
        lineEdit()->setText(texto.toUpper());
        desde < 0 ? lineEdit()->setCursorPosition(lugar) : lineEdit()->setSelection(desde, largo);
    });
}

void ComboCalidad::llena(const QAbstractItemModel &referencias) {
    const QString antes = currentText();
    auto *lista = qobject_cast<QStandardItemModel *>(model());
    lista->setRowCount(referencias.rowCount());
    for (int fila = 0; fila < referencias.rowCount(); ++fila)
        for (int columna = 0; columna < 2; ++columna)
            lista->setData(lista->index(fila, columna), referencias.index(fila, columna).data());
    setEditText(antes);
}

void ComboCalidad::showPopup() {
    if (count()) QComboBox::showPopup();
}
