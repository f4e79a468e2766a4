// The list of fonts.
#include "lista_fuentes.h"

#include <QFontDatabase>
#include <QPainter>
#include <QStyledItemDelegate>

namespace {

// Scalable fonts carry the usual double T.
class Pintor : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    // The base class calls this when it paints, so changing the option is enough and no painting
    // of its own is needed.
    void initStyleOption(QStyleOptionViewItem *opcion, const QModelIndex &fila) const override {
        QStyledItemDelegate::initStyleOption(opcion, fila);
        const QString familia = fila.data().toString();
        // Names that the system doesn't know, as those of .shx files usually are, keep the list's
        // own font and get no mark.
        if (!QFontDatabase::hasFamily(familia)) return;
        const auto escrituras = QFontDatabase::writingSystems(familia);
        if (escrituras.contains(QFontDatabase::Latin) && !escrituras.contains(QFontDatabase::Symbol))
            opcion->font.setFamily(familia); // symbols would hide the name
        opcion->icon = marca();
        opcion->features |= QStyleOptionViewItem::HasDecoration;
        opcion->decorationSize = {12, 12};
    }
    QSize sizeHint(const QStyleOptionViewItem &opcion, const QModelIndex &) const override {
        // Measured with the font of the list and not with the row's, so that all rows are equally
        // high whatever their letters: a line of 16 pixels gives 24.
        return {opcion.fontMetrics.averageCharWidth() * 30, opcion.fontMetrics.height() * 3 / 2};
    }

private:
    static const QIcon &marca() {
        // Drawn at the first use, because a pixmap needs the running application. It has twice the
        // size at which it is shown, 24 for 12.
        static const QIcon imagen = [] {
            QPixmap dibujo(24, 24);
            dibujo.fill(Qt::transparent);
            QPainter pintor(&dibujo);
            QFont letra("Liberation Serif");
            letra.setPixelSize(18);
            letra.setBold(true);
            pintor.setFont(letra);
            pintor.setPen(Qt::gray);
            // The point is the left end of the baseline: the second letter lies 8 pixels further
            // right and 7 lower, partly over the first.
            pintor.drawText(QPoint(0, 15), "T");
            pintor.setPen(QColor(0x2F, 0x7D, 0xE1));
            pintor.drawText(QPoint(8, 22), "T");
            return QIcon(dibujo);
        }();
        return imagen;
    }
};

} // namespace

TFontComboBox::TFontComboBox(QWidget *parent) : QComboBox(parent) {
    setItemDelegate(new Pintor(this));
    setMaxVisibleItems(16);
    QStringList familias;
    for (const QString &familia : QFontDatabase::families())
        if (QFontDatabase::isSmoothlyScalable(familia) && !QFontDatabase::isPrivateFamily(familia))
            familias += familia.section(" [", 0, 0); // whichever foundry it comes from
    familias.removeDuplicates();
    addItems(familias);
}

void TFontComboBox::anade(const QStringList &ficherosShx) {
    for (const QString &fichero : ficherosShx)
        if (findText(fichero, Qt::MatchFixedString) < 0) addItem(fichero);
    // Sorts the system's fonts and the added ones together, once all are in.
    model()->sort(0);
}
