// Layers with marks for frozen and locked.
#include "lista_capas.h"

#include "acciones.h"

#include <QAbstractItemView>
#include <QMouseEvent>
#include <QPainter>
#include <QStyledItemDelegate>

namespace {

// Width of the column of one mark, and the gap before the name. Painting, sizeHint and bitEn share
// the first, so that clicks land on what is drawn.
constexpr int anchoMarca = 20, margen = 5;

// Draws a row in three steps: the background by the widget's style, the two marks from the state
// kept under estadoCapa::Rol, and the name to their right. Both lists use it.
class Pintor : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    void paint(QPainter *pintor, const QStyleOptionViewItem &opcion, const QModelIndex &fila) const override {
        QStyleOptionViewItem resto = opcion;
        initStyleOption(&resto, fila);
        const QWidget *donde = opcion.widget;
        donde->style()->drawPrimitive(QStyle::PE_PanelItemViewItem, &resto, pintor, donde);
        // Loaded at the first painting, when the application is sure to exist, and then kept for
        // all rows.
        static const QIcon visible = Icono("CapaVisible"), congelada = Icono("CapaCongelada"),
                           libre = Icono("CapaLibre"), bloqueada = Icono("CapaBloqueada");
        const int estado = fila.data(estadoCapa::Rol).toInt();
        const bool elegida = opcion.state & QStyle::State_Selected;
        const QIcon::Mode modo = elegida ? QIcon::Selected : QIcon::Normal;
        QRect marca(opcion.rect.left() + 2, opcion.rect.center().y() - 7, 16, 16);
        (estado & estadoCapa::Congelada ? congelada : visible).paint(pintor, marca, Qt::AlignCenter, modo);
        marca.translate(anchoMarca, 0);
        (estado & estadoCapa::Bloqueada ? bloqueada : libre).paint(pintor, marca, Qt::AlignCenter, modo);
        // In a row that begins at x = 0 the marks cover 2 to 17 and 22 to 37, so the name starts
        // at 37 + 5 = 42.
        const QRect texto = opcion.rect.adjusted(marca.right() - opcion.rect.left() + margen, 0, 0, 0);
        donde->style()->drawItemText(pintor, texto, Qt::AlignVCenter, opcion.palette, true, fila.data().toString(),
                                     elegida ? QPalette::HighlightedText : QPalette::Text);
    }
    QSize sizeHint(const QStyleOptionViewItem &opcion, const QModelIndex &fila) const override {
        const QSize talla = QStyledItemDelegate::sizeHint(opcion, fila);
        return {talla.width() + 2 * anchoMarca + margen, std::max(talla.height(), 20)};
    }
};

// The bit of the mark under the pointer; 0 beside them.
int bitEn(const QAbstractItemView &lista, QPoint punto) {
    // The point is in coordinates of the viewport. Counted from the left edge of the row, 10 hits
    // the frozen mark, 30 the locked one, and 41 is already the name. A result other than 0 also
    // means that there is a row under the point, on which the callers rely.
    const QModelIndex fila = lista.indexAt(punto);
    const int dentro = punto.x() - lista.visualRect(fila).left();
    if (!fila.isValid() || dentro > 2 * anchoMarca) return 0;
    return dentro > anchoMarca ? estadoCapa::Bloqueada : estadoCapa::Congelada;
}

} // namespace

TLayerComboBox::TLayerComboBox(QWidget *parent) : QComboBox(parent) {
    setItemDelegate(new Pintor(this));
    setMaxVisibleItems(16);
    // Clicks in the open list reach its viewport, not the combo, so they have to be caught there.
    view()->viewport()->installEventFilter(this);
}

void TLayerComboBox::anade(const QString &capa, int estado) {
    addItem(capa);
    ponEstado(count() - 1, estado);
}

void TLayerComboBox::showPopup() {
    // Told before the list is shown, and once for each opening: the flag stays set until the list
    // hides.
    if (!std::exchange(desplegada, true)) emit abierta();
    QComboBox::showPopup();
}

// A click on a mark neither chooses the layer nor closes the list. Escape and a click outside hide it without a word.
bool TLayerComboBox::eventFilter(QObject *objeto, QEvent *evento) {
    const QEvent::Type tipo = evento->type();
    // Hiding is the one event common to every way of closing. Clearing the flag here keeps cerrada
    // from coming without an abierta before it.
    if (objeto == view()->viewport() && tipo == QEvent::Hide && std::exchange(desplegada, false)) emit cerrada();
    if (objeto == view()->viewport() && (tipo == QEvent::MouseButtonPress || tipo == QEvent::MouseButtonRelease)) {
        const QPoint punto = static_cast<QMouseEvent *>(evento)->position().toPoint();
        if (const int bit = bitEn(*view(), punto)) {
            const int fila = view()->indexAt(punto).row();
            // The press toggles and the release is merely swallowed, or one click would toggle
            // twice. State 1 with the bit 2 becomes 3, and 1 again at the next click.
            if (tipo == QEvent::MouseButtonPress) ponEstado(fila, estado(fila) ^ bit);
            return true;
        }
    }
    return QComboBox::eventFilter(objeto, evento);
}

TLayerListBox::TLayerListBox(QWidget *parent) : QListWidget(parent) {
    setItemDelegate(new Pintor(this));
    setSelectionMode(ExtendedSelection);
}

void TLayerListBox::anade(const QString &capa, int estado) {
    auto *fila = new QListWidgetItem(capa);
    fila->setData(estadoCapa::Rol, estado); // before the list sorts it in
    addItem(fila);
}

// A click on a mark gives all selected layers the clicked one's new state.
void TLayerListBox::mousePressEvent(QMouseEvent *evento) {
    const int bit = bitEn(*this, evento->position().toPoint());
    if (evento->button() != Qt::LeftButton || !bit) return QListWidget::mousePressEvent(evento);
    QListWidgetItem *pulsada = itemAt(evento->position().toPoint());
    // A layer outside the selection is selected first, so that the loop below reaches it too.
    if (!pulsada->isSelected()) setCurrentItem(pulsada);
    // Holds the clicked bit alone, so the other mark of each layer stays. If the clicked layer
    // goes from 1 to 3 by the bit 2, a selected one with 0 gets 2, and one with 3 keeps it.
    const int nuevo = (pulsada->data(estadoCapa::Rol).toInt() ^ bit) & bit;
    for (QListWidgetItem *otra : selectedItems())
        otra->setData(estadoCapa::Rol, (otra->data(estadoCapa::Rol).toInt() & ~bit) | nuevo);
}
