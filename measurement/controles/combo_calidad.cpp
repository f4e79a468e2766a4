#include "combo_calidad.h"

#include <QHeaderView>
#include <QStandardItemModel>
#include <QTableView>
#include <QValidator>

namespace {

class ListaColumnas : public QTableView {
public:
    explicit ListaColumnas(QWidget *padre) : QTableView(padre) {
        horizontalHeader()->setHighlightSections(false);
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
        int ultima = model()->columnCount() - 1;
        while (isColumnHidden(ultima))
            --ultima;
        setColumnWidth(ultima, std::max(columnWidth(ultima), viewport()->width() - columnViewportPosition(ultima)));
    }
};

struct Mayusculas : QValidator {
    using QValidator::QValidator;
    State validate(QString &texto, int &) const override {
        texto = texto.toUpper();
        return Acceptable;
    }
};

} // namespace

void MuestraColumnas(QComboBox &combo, int columnas) {
    auto *lista = new ListaColumnas(&combo);
    combo.setView(lista);
    for (int columna = columnas; columna < combo.model()->columnCount(); ++columna)
        lista->hideColumn(columna);
    lista->horizontalHeader()->setVisible(columnas > 2); // a code and its text speak for themselves
    lista->setMinimumWidth(lista->fontMetrics().averageCharWidth() * 42);
}

ComboCalidad::ComboCalidad(QWidget *padre) : QComboBox(padre) {
    setEditable(true);
    setInsertPolicy(NoInsert);
    setMaxVisibleItems(15);
    setModel(new QStandardItemModel(0, 2, this));
    MuestraColumnas(*this, 2);
    setValidator(new Mayusculas(this));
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
