// The dialog for all colours of the palette: hues in columns, light and dark in rows, below them the basic colours.
#include "colores.h"

#include "dialogo.h"
#include "ui_elige_color.h"
#include "ventana_principal.h"

#include <QPainter>
#include <QStyledItemDelegate>

using engine::Color;

namespace {

// Side of a cell in logical pixels. The large table of 24 by 10 cells thus measures 480 by 200.
constexpr int lado = 20;

// Paints the swatch without calling the base class, whose selection highlight would change the
// look of the colour. A cell without a valid colour stays blank.
class Celda : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;
    void paint(QPainter *pintor, const QStyleOptionViewItem &opcion, const QModelIndex &celda) const override {
        const auto color = celda.data(Qt::UserRole + 1).value<QColor>();
        if (!color.isValid()) return;
        const bool elegida = opcion.state & QStyle::State_Selected;
        pintor->setPen(elegida ? QPen(opcion.palette.windowText(), 3) : QPen(opcion.palette.mid(), 1));
        pintor->setBrush(color);
        // The pen is centred on the outline: 3 wide at 2.5 covers 1 to 4 from the edge, 1 wide at
        // 1.5 covers 1 to 2. Both frames therefore begin one pixel inside the cell.
        const double marco = elegida ? 2.5 : 1.5;
        pintor->drawRect(QRectF(opcion.rect).adjusted(marco, marco, -marco, -marco));
    }
};

// Buttons, number field and both tables all lead to ponColor, which stores the colour and brings
// every control in line with it. The palette is held by reference and must outlive the dialog.
class FColor : public QDialog {
public:
    FColor(QWidget *encima, const engine::Palette &paleta, Heredados heredados);
    void ponColor(Color color);
    Color color = engine::colorByLayer;

private:
    void muestraColores(QTableWidget &tabla, int filas, int columnas, const std::function<int(int, int)> &indice);
    const engine::Palette &paleta;
    Ui::FColor ui;
};

FColor::FColor(QWidget *encima, const engine::Palette &p, Heredados heredados) : QDialog(encima), paleta(p) {
    ui.setupUi(this);
    PreparaDialogo(*this);
    // Column 0 runs down 18, 16, 14, 12, 10 and then 11, 13, 15, 17, 19; each further column adds
    // 10. The last one ends at 249, so the table holds 10 to 249, each once.
    muestraColores(*ui.Colores, 10, 24,
                   [](int fila, int columna) { return 10 * columna + (fila < 5 ? 18 - 2 * fila : 2 * fila + 1); });
    // Columns 0 to 8 give 1 to 9, and columns 18 to 23 give 250 to 255. The 0 between them marks
    // cells that cannot be chosen.
    muestraColores(*ui.Basicos, 1, 24, [](int, int columna) { // the nine basic ones, a gap, and the greys
        if (columna < 9) return columna + 1;
        return columna < 18 ? 0 : 232 + columna;
    });
    ui.BCapa->setVisible(heredados != Heredados::No);
    ui.BBloque->setVisible(heredados == Heredados::CapaYBloque);
    connect(ui.BCapa, &QPushButton::clicked, this, [this] { ponColor(engine::colorByLayer); });
    connect(ui.BBloque, &QPushButton::clicked, this, [this] { ponColor(engine::colorByBlock); });
    ui.Numero->setSpecialValueText(" "); // what is inherited has no number
    // Zero stands for an inherited colour here and must not be passed on as a colour number.
    connect(ui.Numero, &QSpinBox::valueChanged, this, [this](int numero) {
        if (numero) ponColor(static_cast<Color>(numero));
    });
}

// An empty selection is ignored, so clearing a table does not change the colour. Double clicking
// accepts the colour that the first click has already selected.
void FColor::muestraColores(QTableWidget &tabla, int filas, int columnas, const std::function<int(int, int)> &indice) {
    PreparaTablaColores(tabla, filas, columnas, indice, paleta);
    connect(&tabla, &QTableWidget::itemSelectionChanged, this, [this, &tabla] {
        if (const auto elegidas = tabla.selectedItems(); !elegidas.isEmpty())
            ponColor(static_cast<Color>(elegidas.front()->data(Qt::UserRole).toInt()));
    });
    connect(&tabla, &QTableWidget::itemDoubleClicked, this, &QDialog::accept);
}

// Also sets the starting colour, so it has to work before the dialog is shown.
void FColor::ponColor(Color nuevo) {
    color = nuevo;
    ui.Nombre->setText(NombreColor(color));
    // The pixmap is made in device pixels and then told its ratio: at 1.5 it has 96 by 42 pixels
    // and still takes up 64 by 28 on the form.
    QPixmap muestra(QSize(64, 28) * devicePixelRatioF());
    muestra.setDevicePixelRatio(devicePixelRatioF());
    const QColor tono = ColorEnPantalla(color, paleta);
    muestra.fill(tono.isValid() ? tono : Qt::transparent);
    ui.Muestra->setPixmap(muestra);
    ui.Muestra->setFrameShape(QFrame::Box);
    // Just 1 to 255 have a number and a cell. For anything else the number becomes 0 and no cell
    // is selected.
    const bool propio = color > 0 && color < 256;
    // Without this blocker and the one in the loop, setting the number or a cell would call
    // ponColor again from within itself.
    const QSignalBlocker callado(ui.Numero);
    ui.Numero->setValue(propio ? color : 0);
    for (QTableWidget *tabla : {ui.Colores, ui.Basicos}) {
        const QSignalBlocker callada(tabla);
        tabla->clearSelection();
        // Counts through the cells row by row: with 24 columns, 30 is row 1, column 6. Gap cells
        // hold no number, read as 0 and so never match.
        for (int i = 0; propio && i < tabla->rowCount() * tabla->columnCount(); ++i) {
            QTableWidgetItem *celda = tabla->item(i / tabla->columnCount(), i % tabla->columnCount());
            if (celda->data(Qt::UserRole).toInt() == color) celda->setSelected(true);
        }
        tabla->viewport()->update();
    }
}

} // namespace

void PreparaTablaColores(QTableWidget &tabla, int filas, int columnas,
                         const std::function<int(int fila, int columna)> &indice, const engine::Palette &paleta) {
    tabla.setRowCount(filas);
    tabla.setColumnCount(columnas);
    tabla.horizontalHeader()->hide();
    tabla.verticalHeader()->hide();
    for (QHeaderView *cabecera : {tabla.horizontalHeader(), tabla.verticalHeader()}) {
        cabecera->setMinimumSectionSize(lado);
        cabecera->setDefaultSectionSize(lado);
    }
    tabla.setShowGrid(false);
    tabla.setFrameShape(QFrame::NoFrame);
    // Exactly the size of all cells, which is why the scroll bars can be switched off.
    tabla.setFixedSize(columnas * lado, filas * lado);
    tabla.setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    tabla.setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    tabla.setEditTriggers(QTableWidget::NoEditTriggers);
    tabla.setSelectionMode(QTableWidget::SingleSelection);
    tabla.setTabKeyNavigation(false); // the arrows go from colour to colour
    tabla.setStyleSheet("background: transparent");
    // A view does not own its delegate, so the table is made its parent.
    tabla.setItemDelegate(new Celda(&tabla));
    for (int fila = 0; fila < filas; ++fila)
        for (int columna = 0; columna < columnas; ++columna) {
            auto *celda = new QTableWidgetItem;
            const int cual = indice(fila, columna);
            if (cual) {
                celda->setData(Qt::UserRole, cual);
                celda->setData(Qt::UserRole + 1, ColorEnPantalla(static_cast<Color>(cual), paleta));
                celda->setToolTip(NombreColor(static_cast<Color>(cual)));
            } else {
                // Without flags the gap can be neither selected nor entered.
                celda->setFlags(Qt::NoItemFlags);
            }
            tabla.setItem(fila, columna, celda);
        }
}

// `encima` must not be null, as its window becomes the parent. The initial colour is set first, so
// accepting without a choice returns it unchanged.
std::optional<Color> SeleccionaColor(QWidget *encima, Color inicial, const engine::Palette &paleta,
                                     Heredados heredados) {
    FColor dialogo(encima->window(), paleta, heredados);
    dialogo.ponColor(inicial);
    if (FIni->ejecutor.espera(dialogo) != QDialog::Accepted) return {};
    return dialogo.color;
}
